using System.Threading;
using Brimhold.Engine;

namespace Quarn.Modular.Job;

/// <summary>
/// Gives each job lane that holds tasks one engine job at a time, and each thread lane one pool thread until it is empty.
/// </summary>
public class AsyncJobSystem : AJobSystem
{
    private JobHandle[] m_jobHandles = [];
    private AsyncQueueItem[] m_arrAsyncJobs = [];

    protected override void OnStart()
    {
        base.OnStart();
        m_jobHandles = new JobHandle[LaneCount];
        var workers = new AsyncQueueItem[LaneCount];
        for (var i = 0; i < workers.Length; i++)
            workers[i] = new AsyncQueueItem();
        m_arrAsyncJobs = workers;
    }

    protected override void OnEnd()
    {
        m_arrAsyncJobs = [];
        base.OnEnd();
    }

    protected override void InnerUpdate(float fFrame)
    {
        for (var lane = 0; lane < m_jobHandles.Length; lane++)
        {
            if (m_jobHandles[lane].IsCompleted && HasJobs(lane))
                m_jobHandles[lane] = new JobTask { JobIndex = lane }.Schedule();
        }
    }

    protected override void OnAddJob(int job, IJobTakeData? userData)
    {
    }

    protected override void OnAddThread(int job, int millSleep, IJobTakeData? userData)
    {
        var item = m_arrAsyncJobs[job];
        lock (item)
        {
            if (item.job != -1)
            {
                // Its worker takes the task up in the next pass, which begins at once.
                item.hasNewTask = true;
                Monitor.Pulse(item);
                return;
            }
            item.job = job;
            item.millSecondSleep = millSleep;
            item.userData = userData;
        }
        ThreadPool.UnsafeQueueUserWorkItem(RunActionJob, item, false);
    }

    private void RunActionJob(AsyncQueueItem item)
    {
        while (true)
        {
            var more = DoThreadUpdate(item.job, 0.0333f, item.userData);
            lock (item)
            {
                if (more && item.millSecondSleep > 0 && !item.hasNewTask)
                    Monitor.Wait(item, item.millSecondSleep);
                item.hasNewTask = false;
                // A task that is added from now on finds either this worker at work or its mark gone, and then starts a new one.
                var lanes = m_arrAsyncJobs;
                if (item.job < lanes.Length && ReferenceEquals(lanes[item.job], item) && HasThreads(item.job))
                    continue;
                item.job = -1;
                return;
            }
        }
    }

    /// <summary>One pass over a job lane.</summary>
    private struct JobTask : IJob
    {
        public int JobIndex;

        public readonly void Execute() => jobSystem?.DoJobUpdate(JobIndex, 0.033f, null);
    }

    /// <summary>The worker of a thread lane; its lock guards the mark.</summary>
    private sealed class AsyncQueueItem
    {
        /// <summary>The lane while a worker serves it, else -1.</summary>
        public int job = -1;
        public bool hasNewTask;
        public int millSecondSleep;
        public IJobTakeData? userData;
    }
}
