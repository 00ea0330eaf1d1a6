using System.Collections.Generic;
using Brimhold.Engine;
using Brimhold.Toolkit.Resources;
using Quarn.Runtime;

namespace Brimhold.Toolkit.Render;

/// <summary>The pipeline's renderers, by their places in its list.</summary>
public enum RendererDataType
{
    Default = 0,
    Main = 1,
    UI = 2,
    UI3D = 3,
}

/// <summary>Features of renderers. The number tells renderer and place.</summary>
public enum RendererFeatureType
{
    None = -1,
    SceneDistort = 1,
    FogMask = 2,
    SceneRendererFeatureTypeMax = 100,
    UIBlur = 101,
    ScreenGrab = 102,
    UI3DSceneBlur = 103,
    UICameraRendererFeatureTypeMax = 200,
    FXAA = 201,
    OpaqueBlur = 202,
    MultiFur = 203,
    SSAO = 204,
    PlanarShadow = 205,
}

/// <summary>The game's hand on the drawing of all cameras: its settings, and the features of its renderers.</summary>
public partial class RenderPipelineMgr : TSingleton<RenderPipelineMgr>
{
    private const string strGlobalVolumePath = "/Global Volume";
    private const float DepthOfFieldRadius = 1.5f;

    private ResourceLoader? _loader;
    private float curRenderScale = 0.8f;
    private PipelineAsset? curPipelineAsset;
    private List<PipelineRenderer>? _rendererDataList;
    private (RenderFeature Feature, bool Active)[] authored = [];

    public List<PipelineRenderer>? rendererDataList
    {
        get
        {
            var asset = GetCurPipelineAsset();
            return _rendererDataList ??= asset?.Renderers;
        }
    }

    public PipelineAsset? GetCurPipelineAsset()
    {
        if (curPipelineAsset)
            return curPipelineAsset;
        _rendererDataList = null;
        return curPipelineAsset = PipelineAsset.Current;
    }

    /// <summary>Lets another asset say how cameras draw, once it is loaded. What is no such asset brings the usual one back.</summary>
    public void SetCurPipelineAsset(string name)
    {
        // This object may be there before the game's services are, which the loader needs from its beginning.
        _loader ??= ResourceLoader.Create();
        _loader.LoadAsset(name, asset =>
        {
            if (!asset)
                return;
            PipelineAsset.Current = curPipelineAsset = asset as PipelineAsset;
            _rendererDataList = null;
        });
    }

    /// <param name="renderScale">Size of the cameras' pictures in parts of the screen's.</param>
    public void SetRenderScale(float renderScale)
    {
        curRenderScale = renderScale;
        SetRenderScaleActive(true);
    }

    /// <summary>Between the scale that was set last and full size.</summary>
    public void SetRenderScaleActive(bool active)
    {
        if (GetCurPipelineAsset() is { } asset)
            asset.RenderScale = active ? curRenderScale : 1;
    }

    /// <summary>Whether shaders can see how far away solid things are.</summary>
    public void SetCameraDepthTextureActive(bool active)
    {
        if (GetCurPipelineAsset() is { } asset)
            asset.DepthTexture = active;
    }

    public bool GetCameraDepthTextureActive() => GetCurPipelineAsset() is { DepthTexture: true };

    /// <summary>Whether shaders can see the picture as it was before transparent things.</summary>
    public void SetCameraOpaqueTextureActive(bool active)
    {
        if (GetCurPipelineAsset() is { } asset)
            asset.OpaqueTexture = active;
    }

    public bool GetCameraOpaqueTextureActive() => GetCurPipelineAsset() is { OpaqueTexture: true };

    public void SetHDRActive(bool active)
    {
        if (GetCurPipelineAsset() is { } asset)
            asset.Hdr = active;
    }

    public void SetSRPBatcherActive(bool active)
    {
        if (GetCurPipelineAsset() is { } asset)
            asset.Batching = active;
    }

    public void SetDynamicBatchingActive(bool active)
    {
        if (GetCurPipelineAsset() is { } asset)
            asset.DynamicBatching = active;
    }

    public void SetMsaaSampleCount(int sampleCount)
    {
        if (GetCurPipelineAsset() is { } asset)
            asset.MsaaSamples = sampleCount;
    }

    public void SetShadowDistance(float distance)
    {
        if (GetCurPipelineAsset() is { } asset)
            asset.ShadowDistance = distance;
    }

    public float GetShadowDistance() => GetCurPipelineAsset()?.ShadowDistance ?? 0;

    public void SetShadowCascadeCount(int count)
    {
        if (GetCurPipelineAsset() is { } asset)
            asset.ShadowCascades = count;
    }

    /// <summary>What changes the look of the whole scene.</summary>
    public Volume? GetGlobalVolume() => GameObject.Find(strGlobalVolumePath)?.GetComponent<Volume>();

    public void SetGlobalVolumeActive(bool active)
    {
        if (GetGlobalVolume() is { } volume)
            volume.enabled = active;
    }

    /// <summary>Blurs what is far away.</summary>
    public void SetDepthOfFieldActive(bool active)
    {
        if (GetGlobalVolume()?.Profile is not { } profile)
            return;
        var blur = profile.Find<DepthOfField>() ?? profile.Add<DepthOfField>();
        if (active)
        {
            blur.mode.Override(DepthOfField.Gaussian);
            blur.gaussianMaxRadius.Override(DepthOfFieldRadius);
        }
        blur.active = active;
    }

    protected override void OnInit()
    {
        base.OnInit();
        authored = [.. (GetRendererFeatures(RendererDataType.Main) ?? []).FindAll(f => f).ConvertAll(f => (f, f.Active))];
    }

    /// <summary>The next game finds the scene's features as they were written.</summary>
    protected override void OnDispose()
    {
        base.OnDispose();
        ResourceLoader.Destroy(_loader);
        _loader = null;
        foreach (var (feature, active) in authored)
        {
            if (feature)
                feature.Active = active;
        }
        authored = [];
    }
}
