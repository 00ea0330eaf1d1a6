using System;
using Brimhold.Engine;

namespace Brimhold.Toolkit.Ui;

// Which rows have cells, and where these are. Everything is measured from the list's first edge, whichever that is.
public partial class IrregularList
{
    /// <summary>A way of so many rows is gone row by row, a longer one faster: ten thousand rows would take minutes.</summary>
    private const int CalmRows = 10;

    /// <summary>The row that the list is on its way to; 0 means none.</summary>
    private int gotoIndex;
    private CellMoveDir gotoIndexMoveDir;

    /// <summary>Which way the rows are going through the view.</summary>
    public CellMoveDir MoveDir
    {
        get
        {
            if (gotoIndex > 0)
                return gotoIndexMoveDir;
            var speed = mScroll ? mScroll.Velocity[Axis] : 0;
            return (GrowsWithScroll ? speed : -speed) > 0 ? CellMoveDir.FrontToRear : CellMoveDir.RearToFront;
        }
    }

    private int Axis => IsVertical ? 1 : 0;

    private float ViewLength => viewPortSize[Axis];

    /// <summary>The content's coordinate rises while the list is scrolled towards its end.</summary>
    private bool GrowsWithScroll => rectEdge is RectEdge.Top or RectEdge.Right;

    /// <summary>The scroll view's position that shows the first row.</summary>
    private float StartPosition => IsTopEdge ? 1 : 0;

    private float Scrolled
    {
        get => GrowsWithScroll ? mScroll!.Content!.AnchoredPosition[Axis] : -mScroll!.Content!.AnchoredPosition[Axis];
        set
        {
            var position = mScroll!.Content!.AnchoredPosition;
            position[Axis] = GrowsWithScroll ? value : -value;
            mScroll.Content.AnchoredPosition = position;
        }
    }

    private float MostScrolled => Math.Max(0, mScroll!.Content!.Rect.Size[Axis] - ViewLength);

    private ItemInfo Front => showCells[0];

    private ItemInfo Rear => showCells[^1];

    /// <summary>Where the list ends is known only while its last row has a cell.</summary>
    private bool IsEndKnown => showCells.Count == 0 || Rear.DataIndex >= mDataCount - 1;

    private float FirstStart => rectEdge switch
    {
        RectEdge.Left => m_Padding.left,
        RectEdge.Right => m_Padding.right + spacing,
        RectEdge.Top => m_Padding.top,
        _ => m_Padding.bottom + spacing,
    };

    private float LengthOf(ItemInfo cell) => IsVertical ? cell.Height : cell.Width;

    private float EndOf(ItemInfo cell) => cell.Start + LengthOf(cell);

    /// <summary>Starts on the way to a row. It ends when the row is at the start of the view, or the list at its end.</summary>
    public void SetGotoIndex(int index)
    {
        if (showCells.Count == 0 || index < 0 || index >= mDataCount)
            return;
        if (showCells.Find(cell => cell.DataIndex == index) is { } shown)
        {
            if (IsAtStart(shown))
            {
                BringIntoView(shown);
                return;
            }
            gotoIndexMoveDir = shown.Start > Scrolled ? CellMoveDir.FrontToRear : CellMoveDir.RearToFront;
        }
        else
        {
            gotoIndexMoveDir = index > Rear.DataIndex ? CellMoveDir.FrontToRear : CellMoveDir.RearToFront;
        }
        mScroll!.StopMovement();
        gotoIndex = index;
    }

    protected override void Update()
    {
        if (hasOtherWidth)
        {
            hasOtherWidth = false;
            RecountAllItemsSizeAndPosi();
        }
        if (gotoIndex <= 0)
            return;
        // Code moves the content without speed, so this is the player.
        if (showCells.Count == 0 || mScroll!.Velocity != default)
        {
            gotoIndex = 0;
            return;
        }
        var away = Math.Max(gotoIndex - Rear.DataIndex, Front.DataIndex - gotoIndex);
        for (var steps = 1 + Math.Max(0, away) / CalmRows; steps > 0 && gotoIndex > 0; steps--)
            StepToGoto();
    }

