/*
 * Moves a track's actor along with the actor of another group, or with a slot below him. On each
 * frame Find makes sure that both are there, Goal reads where the target stands, and OnFrameClip
 * adds the offsets and writes the pose. A clip may also hang the follower beside the slot; his
 * former parent then waits in m_pBackupTransformParent until HangBack returns him. Drivers on one
 * track act on each other: ComeDown frees him from other clips' hold, and LeaveBehind detaches the
 * followers of somebody who goes.
 */
using Brimhold.Engine;

namespace Brimhold.Game.Cutscene;

/// <summary>The track's actor follows that of another group, or a slot on him.</summary>
public class CutsceneGroupBindObjectFollowTargetClip : ABaseClip
{
    public const ushort TypeId = 14;

    public ushort followGroup;
    /// <summary>The path of the slot below whom he follows.</summary>
    public string followBindSlot = "";
    /// <summary>In the world's directions.</summary>
    public Vector3 followOffset;
    /// <summary>Degrees.</summary>
    public Vector3 followRotOffset;
    /// <summary>Which part of the distance he makes up in a second; 0 keeps him there all the time.</summary>
    public float followSpeed;
    /// <summary>He turns with him, too.</summary>
    public bool keepReleationRot;
    /// <summary>He hangs beside the slot meanwhile. One who stands freely in the scene doesn't.</summary>
    public bool setAsBindSlotChild;

    public override ushort GetIdType() => TypeId;

    public override ACutsceneDriver CreateDriver() => new CutsceneGroupBindObjectFollowTargetDriver();
}

public class CutsceneGroupBindObjectFollowTargetDriver : ACutsceneDriver
{
    private ICutsceneObject? m_pFollowerObj, m_pFollowTargetObj;
    private Vector3 m_FollowerPos;
    private Quaternion followerRot;
    private string m_LastBindSlot = "";
    private Transform? m_BindSlotTransform, m_pBackupTransformParent;

    private Transform? FollowerTransform => m_pFollowerObj?.GetUniyTransform() is { IsDestroyed: false } found ? found : null;

    public override bool OnClipEnter(CutsceneTrack track, in FrameData frame)
    {
        // Needs the old m_pFollowerObj, so it comes before the fields are cleared. Find then looks
        // both actors up afresh and records a new starting pose.
        HangBack();
        (m_pFollowerObj, m_pFollowTargetObj) = (null, null);
        // Tells when there is no such group.
        track.GetPlayable()?.GetBindLastCutsceneObject(frame.clip.Cast<CutsceneGroupBindObjectFollowTargetClip>()!.followGroup);
        Find(track, frame);
        return true;
    }

    public override bool OnFrameClip(CutsceneTrack track, in FrameData frame)
    {
        if (!Find(track, frame))
            return true;
        var clip = frame.clip.Cast<CutsceneGroupBindObjectFollowTargetClip>()!;
        var (goal, turn) = Goal(clip);
        goal += clip.followOffset;
        turn *= Quaternion.Euler(clip.followRotOffset);
        if (clip.followSpeed > 0)
        {
            var (position, rotation) = (Vector3.Zero, Quaternion.Identity);
            CutsceneObjectUtil.GetParamPosition(m_pFollowerObj, ref position);
            CutsceneObjectUtil.GetParamQuaternion(m_pFollowerObj, ref rotation);
            // A share of what is left, not a fixed step: 0.05 s at speed 4 gives 0.2, so a
            // distance of 10 shrinks to 8, then to 6.4, while the target rests.
            var by = frame.deltaTime * clip.followSpeed;
            (goal, turn) = (Vector3.Lerp(position, goal, by), Quaternion.Slerp(rotation, turn, by));
        }
        CutsceneObjectUtil.SetParamPosition(m_pFollowerObj, goal);
        if (clip.keepReleationRot)
            CutsceneObjectUtil.SetParamQuaternion(m_pFollowerObj, turn);
        return true;
    }

    public override bool OnClipLeave(CutsceneTrack track, in FrameData frame)
    {
        // Without restoring he stays hanging and m_pFollowerObj stays set, so that OnDestroy or a
        // later clip's ComeDown can still bring him back to his parent.
        if (!frame.CanRestore())
            return true;
        HangBack();
        if (m_pFollowerObj is not null)
        {
            CutsceneObjectUtil.SetParamPosition(m_pFollowerObj, m_FollowerPos);
            CutsceneObjectUtil.SetParamQuaternion(m_pFollowerObj, followerRot);
        }
        m_pFollowerObj = null;
        return true;
    }

    public override void OnDestroy()
    {
        HangBack();
        (m_pFollowerObj, m_pFollowTargetObj, m_BindSlotTransform, m_LastBindSlot) = (null, null, null, "");
    }

