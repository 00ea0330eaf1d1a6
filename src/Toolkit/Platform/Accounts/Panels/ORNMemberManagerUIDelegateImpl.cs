using System;
using Brimhold.Engine;
using Brimhold.Sdk.Account;
using ORN.Base.Foundation.UI.Framework;
using Plateform;
using Quarn.Runtime;

namespace Script.Game.Helpers;

/// <summary>For a game that has placed account panels of its own in its scene: finds them, and lets the back key close them.</summary>
[HiddenFromScripts]
public sealed class ORNMemberManagerUIDelegateImpl : ORNAccountUIDelegate
{
    private const string Root = "GameApp/UICamera/UINewRoot/TivUI";

    public override ORNAccountUIGameObjects WillSetupUIGameObjects()
    {
        var host = TivGlobalMonoBehaviour.ShareInstance();
        return new()
        {
            ProfileManagementPanel = Find("AccountUIProfileManagementPanel") ?? throw Missing("AccountUIProfileManagementPanel"),
            BindOptionView = host?.GetAccountManagerBindItem(),
            OtherOptionsView = host?.GetAccountManagerLoginedDeviceItem(),
            AccountSwitchPanel = Find("AccountUIAccountSwitchingPanel") ?? throw Missing("AccountUIAccountSwitchingPanel"),
            ReloginPanel = Find("AccountUIAccountReloginPanel") ?? throw Missing("AccountInvalidSessionPanel"),
        };
    }

    public override void DidSetUpProfileManagementPanelObject(ORNProfileManagementPanelBehaviour panel)
    {
        if (TivGlobalMonoBehaviour.ShareInstance() is { } host)
        {
            panel.SetIsShowClosingAccount(host.IsShowDelUser());
            panel.SetHideBindingTypeIcon(host.IsHideBindingTypeIcon());
            panel.SetIsShowLoggedInDevice(host.IsShowLoggedInDevice());
        }
        panel.SetLifeCycle(new StackedPanel(panel));
    }

    public override void DidSetupAccountSwitchingPanelObject(ORNAccountSwitchingPanelBehaviour panel) => panel.SetLifeCycle(new StackedPanel(panel));
    public override void DidSetupLoginObject(ORNAccountLoginPanelBehaviour panel) => panel.SetLifeCycle(new StackedPanel(panel));
    public override void DidSetupExpiredLoginObject(ORNAccountExpiredLoginPanelBehaviour panel) => panel.SetLifeCycle(new StackedPanel(panel));

    /// <summary>The panel for players whose session has ended.</summary>
    public GameObject WillSetCustomerExpiredLoginPanelObject() => Find("AccountUIAccountLoginPanel") ?? throw Missing("AccountInvalidSessionPanel");

    private static GameObject? Find(string prefix)
    {
        var name = prefix + (ScreenUtils.Portrait() ? "Portrait" : "") + DemoConfig.uiTheme;
        Log.Info("Account panel: {0}", name);
        return GameObject.Find(Root)?.Transform.Find(name)?.GameObject;
    }

    private static InvalidOperationException Missing(string panel) => new("can not find " + panel);

    /// <summary>The back key takes the panel off the stack when it closes it.</summary>
    private sealed class StackedPanel(ORNBaseMonoBehaviour panel) : ORNBehaviourLifeCycleInterface
    {
        public void OnPrepared()
        {
        }

        public void OnShow() => TivGlobalMonoBehaviour.ShareInstance()?.AddCommonMonoBehaviour(panel);

        public void OnDismiss()
        {
        }
    }
}
