using System;
using System.Collections.Generic;
using System.Linq;
using Brimhold.Engine;
using Brimhold.Toolkit.Crowds;
using Brimhold.Toolkit.Resources;
using Quarn.Runtime.Driving.Motion;
using Xunit;

namespace Brimhold.Game.Tests.Crowds;

public sealed class CompositeTests : IDisposable
{
    private readonly CrowdStage stage = new(write: files =>
    {
        foreach (var part in new[] { "Wall", "Roof", "Flag" })
            files.WriteTemplate("parts", part);
        files.Content.Write("parts/Tower.template.json", """
            { "objects": [
              { "id": 1, "name": "Tower", "components": [ { "type": "Transform" }, { "type": "UnionPrefab", "fields": { "unionItems": [
                { "assetName": "Wall", "parent": { "ref": 1 }, "nodePath": "wall" }, { "assetName": "Flag", "parent": { "ref": 1 }, "nodePath": "flag", "limitKeys": [2] } ] } } ] } ] }
            """);
        files.Content.Write("parts/Hut.template.json", """
            { "objects": [
              { "id": 1, "name": "Hut", "components": [ { "type": "Transform" }, { "type": "UnionPrefab", "fields": { "initKey": 1, "unionItems": [
                { "assetName": "Wall", "parent": { "ref": 1 }, "nodePath": "wall", "limitKeys": [1] }, { "assetName": "Roof", "parent": { "ref": 1 }, "nodePath": "roof", "limitKeys": [2] } ] } } ] } ] }
            """);
        files.Content.Write("parts/Fence.template.json", """
            { "objects": [ { "name": "Fence", "components": [ { "type": "Transform" },
              { "type": "MeshFilter", "fields": { "mesh": { "builtin": "Quad" } } }, { "type": "MeshRenderer", "enabled": false, "fields": { "materials": [{ "builtin": "Lit/Colour" }] } } ] } ] }
            """);
    });

    private readonly List<string> told = [];

    public void Dispose() => stage.Dispose();

    private static UnionPrefabItem Part(string asset, GameObject parent, params int[] keys) =>
        new() { assetName = asset, parent = parent, nodePath = asset, limitKeys = [.. keys], type = asset == "Fence" ? UnionPrefabType.GPUSkin : UnionPrefabType.Model };

    private UnionPrefab Build(params (string Asset, int[] Keys)[] parts)
    {
        var house = new GameObject("House").AddComponent<UnionPrefab>();
        house.bRoot = false;
        house.unionItems.AddRange(parts.Select(p => Part(p.Asset, house.GameObject, p.Keys)));
        return house;
    }

    private static string[] Parts(Component house) => [.. house.GetComponentsInChildren<Transform>(true).Skip(1).Select(t => t.Name).Order()];

    private void WaitForParts(Component house, params string[] parts) => stage.Files.Until(() => Parts(house).SequenceEqual(parts), string.Join(", ", parts));

    [Fact]
    public void AKeyExchangesWhatDiffersAndNothingElse()
    {
        var house = Build(("Wall", []), ("Roof", [1]), ("Tower", [1, 2]), ("Missing", []));
        house.SetItemFinishCB((path, _) => told.Add(path));
        house.RunUnion(1, () => told.Add("done"));
        house.ChangeUnionKey(2);
        Assert.False(house.bLoad);
        stage.Files.Until(() => told.Contains("done"));
        WaitForParts(house, "Flag", "Tower", "Wall", "Wall");
        Assert.Equal("done", told[^1]);
        told.Clear();
        house.SetItemFinishCB((path, _) => told.Add(path));
        house.ChangeUnionKey(0);
        house.ChangeUnionKey(0);
        Assert.Equal(["Tower", "Wall"], told.Order());
        house.ChangeUnionKey(1);
        WaitForParts(house, "Roof", "Tower", "Wall", "Wall");
        house.Clear();
        Assert.Empty(Parts(house));
    }

    [Fact]
    public void PartsOfAnEarlierRunGoBackWithAllThatHangsOnThem()
    {
        var house = Build(("Tower", []), ("Wall", []));
        var done = 0;
        house.RunUnion(2, () => told.Add("never"));
        house.Clear();
        house.RunUnion(1, () => done++);
        stage.Files.Until(() => house.bLoad);
        stage.Frame(20);
        Assert.Equal(1, done);
        WaitForParts(house, "Tower", "Wall", "Wall");
        Assert.Empty(told);
        // The tower comes back from the pool without the parts of another look.
        house.ChangeUnionKey(2);
        WaitForParts(house, "Flag", "Tower", "Wall", "Wall");
        EngineObject.DestroyNow(house.GameObject);
        var next = Build(("Tower", []));
        next.RunUnion(1, () => done++);
        stage.Files.Until(() => done == 2);
        stage.Frame(20);
        Assert.Equal(["Tower", "Wall"], Parts(next));
    }