    /// <summary>Somebody goes. Whoever hangs on him stays, where he is.</summary>
    internal static void LeaveBehind(CutsceneTrack track, ICutsceneObject leaving)
    {
        foreach (var (driver, _, _) in track.GetCacheTrackDriversByType(typeof(CutsceneGroupBindObjectFollowTargetDriver)) ?? [])
        {
            if (driver is not CutsceneGroupBindObjectFollowTargetDriver follower || !Equals(follower.m_pFollowTargetObj, leaving))
                continue;
            // The stored parent is kept here, unlike in HangBack, so that FindSlot can hang him
            // again once another target is found.
            if (follower.m_pBackupTransformParent)
                follower.FollowerTransform?.SetParent(follower.m_pBackupTransformParent);
            (follower.m_pFollowTargetObj, follower.m_BindSlotTransform, follower.m_LastBindSlot) = (null, null, "");
        }
    }

    /// <summary>Whoever comes later follows, or is followed, from then on.</summary>
    private bool Find(CutsceneTrack track, in FrameData frame)
    {
        var clip = frame.clip.Cast<CutsceneGroupBindObjectFollowTargetClip>()!;
        // The two are sought separately: the follower's starting pose is recorded even while no
        // target is there, but true needs both.
        if (!CutsceneUtil.IsThere(m_pFollowTargetObj))
            m_pFollowTargetObj = track.GetPlayable()?.FindActor(clip.followGroup);
        if (!CutsceneUtil.IsThere(m_pFollowerObj))
        {
            m_pFollowerObj = track.GetActor();
            if (m_pFollowerObj is null)
                return false;
            // Comes before his parent is read: if another clip moved him from P to S, reading
            // first would record S as his own parent.
            ComeDown(track);
            CutsceneObjectUtil.GetParamPosition(m_pFollowerObj, ref m_FollowerPos);
            CutsceneObjectUtil.GetParamQuaternion(m_pFollowerObj, ref followerRot);
            // Null when the clip doesn't hang him or he has no parent. Each change of parent tests
            // this first, so he then stays where he is in the hierarchy.
            m_pBackupTransformParent = clip.setAsBindSlotChild ? FollowerTransform?.Parent : null;
        }
        return m_pFollowTargetObj is not null;
    }

    /// <summary>
    /// Tries the slot's transform, then a matrix that the actor gives for the slot's name, then the
    /// actor's own pose, so a missing slot still leaves a goal.
    /// </summary>
    private (Vector3 Position, Quaternion Rotation) Goal(CutsceneGroupBindObjectFollowTargetClip clip)
    {
        var (position, rotation) = (Vector3.Zero, Quaternion.Identity);
        if (!string.IsNullOrEmpty(clip.followBindSlot))
        {
            FindSlot(clip);
            if (m_BindSlotTransform)
                return (m_BindSlotTransform.Position, m_BindSlotTransform.Rotation);
            var matrix = Matrix4x4.Identity;
            if (CutsceneObjectUtil.GetParamBindSlotMatrix(m_pFollowTargetObj, clip.followBindSlot, ref matrix))
                return (matrix.Position, matrix.Rotation);
        }
        CutsceneObjectUtil.GetParamPosition(m_pFollowTargetObj, ref position);
        CutsceneObjectUtil.GetParamQuaternion(m_pFollowTargetObj, ref rotation);
        return (position, rotation);
    }

    private void FindSlot(CutsceneGroupBindObjectFollowTargetClip clip)
    {
        // A search that found nothing counts as done, too: null passes this test, so the same name
        // isn't searched for on every frame. A destroyed slot is looked for again.
        if (clip.followBindSlot == m_LastBindSlot && m_BindSlotTransform is not { IsDestroyed: true })
            return;
        if (m_pFollowTargetObj?.GetUniyTransform() is not { IsDestroyed: false } target)
            return;
        // Noted after the target's transform is known; else a target that has none yet would count
        // as searched.
        m_LastBindSlot = clip.followBindSlot;
        m_BindSlotTransform = target.Find(clip.followBindSlot);
        if (m_BindSlotTransform && m_pBackupTransformParent)
            FollowerTransform?.SetParent(m_BindSlotTransform.Parent);
    }

    /// <summary>An earlier clip may still keep him hanging somewhere; that is not where he belongs.</summary>
    private void ComeDown(CutsceneTrack track)
    {
        foreach (var (driver, _, _) in track.GetCacheTrackDriversByType(typeof(CutsceneGroupBindObjectFollowTargetDriver)) ?? [])
        {
            // HangBack also clears the other driver's stored parent, so its OnDestroy can't pull
            // him away from this clip's slot later.
            if (driver is CutsceneGroupBindObjectFollowTargetDriver earlier && driver != this && Equals(earlier.m_pFollowerObj, m_pFollowerObj))
                earlier.HangBack();
        }
    }

    /// <summary>Under his old parent again, where he stands now.</summary>
    private void HangBack()
    {
        if (m_pBackupTransformParent)
            FollowerTransform?.SetParent(m_pBackupTransformParent);
        m_pBackupTransformParent = null;
    }
}
