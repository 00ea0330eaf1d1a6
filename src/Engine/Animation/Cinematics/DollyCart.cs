using System;

namespace Brimhold.Engine;

/// <summary>Moves its object along a path, facing where the path leads.</summary>
public sealed class DollyCart : Behaviour
{
    [Stored] private SmoothPath? path;
    [Stored] private float position;
    [Stored] private float speed;

    public SmoothPath? Path
    {
        get => path;
        set => path = value;
    }

    /// <summary>How far along the path it is. It stops at the end, unless the path leads back to its start.</summary>
    public float Position
    {
        get => position;
        set
        {
            position = value;
            Place();
        }
    }

    /// <summary>Units of the path in a second.</summary>
    public float Speed
    {
        get => speed;
        set => speed = value;
    }

    protected internal override void OnEnable() => Place();

    protected internal override void Update()
    {
        if (!path)
            return;
        var next = position + speed * Time.DeltaTime;
        Position = path.Loops ? next : Math.Clamp(next, Math.Min(0, position), Math.Max(path.Length, position));
    }

    private void Place()
    {
        if (!path)
            return;
        Transform.Position = path.PlaceAt(position);
        if (path.DirectionAt(position) is var ahead && ahead != Vector3.Zero)
            Transform.LookAt(Transform.Position + ahead);
    }
}
