using System;
using System.Collections;
using System.Collections.Generic;

namespace Brimhold.Engine;

/// <summary>Waits for scaled seconds. Holds no elapsed time, so one object can be shared.</summary>
public sealed class WaitSeconds(float seconds)
{
    public float Seconds { get; } = seconds;
}

/// <summary>Waits until the frame's picture has been drawn.</summary>
public sealed class WaitFrameEnd
{
    public static readonly WaitFrameEnd Shared = new();
}

/// <summary>A wait of one's own, asked once per frame.</summary>
public abstract class CustomWait
{
    public abstract bool keepWaiting { get; }
}

/// <summary>Steps that run over several frames. It ends by itself, by <see cref="Stop"/> or with its component.</summary>
public sealed class Routine
{
    private readonly Behaviour owner;
    private IEnumerator? steps;
    private object? waitingFor;
    private Routine? nested;
    private double due;
    private int steppedFrame = -1;
    private bool running;

    internal Routine(Behaviour owner, IEnumerator steps)
    {
        this.owner = owner;
        this.steps = steps;
    }

    public bool IsDone => steps is null;

    /// <summary>
    /// Disposes the steps, so their finally blocks run; from within its own step, right after that step. Nested steps end first,
    /// but a routine that was started by itself and is only waited for goes on.
    /// </summary>
    public void Stop()
    {
        if (steps is null)
            return;
        var ended = steps;
        steps = null;
        waitingFor = null;
        nested?.Stop();
        if (!running)
            Dispose(ended);
    }

    /// <returns>false when the routine has ended.</returns>
    internal bool Step(bool frameEnd)
    {
        // Started by one of its component's last calls, after the others had been ended.
        if (owner.destroyed)
            Stop();
        if (steps is null)
            return false;
        if (running || IsWaiting(frameEnd))
            return true;
        var current = steps;
        var more = false;
        running = true;
        steppedFrame = Time.FrameCount;
        try
        {
            more = current.MoveNext();
        }
        catch (Exception e)
        {
            EngineLog.Exception(e, $"a routine of {owner}");
        }
        running = false;
        if (steps is null || !more)
        {
            steps = null;
            Dispose(current);
            return false;
        }
        Wait(current.Current);
        return true;
    }

    private void Wait(object? wish)
    {
        waitingFor = wish;
        switch (wish)
        {
            case WaitSeconds seconds:
                due = Time.GameTime + seconds.Seconds;
                break;
            case IEnumerator more:
                waitingFor = nested = RoutineRunner.Start(owner, more);
                // Its first step may have ended this routine.
                if (steps is null)
                    nested.Stop();
                break;
        }
    }

    private bool IsWaiting(bool frameEnd)
    {
        // At the frame's end only those go on that wait for just that; all others take one step in a frame.
        if (frameEnd || waitingFor is WaitFrameEnd)
            return !frameEnd || waitingFor is not WaitFrameEnd;
        if (steppedFrame == Time.FrameCount)
            return true;
        return waitingFor switch
        {
            null => false,
            WaitSeconds => Time.GameTime < due,
            Operation operation => !operation.IsDone,
            Routine routine => !routine.IsDone,
            CustomWait custom => Asks(custom),
            _ => false,
        };
    }

    private bool Asks(CustomWait custom)
    {
        try
        {
            return custom.keepWaiting;
        }
        catch (Exception e)
        {
            EngineLog.Exception(e, $"a wait of {owner}");
            return false;
        }
    }

    private void Dispose(IEnumerator ended)
    {
        try
        {
            (ended as IDisposable)?.Dispose();
        }
        catch (Exception e)
        {
            EngineLog.Exception(e, $"ending a routine of {owner}");
        }
    }
}

internal sealed class RoutineList
{
    private readonly List<Routine> routines = [];

    public void Add(Routine routine)
    {
        routines.RemoveAll(static r => r.IsDone);
        routines.Add(routine);
    }

    /// <summary>A new one that a finally block starts meanwhile goes on.</summary>
    public void StopAll()
    {
        Routine[] ended = [.. routines];
        routines.Clear();
        for (var i = ended.Length - 1; i >= 0; i--)
            ended[i].Stop();
    }
}

internal static class RoutineRunner
{
    private static readonly List<Routine> active = [];

    public static Routine Start(Behaviour owner, IEnumerator steps)
    {
        var routine = new Routine(owner, steps);
        // Joins before its first step, so that a routine started inside that step comes after it.
        active.Add(routine);
        (owner.routines ??= new RoutineList()).Add(routine);
        routine.Step(false);
        return routine;
    }

    /// <summary>One step of each routine that is not waiting, in the order of starting.</summary>
    public static void Run(bool frameEnd)
    {
        var count = active.Count;
        for (var i = 0; i < count; i++)
            active[i].Step(frameEnd);
        active.RemoveAll(static r => r.IsDone);
    }

    public static void Reset() => active.Clear();
}
