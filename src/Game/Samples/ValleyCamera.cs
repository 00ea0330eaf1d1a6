using System;
using Brimhold.Engine;
using Brimhold.Toolkit.Render;
using Quarn.Modular.UI;

namespace Brimhold.Game.Samples;

/// <summary>
/// Lets the camera beside it, or else the client's own one, look down on a point of the valley. A drag pulls the ground along under
/// the finger and lets it glide on; a pinch or the wheel brings it closer to what lies there. Until the first touch the view drifts a
/// little, so that the picture lives.
/// </summary>
[Needs(typeof(DragRecogniser)), Needs(typeof(PinchRecogniser))]
public sealed class ValleyCamera : Behaviour
{
    [Stored] private Vector3 target;
    [Stored] private Vector2 reach = new(26, 26);
    [Stored] private float distance = 60;
    [Stored] private float nearest = 16;
    [Stored] private float farthest = 84;
    [Stored] private float turn = -18;
    /// <summary>Nothing farther away is drawn.</summary>
    [Stored] private float sight = 240;
    /// <summary>How steeply it looks down: close by, and from far away as on a map.</summary>
    [Stored] private Vector2 tilts = new(26, 48);
    /// <summary>The ground that may reach the lower edge of the picture. Beyond it one would see the mountains' backs, and no land behind them.</summary>
    [Stored] private Rect land = new(-50, -42, 100, 110);

    private Camera view = null!;
    private Vector3 home;
    private Vector3 glide;
    private float wantedDistance;
    private Vector2? steady; // What the player sees there stays there while the distance changes.
    private Vector3? goal;
    private Transform? followed;
    private bool dragging, touched, ignored;
    private (CameraClear, float, float, float) before;

    /// <summary>From what the camera looks at.</summary>
    public float Distance => distance;

    public Vector3 Target => target;

    /// <summary>Whether it still goes along with somebody.</summary>
    public bool IsFollowing => followed;

    protected override void Awake()
    {
        view = GetComponent<Camera>() ?? CameraMgr.Instance.GetEnableMainCamera() ?? GameObject.AddComponent<Camera>();
        before = (view.ClearMode, view.FieldOfView, view.Near, view.Far);
        (view.ClearMode, view.FieldOfView, view.Near, view.Far) = (CameraClear.Sky, 38, 1, sight);
        home = target;
        distance = wantedDistance = ForWindow(distance);
        GetComponent<DragRecogniser>()!.Recognised.Add(OnDrag);
        GetComponent<PinchRecogniser>()!.Recognised.Add(OnPinch);
        Place();
    }

    /// <summary>Glides to a place of the valley and close to it; a touch takes over at once.</summary>
    public void GoTo(Vector3 place)
    {
        touched = true;
        followed = null;
        goal = place;
        steady = null;
        glide = Vector3.Zero;
        wantedDistance = nearest + (farthest - nearest) * 0.22f;
    }

    /// <summary>Goes to somebody and along with him, until a finger drags the land.</summary>
    public void Follow(Transform somebody)
    {
        GoTo(somebody.Position);
        followed = somebody;
    }

    /// <summary>Is there at once, however far away that is, and stays until somebody moves it.</summary>
    /// <param name="fits">Goes farther away in a narrow window, which <see cref="Distance"/> has done already.</param>
    public void StandAt(Vector3 place, float from, bool fits = true)
    {
        touched = true;
        followed = null;
        goal = null;
        glide = Vector3.Zero;
        target = place;
        distance = wantedDistance = fits ? ForWindow(from) : from;
        Place();
    }

