/*
 * Plays cutscenes made of effect, prefab, projectile and material clips on a CutsceneStage and
 * checks which objects they borrow, where they put them and when they give them back. A test
 * writes a cutscene, plays it and steps it by frames; a frame moves it on by 0.25 seconds, so
 * Frame(3) leads to 0.75. Loads that aren't immediate wait in stage.Loads until the test runs
 * them, and what is borrowed and not yet returned stands in stage.Lent.
 */
using System;
using System.Linq;
using Brimhold.Engine;
using Brimhold.Game.Cutscene;
using Framework.AT.Runtime;
using Xunit;

namespace Brimhold.Game.Tests.Cutscene;

public sealed class EffectClipTests : IDisposable
{
    private readonly CutsceneStage stage = new();

    public void Dispose() => stage.Dispose();

    [Fact]
    public void WhatComesTooLateGoesBack()
    {
        // One prop serves all three clips, so they run from 0 to 0.5 and are over by the third
        // frame, before a single load has come.
        var prop = new BaseClipProp { duration = 0.5f };
        stage.Write("dusk", [new ParticleClip { baseProp = prop, prefabName = "Fire" }], [new CutsceneInstancePrefabClip { baseProp = prop, prefabName = "Cart" }],
            [new ProjecitleClip { baseProp = prop, luanchingPrefab = "Arrow", targetGroup = 1 }], [new ProbeClip("rest", 0, 2)]);
        var playing = stage.Play("dusk");
        stage.Frame(3);
        // The jump makes the clips begin again while their first loads are still waiting: 3 + 3 =
        // 6 in the queue.
        playing.SetTime(0);
        stage.Frame();
        Assert.Equal(6, stage.Loads.Count);
        // Those of the first time come after all, then those of the second time.
        while (stage.Loads.Count > 0)
            stage.Loads.Dequeue()();
        Assert.Equal(["Fire", "Cart", "Arrow"], stage.Lent.Select(lent => lent.Name));
        stage.Frame(3);
        Assert.Empty(stage.Lent);
        playing.SetTime(0);
        stage.Frame();
        // The third run is stopped with its loads still under way. No clip is left that could
        // return them later, so they mustn't stay lent when they arrive.
        playing.Stop();
        stage.Frame();
        Assert.Equal((3, false), (stage.Loads.Count, stage.Manager.IsCutscenePlaying(null)));
        while (stage.Loads.Count > 0)
            stage.Loads.Dequeue()();
        Assert.Empty(stage.Lent);
    }

    [Fact]
    public void AnEffectHangsOnItsSlotAndFollowsTheTimeOfTheCutscene()
    {
        var actor = CutsceneStage.Actor(5, new Vector3(3, 0, 0));
        var hand = new GameObject("Hand");
        hand.Transform.SetParent(actor.Transform, false);
        var fire = new GameObject("Fire");
        fire.AddComponent<ParticleSystem>().SimulationSpeed = 0.5f;
        stage.Templates["Fire"] = fire;
        stage.Write("dusk", 5, [new ParticleClip
        {
            baseProp = new BaseClipProp { duration = 1 }, prefabName = "Fire", bindNode = "Hand", position = new Vector3(0, 1, 0), playSpeed = 2, asyncLoad = false,
            bindTrack = true, objId = 8,
        }]);
        var playing = stage.Play("dusk");
        stage.Frame(2);
        var lent = Assert.Single(stage.Lent);
        var particles = lent.GetComponent<ParticleSystem>()!;
        // Two frames are 0.5 seconds, which playSpeed 2 turns into 1 second of particle time; the
        // template's own speed of 0.5 doesn't enter into it. The place is the hand's (3, 0, 0)
        // plus the clip's (0, 1, 0).
        Assert.Equal((new Vector3(3, 1, 0), hand.Transform, 1), (lent.Transform.Position, lent.Transform.Parent, particles.Time));
        Assert.Same(lent, playing.GetObject(new ObjId(8, 0))!.GetUniyObject());
        playing.Pause();
        stage.Frame(3);
        Assert.Equal(1, particles.Time);
        playing.Resume();
        stage.Frame(3);
        // Three more frames lead to 1.25, past the clip's end at 1. The effect goes back with the
        // speed it came with, as otherwise the clip's speed would stick to it.
        Assert.Equal((0, 0.5f), (stage.Lent.Count, particles.SimulationSpeed));
    }

