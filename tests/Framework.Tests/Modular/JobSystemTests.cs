using System;
using System.Collections.Generic;
using System.Diagnostics;
using System.Threading;
using Quarn.Modular.Job;
using Xunit;

namespace Brimhold.Framework.Tests.Modular;

public sealed class JobSystemTests : IDisposable
{
    private sealed class Work(Func<int, bool> slice, int lane = 0) : IJobUpdate, IThread
    {
        public int Slices, Completions, CompletionThread;
        public IJobTakeData? Taken;

        public bool OnJobUpdate(float fFrame, IJobTakeData? takeData)
        {
            Taken = takeData;
            return slice(++Slices);
        }

        public int GetJob() => lane;

        public void OnJobComplete(IJobTakeData? takeData)
        {
            Completions++;
            CompletionThread = Environment.CurrentManagedThreadId;
        }

        public bool OnThreadUpdate(float fFrame, IJobTakeData? takeData) => OnJobUpdate(fFrame, takeData);
        public int GetThread() => lane;
        public void OnThreadComplete(IJobTakeData? takeData) => OnJobComplete(takeData);
    }

    private sealed class Data : IJobTakeData;

    private readonly Stage stage = new();
    private readonly AsyncJobSystem jobs = new();

    public JobSystemTests()
    {
        jobs.Init();
        jobs.Start();
    }

    public void Dispose()
    {
        jobs.Dispose();
        stage.Dispose();
    }

    private void Frame()
    {
        stage.Frame();
        jobs.Update(1 / 60f);
    }

    private void FramesUntil(Func<bool> done)
    {
        var clock = Stopwatch.StartNew();
        while (!done())
        {
            Assert.True(clock.ElapsedMilliseconds < 60_000);
            Frame();
            Thread.Yield();
        }
    }

    [Fact]
    public void TasksWorkInSlicesElsewhereAndCompleteOnTheMainThread()
    {
        var data = new Data();
        var threads = new HashSet<int>();
        bool Slice(int n)
        {
            lock (threads)
                threads.Add(Environment.CurrentManagedThreadId);
            return n < 3;
        }
        Work job = new(Slice, 3), thread = new(Slice, 3);
        Assert.Equal(3 << 16 | 1, jobs.AddJob(job, data));
        Assert.Equal(1 << 24 | 3 << 16 | 1, jobs.AddThread(thread, 0, data));
        Assert.Equal(3 << 16 | 1, jobs.AddJob(job, data)); // queued already

        FramesUntil(() => job.Completions + thread.Completions == 2);
        Assert.Equal((3, 3), (job.Slices, thread.Slices));
        Assert.Null(job.Taken);
        Assert.Same(data, thread.Taken);
        Assert.Equal(Environment.CurrentManagedThreadId, job.CompletionThread);
        Assert.Equal(Environment.CurrentManagedThreadId, thread.CompletionThread);
        Assert.DoesNotContain(Environment.CurrentManagedThreadId, threads);

        Assert.Equal(-1, jobs.AddJob(new Work(Slice, 4), null));
        jobs.Active(false);
        Assert.Equal(-1, jobs.AddThread(thread, 0, null));
    }

    [Fact]
    public void AFailingTaskLeavesItsLaneAndTheOthersGoOn()
    {
        Work bad = new(_ => throw new InvalidOperationException("bad task")), good = new(_ => false);
        jobs.AddThread(bad, 0, null);
        jobs.AddJob(bad, null);
        FramesUntil(() => bad.Slices == 2);
        jobs.AddThread(good, 0, null);
        jobs.AddJob(good, null);
        FramesUntil(() => good.Completions == 2);
        Assert.Equal((2, 0), (bad.Slices, bad.Completions));
    }

    [Fact]
    public void AWaitingTaskKeepsItsNumberForItself()
    {
        Work waiting = new(_ => false), other = new(_ => false);
        Assert.NotEqual(0, jobs.AddJob(waiting, null));
        // The numbers begin anew after so many.
        for (var i = 0; i <= ushort.MaxValue; i++)
            jobs.AbortJob(jobs.AddJob(other, null));
        FramesUntil(() => waiting.Completions == 1);
        Assert.Equal(0, other.Slices);
    }

