using System;
using System.Collections.Generic;
using Brimhold.Engine;
using Framework.Guide;
using Quarn.Modular.UI;
using Quarn.Runtime.Observer;

namespace Brimhold.Toolkit.Ui;

/// <summary>
/// A list whose rows all differ in size, for chats and the like. It stands on the scroll view and fills it with a fixed number of cells:
/// one that has left the view is filled with the next row and moves to the other end. Each cell is measured once it is filled,
/// so nobody has to know the sizes beforehand.
/// </summary>
public partial class IrregularList : UINode, IGuideScroll
{
    public enum CellViewStatus
    {
        InSide = 0,
        /// <summary>Has left the view on the side of the first row.</summary>
        OnMiss = 1,
        /// <summary>Has left the view on the side of the last row.</summary>
        OnAppear = 2,
    }

    public enum CellMoveDir
    {
        /// <summary>Towards the last row.</summary>
        FrontToRear = 0,
        RearToFront = 1,
    }

    public class ItemInfo(int id, RectTransform itemRect)
    {
        /// <summary>Tells the cells apart; it never changes.</summary>
        public int Id { get; } = id;

        /// <summary>The row that the cell shows.</summary>
        public int DataIndex { get; internal set; }

        /// <summary>How far the cell is from the list's first edge.</summary>
        internal float Start { get; set; }

        public RectTransform itemRect { get; } = itemRect;

        public GameObject Item => itemRect.GameObject;

        // With all that is in the cell: its own rectangle may have no length.

        public float Width => RectTools.RelativeBounds(itemRect).Size.x;

        public float Height => RectTools.RelativeBounds(itemRect).Size.y;

        public Vector2 Size => itemRect.SizeDelta;
    }

    private const int FewestCells = 20;
    private const float UsualSize = 100;

    /// <summary>Before the first and after the last row.</summary>
    public Padding m_Padding;

    /// <summary>Where the first row stands.</summary>
    public RectEdge rectEdge = RectEdge.Top;

    public float spacing;
    public GameObject? cellPrefab;

    /// <summary>The template is as large as all that is in it, not only its own rectangle.</summary>
    public bool useItemBounds;

    private readonly List<ItemInfo> cellPool = [];

    /// <summary>The cells in use, in the order of their rows.</summary>
    private readonly List<ItemInfo> showCells = [];

    private ScrollView? mScroll;
    private Vector2 viewPortSize;
    private float cellMinSize = UsualSize;
    private int _mMaxItemCount;
    private int mDataCount;
    private StructNotifier<float> mScrollDetal = null!;
    private Action<GameObject, int>? OnInitItem;
    private Action<GameObject, int, int>? OnUpdateItem;
    private bool hasWarned;

    /// <summary>Texts break their lines elsewhere, so the rows in view have other lengths.</summary>
    private bool hasOtherWidth;

    /// <summary>Tells a fill that a callback has begun another one.</summary>
    private int fills;

    /// <summary>Called when the list has been scrolled back to its first row.</summary>
    public Action? OnBringToFirst { get; set; }

    /// <summary>The list stands at its first row.</summary>
    public bool IsFirstShow { get; set; }

    public bool IsVertical => rectEdge is RectEdge.Top or RectEdge.Bottom;

    public bool IsLeftEdge => rectEdge == RectEdge.Left;

    public bool IsTopEdge => rectEdge == RectEdge.Top;

    /// <param name="initCallBack">Called once for each cell, with its number.</param>
    /// <param name="updateCallBack">Fills a cell: its object, the row, the cell's number.</param>
    public void Init(Action<GameObject, int>? initCallBack, Action<GameObject, int, int>? updateCallBack)
    {
        OnInitItem = initCallBack;
        OnUpdateItem = updateCallBack;
        Init();
        CreatePool();
    }

    /// <param name="reset">Starts again from the first row. Otherwise the rows in view stay as they are.</param>
    /// <param name="isKeepPos">Only closes up the rows in view after some have changed their size; the others don't count then.</param>
    public void ShowList(int count, bool reset, bool isKeepPos)
    {
        if (isKeepPos)
        {
            RecountAllItemsSizeAndPosi();
            return;
        }
        if (count < 0)
            EngineLog.Error($"\"{Name}\" can't show {count} rows");
        Init();
        CreatePool();
        if (cellPool.Count == 0)
            return;
        mDataCount = Math.Max(0, count);
        // Rows that are no longer there.
        while (showCells.Count > 0 && Rear.DataIndex >= mDataCount)
        {
            Rear.Item.SetActive(false);
            showCells.Remove(Rear);
        }
        if (reset || showCells.Count == 0)
        {
            IsFirstShow = true;
            ResetPostion();
            UpdateContentSize();
        }
        else
        {
            UpdateCellList();
        }
    }

    /// <summary>Goes back to the first row at once.</summary>
    public void ResetPostion()
    {
        if (cellPool.Count == 0)
            return;
        gotoIndex = 0;
        mScroll!.StopMovement();
        mScroll.Content!.AnchoredPosition = default;
        FillCells();
    }

