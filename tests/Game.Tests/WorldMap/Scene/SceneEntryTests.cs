/*
 * Checks how world maps are entered, replaced, left and cleared, and what scripts hear of it.
 * `Enter` only starts an entry, which goes on over later frames and ends by adding the map's
 * number and its success to `stage.Ends`, while `EnterAndWait` also waits for that. Many tests
 * therefore cut in at a chosen frame with another entry, an exit, a clear or the loss of the
 * camera, and then compare `Ends` with the objects still in the scene. Extra frames after a wait
 * give a late report or a leftover object the chance to show.
 */
using System;
using System.Collections.Generic;
using System.IO;
using System.Linq;
using Brimhold.Engine;
using Brimhold.Game.WorldMap;
using Brimhold.Toolkit.Script;
using Brimhold.Toolkit.Ui;
using OpenScripts.GameApp.LODMap.Tools.ResourcesTool;
using Xunit;

namespace Brimhold.Game.Tests.WorldMap;

public sealed class SceneEntryTests
{
    [Fact]
    public void AMapIsEnteredWithItsProgressAndLeavesNothingBehind()
    {
        using var stage = new SceneStage();
        var before = Objects();
        List<float> progress = [];
        stage.Enter(1, progress: progress.Add);
        // Right after the call there is no map yet, as entering takes frames.
        Assert.Null(stage.Scenes.GetLODMapMgr());
        stage.Stage.Until(() => stage.Ends.Count > 0);
        // The clouds may come after the end was reported, so they are awaited on their own.
        stage.Stage.Until(() => stage.Scenes.GetWorldScene()!.GetCloudMgr() != null);
        Assert.Equal([(1, true)], stage.Ends);
        Assert.Equal((0, 1), (progress[0], progress[^1]));
        Assert.Single(SceneStage.Seen("House"));
        Assert.Equal(new Vector2Int(50, 50), stage.Scenes.GetLODMapMgr()!.WorldPointToCell(505, 505));

        stage.Scenes.ExitScene(true);
        // Leaving twice must do no harm, as the second call finds no map.
        stage.Scenes.ExitScene(true);
        stage.Stage.Frame(3);
        // Compares all object names with those noted before the entry, so anything the map left in
        // the scene is named by the failure.
        Assert.Equal(before, Objects());
        Assert.Null(stage.Scenes.GetLODMapDataBridge());
        // And once more, as players do.
        stage.EnterAndWait(1);
        Assert.Single(SceneStage.Seen("House"));
    }

    /// <summary>
    /// Pairs the second wish with the ends that may be reported afterwards. Its length also gives
    /// the number of houses and map roots that remain: one for a new entry, none after leaving or
    /// clearing.
    /// </summary>
    public static TheoryData<string, (int, bool)[]> Entries => new()
    {
        { "another map", [(2, true)] },
        { "the same map", [(1, true)] },
        { "left", [] },
        { "cleared", [] },
    };

    [Theory, MemberData(nameof(Entries))]
    public void OnlyTheLatestWishCounts(string then, (int, bool)[] expected)
    {
        using var stage = new SceneStage();
        // Tries the second wish 0 to 5 frames after the first, so it meets the entry at different
        // steps. The loop stops early once the first entry is through, as there is nothing left to
        // overtake.
        for (var frames = 0; frames < 6; frames++)
        {
            stage.Ends.Clear();
            stage.Enter(1);
            stage.Stage.Frame(frames);
            // What is cleared when it is shown already goes with its scene.
            if (stage.Ends.Count > 0 || (then == "cleared" && stage.Scenes.GetLODMapMgr() != null))
                break;
            switch (then)
            {
                case "another map":
                    stage.Enter(2);
                    break;
                case "the same map":
                    stage.Enter(1);
                    break;
                case "left":
                    stage.Scenes.ExitScene(true);
                    break;
                default:
                    stage.Scenes.Clear();
                    break;
            }
            stage.Stage.Until(() => stage.Ends.Count >= expected.Length);
            // For "left" and "cleared" no end is expected and the wait above returns at once, so
            // only these frames would reveal a late one.
            stage.Stage.Frame(20);
            Assert.Equal(expected, stage.Ends);
            Assert.Equal(expected.Length, SceneStage.Seen("House").Length);
            Assert.Equal(expected.Length, SceneStage.Seen("MapRoot").Length);
            stage.Scenes.ExitScene(true);
            stage.Scenes.Clear();
            stage.Stage.Frame(2);
        }
    }

