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

    private float m_Scale;

    public override bool OnClipEnter(CutsceneTrack track, in FrameData frame)
    {
        m_Scale = Time.Scale;
        SetLeast(track, Least);
        return true;
    }

    public override bool OnFrameClip(CutsceneTrack track, in FrameData frame)
    {
        // Another clip of the kind may have ended meanwhile.
        SetLeast(track, Least);
        if (frame.clip.Cast<TimeScaleClip>()!.curve is { KeyCount: > 0 } curve)
            Time.Scale = curve.Evaluate(curve.Keys[^1].time * frame.Progress());
        return true;
    }

    public override bool OnClipLeave(CutsceneTrack track, in FrameData frame)
    {
        if (frame.CanRestore())
            Time.Scale = m_Scale;
        // Nobody else would let time go on.
        if (Time.Scale < Still)
            Time.Scale = m_Scale < Still ? 1 : m_Scale;
        SetLeast(track, 0);
        return true;
    }

    private static void SetLeast(CutsceneTrack track, float scale)
    {
        if (track.GetPlayable() is { } playable)
            playable.LeastTimeScale = scale;
    }
}