    protected override void LateUpdate()
    {
        var delta = Time.UnscaledDeltaTime;
        if (!touched)
            turn += delta * 0.8f;
        if (followed)
            goal = followed.Position;
        if (goal is { } place)
        {
            target = Vector3.Lerp(target, place, 1 - MathF.Exp(-4 * delta));
            if (Vector3.Distance(target, place) < 0.05f)
                goal = null;
        }
        if (!dragging)
        {
            Move(glide * delta);
            glide *= MathF.Exp(-4.5f * delta);
        }
        Place();
        var seen = SeenAt(steady);
        distance += (wantedDistance - distance) * (1 - MathF.Exp(-10 * delta));
        Place();
        Move(seen - SeenAt(steady));
        Place();
    }

    protected override void OnDestroy()
    {
        if (view)
            (view.ClearMode, view.FieldOfView, view.Near, view.Far) = before;
    }

    /// <summary>A window narrower than usual shows as much of the land's width, from farther away.</summary>
    private float ForWindow(float from) =>
        Math.Clamp(from * Math.Max(1, UIRoot.targetAspect * Screen.Height / Screen.Width), nearest, farthest);

    private void OnDrag(DragGesture drag)
    {
        // A finger that came down on the interface moves that, not the land.
        if (drag.Phase == GesturePhase.Started)
            ignored = EventSystem.Current?.IsPointerOverUi() == true;
        if (ignored)
            return;
        touched = true;
        followed = null;
        goal = null;
        steady = drag.Position;
        dragging = drag.Phase != GesturePhase.Ended;
        if (!dragging || drag.Move == Vector2.Zero)
            return;
        var way = GroundAt(drag.Position - drag.Move) - GroundAt(drag.Position);
        Move(way);
        glide = Vector3.Lerp(glide, way / MathF.Max(Time.UnscaledDeltaTime, 0.004f), 0.4f);
    }

    private void OnPinch(PinchGesture pinch)
    {
        if (EventSystem.Current?.IsPointerOverUi() == true)
            return;
        touched = true;
        if (!followed)
            (goal, steady) = (null, pinch.Position);
        wantedDistance = Math.Clamp(wantedDistance * MathF.Exp(-pinch.Delta * 2.2f / Screen.Height), nearest, farthest);
    }

    private void Move(Vector3 way)
    {
        target.x = Math.Clamp(target.x + way.x, home.x - reach.x, home.x + reach.x);
        target.z = Math.Clamp(target.z + way.z, home.z - reach.y, home.z + reach.y);
    }

    /// <summary>The point of the target's plane under a point of the screen.</summary>
    private Vector3 GroundAt(Vector2 screen)
    {
        var ray = view.ScreenPointToRay(new Vector3(screen.x, screen.y, 0));
        var length = ray.Direction.y < -0.05f ? (target.y - ray.Origin.y) / ray.Direction.y : distance;
        return ray.Origin + ray.Direction * length;
    }

    /// <summary>The ground that a point of the screen shows. Towards the horizon it counts as near enough to go there.</summary>
    private Vector3 SeenAt(Vector2? screen)
    {
        if (screen is not { } point)
            return Vector3.Zero;
        var ray = view.ScreenPointToRay(new Vector3(point.x, point.y, 0));
        var height = ray.Origin.y - target.y;
        return ray.Origin + ray.Direction * MathF.Min(2 * distance, height / MathF.Max(-ray.Direction.y, 0.001f));
    }

    private void Place()
    {
        var tilt = Maths.Lerp(tilts.x, tilts.y, Maths.InverseLerp(nearest, farthest, distance));
        var rotation = Quaternion.Euler(tilt, turn, 0);
        view.Transform.SetPositionAndRotation(target - rotation * Vector3.Forward * distance, rotation);
        Vector3 left = GroundAt(Vector2.Zero), right = GroundAt(new Vector2(Screen.Width, 0));
        var back = new Vector3(
            MathF.Max(0, land.XMin - MathF.Min(left.x, right.x)) + MathF.Min(0, land.XMax - MathF.Max(left.x, right.x)),
            0,
            MathF.Max(0, land.YMin - MathF.Min(left.z, right.z)));
        target += back;
        view.Transform.Position += back;
    }
}
