/*
 * Drives the account panel: it fills the view from the model, starts a binding when a login type
 * is clicked, and reports the outcome to the player and to the game's callbacks. A successful
 * binding leads to a profile refresh, whose answer fills the view again through OnBindData. From
 * construction until Close it observes the notifications that end the panel, and OnBindData takes
 * up observing again if the panel is shown after a Close. Answers can arrive after Close, so
 * isClosed decides whether they may still redraw.
 */
using System;
using System.Collections.Generic;
using Brimhold.Sdk.Agreement;
using ORN.Core;
using ORN.Core.Components;
using ORN.Core.Components.Session;
using ORN.Core.Error;
using ORN.Foundation.Log;
using ORN.Framework;

namespace Brimhold.Sdk.Account;

/// <summary>Shows the player his account, and binds further ones to it. When he is no longer logged in, or another one is, the panel closes.</summary>
public class ProfileManagerUIPresenter : INotificationObserver
{
    private const string TAG = "ProfileManagerUIPresenter";

    /// <summary>
    /// Observe and Close both walk this list, so a name added here is registered and removed alike.
    /// </summary>
    private static readonly string[] endings = [NotificationNames.LoggedIn, NotificationNames.SessionExpired, NotificationNames.SessionInvalidated];

    private readonly IProfileManagerView view;
    private readonly ProfileManagerUIModel model;
    /// <summary>
    /// Set by Close and cleared by Observe. ShowAnew checks it before redrawing: without that, a
    /// late answer would reach OnBindData, which would register the observers again for a panel
    /// that is gone.
    /// </summary>
    private bool isClosed;

    public ProfileManagerUIPresenter(IProfileManagerView view, ProfileManagerUIModel model)
    {
        UniformLogger.Debug(TAG, "Create");
        (this.view, this.model) = (view, model);
        // Leaves isClosed false, so the first OnBindData doesn't register a second time.
        Observe();
    }

    private ORNAccountManagementGuideline Guideline => model.AccountManagementGuideline;

    /// <summary>When the panel closes.</summary>
    public void Close()
    {
        UniformLogger.Debug(TAG, "Close");
        isClosed = true;
        // Takes back what Observe registered; otherwise the notification center would go on
        // calling a presenter whose panel is closed.
        foreach (var ending in endings)
            ComponentManager.NotificationCenterCmpt().RemoveObserver(ending, this);
    }

    /// <summary>
    /// The three notifications are treated alike, so the argument isn't looked at. Observers aren't
    /// removed here but in Close.
    /// </summary>
    public void OnNotification(ORNNotification notification)
    {
        view.UpdateLoadingState(false);
        view.CloseUIPanel();
    }

    public void OnBindData()
    {
        // A panel that stays in its scene is shown again after it was closed.
        if (isClosed)
            Observe();
        // Taken once, so that both updates below describe the same profile. When it is null, the
        // real-name state counts as not authorized.
        var profile = model.Profile;
        // The last argument is the flag turned round: with the default of false for
        // IsShowBindingIcon, the view gets true.
        view.UpdateAccountInfo(new AccountInfo(model.GetSupportedLoginTypes(), profile, ComponentManager.DataCenterCmpt().GetGuestID()), !model.IsShowBindingIcon);
        view.UpdateRealNameInfo(ComponentManager.DataCenterCmpt().Configuration.InMainlandChina,
            profile?.GetRealNameVerificationState() == ORNRealNameVerificationState.Authorized);
        view.UpdateOtherInfo(model.IsShowClosingAccount, model.IsShowLoggedInDevice);
    }

    /// <summary>
    /// Four login types have binding scenes of their own. Any other needs a profile delegate from
    /// the game: VK with a delegate goes to the third-party scene with isExternal true, while VK
    /// without one ends in OnNobodyToAsk.
    /// </summary>
    public void OnBindClick(ORNLoginType loginType)
    {
        UniformLogger.Debug(TAG, "OnBindClick " + loginType.Name);
        var scenes = Guideline.GetAccountBindScene();
        if (loginType == ORNLoginType.ORNAccount)
            Bind(scenes.GetORNAccountBindingSceneV2(), loginType);
        else if (loginType == ORNLoginType.Apple)
            Bind(scenes.GetAppleBindingSceneV2(), loginType);
        else if (loginType == ORNLoginType.GameCenter)
            Bind(scenes.GetGameCenterBindingSceneV2(), loginType);
        else if (loginType == ORNLoginType.GooglePGS)
            Bind(scenes.GetGooglePGSBindingSceneV2(), loginType);
        else if (model.ThirdAccountProfileDelegates?.GetValueOrDefault(loginType) is { } profileDelegate)
            Bind(scenes.GetThirdPartyAccountBindingSceneV2(profileDelegate), loginType, isExternal: true);
        else
            OnNobodyToAsk(loginType);
    }

