using System.Collections.Generic;
using System.Diagnostics;
using Brimhold.Formats.Bundles;

namespace Brimhold.Engine;

/// <summary>Builds the object trees of scenes out of the open bundles. The trees are unborn: the scene manager brings them to life.</summary>
public static class SceneSource
{
    public static bool Has(string name)
    {
        BuiltIn.Open();
        return Assets.FindScene(name) is not null;
    }

    /// <returns>The root objects in their stored order; null when no open bundle has the scene.</returns>
    public static List<GameObject>? Build(string name) => Begin(name)?.Finish();

    /// <summary>The same in steps, so that a large scene costs no long frame. null when no open bundle has the scene.</summary>
    public static SceneBuild? Begin(string name)
    {
        BuiltIn.Open();
        return Assets.FindScene(name) is { } slot ? new SceneBuild(slot) : null;
    }
}

/// <summary>A scene under construction. Its data and all that it uses are read in the background first.</summary>
public sealed class SceneBuild
{
    private readonly AssetSlot slot;
    private readonly Preparation preparation;
    private TreeBuilder? tree;
    private bool failed;

    internal SceneBuild(AssetSlot slot)
    {
        this.slot = slot;
        slot.Bundle.Shapes.ReadAhead();
        preparation = new Preparation([slot]);
    }

    public float Progress => failed ? 1 : tree is null ? preparation.Progress / 2 : (1 + tree.Progress) / 2;

    /// <summary>Complete once <see cref="Step"/> has answered true.</summary>
    public List<GameObject> Roots => tree?.Roots ?? [];

    /// <summary>Works for about the given time.</summary>
    /// <returns>true when the scene is complete.</returns>
    public bool Step(double milliseconds)
    {
        if (tree is null && !failed && !preparation.All.IsCompleted)
            return false;
        return Work(Stopwatch.GetTimestamp() + (long)(milliseconds / 1000 * Stopwatch.Frequency));
    }

    /// <summary>The scene isn't wanted any more.</summary>
    internal void Abandon() => preparation.Finish();

    internal List<GameObject> Finish()
    {
        preparation.All.Wait();
        Work(long.MaxValue);
        return Roots;
    }

    /// <summary>A damaged scene comes with what could be read of it.</summary>
    private bool Work(long end)
    {
        if (failed)
            return true;
        try
        {
            tree ??= new TreeBuilder(slot.TakeData(), slot.Reader());
            if (!tree.Step(end))
                return false;
            preparation.Finish();
            return true;
        }
        catch (DamagedBundleException e)
        {
            EngineLog.Error($"The scene {slot} is damaged: {e.Message}");
            return failed = true;
        }
    }
}
