using System;
using System.Collections;
using System.Collections.Generic;
using Brimhold.Engine;

namespace Brimhold.Game.WorldMap;

/// <summary>
/// Finds the blocks of one layer's ground that the camera sees, and has those shown and hidden that come and go. On a layer that
/// goes on at its other side, places beyond the map show the blocks of the other side.
/// </summary>
public class MapLevelShow_Grid(MapLayerInfo layerInfo)
{
    private const int cameraBound_len = 6;

    protected readonly MapLayerInfo _layerInfo = layerInfo;
    protected float _CellSize;

    private readonly Vector2[] _cameraBound = new Vector2[cameraBound_len];
    private readonly Vector2[] _landCameraBoundDifference = new Vector2[cameraBound_len];

    /// <summary>The places that are shown now. Places are not folded into the map.</summary>
    private readonly HashSet<int> _showedCells = [];

    /// <summary>What this search has decided: whether a place is seen.</summary>
    private readonly Dictionary<int, bool> _cacheList = new(256);

    /// <summary>The places that this search has found to be seen, nearest to the view's corners and middle first.</summary>
    private readonly List<int> _visibledCellList = new(128);
    private readonly List<int> _hideList = [];
    private int _cellWidth = 1, _cellCount_X = 1, _cellCount_Y = 1;
    private Vector2Int _boundaryMin;
    private bool _seamless;

    public void SetMapLayerInfo(int cellWidth, Vector2Int boundaryMin, Vector2Int boundaryMax, bool seamless, float CellSize)
    {
        // Where a damaged map has no width, single units would take all memory: the layer is one block.
        _cellWidth = cellWidth > 0 ? cellWidth : Math.Max(Math.Max(boundaryMax.x - boundaryMin.x, boundaryMax.y - boundaryMin.y), 1);
        (_boundaryMin, _seamless, _CellSize) = (boundaryMin, seamless, CellSize);
        _cellCount_X = Count(boundaryMax.x - boundaryMin.x);
        _cellCount_Y = Count(boundaryMax.y - boundaryMin.y);

        int Count(int length) => Math.Max((int)MathF.Ceiling((float)length / _cellWidth), 1);
    }

    /// <summary>How the view of this layer differs from that of the ground; only the first six points count.</summary>
    public void RefreshLandCameraBoundDifference(Vector2[] difference) => Array.Copy(difference, _landCameraBoundDifference, cameraBound_len);

    /// <summary>Brings the layer up to date at once.</summary>
    /// <param name="bound">The ground that the camera sees.</param>
    public void RefreshMap(Vector2[] bound)
    {
        Begin(bound);
        for (var i = 0; i < _visibledCellList.Count; i++)
            LookRound(_visibledCellList[i]);
        HideUnseen(keepMoving: true);
        foreach (var cell in _visibledCellList)
            UpdateGridCell(cell, true);
        HideUnseen(keepMoving: false);
    }

    /// <summary>
    /// Brings the layer up to date in the time that the manager has for it in each frame. A layer that is switched off meanwhile ends
    /// with nothing shown.
    /// </summary>
    /// <inheritdoc cref="RefreshMap"/>
    public IEnumerator RefreshMapCoroutine(LODMapMgr lodMapMgr, Vector2[] bound)
    {
        Begin(bound);
        for (var i = 0; i < _visibledCellList.Count && GetVisible(); i++)
        {
            LookRound(_visibledCellList[i]);
            if (lodMapMgr.IsFrameSpent())
                yield return null;
        }
        FindUnseen(keepMoving: true);
        for (var i = 0; i < _hideList.Count; i++)
        {
            UpdateGridCell(_hideList[i], false);
            if (lodMapMgr.IsFrameSpent())
                yield return null;
        }
        for (var i = 0; i < _visibledCellList.Count && GetVisible(); i++)
        {
            UpdateGridCell(_visibledCellList[i], true);
            if (lodMapMgr.IsFrameSpent())
                yield return null;
        }
        if (!GetVisible())
            _cacheList.Clear();
        FindUnseen(keepMoving: false);
        for (var i = 0; i < _hideList.Count; i++)
        {
            UpdateGridCell(_hideList[i], false);
            if (lodMapMgr.IsFrameSpent())
                yield return null;
        }
    }

    /// <summary>Whether the layer is switched on.</summary>
    public virtual bool GetVisible() => true;

