using System;
using System.Linq;
using Brimhold.Engine;
using Brimhold.Game.Startup;
using Brimhold.Game.Tests.Resources;
using Brimhold.Game.WorldMap;
using OpenScripts.GameApp.LODMap.Tools.ResourcesTool;
using OpenScripts.GameApp.LODMap.Tools.SysMessage;

namespace Brimhold.Game.Tests.WorldMap;

/// <summary>A camera over maps that tests put together, with really packed templates: "House", an object, and "Tree", drawn in batches.</summary>
internal sealed class MapViewStage : IDisposable
{
    public const int House = 1, Tree = 2, Ghost = 3;

    /// <param name="routines">With the game's root object, which spreads a refresh over frames.</param>
    public MapViewStage(bool routines = true, int width = 0, int height = 0, Action<BundleStage>? write = null)
    {
        Stage = new BundleStage(width, height);
        foreach (var name in (string[])["House", "Tree"])
        {
            Stage.Content.Write($"map/{name}.template.json", $$"""
                { "objects": [ { "name": "{{name}}", "components": [ { "type": "Transform", "fields": { "localScale": { "x": 2, "y": 2, "z": 2 } } },
                  { "type": "MeshFilter", "fields": { "mesh": { "builtin": "Quad" } } },
                  { "type": "MeshRenderer", "fields": { "materials": [{ "builtin": "Lit/Colour" }] } } ] } ] }
                """);
        }
        Stage.WriteTemplate("map", "Bare");
        write?.Invoke(Stage);
        Stage.Start();
        MapSingletons.Forget();
        ResourceMgr.GetInstance().Init();
        var nodes = InfoMgr.GetInstance().GetInfoMgr<NodeInfoMgr>();
        nodes.CreateNode(House, "House");
        nodes.AddNodeInfo(Tree, "Tree", (int)NodeShowType.Instancing);
        nodes.AddNodeInfo(Ghost, "Missing", (int)NodeShowType.Instancing);
        if (routines)
            new GameObject("Game").AddComponent<Root>();
        Camera = new GameObject("Camera").AddComponent<Camera>();
        View = new LODMapMgr(Camera);
        Stage.Updates.Add(delta =>
        {
            GPUInstanceMgr.GetInstance().Update(delta);
            SysMessageMgr.GetInstance().LateUpdate();
            View.LateUpdate(delta);
            ResourceMgr.GetInstance().LateUpdate();
        });
    }

    public BundleStage Stage { get; }

    public Camera Camera { get; }

    public LODMapMgr View { get; }

    public TouchCamera Touch => Camera.GetComponent<TouchCamera>()!;

    /// <summary>The objects that can be seen, by name.</summary>
    public static GameObject[] Seen(string name) =>
        [.. GameObject.FindAll<MeshRenderer>().Where(r => r.Name.StartsWith(name, StringComparison.Ordinal)).Select(r => r.GameObject)];

    /// <summary>Levels of one layer each, on a map of 1000 by 1000 units with cells of 10, seen from above.</summary>
    public static MapInfo Map(int id, byte seamless, params MapLevelInfo[] levels) => new()
    {
        FileInfo = new() { MapID = id },
        BoundaryMax = new(1000, 1000),
        CellSize = 10,
        NodeCellSize = 10,
        CellWidth = 100,
        CellHeight = 100,
        Seamless = seamless,
        LODList = [.. levels],
        CameraInfo = new()
        {
            DefaultZoom = 100,
            CamZoomMin = 20,
            CamZoomMax = 1000,
            CameraRotation = new(90, 0, 0),
            FOV = 60,
            ClippingNear = 1,
            ClippingFar = 3000,
            AutoScrollDistance = 500,
            AutoScrollDelay = 1,
            AutoScrollSpeedMax = 1000,
            MouseZoomFactor = 20,
        },
    };

    /// <summary>A level with blocks of 50 units.</summary>
    public static MapLevelInfo Level(float distance) => new() { Distance = distance, DetailInfo = { LayerList = { new() { CellWidth = 50 } } } };

    /// <summary>Puts a group with one part onto a cell of the map, listed in the blocks around it.</summary>
    public static void Place(MapLevelInfo level, int group, int node, int cellX, int cellY, params Vector2Short[] blocks)
    {
        var layer = level.DetailInfo.LayerList[0];
        layer.GroupInfoList.TryAdd((ushort)node, new() { GroupName = $"Kind{node}", Children = { new() { NodeID = node, Scale = Vector3.One } } });
        layer.GroupPosList[group] = new() { pos = new(cellX, cellY), GroupInfoID = (ushort)node };
        foreach (var block in blocks)
        {
            if (!layer.CellInfoList.TryGetValue(block, out var cell))
                layer.CellInfoList.Add(block, cell = new());
            cell.GroupIDList.Add(group);
            cell.Nodes.Add(new() { GroupListID = (short)(cell.GroupIDList.Count - 1) });
        }
    }

    public void Show(MapInfo map)
    {
        InfoMgr.GetInstance().GetInfoMgr<MapInfoMgr>().AddMapInfo(map, false);
        View.ShowMap(map.FileInfo.MapID);
    }

    /// <summary>Has the camera look at a place of the ground.</summary>
    public void Look(float x, float z) => View.CameraTranslationTo(new Vector3(x, 0, z));

    /// <summary>Runs frames until the map waits for nothing.</summary>
    public void Settle()
    {
        Frame(3);
        var waiting = true;
        View.OnMapLoading += Report;
        View.SetCameraPosition(Camera.Transform.Position);
        Stage.Until(() => !waiting);
        View.OnMapLoading -= Report;
        Frame(2);

        void Report(float loads) => waiting = loads > 0;
    }

    public void Frame(int count = 1, float delta = 1 / 60f) => Stage.Frame(count, delta);

    public void Dispose()
    {
        View.Close();
        ResourceMgr.GetInstance().Clear();
        MapSingletons.Forget();
        Stage.Dispose();
    }

    private sealed class Root : GameMain
    {
        protected override void OnInit()
        {
        }
    }
}