    [Fact]
    public void WhatWasAPartIsWholeForWhoeverBorrowsItByItself()
    {
        var house = Build(("Tower", []));
        house.RunUnion(1, null);
        WaitForParts(house, "Tower", "Wall");
        var tower = house.GetComponentsInChildren<UnionPrefab>()[1];
        house.Clear();
        Lend();
        WaitForParts(tower, "Wall");
        GiveBack();
        Lend();
        tower.RunUnion(2, null);
        WaitForParts(tower, "Flag", "Wall");
        stage.Frame(5);
        Assert.Equal(["Flag", "Wall"], Parts(tower));
        GiveBack();
        Lend();
        GiveBack();
        stage.Frame(5);
        Assert.False(tower.IsLoad());

        void Lend() => stage.Pool.RequestAsset("Tower", false, lent =>
        {
            Assert.Same(tower.GameObject, lent);
            tower.GameObject.SetActive(true);
        });

        void GiveBack()
        {
            tower.Clear();
            tower.GameObject.SetActive(false);
            stage.Pool.RecyleAsset(tower.GameObject);
        }
    }

    [Fact]
    public void WhoeverBorrowsACompositeChoosesItsLookBeforeItIsSeen()
    {
        stage.Pool.RequestAsset("Hut", false, null, eLoadType: ResourceLoadType.PreLoad);
        stage.Frame(5);
        var yard = new GameObject("Yard").Transform;
        for (var time = 0; time < 2; time++)
        {
            // It is kept out of sight until the realm has told its level.
            yard.GameObject.SetActive(false);
            var hut = Lend();
            stage.Frame(5);
            Assert.Empty(Parts(hut));
            var done = 0;
            hut.RunUnion(2, () => done++);
            yard.GameObject.SetActive(true);
            WaitForParts(hut, "Roof");
            stage.Frame(5);
            Assert.Equal((1, 1), (done, Parts(hut).Length));
            GiveBack(hut);

            // One that has been given back unseen waits as it is.
            yard.GameObject.SetActive(false);
            hut = Lend();
            stage.Frame(5);
            GiveBack(hut);
            stage.Frame(5);
            Assert.Empty(Parts(hut));

            yard.GameObject.SetActive(true);
            WaitForParts(hut = Lend(), "Wall");
            GiveBack(hut);
        }

        UnionPrefab Lend()
        {
            UnionPrefab? hut = null;
            stage.Pool.RequestAsset("Hut", false, lent => hut = ((GameObject)lent!).GetComponent<UnionPrefab>());
            hut!.Transform.SetParent(yard, false);
            return hut;
        }

        void GiveBack(UnionPrefab hut)
        {
            hut.Clear();
            stage.Pool.RecyleAsset(hut.GameObject);
        }
    }

    [Fact]
    public void APartIsSwitchedOnAnewEachTimeTheLookIsItsOwn()
    {
        var house = Build(("Wall", []), ("Roof", [1]));
        house.RunUnion(1, null);
        WaitForParts(house, "Roof", "Wall");
        var roof = house.Transform.Find("Roof")!.GameObject;
        house.ChangeUnionKey(2);
        Assert.False(roof.ActiveSelf);
        house.ChangeUnionKey(1);
        WaitForParts(house, "Roof", "Wall");
        Assert.True(roof.ActiveInHierarchy);
    }

    [Fact]
    public void APartThatIsntToPutItselfTogetherStaysAsItIsWithAnyKey()
    {
        var house = Build(("Tower", []));
        house.unionItems[0].bEnableSub = false;
        house.RunUnion(1, null);
        stage.Files.Until(() => house.bLoad);
        house.ChangeUnionKey(2);
        Assert.False(house.Transform.Find("Tower")!.GetComponent<UnionPrefab>()!.IsLoad());
    }

    [Fact]
    public void WhoeverIsToldOfAPartMayClearTheWhole()
    {
        var house = Build(("Tower", []));
        GameObject? tower = null;
        house.SetItemFinishCB((_, part) =>
        {
            tower = part;
            house.Clear();
        });
        house.RunUnion(1, () => told.Add("never"));
        stage.Files.Until(() => tower is not null);
        stage.Frame(20);
        // In the pool it must not put itself together.
        Assert.Equal((false, 0), (tower!.GetComponent<UnionPrefab>()!.IsLoad(), told.Count));
    }

