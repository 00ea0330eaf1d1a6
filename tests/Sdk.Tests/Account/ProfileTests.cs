/*
 * Checks texts that pass between the SDK and the account services, without a stage or a server.
 * Profiles must turn into the exact JSON expected, SessionParse must turn a login answer into a
 * session or throw, and the header builder must sign its fields in a fixed order. Two tests pin
 * the SDK's static clock to get predictable times and put it back to null afterwards, since the
 * setting outlives the test.
 */
using System;
using System.Collections.Generic;
using Brimhold.Sdk.Account;
using ORN.Base.Foundation.ORNObject;
using ORN.Core;
using Xunit;

namespace Brimhold.Sdk.Tests.Account;

/// <summary>What the member service reads, and what it writes.</summary>
public sealed class ProfileTests
{
    /// <summary>
    /// The timestamp is a number here but is written as the string "5", and the missing displayName
    /// is written as an empty string.
    /// </summary>
    private const string GameCenterProof = """{"publicKeyUrl":"u","timestamp":5,"signature":"s","salt":"g","playerID":"p","bundleID":"b"}""";

    /// <summary>
    /// Each row holds a profile, the token given to it, its platform name and its JSON. The JSON is
    /// compared as text, so the order of the keys counts, and missing values must appear as empty
    /// strings. Not every profile writes the token: Apple's takes id_token from idToken, and the
    /// "a" given to the Play Games and Huawei profiles appears nowhere.
    /// </summary>
    public static TheoryData<ORNThirdPartyAuthorizationProfile, string?, string, string> Profiles { get; } = new()
    {
        { new ORNPassportAuthorizationProfile(), "a", "ornaccount", """{"token":"a"}""" },
        { new ORNPassportAuthorizationProfile(), "a\"b\\c d", "ornaccount", """{"token":"a\"b\\c d"}""" },
        { new ORNFacebookAccountAuthorizationProfileV2(), "a", "facebook", """{"token":"a","id_token":""}""" },
        { new ORNGoogleAccountAuthenticationProfile(), null, "googleplus", """{"token":"","token_type":"id_token"}""" },
        { new ORNVKAccountAuthenticationProfileV2(), "a", "vk", """{"token":"a","token_type":"id_token"}""" },
        { new ORNVKAccountAuthenticationProfile(), "a", "vk", """{"token":"a","captcha_sid":"","captcha_key":""}""" },
        { new ORNGooglePGSAccountAuthenticationProfile(new() { PlayerId = "p", AuthCode = "c" }), "a", "googlepgs", """{"player_id":"p","auth_code":"c"}""" },
        { new ORNAppleAccountAuthorizationProfile { idToken = "i" }, "a", "apple", """{"id_token":"i","code":"","name":"","email":"","client_id":""}""" },
        { new ORNHuaweiAuthenticationProfile { PlayerId = "p" }, "a", "none", """{"player_id":"p","union_id":"","display_name":"","access_token":"","open_id":"","version":"2.0"}""" },
        { new ORNGameCenterAccountAuthenticationProfile(), GameCenterProof, "applegamecenter", """{"publicKeyUrl":"u","timestamp":"5","signature":"s","salt":"g","playerID":"p","bundleID":"b","displayName":""}""" },
    };

    [Theory]
    [MemberData(nameof(Profiles))]
    public void AProfileIsWrittenAsTheServiceReadsIt(ORNThirdPartyAuthorizationProfile profile, string? token, string type, string json)
    {
        profile.SetToken(token);
        Assert.Equal((type, json), (profile.GetPlatform().Name, profile.ToJSON()));
    }

    [Fact]
    public void AnUnreadableProofChangesNothing()
    {
        var profile = new ORNGameCenterAccountAuthenticationProfile();
        profile.SetToken(GameCenterProof);
        var json = profile.ToJSON();
        // The last token is the hard one: its publicKeyUrl is readable and only its salt has the
        // wrong type. Taking over the fields one by one would leave "other" behind.
        foreach (var token in (string?[])[null, "", "no JSON", "[]", """{"publicKeyUrl":"other","salt":{}}"""])
        {
            profile.SetToken(token);
            Assert.Equal(json, profile.ToJSON());
        }
    }

