using Brimhold.Engine;

namespace Brimhold.Game.Cutscene;

/// <summary>Moves the camera from where it stands to another view.</summary>
public struct CameraMoveClip : IValueClip
{
    public const ushort TypeId = 2;

    public BaseClipProp baseProp;
    /// <summary>In the world, like the angles, which are degrees.</summary>
    public Vector3 targetPos;
    public Vector3 eulerAngle;
    /// <summary>Degrees; 0 leaves it as it is.</summary>
    public float fFOV;
    /// <summary>How much of the way is done, over the clip from 0 to 1; even without one.</summary>
    public Curve? speedCurve;

    public readonly BaseClipProp BaseProp => baseProp;

    public readonly ushort GetIdType() => TypeId;

    public readonly ACutsceneDriver CreateDriver() => new CameraMoveDriver();
}

public class CameraMoveDriver : ACameraWayDriver
{
    private protected override void Lead(Camera camera, in FrameData frame)
    {
        var clip = frame.clip.Cast<CameraMoveClip>();
        var goal = new CameraView(clip.targetPos, Quaternion.Euler(clip.eulerAngle), FieldOfView(clip.fFOV));
        m_Begin.Towards(goal, CutsceneUtil.Along(clip.speedCurve, frame.Progress())).GiveTo(camera);
    }
}
