using System;
using System.Collections.Generic;
using System.Runtime.InteropServices;
using System.Threading.Tasks;
using Brimhold.Engine;
using Brimhold.Framework.Serialize;
using Brimhold.Toolkit.Resources;
using Quarn.Base;
using Quarn.Runtime;
using Quarn.Runtime.Collections;

namespace HexTiles;

/// <summary>
/// The decorations of a square of the map. Its file tells what stands on which tile; tiles in view bring their units, and the region
/// shows those that are seen, a few in each frame. Without its file it stays empty.
/// </summary>
public class SceneRegion : IClear
{
    private readonly Dictionary<int, SceneUnit> m_unitsMap = [];

    /// <summary>Units that have come into view, with their distances from its centre. Only while they are looked for.</summary>
    private readonly List<SceneUnit> arriving = [];
    private readonly List<float> distances = [];

    /// <summary>Those that still wait for the ground under them.</summary>
    private readonly List<SceneUnit> m_lstUnitsNeedUpdate = [];

    private SceneRegionLayer _sceneRegionLayer = null!;
    private SceneRegionCfg? m_SceneRegionCfg;
    private Vector2Int regionIndex;
    private TileRange tiles;
    private bool m_ShowAllUnit, viewHasChanged;

    /// <summary>Large files take longer to read than a frame may last.</summary>
    private Task<SceneRegionCfg?>? reading;

    /// <summary>Changes when the region goes back to its pool: a file that was asked for before is another region's.</summary>
    private int use;

    /// <summary>Scene tiles along one side.</summary>
    public static int TilePreRegion => CommonDefine.MapConfig.SceneRegionSize / CommonDefine.MapConfig.SceneTileSize;

    /// <summary>Its tiles that are in use. While there are any, the region must stay.</summary>
    internal int ActiveTiles { get; set; }

    public static SceneRegion Create(SceneRegionLayer layer, Vector2Int regionIndex)
    {
        var region = ClassPoolMgr.AutoCreate<SceneRegion>();
        var (x, z) = (regionIndex.x * TilePreRegion, regionIndex.y * TilePreRegion);
        region.regionIndex = regionIndex;
        region.m_ShowAllUnit = layer.worldMap.CurrentProfile is { ShowAllUnit: true };
        region.Open(layer, new TileRange(x, z, x + TilePreRegion - 1, z + TilePreRegion - 1),
            CommonDefine.PathConfig.GetRegionCfg(layer.worldMap.MapID, regionIndex.x, regionIndex.y, layer.RegionSubType, bBinary: true));
        return region;
    }

    public static void Destroy(SceneRegion? region)
    {
        if (region != null)
            ClassPoolMgr.Recycle(region);
    }

    public void Clear()
    {
        use++;
        regionIndex = default;
        m_ShowAllUnit = viewHasChanged = false;
        ActiveTiles = 0;
        reading?.ContinueWith(static r => SceneRegionCfg.Destroy(r.Result), TaskScheduler.Default);
        reading = null;
        SceneRegionCfg.Destroy(m_SceneRegionCfg);
        m_SceneRegionCfg = null;
        foreach (var unit in m_unitsMap.Values)
            SceneUnit.Destroy(unit);
        m_unitsMap.Clear();
        m_lstUnitsNeedUpdate.Clear();
        arriving.Clear();
    }

    /// <returns>What stands on the tile; null when nothing does, or the file isn't there yet.</returns>
    public NewSceneTileProto? GetSceneTileProto(int tileX, int tileZ) =>
        m_SceneRegionCfg?.SceneTileProtoDict.GetValueOrDefault(Utils.MakeBitInt(tileX, tileZ));

    internal bool IsTileInView(in TileRange view) => tiles.Overlaps(view);

    /// <summary>A tile needs a unit.</summary>
    /// <returns>false when the file doesn't describe it, which is logged</returns>
    public bool AddUnit(int createId, Vector2Int fromTile)
    {
        if (!m_unitsMap.TryGetValue(createId, out var unit))
        {
            unit = CreateUnit(createId, fromTile);
            if (unit is null)
                return false;
            m_unitsMap.Add(createId, unit);
            if (unit.NeedMapUpdate)
                m_lstUnitsNeedUpdate.Add(unit);
            if (m_ShowAllUnit)
                unit.SetActive(true);
            else
                viewHasChanged = true;
        }
        unit.RetainTile(fromTile);
        return true;
    }

    /// <summary>A tile doesn't need the unit any more. It stays until the next <see cref="UpdateTilesByCameraView"/>, which other tiles may precede.</summary>
    public bool RemoveUnit(int createId, Vector2Int fromTile)
    {
        if (!Holds(createId))
            return false;
        if (m_unitsMap.TryGetValue(createId, out var unit))
        {
            unit.ReleaseTile(fromTile);
            return true;
        }
        Log.Warn("Not find Unit{0} when RemoveUnit by tile{1}", createId, fromTile);
        return false;
    }

    /// <summary>The view has moved, and tiles have come and gone: drops the units that none needs.</summary>
    public void UpdateTilesByCameraView()
    {
        foreach (var (createId, unit) in m_unitsMap)
        {
            if (!unit.IsUseless)
                continue;
            m_lstUnitsNeedUpdate.Remove(unit);
            m_unitsMap.Remove(createId); // doesn't disturb the walk
            SceneUnit.Destroy(unit);
        }
        viewHasChanged = !m_ShowAllUnit;
    }

