using System;
using Brimhold.Engine;
using Brimhold.Toolkit.Render;

namespace HexTiles;

public enum MapStatus
{
    Empty = 0,
    Initialize = 1,
    InitComplete = 2,
    Hide = 3,
    Show = 4,
}

/// <summary>
/// The land of hexagonal tiles, on a scene object of its own. It loads in steps, one a frame, and then builds what the camera sees
/// and drops what it has left. There is one at a time: <see cref="Create"/> begins it, <see cref="Destroy"/> leaves nothing of it.
/// </summary>
public partial class HexTileMap
{
    private static int chunkSize = 10;

    private Action? ActionReqLocation;
    private HexMapData? m_HexMapData;

    /// <summary>The map has ended. Whoever is told of something may end it, so that loops must look.</summary>
    private bool released;

    public event Action<HexTileMap>? onMapCreate;
    public event Action<HexTileMap>? onMapShow;
    public event Action<HexTileMap>? onMapHide;

    /// <summary>The view has moved, and all layers have followed it.</summary>
    public event Action<HexTileMap>? onMapViewRangChanged;

    /// <summary>Once a frame.</summary>
    public event Action<HexTileMap>? onMapUpdate;

    // The measures of the last map stay until the next one's profile has arrived.

    public static HexTileMap? Instance { get; private set; }

    public static MapCellLayout MapCellLayout { get; set; }

    /// <summary>From a cell's corner to the opposite one; the side of a square cell.</summary>
    public static float tileDiameter { get; set; } = 8;

    /// <summary>Cells along one side of a piece of drawn grid.</summary>
    public static int ChunkSize
    {
        get => chunkSize;
        set
        {
            if (value < 1)
                throw new ArgumentOutOfRangeException(nameof(value), "ChunkSize must be at least 1");
            chunkSize = value;
        }
    }

    public static Material? SplineRoadMaterial { get; private set; }
    public static Material? SurfaceMapview { get; private set; }

    /// <summary>For water and its banks.</summary>
    public static Material? TerrainObject { get; private set; }

    /// <summary>Keeps the ground from being drawn where water lies.</summary>
    public static Material? HoleMask { get; private set; }

    /// <summary>For the ground.</summary>
    public static Material? TerrainDebug { get; private set; }

    /// <summary>For the grid of normal cells.</summary>
    public Material? NormalMaterial { get; private set; }

    public string MapID { get; private set; } = "";

    public MapStatus MapStatus { get; private set; }

    /// <summary>null until it has arrived, and for good when it is missing or describes no map.</summary>
    public HexMapProfile? CurrentProfile { get; private set; }

    /// <summary>What lies on the cells; null until the map is built, because some of its files may still be on their way before.</summary>
    public HexMapData? HexMapData
    {
        get
        {
            if (m_HexMapData is null && CurrentProfile && MapStatus >= MapStatus.Hide)
            {
                m_HexMapData = new HexMapData();
                m_HexMapData.Init(MapID, this);
            }
            return m_HexMapData;
        }
    }

    public Camera? MainCamera { get; private set; }

    public Vector3 position
    {
        get => Transform.Position;
        set => Transform.Position = value;
    }

    /// <summary>In degrees.</summary>
    public Vector3 rotation
    {
        get => Transform.EulerAngles;
        set => Transform.EulerAngles = value;
    }

    /// <summary>The whole map in columns and rows.</summary>
    public Rect rect => new(0, 0, WorldMapDesc.tileResoX, WorldMapDesc.tileResoZ);

    /// <summary>The cell that <see cref="OnSelectTile"/> lights up.</summary>
    public HexCoords SelectedTile { get; set; } = HexCoords.zero;

    /// <param name="reqLocationCallback">Called once when the map is built. It then waits for <see cref="SetLocation"/>; without the callback it shows itself.</param>
    /// <param name="loadingCallback">Gets the progress, at the end 1.</param>
    /// <param name="initLayer">Which of <see cref="LayerType.Terrain"/> and <see cref="LayerType.Grid"/> the loading waits for.</param>
    public static HexTileMap Create(GameObject? parent, string idMap, Action? reqLocationCallback, Action<float>? loadingCallback, ushort initLayer)
    {
        var root = new GameObject("Hex tile map");
        root.Transform.SetParent(parent ? parent.Transform : null, false);
        var map = root.AddComponent<HexTileMap>();
        map.Init(idMap, reqLocationCallback, loadingCallback, initLayer);
        return map;
    }

    public void Show()
    {
        GameObject.SetActive(true);
        OnShow();
    }

    public void Hide()
    {
        GameObject.SetActive(false);
        OnHide();
    }

    /// <summary>Gives everything back and ends the map's scene object. What is still loading calls nobody back.</summary>
    public void Destroy()
    {
        if (released)
            return;
        if (MapStatus == MapStatus.Show)
            Hide();
        Release();
        DestroyNow(GameObject);
    }

    public void ClearEvents() => (onMapCreate, onMapShow, onMapHide, onMapViewRangChanged, onMapUpdate) = (null, null, null, null, null);

    /// <summary>Runs that many frames at once.</summary>
    public void ForceUpdate(int nTime)
    {
        for (var i = 0; i < nTime && !released; i++)
            Update();
    }

    protected override void Awake() => MainCamera = CameraMgr.Instance.GetEnableMainCamera();

    /// <summary>The scene may end without anybody leaving the map.</summary>
    protected override void OnDestroy()
    {
        Release();
        if (ReferenceEquals(Instance, this))
            Instance = null;
    }

    protected override void Update()
    {
        if (MapStatus != MapStatus.Show)
        {
            MapLoadingManager.Instance.Update();
        }
        else if (MainCamera)
        {
            UpdateCameraView();
            UpdateLayers();
            if (!released)
                Arrivals.Instance.Update();
            if (!released)
                MapLoadingManager.Instance.Update();
        }
        onMapUpdate?.Invoke(this);
    }

    /// <summary>Layers first, while the services still live by which they give back what they have borrowed.</summary>
    private void Release()
    {
        if (released)
            return;
        released = true;
        LODManager.instance.onLodChanged -= OnLodChanged;
        ReleaseLayers();
        HexMapData.Destroy(m_HexMapData);
        MapLoadStepProof.Destroy(m_ProfileProof);
        m_ProfileProof = null;
        ActionReqLocation = null;
        MapLoadingManager.Instance.Destroy();
        DataBase.Instance.Destroy();
        MapTrapezoidManager.Instance.Destroy();
        UnLoad();
        ClearEvents();
        Arrivals.Instance.Destroy();
        ResLoadManager.Instance.Destroy();
    }

    private void OnShow()
    {
        if (!Expect(MapStatus is MapStatus.Hide or MapStatus.Show, nameof(OnShow)))
            return;
        MapStatus = MapStatus.Show;
        if (MainCamera)
            UpdateCameraView();
        onMapShow?.Invoke(this);
    }

    private void OnHide()
    {
        MapStatus = MapStatus.Hide;
        HideLayers();
        onMapHide?.Invoke(this);
    }

    private bool Expect(bool holds, string step)
    {
        if (!holds)
            Quarn.Runtime.Log.Error("Map {0} Error：{1}", step, MapStatus);
        return holds;
    }
}
