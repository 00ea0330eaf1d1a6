using System;
using Brimhold.Engine;

namespace Quarn.Runtime;

/// <summary>
/// One game, from the launch screen to the return there or to the end of the program. Process-wide state that must not reach the next
/// game says beside its field how it ends: <c>static Markers() => GameSession.Ended += Clear;</c>. Singletons need not, they are
/// destroyed after both events. Main thread only.
/// </summary>
public static class GameSession
{
    /// <summary>Scripts and services still run: connections are closed here, and what was borrowed is given back.</summary>
    public static event Action? Ending;

    /// <summary>Scripts and services have ended: what they left behind is forgotten here.</summary>
    public static event Action? Ended;

    /// <param name="endServices">Ends scripts and services; null when none run.</param>
    public static void End(Action? endServices = null)
    {
        Raise(Ending);
        Try(endServices);
        Raise(Ended);
    }

    /// <summary>For a step that ends something: its failure is logged, and must not keep what comes after it from ending.</summary>
    public static void Try(Action? step)
    {
        try
        {
            step?.Invoke();
        }
        catch (Exception e)
        {
            EngineLog.Exception(e, $"ending {(step!.Target?.GetType() ?? step.Method.DeclaringType)?.Name}'s part of the game");
        }
    }

    /// <summary>Who came last goes first, since it may lean on the others.</summary>
    private static void Raise(Action? ends)
    {
        var all = ends?.GetInvocationList() ?? [];
        for (var i = all.Length - 1; i >= 0; i--)
            Try((Action)all[i]);
    }
}
