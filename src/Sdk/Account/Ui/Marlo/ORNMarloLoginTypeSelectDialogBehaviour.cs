using System;
using System.Collections.Generic;
using Brimhold.Engine;
using ORN.Base.Foundation.UI.Framework;
using ORN.Core.Components.Session;
using ORN.Foundation.Log;

namespace Brimhold.Sdk.Account;

/// <summary>The other ways to log in, as a part of the panel for logging in again. Its parent is the shade behind it.</summary>
public class ORNMarloLoginTypeSelectDialogBehaviour : ORNUIModuleSubPanelBehaviour
{
    public const string TAG = "MarloLoginTypeSelectDialogBehaviour";

    private LoginButtonStyleSelector? styleSelector;
    private Action<ORNLoginType>? onLoginClick;
    private List<ORNLoginType>? supportedLoginTypes;
    private ORNUserProfile? userProfile;

    public ORNMarloLoginTypeSelectDialogBehaviour() => DestroyOnClosed = false;

    /// <summary>The first one below the dialog, unless it is set.</summary>
    public ScrollView? LoginTypeScrollView { get; set; }
    public GameObject? LoginTypeButtonTemplate { get; set; }

    protected override ORNAnimatorControllerInfo AnimatorControllerInfo { get; } = new() { EnterStateName = "Enter", ExitStateName = "Leave" };

    public void SetLoginButtonStyleSelector(LoginButtonStyleSelector selector) => styleSelector = selector;

    public ORNMarloLoginTypeSelectDialogBehaviour SetOnLoginClick(Action<ORNLoginType>? onLoginClick)
    {
        this.onLoginClick = onLoginClick;
        return this;
    }

    public ORNMarloLoginTypeSelectDialogBehaviour SetSupportedLoginType(List<ORNLoginType>? supportedLoginTypes)
    {
        this.supportedLoginTypes = supportedLoginTypes;
        return this;
    }

    public ORNMarloLoginTypeSelectDialogBehaviour SetUserProfile(ORNUserProfile? userProfile)
    {
        this.userProfile = userProfile;
        return this;
    }

    public override bool OnBackKey()
    {
        CloseUIPanel();
        return true;
    }

    protected override void OnBindObject()
    {
    }

    protected override void OnBindData()
    {
        UniformLogger.Debug(TAG, "OnBindData");
        Transform.Parent?.GameObject.SetActive(true);
        LoginTypeScrollView = LoginTypeScrollView ? LoginTypeScrollView : FindComponentInChildren<ScrollView>(GameObject);
        if (LoginTypeScrollView?.Content is not { } content || !LoginTypeButtonTemplate)
        {
            UniformLogger.Error(TAG, "Scroll view or button template is null");
            return;
        }
        LoginTypeButtonTemplate.SetActive(false);
        foreach (var old in PanelParts.ChildrenOf(content))
        {
            if (old != LoginTypeButtonTemplate)
                Destroy(old);
        }
        styleSelector ??= new MarloLoginButtonStyleSelector(null);
        foreach (var loginType in ReLoginPanelParts.OtherLoginTypes(userProfile, supportedLoginTypes))
        {
            var button = Copy(LoginTypeButtonTemplate, content);
            LoginButtons.Fill(button, loginType, styleSelector, () => onLoginClick?.Invoke(loginType));
            button.SetActive(true);
        }
    }

    protected override void OnClosed()
    {
        base.OnClosed();
        Transform.Parent?.GameObject.SetActive(false);
    }
}
