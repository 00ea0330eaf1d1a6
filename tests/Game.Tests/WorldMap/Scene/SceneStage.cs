using System;
using System.Collections.Generic;
using System.Linq;
using Brimhold.Engine;
using Brimhold.Game.Startup;
using Brimhold.Game.Tests.Resources;
using Brimhold.Game.WorldMap;
using Brimhold.Toolkit.Settings;
using OpenScripts.GameApp.LODMap.Tools.ResourcesTool;
using OpenScripts.GameApp.LODMap.Tools.SysMessage;

namespace Brimhold.Game.Tests.WorldMap;

/// <summary>The game's cameras and the files of two maps, as a script finds them. Map 1 has clouds, and a house on cell (50, 50) that is seen at first.</summary>
internal sealed class SceneStage : IDisposable
{
    private readonly string usualFolder = MapFiles.AssetFolder;

    /// <param name="routines">With the game's root object, which spreads work over frames.</param>
    /// <param name="write">Writes more content, or damages what is there.</param>
    public SceneStage(bool routines = false, Action<BundleStage>? write = null, int width = 0, int height = 0)
    {
        Stage = new BundleStage(width, height);
        MapFiles.AssetFolder = Stage.Content.Path;
        MapSingletons.Forget();
        WriteTemplate("House", """{ "type": "MeshFilter", "fields": { "mesh": { "builtin": "Quad" } } }, { "type": "MeshRenderer", "fields": { "materials": [{ "builtin": "Lit/Colour" }] } }""");
        WriteTemplate("Skies", """{ "type": "CloudMgr" }""");
        var nodes = new NodeCollection { NodeDic = { [1] = new() { NodeID = 1, PrefabName = "House" } } };
        SerializeClass.GetInstance().Save_NodeCollection(MapFiles.AssetFolder + "/NodeCollection.bytes", nodes);
        WriteMap(1, "Skies");
        WriteMap(2, "");
        WriteNode("Inn_", 1);
        WriteNode("Mill_", 2);
        WriteNode("Inn", 1);
        var places = new LODMapBusinessInfo { IDCache = 3 };
        for (var id = 1; id <= 3; id++)
            places.NodeList.Add(id, new() { ID = id, NodeName = "Inn", CellX = (short)(48 + id), CellY = 48, Desc = $"Inn {id}" });
        SerializeClass.GetInstance().Save_LODMapBusinessInfo(MapFiles.AssetFolder + LODMapBusinessInfoMgr.GetFileName(1), places);
        write?.Invoke(Stage);
        MapSingletons.Forget();
        Stage.Start();
        if (routines)
            new GameObject("Game").AddComponent<Root>();
        Camera = new GameObject("Camera").AddComponent<Camera>();
        var config = new GameObject("Config").AddComponent<GameConfig>();
        (config.worldCamera, config.mainCameraRoot) = (Camera, new GameObject("CameraRoot"));
    }

    public BundleStage Stage { get; }

    public Camera Camera { get; }

    public SceneMgr Scenes => SceneMgr.GetInstance();

    /// <summary>What the entries' callbacks have told: the map, and whether it came.</summary>
    public List<(int Map, bool Succeeded)> Ends { get; } = [];

    /// <summary>The objects that can be seen and were loaded from a template.</summary>
    public static GameObject[] Seen(string name) =>
        [.. GameObject.FindAll<Transform>().Where(t => t.Name.StartsWith(name, StringComparison.Ordinal)).Select(t => t.GameObject)];

    public void Enter(int map, bool initBusiness = false, Action<float>? progress = null) =>
        Scenes.EnterScene(map, Camera.GameObject, () => Scenes.GetLODMapMgr()!.CameraTranslationTo(new Vector3(505, 0, 505)), succeeded => Ends.Add((map, succeeded)), progress, initBusiness);

    public void EnterAndWait(int map, bool initBusiness = false)
    {
        var ends = Ends.Count;
        Enter(map, initBusiness);
        Stage.Until(() => Ends.Count > ends);
        Stage.Frame(3);
    }

    public static string MapFile(int map) => $"{MapFiles.AssetFolder}/Res/LODMap/MapInfo/MapClip_{map}_v4/LODMapInfo_{map}_v4.bytes";

    public void Dispose()
    {
        Scenes.ExitScene(true);
        ResourceMgr.GetInstance().Clear();
        MapSingletons.Forget();
        MapFiles.AssetFolder = usualFolder;
        Stage.Dispose();
    }

    private static void WriteMap(int id, string clouds)
    {
        var map = MapViewStage.Map(id, 2, MapViewStage.Level(0), MapViewStage.Level(400));
        (map.Cloud, map.MapClipSize) = (clouds, 500);
        foreach (var level in map.LODList)
            MapViewStage.Place(level, 0, 1, 50, 50, new Vector2Short(10, 10));
        var maps = InfoMgr.GetInstance().GetInfoMgr<MapInfoMgr>();
        maps.AddMapInfo(map, false);
        maps.SaveMapCollection();
        new MapClipTool2().ClipMap(id);
    }

    /// <summary>A node of one part, which covers one cell of the map.</summary>
    private static void WriteNode(string name, int parts)
    {
        var node = new NodeEditorInfo { NodeName = name };
        var children = new List<NodeChildInfo>();
        for (var i = 0; i < parts; i++)
            children.Add(new() { NodeID = 1, Scale = Vector3.One, Pos = new(i, 0, 0), Bound1 = new(-4, 0, -4), Bound2 = new(4, 0, -4), Bound3 = new(4, 0, 4), Bound4 = new(-4, 0, 4) });
        node.NodeLevelList.Add(1, new() { Children = children });
        SerializeClass.GetInstance().Save_NodeEditorInfo($"{MapFiles.AssetFolder}{NodeEditorInfoMgr.FILE_PATH}{name}.bytes", node);
    }

    private void WriteTemplate(string name, string components) => Stage.Content.Write($"map/{name}.template.json",
        $$"""{ "objects": [ { "name": "{{name}}", "components": [ { "type": "Transform" }, {{components}} ] } ] }""");

    private sealed class Root : GameMain
    {
        protected override void OnInit()
        {
        }
    }
}
