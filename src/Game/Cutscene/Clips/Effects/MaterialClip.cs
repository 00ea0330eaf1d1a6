using Brimhold.Engine;

namespace Brimhold.Game.Cutscene;

/// <summary>
/// Leads one property of the actor's material from one value to another, for all who wear the material. What it has reached stays, also
/// after the cutscene.
/// </summary>
public class MaterialClip : ABaseClip
{
    public const ushort TypeId = 19;

    public string propName = "_Color";
    /// <summary>For the authors: the shader knows it.</summary>
    public PropertyKind propType = PropertyKind.Vector;
    /// <summary>A number is the x of it.</summary>
    public Vector4 propValue = new(1, 1, 1, 1);
    public Vector4 toPropValue = new(1, 1, 1, 1);
    /// <summary>For a property that is a picture.</summary>
    public string textureName = "";
    /// <summary>How much of the change is done, over the clip from 0 to 1; even without one.</summary>
    public Curve? propCurve;

    public override ushort GetIdType() => TypeId;

    public override ACutsceneDriver CreateDriver() => new MaterialDriver();
}

public class MaterialDriver : ACutsceneDriver
{
    private Material? m_pMaterial;
    private Texture? m_pTexture;
    private string m_curTextureName = "";

    public override bool OnClipEnter(CutsceneTrack track, in FrameData frame)
    {
        CheckMaterial(track);
        // One that wasn't there may have come meanwhile.
        if (!m_pTexture)
            m_curTextureName = "";
        return true;
    }

    public override bool OnFrameClip(CutsceneTrack track, in FrameData frame)
    {
        var clip = frame.clip.Cast<MaterialClip>()!;
        if (frame.eStatus == EPlayableStatus.Pause || !CheckMaterial(track) || string.IsNullOrEmpty(clip.propName))
            return true;
        var by = Maths.Clamp01(CutsceneUtil.Along(clip.propCurve, Maths.Clamp01(frame.Progress())));
        var id = Shader.PropertyId(clip.propName);
        var value = clip.propValue + (clip.toPropValue - clip.propValue) * by;
        switch (m_pMaterial!.Shader?.Property(id)?.Kind)
        {
            case PropertyKind.Color:
                m_pMaterial.SetColor(id, new Color(value.x, value.y, value.z, value.w));
                break;
            case PropertyKind.Vector:
                m_pMaterial.SetVector(id, value);
                break;
            case PropertyKind.Float or PropertyKind.Range:
                m_pMaterial.SetFloat(id, value.x);
                break;
            case PropertyKind.Texture when clip.textureName is { Length: > 0 } name:
                if (name != m_curTextureName)
                    Load(name);
                if (m_pTexture)
                    m_pMaterial.SetTexture(id, m_pTexture);
                break;
        }
        return true;
    }

    public override bool OnClipLeave(CutsceneTrack track, in FrameData frame)
    {
        if (frame.CanRestore() || frame.IsOvered())
            m_pMaterial = null;
        return true;
    }

    public override void OnDestroy() => m_pMaterial = null;

    /// <summary>It is never unloaded: the material goes on showing it.</summary>
    private void Load(string name)
    {
        (m_curTextureName, m_pTexture) = (name, null);
        LoadAsset(name, asset =>
        {
            if (name == m_curTextureName)
                m_pTexture = asset as Texture;
        }, false);
    }

    private bool CheckMaterial(CutsceneTrack track)
    {
        if (!m_pMaterial && track.GetActor()?.GetUniyObject() is { IsDestroyed: false } actor)
            m_pMaterial = (actor.GetComponent<Renderer>() ?? actor.GetComponentInChildren<Renderer>(true))?.SharedMaterial;
        return m_pMaterial;
    }
}
