using System;
using System.Diagnostics;

namespace Brimhold.Realm.Servers;

/// <summary>How often somebody may do something: a few times at once, and then at a steady pace. Not for several threads at a time.</summary>
internal sealed class Allowance(int atOnce, double perSecond)
{
    private double left = atOnce;
    private long last = Stopwatch.GetTimestamp();

    /// <returns>false when it was too often</returns>
    public bool Take()
    {
        left = Math.Min(atOnce, left + Stopwatch.GetElapsedTime(last).TotalSeconds * perSecond);
        last = Stopwatch.GetTimestamp();
        if (left < 1)
            return false;
        left--;
        return true;
    }
}
