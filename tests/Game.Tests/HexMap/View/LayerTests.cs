using System;
using System.Collections.Generic;
using System.Linq;
using Brimhold.Engine;
using HexTiles;
using Xunit;

namespace Brimhold.Game.Tests.HexMap.View;

/// <summary>A land of grass with a lake, roads, a city and oaks.</summary>
public sealed class LayerTests : IDisposable
{
    private const ushort Oak = 7, OldOak = 8;

    private MapStage stage = null!;

    public void Dispose() => stage.Dispose();

    private HexTileMap Map => stage.Map;

    private void Start(string profile = "") => stage = new MapStage(profile, static (cells, things) =>
    {
        // The lake fills the chunks (3, 0) to (5, 5) but for a road.
        for (var x = 30; x < 60; x++)
        {
            for (var z = 0; z < 60; z++)
                cells.GetHexTileData(x, z).TileType = z == 5 ? TileType.Road : TileType.Water;
        }
        cells.GetHexTileData(5, 6).TileType = TileType.Road;
        foreach (var cell in HexCoords.CreateFromOffset(10, 40).CoordinateRange(1))
        {
            var tile = cells.GetHexTileData(cell.X, cell.Z);
            (tile.TileType, tile.idBuilding) = (TileType.City, 12);
        }
        cells.GetHexTileData(10, 40).isBuildingCenter = 1;
        foreach (var (x, z, id) in new[] { (20, 20, Oak), (21, 20, Oak), (21, 20, GridShowUnit.Empty_ResProtoId), (24, 24, OldOak) })
        {
            var thing = things.m_tileObjMap.GetValueOrDefault(TileObjChunkData.GetKey(x, z)) ?? TileObjData.Create(things, x, z);
            thing.AddRes(id);
            things.m_tileObjMap[TileObjChunkData.GetKey(x, z)] = thing;
        }
    });

    private static HexCoords Cell(int column, int row) => HexCoords.CreateFromOffset(column, row);

    /// <summary>The chunks that show something, by their place on the map.</summary>
    private Vector2Int[] Chunks() =>
        [.. Map.GetComponentsInChildren<HexChunk>().Where(chunk => chunk.Tiles.Count > 0).Select(chunk => chunk.Index).OrderBy(i => (i.x, i.y))];

    [Fact]
    public void UntilTheMapIsBuiltNoCellIsKnownAndAfterwardsAll()
    {
        Start();
        Assert.Null(Map.GetFieldInfoByHex(1, 1));
        Assert.Null(Map.GetFieldInfoByWorld(Vector3.Zero));
        Assert.Equal(CommonDefine.MapConfig.Default_ProvinceID, Map.GetFieldProvince(1, 1));
        Assert.False(Map.GetTileStatus(Cell(1, 1), HexTileStatus.TILE_STATUS_COVER));
        Map.SetTileStatus([Cell(1, 1)], HexTileStatus.TILE_STATUS_COVER, true);
        Map.SetTileHighLight(OutlineObject.TYPE_SELECT, 1, 1, true, 0, false);
        Assert.Empty(Map.GetVisibleGrids());
        stage.Files.Until(() => Map.CurrentProfile);
        Assert.Null(Map.GetFieldInfoByHex(1, 1)); // files of another map that completes this one may still come
        stage.Show();
        Assert.Equal(TileType.Road, Map.GetFieldInfoByWorld(Map.HexPositionToWorldPosition(Cell(5, 6)))!.tileType);
    }

    [Fact]
    public void ACityIsOneWhicheverOfItsCellsIsMeant()
    {
        Start();
        stage.Show();
        var edge = Cell(11, 40);
        Assert.Equal(Cell(10, 40), Map.GetFieldInfoByHex(edge.Q, edge.R)!.Position);
        List<HexCoords> marked = [edge, Cell(1, 1)];
        Map.SetTileStatus(marked, HexTileStatus.TILE_STATUS_COVER, true);
        Assert.Equal(Cell(10, 40).CoordinateRange(1).OrderBy(c => (c.Q, c.R)), marked.OrderBy(c => (c.Q, c.R)));
        Assert.True(Map.GetTileStatus(Cell(9, 40), HexTileStatus.TILE_STATUS_COVER | HexTileStatus.TILE_STATUS_MAP_VIEW));
        Assert.False(Map.GetTileStatus(Cell(9, 40), HexTileStatus.TILE_STATUS_MAP_VIEW));
        Assert.False(Map.GetTileStatus(Cell(1, 1), HexTileStatus.TILE_STATUS_COVER));
        // Around the camera there are 37 free cells of grass.
        Assert.Equal(0, Map.GetLandFormInView(3, 37));
        Assert.Equal(-1, Map.GetLandFormInView(3, 38));
        Map.SetTileStatus([Cell(20, 20)], HexTileStatus.TILE_STATUS_COVER, true);
        Assert.Equal(-1, Map.GetLandFormInView(3, 37));
    }

