using System;
using System.Security.Cryptography;
using System.Text;
using ORN.Foundation.Log;

namespace ORN.Base.Foundation.Helper;

/// <summary>
/// AES as the publisher's servers and the stored records use it. With a key text the mode is ECB, and the text's length of 16, 24 or
/// 32 bytes chooses the strength.
/// </summary>
public static class AESHelper
{
    /// <returns>Base64</returns>
    public static string AESEncrypt(string encryptString, string encryptKey) =>
        Convert.ToBase64String(AESEncrypt(Encoding.UTF8.GetBytes(encryptString), encryptKey));

    public static byte[] AESEncrypt(byte[] encryptByte, string encryptKey)
    {
        using var aes = With(Encoding.UTF8.GetBytes(encryptKey));
        return aes.EncryptEcb(encryptByte, PaddingMode.PKCS7);
    }

    /// <summary>Throws for bad Base64, a key of another length and a wrong key.</summary>
    public static string AESDecrypt(string decryptString, string decryptKey)
    {
        using var aes = With(Encoding.UTF8.GetBytes(decryptKey));
        return Encoding.UTF8.GetString(aes.DecryptEcb(Convert.FromBase64String(decryptString), PaddingMode.PKCS7));
    }

    /// <summary>In CBC mode.</summary>
    /// <returns>an empty array for what can't be deciphered</returns>
    public static byte[] AESDecrypt(byte[] cypher, byte[] rgbKey, byte[] iv)
    {
        try
        {
            using var aes = With(rgbKey);
            return aes.DecryptCbc(cypher, iv, PaddingMode.PKCS7);
        }
        catch (Exception e)
        {
            UniformLogger.Exception("AESHelper", "AESDecrypt", e);
            return [];
        }
    }

    private static Aes With(byte[] key)
    {
        var aes = Aes.Create();
        aes.Key = key;
        return aes;
    }
}
