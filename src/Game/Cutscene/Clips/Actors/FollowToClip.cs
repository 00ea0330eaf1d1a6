/*
 * Lets the main camera, or an object found by its binder number, follow the track's actor. Find
 * fetches both and records their poses when it first gets them; OnFrameClip then moves the
 * follower towards the actor's pose plus the offsets. On leaving, the recorded poses are written
 * back if the frame allows restoring. Forget ends the run either way, because it gives up the
 * control over the camera that Find took.
 */
using Brimhold.Engine;

namespace Brimhold.Game.Cutscene;

/// <summary>The main camera, or an object of the scene, follows the track's actor.</summary>
public class FollowToClip : ABaseClip
{
    public const ushort TypeId = 12;

    /// <summary>
    /// While true, follower and keepReleationRot are ignored.
    /// </summary>
    public bool camera = true;
    /// <summary>The number of the binder on the object that follows instead of the camera.</summary>
    public int follower;
    /// <summary>From the actor, in the world's directions.</summary>
    public Vector3 followOffset;
    /// <summary>Degrees.</summary>
    public Vector3 followRotOffset;
    /// <summary>Which part of the distance it makes up in a second; 0 keeps it there all the time.</summary>
    public float followSpeed;
    /// <summary>It turns with the actor, too. The camera never does.</summary>
    public bool keepReleationRot;

    public override ushort GetIdType() => TypeId;

    public override ACutsceneDriver CreateDriver() => new FollowToDriver();
}

public class FollowToDriver : ACutsceneDriver
{
    private Transform? m_pFollower;
    private Camera? m_pCamera;
    private ICutsceneObject? m_pFollowTargetObj;
    private Vector3 m_FollowerPos, m_TargetPos;
    private Quaternion followerRot, targetRot;

    public override bool OnClipEnter(CutsceneTrack track, in FrameData frame)
    {
        Forget();
        Find(track, frame.clip.Cast<FollowToClip>()!);
        return true;
    }

    public override bool OnFrameClip(CutsceneTrack track, in FrameData frame)
    {
        var clip = frame.clip.Cast<FollowToClip>()!;
        if (!Find(track, clip))
            return true;
        ReadTarget(out var position, out var rotation);
        position += clip.followOffset;
        rotation *= Quaternion.Euler(clip.followRotOffset);
        // With 1 the follower lands on the goal at once; 0.02 s at speed 5 gives 0.1, a tenth of
        // the remaining distance.
        var by = clip.followSpeed > 0 ? frame.deltaTime * clip.followSpeed : 1;
        m_pFollower!.Position = Vector3.Lerp(m_pFollower.Position, position, by);
        if (m_pCamera)
            ControllerRefUtil.Moves(m_pCamera, this);
        if (clip.keepReleationRot && !clip.camera)
            m_pFollower.Rotation = Quaternion.Slerp(m_pFollower.Rotation, rotation, by);
        return true;
    }

    /// <summary>Also the actor goes back to where he was.</summary>
    public override bool OnClipLeave(CutsceneTrack track, in FrameData frame)
    {
        if (frame.CanRestore())
        {
            if (CutsceneUtil.IsThere(m_pFollowTargetObj))
            {
                if (m_pFollowTargetObj.GetUniyObject() is { IsDestroyed: false } sceneObject)
                    sceneObject.Transform.SetPositionAndRotation(m_TargetPos, targetRot);
                // An actor without a scene object has his pose just here, in the parameters that
                // ReadTarget falls back on.
                CutsceneObjectUtil.SetParamPosition(m_pFollowTargetObj, m_TargetPos);
                CutsceneObjectUtil.SetParamQuaternion(m_pFollowTargetObj, targetRot);
            }
            if (m_pFollower)
                m_pFollower.SetPositionAndRotation(m_FollowerPos, followerRot);
        }
        Forget();
        return true;
    }

    public override void OnDestroy() => Forget();

    /// <summary>Whoever comes later is followed from then on.</summary>
    private bool Find(CutsceneTrack track, FollowToClip clip)
    {
        // A follower that is missing or destroyed is looked up again at the next call, and its
        // starting pose is then taken anew.
        if (!m_pFollower)
        {
            // Pairs with UnControll in Forget. Without a main camera m_pFollower stays null, and
            // Find returns false until there is one.
            if (clip.camera && Camera.Main is { } main)
                ControllerRefUtil.Controll(m_pCamera = main);
            m_pFollower = clip.camera ? m_pCamera?.Transform : ObjectBinderUtils.GetBinder(clip.follower).GetUniyTransform();
            if (m_pFollower)
                (m_FollowerPos, followerRot) = (m_pFollower.Position, m_pFollower.Rotation);
        }
        if (!CutsceneUtil.IsThere(m_pFollowTargetObj))
        {
            m_pFollowTargetObj = track.GetActor();
            // With no actor yet this stores the default pose. A later call overwrites it once he
            // is there, and OnClipLeave checks for him before using it.
            ReadTarget(out m_TargetPos, out targetRot);
        }
        return m_pFollower && m_pFollowTargetObj is not null;
    }

    private void ReadTarget(out Vector3 position, out Quaternion rotation)
    {
        (position, rotation) = (default, Quaternion.Identity);
        if (m_pFollowTargetObj?.GetUniyObject() is { IsDestroyed: false } sceneObject)
        {
            (position, rotation) = (sceneObject.Transform.Position, sceneObject.Transform.Rotation);
            return;
        }
        CutsceneObjectUtil.GetParamPosition(m_pFollowTargetObj, ref position);
        CutsceneObjectUtil.GetParamQuaternion(m_pFollowTargetObj, ref rotation);
    }

    private void Forget()
    {
        // Must run before m_pCamera is cleared, or the control taken in Find would not be given
        // up.
        ControllerRefUtil.UnControll(m_pCamera);
        (m_pFollower, m_pCamera, m_pFollowTargetObj) = (null, null, null);
    }
}
