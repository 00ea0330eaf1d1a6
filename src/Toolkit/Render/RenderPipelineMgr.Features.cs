/*
 * Turns a pair of renderer and feature type into an entry of that renderer's feature list, and
 * switches or adjusts it. Each call looks the feature up anew through rendererDataList, so it
 * follows a change of the pipeline asset. Switching works on any feature, while colors, parameters
 * and pass events go through Steered and reach only a SteeredFeature. OnInit notes which features
 * of the Main renderer are active, and OnDispose restores that.
 */
using System.Collections.Generic;
using Brimhold.Engine;

namespace Brimhold.Toolkit.Render;

// Finds features by their numbers and steers them. What a renderer doesn't have is left alone.
public partial class RenderPipelineMgr
{
    /// <returns>null when the pipeline has no such renderer</returns>
    public List<RenderFeature>? GetRendererFeatures(RendererDataType dataType) =>
        rendererDataList is { } renderers && (uint)dataType < (uint)renderers.Count && renderers[(int)dataType] is { IsDestroyed: false } renderer
            ? renderer.Features
            : null;

    /// <returns>null when the renderer has no such feature</returns>
    public RenderFeature? GetRendererFeature(RendererDataType dataType, RendererFeatureType featureType)
    {
        // Not checked yet: a type that belongs to another renderer can give a negative or too
        // large index, as FogMask with UI gives 2 - 101 = -99.
        var index = GetRendererFeatureIndex(dataType, featureType);
        // The cast to uint turns a negative index into a huge one, so a single comparison rejects
        // both ends. An empty place in the list gives null, too.
        return GetRendererFeatures(dataType) is { } features && (uint)index < (uint)features.Count && features[index] ? features[index] : null;
    }

    /// <summary>
    /// The switch binds tighter than the minus, so it yields the number of the renderer's first
    /// feature, which is then subtracted: SSAO on UI3D is 204 - 201 = 3, FogMask on Main is 2 - 1 =
    /// 1. The order of each renderer's list must therefore match the enum's numbers.
    /// </summary>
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

    public void SetAllRendererFeatureActive(RendererDataType dataType, bool active)
    {
        foreach (var feature in GetRendererFeatures(dataType) ?? [])
        {
            // Places in the list can be empty.
            if (feature)
                feature.Active = active;
        }
    }

    /// <param name="passEvent">A <see cref="PassEvent"/>.</param>
    public void ChangeRendererFeatureRenderPassEvent(RendererDataType dataType, RendererFeatureType featureType, int passEvent) =>
        Steered(dataType, featureType)?.ChangeRendererPassEvent(passEvent);

    /// <returns>0 for a feature that doesn't tell</returns>
    public int GetRendererFeatureRenderPassEvent(RendererDataType dataType, RendererFeatureType featureType) =>
        Steered(dataType, featureType)?.GetRendererPassEvent() ?? 0;

    public void SetRendererFeatureColor(RendererDataType dataType, RendererFeatureType featureType, string propertyName, Color color) =>
        Steered(dataType, featureType)?.SetColor(propertyName, color);

    /// <summary>
    /// The casts accept any number; one without a renderer or feature behind it is stopped by the
    /// range checks of the lookup, and nothing happens.
    /// </summary>
    public void SetRendererFeatureColor(int dataType, int featureType, string propertyName, Color color) =>
        SetRendererFeatureColor((RendererDataType)dataType, (RendererFeatureType)featureType, propertyName, color);

    public void SetRendererFeatureParameter(RendererDataType dataType, RendererFeatureType featureType, string propertyName, Vector4 value) =>
        Steered(dataType, featureType)?.SetParameter(propertyName, value);

    public void SetRendererFeatureParameter(int dataType, int featureType, string propertyName, Vector4 value) =>
        SetRendererFeatureParameter((RendererDataType)dataType, (RendererFeatureType)featureType, propertyName, value);

    /// <summary>
    /// Null both for a missing feature and for one of another kind, which is why the callers above
    /// use ?. and then do nothing or return 0.
    /// </summary>
    private SteeredFeature? Steered(RendererDataType dataType, RendererFeatureType featureType) =>
        GetRendererFeature(dataType, featureType) as SteeredFeature;
}