    [Fact]
    public void OtherClipsLeadWhatAClipHasBroughtForth()
    {
        stage.Write("dusk", [
            new CutsceneInstancePrefabClip { baseProp = new BaseClipProp { duration = 2 }, prefabName = "Cart", asyncLoad = false },
            new PositionClip { baseProp = new BaseClipProp { time = 0.5f, duration = 1 }, position = new Vector3(6, 0, 0), lerpTime = 1 }]);
        stage.Play("dusk");
        stage.Frame(4);
        // At 1 second the position clip is 0.5 into its lerpTime of 1, so the cart is halfway from
        // 0 to 6.
        Assert.Equal(3, Assert.Single(stage.Lent).Transform.Position.x);
    }

    [Fact]
    public void ARiderStaysWhenHisHorseGoesBackToItsPool()
    {
        var horse = new GameObject("Horse");
        new GameObject("Saddle").Transform.SetParent(horse.Transform, false);
        stage.Templates["Horse"] = horse;
        var (rider, home) = (CutsceneStage.Actor(6), new GameObject("Home"));
        rider.Transform.SetParent(home.Transform);
        // The first list brings forth the horse, which followGroup 1 names, and the second moves
        // actor 6. The horse's clip ends at 1 while the rider's runs from 0.25 to 3.25, so the
        // horse goes back in the middle of the ride.
        stage.Write("dusk", 5, [new CutsceneInstancePrefabClip { baseProp = new BaseClipProp { duration = 1 }, prefabName = "Horse", asyncLoad = false, position = new Vector3(4, 0, 0) }],
            [new CutsceneGroupBindObjectFollowTargetClip { baseProp = new BaseClipProp { time = 0.25f, duration = 3 }, followGroup = 1, followBindSlot = "Saddle", setAsBindSlotChild = true }]);
        stage.Play("dusk");
        stage.Frame(3);
        Assert.Equal((true, 4), (rider.Transform.IsChildOf(stage.Lent[0].Transform), rider.Transform.Position.x));
        stage.Frame(2);
        Assert.Empty(stage.Lent);
        // A rider who was still a child of the horse would go into the pool with it. He gets back
        // the parent he had before the ride, yet stays at x 4, where the horse left him.
        Assert.Equal((true, home.Transform, 4), (rider.ActiveInHierarchy, rider.Transform.Parent, rider.Transform.Position.x));
    }

    [Fact]
    public void WhoeverIsStillLoadedIsLedOnceHeHasCome()
    {
        stage.Write("dusk", [
            new CutsceneInstancePrefabClip { baseProp = new BaseClipProp { duration = 3 }, prefabName = "Cart", position = new Vector3(3, 0, 0) },
            new TransformCurvePathClip { baseProp = new BaseClipProp { duration = 2 }, pathPoints = [Point(0), Point(8)] }]);
        stage.Play("dusk");
        // The path begins with nobody to lead, as the cart arrives only after 0.5.
        stage.Frame(2);
        stage.Loads.Dequeue()();
        var cart = Assert.Single(stage.Lent).Transform;
        stage.Frame(2);
        // At 1 second half of the path is done: halfway from 0 to 8 is 4, and both points have
        // scale 2.
        Assert.Equal((4, 2), (cart.Position.x, cart.LocalScale.x));
        stage.Frame(5);
        // At 2.25 the path is over and the cart has the place of its own clip and scale 1 again,
        // although the path began before there was a cart whose state could be noted.
        Assert.Equal((3, 1), (cart.Position.x, cart.LocalScale.x));

        static PathPoint Point(float x) => new() { position = new Vector3(x, 0, 0), scale = Vector3.One * 2 };
    }

    [Fact]
    public void WhatStaysAfterItsClipIsWhereItBelongsAndBurnsOn()
    {
        CutsceneStage.Actor(5);
        CutsceneStage.Actor(6, new Vector3(8, 0, 0));
        // KeepState leaves both effects in place after their end at 0.5, and the probe holds the
        // cutscene open until 3.
        var prop = new BaseClipProp { duration = 0.5f, endEdgeType = EClipEdgeType.KeepState };
        var fire = new GameObject("Fire");
        fire.AddComponent<ParticleSystem>();
        stage.Templates["Fire"] = fire;
        stage.Write("dusk", 5, [
            new ProjecitleClip { baseProp = prop, targetGroup = 2, luanchingPrefab = "Arrow" },
            new ParticleClip { baseProp = prop, prefabName = "Fire", asyncLoad = false }], [new ProbeClip("rest", 0, 3)]);
        stage.Play("dusk");
        stage.Frame(6);
        var burning = stage.Lent[0].GetComponent<ParticleSystem>()!;
        // At 1.5 seconds a particle time of at least 1 shows that the fire isn't frozen where its
        // clip ended.
        Assert.InRange(burning.Time, 1, 1.5f);
        stage.Loads.Dequeue()();
        // The arrow arrives a second after its flight has ended, so it is put at the target, x 8,
        // and not at the start.
        Assert.Equal(8, stage.Lent[1].Transform.Position.x);
    }

