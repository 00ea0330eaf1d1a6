using System;
using System.Collections.Generic;
using System.Diagnostics;
using System.IO;
using System.Linq;
using System.Runtime.CompilerServices;
using System.Threading;
using Brimhold.Engine;
using Brimhold.Engine.Tests;
using Brimhold.Game.Samples;
using Xunit;

namespace Brimhold.Game.Tests.Samples;

/// <summary>The sample's scenes of fire, sound and film, each started alone.</summary>
public class EffectScenesTests
{
    private static void Run(string scene, Action<Stage> look, [CallerFilePath] string here = "")
    {
        _ = typeof(OrganPanel).Assembly;
        var faults = new List<string>();
        void Note(string text, string stack, LogKind kind)
        {
            if (kind is not (LogKind.Plain or LogKind.Warning))
                faults.Add(text);
        }
        using var stage = new Stage(270, 480);
        Assets.OpenLoose(Path.GetFullPath(Path.Combine(here, "../../../../content")));
        EngineLog.Logged += Note;
        try
        {
            SceneManager.Load(scene);
            stage.Frame(40);
            look(stage);
        }
        finally
        {
            EngineLog.Logged -= Note;
        }
        Assert.Empty(faults);
    }

    [Fact]
    public void TheCampfireBurns() => Run("Camp", stage =>
    {
        Assert.All(GameObject.FindAll<ParticleSystem>(), s => Assert.True(s.ParticleCount > 0, s.Name));
        var picture = stage.Picture();
        // Flames above the logs, night above the trees.
        Assert.Contains(Enumerable.Range(290, 70), y => picture[135, y] is { r: > 220, g: > 110, b: < 140 });
        Assert.True(picture[20, 20] is { r: < 60, b: > 40 });
    });

    [Fact]
    public void TheOrganFollowsItsPanel() => Run("Organ", stage =>
    {
        var organ = NameHash.Of("Organ");
        var cart = GameObject.Find("Way/BarrelOrgan")!;
        Assert.Equal(SoundResult.Done, SoundEngine.Act(organ, SoundAction.Resume, cart));
        var before = cart.Transform.Position;
        GameObject.Find("Screen/Panel/Pace")!.GetComponent<Slider>()!.Value = 90;
        Assert.Equal(90, SoundEngine.GetParameter("OrganPace"));
        stage.Frame(60);
        var way = Vector3.Distance(before, cart.Transform.Position);
        // A whole round takes 16 seconds at half pace.
        Assert.InRange(way, 1.1f, 2f);
        GameObject.Find("Screen/Panel/Pipe")!.GetComponent<Button>()!.Clicked.Raise();
        Assert.True(GameObject.Find("Screen/Panel/Lute")!.GetComponent<CanvasGroup>()!.Alpha < 1);
    });

    [Fact]
    public void TheFilmShowsOnTheWall() => Run("Play", stage =>
    {
        var film = GameObject.FindFirst<VideoPlayer>()!;
        for (var clock = Stopwatch.StartNew(); film.Frame < 2 && clock.Elapsed.TotalSeconds < 30; Thread.Sleep(10))
            stage.Frame();
        stage.Frame();
        var picture = stage.Picture();
        // The wall is black before the film; it begins with the sky of an evening and the sun above the hills.
        Assert.True(picture[135, 172] is { b: > 100 } && picture[73, 216] is { r: > 150 }, $"{picture[135, 172]}, {picture[73, 216]}");
    });
}
