using System.Collections;
using System.Collections.Generic;
using System.Threading;
using Brimhold.Engine;
using ORN.Base.Foundation.Scheduler;
using ORN.Base.Foundation.UI.Framework;
using ORN.Foundation.Log;

namespace ORN.Core.Components.Engine;

/// <summary>Where the SDK starts its routines.</summary>
public interface IMBehaviour
{
    Routine MBStartCoroutine(IEnumerator routine);
    GameObject MBGameObject();
}

/// <summary>
/// Runs the SDK's work on the main thread: one runnable in a frame, and one look at one timer task in a fixed step, so that a burst
/// of answers never costs a frame. Adding and removing are open to all threads.
/// </summary>
public class ORNMonoBehaviour : ORNBaseBehaviour, ITaskManager, IMBehaviour
{
    private const string TAG = "ORNMonoBehaviour";

    private sealed record Entry(TimerTask Task)
    {
        public bool IsRemoved;
    }

    private readonly Lock gate = new();
    private readonly Queue<Entry> runnables = [];
    private readonly Queue<Entry> timerTasks = [];

    public virtual void AddRunnable(Runnable runnable)
    {
        int before;
        lock (gate)
        {
            before = runnables.Count;
            runnables.Enqueue(new Entry(new TimerTask { Runnable = runnable }));
        }
        UniformLogger.Debug(TAG, $"AddRunnable : {before}");
    }

    public virtual void AddTimerTask(Runnable runnable, float delay)
    {
        UniformLogger.Debug(TAG, "addTimerTask");
        var task = new TimerTask { Runnable = runnable, NextExecutionTime = (float)Time.RealTime + delay };
        lock (gate)
            timerTasks.Enqueue(new Entry(task));
    }

    /// <summary>Keeps one waiting timer task, or else one queued runnable, from running. What doesn't wait is not affected, also later.</summary>
    public virtual void RemoveTimerTask(Runnable runnable)
    {
        lock (gate)
            _ = Remove(timerTasks, runnable) || Remove(runnables, runnable);
    }

    /// <summary>The same, beginning with the runnables.</summary>
    public virtual void RemoveRunnable(Runnable runnable)
    {
        lock (gate)
            _ = Remove(runnables, runnable) || Remove(timerTasks, runnable);
    }

    public void ClearRunnables()
    {
        UniformLogger.Debug(TAG, "ClearRunnables");
        lock (gate)
            runnables.Clear();
    }

    public void ClearTimerTask()
    {
        UniformLogger.Debug(TAG, "ClearTimerTask");
        lock (gate)
            timerTasks.Clear();
    }

    public virtual Routine StartCoroutine(IEnumerator routine) => StartRoutine(routine);
    public virtual void StopCoroutine(Routine? routine) => StopRoutine(routine);
    public virtual Routine MBStartCoroutine(IEnumerator routine) => StartRoutine(routine);
    public virtual GameObject MBGameObject() => GameObject;

    protected override void Start() => UniformLogger.Debug(TAG, "ORNMonoBehaviour Start");

    protected override void Update()
    {
        // A game whose time stands still has no fixed steps, but timer tasks count real time: requests wait for their next attempt.
        if (Time.Scale == 0)
            FixedUpdate();
        RunNext();
    }

    /// <returns>false when nothing was queued</returns>
    protected bool RunNext()
    {
        Runnable? runnable;
        lock (gate)
        {
            if (!runnables.TryDequeue(out var next))
                return false;
            runnable = next.IsRemoved ? null : next.Task.Runnable;
        }
        // Outside the lock, because it may well queue further work.
        UniformLogger.Debug(TAG, runnable == null ? "RemoveRunnable" : "dequeue?.Invoke()");
        runnable?.Invoke();
        return true;
    }

    protected override void FixedUpdate()
    {
        TimerTask task;
        lock (gate)
        {
            if (!timerTasks.TryDequeue(out var next))
                return;
            if (next.IsRemoved)
            {
                UniformLogger.Debug(TAG, "RemoveTimerTask");
                return;
            }
            task = next.Task;
            if (task.NextExecutionTime >= (float)Time.RealTime)
            {
                timerTasks.Enqueue(next);
                return;
            }
            task.IsScheduled = true;
        }
        task.Runnable?.Invoke();
    }

    private static bool Remove(Queue<Entry> queue, Runnable runnable)
    {
        foreach (var entry in queue)
        {
            if (entry.IsRemoved || entry.Task.Runnable != runnable)
                continue;
            return entry.IsRemoved = true;
        }
        return false;
    }
}
