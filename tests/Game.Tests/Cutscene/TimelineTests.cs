using System;
using System.Collections.Generic;
using Brimhold.Engine;
using Brimhold.Game.Cutscene;
using Brimhold.Game.Tests.Resources;
using Brimhold.Toolkit.Crowds;
using Xunit;
using Assert = Xunit.Assert;

namespace Brimhold.Game.Tests.Cutscene;

public sealed class TimelineTests : IDisposable
{
    private readonly BundleStage stage = new();
    private readonly List<string> heard = [];

    public void Dispose() => stage.Dispose();

    [Theory]
    [InlineData(TimelineEnd.Stop, false)]
    [InlineData(TimelineEnd.Stop, true)]
    [InlineData(TimelineEnd.Hold, false)]
    [InlineData(TimelineEnd.Repeat, true)]
    public void APlotTellsWhatHappensAndEndsOnceWhenItIsSkipped(TimelineEnd end, bool paused)
    {
        var plot = new GameObject("Plot");
        var director = new GameObject("Director").AddComponent<Director>();
        director.Transform.SetParent(plot.Transform);
        director.AtEnd = end;
        director.Timeline = new Timeline("Arrival", 4, new SignalTrack { name = "Calls", signals = [new ClipEvent(0.5f, "ShowTalk", "welcome"), new ClipEvent(0.75f, "OpenPlotPanel", number: 7)] });
        director.SetBinding(director.Timeline.Tracks[0], plot);
        var told = plot.AddComponent<TimelinePlotCSMgr>();
        using var lua = new LuaHost();
        lua.AddAssembly(typeof(GameObject).Assembly);
        lua.AddAssembly(typeof(TimelinePlotCSMgr).Assembly);
        lua.Run("""
            heard = ''
            cs.GameObject.Find('Plot'):GetComponent('TimelinePlotCSMgr'):add_OnPlotEvent(function(name, argument)
                heard = heard .. name .. ' ' .. tostring(argument) .. ','
            end)
            """, "test");
        told.Play();
        stage.Frame(4, 0.25f);
        if (paused)
            told.Pause();
        Assert.Equal(paused, told.IsPaused);
        told.Skip();
        stage.Frame(2);
        Assert.Equal("ShowTalk welcome,OpenPlotPanel 7,OnPlotFinish nil,", lua.Run("return heard", "test")[0]);
        Assert.False(told.IsPaused);
        // A second touch came too late. The plot begins anew all the same.
        told.Skip();
        told.Play();
        stage.Frame(2, 0.25f);
        Assert.Equal((0.5, DirectorState.Playing), (director.Time, director.State));
    }

    [Fact]
    public void ATextOfPairsBecomesATable() =>
        Assert.Equal(new Dictionary<string, string> { ["a"] = "1", ["b"] = "2" }, new GameObject("Plot").AddComponent<TimelinePlotCSMgr>().StringToLuaTable("a:1;b:2;a:3;c;d:4:5;:6"));

    [Fact]
    public void ScriptsChangeTimelinesAlsoInTheNextSceneAndAfterUnloading()
    {
        WriteTimeline("Dawn", "Lamp", "Fire");
        WriteTimeline("Dusk", "Lamp", "Fire");
        WriteTimeline("Twins", "Lamp", "Lamp");
        stage.Content.Write("places/Town.scene.json", """{ "objects": [ { "name": "Town" } ] }""");
        stage.Start();
        var timelines = TimeLineMgr.Instance;
        timelines.completeCB = name => heard.Add(name ?? "nothing");
        timelines.AddPlayables(["Dawn", "Dusk", "Twins", "Dawn"]);
        var lamp = new GameObject("Lamp");
        timelines.Changetimeline("Dawn", ["Lamp", "Fire"], [lamp]);
        stage.Frame(1, 0.25f);
        Assert.True(timelines.IsPalying());
        Assert.False(lamp.ActiveSelf);
        using (var lua = new LuaHost())
        {
            lua.AddAssembly(typeof(GameObject).Assembly);
            lua.AddAssembly(typeof(TimeLineMgr).Assembly);
            // What can't be played leaves the present one alone.
            lua.Run("""
                local timelines = cs.TimeLineMgr.Instance
                timelines:AddPlayables { 'Dusk' }
                timelines:Changetimeline('Twins', {}, {})
                timelines:Changetimeline('Noon', { 'Lamp' }, { cs.GameObject.Find('Other') })
                """, "test");
        }
        Assert.Equal(("Dawn", 0), (timelines.GetCurPlayAssetName(), heard.Count));
        timelines.Changetimeline("Dusk", ["Lamp"], [lamp]);
        Assert.Equal(["Dawn"], heard);
        Assert.Equal(("Dusk", 0), (timelines.GetCurPlayAssetName(), timelines.director!.Time));

        stage.Open("places.bundle");
        Assert.NotNull(SceneManager.Load("Town"));
        timelines.helper!.Remove();
        stage.Module.CleanMemory();
        stage.Module.CleanMemory();
        timelines.AddPlayables(["Dawn"]);
        lamp = new GameObject("Lamp");
        timelines.Changetimeline("Dawn", ["Lamp"], [lamp]);
        stage.Frame(3, 0.25f);
        Assert.True(lamp.ActiveSelf);
        stage.Frame(3, 0.25f);
        Assert.Equal(["Dawn", "Dusk", "Dawn"], heard);
        Assert.False(timelines.IsPalying());
    }

