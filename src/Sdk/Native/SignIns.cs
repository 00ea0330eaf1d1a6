using System.Collections.Generic;
using Brimhold.Engine;
using Brimhold.Framework.Util;
using Brimhold.Sdk.Account;
using ORN.Core.Components;

namespace Brimhold.Sdk.Native;

/// <summary>The phone's activity for the publisher's own account: here its page comes up in the SDK's own window.</summary>
[JavaName("com.orn.wrapper.sdk.account.passport.ORNPassportHelper")]
public static class NativePassport
{
    private const int Success = 16897, Failure = 16898, Cancelled = 16899, Broken = 0;

    private static readonly ORNAccountLoginManagerHelperWindows page = new();

    /// <summary>A sign-in that was left for another one has no result: it would pass for the other's.</summary>
    private static int latest;

    public static void enterWeb(int requestCode, int scenario, string gameId, string secretKey, bool isForAuditing, string apiVersion, string deviceId, string uiid,
        string userAgent, int headerBackground, string webDomain, string family, string texts) => MainThread.Post(() =>
    {
        var request = ++latest;
        var configuration = ComponentManager.DataCenterCmpt().Configuration;
        page.EnterWeb(configuration, (ORNAccountScenario)scenario, isForAuditing, gameId, secretKey, deviceId, uiid, userAgent, headerBackground, configuration.Family,
            (error, token, isNew) =>
            {
                if (request != latest)
                    return;
                // A failure of the page has a code of its own below the client's.
                var result = error.IsNone() ? Success : error.GetCode() == PassportErrors.Cancelled ? Cancelled
                    : error.GetBaseErrorCode() == error.GetCode() ? Broken : Failure;
                GameActivity.currentActivity.SendResult(requestCode, result, new NativeIntent(new()
                {
                    ["ORN_PASSPORT_TOKEN"] = token ?? "",
                    ["ORN_PASSPORT_IS_NEW_USER"] = isNew,
                    ["KEY_EXCEPTION_CODE"] = error.GetBaseErrorCode(),
                }));
            }, null, null);
    });

    public static void enterNativeApp(int requestCode, int scenario, string gameId, string secretKey, bool isForAuditing, int version, string family) =>
        throw new JavaException("android.content.ActivityNotFoundException: A desktop has no app of the publisher");
}

/// <summary>What an activity hands back.</summary>
public sealed class NativeIntent(Dictionary<string, object> extras)
{
    public Dictionary<string, object> getExtras() => extras;
    public string? getStringExtra(string name) => extras.GetValueOrDefault(name) as string;
    public bool getBooleanExtra(string name, bool missing) => extras.GetValueOrDefault(name) as bool? ?? missing;
}

/// <summary>The store's account: a desktop asks for it on the store's page.</summary>
[JavaName("com.orn.sdk.unity.ORNGooglePlayLoginUtils")]
public static class NativeGooglePlayLogin
{
    private const int Done = -1, Cancelled = 0;

    public static void fetchGoogleToken(JavaProxy listener) => MainThread.Post(() => new PageSettings().SignIn(listener));

    public static void fetchGoogleTokenLegacy(JavaProxy listener) => fetchGoogleToken(listener);

    private sealed class PageSettings : ORNGoogleProfileDelegateImpl
    {
        public override string ThirdPlatformAppId() => ClientSettings.Get("SDK_GOOGLE_CLIENT");
        public override string ThirdPlatformSecret() => ClientSettings.Get("SDK_GOOGLE_SECRET");

        public void SignIn(JavaProxy listener) => Get((result, profile) =>
            listener.InvokeLater("onComplete", result == ORNThirdPartyAccountProfileResult.Canceled ? Cancelled : Done, profile?.GetToken() ?? ""));
    }
}

/// <summary>A desktop has no Play Games: nobody is signed in there, and nobody can be.</summary>
[JavaName("com.orn.wrapper.sdk.account.googlepgs.ORNGooglePGSHelper")]
public sealed class NativePlayGames(string clientId)
{
    public bool hasInstalled() => false;
    public void isAuthenticated(JavaProxy listener) => listener.InvokeLater("onComplete", new NativeSuccess(), null, false);
    public void signIn(JavaProxy listener) => isAuthenticated(listener);
    public override string ToString() => $"Play Games for {clientId}";
}

/// <summary>What stands in an answer in place of a failure.</summary>
public sealed class NativeSuccess
{
    public string getCode() => "0";
    public object? getUnderlyingException() => null;
}
