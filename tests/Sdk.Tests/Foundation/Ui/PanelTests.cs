using System;
using System.Collections.Generic;
using System.Linq;
using Brimhold.Engine;
using ORN.Base.Foundation.UI.Framework;
using Xunit;

namespace Brimhold.Sdk.Tests.Foundation.Ui;

public sealed class PanelTests : IDisposable
{
    private static readonly List<string> calls = [];

    private readonly UiStage stage = new();
    private readonly Listener listener = new();

    public PanelTests()
    {
        calls.Clear();
        ORNUIFramework.Instance.SetRootNodeForUIModule(stage.Canvas.GameObject);
        UIStackManager.Instance.CanHandleBackKey = true;
        UIModuleLifecycleManager.Instance.AddLifecycleListener(listener);
    }

    public void Dispose()
    {
        UIModuleLifecycleManager.Instance.RemoveLifecycleListener(listener);
        stage.Dispose();
    }

    private static string Calls()
    {
        var all = string.Join(", ", calls);
        calls.Clear();
        return all;
    }

    private static Probe Make(string name, ORNUIPriority priority = ORNUIPriority.Normal, AnimatorController? controller = null)
    {
        var template = new GameObject(name, typeof(RectTransform), typeof(CanvasGroup));
        template.SetActive(false);
        if (controller != null)
            template.AddComponent<Animator>().Controller = controller;
        var panel = ORNUILoader.InstantiateUIPrefab<Probe>(template)!;
        panel.Name = name;
        panel.Priority = priority;
        return panel;
    }

    [Fact]
    public void APanelIsBoundShownAndClosedOnce()
    {
        var panel = Make("a");
        panel.ShowUIPanel();
        panel.ShowUIPanel();
        Assert.Equal("a preparing, a binds, a fills, a shown", Calls());
        Assert.Equal("orn_node_normal", panel.Transform.Parent!.Name);
        panel.MayClose = false;
        panel.CloseUIPanel();
        Assert.False(UIStackManager.Instance.IsEmpty);
        panel.MayClose = true;
        panel.CloseUIPanel();
        panel.CloseUIPanel();
        Assert.Equal("a ends, a closed", Calls());
        Assert.True(UIStackManager.Instance.IsEmpty);
        stage.Frame();
        Assert.True(panel.IsDestroyed);
    }

    /// <summary>Hidden by somebody else, a panel must not keep the back key for good; the second showing is like the first.</summary>
    [Fact]
    public void APanelThatIsHiddenFromOutsideHasClosed()
    {
        var panel = Make("a");
        panel.DestroyOnClosed = false;
        for (var i = 0; i < 2; i++)
        {
            panel.ShowUIPanel();
            panel.GameObject.SetActive(false);
            Assert.Equal("a preparing, a binds, a fills, a shown, a ends, a closed", Calls());
            Assert.True(UIStackManager.Instance.IsEmpty);
            Assert.False(UIStackManager.Instance.OnBackKeyPressed());
        }
        panel.ShowUIPanel();
        EngineObject.DestroyNow(panel.GameObject);
        Assert.EndsWith("a ends, a closed", Calls());
        Assert.True(UIStackManager.Instance.IsEmpty);
    }

    [Fact]
    public void TheBackKeyGoesToTheTopmostPanelThatWantsIt()
    {
        Probe critical = Make("critical", ORNUIPriority.Critical), first = Make("first"), second = Make("second"), part = Make("part", ORNUIPriority.Critical);
        part.WantsBackKey = false;
        foreach (var panel in (Probe[])[critical, first, second, part])
            panel.ShowUIPanel();
        Calls();
        UIStackManager.Instance.CanHandleBackKey = false;
        Assert.False(UIStackManager.Instance.OnBackKeyPressed());
        UIStackManager.Instance.CanHandleBackKey = true;
        for (var i = 0; i < 3; i++)
            Assert.True(UIStackManager.Instance.OnBackKeyPressed());
        Assert.Equal(["critical", "second", "first"], Calls().Split(", ").Where(call => call.EndsWith("closed")).Select(call => call.Split(' ')[0]));
        Assert.False(UIStackManager.Instance.OnBackKeyPressed());
        UIStackManager.Instance.CloseAll();
        Assert.True(UIStackManager.Instance.IsEmpty);
    }

