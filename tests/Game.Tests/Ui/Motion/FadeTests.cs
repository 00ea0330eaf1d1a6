/*
 * Checks when panels and their child elements play their fades, when callers are told, and how a
 * fade is repeated, reset or skipped. Each test builds panels or children on a shared animator
 * controller, starts a fade, and steps the stage by tenths of a second. The outcome is read from
 * the animator's current state and from a string or counter that the callbacks write to. Time
 * passes only through the stage's frames, so whatever is checked before the next frame must have
 * happened within the call itself.
 */
using System;
using System.Linq;
using Brimhold.Engine;
using Brimhold.Toolkit.Ui;
using Xunit;
using Assert = Xunit.Assert;

namespace Brimhold.Game.Tests.Ui;

/// <summary>All movements take half a second, in frames of a tenth.</summary>
public sealed class FadeTests : IDisposable
{
    private readonly Stage stage = new();
    private readonly AnimatorController controller = new("Fades", [new AnimatorLayer
    {
        states = [.. new[] { "CommonState", "StartFade", "SpecialStartFade", "EndFade" }.Select(n => new AnimatorState { name = n, clip = new AnimationClip(n, 0.5f, false) })],
    }]);

    public void Dispose() => stage.Dispose();

    /// <summary>
    /// The panel gets a controller but no Animator, as it has to provide that by itself. Both flags
    /// are needed for it to play a fade in and a fade out.
    /// </summary>
    private UIFadeInOut Panel()
    {
        var panel = new GameObject("panel").AddComponent<UIFadeInOut>();
        (panel.fadeInFlag, panel.fadeOutFlag, panel.runtimeAnimatorController) = (true, true, controller);
        return panel;
    }

    private UIFadeInOutChild Child(int replayType = 0)
    {
        var holder = new GameObject("child");
        holder.AddComponent<Animator>().Controller = controller;
        var child = holder.AddComponent<UIFadeInOutChild>();
        child.replayType = replayType;
        return child;
    }

    /// <summary>
    /// Fails with an exception when there is no animator or when its state is none of the four.
    /// </summary>
    private static string StateOf(Component target) =>
        new[] { "CommonState", "StartFade", "SpecialStartFade", "EndFade" }.First(target.GetComponent<Animator>()!.GetCurrentState().Is);

    [Theory]
    [InlineData(false, false, "", "in in out")]
    [InlineData(true, false, "in", "in in out")] // nobody waits for the movement
    [InlineData(true, true, "in", "in in out")]
    public void APanelComesAndGoesOnce(bool onlyManage, bool reAddFlag, string soon, string atEnd)
    {
        var panel = Panel();
        (panel.onlyManage, panel.reAddFlag) = (onlyManage, reAddFlag);
        var calls = "";
        panel.PlayFadeIn(() => calls += "in ", true);
        // The second argument of PlayFadeIn chooses the special start, and the state has to change
        // before any frame has run.
        Assert.Equal("SpecialStartFade", StateOf(panel));
        // After 0.2 of 0.5 seconds the movement is still under way, so only a panel with
        // onlyManage has called back by now.
        stage.Frame(2, 0.1f);
        Assert.Equal(soon, calls.Trim());
        stage.Frame(8, 0.1f);
        panel.PlayFadeIn(() => calls += "in ", false);
        stage.Frame(10, 0.1f);
        panel.PlayFadeOut(() => calls += "out ");
        // Two seconds are far more than the fade needs, so a callback that came twice would show
        // up in the string.
        stage.Frame(20, 0.1f);
        Assert.Equal((atEnd, UIFadeInOut.FadeInOutState.None), (calls.Trim(), panel.currentState));
    }

    [Fact]
    public void WithoutMovementsCallersHearAtOnceAndChildrenStillCome()
    {
        // This panel has neither flags nor a controller, so there is no movement of its own to
        // wait for.
        var panel = new GameObject("panel").AddComponent<UIFadeInOut>();
        var (first, second) = (Child(), Child());
        second.DelayTime = 0.35f;
        panel.ReloadChild(first.GameObject);
        panel.ReloadChild(second.GameObject);
        var calls = "";
        panel.PlayFadeIn(() => calls += "in ", false);
        panel.PlayFadeOut(() => calls += "out");
        Assert.Equal("in out", calls);
        // At 0.2 seconds the second child still waits for its delay of 0.35. Three more frames
        // make 0.5 and take it past that.
        stage.Frame(2, 0.1f);
        Assert.Equal(("StartFade", "CommonState"), (StateOf(first), StateOf(second)));
        stage.Frame(3, 0.1f);
        Assert.Equal("StartFade", StateOf(second));
        // The second child is reset in the middle of its fade, which started less than 0.2 seconds
        // ago.
        panel.ResetAll();
        Assert.Equal(("CommonState", true), (StateOf(second), second.FirstIn));
    }

    /// <summary>The caller opens the panel again as soon as it is closed.</summary>
    [Fact]
    public void AnAnimatorThatEndsWithThePanelIsMadeAnew()
    {
        var panel = Panel();
        panel.reAddFlag = true;
        var calls = "";
        panel.PlayFadeOut(() =>
        {
            // With reAddFlag the animator must already be gone when the callback runs. The fade in
            // that starts here therefore needs a new one, and its own callback proves that it
            // played to the end.
            calls += panel.GetComponent<Animator>() ? "animator " : "out ";
            panel.PlayFadeIn(() => calls += "in", false);
        });
        stage.Frame(20, 0.1f);
        Assert.Equal("out in", calls);
    }

    [Theory]
    [InlineData(0, "StartFade CommonState StartFade")]
    [InlineData(1, "StartFade StartFade StartFade")]
    public void AnElementPlaysOnceOrWheneverItIsTold(int replayType, string expected)
    {
        var child = Child(replayType);
        // Lets the child return to CommonState after its fade, so that a second play can be told
        // from the first one standing at its end.
        child.switchToCommon = true;
        var finished = 0;
        child.SetPlayFinishAction(() => finished++);
        child.DoPlay(); // before it has started
        stage.Frame(2, 0.1f);
        var states = StateOf(child);
        stage.Frame(10, 0.1f);
        Assert.Equal((1, "CommonState"), (finished, StateOf(child)));
        // With replay type 0 a finished child ignores this call until ResetPlay. With type 1 it
        // plays again.
        child.DoPlay();
        stage.Frame(2, 0.1f);
        states += " " + StateOf(child);
        child.ResetPlay();
        child.DoPlay();
        stage.Frame(2, 0.1f);
        Assert.Equal(expected, $"{states} {StateOf(child)}");
    }

    [Fact]
    public void AllMovementsCanBeSkipped()
    {
        var (outer, inner, child) = (Panel(), Panel(), Child());
        outer.ReloadChild(inner.GameObject);
        outer.ReloadChild(child.GameObject);
        // Nobody plays the inner panel directly, so its animator is asked for by hand before the
        // frame.
        inner.CheckAnimator();
        stage.Frame();
        outer.PlayFadeIn(null, false);
        // No frame follows, so the panel, the nested panel and the child must all jump to the end
        // of StartFade, time 1, within this call.
        outer.FadeInComplete();
        foreach (var target in new Component[] { outer, inner, child })
            Assert.Equal(("StartFade", 1f), (StateOf(target), target.GetComponent<Animator>()!.GetCurrentState().NormalizedTime));
    }
}
