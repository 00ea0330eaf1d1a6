using System;
using System.Buffers;
using System.Collections;
using System.Collections.Generic;

namespace Brimhold.Engine;

/// <summary>Is told once when a transform's world placement becomes stale, and again only after somebody has read it.</summary>
internal interface IPlacementListener
{
    void PlacementChanged(Transform transform);
}

/// <summary>
/// The place of an object and its position in the tree of objects. World values are computed when they are asked for:
/// a change marks only what hangs below it, so a frame's cost follows what moves.
/// </summary>
public partial class Transform : Component, IEnumerable<Transform>
{
    private static readonly List<Transform> noChildren = [];

    [Stored] private protected Vector3 localPosition;
    [Stored] private Quaternion localRotation = Quaternion.Identity;
    [Stored] private Vector3 localScale = Vector3.One;

    internal Transform? parent;
    private List<Transform>? children;
    /// <summary>Where it was last seen among its siblings.</summary>
    internal int siblingHint;
    private bool stale = true;
    private bool inverseStale = true;
    private Matrix4x4 localToWorld;
    private Matrix4x4 worldToLocal;
    private Quaternion worldRotation;
    private IPlacementListener? listener;
    private List<IPlacementListener>? moreListeners;

    public Vector3 LocalPosition
    {
        get
        {
            ResolveLocal();
            return localPosition;
        }
        set
        {
            localPosition = value;
            OnLocalPositionSet();
            MarkStale();
        }
    }

    public Quaternion LocalRotation
    {
        get => localRotation;
        set
        {
            localRotation = value;
            MarkStale();
        }
    }

    public Vector3 LocalScale
    {
        get => localScale;
        set
        {
            localScale = value;
            MarkStale();
        }
    }

    public Vector3 LocalEulerAngles
    {
        get => localRotation.EulerAngles;
        set => LocalRotation = Quaternion.Euler(value.x, value.y, value.z);
    }

    public Vector3 Position
    {
        get
        {
            Resolve();
            return new Vector3(localToWorld.m03, localToWorld.m13, localToWorld.m23);
        }
        set => LocalPosition = parent is null ? value : parent.InverseTransformPoint(value);
    }

    public Quaternion Rotation
    {
        get
        {
            Resolve();
            return worldRotation;
        }
        set => LocalRotation = parent is null ? value : Quaternion.Inverse(parent.Rotation) * value;
    }

    public Vector3 EulerAngles
    {
        get => Rotation.EulerAngles;
        set => Rotation = Quaternion.Euler(value.x, value.y, value.z);
    }

    /// <summary>The world scale as far as three numbers can tell it: a turned child of an unevenly scaled parent is skewed.</summary>
    public Vector3 LossyScale
    {
        get
        {
            if (parent is null)
                return localScale;
            Resolve();
            var back = Quaternion.Inverse(worldRotation);
            return new Vector3(
                (back * localToWorld.MultiplyVector(Vector3.Right)).x,
                (back * localToWorld.MultiplyVector(Vector3.Up)).y,
                (back * localToWorld.MultiplyVector(Vector3.Forward)).z);
        }
    }

    public Matrix4x4 LocalToWorld
    {
        get
        {
            Resolve();
            return localToWorld;
        }
    }

    public Matrix4x4 WorldToLocal
    {
        get
        {
            Resolve();
            if (inverseStale)
            {
                worldToLocal = localToWorld.Inverse;
                inverseStale = false;
            }
            return worldToLocal;
        }
    }

    /// <summary>Setting a direction to zero changes nothing; likewise for <see cref="Right"/> and <see cref="Up"/>.</summary>
    public Vector3 Forward
    {
        get => Rotation * Vector3.Forward;
        set
        {
            if (value != Vector3.Zero)
                Rotation = Quaternion.LookRotation(value, Vector3.Up);
        }
    }

    public Vector3 Right
    {
        get => Rotation * Vector3.Right;
        set
        {
            if (value != Vector3.Zero)
                Rotation = Quaternion.FromTo(Vector3.Right, value);
        }
    }

    public Vector3 Up
    {
        get => Rotation * Vector3.Up;
        set
        {
            if (value != Vector3.Zero)
                Rotation = Quaternion.FromTo(Vector3.Up, value);
        }
    }

    public Vector3 TransformPoint(Vector3 point)
    {
        Resolve();
        return localToWorld.MultiplyPoint3x4(point);
    }

    public Vector3 InverseTransformPoint(Vector3 point) => WorldToLocal.MultiplyPoint3x4(point);

    /// <summary>Turned only; the length stays.</summary>
    public Vector3 TransformDirection(Vector3 direction) => Rotation * direction;

    public Vector3 InverseTransformDirection(Vector3 direction) => Quaternion.Inverse(Rotation) * direction;

    /// <summary>Turned and scaled.</summary>
    public Vector3 TransformVector(Vector3 vector)
    {
        Resolve();
        return localToWorld.MultiplyVector(vector);
    }

    public Vector3 InverseTransformVector(Vector3 vector) => WorldToLocal.MultiplyVector(vector);

