using System;

namespace Brimhold.Engine;

/// <summary>A piece of work for another thread. It touches no engine objects.</summary>
public interface IJob
{
    void Execute();
}

/// <summary>The same work for each of n items, on several threads at a time. Each call writes only what belongs to its item.</summary>
public interface IParallelJob
{
    void Execute(int index);
}

/// <summary>Work for each transform of a list, on copies of their placements. What it changes in one goes back to the transform.</summary>
public interface ITransformJob
{
    void Execute(int index, ref TransformCopy place);
}

/// <summary>
/// A scheduled job. It ends by itself; nobody has to wait for it. The default handle counts as completed.
/// Completing a job may do its work on the calling thread, so a busy pool never holds anybody up.
/// </summary>
public readonly struct JobHandle
{
    internal readonly JobNode? node;
    internal readonly int run;

    internal JobHandle(JobNode node, int run) => (this.node, this.run) = (node, run);

    public bool IsCompleted => node == null || node.HasEnded(run);

    /// <summary>Returns when the job and all that it waits for have ended.</summary>
    public void Complete() => node?.Complete(run);

    /// <returns>a handle that is completed when all of them are</returns>
    public static JobHandle Combine(params ReadOnlySpan<JobHandle> handles) => JobGroup.Take().Begin(0, handles);
}

/// <summary>
/// Runs jobs on the runtime's thread pool. A job is copied when it is scheduled and starts as soon as the jobs before it have ended.
/// A job that fails is logged and counts as completed. Scheduling allocates nothing once a job type has been used.
/// </summary>
public static class Jobs
{
    public static JobHandle Schedule<T>(this T job, params ReadOnlySpan<JobHandle> after) where T : struct, IJob
    {
        var node = JobPool<SingleJob<T>>.Take();
        node.Job = job;
        return node.Begin(1, after);
    }

    /// <param name="batch">How many items a thread takes at a time: few for heavy work, many for light work.</param>
    public static JobHandle Schedule<T>(this T job, int count, int batch, params ReadOnlySpan<JobHandle> after) where T : struct, IParallelJob
    {
        ArgumentOutOfRangeException.ThrowIfLessThan(batch, 1);
        var node = JobPool<ParallelJob<T>>.Take();
        (node.Job, node.Count, node.Batch) = (job, Math.Max(0, count), batch);
        return node.Begin((node.Count + batch - 1) / batch, after);
    }

    /// <summary>
    /// Main thread only. The placements are copied now; what the job has changed is written back on the main thread, by completing
    /// the handle or at the beginning of a later frame.
    /// </summary>
    public static JobHandle Schedule<T>(this T job, TransformList transforms, int batch, params ReadOnlySpan<JobHandle> after) where T : struct, ITransformJob
    {
        ArgumentOutOfRangeException.ThrowIfLessThan(batch, 1);
        var node = JobPool<TransformJob<T>>.Take();
        (node.Job, node.Batch) = (job, batch);
        node.Copy(transforms);
        return node.Begin((transforms.Count + batch - 1) / batch, after);
    }
}
