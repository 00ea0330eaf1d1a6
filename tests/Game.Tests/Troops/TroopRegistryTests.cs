using System;
using System.Collections.Generic;
using Brimhold.Engine;
using Brimhold.Game.Troops;
using Brimhold.Toolkit.Audio;
using Xunit;

namespace Brimhold.Game.Tests.Troops;

public class TroopRegistryTests
{
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void ScriptsMayAddAndRemoveTroopsWhenTheyAreTold(bool isNew)
    {
        using var stage = new TroopStage();
        TroopEntityBase first = TroopStage.AddTroop(1, isNew), second = TroopStage.AddTroop(2, isNew), third = null!;
        TroopStage.Listen(isNew, (id, _) =>
        {
            stage.Told.Add((id, true));
            if (third)
                return;
            third = TroopStage.AddTroop(3, isNew);
            third.StartMove(new Vector3(4, 0.1f, 0), 0.2f);
            var passing = TroopStage.AddTroop(4, isNew);
            Destroy(passing);
            Destroy(first);
            throw new InvalidOperationException("a script's fault");
        });
        first.StartMove(new Vector3(4, 0.1f, 0), 0.1f);
        second.StartMove(new Vector3(4, 0.1f, 0), 0.3f);
        for (var i = 0; i < 12; i++)
        {
            try
            {
                stage.Frame();
            }
            catch (InvalidOperationException)
            {
                // The game's root logs what a module fails with.
            }
        }
        Assert.Contains((2, true), stage.Told);
        Assert.Contains((3, true), stage.Told);
        Assert.Single(stage.Told, told => told.Id == 1);
        Assert.True(first.IsDestroyed);
    }

    [Fact]
    public void PlacesInTheServiceAreGivenToOneTroopAtATime()
    {
        using var stage = new TroopStage();
        var server = stage.Server;
        var told = new List<(int, bool)>();
        Transform At(float x) => new GameObject("Troop") { Transform = { Position = new Vector3(x, 0, 0) } }.Transform;
        int a = server.Add(At(0)), b = server.Add(At(0));
        server.Remove(a);
        server.Remove(a);
        Assert.Equal(a, server.Add(At(0)));
        Assert.NotEqual(a, server.Add(At(0)));

        // Both arrive in the same frame. Whoever is told first gives the other's place to somebody who hasn't moved yet.
        server.SetCallback((index, result) =>
        {
            told.Add((index, result));
            if (index != a)
                return;
            server.Remove(b);
            Assert.Equal(b, server.Add(At(50)));
        });
        server.Move(a, new Vector3(1, 0, 0), 100);
        server.Move(b, new Vector3(1, 0, 0), 100);
        stage.Frame();
        Assert.Equal([(a, true)], told);
        server.OnDeInit();
        Assert.Equal(-1, server.Add(At(0)));
    }

    [Fact]
    public void ATroopIsInViewAlsoInAWindowOfAnotherSize()
    {
        using var stage = new TroopStage(400, 200);
        var camera = stage.Crowds.Camera;
        bool Sees(float x, float y) => WorldObjsMgr.Instance.CheckTroopPointInside(camera.ScreenToWorld(new Vector3(x * Screen.Width, y * Screen.Height, 50)));
        foreach (var (width, height) in new[] { (400, 200), (200, 300) })
        {
            EngineHost.Current!.Resize(width, height);
            stage.Frame();
            Assert.Equal(width, Screen.Width);
            // A little beyond each side; soldiers reach farther up than down.
            Assert.Equal((true, true, false), (Sees(0.5f, 0.5f), Sees(-0.06f, 0.5f), Sees(-0.08f, 0.5f)));
            Assert.Equal((true, false, true, false), (Sees(1.06f, 0.5f), Sees(1.08f, 0.5f), Sees(0.5f, 1.06f), Sees(0.5f, 1.08f)));
            Assert.Equal((true, false), (Sees(0.5f, -0.26f), Sees(0.5f, -0.28f)));
        }
        stage.Crowds.Camera.GameObject.SetActive(false);
    }

    [Fact]
    public void AnObjectCanBeATroopForAWhile()
    {
        using var stage = new TroopStage();
        Assert.Null(OpenTroopEntity.CreateEntity(null, 0));
        var camp = new GameObject("Camp");
        var troop = OpenTroopEntity.CreateEntity(camp, 3)!;
        Assert.Equal((new Vector3(0, 10, 0), Layers.Player), (troop.selfBox!.Center, camp.Layer));
        var soldier = troop.CreateSoldier();
        OpenTroopEntity.DestroyEntity(troop);
        stage.Frame(2);
        Assert.False(camp.IsDestroyed);
        Assert.False(camp.GetComponent<TroopEntityBase>() || camp.GetComponent<AudioTroop>() || camp.GetComponent<AmbientSound>() || camp.GetComponent<BoxCollider>());
        Assert.Null(stage.Crowds.Crowds.GetEntity(soldier));
    }

    private static void Destroy(TroopEntityBase troop)
    {
        if (troop is TroopEntity usual)
            OpenTroopEntity.DestroyTroopObject(usual);
        else
            OpenNewTroopEntity.DestroyTroopObject((NewTroopEntity)troop);
    }
}
