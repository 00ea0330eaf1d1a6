/*
 * Checks how the cutscene manager creates, loads, starts, pauses and ends cutscenes, also when
 * orders come before the asset or when cutscenes start one another. The tests address cutscenes by
 * guid or by name and let time pass with stage.Frame, 0.25 seconds a frame. Loads that wait in
 * stage.Loads run when a test takes them out, which lets it choose what happens before an asset
 * arrives. What becomes of the cutscenes is collected in stage.Heard as a guid and a word, such as
 * "1 Start".
 */
using System;
using Brimhold.Game.Cutscene;
using Xunit;

namespace Brimhold.Game.Tests.Cutscene;

public sealed class ManagerTests : IDisposable
{
    private readonly CutsceneStage stage = new();

    public void Dispose() => stage.Dispose();

    [Fact]
    public void ACutsceneWaitsForItsAssetAndThenForItsCue()
    {
        stage.Write("dusk", [new ProbeClip("a", 0, 1)]);
        var guid = stage.Manager.CreateCutscene("dusk", null, true, true);
        stage.Frame();
        // The cutscene is known under its guid from the start, but has no playable until its load
        // has run.
        Assert.Null(stage.Manager.GetCutscene(guid)!.GetPlayable());
        stage.Loads.Dequeue()();
        stage.Frame(4);
        // Four frames after loading the time is still 0: a created cutscene stands still until
        // PlayCutscene.
        Assert.Equal((1, 0f, 1f), (guid, stage.Manager.GetCutscene(guid)!.GetTime(), stage.Manager.GetCutscene(guid)!.GetDuration()));
        stage.Manager.PlayCutscene(guid);
        stage.Frame();
        Assert.Equal(0.25f, stage.Manager.GetCutscene("dusk")!.GetTime());
    }

    [Fact]
    public void OrdersForACutsceneThatStillLoadsAreCarriedOut()
    {
        stage.Write("dusk", [new ProbeClip("a", 0, 2)]);
        var manager = stage.Manager;
        // Four cutscenes of one name, told apart only by their guids, get their orders before an
        // asset is there.
        var (played, stopped, paused, off) = (Load(), Load(), Load(), Load());
        foreach (var guid in new[] { played, stopped, paused, off })
            Assert.True(manager.PlayCutscene(guid));
        manager.StopCutscene(stopped);
        manager.PauseCutscene(paused);
        manager.EnableCutscene(off, false);
        // A stop takes effect at once, before the next frame, and the later load mustn't bring the
        // cutscene back.
        Assert.Null(manager.GetCutscene(stopped));
        stage.Frame();
        while (stage.Loads.TryDequeue(out var load))
            load();
        stage.Frame(2);
        // The first ran 2 * 0.25 = 0.5. The paused and the disabled one had been told to play,
        // too, so their 0 shows that the later order was kept through loading.
        Assert.Equal((0.5f, 0, 0), (TimeOf(played), TimeOf(paused), TimeOf(off)));
        Assert.Null(manager.GetCutscene(stopped));
        manager.ResumeCutscene(paused);
        manager.EnableCutscene(off, true);
        stage.Frame();
        Assert.Equal((0.75f, 0.25f, 0.25f), (TimeOf(played), TimeOf(paused), TimeOf(off)));

        // All that load, by their name and without.
        Load();
        manager.StopCutscene("dusk");
        Load();
        manager.StopAllCutscenes();
        stage.Frame();
        Assert.False(manager.IsCutscenePlaying(null));
        // With nothing playing the list is null, not empty.
        Assert.Null(manager.GetPlayingCutsceneNameList());

        int Load() => manager.CreateCutscene("dusk", null, true, true);

        float TimeOf(int guid) => manager.GetCutscene(guid)!.GetTime();
    }