    [Theory]
    [InlineData("missing"), InlineData("cut off"), InlineData("other bytes"), InlineData("no nodes")]
    public void ADamagedMapIsToldAndTheOldOneStays(string fault)
    {
        // Three of the faults hit only map 2's own file. "no nodes" damages a file that map 1
        // needs as well, so in that case no map is entered first.
        using var stage = new SceneStage(write: _ =>
        {
            var file = SceneStage.MapFile(2);
            if (fault == "missing")
                File.Delete(file);
            else if (fault == "cut off")
                File.WriteAllBytes(file, File.ReadAllBytes(file)[..^20]);
            else if (fault == "other bytes")
                File.WriteAllBytes(file, [.. Enumerable.Repeat((byte)0xEE, 300)]);
            else
                File.WriteAllBytes(MapFiles.AssetFolder + "/NodeCollection.bytes", [9, 9, 9]);
        });
        if (fault != "no nodes")
            stage.EnterAndWait(1);
        stage.Ends.Clear();
        stage.EnterAndWait(2);
        Assert.Equal([(2, false)], stage.Ends);
        // After a failed entry map 1 is still the current one, and with "no nodes" there is no map
        // manager at all.
        Assert.Equal(fault == "no nodes" ? null : 1, stage.Scenes.GetLODMapMgr()?.GetMapInfo()!.FileInfo.MapID);
        if (fault == "no nodes")
            return;
        Assert.Single(SceneStage.Seen("House"));
        Assert.NotNull(stage.Scenes.GetWorldScene()!.GetCloudMgr());
    }

    [Fact]
    public void TheEndOfALoadIsNotTakenForThatOfTheNext()
    {
        using var stage = new SceneStage();
        using var lua = new LuaHost();
        List<string> told = [];
        lua.Set<Action<double>>("tell", progress => told.Add($"event {progress}"));
        LuaEventMgr.Instance.RegisterFunc((int)LuaEventDefine.LoadingProcess, (LuaFunction)lua.Run("return function(progress) tell(progress) end", "test")[0]!);
        stage.EnterAndWait(2);
        Assert.Equal("event 1", told[^1]);
        told.Clear();
        // The next map is entered from inside the end callback of the first, while that first load
        // is still finishing.
        stage.Scenes.EnterScene(1, stage.Camera.GameObject, null, _ =>
        {
            // Clears what map 1 reported on its way, so "old" can only turn up if its progress is
            // told after its end.
            told.Clear();
            stage.Enter(2, progress: progress => told.Add($"{progress}"));
        }, _ => told.Add("old"), false);
        // This entry has its own end callback, which doesn't add to `Ends`. The two are the first
        // visit to map 2 and the one begun in the callback.
        stage.Stage.Until(() => stage.Ends.Count == 2);
        LuaEventMgr.Instance.RemoveAllListeners();
        // The entry's own callback hears the final progress before the event does, and the event
        // is raised for it only once.
        Assert.Equal(["1", "event 1"], told[^2..]);
        Assert.Single(told, "event 1");
        Assert.DoesNotContain("old", told);
    }

    [Theory, InlineData(2, true), InlineData(3, false)]
    public void AMapThatStillLoadsIsSilentOnceTheNextIsEntered(int next, bool exists)
    {
        using var stage = new SceneStage();
        var loader = ResourceMgr.GetInstance();
        loader.SetParam(100, 0); // so that the house doesn't come
        stage.Enter(1);
        stage.Stage.Until(() => stage.Scenes.GetLODMapMgr() != null);
        stage.Stage.Frame(5);
        // The map manager exists, but the entry hasn't ended because a house is still missing.
        // That is the moment the next entry must cut in.
        Assert.Empty(stage.Ends);
        stage.Enter(next);
        // Lets loading go on, so that the overtaken entry could finish and report if it were still
        // listened to.
        loader.SetParam(100, 40);
        // A map that can't be entered leaves the former one to its own end.
        (int, bool)[] expected = exists ? [(next, true)] : [(next, false), (1, true)];
        stage.Stage.Until(() => stage.Ends.Count >= expected.Length);
        // The wait stops at the expected number of ends, so one too many would only appear in
        // these frames.
        stage.Stage.Frame(20);
        Assert.Equal(expected, stage.Ends);
    }

