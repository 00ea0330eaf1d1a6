using System;
using System.Security.Cryptography;
using System.Text;

namespace ORN.Foundation.Helpers;

public static class RSAHelper
{
    /// <param name="key">The public key's X.509 form in Base64.</param>
    /// <param name="paddingType">true pads with OAEP and SHA-1, false by the older PKCS #1 v1.5</param>
    /// <returns>Base64</returns>
    public static string Encrypt(string info, string key, bool paddingType)
    {
        using var rsa = RSA.Create();
        rsa.ImportSubjectPublicKeyInfo(Convert.FromBase64String(key), out _);
        return Convert.ToBase64String(rsa.Encrypt(Encoding.UTF8.GetBytes(info), paddingType ? RSAEncryptionPadding.OaepSHA1 : RSAEncryptionPadding.Pkcs1));
    }
}
