using System;
using System.Collections.Generic;
using System.Threading;
using Brimhold.Engine;

namespace Quarn.Modular.Job;

/// <summary>
/// Runs work off the main thread, in four job lanes and four thread lanes, and brings results back: queued actions and the
/// completions of all tasks run on the main thread, once per frame.
/// </summary>
public abstract class AJobSystem : UpdateModule
{
    protected const int LaneCount = 4;
    private const int JobKind = 0;
    private const int ThreadKind = 1;

    private static AJobSystem? ms_pJobSystem;

    private bool m_bActiveJob;

    // No lanes while the system is not started.
    private Lane<ThreadTask>[] m_vThreadAsyncJobs = [];
    private int[] m_arrThreadLocks = [];
    private ushort m_nThreadGuid;
    private Lane<JobTask>[] m_vAsyncJobs = [];
    private int[] m_arrJobLocks = [];
    private ushort m_nJobGuid;

    // Filled from any thread and taken out under their locks; the "current" lists belong to the main thread.
    private readonly Lock actionLock = new();
    private List<NoDelayedQueueItem> m_vActions = new(2);
    private List<NoDelayedQueueItem> m_vCurrentActions = new(2);
    private readonly List<DelayedQueueItem> m_vDelayed = [];
    private readonly List<DelayedQueueItem> m_vCurrentDelayed = [];

    /// <summary>The running job system, from its initialisation to its disposal.</summary>
    public static AJobSystem? jobSystem => ms_pJobSystem;

    /// <summary>Suspends or resumes queued actions, job lanes and the adding of tasks. Pool threads that are already at work go on.</summary>
    public void Active(bool bActive) => m_bActiveJob = bActive;

    /// <summary>Puts a task on its lane. One that waits there already is not added twice; one that is just ending runs again.</summary>
    /// <returns>The task's id, or -1 when the system is not active or has no such lane.</returns>
    public int AddJob(IJobUpdate pJob, IJobTakeData? takeData)
    {
        var index = pJob.GetJob();
        if (!m_bActiveJob || LaneAt(m_vAsyncJobs, index) is not { } lane)
            return -1;
        var guid = lane.AddAgain(pJob, out _);
        if (guid >= 0)
            return guid;
        guid = NewGuid(lane, JobKind, index, ref m_nJobGuid);
        lane.Add(new JobTask(pJob, guid));
        OnAddJob(index, takeData);
        return guid;
    }

    /// <inheritdoc cref="AddJob"/>
    /// <param name="millSleep">
    /// How long the lane's worker rests between two passes, unless a task is added; the task that starts the worker decides.
    /// </param>
    public int AddThread(IThread pJob, int millSleep, IJobTakeData? takeData)
    {
        var index = pJob.GetThread();
        if (!m_bActiveJob || LaneAt(m_vThreadAsyncJobs, index) is not { } lane)
            return -1;
        var guid = lane.AddAgain(pJob, out var isRunning);
        if (guid >= 0 && !isRunning)
            return guid;
        if (guid < 0)
        {
            guid = NewGuid(lane, ThreadKind, index, ref m_nThreadGuid);
            lane.Add(new ThreadTask(pJob, guid));
        }
        try
        {
            OnAddThread(index, millSleep, takeData);
        }
        catch (Exception e)
        {
            EngineLog.Warn($"Thread lane {index} has no worker for the task {pJob.GetType().FullName} yet: {e.Message}");
        }
        return guid;
    }

    public void RemoveJob(IJobUpdate pJob) => LaneAt(m_vAsyncJobs, pJob.GetJob())?.Remove(t => ReferenceEquals(t.job, pJob));

    public void RemoveJob(int guid)
    {
        GetJobIndex(guid, out var type, out var lane, out _);
        if (type == JobKind)
            LaneAt(m_vAsyncJobs, lane)?.Remove(t => t.guid == guid);
    }

    public void RemoveThread(IThread pJob) => LaneAt(m_vThreadAsyncJobs, pJob.GetThread())?.Remove(t => ReferenceEquals(t.job, pJob));

