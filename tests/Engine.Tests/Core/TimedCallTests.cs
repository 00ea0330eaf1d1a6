/*
 * Tests calls that a component schedules on itself by method name, once or repeatedly, and the
 * clocks they depend on. Worker's private methods write into the list it inherits from Base, and
 * Stage frames of chosen length bring the calls due. The Stage is made anew for each test and
 * disposed after it.
 */
using System;
using System.Collections.Generic;
using Xunit;

namespace Brimhold.Engine.Tests.Core;

public sealed class TimedCallTests : IDisposable
{
    private readonly Stage stage = new();

    public void Dispose() => stage.Dispose();

    private class Base : Behaviour
    {
        public readonly List<string> Calls = [];

        // Both are looked for by name alone.
        private void Hidden() => Calls.Add("hidden");
    }

    private sealed class Worker : Base
    {
        private void Knock() => Calls.Add("knock");

        private void Open()
        {
            Calls.Add("open");
            // A delay of 0 means the next frame, not the same one; otherwise this would call
            // itself without end.
            CallLater("Open", 0);
        }

        private void Fail() => throw new InvalidOperationException("broken");

        private void Enough()
        {
            Calls.Add("enough");
            CancelCalls();
        }
    }

    [Fact]
    public void CallsComeAtTheirTimeInOrderAndEndWithTheirComponent()
    {
        var worker = new GameObject("worker").AddComponent<Worker>();
        worker.CallLater("Hidden", 0.35f);
        worker.CallLater("Knock", 0.25f);
        worker.CallLater("Fail", 0.3f);
        worker.CallLater("NoSuchMethod", 0);
        stage.Frame(2, 0.1f);
        Assert.Empty(worker.Calls);
        // A long frame, in which all are due; the object needs not be active.
        worker.GameObject.SetActive(false);
        // The clock reaches 0.4 s, so the calls run by due time and not by order of scheduling:
        // 0.25, 0.3, 0.35. The exception from Fail doesn't keep Hidden from its turn, and the
        // unknown name has had no effect.
        stage.Frame(1, 0.2f);
        Assert.Equal(["knock", "hidden"], worker.Calls);

        worker.Calls.Clear();
        worker.CallLater("Open", 0);
        stage.Frame(3, 0.1f);
        Assert.Equal(["open", "open", "open"], worker.Calls);
        EngineObject.DestroyNow(worker);
        stage.Frame(2, 0.1f);
        Assert.Equal(3, worker.Calls.Count);
    }

    [Fact]
    public void RepeatedCallsGoOnUntilTheyAreCancelledByNameOrAll()
    {
        var worker = new GameObject("worker").AddComponent<Worker>();
        worker.CallRepeatedly("Knock", 0.1f, 0.2f);
        worker.CallRepeatedly("Hidden", 0.2f, 0.2f);
        stage.Frame(6, 0.1f);
        Assert.Equal(["knock", "hidden", "knock", "hidden", "knock", "hidden"], worker.Calls);

        worker.CancelCalls("Knock");
        Assert.True(worker.WillCall("Hidden") && !worker.WillCall("Knock"));
        // Due at 0.6 + 0.25 = 0.85 s, after the Hidden of 0.8 s. It cancels everything from within
        // a call, so the Hidden of 1.0 s doesn't come.
        worker.CallLater("Enough", 0.25f);
        stage.Frame(9, 0.1f);
        Assert.Equal(["hidden", "enough"], worker.Calls[6..]);

        Time.Scale = 0;
        worker.CallLater("Knock", 0.1f);
        stage.Frame(5, 0.1f);
        Assert.Equal(8, worker.Calls.Count);
    }

    [Fact]
    public void AClickThatStopsTheGameLeavesTheClocksWhole()
    {
        for (var i = 0; i < 3; i++)
        {
            // A posted change takes hold after its frame's time has been counted, so each scale
            // begins to count one frame late. That gives 0.1 + 14 × 0.2 = 2.9 s of game time, and
            // 15 moving frames × 0.1 = 1.5 s unscaled.
            MainThread.Post(() => Time.Scale = 0);
            stage.Frame(5, 0.1f);
            MainThread.Post(() => Time.Scale = 2);
            stage.Frame(5, 0.1f);
        }
        // Fourteen frames ran at the double pace, after one at the usual one.
        Assert.Equal((2.9, 1.5), (Math.Round(Time.GameTime, 3), Math.Round(Time.FixedUnscaledTime, 3)));
    }
}
