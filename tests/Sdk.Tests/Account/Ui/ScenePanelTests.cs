using System;
using System.Collections.Generic;
using System.Linq;
using Brimhold.Engine;
using Brimhold.Sdk.Account;
using ORN.Base.Foundation.UI.Framework;
using ORN.Core.Components.Session;
using ORN.Core.Error;
using Xunit;

namespace Brimhold.Sdk.Tests.Account.Ui;

/// <summary>Panels that a game has placed in its scene, and those that only a game itself opens.</summary>
public sealed class ScenePanelTests : IDisposable, ORNBehaviourLifeCycleInterface
{
    private readonly AccountPanelStage stage = new();
    private readonly List<string> heard = [];

    public void Dispose() => stage.Dispose();

    void ORNBehaviourLifeCycleInterface.OnPrepared() => heard.Add("prepared");
    void ORNBehaviourLifeCycleInterface.OnShow() => heard.Add("shown");
    void ORNBehaviourLifeCycleInterface.OnDismiss() => heard.Add("gone");

    private T Place<T>(string template) where T : Component
    {
        var canvas = GameObject.Find("Canvas")!;
        var made = EngineObject.Copy(BuiltIn.Load<GameObject>($"ORNSDK/Prefabs/Account/{template}PortraitYellowG")!, canvas.Transform);
        return made.AddComponent<T>();
    }

    /// <summary>More ways than there is room for, some without a look of their own.</summary>
    [Fact]
    public void SixWaysToLogInAreOfferedAndTheLastIsMarked()
    {
        var panel = Place<ORNAccountExpiredLoginPanelBehaviour>("AccountUIAccountLoginPanel");
        ORNLoginType[] types = [ORNLoginType.Amazon, ORNLoginType.Guest, ORNLoginType.Line, ORNLoginType.Facebook, ORNLoginType.Steam, ORNLoginType.VK, ORNLoginType.GooglePlus];
        stage.Game.Kernel.Kungfu.PrepareMarloAccountUI(types.ToDictionary(type => type, _ => (ORNThirdAccountProfileDelegate)stage), null);
        panel.SetPresenter(new AccountExpiredUIPresenter(panel, new AccountExpiredUIModel(AccountStage.Module.Guideline, null, null, null, null)));
        panel.SetLifeCycle(this);
        panel.SetCustomLoginButtonStyles(new() { [ORNLoginType.Facebook] = new ORNButtonStyle { TextColor = Color.Green } });
        for (var time = 0; time < 2; time++)
        {
            panel.ShowUIPanel();
            stage.Seconds(0.4f);
            var labels = panel.GetComponentsInChildren<Button>().Select(button => button.Transform.Find("Contents/Text")?.GetComponent<Text>()).OfType<Text>().ToArray();
            Assert.Equal(["Amazon", "Guest", "Line", "Facebook", "Steam", "VK"], labels.Select(label => label.text));
            Assert.Equal([Color.White, Color.Green], [labels[0].Color, labels[3].Color]);
            Assert.Equal("Guest", Assert.Single(panel.GetComponentsInChildren<Transform>(), at => at.Name == "LastUsed.Container").Parent!.Find("Contents/Text")!.GetComponent<Text>()!.text);
            panel.Close();
        }
        Assert.Equal(["prepared", "shown", "gone", "prepared", "shown", "gone"], heard);
    }

    [Fact]
    public void WhoMustLogInAgainSeesThePanelAlsoWhileTheGamesTimeStandsStill()
    {
        var panel = Place<ORNAccountExpiredLoginPanelBehaviour>("AccountUIAccountLoginPanel");
        panel.SetPresenter(new AccountExpiredUIPresenter(panel, new AccountExpiredUIModel(AccountStage.Module.Guideline, null, null, null, null)));
        Time.Scale = 0;
        panel.ShowUIPanel();
        stage.Seconds(0.5f);
        Time.Scale = 1;
        Assert.Equal(1, panel.GetComponentInChildren<CanvasGroup>()!.Alpha);
    }