    public void RemoveThread(int guid)
    {
        GetJobIndex(guid, out var type, out var lane, out _);
        if (type == ThreadKind)
            LaneAt(m_vThreadAsyncJobs, lane)?.Remove(t => t.guid == guid);
    }

    /// <summary>Removes a task of either kind; 0 stands for no task. A task that has just finished still completes.</summary>
    public void AbortJob(int guid)
    {
        if (guid == 0)
            return;
        RemoveThread(guid);
        RemoveJob(guid);
    }

    public void QueueOnMainThread(Action action) => QueueOnMainThread(action, 0);

    /// <param name="at">Runs on the main thread in its next update.</param>
    /// <param name="time">Seconds of game time to wait first.</param>
    public void QueueOnMainThread(Action at, float time) => Queue(new NoDelayedQueueItem(null, at, null), time);

    public void QueueOnMainThread(Action<IJobTakeData?> taction, IJobTakeData? tparam) => QueueOnMainThread(taction, tparam, 0);

    /// <inheritdoc cref="QueueOnMainThread(Action, float)"/>
    public void QueueOnMainThread(Action<IJobTakeData?> taction, IJobTakeData? tparam, float time) =>
        Queue(new NoDelayedQueueItem(taction, null, tparam), time);

    /// <summary>Updates every task of a job lane once, on the calling thread.</summary>
    /// <returns>Whether the lane still holds tasks.</returns>
    public bool DoJobUpdate(int job, float fFrameTime, IJobTakeData? takeData) => RunPass(m_vAsyncJobs, job, fFrameTime, takeData);

    /// <inheritdoc cref="DoJobUpdate"/>
    public bool DoThreadUpdate(int job, float fFrameTime, IJobTakeData? takeData) => RunPass(m_vThreadAsyncJobs, job, fFrameTime, takeData);

    public void LockJob(int job) => Interlocked.Increment(ref m_arrJobLocks[job]);

    public void UnLockJob(int job) => Interlocked.Decrement(ref m_arrJobLocks[job]);

    public void LockThreadJob(int job) => Interlocked.Increment(ref m_arrThreadLocks[job]);

    public void UnLockThreadJob(int job) => Interlocked.Decrement(ref m_arrThreadLocks[job]);

    /// <summary>Game time in milliseconds.</summary>
    public int GetRuntime() => (int)(Time.GameTime * 1000);

    /// <summary>The kind in bits 24 to 31, the lane in bits 16 to 23, a running number below.</summary>
    public static int BuildGuid(int type, int job, int index) => type << 24 | job << 16 | index;

    public static void GetJobIndex(int guid, out int type, out int job, out int index)
    {
        type = guid >>> 24;
        job = guid >> 16 & 0xFF;
        index = guid & 0xFFFF;
    }

    protected override void OnInit()
    {
        ms_pJobSystem = this;
        m_bActiveJob = false;
        m_nJobGuid = 0;
        m_nThreadGuid = 0;
    }

    protected override void OnDispose() => ms_pJobSystem = null;

    protected override void OnStart()
    {
        m_arrJobLocks = new int[LaneCount];
        m_arrThreadLocks = new int[LaneCount];
        m_vAsyncJobs = NewLanes<JobTask>();
        m_vThreadAsyncJobs = NewLanes<ThreadTask>();
        m_bActiveJob = true;
    }

    protected override void OnEnd()
    {
        m_bActiveJob = false;
        var jobs = m_vAsyncJobs;
        var threads = m_vThreadAsyncJobs;
        m_vAsyncJobs = [];
        m_vThreadAsyncJobs = [];
        foreach (var lane in jobs)
            lane.Clear();
        foreach (var lane in threads)
            lane.Clear();
        m_nJobGuid = 0;
        m_nThreadGuid = 0;
        lock (actionLock)
        {
            m_vActions.Clear();
            m_vDelayed.Clear();
        }
        m_vCurrentActions.Clear();
        m_vCurrentDelayed.Clear();
    }

    protected override void OnUpdate(float fFrame)
    {
        if (!m_bActiveJob)
            return;
        RunActions();
        RunDelayed();
        InnerUpdate(fFrame);
    }

