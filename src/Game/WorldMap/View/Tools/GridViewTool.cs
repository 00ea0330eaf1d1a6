using System.Collections;
using System.Collections.Generic;
using Brimhold.Engine;
using Brimhold.Game.WorldMap;

namespace OpenScripts.GameApp.LODMap.Tools.Map;

/// <summary>
/// Finds the cells of a map's grid that an outline covers. A tool does one search at a time: who starts another while one is
/// spread over frames needs a tool of his own.
/// </summary>
public class GridViewTool
{
    private readonly List<Vector2Int> _visibledCellList = [];
    private readonly HashSet<int> _cacheList = [];
    private readonly Queue<Vector2Int> m_vQueue = new(128);
    private int _cellWidth = 1;
    private Vector2Int _boundaryMin;
    private Vector2[] _cameraBound = [];

    /// <param name="boundaryMin">The lower corner of cell (0, 0).</param>
    public void InitMap(int cellWidth, Vector2Int boundaryMin) => (_cellWidth, _boundaryMin) = (cellWidth, boundaryMin);

    /// <summary>Searches at once; meant for the ground of one node.</summary>
    /// <param name="outline">Four corners and the first again.</param>
    /// <returns>The tool's own list, which its next search empties.</returns>
    public List<Vector2Int> GetViewCells(int x, int y, Vector2[] outline)
    {
        Begin(outline);
        while (m_vQueue.TryDequeue(out var cell))
            Explore(cell);
        return _visibledCellList;
    }

    /// <summary>Searches in the time that the manager has in each frame, and leaves the cells with the request.</summary>
    /// <inheritdoc cref="GetViewCells"/>
    public IEnumerator GetViewCellsCoroutine(MapInfoMgr mapInfoMgr, MapNodeQueue mapNode, int x, int y, Vector2[] outline)
    {
        const int mostMilliseconds = 2;
        Begin(outline);
        while (m_vQueue.TryDequeue(out var cell))
        {
            Explore(cell);
            if (mapInfoMgr.GetCostTime() < mostMilliseconds)
                continue;
            yield return null;
            mapInfoMgr.UpdateStartTime();
        }
        mapNode.cellResults = _visibledCellList;
    }

    private void Begin(Vector2[] outline)
    {
        _cameraBound = outline;
        _visibledCellList.Clear();
        _cacheList.Clear();
        m_vQueue.Clear();
        for (var i = 0; i < 4; i++)
            Add(GridGeometry.CellAt(outline[i], _boundaryMin, _cellWidth));
    }

    private void Add(Vector2Int cell)
    {
        if (_cacheList.Add(GridGeometry.Key(cell)))
            Take(cell);
    }

    private void Take(Vector2Int cell)
    {
        _visibledCellList.Add(cell);
        m_vQueue.Enqueue(cell);
    }

    private void Explore(Vector2Int from)
    {
        foreach (var way in GridGeometry.Neighbours)
        {
            var cell = from + way;
            if (_cacheList.Add(GridGeometry.Key(cell)) && TakeSharing(cell))
                Take(cell);
        }
    }

    /// <summary>All cells round a covered corner are covered.</summary>
    /// <returns>Whether a corner of the cell itself is.</returns>
    private bool TakeSharing(Vector2Int cell)
    {
        var covered = false;
        for (var corner = 0; corner < 4; corner++)
        {
            var x = (cell.x + (corner is 1 or 2 ? 1 : 0)) * _cellWidth + _boundaryMin.x;
            var y = (cell.y + (corner >= 2 ? 1 : 0)) * _cellWidth + _boundaryMin.y;
            if (!GridGeometry.IsInside(_cameraBound, x, y))
                continue;
            covered = true;
            foreach (var way in GridGeometry.Sharing[corner])
                Add(cell + way);
        }
        return covered;
    }
}
