using System;
using System.Security.Cryptography;
using System.Text;
using Brimhold.Framework.Util;

namespace Quarn.Runtime.Driving.Encrypt;

/// <summary>A cipher from text to text.</summary>
public interface IEncryptData
{
    string? Encrypt(string text, string password);
    string? Decrypt(string text, string password);
}

/// <summary>AES with a password of 16, 24 or 32 bytes and one fixed initialisation vector. Cipher text is Base64.</summary>
public class AESEncryptData : IEncryptData
{
    private static readonly byte[] EncryptIV = Encoding.UTF8.GetBytes(ClientSettings.Get("EncryptIV"));

    /// <returns>null when the cipher refuses, for instance a password of another length.</returns>
    public string? Encrypt(string text, string password) =>
        Run(password, aes => Convert.ToBase64String(aes.EncryptCbc(Encoding.UTF8.GetBytes(text), EncryptIV)));

    /// <summary>Text that is not Base64 is an error.</summary>
    /// <returns>null when the cipher refuses, for instance a wrong password.</returns>
    public string? Decrypt(string text, string password)
    {
        var bytes = Convert.FromBase64String(text);
        return Run(password, aes => Encoding.UTF8.GetString(aes.DecryptCbc(bytes, EncryptIV)));
    }

    private static string? Run(string password, Func<Aes, string> cipher)
    {
        using var aes = Aes.Create();
        try
        {
            aes.Key = Encoding.UTF8.GetBytes(password);
            return cipher(aes);
        }
        catch (Exception e) when (e is CryptographicException or ArgumentException)
        {
            return null;
        }
    }
}

/// <summary>Enciphers with the client's own password.</summary>
public static class EncryptDataHlper
{
    private const int KeyBytes = 16;

    // The password is shorter than a key: zero bytes fill it up.
    private static readonly string CryptKey = ClientSettings.Get("CryptKey").PadRight(KeyBytes, '\0');
    private static readonly IEncryptData crypter = new AESEncryptData();

    public static string? EncryptData(string encryptString) => crypter.Encrypt(encryptString, CryptKey);

    public static string? DecryptData(string decryptString) => crypter.Decrypt(decryptString, CryptKey);
}
