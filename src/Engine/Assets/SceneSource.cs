using System.Collections.Generic;

namespace Brimhold.Engine;

/// <summary>Builds the object trees of scenes out of the open bundles. The trees are unborn: the scene manager brings them to life.</summary>
public static class SceneSource
{
    public static bool Has(string name) => false;

    /// <returns>The root objects in their stored order; null when no open bundle has the scene.</returns>
    public static List<GameObject>? Build(string name) => null;

    /// <summary>The same in steps, so that a large scene costs no long frame. null when no open bundle has the scene.</summary>
    public static SceneBuild? Begin(string name) => null;
}

/// <summary>A scene under construction.</summary>
public sealed class SceneBuild
{
    public float Progress => 0;

    /// <summary>Complete once <see cref="Step"/> has answered true.</summary>
    public List<GameObject> Roots { get; } = [];

    /// <summary>Works for about the given time.</summary>
    /// <returns>true when the scene is complete.</returns>
    public bool Step(double milliseconds) => true;
}
