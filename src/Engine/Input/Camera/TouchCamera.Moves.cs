/*
 * Turns finger and wheel reports into movement of the camera over the ground. The handlers that
 * Listen subscribes come first in a frame and mostly record what is wanted: a screen point with
 * the ground to keep under it, a target zoom or a glide velocity; tilting and turning act at once.
 * Move follows, changes the zoom, then either pulls the held ground back under the fingers or
 * glides, and reports the result. The grip chooses between these and decides which reports count,
 * so a drag or pinch that code has let go has no effect until a new one starts.
 */
using System;

namespace Brimhold.Engine;

// What fingers and the wheel do to the camera, and how it goes on by itself.
public partial class TouchCamera
{
    private const float ReturnTime = 0.12f;
    private const float DegreesPerScreen = 120;
    private const float UsualWheelShare = 0.85f;

    private enum Grip
    {
        None,
        Drag,
        Pinch,
    }

    private enum PinchKind
    {
        Undecided,
        Zoom,
        Tilt,
    }

    private Grip grip;
    private PinchKind pinchKind;
    private Vector2 heldAt;
    private Vector3 heldGround;
    /// <summary>
    /// Null while nobody asks for a zoom; ChangeZoom then only brings the camera back within its
    /// limits.
    /// </summary>
    private float? wantedZoom;
    private Vector2 wheelAt;
    private float pinchZoom, pinchTurn;
    private Vector2 pinchCentre;

    private void Listen(bool listen)
    {
        // Removing first keeps a repeated call from leaving a handler subscribed twice.
        touch.DragStarted.Remove(StartDrag);
        touch.Dragged.Remove(Drag);
        touch.DragEnded.Remove(EndDrag);
        touch.PinchStarted.Remove(StartPinch);
        touch.Pinched.Remove(Pinch);
        touch.PinchEnded.Remove(EndPinch);
        touch.FingerCame.Remove(StopGlide);
        touch.WheelTurned.Remove(TurnWheel);
        if (!listen)
            return;
        touch.DragStarted.Add(StartDrag);
        touch.Dragged.Add(Drag);
        touch.DragEnded.Add(EndDrag);
        touch.PinchStarted.Add(StartPinch);
        touch.Pinched.Add(Pinch);
        touch.PinchEnded.Add(EndPinch);
        touch.FingerCame.Add(StopGlide);
        touch.WheelTurned.Add(TurnWheel);
    }

    private void StopGlide(Vector2 position) => GlideVelocity = default;

    private void StartDrag(TouchDragStart drag)
    {
        // Asked only here, so clearing CanDrag does not end a drag that is under way.
        if (!CanDrag)
            return;
        grip = Grip.Drag;
        Hold(drag.Position);
    }

    private void Drag(TouchDrag drag)
    {
        if (grip == Grip.Drag)
            heldAt = drag.Current - drag.Correction;
    }

    private void EndDrag(TouchDragEnd drag)
    {
        if (grip != Grip.Drag)
            return;
        grip = Grip.None;
        // The ground moves the other way under a camera that goes on.
        var seconds = 1f / 60;
        // The momentum is in pixels, so the ground under two screen points, a sixtieth of a second
        // apart, gives the speed in world units.
        var way = Flat(GroundPoint(drag.Position - drag.Momentum * seconds) - GroundPoint(drag.Position)) / seconds;
        var speed = way.Length;
        // At zoom 50 anything below 1 unit per second is no glide. A speed of 500 with a
        // glideSpeed of 200 is scaled by 0.4, which keeps its direction.
        GlideVelocity = speed < Zoom * 0.02f ? default : way * MathF.Min(1, glideSpeed / speed);
    }

    private void StartPinch(TouchPinch pinch)
    {
        grip = Grip.Pinch;
        wantedZoom = null;
        (pinchKind, pinchZoom, pinchTurn, pinchCentre) = (tiltsByFingers ? PinchKind.Undecided : PinchKind.Zoom, Zoom, 0, pinch.Centre);
        Hold(pinch.Centre);
    }

    private void Pinch(TouchPinch pinch)
    {
        if (grip != Grip.Pinch)
            return;
        if (pinchKind == PinchKind.Undecided)
            pinchKind = KindOf(pinch);
        if (pinchKind == PinchKind.Tilt)
        {
            // Fingers that go down by half the screen's height add 60 degrees. Only the step since
            // the last report counts, hence the new pinchCentre below.
            Tilt(Transform.EulerAngles.x + (pinchCentre.y - pinch.Centre.y) / Screen.Height * DegreesPerScreen);
            pinchCentre = pinch.Centre;
        }
        if (pinchKind != PinchKind.Zoom)
            return;
        heldAt = pinch.Centre;
        // Measured from the zoom at the start, so errors don't add up: from zoom 50, fingers twice
        // as far apart ask for 25. The lower bound of one pixel prevents a division by zero.
        wantedZoom = Beyond(pinchZoom * pinch.StartDistance / MathF.Max(pinch.Distance, 1), zoomMin, zoomMax, overZoom);
        if (!turnsByFingers)
            return;
        // Turn counts from the start of the pinch, so only what is new since the last report is
        // applied.
        Transform.RotateAround(heldGround, Vector3.Up, pinch.Turn - pinchTurn);
        pinchTurn = pinch.Turn;
    }

    /// <summary>Fingers that go up or down together tilt; once they have shown what they want they keep to it.</summary>
    private static PinchKind KindOf(in TouchPinch pinch)
    {
        var enough = 0.03f * Math.Min(Screen.Width, Screen.Height);
        var way = pinch.Centre - pinch.StartCentre;
        // Spreading, turning and sideways movement are tested first and win over up and down. On a
        // shorter side of 1000 pixels, enough is 30.
        if (MathF.Abs(pinch.Distance - pinch.StartDistance) > enough || MathF.Abs(pinch.Turn) > 8 || MathF.Abs(way.x) > enough)
            return PinchKind.Zoom;
        return MathF.Abs(way.y) > enough ? PinchKind.Tilt : PinchKind.Undecided;
    }

