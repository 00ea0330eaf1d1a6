using System;
using System.Collections.Generic;
using System.Diagnostics.CodeAnalysis;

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
    private static PipelineAsset? usual;

    [Stored] private List<PipelineRenderer> renderers = [];
    [Stored] private bool depthTexture;
    [Stored] private bool opaqueTexture;
    [Stored] private bool hdr;
    [Stored] private int msaaSamples;
    [Stored] private float renderScale = 1;
    [Stored] private bool batching = true;
    [Stored] private bool dynamicBatching = true;
    [Stored] private bool shadows = true;
    [Stored] private int shadowMapSize = 2048;
    [Stored] private float shadowDistance = 150;
    [Stored] private int shadowCascades = 1;
    [Stored] private float twoCascadeSplit = 0.25f;
    [Stored] private float shadowDepthBias = 2;
    [Stored] private float shadowNormalBias = 1.5f;

    /// <summary>At first and after null the built-in resource <c>Pipeline</c>; content without one draws with plain settings.</summary>
    [AllowNull]
    public static PipelineAsset Current
    {
        get => current ? current : Usual;
        set => current = value;
    }

    /// <summary>In this order: default, main, UI, UI3D. A camera names its own by position.</summary>
    public List<PipelineRenderer> Renderers => renderers;

    /// <summary>Cameras give shaders the depth of solid things as _CameraDepthTexture.</summary>
    public bool DepthTexture { get => depthTexture; set => depthTexture = value; }

    /// <summary>Cameras give shaders the picture before transparent things as _CameraColorTexture.</summary>
    public bool OpaqueTexture { get => opaqueTexture; set => opaqueTexture = value; }

    /// <summary>Pictures may be brighter than white until they reach the screen.</summary>
    public bool Hdr { get => hdr; set => hdr = value; }

    /// <summary>Samples for each pixel: 1, 2, 4 or 8. More give smoother edges. Until it is set, what suits the machine.</summary>
    public int MsaaSamples { get => msaaSamples > 0 ? msaaSamples : SoftwareRenderer.IsActive ? 1 : 4; set => msaaSamples = value; }

    /// <summary>Size of the cameras' pictures in parts of the screen's; canvases over the screen keep theirs.</summary>
    public float RenderScale { get => renderScale; set => renderScale = Math.Clamp(value, 0.1f, 2); }

    /// <summary>Accepted: equal things are always drawn together.</summary>
    public bool Batching { get => batching; set => batching = value; }

    /// <summary>Accepted like <see cref="Batching"/>.</summary>
    public bool DynamicBatching { get => dynamicBatching; set => dynamicBatching = value; }

    /// <summary>Whether the sun's shadows are drawn at all.</summary>
    public bool Shadows { get => shadows; set => shadows = value; }

    /// <summary>Side of the sun's depth texture, 256 to 4096.</summary>
    public int ShadowMapSize { get => shadowMapSize; set => shadowMapSize = Math.Clamp(value, 256, 4096); }

    /// <summary>From the camera; farther things neither cast nor receive shadows.</summary>
    public float ShadowDistance { get => shadowDistance; set => shadowDistance = value; }

    /// <summary>How many depth textures share the distance: 1 to 4. Nearer shadows are then finer.</summary>
    public int ShadowCascades { get => shadowCascades; set => shadowCascades = Math.Clamp(value, 1, 4); }

    /// <summary>With two of them, the part of the distance that the first one covers.</summary>
    public float TwoCascadeSplit { get => twoCascadeSplit; set => twoCascadeSplit = value; }

    /// <summary>In texels of the sun's depth texture, against surfaces that shade themselves.</summary>
    public float ShadowDepthBias { get => shadowDepthBias; set => shadowDepthBias = value; }

    /// <summary>In texels, by which every place is moved towards the sun.</summary>
    public float ShadowNormalBias { get => shadowNormalBias; set => shadowNormalBias = value; }

    /// <summary>Where the processor draws, finer shadows aren't worth their time.</summary>
    internal int UsedCascades => SoftwareRenderer.IsActive ? 1 : shadowCascades;

    internal int UsedShadowMapSize => SoftwareRenderer.IsActive ? Math.Min(shadowMapSize, 2048) : shadowMapSize;

    private static PipelineAsset Usual =>
        usual ? usual : usual = BuiltIn.Load<PipelineAsset>("Pipeline") ?? new PipelineAsset { Name = "Usual" };

    internal static void Reset() => current = usual = null;
}
