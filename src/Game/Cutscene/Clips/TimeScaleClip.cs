using System.Collections.Generic;
using Brimhold.Engine;

namespace Brimhold.Game.Cutscene;

/// <summary>Slows the whole game down, or speeds it up.</summary>
public class TimeScaleClip : ABaseClip
{
    public const ushort TypeId = 9;

    /// <summary>How fast time goes, over the clip.</summary>
    public Curve? curve;

    public override ushort GetIdType() => TypeId;

    public override ACutsceneDriver CreateDriver() => new TimeScaleDriver();
}

public class TimeScaleDriver : ACutsceneDriver
{
    /// <summary>How slow the cutscene itself may get, or it would never reach the moment at which time goes on.</summary>
    private const float Least = 0.1f;

    /// <summary>What is slower stands still as far as a player can tell.</summary>
    private const float Still = 0.01f;

    /// <summary>Those that lead the time, of all cutscenes, in the order in which they began.</summary>
    private static readonly List<TimeScaleDriver> msVLeading = new(2);

    private float m_Scale;

    public override bool OnClipEnter(CutsceneTrack track, in FrameData frame)
    {
        msVLeading.Remove(this);
        msVLeading.Add(this);
        m_Scale = Time.Scale;
        SetLeast(track, Least);
        return true;
    }

    public override bool OnFrameClip(CutsceneTrack track, in FrameData frame)
    {
        if (frame.clip.Cast<TimeScaleClip>()!.curve is { KeyCount: > 0 } curve)
            Time.Scale = curve.Evaluate(curve.Keys[^1].time * frame.Progress());
        return true;
    }

    /// <summary>One that has made room for the next one was never left.</summary>
    public override bool OnUpdateClip(CutsceneTrack track, in FrameData frame)
    {
        if (frame.clipStatus == EDriverStatus.Leave)
            msVLeading.Remove(this);
        return false;
    }

    public override bool OnClipLeave(CutsceneTrack track, in FrameData frame)
    {
        var next = msVLeading.IndexOf(this) + 1;
        if (frame.CanRestore() && next < msVLeading.Count)
            msVLeading[next].m_Scale = m_Scale;
        else if (frame.CanRestore())
            Time.Scale = m_Scale;
        msVLeading.Remove(this);
        // Nobody else would let time go on.
        if (Time.Scale < Still && msVLeading.Count == 0)
            Time.Scale = m_Scale < Still ? 1 : m_Scale;
        if (!msVLeading.Exists(other => other.GetCutscene() == GetCutscene()))
            SetLeast(track, 0);
        return true;
    }

    public override void OnDestroy() => msVLeading.Remove(this);

    private static void SetLeast(CutsceneTrack track, float scale)
    {
        if (track.GetPlayable() is { } playable)
            playable.LeastTimeScale = scale;
    }
}
