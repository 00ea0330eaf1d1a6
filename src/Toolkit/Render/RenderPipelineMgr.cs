using System.Collections.Generic;
using Brimhold.Engine;
using Quarn.Runtime;

namespace Brimhold.Game.Render;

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

/// <summary>Finds the features of the render pipeline and switches them. Stand-in: has what the interface needs.</summary>
public class RenderPipelineMgr : TSingleton<RenderPipelineMgr>
{
    /// <returns>null when the pipeline has no such renderer</returns>
    public List<RenderFeature>? GetRendererFeatures(RendererDataType dataType)
    {
        var renderers = PipelineAsset.Current.Renderers;
        return (int)dataType >= 0 && (int)dataType < renderers.Count && renderers[(int)dataType] ? renderers[(int)dataType].Features : null;
    }

    /// <returns>null when the renderer has no such feature</returns>
    public RenderFeature? GetRendererFeature(RendererDataType dataType, RendererFeatureType featureType)
    {
        var index = GetRendererFeatureIndex(dataType, featureType);
        return GetRendererFeatures(dataType) is { } features && index >= 0 && index < features.Count && features[index] ? features[index] : null;
    }

    public int GetRendererFeatureIndex(RendererDataType dataType, RendererFeatureType featureType) => (int)featureType - dataType switch
    {
        RendererDataType.Main => 1,
        RendererDataType.UI => (int)RendererFeatureType.UIBlur,
        RendererDataType.UI3D => (int)RendererFeatureType.FXAA,
        _ => 0,
    };

    public void SetRendererFeatureActive(RendererDataType dataType, RendererFeatureType featureType, bool active)
    {
        if (GetRendererFeature(dataType, featureType) is { } feature)
            feature.Active = active;
    }
}
