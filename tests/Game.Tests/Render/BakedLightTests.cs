using System;
using System.Linq;
using Brimhold.Engine;
using Brimhold.Game.Render;
using Brimhold.Game.Tests.Crowds;
using Quarn.Runtime.Collections;
using Xunit;

namespace Brimhold.Game.Tests.Drawing;

public sealed class BakedLightTests : IDisposable
{
    private readonly CrowdStage stage = new(write: files =>
    {
        foreach (var part in new[] { "Wall", "Roof", "Flag" })
        {
            files.Content.Write($"parts/{part}.template.json", $$"""
                { "objects": [ { "name": "{{part}}", "components": [ { "type": "Transform" },
                  { "type": "MeshFilter", "fields": { "mesh": { "builtin": "Quad" } } }, { "type": "MeshRenderer", "fields": { "materials": [{ "builtin": "Lit/Colour" }] } } ] } ] }
                """);
        }
    });

    private readonly Texture2D[] maps = [new(2, 2), new(2, 2), new(2, 2)];

    public void Dispose() => stage.Dispose();

    /// <summary>Parts come late, change with the key, and come anew when the composite is taken from a pool.</summary>
    [Fact]
    public void PartsOfACompositeAreLitWheneverTheyArrive()
    {
        Lightmaps.Colors = [maps[2], maps[1]];
        UnionPrefab one = Build(), other = Build();
        one.RunUnion(1, null);
        other.RunUnion(1, null);
        Check(one, ("Roof", 2), ("Wall", 1));
        Check(other, ("Roof", 2), ("Wall", 1));
        Assert.Equal(3, Lightmaps.Colors.Length);
        one.ChangeUnionKey(2);
        Check(one, ("Flag", 2), ("Wall", 1));
        one.Clear();
        one.RunUnion(1, null);
        Check(one, ("Roof", 2), ("Wall", 1));
    }

    [Fact]
    public void ATemplateFollowsItsLightmapsToAnotherPlaceInTheList()
    {
        var template = new GameObject("House");
        var renderer = template.AddComponent<MeshRenderer>();
        var light = template.AddComponent<TemplateLightmapData>();
        (light.m_Lightmaps, light.m_RendererInfo) = ([maps[0], maps[1]], [new RendererInfo { renderer = renderer, lightmapIndex = 1, lightmapOffsetScale = new Vector4(0.5f, 0.5f) }]);
        light.ReCheckLightMap();
        Assert.Equal((-1, 0), (renderer.LightmapIndex, Lightmaps.Colors.Length));
        light.ApplyLightmaps2();
        Assert.Equal((1, 2, new Vector4(0.5f, 0.5f)), (renderer.LightmapIndex, Lightmaps.Colors.Length, renderer.LightmapScaleOffset));
        Lightmaps.Colors = [maps[2], maps[0], maps[1]];
        light.ReCheckLightMap();
        Assert.Equal(2, renderer.LightmapIndex);
        Lightmaps.Colors = [maps[2]];
        light.ReCheckLightMap();
        Assert.Equal((2, 3), (renderer.LightmapIndex, Lightmaps.Colors.Length));
    }

    private UnionPrefab Build()
    {
        var house = new GameObject("House");
        house.SetActive(false);
        var composite = house.AddComponent<UnionPrefab>();
        composite.bRoot = false;
        var light = house.AddComponent<TemplateLightmapData>();
        light.m_Lightmaps = [maps[0], maps[1]];
        light.m_unionPrefabRendererInfo = new RendererInfoDictionary();
        foreach (var (part, key, map) in new[] { ("Wall", 0, 1), ("Roof", 1, 0), ("Flag", 2, 0) })
        {
            composite.unionItems.Add(new UnionPrefabItem { assetName = part, parent = house, nodePath = "house/" + part, limitKeys = key == 0 ? [] : [key] });
            light.m_unionPrefabRendererInfo["house/" + part] = new RendererInfo { lightmapIndex = map, lightmapOffsetScale = Vector4.One };
        }
        house.SetActive(true);
        return composite;
    }

    private void Check(UnionPrefab house, params (string, int)[] parts)
    {
        stage.Files.Until(() => house.bLoad);
        Assert.Equal(parts, house.GetComponentsInChildren<MeshRenderer>().Select(r => (r.Name, r.LightmapIndex)).Order());
    }
}
