/*
 * Tests the job system: scheduling with dependencies, failures, parallel and transform jobs, and
 * the collections jobs share with the calling code. The small structs at the top are the jobs;
 * they get arrays, queues or addresses through their constructors, and the test reads the results
 * from there after Complete. Until a handle is complete, the job may be running on another thread,
 * so shared data is read or refilled only afterwards. A gate, where there is one, holds threads
 * back so that the order can be checked without relying on timing.
 */
using System;
using System.Collections.Concurrent;
using System.Collections.Generic;
using System.Linq;
using System.Threading;
using Xunit;

namespace Brimhold.Engine.Tests;

public sealed class JobTests
{
    /// <summary>
    /// Writes its number down when it runs, so the queue shows the order of execution. With a gate
    /// it blocks its thread until the gate is set.
    /// </summary>
    private readonly struct Note(ConcurrentQueue<int> notes, int number, ManualResetEventSlim? gate = null) : IJob
    {
        public void Execute()
        {
            gate?.Wait();
            notes.Enqueue(number);
        }
    }

    private struct Fail : IJob
    {
        public readonly void Execute() => throw new InvalidOperationException("a job's own fault");
    }

    /// <summary>
    /// Adds instead of assigning, so an item that is skipped or done twice shows up in the sum. The
    /// largest value, 2000 * 999 * 999, still fits an int.
    /// </summary>
    private readonly struct Square(int[] numbers) : IParallelJob
    {
        public void Execute(int index) => numbers[index] += index * index;
    }

    /// <summary>
    /// Sums as long, since the total goes far beyond an int: 332,833,500 for each run.
    /// </summary>
    private readonly struct Sum(int[] numbers, long[] result) : IJob
    {
        public void Execute() => result[0] = numbers.Sum(n => (long)n);
    }

    /// <summary>
    /// The new height depends on the world x (m03) that the job was given, which shows when the
    /// transform was copied.
    /// </summary>
    private readonly struct Float(float height) : ITransformJob
    {
        public void Execute(int index, ref TransformCopy place) => place.Position.y = height + place.LocalToWorld.m03;
    }

    [Fact]
    public void JobsWaitForThoseBeforeThemAndHandlesTellTheEnd()
    {
        var notes = new ConcurrentQueue<int>();
        using var gate = new ManualResetEventSlim();
        var first = new Note(notes, 1, gate).Schedule();
        var second = new Note(notes, 2).Schedule(first);
        var other = new Note(notes, 3).Schedule();
        var all = JobHandle.Combine(second, other, default);
        // The third job isn't asked about, since it waits for nothing and may already be done.
        Assert.False(first.IsCompleted || second.IsCompleted || all.IsCompleted);
        other.Complete();
        Assert.Equal([3], notes);

        gate.Set();
        all.Complete();
        Assert.True(first.IsCompleted && second.IsCompleted && all.IsCompleted && default(JobHandle).IsCompleted);
        // The second job had to wait for the first, though it had no gate of its own.
        Assert.Equal([3, 1, 2], notes);
    }

    [Fact]
    public void AFailingJobIsLoggedAndStillCompletes()
    {
        using var log = new LogLines();
        var notes = new ConcurrentQueue<int>();
        // The second job depends on the failing one and runs all the same; a fault doesn't stop
        // the chain.
        new Note(notes, 1).Schedule(new Fail().Schedule()).Complete();
        Assert.Equal([1], notes);
        Assert.Contains("a job's own fault", Assert.Single(log.Lines));
    }

    [Fact]
    public void ParallelJobsReachEveryItemOnceRunAfterRun()
    {
        var numbers = new int[1000];
        var result = new long[1];
        var expected = Enumerable.Range(0, 1000).Sum(i => (long)i * i);
        for (var run = 1; run <= 2000; run++)
        {
            var squares = new Square(numbers).Schedule(numbers.Length, 37);
            var sum = new Sum(numbers, result).Schedule(squares);
            // Gives up the thread in every third run, so that the workers and the waiting thread
            // meet in varying order.
            if (run % 3 == 0)
                Thread.Yield();
            sum.Complete();
            Assert.Equal(expected * run, result[0]);
        }
        // With no items there is nothing to wait for, and the handle is complete from the start.
        Assert.True(new Square(numbers).Schedule(0, 8).IsCompleted);
    }

    [Fact]
    public void AFullThreadPoolHoldsNobodyUp()
    {
        // Not disposed, because items of the pool may still be waiting on it when the test
        // returns.
        var gate = new ManualResetEventSlim();
        ThreadPool.GetMinThreads(out var workers, out _);
        for (var i = 0; i < workers * 4; i++)
            ThreadPool.UnsafeQueueUserWorkItem(_ => gate.Wait(), null);
        var notes = new ConcurrentQueue<int>();
        // Must finish while the gate is still shut and the pool's threads are blocked, so jobs
        // can't rely on a free pool thread.
        new Note(notes, 2).Schedule(new Note(notes, 1).Schedule()).Complete();
        Assert.Equal([1, 2], notes);
        gate.Set();
    }

