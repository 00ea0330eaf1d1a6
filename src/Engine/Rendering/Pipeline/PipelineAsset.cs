using System;
using System.Collections.Generic;

namespace Brimhold.Engine;

/// <summary>A way of drawing cameras: the usual passes and those of its features.</summary>
public sealed class PipelineRenderer : DataAsset
{
    [Stored] private List<RenderFeature> features = [];

    /// <summary>Reached by position, so the order is part of the content's contract.</summary>
    public List<RenderFeature> Features => features;
}

/// <summary>The settings of drawing as a whole. Another asset can take over at any time.</summary>
public sealed class PipelineAsset : DataAsset
{
    private static PipelineAsset? current;
    private static PipelineAsset usual = new() { Name = "Usual" };

    [Stored] private List<PipelineRenderer> renderers = [];
    [Stored] private bool shadows = true;
    [Stored] private int shadowMapSize = 2048;
    [Stored] private float shadowDistance = 60;
    [Stored] private float shadowDepthBias = 1;
    [Stored] private float shadowNormalBias = 1;

    /// <summary>Content that has no pipeline of its own draws with the usual one.</summary>
    public static PipelineAsset Current
    {
        get => current ? current : usual;
        set => current = value;
    }

    /// <summary>In this order: default, main, UI, UI3D. A camera names its own by position.</summary>
    public List<PipelineRenderer> Renderers => renderers;

    /// <summary>Whether the sun's shadows are drawn at all.</summary>
    public bool Shadows
    {
        get => shadows;
        set => shadows = value;
    }

    /// <summary>Side of the sun's depth texture, 256 to 4096.</summary>
    public int ShadowMapSize
    {
        get => shadowMapSize;
        set => shadowMapSize = Math.Clamp(value, 256, 4096);
    }

    /// <summary>From the camera; farther things neither cast nor receive shadows.</summary>
    public float ShadowDistance
    {
        get => shadowDistance;
        set => shadowDistance = value;
    }

    /// <summary>In texels of the sun's depth texture, against surfaces that shade themselves.</summary>
    public float ShadowDepthBias
    {
        get => shadowDepthBias;
        set => shadowDepthBias = value;
    }

    /// <summary>In texels, along the surface's normal.</summary>
    public float ShadowNormalBias
    {
        get => shadowNormalBias;
        set => shadowNormalBias = value;
    }

    internal static void Reset()
    {
        current = null;
        usual = new PipelineAsset { Name = "Usual" };
    }
}