    /// <summary>
    /// The expected text lists login type, user id, access key, third platform id, time to verify,
    /// and the SSO token with its expiry and creation times. An empty value leaves two spaces in a
    /// row. Numbers may come as strings, and an unreadable expiry such as "soon" becomes 0, but
    /// without a user id, an access token or a lifecycle nothing is read.
    /// </summary>
    [Theory]
    [InlineData("""{"user_id":7,"access_token":"k","token_info":{"type":"guest","lifecycle":60,"key":"g"},"sso_token":{"token":"t","expires_at":9,"created_at":8}}""", "guest 7 k g 60 t 9 8")]
    [InlineData("""{"user_id":"7","access_token":"k","token_info":{"lifecycle":"60"}}""", "none 7 k  60  0 0")]
    [InlineData("""{"user_id":"7","access_token":"k","token_info":{"type":"guest","lifecycle":60},"sso_token":{"token":"t","expires_at":"soon"}}""", "guest 7 k  60 t 0 0")]
    [InlineData("""{"user_id":"","access_token":"k","token_info":{"type":"guest","lifecycle":60}}""", null)]
    [InlineData("""{"user_id":"7","access_token":"","token_info":{"type":"guest","lifecycle":60}}""", null)]
    [InlineData("""{"user_id":"7","access_token":null,"token_info":{"type":"guest","lifecycle":60}}""", null)]
    [InlineData("""{"user_id":"7","access_token":"k","token_info":{"type":"guest"}}""", null)]
    [InlineData("""{"user_id":"7","access_token":"k"}""", null)]
    public void ALoginIsReadOrNobodyIsLoggedIn(string answer, string? read)
    {
        var data = ORNJObjectUnsafe.Parse(answer);
        if (read == null)
        {
            Assert.ThrowsAny<Exception>(() => new SessionParse().Parse(data));
            return;
        }
        // With the clock at zero, the time to verify comes out as the bare lifecycle, 60 in these
        // rows.
        ORNSDKContext.GetNowTimeStampMillisecondAction = () => 0;
        var session = new SessionParse().Parse(data);
        ORNSDKContext.GetNowTimeStampMillisecondAction = null;
        Assert.Equal(read, $"{session.GetLoginType()} {session.GetUserId()} {session.GetAccesskey()} {session.GetThirdPlatformId()} {session.GetTimeToVerify()} "
            + $"{session.GetSSOToken()} {session.GetSSOTokenExpirationTime()} {session.GetSSOTokenCreateTime()}");
    }

    [Fact]
    public void HeadersForAccountPagesAreSignedInTheServicesOrder()
    {
        ORNSDKContext.GetNowTimeStampMillisecondAction = () => 5000;
        // The query in the path must not reach the signed resource, which is /enter alone. The
        // clock's 5000 milliseconds become the nonce 5.
        var headers = new ORNAccountCommonHeadsBuilder("g", "secret", "1.0", "d", "i", "f").Build("/enter?ignored=1", new Dictionary<string, string> { ["x"] = "a b", ["a"] = "1" });
        ORNSDKContext.GetNowTimeStampMillisecondAction = null;
        // "x" begins the others' names and stays behind them.
        const string signed = "a=1&resource=/enter&x-orn-game-id=g&x-orn-nonce=5&x-orn-udid=d&x-orn-uiid=i&x=a bsecret";
        // This is the order of whole name=value texts: "-" sorts before "=", so x-orn-uiid=i
        // precedes x=a b. Sorting by the names alone would put x first and change the signature.
        // The secret follows the last value without a separator, and the blank in that value stays
        // unescaped.
        Assert.Equal(ORN.Base.Foundation.Helper.MD5Helper.GetMd5String(signed), headers["x-orn-sign"]);
        // Version and family are sent as headers but are not part of the signed text.
        Assert.Equal(("1.0", "f"), (headers["x-orn-ver"], headers["x-orn-family"]));
    }
}
