using System;
using System.Collections.Generic;
using System.IO;
using System.Linq;
using System.Runtime.CompilerServices;
using Brimhold.Engine;
using Brimhold.Game.WorldMap;
using Brimhold.Lands;
using Xunit;

namespace Brimhold.Game.Tests.WorldMap;

public sealed class LandTests(MadeLand made) : IClassFixture<MadeLand>
{
    private readonly Land land = made.Land;

    [Fact]
    public void RiversRunDownToWaterAndRoadsKeepToTheLand()
    {
        Assert.True(land.Rivers.Count > 50);
        foreach (var river in land.Rivers)
        {
            for (var i = 1; i < river.Tiles.Length; i++)
            {
                AssertNeighbours(river.Tiles[i - 1], river.Tiles[i]);
                // Towns level the ground a little, a river's bank too.
                Assert.True(land[river.Tiles[i]].Height < land[river.Tiles[i - 1]].Height + 0.6f);
            }
            var mouth = land[river.Tiles[^1]];
            Assert.True(mouth.IsWater || mouth.River, $"{river.Name.English} ends on dry land");
        }
        foreach (var road in land.Roads)
        {
            Assert.All(road.Tiles, tile => Assert.False(land[tile].IsWater));
            for (var i = 1; i < road.Tiles.Length; i++)
                AssertNeighbours(road.Tiles[i - 1], road.Tiles[i]);
        }
    }

    [Fact]
    public void EachPlaceHasGroundOfItsOwnAndEachProvinceItsCity()
    {
        Assert.True(land.Places.Count > 20_000);
        for (var i = 0; i < land.Places.Count; i++)
        {
            var tile = land[land.Places[i].Tile];
            Assert.Equal(i, tile.Place);
            Assert.False(tile.IsWater || tile.River);
        }
        var cities = land.Places.Where(p => p.Kind == PlaceKind.City).ToList();
        Assert.Equal(land.Provinces.Count - 1, cities.Count);
        Assert.Equal(cities.Count, cities.Select(c => c.Name.Thai).Distinct().Count());
        Assert.All(cities, city => Assert.Equal(city, land.Places[land.Provinces[land[city.Tile].Province].City]));
        Assert.Equal([0, 1, 2, 3], land.Provinces.Select(p => p.Alliance).Distinct().Order());
    }

    [Fact]
    public void TheWorldMapReadsBackWhole()
    {
        var files = SerializeClass.GetInstance();
        var map = new MapInfo();
        files.Read_MapInfo(made.Read("LODMapInfo_1_v4.bytes"), map);
        var nodes = new NodeCollection();
        files.Read_NodeCollection(made.Read("NodeCollection.bytes"), nodes);
        Assert.All(nodes.NodeDic.Values, node => Assert.NotEmpty(made.Read(node.PrefabName + ".template.json")));

        var clips = made.Read("LODMapInfo_1_Clip_v4.bytes");
        var tool = new MapClipTool2();
        var index = tool.GetClipInfo(clips);
        var shown = new HashSet<int>();
        for (var level = 0; level < map.LODList.Count; level++)
        {
            var kinds = map.LODList[level].DetailInfo.LayerList[0].GroupInfoList;
            for (var x = 0; x < index.LevelBlockInfo[level].x; x++)
            {
                for (var y = 0; y < index.LevelBlockInfo[level].y; y++)
                {
                    if (tool.GetMapCellInfo(index, clips, level, new(x, y)) is not { } cell)
                        continue;
                    foreach (var node in cell.Nodes)
                    {
                        var group = cell.GroupIDList[node.GroupListID];
                        var part = kinds[tool.GetGroupNode(index, clips, group)!.GroupInfoID].Children[node.ChildID];
                        Assert.Contains(part.NodeID, nodes.NodeDic.Keys);
                        if (level == 0)
                            shown.Add(group);
                    }
                }
            }
        }
        // A place's number is its group's id, and from nearby all places are there, beside the broad rivers and never in them.
        var (rivers, shores) = (Pictures.Rivers(land), Pictures.Shores(land));
        var built = new HashSet<int>();
        for (var i = 0; i < land.Places.Count; i++)
        {
            Assert.Contains(i, shown);
            var group = tool.GetGroupNode(index, clips, i)!;
            Assert.Equal(new Vector2Short(land.Places[i].X, land.Places[i].Y), group.pos);
            var aside = map.LODList[0].DetailInfo.LayerList[0].GroupInfoList[group.GroupInfoID].Children[0].Pos / map.CellSize;
            var tile = land.Places[i].Tile + (int)MathF.Round(aside.x) + (int)MathF.Round(aside.z) * Land.Size;
            Assert.True(rivers[tile] > 0 && shores[tile] > 0, $"{land.Places[i]} stands in water");
            built.Add(tile);
        }
        // Bandits who come and go pitch their tents beside them.
        var bands = new LODMapBusinessInfo();
        files.Read_LODMapBusinessInfo(made.Read("Business_1.bytes"), bands);
        Assert.True(bands.NodeList.Count > 1000);
        Assert.All(bands.NodeList.Values, band =>
        {
            for (var i = 0; i < 9; i++)
                Assert.DoesNotContain(band.CellX + i % 3 - 1 + (band.CellY + i / 3 - 1) * Land.Size, built);
        });
    }

