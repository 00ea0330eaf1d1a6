using System;
using Brimhold.Engine;
using Brimhold.Game.Tests.Resources;
using Brimhold.Game.WorldMap;
using OpenScripts.GameApp.LODMap.Tools.ResourcesTool;
using OpenScripts.GameApp.LODMap.Tools.SysMessage;

namespace Brimhold.Game.Tests.WorldMap;

/// <summary>A content folder into which maps are written, and the client that reads them from its bundles.</summary>
internal sealed class MapStage : IDisposable
{
    private readonly string usualFolder = MapFiles.AssetFolder;

    public MapStage()
    {
        MapFiles.AssetFolder = Stage.Content.Path;
        MapSingletons.Forget();
    }

    public BundleStage Stage { get; } = new();

    public MapInfoMgr Maps => InfoMgr.GetInstance().GetInfoMgr<MapInfoMgr>();

    /// <summary>Packs what was written, and forgets whatever the authoring side knows.</summary>
    public void Start()
    {
        MapSingletons.Forget();
        Stage.Start();
        ResourceMgr.GetInstance().Init();
        Stage.Updates.Add(_ =>
        {
            SysMessageMgr.GetInstance().LateUpdate();
            ResourceMgr.GetInstance().LateUpdate();
        });
    }

    /// <summary>The file of a path such as the tools name it.</summary>
    public string PathOf(string file) => MapFiles.AssetFolder + file;

    /// <summary>
    /// Two levels with cells of 10 and 20 units, from (-20, 0) to (100, 50). Group 7, a tower, stands on both; group 9, a well, on the nearer.
    /// </summary>
    public static MapInfo SmallMap(int id)
    {
        var map = new MapInfo
        {
            FileInfo = new() { MapID = id, MapName = "Isle" },
            BoundaryMin = new(-20, 0),
            BoundaryMax = new(100, 50),
            CellSize = 10,
            CellWidth = 12,
            CellHeight = 5,
            MapClipSize = 50,
            Cloud = "Clouds",
        };
        foreach (var width in (int[])[10, 20])
        {
            var layer = new MapLayerInfo { CellWidth = width };
            layer.GroupInfoList.Add(1, new() { GroupName = "Tower", Children = { new() { NodeID = 3, Scale = Vector3.One }, new() { NodeID = 4 } }, Cells = { new(0, 0) } });
            layer.GroupPosList.Add(7, new() { pos = new(11, 3), GroupInfoID = 1 });
            layer.CellInfoList.Add(new(11, 1), new() { Nodes = { new() { ChildID = 0 }, new() { ChildID = 1 } }, GroupIDList = { 7 } });
            map.LODList.Add(new() { Distance = width, DetailInfo = { LayerList = { layer } } });
        }
        var nearest = map.LODList[0].DetailInfo.LayerList[0];
        nearest.GroupInfoList.Add(2, new() { GroupName = "Well", Children = { new() { NodeID = 5 } } });
        nearest.GroupPosList.Add(9, new() { pos = new(2, 3), GroupInfoID = 2 });
        nearest.CellInfoList.Add(new(2, 3), new() { Nodes = { new() { GroupListID = 1 } }, GroupIDList = { 7, 9, 55 } });
        return map;
    }

    /// <summary>Writes the map whole and in pieces.</summary>
    public void Write(MapInfo map)
    {
        Maps.AddMapInfo(map, false);
        Maps.SaveMapInfo(map.FileInfo.MapID);
        new MapClipTool2().ClipMap(map.FileInfo.MapID);
    }

    public void Dispose()
    {
        ResourceMgr.GetInstance().Clear();
        MapSingletons.Forget();
        MapFiles.AssetFolder = usualFolder;
        Stage.Dispose();
    }
}
