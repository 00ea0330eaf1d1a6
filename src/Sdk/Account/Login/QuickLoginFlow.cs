/*
 * Starts the quick login that the configuration names and tells a listener how it ended.
 * QuickLoginFlowImpl.Start picks a mode, hands it the renewal task and the listeners, and starts
 * it. The mode first tries to take up the stored session, and calls its own Login only when there
 * is none. A renewed session and a login reported through HandleLoginResult both pass the mode's
 * postprocessor before the listener hears of them; a failed renewal goes to the listener directly.
 * The listeners must be set before Start, which copies them into the mode.
 */
using System;
using ORN.Core.Components;
using ORN.Core.Components.Session;
using ORN.Core.Configuration;
using ORN.Core.Error;
using ORN.Foundation.Log;

namespace Brimhold.Sdk.Account;

public interface QuickLoginFlow
{
    void Start();
}

/// <summary>Hears once how a quick login has ended; a second time, with an error, when it throws at the first.</summary>
public interface QuickLoginListener
{
    void OnLoggedIn(ORNSession session);
    void OnError(ORNError error);
    /// <summary>
    /// BaseQuickLoginFlow passes null as the previous session.
    /// </summary>
    void OnBanned(ORNError error, ORNSession? previousSession, string? bannedUserId);

    /// <summary>There was a session, which can't be taken up. Nothing else is tried.</summary>
    void OnRenewSessionError(ORNError error);
}

public interface EnterLoginSelectFlowListener
{
    /// <summary>The player shall choose how to log in.</summary>
    void OnPreparing(ORNPreparingLoginScene preparingLoginScene, bool supportGuestLogin);
}

/// <param name="doneNotify">Must be called once.</param>
public delegate void OnLoginResultPostprocessor(Action doneNotify);

/// <summary>Logs the player in at the start, in the way that the configuration names. One object makes one attempt.</summary>
/// <param name="sessionFromLocal">The stored one, which may be empty.</param>
public class QuickLoginFlowImpl(ORNConfiguration configuration, ORNSession sessionFromLocal) : QuickLoginFlow
{
    private const string TAG = "QuickLoginFlowImpl";

    private BaseQuickLoginFlow? quickLoginFlow;

    public EnterLoginSelectFlowListener? EnterLoginSelectFlowListener { get; set; }
    public QuickLoginListener? QuickLoginListener { get; set; }

    public void Start()
    {
        quickLoginFlow = ChooseMode();
        // The id from the cloud is reported in all models but SELECT_LOGIN_MODEL; the backward
        // compatible selection reports it, too.
        quickLoginFlow.RenewTask = new DefaultRenewDeviceSessionTask { IsLogGuestIdFromCloud = configuration.GuestLoginModel != ORNGuestLoginModel.SELECT_LOGIN_MODEL };
        quickLoginFlow.QuickLoginListener = QuickLoginListener;
        quickLoginFlow.Start();
    }

    /// <summary>
    /// The order of the cases matters little, but the guard does: DEVICE_LOGIN_MODEL without usable
    /// Play Games matches none of the named cases and ends in the last one, together with unknown
    /// models. Both then log in by device.
    /// </summary>
    private BaseQuickLoginFlow ChooseMode()
    {
        switch (configuration.GuestLoginModel)
        {
            case ORNGuestLoginModel.DEVICE_LOGIN_MODEL when CanUsePlayGames():
                UniformLogger.Debug(TAG, "DEVICE_LOGIN_MODEL with PGS");
                return new QuickLoginFlowPGSAndDeviceLoginMode(sessionFromLocal);
            case ORNGuestLoginModel.SELECT_LOGIN_MODEL:
                UniformLogger.Debug(TAG, "SELECT_LOGIN_MODEL");
                return new QuickLoginFlowSelectLoginMode(sessionFromLocal) { EnterLoginSelectFlowListener = EnterLoginSelectFlowListener };
            case ORNGuestLoginModel.SELECT_LOGIN_BACKWARD_COMPATIBILITY_MODEL:
                UniformLogger.Debug(TAG, "SELECT_LOGIN_BACKWARD_COMPATIBILITY_MODEL");
                return new QuickLoginFlowBackwardCompatibilityMode(sessionFromLocal) { EnterLoginSelectFlowListener = EnterLoginSelectFlowListener };
            case var model:
                UniformLogger.Debug(TAG, model == ORNGuestLoginModel.DEVICE_LOGIN_MODEL ? "DEVICE_LOGIN_MODEL" : "Unknown DEVICE_LOGIN_MODEL");
                return new QuickLoginFlowDeviceLoginMode(sessionFromLocal);
        }
    }

