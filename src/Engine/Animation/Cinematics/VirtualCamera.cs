using System.Collections.Generic;

namespace Brimhold.Engine;

/// <summary>A view that a <see cref="CameraBrain"/> can give to a real camera. Without targets it is that of the object itself.</summary>
public sealed class VirtualCamera : Behaviour
{
    [Stored] private int priority = 10;
    [Stored] private Transform? follow;
    [Stored] private Transform? lookAt;
    [Stored] private Vector3 offset;
    [Stored] private float fieldOfView = 40;

    /// <summary>Those that are switched on, in the order in which they were.</summary>
    internal static List<VirtualCamera> Active { get; } = [];

    /// <summary>The highest one is seen; among equals the one that was switched on last.</summary>
    public int Priority
    {
        get => priority;
        set => priority = value;
    }

    public Transform? Follow
    {
        get => follow;
        set => follow = value;
    }

    public Transform? LookAt
    {
        get => lookAt;
        set => lookAt = value;
    }

    /// <summary>From what it follows, in that one's own directions.</summary>
    public Vector3 Offset
    {
        get => offset;
        set => offset = value;
    }

    /// <summary>Vertical, in degrees.</summary>
    public float FieldOfView
    {
        get => fieldOfView;
        set => fieldOfView = value;
    }

    protected internal override void OnSwitchedOn() => Active.Add(this);

    protected internal override void OnSwitchedOff() => Active.Remove(this);

    /// <summary>Goes to where it is to look from.</summary>
    internal void Settle()
    {
        if (follow)
            Transform.SetPositionAndRotation(follow.Position + follow.Rotation * offset, follow.Rotation);
        if (lookAt && lookAt.Position != Transform.Position)
            Transform.LookAt(lookAt);
    }

    internal static void Reset() => Active.Clear();
}