    private void EndPinch()
    {
        IsPinching = false;
        wantedZoom = null;
    }

    private void TurnWheel(WheelTurn turn)
    {
        WheelTurned.Raise(turn);
        if (turn.Notches == 0 || grip != Grip.None)
            return;
        wheelAt = turn.Position;
        // Starting from the zoom still being approached lets quick notches add up. By share, two
        // notches at factor 1 take 100 to 85 and then 72.25.
        var zoom = wantedZoom ?? Zoom;
        zoom = wheelZoomsByShare ? zoom * MathF.Pow(UsualWheelShare, turn.Notches * wheelFactor) : zoom - turn.Notches * wheelFactor;
        wantedZoom = Maths.Clamp(zoom, zoomMin, zoomMax);
    }

    /// <summary>From now on that point of the screen keeps the ground that it shows.</summary>
    private void Hold(Vector2 screenPoint)
    {
        heldAt = screenPoint;
        heldGround = GroundPoint(screenPoint);
    }

    private void Move(float seconds)
    {
        if (seconds > 0)
        {
            // The exponential makes the pace independent of the frame rate: a factor of 25 closes
            // about 34% of the gap in a sixtieth of a second.
            var share = 1 - MathF.Exp(-followFactor * seconds);
            // Zooming comes before Pull, which then also makes up for the held ground that the
            // zoom has shifted.
            ChangeZoom(share, seconds);
            if (grip != Grip.None)
                Pull(share);
            else
                Glide(seconds);
        }
        Report();
    }

    private void ChangeZoom(float share, float seconds)
    {
        var zoom = Zoom;
        if (wantedZoom is not { } wanted)
        {
            // Beyond its limits after a pinch, or because they have changed.
            wanted = Maths.Clamp(zoom, zoomMin, zoomMax);
            if (wanted == zoom)
                return;
            share = 1 - MathF.Exp(-seconds / ReturnTime);
        }
        var next = zoom + (wanted - zoom) * share;
        // An approach by shares would only creep towards its target, so the last 0.05% is skipped.
        if (MathF.Abs(next - wanted) < wanted * 0.0005f)
            next = wanted;
        if (grip != Grip.None || wantedZoom is null)
        {
            Look(Centre, next);
            return;
        }
        // What the wheel was turned over stays there.
        var before = GroundPoint(wheelAt);
        Look(Centre, next);
        var way = before - GroundPoint(wheelAt);
        Transform.Position += new Vector3(way.x, 0, way.z);
        // Near the boundary this wins over keeping the ground under the wheel's position.
        KeepInside();
        if (next == wanted)
            wantedZoom = null;
    }

    /// <summary>Brings what is held back under the finger, as far as the boundary lets it.</summary>
    private void Pull(float share)
    {
        var way = heldGround - GroundPoint(heldAt);
        var centre = Centre;
        var x = Beyond(centre.x + way.x, boundaryMin.x, boundaryMax.x, overDrag.x);
        var z = Beyond(centre.z + way.z, boundaryMin.y, boundaryMax.y, overDrag.y);
        Transform.Position += new Vector3(x - centre.x, 0, z - centre.z) * share;
    }

    private void Glide(float seconds)
    {
        var velocity = GlideVelocity;
        var centre = Centre;
        var place = Flat(centre);
        if (velocity != Vector2.Zero)
        {
            place += velocity * seconds;
            // With the default settings the rate is 600 / 200 = 3, which leaves about 5% of the
            // speed after a second.
            velocity *= MathF.Exp(-seconds * glideTimeFactor * glideDamping / MathF.Max(glideSpeed, 0.001f));
            if (velocity.Length < Zoom * 0.01f)
                velocity = default;
        }
        // Runs without a velocity too, since a drag may have left the camera beyond the boundary.
        // Axis 1 is world z.
        for (var axis = 0; axis < 2; axis++)
        {
            var inside = Inside(place[axis], axis);
            if (inside == place[axis])
                continue;
            // Over the border the glide ends quickly, and the camera comes back.
            var speed = velocity[axis];
            // Starts from the centre before this frame's glide step, as SmoothDamp moves by the
            // speed itself.
            var next = Maths.SmoothDamp(Flat(centre)[axis], inside, ref speed, ReturnTime, seconds);
            next = Maths.Clamp(next, inside - overDrag[axis], inside + overDrag[axis]);
            if (MathF.Abs(next - inside) < Zoom * 0.0002f)
                (next, speed) = (inside, 0);
            place[axis] = next;
            velocity[axis] = speed;
        }
        GlideVelocity = velocity;
        if (place != Flat(centre))
            Transform.Position += new Vector3(place.x - centre.x, 0, place.y - centre.z);
    }

    private void KeepInside()
    {
        var centre = Centre;
        Transform.Position += new Vector3(Inside(centre.x, 0) - centre.x, 0, Inside(centre.z, 1) - centre.z);
    }

    /// <summary>The further a value is pulled over its limit, the less it follows; it never gets further than the margin.</summary>
    private static float Beyond(float value, float min, float max, float margin)
    {
        // If the limits are crossed, min serves as both.
        var over = value - Maths.Clamp(value, min, MathF.Max(min, max));
        // With a limit of 100 and a margin of 30, 130 becomes 115. A margin of 0 makes the limit
        // hard, and testing for it avoids 0 / 0 within the limits.
        return value - over + (margin <= 0 ? 0 : over * margin / (MathF.Abs(over) + margin));
    }
}
