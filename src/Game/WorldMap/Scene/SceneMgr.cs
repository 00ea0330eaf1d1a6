using System;
using System.Collections.Generic;
using Brimhold.Engine;
using Brimhold.Toolkit.Script;
using Brimhold.Toolkit.Settings;
using OpenScripts.GameApp.LODMap.Bridge;
using OpenScripts.GameApp.LODMap.Tools;
using OpenScripts.GameApp.LODMap.Tools.ResourcesTool;
using Quarn.Runtime;

namespace Brimhold.Game.WorldMap;

/// <summary>
/// The scripts' way into a world map and out of it. Entering takes several loads; until the last of them is there, the map that was
/// shown before stays. Whoever enters another map or leaves meanwhile ends the earlier entry, whose callbacks then never come. Only when
/// the other map can't be entered does the earlier one go on.
/// </summary>
public class SceneMgr : Singleton<SceneMgr>
{
    private readonly LODMapQualityBridge _LODMapQualityBridge = new();
    private readonly Dictionary<int, LODMapDataBridge> _LODMapDataBridgeList = [];
    private WorldScene? _curShow;
    private bool _gameMode = true;
    private MapInfo? _curMapInfo;
    private LODMapDataBridge? _LODMapDataBridge;
    private Action<float>? _LoadingCallback;
    private Action<bool>? _actionComplete;

    /// <summary>The most loads that the present entry has waited for at once.</summary>
    private int _loadCount;

    /// <summary>Changes whenever the answers to an earlier entry's loads must not count any more.</summary>
    private int entry;

    /// <summary>The entry whose map is shown. While a later one is under way, its scripts would take this map's progress for theirs.</summary>
    private int shownEntry;

    public SceneMgr()
    {
        GameSession.Ending += Clear;
        GameSession.Ended += () => LODCameraBridge?.Forget();
    }

    /// <summary>null once the game mode has been switched off.</summary>
    public LODCameraBridge? LODCameraBridge { get; private set; } = new();

    /// <param name="sceneCamera">The object with the map's camera. In the game the client's own camera is used.</param>
    /// <param name="actionReqLocation">Called when the map stands, to have the camera placed.</param>
    /// <param name="actionComplete">Gets true when all that is in view has loaded; false, at once, when the map can't be shown.</param>
    /// <param name="LoadingCallback">Gets the progress, which goes back when further loads come up; 1 is the last one.</param>
    /// <param name="initBusiness">Whether the map has places that scripts show by themselves, see <see cref="LODMapBusinessMgr"/>.</param>
    public void EnterScene(
        int mapID, GameObject sceneCamera, Action? actionReqLocation, Action<bool>? actionComplete, Action<float>? LoadingCallback, bool initBusiness)
    {
        var begun = ++entry;
        var nodes = InfoMgr.GetInstance().GetInfoMgr<NodeInfoMgr>();
        ResourceMgr.GetInstance().Init();
        nodes.LoadNodeInfoFile(() =>
        {
            if (begun == entry)
                InfoMgr.GetInstance().GetInfoMgr<MapInfoMgr>().LoadMapInfo(mapID, true, OnMap);
        });

        void OnMap(MapInfo? map)
        {
            if (begun != entry)
                return;
            if (map == null)
                Refuse("it could not be read");
            else if (!nodes.IsLoaded)
                Refuse("the list of what stands on maps could not be read");
            else if (initBusiness)
            {
                Singleton<LODMapBusinessMgr>.GetInstance().Init(mapID, () =>
                {
                    if (begun == entry)
                        Show(map);
                });
            }
            else
            {
                Singleton<LODMapBusinessMgr>.GetInstance().ChooseNone();
                Show(map);
            }
        }

        void Show(MapInfo map)
        {
            if (_curShow || sceneCamera)
                _EnterScene(map, sceneCamera, actionReqLocation, actionComplete, LoadingCallback);
            else
                Refuse("its camera has gone");
        }

        void Refuse(string reason)
        {
            EngineLog.Error($"Map {mapID} can't be entered, since {reason}");
            shownEntry = begun;
            if (_actionComplete != null || _LoadingCallback != null)
                GetLODMapMgr()?.ReportAgain();
            actionComplete?.Invoke(false);
        }
    }

    /// <param name="destroy">false leaves the map's objects in the scene; whoever does so replaces the scene.</param>
    public void ExitScene(bool destroy)
    {
        entry++;
        Leave(destroy);
    }

    /// <summary>Leaves the map and forgets what was loaded and changed on any map.</summary>
    public void Clear()
    {
        ExitScene(false);
        Singleton<LODMapBusinessMgr>.GetInstance().Clear();
        _LODMapDataBridgeList.Clear();
        InfoMgr.GetInstance().GetInfoMgr<MapInfoMgr>().Clear();
        ResourceMgr.GetInstance().Clear();
    }

