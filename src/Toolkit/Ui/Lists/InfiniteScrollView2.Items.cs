using System;
using Brimhold.Engine;

namespace OpenScripts.GameApp.LODMap.Tools.InfiniteScrollView;

// Sizes, and which items have objects.
public partial class InfiniteScrollView2
{
    /// <summary>Works out how large an item is and how many the view has room for. Another template ends the objects of the old one.</summary>
    public void InitItemSize(GameObject template)
    {
        if (!ReferenceEquals(template, _ItemPrefab))
        {
            _ItemPrefab = template;
            foreach (var item in ItemList)
                DestroyNow(item);
            ItemList.Clear();
        }
        viewSize = ScrollView!.Rect.Size;
        var room = viewSize - new Vector2(padding.Horizontal, padding.Vertical);
        constraintCount = Math.Max(1, constraintCount);
        if (cellSize.x > 0)
            ItemSize = cellSize + 2 * spacing;
        else
            FitTemplate(template, room);
        // Without a size, an endless number of items would be in view.
        if (!(ItemSize.x > 0) || !(ItemSize.y > 0))
        {
            EngineLog.Error($"The items of \"{Name}\" have a size of {ItemSize.x} x {ItemSize.y}");
            ItemSize = new Vector2(ItemSize.x > 0 ? ItemSize.x : UsualSize, ItemSize.y > 0 ? ItemSize.y : UsualSize);
        }
        if (IsHorizontal)
        {
            if (constraint == InfiniteScrollViewConstraint.FixedHeight)
                (constraint, constraintCount) = (InfiniteScrollViewConstraint.FixedRowCount, Fitting(room.y, ItemSize.y));
            ViewCol = (int)MathF.Ceiling(viewSize.x / ItemSize.x) + 1;
            RealViewCol = (int)(viewSize.x / ItemSize.x);
            ViewRow = RealViewRow = constraintCount;
        }
        else
        {
            if (constraint == InfiniteScrollViewConstraint.FixedWidth)
                (constraint, constraintCount) = (InfiniteScrollViewConstraint.FixedColumnCount, Fitting(room.x, ItemSize.x));
            ViewRow = (int)MathF.Ceiling(viewSize.y / ItemSize.y) + 1;
            RealViewRow = (int)(viewSize.y / ItemSize.y);
            ViewCol = RealViewCol = constraintCount;
        }
        ViewCount = ViewCol * ViewRow;

        // The small extra keeps an item that fits exactly from being lost to rounding.
        static int Fitting(float room, float size) => Math.Max(1, (int)(room / size + 0.001f));
    }

    public void CalculationContentSize() => _Content.SizeDelta =
        new Vector2(ItemSize.x * Col_Count + padding.Horizontal, ItemSize.y * Row_Count + padding.Vertical);

    /// <summary>Finds out how far the content is scrolled.</summary>
    public void CalculationContentPos()
    {
        var position = _Content.AnchoredPosition;
        // While everything fits, the limit stays as it was.
        if (IsHorizontal)
        {
            if (ScrollLimit > 0)
                ContentMinPos.x = -ScrollLimit;
            ContentPos = new Vector2(Math.Clamp(position.x, ContentMinPos.x, 0), 0);
        }
        else
        {
            if (ScrollLimit > 0)
                ContentMinPos.y = ScrollLimit;
            ContentPos = new Vector2(0, Math.Clamp(position.y, 0, ContentMinPos.y));
        }
    }

    /// <summary>Gives the items in view their objects. Those that have left the view are used again for those that have come in.</summary>
    public void ShowItem()
    {
        var back = LastItemId - CurItemId;
        LastItemId = CurItemId;
        if (Math.Abs(back) > ViewCount || ItemList.Count < ViewCount)
        {
            while (ItemList.Count < ViewCount)
                AddItem();
            ShowItems(0, ItemList.Count);
        }
        else if (back > 0)
        {
            for (var i = 0; i < back; i++)
            {
                ItemList.Insert(0, ItemList[^1]);
                ItemList.RemoveAt(ItemList.Count - 1);
            }
            ShowItems(0, back);
        }
        else if (back < 0)
        {
            for (var i = 0; i < -back; i++)
            {
                ItemList.Add(ItemList[0]);
                ItemList.RemoveAt(0);
            }
            ShowItems(ItemList.Count + back, ItemList.Count);
        }
        while (LacksLine())
        {
            for (var i = 0; i < Lanes; i++)
                AddItem();
            ShowItems(ItemList.Count - Lanes, ItemList.Count);
        }
    }

    /// <summary>The view shows a part of the content where there is no object yet.</summary>
    protected virtual bool LacksLine() => false;

    /// <summary>Forgets the items' own sizes.</summary>
    protected virtual void ClearSize()
    {
    }

