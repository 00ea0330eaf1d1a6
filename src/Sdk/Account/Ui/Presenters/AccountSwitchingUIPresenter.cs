using System;
using System.Collections.Generic;
using ORN.Core.Components;
using ORN.Core.Components.Session;
using ORN.Core.Error;
using ORN.Foundation.Log;

namespace Brimhold.Sdk.Account;

public delegate void OnAccountSwitchingLoggedInDelegate(ORNSession session);

public delegate void OnAccountSwitchingLoginFailedDelegate(ORNError error);

public class AccountSwitchingUIModel(
    ORNAccountManagementGuideline accountManagementGuideline, Dictionary<ORNLoginType, ORNThirdAccountProfileDelegate>? thirdAccountProfileDelegates,
    OnAccountSwitchingLoggedInDelegate? onLoggedInDelegate, OnAccountSwitchingLoginFailedDelegate? onLoginFailedDelegate)
{
    public readonly ORNAccountManagementGuideline accountManagementGuideline = accountManagementGuideline;
    public readonly OnAccountSwitchingLoggedInDelegate? onLoggedInDelegate = onLoggedInDelegate;

    /// <summary>Once the player has read that the login failed.</summary>
    public readonly OnAccountSwitchingLoginFailedDelegate? onLoginFailedDelegate = onLoginFailedDelegate;

    /// <summary>null: players of the publisher's own account don't choose a character.</summary>
    public PassportRoleLoginFlow? SelfManagedLoginFlow { get; private set; }
    public Dictionary<ORNLoginType, ORNThirdAccountProfileDelegate>? ThirdAccountProfileDelegates { get; } = thirdAccountProfileDelegates;
    public List<ORNLoginType> SupportedLoginTypes => AccountPanels.SupportedLoginTypes;
    public ORNUserProfile? Profile => accountManagementGuideline.GetUserProfile();

    public void SetupPassportRoleLogin(ORNSelfManagedLoginListener? loginListener) =>
        SelfManagedLoginFlow = loginListener == null ? null : new PassportRoleLoginFlow(ScenarioOnLogin.Switching, loginListener);
}

/// <summary>What the account that the player has chosen is to the one that he is logged in with.</summary>
public enum SwitchOperationType
{
    DifUserID = 0,
    SameAsCurrent = 1,
    DifLoginType = 2,
    Unknow = 3,
}

/// <summary>
/// Logs the player in with another account: asks first whose it is, and whether he wants that. Any login that succeeds, also one made
/// elsewhere, closes the panel.
/// </summary>
public class AccountSwitchingUIPresenter : INotificationObserver
{
    private const string TAG = "AccountSwitchingUIPresenter";

    private readonly IAccountSwitchingView view;
    private readonly AccountSwitchingUIModel model;

    public AccountSwitchingUIPresenter(IAccountSwitchingView view, AccountSwitchingUIModel model)
    {
        UniformLogger.Debug(TAG, "Create");
        (this.view, this.model) = (view, model);
        Observe();
    }

    public static string GetString(string key) => ORNAccountUIImpl.GetString(key);

    public void OnBindData()
    {
        // A panel that stays in its scene is shown again after it was closed.
        Observe();
        ShowAccount();
    }

    public void SwitchLogin(ORNLoginType loginType)
    {
        UniformLogger.Debug(TAG, "SwitchLogin " + loginType.Name);
        if (loginType == ORNLoginType.ORNAccount && model.SelfManagedLoginFlow is { } flow)
            AccountPanels.Start(flow, LoginResult, view.CloseUIPanel);
        else
            StartSwitch(loginType);
    }

    /// <summary>When the panel closes.</summary>
    public void Close() => ComponentManager.NotificationCenterCmpt().RemoveObserver(NotificationNames.LoggedIn, this);

    public void OnNotification(ORNNotification notification)
    {
        if (notification.GetName() == NotificationNames.LoggedIn)
            view.CloseUIPanel();
    }

