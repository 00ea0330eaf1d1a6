using System;
using System.Collections.Generic;
using System.IO;
using System.Linq;
using System.Runtime.CompilerServices;
using System.Text;
using System.Text.RegularExpressions;
using Brimhold.Engine;
using Brimhold.Game.Gestures;
using Brimhold.Game.Samples;
using Brimhold.Game.ScriptApi;
using Brimhold.Game.Startup;
using Brimhold.Game.Tests.Startup;
using Brimhold.Game.WorldMap;
using Brimhold.Toolkit.Hud;
using Brimhold.Toolkit.Render;
using Brimhold.Toolkit.Resources;
using Brimhold.Toolkit.Script;
using Brimhold.Toolkit.Settings;
using Brimhold.Toolkit.Ui;
using Xunit;

namespace Brimhold.Game.Tests.Samples;

/// <summary>All places to which the player's city leads, as he goes through them.</summary>
public sealed class PlacesTests(PackedSample sample) : IClassFixture<PackedSample>
{
    [Fact]
    public void EveryPlaceCanBeUsedAndLeavesNothingBehind()
    {
        using var stage = new StartStage(sample);
        using var log = new LogLines();
        stage.Enter();

        stage.OpenRealm();
        var places = GameObject.FindAll<Text>().Where(t => t.Name == "Title" && t.Transform.Parent!.Name == "Words").Select(t => t.text).ToArray();
        Escape(stage);
        Assert.True(places.Length >= 8, string.Join(", ", places));
        // What is made once and stays, such as pools and the layers of screens, is there after the first round; the cursor of the chat and the layer
        // of questions are only when somebody has seen them there.
        StartStage.Click("Chat");
        stage.Frame(2);
        Escape(stage);
        Escape(stage);
        Assert.True(StartStage.Find("AskPanel"));
        Escape(stage);
        var before = places.SelectMany(place => Visit(stage, place)).ToList();
        var sky = RenderSettings.SkyMaterial;
        Assert.False(sky!.IsDestroyed);
        var (objects, lent) = (CountObjects(), Lent());
        foreach (var place in places)
        {
            Visit(stage, place);
            Assert.Equal((place, ""), (place, ChangesSince(objects)));
            Assert.Equal((place, lent), (place, Lent()));
            Assert.Same(sky, RenderSettings.SkyMaterial);
        }
        // Some parts of the engine hold on to the last of a kind, but never to the one before.
        var kept = Kept(stage, before);
        Assert.True(kept.Length == 0, $"These still take memory: {string.Join(", ", kept)}");
        // The realm here has no film for the theatre.
        Assert.DoesNotContain(log.Errors, line => !line.Contains("ValleyDay.webm"));
    }

    [Fact]
    public void AFlightAroundTheCastleCanBeTakenAgain()
    {
        const string Cart = "CinematicRoot/ValleyTour(Clone)/Cart";
        using var stage = new StartStage(sample);
        stage.Enter();
        stage.Visit("The valley");
        for (var flight = 0; flight < 2; flight++)
        {
            stage.Touch(StartStage.Find("Controls")!.Transform.GetChild(3));
            stage.WaitFor(() => CinematicCameraMgr.Instance.GetDollyCart(Cart) && !StartStage.Find("Controls"), "the flight");
            Assert.False(CinematicCameraMgr.Instance.IsDollyCartFinish(Cart));
            CinematicCameraMgr.Instance.SetDollyCartPosition(Cart, 1000);
            stage.WaitFor(() => StartStage.Find("Controls"), "its end");
            Assert.True(GameObject.FindFirst<ValleyCamera>()!.enabled);
            Assert.Null(GameObject.FindFirst<CameraBrain>());
        }
    }