    public virtual void ForceReset() => _showedCells.Clear();

    public virtual void Clear(bool destory = true) => _showedCells.Clear();

    /// <param name="cellPos">The block.</param>
    /// <param name="showPos">Where it is seen; another place beyond the map's edge.</param>
    protected virtual void ShowCell(Vector2Int cellPos, Vector2Int showPos)
    {
    }

    /// <inheritdoc cref="ShowCell"/>
    protected virtual void HideCell(Vector2Int cellPos, Vector2Int showPos)
    {
    }

    /// <summary>Starts with the blocks under the corners and the middle of the view, which are seen in any case.</summary>
    private void Begin(Vector2[] bound)
    {
        // The manager's array changes with the next request.
        for (var i = 0; i < cameraBound_len; i++)
            _cameraBound[i] = bound[i] + _landCameraBoundDifference[i];
        _cacheList.Clear();
        _visibledCellList.Clear();
        for (var i = 0; i < cameraBound_len; i++)
        {
            if (i != 4)
                See(GridGeometry.CellAt(_cameraBound[i], _boundaryMin, _cellWidth));
        }
    }

    private void See(Vector2Int cell)
    {
        var key = GridGeometry.Key(cell);
        if (_cacheList.TryAdd(key, true))
            _visibledCellList.Add(key);
    }

    private void LookRound(int key)
    {
        var from = GridGeometry.Cell(key);
        foreach (var way in GridGeometry.Neighbours)
        {
            var cell = from + way;
            var neighbour = GridGeometry.Key(cell);
            if (_cacheList.ContainsKey(neighbour))
                continue;
            var seen = InView(cell);
            _cacheList[neighbour] = seen;
            if (seen)
                _visibledCellList.Add(neighbour);
        }
    }

    /// <summary>A block is seen when a corner or its middle is. All blocks round a corner are then seen, too.</summary>
    private bool InView(Vector2Int pos)
    {
        var x = _boundaryMin.x + pos.x * _cellWidth;
        var y = _boundaryMin.y + pos.y * _cellWidth;
        var seen = GridGeometry.IsInside(_cameraBound, x + _cellWidth / 2, y + _cellWidth / 2);
        for (var corner = 0; corner < 4; corner++)
        {
            if (!GridGeometry.IsInside(_cameraBound, corner is 1 or 2 ? x + _cellWidth : x, corner >= 2 ? y + _cellWidth : y))
                continue;
            seen = true;
            foreach (var way in GridGeometry.Sharing[corner])
                See(pos + way);
        }
        return seen;
    }

    /// <summary>What goes makes its objects free for what comes.</summary>
    /// <inheritdoc cref="FindUnseen"/>
    private void HideUnseen(bool keepMoving)
    {
        FindUnseen(keepMoving);
        foreach (var cell in _hideList)
            UpdateGridCell(cell, false);
    }

    /// <param name="keepMoving">Leaves blocks that are about to be seen at another place: they move there, without a moment in between.</param>
    private void FindUnseen(bool keepMoving)
    {
        _hideList.Clear();
        foreach (var cell in _showedCells)
        {
            if (!_cacheList.GetValueOrDefault(cell) && !(keepMoving && _seamless && IsSeenElsewhere(GridGeometry.Cell(cell))))
                _hideList.Add(cell);
        }
    }

    private bool IsSeenElsewhere(Vector2Int place)
    {
        foreach (var way in GridGeometry.Neighbours)
        {
            if (_cacheList.GetValueOrDefault(GridGeometry.Key(place.x + way.x * _cellCount_X, place.y + way.y * _cellCount_Y)))
                return true;
        }
        return false;
    }

    private void UpdateGridCell(int gridKey, bool bVisible)
    {
        if (!(bVisible ? _showedCells.Add(gridKey) : _showedCells.Remove(gridKey)))
            return;
        var place = GridGeometry.Cell(gridKey);
        if (bVisible)
            ShowCell(GetLandPos(place), place);
        else
            HideCell(GetLandPos(place), place);
    }

    /// <summary>The block that is seen at a place.</summary>
    private Vector2Int GetLandPos(Vector2Int pos) => _seamless ? new(Fold(pos.x, _cellCount_X), Fold(pos.y, _cellCount_Y)) : pos;

    private static int Fold(int cell, int count) => (cell % count + count) % count;
}
