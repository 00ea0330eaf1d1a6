/*
 * Sets up the scene that the list tests share and measures it. The constructor builds the view on
 * the canvas of its own UiStage; a test adds a list component and then moves the content through
 * Scrolled, which also runs a frame. FindHole probes the viewport for places that no row covers.
 * Dispose ends the UiStage with everything on it.
 */
using System;
using Brimhold.Engine;

namespace Brimhold.Game.Tests.Ui;

/// <summary>A scroll view with a viewport and an empty content, and a template for its rows.</summary>
internal sealed class ListStage : IDisposable
{
    public ListStage(float width, float height, float rowWidth, float rowHeight, bool horizontal = false)
    {
        View = UiStage.Add<Image>(Ui.Canvas, "view", 50, 50, width, height).GameObject.AddComponent<ScrollView>();
        View.Viewport = UiStage.Add<RectTransform>(View, "viewport", 0, 0, width, height);
        Content = UiStage.Add<RectTransform>(View.Viewport, "content", 0, 0, width, height);
        // Held at the upper left corner, the content's position is the scrolled distance itself: y
        // grows downwards through the list, and x falls towards the right.
        Content.AnchorMin = Content.AnchorMax = Content.Pivot = new Vector2(0, 1);
        View.Content = Content;
        (View.Horizontal, View.Vertical) = (horizontal, !horizontal);
        Row = UiStage.Add<Image>(Ui.Canvas, "row", 0, 0, rowWidth, rowHeight).GameObject;
        Row.SetActive(false);
    }

    public UiStage Ui { get; } = new();

    public ScrollView View { get; }

    public RectTransform Content { get; }

    public GameObject Row { get; }

    /// <summary>How far the list is scrolled.</summary>
    public float Scrolled
    {
        get => View.Vertical ? Content.AnchoredPosition.y : -Content.AnchoredPosition.x;
        set
        {
            Content.AnchoredPosition = View.Vertical ? new Vector2(0, value) : new Vector2(-value, 0);
            Ui.Frame();
        }
    }

    public void EnlargeWindow()
    {
        // The viewport grows by 900 first, and the view is then given the same size.
        View.RectTransform.SizeDelta = View.Viewport.SizeDelta += View.Vertical ? new Vector2(0, 900) : new Vector2(900, 0);
        Ui.Frame();
    }

    /// <summary>The first place in the view, in steps of 10 units along the way that it scrolls, where no active row is; -1 when there is none.</summary>
    public int FindHole(float upTo = float.MaxValue)
    {
        var axis = View.Vertical ? 1 : 0;
        var window = View.Viewport;
        var length = Math.Min(upTo, window.Rect.Size[axis]);
        var corners = new Vector3[4];
        // The points lie at 5, 15, 25 and so on, so a gap of less than 10 units can slip through.
        // They run 5 units inside the left or upper edge, so of several lanes the first is probed.
        for (var at = 5; at < length; at += 10)
        {
            var point = window.TransformPoint(View.Vertical ? new Vector3(5, window.Rect.YMax - at, 0) : new Vector3(window.Rect.XMin + at, window.Rect.YMax - 5, 0));
            var isCovered = false;
            foreach (var row in Content)
            {
                if (!row.GameObject.ActiveSelf)
                    continue;
                ((RectTransform)row).GetWorldCorners(corners);
                // Edges count as covered, so rows that just touch leave no hole.
                isCovered |= point.x >= corners[0].x && point.x <= corners[2].x && point.y >= corners[0].y && point.y <= corners[2].y;
            }
            if (!isCovered)
                return at;
        }
        return -1;
    }

    public void Dispose() => Ui.Dispose();
}
