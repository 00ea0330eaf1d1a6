using System;
using System.Collections.Generic;
using Brimhold.Engine;

namespace Brimhold.Toolkit.Ui;

/// <summary>
/// Fills a scroll view with any number of equal cells in lines. Only the lines in view and one more have cells; one that leaves the view
/// is filled anew and comes in at the other end. Scripts count rows from 1 where they are called, and from 0 where they call.
/// </summary>
public partial class UIWarpContent : Behaviour, IEndDrag
{
    public enum Arrangement
    {
        /// <summary>The list scrolls sideways, and a line is a column.</summary>
        Horizontal = 0,
        /// <summary>The list scrolls up and down, and a line is a row.</summary>
        Vertical = 1,
    }

    private const float Parked = -10000;
    private const float UsualSize = 100;

    public Arrangement arrangement;

    /// <summary>As many cells in each line as the component's own rectangle shows, if only in part, instead of <see cref="maxPerLine"/>.</summary>
    public bool autoMaxPerLine;

    /// <summary>Every row gets a cell of its own for good.</summary>
    public bool allCreateAndNoRefresh;

    public int maxPerLine = 1;
    public float cellWidth = 200;
    public float cellHeight = 200;

    // Margins before the first and after the last cell, and the gaps between them.
    public float HorLayoutSpace;
    public float VerLayoutSpace;
    public float cellWidthSpace;
    public float cellHeightSpace;
    public float HorLayoutSpaceEnd;
    public float VerLayoutSpaceEnd;

    public ScrollView? scrollRect;
    public RectTransform? content;
    public GameObject? goItemPrefab;

    /// <summary>Moves each cell aside by <see cref="positionCurve"/> times <see cref="offsetDistance"/>.</summary>
    public bool useArc;

    /// <summary>From -1 at one edge of the view to 1 at the other.</summary>
    public Curve positionCurve = new(new CurveKey(-1, 0), new CurveKey(1, 0));

    public float offsetDistance;

    private readonly List<UIWarpContentItem> _listItem = [];
    private readonly Queue<UIWarpContentItem> _unUseItem = [];
    private Action<GameObject, int, int>? onRefresh;
    private Action<GameObject>? onEndTouch;
    private Action<Vector2>? valueChange;
    private int _dataCount;
    private int _maxPerLine = 1;
    private int _viewCount;
    private bool _startAdjust;

    /// <summary>-1 makes the next update lay out all cells again.</summary>
    private int _curScrollPerLineIndex = -1;

    /// <summary>Tells an update that a callback has begun another one.</summary>
    private int updates;

    internal bool IsVertical => arrangement == Arrangement.Vertical;

    private RectTransform RectTransform => (RectTransform)Transform;

    /// <summary>From one line to the next.</summary>
    private float LineStep => Math.Max(1, IsVertical ? cellHeight + cellHeightSpace : cellWidth + cellWidthSpace);

    private float LineGap => IsVertical ? cellHeightSpace : cellWidthSpace;

    private float Lead => IsVertical ? VerLayoutSpace : HorLayoutSpace;

    private float Trail => IsVertical ? VerLayoutSpaceEnd : HorLayoutSpaceEnd;

    private int LineCount => (_dataCount + _maxPerLine - 1) / _maxPerLine;

    private float ViewLength => RectTransform.Rect.Size[IsVertical ? 1 : 0];

    /// <summary>Called with a cell, the row that it is to show, and the cell's own number.</summary>
    public void BindOnRefresh(Action<GameObject, int, int>? onRefresh) => this.onRefresh = onRefresh;

    /// <summary>Called with the content's object when a drag of the list has ended.</summary>
    public void BindOnEndTouch(Action<GameObject>? onEndTouch) => this.onEndTouch = onEndTouch;

    /// <summary>Called with the scroll view's position whenever it has moved.</summary>
    public void BindValueChange(Action<Vector2>? valueChange) => this.valueChange = valueChange;

    /// <summary>Forgets the callbacks, and all who listen to the scroll view. The next <see cref="Init"/> listens again.</summary>
    public void IClear()
    {
        onRefresh = null;
        onEndTouch = null;
        valueChange = null;
        if (scrollRect)
            scrollRect.PositionChanged.Clear();
    }

    public void ReBindValueChanged()
    {
        if (!scrollRect)
            return;
        scrollRect.PositionChanged.Remove(OnValueChanged);
        scrollRect.PositionChanged.Add(OnValueChanged);
    }