    public void OnSwitchClick()
    {
        UniformLogger.Info(TAG, "OnSwitchClickedDefault");
        ModulesManager.ShareInstance().GetAccountUI().ShowAccountSwitchPanel();
    }

    public void OnRealNameClicked()
    {
        UniformLogger.Info(TAG, "OnRealNameClickedDefault");
        // The refresh runs whatever the panel answers, since its argument is ignored; the new
        // state is learnt from the profile. Without a compliance service the click does nothing
        // more.
        model.ComplianceService?.ShowRealNamePanel(_ =>
        {
            UniformLogger.Info(TAG, "RealName Panel close.");
            view.UpdateLoadingState(true);
            Guideline.RefreshRealNameVerificationState(OnUserProfileResult);
        });
    }

    public void OnClosingAccountClick()
    {
        UniformLogger.Info(TAG, "OnClosingAccountClickDefault");
        model.AccountTicketService?.ShowClosingAccount();
    }

    public void OnLoginedDeviceManagerClick()
    {
        UniformLogger.Debug(TAG, "OnLoginedDeviceManagerClickDefault");
        Guideline.ShowLoginedDevicesManagerPanel(null, () => UpdateBindingProfile(true));
    }

    /// <summary>
    /// The waiting state begun here is ended by ShowAnew, whether or not a profile comes back. A
    /// finished binding asks with forceRefresh false, the devices panel with true.
    /// </summary>
    public void UpdateBindingProfile(bool forceRefresh)
    {
        view.UpdateLoadingState(true);
        Guideline.RefreshBindingProfile(OnBindingProfileResult, forceRefresh);
    }

    /// <summary>
    /// Like the two setters below, this changes only the model; the view follows at the next
    /// OnBindData.
    /// </summary>
    public void SetCustomerIsShowBindingIcon(bool value)
    {
        UniformLogger.Info(TAG, $"SetCustomerIsShowBindingIcon {value}");
        model.SetCustomerIsShowBindingIcon(value);
    }

    public void SetCustomerIsShowClosingAccount(bool value)
    {
        UniformLogger.Info(TAG, $"SetCustomerIsShowClosingAccount {value}");
        model.SetCustomerIsShowClosingAccount(value);
    }

    public void SetCustomerIsShowAccountSecurity(bool value)
    {
        UniformLogger.Info(TAG, $"SetCustomerIsShowAccountSecurity {value}");
        model.SetCustomerIsShowAccountSecurity(value);
    }

    private void Observe()
    {
        isClosed = false;
        foreach (var ending in endings)
            ComponentManager.NotificationCenterCmpt().AddObserver(ending, this);
    }

    private void Bind(IORNBindingScene scene, ORNLoginType loginType, bool isExternal = false)
    {
        // These two show their own pages over the game.
        var showsWaiting = loginType != ORNLoginType.GameCenter && !(loginType == ORNLoginType.VK && ORNSDKContext.IsIOSPlatform);
        // The answer below captures the same flag, so a wait is ended only if it was begun here.
        // For example, Game Center gives false and the loading state is left alone both times.
        if (showsWaiting)
            view.UpdateLoadingState(true);
        scene.Bind((error, userId) =>
        {
            if (showsWaiting)
                view.UpdateLoadingState(false);
            // When a third-party login yields no profile, the notice is shown right here and
            // BindResult isn't run.
            if (isExternal && error.GetCode() == SceneErrors.NoProfile)
                view.ShowErrorMessage(Text("Common_Error_Label"), Text("Account_Fail_Bind"), SceneErrors.Shown, true);
            else
                BindResult(error, userId, loginType == ORNLoginType.ORNAccount);
        });
    }

