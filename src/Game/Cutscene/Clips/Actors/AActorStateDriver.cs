using System;
using Brimhold.Engine;

namespace Brimhold.Game.Cutscene;

/// <summary>
/// Leads the actor from his own state to that of the clip. He does nothing of his own meanwhile, and gets his state back unless the clip
/// keeps what it has reached.
/// </summary>
public abstract class AActorStateDriver : ACutsceneDriver
{
    private ICutsceneObject? m_pHold;
    private bool m_bGet;
    /// <summary>Seconds that the way takes; 0 for none.</summary>
    private float m_fLerpTime;

    public override bool OnClipEnter(CutsceneTrack track, in FrameData frame)
    {
        var clip = frame.clip!;
        m_bGet = false;
        m_fLerpTime = LerpTime(clip) > 0 ? MathF.Max(MathF.Min(LerpTime(clip), clip.GetDuration()), FrameData.ShortestClip) : 0;
        if (!CheckObject(track))
            return true;
        CutsceneObjectUtil.SetParamHold(m_pHold, true);
        if (m_fLerpTime <= 0)
            Reach(m_pHold!, clip);
        return true;
    }

    public override bool OnFrameClip(CutsceneTrack track, in FrameData frame)
    {
        if (!CheckObject(track))
            return true;
        CutsceneObjectUtil.SetParamHold(m_pHold, true);
        if (m_fLerpTime > 0 && m_bGet)
            Ease(m_pHold!, frame.clip!, Maths.Clamp01(frame.subTime / m_fLerpTime));
        else
            Reach(m_pHold!, frame.clip!);
        return true;
    }

    public override bool OnClipLeave(CutsceneTrack track, in FrameData frame)
    {
        var restores = frame.CanRestore() || frame.IsLeaveIn();
        if (restores && m_bGet)
            Restore(m_pHold!);
        if (restores || !HoldsWhatItKeeps)
            CutsceneObjectUtil.SetParamHold(m_pHold, false);
        m_bGet = false;
        return true;
    }

    public override void OnDestroy()
    {
        Release();
        m_bGet = false;
    }

    /// <summary>Whether an actor who keeps the clip's state does nothing of his own until the cutscene is over.</summary>
    private protected virtual bool HoldsWhatItKeeps => true;

    /// <summary>As its data says.</summary>
    private protected abstract float LerpTime(IBaseClip clip);

    /// <summary>Remembers the actor's own state.</summary>
    private protected abstract bool Get(ICutsceneObject actor);

    private protected abstract void Ease(ICutsceneObject actor, IBaseClip clip, float t);

    private protected abstract void Reach(ICutsceneObject actor, IBaseClip clip);

    private protected abstract void Restore(ICutsceneObject actor);

    private protected void Release()
    {
        CutsceneObjectUtil.SetParamHold(m_pHold, false);
        m_pHold = null;
    }

    /// <summary>One that is known already has been led before: his state is no longer his own.</summary>
    private bool CheckObject(CutsceneTrack track)
    {
        if (CutsceneUtil.IsThere(m_pHold))
            return true;
        m_pHold = track.GetActor();
        m_bGet = m_pHold is not null && Get(m_pHold);
        return m_pHold is not null;
    }
}