    /// <summary>Finds the first item in view.</summary>
    protected virtual void CalculationContentItem() => CurItemId = IsHorizontal
        ? Math.Max(0, (int)MathF.Floor((-ContentPos.x - padding.left) / ItemSize.x)) * Lanes
        : Math.Max(0, (int)MathF.Floor((ContentPos.y - padding.top) / ItemSize.y)) * Lanes;

    /// <summary>Places an object.</summary>
    /// <param name="x">The column.</param>
    /// <param name="y">The row.</param>
    protected virtual void ResetItemTransform(int x, int y, GameObject item) =>
        ((RectTransform)item.Transform).AnchoredPosition = new Vector2(ItemSize.x * x + padding.left, -(ItemSize.y * y + padding.top));

    protected virtual void OnScrollValueChanged(Vector2 position)
    {
        if (!_ItemPrefab || !ScrollView)
            return;
        // The window may have got another size.
        if (!viewSize.Equals(ScrollView.Rect.Size))
        {
            var size = ItemSize;
            Arrange(_ItemPrefab);
            if (!size.Equals(ItemSize))
            {
                ClearSize();
                CalculationContentSize();
            }
        }
        CalculationContentPos();
        CalculationContentItem();
        ShowItem();
        OnScrollValueChangedEvent?.Invoke();
    }

    /// <summary>How much longer the content is than the view.</summary>
    private protected float ScrollLimit
    {
        get
        {
            var axis = IsHorizontal ? 0 : 1;
            return _Content.Rect.Size[axis] - ((RectTransform)_Content.Parent!).Rect.Size[axis];
        }
    }

    /// <summary>Scrolls at once, as far as the content reaches.</summary>
    private protected void ScrollTo(float way)
    {
        scroller?.StopMovement();
        way = Math.Clamp(way, 0, Math.Max(0, ScrollLimit));
        _Content.AnchoredPosition = IsHorizontal ? new Vector2(-way, 0) : new Vector2(0, way);
        OnScrollValueChanged(_Content.AnchoredPosition);
    }

    /// <summary>Works out the grid for the present size of the view. All objects are then due to be filled.</summary>
    private void Arrange(GameObject template)
    {
        InitItemSize(template);
        if (IsHorizontal)
        {
            Row_Count = ViewRow;
            Col_Count = (_ItemCount + Row_Count - 1) / Row_Count;
        }
        else
        {
            Col_Count = ViewCol;
            Row_Count = (_ItemCount + Col_Count - 1) / Col_Count;
        }
        LastItemId = Nowhere;
    }

    /// <summary>Scales the template so that as many columns or rows as asked for fill the view.</summary>
    private void FitTemplate(GameObject template, Vector2 room)
    {
        if (constraint is < InfiniteScrollViewConstraint.FixedColumnCount or > InfiniteScrollViewConstraint.FixedWidth)
            throw new InvalidOperationException("未初始化ItemSize");
        // Its size may depend on what it hangs in.
        var probe = Copy(template, Transform);
        var own = ((RectTransform)probe.Transform).Rect.Size;
        DestroyNow(probe);
        own = new Vector2(own.x > 0 ? own.x : UsualSize, own.y > 0 ? own.y : UsualSize);
        var axis = IsHorizontal ? 1 : 0;
        var count = constraint is InfiniteScrollViewConstraint.FixedWidth or InfiniteScrollViewConstraint.FixedHeight
            ? Math.Max(1, MathF.Round(room[axis] / (own[axis] + 2 * spacing[axis])))
            : constraintCount;
        var step = room[axis] / count;
        _ItemScale = (step - 2 * spacing[axis]) / own[axis];
        ItemSize = own * _ItemScale + 2 * spacing;
        ItemSize[axis] = step;
    }

    private void AddItem()
    {
        var item = Copy(_ItemPrefab!, Transform);
        _ItemPrefab!.Transform.PassOnHidden(item.Transform);
        item.Name = $"Item{ItemList.Count}";
        var rect = (RectTransform)item.Transform;
        rect.AnchorMin = rect.AnchorMax = rect.Pivot = new Vector2(0, 1);
        ItemList.Add(item);
    }

    private void ShowItems(int from, int end)
    {
        var refresh = ++refreshes;
        for (var place = from; place < end && refresh == refreshes; place++)
            _ShowItem(place, CurItemId + place);
    }

    private void _ShowItem(int place, int id)
    {
        if (ItemList[place] is not { IsDestroyed: false } item)
            return;
        item.SetActive(id < _ItemCount);
        if (id >= _ItemCount)
            return;
        var (line, lane) = (id / Lanes, id % Lanes);
        item.Transform.LocalScale = _ItemPrefab!.Transform.LocalScale * _ItemScale;
        if (ResizeItem)
            ((RectTransform)item.Transform).SizeDelta = ResizeItemSize;
        ResetItemTransform(IsHorizontal ? line : lane, IsHorizontal ? lane : line, item);
        try
        {
            DoItemShow(item, id);
        }
        catch (Exception e)
        {
            EngineLog.Exception(e, $"filling item {id} of \"{Name}\"");
        }
    }
}
