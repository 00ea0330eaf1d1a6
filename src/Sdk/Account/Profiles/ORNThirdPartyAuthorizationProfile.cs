using System;
using System.Collections.Generic;
using Newtonsoft.Json;
using Newtonsoft.Json.Linq;
using ORN.Base.Foundation.ORNObject;
using ORN.Core.Components.Session;
using ORN.Foundation.Log;

namespace Brimhold.Sdk.Account;

/// <summary>How a sign-in on another platform has ended.</summary>
public enum ORNThirdPartyAccountProfileResult
{
    Canceled = 0,
    Error = 1,
    Success = 2,
}

/// <summary>
/// What a sign-in on another platform has yielded, and with which the member service knows the player. It holds credentials: never for
/// the log.
/// </summary>
public class ORNThirdPartyAuthorizationProfile
{
    protected ORNLoginType platform = ORNLoginType.None;
    protected string? token;
    private ORNThirdPartyAccountProfileResult thirdPartyAccountProfileResult;

    public virtual ORNLoginType GetPlatform() => platform;
    public virtual void SetToken(string? token) => this.token = token;

    /// <summary>The credentials as the member service reads them.</summary>
    public virtual string ToJSON() => ToJson(("token", token));

    public void SetPlatform(ORNLoginType platform) => this.platform = platform;
    public string? GetToken() => token;
    public ORNThirdPartyAccountProfileResult GetThirdPartyAccountProfileResult() => thirdPartyAccountProfileResult;
    public void SetThirdPartyAccountProfileResult(ORNThirdPartyAccountProfileResult result) => thirdPartyAccountProfileResult = result;

    /// <summary>In this order, without blanks; what is missing becomes empty text.</summary>
    protected static string ToJson(params ReadOnlySpan<(string Name, string? Value)> members)
    {
        var json = new JObject();
        foreach ((var name, var value) in members)
            json[name] = value ?? "";
        return json.ToString(Formatting.None);
    }
}

public class ORNAppleAccountAuthorizationProfile : ORNThirdPartyAuthorizationProfile
{
    public string? idToken, authCode, username, email, clientId;

    public override ORNLoginType GetPlatform() => ORNLoginType.Apple;

    public override string ToJSON() => ToJson(("id_token", idToken), ("code", authCode), ("name", username), ("email", email), ("client_id", clientId));
}

public class ORNFacebookAccountAuthorizationProfileV2 : ORNThirdPartyAuthorizationProfile
{
    private string? idToken = "";

    public ORNFacebookAccountAuthorizationProfileV2() => platform = ORNLoginType.Facebook;

    public void SetIDToken(string? idToken) => this.idToken = idToken;

    public override string ToJSON() => ToJson(("token", token), ("id_token", idToken));
}

public class ORNGameCenterAccountAuthenticationProfile : ORNThirdPartyAuthorizationProfile
{
    private const string TAG = "ORNGameCenterAccountAuthenticationProfile";

    public string? publicKeyUrl, timestamp, signature, salt, playerID, bundleID, displayName, gamePlayerID, teamPlayerID;

    public override ORNLoginType GetPlatform() => ORNLoginType.GameCenter;

    /// <param name="token">A JSON object that proves who the player is. One that can't be read changes nothing.</param>
    public override void SetToken(string? token)
    {
        if (string.IsNullOrEmpty(token))
            return;
        try
        {
            var proof = JsonText.ParseObject(token);
            string Read(string name) => (string?)proof[name] ?? "";
            // All or none: what is read in part proves nothing.
            (publicKeyUrl, timestamp, signature, salt, playerID, bundleID, displayName, gamePlayerID, teamPlayerID) =
                (Read("publicKeyUrl"), Read("timestamp"), Read("signature"), Read("salt"), Read("playerID"), Read("bundleID"), Read("displayName"),
                    Read("gamePlayerID"), Read("teamPlayerID"));
        }
        catch (Exception e) when (e is JsonException or ArgumentException)
        {
            UniformLogger.Error(TAG, "SetToken Exception:" + e.Message);
        }
    }

