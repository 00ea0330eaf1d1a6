using System;
using System.Collections.Generic;
using System.IO;
using System.Linq;
using Brimhold.Game.WorldMap;
using Xunit;

namespace Brimhold.Game.Tests.WorldMap;

public sealed class MapLoadingTests : IDisposable
{
    private readonly MapStage stage = new();
    private readonly List<MapInfo?> answers = [];

    private MapInfoMgr Maps => stage.Maps;

    public void Dispose() => stage.Dispose();

    [Fact]
    public void AMapThatWasCutIsReadBackCellByCell()
    {
        var written = MapStage.SmallMap(3);
        stage.Write(written);
        Assert.Equal(2, written.LODList[0].DetailInfo.LayerList[0].CellInfoList.Count);
        stage.Start();
        var map = Load(3);

        Assert.True(Maps.IsClipMap(3));
        Assert.Equal("Isle", Maps.GetMapCollection().mapList[3].MapName);
        Assert.Equal("Tower", map.LODList[1].DetailInfo.LayerList[0].GroupInfoList[1].GroupName);
        Assert.Empty(map.LODList[0].DetailInfo.LayerList[0].CellInfoList);
        var cell = Maps.GetMapCellInfo(3, 0, new(2, 3))!;
        Assert.Same(cell, Maps.GetMapCellInfo(3, 0, new(2, 3)));
        Assert.Equal(1, Assert.Single(cell.Nodes).GroupListID);
        Assert.Equal([0, 1, -1], cell.GroupIDList); // towers were counted first; nobody stands behind the last
        var well = Maps.GetGroupNode(3, 1)!;
        Assert.Equal((new Vector2Short(2, 3), (ushort)2), (well.pos, well.GroupInfoID));
        // Column 11 lies beyond the upper corner alone, since the map begins below 0.
        Assert.Equal([0, 1], Maps.GetMapCellInfo(3, 0, new(11, 1))!.Nodes.Select(node => (int)node.ChildID));
        foreach (var (level, x, y) in ((int, int, int)[])[(0, 0, 0), (0, -1, 3), (0, 13, 2), (0, 2, 600), (2, 2, 3), (-1, 2, 3), (1, 2, 3)])
            Assert.Null(Maps.GetMapCellInfo(3, level, new(x, y)));
        foreach (var group in (int[])[-1, 2, int.MaxValue])
            Assert.Null(Maps.GetGroupNode(3, group));
    }

    [Fact]
    public void AWholeMapComesBackWithItsCells()
    {
        stage.Write(MapStage.SmallMap(3));
        stage.Start();
        var map = Load(3, loadClip: false);
        Assert.False(Maps.IsClipMap(3));
        Assert.Equal([7, 9, 55], map.LODList[0].DetailInfo.LayerList[0].CellInfoList[new(2, 3)].GroupIDList);
    }

    [Fact]
    public void WhoeverAsksForAMapGetsTheSameOneAndNobodyIsAnsweredAfterItWasLeft()
    {
        stage.Write(MapStage.SmallMap(3));
        stage.Start();
        Maps.LoadMapInfo(3, true, answers.Add);
        stage.Stage.Frame();
        Maps.Clear();
        Maps.LoadMapInfo(3, true, answers.Add);
        Maps.LoadMapInfo(3, true, answers.Add);
        stage.Stage.Until(() => answers.Count > 0);
        stage.Stage.Frame(5);
        Maps.LoadMapInfo(3, true, answers.Add);
        Assert.Equal(3, answers.Count);
        Assert.All(answers, map => Assert.Same(Maps.GetMapInfo(3), map));
        Assert.NotNull(Maps.GetMapCellInfo(3, 0, new(2, 3)));
        Maps.Clear();
        Assert.Null(Maps.GetMapCellInfo(3, 0, new(2, 3)));
        Assert.NotNull(Load(3));
    }

    [Theory]
    [InlineData("the map", "missing"), InlineData("the pieces", "missing")]
    [InlineData("the map", "cut"), InlineData("the pieces", "cut")]
    [InlineData("the map", "another's")]
    public void AMissingOrDamagedMapIsSaidAndLeavesNothingBehind(string file, string fault)
    {
        stage.Write(MapStage.SmallMap(3));
        stage.Write(MapStage.SmallMap(4));
        var tool = new MapClipTool2();
        var path = stage.PathOf(file == "the map" ? tool.GetMapFileName(4) : tool.GetClipFileName(4));
        if (fault == "missing")
            File.Delete(path);
        else if (fault == "cut")
            File.WriteAllBytes(path, File.ReadAllBytes(path)[..40]);
        else
            File.Copy(stage.PathOf(tool.GetMapFileName(3)), path, true);
        stage.Start();
        Load(3);
        using var log = new LogLines();
        Maps.LoadMapInfo(4, true, answers.Add);
        stage.Stage.Until(() => answers.Count == 1);
        Assert.Null(answers[0]);
        Assert.Contains("map", Assert.Single(log.Lines));
        Assert.Null(Maps.GetMapInfo(4));
        Assert.NotNull(Maps.GetMapCellInfo(3, 0, new(2, 3)));
    }

