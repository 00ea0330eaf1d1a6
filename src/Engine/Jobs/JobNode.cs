using System;
using System.Collections.Generic;
using System.Threading;

namespace Brimhold.Engine;

/// <summary>
/// One scheduled job: it waits for those before it, hands its batches to whoever comes for work, and tells those after it.
/// Nodes are used again; the number of the run tells an old handle from a new one.
/// </summary>
internal abstract class JobNode : IThreadPoolWorkItem
{
    private readonly List<JobHandle> before = [];
    private readonly List<JobNode> followers = [];
    private int run = 1;
    private int waitingFor;     // unfinished jobs before this one, and the scheduling itself
    private int batches, nextBatch, batchesLeft;
    private int users;          // the run itself, work items in the pool, waiting threads: the node rests when all have left
    private bool workDone, failed;

    public bool HasEnded(int asked) => Volatile.Read(ref run) != asked;

    private bool HasWorked(int asked)
    {
        lock (this)
            return run != asked || workDone;
    }

    public JobHandle Begin(int count, ReadOnlySpan<JobHandle> after)
    {
        JobHandle handle;
        lock (this)
        {
            (waitingFor, users, batches, nextBatch, batchesLeft) = (1, 1, count, 0, count);
            workDone = failed = false;
            handle = new JobHandle(this, run);
        }
        foreach (var earlier in after)
        {
            if (earlier.IsCompleted)
                continue;
            lock (this)
                before.Add(earlier);
            Interlocked.Increment(ref waitingFor);
            if (!earlier.node!.AddFollower(earlier.run, this))
                Interlocked.Decrement(ref waitingFor);
        }
        OneLessToWaitFor();
        return handle;
    }

    /// <returns>false when the work of that run is done already</returns>
    private bool AddFollower(int asked, JobNode follower)
    {
        lock (this)
        {
            if (run != asked || workDone)
                return false;
            followers.Add(follower);
            return true;
        }
    }

    private void OneLessToWaitFor()
    {
        // Once it waits for nothing, somebody may complete the whole run at once; the node must not rest before this is done with it.
        Interlocked.Increment(ref users);
        if (Interlocked.Decrement(ref waitingFor) == 0)
            Start();
        Leave();
    }

    private void Start()
    {
        if (batches == 0)
        {
            EndWork();
            return;
        }
        var helpers = Math.Min(batches, Environment.ProcessorCount);
        Interlocked.Add(ref users, helpers);
        for (var i = 0; i < helpers; i++)
            ThreadPool.UnsafeQueueUserWorkItem(this, false);
    }

    void IThreadPoolWorkItem.Execute()
    {
        Work();
        Leave();
    }

    private void Work()
    {
        while (true)
        {
            var batch = Interlocked.Increment(ref nextBatch) - 1;
            if (batch >= batches)
                return;
            try
            {
                Run(batch);
            }
            catch (Exception e)
            {
                if (!Interlocked.Exchange(ref failed, true))
                    EngineLog.Exception(e, $"the job {Name}");
            }
            if (Interlocked.Decrement(ref batchesLeft) == 0)
                EndWork();
        }
    }

    private void EndWork()
    {
        var more = AfterWork();
        lock (this)
        {
            workDone = true;
            before.Clear();
            if (!more)
                run++;
            Monitor.PulseAll(this);
        }
        // Nobody joins the list any more, and the run still counts as a user.
        foreach (var follower in followers)
            follower.OneLessToWaitFor();
        followers.Clear();
        if (!more)
            Leave();
        else
            FinishLater();
    }

    /// <summary>For jobs with an end on the main thread.</summary>
    protected void EndRun()
    {
        lock (this)
            run++;
        Leave();
    }

    public void Complete(int asked)
    {
        for (var joined = false; !joined;)
        {
            JobHandle earlier = default;
            lock (this)
            {
                if (run != asked)
                    return;
                joined = Volatile.Read(ref waitingFor) == 0;
                if (joined)
                    Interlocked.Increment(ref users);
                else
                    earlier = before.Find(static h => !h.node!.HasWorked(h.run));
            }
            if (earlier.node != null)
                earlier.Complete();
            else if (!joined)
                Thread.Yield();
        }
        Work();
        lock (this)
        {
            while (run == asked && !workDone)
                Monitor.Wait(this);
        }
        if (MainThread.IsCurrent)
            FinishNow();
        Leave();
    }

    private void Leave()
    {
        if (Interlocked.Decrement(ref users) == 0)
            Rest();
    }

    protected abstract string Name { get; }

    protected abstract void Run(int batch);

    /// <summary>Runs once after the last batch.</summary>
    /// <returns>true when the main thread has to finish the run</returns>
    protected virtual bool AfterWork() => false;

    protected virtual void FinishLater()
    {
    }

    /// <summary>On the main thread; there may be nothing left to do.</summary>
    protected virtual void FinishNow()
    {
    }

    /// <summary>Nobody uses the node any more: forgets its job and goes back for the next one.</summary>
    protected abstract void Rest();
}

/// <summary>The resting nodes of one kind.</summary>
internal static class JobPool<T> where T : JobNode, new()
{
    private static readonly Stack<T> resting = [];

    public static T Take()
    {
        lock (resting)
            return resting.TryPop(out var node) ? node : new T();
    }

    public static void Return(T node)
    {
        lock (resting)
            resting.Push(node);
    }
}

internal sealed class JobGroup : JobNode
{
    public static JobGroup Take() => JobPool<JobGroup>.Take();

    protected override string Name => "group";

    protected override void Run(int batch)
    {
    }

    protected override void Rest() => JobPool<JobGroup>.Return(this);
}

internal sealed class SingleJob<T> : JobNode where T : struct, IJob
{
    public T Job;

    protected override string Name => typeof(T).Name;

    protected override void Run(int batch) => Job.Execute();

    protected override void Rest()
    {
        Job = default;
        JobPool<SingleJob<T>>.Return(this);
    }
}

internal sealed class ParallelJob<T> : JobNode where T : struct, IParallelJob
{
    public T Job;
    public int Count, Batch;

    protected override string Name => typeof(T).Name;

    protected override void Run(int batch)
    {
        var own = Job;    // so that threads don't meet in the job's own fields
        var end = Math.Min(Count, (batch + 1) * Batch);
        for (var i = batch * Batch; i < end; i++)
            own.Execute(i);
    }

    protected override void Rest()
    {
        Job = default;
        JobPool<ParallelJob<T>>.Return(this);
    }
}
