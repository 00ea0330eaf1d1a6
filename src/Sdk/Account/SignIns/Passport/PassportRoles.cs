using System;
using System.Linq;
using Newtonsoft.Json;
using Newtonsoft.Json.Linq;
using ORN.Base.Foundation.ORNObject;
using ORN.Base.Foundation.UI.Framework;
using ORN.Core.Components;
using ORN.Core.Components.Service.Refactor;
using ORN.Core.Components.Session;
using ORN.Core.Configuration;
using ORN.Core.Error;
using ORN.Core.UI;
using ORN.Foundation.Log;

namespace Brimhold.Sdk.Account;

/// <summary>On which panel a login was made.</summary>
public enum ScenarioOnLogin
{
    Switching = 0,
    ReLogin = 1,
    Login = 2,
    None = 3,
}

/// <summary>Has the player choose one of his characters.</summary>
/// <param name="closeScenarioPanel">Closes the panel on which he began.</param>
public delegate void ORNSelfManagedLoginListener(ScenarioOnLogin scenario, ORNLoginType loginType, ORNSelfManagedCharacterResult? result,
    ORNUIGeneralAction? closeScenarioPanel);

/// <summary>What is kept of a sign-in to the publisher's own account.</summary>
public class PassportInformation
{
    public string accessKey = "";

    /// <summary>For the store of secrets alone.</summary>
    public string ToJson() => new JObject { ["accessKey"] = accessKey }.ToString(Formatting.None);
}

/// <summary>Asks which of the game's users belong to one of the publisher's own accounts.</summary>
public class PassportLoginService
{
    private const string TAG = "PassportLoginService";
    private const int InvalidToken = 910;

    private static readonly SensitiveInformationObfuscator store = new("_ppt");

    internal static string? CurrentUserId => ComponentManager.SessionCmpt().CurrentSession?.GetUserId();

    public void GetRoles(ORNPassportAuthorizationProfile profile, ORNSelfManagedCharacterResultCallback? callback)
    {
        var userId = CurrentUserId;
        var request = MemberRequest.Build("GET", "/ums/account/client/userid_list").SetHeader(new() { ["x-orn-account-token"] = profile.GetToken() ?? "" });
        request.Build().Request(response =>
            new LinkResponseDataFormatListener<ORNSelfManagedCharacterResult>(response, BaseErrorCodeAdaptor.Of("1141", 21)).Callback(
                (ORNJObject data) =>
                {
                    var passport = new ORNPassportAuthorizationProfile();
                    passport.SetToken(data["access_token"].ToObject<string>(null));
                    var list = data["list"].ToObject<ORNJArray>(null) ?? throw new FormatException("There is no list");
                    return new ORNSelfManagedCharacterResult
                    {
                        Limit = data["limit"].ToObject(0),
                        UserIds = [.. Enumerable.Range(0, list.Count).Select(i => list[i].ToObject<string>(null)!)],
                        Profile = passport,
                    };
                },
                result =>
                {
                    Remember(userId, result.Profile?.GetToken());
                    callback?.OnSuccess(result);
                },
                error => callback?.OnFailed(error),
                (error, _, errorCode, _) =>
                {
                    if (errorCode != InvalidToken)
                    {
                        callback?.OnFailed(error);
                        return;
                    }
                    if (userId == CurrentUserId)
                        ResetCache();
                    callback?.OnAuthorizationExpired(null);
                }));
    }

    /// <summary>Nothing, if another player has logged in since: he has his own.</summary>
    internal static void Remember(string? userId, string? token)
    {
        if (userId == CurrentUserId)
            StoreToCache(userId, new PassportInformation { accessKey = token ?? "" });
    }

    /// <summary>Never throws: without it the player only signs in once more.</summary>
    public static void StoreToCache(string? userid, PassportInformation information) => Write("StoreToCache", userid, information.ToJson());

    public static void ResetCache()
    {
        if (ComponentManager.SessionCmpt().CurrentSession is { } session)
            Write("ResetCache", session.GetUserId(), "");
    }

    private static void Write(string what, string? userId, string text)
    {
        try
        {
            store.SetIndexSeed(userId ?? "");
            store.WriteData(text);
        }
        catch (Exception e)
        {
            UniformLogger.Warn(TAG, $"{what}: {e.Message}");
        }
    }
}

/// <summary>Signs the player in to the publisher's own account and lists his characters there.</summary>
public class PassportCharacterManager(ORNConfiguration configuration)
{
    private readonly ORNAccountLoginManager manager = new(configuration);
    private readonly PassportLoginService service = new();

    public void AuthAndGetRoles(ORNSelfManagedCharacterResultCallback callback)
    {
        UniformLogger.Debug("PassportCharacterManager", "AuthAndGetRoles");
        manager.Auth(new Authorised(service, callback));
    }

    internal sealed class Authorised(PassportLoginService service, ORNSelfManagedCharacterResultCallback callback) : ORNAccountLoginManagerRequestTokenDelegate
    {
        public void OnError(ORNError error) => callback.OnFailed(error);
        public void OnCanceled() => callback.OnFailed(ORNError.Error(PassportErrors.Cancelled, ORNError.NoneError()));

        public void OnSuccess(ORNAccountTokenResult? result)
        {
            if (result == null || result.IsCancel())
            {
                OnCanceled();
                return;
            }
            var profile = new ORNPassportAuthorizationProfile();
            profile.SetToken(result.GetToken());
            service.GetRoles(profile, callback);
        }
    }
}

/// <summary>What the account panels start when the player picks the publisher's own account and the game lets him choose a character.</summary>
public class PassportRoleLoginFlow(ScenarioOnLogin scenario, ORNSelfManagedLoginListener? showRoles)
{
    private const string TAG = "PassportRoleLoginFlow";

    private readonly PassportCharacterManager manager = new(ComponentManager.DataCenterCmpt().Configuration);

    public ORNAccountLoginDelegate? LoginCompleted { get; set; }
    public ORNUIGeneralAction? CloseScenarioAction { get; set; }

    public void Start()
    {
        ORNCommonLoadingDialog.ShowDialog();
        manager.AuthAndGetRoles(new GetRolesResultCallbackImpl { Completed = OnGetRolesCompleted });
    }

    public void OnGetRolesCompleted(ORNError? error, ORNSelfManagedCharacterResult? roles)
    {
        UniformLogger.Debug(TAG, "OnGetRolesCompleted");
        ORNCommonLoadingDialog.HideDialog();
        if (error?.IsOccurred() == true)
            LoginCompleted?.Invoke(error, null, null);
        else
            showRoles?.Invoke(scenario, ORNLoginType.ORNAccount, roles, CloseScenarioAction);
    }

    public void OnLoginCompleted(ORNError error, ORNSession? session, string? bannedUserID)
    {
        ORNCommonLoadingDialog.HideDialog();
        LoginCompleted?.Invoke(error, session, bannedUserID);
    }
}
