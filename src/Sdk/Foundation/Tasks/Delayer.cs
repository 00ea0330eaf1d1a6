using System.Collections;
using Brimhold.Engine;

namespace ORN.Base.Foundation.Scheduler;

/// <summary>Runs a task once after a delay in seconds of game time. Once cancelled it never runs one again.</summary>
public sealed class Delayer(ITaskManager taskManager) : IDelayer
{
    private IDelayerTask? task;
    private int delay;
    private bool isScheduled, isCancelled;

    /// <summary>Ignored while a task is waiting.</summary>
    public void Schedule(IDelayerTask task, int delay)
    {
        if (isScheduled)
            return;
        (this.task, this.delay, isScheduled) = (task, delay, true);
        taskManager.AddRunnable(() => taskManager.StartCoroutine(Wait()));
    }

    public void Cancel() => isCancelled = true;

    private IEnumerator Wait()
    {
        yield return new WaitSeconds(delay);
        if (!isCancelled)
            task!.Run();
        isScheduled = false;
    }
}
