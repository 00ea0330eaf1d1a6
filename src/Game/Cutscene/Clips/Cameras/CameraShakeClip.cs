using System;
using Brimhold.Engine;

namespace Brimhold.Game.Cutscene;

/// <summary>Shakes the camera about the place at which it stands when the clip begins.</summary>
public class CameraShakeClip : ABaseClip
{
    public const ushort TypeId = 10;

    /// <summary>How far: forwards, up and to the right.</summary>
    public Vector3 shakeIntense = new(0.1f, 0.25f, 0);
    /// <summary>How fast, in radians for a second.</summary>
    public Vector3 shakeHertz = new(60, 50, 1);
    /// <summary>How much of it is left, over the clip.</summary>
    public Curve? decayCurve = Curve.Linear(0, 1, 1, 0);

    public override ushort GetIdType() => TypeId;

    public override ACutsceneDriver CreateDriver() => new CameraShakeDriver();
}

public class CameraShakeDriver : ACameraDriver
{
    private Vector3 m_CurPos;

    public override bool OnClipEnter(CutsceneTrack track, in FrameData frame)
    {
        if (FindCamera(track))
            m_CurPos = m_pMainCamera!.Transform.Position;
        return true;
    }

    public override bool OnFrameClip(CutsceneTrack track, in FrameData frame)
    {
        if (frame.eStatus == EPlayableStatus.Pause || !m_pMainCamera)
            return true;
        var clip = frame.clip.Cast<CameraShakeClip>()!;
        var left = clip.decayCurve is { KeyCount: > 0 } curve && curve.Keys[^1].time is > 0 and var end ? curve.Evaluate(end * frame.Progress()) : 1;
        var camera = m_pMainCamera.Transform;
        var angle = clip.shakeHertz * frame.subTime;
        camera.Position = m_CurPos + left * (
            camera.Forward * (clip.shakeIntense.x * MathF.Sin(angle.x))
            + camera.Up * (clip.shakeIntense.y * MathF.Sin(angle.y))
            + camera.Right * (clip.shakeIntense.z * MathF.Sin(angle.z)));
        return true;
    }

    /// <summary>Whoever moves the camera knows better where it belongs.</summary>
    public override bool OnClipLeave(CutsceneTrack track, in FrameData frame)
    {
        if (m_pMainCamera && !ControllerRefUtil.IsControlling(m_pMainCamera))
            m_pMainCamera.Transform.Position = m_CurPos;
        return true;
    }
}
