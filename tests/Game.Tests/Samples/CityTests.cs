using System.Linq;
using Brimhold.Engine;
using Brimhold.Engine.Tests.Assets;
using Brimhold.Game.City;
using Brimhold.Game.Tests.Startup;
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
        Assert.DoesNotContain(log.Lines, l => l.Contains("traceback") || l.Contains("Exception"));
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
