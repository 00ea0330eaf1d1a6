using System;
using System.Collections.Generic;
using Brimhold.Engine;

namespace OpenScripts.GameApp.LODMap.Tools.InfiniteScrollView;

/// <summary>
/// A grid whose items have lengths of their own along the way that it scrolls. A lane is a column of a grid that scrolls down, or a row
/// of one that scrolls sideways; each lane is as long as its items.
/// </summary>
public class InfiniteScrollView_Variable : InfiniteScrollView2
{
    public class RowInfo
    {
        /// <summary>By the place in the lane.</summary>
        public readonly Dictionary<int, CellInfo> ItemList = [];
    }

    public class CellInfo
    {
        public int ItemId;

        /// <summary>Where the item ends, measured from the lane's start.</summary>
        public float PosX;
    }

    private readonly Dictionary<int, RowInfo> NewItemSizeList = [];

    private int Axis => IsHorizontal ? 0 : 1;

    private int Lead => IsHorizontal ? padding.left : padding.top;

    /// <summary>Where the view begins and ends, measured like the items.</summary>
    private (float From, float To) View
    {
        get
        {
            var from = Math.Abs(ContentPos[Axis]) - Lead;
            return (from, from + ScrollView!.Rect.Size[Axis]);
        }
    }

    /// <summary>Gives an item its own size, of which the length along the list counts. Those after it move.</summary>
    public void SetItemSize(int ItemId, Vector2 NewSize)
    {
        var length = NewSize[Axis];
        if (ItemId < 0 || !(length > 0))
        {
            EngineLog.Error($"Item {ItemId} of \"{Name}\" can't have a length of {length}");
            return;
        }
        var (lane, place) = (ItemId % Lanes, ItemId / Lanes);
        if (!NewItemSizeList.TryGetValue(lane, out var row))
            NewItemSizeList[lane] = row = new RowInfo();
        var end = length + EndOf(row, place - 1);
        var isKnown = row.ItemList.TryGetValue(place, out var cell);
        if (!isKnown)
            row.ItemList[place] = cell = new CellInfo { ItemId = ItemId };
        var change = end - cell!.PosX;
        cell.PosX = end;
        if (change == 0)
            return;
        while (row.ItemList.TryGetValue(++place, out cell))
        {
            cell.PosX += change;
            if (GetItem(cell.ItemId) is not { } item)
                continue;
            var rect = (RectTransform)item.Transform;
            rect.AnchoredPosition += IsHorizontal ? new Vector2(change, 0) : new Vector2(0, -change);
        }
        if (isKnown)
            FitContent();
    }

    /// <returns>The lane with that number; null when it has no items.</returns>
    public RowInfo? GetRowInfo(int Id) => NewItemSizeList.GetValueOrDefault(Id);

    public override void SetContentPosByItemId(int ItemId)
    {
        var place = ItemId / Lanes - 1;
        if (place < 0)
            ScrollTo(0);
        else if (GetRowInfo(ItemId % Lanes) is { } row && row.ItemList.TryGetValue(place, out var before))
            ScrollTo(before.PosX + 1);
    }

    protected override void ClearSize()
    {
        NewItemSizeList.Clear();
        for (var id = 0; id < _ItemCount; id++)
            SetItemSize(id, ItemSize);
    }

    protected override void ResetItemTransform(int x, int y, GameObject item)
    {
        base.ResetItemTransform(x, y, item);
        var (lane, place) = IsHorizontal ? (y, x) : (x, y);
        if (GetRowInfo(lane) is not { } row || !row.ItemList.ContainsKey(place - 1))
            return;
        var start = EndOf(row, place - 1) + Lead;
        var rect = (RectTransform)item.Transform;
        rect.AnchoredPosition = IsHorizontal ? new Vector2(start, rect.AnchoredPosition.y) : new Vector2(rect.AnchoredPosition.x, -start);
    }

    /// <summary>Finds the first line of which any lane shows an item.</summary>
    protected override void CalculationContentItem()
    {
        var (known, first) = (CurItemId / Lanes, int.MaxValue);
        var top = View.From;
        foreach (var row in NewItemSizeList.Values)
        {
            // A list mostly moves by a few items, so the search begins where it was.
            var place = Math.Clamp(known, 0, row.ItemList.Count - 1);
            while (place > 0 && EndOf(row, place - 1) >= top)
                place--;
            while (place + 1 < row.ItemList.Count && EndOf(row, place) < top)
                place++;
            first = Math.Min(first, place);
        }
        CurItemId = first == int.MaxValue ? 0 : first * Lanes;
    }

    protected override bool LacksLine()
    {
        var last = (CurItemId + ItemList.Count) / Lanes - 1;
        var bottom = View.To;
        foreach (var row in NewItemSizeList.Values)
        {
            if (row.ItemList.ContainsKey(last + 1) && EndOf(row, last) < bottom)
                return true;
        }
        return false;
    }

    private static float EndOf(RowInfo row, int place) => row.ItemList.TryGetValue(place, out var cell) ? cell.PosX : 0;

    /// <summary>The content reaches as far as the longest lane.</summary>
    private void FitContent()
    {
        var longest = 0f;
        foreach (var row in NewItemSizeList.Values)
            longest = Math.Max(longest, EndOf(row, row.ItemList.Count - 1));
        _Content.SetSize(IsHorizontal ? RectAxis.Horizontal : RectAxis.Vertical, longest + (IsHorizontal ? padding.Horizontal : padding.Vertical));
    }
}