    [Fact]
    public void AnAssetThatComesAfterTheEndIsNotPlayed()
    {
        stage.Write("dusk", 5, [new ProbeClip("a", 0, 1)]);
        stage.Manager.CreateCutscene("dusk", null, true, true);
        // The first load is still in the queue when the manager shuts down; the manager is then
        // used again with the stage as its callback.
        stage.Manager.Shutdown();
        stage.Manager.RegisterCallback(stage);
        var second = stage.Manager.CreateCutscene("dusk", null, true, true);
        stage.Loads.Dequeue()();
        // The load that has just run belongs to the cutscene from before the shutdown. It mustn't
        // fill the second one, though both have the same name.
        Assert.Null(stage.Manager.GetCutscene(second)!.GetPlayable());
        stage.Loads.Dequeue()();
        Assert.NotNull(stage.Manager.GetCutscene(second)!.GetPlayable());
    }

    /// <summary>
    /// The cases are a name for which nothing is written, null at several depths, text cut off
    /// midway, a clip with typeId 99 and a clip whose content is cut off. In each the cutscene must
    /// be gone after one frame, with the given number of logged errors and no exception reaching
    /// the test.
    /// </summary>
    [Theory]
    [InlineData("", 1)]
    [InlineData("{\"vCutscenes\":[null,{\"cutSceneData\":null}]}", 1)]
    [InlineData("{\"vCutscenes\":[{\"cutSceneData\":{\"groups\":[null,{\"tracks\":null},{\"tracks\":[null,{\"datas\":null}]}]}}]}", 1)]
    [InlineData("{\"vCutscenes\":[{\"cutSce", 2)]
    [InlineData("{\"vCutscenes\":[{\"cutSceneData\":{\"groups\":[{\"tracks\":[{\"datas\":[{\"type\":1,\"typeId\":99,\"content\":\"{}\"}]}]}]}}]}", 3)]
    [InlineData("{\"vCutscenes\":[{\"cutSceneData\":{\"groups\":[{\"tracks\":[{\"datas\":[{\"type\":1,\"typeId\":1,\"content\":\"{\"}]}]}]}}]}", 2)]
    public void DamagedCutscenesEndAtOnce(string json, int errors)
    {
        stage.WriteText("dusk", json);
        using var log = new LogLines();
        // With false the cutscene loads at once, so no load has to be run here.
        var guid = stage.Manager.CreateCutscene(json.Length == 0 ? "night" : "dusk", null, false, true);
        stage.Manager.PlayCutscene(guid);
        stage.Frame();
        Assert.False(stage.Manager.IsCutscenePlaying(null));
        Assert.Equal(errors, log.Errors.Length);
    }

    [Fact]
    public void CutscenesThatStartEachOtherInACircleComeToAnEnd()
    {
        stage.Write("a", [new ProbeClip("a", 0, 10), new CutscenePlayCutsceneEvent { cutsceneName = "b" }]);
        stage.Write("b", [new ProbeClip("b", 0, 10), new CutscenePlayCutsceneEvent { cutsceneName = "a" }]);
        stage.Play("a");
        using var log = new LogLines();
        stage.Frame(30);
        // The chain stops at sixteen: the start of one more is refused and logged, once.
        Assert.Equal(16, stage.Manager.GetPlayingCutsceneNameList()!.Count);
        Assert.Single(log.Errors);
        // By now 15 seconds have passed. The refused event doesn't come again when places become
        // free after 10 seconds, so the last cutscene of the chain runs out as well.
        stage.Frame(30);
        Assert.Null(stage.Manager.GetPlayingCutsceneNameList());
    }

