/*
 * Carries work from other threads to the thread that called Enter. Post adds to a locked queue,
 * and RunPosted, called by the engine's loop, runs what has gathered. Enter also installs a
 * synchronization context whose Post and Send go through the same queue, so an await begun on the
 * main thread resumes there. Leave drops what is still queued and undoes the registration.
 */
using System;
using System.Collections.Generic;
using System.Threading;

namespace Brimhold.Engine;

/// <summary>The one thread that touches engine objects. Other threads hand their results over with <see cref="Post"/>.</summary>
public static class MainThread
{
    public const string ThreadName = "Brimhold main";

    private static readonly Lock gate = new();
    /// <summary>
    /// Filled under the gate by any thread; RunPosted swaps it with the other list, so both are
    /// reused without new allocations.
    /// </summary>
    private static List<Action> waiting = [];
    private static List<Action> running = [];
    private static int threadId;

    public static bool IsCurrent => Environment.CurrentManagedThreadId == threadId;

    /// <summary>From any thread: runs on the main thread in a later frame, before its updates.</summary>
    public static void Post(Action action)
    {
        lock (gate)
            waiting.Add(action);
    }

    internal static void Enter()
    {
        threadId = Environment.CurrentManagedThreadId;
        if (Thread.CurrentThread.Name is null)
            Thread.CurrentThread.Name = ThreadName;
        SynchronizationContext.SetSynchronizationContext(new EngineSynchronizationContext());
    }

    internal static void RunPosted()
    {
        // Only the swap holds the lock. An action that posts another adds to the other list, so
        // the loop's list doesn't change under it and the new action waits for the next run.
        lock (gate)
            (waiting, running) = (running, waiting);
        foreach (var action in running)
        {
            try
            {
                action();
            }
            catch (Exception e)
            {
                // One failing action is logged and the rest still run.
                EngineLog.Exception(e, "a call handed to the main thread");
            }
        }
        // Must be empty before the next swap, or these actions would run again.
        running.Clear();
    }

    internal static void Leave()
    {
        lock (gate)
            waiting.Clear();
        // No managed thread has the id 0, so IsCurrent is false everywhere from here on.
        threadId = 0;
        SynchronizationContext.SetSynchronizationContext(null);
    }
}

/// <summary>Lets <c>await</c> on the main thread come back to it.</summary>
public sealed class EngineSynchronizationContext : SynchronizationContext
{
    public override void Post(SendOrPostCallback call, object? state) => MainThread.Post(() => call(state));

    public override void Send(SendOrPostCallback call, object? state)
    {
        // Queueing here would block forever: the main thread would wait for a call that only it
        // can run.
        if (MainThread.IsCurrent)
        {
            call(state);
            return;
        }
        using var done = new ManualResetEventSlim();
        Exception? failure = null;
        MainThread.Post(() =>
        {
            try
            {
                call(state);
            }
            catch (Exception e)
            {
                // Kept for the waiting thread, which throws it wrapped, instead of letting
                // RunPosted log it.
                failure = e;
            }
            finally
            {
                done.Set();
            }
        });
        done.Wait();
        if (failure is not null)
            throw new AggregateException(failure);
    }

    public override SynchronizationContext CreateCopy() => this;
}
