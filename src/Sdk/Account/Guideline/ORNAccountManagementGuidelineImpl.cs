/*
 * Gives the game one object for logging in, reading and refreshing the profile, and hearing that a
 * session has ended. Logins and the page of devices go through an ORNAccountRefactor made in the
 * constructor, which also calls back here when a session ends or is banned; those calls are passed
 * to the two global listeners. Profile work goes to a new AccountProfileController at each call.
 * The global listeners should be set before a session can end, since nothing is kept for a later
 * one. Destroy ends the notifications.
 */
using System;
using ORN.Core.Components.Session;
using ORN.Core.Configuration;
using ORN.Core.Error;
using ORN.Foundation.Log;
using ORN.Framework;

namespace Brimhold.Sdk.Account;

/// <inheritdoc/>
public class ORNAccountManagementGuidelineImpl : ORNAccountManagementGuideline, SessionErrorRefactorListener
{
    private const string TAG = "ORNAccountManagementGuideline";

    private readonly ORNAccountRefactor ornAccount;

    /// <summary>Each may be null. The plain one is called first.</summary>
    public ORNGlobalSessionErrorListener? globalSessionErrorListener;
    public ORNGlobalSessionErrorUIListener? globalSessionErrorUIListener;

    private readonly ORNConfiguration configuration;

    /// <summary>That of the last quick login, which a retry tells, too.</summary>
    private StartQuickLoginUIListenerImpl? quickLoginListener;

    public ORNAccountManagementGuidelineImpl(ORNConfiguration configuration)
    {
        this.configuration = configuration;
        ornAccount = new ORNAccountRefactor(configuration);
        // ORNAccountRefactor observes notifications from its constructor on, but drops them while
        // it has no listener. From this line on they reach OnSessionInvalidated and OnBanned
        // below.
        ornAccount.SetSessionErrorListener(this);
        UniformLogger.Debug(TAG, "new ORNAccountManagementGuideline");
    }

    /// <summary>null until they are first asked for.</summary>
    public ORNLoginScenes? LoginScenes { get; set; }

    /// <inheritdoc cref="LoginScenes"/>
    public ORNBindScenes? BindScenes { get; set; }

    /// <param name="listener">Those who let players choose how to log in implement <see cref="ORNStartLoginSelectFlowUIListener"/>, too.</param>
    public void StartQuickLogin(ORNStartQuickLoginUIListener? listener)
    {
        // A listener that doesn't implement the select-flow interface becomes null here, and
        // OnPreparing then does nothing; the flow still gets an object to call.
        var selectFlow = new StartLoginSelectFlowUIListenerImpl(listener as ORNStartLoginSelectFlowUIListener);
        // In the two SELECT_LOGIN models the alert is null, and that alone keeps OnError from
        // reaching the game. In the other models the alert carries the retry. The model is read at
        // each call, so a changed configuration counts from the next login.
        var alert = configuration.GuestLoginModel is ORNGuestLoginModel.SELECT_LOGIN_MODEL or ORNGuestLoginModel.SELECT_LOGIN_BACKWARD_COMPATIBILITY_MODEL ? null
            : ShowLoginFailureAlertAction.GetShowLoginFailureAlertAction(() =>
            {
                UniformLogger.Debug(TAG, "retryAction");
                // The field is read when the player retries, not when this lambda is made. That is
                // why it can be used before it is assigned below. The selectFlow, in contrast, is
                // the one of the call that made the alert.
                ornAccount.StartQuickLogin(quickLoginListener, selectFlow);
            });
        quickLoginListener = new StartQuickLoginUIListenerImpl(listener, alert);
        // The field must be set by now: the flow may report at once, and a retry from that report
        // takes the listener from the field.
        ornAccount.StartQuickLogin(quickLoginListener, selectFlow);
    }

    public virtual void OnSessionInvalidated(ORNError error, ORNSession previousSession)
    {
        // Both listeners are told, one after the other, in the same call. An exception from the
        // first would keep the second from hearing of it.
        globalSessionErrorListener?.OnSessionInvalidated(error, previousSession);
        // ShowReLoginPanel is only handed over here. The panel opens when the listener invokes it,
        // so a game with a notice of its own can leave it alone.
        globalSessionErrorUIListener?.OnSessionInvalidated(error, previousSession, ShowReLoginPanel);
    }

    public virtual void OnBanned(ORNSession previousSession, ScenarioOnBanned scenario, string bannedUserId)
    {
        globalSessionErrorListener?.OnBanned(previousSession, scenario, bannedUserId);
        // As above, the ban panel appears only if the listener invokes the action; the exit action
        // it passes goes on to the panel.
        globalSessionErrorUIListener?.OnBanned(previousSession, ShowAccountBannedPanel, scenario, bannedUserId);
    }

    public virtual void LoadUser(ORNLoadUserProfileDelegate? loadUserProfileDelegate) => new AccountProfileController().LoadUser(loadUserProfileDelegate);

