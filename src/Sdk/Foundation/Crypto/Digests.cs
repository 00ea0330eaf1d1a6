using System;
using System.Security.Cryptography;
using System.Text;
using ORN.Foundation.Log;

namespace ORN.Base.Foundation.Helper;

public static class Base64Helper
{
    /// <returns>the text itself when its bytes can't be read in that encoding; text that is no Base64 throws</returns>
    public static string DecodeBase64(string code, string codeType)
    {
        var bytes = DecodeBase64Raw(code);
        try
        {
            return Encoding.GetEncoding(codeType).GetString(bytes);
        }
        catch (ArgumentException)
        {
            return code;
        }
    }

    public static byte[] DecodeBase64Raw(string code) => Convert.FromBase64String(code);
}

/// <summary>The checksum known as CRC-32/MPEG-2, which is not the one of zip files.</summary>
public static class CRC32Helper
{
    private static readonly uint[] table = BuildTable();

    /// <returns>upper-case hexadecimal without leading zeros</returns>
    public static string GetCRC32(byte[] bytes)
    {
        var sum = uint.MaxValue;
        foreach (var b in bytes)
            sum = (sum << 8) ^ table[(sum >> 24) ^ b];
        return sum.ToString("X");
    }

    private static uint[] BuildTable()
    {
        const uint polynomial = 0x04C11DB7;
        var table = new uint[256];
        for (uint i = 0; i < table.Length; i++)
        {
            var value = i << 24;
            for (var bit = 0; bit < 8; bit++)
                value = (value << 1) ^ ((value >> 31) * polynomial);
            table[i] = value;
        }
        return table;
    }
}

public static class MD5Helper
{
    /// <summary>Of the text's UTF-8 bytes, in lower case.</summary>
    public static string GetMd5String(string data)
    {
        try
        {
            return Convert.ToHexStringLower(MD5.HashData(Encoding.UTF8.GetBytes(data)));
        }
        catch (Exception e)
        {
            UniformLogger.Error("MD5Helper", e.Message, e);
            return "";
        }
    }

    /// <summary>Of the text's ASCII bytes: all other characters count as "?".</summary>
    public static string Md5AsHexString(string input, bool upperCase)
    {
        var hash = MD5.HashData(Encoding.ASCII.GetBytes(input));
        return upperCase ? Convert.ToHexString(hash) : Convert.ToHexStringLower(hash);
    }
}

public static class SHA1Helper
{
    /// <summary>Of the text's UTF-8 bytes, in lower case.</summary>
    public static string MakeSHA1(string originalText)
    {
        try
        {
            return Convert.ToHexStringLower(SHA1.HashData(Encoding.UTF8.GetBytes(originalText)));
        }
        catch (Exception e)
        {
            UniformLogger.Exception("SHA1Helper", "MakeSHA1", e);
            return "";
        }
    }
}