    public void MapUpdate()
    {
        if (reading is { IsCompleted: true })
        {
            m_SceneRegionCfg = reading.Result;
            reading = null;
            _sceneRegionLayer.Dirty = true;
        }
        if (viewHasChanged)
            viewHasChanged = !ShowUnitsInView();
        for (var i = m_lstUnitsNeedUpdate.Count - 1; i >= 0; i--)
        {
            var unit = m_lstUnitsNeedUpdate[i];
            if (unit.IsActive)
                unit.ApplyTerrainMaterial();
            if (!unit.NeedMapUpdate)
                m_lstUnitsNeedUpdate.RemoveAt(i);
        }
    }

    private protected void Open(SceneRegionLayer layer, TileRange range, string path)
    {
        (_sceneRegionLayer, tiles) = (layer, range);
        var asked = use;
        ResLoadManager.Instance.LoadMapAssetAtPath(path, asset =>
        {
            if (asked == use && asset is TextAsset file)
            {
                var bytes = file.Bytes;
                reading = Task.Run(() => Read(bytes, path));
            }
            ResLoadManager.Instance.UnLoadConfigAsset(path, asset);
        }, ResourceLoadMethod.ASync, typeof(TextAsset));
    }

    private static SceneRegionCfg? Read(byte[] bytes, string path)
    {
        var cfg = SceneRegionCfg.Create();
        try
        {
            cfg.Serialize(new CSerialize(SerializeType.read, bytes, bytes.Length));
            return cfg;
        }
        catch (Exception e)
        {
            EngineLog.Exception(e, $"reading the region {path}");
            SceneRegionCfg.Destroy(cfg);
            return null;
        }
    }

    /// <summary>Shows what is seen and hides the rest. Building takes time, so only some are shown at once, from the view's centre outwards.</summary>
    /// <returns>false when there is more to show</returns>
    private bool ShowUnitsInView()
    {
        var view = MapTrapezoidManager.Instance;
        var center = new Vector2(view.pointOnMap_c.x, view.pointOnMap_c.z);
        arriving.Clear();
        distances.Clear();
        foreach (var unit in m_unitsMap.Values)
        {
            var isSeen = view.Overlaps(unit.ViewRect);
            if (!isSeen || unit.IsActive)
            {
                unit.SetActive(isSeen);
                continue;
            }
            arriving.Add(unit);
            distances.Add((unit.ViewRect.Center - center).SqrLength);
        }
        CollectionsMarshal.AsSpan(distances).Sort(CollectionsMarshal.AsSpan(arriving));
        for (var i = 0; i < arriving.Count; i++)
        {
            if (i == CommonDefine.MapConfig.CheckUnitPreTime || (i > 0 && _sceneRegionLayer.HasBuiltEnough))
                return false;
            arriving[i].SetActive(true);
        }
        return true;
    }

    /// <summary>Whether a unit of this kind belongs to regions of this kind.</summary>
    private bool Holds(int createId) =>
        (SceneUnit.GetSceneUnitType(createId) == 0) == (_sceneRegionLayer.RegionSubType == RegionSubType.Plant);

    private SceneUnit? CreateUnit(int createId, Vector2Int tile)
    {
        if (!Holds(createId))
        {
            Log.Error(_sceneRegionLayer.RegionSubType == RegionSubType.River
                ? "场景物件导出有问题，水系配置{0}中有普通物件"
                : "场景物件导出有问题，植被配置{0}中有非普通物件", regionIndex);
            return null;
        }
        if (m_SceneRegionCfg is not { } cfg)
            return null;
        return (SceneUnit.SceneUnitType)SceneUnit.GetSceneUnitType(createId) switch
        {
            // Files have no rivers and lakes.
            SceneUnit.SceneUnitType.River => Create<NewWaterUnitProto>(null, "Water"),
            SceneUnit.SceneUnitType.Lake => Create<NewLakeUnitProto>(null, "Lake"),
            SceneUnit.SceneUnitType.Road => Create(cfg.RoadUnitProtoDict, "Road"),
            SceneUnit.SceneUnitType.RBank => Create(cfg.BankUnitProtoDict, "Bank"),
            SceneUnit.SceneUnitType.HoleSpline => Create(cfg.HoleSplineUnitProtoDict, "HoleSpline"),
            SceneUnit.SceneUnitType.HolePolygon => Create(cfg.HolePolygonUnitProtoDict, "HolePolygon"),
            _ => Create(cfg.SceneUnitProtoDict, "Scene"),
        };

        SceneUnit? Create<T>(Dictionary<int, T>? protos, string kind)
            where T : NewUnitProto
        {
            if (protos is null || !protos.TryGetValue(createId, out var proto))
            {
                Log.Warn("Get{0}UnitProto error with createId={1} in Tile{2}", kind, createId, tile);
                return null;
            }
            var path = "";
            if (proto is NewSceneUnitProto template && (!cfg.PrefabNameDict.TryGetValue(template.assetIdx, out path) || path.Length == 0))
            {
                Log.Warn("GetSceneUnitAssetPath error with createId={0} assetIdx={1} in Tile{2}", createId, template.assetIdx, tile);
                return null;
            }
            return SceneUnit.Create(createId, proto, _sceneRegionLayer, path);
        }
    }
}

/// <summary>Scene tiles from the first to the last column and row, both included.</summary>
internal readonly record struct TileRange(int MinX, int MinZ, int MaxX, int MaxZ)
{
    public bool Overlaps(in TileRange other) =>
        other.MaxX >= MinX && MaxX >= other.MinX && other.MaxZ >= MinZ && MaxZ >= other.MinZ;
}