    [Fact]
    public void ThePanelForTheAccountShowsTheSameTheSecondTime()
    {
        var panel = Place<ORNProfileManagementPanelBehaviour>("AccountUIProfileManagementPanel");
        AnimatorState State(string way) => new()
        {
            name = "ORNAccountUI_ProfileManagement_Animator_" + way,
            clip = new AnimationClip("AccountUIProfileManagementPanel" + way, 0.2f, false,
                new ClipTrack { component = nameof(CanvasGroup), member = "alpha", x = new Curve(new CurveKey(0, 0.9f), new CurveKey(0.2f, 1)) }),
        };
        panel.GetComponent<Animator>()!.Controller = new AnimatorController("Moves", [new AnimatorLayer { states = [State("Enter"), State("Exit")] }]);
        panel.SetBindItemGameObject(BuiltIn.Load<GameObject>("ORNSDK/Prefabs/Account/AccountManager.Bind.Item.YellowG"));
        panel.SetLoginedDeivceItemGameObject(BuiltIn.Load<GameObject>("ORNSDK/Prefabs/Account/AccountManager.Bind.Item.Devices.YellowG"));
        var ways = new Dictionary<ORNLoginType, ORNThirdAccountProfileDelegate> { [ORNLoginType.GooglePlus] = stage };
        panel.SetPresenter(new ProfileManagerUIPresenter(panel, new ProfileManagerUIModel(AccountStage.Module.Guideline, null, null, ways, null, null, null)));
        panel.SetLifeCycle(this);
        panel.SetIsShowLoggedInDevice(false);
        for (var time = 0; time < 2; time++)
        {
            panel.ShowUIPanel();
            stage.Seconds(0.4f);
            Assert.Equal(3, panel.GetComponentsInChildren<BindItemBehaviour>().Length);
            Assert.Single(panel.GetComponentsInChildren<LoginedDeviceItemBehaviour>());
            Assert.Equal(stage.Guest, AccountPanelStage.Text("ORNAccountUI.ProfileManagement.UserId.Value"));
            Assert.Null(GameObject.Find("ORNAccountUI.ProfileManagement.Account.Security"));
            stage.Touch("ORNAccountUI.ProfileManagement.Panel.Close");
            Assert.False(panel.GameObject.ActiveSelf);
        }
        Assert.Equal(["prepared", "shown", "gone", "prepared", "shown", "gone"], heard);
        // Whoever comes next sees his own, each time.
        foreach (var name in new[] { "ben", "cleo" })
        {
            panel.ShowUIPanel();
            stage.Seconds(0.4f);
            stage.Game.Switch(name);
            stage.Seconds(0.5f);
            Assert.False(panel.GameObject.ActiveSelf);
        }
    }

    [Fact]
    public void TheSwitchingPanelShowsTheSameTheSecondTime()
    {
        var panel = Place<ORNAccountSwitchingPanelBehaviour>("AccountUIAccountSwitchingPanel");
        EngineObject.DestroyNow(panel.GetComponent<Animator>());
        var template = panel.GetComponentsInChildren<Transform>(true).Single(at => at.Name.EndsWith("SwitchButton1")).GameObject;
        template.SetActive(true);
        for (var i = 2; i <= 5; i++)
            EngineObject.Copy(template, template.Transform.Parent).Name = template.Name[..^1] + i;
        panel.SetPresenter(new AccountSwitchingUIPresenter(panel, new AccountSwitchingUIModel(AccountStage.Module.Guideline, null, null, null)));
        for (var time = 0; time < 2; time++)
        {
            panel.ShowUIPanel();
            stage.Seconds(0.4f);
            var buttons = panel.GetComponentsInChildren<Button>().Where(button => button.Name.Contains("SwitchButton")).ToArray();
            Assert.Equal([true, true, false], buttons.Select(button => button.Interactable));
            stage.Touch("ORNAccountUI.AccountSwitching.Panel.Back");
            Assert.False(panel.GameObject.ActiveSelf);
        }
    }

