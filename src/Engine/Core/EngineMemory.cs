using System;

namespace Brimhold.Engine;

/// <summary>Tells when memory runs low, and frees what nobody uses.</summary>
public static class EngineMemory
{
    /// <summary>Raised on the main thread, for the life of the process.</summary>
    public static event Action? Low;

    /// <summary>A desktop has no such warning of its own, so it is raised by hand.</summary>
    public static void RaiseLow() => Low?.Invoke();

    /// <summary>Unloads the assets that nothing refers to, before the call returns.</summary>
    public static Operation UnloadUnused()
    {
        Assets.UnloadUnused();
        var done = new Unloading();
        done.Finish();
        return done;
    }

    private sealed class Unloading : Operation;
}
