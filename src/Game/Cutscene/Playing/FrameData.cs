using System;

namespace Brimhold.Game.Cutscene;

public enum EPlayableStatus : byte
{
    None = 0,
    Destroy = 1,
    Create = 2,
    /// <summary>It plays.</summary>
    Start = 3,
    Pause = 4,
    Stop = 5,
}

/// <summary>Where a clip stands.</summary>
public enum EDriverStatus : byte
{
    /// <summary>Not reached yet.</summary>
    None = 0,
    /// <summary>Reached in this frame.</summary>
    Enter = 1,
    Framing = 2,
    Leave = 3,
    Destroyed = 4,
}

/// <summary>What a clip is told in each frame. Times are seconds.</summary>
public struct FrameData
{
    public static readonly FrameData DEF;

    /// <summary>Seconds. A clip without any duration counts as that long wherever something is divided by it.</summary>
    public const float ShortestClip = 0.01f;

    public CutsceneTrack? ownerTrack;
    public IBaseClip? clip;
    /// <summary>From the beginning of the cutscene.</summary>
    public float curTime;
    public float totalDuration;
    /// <summary>0 while it is paused.</summary>
    public float deltaTime;
    public EPlayableStatus eStatus;
    public EDriverStatus clipStatus;
    public bool isBlending;
    /// <summary>How much of the clip shows, 0 to 1.</summary>
    public float blendFactor;
    public float blendTime;
    /// <summary>From the beginning of the clip.</summary>
    public float subTime;

    /// <summary>The clip is left by its beginning, since the cutscene went back or is cleared.</summary>
    public readonly bool IsLeaveIn() => clip is null || curTime < clip.GetTime();

    /// <summary>Whether a clip that is left puts back what it changed.</summary>
    public readonly bool CanRestore() => clip is null || clip.GetEndEdgeType() is not (EClipEdgeType.KeepClamp or EClipEdgeType.KeepState);

    public readonly bool IsOvered() => curTime >= totalDuration;

    /// <summary>0 at the beginning of the clip, 1 at its end; more for one that goes on beyond it.</summary>
    public readonly float Progress() => subTime / MathF.Max(clip?.GetDuration() ?? 0, ShortestClip);
}
