using System;

namespace Brimhold.Engine;

/// <summary>Plays a clip and fades over to the next one.</summary>
internal sealed class ClipMixer(Rig rig)
{
    public Playhead Head;

    /// <summary>What is being faded in, if <see cref="IsFading"/>.</summary>
    public Playhead NextHead;

    private float faded, fadeSeconds;
    private Pose? left;
    private bool fromLeft;

    public bool IsFading { get; private set; }

    /// <summary>The clip that counts: the one that is coming in, if there is one.</summary>
    public ref Playhead Running => ref IsFading ? ref NextHead : ref Head;

    public void Play(in Playhead head)
    {
        Head = head;
        IsFading = fromLeft = false;
    }

    public void Fade(in Playhead next, float seconds, RigBinding binding)
    {
        if (IsFading)
            LeavePose(binding);
        faded = 0;
        ContinueFade(next, seconds);
    }

    /// <summary>Takes a fade back: the clip that was on its way out runs on, and the other one goes.</summary>
    public void FadeBack(float seconds, RigBinding binding)
    {
        LeavePose(binding);
        (Head, NextHead) = (NextHead, Head);
        faded = 0;
        ContinueFade(NextHead, seconds);
    }

    /// <summary>Leads the coming clip to another place while its fade goes on.</summary>
    public void ContinueFade(in Playhead next, float seconds)
    {
        NextHead = next;
        fadeSeconds = seconds;
        IsFading = true;
    }

    /// <returns>false when the pose stays the same</returns>
    public bool Advance(float seconds, GameObject target)
    {
        var moved = Head.Advance(seconds, target);
        if (!IsFading)
            return moved;
        NextHead.Advance(seconds, target);
        faded += MathF.Abs(seconds);
        if (faded >= fadeSeconds)
            Play(NextHead);
        return true;
    }

    /// <summary>Fills a pose that holds the figure's own values.</summary>
    public void Sample(Pose pose, Pose scratch, RigBinding binding)
    {
        if (fromLeft)
            pose.CopyFrom(left!, rig);
        else if (Head.Index >= 0)
            rig.Sample(Head.Index, Head.Seconds, pose);
        if (!IsFading)
            return;
        binding.StartPose(scratch);
        if (NextHead.Index >= 0)
            rig.Sample(NextHead.Index, NextHead.Seconds, scratch);
        // Asked for again with a shorter time, the fade may be over before the next step ends it.
        pose.Blend(scratch, MathF.Min(1, faded / fadeSeconds), rig);
    }

    /// <summary>A fade that is interrupted goes on from the pose that it has reached.</summary>
    private void LeavePose(RigBinding binding)
    {
        var pose = AnimationSystem.Scratch[0];
        binding.StartPose(pose);
        Sample(pose, AnimationSystem.Scratch[1], binding);
        (left ??= new Pose()).CopyFrom(pose, rig);
        fromLeft = true;
    }
}
