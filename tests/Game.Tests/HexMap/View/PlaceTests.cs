/*
 * Checks that a hex map's conversions between world positions and cells undo each other. The
 * constructor builds one map, moved and turned, and each test sets the static layout before it
 * converts anything. Cells go out to world positions first, and the ways back must then give the
 * same cell or fraction.
 */
using System;
using Brimhold.Engine;
using HexTiles;
using Xunit;

namespace Brimhold.Game.Tests.HexMap.View;

public sealed class PlaceTests : IDisposable
{
    private readonly Stage stage = new();
    private readonly HexTileMap map;

    public PlaceTests()
    {
        HexTileMap.tileDiameter = 8;
        map = new GameObject("Map").AddComponent<HexTileMap>();
        // Away from the origin and turned by a quarter, the map gives wrong cells if a conversion
        // leaves out its position or its rotation.
        map.Transform.Position = new Vector3(100, 5, -40);
        map.Transform.Rotation = Quaternion.Euler(0, 90, 0);
    }

    public void Dispose()
    {
        // The layout is static and outlives the map, so a later test would start with the one set
        // last.
        HexTileMap.MapCellLayout = MapCellLayout.Hex;
        map.Destroy();
        stage.Dispose();
    }

    [Theory]
    [InlineData(MapCellLayout.Hex)]
    [InlineData(MapCellLayout.HexRect)]
    [InlineData(MapCellLayout.Rectangle)]
    public void AnyPlaceNearACellsCentreLeadsBackToTheCell(MapCellLayout layout)
    {
        HexTileMap.MapCellLayout = layout;
        for (var q = -3; q <= 3; q++)
        {
            for (var r = -3; r <= 3; r++)
            {
                var center = map.HexPositionToWorldPosition(q, r);
                // A hexagon 8 wide reaches at least 3.46 from its centre in each direction, so 2.9
                // stays inside the cell. The steps of 3 go up and down and must not count.
                foreach (var step in new Vector3[] { new(2.9f, 0, 0), new(-2.9f, 3, 0), new(0, 0, 2.9f), new(0, -3, -2.9f) })
                {
                    Assert.Equal(new Vector2Int(q, r), map.WorldPositionToHexPosition(center + step));
                    if (layout == MapCellLayout.HexRect)
                        continue;
                    Assert.Equal(new HexCoords(q, r), map.QuantizeVector3ToHexCoords(center + step));
                    Assert.Equal(HexCoords.CreateFromQR(q, r).ToOffset(), map.QuantizeVector3ToOffset(center + step));
                    Assert.True((map.QuantizePositionToHexGrid(center + step) - center).Length < 1e-3f);
                }
            }
        }
    }

    [Theory]
    [InlineData(MapCellLayout.Hex, 0)]
    // A square's own number is that of its lower left corner.
    [InlineData(MapCellLayout.Rectangle, 0.5f)]
    public void FractionsOfCellsLeadThereAndBack(MapCellLayout layout, float center)
    {
        HexTileMap.MapCellLayout = layout;
        var place = map.HexPositionToWorldPosition(3, 4);
        var fraction = map.WorldPositionToFractionalGrid(place);
        // Cell (3, 4) gives the fraction (3, 4) with hexagons and (3.5, 4.5) with squares.
        Assert.Equal(3 + center, fraction.x, 1e-4f);
        Assert.Equal(4 + center, fraction.y, 1e-4f);
        var between = map.FractionalGridToWorldPosition(1.25f, -2.5f);
        var back = map.WorldPositionToFractionalGrid(between);
        Assert.Equal(1.25f, back.x, 1e-4f);
        Assert.Equal(-2.5f, back.y, 1e-4f);
    }
}
