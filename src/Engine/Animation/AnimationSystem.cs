using System;
using System.Collections.Generic;

namespace Brimhold.Engine;

/// <summary>
/// Everything that moves by itself, between the updates and the late updates of a frame: animators, clip players, timelines
/// and tweens, in this order, so that a timeline wins over an animator and a tween over both.
/// </summary>
internal static class AnimationSystem
{
    private static readonly List<(GameObject Target, AnimationClip Clip, ClipEvent Event)> due = [];
    private static readonly List<(GameObject Target, AnimationClip Clip, ClipEvent Event)> calling = [];
    private static readonly List<Pose[]> scratchSets = [MakeScratch()];
    private static int scratchSet;

    public static StepList<Animator> Animators { get; } = new();

    public static StepList<ClipPlayer> Players { get; } = new();

    public static StepList<Director> Directors { get; } = new();

    public static StepList<SkeletonGraphic> Skeletons { get; } = new();

    /// <summary>Every tween that is not over, paused ones too.</summary>
    public static StepList<Tween> Tweens { get; } = new();

    /// <summary>Those on which something was played or set since their last step.</summary>
    public static List<IShownLate> Changed { get; } = [];

    /// <summary>Working poses. Whoever shows a figure uses the first three; the last is for those who blend with what stands.</summary>
    public static Pose[] Scratch => scratchSets[scratchSet];

    public static void Install(EngineHost host)
    {
        host.OnPhase(FramePhase.Animate, Run);
        host.OnPhase(FramePhase.Layout, ShowLateChanges);
        host.OnClose(Reset);
    }

    /// <summary>Events are called when all animators have moved: what they call may play, end or change any of them.</summary>
    public static void Queue(GameObject target, AnimationClip clip, ClipEvent passed) => due.Add((target, clip, passed));

    /// <summary>Values that clips write may run other code, which may show other figures meanwhile: they get poses of their own.</summary>
    public static void Nest(int by)
    {
        scratchSet += by;
        if (scratchSet == scratchSets.Count)
            scratchSets.Add(MakeScratch());
    }

    private static Pose[] MakeScratch() => [new(), new(), new(), new()];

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
        for (var i = 0; i < Changed.Count; i++)
        {
            try
            {
                Changed[i].ShowLate();
            }
            catch (Exception e)
            {
                EngineLog.Exception(e, $"animating {Changed[i]}");
            }
        }
        Changed.Clear();
        CallEvents();
    }

    private static void CallEvents()
    {
        if (due.Count == 0)
            return;
        calling.AddRange(due);
        due.Clear();
        foreach (var (target, clip, passed) in calling)
            NamedCall.Send(target, passed, clip);
        calling.Clear();
    }

    private static void Reset()
    {
        Animators.Clear();
        Players.Clear();
        Directors.Clear();
        Tweens.Clear();
        Skeletons.Clear();
        VirtualCamera.Reset();
        Changed.Clear();
        due.Clear();
        Animator.Reset();
        NamedCall.Reset();
        ClipSampler.Reset();
    }
}
