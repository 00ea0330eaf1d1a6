using System;
using Newtonsoft.Json.Linq;
using ORN.Base.Foundation.ORNObject;
using ORN.Core;
using ORN.Core.Components.Session;
using ORN.Foundation.Log;

namespace Brimhold.Sdk.Account;

/// <summary>Makes sessions of the member service's answers. The life of an access key counts from the moment of reading.</summary>
public class SessionParse
{
    private const string TAG = "SessionParse";

    /// <summary>Reads the answer to a login.</summary>
    /// <exception cref="FormatException">Something is missing without which nobody is logged in; other exceptions tell of unreadable values.</exception>
    public ORNSession Parse(ORNJObject data)
    {
        UniformLogger.Debug(TAG, "------- QuickCreate");
        string userId = Need<string>(data.JObject, "user_id"), accessKey = Need<string>(data.JObject, "access_token");
        if (userId.Length == 0 || accessKey.Length == 0)
            throw new FormatException("The login names no user, or has no key");
        var tokenInfo = Need<JObject>(data.JObject, "token_info");
        var session = new ORNSession();
        session.SetLoginType(ORNLoginType.GetLoginType((string?)tokenInfo["type"]));
        session.SetUserId(userId);
        session.SetAccesskey(accessKey);
        session.SetThirdPlatformId((string?)tokenInfo["key"]);
        session.SetTimeToVerify(ORNSDKContext.GetNowTimeStamp() + Need<long>(tokenInfo, "lifecycle"));
        try
        {
            ReadSSOToken(data, session);
            UniformLogger.Debug(TAG, $"get ssotokenExpirationTime:{session.GetSSOTokenExpirationTime()} when login");
        }
        catch (Exception e)
        {
            UniformLogger.Warn(TAG, "", e);
        }
        return session;
    }

    /// <summary>Reads the answer to the check of an access key, which doesn't say whose it is.</summary>
    /// <inheritdoc cref="Parse" path="/exception"/>
    public ORNSession Parse2(ORNJObject data)
    {
        var session = new ORNSession();
        session.SetTimeToVerify(ORNSDKContext.GetNowTimeStamp() + Need<long>(data.JObject, "lifecycle"));
        session.SetAccesskey(Need<string>(data.JObject, "access_token"));
        ReadSSOToken(data, session);
        return session;
    }

    /// <summary>All of it may be missing. What is read before a failure stays.</summary>
    private static void ReadSSOToken(ORNJObject data, ORNSession session)
    {
        session.SetSSOToken(data.GetFiled<string>("sso_token.token", null));
        session.SetSSOTokenExpirationTime(data.GetFiled("sso_token.expires_at", 0L));
        session.SetSSOTokenCreateTime(data.GetFiled("sso_token.created_at", 0L));
    }

    private static T Need<T>(JObject? data, string name) =>
        data?[name] is { Type: not JTokenType.Null } value && value.ToObject<T>() is { } read ? read : throw new FormatException($"There is no \"{name}\"");
}
