/*
 * Lets troops and their soldiers march through frames of 0.05 seconds and checks where they are
 * and what they report. Many tests run twice, as isNew makes TroopStage create one of two kinds of
 * troop that have to agree, save where a case names different results. Arrivals and pauses are
 * noted in stage.Told as id and success; a handler given to Listen takes the place of that note,
 * so some handlers write it themselves. Handlers may start, place or destroy troops in the midst
 * of a report, and several tests depend on just that.
 */
using System;
using System.Collections.Generic;
using System.Linq;
using Brimhold.Engine;
using Brimhold.Game.ScriptApi;
using Brimhold.Game.Tests.Crowds;
using Brimhold.Game.Troops;
using Brimhold.Toolkit.Effects;
using Xunit;

namespace Brimhold.Game.Tests.Troops;

public class MarchTests
{
    private static readonly Vector3 end = new(20, 0.1f, 0);

    private static void Same(Vector3 wanted, Vector3 found, float tolerance = 0.01f) =>
        Assert.True((wanted - found).Length < tolerance, $"{found} instead of {wanted}");

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void ATroopArrivesInTimeAndGoesOnFromStepToStep(bool isNew)
    {
        using var stage = new TroopStage();
        var troop = TroopStage.AddTroop(7, isNew, new Vector3(0, 0.1f, 0));
        troop.StartMove(end, 2);
        stage.Frame(20);
        // Twenty frames are 1 of 2 seconds, so half of the 20 units is done. The tolerance is a
        // little more than the 0.5 that one frame covers.
        Same(new Vector3(10, 0.1f, 0), troop.Transform.Position, 0.6f);
        Assert.Empty(stage.Told);
        TroopStage.Listen(isNew, (id, done) =>
        {
            stage.Told.Add((id, done));
            troop.StartMove(new Vector3(20, 0.1f, 20), 2);
        });
        // The arrival is due at frame 40 and these frames lead to 42. The handler begins the next
        // step at once, so that after 60 frames in all this one is half done too.
        stage.Frame(22);
        Assert.Equal([(7, true)], stage.Told);
        stage.Frame(18);
        Same(new Vector3(20, 0.1f, 10), troop.Transform.Position, 0.6f);
        Same(Vector3.Forward, troop.Transform.Forward);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void ScriptsAskTheTroopHowItCounts(bool isNew)
    {
        using var stage = new TroopStage();
        using var lua = new LuaHost();
        lua.AddAssembly(typeof(GameObject).Assembly);
        lua.AddAssembly(typeof(TroopEntity).Assembly);
        lua.Set("troop", TroopStage.AddTroop(7, isNew));
        // The cell goes into one number, 2 * 65536 + 1 = 131073, with the first coordinate in the
        // lower half. The move stops after 3 of the 9 units.
        Assert.Equal([131073L, 3.0], lua.Run("""
            local place = troop:VectorMoveTowards(cs.Vector3(0, 0, 0), cs.Vector3(9, 0, 0), 3)
            return troop:ToBitByAxialPos(1, 2), place.x
            """, "test"));
    }

    [Fact]
    public void CellsAreToldOnTheWay()
    {
        using var stage = new TroopStage();
        var troop = TroopStage.AddTroop(7, false, new Vector3(-5, 0.1f, -5));
        var cells = new List<(int, int, long, float)>();
        WorldObjsMgr.Instance.SetUpdateTroopPos((type, id, cell) => cells.Add((type, id, cell, MathF.Round(troop.Transform.Position.x))));
        // The cells expected below read as -1 * 65536 + 0 = -65536 and -1 * 65536 + 1 = -65535, so
        // r stays at -1 while q goes from 0 to 1.
        troop.StartMove(new Vector3(15, 0.1f, -5), 2);
        stage.Frame(45);
        // One cell after another, and once more at the end: q in the lower half, r below zero.
        Assert.Equal([(1, 7, -65536, 2), (1, 7, -65536, 9), (1, 7, -65535, 15)], cells);
    }

    [Theory]
    [InlineData(false, 1)]
    [InlineData(true, 0)]
    public void WhoHearsOfTheLastCellMaySendTheTroopOnOrAway(bool isDestroyed, int arrivals)
    {
        using var stage = new TroopStage();
        var troop = (TroopEntity)TroopStage.AddTroop(7, false, new Vector3(0, 0.1f, 0));
        var isTold = false;
        WorldObjsMgr.Instance.SetUpdateTroopPos((_, _, _) =>
        {
            // Acts on the first report alone; otherwise the cells of the new march would start it
            // again and it would never end.
            if (isTold)
                return;
            isTold = true;
            if (isDestroyed)
                OpenTroopEntity.DestroyTroopObject(troop);
            else
                troop.StartMove(new Vector3(4, 0.1f, 4), 1);
        });
        // The march is due after 4 frames, but the handler sends the troop on or away before the
        // arrival is told, so ten frames bring none. The new march takes one second and ends
        // within the next twenty, with the only arrival, unless the troop is gone.
        troop.StartMove(new Vector3(4, 0.1f, 0), 0.2f);
        stage.Frame(10);
        Assert.Empty(stage.Told);
        stage.Frame(20);
        Assert.Equal(arrivals, stage.Told.Count);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void SoldiersStayWithATroopThatIsCalledAwayFromAFight(bool isNew)
    {
        using var stage = new TroopStage();
        var troop = TroopStage.AddTroop(1, isNew, new Vector3(0, 0.1f, 0));
        var soldier = TroopStage.AddSoldier(troop, 2, 0);
        // Sends the soldier off from his place beside the troop, so that he has a way to catch up
        // when the troop leaves.
        troop.SetSoldierMove(soldier, 10, -8, 0, 0, -1);
        stage.Frame(5);
        troop.StartMove(end, 1);
        TroopStage.Listen(isNew, (_, done) =>
        {
            if (done)
                troop.EndMove();
        });
        stage.Frame(100);
        // His place is 2 units from the troop, so 2.1 means that he is back in it.
        Same(troop.Transform.Position, troop.GetSoldierPos(soldier), 2.1f);

        // Nor does he leave one that is placed elsewhere.
        troop.SetSoldierMove(soldier, 10, -8, 0, 0, -1);
        stage.Frame(5);
        troop.SetCurrent(new Vector3(0, 0.1f, 90), 0, false);
        stage.Frame(100);
        Same(troop.Transform.Position, troop.GetSoldierPos(soldier), 2.1f);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void SoldiersDontJumpBetweenTwoSteps(bool isNew)
    {
        using var stage = new TroopStage();
        var troop = TroopStage.AddTroop(1, isNew, new Vector3(0, 0.1f, 0));
        var soldier = TroopStage.AddSoldier(troop, 2, 0);
        TroopStage.Listen(isNew, (id, done) =>
        {
            stage.Told.Add((id, done));
            // Puts the troop exactly on the end of the step before it begins the next one, while
            // the soldier is still walking to the old goal.
            troop.SetCurrent(end * stage.Told.Count, 0, false);
            troop.StartMove(end * (stage.Told.Count + 1), 5);
        });
        troop.StartMove(end, 5);
        // A step takes 100 frames. Stopping at 95 and looking at twenty single frames covers the
        // change from one to the next, where a jump would show.
        stage.Frame(95);
        for (var i = 0; i < 20; i++)
        {
            stage.Frame();
            // The troop walks towards x, so a place 2 to its right lies 2 below it in z.
            Same(new Vector3(0, 0, -2), troop.GetSoldierPos(soldier) - troop.Transform.Position, 0.3f);
        }
        Assert.Single(stage.Told);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void ATroopStaysWhereItIsPlacedAfterItsMarch(bool isNew)
    {
        using var stage = new TroopStage();
        var troop = TroopStage.AddTroop(1, isNew);
        troop.StartMove(end, 0.5f);
        // The march lasts 10 frames, so it is over and reported before the troop is placed
        // elsewhere.
        stage.Frame(12);
        Assert.Contains((1, true), stage.Told);
        var elsewhere = new Vector3(3, 0, 30);
        troop.SetCurrent(elsewhere, 0, false);
        stage.Told.Clear();
        stage.Frame(20);
        Same(elsewhere, troop.Transform.Position);
        Assert.Empty(stage.Told);

        // The next step has taken all its time before it begins, in the midst of another one.
        troop.StartMove(end, 5);
        stage.Frame(3);
        // The second argument is the time that the next step has already used. With 2 of its 2
        // seconds gone, the troop arrives within StartMove, before another frame runs, and the
        // later frames must not report it again.
        troop.SetCurrent(elsewhere, 2, false);
        troop.StartMove(new Vector3(9, 0, 9), 2);
        Assert.Equal([(1, true)], stage.Told);
        stage.Frame(10);
        Same(new Vector3(9, 0, 9), troop.Transform.Position);
        Assert.Single(stage.Told);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void WhoHearsOfAnArrivalMaySendOnOthersThatArriveWithIt(bool isNew)
    {
        using var stage = new TroopStage();
        var troops = new[] { 1, 2 }.Select(id => TroopStage.AddTroop(id, isNew)).ToArray();
        foreach (var troop in troops)
            troop.StartMove(end, 0.5f);
        // Both troops arrive in the same frame. The report of the first sends both on, so the
        // second is no longer at its goal and must not be reported.
        TroopStage.Listen(isNew, (id, done) =>
        {
            stage.Told.Add((id, done));
            foreach (var troop in troops)
                troop.StartMove(new Vector3(20, 0.1f, 50), 50);
        });
        stage.Frame(20);
        Assert.Equal([(1, true)], stage.Told);
    }

    [Fact]
    public void AStepOnTheSpotDoesntTurnTheTroop()
    {
        using var stage = new TroopStage();
        var troop = TroopStage.AddTroop(1, false);
        // Faces away from the default direction first, so that an unwanted turn would show.
        troop.SetTroopDir(Vector3.Zero, Vector3.Right);
        // It marches a little above the ground.
        troop.StartMove(Vector3.Zero, 1);
        Same(Vector3.Right, troop.Transform.Forward);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void SoldiersGoWithATroopThatWasNeverSeen(bool isLostWithItsMap)
    {
        using var stage = new TroopStage();
        var map = new GameObject("Map");
        // Switched off before the troop is made under it, so the troop is never active. Its
        // soldier must still go, whether the troop or the map above it is destroyed.
        map.SetActive(false);
        var troop = OpenTroopEntity.CreateTroopObject("Troop", map).GetComponent<TroopEntity>()!;
        var soldier = TroopStage.AddSoldier(troop, 1, 1);
        if (isLostWithItsMap)
            EngineObject.DestroyNow(map);
        else
            OpenTroopEntity.DestroyTroopObject(troop);
        stage.Frame();
        Assert.Null(stage.Crowds.Crowds.GetEntity(soldier));
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void ATroopThatIsPlacedOnItsWayWalksOnFromThere(bool isNew)
    {
        using var stage = new TroopStage();
        var troop = TroopStage.AddTroop(1, isNew, new Vector3(0, 0.1f, 0));
        troop.StartMove(end, 2);
        stage.Frame(10);
        // The march keeps its speed of 10 units a second, not its remaining time: the 10 units
        // back to the goal take 20 frames, so z is 5 after ten of them, and twelve more bring the
        // arrival.
        troop.SetCurrent(new Vector3(20, 0.1f, 10), 0, false);
        stage.Frame(10);
        Same(new Vector3(20, 0.1f, 5), troop.Transform.Position, 0.6f);
        stage.Frame(12);
        Assert.Contains((1, true), stage.Told);
    }

    [Theory]
    [InlineData(false, 1)]
    [InlineData(true, 2)]
    public void APausedTroopSaysSoAndStands(bool isNew, int times)
    {
        using var stage = new TroopStage();
        var troop = TroopStage.AddTroop(1, isNew);
        troop.StartMove(end, 2);
        stage.Frame(10);
        troop.Pause();
        // A pause is reported as not done, once by one kind of troop and twice by the other.
        Assert.Equal(Enumerable.Repeat((1, false), times), stage.Told);
        var place = troop.Transform.Position;
        stage.Frame(10);
        Same(place, troop.Transform.Position);
    }

    [Fact]
    public void OutOfViewATroopMovesSeldomAndMissesNothing()
    {
        using var stage = new TroopStage();
        var troop = TroopStage.AddTroop(1, false, new Vector3(500, 0.1f, 0));
        troop.SetCameraLimit(true);
        stage.Frame();
        Assert.False(troop.GameObject.ActiveSelf);
        // One unit a second makes 0.05 for a frame. The hidden troop stands for 40 frames and
        // catches up in the next one, at 41 * 0.05 = 2.05.
        troop.StartMove(new Vector3(500, 0.1f, 60), 60);
        stage.Frame(40);
        Assert.Equal(0, troop.Transform.Position.z);
        stage.Frame();
        Same(new Vector3(500, 0.1f, 41 * 0.05f), troop.Transform.Position);
        stage.Frame(20);
        // Lifting the limit brings the troop up to date at once, without waiting for a frame.
        troop.SetCameraLimit(false);
        Same(new Vector3(500, 0.1f, 61 * 0.05f), troop.Transform.Position);
        Assert.True(troop.GameObject.ActiveSelf);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void SoldiersKeepTheirPlacesWhenTheTroopTurnsAndComesIntoView(bool isNew)
    {
        using var stage = new TroopStage();
        var troop = TroopStage.AddTroop(1, isNew, new Vector3(0, 0.1f, 0));
        var soldier = TroopStage.AddSoldier(troop, 2, 0);
        troop.StartMove(new Vector3(100, 0.1f, 0), 100);
        stage.Frame(200);
        // He was at the right hand of a troop that looked ahead, and still is now that it looks to the right.
        Same(new Vector3(0, 0, -2), troop.GetSoldierPos(soldier) - troop.Transform.Position, 0.06f);
        Same(Vector3.Right, stage.Crowds.Crowds.GetEntity(soldier)!.Rotation * Vector3.Forward);
        // Somebody who joins during the march has to turn to its direction as well.
        var recruit = TroopStage.AddSoldier(troop, -2, 0);
        stage.Frame(40);
        Same(Vector3.Right, stage.Crowds.Crowds.GetEntity(recruit)!.Rotation * Vector3.Forward);
        troop.SetRunning(false);
        Assert.False(stage.Crowds.Crowds.GetEntity(soldier)!.Activate);
        troop.SetRunning(true);
        // Looked at before a frame has run, because a soldier who comes back at an old place would
        // be seen there for a moment.
        Same(new Vector3(0, 0, -2), troop.GetSoldierPos(soldier) - troop.Transform.Position, 0.06f);
        stage.Frame(2);
        Same(new Vector3(0, 0, -2), troop.GetSoldierPos(soldier) - troop.Transform.Position, 0.06f);
        troop.ClearSoldier(soldier);
        Assert.Null(stage.Crowds.Crowds.GetEntity(soldier));
        // For a soldier it doesn't have, the troop answers with its own place.
        Same(troop.Transform.Position, troop.GetSoldierPos(soldier));
    }

    [Fact]
    public void AnEffectThatComesLateDoesntGoToWhoeverHasTheSoldiersFigureNow()
    {
        using var stage = new CrowdStage(write: files => files.WriteTemplate("effects", "Puff"));
        List<GameObject?> told = [];
        foreach (var leaves in new[] { false, true })
        {
            var soldier = stage.AddSoldier("Spearman", Vector3.One);
            LuaHelper.PlayTroopEntityEffect(soldier.GetHashCode(), "Puff", 1, told.Add);
            // The effect is still being loaded, so it has to appear where the soldier is by then.
            // If he is removed in the meantime, it appears where he was when it was asked for.
            soldier.Position = Vector3.Up;
            if (leaves)
            {
                stage.Crowds.RemoveModelEntity(soldier.GetHashCode());
                // Adds soldiers until the removed figure is surely among them. Unless it is in use
                // again, the test couldn't tell whether the effect goes to its new owner.
                Assert.Contains(soldier, Enumerable.Range(0, 100).Select(_ => stage.AddSoldier("Archer", Vector3.Up)));
            }
            // Counts on the effect not having come yet; otherwise the wait below would look for
            // one more than was asked for.
            var count = told.Count;
            stage.Files.Until(() => told.Count > count);
            Assert.Equal(leaves ? Vector3.One : Vector3.Up, told[^1]!.Transform.Position);
        }
        // An effect that doesn't exist is reported too, with null, so that the caller doesn't wait
        // for ever.
        LuaHelper.PlayTroopEntityEffect(stage.AddSoldier("Archer", Vector3.Up).GetHashCode(), "Nothing", 1, told.Add);
        stage.Files.Until(() => told.Count > 2);
        Assert.Null(told[2]);
        EffectHelper.Clear();
    }

    [Fact]
    public void AMarchAllocatesNothing()
    {
        using var stage = new TroopStage();
        var troop = TroopStage.AddTroop(1, false);
        TroopStage.AddSoldier(troop, 2, 0);
        troop.StartMove(new Vector3(1000, 0.1f, 0), 1000);
        // The first frames may still allocate while things are set up, so they are left out of the
        // measurement. The march of 1000 seconds doesn't end during it.
        stage.Frame(200);
        Assert.Equal(0, Stage.Allocated(() => stage.Frame(10)));
    }
}