    [Fact]
    public void ALoginClosesTheSwitchingPanelWheneverItIsOpen()
    {
        var panel = Place<ORNAccountSwitchingPanelBehaviour>("AccountUIAccountSwitchingPanel");
        AnimatorState State(string way) => new()
        {
            name = way,
            clip = new AnimationClip("AccountUIAccountSwitchingPanel" + way, 0.2f, false,
                new ClipTrack { component = nameof(CanvasGroup), member = "alpha", x = new Curve(new CurveKey(0, 0.9f), new CurveKey(0.2f, 1)) }),
        };
        AnimatorTransition On(string trigger, string to) => new() { to = to, conditions = [new TransitionCondition { parameter = trigger }] };
        panel.GetComponent<Animator>()!.Controller = new AnimatorController("Moves",
            [new AnimatorLayer { states = [new AnimatorState { name = "Rest" }, State("Enter"), State("Exit")], transitions = [On("Enter", "Enter"), On("Leave", "Exit")] }],
            [new AnimatorParameter { name = "Enter", kind = ParameterKind.Trigger }, new AnimatorParameter { name = "Leave", kind = ParameterKind.Trigger }]);
        panel.SetPresenter(new AccountSwitchingUIPresenter(panel, new AccountSwitchingUIModel(AccountStage.Module.Guideline, null, null, null)));
        panel.ShowUIPanel();
        stage.Seconds(0.4f);
        stage.Touch("ORNAccountUI.AccountSwitching.Panel.Back");
        foreach (var name in new[] { "ben", "cleo", "dora" })
        {
            Assert.False(panel.GameObject.ActiveSelf);
            stage.Game.Switch(name);
            panel.ShowUIPanel();
            stage.Seconds(0.6f);
            Assert.True(panel.GameObject.ActiveSelf);
            stage.Game.Switch(name + "2");
            stage.Seconds(0.6f);
        }
    }

    /// <summary>The last used way stands alone, and the back key leads from the others to it, not out.</summary>
    [Fact]
    public void TheOtherWaysToLogInAgainAreBehindAButton()
    {
        const string Names = "ORNAccountUI.ReLogin.", Selector = Names + "OtherLoginType.Selector.";
        var root = UiStage.Add<CanvasGroup>(GameObject.Find("Canvas")!.Transform, "ReLogin", 0, 0, 600, 600);
        T Add<T>(Component parent, string name, float y) where T : Component => UiStage.Add<T>(parent, name, 0, y, 300, 50);
        foreach (var (name, y) in new[] { ("LastLoginTypeName", 0f), ("OtherLoginType", 100f) })
        {
            var button = Add<Image>(root, Names + name, y);
            button.GameObject.AddComponent<Button>();
            Add<Text>(button, "Text", 0);
        }
        Add<Text>(Add<CanvasGroup>(root, Names + "Tip", 200), Names + "Tip.Txt", 0);
        var dialog = Add<CanvasGroup>(Add<CanvasGroup>(root, Selector + "Shade", 300), Selector + "Content", 0);
        Add<Text>(dialog, Names + "Login.Titile", 0);
        var list = Add<ScrollView>(dialog, "Ways", 0);
        list.Content = (RectTransform)Add<CanvasGroup>(list, "Rows", 0).Transform;
        var template = Add<Image>(list.Content, Names + "LoginType.1", 0);
        template.GameObject.AddComponent<Button>();
        var contents = Add<CanvasGroup>(template, "Contents", 0);
        Add<Text>(contents, "Text", 0);
        Add<Image>(contents, "Image", 0);
        root.GameObject.SetActive(false);

        var panel = root.GameObject.AddComponent<ORNMarloAccountReLoginPanelBehaviour>();
        var listener = new AccountUIListenerImpl { OptionalListener = stage, AccountManagerUIListener = stage };
        panel.SetSupportedLoginType([ORNLoginType.Guest, ORNLoginType.Apple, ORNLoginType.VK]).SetLoginListener(listener).ShowUIPanel();
        stage.Seconds(0.1f);
        Assert.Equal("Guest", GameObject.Find(Names + "LastLoginTypeName")!.GetComponentInChildren<Text>()!.text);
        Assert.Null(GameObject.Find(Names + "Tip"));
        for (var time = 0; time < 2; time++)
        {
            GameObject.Find(Names + "OtherLoginType")!.GetComponent<Button>()!.Clicked.Raise();
            stage.Seconds(0.1f);
            Assert.Equal(["Apple", "VK"], list.GetComponentsInChildren<Text>().Select(text => text.text));
            Assert.True(UIStackManager.Instance.OnBackKeyPressed());
            Assert.Null(GameObject.Find(Selector + "Shade"));
            Assert.True(panel.IsActiveAndEnabled);
        }
        panel.HandleLoginResult(ORNError.Error("114303"), null, null);
        Assert.Equal("", stage.Heard());
        panel.HandleLoginResult(ORNError.Error("115509"), null, null);
        stage.Touch("ErrorTipDialog.OK");
        Assert.Equal("ReLogin failed 115509", stage.Heard());
        panel.HandleLoginResult(ORNError.NoneError(), AccountStage.Session, null);
        Assert.Equal("ReLogin to " + stage.Guest, stage.Heard());
        Assert.True(UIStackManager.Instance.IsEmpty);
    }
}
