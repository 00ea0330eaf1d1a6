using System;
using System.Collections.Generic;
using Brimhold.Engine;
using Brimhold.Toolkit.Settings;
using Quarn.Modular.Job;

namespace Brimhold.Game.WorldMap;

/// <summary>
/// Shows one world map, at the level of detail that suits the camera's distance. A level's id is its index in the map's list, and so
/// is a layer's in its level.
/// </summary>
public partial class LODMapMgr : LODMapMgrBase
{
    /// <summary>Raised with the id of the level that is shown from now on.</summary>
    public Action<int>? OnLODChanged;

    /// <summary>Raised in each frame with the loads that the map still waits for, until there are none.</summary>
    public Action<float>? OnMapLoading;

    /// <summary>Raised with the way that the camera has gone when it went on at the map's other side.</summary>
    public Action<Vector2>? OnSeamless;

    private readonly Dictionary<int, MapLevelShow> _mapLevelShowList = [];
    private readonly MapInfoMgr _mapInfoMgr = InfoMgr.GetInstance().GetInfoMgr<MapInfoMgr>();
    private MapInfo? _mapInfo;
    private int _mapID;
    private float _nodeScale;
    private bool _delayRefresh, _doForceRefresh, _waiteLoading;
    private Vector2Int seenScreen;

    /// <summary>How often a map has ended here, for loops in which scripts are called.</summary>
    private int clears;

    public LODMapMgr(Camera camera) : base(camera)
    {
        m_bUseCoroutine = IGameRoot.Running != null;
        _zoomChanged = true;
    }

    public bool debugShow { get; set; }

    /// <param name="mapID">Must have been loaded.</param>
    public void ShowMap(int mapID)
    {
        ClearMap();
        _mapID = mapID;
        _mapInfoMgr.ModifyNodeList.Clear();
        _mapInfoMgr.IsViewOutdated = false;
        _mapInfo = _mapInfoMgr.GetMapInfo(mapID) ?? throw new InvalidOperationException($"Map {mapID} is not loaded");
        _mapInfoMgr.ShownMap = mapID;
        _nodeScale = _mapInfo.CellSize / _mapInfo.NodeCellSize;
        _BoundaryMax = _mapInfo.BoundaryMax;
        _delayRefresh = true;
        // A glide that began on the former map would go on here.
        StopDrag();
        SetDefaultValue();
        SetCamera(_mapInfo);
    }

    public override void ClearMap(bool destory = true)
    {
        StopRefreshing();
        _mapInfoMgr.ShownMap = null;
        LightmapMgr.GetInstance().Clear();
        foreach (var level in _mapLevelShowList.Values)
            level.Clear(destory);
        _mapLevelShowList.Clear();
        _hidingLevelList.Clear();
        _curLevelShow = null;
        _curLevelInfo = null;
        _zoomChanged = true;
        _delayRefresh = _doForceRefresh = _waiteLoading = false;
        clears++;
    }

    public void Update(float deltaTime)
    {
    }

    /// <summary>Once per frame, after all updates.</summary>
    public void LateUpdate(float deltaTime)
    {
        _doForceRefresh |= _mapInfoMgr.IsViewOutdated;
        _mapInfoMgr.IsViewOutdated = false;
        if (_delayRefresh)
        {
            _delayRefresh = _doForceRefresh = false;
            InitShowList();
            RefreshMap();
            _waiteLoading = true;
        }
        else if (_waiteLoading && !IsRefreshing)
            ReportLoading();
        else if (_doForceRefresh && _hidingLevelList.Count == 0) // else the former level would empty before the new one is there
        {
            _doForceRefresh = false;
            StopRefreshing();
            foreach (var level in _mapLevelShowList.Values)
                level.ForceReset();
            RefreshView();
        }
        FollowScreen();
        if (IsRefreshing)
            return;
        RefreshModifyNodes();
        CheckHidingLevel();
    }

    /// <summary>Has <see cref="OnMapLoading"/> raised once more, also when all has come.</summary>
    internal void ReportAgain() => _waiteLoading = true;

    /// <summary>Builds all that is shown anew, in the next frame.</summary>
    public void ForceRefresh() => _doForceRefresh = true;

    public MapInfo? GetMapInfo() => _mapInfo;

    public int GetCurLevelID() => _curLevelID;

    /// <summary>How much larger the map's cells are than those for which its nodes were made.</summary>
    public float GetNodeScale() => _nodeScale;

    public void AddLODChangedAction(Action<int> action) => OnLODChanged += action;

    public void RemoveLODChangedAction(Action<int> action) => OnLODChanged -= action;

    public void AddOnMapZoomChanged(Action<float> action) => OnMapZoomChanged += action;

    public void RemoveOnMapZoomChanged(Action<float> action) => OnMapZoomChanged -= action;

