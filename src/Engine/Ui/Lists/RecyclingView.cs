using System;
using System.Collections.Generic;
using System.Diagnostics.CodeAnalysis;

namespace Brimhold.Engine;

/// <summary>A cell of a recycling view. It is added to each copy of the template that has none.</summary>
public class RecycledCell : Behaviour
{
    /// <summary>What the cell shows; -1 while it waits to be used again.</summary>
    public int Index { get; internal set; } = -1;

    /// <summary>The index for which the cell was made. It never changes, so it tells the cells apart.</summary>
    public int InstanceNumber { get; internal set; }

    public RectTransform RectTransform => (RectTransform)Transform;
}

/// <summary>
/// Fills a scroll view with any number of cells, of which only those in view exist: a cell that leaves the view is filled anew and
/// comes in at the other end. It stands on the scroll view or anywhere in it, and places the content's size and cells.
/// </summary>
public abstract class RecyclingView : Behaviour
{
    [Stored] private ScrollView? scroll;
    [Stored] private GameObject? template;
    [Stored] private Padding padding;

    private readonly CellLines lines = new();
    private readonly Stack<RecycledCell> spare = new();
    private List<RecycledCell?> shown = [], next = [];
    private int first;
    private int arrangements;

    /// <summary>The one around the component unless set.</summary>
    [AllowNull]
    public ScrollView Scroll
    {
        get => scroll ??= GetComponentInParent<ScrollView>(true) ?? throw new InvalidOperationException($"\"{Name}\" has no scroll view around it");
        set
        {
            Listen(false);
            scroll = value;
            Listen(IsActiveAndEnabled);
        }
    }

    /// <summary>What cells are copied from: a loaded template, or an inactive object of the scene.</summary>
    public GameObject? Template
    {
        get => template;
        set
        {
            if (ReferenceEquals(template, value))
                return;
            template = value;
            Forget();
        }
    }

    /// <summary>Around all cells, inside the content.</summary>
    public Padding Padding { get => padding; set => padding = value; }

    /// <summary>Asked at each <see cref="Reload"/>.</summary>
    public Func<int>? CountOf { get; set; }

    /// <summary>Called whenever a cell is to show another index.</summary>
    public Action<RecycledCell>? Fill { get; set; }

    /// <summary>Called with each new copy of the template, before it is filled.</summary>
    public Action<RecycledCell>? Made { get; set; }

    /// <summary>As of the last <see cref="Reload"/>.</summary>
    public int Count { get; private set; }

    /// <summary>Whether it has been filled since its start.</summary>
    public bool IsInitialised { get; private set; }

    /// <summary>The edge of the content where the first cell stands.</summary>
    private protected abstract RectEdge FirstEdge { get; }

    private protected virtual int CellsPerLine => 1;

    private RectAxis Axis => FirstEdge is RectEdge.Left or RectEdge.Right ? RectAxis.Horizontal : RectAxis.Vertical;

    private bool StartsFar => FirstEdge is RectEdge.Right or RectEdge.Top;

    /// <summary>Shows that many cells from the start.</summary>
    public void Show(int count, Action<RecycledCell> fill)
    {
        CountOf = () => count;
        Fill = fill;
        Reload();
    }

    /// <summary>Asks for the number and the sizes of the cells anew and fills all that are in view.</summary>
    /// <param name="keepPlace">Stays where it was scrolled to, as far as the cells reach.</param>
    public void Reload(bool keepPlace = false)
    {
        RequireAlive();
        if (template is null || !Scroll.Content)
        {
            EngineLog.Error($"\"{Name}\" can't show cells: it has no {(template is null ? "template" : "scroll view with a content")}");
            return;
        }
        var content = Scroll.Content!;
        var place = IsInitialised && keepPlace ? Place : 0;
        Count = Math.Max(0, CountOf?.Invoke() ?? 0);
        IsInitialised = true;
        Arrange(lines, (Count + CellsPerLine - 1) / CellsPerLine, ((RectTransform)template.Transform).Rect.Size);
        // Tied to the edge where the first cell stands, the content lies at 0 while that cell is seen.
        var pivot = content.Pivot;
        pivot[(int)Axis] = StartsFar ? 1 : 0;
        content.Pivot = pivot;
        if (!keepPlace)
        {
            Scroll.StopMovement();
            content.AnchoredPosition = default;
        }
        content.PlaceByEdge(FirstEdge, 0, lines.Length);
        // The first one is taken first again, so that a cell keeps its row and what the player is doing there.
        for (var i = shown.Count - 1; i >= 0; i--)
            Release(i);
        shown.Clear();
        // Even no cells are news then.
        first = -1;
        MoveTo(place);
    }

    /// <summary>Fills all cells in view again.</summary>
    public void Refresh()
    {
        var arrangement = arrangements;
        for (var i = 0; i < shown.Count && arrangement == arrangements; i++)
            FillCell(shown[i]);
    }

    /// <summary>Scrolls at once so that the cell is in view.</summary>
    /// <param name="place">Where it then stands: 0 at the start of the view, 0.5 in the middle, 1 at its end, as far as the cells reach.</param>
    public void JumpTo(int index, float place = 0)
    {
        if (Count == 0)
            return;
        Scroll.StopMovement();
        var line = Math.Clamp(index, 0, Count - 1) / CellsPerLine;
        MoveTo(lines.StartOf(line) - place * (Scroll.Viewport.Rect.Size[(int)Axis] - lines.SizeOf(line)));
    }