    [Fact]
    public void TheGridFollowsTheCameraAndLeavesOutWhatIsNoGround()
    {
        Start();
        stage.Show();
        var near = Chunks();
        Assert.Contains(new Vector2Int(2, 2), near);
        Assert.DoesNotContain(near, chunk => chunk.x > 2);
        Assert.Equal(["mapoutline"], stage.Things.Lent.Where(name => name == "mapoutline"));

        stage.LookAt(5, 5, 10);
        stage.Frame(2);
        Assert.Equal([new Vector2Int(0, 0)], Chunks());
        // The road counts as ground here.
        Assert.Equal(100, Map.GetComponentsInChildren<HexChunk>().Single(chunk => chunk.Index == default).Tiles.Count);
        var grid = stage.Things.Find("mapoutline").Transform.Position;
        Assert.True((grid - Map.HexPositionToWorldPosition(Cell(5, 5))).Length < 20, $"The grid lies at {grid}");

        stage.LookAt(45, 45);
        stage.Frame(2);
        Assert.Empty(Chunks());
        stage.LookAt(20, 20);
        stage.Frame(2);
        Assert.Equal(near, Chunks());

        Map.SetLayerVisible(LayerType.Grid, false);
        Assert.Empty(Chunks());
        Assert.DoesNotContain("mapoutline", stage.Things.Lent);
        Map.SetLayerVisible(LayerType.Grid, true);
        Assert.Equal(near, Chunks());
        Assert.Contains("mapoutline", stage.Things.Lent);
    }

    [Fact]
    public void ThingsStandOnCellsNearTheCameraUnlessSomethingCoversThem()
    {
        Start();
        stage.Show();
        string[] trees = ["Oak", "Oak", "Oak_old", "mapoutline"];
        Assert.Equal(trees, stage.Things.Lent);
        Assert.Contains(Vector2Int.Zero, Map.GetVisibleGrids());
        Assert.True((stage.Things.Find("Oak_old").Transform.Position - Map.HexPositionToWorldPosition(Cell(24, 24))).Length < 1e-3f);

        // A city comes and goes in view.
        Map.SetTileStatus([Cell(20, 20)], HexTileStatus.TILE_STATUS_COVER, true);
        Assert.Equal(trees[1..], stage.Things.Lent);
        Map.SetTileStatus([Cell(20, 20)], HexTileStatus.TILE_STATUS_COVER, false);
        Assert.Equal(trees, stage.Things.Lent);

        // Another one comes while nobody looks, and goes in view.
        stage.LookAt(50, 50);
        stage.Frame(2);
        Assert.Equal(["mapoutline"], stage.Things.Lent);
        Map.SetTileStatus([Cell(20, 20)], HexTileStatus.TILE_STATUS_COVER, true);
        stage.LookAt(20, 20);
        stage.Frame(2);
        Assert.Equal(trees[1..], stage.Things.Lent);
        Map.SetTileStatus([Cell(20, 20)], HexTileStatus.TILE_STATUS_COVER, false);
        Assert.Equal(trees, stage.Things.Lent);
    }

    [Fact]
    public void ThingsThatAreHiddenWhileOneLooksFarAwayAreTheSameAfterwards()
    {
        Start();
        stage.Show();
        var trees = stage.Things.Lent;
        Map.SetLayerVisible((ushort)LayerType.Res, false);
        foreach (var column in new[] { 900, 20 })
        {
            stage.LookAt(column, 20);
            stage.Frame(2);
        }
        void Build(int column, int row)
        {
            Map.SetTileStatus([Cell(column, row)], HexTileStatus.TILE_STATUS_COVER, true);
            Map.SetTileStatus([Cell(column, row)], HexTileStatus.TILE_STATUS_COVER, false);
        }
        Build(20, 20);
        Map.SetLayerVisible((ushort)LayerType.Res, true);
        Build(24, 24);
        Assert.Equal(trees, stage.Things.Lent);
    }

