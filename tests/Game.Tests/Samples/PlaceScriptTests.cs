using System.Linq;
using Brimhold.Engine;
using Brimhold.Game.Tests.Startup;
using Brimhold.Toolkit.Hud;
using Brimhold.Toolkit.Script;
using Xunit;

namespace Brimhold.Game.Tests.Samples;

/// <summary>What the scripts of a place can rely on.</summary>
public sealed class PlaceScriptTests(PackedSample sample) : IClassFixture<PackedSample>
{
    private static void Run(string script) => ScriptLuaModule.LuaModule!.Env!.Run(script, "test");

    /// <summary>The drill yard also has the names of the guards in the valley, and the evening begins with its film.</summary>
    [Fact]
    public void APlaceWhoseScriptCantBeReadIsTheOnlyOneMissing()
    {
        using var stage = new StartStage(sample);
        using var log = new LogLines();
        stage.WaitForLoginScreen();
        Run("""
            for _, name in ipairs { "yard", "opening" } do
                package.preload[name] = load("local a = 1\nlocal " .. name .. " = a.b.c", "=" .. name)
            end
            package.preload.tower = function() end
            require "fair".open = function() error "the fair is over" end
            """);
        stage.Enter();
        Assert.Contains(log.Errors, l => l.Contains("yard:2:"));
        stage.OpenRealm();
        Assert.Equal([null, null, null], new[] { "The drill yard", "Riders at dusk", "The watchtower" }.Select(StartStage.Label));
        Assert.All(["The land", "The valley", "The misty land", "The herald's tale"], place => Assert.NotNull(StartStage.Label(place)));

        StartStage.Label("The midsummer fair")!.GetComponentInParent<Button>()!.Clicked.Raise();
        stage.WaitFor(() => log.Errors.Any(l => l.Contains("the fair is over")), "the fair");
        stage.WaitForCity();
    }

    /// <summary>The names that float over people and places.</summary>
    private static string?[] Signs() =>
        [.. Enumerable.Range(1, 999).Select(HUDTitleRender.Instance.GetTitle).OfType<HUDTitleInfo>().Select(title => title.Item(1)?.m_szText)];

    [Fact]
    public void APlaceThatIsLeftWhileItOpensPutsNothingIntoTheNextOne()
    {
        using var stage = new StartStage(sample);
        using var log = new LogLines();
        stage.Enter();
        stage.Visit("The campfire");
        foreach (var frames in new[] { 0, 1, 3, 10, 40 })
        {
            Run("""require "place".visit:leave()""");
            stage.WaitFor(() => Place() is "city", "the way home");
            stage.Frame(frames);
            Run("""require "place".visit:leave(require "showcase".camp)""");
            stage.WaitFor(() => Place() is "camp" && !StartStage.Find("Curtain"), "the campfire");
            Assert.Empty(Signs());
        }
        Assert.Empty(log.Errors);

        static object? Place() => ScriptLuaModule.LuaModule!.Env!.Run("""return require "place".visit.place.name""", "test")[0];
    }

    [Fact]
    public void APlaceWhoseScriptFailsShowsTheWayBack()
    {
        using var stage = new StartStage(sample);
        using var log = new LogLines();
        stage.Enter();
        Run("""
            local camp = require "showcase".camp
            camp.arrive = function()
                local signs = require "signs"
                signs.open()
                signs.place(cs.Vector3(0, 0, 0), "camp_title", {})
                error "the miller sleeps"
            end
            camp.leave = function() error "he still does" end
            """);
        stage.Visit("The campfire");
        Assert.Contains(log.Errors, l => l.Contains("the miller sleeps"));
        StartStage.Click("PlaceScreen(Clone)/Back");
        stage.WaitForCity();
        Assert.Contains(log.Errors, l => l.Contains("he still does"));
        Assert.Contains("The keep", Signs());
        Assert.DoesNotContain("The campfire", Signs());
    }

    /// <summary>The market's camera lends itself to the client's, over whose picture names float.</summary>
    [Fact]
    public void ACutsceneLeadsTheCameraAlsoWhereNamesFloatOverHeads()
    {
        using var stage = new StartStage(sample);
        stage.Enter();
        Run("""require "place".open(require "showcase".market)""");
        stage.WaitFor(() => StartStage.Find("Herald") && !StartStage.Find("Curtain"), "the market");
        var usual = Camera.Main!.Transform.Position;
        Run("""require "cutscenes".play "ValleyTale" """);
        var cut = new Vector3(-20, 15, -16);
        stage.WaitFor(() => Vector3.Distance(Camera.Main!.Transform.Position, cut) < 0.01f, "the cut");
        stage.Frame(5);
        Assert.InRange(Vector3.Distance(Camera.Main!.Transform.Position, cut), 0, 0.01f);
        Run("""require "cutscenes".stop()""");
        stage.Frame(2);
        Assert.InRange(Vector3.Distance(Camera.Main!.Transform.Position, usual), 0, 0.01f);
    }
}