    [Fact]
    public void AnArrowFliesAndHits()
    {
        CutsceneStage.Actor(5);
        CutsceneStage.Actor(6, new Vector3(8, 0, 0));
        stage.Write("dusk", 5, [new ProjecitleClip
        {
            baseProp = new BaseClipProp { duration = 1 }, targetGroup = 2, asyncLoad = false,
            startPrefab = "Bow", startBindSlot = "Arm", luanchingPrefab = "Arrow", endPrefab = "Dust", endBindSlot = "Chest",
            startTan = new Vector3(0, 4, 0), endTan = new Vector3(0, 4, 0), launchRotate = Curve.Linear(0, 10, 1, 10),
        }], [new ProbeClip("rest", 0, 2)]);
        stage.Play("dusk");
        stage.Frame(2);
        // Bow, arrow and dust are lent in this order, so index 1 is the arrow and 2 the dust.
        var (arrow, dust) = (stage.Lent[1].Transform, stage.Lent[2].Transform);
        // Halfway, a cubic Bézier curve from (0, 0, 0) to (8, 0, 0) with both handles raised by 4
        // gives x 4 and y 0.375 * 4 + 0.375 * 4 = 3. The dust is already lent but has scale 0
        // until the arrow hits.
        Assert.Equal((4, 3, 0), (arrow.Position.x, arrow.Position.y, dust.LossyScale.x));
        Assert.Equal(10, arrow.EulerAngles.y, 0.01f);
        stage.Frame(3);
        // At 1.25 the flight of 1 second is over: bow and arrow are back, and the dust stands at
        // the target in full size.
        Assert.Equal((dust.GameObject, 8, 1), (Assert.Single(stage.Lent), dust.Position.x, dust.LossyScale.x));
        stage.Frame(5);
        Assert.Empty(stage.Lent);
    }

    [Fact]
    public void AShotAtSomebodyWhoIsRemovedMeanwhileEndsNothingElse()
    {
        CutsceneStage.Actor(5);
        var target = CutsceneStage.Actor(6, new Vector3(8, 0, 0));
        stage.Write("dusk", 5, [new ProjecitleClip
        {
            baseProp = new BaseClipProp { duration = 1 }, targetGroup = 2, asyncLoad = false, luanchingPrefab = "Arrow", endPrefab = "Dust", endBindSlot = "Chest",
        }], [new ProbeClip("rest", 0, 2)]);
        stage.Play("dusk");
        stage.Frame(2);
        // The target disappears at 0.5, in mid-flight.
        EngineObject.DestroyNow(target);
        stage.Frame(10);
        // 1.75 is the probe's last frame before its end at 2, so this line shows that the failing
        // shot didn't end the cutscene early.
        Assert.Contains("rest frame 1.75", ProbeClip.Heard);
    }

    [Fact]
    public void AMaterialChangesItsColourAndThenItsPicture()
    {
        var material = new Material(Shader.FromText("""
            #shader Test/Painted
            #property _Color color 0 0 0 0
            #property _MainTex texture white
            #pass UniversalForward
            #vertex
            void main() { gl_Position = toClip(toWorld(Position)); }
            #fragment
            out vec4 result;
            void main() { result = _Color; }
            """));
        var picture = new Texture2D(2, 2);
        stage.Keep("Face", picture);
        var actor = CutsceneStage.Actor(5);
        actor.AddComponent<MeshRenderer>().SharedMaterial = material;
        stage.Write("dusk", 5, [new MaterialClip { baseProp = new BaseClipProp { duration = 1 }, propValue = default }]);
        stage.Write("dawn", 5, [new MaterialClip { baseProp = new BaseClipProp { duration = 1 }, propName = "_MainTex", textureName = "Face" }]);
        stage.Play("dusk");
        stage.Frame(2);
        // Read from the very material that the renderer shares, so the clip has to write to that
        // one and not to a copy. No property is named in the clip, and it is _Color that changes.
        Assert.Equal(0.5f, material.GetColor("_Color").r, 0.01f);
        stage.Frame(5);
        for (var i = 0; i < 2; i++)
        {
            // Clearing the texture before each run proves that the second run sets it anew. It is
            // looked at after 1.75 seconds, so it must also outlast the clip, which ends at 1.
            material.SetTexture("_MainTex", null);
            stage.Play("dawn");
            stage.Frame(7);
            Assert.Same(picture, material.GetTexture("_MainTex"));
        }
    }
}
