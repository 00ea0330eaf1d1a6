/*
 * Tests how routines started on a Behaviour are stepped, kept waiting and ended. The list named
 * steps is the shared record: Count writes into it before every yield and once more from its
 * finally block, and Take joins and empties it, so an assertion sees what happened since the last
 * Take. Each test makes a Stage first and moves the engine on through its Frame calls, while
 * nothing runs in between except first steps and stops.
 */
using System;
using System.Collections;
using System.Collections.Generic;
using Xunit;

namespace Brimhold.Engine.Tests.Core;

public class RoutineTests
{
    private sealed class Owner : Behaviour;

    private sealed class UntilTrue : CustomWait
    {
        public bool Ready;
        public override bool keepWaiting => !Ready;
    }

    private readonly List<string> steps = [];

    private string Take()
    {
        var text = string.Join(" ", steps);
        steps.Clear();
        return text;
    }

    /// <summary>
    /// Left alone with times 2, it records name0, name1 and name!. The last mark also comes when a
    /// routine is stopped early, because disposing an iterator runs its finally block. The same
    /// wait object is yielded again on each round.
    /// </summary>
    private IEnumerator Count(string name, object? wait, int times)
    {
        try
        {
            for (var i = 0; i < times; i++)
            {
                steps.Add($"{name}{i}");
                yield return wait;
            }
        }
        finally
        {
            steps.Add($"{name}!");
        }
    }

    [Fact]
    public void StepsRunOncePerFrameInTheOrderOfStarting()
    {
        using var stage = new Stage();
        var owner = new GameObject().AddComponent<Owner>();
        owner.StartRoutine(Count("a", null, 2));
        owner.StartRoutine(Count("b", null, 3));
        Assert.Equal("a0 b0", Take());
        stage.Frame();
        Assert.Equal("a1 b1", Take());
        stage.Frame();
        Assert.Equal("a! b2", Take());
    }

    [Fact]
    public void TheyWaitForTimeForOthersAndForTheFramesEnd()
    {
        using var stage = new Stage();
        var owner = new GameObject().AddComponent<Owner>();
        var shared = new WaitSeconds(0.5f);
        var own = new UntilTrue();
        owner.StartRoutine(Count("t", shared, 2));
        owner.StartRoutine(Count("c", own, 2));
        owner.StartRoutine(Count("n", Failing(), 2));
        Assert.Equal("t0 c0 n0", Take());
        // Four frames make 0.4 s, short of t's half second. Failing throws after its one yield,
        // which ends it but not n: n goes on to n1, yields the spent iterator again and finishes.
        stage.Frame(4, 0.1f);
        Assert.Equal("n1 n!", Take());
        stage.Frame(1, 0.11f);
        Assert.Equal("t1", Take());
        own.Ready = true;
        // With the scale at 0 the second wait of t stands still, so no "t!" follows, whereas c
        // depends on Ready alone.
        Time.Scale = 0;
        stage.Frame(10, 0.1f);
        Assert.Equal("c1 c!", Take());
        owner.StartRoutine(Count("e", WaitFrameEnd.Shared, 2));
        stage.Frame();
        // The first wait is over at the end of this same frame. The second begins there and
        // outlasts it, so "e!" is missing.
        Assert.Equal("e0 e1", Take());
    }

    private static IEnumerator Failing()
    {
        yield return null;
        throw new InvalidOperationException("on purpose");
    }

    [Fact]
    public void EndingRunsTheFinallyBlocks()
    {
        using var stage = new Stage();
        var owner = new GameObject().AddComponent<Owner>();
        owner.StartRoutine(Count("a", null, 9)).Stop();
        owner.StartRoutine(Count("b", null, 9));
        EngineObject.DestroyNow(owner);
        Routine? self = null;
        var other = new GameObject().AddComponent<Owner>();
        // StartRoutine runs the first step before it returns, so self is still null then. The
        // first yield in StopsItself gives the assignment time to happen.
        self = other.StartRoutine(StopsItself());
        stage.Frame(2);
        Assert.Equal("a0 a! b0 b! s0 s!", Take());

        // Nested steps belong to the routine; one that was started by itself doesn't.
        var single = other.StartRoutine(Count("d", null, 2));
        var outer = other.StartRoutine(Count("o", Count("n", null, 9), 1));
        var waiting = other.StartRoutine(Count("w", single, 1));
        Take();
        outer.Stop();
        waiting.Stop();
        stage.Frame(2);
        // The inner iterator is ended before the one that yielded it. Stopping w leaves d running,
        // since w merely waited for it.
        Assert.Equal("n! o! w! d1 d!", Take());

        IEnumerator StopsItself()
        {
            try
            {
                steps.Add("s0");
                yield return null;
                self!.Stop();
                yield return null;
                steps.Add("never");
            }
            finally
            {
                steps.Add("s!");
            }
        }
    }

    /// <summary>Starts a routine on its parent when it ends.</summary>
    private sealed class LastWish : Behaviour
    {
        public IEnumerator? wish;

        protected internal override void OnDestroy() => Transform.Parent!.GetComponent<Owner>()!.StartRoutine(wish!);
    }

    [Fact]
    public void NoRoutineOutlivesItsComponentHoweverLateItWasStarted()
    {
        using var stage = new Stage();
        using var log = new LogLines();
        var owner = new GameObject().AddComponent<Owner>();
        owner.StartRoutine(Count("a", null, 1));
        owner.StartRoutine(Count("b", null, 1));
        owner.StartRoutine(StartsAnother());
        stage.Frame();
        Take();
        // Stopping StartsAnother runs its finally block, which starts c anew; that newcomer
        // survives the call and steps on.
        owner.StopAllRoutines();
        Assert.Equal("c0", Take());
        stage.Frame();
        Assert.Equal("c1", Take());

        var child = new GameObject().AddComponent<LastWish>();
        child.Transform.Parent = owner.Transform;
        child.wish = Count("d", null, 9);
        owner.StartRoutine(Count("e", null, 1));
        owner.StartRoutine(StartsAnother());
        stage.Frame();
        Take();
        EngineObject.Destroy(owner.GameObject);
        stage.Frame(3);
        // The deferred Destroy lets the old c take step 3 first. The teardown then starts a second
        // c from the finally block and d from LastWish. Both get their first step and their ending
        // mark, but no c1 or d1 in the frames after.
        Assert.Equal("c3 c0 c! d0 c! d!", Take());

        // One that was never created has no last hooks, either.
        var sleeper = new GameObject();
        sleeper.SetActive(false);
        sleeper.AddComponent<Owner>().StartRoutine(Count("s", null, 9));
        EngineObject.DestroyNow(sleeper);
        stage.Frame(2);
        Assert.Equal("s0 s!", Take());
        Assert.Empty(log.Errors);

        IEnumerator StartsAnother()
        {
            try
            {
                while (true)
                    yield return null;
            }
            finally
            {
                owner.StartRoutine(Count("c", null, 9));
            }
        }
    }
}
