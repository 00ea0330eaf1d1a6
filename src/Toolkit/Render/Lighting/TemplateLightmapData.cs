using System;
using System.Collections.Generic;
using Brimhold.Engine;
using Brimhold.Toolkit.Crowds;
using Quarn.Runtime.Collections;

namespace Brimhold.Toolkit.Render;

/// <summary>
/// The light that was baked for a template. When the template comes into a scene, its lightmaps join the scene's, each once, and its
/// renderers are pointed at them. Parts of a composite are lit when they have arrived.
/// </summary>
public class TemplateLightmapData : Behaviour
{
    /// <summary>Of a template that is whole from the start. The lightmap's number is that within <see cref="m_Lightmaps"/>.</summary>
    public RendererInfo[] m_RendererInfo = [];

    public Texture2D?[] m_Lightmaps = [];

    /// <summary>Of a composite, by the part's path; renderers below a part have their names behind it.</summary>
    public RendererInfoDictionary m_unionPrefabRendererInfo = [];

    public LightProbes? m_lightProbes;

    /// <summary>Where the template's lightmaps begin among the scene's; -1: they aren't there.</summary>
    [NotStored] public int m_lightmapOffsetIndex = -1;

    private UnionPrefab? Composite => GetComponent<UnionPrefab>();

    public static void ApplyRendererInfo(RendererInfo[] infos, int offset)
    {
        foreach (var info in infos)
            Light(info.renderer, info, offset + info.lightmapIndex);
    }

    /// <summary>Lights the parts of the composite that are there.</summary>
    public void ApplyLightmapData()
    {
        var places = Merge();
        foreach (var item in Composite?.unionItems ?? [])
        {
            if (!item.IsLoad || !item.parent || !m_unionPrefabRendererInfo.TryGetValue(item.nodePath, out var info))
                continue;
            var name = item.nodePath[(item.nodePath.LastIndexOf('/') + 1)..];
            if ((uint)info.lightmapIndex < (uint)places.Length)
                Light(item.parent.Transform.Find(name)?.GetComponent<Renderer>(), info, places[info.lightmapIndex]);
        }
    }

    /// <summary>To be called when the scene's lightmaps have changed.</summary>
    public void ReCheckLightMap()
    {
        if (ResetLightMap())
            ResetRendererInfo();
        else
            LightComposite();
    }

    /// <returns>whether the template's lightmaps begin elsewhere now</returns>
    public bool ResetLightMap()
    {
        if (m_Lightmaps.Length == 0)
            return false;
        var colors = Lightmaps.Colors;
        var found = Array.IndexOf(colors, m_Lightmaps[0]);
        if (found < 0 && m_lightmapOffsetIndex >= 0)
        {
            found = colors.Length;
            Lightmaps.Colors = [.. colors, .. m_Lightmaps];
        }
        else if (found < 0 || found == m_lightmapOffsetIndex)
        {
            return false;
        }
        m_lightmapOffsetIndex = found;
        return true;
    }

    public void ResetRendererInfo()
    {
        if (m_lightmapOffsetIndex < 0)
            return;
        if (Composite is { } composite && composite.IsLoad())
        {
            composite.SetItemFinishCB(ApplyLightmaps);
            composite.ChangeUnionKey(composite.initKey);
        }
        ApplyRendererInfo(m_RendererInfo, m_lightmapOffsetIndex);
    }

    /// <summary>A part of the composite has arrived.</summary>
    public void ApplyLightmaps(string path, GameObject go)
    {
        Apply(path, go);
        foreach (var child in go.Transform)
            Apply($"{path}/{child.Name}", child.GameObject);
    }

    /// <summary>Adds the lightmaps to the scene's without looking whether they are there.</summary>
    public void ApplyLightmaps2()
    {
        var colors = Lightmaps.Colors;
        m_lightmapOffsetIndex = colors.Length;
        ApplyRendererInfo(m_RendererInfo, m_lightmapOffsetIndex);
        Lightmaps.Colors = [.. colors, .. m_Lightmaps];
    }

    public void ApplyLightProbes()
    {
        if (m_lightProbes)
            LightProbes.Current = m_lightProbes;
    }

    protected override void Awake() => LightComposite();

    /// <summary>Each time when it is complete: another look, or another owner, brings new parts.</summary>
    private void LightComposite()
    {
        if (m_Lightmaps.Length > 0)
            Composite?.SetLastingFinishCB(ApplyLightmapData);
    }

    /// <returns>where each of the template's lightmaps lies among the scene's</returns>
    private int[] Merge()
    {
        var colors = new List<Texture2D?>(Lightmaps.Colors);
        var before = colors.Count;
        var places = new int[m_Lightmaps.Length];
        for (var i = 0; i < places.Length; i++)
        {
            places[i] = colors.IndexOf(m_Lightmaps[i]);
            if (places[i] >= 0)
                continue;
            places[i] = colors.Count;
            colors.Add(m_Lightmaps[i]);
        }
        if (colors.Count > before)
            Lightmaps.Colors = [.. colors];
        return places;
    }

    private void Apply(string path, GameObject part)
    {
        if (m_unionPrefabRendererInfo.TryGetValue(path, out var info))
            Light(part.GetComponent<Renderer>(), info, m_lightmapOffsetIndex + info.lightmapIndex);
    }

    private static void Light(Renderer? renderer, in RendererInfo info, int lightmap)
    {
        if (renderer)
            (renderer.LightmapIndex, renderer.LightmapScaleOffset) = (lightmap, info.lightmapOffsetScale);
    }
}
