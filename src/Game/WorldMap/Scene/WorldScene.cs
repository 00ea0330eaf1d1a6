using System;
using System.Collections;
using Brimhold.Engine;
using Brimhold.Toolkit.Render;
using OpenScripts.GameApp.LODMap.Tools.ResourcesTool;
using OpenScripts.GameApp.LODMap.Tools.SysMessage;

namespace Brimhold.Game.WorldMap;

/// <summary>A shown world map with its clouds and its fog; stands on the camera's object and drives all of the map's work in each frame.</summary>
public class WorldScene : Behaviour
{
    /// <summary>Gets the loads that the map still waits for.</summary>
    public Action<float>? OnMapLoading;

    /// <summary>Called when the scene has been destroyed.</summary>
    internal Action? OnGone;

    public bool debugShow;

    private readonly GameObjectLoader _GameObjectLoader = new();
    private LODMapMgr? _WorldMapShow;
    private GameObject? cloudLayer;
    private CloudMgr? _cloudMgr;
    private GameObject? _HeightFog;
    private bool _cloudLayerVisible = true;

    /// <param name="mapID">Must have been loaded. It takes the place of the map that is shown.</param>
    public void ShowMap(int mapID)
    {
        enabled = true; // a closed scene isn't
        if (_WorldMapShow == null)
        {
            _WorldMapShow = new LODMapMgr(GetSceneCamera());
            _WorldMapShow.OnMapLoading += _OnMapLoading;
            _WorldMapShow.OnSeamless += OnSeamless;
        }
        RemoveCloudLayer();
        _WorldMapShow.ShowMap(mapID);
        AddCloudLayer(mapID);
    }

    public void Close() => Close(true);

    /// <param name="destory">false leaves the map's objects in the scene.</param>
    public void Close(bool destory)
    {
        enabled = false;
        if (destory)
            RemoveCloudLayer();
        if (_WorldMapShow is not { } map)
            return;
        _WorldMapShow = null;
        map.Close(destory);
        _GameObjectLoader.Clear();
        GPUInstanceMgr.GetInstance().Clear();
    }

    /// <summary>Loads the clouds and the fog that the map names.</summary>
    public void AddCloudLayer(int mapID)
    {
        if (InfoMgr.GetInstance().GetInfoMgr<MapInfoMgr>().GetMapInfo(mapID) is not { } map)
            return;
        if (map.Cloud != "")
        {
            _GameObjectLoader.LoadGameObject(map.Cloud, (_, _, arrived) =>
            {
                cloudLayer = arrived;
                _cloudMgr = arrived?.GetComponent<CloudMgr>();
                if (_cloudMgr != null)
                    _cloudMgr.SceneCamera = GetSceneCamera();
            });
        }
        if (map.HeightFog != "")
            _GameObjectLoader.LoadGameObject(map.HeightFog, (_, _, arrived) => _HeightFog = arrived);
    }

    /// <summary>Destroys clouds and fog at once, and stops their loads.</summary>
    public void RemoveCloudLayer()
    {
        _GameObjectLoader.Clear();
        EngineObject.DestroyNow(cloudLayer);
        EngineObject.DestroyNow(_HeightFog);
        (cloudLayer, _cloudMgr, _HeightFog) = (null, null, null);
    }

    /// <summary>Shows or hides the clouds and the fog that are there; later ones arrive visible.</summary>
    public void SetCloudLayerVisible(bool v)
    {
        _cloudLayerVisible = v;
        if (_cloudMgr)
            _cloudMgr.GameObject.SetActive(v);
        if (_HeightFog)
            _HeightFog.SetActive(v);
    }

    public void EnableFog() => RenderSettings.Fog = true;

    public void DisableFog() => RenderSettings.Fog = false;

    public Camera GetSceneCamera() =>
        (SceneMgr.GetInstance().GetGameMode() ? CameraMgr.Instance.GetCameraByType(E_Camera_Def.SceneCamera) : GetComponent<Camera>())
        ?? throw new InvalidOperationException("There is no camera that could show the map");

    /// <returns>null after the map was closed.</returns>
    public LODMapMgr? GetLODMapMgr() => _WorldMapShow;

    /// <returns>null while the map has no clouds.</returns>
    public CloudMgr? GetCloudMgr() => _cloudMgr;

    public Routine CustomStartCoroutine(IEnumerator routine) => StartRoutine(routine);

    /// <summary>The camera has gone on at the map's other side, and the clouds go with it.</summary>
    public void OnSeamless(Vector2 delta)
    {
        if (_cloudMgr)
            _cloudMgr.LocateCloud(delta);
    }

    public void _OnMapLoading(float process) => OnMapLoading?.Invoke(process);

    protected override void Update()
    {
        _WorldMapShow?.Update(Time.DeltaTime);
        GPUInstanceMgr.GetInstance().Update(Time.DeltaTime);
    }

    protected override void LateUpdate()
    {
        SysMessageMgr.GetInstance().LateUpdate();
        _WorldMapShow?.LateUpdate(Time.DeltaTime);
        ResourceMgr.GetInstance().LateUpdate();
    }

    protected override void OnDestroy()
    {
        Close(true);
        _GameObjectLoader.Dispose();
        OnGone?.Invoke();
    }
}
