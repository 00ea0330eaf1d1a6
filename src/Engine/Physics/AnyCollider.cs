using System.Collections.Generic;

namespace Brimhold.Engine;

/// <summary>What colliders in space and colliders in the plane share. They follow their object's transform while they are enabled.</summary>
public abstract class AnyCollider : Behaviour, IPlacementListener
{
    internal const int None = -1;

    [Stored] private bool isTrigger;

    // Where the set of its kind keeps it: in its tree, and in its list of colliders to look at again.
    internal int leaf = None, staleSlot = None;
    internal ContactList? contacts;
    internal int contactMark;

    /// <summary>Tells about others that enter and leave it instead of standing for something solid. Rays find it all the same.</summary>
    public bool IsTrigger { get => isTrigger; set => isTrigger = value; }

    /// <summary>In the world, along its axes.</summary>
    public abstract Bounds Bounds { get; }

    internal abstract ColliderSet Set { get; }

    /// <summary>Both are of the same kind.</summary>
    internal abstract bool Touches(AnyCollider other);

    protected internal override void OnSwitchedOn()
    {
        Transform.AddPlacementListener(this);
        MarkStale();
    }

    protected internal override void OnSwitchedOff()
    {
        Transform.RemovePlacementListener(this);
        Set.Remove(this);
        contacts = null;
    }

    void IPlacementListener.PlacementChanged(Transform transform) => MarkStale();

    /// <summary>The shape or its place has changed; the world looks at it before the next question.</summary>
    protected void MarkStale()
    {
        if (IsActiveAndEnabled)
            Set.Refresh(this);
    }
}

/// <summary>All enabled colliders of one kind, in a tree that is brought up to date before each question.</summary>
internal sealed class ColliderSet
{
    private readonly BoxTree<AnyCollider> tree = new();
    private readonly List<AnyCollider> stale = [];

    /// <summary>With all that has moved since the last question.</summary>
    public BoxTree<AnyCollider> Tree
    {
        get
        {
            if (stale.Count > 0)
                Update();
            return tree;
        }
    }

    public void Refresh(AnyCollider collider)
    {
        if (collider.staleSlot != AnyCollider.None)
            return;
        collider.staleSlot = stale.Count;
        stale.Add(collider);
    }

    public void Remove(AnyCollider collider)
    {
        TakeOut(collider);
        if (collider.staleSlot == AnyCollider.None)
            return;
        var last = stale[^1];
        stale[collider.staleSlot] = last;
        last.staleSlot = collider.staleSlot;
        stale.RemoveAt(stale.Count - 1);
        collider.staleSlot = AnyCollider.None;
    }

    public void Clear()
    {
        tree.Clear();
        stale.Clear();
    }

    private void Update()
    {
        foreach (var collider in stale)
        {
            collider.staleSlot = AnyCollider.None;
            var bounds = collider.Bounds;
            Vector3 min = bounds.Min, max = bounds.Max;
            // Also false for what is not a number: such a place can't be found, and would harm the others in the tree.
            if (!(bounds.Extents.SqrLength > 0 && min.SqrLength < 1e30f && max.SqrLength < 1e30f))
                TakeOut(collider);
            else if (collider.leaf == AnyCollider.None)
                collider.leaf = tree.Add(collider, min, max);
            else
                tree.Move(collider.leaf, min, max);
        }
        stale.Clear();
    }

    private void TakeOut(AnyCollider collider)
    {
        if (collider.leaf == AnyCollider.None)
            return;
        tree.Remove(collider.leaf);
        collider.leaf = AnyCollider.None;
    }
}
