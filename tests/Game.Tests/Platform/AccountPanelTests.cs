using System;
using System.Collections.Generic;
using System.Linq;
using Brimhold.Engine;
using Brimhold.Sdk.Account;
using ORN.Core.Components.Session;
using Plateform;
using Script.Game.Helpers;
using Xunit;

namespace Brimhold.Game.Tests.Platform;

/// <summary>Panels on which players choose who they are, as a game places them in its scene.</summary>
public sealed class AccountPanelTests : IDisposable
{
    private readonly Stage stage = new();

    public void Dispose()
    {
        DemoConfig.loginTypeList = null;
        stage.Dispose();
    }

    private static Button MakeButton(string name, Transform parent)
    {
        var button = new GameObject(name).AddComponent<Button>();
        button.Transform.SetParent(parent, false);
        var label = new GameObject("Label").AddComponent<Text>();
        label.Transform.SetParent(button.Transform, false);
        return button;
    }

    private static DialogBehaviour MakeDialog(Transform parent)
    {
        var dialog = new GameObject("DialogPanel").AddComponent<DialogBehaviour>();
        dialog.Transform.SetParent(parent, false);
        (dialog.confirmBtn, dialog.cancelBtn) = (MakeButton("Yes", dialog.Transform), MakeButton("No", dialog.Transform));
        (dialog.confirmText, dialog.cancelText) = (dialog.confirmBtn.GetComponentInChildren<Text>(), dialog.cancelBtn.GetComponentInChildren<Text>());
        dialog.titleText = new GameObject("Title").AddComponent<Text>();
        dialog.contentText = new GameObject("Content").AddComponent<Text>();
        return dialog;
    }

    private sealed class Choices : RoleSelectionDelegate
    {
        public readonly List<string> Made = [];

        public void Select(string roleId) => Made.Add(roleId);
        public void Create() => Made.Add("new");
        public void Canceled() => Made.Add("none");
    }

    [Fact]
    public void APlayerChoosesOneOfHisCharactersAndIsAskedBeforeHeBecomesSomebodyElse()
    {
        var root = new GameObject("RootCanvas").Transform;
        var list = new GameObject("RoleList").Transform;
        var dialog = MakeDialog(root);
        var panel = new GameObject("PassportRoleListPanel");
        panel.Transform.SetParent(root, false);
        list.SetParent(panel.Transform, false);
        MakeButton("Old", list);
        MakeButton("Template", list).GameObject.SetActive(false);
        KungfuInstance.SetConfigurationProvider(new ORN.Core.Configuration.ORNConfigurationProvider("1", InitFlowHelper.SharedInstance()));
        var roles = MemberManagerUIHelper.GetRoleManagerPanel()!;
        Assert.Same(roles, MemberManagerUIHelper.GetRoleManagerPanel());
        var choices = new Choices();
        roles.SelectionHandler = choices;

        string Labels() => string.Join(' ', list.GameObject.GetComponentsInChildren<Text>().Select(text => text.text));
        void Click(string label) => list.GameObject.GetComponentsInChildren<Button>().First(b => b.GetComponentInChildren<Text>()!.text == label).Clicked.Raise();

        var account = new ORNSelfManagedCharacterResult { UserIds = ["7", "8"], Limit = 2 };
        roles.ShowRoles(account, 1);
        Assert.Equal("7 8 取消", Labels());
        Click("8");
        Assert.False(panel.ActiveSelf);

        account.Limit = 3;
        roles.ShowRoles(account, 0);
        Assert.Equal("7 8 创建 取消", Labels());
        Click("7");
        Assert.Equal("是否要切换到 7 登录?", dialog.contentText!.text);
        Assert.Same(dialog.Transform, root.GetChild(root.ChildCount - 1)); // else the list would cover it
        stage.Frame();
        dialog.cancelBtn!.Clicked.Raise();
        Click("创建");
        dialog.confirmBtn!.Clicked.Raise();
        Assert.Equal((false, false), (dialog.GameObject.ActiveSelf, panel.ActiveSelf));

        roles.ShowRoles(account, 0);
        Click("8");
        roles.Close(); // by the back key
        Assert.False(dialog.GameObject.ActiveSelf);
        roles.ShowRoles(null, 0);
        Assert.Equal(["8", "new", "none", "none"], choices.Made);
    }

    [Fact]
    public void ADialogThatItsOwnButtonShowsAgainStays()
    {
        var dialog = MakeDialog(new GameObject("Root").Transform);
        dialog.ShowDialog(new() { contentText = "first", showCancelBtn = false, confirmClick = it => it.ShowDialog(new() { contentText = "second" }) });
        stage.Frame();
        Assert.Equal((false, true), (dialog.cancelBtn!.GameObject.ActiveSelf, dialog.confirmBtn!.GameObject.ActiveSelf));
        dialog.confirmBtn.Clicked.Raise();
        Assert.Equal((true, true, "second"), (dialog.GameObject.ActiveSelf, dialog.cancelBtn.GameObject.ActiveSelf, dialog.contentText!.text));
        dialog.confirmBtn.Clicked.Raise();
        Assert.False(dialog.GameObject.ActiveSelf);
    }

    [Fact]
    public void PlayersLogInAsTheGameOffersIt()
    {
        DemoConfig.loginTypeList = null; // a game that has run before offers some
        Assert.Empty(MemberManagerUIHelper.GetThirdAccountLoginDelegates());
        DemoConfig.loginTypeList = [ORNLoginType.GooglePlus, ORNLoginType.Steam, ORNLoginType.ORNAccount, ORNLoginType.Wechat];
        Assert.Equal(["GoogleProfileMobile", "ORNAccountProfileDelegateImpl", "ORNDeviceAccountProfileDelegateImpl"],
            MemberManagerUIHelper.GetThirdAccountLoginDelegates().Values.Select(provider => provider.GetType().Name));
    }

    [Fact]
    public void AGamesOwnPanelsAreFoundInItsScene()
    {
        var parent = new GameObject("GameApp").Transform;
        foreach (var name in (string[])["UICamera", "UINewRoot", "TivUI"])
        {
            var child = new GameObject(name).Transform;
            child.SetParent(parent, false);
            parent = child;
        }
        var panels = new ORNMemberManagerUIDelegateImpl();
        foreach (var name in (string[])["ProfileManagement", "AccountSwitching", "AccountRelogin"])
        {
            Assert.Throws<InvalidOperationException>(() => panels.WillSetupUIGameObjects());
            new GameObject($"AccountUI{name}Panel{(ScreenUtils.Portrait() ? "Portrait" : "")}SlateGrey").Transform.SetParent(parent, false);
        }
        Assert.Equal(parent.Find(panels.WillSetupUIGameObjects().ReloginPanel!.Name)!.GameObject, panels.WillSetupUIGameObjects().ReloginPanel);
        Assert.Equal("can not find AccountInvalidSessionPanel", Assert.Throws<InvalidOperationException>(panels.WillSetCustomerExpiredLoginPanelObject).Message);
    }

    [Fact]
    public void TheDotShowsUnreadAnswersAlsoOneThatComesFirst()
    {
        var dot = new GameObject("Dot");
        var listener = new GameObject("Help").AddComponent<TivTshRedPointListenOpen>();
        listener.SetRedPoint(dot);
        listener.OnUnreadMessage(2);
        stage.Frame();
        Assert.True(dot.ActiveSelf);
        listener.OnUnreadMessage(0);
        Assert.False(dot.ActiveSelf);
    }
}
