using System;
using System.Collections.Generic;
using ORN.Base.Foundation.UI.Framework;
using ORN.Bridge.Common;
using ORN.Core.Components;
using ORN.Core.Components.Module;
using ORN.Core.Components.Session;
using ORN.Core.Error;
using ORN.Foundation.Log;
using ORN.Foundation.Wrappers.Helpers;
using ORN.Framework;

namespace Brimhold.Sdk.Account;

/// <inheritdoc cref="ORNAccountUI"/>
public class ORNAccountUIImpl : AbstractModuleBase, ORNAccountUI
{
    private const string TAG = "ORNAccountUI";

    /// <summary>The service no longer knows the player, who hears of it elsewhere.</summary>
    private const string InvalidToken = "910";

    private readonly ORNIAccountTicketService accountTicketService;
    private readonly ORNIComplianceService complianceService;

    /// <summary>null once the module is destroyed: then there are no panels.</summary>
    private IAccountUIFactory? accountUIFactory = new MarloAccountUIFactory(null);
    private Dictionary<ORNLoginType, ORNThirdAccountProfileDelegate>? thirdAccountProfileDelegates;
    private readonly AccountUIListenerImpl memberManagerUiListener = new();

    /// <summary>Nobody sets it: players of the publisher's own account log in without choosing a character.</summary>
    private readonly ORNSelfManagedLoginListener? _selfManagedLoginListener = null;
    private bool hasShowRelogin;

    /// <summary>The one that was opened last. It may have closed since.</summary>
    private IAccountExpiredView? reloginView;

    public ORNAccountUIImpl()
    {
        accountTicketService = CreateAccountTicketService();
        complianceService = CreateComplianceService();
    }

    /// <summary>The player has been told that his session has ended, by whomever, and hasn't logged in yet.</summary>
    internal bool IsLoggingInAgain => hasShowRelogin || reloginView is Brimhold.Engine.Behaviour { IsDestroyed: false, IsActiveAndEnabled: true };

    private static ORNAccountManagementGuideline Guideline => ORNAccountModule.SharedInstance()!.Guideline;

    public static string GetString(string key) => ComponentManager.I18NCmpt().GetString(key) ?? "";

    /// <inheritdoc cref="AccountDataCenter.IsBelowIos13"/>
    public static bool IsBelowiOS13() => AccountDataCenter.IsBelowIos13();

    public override void Destroy() => accountUIFactory = null;

    public virtual void SetGuidelineCompatProxy(ORNAccountManagerGuidelineCompatProxy? proxy) => Guideline.SetCompatProxy(proxy);

    public virtual void SetThirdAccountProfileDelegates(Dictionary<ORNLoginType, ORNThirdAccountProfileDelegate>? delegates) =>
        thirdAccountProfileDelegates = delegates;

    public virtual void SetAccountOptionalListener(ORNAccountUIOptionalListener? listener) => memberManagerUiListener.OptionalListener = listener;

    public virtual void SetAccountManagerUIListener(ORNAccountManagerUIListener? listener) => memberManagerUiListener.AccountManagerUIListener = listener;

    public virtual void SetDidSetupUIListener(ORNDidSetupAccountUIListener? listener) => accountUIFactory = new MarloAccountUIFactory(listener);

    public virtual void ShowProfileManagementPanel()
    {
        UniformLogger.Debug(TAG, "ShowProfileManagementPanel");
        ThrowIfNotInit();
        try
        {
            ORNUIFramework.Instance.LoadingDialogUtils?.ShowDialog();
            UniformLogger.Debug(TAG, "LoadUser");
            Guideline.LoadUser(OnUserLoaded);
        }
        catch (Exception e)
        {
            UniformLogger.Error(TAG, "ShowProfileManagementPanel", e);
            ORNUIFramework.Instance.LoadingDialogUtils?.HideDialog();
            ShowLoadFailure("115402");
        }
    }

    public virtual void ShowAccountSwitchPanel()
    {
        ThrowIfNotInit();
        var model = new AccountSwitchingUIModel(Guideline, thirdAccountProfileDelegates,
            session => memberManagerUiListener.OnLoggedIn(session, ScenarioOnLogin.Switching),
            error => memberManagerUiListener.OnLoginFailed(error, ScenarioOnLogin.Switching));
        model.SetupPassportRoleLogin(_selfManagedLoginListener);
        accountUIFactory?.GetSwitchingView(model)?.ShowUIPanel();
    }

    public virtual void ShowReLoginPanel(ReloginType type)
    {
        if (hasShowRelogin || ORNUIFramework.Instance.ErrorDialogUtils is not { } dialogs)
            return;
        Brimhold.Engine.EngineLog.Write("ShowRe LoginPanel");
        hasShowRelogin = true;
        var question = new ORNSimpleErrorDialogProvider
        {
            Title = GetString("Common_TIp_Lable"),
            HideCloseButton = true,
            DismissAction = () => hasShowRelogin = false,
        };
        question.SetMessage(GetString(type == ReloginType.Kick ? "Account_Has_Kick" : "Account_Has_Expired"), null);
        question.SetButtonAction(ShowAccountReLoginUI);
        dialogs.ShowErrorDialog(question);
    }

