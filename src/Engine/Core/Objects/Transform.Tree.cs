using System;
using System.Collections.Generic;

namespace Brimhold.Engine;

public partial class Transform
{
    private const int FarthestLook = 128;

    /// <summary>Setting it keeps the world placement.</summary>
    public Transform? Parent
    {
        get => parent;
        set => SetParent(value);
    }

    public Transform Root
    {
        get
        {
            var at = this;
            while (at.parent is not null)
                at = at.parent;
            return at;
        }
    }

    public int ChildCount => children?.Count ?? 0;

    public Transform GetChild(int index) => (children ?? noChildren)[index];

    internal bool HasAt(int index, Transform child) => index < ChildCount && ReferenceEquals(children![index], child);

    /// <summary>The place among the parent's children, or among the scene's roots. An index out of range is clamped.</summary>
    public int SiblingIndex
    {
        get => Siblings is { } siblings ? IndexIn(siblings) : 0;
        set
        {
            if (Siblings is not { } siblings)
                return;
            var index = IndexIn(siblings);
            var target = Math.Clamp(value, 0, siblings.Count - 1);
            if (index == target)
                return;
            siblings.RemoveAt(index);
            siblings.Insert(target, this);
            siblingHint = target;
            parent?.OnChildrenChanged();
        }
    }

    public void SetAsFirstSibling() => SiblingIndex = 0;

    public void SetAsLastSibling() => SiblingIndex = int.MaxValue;

    public bool IsChildOf(Transform other)
    {
        for (var at = this; at is not null; at = at.parent)
        {
            if (ReferenceEquals(at, other))
                return true;
        }
        return false;
    }

    /// <summary>Hangs the object below another one, or makes it a root of its scene.</summary>
    /// <param name="keepWorld">false keeps the local placement instead of the one in the world.</param>
    public void SetParent(Transform? newParent, bool keepWorld = true)
    {
        RequireAlive();
        if (newParent is { destroyed: true })
            newParent = null;
        if (ReferenceEquals(newParent, parent))
            return;
        if (newParent is not null && newParent.IsChildOf(this))
        {
            EngineLog.Error($"\"{Name}\" can't hang below itself or its own child \"{newParent.Name}\"");
            return;
        }
        ResolveLocal();
        var (position, rotation, scale) = keepWorld ? (Position, Rotation, LossyScale) : default;
        var scene = GameObject.Scene;
        Detach();
        parent = newParent;
        if (newParent is not null)
            newParent.AddChild(this);
        else if (GameObject.born)
            (scene ?? SceneManager.Active).AddRoot(GameObject);
        stale = false;
        MarkStale();
        OnParentSet();
        if (keepWorld)
        {
            Rotation = rotation;
            var above = newParent is null ? Vector3.One : newParent.LossyScale;
            localScale = new Vector3(Divide(scale.x, above.x), Divide(scale.y, above.y), Divide(scale.z, above.z));
            Position = position;
        }
        LifeCycle.ParentChanged(GameObject);
    }

    public void DetachChildren()
    {
        foreach (var child in this)
        {
            if (ReferenceEquals(child.parent, this))
                child.SetParent(null);
        }
    }

    /// <summary>A child by name or by path "a/b", inactive ones too; null when there is none.</summary>
    public Transform? Find(string path) => path is null ? null : Find(path.AsSpan());

    internal Transform? Find(ReadOnlySpan<char> path)
    {
        if (path.IsEmpty)
            return this;
        if (children is null)
            return null;
        var slash = path.IndexOf('/');
        var first = slash < 0 ? path : path[..slash];
        foreach (var child in children)
        {
            if (!first.SequenceEqual(child.Name))
                continue;
            if (slash < 0)
                return child;
            if (child.Find(path[(slash + 1)..]) is { } found)
                return found;
        }
        return null;
    }

    /// <summary>The order or number of the children has changed.</summary>
    private void OnChildrenChanged() => CanvasSystem.ChildrenChanged(this);

    internal List<Transform>? Siblings => parent is not null ? parent.children : GameObject.rootScene?.roots;

    internal void AddChild(Transform child)
    {
        children ??= [];
        child.siblingHint = children.Count;
        children.Add(child);
        OnChildrenChanged();
    }

    /// <summary>Leaves the parent or the scene's roots without taking a new place.</summary>
    internal void Detach()
    {
        if (Siblings is { } siblings)
        {
            var index = IndexIn(siblings);
            if (index >= 0)
                siblings.RemoveAt(index);
        }
        GameObject.rootScene = null;
        var old = parent;
        parent = null;
        old?.OnChildrenChanged();
    }

    /// <summary>Takes the place, the children and the listeners of the plain transform that this one replaces.</summary>
    internal void TakeOver(Transform old)
    {
        localPosition = old.localPosition;
        localRotation = old.localRotation;
        localScale = old.localScale;
        if (old.Siblings is { } siblings)
            siblings[siblingHint = old.IndexIn(siblings)] = this;
        parent = old.parent;
        old.parent = null;
        children = old.children;
        old.children = null;
        if (children is not null)
        {
            foreach (var child in children)
                child.parent = this;
        }
        listener = old.listener;
        moreListeners = old.moreListeners;
        stale = false;
        MarkStale();
        OnParentSet();
        OnLocalPositionSet();
    }

    /// <returns>-1 when it isn't among them</returns>
    private int IndexIn(List<Transform> siblings)
    {
        // Others may have come and gone since it was there, so it is mostly near.
        for (var way = 0; way < FarthestLook; way++)
        {
            if (IsAt(siblings, siblingHint - way))
                return siblingHint -= way;
            if (IsAt(siblings, siblingHint + way))
                return siblingHint += way;
        }
        // Once for all of them, or taking many from a large parent would take forever.
        for (var i = 0; i < siblings.Count; i++)
            siblings[i].siblingHint = i;
        return IsAt(siblings, siblingHint) ? siblingHint : -1;
    }

    private bool IsAt(List<Transform> siblings, int index) => (uint)index < (uint)siblings.Count && ReferenceEquals(siblings[index], this);

    private static float Divide(float a, float b) => b == 0 ? 0 : a / b;
}
