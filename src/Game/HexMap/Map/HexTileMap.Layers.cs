using System;
using System.Collections.Generic;
using Brimhold.Engine;
using Quarn.Runtime;

namespace HexTiles;

// The layers. While one is shown it follows the view; the map only tells it when.
public partial class HexTileMap
{
    static HexTileMap() => GameSession.Ended += static () => layerFilter = null;

    /// <summary>Says of a layer whether it may be shown. Without it all may.</summary>
    public static Func<HexMapLayer, bool>? layerFilter { get; set; }

    /// <summary>All of them, in the order in which they are updated; null until they are made.</summary>
    public OrderedDictionary<LayerType, HexMapLayer>? MapLayers { get; set; }

    /// <summary>A mask of layers that may not be shown, whoever asks.</summary>
    public int LockedInvisibleLayers { get; set; }

    public HexMapLayer? GetMapLayer(LayerType type) => MapLayers?.GetValueOrDefault(type);

    public bool IsLockInvisibleLayer(LayerType type) => (LockedInvisibleLayers & (int)type) != 0;

    public void SetLayerVisible(LayerType type, bool value) => GetMapLayer(type)?.SetVisible(value);

    /// <summary>Locks the layers of a mask, or unlocks them, and shows all that aren't locked.</summary>
    public void SetLayerVisible(ushort layers, bool value)
    {
        LockedInvisibleLayers = value ? LockedInvisibleLayers & ~layers : LockedInvisibleLayers | layers;
        if (MapLayers is null)
            return;
        foreach (var (type, layer) in MapLayers)
        {
            var locked = IsLockInvisibleLayer(type);
            if (layer.isVisible == locked)
                layer.SetVisible(!locked);
        }
    }

    /// <summary>The ground below a place; null where there is none.</summary>
    public TerrainNode? GetTerrainNode(Vector3 place) => (GetMapLayer(LayerType.Terrain) as TerrainLayer)?.GetTerrainNode(place);

    private void UpdateCameraView()
    {
        if (!MapTrapezoidManager.Instance.UpdateCameraView(false))
            return;
        LODManager.instance.UpdateLod();
        OnViewRangChanged();
    }

    private void OnViewRangChanged()
    {
        m_HexMapData?.UpdateChunksByCameraView();
        if (MapLayers is not null)
        {
            foreach (var (_, layer) in MapLayers)
            {
                if (layer.isVisible)
                    layer.UpdateChunksByCameraView(false);
            }
        }
        onMapViewRangChanged?.Invoke(this);
    }

    private void UpdateLayers()
    {
        if (released || MapLayers is null)
            return;
        foreach (var (_, layer) in MapLayers)
        {
            if (layer.isVisible)
                layer.MapUpdate(false);
        }
    }

    private void OnLodChanged(int level)
    {
        if (MapLayers is null)
            return;
        foreach (var (_, layer) in MapLayers)
        {
            var belongs = level >= layer.lodLevel_b && level <= layer.lodLevel_e;
            if (!belongs || !layer.isVisible)
                layer.SetVisible(belongs);
        }
    }

    private void HideLayers()
    {
        if (MapLayers is null)
            return;
        foreach (var (_, layer) in MapLayers)
            layer.SetVisible(false);
    }

    private void ReleaseLayers()
    {
        LockedInvisibleLayers = 0;
        if (MapLayers is null)
            return;
        foreach (var (_, layer) in MapLayers)
        {
            if (!layer)
                continue;
            layer.Release();
            DestroyNow(layer.GameObject);
        }
        MapLayers = null;
    }
}
