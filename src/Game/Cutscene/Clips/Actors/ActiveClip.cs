using System.Collections.Generic;

namespace Brimhold.Game.Cutscene;

/// <summary>The track's actors are seen while it lasts, and at no other time of the cutscene.</summary>
public struct ActiveClip : IValueClip
{
    public const ushort TypeId = 7;

    public BaseClipProp baseProp;

    public readonly BaseClipProp BaseProp => baseProp;

    public readonly ushort GetIdType() => TypeId;

    public readonly ACutsceneDriver CreateDriver() => new ActiveDriver();
}

public class ActiveDriver : ACutsceneDriver
{
    private List<ICutsceneObject>? m_vObjects;

    public override bool OnCreateClip(CutsceneTrack track, IBaseClip clip)
    {
        Show(track, false);
        return true;
    }

    public override bool OnUpdateClip(CutsceneTrack track, in FrameData frame)
    {
        Show(track, frame.clipStatus == EDriverStatus.Framing);
        return false;
    }

    public override void OnDestroy()
    {
        ListPool<ICutsceneObject>.Release(m_vObjects);
        m_vObjects = null;
    }

    private void Show(CutsceneTrack track, bool bShow)
    {
        if (m_vObjects is not { Count: > 0 })
            track.FindActors(ref m_vObjects);
        if (m_vObjects is null)
            return;
        foreach (var actor in m_vObjects)
        {
            if (actor.GetUniyObject() is { IsDestroyed: false } sceneObject)
                sceneObject.SetActive(bShow);
        }
    }
}