    [Fact]
    public void ARemovedTaskNeverRunsAgain()
    {
        using var running = new ManualResetEventSlim();
        using var go = new ManualResetEventSlim();
        var first = new Work(n =>
        {
            running.Set();
            go.Wait();
            return true;
        });
        Work second = new(_ => false), third = new(_ => false);
        var firstId = jobs.AddThread(first, 0, null);
        running.Wait(TestContext.Current.CancellationToken);
        // The lane is at work, and the main thread does not have to wait for it.
        var secondId = jobs.AddThread(second, 0, null);
        jobs.AddThread(third, 0, null);
        jobs.AbortJob(secondId);
        jobs.AbortJob(0);
        go.Set();
        jobs.AbortJob(firstId);
        var slices = first.Slices;
        FramesUntil(() => third.Completions == 1);
        Assert.Equal((slices, 0, 0, 0), (first.Slices, first.Completions, second.Slices, second.Completions));
    }

    [Fact]
    public void ATaskNeverWaitsForItsWorkersRest()
    {
        const int rest = 60_000;
        using var running = new ManualResetEventSlim();
        using var go = new ManualResetEventSlim();
        Work endless = new(n =>
        {
            running.Set();
            go.Wait();
            return true;
        });
        Work whileItWorks = new(_ => false), whileItRests = new(_ => false);
        jobs.AddThread(endless, rest, null);
        running.Wait(TestContext.Current.CancellationToken);
        jobs.AddThread(whileItWorks, rest, null);
        go.Set();
        FramesUntil(() => whileItWorks.Completions == 1);
        Thread.Sleep(50);
        jobs.AddThread(whileItRests, rest, null);
        FramesUntil(() => whileItRests.Completions == 1);
        Assert.InRange(endless.Slices, 2, 4);
    }

    [Fact]
    public void ATaskThatIsAddedAgainInItsLastSliceRunsAgain()
    {
        using var running = new SemaphoreSlim(0);
        using var go = new SemaphoreSlim(0);
        var work = new Work(_ =>
        {
            running.Release();
            go.Wait();
            return false;
        });
        Func<int>[] adds = [() => jobs.AddJob(work, null), () => jobs.AddThread(work, 60_000, null)];
        foreach (var add in adds)
        {
            var id = add();
            FramesUntil(() => running.Wait(0));
            Assert.Equal(id, add());
            go.Release(2);
            work.Completions = 0;
            FramesUntil(() => work.Completions == 2);
            FramesUntil(() => running.Wait(0));
        }
        Assert.Equal(4, work.Slices);
    }

    /// <summary>A worker that stops just when a task is added must not leave it behind.</summary>
    [Fact]
    public void EveryTaskFindsAWorker()
    {
        for (var i = 0; i < 3000; i++)
        {
            var work = new Work(_ => false, i % 4);
            jobs.AddThread(work, 0, null);
            Assert.True(SpinWait.SpinUntil(() => Volatile.Read(ref work.Slices) > 0, 20_000), $"task {i} was left behind");
        }
    }

    [Fact]
    public void QueuedActionsRunInOrderAlsoAfterAFailingOne()
    {
        var calls = new List<string>();
        var data = new Data();
        jobs.QueueOnMainThread(() => calls.Add("late"), 0.5f);
        jobs.QueueOnMainThread(() =>
        {
            calls.Add("a");
            jobs.QueueOnMainThread(() => calls.Add("next frame"));
            throw new InvalidOperationException("bad action");
        });
        jobs.QueueOnMainThread(p => calls.Add(ReferenceEquals(p, data) ? "b" : "?"), data);
        jobs.Active(false);
        Frame();
        Assert.Empty(calls);
        jobs.Active(true);
        Frame();
        Assert.Equal(["a", "b"], calls);
        Frame();
        Assert.Equal(["a", "b", "next frame"], calls);
        stage.Frame(1, 0.3f);
        jobs.Update(0);
        Assert.Equal(3, calls.Count);
        stage.Frame(1, 0.3f);
        jobs.Update(0);
        Assert.Equal("late", calls[^1]);
    }
}
