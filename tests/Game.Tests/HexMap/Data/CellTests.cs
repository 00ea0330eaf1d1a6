/*
 * Checks the arithmetic of map cells: conversion between columns and rows and axial coordinates,
 * distances, ranges, rings, rounding and neighbors. Results depend on the static
 * HexTileMap.MapCellLayout, which HexCoords consults at each call. The constructor therefore sets
 * it to Hex, tests switch it to Rectangle where needed, and Dispose puts back the value found
 * before.
 */
using System;
using System.Linq;
using HexTiles;
using Xunit;

namespace Brimhold.Game.Tests.HexMap;

public sealed class CellTests : IDisposable
{
    /// <summary>
    /// Read before the constructor's body runs, so it holds the layout from before the test.
    /// </summary>
    private readonly MapCellLayout before = HexTileMap.MapCellLayout;

    public CellTests() => HexTileMap.MapCellLayout = MapCellLayout.Hex;

    public void Dispose() => HexTileMap.MapCellLayout = before;

    [Theory]
    [InlineData(5, -1, 6, -1), InlineData(0, 3, -1, 3), InlineData(0, -3, 2, -3), InlineData(7, 4, 5, 4)]
    public void ColumnsAndRowsConvertToAxialAndBack(int x, int z, int q, int r)
    {
        // In the hexagonal layout q is x minus half of z, rounded down, and r is z. Row -1 gives 5
        // - (-1) = 6; a division that rounds toward zero would give 5. Negative rows are in the
        // data for this reason.
        var cell = HexCoords.CreateFromOffset(x, z);
        Assert.Equal((q, r, x, z), (cell.Q, cell.R, cell.X, cell.Z));
        var same = HexCoords.CreateFromQR(q, r);
        Assert.Equal((x, z), (same.X, same.Z));
        Assert.Equal((q, r), (HexCoords.CreateFromBit((long)cell).Q, HexCoords.CreateFromBit((long)cell).R));

        // With rectangles, columns and rows are the coordinates themselves.
        HexTileMap.MapCellLayout = MapCellLayout.Rectangle;
        Assert.Equal((x, z), (HexCoords.CreateFromOffset(x, z).Q, HexCoords.CreateFromOffset(x, z).R));
    }

    [Theory]
    [InlineData(MapCellLayout.Hex, 2, -1, 2), InlineData(MapCellLayout.Hex, 1, 1, 2), InlineData(MapCellLayout.Hex, -3, 1, 3)]
    [InlineData(MapCellLayout.Rectangle, 2, -1, 2), InlineData(MapCellLayout.Rectangle, 1, 1, 1)]
    public void ADistanceCountsSteps(MapCellLayout layout, int q, int r, int steps)
    {
        HexTileMap.MapCellLayout = layout;
        // For hexagons the distance is the largest of |q|, |r| and |q + r|, so (1, 1) is 2 steps
        // away. Rectangles also have diagonal neighbors, which makes it 1.
        Assert.Equal(steps, new HexCoords().Distance(new HexCoords(q, r)));
    }

    [Theory]
    [InlineData(MapCellLayout.Hex, "(-1, 1) (-1, 0) (0, 1) (0, 0) (0, -1) (1, 0) (1, -1)", "(0, -1) (1, -1) (1, 0) (0, 1) (-1, 1) (-1, 0)")]
    [InlineData(MapCellLayout.Rectangle,
        "(-1, -1) (-1, 0) (-1, 1) (0, -1) (0, 0) (0, 1) (1, -1) (1, 0) (1, 1)",
        "(-1, -1) (0, -1) (1, -1) (1, 0) (1, 1) (0, 1) (-1, 1) (-1, 0)")]
    public void CellsAroundACellComeInAFixedOrder(MapCellLayout layout, string range, string ring)
    {
        HexTileMap.MapCellLayout = layout;
        // The center is away from the origin, so that an offset that isn't added shows. Around
        // subtracts it again to compare with the lists above.
        var center = new HexCoords(10, -7);
        string Around(System.Collections.Generic.List<HexCoords> cells) => string.Join(' ', cells.Select(c => $"({c.Q - 10}, {c.R + 7})"));
        Assert.Equal(range, Around(center.CoordinateRange(1)));
        Assert.Equal(ring, Around(center.Ring(1)));
        Assert.All(center.Ring(3), cell => Assert.Equal(3, center.Distance(cell)));
        // The range of 3 must be the range of 2 plus the ring: 37 = 19 + 18 for hexagons, 49 = 25
        // + 24 for rectangles. Distinct makes a ring fail that repeats one cell and misses
        // another.
        Assert.Equal(center.CoordinateRange(3).Count, center.CoordinateRange(2).Count + center.Ring(3).Distinct().Count());
        Assert.Throws<ArgumentOutOfRangeException>(() => center.CoordinateRange(-1));
    }

    [Theory, InlineData(MapCellLayout.Hex), InlineData(MapCellLayout.Rectangle)]
    public void AWrongRangeBringsNoMoreThanTheMap(MapCellLayout layout)
    {
        HexTileMap.MapCellLayout = layout;
        // The range must be cut to the map before anything is added to the center, or the sum
        // would overflow. The cells then come row by row, so column 7 of row 9 is at 9 * width +
        // 7.
        var cells = HexCoords.CreateFromOffset(7, 9).CoordinateRange(int.MaxValue);
        Assert.Equal(WorldMapDesc.tileResoX * WorldMapDesc.tileResoZ, cells.Count);
        Assert.Equal((7, 9), (cells[9 * WorldMapDesc.tileResoX + 7].X, cells[9 * WorldMapDesc.tileResoX + 7].Z));
    }

    [Theory]
    [InlineData(0.5f, 0, 0, 0), InlineData(1.5f, 0, 2, 0), InlineData(0.4f, 0.4f, 0, 1), InlineData(-1.1f, 2.9f, -1, 3)]
    public void AFractionalPlaceLiesInTheNearestHexagon(float fq, float fr, int q, int r)
    {
        // Halves go to the even number: 0.5 becomes 0 and 1.5 becomes 2. For (0.4, 0.4) the third
        // coordinate is -0.8, and rounding gives 0, 0 and -1, which don't add up to 0. One of the
        // two with the larger error is corrected, here r, which becomes 1.
        FractionalHex.HexRound(fq, fr, out var cellQ, out var cellR);
        Assert.Equal((q, r), (cellQ, cellR));
    }

    [Fact]
    public void SidesAreFoundByNameAndLeadThereAndBack()
    {
        Assert.Same(Hexside.Northeast, Hexside.ParseEnum("northeast", true));
        var unknown = Assert.Throws<ArgumentOutOfRangeException>(() => Hexside.ParseEnum("northeast", false));
        Assert.StartsWith("Enum type: Hexside", unknown.Message, StringComparison.Ordinal);
        var cell = new HexCoords(3, 4);
        // The field _reversed is an index into the list of sides, so a changed order of that list
        // breaks the way back.
        Hexside.ForEach(side => Assert.Equal(cell, cell.GetNeighbor(side).GetNeighbor(Hexside.HexsideList[side._reversed])));
        HexTileMap.MapCellLayout = MapCellLayout.Rectangle;
        Rectside.ForEach(side => Assert.Equal(cell, cell.GetNeighbor(side).GetNeighbor(Rectside.RectsideList[side._reversed])));
    }
}
