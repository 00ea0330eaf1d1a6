using System;
using Brimhold.Engine;
using Brimhold.Sdk.Panels;
using ORN.Base.Foundation.UI.Framework;
using ORN.Core.Components.Session;
using ORN.Foundation.Log;

namespace Brimhold.Sdk.Account;

/// <summary>The player's account: who he is, how safe it is, and the ways to log in, each with a button that binds it.</summary>
public class ORNMarloProfileManagerPanelBehaviour : ORNUIModuleBaseBehaviour, IProfileManagerView
{
    private const string TAG = "ORNMarloProfileManagerPanelBehaviour", Names = "ORNAccountUI.ProfileManagement.";

    private ProfileManagerUIPresenter? presenter;
    private Text? title, userIdLabel, userIdValue, loginTypeLabel, loginTypeValue, unsafeLevel, unsafeTip, securityText;
    private Button? closeButton, switchButton, realNameButton, securityButton;
    private Image? realNameIcon;
    private GameObject? unsafeBlock, rows, bindTemplate, devicesTemplate;

    protected override ORNAnimatorControllerInfo AnimatorControllerInfo { get; } = new()
    {
        EnterStateName = "ORNAccountUI_ProfileManagement_Animator_Enter",
        ExitStateName = "ORNAccountUI_ProfileManagement_Animator_Exit",
    };

    public override ORNBackKeyHandler GetUIBackKeyHandler() => CloseUIPanel;

    public void SetPresenter(ProfileManagerUIPresenter presenter) => this.presenter = presenter;

    /// <summary>The three settings take effect when the panel is filled the next time.</summary>
    public void SetHideBindingTypeIcon(bool isHide) => presenter?.SetCustomerIsShowBindingIcon(!isHide);

    /// <inheritdoc cref="SetHideBindingTypeIcon"/>
    public void SetIsShowClosingAccount(bool isShow)
    {
        UniformLogger.Debug(TAG, $"SetIsShowClosingAccount : {isShow}");
        presenter?.SetCustomerIsShowClosingAccount(isShow);
    }

    /// <inheritdoc cref="SetHideBindingTypeIcon"/>
    public void SetIsShowLoggedInDevice(bool isShow) => SetIsShowAccountSecurity(isShow);

    /// <inheritdoc cref="SetHideBindingTypeIcon"/>
    public void SetIsShowAccountSecurity(bool isShow)
    {
        UniformLogger.Debug(TAG, $"isShowAccountSecurity : {isShow}");
        presenter?.SetCustomerIsShowAccountSecurity(isShow);
    }

    public virtual void UpdateAccountInfo(AccountInfo accountInfo, bool isHideBindingIcon) => Guard("Update", () =>
    {
        AccountPanels.Write(title, "Account_Manager_Title_Lable");
        AccountPanels.Write(userIdLabel, "Account_User_ID_Label");
        userIdValue!.text = accountInfo.GetUserId();
        AccountPanels.Write(loginTypeLabel, "Account_Login_Type");
        loginTypeValue!.text = AccountHelper.LoginLabel(accountInfo.GetCurrentLoginType());
        AccountPanels.Write(unsafeLevel, "Account_UnSafe");
        AccountPanels.Write(unsafeTip, "Account_UnSafe_Notice_Tip");
        unsafeBlock?.SetActive(!accountInfo.IsSafe());
        unsafeTip?.GameObject.SetActive(!accountInfo.IsSafe());
        var switchLabel = FindComponentInChildren<Text>(switchButton!.GameObject);
        AccountPanels.Write(switchLabel, "Account_Switch_Title_Label");
        RightToLeft.PlaceLast(switchLabel?.Transform, !RightToLeft.IsOn);
        foreach (var row in PanelParts.ChildrenOf(rows!.Transform))
        {
            if (row != bindTemplate && row != devicesTemplate)
                Destroy(row);
        }
        foreach (var loginType in accountInfo.GetSupportedLoginTypes() ?? [])
            ProfileRows.AddBindRow(bindTemplate!, rows.Transform, accountInfo, loginType, () => isHideBindingIcon ? null : LoadIcon(loginType), presenter);
    });

    public virtual void UpdateRealNameInfo(bool inMainlandChina, bool isAuthorized) => Guard("Update", () =>
    {
        realNameButton!.GameObject.SetActive(inMainlandChina);
        AccountPanels.Write(FindComponentInChildren<Text>(realNameButton.GameObject), isAuthorized ? "Account_RealName_Auth" : "Account_RealName_UnAuth");
        var assets = ORNUIModuleManager.Instance.GetDynamicAssetsProvider();
        if (realNameIcon)
            LoginButtons.Show(realNameIcon, Load(isAuthorized ? assets?.AccountRealNameAuthorizedIconPath() : assets?.AccountRealNameUnauthorizedIconPath()));
    });

