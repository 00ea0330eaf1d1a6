using System;
using System.Linq;
using Brimhold.Engine;
using Brimhold.Game.Tests.Startup;
using Brimhold.Realm.Servers;
using Plateform;
using Xunit;

namespace Brimhold.Game.Tests.Samples;

/// <summary>A player in the valley while the realm ends and comes back.</summary>
public sealed class RestartedRealmTests(PackedSample sample) : IClassFixture<PackedSample>, IDisposable
{
    private readonly StartStage stage = new(sample);

    public void Dispose() => stage.Dispose();

    private static bool Sees(string text) => GameObject.FindAll<Text>().Any(t => t.text.StartsWith(text, StringComparison.Ordinal));

    private void GoToTheValley()
    {
        stage.Enter();
        StartStage.Click("Chat");
        var field = StartStage.Find("Panel/Words")!.GetComponent<InputField>()!;
        field.text = "The bridge stands";
        stage.Touch("Send");
        stage.WaitFor(() => Sees("The bridge stands"), "the words");
        StartStage.Click("Fold");
        stage.Visit("The valley");
    }

    [Fact]
    public void ThePlayerStaysWhereHeWas()
    {
        GoToTheValley();
        stage.EndRealm();
        stage.WaitFor(() => Sees("The connection is lost"), "the banner");
        // It lies on nothing that can be touched, and on nothing that the place tells.
        var banner = Area(StartStage.Find("Lost")!);
        Assert.False(Area(StartStage.Find("Notice")!).Overlaps(banner));
        Assert.Empty(GameObject.FindAll<Button>().Where(b => Area(b.GameObject).Overlaps(banner)).Select(b => b.Name));
        stage.StartRealm();
        stage.WaitFor(() => !Sees("The connection is lost"), "the way back");
        Assert.True(StartStage.Find("PlaceScreen"));
        InputQueue.KeyDown(KeyCode.Escape);
        InputQueue.KeyUp(KeyCode.Escape);
        stage.WaitForCity();
        Assert.True(Sees("The bridge stands"));
    }

    [Fact]
    public void WhoCantComeBackIsToldWhyAndLogsInAnewUnderHisName()
    {
        GoToTheValley();
        stage.EndRealm();
        stage.ClearRealm(new Member { Id = "70001" }); // somebody else has come since, and has his number
        stage.StartRealm();
        stage.WaitForLoginScreen();
        Assert.True(Sees("You were away for too long"));
        stage.Touch("Log in");
        stage.Touch("OK");
        stage.WaitFor(() => StartStage.Label("Guest") != null, "the ways to log in");
        stage.Frame(60); // the panel comes to rest
        stage.Touch("Guest");
        stage.Touch("OK"); // a new player
        stage.WaitForLoginScreen();
        stage.WaitFor(() => PlateformMangaer.Instance.UserId == "70002", "the new player");
        stage.Frame(10);
        stage.Enter(StartStage.Find("Panel/Name/Field")!.GetComponent<InputField>()!.text);
        Assert.True(Sees("Elira"));
        Assert.False(Sees("The bridge stands"));
    }

    private static Rect Area(GameObject element)
    {
        var rect = (RectTransform)element.Transform;
        Vector3 low = rect.TransformPoint(new Vector3(rect.Rect.XMin, rect.Rect.YMin, 0)), high = rect.TransformPoint(new Vector3(rect.Rect.XMax, rect.Rect.YMax, 0));
        return Rect.MinMax(low.x, low.y, high.x, high.y);
    }
}
