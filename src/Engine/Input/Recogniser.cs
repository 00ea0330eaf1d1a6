using System;
using System.Collections.Generic;

namespace Brimhold.Engine;

public enum GesturePhase
{
    Started = 1,
    Updated = 2,
    Ended = 3,
}

/// <param name="IsCancelled">It has gone without the player's doing, so nothing should come of it.</param>
public readonly record struct FingerEvent(long FingerId, Vector2 Position, bool IsCancelled = false);

/// <param name="Move">Since the last report.</param>
/// <param name="TotalMove">Since the finger came down.</param>
public readonly record struct DragGesture(GesturePhase Phase, Vector2 StartPosition, Vector2 Position, Vector2 Move, Vector2 TotalMove);

/// <param name="Delta">How many pixels the fingers have moved apart since the last report; negative when they came closer.</param>
public readonly record struct PinchGesture(GesturePhase Phase, Vector2 Position, float Delta);

/// <summary>
/// Watches all fingers on the screen and reports one thing about them, whatever lies below. The left mouse button is a finger,
/// and turning the wheel is a pinch. Switched off, it ends its gesture at once; a finger that is down when it is
/// switched on neither drags nor leaves for it.
/// </summary>
public abstract class Recogniser : Behaviour
{
    /// <summary>Recognisers of a lower turn report first.</summary>
    internal abstract int Turn { get; }

    internal abstract void Watch(Fingers fingers);

    /// <summary>Forgets what was going on, without a report.</summary>
    internal virtual void Drop()
    {
    }

    /// <summary>Ends what was going on.</summary>
    internal virtual void End() => Drop();

    protected internal override void OnEnable() => GestureSystem.Add(this);

    protected internal override void OnDisable()
    {
        GestureSystem.Remove(this);
        // Whoever listens would otherwise wait for the end for good; but nobody needs it while all of it is being destroyed.
        if (GameObject.ending)
            Drop();
        else
            End();
    }
}

/// <summary>Reports each finger that touches the screen.</summary>
public class FingerDown : Recogniser
{
    public UiEvent<FingerEvent> Recognised { get; } = new();

    internal override int Turn => 0;

    internal override void Watch(Fingers fingers)
    {
        foreach (var finger in fingers.All)
        {
            if (finger.Phase == TouchPhase.Began)
                Recognised.Raise(new FingerEvent(finger.FingerId, finger.Position));
        }
    }
}

/// <summary>Reports the way of a single finger. A second one ends the drag.</summary>
public class DragRecogniser : Recogniser
{
    private long? finger;
    private bool dragging;
    private Vector2 start, last;

    public UiEvent<DragGesture> Recognised { get; } = new();

    /// <summary>Pixels that a finger must move before it drags.</summary>
    [field: Stored] public float MinDistance { get; set; } = 10;

    internal override int Turn => 1;

    internal override void Watch(Fingers fingers)
    {
        var single = fingers.Single();
        foreach (var touch in fingers.All)
        {
            if (touch.FingerId == finger)
                Follow(touch.Position);
        }
        if (finger != single?.FingerId)
            End();
        if (single is { Phase: TouchPhase.Began, FingerId: not Fingers.Wheel } began)
        {
            finger = began.FingerId;
            start = last = began.Position;
        }
    }

    internal override void Drop()
    {
        finger = null;
        dragging = false;
    }

    private void Follow(Vector2 position)
    {
        if (!dragging)
        {
            if (Vector2.Distance(position, start) <= MinDistance)
                return;
            dragging = true;
            Report(GesturePhase.Started, start);
        }
        if (position != last)
            Report(GesturePhase.Updated, position);
    }

    internal override void End()
    {
        if (dragging)
            Report(GesturePhase.Ended, last);
        Drop();
    }

    private void Report(GesturePhase phase, Vector2 position)
    {
        var move = position - last;
        last = position;
        Recognised.Raise(new DragGesture(phase, start, position, move, position - start));
    }
}

/// <summary>Reports each finger that leaves the screen, after the end of its drag.</summary>
public class FingerUp : Recogniser
{
    private readonly List<long> down = [];

    public UiEvent<FingerEvent> Recognised { get; } = new();

    internal override int Turn => 2;

    internal override void Watch(Fingers fingers)
    {
        foreach (var finger in fingers.All)
        {
            if (finger.Phase == TouchPhase.Began)
                down.Add(finger.FingerId);
            else if (!Fingers.IsLive(finger) && down.Remove(finger.FingerId))
                Recognised.Raise(new FingerEvent(finger.FingerId, finger.Position, finger.Phase == TouchPhase.Cancelled));
        }
    }

    internal override void Drop() => down.Clear();
}

/// <summary>
/// Reports how two fingers move apart or together, and the wheel. It ends when the last finger has gone and
/// <see cref="FingerUp"/> has told so: neither lifting two fingers one after the other nor the end of a zoom may look like a click.
/// </summary>
public class PinchRecogniser : Recogniser
{
    private bool pinching;
    private (long, long)? pair;
    private float start, last;
    private Vector2 centre;

    public UiEvent<PinchGesture> Recognised { get; } = new();

    /// <summary>Pixels by which the distance of the fingers must change before it is a pinch.</summary>
    [field: Stored] public float MinDistance { get; set; } = 10;

    /// <summary>How many pixels a notch of the wheel counts for.</summary>
    [field: Stored] public float PixelsPerNotch { get; set; } = 50;

    internal override int Turn => 3;

    internal override void Watch(Fingers fingers)
    {
        Touch? first = null, second = null;
        foreach (var finger in fingers.All)
        {
            if (!Fingers.IsLive(finger))
            {
                if (finger.FingerId == Fingers.Wheel)
                    End();
                continue;
            }
            if (first is null)
                first = finger;
            else
                second ??= finger;
        }
        if (first is not { } a)
            End();
        else if (fingers.Notches != 0)
            Report(fingers.Notches * PixelsPerNotch, Input.Pointer);
        else if (second is { } b)
            Follow(a, b);
        else
            pair = null;
    }

    internal override void Drop()
    {
        pinching = false;
        pair = null;
    }

    private void Follow(in Touch a, in Touch b)
    {
        var distance = Vector2.Distance(a.Position, b.Position);
        if (pair != (a.FingerId, b.FingerId))
        {
            pair = (a.FingerId, b.FingerId);
            start = last = distance;
        }
        if (distance == last || (!pinching && MathF.Abs(distance - start) <= MinDistance))
            return;
        Report(distance - last, (a.Position + b.Position) / 2);
        last = distance;
    }

    private void Report(float delta, Vector2 position)
    {
        centre = position;
        if (!pinching)
        {
            pinching = true;
            Recognised.Raise(new PinchGesture(GesturePhase.Started, centre, 0));
        }
        Recognised.Raise(new PinchGesture(GesturePhase.Updated, centre, delta));
    }

    internal override void End()
    {
        if (pinching)
            Recognised.Raise(new PinchGesture(GesturePhase.Ended, centre, 0));
        Drop();
    }
}
