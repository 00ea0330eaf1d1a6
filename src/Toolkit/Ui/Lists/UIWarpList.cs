using System;
using Brimhold.Engine;

namespace Brimhold.Toolkit.Ui;

/// <summary>A cell that a template of a <see cref="UIWarpList"/> may bring along.</summary>
public class UIWarpListItem : RecycledCell;

/// <summary>Lets scripts fill a list whose cells differ in size: they tell how many there are, how long each is and what it shows. Rows count from 0.</summary>
public class UIWarpList : Behaviour
{
    private const float UsualSize = 100;

    public delegate int ReturnInt();

    public delegate float ReturnFloatByInt(int dataIndex);

    /// <param name="instance">The cell's own number: the row that it was made for.</param>
    public delegate void Refresh(GameObject cell, int dataIndex, int instance);

    /// <summary>The one on the object unless set.</summary>
    public RecyclingList? Scroller;

    public GameObject? cellViewPrefab;

    /// <summary>What the list scrolls.</summary>
    public RectTransform? content;

    private ReturnInt? onGetCount;
    private ReturnFloatByInt? onReturnViewSize;
    private Refresh? onRefresh;
    private bool hasWarned;

    public void BindOnGetCount(ReturnInt? onGetCount) => this.onGetCount = onGetCount;

    /// <summary>Without it, all rows are as long as the template.</summary>
    public void BindOnGetViewSize(ReturnFloatByInt? onReturnViewSize) => this.onReturnViewSize = onReturnViewSize;

    public void BindOnRefresh(Refresh? onRefresh) => this.onRefresh = onRefresh;

    /// <param name="count">Not used: the script that was bound for it tells the number of rows.</param>
    /// <param name="callback">Called when the cells are filled.</param>
    public void Init(int count, Action? callback)
    {
        if (GetScrollerInstance() is not { } list || !cellViewPrefab)
        {
            EngineLog.Error($"\"{Name}\" can't show rows: it has no {(cellViewPrefab ? "list" : "template")}");
            return;
        }
        list.Template = cellViewPrefab;
        list.CountOf = GetNumberOfCells;
        list.SizeOf = GetCellViewSize;
        list.Made = cell => list.Template.Transform.PassOnHidden(cell.Transform);
        list.Fill = view => GetCellView(view);
        ReloadData(callback);
    }

    /// <summary>Starts again from the first row.</summary>
    public void ReloadData(Action? callback)
    {
        hasWarned = false;
        GetScrollerInstance()?.Reload();
        callback?.Invoke();
    }

    public void SetXPosition(float offset_x)
    {
        if (Content is { } moved)
            moved.AnchoredPosition = new Vector2(offset_x, moved.AnchoredPosition.y);
    }

    public void SetYPosition(float offset_y)
    {
        if (Content is { } moved)
            moved.AnchoredPosition = new Vector2(moved.AnchoredPosition.x, offset_y);
    }

    /// <summary>Brings a row to the start of the view at once.</summary>
    public void SetPosByIndex(int index) => GetScrollerInstance()?.JumpTo(index);

    public void ResetPosition() => Content?.AnchoredPosition = default;

    public RecyclingList? GetScrollerInstance() => Scroller ? Scroller : Scroller = GetComponent<RecyclingList>();

    public virtual int GetNumberOfCells()
    {
        var count = onGetCount?.Invoke() ?? 0;
        if (count < 0)
            EngineLog.Error($"\"{Name}\" can't show {count} rows");
        return Math.Max(0, count);
    }

    public virtual float GetCellViewSize(int dataIndex)
    {
        if (onReturnViewSize?.Invoke(dataIndex) is { } size and > 0)
            return size;
        // Without a size, an endless number of rows would be in view.
        if (onReturnViewSize is not null && !hasWarned)
            EngineLog.Error($"Row {dataIndex} of \"{Name}\" has no size; it gets that of the template");
        hasWarned = true;
        var own = ((RectTransform)cellViewPrefab!.Transform).Rect.Size;
        var length = Scroller!.Arrangement <= ListArrangement.BottomToTop ? own.y : own.x;
        return length > 0 ? length : UsualSize;
    }

    /// <summary>Has a cell filled that the list has chosen for a row.</summary>
    public virtual RecycledCell GetCellView(RecycledCell view)
    {
        onRefresh?.Invoke(view.GameObject, view.Index, view.InstanceNumber);
        return view;
    }

    protected override void OnDestroy()
    {
        onGetCount = null;
        onReturnViewSize = null;
        onRefresh = null;
    }

    private RectTransform? Content => content ? content : GetScrollerInstance()?.Scroll.Content;
}
