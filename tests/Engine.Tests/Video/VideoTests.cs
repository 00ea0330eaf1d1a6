using System;
using System.Collections.Generic;
using System.IO;
using System.Linq;
using System.Runtime.CompilerServices;
using System.Threading;
using Xunit;
using static Brimhold.Engine.Tests.Rendering.Scenery;

namespace Brimhold.Engine.Tests.Video;

public class VideoTests
{
    /// <summary>36 x 20 pixels, ten pictures in a second: 30 seconds of red, 30 of blue. A busy machine may miss some of them.</summary>
    private static string Film([CallerFilePath] string here = "") => Path.Combine(Path.GetDirectoryName(here)!, "RedThenBlue.webm");

    private static VideoPlayer Make(List<string> told, Action<VideoPlayer> set)
    {
        var made = new GameObject("Film");
        made.SetActive(false);
        var player = made.AddComponent<VideoPlayer>();
        player.Prepared += _ => told.Add("prepared");
        player.Started += _ => told.Add("started");
        player.LoopPointReached += _ => told.Add("end");
        player.Failed += (_, reason) => told.Add(reason);
        set(player);
        made.SetActive(true);
        return player;
    }

    [Fact]
    public void AFilmShowsInItsTextureAndTellsItsCourse()
    {
        using var stage = new Stage(40, 20);
        var told = new List<string>();
        var screen = new RenderTarget(8, 4);
        var player = Make(told, p => (p.Clip, p.TargetTexture, p.Loop) = (new VideoClip(File.ReadAllBytes(Film())), screen, true));
        Assert.Equal((-1, true, false, null), (player.Frame, player.IsPlaying, player.IsPrepared, player.Texture));
        stage.Until(() => player.IsPrepared);
        Assert.Equal(["prepared", "started"], told);
        Assert.Equal((36, 20, 10, 600), (player.Width, player.Height, player.FrameRate, player.FrameCount));
        Assert.Equal(60, player.Length, 0.05);
        // The target has each picture too.
        FlatCamera(20);
        var wall = new Material("Unlit/Texture");
        wall.SetTexture("_MainTex", screen);
        Show(Mesh.Quad, wall, default, 10);
        Color32 Shown() => ((Texture2D)player.Texture!).GetPixel(18, 10);
        Assert.True(Shown() is { r: > 200, b: < 60 });

        player.Time = 31;
        stage.Until(() => Shown() is { r: < 60, b: > 200 });
        stage.Frame();
        Assert.True(stage.Picture()[20, 10] is { r: < 60, b: > 200 });
        stage.Until(() => player.Frame is >= 310 and < 600); // a word of the old place may still have been on its way
        player.Time = 0.2;
        player.Pause();
        // The decoder hears of it a little later.
        stage.Until(() =>
        {
            var time = player.Time;
            Thread.Sleep(100);
            return player.Time == time;
        }, "the film to stand");
        Assert.Equal((true, false), (player.IsPaused, player.IsPlaying));
        Assert.DoesNotContain("end", told);
        // Led elsewhere it shows that place, and goes on standing.
        foreach (var (time, isBlue) in (ReadOnlySpan<(double, bool)>)[(31.5, true), (0.3, false), (59.9, true), (0, false)])
        {
            player.Time = time;
            stage.Until(() => Shown().b > 200 == isBlue, $"the picture at {time} s");
            stage.Frame(5);
            Thread.Sleep(200);
            Assert.Equal((true, time), (player.IsPaused, Math.Round(player.Time, 1)));
        }
        player.Play();
        player.Time = 59;
        stage.Until(() => told.Contains("end"));
        stage.Until(() => Shown() is { r: > 200, b: < 60 });
        Assert.True(player.IsPlaying);
        player.Loop = false;
        player.Time = 59;
        stage.Until(() => told.Count(t => t == "end") == 2);
        Assert.Equal((false, 599), (player.IsPlaying, player.Frame));
        player.GameObject.SetActive(false);
        Assert.Equal((-1, 0), (player.Frame, player.Length));
    }

    [Fact]
    public void AClosedFilmIsLetGo()
    {
        using var stage = new Stage(40, 20);
        [MethodImpl(MethodImplOptions.NoInlining)]
        WeakReference ShowAndClose()
        {
            var bytes = File.ReadAllBytes(Film());
            var player = Make([], p => p.Clip = new VideoClip(bytes));
            stage.Until(() => player.IsPrepared);
            EngineObject.DestroyNow(player.GameObject);
            return new(bytes);
        }
        var film = ShowAndClose();
        stage.Until(() =>
        {
            GC.Collect();
            return !film.IsAlive;
        }, "the film to go");
    }

    [Fact]
    public void WhatCannotBePlayedIsToldOnceAndLeavesTheGameAlone()
    {
        using var stage = new Stage();
        using var log = new LogLines();
        var told = new List<string>();
        Make(told, p => p.Clip = new VideoClip([1, 2, 3, 4, 5, 6, 7, 8, 9, 10]));
        stage.Until(() => told.Count == 1);
        Make(told, p => p.Address = "/nowhere/film.mp4");
        stage.Until(() => told.Count == 2);
        Make(told, p => p.Address = "ftp://somewhere/film.mp4");
        stage.Until(() => told.Count == 3);
        stage.Frame(10);
        Assert.Equal(["it can't be decoded", "there is no such file", "only files and web addresses are opened"], told);
        Assert.Equal(3, log.Lines.Count(l => l.Contains("doesn't play")));
    }
}
