using System.Collections.Generic;
using System.IO;
using Brimhold.Engine;
using OpenScripts.GameApp.LODMap.Tools.ResourcesTool;
using Xunit;

namespace Brimhold.Game.Tests.WorldMap;

public sealed class TerritoryTests
{
    private const short Reds = 5, Blues = 6;

    [Fact]
    public void ScriptsFindAreasTheirCellsAndNeighbours()
    {
        using var stage = new TerritoryStage();
        var land = stage.Territories;
        Assert.Null(land.GetAreaInfo(1));
        Assert.Equal(0, land.GetAreaID(2, 2));
        stage.Enter(1);
        var area = land.GetAreaInfo(3)!;
        Assert.Equal((10, 1, 6, 15), (area.x, area.y, area.level, area.cellsCount));
        Assert.Equal((1, 2, 0, 0, 0), (land.GetAreaID(7, 3), land.GetAreaID(8, 3), land.GetAreaID(13, 3), land.GetAreaID(-1, 3), land.GetAreaID(2, 900)));
        Assert.Equal([1, 3], land.GetAdjacentInfo(2)!.IDList);
        var seen = new List<(int, int)>();
        Assert.False(land.ForeachAreaCells(3, (x, y) =>
        {
            seen.Add((x, y));
            return seen.Count < 2;
        }));
        Assert.Equal([(10, 1), (11, 1)], seen);
        foreach (var unknown in (int[])[-1, 4, int.MaxValue])
        {
            Assert.Null(land.GetAreaInfo(unknown));
            Assert.Null(land.GetAdjacentInfo(unknown));
            Assert.False(land.SetAreaType(unknown, Reds, Color.Red, true, true));
        }
    }

    [Fact]
    public void BordersRunAroundEachOwnersLandAlone()
    {
        using var stage = new TerritoryStage();
        stage.Enter(1);
        var land = stage.Territories;
        Assert.Equal(9 * 256, TerritoryStage.Border(9, 2));
        // Areas change hands in all ways: taken, joined, lost to another owner, given up.
        foreach (var (area, owner) in ((int, short)[])[(1, Reds), (2, Reds), (3, Blues), (3, Reds), (2, Blues), (2, 0), (2, Reds), (1, Blues), (1, 0)])
        {
            Assert.True(land.SetAreaType(area, owner, owner == 0 ? default : Color.Red, true, true));
            for (var y = 1; y < TerritoryStage.Height - 1; y++)
            {
                for (var x = 1; x < TerritoryStage.Width - 1; x++)
                {
                    if (land.GetAreaTypeID(x, y) != 0)
                        Assert.Equal((x, y, TerritoryStage.Expected(x, y, (a, b) => land.GetAreaTypeID(a, b))), (x, y, TerritoryStage.Border(x, y)));
                }
            }
        }
        var colors = (Texture2D)TerritoryStage.Look.GetTexture("_ColorImage")!;
        Assert.Equal((Color.Red, default), (colors.GetPixel(8, 3), colors.GetPixel(7, 3)));
    }

    [Fact]
    public void TheSeaBelongsToNobody()
    {
        using var stage = new TerritoryStage();
        stage.Enter(1);
        foreach (var (x, y) in ((int, int)[])[(13, 3), (5, 0), (-1, 0), (0, 900)])
            Assert.False(stage.Territories.SetAreaType(x, y, Reds, Color.Red, true));
        Assert.Equal(0, stage.Territories.GetAreaTypeID(0, 0));
        Assert.True(stage.Territories.SetAreaType(7, 3, Reds, Color.Red, true));
        Assert.Equal((Reds, (short)0), (stage.Territories.GetAreaTypeID(2, 2), stage.Territories.GetAreaTypeID(8, 3)));
    }

