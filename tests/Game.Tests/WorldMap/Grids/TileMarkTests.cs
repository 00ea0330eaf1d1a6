using System;
using System.Linq;
using Brimhold.Engine;
using Brimhold.Game.Tests.Hud;
using Brimhold.Game.WorldMap;
using Brimhold.Toolkit.Hud;
using Brimhold.Toolkit.Ui;
using Xunit;

namespace Brimhold.Game.Tests.WorldMap;

public sealed class TileMarkTests : IDisposable
{
    private readonly HudStage hud = new();

    public void Dispose()
    {
        TileGridRender.Instance.Clear();
        FieldGridRender.Instance.Clear();
        SignGridMgr.Clear();
        MapUtility.Clear();
        hud.Dispose();
    }

    [Fact]
    public void TilesOfAGridComeAndGoByTheirPlace()
    {
        var world = new GameObject("World");
        var grid = MapHudGridMgr.Init(world);
        var captured = world.Transform.Find("CapTure Grid")!.GameObject;
        int[] Alphas()
        {
            MapHudGridMgr.RebuildMesh(grid);
            // Each tile has four corners, and there may be spare ones that lie on the last.
            var mesh = captured.GetComponent<MeshFilter>()!.Mesh!;
            return [.. mesh.Colors.ToArray().Chunk(4).Select(corners => (int)corners[0].a)];
        }
        Assert.Equal((1, 2), (grid, TileGridRender.Instance.Init(AddGrid(), 1)));

        MapHudGridMgr.AddTileGrid(grid, 3, 4, HudStage.Sword, 0.5f);
        MapHudGridMgr.AddTileGrid(grid, 3, 4, HudStage.Sword, 1);
        Assert.Equal([127], Alphas());
        MapHudGridMgr.AddTileGrid(grid, 3, 4, HudStage.Heart, 1);
        MapHudGridMgr.AddTileGrid(grid, -1, 0, HudStage.Heart, 0.2f);
        Assert.Equal([255, 51], Alphas());
        MapHudGridMgr.RemoveTileGrid(grid, 65535, 0);
        MapHudGridMgr.AddTileGrid(grid, 3, 4, 0, 1);
        Assert.DoesNotContain(Alphas(), alpha => alpha > 0);

        MapHudGridMgr.ClearData(grid);
        MapHudGridMgr.AddTileGrid(grid, 3, 4, HudStage.Sword, 1);
        hud.Frame();
        Assert.True(captured.IsDestroyed);
        Assert.False(TileGridRender.Instance.IsInit(grid));
        TileGridRender.Instance.Clear();
        Assert.Equal(1, TileGridRender.Instance.Init(AddGrid(), 1));
    }

    /// <summary>Scripts that enter the map again start it without having ended the former one.</summary>
    [Fact]
    public void TilesAndSignsCanBeAddedAgainAfterASecondStart()
    {
        var shown = AddGrid();
        var fields = FieldGridRender.Instance;
        foreach (var place in new[] { shown, shown, AddGrid() })
        {
            fields.Init(place, 3);
            fields.AddFieldData(1, 1, HudStage.Sword);
            fields.RebuildMesh();
            Assert.Equal(4, place.GetComponent<MeshFilter>()!.Mesh!.VertexCount);
        }
        hud.Frame();
        Assert.True(shown.IsDestroyed);

        var commands = HUDTitleRender.Instance.Commands;
        for (var i = 0; i < 2; i++)
        {
            SignGridMgr.Init(1);
            SignGridMgr.AddSign(1, 1, HudStage.Sword, true, 0, 1, 0, 1);
            SignGridMgr.AddSign(1, 1, HudStage.Sword, false, 0, 1, 0, 1);
            SignGridMgr.RebuildMesh();
            Assert.True(commands.HasCommands);
        }
        SignGridMgr.ClearSign(1, 1);
        SignGridMgr.RebuildMesh();
        Assert.False(commands.HasCommands);
    }

    [Fact]
    public void MarksOfASmallMapAreDrawnByItsElement()
    {
        var canvas = UiStage.MakeCanvas("Canvas", null);
        var map = UiStage.Add<UIMeshGraphic>(canvas, "map", 0, 0, 100, 100);
        Assert.Equal(0, MapUtility.Init(map, 1, 3));
        Assert.Equal(1, MapUtility.Init(null, 1, 3));
        MapUtility.SetMarkData(1, 0, 0, HudStage.Sword, null, 0, 0);
        MapUtility.RebuildMesh(1, 1);

        MapUtility.SetMarkData(0, 30, 40, HudStage.Sword, "#FF000080", 0.5f, 0.5f);
        MapUtility.RebuildMesh(0, 2);
        var drawn = map.m_DrawMesh!;
        var corners = Enumerable.Range(0, 4).Select(i => drawn.mVerts[i] + (Vector3)drawn.mOffset[i]).ToArray();
        // Its middle lies at the place, at any size.
        Assert.Equal((30f, 40f), (corners.Average(c => c.x), corners.Average(c => c.y)));
        Assert.Equal(new Color32(255, 0, 0, 128), drawn.mCols[0]);
        Assert.Throws<FormatException>(() => MapUtility.SetMarkData(0, 0, 0, HudStage.Sword, "no colour", 0, 0));

        EngineObject.DestroyNow(map.GameObject);
        MapUtility.RebuildMesh(0, 1);
        MapUtility.Clear();
        Assert.Equal(0, MapUtility.Init(null, 1, 3));
    }

    [Theory]
    [InlineData(null, 255, 255, 255, 255)]
    [InlineData("12345", 255, 255, 255, 255)]
    [InlineData("#0A0b0C", 10, 11, 12, 255)]
    [InlineData("01020304", 1, 2, 3, 4)]
    public void ColoursAreReadFromTheirDigits(string? text, byte r, byte g, byte b, byte a) =>
        Assert.Equal(new Color32(r, g, b, a), MapRenderItem.HexToColor(text));

    private static GameObject AddGrid() => new("Grid", typeof(MeshFilter), typeof(MeshRenderer));
}

/// <summary>What the marks of a small map look like.</summary>
public sealed class MapMarkPictureTests : IDisposable
{
    private readonly HudStage hud = new(true);

    public void Dispose()
    {
        MapUtility.Clear();
        hud.Dispose();
    }

    [Fact]
    public void MarksStandInTheirElementUntilTheirSetEnds()
    {
        var canvas = UiStage.MakeCanvas("Canvas", null);
        var map = UiStage.Add<UIMeshGraphic>(canvas, "map", 200, 300, 400, 400);
        var key = MapUtility.Init(map, 1, 8);
        MapUtility.SetMarkData(key, 100, 50, HudStage.Sword, "#FF0000", 0.5f, 0.5f);
        MapUtility.RebuildMesh(key, 1);
        Assert.Equal((true, false), (IsRed(300, 350), IsRed(500, 600)));
        map.Transform.LocalScale = new Vector3(2, 2, 2);
        Assert.Equal((false, true), (IsRed(300, 350), IsRed(400, 400)));

        MapUtility.ClearByKey(key);
        Assert.Equal(new Color32(0, 0, 0, 255), At(400, 400));
        map.GameObject.SetActive(false);
        map.GameObject.SetActive(true);
        Assert.Equal(new Color32(0, 0, 0, 255), At(400, 400));
        Assert.Equal(new Color32(0, 0, 0, 255), At(210, 310));

        bool IsRed(int x, int y) => At(x, y) is { r: > 230, g: < 30 };
        Color32 At(int x, int y)
        {
            hud.Frame(2);
            return hud.Picture("Map marks")[x, HudStage.Height - 1 - y];
        }
    }
}
