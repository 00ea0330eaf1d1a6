using Brimhold.Engine;

namespace Brimhold.Game.Cutscene;

/// <summary>
/// Something flies from the track's actor to that of another group. One effect shows where it begins, and another one where it ends, as
/// soon as the clip is over. Both stand on slots; without one they have their bare place in the world.
/// </summary>
public class ProjecitleClip : ABaseClip
{
    public const ushort TypeId = 20;

    [NamesAsset] public string startPrefab = "";
    /// <summary>The path of the slot below the actor. He himself takes the place of one that he doesn't have.</summary>
    public string startBindSlot = "";
    /// <summary>As seen from the slot, like the rotation, which is in degrees.</summary>
    public Vector3 startPosition;
    public Vector3 startRotate;
    public Vector3 startScale = Vector3.One;
    /// <summary>Draws the way's beginning that way.</summary>
    public Vector3 startTan;

    /// <summary>What flies.</summary>
    [NamesAsset] public string luanchingPrefab = "";
    /// <summary>How far it turns in each frame, over the clip, in degrees.</summary>
    public Curve? launchRotate;
    /// <summary>How large it is, over the clip.</summary>
    public Curve? launchScale;

    [NamesAsset] public string endPrefab = "";
    /// <inheritdoc cref="startBindSlot"/>
    public string endBindSlot = "";
    /// <inheritdoc cref="startPosition"/>
    public Vector3 endPosition;
    public Vector3 endRotate;
    public Vector3 endScale = Vector3.One;
    /// <summary>Draws the way's end from there.</summary>
    public Vector3 endTan;

    public ushort targetGroup;
    public bool asyncLoad = true;

    public override ushort GetIdType() => TypeId;

    public override ACutsceneDriver CreateDriver() => new ProjecitleDriver();
}

public class ProjecitleDriver : ACutsceneDriver
{
    private readonly BorrowedInstance m_StartInstance = new(), m_LaunchInstance = new(), m_EndInstance = new();
    private Transform? m_StartBindTrans, m_EndBindTrans;
    private bool hasHit;
    /// <summary>How much of the way is done, from 0 to 1.</summary>
    private float flown;

    public override bool OnClipEnter(CutsceneTrack track, in FrameData frame)
    {
        var clip = frame.clip.Cast<ProjecitleClip>()!;
        (hasHit, flown) = (false, 0);
        // Tells when there is no such group.
        track.GetPlayable()?.GetBindLastCutsceneObject(clip.targetGroup);
        if (clip.startBindSlot is { Length: > 0 } && CutsceneUtil.FindSlot(track, clip.startBindSlot, this) is null)
            EngineLog.Warn("ParticleClip: No bind objects found for particle effect.");
        FindSlots(track, clip);
        m_StartInstance.Ask(this, clip.startPrefab, clip.asyncLoad, () => PlaceStart(clip));
        m_LaunchInstance.Ask(this, clip.luanchingPrefab, clip.asyncLoad, () => Fly(track, clip, FindSlots(track, clip)));
        m_EndInstance.Ask(this, clip.endPrefab, clip.asyncLoad, () =>
        {
            if (hasHit)
                ShowEnd(clip);
            else
                m_EndInstance.Place(m_EndBindTrans, default, default, default);
        });
        return true;
    }

    public override bool OnFrameClip(CutsceneTrack track, in FrameData frame)
    {
        var clip = frame.clip.Cast<ProjecitleClip>()!;
        var target = FindSlots(track, clip);
        PlaceStart(clip);
        flown = frame.Progress();
        Fly(track, clip, target);
        if (clip.launchRotate is { KeyCount: > 0 } turn && frame.eStatus == EPlayableStatus.Start)
            m_LaunchInstance.Transform?.Rotate(Vector3.Up, turn.Evaluate(flown));
        return true;
    }

    public override bool OnClipLeave(CutsceneTrack track, in FrameData frame)
    {
        hasHit = !frame.IsLeaveIn();
        if (hasHit)
            ShowEnd(frame.clip.Cast<ProjecitleClip>()!);
        if (frame.CanRestore() || frame.IsLeaveIn())
        {
            m_StartInstance.GiveBack();
            m_LaunchInstance.GiveBack();
        }
        return true;
    }

    public override void OnDestroy()
    {
        m_StartInstance.GiveBack();
        m_LaunchInstance.GiveBack();
        m_EndInstance.GiveBack();
        (m_StartBindTrans, m_EndBindTrans) = (null, null);
    }

    private static Vector3 PlaceOf(Transform? slot, ICutsceneObject? actor)
    {
        var place = slot ? slot.Position : default;
        if (!slot)
            CutsceneObjectUtil.GetParamPosition(actor, ref place);
        return place;
    }

    /// <returns>At whom it flies.</returns>
    private ICutsceneObject? FindSlots(CutsceneTrack track, ProjecitleClip clip)
    {
        if (!m_StartBindTrans && !string.IsNullOrEmpty(clip.startBindSlot))
            m_StartBindTrans = CutsceneUtil.FindSlot(track, clip.startBindSlot, this);
        var target = track.GetPlayable()?.FindActor(clip.targetGroup);
        if (!m_EndBindTrans && !string.IsNullOrEmpty(clip.endBindSlot))
            m_EndBindTrans = CutsceneUtil.FindSlot(target, clip.endBindSlot);
        return target;
    }

    private void Fly(CutsceneTrack track, ProjecitleClip clip, ICutsceneObject? target)
    {
        if (m_LaunchInstance.Transform is not { } flying)
            return;
        var start = clip.startPosition + PlaceOf(m_StartBindTrans, track.GetActor());
        var end = clip.endPosition + PlaceOf(m_EndBindTrans, target);
        flying.LocalPosition = CutsceneUtil.Bezier(start, start + clip.startTan, end + clip.endTan, end, flown);
        if (clip.launchScale is { KeyCount: > 0 } size)
            flying.LocalScale = Vector3.One * size.Evaluate(flown);
    }

    private void PlaceStart(ProjecitleClip clip) => m_StartInstance.Place(m_StartBindTrans, clip.startPosition, clip.startRotate, clip.startScale);

    /// <summary>Until now it had no size. It begins with the hit.</summary>
    private void ShowEnd(ProjecitleClip clip)
    {
        m_EndInstance.Place(m_EndBindTrans, clip.endPosition, clip.endRotate, clip.endScale);
        m_EndInstance.Restart();
    }
}
