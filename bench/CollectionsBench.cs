/*
 * Measures the framework's list, map and queue against List, Dictionary and ConcurrentQueue, with
 * the same work on both sides. Within Lists and Maps the measurements share one pair of
 * collections and build on each other: the first fills them, the middle ones read them, and the
 * last one takes items out and puts as many back. Their order therefore matters. Queues makes new
 * queues and a new thread for each run instead.
 */
using System.Collections.Concurrent;
using System.Collections.Generic;
using System.Threading;
using Quarn.Runtime.Collections;
using Quarn.Runtime.Collections.Map;

namespace Brimhold.Bench;

/// <summary>The framework's collections, with their capacity given, against the runtime's own.</summary>
public static class CollectionsBench
{
    private const int Items = 100_000;

    // Keeps results alive, so that the work for them isn't optimised away.
    private static int sum;

    public static void Run()
    {
        Lists();
        Maps();
        Queues();
    }

    private static void Lists()
    {
        // Both get room for all items at once, so growing plays no part in the times.
        var ours = new TBetterList<int>(Items);
        var theirs = new List<int>(Items);
        Measure.Ratio("TBetterList, add", () =>
        {
            for (var round = 0; round < 20; round++)
            {
                // Clearing first lets each round start empty, however often the measurement is
                // repeated, and leaves exactly Items values behind for the measurements below.
                ours.Clear();
                for (var i = 0; i < Items; i++)
                    ours.Add(i);
            }
        }, () =>
        {
            for (var round = 0; round < 20; round++)
            {
                theirs.Clear();
                for (var i = 0; i < Items; i++)
                    theirs.Add(i);
            }
        });
        Measure.Ratio("TBetterList, walk by index", () =>
        {
            for (var round = 0; round < 20; round++)
            {
                for (var i = 0; i < ours.Count; i++)
                    sum += ours[i];
            }
        }, () =>
        {
            for (var round = 0; round < 20; round++)
            {
                for (var i = 0; i < theirs.Count; i++)
                    sum += theirs[i];
            }
        });
        Measure.Ratio("TBetterList, look up", () =>
        {
            // Each value equals its index, so the one sought lies at the very end and IndexOf has
            // to pass all 100,000 items. This holds only until the next measurement overwrites the
            // second half with zeros.
            for (var round = 0; round < 50; round++)
                sum += ours.IndexOf(Items - 1);
        }, () =>
        {
            for (var round = 0; round < 50; round++)
                sum += theirs.IndexOf(Items - 1);
        });
        Measure.Ratio("TBetterList, remove and add", () =>
        {
            // Removing the ninth from the end leaves 8 items to be moved up each time, a small
            // shift instead of none or a very long one. The list shrinks to 50,000 and is filled
            // up again, so that a repetition finds the same count.
            while (ours.Count > Items / 2)
                ours.RemoveAt(ours.Count - 9);
            while (ours.Count < Items)
                ours.Add(0);
        }, () =>
        {
            while (theirs.Count > Items / 2)
                theirs.RemoveAt(theirs.Count - 9);
            while (theirs.Count < Items)
                theirs.Add(0);
        });
    }

    private static void Maps()
    {
        var ours = new HashMap<int, int>(Items);
        var theirs = new Dictionary<int, int>(Items);
        Measure.Ratio("HashMap, add", () =>
        {
            // Add on a Dictionary throws for a key that is already there, so a repeated run has to
            // begin with an empty map.
            ours.Clear();
            for (var i = 0; i < Items; i++)
                ours.Add(i * 7, i);
        }, () =>
        {
            theirs.Clear();
            for (var i = 0; i < Items; i++)
                theirs.Add(i * 7, i);
        });
        Measure.Ratio("HashMap, look up", () =>
        {
            // The keys are multiples of 7, so i * 5 is found only when i is one: i = 7 asks for 35
            // and gets 5, while i = 8 asks for 40 and misses. About one look-up in seven hits,
            // which measures mostly misses.
            for (var i = 0; i < Items; i++)
            {
                if (ours.TryGetValue(i * 5, out var value))
                    sum += value;
            }
        }, () =>
        {
            for (var i = 0; i < Items; i++)
            {
                if (theirs.TryGetValue(i * 5, out var value))
                    sum += value;
            }
        });
        Measure.Ratio("HashMap, walk", () =>
        {
            foreach ((var key, var value) in ours)
                sum += key ^ value;
        }, () =>
        {
            foreach ((var key, var value) in theirs)
                sum += key ^ value;
        });
        Measure.Ratio("HashMap, remove and add", () =>
        {
            // Takes every key out and puts it back with the same value, so the map is full again
            // for the next run.
            for (var i = 0; i < Items; i++)
                ours.Remove(i * 7);
            for (var i = 0; i < Items; i++)
                ours[i * 7] = i;
        }, () =>
        {
            for (var i = 0; i < Items; i++)
                theirs.Remove(i * 7);
            for (var i = 0; i < Items; i++)
                theirs[i * 7] = i;
        });
    }

    private static void Queues()
    {
        const int count = 1_000_000;
        // One object is pushed a million times, so no allocation for items gets into the times.
        object item = new();
        Measure.Ratio("SwitchQueue between two threads, against ConcurrentQueue", () =>
        {
            var queue = new SwitchQueue<object>();
            var producer = new Thread(() =>
            {
                for (var i = 0; i < count; i++)
                    queue.Push(item);
            });
            producer.Start();
            // The loop has no step of its own; the inner one counts. After each Switch the
            // consumer pops until the queue is empty, then switches again, without sleeping, until
            // it has taken as many as the producer pushes. With a smaller number of pushes it
            // would never end.
            for (var taken = 0; taken < count;)
            {
                queue.Switch();
                for (; !queue.Empty(); taken++)
                    queue.Pop();
            }
            producer.Join();
        }, () =>
        {
            var queue = new ConcurrentQueue<object>();
            var producer = new Thread(() =>
            {
                for (var i = 0; i < count; i++)
                    queue.Enqueue(item);
            });
            producer.Start();
            // Also spins while the queue is empty, so that both sides wait in the same way.
            for (var taken = 0; taken < count;)
            {
                while (queue.TryDequeue(out _))
                    taken++;
            }
            producer.Join();
        }, rounds: 41);
    }
}
