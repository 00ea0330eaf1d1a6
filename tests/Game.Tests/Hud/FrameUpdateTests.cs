/*
 * Tests FrameUpdateManager, which runs calls each frame in the order of their numbers and destroys
 * things after a delay. The tests register delegates or objects, let a Stage run frames, and look
 * at what was called and what still exists. They also cover the manager's own end, when nothing is
 * left to do or the game session is over, and registrations that come just then.
 */
using System;
using System.Collections.Generic;
using Brimhold.Engine;
using Brimhold.Toolkit.Hud;
using Xunit;

namespace Brimhold.Game.Tests.Hud;

public sealed class FrameUpdateTests
{
    [Fact]
    public void CallsRunInTheirOrderUntilTheyOrTheirOwnersEnd()
    {
        using var stage = new Stage();
        var calls = new List<string>();
        // Runs one frame and returns the names of the calls in the order in which they came.
        string Frame()
        {
            calls.Clear();
            stage.Frame();
            return string.Join(' ', calls);
        }
        var owner = new GameObject("Owner").Transform;
        FrameUpdateManager.OnUpdate fails = _ => throw new InvalidOperationException("a failing call"), late = _ => calls.Add("late");
        FrameUpdateManager.OnUpdate adds = _ =>
        {
            calls.Add("adds");
            // Its order is lower than that of the running one, which must not run twice for it.
            FrameUpdateManager.AddUpdate(null, 1, late);
        };
        FrameUpdateManager.AddUpdate(null, 5, adds);
        FrameUpdateManager.AddUpdate(owner, 2, _ => calls.Add("owned"));
        FrameUpdateManager.AddUpdate(null, 3, fails);
        // The same failing call is registered twice, and the one with order 5 after it still has
        // to run.
        FrameUpdateManager.AddUpdate(null, 3, fails);
        Assert.Equal("owned adds", Frame());
        // Each run of "adds" registers "late" anew. It is nevertheless called once a frame, here
        // and in the next one.
        Assert.Equal("late owned adds", Frame());
        EngineObject.DestroyNow(owner.GameObject);
        FrameUpdateManager.DelUpdate(adds);
        Assert.Equal("late", Frame());
        FrameUpdateManager.DelUpdate(late);
        // Taken out and put back between two frames, the call must be neither lost nor doubled.
        FrameUpdateManager.AddUpdate(null, 1, late);
        Assert.Equal("late", Frame());
    }

    [Fact]
    public void ThingsGoAfterTheirTimeAndTheManagerAfterThem()
    {
        using var stage = new Stage();
        // With the clock held, the delays below depend on the times given here and not on the
        // speed of the machine.
        Stage.HoldClock();
        GameObject now = new("Now"), soon = new("Soon");
        FrameUpdateManager.AddDestroy(now, 0);
        FrameUpdateManager.AddDestroy(soon, 0.05f);
        stage.Frame();
        // The variables still refer to objects, so == null asks whether the engine has destroyed
        // them; Assert.Null would look at the reference.
        Assert.True(now == null && soon != null);
        Stage.HoldClock(0.06);
        stage.Frame(2);
        Assert.True(soon == null);
        Stage.HoldClock(0.002);
        stage.Frame(2);
        Assert.Null(GameObject.FindFirst<FrameUpdateManager>());
    }

    /// <summary>Asks for updates in the frame in which the last thing goes, and the manager with it.</summary>
    private sealed class LateComer : Behaviour
    {
        public Transform? Last;
        public int Calls;

        protected override void LateUpdate()
        {
            // As long as Last is below the comer it has a parent. Its destruction takes the parent
            // away, and this goes on once, as Last is then cleared.
            if (Last is not { Parent: null })
                return;
            Last = null;
            FrameUpdateManager.AddLateUpdate(null, 0, _ => Calls++);
        }
    }

    [Fact]
    public void WhoComesWhileTheManagerGoesIsCalled()
    {
        using var stage = new Stage();
        var comer = new GameObject("Comer").AddComponent<LateComer>();
        comer.Last = new GameObject("Last").Transform;
        comer.Last.SetParent(comer.Transform, false);
        FrameUpdateManager.AddDestroy(comer.Last.GameObject, 0.01f);
        Stage.HoldClock(0.02);
        stage.Frame(5);
        // One call could come from the manager that is going, so at least two are needed. More
        // than five would be more than one a frame.
        Assert.InRange(comer.Calls, 2, 5);
    }

    [Fact]
    public void NothingIsCalledAfterTheGameInWhichItWasWanted()
    {
        using var stage = new Stage();
        var (calls, thing) = (0, new GameObject("Thing"));
        FrameUpdateManager.AddDestroy(thing, 60);
        FrameUpdateManager.AddUpdate(null, 0, _ =>
        {
            // The session ends from inside a running call, the hardest moment for the list that is
            // being gone through.
            if (++calls == 2)
                Quarn.Runtime.GameSession.End();
        });
        stage.Frame(5);
        // The thing was due after 60 seconds but goes with the session, and three further frames
        // bring no more calls.
        Assert.Equal((2, true), (calls, thing == null));
        FrameUpdateManager.AddUpdate(null, 0, _ => calls++);
        stage.Frame();
        // A registration after the end works again, and the old call doesn't come back with it: 2
        // + 1 = 3.
        Assert.Equal(3, calls);
    }
}
