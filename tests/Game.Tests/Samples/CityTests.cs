using System.IO;
using System.Linq;
using Brimhold.Engine;
using Brimhold.Game.City;
using Brimhold.Game.Gestures;
using Brimhold.Game.Tests.Startup;
using Brimhold.Realm.Messages;
using Brimhold.Realm.Servers;
using Brimhold.Toolkit.Ui;
using Xunit;

namespace Brimhold.Game.Tests.Samples;

/// <summary>The city in which the player is at home.</summary>
public sealed class CityTests(PackedSample sample) : IClassFixture<PackedSample>
{
    /// <summary>Also those out of view, which are hidden.</summary>
    private static int Houses => GameObject.FindAll<CityBuildingEntity>(true).Count(b => b.Name.StartsWith("CityHouse") && b.Transform.Position.y == 0);

    private static string Gold => StartStage.Find("Goods/Coin/Count")!.GetComponent<Text>()!.text;

    [Fact]
    public void AHouseIsPaidForBuiltWhereThePlayerWantsItAndStillThereAfterANewLogin()
    {
        using var stage = new StartStage(sample);
        using var log = new LogLines();
        stage.Enter();
        var houses = Houses;

        stage.Touch("Build");
        stage.Touch("Cottage");
        stage.Touch("Not now");
        Assert.Equal((houses, "500"), (Houses, Gold));

        stage.Touch("Build");
        stage.Touch("Cottage");
        // A second touch that comes before the realm's answer builds nothing more.
        StartStage.Click("Done");
        StartStage.Click("Done");
        stage.WaitFor(() => Gold == "440", "the price to be paid");
        Assert.True(StartStage.Find("CityPlot"));
        stage.WaitFor(() => Houses == houses + 1, "the new house");
        Assert.False(StartStage.Find("CityPlot"));

        // The way out asks first.
        StartStage.Click("Back");
        stage.Touch("Stay");
        Assert.True(StartStage.Find("CityScreen"));
        StartStage.Click("Back");
        stage.Touch("To the gates");
        stage.WaitForLoginScreen();
        stage.Enter();
        Assert.Equal((houses + 1, "440"), (Houses, Gold));
        Assert.Empty(log.Errors);
    }

    [Fact]
    public void TheSecondTouchOfAQuickFingerIsNotForWhatHasJustAppeared()
    {
        using var stage = new StartStage(sample);
        stage.Enter();
        stage.Touch("Build");
        stage.TouchAgain();
        stage.TouchAgain();
        Assert.True(StartStage.Find("BuildPanel"));
        stage.Touch("Cottage");
        stage.TouchAgain();
        stage.Touch("Here");
        stage.WaitFor(() => StartStage.Find("Actions"), "the builders");
        stage.TouchAgain();
        stage.WaitFor(() => Gold == "440", "the price to be paid");
        stage.Touch(Control("SignCoin"));
        stage.TouchAgain();
        Assert.True(StartStage.Find("ShopPanel"));
        InputQueue.KeyDown(KeyCode.Escape);
        InputQueue.KeyUp(KeyCode.Escape);
        stage.Frame(60);
        Assert.True(StartStage.Find("CityScreen"));

        static Button Control(string sign) => GameObject.FindAll<UIDynamicImage>().Single(i => i.CurrentSprite == sign).GetComponentInParent<Button>()!;
    }