    [Fact]
    public void TerritoriesAreFoundWhereTheirTablesSay()
    {
        var bytes = made.Read("MiniAreaCells_1.bytes");
        int count = BitConverter.ToInt32(bytes), first = 4 + 4 * count;
        Assert.Equal(land.Provinces.Count, count);
        for (var province = 1; province < count; province++)
        {
            var record = first + BitConverter.ToInt32(bytes, 2 + 4 * province);
            Assert.Equal(land.Provinces[province].Tiles, BitConverter.ToUInt16(bytes, record + 1));
            int x = BitConverter.ToInt16(bytes, record + 3), y = BitConverter.ToInt16(bytes, record + 5);
            Assert.Equal(province, land[x, y].Province);
        }
        var neighbours = new ClientFillMapInfo2();
        SerializeClass.GetInstance().Read_ClientFillMapInfo2(made.Read("MiniAreaAdjacent_1.bytes"), neighbours);
        var lines = new AreaLineCollection();
        SerializeClass.GetInstance().Read_AreaLineCollection(made.Read("MiniAreaLine_1.bytes"), lines);
        for (var province = 1; province < count; province++)
        {
            var area = neighbours.IslandList[province];
            Assert.All(area.IDList, other => Assert.Contains((short)province, neighbours.IslandList[other].IDList));
            // Both sides of a line are listed, or it would vanish while its other side belongs to somebody else.
            Assert.All(area.LineList, line =>
            {
                var sides = lines.list[line].CellList.Select(c => land[c.x, c.y].Province).Distinct().ToList();
                Assert.Equal(2, sides.Count);
                Assert.Contains(province, sides);
            });
        }
    }

    [Fact]
    public void TheContinentIsSeenFromAfarAndFromNearby()
    {
        using var stage = new MapViewStage(true, 90, 160, write: s =>
        {
            foreach (var folder in (string[])[Content(), Path.Combine(made.Folder, "worldmap")])
            {
                foreach (var file in Directory.GetFiles(folder, "*", SearchOption.AllDirectories))
                    s.Content.Write("worldmap/" + Path.GetRelativePath(folder, file), File.ReadAllBytes(file));
            }
        });
        var nodes = new NodeCollection();
        SerializeClass.GetInstance().Read_NodeCollection(made.Read("NodeCollection.bytes"), nodes);
        foreach (var node in nodes.NodeDic.Values.Where(n => n.NodeID > MapViewStage.Ghost))
            InfoMgr.GetInstance().GetInfoMgr<NodeInfoMgr>().AddNodeInfo(node.NodeID, node.PrefabName, node.NodeShowType);
        new GameObject("Sun").AddComponent<Light>().Transform.Rotation = Quaternion.Euler(50, 0, 0);
        var loaded = false;
        InfoMgr.GetInstance().GetInfoMgr<MapInfoMgr>().LoadMapInfo(1, true, map => loaded = map != null);
        stage.Stage.Until(() => loaded);
        stage.View.ShowMap(1);
        stage.Frame(2);
        foreach (var zoom in (float[])[1500, 3000, 12000])
        {
            stage.View.SetZoom(zoom);
            Assert.True(Color(Landform.Desert) is var sand && sand.r > sand.b + 40);
            Assert.True(Color(Landform.Sea) is var sea && sea.b > sea.r + 40);
        }

        // In the middle of the screen, where there is nothing else far and wide.
        Color32 Color(Landform form)
        {
            var reach = 60;
            for (var y = reach; ; y += 7)
            {
                for (var x = reach; x < Land.Size - reach; x += 7)
                {
                    if (land[x, y].Form != form || land[x - reach, y].Form != form || land[x + reach, y].Form != form || land[x, y + reach].Form != form)
                        continue;
                    stage.Look(x * 10, y * 10);
                    stage.Settle();
                    var picture = stage.Stage.Picture($"Land{form}{stage.View.GetZoom()}");
                    return picture[picture.Width / 2, picture.Height / 2];
                }
            }
        }
    }

    private static string Content([CallerFilePath] string here = "") => Path.GetFullPath(Path.Combine(here, "../../../../../content/worldmap"));

    private static void AssertNeighbours(int a, int b) => Assert.InRange(Land.Distance(a, b), 0.5f, 1.5f);
}