    [Fact]
    public void ADamagedListOfMapsDoesNotKeepAMapFromLoadingAndIsNotSavedShortened()
    {
        stage.Write(MapStage.SmallMap(3));
        stage.Write(MapStage.SmallMap(4));
        var path = stage.PathOf("/Res/LODMap/MapInfo/LODMapCollection.bytes");
        var damaged = File.ReadAllBytes(path)[..^2];
        File.WriteAllBytes(path, damaged);
        stage.Start();
        Load(3);
        Assert.Throws<InvalidDataException>(() => Maps.SaveMapInfo(3));
        Assert.Equal(damaged, File.ReadAllBytes(path));
    }

    [Fact]
    public void ADamagedCellIsEmptyAndSaidOnce()
    {
        stage.Write(MapStage.SmallMap(3));
        var path = stage.PathOf(new MapClipTool2().GetClipFileName(3));
        var bytes = File.ReadAllBytes(path);
        var first = 36 + 4 * BitConverter.ToInt32(bytes, 32); // the first cell stands behind the table, and begins with its count
        BitConverter.TryWriteBytes(bytes.AsSpan(first), int.MaxValue);
        File.WriteAllBytes(path, bytes);
        stage.Start();
        Load(3);
        using var log = new LogLines();
        Assert.Null(Maps.GetMapCellInfo(3, 0, new(11, 1)));
        Assert.Null(Maps.GetMapCellInfo(3, 0, new(11, 1)));
        Assert.Single(log.Lines);
        Assert.NotNull(Maps.GetMapCellInfo(3, 0, new(2, 3)));
    }

    [Fact]
    public void WhatTheGameChangesHoldsAgainstTheFile()
    {
        stage.Write(MapStage.SmallMap(3));
        stage.Start();
        var clips = new MapClipLoader2();
        clips.LoadMapInfo(3, answers.Add);
        stage.Stage.Until(() => answers.Count == 1);

        var cell = new MapCellInfo();
        Assert.Null(clips.GetMapCellInfo(3, 0, new(1, 1)));
        clips.AddMapCellInfo(3, 0, new(1, 1), cell);
        Assert.Same(cell, clips.GetMapCellInfo(3, 0, new(1, 1)));
        var kept = clips.GetMapCellInfo(3, 0, new(2, 3));
        clips.AddMapCellInfo(3, 0, new(2, 3), cell);
        Assert.Same(kept, clips.GetMapCellInfo(3, 0, new(2, 3)));

        Assert.Equal(2, clips.RemoveGroupNode(3, 1, true));
        Assert.Equal(-1, clips.RemoveGroupNode(3, 1, true));
        clips.AddGroupNode(3, 1, new());
        Assert.Null(clips.GetGroupNode(3, 1));
        Assert.Null(clips.GetGroupNode(3, -1000));
        clips.AddGroupNode(3, -1000, new() { GroupInfoID = 8 });
        Assert.Equal(8, clips.RemoveGroupNode(3, -1000, true));
    }

    [Fact]
    public void APieceIsLoadedWhenItsCellIsAskedForAndADamagedOneIsAskedForAgain()
    {
        var map = MapStage.SmallMap(3);
        Maps.AddMapInfo(map, false);
        var tool = new MapClipTool();
        tool.ClipMap(3);
        Assert.Equal(2, map.LODList[0].DetailInfo.LayerList[0].CellInfoList.Count);
        Assert.False(map.LODList[0].DetailInfo.LayerList[0].ClipLoad);
        var near = File.ReadAllBytes(stage.PathOf(tool.GetClipFileName(3, 0, new(0, 0))!));
        Assert.True(File.Exists(stage.PathOf(tool.GetClipFileName(3, 1, new(4, 0))!)));
        stage.Start();

        var loader = new MapClipLoader();
        var loaded = new List<int>();
        loader.OnLoaded = loaded.Add;
        loader.LoadMapInfo(3, answers.Add);
        stage.Stage.Until(() => answers.Count == 1);
        Maps.AddMapInfo(answers[0]!, false);
        Assert.Null(loader.GetMapCellInfo(3, 0, new(2, 3), 2, out _));
        var index = new ClipIndex(3, 0, new(0, 0));
        loader.SetRunNumMax(2);
        Assert.Throws<ArgumentOutOfRangeException>(() => Decode(near[..^3]));
        Assert.Null(loader.GetMapCellInfo(3, 0, new(2, 3), 2, out _));
        Assert.Equal(4, Decode(near)); // a record for the part, three for the groups and two for their places: a pause after every second
        Assert.Equal([3], loaded);
        Assert.Equal([7, 9, 55], loader.GetMapCellInfo(3, 0, new(2, 3), 2, out var clip)!.GroupIDList);
        Assert.Equal([7, 9], clip!.GroupPosList.Keys.Order());

        int Decode(byte[] bytes)
        {
            var pauses = 0;
            var steps = loader.Read_MapLayerClip(bytes, new(), index);
            using (steps as IDisposable)
            {
                while (steps.MoveNext())
                    pauses++;
            }
            return pauses;
        }
    }

    private MapInfo Load(int id, bool loadClip = true)
    {
        MapInfo? map = null;
        var isAnswered = false;
        Maps.LoadMapInfo(id, loadClip, answer => (map, isAnswered) = (answer, true));
        stage.Stage.Until(() => isAnswered);
        return map!;
    }
}
