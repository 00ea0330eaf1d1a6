using ORN.Core.Error;
using ORN.Foundation.Log;

namespace ORN.Core.Components.Session;

public delegate void ORNRequestWebSSOTokenCompleteDelegate(ORNError error, string? webSSOToken);

/// <summary>One user's login. Times are Unix time in seconds.</summary>
public class ORNSession : ISession
{
    private const string TAG = "ORNSession";

    private ORNLoginType? loginType;
    private string userId = "", accessKey = "", ssotoken = "";
    private string? thirdPlatformId;
    private long accessKeyExpireTimeStamp, ssotokenExpirationTime, ssotokenCreateTime;
    private bool isAccountNewlyCreated;

    /// <summary>Whether there is a key at all; it may have expired.</summary>
    public virtual bool IsValid()
    {
        var isValid = loginType != ORNLoginType.None && accessKey.Length > 0;
        UniformLogger.Debug(TAG, "Session is " + (isValid ? "valid" : "invalid"));
        return isValid;
    }

    public virtual string GetAccesskey() => accessKey;
    public virtual ORNLoginType? GetLoginType() => loginType;
    public virtual string GetUserId() => userId;
    public virtual string GetSSOToken() => ssotoken;
    public virtual bool IsAccountNewlyCreated() => isAccountNewlyCreated;
    public virtual bool IsSessionExpired() => ORNSDKContext.GetNowTimeStamp() > accessKeyExpireTimeStamp;
    public virtual long GetSSOTokenExpirationTime() => ssotokenExpirationTime;
    public virtual long GetSSOTokenCreateTime() => ssotokenCreateTime;

    /// <summary>When the access key must be verified again.</summary>
    public virtual long GetTimeToVerify() => accessKeyExpireTimeStamp;

    /// <summary>The user's id on the platform of the login type.</summary>
    public virtual string? GetThirdPlatformId() => thirdPlatformId;

    public virtual void DumpToLogCat()
    {
        UniformLogger.Debug(TAG, "Session loginType:" + loginType?.Name);
        UniformLogger.Debug(TAG, "Session ORN Id: " + userId);
        UniformLogger.Debug(TAG, $"Session accessKey timeToVerify: {accessKeyExpireTimeStamp}");
    }

    /// <summary>An empty key leaves the one that is there.</summary>
    public void SetAccesskey(string? key)
    {
        if (!string.IsNullOrEmpty(key))
            accessKey = key;
    }

    public void SetUserId(string? id) => userId = id ?? "";
    public void SetSSOToken(string? token) => ssotoken = token ?? "";
    public void SetThirdPlatformId(string? id) => thirdPlatformId = id ?? "";
    public void SetLoginType(ORNLoginType? type) => loginType = type;
    public void SetIsAccountNewlyCreated(bool isNew) => isAccountNewlyCreated = isNew;

    public void SetTimeToVerify(long time)
    {
        UniformLogger.Debug(TAG, $"SetTimeToVerify:{time}");
        accessKeyExpireTimeStamp = time;
    }

    public void SetSSOTokenExpirationTime(long time)
    {
        UniformLogger.Debug(TAG, $"SetSSOTokenExpirationTime:{time}");
        ssotokenExpirationTime = time;
    }

    public void SetSSOTokenCreateTime(long time)
    {
        UniformLogger.Debug(TAG, $"SetSSOTokenCreateTime:{time}");
        ssotokenCreateTime = time;
    }

    /// <param name="tag">Who wants it, for the statistics.</param>
    public void RequestSSOTokenForWeb(string tag, ORNRequestWebSSOTokenCompleteDelegate? complete) =>
        ComponentManager.SessionCmpt().RequestSSOTokenForWeb(tag, (error, token) => complete?.Invoke(error.GetError(), token));
}
