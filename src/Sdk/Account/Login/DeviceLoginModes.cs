/*
 * Logs the player in by this device's guest id, or by Play Games first and the device second. The
 * device login runs GuestIdErrorProcessor through the nested DeviceLoginModel and gives the
 * outcome to HandleLoginResult of the base class. Before a success is told, the postprocessor may
 * write the guest id to the platform's cloud, and the listener waits until it calls doneNotify.
 * The Play Games login tells the listener itself, and joins the device's path only when it falls
 * back.
 */
using System;
using ORN.Core.Components;
using ORN.Core.Components.Session;
using ORN.Core.Error;
using ORN.Foundation.Log;
using ORN.Foundation.Wrappers.Helpers;

namespace Brimhold.Sdk.Account;

/// <summary>Whether this device's guest is the player who is logged in.</summary>
public enum ORNCheckCurrentGuestIDBindToCurrentUserIDResultType
{
    /// <summary>
    /// The question ended in an error, so nothing is known about the guest id.
    /// </summary>
    Fail = 0,
    Same = 1,
    /// <summary>
    /// Also the answer when the guest id belongs to nobody, as an empty id doesn't match the
    /// player's.
    /// </summary>
    Different = 2,
}

/// <summary>Logs in to the account of this device, or to a new one if it surely has none.</summary>
public class QuickLoginFlowDeviceLoginMode(ORNSession sessionFromLocal) : BaseQuickLoginFlow(sessionFromLocal)
{
    private const string TAG = "QuickLoginFlowDeviceLoginModel";

    public override void Login() => new DeviceLoginModel(sessionFromLocal).Login((error, session, bannedUserId) =>
    {
        UniformLogger.Debug(TAG, "AutoLogin return");
        HandleLoginResult(error, session, bannedUserId);
    });

    /// <summary>
    /// A failed login has nothing to leave in the cloud, so it is told at once.
    /// </summary>
    public override OnLoginResultPostprocessor? LoginResultPostprocessor(ORNError error) => doneNotify =>
    {
        if (error.IsOccurred())
            doneNotify();
        else
            PushGuestIDToICloudIfNeed(doneNotify);
    };

    public bool HasLoginedOnCurrentDevice() => sessionFromLocal.IsValid();

    /// <summary>Leaves this device's guest id to the player's other devices, where the platform carries it there.</summary>
    public void PushGuestIDToICloudIfNeed(Action doneNotify)
    {
        var cloud = new PlatformCloudHelper();
        var canSync = cloud.CanSync();
        if (!HasLoginedOnCurrentDevice())
            Report("LogCloudLoginedEvent", events => events.LogCloudLoginedEvent(canSync));
        // A guest id that is already in the cloud is never overwritten here. This way out must
        // still call doneNotify, or the login would never be told.
        if (!canSync || cloud.HasValue(CloudKeys.GuestId))
        {
            UniformLogger.Debug(TAG, $"doneNotify 1: {canSync}");
            doneNotify();
            return;
        }
        var guestId = ComponentManager.DataCenterCmpt().GetGuestID();
        CheckCurrentGuestIDBindToCurrentUserID(result =>
        {
            Report("LogPushGuestIDToCloudCheckResultEvent",
                events => events.LogPushGuestIDToCloudCheckResultEvent(guestId, result.ToString(), sessionFromLocal.GetLoginType()?.Name ?? ""));
            // Fail and Different write nothing, so the other devices don't get a guest id that
            // leads to another user, and a later login can try again.
            if (result == ORNCheckCurrentGuestIDBindToCurrentUserIDResultType.Same)
            {
                Report("LogPushGuestIDToCloudEvent", events => events.LogPushGuestIDToCloudEvent(guestId));
                cloud.Write(CloudKeys.GuestId, guestId);
                cloud.Write(CloudKeys.UserOfGuestId, sessionFromLocal.GetUserId());
            }
            // Called whatever the check has found: the cloud is an extra, and the login itself has
            // already succeeded.
            doneNotify();
        });
    }

    /// <summary>
    /// A guest session counts as Same without a request. For other login types the server's user id
    /// decides: with "42" logged in, an answer of "42" gives Same, "7" or no id gives Different,
    /// and an error gives Fail.
    /// </summary>
    public void CheckCurrentGuestIDBindToCurrentUserID(Action<ORNCheckCurrentGuestIDBindToCurrentUserIDResultType> action)
    {
        var session = ORNAccountModule.SharedInstance()!.SessionManager.CurrentORNSession;
        if (session.GetLoginType() == ORNLoginType.Guest)
        {
            UniformLogger.Debug(TAG, "CheckCurrentGuestIDBindToCurrentUserID true(Guest Login)");
            action(ORNCheckCurrentGuestIDBindToCurrentUserIDResultType.Same);
            return;
        }
        var task = new CheckDeviceHasBindTask();
        task.SetCheckAccountBindStateDelegate((error, result) =>
        {
            var bound = result?.UserId ?? "";
            var isSame = error.IsNone() && bound == session.GetUserId();
            UniformLogger.Debug(TAG, $"CheckCurrentGuestIDBindToCurrentUserID {(isSame ? "true(user id same)" : "false")} {bound} {session.GetUserId()}");
            action(isSame ? ORNCheckCurrentGuestIDBindToCurrentUserIDResultType.Same
                : error.IsNone() ? ORNCheckCurrentGuestIDBindToCurrentUserIDResultType.Different : ORNCheckCurrentGuestIDBindToCurrentUserIDResultType.Fail);
        });
        task.CheckHasBind();
    }

