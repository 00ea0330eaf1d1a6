using System;
using System.Linq;
using Newtonsoft.Json;
using Newtonsoft.Json.Linq;
using ORN.Base.Foundation.Extensions;
using ORN.Base.Foundation.ORNObject;
using ORN.Foundation.Helpers;
using ORN.Foundation.Log;

namespace ORN.Core.Components.Session;

/// <summary>
/// The secret part of a stored session. It names its user and how he has logged in, because the program may end between the writing of
/// both parts: a key must never come back with another player's name, nor lead him to another account when it has expired.
/// </summary>
public sealed class SessionInformation(string accessKey = "", string? ssoTokenData = null, string? userId = null, string? loginType = null)
{
    private const string TAG = "SessionInformation";

    public string AccessKey { get; private set; } = accessKey;
    public string? SSOTokenData { get; private set; } = ssoTokenData;

    /// <summary>null in records of old versions.</summary>
    public string? UserId { get; private set; } = userId;

    /// <inheritdoc cref="UserId"/>
    public string? LoginType { get; private set; } = loginType;

    public string ToJson() =>
        new JObject { ["accessKey"] = AccessKey, ["SSOToken"] = SSOTokenData, ["userId"] = UserId, ["loginType"] = LoginType }.ToSimpleString();

    public static SessionInformation CreateFromJson(string text)
    {
        var information = new SessionInformation();
        if (text.Length == 0)
            return information;
        try
        {
            var record = JsonText.ParseObject(text);
            information.UserId = (string?)record["userId"];
            information.LoginType = (string?)record["loginType"];
            information.AccessKey = (string?)record["accessKey"] ?? "";
            information.SSOTokenData = (string?)record["SSOToken"];
        }
        catch (Exception e) when (e is JsonException or ArgumentException)
        {
            UniformLogger.Warn(TAG, "", e);
        }
        return information;
    }
}

/// <summary>Keeps the player's login from one run to the next, its keys apart and enciphered.</summary>
public sealed class SessionLocalStorage : ISessionLocalStorage
{
    private const string TAG = "SessionLocalStorage";
    private const string LoginType = "orn.sdk.account.login.type", UserId = "orn.sdk.account.ornid", ThirdPlatformId = "orn.sdk.account.third.platform.id";
    private const string TokenExpiry = "orn.sdk.account.ssotoken.time.to.verify", TokenCreation = "orn.sdk.account.ssotoken.time.to.create";
    private const string KeyExpiry = "orn.sdk.account.time.to.verify";

    /// <summary>Where old versions kept keys in the clear.</summary>
    private const string ClearKey = "orn.sdk.account.accesskey", ClearThirdPlatformKey = "orn.sdk.account.third.platform.accessKey";

    private static SensitiveInformationObfuscator obfuscator = new("");

    public SessionLocalStorage() => obfuscator = new SensitiveInformationObfuscator("");

    public void SetIndexSeed(string seed) => obfuscator.SetIndexSeed(seed);

    public void Write(ORNSession session)
    {
        UniformLogger.Debug(TAG, $"Write TimeToVerify : {session.GetTimeToVerify()}");
        SetIndexSeed(session.GetUserId());
        LocalStorage.WriteString(LoginType, session.GetLoginType()?.Name);
        LocalStorage.WriteString(UserId, session.GetUserId());
        LocalStorage.WriteString(ThirdPlatformId, session.GetThirdPlatformId());
        LocalStorage.WriteLong(TokenExpiry, session.GetSSOTokenExpirationTime());
        LocalStorage.WriteLong(TokenCreation, session.GetSSOTokenCreateTime());
        LocalStorage.WriteLong(KeyExpiry, session.GetTimeToVerify());
        WriteSensitiveInformation(session);
    }

    public void WriteSensitiveInformation(ORNSession session)
    {
        UniformLogger.Debug(TAG, "WriteSensitiveInformation");
        obfuscator.WriteData(new SessionInformation(session.GetAccesskey(), session.GetSSOToken(), session.GetUserId(), session.GetLoginType()?.Name).ToJson());
        // One that couldn't be moved would otherwise come back at the next start, with this player's name.
        if (LocalStorage.ReadString(ClearKey) is { Length: > 0 } clear && clear != session.GetAccesskey())
            LocalStorage.DeleteKey(ClearKey);
    }

    public ORNSession Read()
    {
        UniformLogger.Debug(TAG, "Read ....");
        var user = LocalStorage.ReadString(UserId);
        var session = new ORNSession();
        session.SetLoginType(ORNLoginType.GetLoginType(LocalStorage.ReadString(LoginType)));
        session.SetUserId(user);
        SetIndexSeed(user);
        if (LocalStorage.ReadString(ClearThirdPlatformKey).Length > 0)
            LocalStorage.DeleteKey(ClearThirdPlatformKey);
        var secrets = ReadSecrets(user);
        if (secrets.AccessKey.Length == 0 && FindOwnLogin() is { } kept)
        {
            UniformLogger.Warn(TAG, "The stored values and the stored keys name different users; the keys count");
            secrets = kept;
            session.SetUserId(kept.UserId);
        }
        session.SetAccesskey(secrets.AccessKey);
        if (secrets is { AccessKey.Length: > 0, LoginType: { } type })
            session.SetLoginType(ORNLoginType.GetLoginType(type));
        if (!string.IsNullOrEmpty(secrets.SSOTokenData))
        {
            UniformLogger.Debug(TAG, "The stored session has a token");
            session.SetSSOToken(secrets.SSOTokenData);
        }
        session.SetThirdPlatformId(LocalStorage.ReadString(ThirdPlatformId));
        session.SetTimeToVerify(ReadTime(KeyExpiry));
        session.SetSSOTokenExpirationTime(ReadTime(TokenExpiry));
        session.SetSSOTokenCreateTime(ReadTime(TokenCreation));
        UniformLogger.Debug(TAG, $"loginType:{session.GetLoginType()?.Name} | UserId: {user} | timeToVerify(local):{session.GetTimeToVerify()}");
        return session;
    }

    private static SessionInformation ReadSecrets(string user)
    {
        if (LocalStorage.ReadString(ClearKey) is not { Length: > 0 } clear)
            return ReadStored(user);
        var taken = new SessionInformation(clear, null, user);
        obfuscator.WriteData(taken.ToJson());
        // Only once the store gives it back. An empty value would uncover the key's older form.
        if (ReadStored(user).AccessKey == clear)
            LocalStorage.DeleteKey(ClearKey);
        return taken;
    }

    private static SessionInformation ReadStored(string user)
    {
        var stored = SessionInformation.CreateFromJson(obfuscator.ReadData());
        if (stored.UserId == null || stored.UserId == user)
            return stored;
        UniformLogger.Warn(TAG, "The stored keys belong to another user");
        return new();
    }

    /// <summary>
    /// The stored values may be damaged, and name a former player or nobody. Whoever had signed in with an account of his own would then be
    /// led to the device's account without a word.
    /// </summary>
    private static SessionInformation? FindOwnLogin() => obfuscator.ReadAll().Select(SessionInformation.CreateFromJson).FirstOrDefault(kept =>
        kept is { AccessKey.Length: > 0, UserId.Length: > 0 } && ORNLoginType.GetLoginType(kept.LoginType) is var type
        && type != ORNLoginType.None && type != ORNLoginType.Guest);

    /// <returns>0 for what is no number</returns>
    private static long ReadTime(string key) => long.TryParse(LocalStorage.ReadString(key), out var time) ? time : 0;
}