    /// <summary>Shows the lower end of the list, or the far one if it runs sideways, at once.</summary>
    public void SetAnchorBottom()
    {
        if (mDataCount == 0 || showCells.Count == 0)
            return;
        if (rectEdge == RectEdge.Bottom)
        {
            ResetPostion();
            return;
        }
        // Where the end is turns out on the way.
        SetGotoIndex(mDataCount - 1);
        while (gotoIndex > 0)
            StepToGoto();
        Scrolled = MostScrolled;
    }

    /// <summary>Takes account of another size of the view.</summary>
    public void InitViewPortSize()
    {
        var before = viewPortSize;
        viewPortSize = ((RectTransform)Transform).Rect.Size;
        hasOtherWidth |= viewPortSize[1 - Axis] != before[1 - Axis];
        if (showCells.Count > 0)
            UpdateCellList();
    }

    public void StopOnValueChangeListen() => mScroll?.PositionChanged.Remove(OnValueChanged);

    public void StartOnValueChangeListen()
    {
        StopOnValueChangeListen();
        mScroll?.PositionChanged.Add(OnValueChanged);
    }

    /// <returns>null for a row that has no cell at present.</returns>
    public virtual Transform? GetItemByIndex(int index) => showCells.Find(cell => cell.DataIndex == index)?.itemRect is { IsDestroyed: false } found ? found : null;

    /// <returns>-1 for an object that is no cell in use.</returns>
    public virtual int GetIndexByItem(GameObject? go) => go is not null && showCells.Find(cell => cell.Item == go) is { } found ? found.DataIndex : -1;

    /// <param name="lerpTime">Not used.</param>
    public virtual void ScrollToIndex(int index, float lerpTime)
    {
        if (index != 0)
            SetGotoIndex(index);
        else if (Scrolled > 0)
            ResetPostion();
    }

    protected override void OnInit()
    {
        base.OnInit();
        mScrollDetal = new StructNotifier<float>(StartPosition);
        mScrollDetal.AddListener(OnScrollDetal);
        mScroll = GetComponent<ScrollView>();
        StartOnValueChangeListen();
        Measure();
    }

    protected override void OnDeinit()
    {
        base.OnDeinit();
        mScrollDetal.RemoveListener(OnScrollDetal);
        StopOnValueChangeListen();
        OnInitItem = null;
        OnUpdateItem = null;
    }

    protected override void OnRectChanged()
    {
        if (cellPool.Count > 0)
            InitViewPortSize();
    }

    /// <summary>Finds out how many cells the view needs, and ties the content to the list's first edge.</summary>
    private void Measure()
    {
        viewPortSize = ((RectTransform)Transform).Rect.Size;
        if (!cellPrefab || !mScroll || !mScroll.Content)
            return;
        var own = useItemBounds ? (Vector2)RectTools.RelativeBounds(cellPrefab.Transform).Size : ((RectTransform)cellPrefab.Transform).Rect.Size;
        cellMinSize = own[Axis] > 0 ? own[Axis] : UsualSize;
        _mMaxItemCount = Math.Max(FewestCells, (int)MathF.Round(ViewLength / cellMinSize) + 2);
        var content = mScroll.Content;
        content.Pivot = rectEdge switch
        {
            RectEdge.Left => new Vector2(0, 0.5f),
            RectEdge.Right => new Vector2(1, 0.5f),
            RectEdge.Top => new Vector2(0.5f, 1),
            _ => new Vector2(0.5f, 0),
        };
        // Across, it is as large as what it hangs in.
        var (min, max, size) = (content.AnchorMin, content.AnchorMax, content.SizeDelta);
        (min[1 - Axis], max[1 - Axis], size[1 - Axis]) = (0, 1, 0);
        (content.AnchorMin, content.AnchorMax, content.SizeDelta) = (min, max, size);
        content.AnchoredPosition = default;
        content.PlaceByEdge(rectEdge, 0, 0);
    }

    private void CreatePool()
    {
        if (cellPool.Count > 0)
            return;
        if (!cellPrefab || !mScroll || !mScroll.Content)
        {
            EngineLog.Error($"\"{Name}\" can't show rows: it has no {(cellPrefab ? "scroll view with a content" : "template")}");
            return;
        }
        // The layout may have given the list its size since it was initialised.
        Measure();
        for (var id = 0; id < _mMaxItemCount; id++)
            AddCell();
    }

    private ItemInfo AddCell()
    {
        var rect = (RectTransform)Copy(cellPrefab!, mScroll!.Content).Transform;
        cellPrefab!.Transform.PassOnHidden(rect);
        var cell = new ItemInfo(cellPool.Count, rect);
        // Placed by the upper left corner, whatever the edge.
        var pivot = rect.Pivot;
        pivot[Axis] = IsVertical ? 1 : 0;
        rect.Pivot = pivot;
        rect.PlaceByEdge(rectEdge, 0, 0);
        cell.Item.SetActive(false);
        cellPool.Add(cell);
        try
        {
            OnInitItem?.Invoke(cell.Item, cell.Id);
        }
        catch (Exception e)
        {
            EngineLog.Exception(e, $"preparing cell {cell.Id} of \"{Name}\"");
        }
        return cell;
    }
}