    [Fact]
    public void TheLandWhereThePlayerHasACityComesFirst()
    {
        using var stage = new StartStage(sample);
        stage.WaitForLoginScreen();
        StartStage.Find("Panel/Name/Field")!.GetComponent<InputField>()!.text = "Elira";
        stage.Touch("Log in");
        stage.WaitFor(() => StartStage.Label("Ashford") != null, "the lands");
        stage.TouchAgain(); // not for a land
        stage.Frame(60);
        Assert.DoesNotContain(GameObject.FindAll<Text>(), label => label.text == "Your city");
        var other = Lands()[1];
        stage.Touch(other);
        stage.WaitFor(() => StartStage.Find("CusSceneSkipPanel"), "the opening");
        StartStage.Click("Skip");
        stage.WaitForCity();
        StartStage.Click("Back");
        stage.Touch("To the gates");
        stage.WaitForLoginScreen();
        stage.Touch("Log in");
        stage.WaitFor(() => StartStage.Label("Ashford") != null, "the lands");
        Assert.Equal(other, Lands()[0]);
        Assert.Single(GameObject.FindAll<Text>(), label => label.text == "Your city");

        static string[] Lands()
        {
            var rows = StartStage.Find("Servers/Rows")!.Transform;
            return [.. Enumerable.Range(1, rows.ChildCount - 1).Select(i => rows.GetChild(i).Find("Name")!.GetComponent<Text>()!.text)];
        }
    }

    [Fact]
    public void AHouseKeepsItsDistanceToTheFingerThatHoldsIt()
    {
        const int Cottage = 101;
        using var stage = new StartStage(sample);
        using var log = new LogLines();
        stage.Enter();
        var gesture = InputDispatcher.Instance.SceneGesture;
        gesture.onUpAction!(new InputClickData { objId = Cottage });
        gesture.onDownAction!(new InputClickData { objId = Cottage });
        gesture.onDragAction!(1, default, new Vector3(-7, 0, -1)); // its roof covers what lies behind it
        gesture.onDragAction!(2, default, new Vector3(-7, 0, -0.5f));
        stage.Frame(30);
        Assert.Equal(-5, Place().z);
        gesture.onDragAction!(2, default, new Vector3(-9, 0, -1));
        stage.Frame(30);
        Assert.Equal((-9, -5), (Place().x, Place().z));

        // Put back while the finger is still down.
        InputQueue.KeyDown(KeyCode.Escape);
        InputQueue.KeyUp(KeyCode.Escape);
        stage.Frame(5);
        gesture.onDragAction!(2, default, new Vector3(-3, 0, -1));
        stage.Frame(30);
        Assert.Equal((-7, -5), (Place().x, Place().z));
        Assert.Empty(log.Errors);

        static Vector3 Place() => GameObject.FindAll<CityBuildingEntity>(true).Single(b => b.m_id == Cottage).Transform.Position;
    }

    [Fact]
    public void AHouseThatLiesOverALandmarkCanBeTouchedAndDraggedOff()
    {
        const int Cottage = 101, Well = 7;
        using var stage = new StartStage(sample);
        using var log = new LogLines();
        stage.Enter();
        var gesture = InputDispatcher.Instance.SceneGesture;
        gesture.onUpAction!(new InputClickData { objId = Cottage });
        gesture.onUpAction!(new InputClickData { pos = new Vector3(-1, 0, -1) });
        stage.Frame(30);
        var touched = new InputClickData { objId = Well, pos = new Vector3(-1, 2, -1) };
        gesture.onDownAction!(touched);
        gesture.onUpAction!(touched);
        stage.Frame(30);
        Assert.Equal((-1, -1), (Place().x, Place().z));
        gesture.onDownAction!(touched);
        gesture.onDragAction!(1, default, new Vector3(-1, 0, -1));
        gesture.onDragAction!(2, default, new Vector3(-9, 0, -5));
        stage.Frame(30);
        Assert.Equal((-9, -5), (Place().x, Place().z));
        Assert.Empty(log.Errors);

        static Vector3 Place() => GameObject.FindAll<CityBuildingEntity>(true).Single(b => b.m_id == Cottage).Transform.Position;
    }

