using System;
using System.Collections.Generic;

namespace Brimhold.Engine;

// What is seen: the part of the text that fits, the cursor, the selection, and the pointer on them.
public partial class InputField
{
    private const float BlinkSeconds = 0.53f;
    private const float DoubleClickSeconds = 0.4f;
    private const float DoubleClickPixels = 12;

    private readonly List<Rect> marks = [];
    private FieldMarks? drawnMarks;
    private double cursorMoved;
    private bool isStale = true;
    private string shownComposition = "";
    private Vector2 shownSize;
    private double pressedAt = double.NegativeInfinity;
    private Vector2 pressedPoint;
    private int pressesInRow;
    private bool isSelectingByDrag;

    private FieldLayout Layout => field ??= MakeLayout();

    /// <summary>That of the text as it is now, also when letters and keys have come in one frame.</summary>
    private FieldLayout LayoutNow
    {
        get
        {
            if (IsViewOld)
                UpdateView();
            return Layout;
        }
    }

    private bool IsViewOld =>
        isStale || (label && shownSize != label.RectTransform.Rect.Size) || (IsEditing && shownComposition != Input.Composition);

    public override void OnPressed(PointerEvent e)
    {
        base.OnPressed(e);
        if (e.Button != 0)
            return;
        StartEditing();
        if (!IsEditing)
            return;
        UpdateView();
        var again = Time.UnscaledTime - pressedAt < DoubleClickSeconds && Vector2.Distance(e.Position, pressedPoint) < DoubleClickPixels;
        pressesInRow = again ? pressesInRow + 1 : 1;
        (pressedAt, pressedPoint) = (Time.UnscaledTime, e.Position);
        var place = PlaceAt(e.Position, e.PressCamera);
        if (pressesInRow == 2)
        {
            var (start, end) = TextSteps.WordAt(content, place);
            PutCursor(start, false);
            PutCursor(end, true);
        }
        else if (pressesInRow > 2)
            SelectAll();
        else
            PutCursor(place, Input.KeyHeld(KeyCode.LeftShift) || Input.KeyHeld(KeyCode.RightShift));
    }

    public virtual void OnDragPrepared(PointerEvent e) => e.UsesThreshold = false;

    public virtual void OnDragged(PointerEvent e)
    {
        if (e.Button != 0 || !IsEditing || pressesInRow > 1)
            return;
        isSelectingByDrag = true;
        PutCursor(PlaceAt(e.Position, e.PressCamera), true);
    }

    public virtual void OnDragEnded(PointerEvent e) => isSelectingByDrag = false;

    protected internal override void LateUpdate()
    {
        if (isSelectingByDrag && IsEditing && label)
            ScrollToPointer(label);
        if (IsViewOld)
            UpdateView();
        else if (IsEditing)
            ShowMarks();
    }

    /// <summary>Something has changed that decides on what is seen.</summary>
    protected void Show() => isStale = true;

    protected virtual FieldLayout MakeLayout() => new();

    /// <summary>Lays the text out and hands the visible part to the label.</summary>
    protected virtual void UpdateView()
    {
        isStale = false;
        shownComposition = IsEditing && !readOnly ? Input.Composition : "";
        var whole = TextRules.IsHidden(contentType) ? new string(Dot, content.Length) : content;
        if (shownComposition.Length > 0)
            whole = whole.Insert(cursor, shownComposition);
        if (placeholder)
            placeholder.enabled = whole.Length == 0;
        if (!label)
            return;
        var manyLines = lineType != LineType.SingleLine;
        label.Wrap = manyLines;
        if (label is Text plain)
            plain.SupportsTags = false;
        shownSize = label.RectTransform.Rect.Size;
        var settings = label.GetSettings() with { Tags = TextTags.None, BestFit = false };
        Layout.Fit(whole, settings, shownSize, cursor + shownComposition.Length, manyLines);
        label.text = Layout.ShownText;
        ShowMarks();
    }

    private int PlaceAt(Vector2 screenPoint, Camera? camera) =>
        label && RectTools.ScreenToLocal(label.RectTransform, screenPoint, camera, out var point) ? Math.Min(Layout.PlaceAt(point), content.Length) : 0;

