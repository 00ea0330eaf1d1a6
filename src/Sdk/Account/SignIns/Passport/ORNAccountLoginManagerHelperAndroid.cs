using System;
using System.Collections.Generic;
using Brimhold.Engine;
using ORN.Base.Foundation.ORNObject;
using ORN.Core.Components;
using ORN.Core.Configuration;
using ORN.Core.Error;
using ORN.Foundation.Log;
using ORN.Foundation.Wrappers;

namespace Brimhold.Sdk.Account;

/// <summary>
/// Lets the phone sign the player in, in an activity of its own. The phone has one result for all who wait, so whoever begins a sign-in
/// cancels the one before.
/// </summary>
public sealed class ORNAccountLoginManagerHelperAndroid : IORNAccountLoginManagerHelper
{
    private const string TAG = "ORNAccountLoginManagerHelperAndroid", Passport = "com.orn.wrapper.sdk.account.passport.ORNPassportHelper";
    private const int LoginRequest = 16641, BindingRequest = 16642, AuthRequest = 16643;
    private const int Success = 16897, Failure = 16898, Cancelled = 16899;

    /// <summary>Who waits for a result. Main thread only.</summary>
    private static ORNAccountLoginManagerHelperAndroid? waiting;

    private ORNAccountWebTokenDelegate? passportLoginManagerRequestTokenDelegate;
    private int requestCode;

    static ORNAccountLoginManagerHelperAndroid() => UnityPlayer.AddActivityResultListener((requestCode, resultCode, data) =>
    {
        using (data)
            waiting?.OnActivityResult(requestCode, resultCode, data);
    });

    public void Init(ORNConfiguration configuration)
    {
    }

    public void EnterWeb(ORNConfiguration configuration, ORNAccountScenario scenario, bool isForAudting, string gameId, string secretKey,
        string deviceRegisterId, string uiid, string ua, int headerBackground, ORNFamilyProfile? family, ORNAccountWebTokenDelegate? completion,
        string? errorTip, string? errorReloadTip)
    {
        var texts = ComponentManager.I18NCmpt();
        var pageTexts = ORNJsonConvert.SerializeObject(new Dictionary<string, string?>
        {
            ["web_reload"] = texts.GetString("Webview_Reload"),
            ["web_load_failed"] = texts.GetString("Webview_Load_Fail"),
        });
        Enter(scenario, completion, PassportErrors.Unexpected, code => new JavaClass(Passport).CallStatic("enterWeb", code, (int)scenario, gameId, secretKey,
            isForAudting, "3.0", deviceRegisterId, uiid, ua, headerBackground, family?.Entity?.Domain.Web ?? "", family?.Entity?.Alias ?? "", pageTexts));
    }

    public void EnterNativeApp(ORNAccountScenario scenario, bool isForAudting, string gameId, string secretKey, ORNFamilyProfile? family,
        ORNAccountWebTokenDelegate? completion) => Enter(scenario, completion, PassportErrors.NoApp, code => new JavaClass(Passport).CallStatic("enterNativeApp",
            code, (int)scenario, gameId, secretKey, isForAudting, 1, family?.Entity?.Alias ?? ""));

    private static int RequestCodeOf(ORNAccountScenario scenario)
    {
        switch (scenario)
        {
            case ORNAccountScenario.Binding: return BindingRequest;
            case ORNAccountScenario.Auth: return AuthRequest;
            case ORNAccountScenario.Login: return LoginRequest;
            default:
                UniformLogger.Error(TAG, $"unknown requestCode:{scenario}");
                return LoginRequest;
        }
    }

    private void Enter(ORNAccountScenario scenario, ORNAccountWebTokenDelegate? completion, string failure, Action<int> enter)
    {
        waiting?.Complete(SignInErrors.Make(PassportErrors.Cancelled));
        (waiting, requestCode, passportLoginManagerRequestTokenDelegate) = (this, RequestCodeOf(scenario), completion);
        try
        {
            enter(requestCode);
        }
        catch (Exception e)
        {
            UniformLogger.Exception(TAG, failure == PassportErrors.NoApp ? "没有匹配的APP，请下载安装" : "The sign-in can't be shown", e);
            Complete(SignInErrors.Make(failure));
        }
    }

    private void OnActivityResult(int requestCode, int resultCode, JavaObject? data)
    {
        UniformLogger.Debug(TAG, $"requestCode:{requestCode}, resultCode:{resultCode}");
        if (requestCode != this.requestCode)
        {
            var isForeign = requestCode is < LoginRequest or > AuthRequest;
            UniformLogger.Debug(TAG, isForeign ? $"NOT a valid requestCode: {requestCode}" : "requestCode != this.requestCode");
            return;
        }
        using var extras = data?.Call<JavaObject?>("getExtras");
        if (extras == null)
            Complete(SignInErrors.Make(resultCode == Cancelled ? PassportErrors.Cancelled : PassportErrors.Unexpected));
        else if (resultCode == Success)
        {
            Complete(ORNError.NoneError(), data!.Call<string?>("getStringExtra", "ORN_PASSPORT_TOKEN"),
                data.Call<bool>("getBooleanExtra", "ORN_PASSPORT_IS_NEW_USER", false));
        }
        else if (resultCode == Failure)
            Complete(PassportErrors.FromRaw(data!.Call<string?>("getStringExtra", "KEY_EXCEPTION_CODE") ?? ""));
        else
            Complete(SignInErrors.Make(resultCode == Cancelled ? PassportErrors.Cancelled : PassportErrors.Unexpected));
    }

    /// <summary>The completion may begin the next sign-in.</summary>
    private void Complete(ORNError error, string? token = null, bool isAccountNewlyCreated = false)
    {
        var completion = passportLoginManagerRequestTokenDelegate;
        (waiting, passportLoginManagerRequestTokenDelegate) = (null, null);
        completion?.Invoke(error, token, isAccountNewlyCreated);
    }
}
