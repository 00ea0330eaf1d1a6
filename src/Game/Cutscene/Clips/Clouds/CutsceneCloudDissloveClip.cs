/*
 * Drives the ClusterCloudEffect on the track's actor through the clip's time. CheckObject finds
 * the actor and its effect, holds the actor's parameters and switches dissolving on; Lead then
 * hands over the time and the clip's settings. Entering and every unpaused frame go through
 * CheckObject, so an actor that comes late, or takes the place of one that is gone, is picked up.
 * Leaving the clip and Release both end the hold.
 */
using Brimhold.Engine;
using Brimhold.Game.WorldMap;

namespace Brimhold.Game.Cutscene;

/// <summary>Dissolves the clouds of the track's actor, one after the other.</summary>
public class CutsceneCloudDissloveClip : ABaseClip
{
    public const ushort TypeId = 1005;

    /// <summary>Seconds from one cloud to the next.</summary>
    public float dissloveGap = 0.1f;
    /// <summary>How far a cloud turns meanwhile.</summary>
    public Curve? dissloveRoateCurve;
    public Vector3 dissloveDirection = Vector3.Forward;
    /// <summary>The nearest ones begin.</summary>
    public Vector3 eyePosition;

    public override ushort GetIdType() => TypeId;

    public override ACutsceneDriver CreateDriver() => new CutsceneCloudDissloveDriver();
}

public class CutsceneCloudDissloveDriver : ACutsceneDriver
{
    private ICutsceneObject? m_pObject;
    private ClusterCloudEffect? m_ClusterEffect;

    public override bool OnClipEnter(CutsceneTrack track, in FrameData frame)
    {
        // Leaving keeps both references, so they are dropped here. Otherwise CheckObject would
        // find the old actor still there, return at once and not switch dissolving on again.
        Release();
        CheckObject(track, frame);
        return true;
    }

    public override bool OnFrameClip(CutsceneTrack track, in FrameData frame)
    {
        if (frame.eStatus == EPlayableStatus.Pause)
            return true;
        CheckObject(track, frame);
        Lead(frame);
        return true;
    }

    public override bool OnClipLeave(CutsceneTrack track, in FrameData frame)
    {
        // When neither condition holds, dissolving stays switched on after the clip; the hold
        // below ends either way.
        if (m_ClusterEffect && (frame.CanRestore() || frame.IsOvered()))
            m_ClusterEffect.EnableDisslove(false);
        CutsceneObjectUtil.SetParamHold(m_pObject, false);
        return true;
    }

    public override void OnDestroy() => Release();

    private void CheckObject(CutsceneTrack track, in FrameData frame)
    {
        // While the actor is there nothing is looked up again: one found without a
        // ClusterCloudEffect is left alone until it is gone or the clip is entered anew.
        if (CutsceneUtil.IsThere(m_pObject))
            return;
        m_pObject = track.GetActor();
        CutsceneObjectUtil.SetParamHold(m_pObject, true);
        m_ClusterEffect = m_pObject?.GetUniyObject() is { IsDestroyed: false } sceneObject ? sceneObject.GetComponent<ClusterCloudEffect>() : null;
        if (!m_ClusterEffect)
            return;
        m_ClusterEffect.EnableDisslove(true);
        // On entering, nothing else calls Lead. Without this the effect would be on, but without
        // this clip's time and settings, until the first unpaused frame.
        Lead(frame);
    }

    private void Lead(in FrameData frame)
    {
        if (!m_ClusterEffect)
            return;
        var clip = frame.clip.Cast<CutsceneCloudDissloveClip>()!;
        m_ClusterEffect.SetDissloveTime(frame.subTime);
        m_ClusterEffect.SetDissloveParam(clip.dissloveGap, clip.GetDuration(), clip.eyePosition, clip.dissloveDirection, clip.dissloveRoateCurve, false);
    }

    private void Release()
    {
        CutsceneObjectUtil.SetParamHold(m_pObject, false);
        (m_pObject, m_ClusterEffect) = (null, null);
    }
}