    private void OnNobodyToAsk(ORNLoginType loginType)
    {
        UniformLogger.Error(TAG, $"you has not set ORNGetThirdAccountProfileDelegate of ${loginType}");
        view.ShowErrorMessage(AccountPanels.Notice("Common_Error_Label", Text("Account_Fail_Bind"), SceneErrors.NoProfile));
        Tell("OnBindingFailed", () => model.OnBindingFailedDelegate?.Invoke());
    }

    /// <param name="userId">Whose account that is already.</param>
    private void BindResult(ORNError error, string? userId, bool isBindingORNAccount)
    {
        UniformLogger.Debug(TAG, "BindResult " + error.GetReadableUniqueCode());
        // The order of the checks matters: success first, then an account that already belongs to
        // someone, and only then the error code.
        if (error.IsNone())
        {
            view.ShowToast(Text("Account_Success_Bind"));
            // Started before the game is told, and not waited for: OnBinded says that the binding
            // succeeded, not that the refreshed profile has arrived.
            UpdateBindingProfile(false);
            Tell("OnBinded", () => model.OnBindingedDelegate?.Invoke());
            return;
        }
        // An error that comes with a user id means the account is bound already, so the message
        // names that user and the code isn't consulted.
        if (!string.IsNullOrEmpty(userId))
        {
            Show(AccountPanels.TextFor(isBindingORNAccount ? "Account_Fail_Account_Has_Bind" : "Account_Fail_Third_Account_Has_Bind", userId), "Common_TIp_Lable");
            Tell("OnBindingFailed", () => model.OnBindingFailedDelegate?.Invoke());
            return;
        }
        // What the player sees and what the game hears differ by case. An expired session or a ban
        // tells only the game, a cancelled page is just logged, a cancelled Game Center binding
        // shows a notice without calling the game, and the rest do both.
        switch (error.GetCode())
        {
            // The player is being told so already.
            case AccountErrors.SessionExpired or AccountErrors.Banned:
                UniformLogger.Warn(TAG, "session invalid!");
                Tell("OnBindingFailed", () => model.OnBindingFailedDelegate?.Invoke());
                break;
            case SceneErrors.BindingPageCancelled or PassportErrors.Cancelled or AppleErrors.Cancelled:
                UniformLogger.Warn(TAG, "bind error: user canceled!:" + error.GetReadableUniqueCode());
                break;
            case SceneErrors.GameCenterBindingCancelled:
                Show(Text("Account_GameCenter_Canceled"));
                break;
            default:
                UniformLogger.Warn(TAG, $"bind error {error.GetBaseErrorCode()}!");
                Show(Text("Account_Fail_Bind"), code: error.GetReadableUniqueCode());
                // Only the label differs from the other failures; the delegate called is the same.
                Tell("OnBindingFailed2", () => model.OnBindingFailedDelegate?.Invoke());
                break;
        }
    }

    /// <summary>
    /// The message is finished text, whereas titleKey is still a key to be looked up.
    /// </summary>
    private void Show(string message, string titleKey = "Common_Error_Label", string? code = null)
    {
        var notice = AccountPanels.Notice(titleKey, message, code);
        notice.HideCloseButton = true;
        view.ShowErrorMessage(notice);
    }

    private void OnBindingProfileResult(ORNError error, ORNUserProfile? profile) => ShowAnew(error, profile);

    private void OnUserProfileResult(ORNError error, ORNUserProfile? profile)
    {
        // True from ShowAnew means that the profile isn't null, which is what the null-forgiving
        // mark on it relies on. The game is told even if the panel has closed meanwhile.
        if (ShowAnew(error, profile))
            Tell("OnRealNameVerificationStateUpdated", () => model.OnRealNameVerificationStateUpdatedDelegate?.Invoke(profile!.GetRealNameVerificationState()));
    }

    /// <returns>false when nothing was learnt</returns>
    private bool ShowAnew(ORNError error, ORNUserProfile? profile)
    {
        // Comes before the null check so that a failed refresh ends the wait too. Success is
        // judged by the profile and not by the error, and the redraw reads model.Profile rather
        // than the profile passed in.
        view.UpdateLoadingState(false);
        if (profile == null)
        {
            UniformLogger.Warn(TAG, "profile is null:" + error.GetReadableUniqueCode());
            return false;
        }
        // The answer may come after the panel has gone.
        if (!isClosed)
            OnBindData();
        return true;
    }

    private static string Text(string key) => ORNAccountUIImpl.GetString(key);

    private static void Tell(string what, Action tell) => AccountPanels.Tell(TAG, what, tell);
}