    public virtual void ShowAccountBannedPanel(Action? exitAction)
    {
        UniformLogger.Debug(TAG, "show account banned panel");
        ORNAccountModule.SharedInstance()?.SessionManager.InvalidateCurrentSession();
        var question = new ORNSimpleErrorDialogProvider
        {
            Title = GetString("Common_TIp_Lable"),
            LeftButtonLabel = GetString("Account_Switch_Title_Label"),
            RightButtonLabel = GetString("Account_Exit_Game"),
            HideCloseButton = true,
        };
        question.SetMessage(GetString("Account_Auto_Login_Fail"), "110103-911");
        question.SetButtonAction(ShowAccountReLoginUI, exitAction ?? ApplicationHelper.Quit);
        ORNUIFramework.Instance.ErrorDialogUtils?.ShowErrorDialog(question);
    }

    public virtual ORNIAccountTicketService CreateAccountTicketService() => new AccountTicketService();

    public ORNIComplianceService CreateComplianceService() => new ComplianceService();

    private void ThrowIfNotInit()
    {
        if (ORNAccountModule.SharedInstance()?.DataCenter.ClientSupportLoginTypes is not { Count: > 0 })
            throw new ArgumentException("supportedLoginTypes is necessary argument");
        if (thirdAccountProfileDelegates is not { Count: > 0 })
            throw new ArgumentException("thirdAccountProfileDelegates is necessary argument");
    }

    private void OnUserLoaded(ORNError error, ORNUserProfile? profile)
    {
        UniformLogger.Debug(TAG, "OnUserLoaded");
        ORNUIFramework.Instance.LoadingDialogUtils?.HideDialog();
        if (error.GetBaseErrorCode() == InvalidToken)
            return;
        // Accounts that are bound would be shown as if they weren't.
        if (error.IsOccurred() && (profile == null || ORNAccountModule.SharedInstance() is not { DataCenter.HasLoadedAll: true }))
        {
            UniformLogger.Debug(TAG, "OnUserLoaded profile is null");
            ShowLoadFailure(error.GetReadableUniqueCode());
            return;
        }
        var model = new ProfileManagerUIModel(Guideline, accountTicketService, complianceService, thirdAccountProfileDelegates,
            memberManagerUiListener.OnBinded, memberManagerUiListener.OnBindingFailed, memberManagerUiListener.OnRealNameVerificationStateUpdated);
        if (accountUIFactory?.GetProfileManagerView(model) is not { } view)
            return;
        view.ShowUIPanel();
        UniformLogger.Debug(TAG, "OnUserLoaded profile not null");
    }

    /// <summary>Only one such panel is ever open: a second one would still ask when the player is logged in again.</summary>
    private void ShowAccountReLoginUI()
    {
        var model = new AccountExpiredUIModel(Guideline, thirdAccountProfileDelegates, accountTicketService,
            session => memberManagerUiListener.OnLoggedIn(session, ScenarioOnLogin.ReLogin),
            error => memberManagerUiListener.OnLoginFailed(error, ScenarioOnLogin.ReLogin));
        model.SetupPassportRoleLogin(_selfManagedLoginListener);
        if (accountUIFactory?.GetReLoginView(model) is not { } view)
            return;
        reloginView?.CloseUIPanel();
        reloginView = view;
        view.ShowUIPanel();
    }

    private static void ShowLoadFailure(string code) => ORNUIFramework.Instance.ErrorDialogUtils?.ShowErrorDialog(
        GetString("Common_Error_Label"), GetString("Common_Load_Fail"), code, hideCloseButton: true);

    /// <summary>Asks the module for operations, which is found by its commands.</summary>
    public class AccountTicketService : ORNIAccountTicketService
    {
        private const string Operations = "ornoperations://operations/";

        public void ShowClosingAccount() => ORNBridge.ExecuteCommonBridge(Operations + "show_closing_account", null, null);

        public void ContactCustomerService(OnCompleteDelegate? done) =>
            ORNBridge.ExecuteCommonBridge(Operations + "contact_customer_service", null, result => done?.Invoke(result is true));

        public void ShowTicketServicePanel(OnShowPanelCompleteDelegate? done) =>
            ORNBridge.ExecuteCommonBridge(Operations + "show_ticket_service_panel", null, _ => done?.Invoke(ORNError.NoneError()));
    }

    public class ComplianceService : ORNIComplianceService
    {
        public void ShowRealNamePanel(OnShowRealNamePanelCompleteDelegate? done) =>
            ModulesManager.ShareInstance().GetCompliance().ShowRealNamePanel(error => done?.Invoke(error));
    }
}
