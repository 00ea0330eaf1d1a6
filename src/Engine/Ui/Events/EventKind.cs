using System;
using System.Collections.Generic;

namespace Brimhold.Engine;

/// <summary>A kind of event that can be sent to the components of an object.</summary>
public sealed class EventKind<THandler, TData>(Action<THandler, TData> call) where THandler : class where TData : EventData
{
    private List<THandler>? spare;

    /// <summary>Sends it to this object alone, which may be inactive. Switched-off components are left out.</summary>
    /// <returns>Whether there was a handler.</returns>
    public bool Send(GameObject? target, TData data)
    {
        if (!target)
            return false;
        // A handler may send the same kind on to another object, which then needs a list of its own.
        var handlers = spare ?? [];
        spare = null;
        target.GetComponents(handlers);
        var handled = false;
        foreach (var handler in handlers)
        {
            if (!Takes(handler))
                continue;
            handled = true;
            try
            {
                call(handler, data);
            }
            catch (Exception e)
            {
                EngineLog.Exception(e, $"{typeof(THandler).Name} of \"{target.Name}\"");
            }
        }
        handlers.Clear();
        spare = handlers;
        return handled;
    }

    /// <summary>Sends it to the object itself or to its nearest ancestor that handles the kind.</summary>
    /// <returns>The object that handled it.</returns>
    public GameObject? SendUp(GameObject? from, TData data)
    {
        var handler = FindHandler(from);
        Send(handler, data);
        return handler;
    }

    /// <summary>The object itself or its nearest ancestor that handles the kind.</summary>
    public GameObject? FindHandler(GameObject? from)
    {
        if (!from)
            return null;
        for (var at = from.Transform; at; at = at.Parent)
        {
            if (IsHandledBy(at.GameObject))
                return at.GameObject;
        }
        return null;
    }

    private bool IsHandledBy(GameObject target)
    {
        var handlers = spare ?? [];
        spare = null;
        target.GetComponents(handlers);
        var handled = handlers.Exists(static h => Takes(h));
        handlers.Clear();
        spare = handlers;
        return handled;
    }

    private static bool Takes(THandler handler) => handler is not EngineObject { IsDestroyed: true } and not Behaviour { enabled: false };
}

/// <summary>All kinds of events, to send by hand: <c>EventKinds.Click.Send(button, data)</c>.</summary>
public static class EventKinds
{
    public static readonly EventKind<IPointerEnter, PointerEvent> Enter = new(static (h, e) => h.OnPointerEntered(e));
    public static readonly EventKind<IPointerExit, PointerEvent> Exit = new(static (h, e) => h.OnPointerLeft(e));
    public static readonly EventKind<IPointerDown, PointerEvent> Down = new(static (h, e) => h.OnPressed(e));
    public static readonly EventKind<IPointerUp, PointerEvent> Up = new(static (h, e) => h.OnReleased(e));
    public static readonly EventKind<IPointerClick, PointerEvent> Click = new(static (h, e) => h.OnClicked(e));
    public static readonly EventKind<IPrepareDrag, PointerEvent> PrepareDrag = new(static (h, e) => h.OnDragPrepared(e));
    public static readonly EventKind<IBeginDrag, PointerEvent> BeginDrag = new(static (h, e) => h.OnDragBegan(e));
    public static readonly EventKind<IDrag, PointerEvent> Drag = new(static (h, e) => h.OnDragged(e));
    public static readonly EventKind<IEndDrag, PointerEvent> EndDrag = new(static (h, e) => h.OnDragEnded(e));
    public static readonly EventKind<IDrop, PointerEvent> Drop = new(static (h, e) => h.OnDropped(e));
    public static readonly EventKind<IScroll, PointerEvent> Scroll = new(static (h, e) => h.OnScrolled(e));
    public static readonly EventKind<IUpdateSelected, EventData> UpdateSelected = new(static (h, e) => h.OnSelectedUpdate(e));
    public static readonly EventKind<ISelect, EventData> Select = new(static (h, e) => h.OnSelected(e));
    public static readonly EventKind<IDeselect, EventData> Deselect = new(static (h, e) => h.OnDeselected(e));
    public static readonly EventKind<IMove, MoveEvent> Move = new(static (h, e) => h.OnMoved(e));
    public static readonly EventKind<ISubmit, EventData> Submit = new(static (h, e) => h.OnSubmitted(e));
    public static readonly EventKind<ICancel, EventData> Cancel = new(static (h, e) => h.OnCancelled(e));
}
