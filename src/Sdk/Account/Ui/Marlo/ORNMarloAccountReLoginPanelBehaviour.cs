using System;
using System.Collections.Generic;
using Brimhold.Engine;
using ORN.Base.Foundation.UI.Framework;
using ORN.Core.Components.Session;
using ORN.Core.Error;
using ORN.Foundation.Log;

namespace Brimhold.Sdk.Account;

/// <summary>
/// Offers the last way to log in first, and the others behind a button. Whoever shows it also logs in: its login buttons do nothing by
/// themselves, and what comes of a login goes to <see cref="HandleLoginResult"/>.
/// </summary>
public class ORNMarloAccountReLoginPanelBehaviour : ORNUIModuleBaseBehaviour
{
    public const string TAG = "ORNMarloAccountReLoginPanelBehaviour";

    private const string Names = ReLoginPanelParts.Names;

    private ORNIAccountTicketService? accountTicketService;
    private ORNAccountManagerGuidelineCompatProxy? guidelineProxy;
    private LoginButtonStyleSelector? styleSelector;
    private Dictionary<ORNLoginType, ORNButtonStyle>? loginButtonStyles;
    private Button? lastLoginButton, otherLoginButton, contactUsButton, selectorCloseButton;
    private Text? tipText, selectorTitle;
    private GameObject? tip, shade, template;
    private Action? contactUsAction;
    private List<ORNLoginType>? supportedLoginTypes;
    private ORNUserProfile? userProfile;
    private Dictionary<ORNLoginType, ORNThirdAccountProfileDelegate>? thirdAccountProfileDelegates;
    private bool isReLoginTipEnabled;
    private ORNAccountUIListener? loginListener;
    private PassportRoleLoginFlow? passportRoleLoginFlow;
    private ORNMarloLoginTypeSelectDialogBehaviour? selectDialog;

    public bool IsPassportRoleManagerEnabled => passportRoleLoginFlow != null;

    protected override ORNAnimatorControllerInfo AnimatorControllerInfo { get; } = new() { EnterStateName = "Enter", ExitStateName = "Leave" };

    public override ORNUIPriority GetUIPriority() => ORNUIPriority.Critical;

    /// <summary>The panel itself stays.</summary>
    public override ORNBackKeyHandler GetUIBackKeyHandler() => () => selectDialog?.OnBackKey();

    public void SetAccountTicketService(ORNIAccountTicketService? service) => accountTicketService = service;
    public void SetAccountGuidelineProxy(ORNAccountManagerGuidelineCompatProxy? proxy) => guidelineProxy = proxy;
    public void SetCustomLoginButtonStyles(Dictionary<ORNLoginType, ORNButtonStyle>? styles) => loginButtonStyles = styles;

    public ORNMarloAccountReLoginPanelBehaviour SetContactUsAction(Action? action) => With(() => contactUsAction = action);
    public ORNMarloAccountReLoginPanelBehaviour SetSupportedLoginType(List<ORNLoginType>? types) => With(() => supportedLoginTypes = types);
    public ORNMarloAccountReLoginPanelBehaviour SetUserProfile(ORNUserProfile? profile) => With(() => userProfile = profile);
    public ORNMarloAccountReLoginPanelBehaviour SetEnableReLoginTip(bool isEnabled) => With(() => isReLoginTipEnabled = isEnabled);
    public ORNMarloAccountReLoginPanelBehaviour SetLoginListener(ORNAccountUIListener? listener) => With(() => loginListener = listener);

    public ORNMarloAccountReLoginPanelBehaviour SetThirdAccountProfileDelegates(Dictionary<ORNLoginType, ORNThirdAccountProfileDelegate>? delegates) =>
        With(() => thirdAccountProfileDelegates = delegates);

    public ORNMarloAccountReLoginPanelBehaviour SetSelfManagedLoginListener(ORNSelfManagedLoginListener? listener) =>
        With(() => passportRoleLoginFlow = ReLoginPanelParts.MakeFlow(listener, CloseUIPanel, HandleLoginResult));

    public static void ShowUnbindAlert(string message, Action confirm) =>
        ORNUIFramework.Instance.ErrorDialogUtils?.ShowErrorDialog(AccountPanels.Notice("Common_TIp_Lable", message, null, confirm));

    /// <summary>Does nothing.</summary>
    public void HandleLoginButtonClickEvent(ORNLoginType loginType)
    {
    }