    public void AddOnCameraMove(Action<Vector3> action) => OnCameraMove += action;

    public void RemoveOnCameraMove(Action<Vector3> action) => OnCameraMove -= action;

    public override bool OnJobUpdate(float fFrame, IJobTakeData? takeData) => true;

    /// <summary>Shows the changes that the map's data has collected.</summary>
    public void RefreshModifyNodes()
    {
        // They may also be the next map's, which a script has entered in this frame.
        if (_mapInfoMgr.ModifyNodeList.Count == 0 || _mapLevelShowList.Count == 0)
            return;
        // Taken off first: a change that fails must not come again in every frame.
        MapInfoMgr_ModifyNode[] changes = [.. _mapInfoMgr.ModifyNodeList];
        _mapInfoMgr.ModifyNodeList.Clear();
        var shown = clears;
        var removedGroups = new Dictionary<(int Level, int Layer), HashSet<int>>();
        foreach (var change in changes)
        {
            // Scripts hear of each part, and may leave the map.
            if (shown != clears)
                return;
            if (!_mapLevelShowList.TryGetValue(change.levelID, out var level) || change.layerID >= level.GetLayerCount())
            {
                EngineLog.Error($"Map {_mapID} has no layer {change.layerID} on level {change.levelID}; a change of its group {change.groupID} is not shown");
                continue;
            }
            if (change.AddOrRemove)
            {
                for (var i = 0; i < change.cells!.Count && shown == clears; i++)
                    level.ShowNode(change.layerID, change.cells[i], change.groupID, change.childID);
                continue;
            }
            level.HideNode(change.layerID, change.groupID, change.childID);
            if (!change.RemoveGroup)
                continue;
            if (!removedGroups.TryGetValue((change.levelID, change.layerID), out var groups))
                removedGroups.Add((change.levelID, change.layerID), groups = []);
            groups.Add(change.groupID);
        }
        foreach (var ((level, layer), groups) in removedGroups)
        {
            if (shown != clears)
                return;
            _mapLevelShowList[level].RemoveGroup(layer, groups);
        }
    }

    /// <summary>Adds a part to a block, if that is shown.</summary>
    public void ShowNode(int levelID, int layerID, Vector2Int cellPos, int groupID, int childID) =>
        _mapLevelShowList[levelID].ShowNode(layerID, cellPos, groupID, childID);

    public void HideNode(int levelID, int layerID, int groupID, int childID) => _mapLevelShowList[levelID].HideNode(layerID, groupID, childID);

    /// <summary>What a group looks like.</summary>
    public GroupInfo GetGroupNodeInfo(int levelID, int layerID, int groupID) =>
        LayerOf(levelID, layerID).GroupInfoList[Placement(levelID, layerID, groupID).GroupInfoID];

    /// <summary>The cell of a group.</summary>
    public Vector2Short GetGroupNodePos(int levelID, int layerID, int groupID) => Placement(levelID, layerID, groupID).pos;

    /// <summary>The scene objects of a group on the present level; null for parts without one.</summary>
    public List<GameObject?> GetNodeDataByGroupID(int layerID, int groupID) => _curLevelShow?.GetNodeDataByGroupID(layerID, groupID) ?? [];

    private MapLayerInfo LayerOf(int levelID, int layerID) => _mapInfo!.LODList[levelID].DetailInfo.LayerList[layerID];

    private GroupNode Placement(int levelID, int layerID, int groupID) => _mapInfoMgr.FindGroup(_mapID, LayerOf(levelID, layerID), groupID)
        ?? throw new KeyNotFoundException($"There is no group {groupID} on layer {layerID} of map {_mapID}");

    private void InitShowList()
    {
        var map = _mapInfo!;
        for (var id = 0; id < map.LODList.Count; id++)
        {
            var show = new MapLevelShow(_mapID, id, _rootObj);
            show.SetMapLayerInfo(map.LODList[id].DetailInfo, map.BoundaryMin, map.BoundaryMax, map.Seamless, map.CellSize);
            _mapLevelShowList.Add(id, show);
        }
        seenScreen = new(Screen.Width, Screen.Height);
        RefreshLandCameraBoundDifference();
    }

    private void ReportLoading()
    {
        // Between the levels' distances there may be nothing to show, and nothing to wait for.
        var loads = _curLevelShow?.GetLoadingCount() ?? 0;
        if (loads == 0)
            _waiteLoading = false;
        OnMapLoading?.Invoke(loads);
    }

    /// <summary>A larger window shows more of the map.</summary>
    private void FollowScreen()
    {
        var screen = new Vector2Int(Screen.Width, Screen.Height);
        if (screen == seenScreen)
            return;
        seenScreen = screen;
        FollowView();
    }
}