    [Fact]
    public void AHouseThatWasMovedStandsThereFromThenOn()
    {
        const int Cottage = 101;
        using var stage = new StartStage(sample);
        using var log = new LogLines();
        stage.Enter();
        Assert.Empty(ShutIn());
        Touch(Cottage);
        Touch(0, new Vector3(-9, 0, -5));
        Assert.False(StartStage.Find("Actions")); // nobody leaves with a house in the air
        Touch(Cottage);
        stage.Frame(60);
        Assert.Equal(-9, House(Cottage).x);

        // Until the realm has answered it can't be moved again.
        stage.WaitFor(() =>
        {
            Touch(Cottage);
            return StartStage.Find("Placing");
        }, "the house in the air");
        Touch(0, new Vector3(9, 0, -7)); // where the weavers live
        StartStage.Click("Done");
        Assert.True(StartStage.Find("Placing"));
        InputQueue.KeyDown(KeyCode.Escape);
        InputQueue.KeyUp(KeyCode.Escape);
        stage.Frame(60);
        Assert.Equal(-9, House(Cottage).x);
        Assert.True(StartStage.Find("CityScreen"));

        stage.Visit("The midsummer fair");
        InputQueue.KeyDown(KeyCode.Escape);
        InputQueue.KeyUp(KeyCode.Escape);
        stage.WaitForCity();
        Assert.Equal(-9, House(Cottage).x);
        Assert.Empty(log.Errors);

        void Touch(int thing, Vector3 place = default)
        {
            InputDispatcher.Instance.SceneGesture.onUpAction!(new InputClickData { objId = thing, pos = place });
            stage.Frame(30);
        }

        // Whoever walks through the city and stands where a house does.
        static int[] ShutIn()
        {
            var houses = GameObject.FindAll<CityBuildingEntity>(true).Where(b => b.Name.StartsWith("CityHouse")).Select(b => b.Transform.Position).ToArray();
            return [.. Enumerable.Range(21, 9).Where(id => houses.Any(house =>
                NpcAIManager.Instance.GetWorkerPosition(id) - house is { x: > -2.9f and < 2.9f, z: > -2.9f and < 2.9f }))];
        }

        static Vector3 House(int id) => GameObject.FindAll<CityBuildingEntity>(true).Single(b => b.m_id == id).Transform.Position;
    }

    /// <summary>The realm may be newer than the content.</summary>
    [Fact]
    public void WhatTheScriptsDontKnowIsLeftOutAndToldInTheLog()
    {
        using var stage = new StartStage(sample);
        using var log = new LogLines();
        stage.Enter();
        var houses = Houses;
        stage.EndRealm();
        stage.WaitFor(() => StartStage.Find("Lost"), "the lost connection");
        var records = new Records(stage.Server.Options.DataFolder + "/records");
        var file = Path.GetFileName(Directory.GetFiles(stage.Server.Options.DataFolder + "/records", "1.player.*").Single());
        var player = records.Read<Player>(file)[0];
        player.Buildings.Add(new Building { Id = 50, Kind = "observatory", X = -13, Z = -5 });
        player.Buildings.Add(new Building { Id = 51, Kind = "cottage", X = -13, Z = 5 });
        player.Keepsakes.Add(new Keepsake { Name = "telescope", Count = 1 });
        records.Write(file, player);
        stage.StartRealm();
        stage.WaitFor(() => Houses == houses + 1, "the house that is known");
        StartStage.Click("Bar/Portrait");
        stage.WaitFor(() => StartStage.Find("Panel/Gift"), "the player's page");
        Assert.All(["observatory", "telescope"], name => Assert.Single(log.Lines, line => line.Contains(name)));
        Assert.Empty(log.Errors);
    }

    [Fact]
    public void AWishWithoutARealmIsRefusedKindly()
    {
        using var stage = new StartStage(sample);
        stage.Enter();
        stage.Touch("Build");
        stage.Touch("Cottage");
        stage.EndRealm();
        stage.WaitFor(() => StartStage.Find("Lost"), "the lost connection");
        StartStage.Click("Done");
        stage.Frame(3);
        Assert.StartsWith("No messenger gets through", StartStage.Find("Word/Label")!.GetComponent<Text>()!.text);
        stage.StartRealm();
        stage.WaitFor(() => !StartStage.Find("Lost"), "the way back");
        StartStage.Click("Done");
        stage.WaitFor(() => StartStage.Find("CityPlot"), "the builders");
    }
}
