/*
 * Posts a sound event on entering and keeps its playing id, posting again whenever the countdown
 * from playGap runs out. Pausing and resuming address the event by name on the emitter, while
 * stopping goes through the collected ids. The emitter is looked up once and shared by all these
 * calls, so a pause reaches the object on which the event was posted. Leaving the clip or
 * destroying the driver stops every collected id and forgets the emitter.
 */
using System;
using System.Collections.Generic;
using Brimhold.Engine;
using Brimhold.Toolkit.Audio;

namespace Brimhold.Game.Cutscene;

/// <summary>
/// Plays a sound event at the track's actor; without one it is heard everywhere alike. It fades within the clip's blending times when it
/// pauses, goes on or ends.
/// </summary>
public class CutsceneWwiseEventClip : ABaseClip
{
    public const ushort TypeId = 1006;

    /// <summary>How it fades when it goes on after a pause.</summary>
    public SoundCurve blendInCurve;
    public SoundCurve blendOutCurve;
    /// <summary>For the authors.</summary>
    public int playTimes = 1;
    /// <summary>Seconds after which the event is played once more, again and again; 0 for once.</summary>
    public float playGap;
    [NamesSound] public string akEventName = "";

    public override ushort GetIdType() => TypeId;

    public override ACutsceneDriver CreateDriver() => new CutsceneWwiseEventDriver();
}

public class CutsceneWwiseEventDriver : ACutsceneDriver
{
    private const float UsualFade = 0.5f;
    private const int SoundEmitter = 2;

    /// <summary>
    /// Ids gathered since the last stop. One whose sound has run out by itself stays in the list,
    /// so a count above 0 means that something was posted, not that it can still be heard.
    /// </summary>
    private readonly List<uint> m_vPlayingId = [];
    private GameObject? m_pTargetSound;
    /// <summary>
    /// Seconds left until the next post, counting down; at 0 or below nothing more is posted.
    /// </summary>
    private float m_fLastPlayTime;
    private bool m_bPause;

    public override bool OnClipEnter(CutsceneTrack track, in FrameData frame)
    {
        var clip = frame.clip.Cast<CutsceneWwiseEventClip>()!;
        if (string.IsNullOrEmpty(clip.akEventName))
            return true;
        m_bPause = false;
        // Ids left from an earlier run are stopped before the new post, or both would sound
        // together.
        StopPlayingId(UsualFade, clip.blendOutCurve);
        Post(track, clip);
        return true;
    }

    public override bool OnFrameClip(CutsceneTrack track, in FrameData frame)
    {
        var clip = frame.clip.Cast<CutsceneWwiseEventClip>()!;
        if (string.IsNullOrEmpty(clip.akEventName))
            return true;
        if (frame.eStatus == EPlayableStatus.Pause)
        {
            // m_bPause lets only the first of several paused frames through, so the fade isn't
            // started anew in each of them.
            if (!m_bPause && m_vPlayingId.Count > 0)
                AudioHelper.PauseEvent(clip.akEventName, GetTargetSound(track), Milliseconds(clip.baseProp.blendOut), (int)clip.blendOutCurve);
            m_bPause = true;
        }
        else if (frame.eStatus == EPlayableStatus.Start)
        {
            if (m_bPause && m_vPlayingId.Count > 0)
                AudioHelper.ResumeEvent(clip.akEventName, GetTargetSound(track), Milliseconds(clip.baseProp.blendIn), (int)clip.blendInCurve);
            m_bPause = false;
            // The countdown runs only in the Start state, so a pause doesn't use up the gap. Post
            // sets it back to the full playGap and drops the overshoot: with a gap of 1 and frames
            // of 0.4 it goes 0.6, 0.2, -0.2 and posts after 1.2 seconds. A gap of 0 fails the
            // first test, so the event plays once.
            if (m_fLastPlayTime > 0 && (m_fLastPlayTime -= frame.deltaTime) <= 0)
                Post(track, clip);
        }
        return true;
    }

    public override bool OnClipLeave(CutsceneTrack track, in FrameData frame)
    {
        var clip = frame.clip.Cast<CutsceneWwiseEventClip>()!;
        // Unlike the clips that can keep their state, this one ends its sound however the clip is
        // left.
        StopPlayingId(clip.baseProp.blendOut, clip.blendOutCurve);
        (m_pTargetSound, m_bPause) = (null, false);
        return true;
    }

    public override void OnDestroy()
    {
        // No clip is at hand here, so the fade can't come from its blending times.
        StopPlayingId(UsualFade, SoundCurve.Linear);
        (m_pTargetSound, m_bPause) = (null, false);
    }

    /// <summary>
    /// Fractions are cut off and negative times become 0: 0.25 gives 250, -1 gives 0.
    /// </summary>
    private static int Milliseconds(float seconds) => Math.Max(0, (int)(seconds * 1000));

    private GameObject? GetTargetSound(CutsceneTrack track)
    {
        // Once the shared emitter has been taken, an actor that comes later isn't used until the
        // field is cleared or the emitter is gone.
        if (!m_pTargetSound)
            m_pTargetSound = track.GetActor()?.GetUniyObject();
        if (!m_pTargetSound)
            m_pTargetSound = AudioHelper.GetEmitterGameObject(SoundEmitter);
        return m_pTargetSound;
    }

    private void Post(CutsceneTrack track, CutsceneWwiseEventClip clip)
    {
        m_fLastPlayTime = clip.playGap;
        var playing = AudioHelper.PostEventEx(clip.akEventName, GetTargetSound(track));
        // An id of 0 stands for no playing sound; storing it would make the pause and resume
        // checks count a post that failed.
        if (playing != 0)
            m_vPlayingId.Add(playing);
    }

    private void StopPlayingId(float blendOutTime, SoundCurve curve)
    {
        foreach (var playing in m_vPlayingId)
            AudioHelper.StopPlayingID(playing, Milliseconds(blendOutTime), (int)curve);
        m_vPlayingId.Clear();
    }
}