    [Fact]
    public void WhatMovesWithTheSameClipsMovesToItsEnd()
    {
        AnimationClip Clip(string name, float seconds) => new(name, seconds, false,
            new ClipTrack { component = nameof(CanvasGroup), member = "alpha", x = new Curve(new CurveKey(0, 0), new CurveKey(seconds, 1)) });
        AnimationClip enter = Clip("In", 0.2f), exit = Clip("Out", 0.2f);
        var controller = new AnimatorController("Moves", [new AnimatorLayer { states = [new AnimatorState { name = "In", clip = enter }, new AnimatorState { name = "Out", clip = exit }] }]);
        Probe a = Make("a", controller: controller), b = Make("b", controller: controller);
        a.DestroyOnClosed = b.DestroyOnClosed = false;
        for (var i = 0; i < 2; i++)
        {
            a.ShowUIPanel();
            stage.Frame(6);
            b.ShowUIPanel();
            Assert.DoesNotContain("shown", Calls());
            stage.Frame(20);
            Assert.Equal("a shown, b shown", Calls());
            a.CloseUIPanel();
            stage.Frame(6);
            b.CloseUIPanel();
            a.CloseUIPanel();
            stage.Frame(20);
            Assert.Equal("a ends, a closed, b ends, b closed", Calls());
        }
        // Also while scripts have stopped the game's time.
        a.ShowUIPanel();
        stage.Frame(3);
        Time.Scale = 0;
        stage.Frame(20);
        Assert.Equal((1, "a shown"), (a.GetComponent<CanvasGroup>()!.Alpha, Calls()[^7..]));
        a.CloseUIPanel();
        stage.Frame(20);
        Assert.Equal("a ends, a closed", Calls());
        Time.Scale = 1;
        Assert.Empty(enter.Events);
        Assert.Empty(exit.Events);
    }

    /// <summary>There and back, shown as often as one likes.</summary>
    [Fact]
    public void TheArrowBackPointsWhereOneCameFrom()
    {
        var panel = Make("a");
        panel.DestroyOnClosed = false;
        foreach (var name in (string[])["ORN.UI.Common.NavBar.Left", "ORN.UI.Common.NavBar.Right"])
            UiStage.Add<CanvasGroup>(panel, name, 0, 0, 10, 10);
        var arrow = panel.Transform.GetChild(0);
        try
        {
            foreach (var language in (string[])["en", "ar", "ar", "en", "ar"])
            {
                ORNUIFramework.Instance.I18NCompatProxy = new Language(language);
                panel.ShowUIPanel();
                Assert.Equal(language == "ar" ? 180 : 0, arrow.LocalEulerAngles.z, 0.1f);
                Assert.Equal(language == "ar" ? 1 : 0, arrow.SiblingIndex);
                panel.CloseUIPanel();
            }
        }
        finally
        {
            ORNUIFramework.Instance.I18NCompatProxy = null;
        }
    }

    [Fact]
    public void NothingIsMadeWhereNothingCanBeSeen()
    {
        Assert.Null(ORNUILoader.InstantiateUIPrefab<Probe>((GameObject?)null));
        Assert.Null(ORNUILoader.InstantiateUIPrefab<Probe>("Nowhere"));
        Assert.Throws<ArgumentException>(() => ORNUIFramework.Instance.SetRootNodeForUIModule(new GameObject("Plain")));
        Assert.Equal(["orn_node_normal", "orn_node_priority", "orn_node_critical"],
            Enumerable.Range(0, 3).Select(i => ORNUIFramework.Instance.RootNodeForParent!.Transform.GetChild(i).Name));
    }

    private sealed record Language(string Code) : II18NCompatProxy
    {
        public string GetString(string key) => key;
        public string CurrentLanguage() => Code;
    }

    private sealed class Listener : ORNSDKBehaviourLifecycleListener
    {
        public void UIModulePreparing(ORNBaseBehaviour behaviour, Type typeOfBehaviour) => calls.Add(behaviour.Name + " preparing");
        public void UIModuleShown(ORNBaseBehaviour behaviour, Type typeOfBehaviour) => calls.Add(behaviour.Name + " shown");
        public void UIModuleClosed(ORNBaseBehaviour behaviour, Type typeOfBehaviour) => calls.Add(behaviour.Name + " closed");
    }

    private sealed class Probe : ORNUIModuleBaseBehaviour
    {
        public ORNUIPriority Priority = ORNUIPriority.Normal;
        public bool MayClose = true, WantsBackKey = true;

        protected override ORNAnimatorControllerInfo AnimatorControllerInfo { get; } = new() { EnterStateName = "In", ExitStateName = "Out" };

        public override ORNUIPriority GetUIPriority() => Priority;
        public override ORNBackKeyHandler? GetUIBackKeyHandler() => WantsBackKey ? CloseUIPanel : null;
        protected override void OnBindObject() => calls.Add(Name + " binds");
        protected override void OnBindData() => calls.Add(Name + " fills");
        protected override bool OnCleaningUpView() => MayClose;
        protected override void OnClosed() => calls.Add(Name + " ends");
    }
}
