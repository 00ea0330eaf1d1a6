using System;
using System.Collections.Generic;
using System.Linq;
using Brimhold.Engine;
using Brimhold.Toolkit.Resources;
using Quarn.Modular.Ioc;
using Xunit;

namespace Brimhold.Game.Tests.Resources;

public sealed class AssetPoolTests : IDisposable
{
    private readonly BundleStage stage = new();
    private readonly AssetPoolModule pools = new();
    private readonly List<EngineObject?> answers = [];

    public AssetPoolTests()
    {
        stage.WriteTemplate("ui", "Door");
        for (var i = 0; i < 15; i++)
            stage.WriteTemplate("town", $"Gate{i}");
        stage.Content.Write("town/Ring.template.json", """
            { "objects": [
              { "id": 1, "name": "Ring", "layer": 9, "components": [{ "type": "Transform", "fields": { "localRotation": { "x": 90, "y": 0, "z": 0 }, "localScale": { "x": 2, "y": 2, "z": 2 } } }] },
              { "id": 2, "parent": 1, "name": "Spark", "components": [{ "type": "Transform" }] },
              { "id": 3, "parent": 1, "name": "Glow", "layer": 10, "components": [{ "type": "Transform" }] } ] }
            """);
        stage.Start();
        Engine.Tests.Stage.HoldClock();
        pools.Init();
        IocHelper.InjectIocContext(pools);
        pools.Start();
        stage.Updates.Add(pools.Update);
    }

    private string Report
    {
        get
        {
            var text = new System.IO.MemoryStream();
            var writer = new System.IO.StreamWriter(text);
            pools.ShowDetailMemory(writer);
            writer.Flush();
            return string.Join(';', System.Text.Encoding.UTF8.GetString(text.ToArray()).Split('\n')[1..^2].Select(l => l.Trim()));
        }
    }

    public void Dispose()
    {
        pools.Dispose();
        AssetPoolModule.bEnableMutiFrame = true;
        stage.Dispose();
    }

    [Fact]
    public void WhatComesBackIsLentAgain()
    {
        pools.RequestAsset("Door", false, answers.Add);
        var door = (GameObject)answers[0]!;
        door.Transform.LocalPosition = Vector3.One;
        pools.RecyleAsset(door);
        Assert.Equal((new Vector3(0, -10000, 0), true), (door.Transform.Position, door.ActiveInHierarchy));
        pools.RequestAsset("Door", false, answers.Add);
        pools.RequestAsset("Door", false, answers.Add);
        Assert.Same(door, answers[1]);
        Assert.NotSame(door, answers[2]);

        // One that the borrower ends, one that ends with its scene, and one that no pool has made.
        var stranger = new GameObject("Stranger");
        pools.RecyleAsset(stranger);
        Assert.Equal((true, false, false), (pools.DeleteByOutSide(door), pools.DeleteByOutSide(door), pools.DeleteByOutSide(stranger)));
        Assert.Null(stranger.Transform.Parent);
        Assert.Equal("object Name:Door , total:1 , Active:1, free:0", Report);
        EngineObject.DestroyNow(answers[2]);
        pools.CleanMemory();
        Assert.Equal("object Name:Door , total:0 , Active:0, free:0", Report);

        pools.RequestAsset("Nobody", false, answers.Add);
        Assert.Null(answers[3]);
    }

    [Theory, InlineData(true), InlineData(false)]
    public void TheNextBorrowerGetsNothingHidden(bool ofTheInterface)
    {
        pools.RequestAsset("Door", false, answers.Add);
        var door = (GameObject)answers[0]!;
        if (ofTheInterface)
            door.AddComponent<RectTransform>();
        door.Transform.LocalScale = new Vector3(2, 2, 2);
        door.CustomSetVisible(false);
        door.SetActive(false);
        pools.RecyleAsset(door);
        Assert.Equal((ofTheInterface ? new Vector3(2, 2, 2) : Vector3.One, false), (door.Transform.LocalScale, door.ActiveSelf));

        pools.RequestAsset("Door", false, answers.Add);
        door.Transform.LocalScale = new Vector3(3, 3, 3);
        door.CustomSetVisible(false);
        door.CustomSetVisible(true);
        Assert.Equal((new Vector3(3, 3, 3), true), (door.Transform.LocalScale, door.ActiveSelf));
    }

