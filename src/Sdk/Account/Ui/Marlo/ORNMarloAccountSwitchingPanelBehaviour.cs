using System.Collections.Generic;
using Brimhold.Engine;
using ORN.Base.Foundation.UI.Framework;
using ORN.Core.Components.Session;
using ORN.Foundation.Log;
using ORN.Foundation.Wrappers.Helpers;

namespace Brimhold.Sdk.Account;

/// <summary>Shows who is logged in, and a button for each way to log in as somebody else.</summary>
public class ORNMarloAccountSwitchingPanelBehaviour : ORNUIModuleBaseBehaviour, IAccountSwitchingView
{
    public const string TAG = "ORNMarloAccountSwitchingPanelBehaviour";

    private const string Names = "ORNAccountUI.AccountSwitching.";

    private AccountSwitchingUIPresenter? presenter;
    private Dictionary<ORNLoginType, ORNButtonStyle>? loginButtonStyles;
    private LoginButtonStyleSelector? styleSelector;
    private Text? title, description, userIdLabel, userIdValue, loginTypeLabel, loginTypeValue;
    private Button? backButton;
    private GameObject? itemTemplate;
    private ScrollView? scrollView;

    protected override ORNAnimatorControllerInfo AnimatorControllerInfo { get; } = new() { EnterStateName = "Enter", ExitStateName = "Leave" };

    public override ORNUIPriority GetUIPriority() => ORNUIPriority.Priority;

    public override ORNBackKeyHandler GetUIBackKeyHandler() => CloseUIPanel;

    public void SetPresenter(AccountSwitchingUIPresenter presenter) => this.presenter = presenter;

    /// <inheritdoc cref="MarloLoginPanelBehaviour{TPresenter}.SetCustomLoginButtonStyles"/>
    public void SetCustomLoginButtonStyles(Dictionary<ORNLoginType, ORNButtonStyle>? styles) => loginButtonStyles = styles;

    public virtual void UpdateAccountInfo(AccountInfo accountInfo)
    {
        if (userIdValue)
            userIdValue.text = accountInfo.GetUserId();
        if (loginTypeValue)
            loginTypeValue.text = AccountHelper.LoginLabel(accountInfo.GetCurrentLoginType());
        if (!itemTemplate || !scrollView || scrollView.Content is not { } content)
            return;
        foreach (var item in PanelParts.ChildrenOf(content))
        {
            if (item != itemTemplate)
                Destroy(item);
        }
        foreach (var loginType in accountInfo.GetSupportedLoginTypes() ?? [])
        {
            // There is only one guest on a device.
            var isEnabled = loginType != ORNLoginType.Guest || accountInfo.GetCurrentLoginType() != ORNLoginType.Guest;
            var item = Copy(itemTemplate, content);
            LoginButtons.Fill(item, loginType, styleSelector!, () => presenter?.SwitchLogin(loginType), isEnabled);
            item.SetActive(true);
        }
    }

    protected override void OnBindObject()
    {
        styleSelector = new MarloLoginButtonStyleSelector(loginButtonStyles);
        title = BindGameObject(title, Names + "Title");
        description = BindGameObject(description, Names + "Desc.Text");
        backButton = BindGameObject(backButton, Names + "Panel.Back");
        userIdLabel = BindGameObject(userIdLabel, Names + "UserId.Desc");
        userIdValue = BindGameObject(userIdValue, Names + "UserId.Current");
        loginTypeLabel = BindGameObject(loginTypeLabel, Names + "LoginType.Desc");
        loginTypeValue = BindGameObject(loginTypeValue, Names + "LoginType.Current");
        itemTemplate = BindGameObject(itemTemplate, Names + "SwitchButton1");
        scrollView = FindComponentInChildren<ScrollView>(GameObject);
        RightToLeft.PlaceLast(description?.Transform, !RightToLeft.IsOn);
        SwitchingPanelParts.Order(userIdLabel, userIdValue, Names + "UserId");
        SwitchingPanelParts.Order(loginTypeLabel, loginTypeValue, Names + "LoginType");
        if (!itemTemplate)
            return;
        itemTemplate.SetActive(false);
        LoginButtons.PlaceIcon(itemTemplate);
    }

    protected override void OnBindData()
    {
        if (BindGameObject((VerticalGroup?)null, Names + "Panel.Profile") is { } profile)
            profile.ChildAlignment = RightToLeft.IsOn ? TextAnchor.UpperRight : TextAnchor.UpperLeft;
        AccountPanels.Write(title, "Account_Switch_Title_Label");
        if (description)
            description.text = SwitchingPanelParts.Description(isWide: !ApplicationHelper.IsPortrait());
        AccountPanels.Write(userIdLabel, "Account_User_ID_Label");
        AccountPanels.Write(loginTypeLabel, "Account_Login_Type");
        PanelParts.OnClick(backButton, () =>
        {
            UniformLogger.Debug(TAG, "Close Clicked.");
            CloseUIPanel();
        });
        presenter?.OnBindData();
    }

    /// <summary>However it was closed.</summary>
    protected override void OnClosed() => presenter?.Close();
}

/// <summary>What both looks of the switching panel share.</summary>
internal static class SwitchingPanelParts
{
    /// <summary>Only where the two stand in a line of their own.</summary>
    public static void Order(Text? label, Text? value, string lineName)
    {
        if (label?.Transform.Parent?.Name == lineName)
            RightToLeft.PlaceInOrder(label, value);
    }

    /// <param name="isWide">There is room for Japanese without its line breaks.</param>
    public static string Description(bool isWide)
    {
        var text = ORNAccountUIImpl.GetString("Account_Switch_Tip_Label");
        if (ORNUIFramework.Instance.GetCurrentLanguage() != "ja" || !isWide)
            return text;
        UniformLogger.Info(ORNMarloAccountSwitchingPanelBehaviour.TAG, "ja Account_Switch_Tip_Label");
        return text.Replace("\n", "");
    }
}
