using System;
using System.Collections.Generic;
using System.Linq;
using Brimhold.Engine;
using OpenScripts.GameApp.LODMap.Tools.ResourcesTool;
using OpenScripts.GameApp.LODMap.Tools.SysMessage;
using Xunit;

namespace Brimhold.Game.Tests.WorldMap;

public sealed class MapToolTests : IDisposable
{
    private readonly MapStage stage = new();
    private readonly List<string> seen = [];

    private static ResourceMgr Resources => ResourceMgr.GetInstance();

    public void Dispose() => stage.Dispose();

    [Fact]
    public void PostedMessagesComeInTheirOrderWithWhatIsPostedMeanwhile()
    {
        var bus = new SysMessageMgr();
        bool First(SysMessageTypes type, int result, object? data) => Note("first", result);
        bool Second(SysMessageTypes type, int result, object? data)
        {
            if (result == 1)
                bus.PostMessage(SysMessageTypes.ClearCache, 3, null);
            return Note("second", result);
        }
        bus.RegiesterMessage(SysMessageTypes.ClearCache, First);
        bus.RegiesterMessage(SysMessageTypes.ClearCache, Second);
        bus.RegiesterMessage(SysMessageTypes.ClearCache, First);
        bus.PostMessage(SysMessageTypes.ClearCache, 1, null);
        bus.PostMessage(SysMessageTypes.ShowMessage, 9, null);
        bus.PostMessage(SysMessageTypes.ClearCache, 2, null);
        bus.SendMessage(SysMessageTypes.ClearCache, 0, null);
        bus.LateUpdate();
        Assert.Equal(["second 0", "first 0", "second 1", "first 1", "second 2", "first 2", "second 3", "first 3"], seen);

        seen.Clear();
        bus.UnRegiesterMessage(SysMessageTypes.ClearCache, First);
        bus.UnRegiesterMessage(SysMessageTypes.ClearCache, Second);
        for (var i = 0; i < 60; i++)
            bus.PostMessage(SysMessageTypes.ZoomChanged, i, null);
        bus.RegiesterMessage(SysMessageTypes.ZoomChanged, First);
        bus.LateUpdate();
        Assert.Equal(Enumerable.Range(0, 60).Select(i => $"first {i}"), seen);

        bool Note(string who, int result)
        {
            seen.Add($"{who} {result}");
            return true;
        }
    }

    [Fact]
    public void ObjectsComeToTheirOwnerAndNobodyElsesStay()
    {
        StartWithHouses();
        using var loader = new GameObjectLoader();
        var before = Houses();
        GameObject? claimed = null;
        loader.LoadGameObject("Assets/Res/House.prefab", (name, task, made) => claimed = made);
        loader.LoadGameObject("Nowhere", (name, task, made) => seen.Add($"{name} {made == null}"));
        stage.Stage.Until(() => claimed != null && seen.Count == 1);
        Assert.Equal("Nowhere True", seen[0]);
        Assert.True(claimed!.ActiveSelf);

        var stopped = loader.LoadGameObject("House", Refuse);
        loader.StopLoad(stopped);
        Resources.LoadGameObject("House"); // arrives, and is never claimed
        stage.Stage.Until(() => Houses() == before + 2);
        loader.LoadGameObject("House", Refuse);
        loader.Clear();
        loader.LoadGameObject("House", (name, task, made) => Assert.Null(made));
        Resources.Clear();
        stage.Stage.Frame(10);
        Assert.Equal(before + 1, Houses());

        // Between two maps a request waits; the next map serves it.
        GameObject? late = null;
        loader.LoadGameObject("House", (name, task, made) => late = made);
        stage.Stage.Frame(2);
        Assert.Null(late);
        Resources.Init();
        stage.Stage.Until(() => late != null);
    }

    [Fact]
    public void ManyObjectsAreSpreadOverTheFrames()
    {
        StartWithHouses();
        Resources.SetParam(frameLoadMax: 4, loadingTaskMax: 3);
        using var loader = new GameObjectLoader();
        var arrived = new HashSet<int>();
        for (var i = 0; i < 30; i++)
            loader.LoadGameObject("House", (name, task, made) => Assert.True(arrived.Add(task)));
        for (var had = 0; had < 30; had = arrived.Count)
        {
            stage.Stage.Until(() => arrived.Count > had);
            Assert.InRange(arrived.Count - had, 1, 6); // the fourth starts no other, but two more are under way
        }
    }

    private static int Houses() => GameObject.FindAll<Transform>(includeInactive: true).Count(place => place.Name.StartsWith("House", StringComparison.Ordinal));

    private static void Refuse(string name, int task, GameObject? made) => Assert.Fail($"Task {task} was given up.");

    private void StartWithHouses()
    {
        stage.Stage.WriteTemplate("houses", "House");
        stage.Start();
    }
}
