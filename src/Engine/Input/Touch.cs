namespace Brimhold.Engine;

public enum TouchPhase : byte
{
    Began,
    Moved,
    Stationary,
    Ended,
    /// <summary>The system has taken the finger over; nothing should come of it.</summary>
    Cancelled,
}

/// <summary>A finger on the screen in this frame. Points are pixels from the lower left.</summary>
public readonly record struct Touch(long FingerId, Vector2 Position, Vector2 Delta, TouchPhase Phase);
