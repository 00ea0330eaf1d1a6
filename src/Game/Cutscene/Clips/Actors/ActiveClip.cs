/*
 * Switches the scene objects of a track's actors on while a clip is framing, and off otherwise. A
 * clip's driver hides them when the clip is created, then sets isShowing and calls Show at every
 * update. Drivers on one track read each other's isShowing, so that a clip which is over doesn't
 * hide an actor whom another still shows.
 */
using System.Collections.Generic;

namespace Brimhold.Game.Cutscene;

/// <summary>The track's actors are seen while it lasts, or another one for them, and at no other time of the cutscene.</summary>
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
    private bool isShowing;

    public override bool OnCreateClip(CutsceneTrack track, IBaseClip clip)
    {
        Show(track, false);
        return true;
    }

    public override bool OnUpdateClip(CutsceneTrack track, in FrameData frame)
    {
        isShowing = frame.clipStatus == EDriverStatus.Framing;
        Show(track, isShowing);
        return false;
    }

    public override void OnDestroy()
    {
        ListPool<ICutsceneObject>.Release(m_vObjects);
        (m_vObjects, isShowing) = (null, false);
    }

    private void Show(CutsceneTrack track, bool bShow)
    {
        // Asked again just while nobody is found; once the list holds someone, it is kept until
        // OnDestroy.
        if (m_vObjects is not { Count: > 0 })
            track.FindActors(ref m_vObjects);
        if (m_vObjects is null)
            return;
        foreach (var actor in m_vObjects)
        {
            // Hiding needs the other drivers' consent, showing doesn't: when clip A ends while B
            // still frames the same actor, he stays active.
            if (actor.GetUniyObject() is { IsDestroyed: false } sceneObject && sceneObject.ActiveSelf != bShow && (bShow || !IsShownElsewhere(track, actor)))
                sceneObject.SetActive(bShow);
        }
    }

    private bool IsShownElsewhere(CutsceneTrack track, ICutsceneObject actor)
    {
        foreach (var (driver, _, _) in track.GetCacheTrackDriversByType(typeof(ActiveDriver)) ?? [])
        {
            if (driver is ActiveDriver { isShowing: true } other && other != this && other.m_vObjects?.Contains(actor) == true)
                return true;
        }
        return false;
    }
}
