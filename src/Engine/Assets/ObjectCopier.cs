using System.Collections.Generic;

namespace Brimhold.Engine;

/// <summary>Makes deep copies of object trees, living ones and loaded templates alike.</summary>
public static class ObjectCopier
{
    private static readonly Stack<FieldCopier> spare = new();

    /// <summary>
    /// Copies the tree below <paramref name="source"/> under a parent, or to the root of the active scene. References inside the
    /// tree point to the copies. The copy is named like the source plus "(Clone)" and is alive when this returns, unless it
    /// hangs in a template.
    /// </summary>
    public static GameObject Copy(GameObject source, Transform? parent = null)
    {
        var copy = Make(source, parent);
        Bring(copy, parent);
        return copy;
    }

    /// <summary>Copies the component's whole object and gives the copy of the component.</summary>
    public static Component Copy(Component source, Transform? parent = null)
    {
        var made = Make(source.GameObject, parent);
        // Found before the hooks run, which may add and remove components.
        var copy = made.ComponentAt(source.GameObject.IndexOf(source));
        Bring(made, parent);
        return copy;
    }

    private static void Bring(GameObject copy, Transform? parent)
    {
        if (parent is null || parent.GameObject.born)
            LifeCycle.Bring(copy);
    }

    private static GameObject Make(GameObject source, Transform? parent)
    {
        // Hooks may copy other objects while this copy comes to life, so the tables aren't shared between calls.
        if (!spare.TryPop(out var copier))
            copier = new FieldCopier();
        var parts = new List<(Component Source, Component Copy)>();
        var copy = Create(source, null, copier, parts);
        copy.Name = source.Name + "(Clone)";

        foreach (var (from, to) in parts)
        {
            StoredHooks.BeforeSave(from);
            copier.Fields(from, to, StoredFields.Of(from.GetType()));
        }
        copier.Clear();
        spare.Push(copier);
        if (parent is not null)
            copy.transform.SetParent(parent, keepWorld: false);
        foreach (var (_, to) in parts)
            StoredHooks.AfterLoad(to);
        return copy;
    }

    /// <summary>All objects and components come first, because their fields may point to any of them.</summary>
    private static GameObject Create(GameObject source, GameObject? parent, FieldCopier copier, List<(Component, Component)> parts)
    {
        var copy = GameObject.CreateUnborn(source.Name, source.transform is RectTransform);
        copy.activeSelf = source.activeSelf;
        copy.Layer = source.Layer;
        copy.Tag = source.Tag;
        copier.Add(source, copy);
        for (var i = 0; i < source.ComponentCount; i++)
        {
            var from = source.ComponentAt(i);
            // A component that another one needs may be there already.
            var to = i < copy.ComponentCount ? copy.ComponentAt(i) : copy.AddUnborn(from.GetType());
            copier.Add(from, to);
            if (from is Renderer renderer)
                renderer.CopyOwnMaterials(to, copier);
            parts.Add((from, to));
        }
        if (parent is not null)
            copy.transform.SetParent(parent.transform, keepWorld: false);
        var children = source.transform;
        for (var i = 0; i < children.ChildCount; i++)
            Create(children.GetChild(i).GameObject, copy, copier, parts);
        return copy;
    }
}
