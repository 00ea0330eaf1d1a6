using System.Collections;
using Brimhold.Engine;

namespace Plateform;

/// <summary>A piece of work for the main thread.</summary>
public delegate void Runnable();

public class TimerTask
{
    /// <summary>Seconds of real time since the program's start.</summary>
    public float nextExecutionTime;

    /// <summary>True once it has run.</summary>
    public bool isScheduled;
    public Runnable? runnable;
}

/// <summary>Does work of the game's platform code later on the main thread.</summary>
public interface ITaskManager
{
    /// <summary>Open to all threads.</summary>
    void AddRunnable(Runnable runnable);

    /// <param name="delaySeconds">Of real time.</param>
    void AddTimerTask(Runnable runnable, float delaySeconds);

    Routine StartCoroutine(IEnumerator routine);
}

public interface ITimerTask
{
    void Run();
}

/// <summary>Runs a task at once and again after each period of game time, until it is cancelled. It can be scheduled once.</summary>
public class Timer(ITaskManager taskManager)
{
    private ITimerTask? scheduleTask;
    private int period;
    private bool isScheduling, isCanceled;

    /// <param name="periodSeconds">Between two runs.</param>
    public void Schedule(ITimerTask task, int periodSeconds)
    {
        if (isScheduling)
            return;
        (scheduleTask, period, isScheduling) = (task, periodSeconds, true);
        task.Run();
        taskManager.AddRunnable(() => taskManager.StartCoroutine(Wait()));
    }

    public void Cancel() => isCanceled = true;

    private IEnumerator Wait()
    {
        yield return new WaitSeconds(period);
        if (isCanceled)
            yield break;
        scheduleTask!.Run();
        taskManager.StartCoroutine(Wait());
    }
}
