using System;
using Brimhold.Engine;
using Brimhold.Game.WorldMap;

namespace Brimhold.Game.Cutscene;

/// <summary>Opens a circle in the clouds, or a part of one.</summary>
public class CutsceneCloudRegionMaskClip : ACloudMaskClip
{
    public const ushort TypeId = 1002;

    /// <summary>In the world, or as seen from the actor.</summary>
    public Vector3 offsetPosition;
    /// <summary>Degrees.</summary>
    public Vector3 offsetEuleAngle;
    public float maskRadius = 1;
    /// <summary>Width of the soft edge.</summary>
    public float fadeRadius = 0.5f;
    /// <summary>Added to the radius. Its time is that of the cutscene, in lengths of the clip.</summary>
    public Curve? maskRadiusOffset;
    /// <summary>Degrees of the whole opening.</summary>
    public float maskAngle = 360;
    /// <inheritdoc cref="maskRadiusOffset"/>
    public Curve? maskAngleOffset;
    /// <summary>It moves and turns with the track's actor.</summary>
    public bool followBindObject;

    public override ushort GetIdType() => TypeId;

    public override ACutsceneDriver CreateDriver() => new CutsceneCloudRegionMaskDriver();
}

public class CutsceneCloudRegionMaskDriver : ACloudMaskDriver
{
    private protected override bool Draw(CutsceneTrack track, in FrameData frame)
    {
        var clip = frame.clip.Cast<CutsceneCloudRegionMaskClip>()!;
        var time = frame.curTime / MathF.Max(clip.GetDuration(), FrameData.ShortestClip);
        var (position, rotation) = (Vector3.Zero, Quaternion.Identity);
        if (clip.followBindObject)
        {
            var actor = track.GetActor();
            if (!CutsceneObjectUtil.GetParamPosition(actor, ref position) || !CutsceneObjectUtil.GetParamQuaternion(actor, ref rotation))
                return false;
        }
        WorldMaskManager.UpdateMask(
            clip.cloudMaskName,
            position + rotation * clip.offsetPosition,
            rotation * Quaternion.Euler(clip.offsetEuleAngle) * Vector3.Forward,
            clip.maskRadius + (clip.maskRadiusOffset?.Evaluate(time) ?? 0),
            clip.fadeRadius,
            clip.maskAngle + (clip.maskAngleOffset?.Evaluate(time) ?? 0),
            clip.bAdditive);
        return true;
    }
}
