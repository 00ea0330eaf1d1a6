using System;
using Brimhold.Engine;

namespace Brimhold.Toolkit.Ui;

/// <summary>A slider that tells when the player takes hold of it and lets go.</summary>
public class MySlide : Slider, IBeginDrag, IEndDrag
{
    public Action? onBeginDrag;
    public Action? onEndDrag;
    public Action? onPointDown;

    public virtual void OnDragBegan(PointerEvent e) => onBeginDrag?.Invoke();

    public virtual void OnDragEnded(PointerEvent e) => onEndDrag?.Invoke();

    public override void OnPressed(PointerEvent e)
    {
        onPointDown?.Invoke();
        base.OnPressed(e);
    }
}

/// <summary>An element that follows the finger.</summary>
public class UIDrag : Behaviour, IBeginDrag, IDrag, IEndDrag
{
    public Action? onBeginDrag;
    public Action? onDrag;
    public Action? onEndDrag;

    private DragPlace place;

    public virtual void OnDragBegan(PointerEvent e)
    {
        onBeginDrag?.Invoke();
        place.Grab((RectTransform)Transform, e);
    }

    public virtual void OnDragged(PointerEvent e)
    {
        var rtsTrans = (RectTransform)Transform;
        if (!place.Follow(rtsTrans, e, out var target))
            return;
        rtsTrans.AnchoredPosition = target;
        onDrag?.Invoke();
    }

    public virtual void OnDragEnded(PointerEvent e) => onEndDrag?.Invoke();
}

/// <summary>How an item is pulled out of a list that scrolls up and down.</summary>
internal static class ItemPull
{
    /// <summary>Finds out whether a drag pulls the item aside or moves the list. That then holds until the drag ends.</summary>
    /// <param name="least">Pixels that the drag must be long.</param>
    /// <param name="way">The drag so far.</param>
    /// <returns>false while it can't be told</returns>
    public static bool Decide(PointerEvent e, float least, ref Vector2 way, ref bool isAside, ref bool isAlong)
    {
        if (isAside || isAlong)
            return true;
        way += e.Delta;
        var (aside, along) = (MathF.Abs(way.x), MathF.Abs(way.y));
        isAside = aside > along && aside > least;
        isAlong = aside < along && along > least;
        return isAside || isAlong;
    }

    /// <summary>Shows the copy that follows the finger in its own size, held in its middle.</summary>
    public static void Show(GameObject copy)
    {
        copy.SetActive(true);
        copy.Transform.LocalScale = Vector3.One;
        if (copy.Transform is RectTransform rect)
            rect.AnchorMin = rect.AnchorMax = rect.Pivot = new Vector2(0.5f, 0.5f);
    }
}

/// <summary>Keeps the place at which an element was grabbed under the pointer.</summary>
internal struct DragPlace
{
    private Vector2 offsetPos;

    public void Grab(RectTransform element, PointerEvent e)
    {
        if (element.Parent is RectTransform parent && RectTools.ScreenToLocal(parent, e.Position, e.EnterCamera, out var mousePos))
            offsetPos = mousePos - element.AnchoredPosition;
    }

    /// <param name="target">Where the element belongs now.</param>
    public readonly bool Follow(RectTransform element, PointerEvent e, out Vector2 target)
    {
        target = default;
        if (element.Parent is not RectTransform parent || !RectTools.ScreenToLocal(parent, e.Position, e.PressCamera, out var mousePos))
            return false;
        target = mousePos - offsetPos;
        return true;
    }
}
