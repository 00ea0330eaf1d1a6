/*
 * Drives the shared TimerManager through frames of a chosen length on a Stage and records the ids
 * its callbacks receive. Tests add timers, step frames and compare what landed in the fired list.
 * The manager is a singleton, so Dispose clears the singletons before the stage goes, and one
 * test's timers don't reach the next.
 */
using System;
using System.Collections.Generic;
using System.Linq;
using Quarn.Runtime;
using Quarn.Runtime.Driving.Time;
using Xunit;

namespace Brimhold.Framework.Tests.Runtime;

public sealed class TimerTests : IDisposable
{
    /// <summary>
    /// Field initializers run in textual order, so the stage exists before the manager is asked
    /// for.
    /// </summary>
    private readonly Stage stage = new();
    private readonly TimerManager timers = TimerManager.Instance;
    private readonly List<int> fired = [];

    public void Dispose()
    {
        SingletonManager.Instance.Dispose();
        stage.Dispose();
    }

    /// <summary>
    /// The number of words in expected is also the number of frames. With interval 0.1 and frames
    /// of 0.25, both repeats are overdue after the first frame, yet the second waits for the next
    /// one.
    /// </summary>
    [Theory]
    [InlineData(0, 1, 0.05f, "1 0 0")]
    [InlineData(0.1f, 1, 0.05f, "0 1 0")]
    [InlineData(0, 3, 0.05f, "1 1 1 0")]
    [InlineData(0.1f, 2, 0.25f, "1 1 0")] // a late timer catches up, once per frame
    [InlineData(0, 0, 0.05f, "0 0")]
    public void ATimerFiresOncePerFrameUntilItsRepeatsAreUsedUp(float interval, int repeats, float delta, string expected)
    {
        var id = timers.AddTimer(interval, fired.Add, repeats);
        var counts = new List<int>();
        for (var i = 0; i < expected.Split(' ').Length; i++)
        {
            fired.Clear();
            stage.Frame(1, delta);
            counts.Add(fired.Count);
            Assert.All(fired, f => Assert.Equal(id, f));
        }
        Assert.Equal(expected, string.Join(' ', counts));
        Assert.Null(timers.GetTimer(id));
    }

    [Fact]
    public void CallbacksMayFailAndChangeTheTimers()
    {
        timers.AddTimer(0, _ => throw new InvalidOperationException("bad callback"), 2);
        var paused = timers.AddTimer(0, fired.Add);
        timers.GetTimer(paused)!.Pause = true;
        // Declared ahead of the callback that captures it; the real id is assigned before the
        // first frame runs.
        var victim = 0;
        // Gives its own timer object back and gets it again for other timers, which must start fresh.
        var own = timers.AddTimer(0.01f, id =>
        {
            fired.Add(id);
            timers.RemoveTimer(id);
            timers.RemoveTimer(victim);
            for (var i = 0; i < 8; i++)
                timers.AddTimer(0.01f, fired.Add, 2);
        }, 5);
        victim = timers.AddTimer(0, fired.Add);
        stage.Frame(1, 0.02f);
        // The victim was due in this frame too but is removed before its turn, and the eight new
        // timers wait for a later frame.
        Assert.Equal([own], fired);
        stage.Frame(4, 0.02f);
        // One call from own, then two from each of the eight new timers: 17. The four repeats own
        // had left are gone.
        Assert.Equal(1 + 8 * 2, fired.Count);
        timers.GetTimer(paused)!.Pause = false;
        stage.Frame();
        Assert.Equal(paused, fired[^1]);
    }

    [Fact]
    public void WhoeverHoldsAnOldIdStopsNobodyElsesTimer()
    {
        List<int> ids = [timers.AddTimer(5, fired.Add)];
        timers.AddTimer(0, _ =>
        {
            timers.Clear();
            ids.Add(timers.AddTimer(5, fired.Add));
        });
        stage.Frame();
        SingletonManager.Instance.DestorySingletons(); // the way back to the login screen
        // The manager is fetched again because the field was filled before the singletons were
        // destroyed.
        ids.Add(TimerManager.Instance.AddTimer(5, fired.Add));
        Assert.Equal(3, ids.Distinct().Count());
    }
}
