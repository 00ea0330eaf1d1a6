using System;
using System.Collections.Concurrent;
using System.Collections.Generic;
using System.IO;
using System.Linq;
using System.Text;
using System.Threading;
using System.Threading.Tasks;
using Brimhold.Sdk.Native;
using Xunit;

namespace Brimhold.Sdk.Tests.Services.Events;

public sealed class EventRecordsTests : IDisposable
{
    private readonly string folder = Directory.CreateTempSubdirectory("brimhold-events-").FullName;
    private readonly ConcurrentQueue<string> arrived = [];

    public void Dispose() => Directory.Delete(folder, true);

    private Task<Delivery[]> Take(byte[][] events) => Each(events, Take);

    private Delivery Take(byte[] data)
    {
        arrived.Enqueue(Encoding.UTF8.GetString(data));
        return Delivery.Taken;
    }

    private static Task<Delivery[]> Each(byte[][] events, Func<byte[], Delivery> send) => Task.FromResult(Array.ConvertAll(events, data => send(data)));

    private static EventRecords Write(EventRecords records, params IEnumerable<string> texts)
    {
        foreach (var text in texts)
            records.Write(text);
        records.Settle();
        return records;
    }

    [Fact]
    public void WhatCouldNotBeSentArrivesAfterARestartAlsoWhenTheProgramWasKilledWhileItWrote()
    {
        var records = Write(new EventRecords(folder), "one", "twin", "twin");
        var tries = 0;
        records.Send(events =>
        {
            tries++;
            return Each(events, _ => Delivery.Unreachable);
        });
        Stage.Wait(() => tries == 1);
        // What a kill leaves: the half of a file beside the others, half an event at the end of one, and one that a loss of power has emptied.
        File.WriteAllText(folder + "/.brimhold-x.part", "thr");
        File.AppendAllText(folder + "/000000000001.json", "\nthr");
        File.WriteAllText(folder + "/000000000009.json", "");

        var later = new EventRecords(folder);
        later.Resume(Take);
        Stage.Wait(() => arrived.Count == 3 && later.Bytes == 0);
        Write(later, "four").Send(Take);
        Stage.Wait(() => arrived.Count == 4);
        Assert.Equal(["one", "twin", "twin", "four"], arrived);
        Stage.Wait(() => Directory.GetFiles(folder, "*.json").Length == 0);
        // Nothing is left to do for a third program.
        Stage.Wait(() => Directory.GetFiles(folder, "unfinished").Length == 0);
    }

    [Fact]
    public void AnEventThatIsRefusedForEverHoldsUpNoOtherAndIsKept()
    {
        var records = Write(new EventRecords(folder), "bad", "good");
        var asked = 0;
        Task<Delivery[]> Judge(byte[][] events) => Each(events, data =>
        {
            if (!data.AsSpan().SequenceEqual("bad"u8))
                return Take(data);
            asked++;
            return Delivery.Refused;
        });
        records.Send(Judge);
        Stage.Wait(() => arrived.Count == 1);
        for (var i = 0; i < 5; i++)
            Write(records, "more").Send(Judge);
        Stage.Wait(() => arrived.Count == 6);
        Assert.Equal(1, asked);
        Stage.Wait(() => records.Bytes == 3);
    }

    [Fact]
    public void InABurstTheEventsGoTogetherThoughEachIsToBeSentAtOnce()
    {
        var records = new EventRecords(folder);
        var requests = 0;
        for (var i = 0; i < 100; i++)
        {
            records.Write($"{i}");
            records.Send(events =>
            {
                requests++;
                return Take(events);
            });
        }
        Stage.Wait(() => arrived.Count == 100);
        Assert.InRange(requests, 1, 30);
    }

    [Fact]
    public void WithoutANetworkOnlySoMuchWaitsAndTheOldestGo()
    {
        var records = Write(new EventRecords(folder) { MostBytes = 30 }, Enumerable.Range(10, 50).Select(i => $"{i}"));
        Assert.Equal(30, records.Bytes);
        Assert.Equal(15, Directory.GetFiles(folder, "*.json").Length);
        records.Send(Take);
        Stage.Wait(() => arrived.Count == 15);
        Assert.Equal(Enumerable.Range(45, 15).Select(i => $"{i}"), arrived);
    }

    /// <summary>A new configuration may want events only kept, or name another stream for them.</summary>
    [Fact]
    public void TheNextTryGoesByTheLatestSettings()
    {
        var records = Write(new EventRecords(folder) { RetryAfter = TimeSpan.FromSeconds(1) }, "one");
        var tries = 0;
        records.Send(events =>
        {
            tries++;
            return Each(events, _ => Delivery.Unreachable);
        });
        Stage.Wait(() => tries == 1);
        records.Hold();
        Thread.Sleep(1500);
        Assert.Equal(1, tries);
        records.Resume(Take);
        Stage.Wait(() => records.Bytes == 0);
        Assert.Equal((1, "one"), (tries, Assert.Single(arrived)));
    }

    [Fact]
    public void OnceTheNetworkIsBackTheEventsGoByThemselves()
    {
        var records = Write(new EventRecords(folder) { RetryAfter = TimeSpan.FromMilliseconds(20) }, "one", "two");
        var isThere = false;
        var tries = 0;
        records.Send(events =>
        {
            tries++;
            return isThere ? Take(events) : Each(events, _ => Delivery.Unreachable);
        });
        Stage.Wait(() => tries >= 2);
        isThere = true;
        Stage.Wait(() => records.Bytes == 0);
        Assert.Equal(["one", "two"], arrived);
    }
}
