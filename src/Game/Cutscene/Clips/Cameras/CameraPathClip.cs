using System;
using Brimhold.Engine;

namespace Brimhold.Game.Cutscene;

/// <summary>Flies the camera along a line. Each stretch between two points takes the same time, however long it is.</summary>
public class CameraPathClip : ABaseClip
{
    public const ushort TypeId = 5;

    public PathPoint[]? pathPoints;

    public override ushort GetIdType() => TypeId;

    public override ACutsceneDriver CreateDriver() => new CameraPathDriver();

    public struct PathPoint
    {
        /// <summary>In the world, like the angles, which are degrees.</summary>
        public Vector3 position;
        public Vector3 eulerAngle;
        /// <summary>Degrees; 0 leaves it as it is.</summary>
        public float fFOV;
        /// <summary>Draws the line before the point that way, as seen from the point.</summary>
        public Vector3 inTan;
        /// <inheritdoc cref="inTan"/>
        /// <remarks>The line behind it.</remarks>
        public Vector3 outTan;
    }
}

public class CameraPathDriver : ACameraWayDriver
{
    private protected override void Lead(Camera camera, in FrameData frame)
    {
        if (frame.clip.Cast<CameraPathClip>()!.pathPoints is not { Length: > 1 } points)
            return;
        var place = Maths.Clamp01(frame.Progress()) * (points.Length - 1);
        var index = Math.Min((int)place, points.Length - 2);
        ref readonly var from = ref points[index];
        ref readonly var to = ref points[index + 1];
        var t = place - index;
        new CameraView(
            CutsceneUtil.Bezier(from.position, from.position + from.outTan, to.position + to.inTan, to.position, t),
            Quaternion.Lerp(Quaternion.Euler(from.eulerAngle), Quaternion.Euler(to.eulerAngle), t),
            Maths.Lerp(FieldOfView(from.fFOV), FieldOfView(to.fFOV), t)).GiveTo(camera);
    }
}