    /// <returns>null while no map is shown.</returns>
    public WorldScene? GetWorldScene() => _curShow;

    /// <inheritdoc cref="GetWorldScene"/>
    public LODMapMgr? GetLODMapMgr() => _curShow?.GetLODMapMgr();

    public LODCameraBridge? GetLODCameraBridge() => LODCameraBridge;

    /// <inheritdoc cref="GetWorldScene"/>
    public LODMapDataBridge? GetLODMapDataBridge() => _LODMapDataBridge;

    /// <returns>null for a map that hasn't been shown yet.</returns>
    internal LODMapDataBridge? GetLODMapDataBridge(int mapID) => _LODMapDataBridgeList.GetValueOrDefault(mapID);

    public LODMapQualityBridge GetLODMapQualityBridge() => _LODMapQualityBridge;

    /// <summary>The map that was shown last.</summary>
    public MapInfo? GetMapInfo() => _curMapInfo;

    /// <param name="v">false is for tools: the map uses the camera that it is given, and scripts hear no touches from then on.</param>
    public void SetGameMode(bool v)
    {
        _gameMode = v;
        if (!v)
            LODCameraBridge = null;
    }

    public bool GetGameMode() => _gameMode;

    public void SetWorldMapShow(WorldScene? show) => _curShow = show;

    private void _EnterScene(MapInfo map, GameObject sceneCamera, Action? actionReqLocation, Action<bool>? actionComplete, Action<float>? LoadingCallback)
    {
        var mapID = map.FileInfo.MapID;
        if (_gameMode && GameConfig.HasInstance() && GameConfig.Instance.mainCameraRoot is { } root && root)
            root.Transform.SetPositionAndRotation(Vector3.Zero, Quaternion.Identity);
        // The scene may have gone with its camera's object.
        if (!_curShow)
            Leave(true);
        EndTouches();
        LODCameraBridge?.Close();
        _LODMapDataBridge?.Clear();
        if (_curShow == null)
        {
            _curShow = sceneCamera.AddComponent<WorldScene>();
            _curShow.OnMapLoading = OnMapLoading;
            _curShow.OnGone = OnSceneGone;
        }
        _curMapInfo = map;
        (_actionComplete, _LoadingCallback, _loadCount, shownEntry) = (actionComplete, LoadingCallback, 0, entry);
        _curShow.ShowMap(mapID);
        LODCameraBridge?.InitCamera();
        if (!_LODMapDataBridgeList.TryGetValue(mapID, out _LODMapDataBridge))
            _LODMapDataBridgeList.Add(mapID, _LODMapDataBridge = new LODMapDataBridge(mapID, map));
        _LODMapDataBridge.SetLODMapMgr(_curShow.GetLODMapMgr());
        Singleton<LODMapBusinessMgr>.GetInstance().OnMapShown();
        actionReqLocation?.Invoke();
    }

    private void Leave(bool destroy)
    {
        (_actionComplete, _LoadingCallback) = (null, null);
        if (_curShow is not { } scene)
            return;
        EndTouches();
        LODCameraBridge?.Close();
        _curShow = null;
        scene.OnGone = null;
        scene.Close(destroy);
        EngineObject.Destroy(scene);
        _LODMapDataBridge?.Clear();
        _LODMapDataBridge = null;
    }

    /// <summary>Scripts that follow a drag or a pinch hear of its end while they still listen.</summary>
    private void EndTouches()
    {
        if (_curShow)
            GetLODMapMgr()?.ResetData();
    }

    /// <summary>The map's scene was destroyed by others, and what still loads for it will never be complete.</summary>
    private void OnSceneGone()
    {
        var complete = _actionComplete;
        (_actionComplete, _LoadingCallback) = (null, null);
        complete?.Invoke(false);
    }

    private void OnMapLoading(float loadCount)
    {
        if (shownEntry != entry)
            return;
        if (loadCount != 0)
        {
            _loadCount = Math.Max(_loadCount, (int)loadCount);
            var progress = (_loadCount - loadCount) / _loadCount;
            _LoadingCallback?.Invoke(progress);
            LuaEventMgr.Instance.CallFunc((int)LuaEventDefine.LoadingProcess, progress);
            return;
        }
        // A callback may enter the next map, whose loading has only begun.
        var (ended, complete, loading) = (entry, _actionComplete, _LoadingCallback);
        (_actionComplete, _LoadingCallback) = (null, null);
        complete?.Invoke(true);
        if (ended != entry)
            return;
        loading?.Invoke(1);
        if (ended != entry)
            return;
        LuaEventMgr.Instance.CallFunc((int)LuaEventDefine.LoadingProcess, 1);
    }
}
