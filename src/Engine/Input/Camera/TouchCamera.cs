using System;
using System.Collections.Generic;

namespace Brimhold.Engine;

/// <summary>
/// Moves the camera beside it over the ground, the plane of world x and z: drags pull the ground along and let it glide on, pinches
/// and the wheel change the distance. Zoom is that distance, along the view direction. What limits the camera is the ground point
/// under the middle of the screen, so that everything within the boundary can be looked at.
/// </summary>
[Needs(typeof(Camera)), Needs(typeof(TouchInput))]
public partial class TouchCamera : Behaviour
{
    private static readonly List<TouchCamera> active = [];

    [Stored] private float zoomMin = 10;
    [Stored] private float zoomMax = 100;
    [Stored] private float overZoom;
    [Stored] private Vector2 boundaryMin = new(-1000, -1000);
    [Stored] private Vector2 boundaryMax = new(1000, 1000);
    [Stored] private Vector2 overDrag;
    [Stored] private float followFactor = 25;
    [Stored] private float wheelFactor = 10;
    [Stored] private bool wheelZoomsByShare;
    [Stored] private bool turnsByFingers;
    [Stored] private bool tiltsByFingers;
    [Stored] private float tiltMin = 20;
    [Stored] private float tiltMax = 85;
    [Stored] private float glideSpeed = 200;
    [Stored] private float glideDamping = 600;
    [Stored] private float glideTimeFactor = 1;
    [Stored] private Rect screenArea;

    private Camera eye = null!;
    private TouchInput touch = null!;
    private Vector3 toldPosition;
    private float toldZoom;

    public float ZoomMin { get => zoomMin; set => zoomMin = value; }

    public float ZoomMax { get => zoomMax; set => zoomMax = value; }

    /// <summary>How far a pinch may go beyond the zoom limits; the camera then comes back by itself.</summary>
    public float OverZoom { get => overZoom; set => overZoom = value; }

    /// <summary>World x and z.</summary>
    public Vector2 BoundaryMin { get => boundaryMin; set => boundaryMin = value; }

    public Vector2 BoundaryMax { get => boundaryMax; set => boundaryMax = value; }

    /// <summary>How far a drag or a glide may go beyond the boundary; the camera then comes back by itself.</summary>
    public Vector2 OverDrag { get => overDrag; set => overDrag = value; }

    /// <summary>How closely the camera follows the fingers and the wheel: it makes up for this many times the gap in a second.</summary>
    public float FollowFactor { get => followFactor; set => followFactor = value; }

    /// <summary>By how much each notch of the wheel changes the zoom.</summary>
    public float WheelFactor { get => wheelFactor; set => wheelFactor = value; }

    /// <summary>
    /// Whether a notch changes the zoom by a share of it, so that the wheel serves from the sky down to the ground. A
    /// <see cref="WheelFactor"/> of 1 is then the usual step, and 2 goes as far as two of these.
    /// </summary>
    public bool WheelZoomsByShare { get => wheelZoomsByShare; set => wheelZoomsByShare = value; }

    /// <summary>Whether two fingers that turn round each other turn the camera.</summary>
    public bool TurnsByFingers { get => turnsByFingers; set => turnsByFingers = value; }

    /// <summary>Whether two fingers that move up or down side by side tilt the camera.</summary>
    public bool TiltsByFingers { get => tiltsByFingers; set => tiltsByFingers = value; }

    /// <summary>Degrees below the horizon.</summary>
    public float TiltMin { get => tiltMin; set => tiltMin = value; }

    public float TiltMax { get => tiltMax; set => tiltMax = value; }

    /// <summary>The fastest glide, in units per second.</summary>
    public float GlideSpeed { get => glideSpeed; set => glideSpeed = value; }

    /// <summary>The speed that the fastest glide loses in a second; slower ones lose less, so that all end gently.</summary>
    public float GlideDamping { get => glideDamping; set => glideDamping = value; }

    /// <summary>How fast time runs for that: 2 ends a glide in half the time.</summary>
    public float GlideTimeFactor { get => glideTimeFactor; set => glideTimeFactor = value; }

    /// <summary>The part of the screen whose view is told, in pixels from the lower left. Without a size it is the whole screen.</summary>
    public Rect ScreenArea { get => screenArea; set => screenArea = value; }

    /// <summary>Whether drags move the camera.</summary>
    public bool CanDrag { get; set; } = true;

    /// <summary>Requests to place the camera are ignored.</summary>
    public bool IsLocked { get; set; }

    /// <summary>World x and z, in units per second.</summary>
    public Vector2 GlideVelocity { get; set; }

    public bool IsGliding => GlideVelocity != Vector2.Zero;

    /// <summary>Clearing it lets go of the ground, though the finger may stay; only a finger can begin to drag.</summary>
    public bool IsDragging
    {
        get => grip == Grip.Drag;
        set
        {
            if (!value && grip == Grip.Drag)
                grip = Grip.None;
        }
    }

    /// <inheritdoc cref="IsDragging"/>
    public bool IsPinching
    {
        get => grip == Grip.Pinch;
        set
        {
            if (!value && grip == Grip.Pinch)
                grip = Grip.None;
        }
    }

    /// <summary>Raised when the zoom has changed.</summary>
    public UiEvent<float> ZoomChanged { get; } = new();

    /// <summary>Raised with the camera's position after every move.</summary>
    public UiEvent<Vector3> PositionChanged { get; } = new();

    /// <summary>The wheel over the scene, whether it zooms or not.</summary>
    public UiEvent<WheelTurn> WheelTurned { get; } = new();

    internal static void Reset() => active.Clear();

    /// <summary>Runs after the recognisers: what fingers do in a frame is seen in its picture.</summary>
    internal static void MoveAll()
    {
        for (var i = 0; i < active.Count; i++)
        {
            try
            {
                active[i].Move(Time.UnscaledDeltaTime);
            }
            catch (Exception e)
            {
                EngineLog.Exception(e, $"moving the touch camera \"{active[i].Name}\"");
            }
        }
    }

    protected internal override void OnEnable()
    {
        eye = GetComponent<Camera>()!;
        touch = GetComponent<TouchInput>()!;
        active.Add(this);
        Listen(true);
        (toldPosition, toldZoom) = (Transform.Position, Zoom);
    }

    protected internal override void OnDisable()
    {
        active.Remove(this);
        Listen(false);
        grip = Grip.None;
        wantedZoom = null;
        GlideVelocity = default;
    }

    private void Report(bool always = false)
    {
        var (position, zoom) = (Transform.Position, Zoom);
        var (moved, zoomed) = (always || !position.Equals(toldPosition), !zoom.Equals(toldZoom));
        (toldPosition, toldZoom) = (position, zoom);
        if (zoomed)
            ZoomChanged.Raise(zoom);
        if (moved)
            PositionChanged.Raise(position);
    }
}
