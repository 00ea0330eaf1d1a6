/*
 * Runs quick logins, watches for sessions that end, and opens the page of logged-in devices. The
 * constructor registers for three notifications, which OnNotification turns into calls to one
 * listener; Destroy unregisters from the same three. Between notifications it remembers the access
 * key of the last session reported as ended, so that later refusals of that key aren't reported as
 * new. Each login gets its own flow object, while the devices page first needs a token and then
 * reports through callbacks.
 */
using System;
using ORN.Base.Foundation.UI.Framework;
using ORN.Core.Components;
using ORN.Core.Components.Session;
using ORN.Core.Configuration;
using ORN.Core.Error;
using ORN.Foundation.Log;
using ORN.Foundation.Wrappers.Helpers;
using ORN.Framework;

namespace Brimhold.Sdk.Account;

public interface SessionErrorRefactorListener
{
    void OnSessionInvalidated(ORNError error, ORNSession previousSession);
    void OnBanned(ORNSession previousSession, ScenarioOnBanned scenario, string bannedUserId);
}

/// <summary>Starts logins, and turns the SDK's notifications of ended sessions and of bans into calls.</summary>
public class ORNAccountRefactor : INotificationObserver
{
    private const string TAG = "ORNAccountImpl";

    /// <summary>
    /// Registration and removal both walk this list. A name added here also needs a case in
    /// OnNotification, or it is received and ignored.
    /// </summary>
    private static readonly string[] observed = [NotificationNames.SessionExpired, NotificationNames.SessionInvalidated, NotificationNames.AccountBanned];

    private readonly ORNConfiguration configuration;
    private SessionErrorRefactorListener? sessionErrorListener;

    /// <summary>That of the last session whose end was told.</summary>
    private string endedKey = "";

    public ORNAccountRefactor(ORNConfiguration configuration)
    {
        this.configuration = configuration;
        foreach (var name in observed)
            ComponentManager.NotificationCenterCmpt().AddObserver(name, this);
    }

    public void Destroy()
    {
        foreach (var name in observed)
            ComponentManager.NotificationCenterCmpt().RemoveObserver(name, this);
    }

    public void SetSessionErrorListener(SessionErrorRefactorListener? listener) => sessionErrorListener = listener;

    public void StartQuickLogin(QuickLoginListener? quickLoginListener, EnterLoginSelectFlowListener? enterLoginSelectFlowListener)
    {
        UniformLogger.Debug(TAG, "StartQuickLogin");
        // Each call begins a new flow with the session that is current now. The account module
        // must exist already; otherwise this line throws.
        var flow = new QuickLoginFlowImpl(configuration, ORNAccountModule.SharedInstance()!.SessionManager.CurrentORNSession)
        {
            QuickLoginListener = quickLoginListener,
            EnterLoginSelectFlowListener = enterLoginSelectFlowListener,
        };
        flow.Start();
    }

    public void OnNotification(ORNNotification notification)
    {
        var name = notification.GetName();
        UniformLogger.Debug(TAG, "OnNotification Name:" + name);
        // Without a listener nothing is noted either: endedKey stays as it is. A notification
        // whose object isn't a session is ignored.
        if (sessionErrorListener == null || notification.GetObject() is not ORNSession session)
            return;
        switch (name)
        {
            case NotificationNames.SessionExpired:
                // Noted before the listener is called, so that an invalidation arriving during
                // that call is already recognised. Expiry itself isn't compared with endedKey.
                // Example: after the expiry of key A, an invalidation of A is dropped, but one of
                // key B is told, unless the player is just logging in again.
                endedKey = session.GetAccesskey();
                sessionErrorListener.OnSessionInvalidated(ORNError.Error(AccountErrors.SessionExpired), session);
                break;
            // Until the player has logged in again, each request that still uses the key is refused, too.
            case NotificationNames.SessionInvalidated when session.GetAccesskey() != endedKey && !ModulesManager.ShareInstance().GetAccountUI().IsLoggingInAgain:
                endedKey = session.GetAccesskey();
                sessionErrorListener.OnSessionInvalidated(ORNError.Error(AccountErrors.SessionInvalidated), session);
                break;
            case NotificationNames.AccountBanned:
                // Bans are told each time and leave endedKey alone. User info that isn't a
                // ScenarioOnBanned counts as None, and a missing user id becomes an empty text,
                // since the listener takes no null.
                sessionErrorListener.OnBanned(session, notification.GetUserInfo() as ScenarioOnBanned? ?? ScenarioOnBanned.None, notification.GetExtraInfo() as string ?? "");
                break;
        }
    }

    /// <summary>Opens the page on which the player sees, and logs out, his other devices.</summary>
    public void ShowLoginedDevicesManagerPanel(ORNOnLoginedDevicesManagerPanelShowDelegate? onShow, ORNOnLoginedDevicesManagerPanelCloseDelegate? onClose)
    {
        UniformLogger.Debug(TAG, "ShowLoginedDevicesManagerPanel");
        var page = ModulesManager.ShareInstance().GetWindowsWebView().GetWindowsWebView();
        // Covers the wait for the token. The callback hides it before looking at the error, or a
        // failed request would leave it on the screen.
        ORNCommonLoadingDialog.ShowDialog();
        ComponentManager.SessionCmpt().RequestSSOTokenForWeb("TAG_LOGGED_IN_DEVICE_MANAGER", (error, token) =>
        {
            ORNCommonLoadingDialog.HideDialog();
            if (error.IsOccurred())
            {
                // onShow also reports failure: it gets the error here and NoneError once the page
                // is up. After a failed token request onClose isn't called, as no page was opened.
                onShow?.Invoke(error.GetError());
                return;
            }
            WebviewDialogHelper.Show(DevicesPage(token), page, new WebviewDialogStateListener(() =>
            {
                ORNCommonLoadingDialog.HideDialog();
                onShow?.Invoke(ORNError.NoneError());
            }, () =>
            {
                ORNCommonLoadingDialog.HideDialog();
                onClose?.Invoke();
            }), null, null, null, null, null, 0, 0, true);
        });
    }

    internal static string DevicesPage(string? token)
    {
        var data = ComponentManager.DataCenterCmpt();
        // Each value is escaped, so that a character such as & stays part of it: a&b is sent as
        // a%26b. Without a token the parameter is still there, but empty.
        return ComponentManager.ServiceCmpt().GetWebUrl("passport").URL()
            + "/game/device/entry?orn_udid=" + Uri.EscapeDataString(data.GetUDID())
            + "&orn_game_id=" + Uri.EscapeDataString(data.Configuration.GameId)
            + "&orn_guest_id=" + Uri.EscapeDataString(data.GetGuestID())
            + "&sso_token=" + Uri.EscapeDataString(token ?? "");
    }
}
