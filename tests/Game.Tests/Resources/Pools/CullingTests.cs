using System;
using System.Linq;
using Brimhold.Engine;
using Brimhold.Toolkit.Resources;
using Brimhold.Toolkit.Settings;
using Quarn.Modular.Job;
using Assert = Xunit.Assert;
using FactAttribute = Xunit.FactAttribute;

namespace Brimhold.Game.Tests.Resources;

public sealed class CullingTests : IDisposable
{
    private readonly Stage stage = new();
    private readonly Camera camera;

    public CullingTests()
    {
        camera = new GameObject("Camera").AddComponent<Camera>();
        (camera.FieldOfView, camera.Aspect) = (60, 1);
        new GameObject("GameApp").AddComponent<GameConfig>().worldCamera = camera;
    }

    public void Dispose() => stage.Dispose();

    [Fact]
    public void WhatIsOutOfViewIsHiddenAfterAWhileAndShownAtOnce()
    {
        var ahead = House(0, 0, 10);
        var margin = House(7, 0, 10);
        var houses = Enumerable.Range(0, 40).Select(i => House(100 + i, 0, 10)).ToList();
        Pass(10);
        Assert.True(ahead.ActiveSelf && houses.TrueForAll(h => h.ActiveSelf));
        InstnaceCullingJob.RemoveInstance(houses[0]);
        EngineObject.DestroyNow(houses[1]);
        Pass(15);
        Assert.True(houses[2].ActiveSelf);
        Pass(16);
        Assert.True(ahead.ActiveSelf && margin.ActiveSelf && houses[0].ActiveSelf);
        Assert.DoesNotContain(houses[2..], h => h.ActiveSelf);

        camera.Transform.Position = new Vector3(100, 0, 0);
        Pass(17);
        Assert.True(houses[2].ActiveSelf);
        camera.enabled = false;
        Pass(18);
        Pass(24);
        Assert.False(houses[2].ActiveSelf || ahead.ActiveSelf);
    }

    [Fact]
    public void AHouseIsSeenWhereItStandsNowAndWithAllItsParts()
    {
        var carried = House(100, 0, 10);
        var wide = House(20, 0, 10);
        var wing = new GameObject("Wing").AddComponent<SpriteRenderer>();
        wing.Transform.SetParent(wide.Transform, false);
        Pass(10);
        Pass(16);
        Assert.False(carried.ActiveSelf || wide.ActiveSelf);

        carried.Transform.Position = new Vector3(0, 0, 10);
        wing.Bounds = new Bounds(new Vector3(12, 0, 10), new Vector3(16, 1, 1)); // reaches into the view, which ends at 5.8
        Pass(17);
        Pass(18);
        Assert.True(carried.ActiveSelf && wide.ActiveSelf);
        Pass(30);
        Assert.True(carried.ActiveSelf && wide.ActiveSelf);
    }

    /// <summary>Hiding runs hooks, and a building that is hidden may leave the list just then.</summary>
    [Fact]
    public void TheListMayChangeWhileTheJobRuns()
    {
        var jobs = new AsyncJobSystem();
        jobs.Init();
        jobs.Start();
        var houses = Enumerable.Range(0, 50).Select(i => House(100, i, 0)).ToList();
        houses.ForEach(h => h.AddComponent<LeavingHouse>());
        var end = DateTime.UtcNow.AddSeconds(0.3);
        for (var second = 10; DateTime.UtcNow < end; second++)
        {
            jobs.Update(0.01f);
            Pass(second);
            foreach (var house in houses)
            {
                house.SetActive(true);
                InstnaceCullingJob.AddInstance(house);
            }
        }
        houses.ForEach(InstnaceCullingJob.RemoveInstance);
        Assert.False(AJobSystem.jobSystem!.DoJobUpdate(0, 0, null));
        jobs.Dispose();
    }

    private static GameObject House(float x, float y, float z)
    {
        var house = new GameObject("House");
        house.Transform.Position = new Vector3(x, y, z);
        InstnaceCullingJob.AddInstance(house);
        InstnaceCullingJob.AddInstance(house);
        return house;
    }

    private static void Pass(int second)
    {
        InstnaceCullingJob.Instance.Update(0);
        InstnaceCullingJob.Instance.RunPass(second);
        InstnaceCullingJob.Instance.Update(0);
    }
}

public sealed class LeavingHouse : Behaviour
{
    protected override void OnDisable() => InstnaceCullingJob.RemoveInstance(GameObject);
}
