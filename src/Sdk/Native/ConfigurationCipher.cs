using System;
using System.Security.Cryptography;
using System.Text;
using Brimhold.Engine;
using Brimhold.Framework.Util;

namespace Brimhold.Sdk.Native;

/// <summary>Opens the part of the application configuration that is only for the SDK: the cipher's start and then the text, as Base64.</summary>
[JavaName("com.orn.wrapper.sdk.service.request.ORNServerListDecryptUtilsWrapper")]
public static class ConfigurationCipher
{
    private const int StartLength = 16;

    /// <exception cref="CryptographicException">The text was enciphered with another key.</exception>
    /// <exception cref="FormatException"></exception>
    public static string decrypt(string text)
    {
        if (text.Length == 0)
            return "";
        var data = Convert.FromBase64String(text);
        if (data.Length <= StartLength)
            throw new FormatException("The text is too short");
        using var aes = Aes.Create();
        aes.Key = Encoding.UTF8.GetBytes(ClientSettings.Get("SDK_META_KEY"));
        return Encoding.UTF8.GetString(aes.DecryptCbc(data.AsSpan(StartLength), data.AsSpan(0, StartLength)));
    }
}
