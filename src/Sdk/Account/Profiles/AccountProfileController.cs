using Brimhold.Sdk.Agreement;
using ORN.Core;
using ORN.Core.Components;
using ORN.Core.Components.Session;
using ORN.Core.Error;
using ORN.Foundation.Log;
using ORN.Framework;

namespace Brimhold.Sdk.Account;

/// <summary>
/// Loads what the player's profile shows, and gets tokens for web pages. Who has logged in since a request keeps his own: the answer still
/// reaches its caller, and is written nowhere.
/// </summary>
public class AccountProfileController
{
    public delegate void OnRequestBindingProfileDelegate(ORNError error);

    public delegate void OnRequestRealNameVerificationStateDelegate(ORNError error);

    private const string TAG = "AccountProfileController";

    /// <summary>In seconds. The service takes its tokens a little longer than it says.</summary>
    private const long Grace = 300;

    private readonly ORNAccountModule module = ORNAccountModule.SharedInstance()!;

    /// <returns>an empty one while the SDK isn't running</returns>
    public static ORNUserProfile CreateUserProfile()
    {
        var profile = new ORNUserProfile();
        if (ORNAccountModule.SharedInstance() is not { } module)
        {
            UniformLogger.Error(TAG, "currentSession == null");
            return profile;
        }
        var session = module.SessionManager.CurrentORNSession;
        profile.SetLoginType(session.GetLoginType());
        profile.SetUserId(session.GetUserId());
        profile.SetBindingProfilesRefactor(module.DataCenter.BindingProfiles);
        profile.SetRealNameVerificationState(ModulesManager.ShareInstance().GetRealNameVerification().GetRealNameVerificationState());
        return profile;
    }

    /// <summary>Asks only for what isn't known yet.</summary>
    public void LoadUser(ORNLoadUserProfileDelegate? loaded)
    {
        var verification = ModulesManager.ShareInstance().GetRealNameVerification();
        var needVerification = verification.GetRealNameVerificationState() == ORNRealNameVerificationState.Unknown
            && ComponentManager.DataCenterCmpt().Configuration.InMainlandChina;
        if (module.DataCenter.HasLoadedAll)
        {
            RequestRealNameVerification(needVerification, loaded);
            return;
        }
        RequestBindingProfile(error =>
        {
            if (error.IsOccurred())
                loaded?.Invoke(error, CreateUserProfile());
            else
                RequestRealNameVerification(needVerification, loaded);
        });
    }

    /// <param name="isForce">Asks for the bindings, and for nothing else, even if they are known.</param>
    public void RefreshBindingProfile(ORNLoadUserProfileDelegate? loaded, bool isForce)
    {
        if (isForce)
            RequestBindingProfile(error => loaded?.Invoke(error, CreateUserProfile()));
        else
            LoadUser(loaded);
    }

    public void RefreshRealNameVerificationState(ORNLoadUserProfileDelegate? loaded) => RequestRealNameVerification(true, loaded);

    public void RequestBindingProfile(OnRequestBindingProfileDelegate? completed)
    {
        UniformLogger.Debug(TAG, "RequestBindingProfile");
        var session = module.SessionManager.CurrentORNSession;
        var types = module.DataCenter.ClientSupportLoginTypes;
        new SessionService().RequestBindingProfile(GetAccessKey(), types, (error, result) =>
        {
            if (result != null && module.SessionManager.CurrentORNSession == session)
            {
                var data = module.DataCenter;
                data.BindingProfiles.Clear();
                data.BindingProfiles.AddRange(result.BindingProfiles);
                data.HasLoadedLoginTypes.Clear();
                data.HasLoadedLoginTypes.AddRange(types);
            }
            completed?.Invoke(error);
        });
    }

    public void RequestRealNameVerification(bool need, ORNLoadUserProfileDelegate? loaded)
    {
        if (need)
            RequestRealNameVerificationState(error => loaded?.Invoke(error, CreateUserProfile()));
        else
            loaded?.Invoke(ORNError.NoneError(), CreateUserProfile());
    }

    public void RequestRealNameVerificationState(OnRequestRealNameVerificationStateDelegate? completed)
    {
        UniformLogger.Debug(TAG, "RefreshRealNameVerificationState");
        ModulesManager.ShareInstance().GetRealNameVerification().RequestState(new VerificationListener(completed));
    }

    public string GetAccessKey() => GetAccessKey(TAG);

    /// <param name="eventTag">Who wants it, for the statistics.</param>
    public void RequestSSOTokenForWeb(string eventTag, ORNRequestWebSSOTokenCompleteDelegate? completeDelegate)
    {
        var session = module.SessionManager.CurrentORNSession;
        UniformLogger.Debug(TAG, $"RequestSSOTokenForWeb : {session.GetSSOTokenExpirationTime()} -- now : {ORNSDKContext.GetNowTimeStamp()}");
        if (session.GetSSOToken().Length > 0 && IsUsable(session.GetSSOTokenExpirationTime()))
        {
            UniformLogger.Debug(TAG, "completeDelegate SSOToken");
            completeDelegate?.Invoke(ORNError.NoneError(), session.GetSSOToken());
            return;
        }
        new SessionService().RequestSSOToken(GetAccessKey(), (error, result) =>
        {
            var token = result?.WebSSOToken ?? "";
            UniformLogger.Debug(TAG, $"RequestSSOTokenForWeb new : {result?.ExpirationTime ?? 0} -- now : {ORNSDKContext.GetNowTimeStamp()}");
            if (token.Length > 0 && IsUsable(result!.ExpirationTime))
            {
                if (module.SessionManager.CurrentORNSession == session)
                {
                    UniformLogger.Debug(TAG, "RequestSSOTokenForWeb set basic info");
                    session.SetSSOToken(token);
                    session.SetSSOTokenExpirationTime(result.ExpirationTime);
                }
            }
            else
            {
                UniformLogger.Debug(TAG, token.Length == 0 ? "RequestSSOTokenForWeb LogSSOTokenFailedEvent webSSOToken empty" : "RequestSSOTokenForWeb expire");
                if (token.Length == 0)
                    token = session.GetSSOToken();
                ComponentManager.EventCmpt().LogSSOTokenFailedEvent(error, eventTag, result?.TraceId ?? "");
            }
            completeDelegate?.Invoke(token.Length > 0 ? ORNError.NoneError() : error, token);
        });
    }

    /// <returns>empty text while nobody is logged in</returns>
    internal static string GetAccessKey(string tag)
    {
        UniformLogger.Debug(tag, "GetAccessKey");
        if (!ComponentManager.SharedInstance.IsInited())
            UniformLogger.Error(tag, "Component is not inited");
        else if (ComponentManager.SessionCmpt().CurrentSession is { } session)
            return session.GetAccesskey();
        else
            UniformLogger.Error(tag, "CurrentSession is null");
        return "";
    }

    private static bool IsUsable(long expirationTime) => ORNSDKContext.GetNowTimeStamp() < expirationTime + Grace;

    private sealed class VerificationListener(OnRequestRealNameVerificationStateDelegate? completed) : ORNRealNameVerificationListener
    {
        public void OnSuccess(ORNRealNameVerificationResult result) => completed?.Invoke(ORNError.NoneError());

        public void OnFailed(ORNError error, ORNRealNameVerificationResultBackup? result) => completed?.Invoke(result == null ? error : ORNError.NoneError());
    }
}
