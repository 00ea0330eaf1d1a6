using System;
using Brimhold.Game.WorldMap;
using OpenScripts.GameApp.LODMap.Tools.ResourcesTool;

namespace OpenScripts.GameApp.LODMap.MiniArea;

/// <param name="x">With <paramref name="y"/> the area's first cell.</param>
public record MiniAreaInfo(int x, int y, int level, int cellsCount);

/// <param name="IDList">The neighbouring areas.</param>
/// <param name="LineList">The borders with them.</param>
/// <param name="Points">The area's cells at which borders meet.</param>
public record AdjacentInfo(ushort[] IDList, ushort[] LineList, Vector2Short[] Points);

/// <summary>Which cells, borders and neighbours the areas of one map have. Until the map's files are there, every answer is empty.</summary>
public class AreaMapInfoMgr
{
    private const string MiniAreaCells = "Assets/Res/LODMap/MiniArea/MiniAreaCells_{0}.bytes";
    private const string MiniAreaLine = "Assets/Res/LODMap/MiniArea/MiniAreaLine_{0}.bytes";
    private const string MiniAreaAdjacent = "Assets/Res/LODMap/MiniArea/MiniAreaAdjacent_{0}.bytes";

    private int _mapID = -1;
    private AreaRecords? areas, lines, neighbours;

    /// <summary>The area of each cell of the map, row by row. Made when it is first asked for.</summary>
    private ushort[]? _mapCells;
    private int _mapWidth;

    /// <summary>Files that have yet to come. They never do once the loader's cycle has changed.</summary>
    private int awaited, cycle;

    /// <summary>Changes whenever files that were asked for before must not count any more.</summary>
    private int request;

    /// <param name="action">Called when all is there, at once if it is already. Not called while an earlier call for this map still loads.</param>
    public void InitMap(int mapID, Action? action)
    {
        var loader = ResourceMgr.GetInstance();
        if (mapID == _mapID && IsInit())
        {
            action?.Invoke();
            return;
        }
        if (mapID == _mapID && awaited > 0 && cycle == loader.Cycle)
            return;
        Clear();
        (_mapID, awaited, cycle) = (mapID, 3, loader.Cycle);
        Load(MiniAreaCells, file => areas = file);
        Load(MiniAreaLine, file => lines = file);
        Load(MiniAreaAdjacent, file => neighbours = file);

        void Load(string format, Action<AreaRecords?> take)
        {
            var (asked, path) = (request, string.Format(null, format, mapID));
            loader.LoadTextAsset(path, file =>
            {
                loader.UnloadSoon(file);
                if (asked != request)
                    return;
                awaited--;
                take(AreaRecords.Open(path, file));
                if (IsInit())
                    action?.Invoke();
            }, 2);
        }
    }

    public void InitCallback(Action? callback)
    {
        if (IsInit())
            callback?.Invoke();
    }

    public bool IsInit() => areas != null && lines != null && neighbours != null;

    public void Clear()
    {
        request++;
        (_mapID, awaited, _mapCells) = (-1, 0, null);
        areas = lines = neighbours = null;
    }

    /// <returns>0 also for a cell of no area.</returns>
    public int GetAreaID(int x, int y)
    {
        if ((_mapCells ??= FindAreas()) is not { } map || (uint)x >= (uint)_mapWidth)
            return 0;
        var cell = x + (long)y * _mapWidth;
        return cell >= 0 && cell < map.Length ? map[cell] : 0;
    }

    /// <returns>null for an unknown area.</returns>
    public MiniAreaInfo? GetAreaInfo(int areaID)
    {
        var cells = AreaCells(areaID);
        return cells.IsEmpty ? null : new MiniAreaInfo(cells[0].x, cells[0].y, areas![areaID][0], cells.Length);
    }

    /// <inheritdoc cref="GetAreaInfo"/>
    public AdjacentInfo? GetAdjacentInfo(int areaID)
    {
        var record = neighbours == null ? default : neighbours[areaID];
        if (record.IsEmpty)
            return null;
        return new AdjacentInfo(
            AreaRecords.TakeList<ushort>(ref record).ToArray(), AreaRecords.TakeList<ushort>(ref record).ToArray(), AreaRecords.TakeList<Vector2Short>(ref record).ToArray());
    }

    /// <param name="callback">Ends the walk by returning false.</param>
    /// <returns>Whether the walk came to its end.</returns>
    public bool ForeachAreaCells(int areaID, Func<short, short, bool> callback) => Walk(AreaCells(areaID), callback);

    /// <inheritdoc cref="ForeachAreaCells"/>
    public bool ForeachLineCells(int lineID, Func<short, short, bool> callback) => Walk(LineCells(lineID), callback);

    internal ReadOnlySpan<Vector2Short> AreaCells(int areaID)
    {
        var record = areas == null ? default : areas[areaID];
        if (record.IsEmpty)
            return default;
        // The area's level comes first.
        record = record[1..];
        return AreaRecords.TakeList<Vector2Short>(ref record);
    }

    internal ReadOnlySpan<Vector2Short> LineCells(int lineID)
    {
        var record = lines == null ? default : lines[lineID];
        return AreaRecords.TakeList<Vector2Short>(ref record);
    }

    private static bool Walk(ReadOnlySpan<Vector2Short> cells, Func<short, short, bool> callback)
    {
        foreach (var cell in cells)
        {
            if (!callback(cell.x, cell.y))
                return false;
        }
        return true;
    }

    private ushort[]? FindAreas()
    {
        if (areas == null || InfoMgr.GetInstance().GetInfoMgr<MapInfoMgr>().GetMapInfo(_mapID) is not { } map)
            return null;
        _mapWidth = map.CellWidth;
        var found = new ushort[map.CellWidth * map.CellHeight];
        for (var id = 0; id < areas.Count; id++)
        {
            foreach (var cell in AreaCells(id))
            {
                if ((uint)cell.x < (uint)map.CellWidth && (uint)cell.y < (uint)map.CellHeight)
                    found[cell.x + cell.y * map.CellWidth] = (ushort)id;
            }
        }
        return found;
    }
}