    /// <summary>
    /// Needs the flag and a client id. The remote switch can only turn it off: "0" does so, while a
    /// missing Appconf gives null, which differs from "0" and leaves it on.
    /// </summary>
    private bool CanUsePlayGames() => configuration.EnableQuickLoginWithGooglePGS && !string.IsNullOrEmpty(configuration.GooglePGSWebClientId)
        && ComponentManager.DataCenterCmpt().Appconf?.GetPGSAutoLoginSwitch() != "0";
}

/// <summary>Takes up the stored session, and only without one logs the player in.</summary>
public abstract class BaseQuickLoginFlow(ORNSession sessionFromLocal) : QuickLoginFlow
{
    private const string TAG = "BaseQuickLoginFlow";

    /// <summary>
    /// Subclasses have a constructor parameter of the same name, but their method bodies find this
    /// inherited field first, so they work on the same reference.
    /// </summary>
    protected readonly ORNSession sessionFromLocal = sessionFromLocal;

    public RenewSessionTask? RenewTask { get; set; }
    public QuickLoginListener? QuickLoginListener { get; set; }

    public virtual void Start()
    {
        // True means that the renewal answers for this start, perhaps having done so already.
        // Going on to Login as well would bring a second result.
        if (RenewSession())
        {
            UniformLogger.Debug(TAG, "RenewSession start");
            return;
        }
        UniformLogger.Debug(TAG, "Login start");
        Login();
    }

    public abstract void Login();

    /// <returns>what must be done before the result is told; null for nothing</returns>
    public virtual OnLoginResultPostprocessor? LoginResultPostprocessor(ORNError error) => null;

    /// <summary>
    /// Without a RenewTask this gives false, and the flow logs in. An error from the renewal isn't
    /// followed by a login, so that the player doesn't land in another account unasked.
    /// </summary>
    protected bool RenewSession() => RenewTask?.RenewSession((error, session) =>
    {
        UniformLogger.Debug(TAG, "RenewSession result: " + error.GetReadableUniqueCode());
        if (error.IsNone())
            HandleLoginResult(error, session, null);
        else
            QuickLoginListener?.OnRenewSessionError(error);
    }) ?? false;

    /// <summary>
    /// With a postprocessor, the result is told only when it calls back, which may be much later.
    /// </summary>
    protected void HandleLoginResult(ORNError error, ORNSession? session, string? bannedUserID)
    {
        if (LoginResultPostprocessor(error) is { } postprocessor)
            postprocessor(() => HandleLoginResultInternal(error, session, bannedUserID));
        else
            HandleLoginResultInternal(error, session, bannedUserID);
    }

    /// <summary>
    /// The try also covers the listener's own code. If OnLoggedIn throws, the Game Center step is
    /// skipped and the listener hears OnError with Unexpected.
    /// </summary>
    private void HandleLoginResultInternal(ORNError error, ORNSession? session, string? bannedUserID)
    {
        try
        {
            UniformLogger.Debug(TAG, "AutoLogin return");
            if (error.IsOccurred())
            {
                TellOfFailure(error, bannedUserID);
                return;
            }
            UniformLogger.Debug(TAG, "QuickLogin success start");
            // Set before OnLoggedIn, so that the game can already rely on it in that call.
            if (session!.IsAccountNewlyCreated())
                ComponentManager.AppLifecycleCmpt().IsNewUserId = true;
            QuickLoginListener?.OnLoggedIn(session);
            new GameCenterAutoBindTask().Bind(null, null, null);
            UniformLogger.Debug(TAG, "QuickLogin success end");
        }
        catch (Exception e)
        {
            UniformLogger.GameCallbackError(TAG, e);
            QuickLoginListener?.OnError(ORNError.Error(AccountErrors.Unexpected));
        }
    }

    /// <summary>
    /// A ban has its own call because it carries the id of the banned user, which OnError has no
    /// room for.
    /// </summary>
    private void TellOfFailure(ORNError error, string? bannedUserID)
    {
        UniformLogger.Debug(TAG, "OnError :" + error.GetReadableUniqueCode());
        if (error.GetCode() == AccountErrors.Banned)
            QuickLoginListener?.OnBanned(error, null, bannedUserID);
        else
            QuickLoginListener?.OnError(error);
    }
}
