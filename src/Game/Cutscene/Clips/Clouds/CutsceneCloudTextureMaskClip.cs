using Brimhold.Engine;
using Brimhold.Game.WorldMap;

namespace Brimhold.Game.Cutscene;

/// <summary>Opens the clouds over a region whose shape a picture shows.</summary>
public class CutsceneCloudTextureMaskClip : ACloudMaskClip
{
    public const ushort TypeId = 1004;

    /// <summary>The picture's name.</summary>
    public string maskTexture = "";
    public EMaskChannel maskChanel;
    /// <summary>Size of the picture; 1 reaches to the largest radius.</summary>
    public float maskFactor = 0.45f;
    /// <summary>In the world, or from the actor.</summary>
    public Vector3 applayWorld;
    /// <summary>How far it opens in the end; 0 for not at all.</summary>
    public float applayRadius;
    /// <summary>Width of the soft edge.</summary>
    public float fadeRadius = 100;
    /// <summary>How far it has opened, over the clip from 0 to 1; even without one.</summary>
    public Curve? speedCurve;
    /// <summary>It moves with the track's actor.</summary>
    public bool bFollow;
    /// <summary>The picture grows with the opening.</summary>
    public bool bExpand;

    public override ushort GetIdType() => TypeId;

    public override ACutsceneDriver CreateDriver() => new CutsceneCloudTextureMaskDriver();
}

public class CutsceneCloudTextureMaskDriver : ACloudMaskDriver
{
    private Texture? m_pRegionMask;
    private string m_curRegionMaskName = "";

    public override bool OnCreateClip(CutsceneTrack track, IBaseClip clip)
    {
        var mask = (CutsceneCloudTextureMaskClip)clip;
        if (!string.IsNullOrEmpty(mask.cloudMaskName))
            CheckLoadMaskTexture(mask.maskTexture ?? "");
        return true;
    }

    public override void OnDestroy()
    {
        UnloadAsset(m_pRegionMask);
        (m_pRegionMask, m_curRegionMaskName) = (null, "");
    }

    private protected override bool Draw(CutsceneTrack track, in FrameData frame)
    {
        var clip = frame.clip.Cast<CutsceneCloudTextureMaskClip>()!;
        // Another cutscene that has shown it, too, unloads it at its end.
        if (m_pRegionMask is { IsDestroyed: true })
            CheckLoadMaskTexture(m_curRegionMaskName);
        if (clip.applayRadius <= 0 || !m_pRegionMask)
            return false;
        var position = Vector3.Zero;
        if (clip.bFollow)
        {
            if (track.GetActor() is not { } actor)
                return false;
            CutsceneObjectUtil.GetParamPosition(actor, ref position);
        }
        var radius = clip.applayRadius * CutsceneUtil.Along(clip.speedCurve, Maths.Clamp01(frame.Progress()));
        WorldMaskManager.UpdateMaskTexture(
            clip.cloudMaskName, m_pRegionMask, clip.maskChanel, clip.maskFactor, position + clip.applayWorld, Vector3.Forward,
            radius, clip.applayRadius, clip.fadeRadius, clip.bAdditive, clip.bExpand);
        return true;
    }

    private void CheckLoadMaskTexture(string name)
    {
        if (m_pRegionMask && name == m_curRegionMaskName)
            return;
        UnloadAsset(m_pRegionMask);
        (m_pRegionMask, m_curRegionMaskName) = (null, name);
        LoadAsset(name, asset =>
        {
            if (name == m_curRegionMaskName)
                m_pRegionMask = asset as Texture;
        }, false);
    }
}
