using System;
using Brimhold.Engine;

namespace Brimhold.Game.Cutscene;

/// <summary>
/// Leads the actor from where he is to the state of the clip. He does nothing of his own meanwhile, and gets his own state back unless the
/// clip keeps what it has reached. When several clips lead him, his own state is what he had before the first one.
/// </summary>
public abstract class AActorStateDriver<T> : ACutsceneDriver where T : struct
{
    private static int msNBegun;

    private ICutsceneObject? m_pHold;
    /// <summary>His own state is known, and waits to be put back.</summary>
    private bool m_bGet;
    private T m_Ori;
    /// <summary>Where the clip's way begins.</summary>
    private T begin;
    /// <summary>The clip gives back what it found, also while the cutscene goes on.</summary>
    private bool isBorrowing;
    /// <summary>Counts up, from driver to driver.</summary>
    private int nBegan;
    /// <summary>Seconds that the way takes; 0 for none.</summary>
    private float fLerpTime;

    public override bool OnClipEnter(CutsceneTrack track, in FrameData frame)
    {
        var clip = frame.clip!;
        (m_bGet, isBorrowing) = (false, frame.CanRestore());
        fLerpTime = LerpTime(clip) > 0 ? MathF.Max(MathF.Min(LerpTime(clip), clip.GetDuration()), FrameData.ShortestClip) : 0;
        if (!CheckObject(track))
            return true;
        CutsceneObjectUtil.SetParamHold(m_pHold, true);
        if (fLerpTime <= 0)
            Lead(m_pHold!, clip, Goal(clip));
        return true;
    }

    public override bool OnFrameClip(CutsceneTrack track, in FrameData frame)
    {
        if (!CheckObject(track))
            return true;
        CutsceneObjectUtil.SetParamHold(m_pHold, true);
        var goal = Goal(frame.clip!);
        if (fLerpTime > 0 && m_bGet)
            goal = Between(begin, goal, Maths.Clamp01(frame.subTime / fLerpTime));
        Lead(m_pHold!, frame.clip!, goal);
        return true;
    }

    public override bool OnClipLeave(CutsceneTrack track, in FrameData frame)
    {
        var restores = frame.CanRestore() || frame.IsLeaveIn();
        // Whoever has begun later goes on leading him, and knows his own state.
        if (!restores || FindOther(track, true) is null)
        {
            // Within the cutscene he only goes back to what an earlier clip keeps.
            if (restores && m_bGet)
                Set(m_pHold!, frame.eStatus != EPlayableStatus.None && FindOther(track, false) is not null ? begin : m_Ori);
            if (restores || !HoldsWhatItKeeps)
                CutsceneObjectUtil.SetParamHold(m_pHold, false);
            if (!restores)
                KeepForGood(track);
        }
        m_bGet = false;
        return true;
    }

    /// <summary>A clip that has made room for the next one was never left.</summary>
    public override bool OnDestroyClip(CutsceneTrack track, IBaseClip clip)
    {
        if (m_bGet && clip.GetTime() > 0)
            Set(m_pHold!, m_Ori);
        else if (m_bGet)
            KeepForGood(track);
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

    private protected abstract T Goal(IBaseClip clip);

    private protected abstract T Between(T from, T to, float t);

    /// <returns>false when he doesn't tell his state.</returns>
    private protected abstract bool Get(ICutsceneObject actor, ref T state);

    private protected abstract void Set(ICutsceneObject actor, T state);

    private protected virtual void Lead(ICutsceneObject actor, IBaseClip clip, T state) => Set(actor, state);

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
        if (m_pHold is null)
            return m_bGet = false;
        nBegan = ++msNBegun;
        m_bGet = Get(m_pHold, ref begin);
        m_Ori = FindOther(track, false)?.m_Ori ?? begin;
        return true;
    }

    /// <summary>A later clip that has only borrowed him gives him back as this one leaves him.</summary>
    private void KeepForGood(CutsceneTrack track)
    {
        if (FindOther(track, true) is { isBorrowing: true } later)
            later.m_Ori = later.begin;
    }

    /// <summary>Another clip of the kind that leads him, too.</summary>
    private AActorStateDriver<T>? FindOther(CutsceneTrack track, bool isLater)
    {
        foreach (var (driver, _, _) in track.GetCacheTrackDriversByType(GetType()) ?? [])
        {
            if (driver is AActorStateDriver<T> { m_bGet: true } other && other != this && other.nBegan > nBegan == isLater && Equals(other.m_pHold, m_pHold))
                return other;
        }
        return null;
    }
}