    [Fact]
    public void AnOwnerIsReachedOnlyAcrossTheAreasOwnBorder()
    {
        using var stage = new TerritoryStage();
        Assert.False(stage.Territories.CheckAreaArrive(2, 2, Reds));
        stage.Enter(1);
        stage.Territories.SetAreaType(3, Reds, Color.Red, true, true);
        stage.Territories.SetAreaType(2, Blues, Color.Blue, true, true);
        Assert.True(stage.Territories.CheckAreaArrive(2, 2, Blues));
        // Not through the narrow strip that lies in the second area.
        Assert.False(stage.Territories.CheckAreaArrive(2, 2, Reds));
        Assert.True(stage.Territories.CheckAreaArrive(11, 2, Blues));
    }

    [Fact]
    public void EachMapHasItsOwnTerritoriesAndNothingStaysBehind()
    {
        using var stage = new TerritoryStage();
        var land = stage.Territories;
        var ready = 0;
        land.SetMapInitCallback(() => ready++);
        land.HideDefaultColor(1);
        land.InitMap(2);
        stage.Frame();
        stage.Enter(1);
        Assert.Equal(1, ready);
        stage.Frame(5);
        Assert.StartsWith("MiniArea_1_1", Assert.Single(TerritoryStage.Shown).Name);
        Assert.Equal(1, TerritoryStage.Look.GetInt("_HideDefaultColor"));
        land.SetAreaType(1, Reds, Color.Red, true, true);

        // Left and entered again, it still knows the owners.
        land.Clear();
        stage.Frame();
        Assert.Empty(TerritoryStage.Shown);
        stage.Enter(1);
        Assert.Equal(Reds, land.GetAreaTypeID(2, 2));
        Assert.Equal(Color.Red, ((Texture2D)TerritoryStage.Look.GetTexture("_ColorImage")!).GetPixel(2, 2));

        land.ShowMiniAreaOccupy();
        ResourceMgr.GetInstance().Clear(); // its load never answers
        ResourceMgr.GetInstance().Init();
        land.ShowMiniAreaOccupy();
        land.HideMiniAreaOccupy();
        stage.Frame(10);
        Assert.Single(TerritoryStage.Shown);
        land.ShowMiniAreaOccupy();
        stage.Until(() => TerritoryStage.Shown.Length == 2);

        land.InitMap(2);
        Assert.Equal(0, land.GetAreaTypeID(2, 2));
        // Until the map is ready, changes have nowhere to go.
        land.SetPointType(2, 2, 0x0A0C);
        land.ApplyLineMap();
        stage.Enter(2);
        Assert.Equal(0, TerritoryStage.Border(2, 2));
        land.SetPointType(2, 2, 0x0A0C);
        Assert.Equal(0x0A0C, TerritoryStage.Border(2, 2));
        Assert.StartsWith("MiniArea_2_1", Assert.Single(TerritoryStage.Shown).Name);
    }

    [Theory]
    [InlineData("MiniArea_1_1.template.json", null)]
    [InlineData("MiniAreaLine_1.bytes", null)]
    [InlineData("MiniAreaCells_1.bytes", 9)]
    [InlineData("MiniAreaColorMap_1.data.json", null)]
    public void WithoutOneOfItsFilesAMapHasNoTerritoriesAndTheNextOneHas(string file, int? length)
    {
        using var stage = new TerritoryStage(folder =>
        {
            if (length is { } rest)
                File.WriteAllBytes(folder + file, File.ReadAllBytes(folder + file)[..rest]);
            else
                File.Delete(folder + file);
        });
        var faults = 0;
        void Count(string text, string stack, LogKind kind) => faults += kind == LogKind.Plain ? 0 : 1;
        EngineLog.Logged += Count;
        stage.Territories.InitMap(1);
        stage.Until(() => faults > 0);
        EngineLog.Logged -= Count;
        stage.Frame(10);
        Assert.False(stage.Territories.IsMapInit());
        stage.Territories.SetAreaType(1, Reds, Color.Red, true, true);
        stage.Enter(2);
        Assert.True(stage.Territories.SetAreaType(1, Reds, Color.Red, true, true));
    }
}
