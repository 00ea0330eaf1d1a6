/*
 * Adds a third-party account to the account of the logged-in player. Bind first lets the
 * authorization action fetch a profile, then Send passes it to the session service with the access
 * key, and the answer ends in one of the caller's delegates. The automatic variant overrides only
 * Send, so both share the handling of errors and of the stored profile. GameCenterAutoBindTask
 * decides whether such an automatic binding is due at all and then starts it.
 */
using ORN.Core;
using ORN.Core.Components;
using ORN.Core.Components.Session;
using ORN.Core.Error;
using ORN.Foundation.Log;

namespace Brimhold.Sdk.Account;

/// <summary>Gives the player one more account to log in with: him who was logged in when it began, whoever is when it ends.</summary>
public class ThirdPartyBindingTask(ThirdPartyAuthorizationAction thirdPartyAuthorizationAction)
{
    private const string TAG = "ThirdPartyBindingTask";

    private readonly ORNAccountModule module = ORNAccountModule.SharedInstance()!;

    /// <summary>Exactly one of them is called.</summary>
    public void Bind(OnAccountBindSuccessDelegate? onSuccess, OnAccountBindOtherUserBoundDelegate? onOtherUserBound, OnAccountBindFailedDelegate? onFailed)
    {
        // Taken before the player is asked, because he may log out or switch accounts meanwhile.
        // The request below uses this session's key, so the new account goes to him who began.
        var session = module.SessionManager.CurrentORNSession;
        thirdPartyAuthorizationAction.GetProfile((error, profile) =>
        {
            if (error.IsOccurred() || profile == null)
            {
                UniformLogger.Error(TAG, "GetProfile error: " + error.GetReadableUniqueCode());
                // A profile can be missing without an error having occurred. The caller then gets
                // Unexpected, 110104, and not an error that says nothing went wrong.
                onFailed?.Invoke(error.IsOccurred() ? error : ORNError.Error(AccountErrors.Unexpected));
                return;
            }
            Send(session.GetAccesskey(), profile, (failure, bound) =>
            {
                if (failure.IsOccurred())
                {
                    UniformLogger.Error(TAG, "BindToThirdPartyAccount error: " + failure.GetReadableUniqueCode());
                    onFailed?.Invoke(failure);
                    return;
                }
                // The stored profile belongs to whoever is logged in now. If the session has
                // changed since the start, the binding still succeeded and onSuccess is called,
                // but adding it here would show it on another player's account. The same call
                // without a bound profile also succeeds and stores nothing.
                if (bound != null && module.SessionManager.CurrentORNSession == session)
                    module.DataCenter.AddUserBindingProfile(bound);
                onSuccess?.Invoke(bound);
            }, (failure, userId) => onOtherUserBound?.Invoke(failure, userId));
        });
    }

    /// <summary>
    /// The one step that differs between asked and automatic binding. An override has to call
    /// onCompleted for success and failure alike, since Bind reports both from there.
    /// </summary>
    private protected virtual void Send(string accessKey, ORNThirdPartyAuthorizationProfile profile,
        SessionService.OnBindThirdPartyAccountCompleteDelegate onCompleted, SessionService.OnBindThirdPartyAccountBoundDelegate onBound) =>
        new SessionService().BindToThirdPartyAccount(accessKey, profile, onCompleted, onBound);
}

/// <summary>Binds without having been asked. Whether the account belongs to another user isn't told.</summary>
public class ThirdPartyAutoBindingTask(ThirdPartyAuthorizationAction thirdPartyAuthorizationAction) : ThirdPartyBindingTask(thirdPartyAuthorizationAction)
{
    /// <summary>
    /// onBound isn't used, so Bind's onOtherUserBound is never reached from here.
    /// </summary>
    private protected override void Send(string accessKey, ORNThirdPartyAuthorizationProfile profile,
        SessionService.OnBindThirdPartyAccountCompleteDelegate onCompleted, SessionService.OnBindThirdPartyAccountBoundDelegate onBound) =>
        new SessionService().AutoBindThirdPartyAccount(accessKey, profile, (error, bound) => onCompleted(error, bound));
}

/// <summary>Gives guests on an iPhone their Game Center account, so that a lost phone costs them nothing. Elsewhere nobody is called.</summary>
public class GameCenterAutoBindTask
{
    private const string TAG = "GameCenterAutoBindTask";

    /// <param name="onOtherUserBound">Never called.</param>
    public void Bind(OnAccountBindSuccessDelegate? onSuccess, OnAccountBindOtherUserBoundDelegate? onOtherUserBound, OnAccountBindFailedDelegate? onFailed)
    {
        var isOn = ComponentManager.DataCenterCmpt().Configuration.EnableGameCenterBindingOnLoggedInAsGuest;
        UniformLogger.Info(TAG, $"AutoBindGameCenterForGuest:{isOn}");
        // Returning here, or at the checks below, calls none of the delegates. A caller mustn't
        // wait for an answer.
        if (!isOn)
            return;
        if (!ORNSDKContext.IsIOSPlatform)
        {
            UniformLogger.Info(TAG, $"not iOS : {ORNSDKContext.Platform}");
            return;
        }
        var loginType = ORNAccountModule.SharedInstance()!.SessionManager.CurrentORNSession.GetLoginType();
        UniformLogger.Info(TAG, "AutoBindGameCenter LoginType:" + loginType?.Name);
        // Only a guest session goes on; with another login type the method ends silently. The
        // onOtherUserBound given by the caller is replaced by null.
        if (loginType == ORNLoginType.Guest)
            new ThirdPartyAutoBindingTask(new GameCenterAuthorizationAction()).Bind(onSuccess, null, onFailed);
    }
}
