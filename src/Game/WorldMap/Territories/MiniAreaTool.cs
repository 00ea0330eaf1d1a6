/*
 * Finds an area by a breadth-first fill over the grid map, gives its cells to an owner and redraws
 * the borders that this affects. Both public operations fill AreaCells through GetAreaCells and
 * read it afterwards, so a call replaces the result of the one before. New owners are written
 * first, because the redrawing compares the owners of neighbouring cells to choose border pieces.
 */
using System.Collections;
using System.Collections.Generic;
using System.Linq;
using Brimhold.Engine;

namespace OpenScripts.GameApp.LODMap.MiniArea;

/// <summary>Finds an area without its map's files: from a cell inside of it to all sides, up to the borders in the grid map.</summary>
public class MiniAreaTool : MiniAreaToolBase
{
    /// <summary>
    /// Up, right, down and left. A side's way is AngleList[side - 1], so 3 takes entry 2, which is
    /// (1, 0).
    /// </summary>
    private static readonly int[] sides = [1, 3, 5, 7];

    /// <summary>The sides on which a border cell is open, by its pieces.</summary>
    private static readonly Dictionary<int, int[]> _flagList2 = new()
    {
        [1] = [3, 5],
        [2] = [5, 7],
        [3] = [1, 3],
        [4] = [1, 7],
        [5] = [5],
        [6] = [1],
        [7] = [3],
        [8] = [7],
        [9] = [1, 5, 7],
        [10] = [1, 3, 7],
        [11] = [1, 3, 5],
        [12] = [3, 5, 7],
        [9011] = [1, 5],
        [10012] = [3, 7],
    };

    /// <summary>The area that was looked for last.</summary>
    private readonly List<(Vector2Int Cell, bool IsBorder)> AreaCells = new(500);

    public override bool SetAreaType(int x, int y, short typeID, Color color, bool refreshAreaMap)
    {
        if (_gridMap == null || _areaColorMap == null || !IsInside(x, y))
            return false;
        // Read before the loop below overwrites it, as ClearAreaLine needs the former owner.
        var lastTypeID = GetAreaType(x, y);
        GetAreaCells(x, y);
        foreach (var (cell, _) in AreaCells)
            SetOwner(cell.x, cell.y, typeID, color);
        ApplyColorMap();
        if (!refreshAreaMap)
            return true;
        ClearAreaLine(lastTypeID);
        if (typeID != 0)
            ResetAreaLine(typeID);
        return true;
    }

    public override bool CheckAreaArrive(int x, int y, short TypeID)
    {
        if (_gridMap == null || !IsInside(x, y))
            return false;
        GetAreaCells(x, y);
        foreach (var (cell, isBorder) in AreaCells)
        {
            // Inner cells are skipped, except in column 0, where land can end without a border
            // cell.
            if (!isBorder && cell.x > 0)
                continue;
            foreach (var side in sides)
            {
                var next = cell + AngleList[side - 1];
                if (IsInside(next.x, next.y) && GetAreaType(next.x, next.y) == TypeID)
                    return true;
            }
        }
        return false;
    }

    /// <summary>
    /// Callers make sure that _gridMap is set and the cell lies inside. A start on a border leaves
    /// the list empty.
    /// </summary>
    private void GetAreaCells(int x, int y)
    {
        AreaCells.Clear();
        if (IsBorder(x, y))
        {
            EngineLog.Error("不以边界作起点.");
            return;
        }
        var found = new BitArray(_gridWidth * _gridHeight);
        found[x + y * _gridWidth] = true;
        AreaCells.Add((new(x, y), false));
        // The list is its own queue: cells added below are visited later by this same loop, which
        // ends when no new ones come.
        for (var i = 0; i < AreaCells.Count; i++)
        {
            var (cell, isBorder) = AreaCells[i];
            // Border cells join the area but pass the fill on just through their open sides, which
            // keeps it out of the next area. A cell in column 0 without pieces has no open side,
            // so the fill stops there.
            foreach (var side in isBorder || cell.x == 0 ? OpenSides(cell) : sides)
            {
                var next = cell + AngleList[side - 1];
                if (!IsInside(next.x, next.y) || found[next.x + next.y * _gridWidth])
                    continue;
                // Marked when added, not when visited, so that a cell reached from two sides is
                // listed once.
                found[next.x + next.y * _gridWidth] = true;
                AreaCells.Add((next, IsBorder(next.x, next.y)));
            }
        }
    }

    private bool IsBorder(int x, int y) => PiecesOf(_gridMap!, x, y) != (0, 0);

    private int[] OpenSides(Vector2Int cell)
    {
        var (first, second) = PiecesOf(_gridMap!, cell.x, cell.y);
        if (first == 0)
            (first, second) = (second, 0);
        if (first == 0)
            return [];
        // Pieces (9, 11) give the key 9011, open up and down. Pieces (9, 0) give 9000, which has
        // no entry, so 9 alone decides: sides 1, 5 and 7. A piece without an entry opens all four.
        return _flagList2.GetValueOrDefault(first * 1000 + second) ?? _flagList2.GetValueOrDefault(first) ?? sides;
    }

    /// <summary>The former owner's land around the area gets a border towards it.</summary>
    private void ClearAreaLine(short lastTypeID)
    {
        var around = new HashSet<Vector2Int>();
        foreach (var (cell, _) in AreaCells.Where(entry => entry.IsBorder))
            around.UnionWith(AngleList.Select(way => cell + way).Where(next => IsInside(next.x, next.y) && GetAreaType(next.x, next.y) == lastTypeID));
        foreach (var cell in around)
            DrawBorder(cell.x, cell.y, lastTypeID);
        ApplyLineMap();
    }

    /// <summary>The area gets its border, and loses it towards the owner's other land.</summary>
    private void ResetAreaLine(short typeID)
    {
        var inner = AreaCells.Where(entry => !entry.IsBorder).Select(entry => entry.Cell).ToHashSet();
        var around = new HashSet<Vector2Int>();
        foreach (var (cell, _) in AreaCells.Where(entry => entry.IsBorder))
        {
            foreach (var way in AngleList)
            {
                var next = cell + way;
                // Gaining land makes no neighbour foreign, so the owner's cells that show no
                // border need none now.
                if (IsInside(next.x, next.y) && GetAreaType(next.x, next.y) == typeID && !inner.Contains(next) && ShowsBorder(next))
                    around.Add(next);
            }
            DrawBorder(cell.x, cell.y, typeID);
        }
        foreach (var cell in around)
            DrawBorder(cell.x, cell.y, typeID);
        ApplyLineMap();
    }

    private bool ShowsBorder(Vector2Int cell) => _areaLineMap != null && PiecesOf(_areaLineMap, cell.x, cell.y) != (0, 0);
}
