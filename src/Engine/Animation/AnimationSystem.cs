using System;
using System.Collections.Generic;

namespace Brimhold.Engine;

/// <summary>
/// Everything that moves by itself, between the updates and the late updates of a frame: animators, clip players, timelines
/// and tweens, in this order, so that a timeline wins over an animator and a tween over both.
/// </summary>
internal static class AnimationSystem
{
    private static readonly List<(GameObject Target, AnimationClip Clip, ClipEvent Event)> Due = [];
    private static readonly List<(GameObject Target, AnimationClip Clip, ClipEvent Event)> Calling = [];

    public static StepList<Animator> Animators { get; } = new();

    public static StepList<ClipPlayer> Players { get; } = new();

    public static StepList<Director> Directors { get; } = new();

    public static StepList<SkeletonGraphic> Skeletons { get; } = new();

    /// <summary>Every tween that is not over, paused ones too.</summary>
    public static StepList<Tween> Tweens { get; } = new();

    /// <summary>Those on which something was played or set since their last turn.</summary>
    public static List<Animator> ChangedAnimators { get; } = [];

    public static List<ClipPlayer> ChangedPlayers { get; } = [];

    /// <summary>Working poses. Whoever shows a figure uses the first three; the last is for those who blend with what stands.</summary>
    public static Pose[] Scratch { get; } = [new(), new(), new(), new()];

    public static void Install(EngineHost host)
    {
        host.OnPhase(FramePhase.Animate, Run);
        host.OnPhase(FramePhase.Layout, ShowLateChanges);
        host.OnClose(Reset);
    }

    /// <summary>Events are called when all animators have moved: what they call may play, end or change any of them.</summary>
    public static void Queue(GameObject target, AnimationClip clip, ClipEvent passed) => Due.Add((target, clip, passed));

    private static void Run()
    {
        Animators.Step();
        Players.Step();
        CallEvents();
        Directors.Step();
        CallEvents();
        Tweens.Step();
        Skeletons.Step();
    }

    /// <summary>Late updates, events and new objects may have played something. It shows in this frame, not a frame late.</summary>
    private static void ShowLateChanges()
    {
        for (var i = 0; i < ChangedAnimators.Count; i++)
            ChangedAnimators[i].ShowLateChange();
        ChangedAnimators.Clear();
        for (var i = 0; i < ChangedPlayers.Count; i++)
            ChangedPlayers[i].ShowLateChange();
        ChangedPlayers.Clear();
        CallEvents();
    }

    private static void CallEvents()
    {
        if (Due.Count == 0)
            return;
        Calling.AddRange(Due);
        Due.Clear();
        foreach (var (target, clip, passed) in Calling)
            NamedCall.Send(target, passed, clip);
        Calling.Clear();
    }

    private static void Reset()
    {
        Animators.Clear();
        Players.Clear();
        Directors.Clear();
        Tweens.Clear();
        Skeletons.Clear();
        ChangedAnimators.Clear();
        ChangedPlayers.Clear();
        Due.Clear();
        Animator.Reset();
        NamedCall.Reset();
        ClipSampler.Reset();
    }
}
