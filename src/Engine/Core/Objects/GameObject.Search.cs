/*
 * Finds components on an object, below it, above it or in the loaded scenes, and objects by name
 * or path. The public methods are thin fronts: those for one result stop at the first match,
 * through GetComponent and FirstBelow, while those for many fill a list through Collect and
 * CollectBelow. Downward searches leave out a whole branch at an inactive object unless told
 * otherwise; upward ones skip only that object and climb on. Find has its own walk, FindActive,
 * which matches a path piece by piece.
 */
using System;
using System.Collections.Generic;

namespace Brimhold.Engine;

// Searches run depth first, parents before children, then by order of attachment: stored data is numbered by that order.
public sealed partial class GameObject
{
    /// <summary>
    /// The first match in the object's component list wins. T may be an interface, hence no
    /// constraint to Component.
    /// </summary>
    public T? GetComponent<T>() where T : class
    {
        foreach (var component in components)
        {
            if (component is T found)
                return found;
        }
        return null;
    }

    public Component? GetComponent(Type type)
    {
        foreach (var component in components)
        {
            if (type.IsInstanceOfType(component))
                return component;
        }
        return null;
    }

    /// <summary>By simple or full class name.</summary>
    public Component? GetComponent(string typeName)
    {
        foreach (var component in components)
        {
            // Climbs from the component's own class through its bases, so the name of a base class
            // matches too. It stops before Component, whose own name therefore finds nothing, and
            // interface names aren't looked at.
            for (var type = component.GetType(); type != typeof(Component) && type is not null; type = type.BaseType)
            {
                if (type.Name == typeName || type.FullName == typeName)
                    return component;
            }
        }
        return null;
    }

    public bool TryGetComponent<T>([System.Diagnostics.CodeAnalysis.NotNullWhen(true)] out T? found) where T : class =>
        (found = GetComponent<T>()) is not null;

    public T[] GetComponents<T>() where T : class
    {
        var found = new List<T>();
        GetComponents(found);
        return found.ToArray();
    }

    /// <summary>
    /// Empties the caller's list first, then fills it, so one list can serve many calls without a
    /// new array each time.
    /// </summary>
    public void GetComponents<T>(List<T> result) where T : class
    {
        result.Clear();
        Collect(result, null);
    }

    public Component[] GetComponents(Type type)
    {
        var found = new List<Component>();
        Collect(found, type);
        return found.ToArray();
    }

    /// <summary>
    /// The cast goes through object because T may be an interface; it can't fail, as FirstBelow
    /// returns only instances of typeof(T).
    /// </summary>
    public T? GetComponentInChildren<T>(bool includeInactive = false) where T : class =>
        (T?)(object?)FirstBelow(typeof(T), includeInactive);

    public Component? GetComponentInChildren(Type type, bool includeInactive = false) => FirstBelow(type, includeInactive);

    public T[] GetComponentsInChildren<T>(bool includeInactive = false) where T : class
    {
        var found = new List<T>();
        CollectBelow(found, null, includeInactive);
        return found.ToArray();
    }

    public void GetComponentsInChildren<T>(bool includeInactive, List<T> result) where T : class
    {
        result.Clear();
        CollectBelow(result, null, includeInactive);
    }

    public Component[] GetComponentsInChildren(Type type, bool includeInactive = false)
    {
        var found = new List<Component>();
        CollectBelow(found, type, includeInactive);
        return found.ToArray();
    }

    public T? GetComponentInParent<T>(bool includeInactive = false) where T : class =>
        (T?)(object?)GetComponentInParent(typeof(T), includeInactive);

    /// <summary>
    /// Begins with the object itself, not its parent, and returns the nearest match.
    /// </summary>
    public Component? GetComponentInParent(Type type, bool includeInactive = false)
    {
        for (var at = transform; at is not null; at = at.parent)
        {
            // An inactive object is passed over without ending the climb: below an active parent,
            // a switched-off child still finds the parent's component.
            if ((includeInactive || at.GameObject.activeInHierarchy) && at.GameObject.GetComponent(type) is { } found)
                return found;
        }
        return null;
    }

    public T[] GetComponentsInParent<T>(bool includeInactive = false) where T : class
    {
        var found = new List<T>();
        // Nearest object first, so the object's own components lead the result and those of the
        // root end it.
        for (var at = transform; at is not null; at = at.parent)
        {
            if (includeInactive || at.GameObject.activeInHierarchy)
                at.GameObject.Collect(found, null);
        }
        return found.ToArray();
    }

