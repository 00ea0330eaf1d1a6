using System.Collections.Generic;

namespace Brimhold.Engine;

/// <summary>A set of root objects that is loaded and unloaded together.</summary>
public sealed class Scene
{
    internal readonly List<Transform> roots = [];

    internal Scene(string name) => Name = name;

    public string Name { get; }

    public bool IsLoaded { get; internal set; }

    public int RootCount => roots.Count;

    public GameObject[] GetRoots()
    {
        var found = new GameObject[roots.Count];
        for (var i = 0; i < found.Length; i++)
            found[i] = roots[i].GameObject;
        return found;
    }

    internal void AddRoot(GameObject root)
    {
        root.rootScene = this;
        root.transform.siblingHint = roots.Count;
        roots.Add(root.transform);
    }

    /// <summary>Ends all objects at once, those too that their hooks create meanwhile.</summary>
    internal void Clear()
    {
        // A hook that creates an object for every destroyed one must not keep the client here for ever.
        for (var rounds = 0; roots.Count > 0 && rounds < 100_000; rounds++)
        {
            var root = roots[0];
            EngineObject.DestroyNow(root.GameObject);
            if (roots.Count > 0 && ReferenceEquals(roots[0], root))
                roots.RemoveAt(0);
        }
        IsLoaded = false;
    }
}