    private void StepToGoto()
    {
        var next = Scrolled + (gotoIndexMoveDir == CellMoveDir.FrontToRear ? cellMinSize : -cellMinSize);
        var reached = next <= 0 || IsEndKnown && next >= MostScrolled;
        Scrolled = reached ? Math.Clamp(next, 0, MostScrolled) : next;
        UpdateCellList();
        if (reached)
            gotoIndex = 0;
    }

    private void CheckGoto()
    {
        if (gotoIndex <= 0 || showCells.Find(cell => cell.DataIndex == gotoIndex) is not { } target || !IsAtStart(target))
            return;
        gotoIndex = 0;
        BringIntoView(target);
    }

    /// <summary>Within one step of the start of the view, on either side.</summary>
    private bool IsAtStart(ItemInfo cell)
    {
        var step = spacing + cellMinSize;
        return EndOf(cell) + step >= Scrolled && cell.Start - step <= Scrolled;
    }

    private void BringIntoView(ItemInfo cell)
    {
        if (cell.Start < Scrolled)
            Scrolled = cell.Start;
    }

    private void OnValueChanged(Vector2 position)
    {
        if (mDataCount == 0 || gotoIndex > 0 || showCells.Count == 0)
            return;
        // At its start the list is exactly there, however the position was rounded.
        mScrollDetal.Value = Scrolled < 0.5f ? StartPosition : position[Axis];
        if (mScroll!.Velocity[Axis] != 0)
        {
            UpdateCellList();
            return;
        }
        CoverView();
        UpdateContentSize();
    }

    private void OnScrollDetal(float current, float last)
    {
        IsFirstShow = rectEdge == RectEdge.Top && current >= 1 || rectEdge == RectEdge.Bottom && current <= 0;
        if (IsFirstShow)
            OnBringToFirst?.Invoke();
    }

    /// <summary>Fills the cells from the first row on.</summary>
    private void FillCells()
    {
        fills++;
        foreach (var cell in cellPool)
            cell.Item.SetActive(false);
        showCells.Clear();
        var start = FirstStart;
        // Where the rows are smaller than the template, the view needs more cells.
        for (var index = 0; index < mDataCount && (index < _mMaxItemCount || start < ViewLength + cellMinSize); index++)
        {
            var cell = index < cellPool.Count ? cellPool[index] : AddCell();
            if (!Fill(cell, index))
                return;
            PlaceAt(cell, start);
            showCells.Add(cell);
            start = EndOf(cell) + spacing;
        }
    }

    /// <summary>Moves a cell that has left the view to the other end, where it will be needed next.</summary>
    private void UpdateCellList()
    {
        if (showCells.Count > 0)
        {
            var shown = showCells.Count;
            if (MoveDir == CellMoveDir.FrontToRear)
            {
                if (Front.DataIndex + shown < mDataCount && StatusOf(Front) == CellViewStatus.OnMiss)
                    AddBehind(Front);
            }
            else if (Rear.DataIndex >= shown && StatusOf(Rear) == CellViewStatus.OnAppear)
            {
                AddBefore(Rear);
            }
            CoverView();
        }
        UpdateContentSize();
        CheckGoto();
    }

    /// <summary>The cells reach beyond the view, so usually there is nothing to do. It is after a quick move, or where rows are small.</summary>
    private void CoverView()
    {
        var fill = fills;
        while (fill == fills && showCells.Count > 0 && Rear.DataIndex + 1 < mDataCount && EndOf(Rear) + spacing < Scrolled + ViewLength)
            AddBehind(EndOf(Front) < Scrolled ? Front : SpareCell());
        while (fill == fills && showCells.Count > 0 && Front.DataIndex > 0 && Front.Start - spacing > Scrolled)
            AddBefore(Rear.Start > Scrolled + ViewLength ? Rear : SpareCell());
    }

