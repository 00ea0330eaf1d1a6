using Brimhold.Engine;

namespace ORN.Base.Foundation.Extensions.Components;

/// <summary>
/// Finds the parts of a panel by the names of their objects: the first one below the root, the root itself and inactive objects included.
/// </summary>
public static class GameObjectExtend
{
    private const string TAG = "GameObjectExtend";

    /// <returns>the target if there is one</returns>
    public static GameObject? BindChildGameObject(this GameObject rootGameObject, GameObject? target, string targetName)
    {
        if (target)
            return target;
        var found = rootGameObject.FindBelow(targetName);
        if (!found)
            FoundationLog.Warn(nameof(BindChildGameObject), $"Can't find {targetName} ...");
        return found;
    }

    /// <inheritdoc cref="BindChildGameObject"/>
    public static T? BindChildComponent<T>(this GameObject rootGameObject, T? target, string targetName) where T : Component =>
        rootGameObject.BindPart(target, targetName, TAG, "BindChildComponent - ");

    /// <summary>Adds the component to the object that lacks it.</summary>
    public static T? BindScriptComponent<T>(this GameObject rootGameObject, string? targetName) where T : Component
    {
        if (string.IsNullOrEmpty(targetName))
            return null;
        if (rootGameObject.FindBelow(targetName) is { } found)
            return found.GetComponent<T>() ?? found.AddComponent<T>();
        FoundationLog.Warn(TAG, "BindScriptComponent - no find name : " + targetName);
        return null;
    }

    public static T? GetAttachedScript<T>(this GameObject gameObject) where T : class => gameObject.GetComponent<T>();

    /// <param name="path">Names of children joined by "/".</param>
    public static T? GetComponent<T>(this GameObject gameObject, string path) where T : class =>
        gameObject.Transform.Find(path)?.GameObject.GetComponent<T>();

    /// <param name="caller">Begins the warnings of what is missing.</param>
    internal static T? BindPart<T>(this GameObject root, T? target, string name, string tag, string caller = "") where T : Component
    {
        if (target)
            return target;
        if (root.FindBelow(name) is not { } found)
        {
            FoundationLog.Warn(tag, $"{caller}Can't find {name} ...");
            return null;
        }
        var component = found.GetComponent<T>();
        if (component is null)
            FoundationLog.Warn(tag, $"{caller}Can't find {name} with component {typeof(T).Name}");
        return component;
    }

    internal static GameObject? FindBelow(this GameObject root, string name) => FindBelow(root.Transform, name)?.GameObject;

    private static Transform? FindBelow(Transform at, string name)
    {
        if (at.Name == name)
            return at;
        for (var i = 0; i < at.ChildCount; i++)
        {
            if (FindBelow(at.GetChild(i), name) is { } found)
                return found;
        }
        return null;
    }
}
