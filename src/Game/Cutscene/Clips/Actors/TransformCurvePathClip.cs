/*
 * Moves, turns and scales an actor along a PathCurve, and puts him back afterwards if the frame
 * allows it. Entering drops the old state, binds the actor and loads the points; each frame binds
 * anew if he is gone, evaluates the curve and places him; leaving ends the hold, restores him and
 * gives up the curve's list and the transform. Drivers on one track that lead the same actor hand
 * on the state he had before the first of them, so that the last to leave can restore it.
 */
using Brimhold.Engine;

namespace Brimhold.Game.Cutscene;

/// <summary>Leads the actor evenly along a curved way.</summary>
public class TransformCurvePathClip : ABaseClip
{
    public const ushort TypeId = 8;

    /// <summary>He looks where he goes, not as the points say.</summary>
    public bool pathForward = true;
    public bool scaleToggle = true;
    public bool rotToggle = true;
    public bool posToggle = true;
    /// <summary>He goes on the ground, whatever height the way has.</summary>
    public bool terrianHeight;
    public PathPoint[]? pathPoints;

    public override ushort GetIdType() => TypeId;

    public override ACutsceneDriver CreateDriver() => new TransformCurvePathDriver();
}

public class TransformCurvePathDriver : ACutsceneDriver
{
    private ICutsceneObject? m_pHoldObject;
    private Transform? m_pTransform;
    /// <summary>null where the actor didn't tell.</summary>
    private Vector3? m_OrigPos, m_OrigScale;
    private Quaternion? m_OrigRot;
    /// <summary>
    /// A mutable struct that owns a pooled list: call it on this field, since a copy would share
    /// the list and miss later changes.
    /// </summary>
    private PathCurve m_pCurve;
    /// <summary>It leads him now, and puts him back afterwards.</summary>
    private bool isBorrowing;

    public override bool OnClipEnter(CutsceneTrack track, in FrameData frame)
    {
        Forget();
        CheckBindObj(track, frame);
        m_pCurve.Set(frame.clip.Cast<TransformCurvePathClip>()!.pathPoints);
        return true;
    }

    public override bool OnFrameClip(CutsceneTrack track, in FrameData frame)
    {
        var clip = frame.clip.Cast<TransformCurvePathClip>()!;
        var point = PathCurve.Point.DEF;
        // Binding is tried on each frame, so an actor who appears only after the clip has begun is
        // still led. Without him or without points the frame passes and nothing is moved.
        if (!CheckBindObj(track, frame) || !m_pCurve.Evaluate(frame.Progress(), ref point, clip.pathForward))
            return true;
        CutsceneObjectUtil.SetParamHold(m_pHoldObject, true);
        // null leaves that part of him alone. A way without direction, as between two equal points
        // without tangents, thus keeps his present rotation.
        Place(clip.posToggle ? point.position : null, clip.rotToggle && point.useRot ? point.rot : null, clip.scaleToggle ? point.scale : null);
        if (clip.terrianHeight)
            CutsceneObjectUtil.SetParamTerrainHeightCheck(m_pHoldObject);
        return true;
    }

    public override bool OnClipLeave(CutsceneTrack track, in FrameData frame)
    {
        // The track's actor may have changed since binding, so the hold is ended on both.
        CutsceneObjectUtil.SetParamHold(track.GetActor(), false);
        CutsceneObjectUtil.SetParamHold(m_pHoldObject, false);
        // Another one that still leads him puts him back.
        if (frame.CanRestore() && m_pHoldObject is not null && FindOther(track) is null)
            Place(m_OrigPos, m_OrigRot, m_OrigScale);
        // From here on FindOther no longer finds this driver, so another that leaves later does
        // the restoring.
        isBorrowing = false;
        m_pCurve.Dispose();
        ControllerRefUtil.UnControll(m_pTransform);
        // Cleared so that Forget, on the next entry or in OnDestroy, doesn't give up the same
        // control a second time.
        m_pTransform = null;
        return true;
    }

    public override void OnDestroy()
    {
        m_pCurve.Dispose();
        Forget();
    }

    private bool CheckBindObj(CutsceneTrack track, in FrameData frame)
    {
        // While he is there the state first read stays; reading it again would take a place on the
        // way for the original one.
        if (CutsceneUtil.IsThere(m_pHoldObject))
            return true;
        Forget();
        m_pHoldObject = track.GetActor();
        if (m_pHoldObject is null)
            return false;
        CutsceneObjectUtil.SetParamHold(m_pHoldObject, true);
        var (position, rotation, scale) = (Vector3.Zero, Quaternion.Identity, Vector3.One);
        m_OrigPos = CutsceneObjectUtil.GetParamPosition(m_pHoldObject, ref position) ? position : null;
        m_OrigRot = CutsceneObjectUtil.GetParamQuaternion(m_pHoldObject, ref rotation) ? rotation : null;
        m_OrigScale = CutsceneObjectUtil.GetParamScale(m_pHoldObject, ref scale) ? scale : null;
        // A living scene object knows its real state, which replaces what the actor told.
        if (m_pHoldObject.GetUniyObject() is { IsDestroyed: false } sceneObject)
        {
            m_pTransform = sceneObject.Transform;
            (m_OrigPos, m_OrigRot, m_OrigScale) = (m_pTransform.Position, m_pTransform.Rotation, m_pTransform.LocalScale);
            ControllerRefUtil.Controll(m_pTransform);
        }
        // The other driver has already moved him, so its originals count. If he stood at x = 0 and
        // has been led to x = 5, this driver keeps 0 too.
        if (FindOther(track) is { } other)
            (m_OrigPos, m_OrigRot, m_OrigScale) = (other.m_OrigPos, other.m_OrigRot, other.m_OrigScale);
        isBorrowing = frame.CanRestore();
        return true;
    }

    private TransformCurvePathDriver? FindOther(CutsceneTrack track)
    {
        foreach (var (driver, _, _) in track.GetCacheTrackDriversByType(typeof(TransformCurvePathDriver)) ?? [])
        {
            if (driver is TransformCurvePathDriver { isBorrowing: true } other && other != this && Equals(other.m_pHoldObject, m_pHoldObject))
                return other;
        }
        return null;
    }

    /// <summary>
    /// Moves the object that the actor has now, for the one he had before may be another's, and tells him, who may know nothing of it or have
    /// a place of his own.
    /// </summary>
    private void Place(Vector3? position, Quaternion? rotation, Vector3? scale)
    {
        var transform = m_pHoldObject?.GetUniyObject() is { IsDestroyed: false } sceneObject ? sceneObject.Transform : null;
        if (position is { } place)
        {
            transform?.Position = place;
            CutsceneObjectUtil.SetParamPosition(m_pHoldObject, place);
        }
        if (rotation is { } turn)
        {
            transform?.Rotation = turn;
            CutsceneObjectUtil.SetParamQuaternion(m_pHoldObject, turn);
        }
        if (scale is { } size)
        {
            transform?.LocalScale = size;
            CutsceneObjectUtil.SetParamScale(m_pHoldObject, size);
        }
    }

    private void Forget()
    {
        ControllerRefUtil.UnControll(m_pTransform);
        (m_pHoldObject, m_pTransform, isBorrowing) = (null, null, false);
    }
}
