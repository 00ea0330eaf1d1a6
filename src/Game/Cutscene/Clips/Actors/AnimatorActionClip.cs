using System;
using System.Collections.Generic;
using Brimhold.Engine;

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

/// <summary>The speed that an animator had before the first clip comes back after the last one.</summary>
public class AnimatorActionDriver : AActingDriver
{
    private static readonly Dictionary<Animator, (float OwnSpeed, int Leaders)> msVLed = [];

    private readonly List<Animator> vAnimators = new(1);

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
            Lead(animator, clip.playSpeed);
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
            Lead(animator, isPaused ? 0 : clip.playSpeed);
            animator.CrossFadeSeconds(clip.action, fade, clip.layer, time);
            animator.Advance(0);
        }
        return true;
    }

    /// <summary>One that has made room for the next one was never left.</summary>
    public override bool OnUpdateClip(CutsceneTrack track, in FrameData frame)
    {
        if (frame.clipStatus == EDriverStatus.Leave)
            LetGo();
        return false;
    }

    public override bool OnClipLeave(CutsceneTrack track, in FrameData frame)
    {
        // A cutscene that is skipped while it is paused must not leave them standing still for another clip that only keeps its state.
        foreach (var animator in vAnimators)
        {
            if (animator is { IsDestroyed: false, Speed: 0 })
                animator.Speed = frame.clip.Cast<AnimatorActionClip>()!.playSpeed;
        }
        return base.OnClipLeave(track, frame);
    }

    public override void OnDestroy()
    {
        base.OnDestroy();
        LetGo();
    }

    private void Lead(Animator animator, float speed)
    {
        if (!vAnimators.Contains(animator))
        {
            vAnimators.Add(animator);
            var (own, leaders) = msVLed.GetValueOrDefault(animator, (animator.Speed, 0));
            msVLed[animator] = (own, leaders + 1);
        }
        animator.Speed = speed;
    }

    private void LetGo()
    {
        foreach (var animator in vAnimators)
        {
            var (own, leaders) = msVLed[animator];
            if (leaders > 1)
            {
                msVLed[animator] = (own, leaders - 1);
                continue;
            }
            msVLed.Remove(animator);
            if (!animator.IsDestroyed)
                animator.Speed = own;
        }
        vAnimators.Clear();
    }
}
