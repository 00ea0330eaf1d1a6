using System;
using System.Collections.Generic;
using System.Linq;
using System.Text;
using Newtonsoft.Json.Linq;
using ORN.Base.Foundation.Helper;
using ORN.Base.Foundation.ORNObject;
using ORN.Bridge.Common;
using ORN.Core.Components;
using ORN.Foundation.Helpers;
using ORN.Foundation.Log;
using ORN.Foundation.Wrappers;

namespace ORN.Core.Configuration;

/// <summary>Whose requests get the additional signature, and the keys for it.</summary>
public sealed class ORNCryptoConfigV1
{
    public string[] EnableAnticheatGameIDs { get; private init; } = [];
    public string[] DisableSDKVersions { get; private init; } = [];
    public string? VersionName { get; private init; }
    public int RSAEncryptionType { get; private init; }
    public string RSAEncryptionKey { get; private init; } = "";

    /// <summary>Key material for the native routine, in Base64.</summary>
    public string Data { get; private init; } = "";

    public static ORNCryptoConfigV1 ParseFromJson(string text)
    {
        var v1 = JsonText.ParseObject(text)["v1"] as JObject ?? throw new FormatException("There is no \"v1\"");
        var version = (string?)v1["version"];
        return new()
        {
            EnableAnticheatGameIDs = v1["enable_anticheat"]?.ToObject<string[]>() ?? [],
            DisableSDKVersions = v1["disable_sdk_version"]?.ToObject<string[]>() ?? [],
            VersionName = string.IsNullOrEmpty(version) ? null : "v1." + version,
            RSAEncryptionType = (int?)v1["rsa_encryption"]?["type"] ?? 0,
            RSAEncryptionKey = (string?)v1["rsa_encryption"]?["key"] ?? "",
            Data = (string?)v1["data"] ?? "",
        };
    }
}

/// <summary>
/// Holds the configuration of the additional signature that account requests may carry. The configuration has it turned off, and none
/// is packaged: then nothing here does anything.
/// </summary>
public sealed class CryptoConfigManager
{
    private const string TAG = "CryptoConfigManager";

    private static readonly CryptoConfigManager shareInstance = new();

    /// <summary>As it was packaged, enciphered.</summary>
    private static readonly byte[] cryptoConfig = [];

    private bool parseState;
    private string messsage = "";

    public ORNCryptoConfigV1? CryptoConfigV1 { get; private set; }

    public static CryptoConfigManager ShareInstance() => shareInstance;

    private static bool IsOn => ComponentManager.DataCenterCmpt().Configuration.IsHTTPCryptoEnable;

    public void Initialize() => UniformLogger.Debug(TAG, "Initialize");

    public void Uninitialize()
    {
        UniformLogger.Debug(TAG, "Uninitialize");
        (CryptoConfigV1, parseState) = (null, false);
    }

    public void ParseCryptoConfigIfNeed()
    {
        if (!IsOn || parseState)
            return;
        UniformLogger.Info(TAG, "ParseCryptoConfig");
        try
        {
            var text = NativeCrypto.Call("FishSign", ("method_bytes", CryptoConst.STEGANOGRAPHY), ("data_bytes", cryptoConfig));
            CryptoConfigV1 = ORNCryptoConfigV1.ParseFromJson(Encoding.UTF8.GetString(text));
            (parseState, messsage) = (true, "");
        }
        catch (Exception e)
        {
            messsage = e.Message.Length > 0 ? e.Message : "unknow error";
            UniformLogger.Exception(TAG, "SetDeRegisterConfig", e);
        }
    }

    public CryptoV1 CreateCrypto(ORNConfiguration configuration) => new(cryptoConfig.Length, CryptoConfigV1, configuration);

    public void SendEventIfNeed()
    {
        if (!IsOn)
            return;
        ComponentManager.EventCmpt().LogCryptoForReceiveFile(cryptoConfig.Length);
        ComponentManager.EventCmpt().LogCryptoForParseFile(parseState, messsage, CryptoConfigV1?.VersionName ?? "");
    }
}

/// <summary>An additional signature, or the step at which it failed.</summary>
public sealed class DeRegisterSignInfo
{
    public string? Sign;
    public bool ParsingConfiguration = true, AES = true, SignNative = true, RSA = true, Success = true;
}

