using System.Collections.Generic;

namespace Brimhold.Engine;

/// <summary>What a handler learns of an event that has no place on the screen, such as a selection.</summary>
public class EventData
{
    /// <summary>Set by a handler that has done all there is to do; the event system itself then leaves the event alone.</summary>
    public bool IsUsed { get; set; }
}

public enum MoveDirection
{
    Left,
    Up,
    Right,
    Down,
}

/// <summary>An arrow key, meant for the selected element.</summary>
public sealed class MoveEvent : EventData
{
    public MoveDirection Direction { get; internal set; }
}

/// <summary>
/// One mouse button or finger, from the press to the release. The event system uses the same object again for the next press,
/// so a handler that wants to remember something copies it. Game code makes its own to ask for a raycast.
/// </summary>
public sealed class PointerEvent : EventData
{
    /// <summary>The finger's id; 0 to 2 for a mouse button.</summary>
    public long PointerId { get; internal set; }

    /// <summary>0 left or finger, 1 right, 2 middle.</summary>
    public int Button { get; internal set; }

    /// <summary>Screen pixels from the lower left.</summary>
    public Vector2 Position { get; set; }

    /// <summary>The step since the last frame.</summary>
    public Vector2 Delta { get; set; }

    public Vector2 PressPosition { get; set; }

    public Vector2 Scroll { get; internal set; }

    /// <summary>The topmost thing under the pointer.</summary>
    public PointerHit Hit { get; set; }

    public PointerHit PressHit { get; set; }

    /// <summary>The camera that sees what is under the pointer; null for a screen overlay.</summary>
    public Camera? EnterCamera => Hit.Camera;

    /// <summary>The camera that saw what was pressed; null for a screen overlay.</summary>
    public Camera? PressCamera => PressHit.Camera;

    /// <summary>The innermost object under the pointer. Those above it have been entered, too.</summary>
    public GameObject? Entered { get; internal set; }

    /// <summary>Everything that has been entered and not left, also when it has been moved or destroyed since.</summary>
    internal List<GameObject> Hovered { get; } = [];

    /// <summary>The object that took the press, and will get the release.</summary>
    public GameObject? Pressed { get; internal set; }

    /// <summary>The object that gets the drag.</summary>
    public GameObject? Dragged { get; internal set; }

    public bool IsDragging { get; internal set; }

    /// <summary>The release that is being told isn't the player's: the system has taken the pointer away, and nothing should come of it.</summary>
    public bool IsCancelled { get; internal set; }

    /// <summary>Its release is being told.</summary>
    internal bool IsLeaving { get; set; }

    /// <summary>A handler of "prepare drag" clears it to get every movement, however small.</summary>
    public bool UsesThreshold { get; set; }

    /// <summary>Cleared by a handler that wants no click to follow the press.</summary>
    public bool MayClick { get; set; }
}