    [Fact]
    public void WhatComesBackIsTurnedAndSeenAsItsAuthorWantsIt()
    {
        pools.RequestAsset("Ring", false, answers.Add);
        var ring = (GameObject)answers[0]!;
        var made = Look();
        ring.SetLayerRecursively(5);
        ring.Transform.Rotation = Quaternion.Identity;
        ring.Transform.LocalScale = Vector3.One;
        EngineObject.DestroyNow(ring.Transform.Find("Spark")!.GameObject);
        // What a borrower has hung on it stays there, and is seen where the ring is.
        var (mark, other) = (new GameObject("Mark") { Layer = 5 }, new GameObject("Other") { Layer = 7 });
        mark.Transform.SetParent(ring.Transform);
        other.Transform.SetParent(mark.Transform);
        // Some give things back twice.
        pools.RecyleAsset(ring);
        pools.RecyleAsset(ring);
        pools.RequestAsset("Ring", false, answers.Add);
        Assert.Same(ring, answers[1]);
        Assert.Equal((made, 9, 7), (Look(), mark.Layer, other.Layer));

        (Quaternion, Vector3, int, int) Look() =>
            (ring.Transform.LocalRotation, ring.Transform.LocalScale, ring.Layer, ring.Transform.Find("Glow")!.GameObject.Layer);
    }

    [Fact]
    public void RequestsWithoutANameTakeNoPlaceFromOthers()
    {
        for (var i = 0; i < 12; i++)
            pools.RequestAssetAcrossFrames(null!, true, answers.Add);
        pools.RequestAsset(null!, true, answers.Add);
        Assert.Equal(13, answers.Count);
        pools.RequestAssetAcrossFrames("Door", true, answers.Add);
        stage.Until(() => answers.Count == 14);
        Assert.NotNull(answers[13]);
    }

    [Theory, InlineData(false), InlineData(true)]
    public void APoolIsFilledAheadOfNeed(bool async)
    {
        void Fill(int count)
        {
            var before = answers.Count;
            pools.RequestAsset("Door", async, answers.Add, eLoadType: ResourceLoadType.PreLoad, nPreloadCnt: count);
            stage.Until(() => answers.Count > before);
        }
        Fill(3);
        Assert.Equal("object Name:Door , total:3 , Active:0, free:3", Report);
        Fill(2);
        Fill(4);
        Assert.Equal([false, true, false], answers.Select(a => a is null));
        Assert.Equal("object Name:Door , total:4 , Active:0, free:4", Report);

        // The interface takes such objects for itself.
        var parent = new GameObject("Parent").Transform;
        GameObject? shown = null;
        ResourceLoader.Create().LoadUI("Door", parent, made => shown = made);
        Assert.Equal(("Door", parent, Vector3.Zero), (shown!.Name, shown.Transform.Parent, shown.Transform.LocalPosition));
        Assert.Equal("object Name:Door , total:3 , Active:0, free:3", Report);
        pools.RecyleAsset(shown);
        Assert.Equal("object Name:Door , total:3 , Active:0, free:3", Report);
        Assert.NotSame(parent, shown.Transform.Parent);
    }

    [Fact]
    public void WhatTheInterfaceTakesForItselfKeepsItsPictures()
    {
        stage.Content.Write("words/Hello.txt", "hello");
        stage.WriteTemplate("home", "Panel", "Hello");
        stage.Pack();
        stage.Module.ReloadAssetBundleResInfo();
        pools.RequestAsset("Panel", false, null, eLoadType: ResourceLoadType.PreLoad, nPreloadCnt: 1);
        GameObject? shown = null;
        ResourceLoader.Create().LoadUI("Panel", null, made => shown = made);

        stage.Frame(20, 0.3f);
        Assert.Equal("", Report); // the pool is empty and has gone
        stage.Module.CleanMemory();
        stage.Module.CleanMemory();
        Assert.True(shown!.GetComponent<BundleProbe>()!.text != null);
        EngineObject.DestroyNow(shown);
        stage.Module.CleanMemory();
        Assert.Null(stage.Find("home.bundle"));
    }

