using System;

namespace Brimhold.Engine;

/// <summary>
/// Walks its object over the navigation mesh to a goal, round walls and other agents. It moves after the updates of a frame. Code may
/// also move the object itself: short steps then slide along walls, longer ones are jumps.
/// </summary>
public class NavAgent : Behaviour
{
    private const float LongestStep = 4;
    private const float SlowestWalk = 0.05f;

    /// <summary>Who makes way for so many seconds and comes no nearer has arrived, if no more than so many radii are left.</summary>
    private const float Patience = 0.75f, Crowded = 5;

    [Stored] private float speed = 3.5f;
    [Stored] private float acceleration = 16;
    [Stored] private float turnSpeed = 540;
    [Stored] private float radius = 0.4f;
    [Stored] private float stoppingDistance;

    private readonly NavPath path = new();
    private NavMesh? mesh;
    private NavPoint place = NavPoint.None;
    private Vector3 told;
    private int version = -1, nextCorner;
    private float blocked, nearest, waited;
    private bool isBeside;

    /// <summary>Units per second.</summary>
    public float Speed { get => speed; set => speed = value; }

    public float Acceleration { get => acceleration; set => acceleration = value; }

    /// <summary>Degrees per second.</summary>
    public float TurnSpeed { get => turnSpeed; set => turnSpeed = value; }

    /// <summary>The room that other agents leave it.</summary>
    public float Radius { get => radius; set => radius = value; }

    /// <summary>How far before its goal it stops.</summary>
    public float StoppingDistance { get => stoppingDistance; set => stoppingDistance = value; }

    /// <summary>While set, it stands still and keeps its path.</summary>
    public bool IsStopped { get; set; }

    /// <summary>As it moves by itself; exactly zero while it stands.</summary>
    public Vector3 Velocity { get; set; }

    /// <summary>Where it was asked to go.</summary>
    public Vector3 Goal { get; private set; }

    /// <summary>A goal has been set, and the way there is still to be found.</summary>
    public bool IsPending { get; private set; }

    /// <summary>It is on its way. Having arrived, it has no path any more.</summary>
    public bool HasPath => path.corners.Count > 0;

    /// <summary>Whether the path leads to the goal, and not only near it.</summary>
    public bool IsPathComplete => path.IsComplete;

    /// <summary>The length of the way that is left: infinite while it is still to be found, 0 without a path.</summary>
    public float RemainingDistance => IsPending ? float.PositiveInfinity : WayLeft;

    /// <summary>Whether it stands on a navigation mesh. Only there it can walk.</summary>
    public bool IsOnMesh => Locate();

    internal Vector3 Place => place.Position;

    /// <summary>It stands where it wanted to, or was put. Who only came near his goal lets others push him out of their way.</summary>
    internal bool IsFirm => !HasPath && !isBeside;

    /// <summary>The velocity that it would have if it were alone.</summary>
    internal Vector3 Wish { get; private set; }

    /// <returns>false when the agent is not on the ground, or the goal is nowhere near it; then nothing changes.</returns>
    public bool SetGoal(Vector3 goal)
    {
        RequireAlive();
        if (!Locate() || mesh!.Find(goal, Navigation.UsualReach).IsNone)
            return false;
        Goal = goal;
        IsPending = true;
        isBeside = false;
        return true;
    }

    public void ResetPath()
    {
        path.Clear();
        IsPending = false;
        Wish = default;
    }

    /// <summary>Puts the object at another place and forgets the path.</summary>
    /// <returns>false when there is no ground near that place; the object is there all the same.</returns>
    public bool Warp(Vector3 position)
    {
        RequireAlive();
        ResetPath();
        Velocity = default;
        Transform.Position = position;
        version = -1;
        return Locate();
    }

    protected internal override void OnEnable() => NavCrowd.Add(this);

    protected internal override void OnDisable()
    {
        NavCrowd.Remove(this);
        ResetPath();
        Velocity = default;
        place = NavPoint.None;
        version = -1;
    }

    /// <summary>Finds the ground under the object, if the object or the ground has changed.</summary>
    internal bool Locate()
    {
        if (!IsActiveAndEnabled)
            return false;
        Navigation.Update();
        var position = Transform.Position;
        var isSameGround = version == Navigation.Version;
        if (isSameGround && position.Equals(told))
            return !place.IsNone;
        isBeside &= position.Equals(told);
        if (isSameGround && !place.IsNone && Distance(position, told) < LongestStep)
        {
            place = mesh!.Walk(place, position);
        }
        else
        {
            (mesh, place) = Navigation.Find(position, Navigation.UsualReach);
            // The old way may lead through what is a wall now.
            IsPending |= HasPath;
        }
        version = Navigation.Version;
        told = position;
        if (place.IsNone)
            ResetPath();
        else
            Stand();
        return !place.IsNone;
    }