    [Fact]
    public void ATimelineThatIsAskedForPlaysWhateverFollowsTheOldOnesEnd()
    {
        foreach (var name in new[] { "Dawn", "Dusk", "Rest" })
            WriteTimeline(name, "Lamp", "Fire");
        stage.Start();
        var timelines = TimeLineMgr.Instance;
        timelines.completeCB = name =>
        {
            heard.Add(name ?? "nothing");
            timelines.Changetimeline("Rest", [], []);
        };
        timelines.AddPlayables(["Dawn", "Dusk", "Rest"]);
        timelines.Changetimeline("Dawn", [], []);
        stage.Frame(1, 0.25f);
        timelines.Changetimeline("Dusk", [], []);
        Assert.Equal(("Dusk", true), (timelines.GetCurPlayAssetName(), timelines.IsPalying()));
        Assert.Equal(["Dawn"], heard);
        stage.Frame(5, 0.25f);
        Assert.Equal(("Rest", true), (timelines.GetCurPlayAssetName(), timelines.IsPalying()));
        Assert.Equal(["Dawn", "Dusk"], heard);
    }

    [Fact]
    public void AScriptBeginsTheNextTimelineAtTheLastSignal()
    {
        stage.Content.Write("times/Dawn.data.json", """
            { "type": "Timeline", "fields": { "tracks": [
              { "$type": "SignalTrack", "name": "Calls", "signals": [{ "time": 1, "method": "OnReceiveSignal" }] }] } }
            """);
        WriteTimeline("Dusk", "Lamp", "Fire");
        stage.Start();
        var lamp = new GameObject("Lamp");
        lamp.AddComponent<TimelineSignalReciever>();
        using var lua = new LuaHost();
        lua.AddAssembly(typeof(GameObject).Assembly);
        lua.AddAssembly(typeof(TimeLineMgr).Assembly);
        lua.AddAssembly(typeof(TimelineSignalReciever).Assembly);
        lua.Run("""
            local timelines, lamp = cs.TimeLineMgr.Instance, cs.GameObject.Find('Lamp')
            timelines:AddPlayables { 'Dawn', 'Dusk' }
            lamp:GetComponent(cs.TimelineSignalReciever):SetSignalCallback(function() timelines:Changetimeline('Dusk', { 'Lamp' }, { lamp }) end)
            timelines:Changetimeline('Dawn', { 'Calls' }, { lamp })
            """, "test");
        var timelines = TimeLineMgr.Instance;
        timelines.completeCB = name => heard.Add(name ?? "nothing");
        stage.Frame(5, 0.25f);
        Assert.Equal(("Dusk", true, false), (timelines.GetCurPlayAssetName(), timelines.IsPalying(), lamp.ActiveSelf));
        stage.Frame(4, 0.25f);
        Assert.Equal(["Dawn", "Dusk"], heard);
    }

    [Fact]
    public void ScriptsPlayTimelinesOnDirectorsOfTheirOwn()
    {
        WriteTimeline("Dawn", "Lamp", "Fire");
        stage.Start();
        new GameObject("Lamp");
        using var lua = new LuaHost();
        lua.AddAssembly(typeof(GameObject).Assembly);
        lua.AddAssembly(typeof(TimeLineMgr).Assembly);
        lua.Run("""
            local lamp = cs.GameObject.Find('Lamp')
            director = lamp:AddComponent(cs.Director)
            local helper = cs.TimeLineHelper()
            helper:Init(director)
            helper:AddPlayables { 'Dawn' }
            assert(helper:Switch('Dawn'))
            helper:SetBinding('Lamp', lamp)
            helper:Play()
            """, "test");
        Assert.Equal(("Dawn", DirectorState.Playing), Playing(GameObject.Find("Lamp")!.GetComponent<Director>()!));

        static (string?, DirectorState) Playing(Director director) => (director.Timeline?.Name, director.State);
    }

    [Fact]
    public void ATimelineIsKnownToPlayAlsoWhenItsDirectorStandsFirst()
    {
        var place = new GameObject("Place");
        place.SetActive(false);
        place.AddComponent<Director>().Timeline = new Timeline("Arrival", 4);
        var bind = place.AddComponent<TimelineDynamicBind>();
        place.SetActive(true);
        Assert.True(bind.IsPalying());
        bind.PauseTimeline();
        Assert.False(bind.IsPalying());
    }

    private void WriteTimeline(string name, params string[] tracks) => stage.Content.Write($"times/{name}.data.json", $$"""
        { "type": "Timeline", "fields": { "tracks": [
          { "$type": "ActivationTrack", "name": "{{tracks[0]}}", "clips": [{ "start": 0.5, "duration": 0.5 }] },
          { "$type": "ActivationTrack", "name": "{{tracks[1]}}", "clips": [] }] } }
        """);
}