    [Fact]
    public void IdleObjectsEndAfterAWhileAndThenTheirPool()
    {
        pools.SetPoolDestroyTime(0.05f);
        pools.RequestAsset("Door", false, answers.Add);
        pools.RequestAsset("Door", false, answers.Add);
        pools.RecyleAsset(answers[0]);
        Engine.Tests.Stage.HoldClock(0.06);
        stage.Frame(20, 0.3f);
        Assert.True(answers[0] == null && answers[1] != null);
        Assert.Equal("object Name:Door , total:1 , Active:1, free:0", Report);
        pools.RecyleAsset(answers[1]);
        pools.ResetPoolDestroyTime();
        stage.Frame(20, 0.3f);
        Assert.True(answers[1] != null);
        pools.SetPoolDestroyTime(0);
        stage.Frame(20, 0.3f);
        Assert.Equal("", Report);
        pools.RequestAsset("Door", false, answers.Add);
        Assert.NotNull(answers[2]);
    }

    [Fact]
    public void RequestsThatCanWaitAreSpreadOverFrames()
    {
        for (var i = 0; i < 30; i++)
            pools.RequestAsset("Door", true, answers.Add);
        pools.RequestAsset("Door", false, answers.Add);
        Assert.Single(answers);
        stage.Frame();
        Assert.Equal(21, answers.Count);
        stage.Frame();
        Assert.Equal(31, answers.Count);

        // A failing one doesn't stop the others.
        using var log = new LogLines();
        pools.RequestAsset("Door", true, _ => throw new InvalidOperationException("no wish for doors"));
        pools.RequestAsset("Door", true, answers.Add);
        stage.Frame(2);
        Assert.Equal(32, answers.Count);
        Assert.Contains("no wish for doors", Assert.Single(log.Lines));
    }

    [Fact]
    public void FewAcrossFramesAreUnderWayAtOnce()
    {
        AssetPoolModule.bEnableMutiFrame = false;
        stage.Files.Downloads["town.bundle"] = null;
        for (var i = 0; i < 15; i++)
            pools.RequestAssetAcrossFrames($"Gate{i}", true, answers.Add);
        pools.RequestAssetAcrossFrames("Nobody", true, answers.Add);
        Assert.Equal(10, Report.Split(';').Length);
        stage.Files.Finish("town.bundle", false);
        Assert.Equal(10, answers.Count);
        stage.Files.Downloads["town.bundle"] = null;
        stage.Frame(3);
        Assert.Equal(13, Report.Split(';').Length);
        stage.Files.Finish("town.bundle", true);
        stage.Until(() => answers.Count == 16);
        Assert.Equal(5, answers.Count(a => a is not null));
    }

    [Fact]
    public void EndingTheModuleEndsItsObjects()
    {
        pools.RequestAsset("Door", false, answers.Add);
        pools.RequestAsset("Door", false, answers.Add);
        pools.RecyleAsset(answers[0]);
        var root = pools.assetPoolRoot;
        Quarn.Runtime.Collections.ClassPoolMgr.Reset(); // as on the way back to the login screen
        pools.Dispose();
        stage.Updates.Clear();
        stage.Frame();
        Assert.True(answers[0] == null && answers[1] == null && root == null);
        Assert.Equal(0, stage.Find("ui.bundle")!.RefCount);
    }

    [Fact]
    public void AStandingGameAllocatesNothing()
    {
        pools.RequestAsset("Door", false, answers.Add);
        pools.RequestAsset("Door", false, answers.Add);
        pools.RecyleAsset(answers[0]);
        Stand();
        Assert.Equal(0, Engine.Tests.Stage.Allocated(Stand));

        void Stand()
        {
            for (var i = 0; i < 100; i++)
            {
                // Long frames, so that both modules also look for what is unused.
                stage.Module.Update(0.5f);
                pools.Update(0.5f);
            }
        }
    }
}