/// <summary>Decides for one request whether it gets the additional signature, and makes it.</summary>
public sealed class CryptoV1(long cryptoConfigLen, ORNCryptoConfigV1? cryptoConfigV1, ORNConfiguration configuration)
{
    private const string TAG = "CryptoV1";
    private const int ShortestConfig = 1024;

    public string? VersionName { get; } = cryptoConfigV1?.VersionName;

    public bool IsErrorForConfigLen() => cryptoConfigLen < ShortestConfig;

    public bool EnableAnticheat()
    {
        if (!configuration.IsHTTPCryptoEnable || IsErrorForConfigLen() || cryptoConfigV1 == null)
            return false;
        var version = ORNSDKContext.Version.GenerateCodebase();
        return !cryptoConfigV1.DisableSDKVersions.Any(one => one == "*" || one == version)
            && cryptoConfigV1.EnableAnticheatGameIDs.Any(one => one == "*" || one == configuration.GameId);
    }

    /// <summary>Whether the newer padding is in use.</summary>
    public bool RSAPaddingType() => (uint?)cryptoConfigV1?.RSAEncryptionType > 1;

    /// <param name="queryForSign">In this order.</param>
    public DeRegisterSignInfo Sign(string currentTimeStamp, Dictionary<string, string> queryForSign)
    {
        if (cryptoConfigV1 is not { } config)
            return new() { ParsingConfiguration = false, Success = false };
        var aes = Step("p1001", () => Mix(config, queryForSign));
        if (aes.Length == 0)
            return new() { AES = false, Success = false };
        var md5 = Encoding.UTF8.GetBytes(MD5Helper.GetMd5String($"{aes}&{currentTimeStamp}"));
        var signed = Step("p1002", () => Encoding.UTF8.GetString(
            NativeCrypto.Call("FishSign", ("method_bytes", CryptoConst.CGI_SIGN_V2), ("data_bytes", md5), ("key_bytes", Convert.FromBase64String(config.Data)))));
        if (signed.Length == 0)
            return new() { SignNative = false, Success = false };
        var rsa = Step("p1003", () => RSAHelper.Encrypt(signed, config.RSAEncryptionKey, RSAPaddingType()));
        return rsa.Length == 0 ? new() { RSA = false, Success = false } : new() { Sign = rsa };
    }

    private string Mix(ORNCryptoConfigV1 config, Dictionary<string, string> query)
    {
        var context = -1;
        foreach ((var key, var value) in query)
        {
            var handle = NativeCrypto.Execute("FishSpriteCtx", ("ctx", context), ("key_str", key), ("value", value));
            if (context == -1)
                context = (int)(handle ?? throw new InvalidOperationException("The native routine has no answer"));
        }
        var keys = Convert.FromBase64String(config.Data);
        return Encoding.UTF8.GetString(NativeCrypto.Call("FishSpriteCtxCalc", ("ctx", context), ("version", VersionName ?? ""), ("key_bytes", keys)));
    }

    /// <returns>empty text after a failure, which the statistics hear of</returns>
    private string Step(string code, Func<string> work)
    {
        try
        {
            var result = work();
            ComponentManager.EventCmpt().LogCryptoForEncrypt(code, true, "", VersionName ?? "");
            return result;
        }
        catch (Exception e)
        {
            UniformLogger.Exception(TAG, "Sign", e);
            ComponentManager.EventCmpt().LogCryptoForEncrypt(code, false, e.Message, VersionName ?? "");
            return "";
        }
    }
}

/// <summary>The native layer's own cipher, reached over the bridge.</summary>
internal static class NativeCrypto
{
    public static object? Execute(string function, params (string Name, object Value)[] arguments)
    {
        var command = new Dictionary<string, object> { ["fun_name"] = function };
        foreach ((var name, var value) in arguments)
            command[name] = value;
        return ORNBridge.ExecuteCommonBridge("crypto://sdkcrypto/crypto", command, null);
    }

    public static byte[] Call(string function, params (string Name, object Value)[] arguments) =>
        Execute(function, arguments) as byte[] ?? throw new InvalidOperationException("The native routine has no answer");
}
