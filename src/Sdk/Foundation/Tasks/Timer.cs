using System.Collections;
using Brimhold.Engine;

namespace ORN.Base.Foundation.Scheduler;

/// <summary>
/// Runs a task at once and then again after each period in seconds of game time, until it is cancelled or the task throws.
/// It can be scheduled once.
/// </summary>
public sealed class Timer(ITaskManager taskManager) : ITimer
{
    private ITimerTask? task;
    private int period;
    private bool isScheduled, isCancelled;

    public void Schedule(ITimerTask task, int period)
    {
        if (isScheduled)
            return;
        (this.task, this.period, isScheduled) = (task, period, true);
        task.Run();
        taskManager.AddRunnable(() => taskManager.StartCoroutine(Repeat()));
    }

    public void Cancel() => isCancelled = true;

    private IEnumerator Repeat()
    {
        var wait = new WaitSeconds(period);
        while (true)
        {
            yield return wait;
            if (isCancelled)
                yield break;
            task!.Run();
        }
    }
}
