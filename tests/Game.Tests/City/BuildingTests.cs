/*
 * Checks city buildings and the grids around them against a CityStage. Roads must register once
 * and leave nothing behind, and a house's unwanted marker must stay hidden while its parts load.
 * The building grid and the room map are filled from small index tables, changed, and then read
 * back through mesh bounds or cell lists. In both, an index counts along a row first and then goes
 * on to the next.
 */
using System;
using System.Linq;
using Brimhold.Engine;
using Brimhold.Game.City;
using Brimhold.Game.Cutscene.Roles;
using Brimhold.Toolkit.Crowds;
using Xunit;

namespace Brimhold.Game.Tests.City;

public sealed class BuildingTests : IDisposable
{
    private readonly CityStage stage = new();

    public void Dispose() => stage.Dispose();

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void ARoadGoesWithItsBuilding(bool isDestroyedWithItsObject)
    {
        var road = new GameObject("3").AddComponent<CityBuildingEntity>();
        road.IsRoad = true;
        road.Init(3);
        // A second Init must not register the road again, so both counts stay at one.
        road.Init(3);
        Assert.Equal((1, 1), (CutsceneRoleManager.Instance.GetSceneObjectCount(), Entities()));
        if (isDestroyedWithItsObject)
            EngineObject.DestroyNow(road.GameObject);
        else
            road.Destroy();
        Assert.Equal((0, 0), (CutsceneRoleManager.Instance.GetSceneObjectCount(), Entities()));

        // Counts by trying each id up to 100,000, so an entity with a higher one would go unseen.
        int Entities() => Enumerable.Range(1, 100_000).Count(id => stage.Crowds.Crowds.GetEntity(id) is not null);
    }

    [Fact]
    public void NoLookOfAHouseBringsAMarkerThatIsntWanted()
    {
        var composite = new GameObject("House").AddComponent<UnionPrefab>();
        var house = composite.GameObject.AddComponent<CityBuildingEntity>();
        composite.bRoot = false;
        house.Upgrade = new GameObject("Marker");
        // Both parts are loaded under the marker itself, one for each look, so a load that
        // switches its parent on would show up here.
        foreach (var (look, part) in new[] { (1, "Elf"), (2, "Puff") })
            composite.unionItems.Add(new UnionPrefabItem { assetName = part, parent = house.Upgrade, nodePath = part, limitKeys = [look] });
        for (var look = 1; look <= 2; look++)
        {
            composite.ChangeUnionKey(look);
            stage.Crowds.Files.Until(() => composite.bLoad);
            Assert.False(house.Upgrade.ActiveSelf);
        }
    }

    [Fact]
    public void TheBuildingGridForgetsWhatWasTakenAway()
    {
        var grid = InnerCityGridRender.Instance;
        // Added before Init, and the same tile comes again after it; neither may change the
        // result.
        grid.AddTileData(1, 0, 0);
        grid.Init(10, CityStage.Columns, new() { [0] = 1, [11] = 1, [12] = 2 });
        grid.AddTileData(1, 0, 0);
        // Index 12 is column 2 of row 1 and belongs to area 2, so removing it from area 1 does
        // nothing and only the next call takes it away. Area 1 keeps the tiles (0,0) and (1,1),
        // which span 20 units, and area 2 is empty.
        grid.RemoveTileData(1, 2, 1);
        grid.RemoveTileData(2, 2, 1);
        grid.RebuildAllMesh();
        grid.SetAllVisible(true);
        Assert.Equal((20, 0), (Size(1).x, Size(2).x));
        grid.ClearData();
        grid.Init(10, CityStage.Columns, new() { [25] = 2 });
        grid.RebuildAllMesh();
        // ClearData empties the meshes but leaves their objects, as area 1 is still found, with
        // size 0. Index 25 is column 5 of row 2, so with tiles of 10 its centre is at 55 and 25.
        // Only Clear removes the objects.
        Assert.Equal((0, 10), (Size(1).x, Size(2).x));
        Assert.Equal(new Vector3(55, 0, 25), Mesh(2).Bounds.Center);
        grid.Clear();
        Assert.Null(GameObject.Find("MapGrid_1"));

        static Mesh Mesh(int area) => GameObject.Find($"MapGrid_{area}")!.GetComponent<MeshFilter>()!.Mesh!;
        static Vector3 Size(int area) => Mesh(area).Bounds.Size;
    }

    [Fact]
    public void ARoomKnowsWhereOneCanWalk()
    {
        var room = new GameObject("Room").AddComponent<RoomMinimap>();
        (room.mapSize, room.serializedGrid) = (new Vector2Int(2, 2), [1, 2, 0, 1]);
        room.InitializeGrid();
        // Blocked cells come before the tab and walkable ones after it. Index 1, a 2, is the
        // blocked cell (1,0); index 2, a 0, is the cell (0,1) and appears in neither list.
        Assert.Equal("1,0\t0,0;1,1", room.ExportBlockAndEmptyCells());
        // Diagonal steps count, as (1,1) touches (0,0) only at a corner.
        Assert.Equal([new Vector2Int(1, 1)], room.GetWalkableNeighbors(new Vector2Int(0, 0)));
        room.SetAreaWalkable(Vector3.Zero, new Vector3(50, 0, 0.1f), true);
        Assert.Equal([1, 1, 1, 1], room.serializedGrid);
        // One value for four cells: a table of the wrong length isn't used in part, and all cells
        // become blocked.
        room.serializedGrid = [1];
        room.InitializeGrid();
        Assert.Equal((0, 4), (room.walkableCells, room.blockedCells));

        new GameObject("Chest").AddComponent<BoxCollider>().Size = Vector3.One * 0.3f;
        GameObject.Find("Chest")!.Transform.Position = room.GridToWorldPosition(new Vector2Int(1, 0));
        // Runs between moving the chest and scanning the room, so that the scan meets the collider
        // at its new place in cell (1,0).
        stage.Frame();
        room.InitializeFromRoom();
        Assert.Equal([1, 2, 1, 1], room.serializedGrid);
        // The table still has four values for a map of three cells, so the scan has to make a new
        // one of the right length.
        room.mapSize = new Vector2Int(3, 1);
        room.InitializeFromRoom();
        Assert.Equal((3, 3), (room.serializedGrid.Length, room.walkableCells + room.blockedCells));
    }
}