    [Fact]
    public void ShadowsReachAsFarAsScriptsWantInEveryQuality()
    {
        using var stage = new SceneStage();
        PipelineAsset usual = new() { ShadowDistance = 80 }, best = new() { ShadowDistance = 200 };
        try
        {
            PipelineAsset.Current = usual;
            var quality = new LODMapQualityBridge();
            quality.SetShadowDistance(500);
            // The quality changes while a distance is set. The asset used before must get its own
            // 80 back, and the new one takes 600.
            PipelineAsset.Current = best;
            quality.SetShadowDistance(600);
            Assert.Equal((80, 600), (usual.ShadowDistance, best.ShadowDistance));
            PipelineAsset.Current = usual;
            // Restores the 200 of `best` although `usual` is current again, so the defaults belong
            // to each asset and not to the current one.
            quality.SetDefaultShadowDistance();
            Assert.Equal((80, 200), (usual.ShadowDistance, best.ShadowDistance));
        }
        finally
        {
            // `Current` is static and would otherwise reach other tests.
            PipelineAsset.Current = null;
        }
    }

    [Fact]
    public void ASecondMapTakesThePlaceOfTheFirst()
    {
        using var stage = new SceneStage();
        var clicks = 0;
        // Subscribed before any map is entered, so it must hold through the entries that follow.
        stage.Scenes.LODCameraBridge!.onUpAction += _ => clicks++;
        stage.EnterAndWait(1);
        var first = stage.Scenes.GetLODMapDataBridge()!;
        stage.EnterAndWait(1);
        // Entering the same map again must replace its sky, not add a second one.
        Assert.Single(SceneStage.Seen("Skies"));
        stage.EnterAndWait(2);
        Assert.Empty(SceneStage.Seen("Skies"));
        Assert.Single(SceneStage.Seen("House"));

        stage.Scenes.GetLODMapMgr()!.OnMapClick!(new Vector3(5, 5, 0));
        // Three entries have passed, and a click must still be heard once, not once for each
        // entry.
        Assert.Equal(1, clicks);
        // The first map is no longer shown, so nothing can be placed on it.
        first.AddNode(50, 49, "Inn", _ => Assert.Fail("The map was left"), 0, true, -1);
        // Waits until the inn's description has loaded, as only then could the placement have gone
        // ahead on the wrong map.
        stage.Stage.Until(() => NodeEditorInfoMgr.GetInstance().GetNodeEditorInfo("Inn") != null);
        Assert.Single(SceneStage.Seen("House"));
        stage.EnterAndWait(1);
        // A map keeps its bridge between visits, so one that a script holds on to works again once
        // its map is back.
        Assert.Same(first, stage.Scenes.GetLODMapDataBridge());
    }

    [Theory, InlineData(1), InlineData(2)]
    public void AMapThatAScriptHasClosedCanBeEnteredAgain(int next)
    {
        using var stage = new SceneStage();
        stage.EnterAndWait(1);
        // Closes the scene directly and not through `ExitScene`, so the next entry has to cope
        // with a scene that is already gone.
        stage.Scenes.GetWorldScene()!.Close();
        stage.Stage.Frame();
        Assert.Empty(SceneStage.Seen("House"));
        stage.EnterAndWait(next);
        Assert.Single(SceneStage.Seen("House"));
    }

    [Fact]
    public void TheNextGameEntersAnew()
    {
        using var stage = new SceneStage();
        stage.EnterAndWait(1, initBusiness: true);
        stage.Scenes.LODCameraBridge!.onUpAction += _ => Assert.Fail("Its script has ended");
        stage.Enter(2);
        // Ends the session while map 2 is still being entered. That entry must never report, and
        // the scene and the script's listeners go with the session.
        Quarn.Runtime.GameSession.End();
        stage.Stage.Frame(20);
        Assert.Equal([(1, true)], stage.Ends);
        Assert.Null(stage.Scenes.GetWorldScene());
        stage.EnterAndWait(1, initBusiness: true);
        Assert.Equal([(1, true), (1, true)], stage.Ends);
        // The listener added before the session ended fails the test if this click still reaches
        // it.
        stage.Scenes.GetLODMapMgr()!.OnMapClick!(new Vector3(5, 5, 0));
    }

