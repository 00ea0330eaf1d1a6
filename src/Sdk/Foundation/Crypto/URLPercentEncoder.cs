using System.Buffers;
using System.Text;

namespace ORN.Base.Foundation;

/// <summary>Escapes text for addresses. Signatures cover the result, so its character set and the case of its digits are fixed.</summary>
public static class URLPercentEncoder
{
    private static readonly SearchValues<byte> reserved = SearchValues.Create("@&;:<>=?\"'/\\!#%+$,{}|^[]`"u8);

    public static string Encode(string text) => Encode(text, false);

    public static string Encode(string text, bool upperCase) => Encode(Encoding.UTF8.GetBytes(text), upperCase);

    public static string Encode(string text, Encoding encoding) => Encode(encoding.GetBytes(text), false);

    private static string Encode(byte[] bytes, bool upperCase)
    {
        var digits = upperCase ? "0123456789ABCDEF" : "0123456789abcdef";
        var result = new StringBuilder(bytes.Length);
        foreach (var b in bytes)
        {
            if (b is > 0x20 and <= 0x7E && !reserved.Contains(b))
                result.Append((char)b);
            else
                result.Append('%').Append(digits[b >> 4]).Append(digits[b & 15]);
        }
        return result.ToString();
    }
}
