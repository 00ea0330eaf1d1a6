using ORN.Core.Components;
using ORN.Core.Components.Service.Request.API.Client;
using ORN.Core.Components.Session;
using ORN.Core.Configuration;
using ORN.Core.Error;
using ORN.Foundation.Log;

namespace Brimhold.Sdk.Account;

/// <summary>What the player signs in to the publisher's own account for.</summary>
public enum ORNAccountScenario
{
    Binding = 0,
    Login = 1,
    Auth = 2,
}

public enum ORNAccountLoginBehavior
{
    Native = 0,
    Browser = 1,
}

/// <summary>What a sign-in to the publisher's own account has yielded.</summary>
public class ORNAccountTokenResult
{
    private string? token;
    private bool isAccountNewlyCreated;

    // Nothing sets it: a cancelled sign-in is told as such.
    internal bool isCancel;

    public string? GetToken() => token;
    public void SetToken(string? token) => this.token = token;
    public bool IsCancel() => isCancel;
    public bool IsAccountNewlyCreated() => isAccountNewlyCreated;
    public void SetAccountNewlyCreated(bool isAccountNewlyCreated) => this.isAccountNewlyCreated = isAccountNewlyCreated;

    /// <summary>Holds the token: never for the log.</summary>
    public override string ToString() => $"token:{token},isCancel:{isCancel},isAccountNewlyCreated:{isAccountNewlyCreated}";
}

/// <summary>Hears how a sign-in to the publisher's own account has ended, once.</summary>
public interface ORNAccountLoginManagerRequestTokenDelegate
{
    void OnError(ORNError error);
    void OnCanceled();
    void OnSuccess(ORNAccountTokenResult? result);
}

/// <summary>Signs the player in to the publisher's own account, on its web page.</summary>
public class ORNAccountLoginManager(ORNConfiguration configuration)
{
    private const string TAG = "ORNPassportLoginManager";

    /// <summary>Dark grey.</summary>
    private const int HeaderBackground = 0x222222;

    private readonly ORNAccountLoginManagerHelper helper = new(configuration);
    private readonly ORNAccountLoginBehavior behavior = ORNAccountLoginBehavior.Browser;

    /// <summary>A store looks at the game.</summary>
    public static bool isForAudting => ORNAccountModule.SharedInstance()?.DataCenter.IsGameAuditing ?? false;

    public virtual void Login(ORNAccountScenario scenario, ORNAccountLoginManagerRequestTokenDelegate? requestTokenDelegate)
    {
        void Complete(ORNError error, string? token, bool isNew) => OnPassportWebTokenResult(error, token, isNew, requestTokenDelegate);
        switch (behavior)
        {
            case ORNAccountLoginBehavior.Browser:
                UniformLogger.Debug(TAG, "Login Browser");
                var device = ComponentManager.DataCenterCmpt();
                var texts = ComponentManager.I18NCmpt();
                helper.EnterWeb(configuration, scenario, isForAudting, configuration.GameId, configuration.SecretKey, device.GetUDID(), device.GetUIID(),
                    UserAgentGenerator.Generate(), HeaderBackground, configuration.Family, Complete,
                    texts.GetString("Webview_Load_Fail"), texts.GetString("Webview_Reload"));
                break;
            case ORNAccountLoginBehavior.Native:
                helper.EnterNativeApp(scenario, isForAudting, configuration.GameId, configuration.SecretKey, configuration.Family, Complete);
                break;
            default:
                UniformLogger.Warn(TAG, $"unknow behavior:{behavior}");
                break;
        }
    }

    /// <summary>Also keeps the token, for the player who is logged in when it comes.</summary>
    public void Auth(ORNAccountLoginManagerRequestTokenDelegate? requestTokenDelegate) =>
        Login(ORNAccountScenario.Auth, new CachingDelegate(requestTokenDelegate));

    private static void OnPassportWebTokenResult(ORNError error, string? token, bool isAccountNewlyCreated,
        ORNAccountLoginManagerRequestTokenDelegate? requestTokenDelegate)
    {
        UniformLogger.Debug(TAG, $"web return isAccountNewlyCreated : {isAccountNewlyCreated}");
        if (error.IsNone())
        {
            var result = new ORNAccountTokenResult();
            result.SetToken(token);
            result.SetAccountNewlyCreated(isAccountNewlyCreated);
            requestTokenDelegate?.OnSuccess(result);
        }
        else if (error.GetCode() == PassportErrors.Cancelled)
            requestTokenDelegate?.OnCanceled();
        else
            requestTokenDelegate?.OnError(error);
    }

    private sealed class CachingDelegate(ORNAccountLoginManagerRequestTokenDelegate? listener) : ORNAccountLoginManagerRequestTokenDelegate
    {
        private readonly string? userId = PassportLoginService.CurrentUserId;

        public void OnError(ORNError error) => listener?.OnError(error);
        public void OnCanceled() => listener?.OnCanceled();

        public void OnSuccess(ORNAccountTokenResult? result)
        {
            PassportLoginService.Remember(userId, result?.GetToken());
            listener?.OnSuccess(result);
        }
    }
}
