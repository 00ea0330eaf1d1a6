using Brimhold.Engine;
using Quarn.Runtime;

namespace Brimhold.Toolkit.Settings;

/// <summary>The root of everything that stands on the map, which outlives scenes, and the layers below it.</summary>
internal static class WorldLayers
{
    private static GameObject? root;

    static WorldLayers() => GameSession.Ended += static () =>
    {
        EngineObject.DestroyNow(root);
        root = null;
    };

    public static GameObject Root
    {
        get
        {
            if (root != null)
                return root;
            root = new GameObject("WorldObjs");
            root.DontDestroyOnLoad();
            return root;
        }
    }

    /// <summary>The object of that name right below the root; it is made when there is none.</summary>
    public static GameObject Create(string name)
    {
        if (Find(Root.Transform, name) is { } present)
            return present;
        var layer = new GameObject(name);
        // Placed first, so that it stays at the origin of the world wherever the root is.
        layer.Transform.SetParent(Root.Transform);
        return layer;
    }

    /// <summary>The object of that name right below another one.</summary>
    public static GameObject? Find(Transform parent, string name)
    {
        foreach (var child in parent)
        {
            if (child.Name == name)
                return child.GameObject;
        }
        return null;
    }
}
