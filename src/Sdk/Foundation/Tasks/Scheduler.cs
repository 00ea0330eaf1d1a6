using System.Collections;
using Brimhold.Engine;

namespace ORN.Base.Foundation.Scheduler;

/// <summary>A piece of work for the main thread. Two are equal when they call the same operation of the same object.</summary>
public delegate void Runnable();

/// <summary>Does work later on the main thread.</summary>
public interface ITaskManager
{
    /// <summary>Open to all threads. Runnables run in the order of adding, in later frames.</summary>
    void AddRunnable(Runnable runnable);

    /// <param name="delay">Seconds of real time.</param>
    void AddTimerTask(Runnable runnable, float delay);

    /// <summary>Keeps a waiting timer task, or a queued runnable, from running.</summary>
    void RemoveTimerTask(Runnable runnable);

    Routine StartCoroutine(IEnumerator routine);

    void StopCoroutine(Routine? routine);
}

public sealed class TimerTask
{
    /// <summary>Seconds of real time since the program's start.</summary>
    public float NextExecutionTime { get; set; }

    /// <summary>True once it has run.</summary>
    public bool IsScheduled { get; set; }

    public Runnable? Runnable { get; set; }
}

public interface IDelayerTask
{
    void Run();
}

public interface ITimerTask
{
    void Run();
}

public interface IDelayer
{
    void Schedule(IDelayerTask task, int delay);
    void Cancel();
}

public interface ITimer
{
    void Schedule(ITimerTask task, int period);
    void Cancel();
}
