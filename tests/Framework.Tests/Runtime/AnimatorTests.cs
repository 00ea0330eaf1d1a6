using System;
using System.Collections.Generic;
using System.Linq;
using Brimhold.Engine;
using Brimhold.Framework.Tests.Logging;
using Quarn.Runtime;
using Quarn.Runtime.Driving.Motion;
using Xunit;

namespace Brimhold.Framework.Tests.Runtime;

public sealed class AnimatorTests : IDisposable
{
    private readonly Stage stage = new();
    private readonly AnimationClip stand = new("stand", 1, true);
    private readonly AnimationClip walk = new("walk", 2, true);
    private readonly Animator animator;

    public AnimatorTests()
    {
        var layer = new AnimatorLayer
        {
            name = "Base",
            states = [new AnimatorState { name = "stand", clip = stand }, new AnimatorState { name = "walk", clip = walk }],
            transitions =
            [
                new AnimatorTransition { to = "walk", seconds = 0, conditions = [new TransitionCondition { parameter = "walk" }] },
                new AnimatorTransition { to = "stand", seconds = 0, conditions = [new TransitionCondition { parameter = "stand" }] },
            ],
        };
        animator = new GameObject("Hero").AddComponent<Animator>();
        animator.Controller = new AnimatorController("Hero", [layer],
            new AnimatorParameter { name = "walk", kind = ParameterKind.Trigger }, new AnimatorParameter { name = "stand", kind = ParameterKind.Trigger });
    }

    public void Dispose()
    {
        SingletonManager.Instance.Dispose();
        stage.Dispose();
    }

    private bool Plays(string state) => animator.GetCurrentState().Hash == Animator.HashOf(state);

    [Fact]
    public void CodeHearsMomentsOfAnAnimatorsClips()
    {
        var calls = new List<string>();
        void Hear(string name, object? param) => calls.Add($"{name} {param}");
        animator.AddEvent("step", 0.5f, "");
        animator.AddEvent("step", 0.25f, null);
        animator.AddEvent("far", 1, "walk");
        Assert.Equal([0.5f], stand.Events.Select(e => e.time));
        Assert.Equal([1f, 2f], walk.Events.Select(e => e.time));

        animator.AddCall(Hear, "hero");
        animator.AddCall(Hear, "ignored");
        stage.Frame(3, 0.2f);
        Assert.Equal(["step hero"], calls);
        animator.GetComponent<AnimatorCall>()!.CustomCall("by hand");
        animator.Speed = 0;
        animator.GetComponent<AnimatorCall>()!.CustomCall("while it stands still");
        animator.Speed = 1;
        animator.RemoveCall(Hear, null);
        stage.Frame(6, 0.2f);
        Assert.Equal(["step hero", "by hand hero"], calls);

        // A copy has a receiver from the beginning, but not the original's listeners.
        var twin = EngineObject.Copy(animator.GameObject).GetComponent<Animator>()!;
        twin.AddCall(Hear, "twin");
        twin.AddEvent("step", 0.5f, "");
        twin.GetComponent<AnimatorCall>()!.CustomCall("step");
        Assert.Equal("step twin", calls[^1]);
        EngineObject.DestroyNow(twin.GameObject);

        animator.Stop("walk", 0.5f, 0);
        stage.Frame(2);
        Assert.Equal((true, 0.5f, 0f), (Plays("walk"), animator.GetCurrentState().NormalizedTime, animator.Speed));
        animator.Stop("none", 0.5f, 0);
        animator.Stop(0.25f, 0);
        stage.Frame();
        Assert.Equal((true, 0.25f), (Plays("walk"), animator.GetCurrentState().NormalizedTime));
    }

    [Fact]
    public void AMotionTriggersTheAnimatorsStates()
    {
        using var log = new FrameworkLog();
        var motion = new MotionAnimator();
        motion.SetMotion(animator);
        motion.Play("walk", 1);
        stage.Frame(2);
        Assert.True(Plays("stand")); // it knows no clips yet
        motion.Reset();
        Assert.Equal(2, motion.GetClipInfo("walk")!.length);
        motion.Play("walk", 2);
        stage.Frame(2);
        Assert.Equal((true, 2f), (Plays("walk"), animator.Speed));
        motion.Stop();
        Assert.Equal(0, animator.Speed);
        motion.Reset();
        Assert.Equal(["WARN animator = Hero stateName = walk", "WARN animator = Hero stateName = stand"], log.All.Where(l => l.StartsWith("WARN animator")));
        Assert.Equal(1, animator.Speed);

        var machine = new AnimatorMotionMachine();
        animator.GameObject.SetActive(false);
        machine.Init(animator);
        Assert.False(animator.GameObject.ActiveSelf);
        animator.GameObject.SetActive(true);
        machine.OnTrigger("nothing");
        machine.OnTrigger("walk");
        stage.Frame(2);
        Assert.True(Plays("walk"));
    }

    [Fact]
    public void AMotionPlaysClipsWithoutAController()
    {
        var player = new GameObject("Flag").AddComponent<ClipPlayer>();
        player.AddClip(stand);
        player.AddClip(walk);
        var motion = new MotionAnimation();
        motion.SetMotion(player);
        motion.Reset();
        motion.Play("walk", 0.5f);
        Assert.True(player.IsPlayingClip("walk"));
        Assert.Equal(0.5f, player["walk"]!.Time);
        motion.CrossFade("stand", 0.1f);
        stage.Frame(3, 0.1f);
        Assert.False(player.IsPlayingClip("walk"));
        motion.Dispose();
        Assert.False(player.IsPlaying);
    }
}
