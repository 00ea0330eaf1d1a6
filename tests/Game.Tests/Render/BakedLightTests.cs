using System;
using System.Linq;
using Brimhold.Engine;
using Brimhold.Game.Tests.Crowds;
using Brimhold.Toolkit.Crowds;
using Brimhold.Toolkit.Render;
using Quarn.Runtime.Collections;
using Xunit;

namespace Brimhold.Game.Tests.Render;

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
        // What it is told while it loads may be nothing new.
        one.ChangeUnionKey(0);
        other.ChangeUnionKey(1);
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

    /// <summary>What comes from a pool has known the scene before this one.</summary>
    [Fact]
    public void WhatMovesIsLitByTheSceneThatItIsIn()
    {
        var probes = new LightProbes();
        probes.Set([new(0, 0, 0), new(1000, 0, 0)], [Bright(0), Bright(1)], new Vector4[2]);
        LightProbes.Current = probes;
        var walker = new GameObject("Walker");
        var renderer = walker.AddComponent<MeshRenderer>();
        walker.AddComponent<LightProbePositionAmend>();
        Assert.InRange(LightIn(0), 0, 0.01f);
        Assert.InRange(LightIn(-1000), 0.99f, 1);

        static ProbeLight Bright(float light)
        {
            ProbeLight all = default;
            all[0] = new Vector4(light, light, light);
            return all;
        }

        float LightIn(float scene)
        {
            var group = new GameObject("Probes").AddComponent<LightProbeGroup>();
            group.Transform.Position = new Vector3(scene, 0, 0);
            walker.SetActive(true);
            stage.Frame();
            walker.SetActive(false);
            EngineObject.DestroyNow(group.GameObject);
            var block = new MaterialBlock();
            renderer.GetBlock(block);
            return block.GetVector("_ProbeLight").x;
        }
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
