/*
 * Gives each kind of cell a coloured material and lets the map's layers look it up. InitMapEvent
 * ties the helper to a map, whose events then create, show, hide and update the layers, while
 * changes of the detail level switch their visibility. Layers and materials sit in two
 * dictionaries keyed by TileType. InitTileTypeEditor empties both, so it has to come before the
 * map creates its layers and before InitTileTypeMaterial, which also needs the map from
 * InitMapEvent.
 */
using System;
using System.Collections.Generic;
using Brimhold.Engine;
using Quarn.Runtime;

namespace HexTiles;

/// <summary>For the makers of a map: colours its cells by their kind, with one layer for each.</summary>
public class MapTileTypeEditHelper : TSingleton<MapTileTypeEditHelper>
{
    private const float BufferRange = 0.5f;

    private readonly Dictionary<TileType, HexTileMapLayer> MapTileLayers = [];
    private readonly Dictionary<TileType, Material?> m_tileTypeMaterialDict = [];
    private HexTileMap? m_Map;

    public IReadOnlyDictionary<TileType, Material?> TileTypeMaterialDict => m_tileTypeMaterialDict;

    public string m_mapName { get; private set; } = "";

    /// <summary>Begins another map and removes what the last one had.</summary>
    public void InitTileTypeEditor(string mapName)
    {
        m_mapName = mapName;
        ClearOldMapEditTile();
        Log.Info("地块阻挡编辑信息加载完毕");
    }

    public void InitMapEvent(HexTileMap map)
    {
        // Call this once for each map: the handlers are added without being removed first, so a
        // second call would run them twice for each event.
        m_Map = map;
        map.onMapCreate += CreateLayers;
        map.onMapShow += ShowEditLayers;
        map.onMapHide += HideEditLayers;
        map.onMapViewRangChanged += FollowView;
        map.onMapUpdate += UpdateLayers;
        // The levels outlive the map.
        LODManager.instance.onLodChanged -= OnLodChanged;
        LODManager.instance.onLodChanged += OnLodChanged;
    }

    public void InitTileTypeMaterial()
    {
        for (var type = TileType.NormalTile; type < TileType.End; type++)
        {
            // With no map or no source material the kind is skipped and keeps the entry it had, so
            // a lookup may still give null.
            var source = type == TileType.NormalTile ? m_Map?.NormalMaterial : m_Map?.CurrentProfile?.TileType;
            if (source == null)
                continue;
            // Each kind needs its own copy, or setting the colour would change whatever else uses
            // the source.
            var material = new Material(source);
            material.SetColor("_Color", ColorOf(type));
            SetTileTypeMaterial(type, material);
        }
    }

    public Material? GetTileTypeMaterial(TileType type) => m_tileTypeMaterialDict.GetValueOrDefault(type);

    /// <summary>Destroys the one that the kind of cells had before.</summary>
    public void SetTileTypeMaterial(TileType type, Material? material)
    {
        // The helper owns what it stores and destroys it on replacement or clearing, so pass a
        // material that nothing else depends on and that isn't the current one.
        Utils.Destroy(GetTileTypeMaterial(type));
        m_tileTypeMaterialDict[type] = material;
    }

    public HexTileMapLayer? GetMapLayer(TileType tileType) => MapTileLayers.GetValueOrDefault(tileType);

    /// <summary>
    /// Starting at NormalTile switches the map's own grid layer too, which the map's show and hide
    /// events leave alone here. A later change of level can override the choice.
    /// </summary>
    public void ShowMapTileEditLayer(bool bVisible) => ForLayers(TileType.NormalTile, layer => layer.SetVisible(bVisible));

    public void ClearColorMaterial()
    {
        foreach (var material in m_tileTypeMaterialDict.Values)
            Utils.Destroy(material);
        m_tileTypeMaterialDict.Clear();
    }

    /// <summary>The layer of the normal cells belongs to the map and stays.</summary>
    public void ClearOldMapEditTile()
    {
        ClearColorMaterial();
        foreach (var (type, layer) in MapTileLayers)
        {
            if (type != TileType.NormalTile && layer != null)
                Utils.Destroy(layer.GameObject);
        }
        MapTileLayers.Clear();
    }

    protected override void OnDispose()
    {
        LODManager.instance.onLodChanged -= OnLodChanged;
        ClearOldMapEditTile();
        m_Map = null;
    }

    /// <summary>
    /// Channels run from 0 to 1, so 142 becomes 142 / 255f, about 0.557; with an integer divisor it
    /// would be 0. NormalTile has no case and gets opaque black.
    /// </summary>
    private static Color ColorOf(TileType type) => type switch
    {
        TileType.Mountain => new Color(1, 0, 0, 1),
        TileType.Water => new Color(60 / 255f, 142 / 255f, 214 / 255f, 1),
        TileType.City => new Color(0, 1, 36 / 255f, 1),
        TileType.Road => new Color(232 / 255f, 142 / 255f, 14 / 255f, 1),
        TileType.SignMountain => new Color(1, 0, 1, 1),
        TileType.Lake => new Color(0, 0, 1, 1),
        TileType.Canyon => new Color(0.1f, 0.1f, 0.1f, 1),
        _ => new Color(0, 0, 0, 1),
    };

    private void CreateLayers(HexTileMap map)
    {
        if (map.GetMapLayer(LayerType.Grid) is HexTileMapLayer grid)
            MapTileLayers[TileType.NormalTile] = grid;
        for (var type = TileType.Mountain; type < TileType.End; type++)
            MapTileLayers[type] = HexTileMapLayer.Create(type, $"Edit - {type}", map, BufferRange);
        // The lookup happens when the delegate is called, so it finds materials that were made or
        // replaced after the layers.
        foreach (var layer in MapTileLayers.Values)
            layer.ChunkMatDelegate = GetTileTypeMaterial;
    }

    private void ShowEditLayers(HexTileMap map) => ForLayers(TileType.Mountain, static layer => layer.SetVisible(true));

    private void HideEditLayers(HexTileMap map) => ForLayers(TileType.Mountain, static layer => layer.SetVisible(false));

    private void FollowView(HexTileMap map) => ForLayers(TileType.Mountain, static layer =>
    {
        if (layer.isVisible)
            layer.UpdateChunksByCameraView(false);
    });

    private void UpdateLayers(HexTileMap map) => ForLayers(TileType.Mountain, static layer =>
    {
        if (layer.isVisible)
            layer.MapUpdate(false);
    });

    private void OnLodChanged(int level) => ForLayers(TileType.NormalTile, layer =>
    {
        // Both ends count: with lodLevel_b 0 and lodLevel_e 1, level 1 shows the layer and level 2
        // hides it.
        var belongs = level >= layer.lodLevel_b && level <= layer.lodLevel_e;
        if (layer.isVisible != belongs)
            layer.SetVisible(belongs);
    });

    /// <summary>Layers end with their map, while this lives on.</summary>
    private void ForLayers(TileType first, Action<HexTileMapLayer> action)
    {
        foreach (var (type, layer) in MapTileLayers)
        {
            // The comparison relies on NormalTile coming before Mountain in TileType: passing
            // Mountain leaves out the grid layer. The action mustn't add layers, as that would
            // break the running enumeration.
            if (type >= first && layer != null)
                action(layer);
        }
    }
}