    /// <returns>How much work it was.</returns>
    internal int FindPath()
    {
        IsPending = false;
        var end = mesh!.Find(Goal, Navigation.UsualReach);
        if (end.IsNone)
        {
            path.Clear();
            return 0;
        }
        Navigation.FindPath(mesh, place, end, path);
        nextCorner = Math.Min(1, path.corners.Count - 1);
        (blocked, nearest, waited) = (0, float.PositiveInfinity, 0);
        return Navigation.Effort;
    }

    /// <summary>Looks where to go next.</summary>
    internal void Decide(float seconds)
    {
        Wish = default;
        if (!HasPath || IsStopped)
            return;
        while (nextCorner + 1 < path.corners.Count && mesh!.Sees(place, path.corners[nextCorner + 1]))
            nextCorner++;
        // Pushed aside, it may have lost sight of its way.
        blocked = mesh!.Sees(place, path.corners[nextCorner]) ? 0 : blocked + seconds;
        if (blocked > 0.25f)
            IsPending = true;
        var left = WayLeft;
        if (left < nearest - SlowestWalk * speed * Patience)
            (nearest, waited) = (left, 0);
        var isThere = left <= MathF.Max(stoppingDistance, 0.001f);
        // Others may stand on its goal or around it.
        if (isThere || (waited > Patience && left < Crowded * radius))
        {
            isBeside = !isThere;
            Arrive();
            return;
        }
        var way = path.corners[nextCorner] - place.Position;
        way.y = 0;
        // Slow enough to stop in time, but never so slow that it wouldn't arrive.
        var brake = MathF.Sqrt(2 * acceleration * 0.5f * MathF.Max(0, left - stoppingDistance));
        Wish = way.Normalized * MathF.Min(speed, MathF.Max(brake, SlowestWalk * speed));
    }

    /// <param name="wanted">The wish after a look at the others.</param>
    internal void Go(Vector3 wanted, float seconds)
    {
        if (wanted != Wish)
            waited += seconds;
        var velocity = Velocity;
        if (wanted == Vector3.Zero && velocity == Vector3.Zero)
            return;
        velocity = Vector3.MoveTowards(velocity, wanted, acceleration * seconds);
        var step = velocity * seconds;
        var left = HasPath && !IsStopped ? WayLeft : float.PositiveInfinity;
        if (nextCorner == path.corners.Count - 1 && left <= stoppingDistance + step.Length)
        {
            var way = path.corners[^1] - place.Position;
            step = way * (left > 0 ? MathF.Max(0, left - stoppingDistance) / left : 0);
            Shift(step);
            Arrive();
            return;
        }
        var before = place.Position;
        Shift(step);
        // A wall takes the part of the velocity that led into it.
        Velocity = wanted == Vector3.Zero && velocity.Length < SlowestWalk ? default : Flat(place.Position - before) / seconds;
        if (Wish != Vector3.Zero && Velocity.Length > SlowestWalk * speed)
            Transform.Rotation = Quaternion.RotateTowards(Transform.Rotation, Quaternion.LookRotation(Velocity, Vector3.Up), turnSpeed * seconds);
    }

    internal void Shift(Vector3 step) => place = mesh!.Walk(place, place.Position + step);

    /// <summary>Puts the object on the ground under its place.</summary>
    internal void Stand()
    {
        var position = place.Position with { y = mesh!.HeightAt(place) };
        if (!position.Equals(Transform.Position))
            Transform.Position = position;
        told = Transform.Position;
    }

    private void Arrive()
    {
        path.Clear();
        Velocity = default;
        Wish = default;
    }

    private float WayLeft
    {
        get
        {
            if (!HasPath)
                return 0;
            var sum = Distance(place.Position, path.corners[nextCorner]);
            for (var i = nextCorner + 1; i < path.corners.Count; i++)
                sum += Distance(path.corners[i - 1], path.corners[i]);
            return sum;
        }
    }

    private static Vector3 Flat(Vector3 way) => way with { y = 0 };

    private static float Distance(Vector3 a, Vector3 b) => Flat(a - b).Length;
}