    public Component[] GetComponentsInParent(Type type, bool includeInactive = false)
    {
        var found = new List<Component>();
        for (var at = transform; at is not null; at = at.parent)
        {
            if (includeInactive || at.GameObject.activeInHierarchy)
                at.GameObject.Collect(found, type);
        }
        return found.ToArray();
    }

    /// <summary>An active object in any scene, by name or by path (with or without a leading "/"); null when there is none.</summary>
    public static GameObject? Find(string nameOrPath)
    {
        if (string.IsNullOrEmpty(nameOrPath))
            return null;
        var rooted = nameOrPath[0] == '/';
        // Cuts off only the leading slash and copies no text. "/Hall/Door" must begin at a root,
        // whereas "Hall/Door" may begin at any depth.
        var path = rooted ? nameOrPath.AsSpan(1) : nameOrPath.AsSpan();
        foreach (var scene in SceneManager.All)
        {
            foreach (var root in scene.roots)
            {
                if (FindActive(root, path, !rooted) is { } found)
                    return found;
            }
        }
        return null;
    }

    /// <summary>The first active component of the type in the loaded scenes.</summary>
    public static T? FindFirst<T>() where T : class
    {
        foreach (var scene in SceneManager.All)
        {
            foreach (var root in scene.roots)
            {
                // Searches each root's whole active branch before the next root, so a deep match
                // under an earlier root beats a shallow one under a later root.
                if (root.GameObject.GetComponentInChildren<T>() is { } found)
                    return found;
            }
        }
        return null;
    }

    public static T[] FindAll<T>(bool includeInactive = false) where T : class
    {
        var found = new List<T>();
        foreach (var scene in SceneManager.All)
        {
            foreach (var root in scene.roots)
                root.GameObject.CollectBelow(found, null, includeInactive);
        }
        return found.ToArray();
    }

    /// <param name="deep">The path may also begin further down.</param>
    private static GameObject? FindActive(Transform at, ReadOnlySpan<char> path, bool deep)
    {
        // Ends the branch here: nothing below an inactive object can be found by name.
        if (!at.GameObject.activeInHierarchy)
            return null;
        var slash = path.IndexOf('/');
        // Compares the object's name with the first piece of the path. Pieces hold no slash, so an
        // object with one in its name is never found.
        var isFirst = (slash < 0 ? path : path[..slash]).SequenceEqual(at.GameObject.Name);
        if (isFirst && slash < 0)
            return at.GameObject;
        // The first piece fits and more follow, so the rest must continue in a direct child; deep
        // is false to keep the search from skipping levels.
        for (var i = 0; isFirst && i < at.ChildCount; i++)
        {
            if (FindActive(at.GetChild(i), path[(slash + 1)..], false) is { } found)
                return found;
        }
        // Tries the whole path again further down, even if the first piece fitted here but the
        // rest didn't. For "Door/Handle" under the root Hall, Hall doesn't fit, its child Door
        // does, and Door's child is then asked for "Handle". With a leading slash deep is false
        // and the result is null.
        for (var i = 0; deep && i < at.ChildCount; i++)
        {
            if (FindActive(at.GetChild(i), path, true) is { } found)
                return found;
        }
        return null;
    }

    /// <summary>
    /// Filters twice: by T, and by type where one is given. Callers that know the class only at run
    /// time pass Component as T and leave the choice to type; the others pass null.
    /// </summary>
    private void Collect<T>(List<T> found, Type? type) where T : class
    {
        foreach (var component in components)
        {
            if (component is T match && (type is null || type.IsInstanceOfType(component)))
                found.Add(match);
        }
    }

    private void CollectBelow<T>(List<T> found, Type? type, bool includeInactive) where T : class
    {
        if (!includeInactive && !activeInHierarchy)
            return;
        Collect(found, type);
        // An object's own components go in before those of its children, and each child's branch
        // is finished before the next child begins.
        for (var i = 0; i < transform.ChildCount; i++)
            transform.GetChild(i).GameObject.CollectBelow(found, type, includeInactive);
    }

    private Component? FirstBelow(Type type, bool includeInactive)
    {
        if (!includeInactive && !activeInHierarchy)
            return null;
        // The object's own components come before any child's, which gives the same order as
        // CollectBelow: the result is the first element that one would gather.
        if (GetComponent(type) is { } own)
            return own;
        for (var i = 0; i < transform.ChildCount; i++)
        {
            if (transform.GetChild(i).GameObject.FirstBelow(type, includeInactive) is { } found)
                return found;
        }
        return null;
    }
}
