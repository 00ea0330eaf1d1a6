using System;
using Brimhold.Engine;

namespace Brimhold.Toolkit.Ui;

/// <summary>Stands on a scroll view inside another one that scrolls the other way: each movement of a drag goes to the view that it is meant for.</summary>
public class ScrollRectNested : Behaviour, IPrepareDrag, IBeginDrag, IDrag, IEndDrag
{
    /// <summary>The outer one; the nearest above unless set.</summary>
    public ScrollView? anotherScrollRect;

    /// <summary>The inner view, on this object, scrolls up and down; otherwise sideways.</summary>
    public bool IsUpAndDown = true;

    private ScrollView? thisScrollRect;
    private PointerEvent? drag;

    public void OnDragPrepared(PointerEvent e) => anotherScrollRect?.OnDragPrepared(e);

    public void OnDragBegan(PointerEvent e)
    {
        drag = e;
        anotherScrollRect?.OnDragBegan(e);
    }

    public void OnDragged(PointerEvent e)
    {
        if (!anotherScrollRect)
            return;
        var isSideways = Math.Abs(e.Delta.x) > Math.Abs(e.Delta.y);
        Let(thisScrollRect, isSideways != IsUpAndDown, e);
        Let(anotherScrollRect, isSideways == IsUpAndDown, e);
        anotherScrollRect.OnDragged(e);
    }

    public void OnDragEnded(PointerEvent e)
    {
        drag = null;
        if (!anotherScrollRect)
            return;
        anotherScrollRect.OnDragEnded(e);
        thisScrollRect?.enabled = true;
        anotherScrollRect.enabled = true;
    }

    protected override void Awake() => thisScrollRect = GetComponent<ScrollView>();

    protected override void Start()
    {
        if (!anotherScrollRect)
            anotherScrollRect = Transform.Parent?.GetComponentInParent<ScrollView>(true);
    }

    // A row that ends under the finger hears nothing more of the drag.
    protected override void OnDisable()
    {
        if (drag is { } unfinished)
            OnDragEnded(unfinished);
    }

    private static void Let(ScrollView? view, bool scroll, PointerEvent e)
    {
        if (!view || view.enabled == scroll)
            return;
        view.enabled = scroll;
        // A view forgets its drag when it is switched off.
        if (scroll)
            view.OnDragBegan(e);
    }
}