    [Fact]
    public void ACutsceneLeadsThoseThatItHasStarted()
    {
        stage.Write("song", [new ProbeClip("song", 0, 10)]);
        // The song played by hand has guid 1, dusk 2 and the song that dusk starts 3. Events
        // without a name go to what dusk has started, so the pause and the stop reach 3.
        stage.Write("dusk", [
            new CutscenePlayCutsceneEvent { cutsceneName = "song" },
            At(0.5f, new CutscenePauseCutsceneEvent()),
            At(1, new CutsceneResumeCutsceneEvent { cutsceneName = "song" }),
            At(1.5f, new CutsceneStopCutsceneEvent()),
            new ProbeClip("dusk", 0, 2),
        ]);
        stage.Play("song");
        stage.Play("dusk");
        // Seven frames lead to 1.75, before dusk itself ends at 2. The resume that names the song
        // doesn't reach 3, so no second "3 Start" is heard.
        stage.Frame(7);
        // The one that was there before has the name, too, and is the first to be found by it.
        Assert.Equal(["1 Start", "2 Start", "3 Start", "3 Pause", "3 Stop", "3 Destroy"], stage.Heard);
    }

    [Theory]
    [InlineData("")]
    [InlineData("song")]
    public void ACutsceneLeadsThoseThatItHasStartedAlsoWhileTheyLoad(string name)
    {
        stage.Write("song", [new ProbeClip("song", 0, 10)]);
        stage.Write("dusk", [new CutscenePlayCutsceneEvent { cutsceneName = "song" }, At(0.5f, new CutscenePauseCutsceneEvent { cutsceneName = name }),
            At(1, new CutsceneResumeCutsceneEvent { cutsceneName = name }), new ProbeClip("dusk", 0, 2)]);
        stage.Write("dawn", [new CutscenePlayCutsceneEvent { cutsceneName = "song" }, At(0.5f, new CutsceneStopCutsceneEvent { cutsceneName = name }), new ProbeClip("dawn", 0, 2)]);
        stage.Play("dusk");
        // Dusk is already loaded; from here on loads wait, so the pause at 0.5 meets a song whose
        // asset is still under way.
        stage.IsSlow = true;
        stage.Frame(3);
        stage.Loads.Dequeue()();
        stage.Frame();
        // The song is paused in spite of its late asset, and the resume at 1 is heard as a second
        // Start.
        Assert.Equal(["1 Start", "2 Start", "2 Pause", "2 Start"], stage.Heard);
        stage.Manager.StopAllCutscenes();
        stage.Frame();

        stage.IsSlow = false;
        stage.Play("dawn");
        stage.IsSlow = true;
        stage.Frame(3);
        stage.Loads.Dequeue()();
        stage.Frame();
        // The song was stopped at 0.5 while it loaded, so its asset comes in vain and only dawn
        // goes on.
        Assert.Equal(["dawn"], stage.Manager.GetPlayingCutsceneNameList());
    }

    /// <summary>
    /// Sets the time in the event itself and returns the same object, so that a track can be
    /// written as one expression.
    /// </summary>
    private static IBaseEvent At(float time, ABaseEvent happens)
    {
        happens.baseProp.time = time;
        return happens;
    }

    [Fact]
    public void LargeCustomTypesGetNoDriverOfAnotherKind()
    {
        // Its key is that of a probe.
        stage.Write("custom", [new CutsceneCustomClip { customType = (ProbeClip.Type - 1) << 16, baseProp = { duration = 1 } }]);
        stage.Write("probe", [new ProbeClip("a", 0, 1)]);
        // The test means something only as long as both keys agree, so that is checked first.
        Assert.Equal(
            CutscenePool.GetDaterKey(EDataType.eClip, new ProbeClip()),
            CutscenePool.GetDaterKey(EDataType.eClip, new CutsceneCustomClip { customType = (ProbeClip.Type - 1) << 16 }));
        // Custom comes once before the probe and once after it, when a driver that the probe has
        // given back could be handed out by the key alone.
        foreach (var name in new[] { "custom", "probe", "custom" })
        {
            stage.Play(name);
            using var log = new LogLines();
            stage.Frame(6);
            Assert.Empty(log.Errors);
        }
        // One run of the probe gives these four lines; more would mean that a probe's driver had
        // led a custom clip.
        Assert.Equal(["a enter 0.25", "a frame 0.5", "a frame 0.75", "a leave 1"], ProbeClip.Heard);
    }
}
