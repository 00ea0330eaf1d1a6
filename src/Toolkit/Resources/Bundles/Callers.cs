using System;
using System.Runtime.ExceptionServices;
using Brimhold.Engine;

namespace Brimhold.Toolkit.Resources;

/// <summary>
/// Answers everybody who waits for the same thing. A caller that fails doesn't keep the others from their answer; its failure
/// goes on to whoever brought the answer about.
/// </summary>
internal static class Callers
{
    /// <param name="call">Static, so that an answer costs no memory.</param>
    public static void Answer<TCaller, TResult>(TCaller? callers, TResult result, Action<TCaller, TResult> call) where TCaller : Delegate
    {
        if (callers is null)
            return;
        if (callers.HasSingleTarget)
        {
            call(callers, result);
            return;
        }
        ExceptionDispatchInfo? failure = null;
        foreach (var caller in Delegate.EnumerateInvocationList(callers))
        {
            try
            {
                call(caller, result);
            }
            catch (Exception e)
            {
                Keep(ref failure, e);
            }
        }
        failure?.Throw();
    }

    public static void Answer(LoadABCompleteNotifier? callers, AssetBundleInfo? info) => Answer(callers, info, static (caller, i) => caller(i));

    public static void Answer<T>(Action<T>? callers, T result) => Answer(callers, result, static (caller, r) => caller(r));

    /// <summary>The first failure is thrown in the end; others are logged.</summary>
    public static void Keep(ref ExceptionDispatchInfo? failure, Exception e)
    {
        if (failure is null)
            failure = ExceptionDispatchInfo.Capture(e);
        else
            EngineLog.Exception(e, "answering for a bundle");
    }

    /// <summary>Adds a caller; one that is there already moves to the end.</summary>
    public static LoadABCompleteNotifier? Join(LoadABCompleteNotifier? callers, LoadABCompleteNotifier? added) => callers - added + added;
}
