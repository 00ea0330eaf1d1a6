using System;
using System.Collections.Generic;
using System.Linq;
using Brimhold.Engine;
using Quarn.Modular.Job;
using Quarn.Runtime;
using Quarn.Runtime.Driving.AStar;
using Xunit;

namespace Brimhold.Framework.Tests.Runtime;

public sealed class AStarTests : IDisposable
{
    public void Dispose() => SingletonManager.Instance.Dispose();

    /// <summary>"." costs the normal, "f" half as much again, "0" nothing, "#" is blocked and a blank has no node. The first row is y = 0.</summary>
    private static Dictionary<int, Node> Map(params string[] rows)
    {
        var map = new Dictionary<int, Node>();
        for (short y = 0; y < rows.Length; y++)
        {
            for (short x = 0; x < rows[y].Length; x++)
            {
                if (rows[y][x] != ' ')
                {
                    map[x + rows[0].Length * y] =
                        new Node(x, y, rows[y][x] != '#', 100) { TerrainCost = (short)(rows[y][x] switch { 'f' => 15, '0' => 0, _ => 10 }) };
                }
            }
        }
        return map;
    }

    private static string Text(IEnumerable<Node> path) => string.Join(" ", path.Select(n => $"{n.X},{n.Y}"));

    [Theory]
    [InlineData("....", "....", "1,0 2,0 3,0", 30)]
    [InlineData(".ff.", "####", "1,0 2,0 3,0", 40)]
    [InlineData(".##.", ".00.", "1,1 2,1 3,0", 14)]
    [InlineData(".# .", "#.. ", "1,1 2,1 3,0", 38)]  // past blocked corners
    [InlineData("... ", "...#", null, 0)]
    [InlineData("...#", "....", null, 0)]
    public void TheCheapestWayIsFound(string row, string nextRow, string? expected, int cost)
    {
        var map = Map(row, nextRow);
        var goal = map.GetValueOrDefault(3) ?? new Node(3, 0, true, 100);
        for (var i = 0; i < 2; i++) // nothing is left over from an earlier search
        {
            var path = AStar.Instance.FindPath(map, map[0], goal, 4, 2);
            Assert.Equal(expected, path == null ? null : Text(path));
            Assert.Equal(cost, goal.GCost);
        }
        Assert.Empty(AStar.Instance.FindPath(map, map[0], map[0], 4, 2)!);
    }

    /// <summary>A way that costs more than 16 bits hold must not turn into the best one.</summary>
    [Fact]
    public void DearWaysStayDear()
    {
        var map = Map("...", ".#.", "...");
        map[1].TerrainCost = short.MaxValue;
        Assert.Equal("0,1 1,2 2,1 2,0", Text(AStar.Instance.FindPath(map, map[0], map[2], 3, 3)!));
    }

    [Fact]
    public void RequestsAreAnsweredOnTheMainThreadInTheirOrder()
    {
        using var stage = new Stage();
        using var jobs = new AsyncJobSystem();
        jobs.Init();
        var answers = new List<string>();
        void Answer(int worker, Vector3 freeEnd, int moveWay, List<Node> path, string? action) =>
            answers.Add($"{worker} {freeEnd.x} {moveWay} {action}: {Text(path)}");
        var map = Map("...", "..#");
        int Ask(int worker, Node? goal) =>
            AStarJobSystem.Instance.FindPath(worker, map, map[0], goal, 3, 2, new Vector3(worker, 0, 0), 8, "walk", Answer);

        Assert.Equal(-1, Ask(1, map[2]));
        jobs.Start();
        Assert.True(Ask(1, map[2]) > 0);
        Ask(2, map[4]);
        Ask(0, map[2]); // nobody's request
        Ask(3, map[5]);
        Stage.Until(() => jobs.Update(0), () => answers.Count >= 3);
        Assert.Equal(["1 1 8 walk: 1,0 2,0", "2 2 8 walk: 1,1", "3 3 8 walk: "], answers);
    }

    [Theory]
    [InlineData("...#.....", 0, 2, "2,0 1,0 0,0")]
    [InlineData(".....#...", 1, 8, "2,2 1,2 1,1 1,0")]     // not past the corner of the obstacle
    [InlineData(".#.##....", 0, 2, "2,0")]                 // out of reach: the goal alone
    [InlineData("........#", 0, 8, null)]
    [InlineData(".........", 4, 4, null)]
    public void OnAGridNoCornerIsCut(string cells, int start, int goal, string? expected)
    {
        var map = new Map2D<AStarPoint>(3, 3);
        for (var i = 0; i < 9; i++)
            map.SetBostacle(i % 3, i / 3, cells[i] == '#');
        AStarPoint At(int i) => map[i % 3, i / 3]!;
        var path = AStarAlgorithm.Instance.FindPath(At(start), At(goal), map);
        Assert.Equal(expected, path == null ? null : string.Join(" ", path.Select(p => $"{p.PositionX},{p.PositionY}")));
        Assert.Null(map[3, 0]);
    }
}