    public virtual void RefreshRealNameVerificationState(ORNLoadUserProfileDelegate? loadUserProfileDelegate) =>
        new AccountProfileController().RefreshRealNameVerificationState(loadUserProfileDelegate);

    public virtual void RefreshBindingProfile(ORNLoadUserProfileDelegate? loadUserProfileDelegate, bool isForce) =>
        new AccountProfileController().RefreshBindingProfile(loadUserProfileDelegate, isForce);

    /// <summary>
    /// Made at the first request and kept, unless BindScenes was set before; then that one is
    /// returned. Setting the property to null makes the next call create a new one.
    /// </summary>
    public virtual ORNBindScenes GetAccountBindScene() => BindScenes ??= new ORNBindScenesImpl();
    public virtual ORNUserProfile GetUserProfile() => AccountProfileController.CreateUserProfile();
    public virtual ORNLoginScenes GetAccountLoginScene() => LoginScenes ??= new ORNLoginScenesImpl();

    public virtual void SetCompatProxy(ORNAccountManagerGuidelineCompatProxy? proxy)
    {
        // The list is asked for once, now; the proxy itself isn't kept. A null proxy leaves the
        // login types as they were, and without an account module the call does nothing.
        if (proxy != null)
            ORNAccountModule.SharedInstance()?.SetSupportedLoginTypes(proxy.GetSupportedLoginTypes());
    }

    /// <summary>
    /// null while there is no account module.
    /// </summary>
    public virtual ISession? CurrentSession() => ORNAccountModule.SharedInstance()?.CreateSessionCompatProxy().GetSession();

    public virtual void ShowLoginedDevicesManagerPanel(ORNOnLoginedDevicesManagerPanelShowDelegate? onShow, ORNOnLoginedDevicesManagerPanelCloseDelegate? onClose) =>
        ornAccount.ShowLoginedDevicesManagerPanel(onShow, onClose);

    public virtual void SetGlobalSessionErrorListener(ORNGlobalSessionErrorListener? listener) => globalSessionErrorListener = listener;
    public virtual void SetGlobalSessionErrorUIListener(ORNGlobalSessionErrorUIListener? listener) => globalSessionErrorUIListener = listener;

    /// <param name="defaultAction">Not used: the panel brings its own.</param>
    public void ShowReLoginPanel(Action? defaultAction) =>
        Show("show account expire error! Please check if the UI is initialized.", panels => panels.ShowReLoginPanel(ReloginType.Expire));

    public void ShowAccountBannedPanel(Action? exitAction) =>
        Show("show account banned error! Please check if the UI is initialized.", panels => panels.ShowAccountBannedPanel(exitAction));

    /// <summary>
    /// Afterwards the global listeners hear of no further expiry or ban from this object, for its
    /// ORNAccountRefactor no longer observes them.
    /// </summary>
    public void Destroy() => ornAccount.Destroy();

    private static void Show(string failure, Action<ORNAccountUI> show)
    {
        // The panels are looked up inside the try, so a UI that isn't there yet ends in the log as
        // well. The caller, often a listener in the midst of a notification, doesn't see the
        // exception and can't tell that nothing was shown.
        try
        {
            show(ModulesManager.ShareInstance().GetAccountUI());
        }
        catch (Exception e)
        {
            UniformLogger.Error(TAG, failure, e);
        }
    }

    /// <summary>A ban reaches the game through the global listeners.</summary>
    /// <param name="showLoginFailureAlertAction">null where players choose how to log in: there a failure isn't told here.</param>
    private sealed class StartQuickLoginUIListenerImpl(ORNStartQuickLoginUIListener? sessionChangeListener, ORNShowLoginFailureAlertAction? showLoginFailureAlertAction)
        : QuickLoginListener
    {
        public void OnLoggedIn(ORNSession session) => sessionChangeListener?.OnLoggedIn(session);

        public void OnError(ORNError error)
        {
            if (showLoginFailureAlertAction != null)
                sessionChangeListener?.OnError(error, showLoginFailureAlertAction);
        }

        public void OnBanned(ORNError error, ORNSession? previousSession, string? bannedUserId)
        {
        }

        /// <summary>
        /// A session that couldn't be renewed counts as a failed login, with the same alert and the
        /// same silence in the SELECT_LOGIN models.
        /// </summary>
        public void OnRenewSessionError(ORNError error) => OnError(error);
    }

    private sealed class StartLoginSelectFlowUIListenerImpl(ORNStartLoginSelectFlowUIListener? enterLoginSelectFlowListener) : EnterLoginSelectFlowListener
    {
        public void OnPreparing(ORNPreparingLoginScene preparingLoginScene, bool supportGuestLogin) =>
            enterLoginSelectFlowListener?.OnPreparing(preparingLoginScene, supportGuestLogin);
    }
}
