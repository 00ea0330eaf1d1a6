using System.Collections.Generic;
using System.Linq;
using Brimhold.Engine;
using Brimhold.Toolkit.Render;

namespace Brimhold.Toolkit.Effects;

/// <summary>Tints everything below its object, as animation clips or scripts change the colour, and makes it translucent.</summary>
public class WeaponMatAnimation : Behaviour
{
    public Color col = Color.White;

    private readonly List<Renderer> _renderList = [];

    /// <summary>Looks for the parts anew. Their materials become translucent for all that wear them, and still cast shadows.</summary>
    public void ReCalc()
    {
        GameObject.GetComponentsInChildren(false, _renderList);
        foreach (var renderer in _renderList)
        {
            if (renderer.SharedMaterial is not { IsDestroyed: false } material)
                continue;
            material.SetFloat("_Surface", 1);
            material.SetFloat("_Blend", 0);
            material.SetFloat("_AlphaClip", 0);
            material.DisableKeyword("_ALPHATEST_ON");
            material.SetPassEnabled("ShadowCaster", true);
        }
    }

    protected override void LateUpdate()
    {
        if (_renderList.Count == 0)
            ReCalc();
        foreach (var renderer in _renderList)
            MaterialParamKit.SetObjectVectorParam(renderer, "_Color", col);
    }

    protected override void OnDisable() => _renderList.Clear();
}

/// <summary>
/// Lets weapons be seen in the scene's colour space while they are shown. Several may share a material: the first notes how it was, and
/// the last one puts it back.
/// </summary>
public class WeaponMatGammaChange : Behaviour
{
    private const string Keyword = "_UI_GAMMA_SPACE_ON", Value = "_UIGammaSpaceOn", WeaponShader = "EN/Weapon";

    /// <summary>Whether the keyword was on, and how many change the material now. Each takes itself out when it is switched off.</summary>
    private static readonly Dictionary<Material, (bool WasOn, int Users)> m_properties = [];

    public List<Material?> m_matList = [];

    private readonly List<Material> changed = [];

    /// <summary>For authors: lists the materials of all weapons below the object.</summary>
    public void Collect() => m_matList =
        [.. GetComponentsInChildren<Renderer>().SelectMany(r => r.SharedMaterials).Where(m => m?.Shader?.Name == WeaponShader).Distinct()];

    protected override void OnEnable()
    {
        foreach (var material in m_matList)
        {
            if (!material || changed.Contains(material))
                continue;
            changed.Add(material);
            var (wasOn, users) = m_properties.GetValueOrDefault(material, (material.IsKeywordEnabled(Keyword), 0));
            m_properties[material] = (wasOn, users + 1);
            Switch(material, false);
        }
    }

    protected override void OnDisable()
    {
        foreach (var material in changed)
        {
            var (wasOn, users) = m_properties[material];
            if (users > 1)
            {
                m_properties[material] = (wasOn, users - 1);
                continue;
            }
            m_properties.Remove(material);
            if (material)
                Switch(material, wasOn);
        }
        changed.Clear();
    }

    private static void Switch(Material material, bool isOn)
    {
        if (isOn)
            material.EnableKeyword(Keyword);
        else
            material.DisableKeyword(Keyword);
        material.SetFloat(Value, isOn ? 1 : 0);
    }
}
