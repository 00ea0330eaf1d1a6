using System;
using System.Buffers;
using System.Text;

namespace Brimhold.Engine;

/// <summary>Escapes text for forms and addresses. Signatures cover the result, so the kept characters and the lower-case digits matter.</summary>
public static class WebText
{
    private static readonly SearchValues<char> kept =
        SearchValues.Create("ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789-_.~()*");

    /// <summary>For the fields of a form: a blank becomes <c>%20</c>.</summary>
    public static string EscapeForm(string? text) => Escape(text, "%20");

    /// <summary>For parts of an address: a blank becomes <c>+</c>.</summary>
    public static string EscapeUrl(string? text) => Escape(text, "+");

    public static string UnescapeUrl(string? text) => Uri.UnescapeDataString((text ?? "").Replace('+', ' '));

    private static string Escape(string? text, string blank)
    {
        if (string.IsNullOrEmpty(text))
            return "";
        if (!text.AsSpan().ContainsAnyExcept(kept))
            return text;
        var result = new StringBuilder(text.Length * 2);
        Span<byte> utf8 = stackalloc byte[4];
        foreach (var rune in text.EnumerateRunes())
        {
            if (rune.IsBmp && kept.Contains((char)rune.Value))
                result.Append((char)rune.Value);
            else if (rune.Value == ' ')
                result.Append(blank);
            else
                foreach (var b in utf8[..rune.EncodeToUtf8(utf8)])
                    result.Append('%').Append("0123456789abcdef"[b >> 4]).Append("0123456789abcdef"[b & 15]);
        }
        return result.ToString();
    }
}
