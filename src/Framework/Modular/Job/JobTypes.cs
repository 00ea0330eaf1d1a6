using System;
using System.Threading;

namespace Quarn.Modular.Job;

/// <summary>Marks the object that a task's owner hands through to its updates and its completion.</summary>
public interface IJobTakeData;

/// <summary>Work in slices on one of the job lanes.</summary>
public interface IJobUpdate
{
    /// <summary>Does one slice on a job thread.</summary>
    /// <returns>true while more work remains.</returns>
    bool OnJobUpdate(float fFrame, IJobTakeData? takeData);

    /// <summary>The lane, 0 to 3; it must not change.</summary>
    int GetJob();

    /// <summary>Runs on the main thread once the work is done.</summary>
    void OnJobComplete(IJobTakeData? takeData);
}

/// <summary>Work in slices on one of the thread lanes, each of which one pool thread serves while it holds tasks.</summary>
public interface IThread
{
    /// <inheritdoc cref="IJobUpdate.OnJobUpdate"/>
    bool OnThreadUpdate(float fFrame, IJobTakeData? takeData);

    /// <inheritdoc cref="IJobUpdate.GetJob"/>
    int GetThread();

    /// <inheritdoc cref="IJobUpdate.OnJobComplete"/>
    void OnThreadComplete(IJobTakeData? takeData);
}

/// <summary>A task as its lane keeps it.</summary>
internal interface ILaneTask
{
    object Owner { get; }
    int Guid { get; }
    bool Update(float fFrame, IJobTakeData? takeData);
    Action<IJobTakeData?> Completion { get; }
}

public readonly struct JobTask(IJobUpdate job, int guid) : ILaneTask
{
    public readonly IJobUpdate job = job;
    public readonly int guid = guid;

    public bool OnJobUpdate(float fFrame, IJobTakeData? takeData) => job.OnJobUpdate(fFrame, takeData);

    object ILaneTask.Owner => job;
    int ILaneTask.Guid => guid;
    bool ILaneTask.Update(float fFrame, IJobTakeData? takeData) => job.OnJobUpdate(fFrame, takeData);
    Action<IJobTakeData?> ILaneTask.Completion => job.OnJobComplete;
}

public readonly struct ThreadTask(IThread job, int guid) : ILaneTask
{
    public readonly IThread job = job;
    public readonly int guid = guid;

    public bool OnThreadUpdate(float fFrame, IJobTakeData? takeData) => job.OnThreadUpdate(fFrame, takeData);

    object ILaneTask.Owner => job;
    int ILaneTask.Guid => guid;
    bool ILaneTask.Update(float fFrame, IJobTakeData? takeData) => job.OnThreadUpdate(fFrame, takeData);
    Action<IJobTakeData?> ILaneTask.Completion => job.OnThreadComplete;
}

/// <summary>A counter that is one higher while the value lives.</summary>
public struct Atomic : IDisposable
{
    private int m_Lock;

    public Atomic(int flag)
    {
        m_Lock = flag;
        Interlocked.Increment(ref m_Lock);
    }

    public void Dispose() => Interlocked.Decrement(ref m_Lock);
}