    public void HandleLoginResult(ORNError error, ORNSession? session, string? bannedUserId)
    {
        UniformLogger.Debug(TAG, $"HandleLoginResult:{error.IsOccurred()}");
        ORNCommonLoadingDialog.HideDialog();
        if (error.IsNone())
        {
            CloseUIPanel();
            AccountPanels.Tell(TAG, "OnLoggedIn", () => loginListener?.OnLoggedIn(session!, ScenarioOnLogin.ReLogin));
            return;
        }
        UniformLogger.Warn(TAG, $"reLogin failed {error.GetReadableUniqueCode()} {error.GetCode()}");
        if (ReLoginPanelParts.IsCancelled(error))
            return;
        if (ReLoginPanelParts.IsGameCenterLoginCancelled(error))
        {
            ORNUIFramework.Instance.ErrorDialogUtils?.ShowErrorDialog(AccountPanels.GameCenterNotice());
            return;
        }
        var notice = ReLoginPanelParts.FailureNotice(error);
        void Report() => AccountPanels.Tell(TAG, "OnLoginFailed", () => loginListener?.OnLoginFailed(error, ScenarioOnLogin.ReLogin));
        notice.SetButtonAction(Report);
        notice.CloseAction = Report;
        ORNUIFramework.Instance.ErrorDialogUtils?.ShowErrorDialog(notice);
    }

    public void ThirdPartyCheckLogin(ORNLoginType loginType, ORNThirdPartyAccountProfileResult state, ORNThirdPartyAuthorizationProfile? profile, string? message)
    {
        if (ReLoginPanelParts.GameCenterNotice(loginType, state) is { } notice)
            ORNUIFramework.Instance.ErrorDialogUtils?.ShowErrorDialog(notice);
    }

    protected override void OnShown()
    {
        PanelParts.FitWidths(GameObject);
        base.OnShown();
    }

    protected override void OnBindObject()
    {
        UniformLogger.Debug(TAG, $"ORNAccountReLoginPanelBehaviour:{Name}");
        styleSelector = new MarloLoginButtonStyleSelector(loginButtonStyles);
        shade = BindGameObject(shade, ReLoginPanelParts.Selector + "Shade");
        shade?.SetActive(false);
        if (!selectDialog && BindGameObject((GameObject?)null, ReLoginPanelParts.Selector + "Content") is { } dialog)
        {
            dialog.SetActive(false);
            selectDialog = dialog.AddComponent<ORNMarloLoginTypeSelectDialogBehaviour>();
        }
        selectorTitle = BindGameObject(selectorTitle, Names + "Login.Titile");
        selectorCloseButton = BindGameObject(selectorCloseButton, Names + "Panel.Close");
        template = BindGameObject(template, Names + "LoginType.1");
        if (template)
            LoginButtons.PlaceIcon(template);
        tipText = BindGameObject(tipText, Names + "Tip.Txt");
        tip = BindGameObject(tip, Names + "Tip");
        tip?.SetActive(isReLoginTipEnabled);
        otherLoginButton = BindGameObject(otherLoginButton, Names + "OtherLoginType");
        contactUsButton = BindGameObject(contactUsButton, Names + "ContactUs");
        lastLoginButton = BindGameObject(lastLoginButton, Names + "LastLoginTypeName");
        UniformLogger.Debug(TAG, "Inited.");
    }

    protected override void OnBindData()
    {
        AccountPanels.Write(tipText, "Account_Has_Expired_Tip");
        AccountPanels.Write(selectorTitle, "Account_Game_Login");
        Fill(otherLoginButton, ORNAccountUIImpl.GetString("Account_Other_Login_Method"), () => selectDialog?.ShowUIPanel());
        Fill(contactUsButton, ORNAccountUIImpl.GetString("ContactUs"), () => ReLoginPanelParts.ContactUs(contactUsAction, accountTicketService));
        var last = ReLoginPanelParts.LastLoginType(userProfile);
        Fill(lastLoginButton, AccountHelper.SignTypeName(last), () => UniformLogger.Debug(TAG, $"Last login button clicked, loginType: {last}"));
        PanelParts.OnClick(selectorCloseButton, () =>
        {
            UniformLogger.Debug(TAG, "OnCloseClicked");
            selectDialog?.CloseUIPanel();
        });
        if (!selectDialog)
            return;
        selectDialog.LoginTypeButtonTemplate = template;
        selectDialog.SetLoginButtonStyleSelector(styleSelector!);
        selectDialog.SetOnLoginClick(HandleLoginButtonClickEvent).SetSupportedLoginType(supportedLoginTypes).SetUserProfile(userProfile);
    }

    protected override bool OnCleaningUpView()
    {
        selectDialog?.CloseUIPanel();
        return base.OnCleaningUpView();
    }

    private ORNMarloAccountReLoginPanelBehaviour With(Action set)
    {
        set();
        return this;
    }

    private static void Fill(Button? button, string text, Action clicked)
    {
        if (!button)
            return;
        if (FindComponentInChildren<Text>(button.GameObject) is { } label)
            label.text = text;
        PanelParts.OnClick(button, clicked);
    }
}
