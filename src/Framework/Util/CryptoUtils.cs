using System;
using System.IO;
using System.Security.Cryptography;
using System.Text;
using Brimhold.Framework.Util;

namespace Quarn.Runtime.Util;

/// <summary>
/// Digests and ciphers over UTF-8 text. Cipher text is Base64, digests are lower-case hexadecimal. DES and RC4 serve data that
/// already exists in these forms; they protect nothing today.
/// </summary>
public static class CryptoUtils
{
    /// <summary>The initialisation vector of whoever gives none.</summary>
    private static byte[] DES_Keys => Convert.FromHexString(ClientSettings.Get("DES_Keys"));

    public static string Base64Encrypt(string input) => Convert.ToBase64String(Encoding.UTF8.GetBytes(input));

    public static string Base64Decrypt(string input) => Encoding.UTF8.GetString(Convert.FromBase64String(input));

    public static string MD5Encrypt(string input) => MD5Encrypt(Encoding.UTF8.GetBytes(input));

    public static string MD5Encrypt(byte[] buff) => Convert.ToHexStringLower(MD5.HashData(buff));

    /// <summary>Reads the stream from its position to its end.</summary>
    public static string MD5Encrypt(Stream stream) => Convert.ToHexStringLower(MD5.HashData(stream));

    /// <summary>The middle half of the digest's digits.</summary>
    public static string MD5Encrypt16(string input) => MD5Encrypt(input).Substring(8, 16);

    public static string SHA1Encrypt(string input) => SHA1Encrypt(Encoding.UTF8.GetBytes(input));

    public static string SHA1Encrypt(byte[] buff) => Convert.ToHexStringLower(SHA1.HashData(buff));

    /// <inheritdoc cref="MD5Encrypt(Stream)"/>
    public static string SHA1Encrypt(Stream stream) => Convert.ToHexStringLower(SHA1.HashData(stream));

    /// <param name="key">At least 8 characters, of which the first 8 count.</param>
    /// <param name="iv">The same, or null.</param>
    public static string DESEncrypt(string data, string key, string? iv = null)
    {
        using var des = DES.Create();
        des.Key = EightBytes(key);
        return Convert.ToBase64String(des.EncryptCbc(Encoding.UTF8.GetBytes(data), iv == null ? DES_Keys : EightBytes(iv)));
    }

    /// <returns>null for data that is not Base64. A wrong key is an error.</returns>
    public static string? DESDecrypt(string data, string key, string? iv = null)
    {
        byte[] bytes;
        try
        {
            bytes = Convert.FromBase64String(data);
        }
        catch (FormatException)
        {
            return null;
        }
        using var des = DES.Create();
        des.Key = EightBytes(key);
        using var text = new StreamReader(new MemoryStream(des.DecryptCbc(bytes, iv == null ? DES_Keys : EightBytes(iv))));
        return text.ReadToEnd(); // passes over a byte-order mark
    }

    private static byte[] EightBytes(string text) => Encoding.UTF8.GetBytes(text[..8]);

    /// <param name="key">16 or 24 bytes.</param>
    public static string DES3Encrypt(string data, string key)
    {
        using var des = TripleDES.Create();
        des.Key = Encoding.UTF8.GetBytes(key);
        return Convert.ToBase64String(des.EncryptCbc(Encoding.UTF8.GetBytes(data), DES_Keys));
    }

    /// <returns>The empty text when anything is wrong with the data or the key.</returns>
    public static string DES3Decrypt(string data, string key)
    {
        try
        {
            using var des = TripleDES.Create();
            des.Key = Encoding.UTF8.GetBytes(key);
            return Encoding.UTF8.GetString(des.DecryptCbc(Convert.FromBase64String(data), DES_Keys));
        }
        catch (Exception e) when (e is CryptographicException or FormatException or ArgumentException)
        {
            return "";
        }
    }

    public static string RC4Encrypt(string key, string data) =>
        Convert.ToBase64String(RC4Output(Encoding.UTF8.GetBytes(key), Encoding.UTF8.GetBytes(data)));

    public static string RC4Decrypt(string key, string data) =>
        Encoding.UTF8.GetString(RC4Output(Encoding.UTF8.GetBytes(key), Convert.FromBase64String(data)));

    /// <inheritdoc cref="RC4Output"/>
    public static byte[] RC4Encrypt(byte[] key, byte[] data) => RC4Output(key, data);

    /// <inheritdoc cref="RC4Output"/>
    public static byte[] RC4Decrypt(byte[] key, byte[] data) => RC4Output(key, data);

    /// <summary>Changes the data in place and returns them. Enciphering and deciphering are the same.</summary>
    public static byte[] RC4Output(byte[] key, byte[] data)
    {
        new RC4Crypto(key).Output(data, 0);
        return data;
    }

    /// <summary>The permutation with which the key begins its stream.</summary>
    public static byte[] RC4Initalize(byte[] key)
    {
        if (key.Length == 0)
            throw new ArgumentException("The key is empty", nameof(key));
        var s = new byte[256];
        for (var i = 0; i < s.Length; i++)
            s[i] = (byte)i;
        for (int i = 0, j = 0; i < s.Length; i++)
        {
            j = (j + s[i] + key[i % key.Length]) & 255;
            Swap(s, i, j);
        }
        return s;
    }

    public static void Swap(byte[] s, int i, int j) => (s[i], s[j]) = (s[j], s[i]);
}

/// <summary>An RC4 stream that goes on where the last call stopped. For one stream on one thread.</summary>
public class RC4Crypto(byte[] key)
{
    private readonly byte[] _s = CryptoUtils.RC4Initalize(key);
    private int _i;
    private int _j;

    /// <summary>Changes the data in place, from the offset to their end.</summary>
    public void Output(byte[] data, int offset)
    {
        for (var at = offset; at < data.Length; at++)
        {
            _i = (_i + 1) & 255;
            _j = (_j + _s[_i]) & 255;
            CryptoUtils.Swap(_s, _i, _j);
            data[at] ^= _s[(_s[_i] + _s[_j]) & 255];
        }
    }
}
