using System;
using Brimhold.Engine;

namespace Brimhold.Toolkit.Ui;

// Which rows have cells, and where these are.
public partial class UIWarpContent
{
    /// <summary>Works out how many cells a line has, and how many lines are kept alive.</summary>
    public void PhoneMatch()
    {
        CheckCellSize();
        var (before, room) = (_maxPerLine, RectTransform.Rect.Size);
        _maxPerLine = Math.Max(1, !autoMaxPerLine ? maxPerLine
            : IsVertical ? Fitting(room.x, cellWidth, cellWidthSpace) : Fitting(room.y, cellHeight, cellHeightSpace));
        _viewCount = allCreateAndNoRefresh ? _dataCount / _maxPerLine
            : 1 + (IsVertical ? Fitting(room.y, cellHeight, cellHeightSpace) : Fitting(room.x, cellWidth, cellWidthSpace));
        if (_maxPerLine != before)
            setUpdateContentSize();

        // A part of a cell counts as one.
        static int Fitting(float room, float cell, float gap) => (int)Math.Clamp(MathF.Ceiling((room + gap) / (cell + gap)), 1, 10_000);
    }

    public void setUpdateContentSize()
    {
        if (!content)
            return;
        var length = Lead + Trail + (_dataCount == 0 ? 0 : LineCount * LineStep - LineGap);
        content.SetSize(IsVertical ? RectAxis.Vertical : RectAxis.Horizontal, length);
        _startAdjust |= useArc;
    }

    /// <summary>Where a cell's upper left corner is in the content; -1 is far out of view.</summary>
    public Vector2 getLocalPositionByIndex(int index)
    {
        if (index < 0)
            return new Vector2(Parked, 0);
        var (line, place) = (index / _maxPerLine, index % _maxPerLine);
        var (column, row) = IsVertical ? (place, line) : (line, place);
        return new Vector2(HorLayoutSpace + (cellWidth + cellWidthSpace) * column, -VerLayoutSpace - (cellHeight + cellHeightSpace) * row);
    }

    /// <summary>The first line in view.</summary>
    public int getCurScrollPerLineIndex()
    {
        if (!content)
            return -1;
        var scrolled = IsVertical ? content.AnchoredPosition.y : -content.AnchoredPosition.x;
        return (int)Math.Clamp((scrolled - Lead) / LineStep, 0, int.MaxValue / 2);
    }

    /// <summary>Gives the lines from this one on their cells. Nothing happens when it is the first one already.</summary>
    /// <param name="callback">Called when the cells are filled.</param>
    public void setUpdateRectItem(int line, Action? callback)
    {
        if (line < 0 || line == _curScrollPerLineIndex)
            return;
        updates++;
        if (allCreateAndNoRefresh)
            line = 0;
        _curScrollPerLineIndex = line;
        var start = _maxPerLine * line;
        var end = allCreateAndNoRefresh ? _dataCount : Math.Min(_dataCount, _maxPerLine * (line + _viewCount));
        for (var i = _listItem.Count - 1; i >= 0; i--)
        {
            var cell = _listItem[i];
            if (cell.Index >= start && cell.Index < end)
            {
                cell.FollowRow();
                continue;
            }
            _listItem.RemoveAt(i);
            Park(cell);
        }
        SmoothCreateItem(start, end, callback);
    }

    /// <summary>Gives each of these rows a cell that has none yet.</summary>
    /// <param name="end">The first row that gets none.</param>
    public void SmoothCreateItem(int start, int end, Action? callback)
    {
        var update = updates;
        // Those that are added now show other rows.
        var known = _listItem.Count;
        for (var index = start; index < end && index < _dataCount; index++)
        {
            if (IsShown(index, known))
                continue;
            // Without a template there is none for the other rows either.
            if (createItem(index) is not { } cell)
                break;
            cell.Refresh();
            cell.IsInitRefresh = true;
            if (update != updates)
                return;
        }
        callback?.Invoke();
    }