    [Fact]
    public void EscapeClosesWhatLiesOverAPlaceBeforeThePlace()
    {
        using var stage = new StartStage(sample);
        stage.Enter();
        stage.Visit("The valley");
        stage.Touch(StartStage.Find("Controls")!.Transform.Last());
        stage.Touch(StartStage.Find("Bar/Portrait")!.Transform);
        Assert.Equal((true, true, true), Open());
        Escape(stage);
        Assert.Equal((false, true, true), Open());
        Escape(stage);
        Assert.Equal((false, false, true), Open());
        Escape(stage);
        stage.WaitForCity();

        (bool Page, bool Chat, bool Place) Open() => (StartStage.Find("PlayerPanel"), StartStage.Find("Panel/Words"), StartStage.Find("PlaceScreen"));
    }

    [Fact]
    public void ATouchOfTheLandTellsWhatIsThereAndTheContinentHasItAtTheSamePlace()
    {
        using var stage = new StartStage(sample);
        using var log = new LogLines();
        stage.Enter();
        // Before the first evening is over, the arrow always leads home.
        ScriptLuaModule.LuaModule!.Env!.Run("require('player').remember 'gift'", "test");
        stage.Visit("The land");
        var town = GameObject.FindFirst<ValleyCamera>()!.Target;
        // Behind the castle's towers, and far out.
        Assert.Equal("Brimhold", NameAt(town + new Vector3(2, 0, 25)));
        Assert.NotEqual("Brimhold", NameAt(town + new Vector3(40, 0, -60)));

        var elsewhere = town + new Vector3(6.9282f * 30, 0, -6 * 20);
        GameObject.FindFirst<ValleyCamera>()!.StandAt(elsewhere, 100);
        GoOn(StartStage.Find("Controls")!.Transform.Last(), "the continent");
        SceneMgr.GetInstance().GetLODMapMgr()!.SetZoom(900);
        GoOn(StartStage.Find("Controls")!.Transform.Last(), "the land again");
        Assert.InRange(Vector3.Distance(elsewhere, GameObject.FindFirst<ValleyCamera>()!.Target), 0, 0.1f);
        GoOn(StartStage.Find("Back")!.Transform, "the continent as it was");
        Assert.Equal(900, SceneMgr.GetInstance().GetLODMapMgr()!.GetZoom(), 1f);
        Assert.Empty(log.Errors);

        void GoOn(Transform button, string where)
        {
            var left = StartStage.Find("PlaceScreen");
            button.GetComponent<Button>()!.Clicked.Raise();
            stage.WaitFor(() => !left && StartStage.Find("PlaceScreen") && !StartStage.Find("Curtain"), where);
        }

        string NameAt(Vector3 place)
        {
            InputDispatcher.Instance.SceneGesture.onUpAction!(new InputClickData { pos = place });
            return StartStage.Find("Notice/Title")!.GetComponent<Text>()!.text;
        }
    }

    [Fact]
    public void ThePortraitLeadsToSoundQualityAndLanguage()
    {
        using var stage = new StartStage(sample);
        stage.Enter();
        stage.Touch(StartStage.Find("Bar/Portrait")!.Transform);
        // The music follows all other sounds until it is moved itself.
        Move("Sound", 30);
        Assert.Equal((30, 30, 30), (SoundEngine.GetParameter("SoundVolume"), SoundEngine.GetParameter("MusicVolume"), Volume("Music").Value));
        Move("Music", 60);
        stage.Touch("Light");
        Assert.Equal(1, GraphicQualitySetting.QualityLevel);
        stage.Touch("中文");
        stage.WaitFor(() => StartStage.Label("王国"), "the city in Chinese");
        Assert.Contains(GameObject.FindAll<Text>(), t => t.text == "纪念品");
        stage.Touch(StartStage.Find("Panel/Close")!.Transform);
        stage.Frame(2);
        Assert.False(StartStage.Find("PlayerPanel"));

        // All of it lasts, also what is chosen at the last moment.
        stage.Touch(StartStage.Find("Bar/Portrait")!.Transform);
        Assert.Equal((30, 60), (Volume("Sound").Value, Volume("Music").Value));
        Move("Sound", 45);
        GameHelper.ReturnLoginScene();
        stage.Frame();
        SoundEngine.SetParameter("SoundVolume", 100);
        SoundEngine.SetParameter("MusicVolume", 100);
        stage.WaitForLoginScreen();
        Assert.Equal((45, 60, 1), (SoundEngine.GetParameter("SoundVolume"), SoundEngine.GetParameter("MusicVolume"), GraphicQualitySetting.QualityLevel));
        Assert.Contains(GameObject.FindAll<Text>(), t => t.text == "进入王国");

        static Slider Volume(string name) => StartStage.Find("Panel/" + name)!.GetComponent<Slider>()!;

        static void Move(string name, float value) => Volume(name).Value = value;
    }