    [Fact]
    public void ThingsMoveWithTheMapAlsoThoseThatAreStillToCome()
    {
        Start();
        stage.Show();
        var seen = Map.GetVisibleGrids().Count;
        stage.Things.IsLate = true;
        Map.SetTileStatus([Cell(24, 24)], HexTileStatus.TILE_STATUS_COVER, true);
        Map.SetTileStatus([Cell(24, 24)], HexTileStatus.TILE_STATUS_COVER, false);
        Map.position = new Vector3(700, 0, -300);
        stage.LookAt(20, 20);
        stage.Frame(2);
        stage.Things.Deliver();
        Assert.Equal(seen, Map.GetVisibleGrids().Count);
        Assert.Equal(0, Away("Oak_old", Cell(24, 24)), 1e-3f);

        stage.Things.IsLate = false;
        Map.SetTileStatus([Cell(20, 20), Cell(21, 20)], HexTileStatus.TILE_STATUS_COVER, true);
        Map.SetTileStatus([Cell(20, 20)], HexTileStatus.TILE_STATUS_COVER, false);
        Assert.Equal(0, Away("Oak", Cell(20, 20)), 1e-3f);

        float Away(string thing, HexCoords cell) => (stage.Things.Find(thing).Transform.Position - Map.HexPositionToWorldPosition(cell)).Length;
    }

    [Fact]
    public void WhatArrivesTooLateGoesBack()
    {
        Start();
        stage.Show();
        var things = stage.Things;
        things.IsLate = true;
        ResProto oak = new() { id = Oak, assetInfo = "Oak" }, old = new() { id = OldOak, assetInfo = "Oak_old" };
        var before = things.Lent;
        Shown(old);
        // The same object serves again, for something whose name is a part of the first one's.
        var next = Shown(oak, keep: true);
        things.Deliver();
        Assert.Equal(before.Append("Oak").Order(StringComparer.Ordinal), things.Lent);
        ResObject.Destroy(next);
        Assert.Equal(before, things.Lent);

        static ResObject Shown(ResProto proto, bool keep = false)
        {
            var thing = ResObject.Create(proto, null, null);
            thing.SetActive(true);
            if (!keep)
                ResObject.Destroy(thing);
            return thing;
        }
    }

    [Fact]
    public void ALeftMapHoldsNothingAndNothingOfItRunsOn()
    {
        Start();
        stage.Things.Makers["GuildTile"] = MakeHighlight;
        stage.Show();
        Map.SelectedTile = Cell(20, 21);
        Map.OnSelectTile();
        stage.Frame(3);
        Assert.Contains("GuildTile", stage.Things.Lent);
        using var log = new LogLines();
        Map.Destroy();
        Assert.Empty(stage.Things.Lent);
        stage.Frame(60);
        Assert.Empty(log.Errors);
    }

    [Fact]
    public void HighlightsShowTheirCellsAndEndWithTheLastOne()
    {
        Start();
        stage.Things.Makers["GuildTile"] = stage.Things.Makers["maphinttile_02"] = MakeHighlight;
        stage.Show();
        var (a, b) = (Cell(20, 20), Cell(22, 20));
        Map.SetTileHighLight(OutlineObject.TYPE_SELECT, [a, b], true, false);
        Map.SetTileHighLight(OutlineObject.TYPE_HINT, [b], true, false);
        stage.Frame();
        Assert.Equal([a, b], Highlighted("GuildTile"));
        Assert.Equal(0.1f, Alpha(), 0.05f);
        stage.Frame(36);
        Assert.Equal(0.5f, Alpha(), 0.05f);

        Map.SetTileHighLight(OutlineObject.TYPE_SELECT, [a], false, false);
        stage.Frame();
        Assert.Equal([b], Highlighted("GuildTile"));
        Assert.False(Map.IsTileHighLight(OutlineObject.TYPE_SELECT, a));
        Map.SetTileHighLight(OutlineObject.TYPE_SELECT, [a], true, isReset: true);
        stage.Frame();
        Assert.Equal([a], Highlighted("GuildTile"));
        Map.SetTileHighLight(OutlineObject.TYPE_SELECT, [a], false, false);
        Assert.DoesNotContain("GuildTile", stage.Things.Lent);

        // A hint goes 4.5 seconds after it was last shown.
        stage.Frame(120);
        Map.SetTileHighLight(OutlineObject.TYPE_HINT, [b], true, false);
        stage.Frame(265);
        Assert.True(Map.IsTileHighLight(OutlineObject.TYPE_HINT, b));
        stage.Frame(10);
        Assert.False(Map.IsTileHighLight(OutlineObject.TYPE_HINT, b));
        Assert.DoesNotContain("maphinttile_02", stage.Things.Lent);
        Map.SetTileHighLight(OutlineObject.TYPE_HINT, [b], true, false);
        Assert.True(Map.IsTileHighLight(OutlineObject.TYPE_HINT, b));

        const ushort unknown = 9;
        Map.SetTileHighLight(unknown, [a], true, false);
        Map.SetTileHighLight(unknown, [a], true, true);
        Map.SetTileHighLight(unknown, [a], false, false);
        Assert.False(Map.IsTileHighLight(unknown, a));

        HexCoords[] Highlighted(string name) => [.. stage.Things.Find(name).GetComponent<HexMeshChunk>()!.Tiles.OrderBy(cell => cell.Q)];

        float Alpha()
        {
            var block = new MaterialBlock();
            stage.Things.Find("GuildTile").GetComponent<Renderer>()!.GetBlock(block);
            return block.GetFloat("_Alpha");
        }
    }

