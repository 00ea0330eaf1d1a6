using System.Collections.Generic;

namespace Brimhold.Engine;

// The way of each pointer: hover, press, drag, release, click.
public partial class EventSystem
{
    private readonly PointerEvent[] mouse = [new() { PointerId = 0 }, new() { PointerId = 1, Button = 1 }, new() { PointerId = 2, Button = 2 }];
    private readonly List<PointerEvent> fingers = [];
    private readonly Stack<PointerEvent> spareFingers = new();
    private readonly List<PointerHit> hits = [];
    private readonly List<GameObject> chain = [];

    /// <summary>Counts how often all pointers were let go, which a handler causes when it switches the event system off.</summary>
    private int letGo;

    /// <summary>Tells each element that is about to hear of a click, or of a key that does the same.</summary>
    public UiEvent<GameObject> Clicked { get; } = new();

    /// <summary>Whether an element lies under the mouse, or under a finger.</summary>
    public bool IsPointerOverUi(long? finger = null)
    {
        if (finger is null)
            return mouse[0].Entered;
        return FindFinger(finger.Value) is { } pointer && pointer.Entered;
    }

    private void ProcessPointers()
    {
        if (!InputSystem.PointerIsFinger)
        {
            ProcessMouse();
            return;
        }
        Hover(mouse[0], null);
        for (var i = 0; i < Input.TouchCount; i++)
            ProcessFinger(Input.Touch(i));
    }

    private void ProcessMouse()
    {
        var (left, before) = (mouse[0], letGo);
        Aim(left, Input.Pointer, Input.PointerDelta);
        Hover(left, left.Hit.GameObject);
        if (Input.Wheel.SqrLength > 0)
        {
            left.Scroll = Input.Wheel;
            EventKinds.Scroll.SendUp(left.Hit.GameObject, left);
            left.Scroll = default;
        }
        foreach (var pointer in mouse)
        {
            if (before != letGo)
                return;
            pointer.IsUsed = false;
            pointer.Position = left.Position;
            pointer.Delta = left.Delta;
            pointer.Hit = left.Hit;
            if (Input.ButtonPressed(pointer.Button))
                Press(pointer);
            Drag(pointer);
            if (Input.ButtonReleased(pointer.Button))
                Release(pointer);
            else if (InputSystem.Buttons.WasCancelled(pointer.Button))
                Cancel(pointer);
        }
    }

    private void ProcessFinger(in Touch touch)
    {
        var pointer = FindFinger(touch.FingerId);
        if (pointer is null)
        {
            if (touch.Phase != TouchPhase.Began)
                return;
            pointer = spareFingers.TryPop(out var spare) ? spare : new PointerEvent();
            pointer.PointerId = touch.FingerId;
            fingers.Add(pointer);
        }
        var before = letGo;
        Aim(pointer, touch.Position, touch.Delta);
        Hover(pointer, pointer.Hit.GameObject);
        if (touch.Phase == TouchPhase.Began && before == letGo)
            Press(pointer);
        Drag(pointer);
        if (touch.Phase is not (TouchPhase.Ended or TouchPhase.Cancelled) || before != letGo)
            return;
        if (touch.Phase == TouchPhase.Cancelled)
            Cancel(pointer);
        else
            Release(pointer);
        Hover(pointer, null);
        fingers.Remove(pointer);
        spareFingers.Push(pointer);
    }

    private PointerEvent? FindFinger(long id)
    {
        foreach (var pointer in fingers)
        {
            if (pointer.PointerId == id)
                return pointer;
        }
        return null;
    }

    private void Aim(PointerEvent pointer, Vector2 position, Vector2 delta)
    {
        pointer.IsUsed = false;
        pointer.Position = position;
        pointer.Delta = delta;
        SteersWithKeys &= delta.SqrLength == 0;
        Raycast(pointer, hits);
        pointer.Hit = hits.Count > 0 ? hits[0] : default;
        hits.Clear();
    }