    [Fact]
    public void AFilmIsAsLoudAsThePlayerWishesAndHeardAlone()
    {
        using var stage = new StartStage(sample);
        stage.Enter();
        stage.Visit("The castle theatre");
        stage.Touch(StartStage.Find("Bar/Portrait")!.Transform);
        StartStage.Find("Panel/Sound")!.GetComponent<Slider>()!.Value = 20;
        var film = GameObject.FindFirst<VideoPlayer>()!;
        Assert.Equal(0.55f * 0.2f, film.Volume, 1e-6f);
        stage.Touch(StartStage.Find("Panel/Close")!.Transform);
        stage.Frame(2);
        // The travelling players come and go, by their own sign and by that of the film.
        var controls = StartStage.Find("Controls")!.Transform;
        Transform players = controls.GetChild(controls.ChildCount - 1), wall = controls.GetChild(controls.ChildCount - 2);
        foreach (var sign in new[] { players, players, players, wall })
        {
            var isPlaying = film.IsPlaying;
            sign.GetComponent<Button>()!.Clicked.Raise();
            stage.Frame(2);
            Assert.Equal((!isPlaying, isPlaying), (film.IsPlaying, StartStage.Find("TheatrePanel") is not null));
        }
    }

    [Fact]
    public void WhatStandsOverPeopleFollowsTheLanguageWhileItIsSeen()
    {
        using var stage = new StartStage(sample);
        stage.Enter();
        stage.Visit("The drill yard");
        Assert.Equal(["Captain Runa", "Guard of Brimhold"], Words());
        stage.Touch(StartStage.Find("Bar/Portrait")!.Transform);
        stage.Touch("中文");
        stage.Frame(2);
        Assert.Equal(["鲁娜队长", "布林堡卫队"], Words());
        stage.Touch(StartStage.Find("Panel/Close")!.Transform);
        Escape(stage);
        stage.WaitForCity();

        stage.Visit("天灯之夜");
        stage.Touch(StartStage.Find("Bar/Portrait")!.Transform);
        stage.Touch("English");
        Assert.All(GameObject.FindAll<HudCanvasRenderer>(), lantern => Assert.Matches("^[A-Z][a-z]+$", lantern.GetHudComponent<HudText>("Name")!.text));

        // Of the only one who has a rank.
        static string[] Words() => Enumerable.Range(1, 999).Select(id => HUDTitleRender.Instance.GetTitle(id)).OfType<HUDTitleInfo>()
            .Select(title => new[] { title.Item(1)?.m_szText ?? "", title.Item(4)?.m_szText ?? "" }).Single(words => words[1].Length > 0);
    }

    [Fact]
    public void InTheDrillYardAWeaponHasComeDownWhenANumberAppears()
    {
        using var stage = new StartStage(sample);
        stage.Enter();
        stage.Visit("The drill yard");
        stage.WaitFor(() => HudNumberRender.Instance.Living is not null, "the first number");
        Assert.Contains(GameObject.FindAll<Animator>().Select(fighter => fighter.GetCurrentState()), move => (move.Is("Strike") || move.Is("Great")) && move.NormalizedTime > 0.4f);
    }

