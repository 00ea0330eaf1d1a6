using System;
using System.Collections.Generic;

namespace Brimhold.Engine;

/// <param name="Position">Screen pixels from the lower left, like all points here.</param>
public readonly record struct TouchClick(Vector2 Position, bool IsDouble, bool IsLongTap);

/// <param name="IsLongTap">The finger was held still first.</param>
public readonly record struct TouchDragStart(Vector2 Position, bool IsLongTap);

/// <param name="Correction">How far the finger had gone when the drag was recognised. Whoever takes it off moves without a jump.</param>
public readonly record struct TouchDrag(Vector2 Start, Vector2 Current, Vector2 Correction);

/// <param name="Momentum">Pixels per second at the end; zero when the finger was held still before it left.</param>
public readonly record struct TouchDragEnd(Vector2 Position, Vector2 Momentum);

/// <param name="Distance">Between the fingers.</param>
/// <param name="Turn">Degrees by which the fingers have turned round each other since the start, counter-clockwise.</param>
public readonly record struct TouchPinch(Vector2 Centre, float Distance, Vector2 StartCentre, float StartDistance, float Turn);

/// <param name="Notches">Turned since the last report; zooming in is positive.</param>
public readonly record struct WheelTurn(GesturePhase Phase, float Notches, Vector2 Position);

/// <summary>
/// Tells clicks, drags and pinches on the scene apart. One follows the other: a second finger ends a drag and begins a pinch.
/// Fingers that come down on the user interface are left to it. The left mouse button is a finger.
/// </summary>
public class TouchInput : Recogniser
{
    private const float DoubleClickTime = 0.3f;
    private const float StillTime = 0.05f;

    [Stored] private bool longTapStartsDrag = true;
    [Stored] private float clickTime = 0.7f;
    [Stored] private float dragDistance = 0.02f;

    private readonly List<long> ignored = [];
    private readonly List<PointerHit> hits = [];
    private readonly PointerEvent pointer = new();
    private long? finger;
    private (long First, long Second)? pair;
    private Vector2 start, last, correction, momentum;
    private Vector2 pinchStart, pinchArm;
    private double startTime, lastClick = double.NegativeInfinity;
    private Vector2 clickedAt;
    private bool mayClick, wheelIgnored;

    /// <summary>Whether a finger that is held still for longer than a click begins to drag.</summary>
    public bool LongTapStartsDrag { get => longTapStartsDrag; set => longTapStartsDrag = value; }

    /// <summary>Seconds that a click may last; a longer press is a long tap.</summary>
    public float ClickTime { get => clickTime; set => clickTime = value; }

    /// <summary>How far a finger moves before it drags, as a part of the screen's shorter side.</summary>
    public float DragDistance { get => dragDistance; set => dragDistance = value; }

    public bool IsDragging { get; private set; }

    public bool IsPinching => pair is not null;

    public UiEvent<Vector2> FingerCame { get; } = new();

    public UiEvent<TouchClick> Clicked { get; } = new();

    public UiEvent<TouchDragStart> DragStarted { get; } = new();

    /// <summary>Raised each frame while a finger drags, also while it rests.</summary>
    public UiEvent<TouchDrag> Dragged { get; } = new();

    public UiEvent<TouchDragEnd> DragEnded { get; } = new();

    public UiEvent<TouchPinch> PinchStarted { get; } = new();

    public UiEvent<TouchPinch> Pinched { get; } = new();

    public UiEvent PinchEnded { get; } = new();

    internal UiEvent<WheelTurn> WheelTurned { get; } = new();

    internal override int Turn => 4;

    /// <summary>Ends what is going on. Fingers that are on the screen now count again when they come back.</summary>
    public void Reset()
    {
        for (var i = 0; i < Input.TouchCount; i++)
            Ignore(Input.Touch(i).FingerId);
        if (Input.ButtonHeld(0))
            Ignore(Fingers.Mouse);
        Drop();
    }

    internal override void Watch(Fingers fingers)
    {
        Touch? first = null, second = null;
        foreach (var touch in fingers.All)
        {
            if (touch.FingerId == Fingers.Wheel)
            {
                TurnWheel(touch, fingers.Notches);
                continue;
            }
            if (touch.Phase == TouchPhase.Began)
                Welcome(touch);
            if (ignored.Contains(touch.FingerId))
            {
                if (!Fingers.IsLive(touch))
                    ignored.Remove(touch.FingerId);
                continue;
            }
            if (Fingers.IsLive(touch))
            {
                if (first is null)
                    first = touch;
                else
                    second ??= touch;
            }
            else if (touch.FingerId == finger)
            {
                Leave(touch);
            }
        }
        if (first is { } a && second is { } b)
        {
            Pinch(a, b);
            return;
        }
        EndPinch();
        if (first is { } only)
            Follow(only);
    }

