using System;
using System.Diagnostics;

namespace Brimhold.Bench;

/// <summary>Times two ways of doing the same thing in turns, so that whatever else the machine does hits both.</summary>
internal static class Measure
{
    /// <summary>Prints how long ours takes, as a multiple of the plain way: the median of several rounds, and what ours allocates.</summary>
    /// <param name="settle">Waits for what ours does later, so that it doesn't slow down the plain way.</param>
    public static double Ratio(string what, Action ours, Action plain, int rounds = 15, Action? settle = null)
    {
        ours();
        plain();
        var ratios = new double[rounds];
        var oursBest = double.MaxValue;
        var plainBest = double.MaxValue;
        for (var i = 0; i < rounds; i++)
        {
            var a = Seconds(ours);
            settle?.Invoke();
            var b = Seconds(plain);
            ratios[i] = a / b;
            oursBest = Math.Min(oursBest, a);
            plainBest = Math.Min(plainBest, b);
        }
        Array.Sort(ratios);
        var before = GC.GetAllocatedBytesForCurrentThread();
        ours();
        var allocated = GC.GetAllocatedBytesForCurrentThread() - before;
        Console.WriteLine($"{what}: {ratios[rounds / 2]:0.00} times ({oursBest * 1000:0.000} ms against {plainBest * 1000:0.000} ms), {allocated} bytes allocated");
        return ratios[rounds / 2];
    }

    private static double Seconds(Action work)
    {
        var start = Stopwatch.GetTimestamp();
        work();
        return Stopwatch.GetElapsedTime(start).TotalSeconds;
    }
}
