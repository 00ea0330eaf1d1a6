using System;
using System.Collections.Generic;
using Brimhold.Engine;
using Brimhold.Toolkit.Settings;
using Quarn.Base;
using Quarn.Runtime;
using Quarn.Runtime.Collections;

namespace HexTiles;

/// <summary>
/// One decoration of a region: a placed template, a road, a bank, a hole. It is built when it is first seen, keeps its object while
/// it is out of sight, and gives it back when no tile needs it any more.
/// </summary>
public partial class SceneUnit : IClear, IArrival
{
    private const int IdsOfType = 1000000;

    private readonly List<Vector2Int> _lstParentTile = [];
    private SceneRegionLayer _sceneRegionLayer = null!;
    private NewUnitProto? Proto;
    private string m_AssetPath = "";
    private MapLoadStepProof? m_assetProof;
    private Rect box;
    private bool _bActive, _bLoadFinish;

    /// <summary>Changes when the unit goes back to its pool: what was asked for before is for another one.</summary>
    private int use;

    public enum SceneUnitType
    {
        /// <summary>A placed template.</summary>
        Normal = 0,
        River = 1,
        Road = 2,
        Lake = 3,
        RBank = 4,
        HoleSpline = 5,
        HolePolygon = 6,
    }

    public int CreateId { get; private set; }

    public SceneUnitType Type { get; private set; }

    /// <summary>Its object in the scene; null until it is built.</summary>
    public GameObject? ins { get; private set; }

    /// <summary>Its box on the ground: x, and z as y.</summary>
    public Rect ViewRect => new(box.x + Origin.x, box.y + Origin.z, box.width, box.height);

    public bool IsActive => _bActive;

    Vector3 IArrival.Place => Center;

    bool IArrival.IsWanted => _bActive && !_bLoadFinish;

    bool IArrival.IsListed { get; set; }

    /// <summary>Files tell places on the map, which scripts may move.</summary>
    private Vector3 Origin => _sceneRegionLayer.worldMap.position;

    private Vector3 Center => Proto!.center + Origin;

    /// <summary>Whether no tile needs it any more.</summary>
    public bool IsUseless => _lstParentTile.Count == 0;

    /// <summary>The type that a create id tells by its millions. Ids beyond the known types are placed templates as well.</summary>
    public static int GetSceneUnitType(int createId) => createId / IdsOfType;

    /// <summary>The create id of a unit of this type, from its number among them.</summary>
    public static int GetSceneUnitType(int type, int createId) => createId + type * IdsOfType;

    /// <param name="assetPath">Names the template of a placed one.</param>
    public static SceneUnit Create(int createId, NewUnitProto proto, SceneRegionLayer layer, string assetPath = "")
    {
        var unit = ClassPoolMgr.AutoCreate<SceneUnit>();
        unit.CreateId = createId;
        unit.Proto = proto;
        unit._sceneRegionLayer = layer;
        unit.m_AssetPath = assetPath;
        unit.Type = proto switch
        {
            NewWaterUnitProto => SceneUnitType.River,
            NewRoadUnitProto => SceneUnitType.Road,
            NewLakeUnitProto => SceneUnitType.Lake,
            NewBankUnitProto => SceneUnitType.RBank,
            NewHoleSplineUnitProto => SceneUnitType.HoleSpline,
            NewHolePolygonUnitProto => SceneUnitType.HolePolygon,
            _ => SceneUnitType.Normal,
        };
        unit._bNeedTerrainMaterial = unit.Type is SceneUnitType.River or SceneUnitType.Lake or SceneUnitType.RBank;
        unit.box = new Rect(proto.center.x - proto.size.x / 2, proto.center.z - proto.size.z / 2, proto.size.x, Math.Abs(proto.size.z));
        return unit;
    }

    public static void Destroy(SceneUnit? unit)
    {
        if (unit != null)
            ClassPoolMgr.Recycle(unit);
    }

    public void Clear()
    {
        UnLoad();
        use++;
        _bActive = _bLoadFinish = _bNeedTerrainMaterial = false;
        Proto = null;
        _lstParentTile.Clear();
        m_AssetPath = "";
    }

    /// <summary>A tile needs the unit. One that lists it twice counts twice.</summary>
    public void RetainTile(Vector2Int tile)
    {
        if (_lstParentTile.Contains(tile))
            EngineLog.Warn($"Scene Unit{CreateId} already retain by tile{tile}");
        _lstParentTile.Add(tile);
    }

