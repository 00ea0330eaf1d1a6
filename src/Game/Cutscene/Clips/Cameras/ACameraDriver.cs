using Brimhold.Engine;

namespace Brimhold.Game.Cutscene;

/// <summary>Where a camera stands in the world, and how wide it looks.</summary>
internal readonly record struct CameraView(Vector3 Position, Quaternion Rotation, float FieldOfView)
{
    public static CameraView Of(Camera camera) => new(camera.Transform.Position, camera.Transform.Rotation, camera.FieldOfView);

    /// <param name="by">0 is this view, 1 the other one.</param>
    public CameraView Towards(in CameraView other, float by) => new(
        Vector3.Lerp(Position, other.Position, by),
        Quaternion.Lerp(Rotation, other.Rotation, by),
        Maths.Lerp(FieldOfView, other.FieldOfView, by));

    public void GiveTo(Camera camera)
    {
        camera.Transform.SetPositionAndRotation(Position, Rotation);
        camera.FieldOfView = FieldOfView;
    }
}

/// <summary>Moves a camera: that of the track's actor, or the scene's main one.</summary>
public abstract class ACameraDriver : ACutsceneDriver
{
    private Camera? pControlled;

    private protected Camera? m_pMainCamera;

    /// <summary>Nobody else moves the camera, so it can be put back.</summary>
    private protected bool IsAlone => ControllerRefUtil.ControllRef(m_pMainCamera) <= 1;

    public override void OnDestroy()
    {
        UnControll();
        m_pMainCamera = null;
    }

    private protected bool FindCamera(CutsceneTrack track)
    {
        if (track.GetActor() is { } actor)
            m_pMainCamera = actor.GetCamera();
        if (!m_pMainCamera)
            m_pMainCamera = Camera.Main;
        return m_pMainCamera;
    }

    private protected void Controll()
    {
        if (pControlled == m_pMainCamera)
            return;
        UnControll();
        pControlled = m_pMainCamera;
        ControllerRefUtil.Controll(pControlled);
        if (pControlled)
            ControllerRefUtil.Moves(pControlled, this);
    }

    private protected void UnControll()
    {
        ControllerRefUtil.UnControll(pControlled);
        pControlled = null;
    }
}

/// <summary>Leads a camera away from where it stands, and puts it back unless its clip keeps what it has reached.</summary>
public abstract class ACameraWayDriver : ACameraDriver
{
    private protected CameraView m_Begin;

    public override bool OnClipEnter(CutsceneTrack track, in FrameData frame)
    {
        Begin(track);
        return true;
    }

    public override bool OnFrameClip(CutsceneTrack track, in FrameData frame)
    {
        if (!m_pMainCamera && !Begin(track))
            return true;
        Lead(m_pMainCamera!, frame);
        if (frame.subTime <= frame.clip!.GetDuration())
            ControllerRefUtil.Moves(m_pMainCamera!, this);
        return true;
    }

    public override bool OnClipLeave(CutsceneTrack track, in FrameData frame)
    {
        if (m_pMainCamera && frame.CanRestore() && IsAlone)
            m_Begin.GiveTo(m_pMainCamera);
        UnControll();
        return true;
    }

    /// <summary>One that nobody has given leaves the camera its own.</summary>
    private protected float FieldOfView(float wanted) => wanted > 0 ? wanted : m_Begin.FieldOfView;

    private protected abstract void Lead(Camera camera, in FrameData frame);

    private bool Begin(CutsceneTrack track)
    {
        if (!FindCamera(track))
            return false;
        m_Begin = CameraView.Of(m_pMainCamera!);
        Controll();
        return true;
    }
}