    [Fact]
    public void TransformJobsWriteBackOnlyWhatTheyChanged()
    {
        using var stage = new Stage();
        var list = new TransformList();
        GameObject[] objects = [.. Enumerable.Range(0, 100).Select(i => new GameObject($"{i}"))];
        foreach (var one in objects)
        {
            // The x equals the index in the list, so the job's result for object i is height + i.
            one.Transform.Position = new(list.Count, 0, 0);
            list.Add(one.Transform);
        }
        // Empty slots and objects destroyed before or during the job must be passed over without
        // moving the others' places.
        list[1] = null;
        EngineObject.DestroyNow(objects[2]);

        var job = new Float(5).Schedule(list, 8);
        objects[3].Transform.Position = new(-1, 7, -2);
        EngineObject.DestroyNow(objects[4]);
        // The job works on copies; the transforms themselves don't change before Complete or a
        // later frame.
        Assert.Equal(0, objects[5].Transform.Position.y);
        job.Complete();
        Assert.True(job.IsCompleted);
        // The height is 5 + 3, from the x at the time of scheduling, and replaces the 7. The job
        // left x and z alone, so the values set meanwhile stay.
        Assert.Equal(new Vector3(-1, 8, -2), objects[3].Transform.Position);
        Assert.Equal(10, objects[5].Transform.Position.y);
        Assert.Equal(0, objects[1].Transform.Position.y);

        // Nobody waits: a later frame brings the result.
        list.Add(new GameObject("new").Transform);
        job = new Float(0).Schedule(list, 8);
        stage.Frame();
        stage.Until(() => job.IsCompleted);
        Assert.Equal(5, objects[5].Transform.Position.y);
        Assert.Equal(0, list[100]!.Position.y);
    }

    /// <summary>
    /// Several threads add to the same sum, hence Interlocked. The sum comes as a bare address, so
    /// its array must not move while the job runs.
    /// </summary>
    private readonly struct Double(JobList<int> numbers, nint sum) : IParallelJob
    {
        public unsafe void Execute(int index) => Interlocked.Add(ref *(long*)sum, numbers[index] *= 2);
    }

    [Fact]
    public void ListsGrowBetweenJobsAndPinnedArraysStayWhereTheyAre()
    {
        var numbers = new JobList<int>(2);
        var sum = new PinnedArray<long>(1);
        for (var round = 1; round <= 3; round++)
        {
            // The list grows only between jobs, after the last one is complete, and a new job is
            // made for each round.
            while (numbers.Count < round * 100)
                numbers.Add(1);
            sum.Items[0] = 0;
            var job = new Double(numbers, sum.Address).Schedule(numbers.Count, 8);
            // A forced, compacting collection while the job may be running: it would move an array
            // that isn't pinned.
            GC.Collect(2, GCCollectionMode.Forced, true, true);
            job.Complete();
        }
        // The first hundred were doubled three times, the second twice, the last once: 8, 4 and 2.
        // The last round's sum is 800 + 400 + 200 = 1400.
        Assert.Equal((300, 8, 4, 2), (numbers.Count, numbers[99], numbers[100], numbers[299]));
        Assert.Equal(1400, sum.Items[0]);
        Assert.Throws<ArgumentOutOfRangeException>(() => numbers[300]);
    }

    [Fact]
    public void MapsKeepSlotsUntilTheKeyGoesAndShowTheNewestFirst()
    {
        var map = new JobMultiMap<string>(3);
        // Add returns the slot of the entry, which stays valid for reading and writing through the
        // map until its key is removed.
        int a = map.Add(7, "a"), other = map.Add(9, "other"), b = map.Add(7, "b");
        var c = map.Add(7, "c");
        // The fourth entry doesn't fit into 3 places, so the capacity has grown to 6.
        Assert.Equal((4, 6), (map.Count, map.Capacity));
        map[a] = "A";
        Assert.Equal(["c", "b", "A"], ListOf(map, 7));

        map.Remove(7);
        // Removing a key that is no longer there does nothing; in particular it doesn't free the
        // slots twice.
        map.Remove(7);
        Assert.Empty(ListOf(map, 7));
        Assert.Equal(["other"], ListOf(map, 9));
        Assert.Equal("other", map[other]);
        // The three freed slots are used again. A set is compared, since the order in which they
        // come back isn't promised.
        Assert.Equal(new HashSet<int> { a, b, c }, [map.Add(1, "x"), map.Add(1, "y"), map.Add(2, "z")]);
        Assert.Equal(6, map.Capacity);
    }

    private static List<string> ListOf(JobMultiMap<string> map, int key)
    {
        var found = new List<string>();
        foreach (var entry in map.Of(key))
            found.Add(entry);
        return found;
    }
}