    /// <returns>The cell that shows this index, or null when it is out of view.</returns>
    public RecycledCell? CellOf(int index) => index >= first && index < first + shown.Count ? shown[index - first] : null;

    protected internal override void OnEnable()
    {
        Listen(true);
        if (IsInitialised)
            Follow(default);
    }

    protected internal override void OnDisable() => Listen(false);

    /// <summary>Tells where the lines are, for a template of that size.</summary>
    private protected abstract void Arrange(CellLines lines, int count, Vector2 templateSize);

    /// <summary>Places a cell across the way that the view scrolls.</summary>
    private protected virtual void PlaceAcross(RectTransform cell, int index)
    {
    }

    /// <summary>How far the view has been scrolled from the first cell.</summary>
    private float Place => Scroll.Content!.AnchoredPosition[(int)Axis] * (StartsFar ? 1 : -1);

    private void MoveTo(float place)
    {
        var content = Scroll.Content!;
        place = Math.Clamp(place, 0, MathF.Max(0, lines.Length - Scroll.Viewport.Rect.Size[(int)Axis]));
        var position = content.AnchoredPosition;
        position[(int)Axis] = StartsFar ? place : -place;
        content.AnchoredPosition = position;
        Follow(default);
    }

    private void Listen(bool listen)
    {
        if (scroll is null && !listen)
            return;
        Scroll.PositionChanged.Remove(Follow);
        if (listen)
            Scroll.PositionChanged.Add(Follow);
    }

    private void Follow(Vector2 position)
    {
        if (!IsInitialised || !Scroll.Content)
            return;
        var (from, to) = SeenPart();
        if (Count == 0 || to <= from)
            ShowCells(0, 0);
        else
            ShowCells(lines.At(from) * CellsPerLine, Math.Min(Count, (lines.At(to) + 1) * CellsPerLine));
    }

    /// <summary>What the viewport shows of the content, measured from the edge where the first cell stands.</summary>
    private (float From, float To) SeenPart()
    {
        var content = Scroll.Content!;
        var view = Scroll.Viewport;
        var (axis, window, whole) = ((int)Axis, view.Rect, content.Rect);
        var toContent = content.WorldToLocal * view.LocalToWorld;
        var a = toContent.MultiplyPoint3x4(window.Min)[axis];
        var b = toContent.MultiplyPoint3x4(window.Max)[axis];
        var (low, high) = (MathF.Min(a, b), MathF.Max(a, b));
        return StartsFar ? (whole.Max[axis] - high, whole.Max[axis] - low) : (low - whole.Min[axis], high - whole.Min[axis]);
    }

    private void ShowCells(int from, int end)
    {
        if (from == first && end - from == shown.Count)
            return;
        var arrangement = ++arrangements;
        // Those that leave can come in again at the other end.
        for (var i = 0; i < shown.Count; i++)
        {
            if (first + i < from || first + i >= end)
                Release(i);
        }
        next.Clear();
        for (var index = from; index < end; index++)
            next.Add(CellOf(index));
        (shown, next, first) = (next, shown, from);
        for (var i = 0; i < shown.Count; i++)
        {
            if (shown[i] is not null)
                continue;
            var cell = shown[i] = Take(from + i);
            cell.RectTransform.PlaceByEdge(FirstEdge, lines.StartOf((from + i) / CellsPerLine), lines.SizeOf((from + i) / CellsPerLine));
            PlaceAcross(cell.RectTransform, from + i);
            FillCell(cell);
            // Whoever fills a cell may have reloaded everything.
            if (arrangement != arrangements)
                return;
        }
        foreach (var cell in spare)
        {
            if (cell)
                cell.GameObject.SetActive(false);
        }
    }

    private void FillCell(RecycledCell? cell)
    {
        if (!cell)
            return;
        try
        {
            Fill?.Invoke(cell);
        }
        catch (Exception e)
        {
            EngineLog.Exception(e, $"filling cell {cell.Index} of \"{Name}\"");
        }
    }

    private RecycledCell Take(int index)
    {
        RecycledCell? cell = null;
        while (!cell && spare.TryPop(out var waiting))
            cell = waiting;
        if (!cell)
        {
            var made = Copy(template!, Scroll.Content);
            cell = made.GetComponent<RecycledCell>() ?? made.AddComponent<RecycledCell>();
            cell.InstanceNumber = index;
            Made?.Invoke(cell);
        }
        cell.Index = index;
        cell.GameObject.SetActive(true);
        return cell;
    }

    private void Release(int place)
    {
        if (shown[place] is { destroyed: false } cell)
        {
            cell.Index = -1;
            spare.Push(cell);
        }
        shown[place] = null;
    }

    private void Forget()
    {
        arrangements++;
        for (var i = 0; i < shown.Count; i++)
            Release(i);
        shown.Clear();
        while (spare.TryPop(out var cell))
        {
            if (cell)
                Destroy(cell.GameObject);
        }
    }
}
