using Brimhold.Engine;

namespace Brimhold.Game.Cutscene;

/// <summary>Cuts to another view: the scene's main camera stands there from now on.</summary>
public class CutsceneSetCamera : ABaseEvent
{
    public const ushort TypeId = 4;

    /// <summary>In the world, like the angles, which are degrees.</summary>
    public Vector3 position;
    public Vector3 eulerAngle;
    public float fFOV = 60;

    public override ushort GetIdType() => TypeId;

    public override ACutsceneDriver CreateDriver() => new CutsceneSetCameraDriver();
}

public class CutsceneSetCameraDriver : ACutsceneDriver
{
    public override bool OnEventTrigger(CutsceneTrack track, IBaseEvent happens)
    {
        if (happens is not CutsceneSetCamera cut)
            return false;
        if (Camera.Main is not { } camera)
            return true;
        camera.Transform.Position = cut.position;
        camera.Transform.EulerAngles = cut.eulerAngle;
        camera.FieldOfView = cut.fFOV;
        foreach (var (driver, owner, _) in track.GetCacheTrackDriversByType(typeof(CameraLerpGameDriver)) ?? [])
            ((CameraLerpGameDriver)driver).SyncGameCameraData(owner);
        return true;
    }
}