    public void LoginResult(ORNError error, ORNSession? session, string? bannedUserID)
    {
        view.UpdateLoadingState(false);
        if (error.IsNone())
        {
            model.onLoggedInDelegate?.Invoke(session!);
            view.CloseUIPanel();
            return;
        }
        if (AccountPanels.IsGameCenterCancelledAnywhere(error))
        {
            view.ShowErrorMessage(AccountPanels.GameCenterNotice());
            return;
        }
        if (AccountPanels.IsSignInCancelled(error))
            return;
        var message = error.GetCode() == AccountErrors.Banned ? AccountPanels.TextFor("Account_Fail_Login_For_Banned", bannedUserID) : GetString("Account_Fail_Login");
        var notice = AccountPanels.Notice("Common_Error_Label", message, error.GetReadableUniqueCode(), () => model.onLoginFailedDelegate?.Invoke(error));
        notice.HideCloseButton = true;
        view.ShowErrorMessage(notice);
    }

    private static SwitchOperationType CheckCandidateResult(string? userId, ORNLoginType loginType, ORNUserProfile? current) =>
        userId != (current?.GetUserId() ?? "") ? SwitchOperationType.DifUserID
        : loginType == current?.GetLoginType() ? SwitchOperationType.SameAsCurrent
        : SwitchOperationType.DifLoginType;

    private void Observe() => ComponentManager.NotificationCenterCmpt().AddObserver(NotificationNames.LoggedIn, this);

    private void ShowAccount() =>
        view.UpdateAccountInfo(new AccountInfo(model.SupportedLoginTypes, model.Profile, ComponentManager.DataCenterCmpt().GetGuestID()));

    private void StartSwitch(ORNLoginType loginType)
    {
        // That platform shows its own pages over the game.
        var showsWaiting = loginType != ORNLoginType.GameCenter;
        if (showsWaiting)
            view.UpdateLoadingState(true);
        if (AccountPanels.FindLoginScene(TAG, model.accountManagementGuideline, model.ThirdAccountProfileDelegates, loginType) is not { } scene)
        {
            view.UpdateLoadingState(false);
            return;
        }
        scene.CheckCandidate((error, result, context) =>
        {
            if (showsWaiting)
                view.UpdateLoadingState(false);
            if (error.IsOccurred())
                OnCheckFailed(error);
            else if (result!.HasBound)
                AskToLogin(result, loginType, context!);
            else
                AskToCreate(loginType, context!);
        });
    }

    private void OnCheckFailed(ORNError error)
    {
        UniformLogger.Warn(TAG, "CheckCandidate failed. " + error.GetReadableUniqueCode());
        if (AccountPanels.IsGameCenterCancelledAnywhere(error))
        {
            view.ShowErrorMessage(AccountPanels.GameCenterNotice());
            return;
        }
        if (error.GetCode() == SceneErrors.PageCancelled || ReLoginPanelParts.IsCancelled(error))
            return;
        var notice = AccountPanels.Notice("Common_Error_Label", GetString("Account_Fail_Login"), error.GetReadableUniqueCode());
        notice.DismissAction = () => model.onLoginFailedDelegate?.Invoke(error);
        view.ShowErrorMessage(notice);
    }

    private void AskToLogin(ORNCheckCandidateResult result, ORNLoginType loginType, ORNLoginOperationContext context)
    {
        if (CheckCandidateResult(result.UserId, loginType, model.Profile) == SwitchOperationType.SameAsCurrent)
            view.ShowErrorMessage(GetString("Common_TIp_Lable"), GetString("Account_Has_Logined"), "", true);
        else
            Ask(AccountPanels.TextFor("Account_Login_Confirm_User_ID", result.UserId), context.Login);
    }

    private void AskToCreate(ORNLoginType loginType, ORNLoginOperationContext context)
    {
        ShowAccount();
        Ask(GetString(AccountPanels.NotBoundKey(loginType)), context.CreateAndLogin);
    }

    private void Ask(string question, Action<ORNAccountLoginDelegate> login) => view.ShowErrorMessage(AccountPanels.Notice("Common_TIp_Lable", question, null, () =>
    {
        view.UpdateLoadingState(true);
        login(LoginResult);
    }));
}
