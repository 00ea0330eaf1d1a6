/*
 * Takes up the stored session at the start and has its key renewed when that is due. RenewSession
 * runs the step between two hooks, and the step either reports that there is no session, answers
 * at once, or sends a request. Answers to that request pass through Answer, which first looks
 * whether the SDK still runs and the same session is still current. Finish then posts the
 * notification and calls the delegate. The default task uses the first hook to report a guest id
 * found in the platform's cloud.
 */
using System;
using System.Globalization;
using ORN.Core.Components;
using ORN.Core.Components.Session;
using ORN.Core.Error;
using ORN.Foundation.Log;
using ORN.Foundation.Wrappers.Helpers;

namespace Brimhold.Sdk.Account;

/// <summary>
/// True means that the task has taken over: the delegate is called before the return or when the
/// server answers, but not if the SDK has ended by then.
/// </summary>
public interface RenewSessionTask
{
    /// <returns>false without a session: then nobody is called</returns>
    bool RenewSession(OnAccountRenewSessionDelegate? renewSessionDelegate);
}

/// <summary>
/// Takes up the stored session at the start, and has its key renewed once a day. Should another player log in meanwhile, his session is the
/// result, and stays as it is.
/// </summary>
public abstract class BaseRenewSessionTask : RenewSessionTask
{
    private const string TAG = "BaseRenewSessionTask";

    /// <summary>
    /// Kept from construction on, so that a late answer is checked against the module that was
    /// there when the task was made. The SDK must exist by then.
    /// </summary>
    private readonly ORNAccountModule module = ORNAccountModule.SharedInstance()!;

    /// <summary>
    /// The second hook runs as soon as the step returns, which may be before the server has
    /// answered.
    /// </summary>
    public virtual bool RenewSession(OnAccountRenewSessionDelegate? renewSessionDelegate)
    {
        BeforeRenewSessionStep();
        var hasSession = RenewSessionStep(renewSessionDelegate);
        AfterRenewSessionStep();
        return hasSession;
    }

    public abstract void BeforeRenewSessionStep();
    public abstract void AfterRenewSessionStep();

    private bool RenewSessionStep(OnAccountRenewSessionDelegate? renewSessionDelegate)
    {
        UniformLogger.Debug(TAG, "RenewSession");
        var session = module.SessionManager.CurrentORNSession;
        // An invalid session counts as none if it has no user id, or belongs to a guest, whom the
        // device login can bring back. One of another platform's account with a user id goes on,
        // and is reported as expired below.
        if (!session.IsValid() && !HasLostItsKey(session))
        {
            UniformLogger.Debug(TAG, "Session fetched from local storage is not valid.");
            return false;
        }
        if (!session.IsValid() || session.IsSessionExpired())
        {
            UniformLogger.Info(TAG, "Session fetched from local storage is expired.");
            // Here the delegate hears before the notification goes out, the other way round than
            // in Finish. Returning true afterwards keeps the caller from logging in by device.
            renewSessionDelegate?.Invoke(ORNError.Error(AccountErrors.SessionExpired), session);
            ComponentManager.NotificationCenterCmpt().PostNotificationEasy(NotificationNames.SessionExpired, session);
            return true;
        }
        UniformLogger.Debug(TAG, "Session fetched from local storage is valid.");
        session.DumpToLogCat();
        // If no renewal is due, the stored session is the result, and the delegate is called
        // before this method returns.
        if (new ORNSessionProfile().ShouldNeedRenewSession())
            RenewAccessKey(session, renewSessionDelegate, false);
        else
            Finish(ORNError.NoneError(), session, renewSessionDelegate);
        return true;
    }

    /// <summary>
    /// Whether a player had signed in with an account of his whose key can't be read any more. He must log in again: the way of a new
    /// player would lead him to this device's account without a word.
    /// </summary>
    private static bool HasLostItsKey(ORNSession session) =>
        session.GetUserId().Length > 0 && session.GetLoginType() is { } type && type != ORNLoginType.None && type != ORNLoginType.Guest;

    /// <summary>
    /// A refused device leads to one more try, with the flag set. That try passes null as its
    /// handler, so the refusal can't start a third. The key is read again at each try. Errors given
    /// to the last handler go through Fail, which looks for a ban; those of the second handler go
    /// straight to Finish.
    /// </summary>
    private void RenewAccessKey(ORNSession session, OnAccountRenewSessionDelegate? renewSessionDelegate, bool isWithNewDeviceId) =>
        new SessionService().RequestVerifyAccessKey(AccountProfileController.GetAccessKey(TAG),
            renewed => Answer(session, renewSessionDelegate, () => TakeOver(session, renewed, renewSessionDelegate)),
            error => Answer(session, renewSessionDelegate, () => Finish(error, null, renewSessionDelegate)),
            isWithNewDeviceId ? null : _ => Answer(session, renewSessionDelegate, () => RenewAccessKey(session, renewSessionDelegate, true)),
            error => Answer(session, renewSessionDelegate, () => Fail(session, error, renewSessionDelegate)));