    /// <returns>A cell for this row, not filled yet; null without a template.</returns>
    public UIWarpContentItem? createItem(int dataIndex)
    {
        UIWarpContentItem? cell = null;
        while (!cell && _unUseItem.TryDequeue(out var waiting))
            cell = waiting;
        if (!cell)
        {
            if (addChild(goItemPrefab, content, dataIndex) is not { } made)
            {
                EngineLog.Error("异常。UIWarpContent addChild null");
                return null;
            }
            cell = made.GetComponent<UIWarpContentItem>() ?? made.AddComponent<UIWarpContentItem>();
            cell.instanceIndex = dataIndex;
        }
        cell.WarpContent = this;
        cell.Index = dataIndex;
        _listItem.Add(cell);
        return cell;
    }

    /// <param name="dataIndex">Not used.</param>
    public GameObject? addChild(GameObject? goPrefab, Transform? parent, int dataIndex)
    {
        if (!goPrefab || !parent)
        {
            EngineLog.Error("异常。UIWarpContent addChild(goPrefab = null  || parent = null)");
            return null;
        }
        var made = Copy(goPrefab, parent);
        goPrefab.Transform.PassOnHidden(made.Transform);
        made.Layer = parent.GameObject.Layer;
        made.SetActive(true);
        return made;
    }

    internal void Fill(UIWarpContentItem cell)
    {
        try
        {
            onRefresh?.Invoke(cell.GameObject, cell.Index + 1, cell.instanceIndex + 1);
        }
        catch (Exception e)
        {
            EngineLog.Exception(e, $"filling row {cell.Index + 1} of \"{Name}\"");
        }
    }

    internal float OffsetAt(float place) => positionCurve.Evaluate(place) * offsetDistance;

    // The window may have become larger, and a layout may give the list its size only after it was filled.
    protected override void OnRectChanged()
    {
        var (perLine, lines) = (_maxPerLine, _viewCount);
        if (lines == 0 || !content || !goItemPrefab)
            return;
        PhoneMatch();
        if ((perLine, lines) != (_maxPerLine, _viewCount))
            Init(_dataCount, null);
    }

    protected override void LateUpdate() => AdjustCells();

    private void OnValueChanged(Vector2 position)
    {
        valueChange?.Invoke(position);
        UpdateCells();
        AdjustCells();
    }

    private void UpdateCells() => setUpdateRectItem(getCurScrollPerLineIndex(), null);

    private void UpdateAll(Action? callback)
    {
        // There may be fewer rows than before.
        if (content && getCurScrollPerLineIndex() >= LineCount)
            SetScrolled(End);
        _curScrollPerLineIndex = -1;
        setUpdateRectItem(getCurScrollPerLineIndex(), callback);
    }

    private void AdjustCells()
    {
        // A small offset is only applied when a cell is filled.
        if (!useArc || !_startAdjust || offsetDistance is >= 0 and < 10)
            return;
        foreach (var cell in _listItem)
            cell.AdjustPosition();
    }

    private void Park(UIWarpContentItem cell)
    {
        if (!cell)
            return;
        cell.Index = -1;
        cell.Refresh();
        _unUseItem.Enqueue(cell);
    }

    private bool IsShown(int index, int known)
    {
        for (var i = 0; i < known; i++)
        {
            if (_listItem[i].Index == index)
                return true;
        }
        return false;
    }

    /// <summary>Without a size, an endless number of cells would be in view.</summary>
    private void CheckCellSize()
    {
        if (cellWidth + cellWidthSpace > 0 && cellHeight + cellHeightSpace > 0)
            return;
        var own = ((RectTransform)goItemPrefab!.Transform).Rect.Size;
        var (width, height) = (own.x > 0 ? own.x : UsualSize, own.y > 0 ? own.y : UsualSize);
        EngineLog.Error($"The cells of \"{Name}\" have a size of {cellWidth} x {cellHeight}; they get {width} x {height}");
        (cellWidth, cellHeight, cellWidthSpace, cellHeightSpace) = (width, height, Math.Max(0, cellWidthSpace), Math.Max(0, cellHeightSpace));
    }
}
