using System;

namespace Brimhold.Engine;

// Where the camera looks, and requests to look elsewhere. They act at once and leave the camera's angles alone.
public partial class TouchCamera
{
    /// <summary>A view along the ground or upwards counts as one that just reaches it, far away.</summary>
    private const float FlattestView = 0.02f;

    private static readonly Plane ground = new(Vector3.Up, 0f);

    private readonly Vector2[] viewBound = new Vector2[6];

    /// <summary>The distance from the camera to the ground along its view direction.</summary>
    public float Zoom
    {
        get => Transform.Position.y / Steepness;
        set
        {
            wantedZoom = null;
            Look(Centre, Maths.Clamp(value, zoomMin, zoomMax));
            Report();
        }
    }

    /// <summary>The camera's height when it is as close as it may come.</summary>
    public float LowestHeight => zoomMin * Steepness;

    private float Steepness => MathF.Max(-Transform.Forward.y, FlattestView);

    /// <summary>What lies under the middle of the screen.</summary>
    private Vector3 Centre
    {
        get
        {
            var centre = Transform.Position + Transform.Forward * Zoom;
            return new Vector3(centre.x, 0, centre.z);
        }
    }

    public Vector3 GroundPoint(Vector2 screenPoint) => GroundPoint(screenPoint, ground);

    /// <summary>The point of a plane under a point of the screen.</summary>
    public Vector3 GroundPoint(Vector2 screenPoint, Plane plane)
    {
        var ray = eye.ScreenPointToRay(screenPoint);
        if (plane.Raycast(ray, out var distance) && distance <= eye.Far * 10)
            return ray.GetPoint(distance);
        return plane.ClosestPoint(ray.GetPoint(eye.Far));
    }

    /// <summary>Brings a point of the world under the middle of the screen, or under another point of it.</summary>
    public void CenterOn(Vector3 target, Vector2? screenPoint = null)
    {
        var at = screenPoint ?? ScreenCentre;
        var under = GroundPoint(at, new Plane(Vector3.Up, target));
        Transform.Position += new Vector3(target.x - under.x, 0, target.z - under.z);
        Limit();
        Hold(heldAt);
        // The wheel may still be zooming.
        wheelAt = at;
        Report();
    }

    /// <summary>Where the camera would have to be to look at a place from that distance.</summary>
    /// <param name="zoom">0 keeps the present distance.</param>
    public Vector3 PositionLookingAt(Vector3 place, float zoom = 0) => place - Transform.Forward * (zoom > 0 ? zoom : Zoom);

    /// <summary>Puts the camera at a position. A height outside the zoom limits is left out. Does nothing while it is locked.</summary>
    public void Place(Vector3 position)
    {
        if (IsLocked)
            return;
        if (position.y < LowestHeight || position.y > zoomMax * Steepness)
            position.y = Transform.Position.y;
        wantedZoom = null;
        Transform.Position = position;
        Limit();
        Hold(heldAt);
        Report();
    }

    /// <summary>Brings the camera within its limits and tells its position, also when it has not moved.</summary>
    public void ApplyLimits()
    {
        Limit();
        Report(always: true);
    }

    /// <summary>Brings the camera within a boundary that has just changed, without waiting for it to come back by itself.</summary>
    public void ResetBoundaries()
    {
        Limit();
        Report();
    }

    /// <summary>Looks down on the same point from the same distance at another angle, in degrees below the horizon.</summary>
    public void Tilt(float angle)
    {
        var (centre, zoom) = (Centre, Zoom);
        Transform.Rotation = Quaternion.Euler(Maths.Clamp(angle, tiltMin, tiltMax), Transform.EulerAngles.y, 0);
        Look(centre, zoom);
        Report();
    }

    /// <summary>
    /// The ground that is seen, as (x, z): far left, far right, near right, near left, the first again, and the centre.
    /// The array is the same each time and changes with the next request.
    /// </summary>
    public Vector2[] ViewBound()
    {
        FillView(viewBound, ground);
        return viewBound;
    }

    /// <summary>
    /// How the view of another plane differs from that of the ground, as (x, z): the differences in the order of
    /// <see cref="ViewBound"/>, then the four corners on that plane itself.
    /// </summary>
    public Vector2[] ViewBoundDifference(Plane plane)
    {
        var difference = new Vector2[10];
        Span<Vector2> there = stackalloc Vector2[6];
        FillView(there, plane);
        FillView(difference, ground);
        for (var i = 0; i < 6; i++)
            difference[i] = there[i] - difference[i];
        there[..4].CopyTo(difference.AsSpan(6));
        return difference;
    }

    private static Vector2 ScreenCentre => new(Screen.Width / 2f, Screen.Height / 2f);

    private void FillView(Span<Vector2> points, Plane plane)
    {
        var area = screenArea.width > 0 && screenArea.height > 0 ? screenArea : new Rect(0, 0, Screen.Width, Screen.Height);
        points[0] = Flat(GroundPoint(new(area.XMin, area.YMax), plane));
        points[1] = Flat(GroundPoint(new(area.XMax, area.YMax), plane));
        points[2] = Flat(GroundPoint(new(area.XMax, area.YMin), plane));
        points[3] = Flat(GroundPoint(new(area.XMin, area.YMin), plane));
        points[4] = points[0];
        points[5] = Flat(GroundPoint(ScreenCentre, plane));
    }

    private static Vector2 Flat(Vector3 point) => new(point.x, point.z);

    private void Look(Vector3 centre, float zoom)
    {
        var position = centre - Transform.Forward * zoom;
        Transform.Position = position with { y = zoom * Steepness };
    }

    private void Limit()
    {
        var centre = Centre;
        var zoom = Zoom;
        var (x, z) = (Inside(centre.x, 0), Inside(centre.z, 1));
        var wanted = Maths.Clamp(zoom, zoomMin, zoomMax);
        // Nothing is written for nothing, or rounding would creep in.
        if (wanted != zoom)
            Look(new Vector3(x, 0, z), wanted);
        else if (x != centre.x || z != centre.z)
            Transform.Position += new Vector3(x - centre.x, 0, z - centre.z);
    }

    private float Inside(float value, int axis)
    {
        var (min, max) = (boundaryMin[axis], boundaryMax[axis]);
        return min > max ? (min + max) / 2 : Maths.Clamp(value, min, max);
    }
}