    [Fact]
    public void FromFarAboveOneMeshShowsTheCellsAroundTheCentre()
    {
        Start(""", "ShowMapView": true, "MapLod2Range": 3""");
        stage.Show();
        stage.Frame(2);
        var view = Map.GetComponentInChildren<MapViewChunk>()!;
        Assert.Equal(49, Cells());
        Map.SetMapViewStatus(Cell(20, 20).Q, 20, 1, true);
        stage.Frame(2);
        Assert.Equal(42, Cells());
        Map.SetMapViewStatus(Cell(20, 20).Q, 20, 1, false);
        stage.LookAt(0, 0);
        stage.Frame(2);
        Assert.Equal(16, Cells());

        // All cells have room in the mesh, but only those that are shown have an area.
        int Cells()
        {
            var mesh = view.GetComponent<MeshFilter>()!.Mesh!;
            Assert.Equal(49 * 6, mesh.VertexCount);
            return (int)MathF.Round(MeshTests.Area(mesh) / MeshTests.CellArea);
        }
    }

    [Fact]
    public void MakersOfAMapSeeItsCellsColouredByKind()
    {
        Start(""", "ShowMapEditGrid": true""");
        stage.Show();
        stage.LookAt(29, 6);
        stage.Frame(2);
        var editor = MapTileTypeEditHelper.Instance;
        Assert.Equal(["Layer - Edit - Mountain", "Layer - Edit - Water"], new[] { TileType.Mountain, TileType.Water }.Select(type => editor.GetMapLayer(type)!.Name));
        // Grass and roads, water, roads.
        Assert.Equal(["#000000", "#3C8ED6", "#E88E0E"], Colors());

        var water = editor.GetMapLayer(TileType.Water)!;
        Map.Destroy();
        editor.ShowMapTileEditLayer(true);
        Assert.True(water == null);
        editor.InitTileTypeEditor("next");
        Assert.Null(editor.GetMapLayer(TileType.Water));
        Assert.Empty(editor.TileTypeMaterialDict);

        string[] Colors() =>
        [
            .. Map.GetComponentsInChildren<HexChunk>().Where(chunk => chunk.Tiles.Count > 0)
                .Select(chunk => chunk.Material!.GetColor("_Color"))
                .Select(c => $"#{(int)MathF.Round(c.r * 255):X2}{(int)MathF.Round(c.g * 255):X2}{(int)MathF.Round(c.b * 255):X2}").Distinct().Order(),
        ];
    }

    [Fact]
    public void WhileTheCameraStandsNothingIsAllocated()
    {
        Start(""", "ShowMapView": true""");
        stage.Things.Makers["GuildTile"] = MakeHighlight;
        stage.Show();
        Map.SelectedTile = Cell(20, 21);
        Map.OnSelectTile();
        stage.Frame(30);
        Assert.Equal(0, Stage.Allocated(() => stage.Frame(10)));
    }

    private static GameObject MakeHighlight() => new("Highlight", typeof(MeshFilter), typeof(MeshRenderer), typeof(HexMeshChunk));
}
