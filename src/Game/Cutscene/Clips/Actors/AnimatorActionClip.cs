using System;

namespace Brimhold.Game.Cutscene;

/// <summary>The track's actors do something that their animators know, or that they know themselves.</summary>
public class AnimatorActionClip : ABaseClip
{
    public const ushort TypeId = 3;

    public int layer;
    /// <summary>The name of the animator's state, or of the actor's own action.</summary>
    public string action = "";
    /// <summary>Seconds into the action at which the clip begins.</summary>
    public float actionOffset;
    public float playSpeed = 1;
    /// <summary>Whether they keep still while the cutscene is paused, and don't go on.</summary>
    public bool pauseFrameDo = true;

    public override ushort GetIdType() => TypeId;

    public override ACutsceneDriver CreateDriver() => new AnimatorActionDriver();
}

public class AnimatorActionDriver : AActingDriver
{
    public override bool OnClipEnter(CutsceneTrack track, in FrameData frame)
    {
        if (!CheckObjects(track))
            return true;
        var clip = frame.clip.Cast<AnimatorActionClip>()!;
        foreach (var actor in m_vObjects!)
        {
            CutsceneObjectUtil.SetParamHold(actor, true);
            if (CutsceneObjectUtil.PlayAction(actor, clip.action, clip.layer, clip.actionOffset) || actor.GetAnimator() is not { IsDestroyed: false } animator)
                continue;
            animator.Speed = clip.playSpeed;
            animator.CrossFadeSeconds(clip.action, MathF.Max(clip.baseProp.blendIn, 0), clip.layer, clip.actionOffset);
        }
        return true;
    }

    public override bool OnFrameClip(CutsceneTrack track, in FrameData frame)
    {
        var clip = frame.clip.Cast<AnimatorActionClip>()!;
        var isPaused = frame.eStatus == EPlayableStatus.Pause;
        if (!CheckObjects(track) || isPaused && !clip.pauseFrameDo || frame.isBlending && clip.baseProp.blendIn < 0)
            return true;
        var time = frame.subTime + clip.actionOffset;
        var fade = frame.subTime <= clip.baseProp.blendIn ? clip.baseProp.blendIn : 0;
        foreach (var actor in m_vObjects!)
        {
            CutsceneObjectUtil.SetParamHold(actor, true);
            if (CutsceneObjectUtil.PlayAction(actor, clip.action, clip.layer, time) || actor.GetAnimator() is not { IsDestroyed: false } animator)
                continue;
            animator.Speed = isPaused ? 0 : clip.playSpeed;
            animator.CrossFadeSeconds(clip.action, fade, clip.layer, time);
            animator.Advance(0);
        }
        return true;
    }

    public override bool OnClipLeave(CutsceneTrack track, in FrameData frame)
    {
        // A cutscene that is skipped while it is paused must not leave them standing still.
        foreach (var actor in m_vObjects ?? [])
        {
            if (actor.GetAnimator() is { IsDestroyed: false, Speed: 0 } animator)
                animator.Speed = frame.clip.Cast<AnimatorActionClip>()!.playSpeed;
        }
        return base.OnClipLeave(track, frame);
    }
}