    [Fact]
    public void ScriptsHearWhereTheGroundIsTouched()
    {
        using var stage = new SceneStage(width: 200, height: 200);
        stage.EnterAndWait(1);
        var map = stage.Scenes.GetLODMapMgr()!;
        // Puts known ground under the camera, so that the screen points below hit the map.
        map.CameraTranslationTo(new Vector3(505, 0, 505));
        var touches = stage.Scenes.LODCameraBridge!;
        List<InputClickData> clicks = [];
        List<(int, Vector2, Vector3)> drags = [];
        touches.onDownAction += clicks.Add;
        touches.onUpAction += clicks.Add;
        touches.onDragAction += (phase, way, place) => drags.Add((phase, way, place));

        Vector3 from = new(40, 60, 0), to = new(90, 30, 0);
        // One call raises both the down and the up action with the same data, hence two equal
        // entries in `clicks`.
        var picked = touches.MapClickDownByGuide(from);
        Assert.Equal([picked, picked], clicks);
        Assert.Equal((0, 8), (picked.objId, picked.objType));
        Assert.Equal(map.ScreenPointToMapPoint(40, 60), picked.pos);
        touches.OnMapDragStart(from);
        touches.OnMapDragUpdate(from, to, default);
        var end = map.ScreenPointToMapPoint(90, 30);
        // Phase 1 starts the drag with no way covered. Phase 2 gives the way since the start as x
        // and z on the ground, not in pixels, with the point now touched.
        Assert.Equal([(1, Vector2.Zero, picked.pos), (2, new Vector2(end.x - picked.pos.x, end.z - picked.pos.z), end)], drags);
    }

    [Fact]
    public void WhatAMapHasBegunEndsWithIt()
    {
        using var stage = new SceneStage(width: 200, height: 200);
        stage.EnterAndWait(1);
        List<int> phases = [];
        stage.Scenes.LODCameraBridge!.onDragAction += (phase, _, _) => phases.Add(phase);
        InputQueue.ButtonDown(0, 100, 100);
        stage.Stage.Frame(2);
        InputQueue.PointerMoved(140, 100);
        stage.Stage.Frame(2);
        Assert.Equal(2, phases[^1]);
        stage.Scenes.ExitScene(true);
        // Leaving the map closes the drag with phase 3 though the button is still held, so scripts
        // never wait for an end that can't come.
        Assert.Equal(3, phases[^1]);
        InputQueue.ButtonUp(0, 140, 100);
        stage.Stage.Frame(2);

        // The camera goes before the map has come, at different steps.
        for (var frames = 0; frames < 3; frames++)
        {
            stage.Ends.Clear();
            var camera = new GameObject("Other").AddComponent<Camera>();
            // Clears first, so that each round starts an entry of its own with a camera of its
            // own, which is lost after 0, 1 or 2 frames.
            stage.Scenes.Clear();
            stage.Scenes.EnterScene(1, camera.GameObject, null, succeeded => stage.Ends.Add((1, succeeded)), null, false);
            stage.Stage.Frame(frames);
            if (stage.Ends.Count > 0)
                break;
            EngineObject.DestroyNow(camera.GameObject); // at the end of the frame the map could have come
            stage.Stage.Until(() => stage.Ends.Count > 0);
            // Without its camera the entry must report failure, once, and not stay open.
            Assert.Equal([(1, false)], stage.Ends);
        }
    }

    /// <summary>
    /// Names are sorted by their character codes, so the order in which objects are found doesn't
    /// matter. Equal names are kept, so a second copy counts as a difference.
    /// </summary>
    private static string[] Objects() => [.. GameObject.FindAll<Transform>().Select(t => t.Name).Order(StringComparer.Ordinal)];
}
