using System;
using System.Collections.Generic;
using System.Linq;
using Brimhold.Engine;
using Brimhold.Game.WorldMap;
using OpenScripts.GameApp.LODMap.Tools.IntersectionCalculator;
using OpenScripts.GameApp.LODMap.Tools.Map;
using Xunit;

namespace Brimhold.Game.Tests.WorldMap;

public sealed class GridTests
{
    /// <summary>The view's corners in blocks of 64 units, on a map of 16 by 16 blocks; then what is shown where.</summary>
    [Theory]
    [InlineData(3.2f, 2.2f, 3.8f, 2.8f, false, "3 2")]
    [InlineData(2.5f, 2.4f, 3.5f, 2.6f, false, "2 2|3 2")]
    [InlineData(-0.6f, 5.1f, -0.1f, 5.4f, true, "15 5@-1 5")]
    [InlineData(15.5f, -0.4f, 16.5f, -0.1f, true, "15 15@15 -1|0 15@16 -1")]
    [InlineData(-0.4f, -0.6f, -0.1f, -0.1f, false, "-1 -1")]
    public void TheBlocksInViewAreShown(float left, float near, float right, float far, bool wraps, string expected)
    {
        var grid = new Recorder();
        grid.SetMapLayerInfo(64, default, new(1024, 1024), wraps, 10);
        var bound = Bound(left * 64, near * 64, right * 64, far * 64);
        grid.RefreshMap(bound);
        Assert.Equal(expected.Split('|').Order(), grid.Shown.Order());
        var calls = grid.Calls;
        grid.RefreshMap(bound);
        Assert.Equal(calls, grid.Calls);
        grid.RefreshMap(Bound(500, 500, 510, 510));
        Assert.Equal(["7 7"], grid.Shown);
    }

    [Fact]
    public void ALayerWithoutAWidthIsOneBlock()
    {
        var grid = new Recorder();
        grid.SetMapLayerInfo(0, default, new(20000, 15000), false, 10);
        grid.RefreshMap(Bound(100, 100, 19000, 14000));
        Assert.Equal(["0 0"], grid.Shown);
    }

    [Fact]
    public void AnOutlineCoversEachCellOnceAndAnEmptyTipDoesNotHideTheRest()
    {
        var tool = new GridViewTool();
        tool.InitMap(10, new(-20, 0));
        Assert.Equal([new(3, 1)], tool.GetViewCells(0, 0, [new(12, 12), new(12, 18), new(18, 18), new(18, 12), new(12, 12)]));

        // A long kite: its first corner is the thin end, round which no corner of a cell is covered.
        Vector2[] kite = [new(5, 25), new(60, 45), new(75, 25), new(60, 5), new(5, 25)];
        var cells = tool.GetViewCells(0, 0, kite).ToList();
        Assert.Equal(cells.Count, cells.Distinct().Count());
        Assert.Contains(new Vector2Int(7, 2), cells);

        var request = new MapNodeQueue { mapInfo = new(), aLayer = new(), aNode = new(), aLODEditorInfo = new() };
        for (var steps = tool.GetViewCellsCoroutine(new MapInfoMgr(), request, 0, 0, kite); steps.MoveNext();)
        {
        }
        Assert.Equal(cells, request.cellResults);
    }

    /// <summary>B stands at (10, 0), A at the origin.</summary>
    [Theory]
    [InlineData(0, 1, 2, Math.PI)]                      // head on
    [InlineData(Math.PI, 1, 2, Math.PI)]                // after a slower one
    [InlineData(Math.PI / 2, 1, 1.25, 2.214297435588181)]
    [InlineData(Math.PI, 2, 1, null)]
    [InlineData(Math.PI / 2, 1, 0.5, null)]
    [InlineData(Math.PI / 2, 0, 0, null)]
    public void WhoeverIsFastEnoughMeetsAMovingTarget(double targetHeading, double targetSpeed, double speed, double? heading)
    {
        Assert.Equal(heading != null, IntersectionCalculator.CalculateOptimalAngle(0, 0, targetHeading, targetSpeed, 10, 0, speed, out var found));
        Assert.Equal(Math.Abs(heading ?? 0), Math.Abs(found), 6);
    }

    private static Vector2[] Bound(float left, float near, float right, float far) =>
        [new(left, far), new(right, far), new(right, near), new(left, near), new(left, far), new((left + right) / 2, (near + far) / 2)];

    private sealed class Recorder() : MapLevelShow_Grid(new MapLayerInfo())
    {
        public HashSet<string> Shown { get; } = [];

        public int Calls { get; private set; }

        protected override void ShowCell(Vector2Int cellPos, Vector2Int showPos)
        {
            Calls++;
            Assert.True(Shown.Add(Name(cellPos, showPos)));
        }

        protected override void HideCell(Vector2Int cellPos, Vector2Int showPos)
        {
            Calls++;
            Assert.True(Shown.Remove(Name(cellPos, showPos)));
        }

        private static string Name(Vector2Int cell, Vector2Int place) => $"{cell.x} {cell.y}" + (cell == place ? "" : $"@{place.x} {place.y}");
    }
}
