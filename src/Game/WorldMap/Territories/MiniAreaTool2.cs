/*
 * Changes an area's owner by its ID, with cells, lines and corner points looked up in
 * AreaMapInfoMgr instead of searched for. A change by cell finds the ID and goes on to the
 * overload by ID. That one writes owners and colours first, then hides or shows the area's lines
 * by comparing those owners, and redraws the points at the end. Without a manager the lookups give
 * empty spans, so nothing is painted.
 */
using System;
using Brimhold.Engine;
using Brimhold.Game.WorldMap;

namespace OpenScripts.GameApp.LODMap.MiniArea;

/// <summary>Takes areas and their borders from the map's files, so that a change touches nothing but the area's own cells, lines and corners.</summary>
public class MiniAreaTool2 : MiniAreaTool
{
    private AreaMapInfoMgr? _areaMapInfoMgr;

    public override void SetAreaMapInfoMgr(AreaMapInfoMgr mgr) => _areaMapInfoMgr = mgr;

    public override short SetAreaType(int areaID, short typeID, Color color)
    {
        short former = 0;
        // Each cell yields its own former owner and the last one is returned, so the result speaks
        // for the area only if one owner held all of it. Without cells it stays 0.
        foreach (var cell in CellsOf(areaID))
            former = SetOwner(cell.x, cell.y, typeID, color);
        return former;
    }

    /// <returns>false also for an unknown area.</returns>
    public override bool SetAreaType(int areaID, short typeID, Color color, bool refreshAreaMap, bool apply)
    {
        if (_gridMap == null || _areaColorMap == null || CellsOf(areaID).IsEmpty)
            return false;
        var lastTypeID = SetAreaType(areaID, typeID, color);
        if (apply)
            ApplyColorMap();
        // From nobody to nobody no border changes. The manager can't be null here, because CellsOf
        // has found cells. An area without adjacent info keeps its new colour and counts as done.
        if (!refreshAreaMap || (typeID == 0 && lastTypeID == 0) || _areaMapInfoMgr!.GetAdjacentInfo(areaID) is not { } around)
            return true;
        foreach (var line in around.LineList)
        {
            // When owner 3 takes an area beside its own land, a line whose cells all belong to 3
            // is hidden, while one with a single cell of owner 5 is shown whole.
            if (typeID == 0)
                RestoreLine(line, lastTypeID);
            else if (IsOwned(line, typeID))
                HideLine(line, false);
            else
                ShowLine(line, false);
        }
        ResetAreaPoint(around, typeID, lastTypeID);
        if (apply)
            ApplyLineMap();
        return true;
    }

    public override bool SetAreaType(int x, int y, short typeID, Color color, bool refreshAreaMap)
    {
        if (_areaMapInfoMgr == null || !IsInside(x, y))
            return false;
        var area = _areaMapInfoMgr.GetAreaID(x, y);
        // A cell of no area reads as 0, too.
        if (area == 0 && !CellsOf(0).Contains(new Vector2Short(x, y)))
            return false;
        return SetAreaType(area, typeID, color, refreshAreaMap, true);
    }

    public override void HideLine(int lineID, bool apply)
    {
        // 0 means no piece in either byte, which PiecesOf reads back as (0, 0).
        foreach (var cell in LineCells(lineID))
            SetPointType(cell.x, cell.y, 0);
        if (apply)
            ApplyLineMap();
    }

    public override void ShowLine(int lineID, bool apply)
    {
        foreach (var cell in LineCells(lineID))
            RestoreBorder(cell.x, cell.y);
        if (apply)
            ApplyLineMap();
    }

    private ReadOnlySpan<Vector2Short> CellsOf(int areaID) => _areaMapInfoMgr == null ? default : _areaMapInfoMgr.AreaCells(areaID);

    private ReadOnlySpan<Vector2Short> LineCells(int lineID) => _areaMapInfoMgr == null ? default : _areaMapInfoMgr.LineCells(lineID);

    private bool IsOwned(int lineID, short typeID)
    {
        foreach (var cell in LineCells(lineID))
        {
            if (GetAreaType(cell.x, cell.y) != typeID)
                return false;
        }
        return true;
    }

    /// <summary>Shows the former owner's side of a line.</summary>
    private void RestoreLine(int lineID, short lastTypeID)
    {
        foreach (var cell in LineCells(lineID))
        {
            if (GetAreaType(cell.x, cell.y) == lastTypeID)
                RestoreBorder(cell.x, cell.y);
        }
    }

    /// <summary>Lines meet in these cells, so that hiding or showing one of them leaves the others' pieces wrong.</summary>
    private void ResetAreaPoint(AdjacentInfo around, short typeID, short lastTypeID)
    {
        foreach (var point in around.Points)
            DrawBorder(point.x, point.y, typeID);
        foreach (var neighbour in around.IDList)
        {
            foreach (var point in _areaMapInfoMgr!.GetAdjacentInfo(neighbour)?.Points ?? [])
            {
                // DrawBorder asks of each neighbour just whether it belongs to the given owner, so
                // the change can alter the borders of the new and the former owner, but not those
                // of a third.
                var owner = GetAreaType(point.x, point.y);
                if (owner != 0 && (owner == typeID || owner == lastTypeID))
                    DrawBorder(point.x, point.y, owner);
            }
        }
    }
}
