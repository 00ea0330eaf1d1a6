using System;
using System.Collections.Generic;
using Brimhold.Engine;
using Brimhold.Game.WorldMap;

namespace Brimhold.Game.Cutscene;

/// <summary>Opens the clouds along a road.</summary>
public class CutsceneCloudPathMaskClip : ACloudMaskClip
{
    public const ushort TypeId = 1001;

    public List<RodePath>? roadPoints;
    /// <summary>Width of the soft edge.</summary>
    public float roadFade = 0.5f;
    /// <summary>How much of the road is open, over the clip from 0 to 1; even without one.</summary>
    public Curve? speedCurve;

    public override ushort GetIdType() => TypeId;

    public override ACutsceneDriver CreateDriver() => new CutsceneCloudPathMaskDriver();
}

public struct RodePath
{
    /// <summary>In the world.</summary>
    public Vector3 point;
    /// <summary>Where the road comes from, as seen from the point.</summary>
    public Vector3 inTan;
    /// <summary>Where it goes on to.</summary>
    public Vector3 outTan;
    /// <summary>How wide the road is there; a single point is open that far around.</summary>
    public float roadWeight;
}

public class CutsceneCloudPathMaskDriver : ACloudMaskDriver
{
    private protected override bool CanDraw(ACloudMaskClip clip) => ((CutsceneCloudPathMaskClip)clip).roadPoints is { Count: > 0 };

    private protected override bool Draw(CutsceneTrack track, in FrameData frame)
    {
        var clip = frame.clip.Cast<CutsceneCloudPathMaskClip>()!;
        var points = clip.roadPoints!;
        var t = CutsceneUtil.Along(clip.speedCurve, Maths.Clamp01(frame.Progress()));
        if (points.Count == 1)
        {
            var (place, widest) = (points[0].point, points[0].roadWeight);
            WorldMaskManager.UpdateMask(clip.cloudMaskName, place, Vector3.Forward, Maths.Clamp01(t) * widest, widest, clip.roadFade, 360, clip.bAdditive);
            return true;
        }
        var along = t * (points.Count - 1);
        var index = Math.Clamp(Maths.FloorToInt(along), 0, points.Count - 2);
        along = Maths.Clamp01(along - index);
        var (from, to) = (points[index], points[index + 1]);
        var position = CutsceneUtil.Bezier(from.point, from.point + from.outTan, to.point + to.inTan, to.point, along);
        WorldMaskManager.UpdateMask(clip.cloudMaskName, position, Maths.Lerp(from.roadWeight, to.roadWeight, along) / 2, clip.roadFade, 360, clip.bAdditive);
        return true;
    }
}