    /// <summary>An object counts as entered while the pointer is over it or over anything below it.</summary>
    private void Hover(PointerEvent pointer, GameObject? target)
    {
        if (pointer.Entered == target && (target || pointer.Hovered.Count == 0))
            return;
        pointer.Entered = target;
        chain.Clear();
        for (var at = target ? target.Transform : null; at; at = at.Parent)
            chain.Add(at.GameObject);
        for (var i = 0; i < pointer.Hovered.Count; i++)
        {
            var left = pointer.Hovered[i];
            if (chain.Contains(left))
                continue;
            pointer.Hovered.RemoveAt(i--);
            EventKinds.Exit.Send(left, pointer);
        }
        for (var i = 0; i < chain.Count; i++)
        {
            if (pointer.Hovered.Contains(chain[i]))
                continue;
            pointer.Hovered.Add(chain[i]);
            EventKinds.Enter.Send(chain[i], pointer);
        }
        chain.Clear();
    }

    private void Press(PointerEvent pointer)
    {
        var (under, before) = (pointer.Hit.GameObject, letGo);
        SteersWithKeys = false;
        pointer.PressPosition = pointer.Position;
        pointer.PressHit = pointer.Hit;
        pointer.MayClick = true;
        pointer.UsesThreshold = true;
        pointer.IsDragging = false;
        if (EventKinds.Select.FindHandler(under) != Selected)
            Select(null);
        pointer.Pressed = EventKinds.Down.SendUp(under, pointer) ?? EventKinds.Click.FindHandler(under);
        pointer.Dragged = EventKinds.Drag.FindHandler(under);
        EventKinds.PrepareDrag.Send(pointer.Dragged, pointer);
        if (before == letGo)
            return;
        pointer.MayClick = false;
        Release(pointer);
    }

    private void Drag(PointerEvent pointer)
    {
        if (!pointer.Dragged || pointer.Delta.SqrLength == 0)
            return;
        if (!pointer.IsDragging)
        {
            if (pointer.UsesThreshold && Vector2.Distance(pointer.Position, pointer.PressPosition) < dragThreshold)
                return;
            pointer.IsDragging = true;
            EventKinds.BeginDrag.Send(pointer.Dragged, pointer);
            // What was pressed inside, say, a list that now scrolls, is let go without a click.
            if (pointer.Pressed != pointer.Dragged)
            {
                var pressed = pointer.Pressed;
                pointer.Pressed = null;
                pointer.MayClick = false;
                EventKinds.Up.Send(pressed, pointer);
            }
        }
        EventKinds.Drag.Send(pointer.Dragged, pointer);
    }

    private void Release(PointerEvent pointer)
    {
        if (pointer.IsLeaving)
            return;
        pointer.IsLeaving = true;
        var under = pointer.Hit.GameObject;
        EventKinds.Up.Send(pointer.Pressed, pointer);
        if (pointer.MayClick && pointer.Pressed && EventKinds.Click.FindHandler(under) == pointer.Pressed)
        {
            if (pointer.Button == 0)
                Clicked.Raise(pointer.Pressed);
            EventKinds.Click.Send(pointer.Pressed, pointer);
        }
        if (pointer.IsDragging)
        {
            EventKinds.Drop.SendUp(under, pointer);
            EventKinds.EndDrag.Send(pointer.Dragged, pointer);
        }
        pointer.IsDragging = false;
        pointer.MayClick = false;
        pointer.Pressed = null;
        pointer.Dragged = null;
        pointer.IsLeaving = false;
    }

    /// <summary>Ends what a pointer was doing: nothing is clicked, and what was dragged is dropped on nothing.</summary>
    private void Cancel(PointerEvent pointer)
    {
        pointer.MayClick = false;
        pointer.Hit = default;
        pointer.IsCancelled = true;
        Release(pointer);
        pointer.IsCancelled = false;
    }

    /// <summary>Ends what the pointers were doing, without clicks.</summary>
    private void ReleaseAll()
    {
        letGo++;
        foreach (var pointer in mouse)
            LetGo(pointer);
        for (var i = 0; i < fingers.Count; i++)
            LetGo(fingers[i]);
        fingers.Clear();

        void LetGo(PointerEvent pointer)
        {
            Cancel(pointer);
            Hover(pointer, null);
        }
    }
}