    /// <summary>The end of every update: gives waiting tasks their next pass.</summary>
    protected abstract void InnerUpdate(float fFrame);

    protected abstract void OnAddJob(int job, IJobTakeData? userData);

    protected abstract void OnAddThread(int job, int millSleep, IJobTakeData? userData);

    protected bool HasJobs(int job) => LaneAt(m_vAsyncJobs, job) is { IsEmpty: false };

    protected bool HasThreads(int job) => LaneAt(m_vThreadAsyncJobs, job) is { IsEmpty: false };

    private static Lane<TTask>[] NewLanes<TTask>() where TTask : struct, ILaneTask
    {
        var lanes = new Lane<TTask>[LaneCount];
        for (var i = 0; i < lanes.Length; i++)
            lanes[i] = new Lane<TTask>();
        return lanes;
    }

    /// <summary>The numbers begin anew after 65,536 tasks. One that is still at work keeps its own, or it would be removed in another's place.</summary>
    private static int NewGuid<TTask>(Lane<TTask> lane, int type, int job, ref ushort last) where TTask : struct, ILaneTask
    {
        int guid;
        do
            guid = BuildGuid(type, job, ++last);
        while (guid == 0 || lane.Has(guid));
        return guid;
    }

    private static Lane<TTask>? LaneAt<TTask>(Lane<TTask>[] lanes, int index) where TTask : struct, ILaneTask =>
        (uint)index < (uint)lanes.Length ? lanes[index] : null;

    private bool RunPass<TTask>(Lane<TTask>[] lanes, int index, float fFrameTime, IJobTakeData? takeData) where TTask : struct, ILaneTask =>
        LaneAt(lanes, index)?.RunPass(fFrameTime, takeData, t => QueueOnMainThread(t.Completion, takeData, 0)) ?? false;

    private void Queue(NoDelayedQueueItem item, float time)
    {
        lock (actionLock)
        {
            if (time == 0)
                m_vActions.Add(item);
            else
                m_vDelayed.Add(new DelayedQueueItem((int)(time * 1000) + GetRuntime(), item));
        }
    }

    /// <summary>What an action queues itself waits for the next update.</summary>
    private void RunActions()
    {
        lock (actionLock)
            (m_vActions, m_vCurrentActions) = (m_vCurrentActions, m_vActions);
        // By index, because an action may end the system and so empty the list.
        for (var i = 0; i < m_vCurrentActions.Count; i++)
            m_vCurrentActions[i].Run();
        m_vCurrentActions.Clear();
    }

    private void RunDelayed()
    {
        lock (actionLock)
        {
            if (m_vDelayed.Count == 0)
                return;
            var now = GetRuntime();
            var waiting = 0;
            for (var i = 0; i < m_vDelayed.Count; i++)
            {
                if (m_vDelayed[i].Time <= now)
                    m_vCurrentDelayed.Add(m_vDelayed[i]);
                else
                    m_vDelayed[waiting++] = m_vDelayed[i];
            }
            m_vDelayed.RemoveRange(waiting, m_vDelayed.Count - waiting);
        }
        for (var i = 0; i < m_vCurrentDelayed.Count; i++)
            m_vCurrentDelayed[i].Item.Run();
        m_vCurrentDelayed.Clear();
    }

    /// <summary>An action for the main thread: one of the two callbacks is set.</summary>
    private readonly record struct NoDelayedQueueItem(Action<IJobTakeData?>? action, Action? action_0, IJobTakeData? param)
    {
        /// <summary>A failing action is logged; the others must still run, or their completions would be lost.</summary>
        public void Run()
        {
            try
            {
                action_0?.Invoke();
                action?.Invoke(param);
            }
            catch (Exception e)
            {
                EngineLog.Exception(e, "running an action queued for the main thread");
            }
        }
    }

    /// <param name="Time">When it is due, in milliseconds of game time.</param>
    private readonly record struct DelayedQueueItem(int Time, NoDelayedQueueItem Item);
}
