/*
 * Loads a map by registering steps with the loading manager: the first requests the profile
 * asynchronously, the next builds the layers from it, and the rest show the map and its layers.
 * MapStatus carries the progress between them, from Empty through Initialize and InitComplete to
 * Hide, and the prepare and create steps refuse to run in any other state than the one they
 * follow. A caller who passed a location callback must answer it with SetLocation before the map
 * is shown. UnLoad finally gives the profile back and drops the references taken from it.
 */
using System;
using System.Collections.Generic;
using Brimhold.Engine;
using Brimhold.Toolkit.Resources;
using Quarn.Runtime;

namespace HexTiles;

// From the profile to the first picture. The loading manager runs one step a frame.
public partial class HexTileMap
{
    /// <summary>All layers that a move to another place loads anew.</summary>
    public const int ALL_LAYERS = 63;

    /// <summary>A piece of drawn grid is one mesh with all its cells.</summary>
    private const int LargestChunk = 1000;

    /// <summary>
    /// Kept after the request because the asset is also given back by this path.
    /// </summary>
    private string m_ProfilePath = "";
    /// <summary>
    /// Announced before the profile is requested and settled when the answer arrives, even a
    /// useless one; Release destroys it if the map ends first.
    /// </summary>
    private MapLoadStepProof? m_ProfileProof;

    /// <inheritdoc cref="Create"/>
    public void Init(string idMap, Action? actionReqLocation, Action<float>? loadingCallback, ushort initLayer)
    {
        Instance = this;
        (MapID, MapStatus, ActionReqLocation, LockedInvisibleLayers) = (idMap, MapStatus.Empty, actionReqLocation, 0);
        // These have the last map's measures.
        HexMeshGenerator.ClearHexRectMesh();
        HexMetrics.ClearHexRectVertices();
        HexMeshChunk.ClearHexRectMesh();
        var loading = MapLoadingManager.Instance;
        loading.StartLoading(loadingCallback);
        loading.RegisterLoadStep(LoadStepType.Prepare, OnPrepare);
        loading.RegisterLoadStep(LoadStepType.Create, OnCreate);
        // With a location callback the step has no action of its own; SetLocation registers Show
        // later.
        if (actionReqLocation is null)
            loading.RegisterLoadStep(LoadStepType.Show, Show);
        else
            loading.RegisterLoadStep(LoadStepType.Wait_Show, null);
        RegisterLoadLayer(initLayer);
    }

    /// <summary>
    /// The map and the camera stand where they should. A map that waits for it is shown now; one that is shown already loads what is
    /// seen from the new place.
    /// </summary>
    /// <param name="loadingCallback">Gets the new place's progress. A map that is shown for the first time goes on telling the first one.</param>
    public void SetLocation(Action<float>? loadingCallback)
    {
        if (!Expect(MapStatus is MapStatus.Hide or MapStatus.Show, nameof(SetLocation)))
            return;
        // Init has already registered the layer steps here, so only Show is missing and the new
        // callback goes unused.
        if (MapStatus == MapStatus.Hide)
        {
            MapLoadingManager.Instance.RegisterLoadStep(LoadStepType.Show, Show);
            return;
        }
        MapLoadingManager.Instance.StartLoading(loadingCallback);
        RegisterLoadLayer(ALL_LAYERS);
    }

    /// <summary>
    /// Only Terrain (1) and Grid (4) have steps of their own: a mask of 5 registers both, a mask of
    /// 2 neither. End is registered whatever the mask, and shows the layers that are still hidden.
    /// </summary>
    private void RegisterLoadLayer(int layers)
    {
        var loading = MapLoadingManager.Instance;
        if ((layers & (int)LayerType.Terrain) != 0)
            loading.RegisterLoadStep(LoadStepType.Terrain, () => SetLayerVisible(LayerType.Terrain, true));
        if ((layers & (int)LayerType.Grid) != 0)
            loading.RegisterLoadStep(LoadStepType.Grid, () => SetLayerVisible(LayerType.Grid, true));
        loading.RegisterLoadStep(LoadStepType.End, ShowAllLayers);
    }

    private void ShowAllLayers()
    {
        if (MapLayers is null)
            return;
        foreach (var (_, layer) in MapLayers)
        {
            if (!layer.isVisible)
                layer.SetVisible(true);
        }
    }

    private void OnPrepare()
    {
        if (!Expect(MapStatus == MapStatus.Empty, nameof(OnPrepare)))
            return;
        ResLoadManager.Instance.InitMap(MapID);
        MapTrapezoidManager.Instance.InitMap(this);
        // Set before the request, because OnProfile moves the status on and a later assignment
        // would undo that if the answer came at once.
        MapStatus = MapStatus.Initialize;
        m_ProfilePath = CommonDefine.PathConfig.GetMapProfile(MapID);
        MapLoadStepProof.Announce(ref m_ProfileProof, LoadStepType.Prepare, m_ProfilePath);
        ResLoadManager.Instance.LoadMapAssetAtPath(m_ProfilePath, OnProfile, ResourceLoadMethod.ASync, typeof(HexMapProfile));
    }

