using System;
using System.Buffers.Binary;
using System.IO;
using System.Security.Cryptography;
using System.Text;
using System.Xml;
using System.Xml.Linq;
using Brimhold.Engine;
using Brimhold.Framework.Util;
using ORN.Base.Foundation.Helper;
using ORN.Foundation.Log;

namespace ORN.Core.Configuration;

/// <summary>
/// Reads the packaged configuration and the testers' settings, both enciphered and signed. Nothing that is wrong with them stops the
/// SDK: it then runs with empty settings.
/// </summary>
public sealed class ORNConfigurationLoader
{
    private const string TAG = "ORNConfigurationLoader";
    private const string Usual = "conf.toml", DebugFile = "ornsdk.external.settings.txt";
    private const int Version = 1;

    /// <summary>What a kind of file is read with: the signer's public key, and the cipher's key and start, both locked with the private one.</summary>
    private sealed record Keys(string PublicKey, string Key, string Start)
    {
        public static Keys Of(string prefix) =>
            new(ClientSettings.Get(prefix + "_PUBLIC_KEY"), ClientSettings.Get(prefix + "_AES_KEY"), ClientSettings.Get(prefix + "_AES_IV"));
    }

    /// <summary>The packaged text as it was read.</summary>
    public string? CypherString { get; private set; }
    public string? PreCypherString { get; private set; }
    public string? ConfigName { get; set; }

    /// <summary>null until a packaged text has been found.</summary>
    public ORNFamilyProfile? FamilyProfile { get; private set; }

    /// <summary>null without a file.</summary>
    public ORNPreDebugProfile? PreDebugProfile { get; private set; }

    /// <summary>Without the ending ".txt", as built-in texts are named.</summary>
    public string ConfigPath
    {
        get
        {
            if (string.IsNullOrEmpty(ConfigName))
                ConfigName = Usual;
            var path = "ORNSDK/" + ConfigName;
            var ending = path.LastIndexOf(".txt", StringComparison.OrdinalIgnoreCase);
            return ending > 0 ? path[..ending] : path;
        }
    }

    public void Load()
    {
        UniformLogger.Debug(TAG, "load toml start : " + ConfigPath);
        if (BuiltIn.Load<TextAsset>(ConfigPath)?.Text is { } text)
        {
            UniformLogger.Debug(TAG, $"load toml content: {text.Length} characters");
            CypherString = text.Trim();
            FamilyProfile = CreateFromCypher(CypherString);
        }
        else
            UniformLogger.Error(TAG, "Can not load family configuration Assets/Resource/ORNSDK/conf.toml.txt, Please MAKE SURE for existance.");
        LoadDebugSettings();
        UniformLogger.Debug(TAG, "load toml end");
    }

    public ORNFamilyProfile CreateFromCypher(string text)
    {
        var profile = new ORNFamilyProfile();
        try
        {
            if (text.StartsWith("<?xml ", StringComparison.Ordinal))
                text = (XDocument.Parse(text).Element("config")?.Element("data")?.Value ?? "").Trim();
        }
        catch (XmlException e)
        {
            UniformLogger.Warn(TAG, "Can not parse configuration. " + e.Message, e);
            return profile;
        }
        if (Open(text, Keys.Of("SDK_CONFIG")) is { } json)
            profile.InitFromJson(json);
        return profile;
    }

    public ORNPreDebugProfile CreateFromCypherForPre(string text)
    {
        var profile = new ORNPreDebugProfile(text);
        if (Open(text, Keys.Of("SDK_DEBUG")) is { } json)
            profile.InitFromJson(json);
        return profile;
    }

    public ORNGuestLoginModel GetGuestLoginModel() => FamilyProfile?.Module.Account.GuestLoginModel ?? ORNGuestLoginModel.DEVICE_LOGIN_MODEL;

    public static int ReadInt32BE(byte[] bytes, int start) => BinaryPrimitives.ReadInt32BigEndian(bytes.AsSpan(start));

    private void LoadDebugSettings()
    {
        var path = $"{ORNSDKContext.DataPath}/ORNSDK/{DebugFile}";
        UniformLogger.Debug(TAG, "preConfigResourceFilePath: " + path);
        PreDebugProfile = null;
        try
        {
            if (!File.Exists(path))
                return;
            PreCypherString = File.ReadAllText(path);
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            UniformLogger.Error(TAG, $"Can not load pre configuration {DebugFile}, Please MAKE SURE for Exception.", e);
            return;
        }
        if (PreCypherString.Length == 0)
            UniformLogger.Debug(TAG, $"Can not load pre configuration {DebugFile}, Please MAKE SURE for Exception.");
        else
            PreDebugProfile = CreateFromCypherForPre(PreCypherString);
    }

    /// <returns>the JSON text; null, and a line in the log, when it is damaged or was changed by somebody else</returns>
    private static string? Open(string text, Keys keys)
    {
        byte[] plain;
        RSA signer;
        try
        {
            signer = RSAPublicKeyDecrypt.PublicKeyFromString(keys.PublicKey);
        }
        catch (Exception e) when (e is CryptographicException or FormatException)
        {
            UniformLogger.Error(TAG, "Can not decode public key. ", e);
            return null;
        }
        using (signer)
        {
            try
            {
                plain = AESHelper.AESDecrypt(Convert.FromBase64String(text), RSAPublicKeyDecrypt.Decrypt(keys.Key, signer), RSAPublicKeyDecrypt.Decrypt(keys.Start, signer));
            }
            catch (Exception e) when (e is CryptographicException or FormatException)
            {
                UniformLogger.Error(TAG, "Can't decrypt family profile. " + e.Message, e);
                return null;
            }
            try
            {
                if (ReadInt32BE(plain, 0) != Version)
                    throw new FormatException("Invalid family profile version.");
                var end = checked(8 + ReadInt32BE(plain, 4));
                var body = plain[end..];
                if (signer.VerifyData(MD5.HashData(body), plain[8..end], HashAlgorithmName.SHA256, RSASignaturePadding.Pkcs1))
                    return Encoding.UTF8.GetString(body);
                UniformLogger.Error(TAG, "Can't verify family profile. ");
            }
            catch (Exception e) when (e is CryptographicException or FormatException or ArgumentException or OverflowException)
            {
                UniformLogger.Error(TAG, "Can't parse family profile. " + e.Message, e);
            }
            return null;
        }
    }
}