    private CellViewStatus StatusOf(ItemInfo cell)
    {
        // Kept a little longer, in case the player turns back.
        var margin = IsVertical ? spacing + cellMinSize : 0;
        if (EndOf(cell) + margin < Scrolled)
            return CellViewStatus.OnMiss;
        return cell.Start > Scrolled + ViewLength + spacing ? CellViewStatus.OnAppear : CellViewStatus.InSide;
    }

    private ItemInfo SpareCell() => cellPool.Find(cell => !showCells.Contains(cell)) ?? AddCell();

    private void AddBehind(ItemInfo cell)
    {
        var (index, start) = (Rear.DataIndex + 1, EndOf(Rear) + spacing);
        if (!Fill(cell, index))
            return;
        PlaceAt(cell, start);
        showCells.Remove(cell);
        showCells.Add(cell);
    }

    private void AddBefore(ItemInfo cell)
    {
        var (index, end) = (Front.DataIndex - 1, Front.Start - spacing);
        if (!Fill(cell, index))
            return;
        PlaceAt(cell, end - LengthOf(cell));
        showCells.Remove(cell);
        showCells.Insert(0, cell);
        // Rows that have changed their size out of view would leave the first one beside its place.
        if (index == 0 && cell.Start != FirstStart)
            Shift(FirstStart - cell.Start);
    }

    private void Shift(float way)
    {
        foreach (var cell in showCells)
            PlaceAt(cell, cell.Start + way);
        Scrolled += way;
    }

    /// <returns>false when the callback has filled the whole list anew.</returns>
    private bool Fill(ItemInfo cell, int index)
    {
        var fill = fills;
        cell.DataIndex = index;
        cell.Item.SetActive(true);
        try
        {
            OnUpdateItem?.Invoke(cell.Item, index, cell.Id);
        }
        catch (Exception e)
        {
            EngineLog.Exception(e, $"filling row {index} of \"{Name}\"");
        }
        if (fill != fills)
            return false;
        // The next row's place depends on its size.
        LayoutRebuilder.RebuildNow(cell.itemRect);
        if (LengthOf(cell) > 0)
            return true;
        if (!hasWarned)
            EngineLog.Error($"Row {index} of \"{Name}\" has no size; it gets that of the template");
        hasWarned = true;
        cell.itemRect.SetSize((RectAxis)Axis, cellMinSize);
        return true;
    }

    private void PlaceAt(ItemInfo cell, float start)
    {
        cell.Start = start;
        var position = cell.itemRect.AnchoredPosition;
        position[Axis] = rectEdge switch
        {
            RectEdge.Left => start,
            RectEdge.Top => -start,
            RectEdge.Right => -start - LengthOf(cell),
            _ => start + LengthOf(cell),
        };
        cell.itemRect.AnchoredPosition = position;
    }

    /// <summary>Before its end is known, the list reaches far enough beyond the view for the quickest flick.</summary>
    private void UpdateContentSize()
    {
        var content = mScroll!.Content!;
        if (!IsEndKnown && content.Rect.Size[Axis] >= Scrolled + 2 * ViewLength)
            return;
        var padding = IsVertical ? m_Padding.Vertical : m_Padding.Horizontal;
        var reached = showCells.Count == 0 ? 0 : EndOf(Rear) + padding;
        content.SetSize((RectAxis)Axis, Math.Max(reached, IsEndKnown ? ViewLength : Scrolled + 4 * ViewLength));
    }

    /// <summary>Closes up the rows in view, from the first one on.</summary>
    private void RecountAllItemsSizeAndPosi()
    {
        if (showCells.Count == 0)
            return;
        var start = Front.Start;
        foreach (var cell in showCells)
        {
            LayoutRebuilder.RebuildNow(cell.itemRect);
            PlaceAt(cell, start);
            start = EndOf(cell) + spacing;
        }
        CoverView();
        UpdateContentSize();
    }
}