    private void OnProfile(EngineObject? arrived)
    {
        MapLoadStepProof.Settle(ref m_ProfileProof);
        // Set for a failed load too, so that OnCreate still runs and builds a map without layers.
        MapStatus = MapStatus.InitComplete;
        if (arrived is HexMapProfile profile && DescribesAMap(profile))
        {
            Apply(profile);
            return;
        }
        Log.Error("[地图初始化]地图配置加载错误");
        // A refused profile never becomes CurrentProfile, so it is given back here and not left to
        // UnLoad.
        ResLoadManager.Instance.UnLoadConfigAsset(m_ProfilePath, arrived);
    }

    private static bool DescribesAMap(HexMapProfile profile)
    {
        // A cell's column and row have 16 bits each in many places.
        if (profile is
            {
                // The ChunkSize setter throws below 1. The upper limit already means 1000 × 1000,
                // a million cells in one mesh.
                chunkSize: >= 1 and <= LargestChunk,
                mapWidth: >= 1 and <= ushort.MaxValue,
                mapHeight: >= 1 and <= ushort.MaxValue,
                tileDiameter: > 0,
                TerrainSize: > 0,
            })
            return true;
        Log.Error("The map's profile has a size that no map can have: chunkSize {0}, mapWidth {1}, mapHeight {2}, tileDiameter {3}, TerrainSize {4}",
            profile.chunkSize, profile.mapWidth, profile.mapHeight, profile.tileDiameter, profile.TerrainSize);
        return false;
    }

    private void Apply(HexMapProfile profile)
    {
        CurrentProfile = profile;
        // The profile's own ID wins over the requested one, and must be settled before
        // WorldMapDesc and the layers' helpers read it.
        MapID = profile.mapID ?? MapID;
        (WorldMapDesc.MapID, WorldMapDesc.tileResoX, WorldMapDesc.tileResoZ) = (MapID, profile.mapWidth, profile.mapHeight);
        CommonDefine.MapConfig.TerrainSize = profile.TerrainSize;
        CommonDefine.MapConfig.MapLod1Range = profile.MapLod1Range;
        CommonDefine.MapConfig.MapLod2Range = profile.MapLod2Range;
        (MapCellLayout, tileDiameter, ChunkSize) = (profile.Layout, profile.tileDiameter, profile.chunkSize);
        DataBase.Instance.Init(profile.resProtoDic, profile.surfaceProtoDic);
        ResLoadManager.Instance.InitMapPatchRes(profile.PatchCfgAB, profile.PatchTexAB);
        MapTrapezoidManager.Instance.ViewCullMode = profile.CullMode;
        NormalMaterial = profile.NormalMaterial;
        (SurfaceMapview, SplineRoadMaterial) = (profile.SurfaceMapview, profile.SplineRoadMaterial);
        (TerrainObject, HoleMask, TerrainDebug) = (profile.TerrainObject, profile.HoleMask, profile.TerrainDebug);
    }

    private void OnCreate()
    {
        if (!Expect(MapStatus == MapStatus.InitComplete, nameof(OnCreate)))
            return;
        // Must precede the callbacks below: SetLocation accepts no earlier status, and HexMapData
        // stays null until this one.
        MapStatus = MapStatus.Hide;
        MapLayers = CurrentProfile ? CreateLayers(CurrentProfile) : [];
        LODManager.instance.onLodChanged += OnLodChanged;
        onMapCreate?.Invoke(this);
        // Read only after onMapCreate, since a handler may have destroyed the map and so cleared
        // it. Emptying the field before the call keeps the callback to a single run.
        var ask = ActionReqLocation;
        ActionReqLocation = null;
        ask?.Invoke();
    }

    private OrderedDictionary<LayerType, HexMapLayer> CreateLayers(HexMapProfile profile)
    {
        // Insertion order is the order in which layers are later updated, shown and released, so a
        // new entry's position matters.
        var layers = new OrderedDictionary<LayerType, HexMapLayer>
        {
            [LayerType.Terrain] = TerrainLayer.Create(this, profile.TerrainBufferRange),
            [LayerType.RiverNet] = SceneRegionLayer.Create(this, RegionSubType.River, profile.RiverNetBufferRange),
        };
        // Without this layer the Grid loading step finds nothing and passes without effect.
        if (profile.ShowMapGrid)
            layers[LayerType.Grid] = HexTileMapLayer.Create(TileType.NormalTile, "", this, profile.GridBufferRange);
        if (profile.ShowMapEditGrid)
        {
            var editor = MapTileTypeEditHelper.Instance;
            editor.InitTileTypeEditor(MapID);
            editor.InitMapEvent(this);
            editor.InitTileTypeMaterial();
        }
        if (profile.HaveTileData)
            layers[LayerType.Res] = HexGridMapLayer.Create(this, profile.ResBufferRange);
        layers[LayerType.Plant] = SceneRegionLayer.Create(this, RegionSubType.Plant, profile.PlantBufferRange);
        layers[LayerType.OutLine] = OutlineLayer.Create(this, profile.OutLineBufferRange);
        return layers;
    }

    private void UnLoad()
    {
        // Must come before the path and profile are cleared, as it needs both.
        ResLoadManager.Instance.UnLoadConfigAsset(m_ProfilePath, CurrentProfile);
        (CurrentProfile, NormalMaterial, m_ProfilePath) = (null, null, "");
        (SplineRoadMaterial, SurfaceMapview, TerrainObject, HoleMask, TerrainDebug) = (null, null, null, null, null);
    }
}