    internal override void Drop()
    {
        EndDrag(last, default);
        EndPinch();
        finger = null;
    }

    private void Welcome(in Touch touch)
    {
        // The last time's end may have been missed while the component was off.
        ignored.Remove(touch.FingerId);
        if (IsOverUi(touch.Position))
            ignored.Add(touch.FingerId);
        else
            FingerCame.Raise(touch.Position);
    }

    private void Ignore(long id)
    {
        if (!ignored.Contains(id))
            ignored.Add(id);
    }

    private bool IsOverUi(Vector2 position)
    {
        if (EventSystem.Current is not { } events)
            return false;
        pointer.Position = position;
        events.Raycast(pointer, hits);
        // What lies in the scene may be hit, too; that is no reason to leave the finger alone.
        var covered = hits.Count > 0 && hits[0].Raycaster is GraphicRaycaster;
        hits.Clear();
        return covered;
    }

    private void Follow(in Touch touch)
    {
        if (touch.FingerId != finger)
        {
            finger = touch.FingerId;
            start = last = touch.Position;
            startTime = Time.UnscaledTime;
            // What is left of a pinch goes on as a drag, but never clicks.
            mayClick = touch.Phase == TouchPhase.Began;
            return;
        }
        if (!IsDragging)
        {
            var held = mayClick && Time.UnscaledTime - startTime >= clickTime;
            if (!HasMoved(touch) && !(held && longTapStartsDrag))
                return;
            correction = touch.Position - start;
            momentum = default;
            last = touch.Position;
            IsDragging = true;
            DragStarted.Raise(new TouchDragStart(start, held));
        }
        Measure(touch.Position);
        // A listener may have reset everything.
        if (IsDragging)
            Dragged.Raise(new TouchDrag(start, touch.Position, correction));
    }

    private bool HasMoved(in Touch touch) => Vector2.Distance(touch.Position, start) > dragDistance * Math.Min(Screen.Width, Screen.Height);

    /// <summary>The last moments count: who holds still before letting go wants no glide.</summary>
    private void Measure(Vector2 position)
    {
        var seconds = Time.UnscaledDeltaTime;
        if (seconds > 0)
            momentum = Vector2.Lerp(momentum, (position - last) / seconds, 1 - MathF.Exp(-seconds / StillTime));
        last = position;
    }

    private void Leave(in Touch touch)
    {
        finger = null;
        var isCancelled = touch.Phase == TouchPhase.Cancelled;
        if (IsDragging)
        {
            EndDrag(touch.Position, isCancelled ? default : momentum);
            return;
        }
        // It may have gone far since the last frame.
        if (isCancelled || !mayClick || HasMoved(touch))
            return;
        var now = Time.UnscaledTime;
        var isDouble = now - lastClick < DoubleClickTime && Vector2.Distance(clickedAt, touch.Position) < 0.1f * Math.Min(Screen.Width, Screen.Height);
        lastClick = isDouble ? double.NegativeInfinity : now;
        clickedAt = touch.Position;
        Clicked.Raise(new TouchClick(touch.Position, isDouble, now - startTime >= clickTime));
    }

    private void EndDrag(Vector2 position, Vector2 speed)
    {
        if (!IsDragging)
            return;
        IsDragging = false;
        DragEnded.Raise(new TouchDragEnd(position, speed));
    }

    private void Pinch(in Touch a, in Touch b)
    {
        EndDrag(last, default);
        finger = null;
        var centre = (a.Position + b.Position) / 2;
        var arm = b.Position - a.Position;
        var begins = pair != (a.FingerId, b.FingerId);
        if (begins)
        {
            EndPinch();
            pair = (a.FingerId, b.FingerId);
            (pinchStart, pinchArm) = (centre, arm);
        }
        var pinch = new TouchPinch(centre, arm.Length, pinchStart, pinchArm.Length, Vector2.SignedAngle(pinchArm, arm));
        if (begins)
            PinchStarted.Raise(pinch);
        if (IsPinching)
            Pinched.Raise(pinch);
    }

    private void EndPinch()
    {
        if (pair is null)
            return;
        pair = null;
        PinchEnded.Raise();
    }

    private void TurnWheel(in Touch wheel, float notches)
    {
        if (wheel.Phase == TouchPhase.Began)
            wheelIgnored = IsOverUi(wheel.Position);
        if (wheelIgnored)
            return;
        if (wheel.Phase == TouchPhase.Began)
            WheelTurned.Raise(new WheelTurn(GesturePhase.Started, 0, wheel.Position));
        if (notches != 0)
            WheelTurned.Raise(new WheelTurn(GesturePhase.Updated, notches, wheel.Position));
        if (!Fingers.IsLive(wheel))
            WheelTurned.Raise(new WheelTurn(GesturePhase.Ended, 0, wheel.Position));
    }
}
