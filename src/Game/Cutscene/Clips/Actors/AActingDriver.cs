using System.Collections.Generic;

namespace Brimhold.Game.Cutscene;

/// <summary>Has the track's actors act, each as soon as he is there. They do nothing of their own meanwhile.</summary>
public abstract class AActingDriver : ACutsceneDriver
{
    private protected List<ICutsceneObject>? m_vObjects;

    public override bool OnClipLeave(CutsceneTrack track, in FrameData frame)
    {
        foreach (var actor in m_vObjects ?? [])
            CutsceneObjectUtil.SetParamHold(actor, false);
        OnDestroy();
        return true;
    }

    public override void OnDestroy()
    {
        ListPool<ICutsceneObject>.Release(m_vObjects);
        m_vObjects = null;
    }

    /// <returns>Whether anybody is there.</returns>
    private protected bool CheckObjects(CutsceneTrack track)
    {
        if (m_vObjects is not { Count: > 0 })
            track.FindActors(ref m_vObjects);
        return m_vObjects is { Count: > 0 };
    }
}