    public void ReleaseTile(Vector2Int tile)
    {
        if (!_lstParentTile.Remove(tile))
            EngineLog.Warn($"Scene Unit{CreateId} not Contains tile{tile}");
    }

    /// <summary>Shows or hides it. The first time, it is built or asked for.</summary>
    public void SetActive(bool active)
    {
        if (_bActive == active)
            return;
        _bActive = active;
        if (active)
            Load();
        if (ins)
            ins.SetActive(active);
    }

    private void Load()
    {
        if (_bLoadFinish)
            return;
        if (Type == SceneUnitType.Normal)
        {
            Arrivals.Instance.Add(this);
            return;
        }
        _bLoadFinish = true;
        ins = Proto switch
        {
            NewWaterUnitProto river => SplineManager.CreateSplineFromProto(river, createStencil: true, isEditior: false),
            NewRoadUnitProto road => SplineManager.CreateRoadSplineFromProto(road, HexTileMap.SplineRoadMaterial, isEditior: false),
            NewLakeUnitProto lake => SplineManager.CreatePolygonFromProto(lake, createStencil: HexTileMap.SplineRoadMaterial, isEditior: false),
            NewBankUnitProto bank => SplineManager.CreateSplineFromProto(bank, createStencil: false, isEditior: false),
            NewHoleSplineUnitProto strip => SplineManager.CreateSplineFromProto(strip, isEditior: false),
            NewHolePolygonUnitProto hole => SplineManager.CreatePolygonFromProto(hole, isEditior: false),
            _ => null,
        };
        ApplyData();
    }

    void IArrival.Ask()
    {
        _bLoadFinish = true;
        MapLoadStepProof.Announce(ref m_assetProof, LoadStepType.SceneUnit_Plant, m_AssetPath);
        var asked = use;
        ResLoadManager.Instance.LoadAssetFromPool(m_AssetPath, true, obj => LoadFinish(obj, asked));
    }

    private void LoadFinish(GameObject? obj, int asked)
    {
        if (asked != use)
        {
            if (_bLoadFinish)
                Log.Debug("SceneUnit LoadFinish 已回收再利用 加载{0}返回{1}", m_AssetPath, obj?.Name);
            else
                Log.Debug("SceneUnit LoadFinish 结束时已回收-{0}", obj?.Name);
            ResLoadManager.Instance.Recycle(obj);
            return;
        }
        MapLoadStepProof.Settle(ref m_assetProof);
        if (!obj)
        {
            Log.Warn("SceneUnit LoadFinish {0} Error!!!!", m_AssetPath);
            return;
        }
        ins = obj;
        ApplyData();
        GraphicQualitySetting.SetItemShadow(obj, false);
    }

    /// <summary>Puts the object into its place.</summary>
    private void ApplyData()
    {
        var place = ins!.Transform;
        place.SetParent(_sceneRegionLayer.RuntimePartsRoot.Transform);
        if (Proto is NewSceneUnitProto template)
        {
            place.SetPositionAndRotation(template.position + Origin, template.rotation);
            place.LocalScale = template.localScale;
        }
        else
        {
            place.Position += Origin;
        }
        ApplyTerrainMaterial();
        ins.SetActive(_bActive);
        if (Type == SceneUnitType.Normal)
            ApplyLandform(ins);
    }

    /// <summary>Things that look different in snow and sand take the look of the land under them.</summary>
    private void ApplyLandform(GameObject placed)
    {
        var union = placed.GetComponent<LandFormUnionPrefab>();
        var material = placed.GetComponent<LandFormMat>();
        if (union is null && material is null)
            return;
        var map = _sceneRegionLayer.worldMap;
        var landform = (int)map.GetMapLandform(map.QuantizeVector3ToHexCoords(Center));
        union?.ChangeLandFormType(landform);
        material?.ChangeUnionKey(landform);
    }

    private void UnLoad()
    {
        MapLoadStepProof.Settle(ref m_assetProof);
        GiveBackTextures();
        var old = ins;
        ins = null;
        if (!old)
            return;
        if (Type != SceneUnitType.Normal)
        {
            SplineManager.RecycleSplineGo(Type, old);
            return;
        }
        old.GetComponent<LandFormUnionPrefab>()?.Clear();
        old.GetComponent<LandFormMat>()?.Clear();
        ResLoadManager.Instance.Recycle(old);
    }
}
