/*
 * Lets an object lent through BorrowedInstance act as a cutscene actor whose place, turn and size
 * are read from and written to its transform. Derived drivers ask for the object when their clip
 * is entered and may bind themselves to the track under a number. Leaving the clip or destroying
 * the driver unregisters the actor first and then gives the object back through GiveBack.
 */
using Brimhold.Engine;

namespace Brimhold.Game.Cutscene;

/// <summary>Puts an object into the scene while its clip lasts, and can be its actor: other clips and the logic know it by a number.</summary>
public abstract class AInstanceDriver : ACutsceneDriver, ICutsceneObject
{
    private protected readonly BorrowedInstance m_Instance = new();

    public GameObject? GetUniyObject() => m_Instance.Object;

    public Transform? GetUniyTransform() => m_Instance.Transform;

    public virtual Animator? GetAnimator() => null;

    public Camera? GetCamera() => null;

    public bool SetParameter(EParamType type, CutsceneParam paramData)
    {
        // The object may not have come yet. The value is then not remembered for later; false
        // tells the caller that nothing was set.
        if (m_Instance.Transform is not { } transform)
            return false;
        switch (type)
        {
            case EParamType.ePosition:
                transform.Position = paramData.ToVector3();
                return true;
            case EParamType.eEulerAngle:
                transform.EulerAngles = paramData.ToVector3();
                return true;
            case EParamType.eQuraternion:
                transform.Rotation = paramData.ToQuaternion();
                return true;
            // Position and turn are those in the world, but the scale is relative to the parent,
            // which matters when the object hangs on a slot.
            case EParamType.eScale:
                transform.LocalScale = paramData.ToVector3();
                return true;
            default:
                return false;
        }
    }

    public bool GetParameter(EParamType type, ref CutsceneParam paramData)
    {
        // On false, paramData keeps what the caller put into it.
        if (m_Instance.Transform is not { } transform)
            return false;
        switch (type)
        {
            case EParamType.ePosition:
                paramData.SetVector3(transform.Position);
                return true;
            case EParamType.eEulerAngle:
                paramData.SetVector3(transform.EulerAngles);
                return true;
            case EParamType.eQuraternion:
                paramData.SetQuaternion(transform.Rotation);
                return true;
            case EParamType.eScale:
                paramData.SetVector3(transform.LocalScale);
                return true;
            default:
                return false;
        }
    }

    /// <summary>Its clip ends it.</summary>
    public void Destroy()
    {
    }

    public override bool OnClipLeave(CutsceneTrack track, in FrameData frame)
    {
        // If neither is true, the object stays in the scene and bound to its number until
        // OnDestroy, or until a derived driver gives it back on entering again.
        if (!frame.CanRestore() && !frame.IsLeaveIn())
            return true;
        // Unregistering comes before giving back, so that the number doesn't lead to an actor
        // whose object has already been returned.
        track.RemoveObject(this);
        CutsceneGroupBindObjectFollowTargetDriver.LeaveBehind(track, this);
        GiveBack();
        return true;
    }

    public override bool OnDestroyClip(CutsceneTrack track, IBaseClip clip)
    {
        CutsceneGroupBindObjectFollowTargetDriver.LeaveBehind(track, this);
        return false;
    }

    public override void OnDestroy()
    {
        RemoveObject(this);
        GiveBack();
    }

    /// <summary>
    /// Overrides also undo or forget what they took from the object, and must call this one. What
    /// has to be reset on the object itself comes before that call, while it is still held. A
    /// repeated call finds no object and only voids a request still under way.
    /// </summary>
    private protected virtual void GiveBack() => m_Instance.GiveBack();
}