    [Fact]
    public void TheDevelopersConsoleHasAKeyAndLeavesNoSignOnTheScreen()
    {
        using var stage = new StartStage(sample);
        stage.Enter();
        for (var visit = 0; visit < 2; visit++)
        {
            Press(stage, KeyCode.F12);
            stage.Touch("X");
            stage.Frame(2);
            Assert.DoesNotContain(GameObject.FindAll<Text>(), t => t.text is "DEV" or "X");
        }
    }

    private static void Press(StartStage stage, KeyCode key)
    {
        InputQueue.KeyDown(key);
        InputQueue.KeyUp(key);
        stage.Frame(3);
    }

    private static void Escape(StartStage stage) => Press(stage, KeyCode.Escape);

    /// <summary>Without those that wait in the pools: how many there are depends on how much of a place had come before it was left.</summary>
    [MethodImpl(MethodImplOptions.NoInlining)] // so that no array of objects lies on the stack of the test itself
    private static Dictionary<string, int> CountObjects() =>
        GameObject.FindAll<Transform>(true).Where(t => t.Root.Name != "AssetPool").CountBy(t => t.Name).ToDictionary();

    /// <summary>Of what the pools have lent things that nobody has given back, and how many.</summary>
    private static string Lent()
    {
        using var report = new MemoryStream();
        using (var writer = new StreamWriter(report, leaveOpen: true))
            AssetPoolModule.assetPoolModule!.ShowDetailMemory(writer);
        var pools = Regex.Matches(Encoding.UTF8.GetString(report.ToArray()), "Name:(.*?) ,.* Active:([1-9][0-9]*)");
        return string.Join(", ", pools.Select(pool => $"{pool.Groups[2]} {pool.Groups[1]}").Order(StringComparer.Ordinal));
    }

    private static string ChangesSince(Dictionary<string, int> before)
    {
        var now = CountObjects();
        return string.Join(", ", now.Keys.Union(before.Keys)
            .Select(name => (Name: name, Change: now.GetValueOrDefault(name) - before.GetValueOrDefault(name)))
            .Where(n => n.Change != 0).Select(n => $"{n.Change:+0;-0} {n.Name}"));
    }

    /// <returns>all objects that were there</returns>
    private static List<WeakReference<GameObject>> Visit(StartStage stage, string place)
    {
        stage.Visit(place);
        Assert.True(GameObject.FindFirst<Light>(), $"{place} lies in the dark");
        stage.Frame(30);
        foreach (var control in GameObject.FindAll<Selectable>().Where(s => s.Name != "Back"))
        {
            if (control && control.IsActiveAndEnabled && control is Button or Toggle)
                EventKinds.Submit.Send(control.GameObject, new EventData());
            stage.Frame();
        }
        var seen = GameObject.FindAll<Transform>(true).Select(t => new WeakReference<GameObject>(t.GameObject)).ToList();
        // The player's page and the chat lie over the place, and go first. Some places have ways to others, which end here as well. By the second
        // visit to the land the troop may have met its foes, whom nobody leaves without a question.
        stage.WaitFor(() =>
        {
            if (StartStage.Find("AskPanel"))
                StartStage.Click("Yes");
            else if (!StartStage.Find("CityScreen") && !StartStage.Find("Curtain"))
                Escape(stage);
            return StartStage.Find("CityScreen");
        }, $"the city after {place}");
        stage.WaitForCity();
        return seen;
    }

    /// <summary>Objects that have been destroyed and still take memory.</summary>
    private static string[] Kept(StartStage stage, List<WeakReference<GameObject>> seen)
    {
        for (var i = 0; i < 3; i++)
        {
            LuaHelper.CleanUnuseAssets();
            stage.Frame(5);
            GC.Collect();
            GC.WaitForPendingFinalizers();
        }
        return [.. seen.Select(s => s.TryGetTarget(out var kept) && kept.IsDestroyed ? kept.Name : "").Where(n => n.Length > 0)];
    }
}