    [Fact]
    public void PartsOfACrowdComeAndGoWithTheWhole()
    {
        var house = Build(("Fence", []), ("Fence", []));
        house.unionItems[1].nodePath = "hidden";
        house.unionItems[1].parent = new GameObject("Place");
        house.unionItems[1].bShow = false;
        house.RunUnion(1, null);
        int Seen() => Enumerable.Range(1, 10_000).Count(id => stage.Crowds.GetEntity(id) is { Activate: true });
        int Known() => Enumerable.Range(1, 10_000).Count(id => stage.Crowds.GetEntity(id) is not null);
        Assert.Equal((1, 2), (Seen(), Known()));
        house.GameObject.SetActive(false);
        Assert.Equal(0, Seen());
        house.GameObject.SetActive(true);
        Assert.Equal(1, Seen());
        // A scene that ends takes the parts' common model along.
        EngineObject.DestroyNow(GameObject.Find("Fence(Clone)"));
        stage.Frame();
        Assert.NotNull(GameObject.Find("Fence(Clone)"));
        // Scenes end after the services of a game.
        stage.Crowds.Dispose();
        using var log = new LogLines();
        EngineObject.DestroyNow(house.GameObject);
        Assert.Equal((0, 0), (Known(), log.Errors.Length));
    }

    [Fact]
    public void PartsOfACrowdGoWhereTheWholeIsCarried()
    {
        var house = Build(("Fence", []));
        var garden = new GameObject("Garden").Transform;
        garden.SetParent(house.Transform, false);
        garden.LocalPosition = new Vector3(3, 1, 0);
        house.unionItems[0].parent = garden.GameObject;
        Put(0, 1);
        house.RunUnion(1, null);
        var fence = Enumerable.Range(1, 10_000).Select(stage.Crowds.GetEntity).First(found => found is not null)!.SkinObj!;
        Expect("at first");
        Put(5, 2);
        stage.Frame();
        Expect("after it was carried elsewhere");
        house.GameObject.SetActive(false);
        Put(9, 1);
        stage.Frame();
        house.GameObject.SetActive(true);
        Expect("after it was carried unseen");

        void Put(float place, float scale)
        {
            house.Transform.SetPositionAndRotation(new Vector3(place, place, 0), Quaternion.Euler(0, 20 + place * 10, 0));
            house.Transform.LocalScale = Vector3.One * scale;
        }

        void Expect(string when)
        {
            foreach (var corner in new[] { Vector3.Zero, Vector3.One })
                Assert.True(Vector3.Distance(garden.TransformPoint(corner), fence.Worldmatrix.MultiplyPoint3x4(corner)) < 0.001f, when);
        }
    }

    [Fact]
    public void TheTimelineOfACompositeMovesItsParts()
    {
        var house = Build(("Wall", []));
        var director = house.GameObject.AddComponent<Director>();
        director.PlayOnEnable = false;
        director.Timeline = new Timeline("Rise", 1, new ActivationTrack { name = "Wall", clips = [new TimelineClip { start = 0.5f, duration = 0.5f }] });
        var bind = new GameObject("Bind") { Layer = 0 }.AddComponent<TimelineDynamicBind>();
        bind.IsUnion = true;
        bind.Director = director;
        bind.SetParam("Wall", "Wall");
        var ends = 0;
        bind.SetCompleteCallback(() => ends++);
        house.timeLineBindList.Add(bind);
        house.RunUnion(1, null);
        stage.Files.Until(() => bind.IsPalying());
        stage.Frame();
        var wall = house.Transform.GetChild(0).GameObject;
        Assert.False(wall.ActiveSelf);
        stage.Frame(7, 0.1f);
        Assert.True(wall.ActiveSelf);
        stage.Frame(5, 0.1f);
        Assert.Equal((1, false), (ends, bind.IsPalying()));
        // A second look must not make it tell everything twice.
        house.ChangeUnionKey(2);
        stage.Frame(15, 0.1f);
        Assert.Equal(2, ends);
        Assert.Null(bind.GetCustomTarget(-1));
    }

    [Fact]
    public void AFigureMovesAgainAfterAnythingElseWasShown()
    {
        var figure = new GameObject("Figure").AddComponent<ClipPlayer>();
        foreach (var name in new[] { "Walk", "Wait" })
            figure.AddClip(new AnimationClip(name, 1, true));
        var proxy = figure.GameObject.AddComponent<MotionRenderProxy>();
        proxy.CreateMotion(MotionType.Animation);
        void Expect(bool plays, string when)
        {
            figure.Stop();
            proxy.Play("Walk", 1);
            Assert.True(figure.IsPlaying == plays, when);
        }
        Expect(true, "at first");
        Expect(false, "while it walks already");
        proxy.Stop();
        Expect(false, "after a stop");
        proxy.CrossFade("Wait", 0.1f);
        Expect(true, "after another clip");
        proxy.Reset();
        Expect(true, "after a reset");
        proxy.Clear();
        Expect(true, "after it was cleared");
        proxy.CreateMotion(MotionType.Animation);
        Expect(true, "with a new driver");
        figure.GameObject.SetActive(false);
        figure.GameObject.SetActive(true);
        Expect(true, "after it was hidden");
        proxy.SetBool("Runs", true);
    }
}
