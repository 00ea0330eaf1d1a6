using System;
using System.Collections.Generic;
using Brimhold.Engine;

namespace OpenScripts.GameApp.LODMap.Tools.InfiniteScrollView;

/// <summary>
/// A grid of any number of items in a scroll view, of which only those in view have objects, and one line more. It stands on the
/// scroll view's content, scrolls down with a fixed number of columns or sideways with a fixed number of rows, and fills a line before the next.
/// </summary>
public partial class InfiniteScrollView2 : Behaviour
{
    public enum InfiniteScrollViewConstraint
    {
        Flexible = 0,
        FixedColumnCount = 1,
        FixedRowCount = 2,
        /// <summary>As many rows as fit.</summary>
        FixedHeight = 3,
        /// <summary>As many columns as fit.</summary>
        FixedWidth = 4,
    }

    /// <summary>Far from every item, so that the next refresh fills the whole view.</summary>
    private const int Nowhere = -0xFFFFF;

    private const float UsualSize = 100;

    /// <summary>Around the grid, inside the content.</summary>
    public Padding padding;

    /// <summary>Of an item. With a width of 0 the items are scaled so that they fill the view.</summary>
    public Vector2 cellSize;

    /// <summary>On each side of an item, so there is twice as much between two.</summary>
    public Vector2 spacing;

    public InfiniteScrollViewConstraint constraint = InfiniteScrollViewConstraint.FixedRowCount;
    public int constraintCount = 1;

    /// <summary>The objects in the order of what they show, from <see cref="CurItemId"/> on.</summary>
    protected readonly List<GameObject> ItemList = [];

    protected int _ItemCount;
    protected RectTransform _Content = null!;
    protected RectTransform? ScrollView;
    protected int Col_Count = 1, Row_Count = 1;

    /// <summary>How far the content can be scrolled: the largest y, or the least x.</summary>
    protected Vector2 ContentMinPos;

    /// <summary>Where the content is, without what it is pulled over its edges.</summary>
    protected Vector2 ContentPos;

    protected int ViewCol, ViewRow, RealViewCol, RealViewRow;

    /// <summary>How many items the view and one more line have.</summary>
    protected int ViewCount;

    /// <summary>From one item to the next.</summary>
    protected Vector2 ItemSize;

    protected int LastItemId = Nowhere, CurItemId;

    private ScrollView? scroller;
    private GameObject? _ItemPrefab;
    private float _ItemScale = 1;
    private bool ResizeItem;
    private float _Interval, _Delay;
    private int _PlayCount;
    private Vector2 viewSize;

    /// <summary>Tells a refresh that a callback has begun another one.</summary>
    private int refreshes;

    /// <summary>Fills an item's object when it is to show another item.</summary>
    public event Action<GameObject, int>? OnItemShow;

    /// <summary>Called for each object before the animation in which they appear.</summary>
    public Action<GameObject>? _OnInitPlayAnimation;

    /// <summary>Starts the animation of one object.</summary>
    public Action<GameObject>? _OnPlayAnimation;

    public Action? OnScrollValueChangedEvent;

    /// <summary>The size that the objects get when <see cref="Init(int, GameObject, int, bool, bool)"/> is asked to resize them.</summary>
    public Vector2 ResizeItemSize { get; set; }

    protected bool IsHorizontal => constraint is InfiniteScrollViewConstraint.FixedRowCount or InfiniteScrollViewConstraint.FixedHeight;

    /// <summary>How many items stand side by side: the columns of a grid that scrolls down, or the rows of one that scrolls sideways.</summary>
    protected int Lanes => Math.Max(1, IsHorizontal ? Row_Count : Col_Count);

    public void Init(int ItemCount, GameObject? template, bool Refresh, bool ResizeItem) => Init(ItemCount, template, 0, Refresh, ResizeItem);

    /// <summary>Shows that many items.</summary>
    /// <param name="SelectedId">Above 0: the item that comes first in the view.</param>
    /// <param name="Refresh">Stays where it is scrolled to.</param>
    public void Init(int ItemCount, GameObject? template, int SelectedId, bool Refresh, bool ResizeItem)
    {
        Prepare();
        if (!template || !ScrollView)
        {
            EngineLog.Error($"\"{Name}\" can't show items: it has no {(template ? "scroll view around it" : "template")}");
            return;
        }
        if (ItemCount < 0)
            EngineLog.Error($"\"{Name}\" can't show {ItemCount} items");
        _ItemCount = Math.Max(0, ItemCount);
        this.ResizeItem = ResizeItem;
        if (ResizeItem)
            ResizeItemSize = cellSize;
        Arrange(template);
        ContentMinPos = new Vector2(-99999, 99999);
        ClearSize();
        CalculationContentSize();
        if (SelectedId > 0)
        {
            SetContentPosByItemId(Math.Clamp(_ItemCount - ViewCount + 1, 0, SelectedId));
            return;
        }
        if (Refresh)
            OnScrollValueChanged(_Content.AnchoredPosition);
        else
            ScrollTo(0);
    }

    /// <summary>Scrolls so that the item's line comes first, as far as there are lines after it.</summary>
    public virtual void SetContentPosByItemId(int ItemId)
    {
        var line = Math.Max(0, ItemId) / Lanes;
        if (IsHorizontal)
            ScrollTo(ItemSize.x * Math.Clamp(Col_Count - RealViewCol, 0, line) + padding.left);
        else
            ScrollTo(ItemSize.y * Math.Clamp(Row_Count - RealViewRow, 0, line) + padding.top);
    }

    /// <returns>null for an item that has no object at present.</returns>
    public GameObject? GetItem(int ItemId)
    {
        var place = ItemId - CurItemId;
        return (uint)place < (uint)ItemList.Count && ItemList[place] is { IsDestroyed: false, ActiveSelf: true } item ? item : null;
    }

    /// <summary>The first item that has an object.</summary>
    public int GetCurItemId() => CurItemId;

    /// <summary>How many items the view has room for, not how many there are; likewise <see cref="GetViewCount"/>.</summary>
    public int GetItemCount() => ViewCount;

    public int GetViewCount() => ViewCount;

    /// <summary>Lets the objects appear one after the other.</summary>
    /// <param name="Interval">Seconds from one to the next.</param>
    public void PlayeAnimation(float Interval)
    {
        _Interval = _Delay = Interval;
        _PlayCount = ItemList.Count;
        for (var i = 0; i < ItemList.Count; i++)
            _OnInitPlayAnimation?.Invoke(ItemList[i]);
    }

    protected override void Awake() => Prepare();

    protected override void Update()
    {
        if (_PlayCount < 1)
            return;
        _Delay += Time.DeltaTime;
        if (_Delay <= _Interval)
            return;
        _Delay = 0;
        var next = ItemList.Count - _PlayCount--;
        if ((uint)next < (uint)ItemList.Count)
            _OnPlayAnimation?.Invoke(ItemList[next]);
    }

    /// <summary>An object shows another item.</summary>
    protected virtual void DoItemShow(GameObject item, int ViewId) => OnItemShow?.Invoke(item, ViewId);

    /// <summary>A screen may be filled before it is first shown.</summary>
    private void Prepare()
    {
        if (_Content is not null)
            return;
        _Content = (RectTransform)Transform;
        ScrollView = _Content.Parent?.Parent as RectTransform;
        scroller = ScrollView?.GetComponent<ScrollView>();
        scroller?.PositionChanged.Add(OnScrollValueChanged);
        _Content.AnchorMin = _Content.AnchorMax = _Content.Pivot = new Vector2(0, 1);
        _Content.AnchoredPosition = default;
    }
}
