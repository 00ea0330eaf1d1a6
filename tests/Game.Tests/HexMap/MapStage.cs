using System;
using System.Collections.Generic;
using System.IO;
using System.Linq;
using Brimhold.Engine;
using Brimhold.Game.Tests.Resources;
using Brimhold.Toolkit.Render;
using Brimhold.Toolkit.Resources;
using Brimhold.Toolkit.Settings;
using HexTiles;
using Quarn.Modular.Ioc;

namespace Brimhold.Game.Tests.HexMap;

/// <summary>
/// A map of one data chunk that is really packed and loaded, with a camera that looks straight down on it. What stands on the map
/// comes from a <see cref="Things"/> that lends and counts.
/// </summary>
internal sealed class MapStage : IDisposable
{
    /// <param name="profile">Fields of the profile besides those that every test wants.</param>
    /// <param name="write">Fills in what the map has.</param>
    /// <param name="files">Writes more files, or damages what is there.</param>
    public MapStage(string profile = "", Action<HexChunkData, TileObjChunkData>? write = null, int width = 0, int height = 0, Action<BundleStage>? files = null)
    {
        Files = new BundleStage(width, height);
        IoCRepository.Instance.Bind<IAssetPoolService>(Things);
        (HexTileMap.MapCellLayout, HexTileMap.tileDiameter, HexTileMap.ChunkSize) = (MapCellLayout.Hex, 8, 10);
        var size = CommonDefine.MapConfig.chunkDataTileCnt;
        var cells = HexChunkData.CreateDefault(0, 0, size, null);
        var things = TileObjChunkData.CreateDefault(0, 0, size, null);
        write?.Invoke(cells, things);
        Write("map_0_0", cells);
        Write("0_0_o", things);
        Write("surface_0_0", MapLandformChunkData.CreateDefault(0, 0, size, null));
        Files.Content.Write("scene/land/texture/Note.txt", "A map has two bundles.");
        Files.Content.Write("scene/land/config/HexMapProfile.data.json", $$"""
            { "type": "HexMapProfile", "fields": { "mapID": "land", "mapWidth": 60, "mapHeight": 60, "HaveTileData": true, "ShowMapGrid": true,
              "resProtoDic": { "asset": "Kinds" }, "NormalMaterial": { "builtin": "Lit/Colour" }, "SurfaceMapview": { "builtin": "Lit/Colour" }, "TileType": { "builtin": "Lit/Colour" }{{profile}} } }
            """);
        Files.Content.Write("scene/land/config/Kinds.data.json", """
            { "type": "MapResData", "fields": { "m_Items": [ { "id": 7, "assetInfo": "Oak" }, { "id": 8, "assetInfo": "Oak_old" }, { "id": 9, "assetInfo": "Rock" } ] } }
            """);
        files?.Invoke(Files);
        Files.Start();
        Camera = new GameObject("Camera") { Tag = "MainCamera" }.AddComponent<Camera>();
        new GameObject("GameApp").AddComponent<GameConfig>().worldCamera = Camera;
        CameraMgr.Instance.SwitchCameraStackIgnoreLimit(E_Camera_Type.TYPE_CAMERA_MAIN, false);
        Camera.Transform.Rotation = Quaternion.Euler(90, 0, 0);
        Map = HexTileMap.Create(null, "land", null, null, 0);
        LookAt(20, 20);
    }

    public BundleStage Files { get; }

    public Camera Camera { get; }

    public HexTileMap Map { get; }

    public LentThings Things { get; } = new();

    /// <summary>Loads the map until it has shown everything.</summary>
    public MapStage Show()
    {
        Files.Until(() => Map.MapStatus == MapStatus.Show && Map.MapLayers!.Values.All(layer => layer.isVisible));
        return this;
    }

    /// <summary>Moves the camera above a cell.</summary>
    /// <param name="height">Sees about as far to each side.</param>
    public void LookAt(int column, int row, float height = 40)
    {
        var place = Map.HexPositionToWorldPosition(HexCoords.CreateFromOffset(column, row));
        Camera.Transform.Position = place + new Vector3(0, height, 0);
    }

    public void Frame(int count = 1) => Files.Frame(count);

    public void Dispose()
    {
        Map.Destroy();
        Files.Dispose();
    }

    private void Write(string name, IBinaryStream document)
    {
        var bytes = new MemoryStream();
        document.Export(new BinaryWriter(bytes));
        Files.Content.Write($"scene/land/config/{name}.bytes", bytes.ToArray());
    }
}

/// <summary>A pool that makes an instance of whatever it is asked for, at once or when the test says so.</summary>
internal sealed class LentThings : IAssetPoolService
{
    private readonly List<(string Name, Action<EngineObject?>? Callback)> waiting = [];
    private readonly HashSet<EngineObject> lent = [];

    /// <summary>Lets everybody wait for <see cref="Deliver"/>.</summary>
    public bool IsLate { get; set; }

    /// <summary>The names of what was asked for and hasn't been delivered.</summary>
    public IEnumerable<string> Awaited => waiting.Select(request => request.Name);

    /// <summary>Makes what is asked for by these names. Others are plain scene objects.</summary>
    public Dictionary<string, Func<EngineObject>> Makers { get; } = [];

    /// <summary>The names of what is in use, in order.</summary>
    public string[] Lent => [.. lent.Select(thing => thing.Name).Order(StringComparer.Ordinal)];

    public GameObject Find(string name) => (GameObject)lent.First(thing => thing.Name == name);

    public void RequestAsset(
        string name, bool bAsync, Action<EngineObject?>? callback, Type? type = null, ResourceLoadType eLoadType = ResourceLoadType.NormalLoad, int nPreloadCnt = 1)
    {
        waiting.Add((name, callback));
        if (!IsLate)
            Deliver();
    }

    public void Deliver()
    {
        foreach (var (name, callback) in waiting.ToArray())
        {
            var made = Makers.TryGetValue(name, out var make) ? make() : new GameObject();
            made.Name = name;
            lent.Add(made);
            waiting.RemoveAt(0);
            callback?.Invoke(made);
        }
    }

    public void RecyleAsset(EngineObject? obj)
    {
        if (obj is null || !lent.Remove(obj))
            throw new InvalidOperationException($"{obj} was not lent, or is back already");
        EngineObject.Destroy(obj);
    }

    public void RequestAssetAcrossFrames(string name, bool bAsync, Action<EngineObject?>? callback, Type? type = null) =>
        RequestAsset(name, bAsync, callback, type);

    public GameObject? PopPreloadGO(string name) => null;

    public bool DeleteByOutSide(EngineObject? obj) => false;
}
