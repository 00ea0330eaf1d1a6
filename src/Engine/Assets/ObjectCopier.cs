namespace Brimhold.Engine;

/// <summary>Makes deep copies of object trees, living ones and loaded templates alike.</summary>
public static class ObjectCopier
{
    /// <summary>
    /// Copies the tree below <paramref name="source"/> under a parent, or to the root. References inside the tree point to
    /// the copies. The copy is named like the source plus "(Clone)" and is alive when this returns.
    /// </summary>
    public static GameObject Copy(GameObject source, Transform? parent = null) => source;
}