    public override string ToJSON()
    {
        var json = new JObject
        {
            ["publicKeyUrl"] = publicKeyUrl,
            ["timestamp"] = timestamp,
            ["signature"] = signature,
            ["salt"] = salt,
            ["playerID"] = playerID,
            ["bundleID"] = bundleID,
            ["displayName"] = displayName,
        };
        if (!string.IsNullOrEmpty(gamePlayerID))
            json["gamePlayerID"] = gamePlayerID;
        if (!string.IsNullOrEmpty(teamPlayerID))
            json["teamPlayerID"] = teamPlayerID;
        return json.ToString(Formatting.None);
    }
}

public enum ORNGoogleAccountTokenType
{
    IdToken = 0,
    AccessToken = 1,
}

public class ORNGoogleAccountAuthenticationProfile : ORNThirdPartyAuthorizationProfile
{
    private ORNGoogleAccountTokenType tokenType;

    public override ORNLoginType GetPlatform() => ORNLoginType.GooglePlus;

    public void SetTokenType(ORNGoogleAccountTokenType tokenType) => this.tokenType = tokenType;

    public override string ToJSON() => ToJson(("token", token), ("token_type", ORNAccountTokenTypeUtils.GetTokenTypeName((ORNAccountTokenType)tokenType)));
}

/// <summary>What Play Games tells of the player who is signed in there.</summary>
public class GooglePGSAuthenticationProfileResult
{
    public string? AuthCode { get; set; }
    public string? PlayerId { get; set; }
    public string? Title { get; set; }
    public string? DisplayName { get; set; }
    public long RetrievedTimestamp { get; set; }
}

public class ORNGooglePGSAccountAuthenticationProfile(GooglePGSAuthenticationProfileResult result) : ORNThirdPartyAuthorizationProfile
{
    private readonly string? playerId = result.PlayerId, gameAuthCode = result.AuthCode;

    public override ORNLoginType GetPlatform() => ORNLoginType.GooglePGS;
    public string? GetPlayerId() => playerId;
    public string? GetGameAuthCode() => gameAuthCode;

    public override string ToJSON() => ToJson(("player_id", playerId), ("auth_code", gameAuthCode));
}

public class ORNHuaweiAuthenticationProfile : ORNThirdPartyAuthorizationProfile
{
    public string? PlayerId { get; set; }
    public string? DisplayName { get; set; }
    public string? AccessToken { get; set; }
    public string? OpenId { get; set; }
    public string? UnionId { get; set; }

    public override string ToJSON() => ToJson(("player_id", PlayerId), ("union_id", UnionId), ("display_name", DisplayName),
        ("access_token", AccessToken), ("open_id", OpenId), ("version", "2.0"));
}

/// <summary>The publisher's own account.</summary>
public class ORNPassportAuthorizationProfile : ORNThirdPartyAuthorizationProfile
{
    public bool IsAccountNewlyCreated { get; set; }

    public override ORNLoginType GetPlatform() => ORNLoginType.ORNAccount;
}

public class ORNVKAccountAuthenticationProfile : ORNThirdPartyAuthorizationProfile
{
    public string? captchaSid, captchaKey;

    public override ORNLoginType GetPlatform() => ORNLoginType.VK;

    public override string ToJSON() => ToJson(("token", token), ("captcha_sid", captchaSid), ("captcha_key", captchaKey));
}

public class ORNVKAccountAuthenticationProfileV2 : ORNThirdPartyAuthorizationProfile
{
    private ORNAccountTokenType tokenType;

    public override ORNLoginType GetPlatform() => ORNLoginType.VK;

    public void SetTokenType(ORNAccountTokenType tokenType) => this.tokenType = tokenType;

    public override string ToJSON() => ToJson(("token", token), ("token_type", ORNAccountTokenTypeUtils.GetTokenTypeName(tokenType)));
}

/// <summary>The characters that an account of the publisher manages.</summary>
public class ORNSelfManagedCharacterResult
{
    public List<string> UserIds = [];

    /// <summary>How many it may have.</summary>
    public int Limit;

    /// <summary>With which to log in to one of them.</summary>
    public ORNThirdPartyAuthorizationProfile? Profile;
}
