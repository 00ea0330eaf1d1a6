using Brimhold.Engine;
using Framework.AT.Runtime;

namespace Brimhold.Game.Cutscene;

/// <summary>Puts an object into the scene, which is then an actor of the track's group.</summary>
public class CutsceneInstancePrefabClip : ABaseClip
{
    public const ushort TypeId = 13;

    /// <summary>By which the cutscene knows it. Of two with one number only the later one can be led.</summary>
    public int objId;
    [NamesAsset] public string prefabName = "";
    /// <summary>In the world, like the angles, which are degrees.</summary>
    public Vector3 position;
    public Vector3 eulerAngle;
    public Vector3 scale = Vector3.One;
    public bool asyncLoad = true;

    public override ushort GetIdType() => TypeId;

    public override ACutsceneDriver CreateDriver() => new CutsceneInstanceDriver();
}

public class CutsceneInstanceDriver : AInstanceDriver
{
    private Animator? m_pAnimator;

    public override Animator? GetAnimator()
    {
        if (!m_pAnimator && m_Instance.Object is { IsDestroyed: false } instance)
            m_pAnimator = instance.GetComponentInChildren<Animator>();
        return m_pAnimator;
    }

    public override bool OnClipEnter(CutsceneTrack track, in FrameData frame)
    {
        if (frame.clip.Cast<CutsceneInstancePrefabClip>() is not { prefabName: { Length: > 0 } prefab } clip)
            return false;
        GiveBack();
        m_Instance.Ask(this, prefab, clip.asyncLoad, () => m_Instance.Place(null, clip.position, clip.eulerAngle, clip.scale));
        track.BindTrackData(new ObjId(clip.objId, 0), this, false);
        return true;
    }

    private protected override void GiveBack()
    {
        base.GiveBack();
        m_pAnimator = null;
    }
}
