using Brimhold.Engine;

namespace Framework.Guide;

/// <summary>What the player did with a widget.</summary>
public enum EUIWidgetTriggerType
{
    None = 0,
    Click = 1,
    Down = 2,
    Enter = 3,
    Exit = 4,
    Up = 5,
    Select = 6,
    UpdateSelect = 7,
    Drag = 8,
    Drop = 9,
    Deselect = 10,
    Scroll = 11,
    Move = 12,
    BeginDrag = 13,
    EndDrag = 14,
    Submit = 15,
    Cancel = 16,
}

internal static class GuideEvents
{
    /// <summary>It belongs to the widget that the finger has come down on.</summary>
    public static bool FollowsPress(EUIWidgetTriggerType kind) => kind is EUIWidgetTriggerType.Up or EUIWidgetTriggerType.Click
        or EUIWidgetTriggerType.BeginDrag or EUIWidgetTriggerType.Drag or EUIWidgetTriggerType.EndDrag;

    /// <summary>Sends it to this object alone, which may be inactive.</summary>
    /// <returns>Whether there was a handler.</returns>
    public static bool Send(EUIWidgetTriggerType kind, GameObject? target, EventData e) => kind switch
    {
        EUIWidgetTriggerType.Click => EventKinds.Click.Send(target, (PointerEvent)e),
        EUIWidgetTriggerType.Down => EventKinds.Down.Send(target, (PointerEvent)e),
        EUIWidgetTriggerType.Enter => EventKinds.Enter.Send(target, (PointerEvent)e),
        EUIWidgetTriggerType.Exit => EventKinds.Exit.Send(target, (PointerEvent)e),
        EUIWidgetTriggerType.Up => EventKinds.Up.Send(target, (PointerEvent)e),
        EUIWidgetTriggerType.Select => EventKinds.Select.Send(target, e),
        EUIWidgetTriggerType.UpdateSelect => EventKinds.UpdateSelected.Send(target, e),
        EUIWidgetTriggerType.Drag => EventKinds.Drag.Send(target, (PointerEvent)e),
        EUIWidgetTriggerType.Drop => EventKinds.Drop.Send(target, (PointerEvent)e),
        EUIWidgetTriggerType.Deselect => EventKinds.Deselect.Send(target, e),
        EUIWidgetTriggerType.Scroll => EventKinds.Scroll.Send(target, (PointerEvent)e),
        EUIWidgetTriggerType.Move => EventKinds.Move.Send(target, (MoveEvent)e),
        EUIWidgetTriggerType.BeginDrag => EventKinds.BeginDrag.Send(target, (PointerEvent)e),
        EUIWidgetTriggerType.EndDrag => EventKinds.EndDrag.Send(target, (PointerEvent)e),
        EUIWidgetTriggerType.Submit => EventKinds.Submit.Send(target, e),
        EUIWidgetTriggerType.Cancel => EventKinds.Cancel.Send(target, e),
        _ => false,
    };
}