    /// <summary>
    /// Keeps a failing event from stopping the login. The component is fetched inside the try as
    /// well, so a failure there is only logged, too.
    /// </summary>
    private static void Report(string what, Action<EventComponent> report)
    {
        try
        {
            report(ComponentManager.EventCmpt());
        }
        catch (Exception e)
        {
            UniformLogger.Exception(TAG, what, e);
        }
    }

    public class DeviceLoginModel(ORNSession sessionFromLocal)
    {
        private const string TAG = "DeviceLoginModel";

        public ORNSession SessionFromLocal { get; } = sessionFromLocal;

        /// <summary>
        /// The session is passed on only without an error. After a ban the result still carries the
        /// banned user's id, while other failures may bring no result at all, hence the null
        /// checks.
        /// </summary>
        public void Login(ORNAccountLoginDelegate callback)
        {
            // An exception thrown before Process returns becomes an Unexpected error, so that the
            // flow gets an answer instead of waiting.
            try
            {
                UniformLogger.Debug(TAG, "--- start CheckDeviceHasBind");
                new GuestIdErrorProcessor(ScenarioOnBanned.General).Process((error, result) =>
                    callback(error, error.IsNone() ? result?.Session : null, result?.NotAllowOperateUserId));
            }
            catch (Exception e)
            {
                UniformLogger.Warn(TAG, "The device can't log in", e);
                callback(ORNError.Error(AccountErrors.Unexpected), null, null);
            }
        }
    }
}

/// <summary>Tries the player's Play Games account first. When that fails, in whatever way, the device logs in.</summary>
public class QuickLoginFlowPGSAndDeviceLoginMode(ORNSession sessionFromLocal) : QuickLoginFlowDeviceLoginMode(sessionFromLocal)
{
    private const string TAG = "QuickLoginFlowPGSAndDeviceLoginModel", Scene = "auto_login";

    private readonly BaseLoginScene baseLoginScene = new();

    public override void Login()
    {
        UniformLogger.Info(TAG, "autoLogin for pgs");
        new BaseLoginScene().CheckCandidate(GetGooglePGSProfileAction(), (error, _, result) => OnCheckBindResult(error, result));
    }

    /// <summary>
    /// Makes a new action at each call; the check and the login that follows it each use their own.
    /// </summary>
    public ThirdPartyAuthorizationAction GetGooglePGSProfileAction()
    {
        var client = ComponentManager.DataCenterCmpt().Configuration.GooglePGSWebClientId;
        return new GooglePGSAuthorizationAction(client) { PGSPopStrategy = new PGSPopStrategyForHasInstalled(new GooglePGSManager(client), Scene), Scene = Scene };
    }

    /// <summary>
    /// Three ways lead on: an error is logged as a Play Games failure and the device logs in; a
    /// bound account is logged in to; an unbound one, or a missing result, goes to the device login
    /// without that event, and no new user is made for the Play Games account.
    /// </summary>
    public void OnCheckBindResult(ORNError error, ORNCheckCandidateResult? result)
    {
        if (error.IsOccurred())
        {
            UniformLogger.Error(TAG, "checkDeviceHas autoLogin for pgs error: " + error.GetReadableUniqueCode());
            FallBack(error);
        }
        else if (result?.HasBound == true)
        {
            baseLoginScene.SetBandScene(ScenarioOnBanned.General);
            baseLoginScene.Login(GetGooglePGSProfileAction(), false, OnLoginResult);
        }
        else
        {
            base.Login();
        }
    }

    /// <summary>
    /// A ban ends the attempt here and isn't followed by a device login; other errors fall back.
    /// Without an error a session must be there, as it is passed on unchecked.
    /// </summary>
    public void OnLoginResult(ORNError error, ORNSession? session, string? bannedId)
    {
        UniformLogger.Info(TAG, "Login autoLogin for pgs error: " + error.GetReadableUniqueCode());
        if (error.IsNone())
            QuickLoginListener?.OnLoggedIn(session!);
        else if (error.GetCode() == AccountErrors.Banned)
            QuickLoginListener?.OnBanned(error, null, bannedId);
        else
            FallBack(error);
    }

    /// <summary>
    /// Calls the device login of the base class: this class's own Login would try Play Games again.
    /// </summary>
    private void FallBack(ORNError error)
    {
        ComponentManager.EventCmpt().LogPopPGSResult(false, error.GetReadableUniqueCode(), "", Scene);
        base.Login();
    }
}