    /// <summary>Shows that many rows, all filled anew, wherever the list is scrolled to.</summary>
    /// <param name="callback">Called when the cells are filled.</param>
    public void Init(int count, Action? callback)
    {
        if (!scrollRect || !content || !goItemPrefab)
        {
            EngineLog.Error($"异常:请检测<{Name}>对象上UIWarpContent对应ScrollRect、Content、GoItemPrefab 是否存在值....{scrollRect} _{content}_{goItemPrefab}");
            return;
        }
        if (IsNegative(count))
            return;
        ReBindValueChanged();
        PhoneMatch();
        setDataCount(count);
        for (var i = _listItem.Count - 1; i >= 0; i--)
            Park(_listItem[i]);
        _listItem.Clear();
        UpdateAll(callback);
    }

    /// <summary>Fills the cells anew after the data have changed.</summary>
    /// <inheritdoc cref="Init" path="/param"/>
    public void Refresh(int count, Action? callback)
    {
        if (IsNegative(count))
            return;
        foreach (var cell in _listItem)
            cell.IsInitRefresh = false;
        var isFull = count == _dataCount && _listItem.Count >= _maxPerLine * _viewCount;
        setDataCount(count);
        if (!isFull)
            UpdateAll(callback);
        // A callback may change the list.
        for (var i = 0; i < _listItem.Count; i++)
        {
            var cell = _listItem[i];
            if (!cell.IsInitRefresh)
                cell.Refresh();
            cell.IsInitRefresh = false;
        }
        if (isFull)
            UpdateAll(callback);
    }

    /// <summary>Changes how far the list reaches. The cells stay as they are until it scrolls.</summary>
    public void setDataCount(int count)
    {
        if (count == _dataCount || IsNegative(count))
            return;
        _dataCount = count;
        CellNames.Prepare(count);
        setUpdateContentSize();
    }

    public int GetCount() => _dataCount;

    /// <summary>Makes room for a new row; equal to the count, it comes last. The cells are filled by the next <see cref="Refresh"/>.</summary>
    public void AddItem(int dataIndex)
    {
        if (dataIndex < 0 || dataIndex > _dataCount)
            return;
        var seesEnd = _listItem.Exists(cell => cell.Index >= _dataCount - 1);
        setDataCount(_dataCount + 1);
        foreach (var cell in _listItem)
        {
            if (cell.Index >= dataIndex)
                cell.Index++;
        }
        if (seesEnd)
            UpdateCells();
    }

    /// <summary>Takes a row out. The cells after it move up at the next <see cref="Refresh"/>.</summary>
    public void DelItem(int dataIndex)
    {
        if (dataIndex < 0 || dataIndex >= _dataCount)
            return;
        var hasSpare = _listItem.Count < _dataCount;
        setDataCount(_dataCount - 1);
        for (var i = _listItem.Count - 1; i >= 0; i--)
        {
            var cell = _listItem[i];
            if (cell.Index > dataIndex)
            {
                cell.Index--;
            }
            else if (cell.Index == dataIndex)
            {
                _listItem.RemoveAt(i);
                if (hasSpare)
                    Park(cell);
                else
                    DestroyNow(cell.GameObject);
            }
        }
        UpdateCells();
    }

    /// <summary>Destroys all cells. The next <see cref="Refresh"/> makes new ones.</summary>
    public void ClearAllItem()
    {
        foreach (var cell in _listItem)
            DestroyNow(cell.GameObject);
        foreach (var cell in _unUseItem)
            DestroyNow(cell.GameObject);
        _listItem.Clear();
        _unUseItem.Clear();
    }

    public bool IsExistDataByDataIndex(int dataIndex) => _listItem.Exists(cell => cell.Index == dataIndex);

    /// <returns>The number, from 0, of the cell that shows this row, or -1.</returns>
    public int IsExistDataByIndex2Cls(int dataIndex) => _listItem.Find(cell => cell.Index == dataIndex)?.instanceIndex ?? -1;

    public virtual void OnDragEnded(PointerEvent e)
    {
        if (content)
            onEndTouch?.Invoke(content.GameObject);
    }

    protected override void Awake()
    {
        if (!scrollRect)
            return;
        scrollRect.PositionChanged.Clear();
        ReBindValueChanged();
    }

    protected override void OnDestroy()
    {
        if (scrollRect)
            scrollRect.PositionChanged.Clear();
        scrollRect = null;
        content = null;
        goItemPrefab = null;
        IClear();
        _listItem.Clear();
        _unUseItem.Clear();
    }

    private bool IsNegative(int count)
    {
        if (count < 0)
            EngineLog.Error($"\"{Name}\" can't show {count} rows");
        return count < 0;
    }
}