    /// <summary>A selection that is dragged beyond the label's edge goes on through the hidden text.</summary>
    private void ScrollToPointer(TextGraphic shownBy)
    {
        if (!RectTools.ScreenToLocal(shownBy.RectTransform, Input.Pointer, shownBy.Canvas?.EventCamera, out var point))
            return;
        var rect = shownBy.RectTransform.Rect;
        if (lineType == LineType.SingleLine && (point.x < rect.XMin || point.x > rect.XMax))
            PutCursor(point.x < rect.XMin == Layout.GoesLeft(cursor) ? After(false) : Before(false), true);
        else if (lineType != LineType.SingleLine && (point.y < rect.YMin || point.y > rect.YMax))
            PutCursor(Layout.PlaceInNeighbourLine(cursor, point.y < rect.YMin ? 1 : -1), true);
    }

    private void ShowMarks()
    {
        if (!IsEditing || !label)
        {
            if (drawnMarks)
                drawnMarks.enabled = false;
            return;
        }
        if (!drawnMarks)
            drawnMarks = FieldMarks.Create(label);
        marks.Clear();
        var end = cursor + shownComposition.Length;
        var width = Math.Max(1, label.FontSize / 16f);
        var place = Layout.CursorAt(end, width);
        if (cursor != selectionStart)
            Layout.AddRange(Math.Min(cursor, selectionStart), Math.Max(cursor, selectionStart), marks);
        var selected = marks.Count;
        if (shownComposition.Length > 0)
        {
            Layout.AddRange(cursor, end, marks);
            for (var i = selected; i < marks.Count; i++)
                marks[i] = new Rect(marks[i].x, marks[i].y, marks[i].width, width);
        }
        if ((int)((Time.UnscaledTime - cursorMoved) / BlinkSeconds) % 2 == 0)
            marks.Add(place);
        drawnMarks.enabled = true;
        drawnMarks.Show(marks, selected, selectionColor, cursorColor);
        Input.TextArea = ScreenArea(label, place);
    }

    private static Rect ScreenArea(TextGraphic shownBy, Rect place)
    {
        var camera = shownBy.Canvas?.EventCamera;
        var transform = shownBy.Transform;
        var low = RectTools.WorldToScreen(camera, transform.TransformPoint(new Vector3(place.XMin, place.YMin, 0)));
        var high = RectTools.WorldToScreen(camera, transform.TransformPoint(new Vector3(place.XMax, place.YMax, 0)));
        return new Rect(Vector2.Min(low, high), Vector2.Max(low, high) - Vector2.Min(low, high));
    }

    private void RemoveCursor()
    {
        if (drawnMarks)
            Destroy(drawnMarks.GameObject);
        drawnMarks = null;
    }
}

/// <summary>Draws the cursor and the selection of a text field over its label.</summary>
internal sealed class FieldMarks : MaskableGraphic
{
    private readonly List<Rect> marks = [];
    private int selected;
    private Color selectionColor, cursorColor;

    public static FieldMarks Create(TextGraphic label)
    {
        var made = new GameObject("Cursor", typeof(RectTransform)) { Layer = label.GameObject.Layer, Flags = ObjectFlags.NeverSaved };
        var rect = (RectTransform)made.Transform;
        rect.SetParent(label.Transform, false);
        rect.Pivot = label.RectTransform.Pivot;
        rect.AnchorMin = default;
        rect.AnchorMax = Vector2.One;
        rect.OffsetMin = rect.OffsetMax = default;
        var graphic = made.AddComponent<FieldMarks>();
        graphic.RaycastTarget = false;
        return graphic;
    }

    /// <param name="count">The first ones are the selection, the others belong to the cursor.</param>
    public void Show(List<Rect> rects, int count, Color selection, Color cursor)
    {
        if (selected == count && selectionColor == selection && cursorColor == cursor && IsSame(rects))
            return;
        marks.Clear();
        marks.AddRange(rects);
        (selected, selectionColor, cursorColor) = (count, selection, cursor);
        MarkVerticesDirty();
    }

    protected override void BuildMesh(MeshBuilder builder)
    {
        for (var i = 0; i < marks.Count; i++)
            builder.AddQuad(marks[i], i < selected ? selectionColor : cursorColor, new Vector4(0, 0, 1, 1));
    }

    private bool IsSame(List<Rect> rects)
    {
        if (rects.Count != marks.Count)
            return false;
        for (var i = 0; i < rects.Count; i++)
        {
            if (rects[i] != marks[i])
                return false;
        }
        return true;
    }
}