    public void SetPositionAndRotation(Vector3 position, Quaternion rotation)
    {
        Rotation = rotation;
        Position = position;
    }

    public void LookAt(Vector3 target) => LookAt(target, Vector3.Up);

    public void LookAt(Vector3 target, Vector3 up)
    {
        var direction = target - Position;
        if (direction != Vector3.Zero)
            Rotation = Quaternion.LookRotation(direction, up);
    }

    public void LookAt(Transform target) => LookAt(target.Position);

    /// <summary>Moves along the own axes, or along the world's.</summary>
    public void Translate(Vector3 way, bool world = false) => Position += world ? way : Rotation * way;

    /// <summary>Turns about the own axes by Euler degrees, or about the world's.</summary>
    public void Rotate(Vector3 degrees, bool world = false)
    {
        var turn = Quaternion.Euler(degrees.x, degrees.y, degrees.z);
        if (world)
            Rotation = turn * Rotation;
        else
            LocalRotation = localRotation * turn;
    }

    /// <summary>Turns about one of the own axes.</summary>
    public void Rotate(Vector3 axis, float degrees) => LocalRotation = localRotation * Quaternion.AngleAxis(degrees, axis);

    public void RotateAround(Vector3 point, Vector3 axis, float degrees)
    {
        var turn = Quaternion.AngleAxis(degrees, axis);
        var position = point + turn * (Position - point);
        Rotation = turn * Rotation;
        Position = position;
    }

    /// <summary>Sets several parts of the local placement at once, as poses do for thousands of objects in a frame.</summary>
    internal void SetLocal(BoneParts parts, in BonePose pose)
    {
        if ((parts & BoneParts.Rotation) != 0)
            localRotation = pose.rotation;
        if ((parts & BoneParts.Scale) != 0)
            localScale = pose.scale;
        if ((parts & BoneParts.Position) != 0)
        {
            localPosition = pose.position;
            OnLocalPositionSet();
        }
        MarkStale();
    }

    internal void AddPlacementListener(IPlacementListener added)
    {
        if (listener is null)
            listener = added;
        else
            (moreListeners ??= []).Add(added);
    }

    internal void RemovePlacementListener(IPlacementListener removed)
    {
        if (!ReferenceEquals(listener, removed))
        {
            moreListeners?.Remove(removed);
            return;
        }
        listener = null;
        if (moreListeners is { Count: > 0 })
        {
            listener = moreListeners[^1];
            moreListeners.RemoveAt(moreListeners.Count - 1);
        }
    }

    /// <summary>For places that follow from something else than the local position: brings <see cref="localPosition"/> up to date.</summary>
    protected internal virtual void ResolveLocal()
    {
    }

    /// <summary>Code has set the local position.</summary>
    protected internal virtual void OnLocalPositionSet()
    {
    }

    /// <summary>The transform has got another parent. If it is to stay where it was in the world, its placement is set after this.</summary>
    protected internal virtual void OnParentSet()
    {
    }

    // If a transform is stale, all below it are: reading one always brings those above it up to date first.
    internal void MarkStale()
    {
        if (stale)
            return;
        stale = true;
        if (listener is not null)
        {
            listener.PlacementChanged(this);
            if (moreListeners is not null)
            {
                foreach (var other in moreListeners)
                    other.PlacementChanged(this);
            }
        }
        if (children is null)
            return;
        foreach (var child in children)
            child.MarkStale();
    }

    private void Resolve()
    {
        if (!stale)
            return;
        ResolveLocal();
        if (parent is null)
        {
            localToWorld = Matrix4x4.TRS(localPosition, localRotation, localScale);
            worldRotation = localRotation;
        }
        else
        {
            parent.Resolve();
            localToWorld = parent.localToWorld * Matrix4x4.TRS(localPosition, localRotation, localScale);
            worldRotation = parent.worldRotation * localRotation;
        }
        inverseStale = true;
        stale = false;
    }

    /// <summary>
    /// Walks over the children that there are now. The loop may destroy them or hang them elsewhere; the dead are passed over.
    /// </summary>
    public ChildWalk GetEnumerator() => new(children);

    IEnumerator<Transform> IEnumerable<Transform>.GetEnumerator() => GetEnumerator();

    IEnumerator IEnumerable.GetEnumerator() => GetEnumerator();

    public struct ChildWalk : IEnumerator<Transform>
    {
        private readonly int count;
        private Transform[]? children;
        private int next;

        internal ChildWalk(List<Transform>? from)
        {
            if (from is not { Count: > 0 })
                return;
            count = from.Count;
            children = ArrayPool<Transform>.Shared.Rent(count);
            from.CopyTo(children);
        }

        public Transform Current { get; private set; } = null!;

        readonly object IEnumerator.Current => Current;

        public bool MoveNext()
        {
            while (children is not null && next < count)
            {
                Current = children[next++];
                if (!Current.destroyed)
                    return true;
            }
            return false;
        }

        public void Reset() => next = 0;

        public void Dispose()
        {
            if (children is null)
                return;
            Array.Clear(children, 0, count);
            ArrayPool<Transform>.Shared.Return(children);
            children = null;
        }
    }
}