    public virtual void UpdateOtherInfo(bool isShowClosingAccount, bool isShowLoggedInDevice) => Guard("Update", () =>
    {
        securityButton?.GameObject.SetActive(isShowLoggedInDevice);
        AccountPanels.Write(securityText, "Account_Security");
        if (devicesTemplate)
            ProfileRows.AddDevicesRow(devicesTemplate, rows!.Transform, isShowClosingAccount, presenter);
    });

    protected override void OnBindObject() => Guard("Init", () =>
    {
        title = BindGameObject(title, Names + "Title");
        closeButton = Bind(closeButton, "Panel.Close", () =>
        {
            UniformLogger.Debug(TAG, "Close Clicked.");
            CloseUIPanel();
        });
        userIdLabel = BindGameObject(userIdLabel, Names + "UserId.Label");
        userIdValue = BindGameObject(userIdValue, Names + "UserId.Value");
        loginTypeLabel = BindGameObject(loginTypeLabel, Names + "LoginType.Label");
        loginTypeValue = BindGameObject(loginTypeValue, Names + "LoginType.Value");
        unsafeBlock = BindGameObject(unsafeBlock, Names + "Security");
        unsafeLevel = BindGameObject(unsafeLevel, Names + "Security.Level.Text");
        unsafeTip = BindGameObject(unsafeTip, Names + "Security.Level.Tip");
        switchButton = Bind(switchButton, "Switch", () => presenter?.OnSwitchClick());
        realNameButton = Bind(realNameButton, "RealName", () => presenter?.OnRealNameClicked());
        realNameIcon = BindGameObject(realNameIcon, Names + "RealName.Background.Icon");
        securityButton = Bind(securityButton, "Account.Security", () => presenter?.OnLoginedDeviceManagerClick());
        securityText = BindGameObject(securityText, Names + "Account.Security.Background.Text");
        rows = BindGameObject(rows, Names + "Binds.Content");
        bindTemplate = BindGameObject(bindTemplate, "AccountManager.Bind.Item.Template");
        devicesTemplate = BindGameObject(devicesTemplate, "AccountManager.Bind.Item.Devices.Template");
        bindTemplate?.SetActive(false);
        devicesTemplate?.SetActive(false);
        Turn();
    });

    protected override void OnBindData() => Guard("Update", () => presenter?.OnBindData());

    /// <summary>However it was closed.</summary>
    protected override void OnClosed()
    {
        base.OnClosed();
        presenter?.Close();
    }

    private void Turn()
    {
        var isArabic = RightToLeft.IsOn;
        RightToLeft.PlaceInOrder(userIdLabel, userIdValue);
        RightToLeft.PlaceInOrder(loginTypeLabel, loginTypeValue);
        RightToLeft.PlaceLast(unsafeLevel?.Transform, !isArabic);
        if (unsafeBlock?.GetComponent<VerticalGroup>() is { } column)
            column.ChildAlignment = isArabic ? TextAnchor.UpperRight : TextAnchor.UpperLeft;
        RightToLeft.PlaceLast(realNameIcon?.Transform, isArabic);
        RightToLeft.PlaceLast(securityText?.Transform, !isArabic);
    }

    private Button? Bind(Button? known, string name, Action clicked)
    {
        var button = BindGameObject(known, Names + name);
        PanelParts.OnClick(button, clicked);
        return button;
    }

    private static Sprite? LoadIcon(ORNLoginType type) => Load(ProfileRows.IconPath(ORNUIModuleManager.Instance.GetDynamicAssetsProvider()?.BindingTypeIcons, type));

    private static Sprite? Load(string? path)
    {
        if (string.IsNullOrEmpty(path) || ORNUIFramework.Instance.AssetLoader is not { } loader)
            return null;
        var sprite = loader.LoadAsset<Sprite>(path);
        if (!sprite)
            UniformLogger.Warn(TAG, "sprite is null , please check accessBundle");
        return sprite;
    }

    /// <summary>A fault in a game's own template leaves the panel open, so that it can be closed.</summary>
    private static void Guard(string what, Action action)
    {
        try
        {
            action();
        }
        catch (Exception e)
        {
            UniformLogger.Error(TAG, $"{what} failed with exception: {e.Message}{e.StackTrace}");
        }
    }
}