    /// <summary>Goes on only while the session that was asked for is the current one.</summary>
    private void Answer(ORNSession session, OnAccountRenewSessionDelegate? renewSessionDelegate, Action proceed)
    {
        // After the end of the SDK nobody is called. If another session has become current, the
        // delegate gets that one as a success, and neither the renewed values nor the error of the
        // old request touch it; no notification is posted for it here.
        if (module.IsDestroyed)
            UniformLogger.Info(TAG, "The SDK has ended since the renewal, whose answer is dropped");
        else if (module.SessionManager.CurrentORNSession is var current && current != session)
            renewSessionDelegate?.Invoke(ORNError.NoneError(), current);
        else
            proceed();
    }

    /// <summary>
    /// Copies the new values into the session object already in use instead of replacing it, so
    /// whoever holds it sees the new key. UpdateSession comes last, when the values are complete.
    /// </summary>
    private void TakeOver(ORNSession session, ORNSession renewed, OnAccountRenewSessionDelegate? renewSessionDelegate)
    {
        try
        {
            session.SetTimeToVerify(renewed.GetTimeToVerify());
            session.SetAccesskey(renewed.GetAccesskey());
            UniformLogger.Debug(TAG, $"update ssotokenExpirationTime:{renewed.GetSSOTokenExpirationTime()}");
            session.SetSSOToken(renewed.GetSSOToken());
            session.SetSSOTokenExpirationTime(renewed.GetSSOTokenExpirationTime());
            session.SetSSOTokenCreateTime(renewed.GetSSOTokenCreateTime());
            session.DumpToLogCat();
            module.SessionManager.UpdateSession(session);
        }
        catch (Exception e)
        {
            UniformLogger.Warn(TAG, "The session can't be renewed", e);
            // The return after this keeps the success below from being told as well. That success
            // stands outside the try, so an exception from the game's delegate isn't taken for a
            // failed renewal.
            Finish(ORNError.Error(AccountErrors.Unexpected), null, renewSessionDelegate);
            return;
        }
        UniformLogger.Debug(TAG, "after accessKey expiration time have updated,Session fetched from local storage is valid:");
        Finish(ORNError.NoneError(), session, renewSessionDelegate);
    }

    private static void Fail(ORNSession session, ORNError error, OnAccountRenewSessionDelegate? renewSessionDelegate)
    {
        // The game leaves a ban to the notice that this brings.
        if (error.GetBaseErrorCode() == MemberRefusal.Banned.ToString(CultureInfo.InvariantCulture))
        {
            // Comes in addition to the ordinary failure: Finish still posts LoginFailed and calls
            // the delegate with the error.
            ComponentManager.NotificationCenterCmpt().PostNotification(
                new ORNNotification(NotificationNames.AccountBanned, session, ScenarioOnBanned.General, session.GetUserId()));
        }
        Finish(error, null, renewSessionDelegate);
    }

    /// <summary>
    /// The single end of a renewal that is due or not needed. Observers of the notification hear
    /// first, the delegate last.
    /// </summary>
    private static void Finish(ORNError error, ORNSession? session, OnAccountRenewSessionDelegate? renewSessionDelegate)
    {
        UniformLogger.Debug(TAG, error.IsNone() ? "Logined" : "Login failed with error");
        if (error.IsNone())
            ComponentManager.NotificationCenterCmpt().PostNotificationEasy(NotificationNames.LoggedIn, session);
        else
            ComponentManager.NotificationCenterCmpt().PostNotificationEasy(NotificationNames.LoginFailed, error);
        renewSessionDelegate?.Invoke(error, session);
    }
}

/// <inheritdoc/>
public class DefaultRenewDeviceSessionTask : BaseRenewSessionTask
{
    private readonly PlatformCloudHelper platformCloudHelper = new();

    /// <summary>Tells the statistics of a guest id that the player's other device has left in the platform's cloud.</summary>
    public bool IsLogGuestIdFromCloud { get; set; }

    /// <summary>
    /// Runs before it is known whether there is a session, so the id is reported in either case. An
    /// exception is only logged, as it would otherwise stop the start.
    /// </summary>
    public override void BeforeRenewSessionStep()
    {
        try
        {
            if (IsLogGuestIdFromCloud && platformCloudHelper.HasValue(CloudKeys.GuestId))
                ComponentManager.EventCmpt().LogPullGuestIDFromCloudEvent(platformCloudHelper.Read(CloudKeys.GuestId));
        }
        catch (Exception e)
        {
            UniformLogger.Exception("RenewDeviceSessionTask", "LogPullGuestIDFromCloudEvent", e);
        }
    }

    public override void AfterRenewSessionStep()
    {
    }
}

internal static class CloudKeys
{
    /// <summary>
    /// Used both for writing after a device login and for reading at the start. With other texts,
    /// values already in a player's cloud would no longer be found.
    /// </summary>
    public const string GuestId = "orn.sdk.guestid", UserOfGuestId = "orn.sdk.userid.for.guestid";
}
