using System;
using System.Collections.Generic;
using System.IO;
using System.Linq;
using System.Runtime.CompilerServices;
using Brimhold.Engine;
using Brimhold.Toolkit.Media;
using Quarn.Runtime;
using Xunit;
using Assert = Xunit.Assert;
using EventType = Brimhold.Toolkit.Media.MediaPlayerEvent.EventType;

namespace Brimhold.Game.Tests.Media;

/// <summary>Films in the interface, with a poster before them.</summary>
public sealed class FilmTests : IDisposable
{
    private readonly UiStage stage = new();
    private readonly LogLines log = new();
    private readonly List<EventType> told = [];
    private readonly Image poster;
    private readonly UIVideo film;

    public FilmTests()
    {
        File.Copy(Film(), Folders.PersistentData + "/film.webm");
        film = UiStage.Add<UIVideo>(stage.Canvas, "film", 0, 0, 360, 200);
        poster = UiStage.Add<Image>(stage.Canvas, "poster", 0, 0, 360, 200);
        (film.defaultShow, film.erasureColor) = (poster, Color.White);
    }

    public void Dispose()
    {
        log.Dispose();
        GameSession.End();
        stage.Dispose();
    }

    /// <summary>30 seconds of red, 30 of blue.</summary>
    internal static string Film([CallerFilePath] string here = "") =>
        Path.Combine(Path.GetDirectoryName(here)!, "../../Engine.Tests/Video/RedThenBlue.webm");

    private static int Players => GameObject.Find("VideoSystem")?.Transform.ChildCount ?? 0;

    private bool Play(bool loop, float delay = 0) => film.Play("film.webm", true, loop, delay, told.Add);

    private void WaitForPicture()
    {
        stage.Frame(); // the picture of a former film is still there until then
        stage.Stage.Until(() => film.Texture is not null);
        Assert.True(film.Color.a < 0.5f && poster.Color.a > 0.5f);
        stage.Frame(20);
        Assert.Equal((1, 0), (film.Color.a, poster.Color.a));
    }

    [Fact]
    public void AFilmFadesInEndsAndCanBePlayedAgain()
    {
        Assert.True(Play(false));
        Assert.Equal((0, 1), (film.Color.a, poster.Color.a));
        WaitForPicture();
        // Asked for again, it just goes on.
        Assert.True(Play(true));
        Assert.Equal(1, film.Color.a);
        film.SeekTime(59);
        stage.Stage.Until(() => told.Contains(EventType.FinishedPlaying));
        Assert.Equal([EventType.MetaDataReady, EventType.Started, EventType.FirstFrameReady, EventType.FinishedPlaying], told);
        stage.Frame(2);
        Assert.Equal((false, null, 0f, 0), (film.IsPlaying(), film.GetVideoPlayer(), film.Color.a, Players));

        // From its own end, too, which is told in the middle of all that ends there.
        told.Clear();
        film.Play("film.webm", true, false, 0, type =>
        {
            told.Add(type);
            if (type == EventType.FinishedPlaying)
                Play(true);
        });
        WaitForPicture();
        film.SeekTime(59);
        stage.Stage.Until(() => told.Contains(EventType.FinishedPlaying));
        WaitForPicture();
        film.Stop();
        Assert.Equal((0, 1), (film.Color.a, poster.Color.a));
        film.Play(new VideoClip(File.ReadAllBytes(Film())) { Name = "Clip" }, true, null);
        WaitForPicture();
    }

    [Fact]
    public void ALoopingFilmGoesOnWithoutEnd()
    {
        Play(true);
        WaitForPicture();
        film.SeekTime(59);
        stage.Stage.Until(() => film.GetVideoPlayer()!.GetCurrentTimeMs() is > 0 and < 30_000);
        Assert.True(film.IsPlaying());
        Assert.DoesNotContain(EventType.FinishedPlaying, told);
        film.SeekTime(31);
        stage.Stage.Until(() => film.GetVideoPlayer()!.GetCurrentTimeMs() is > 30_950 and < 59_000);
    }

    [Theory]
    [InlineData("broken.webm")]
    [InlineData("missing.webm")]
    [InlineData("../outside.webm")]
    public void WhatCannotBeShownLeavesThePosterAndOneLine(string name)
    {
        File.WriteAllText(Folders.PersistentData + "/broken.webm", "no film");
        for (var time = 1; time <= 2; time++)
        {
            film.Play(name, true, true, 0, told.Add);
            stage.Stage.Until(() => told.Count(t => t == EventType.Error) == time);
            stage.Frame(5);
            Assert.Equal((false, 0f, 1f, 0, time), (film.IsPlaying(), film.Color.a, poster.Color.a, Players, log.Errors.Count()));
        }
        Assert.DoesNotContain(EventType.FinishedPlaying, told);
        Assert.False(film.Play("", true, true, 0, told.Add));
        Assert.Equal(EventType.Error, told[^1]);
    }

    [Fact]
    public void ACopyThatCannotBePlayedMakesWayForANewOne()
    {
        var copy = VideoController.GetVideoCacheAssetSavePath("intro", "1");
        Directory.CreateDirectory(VideoController.GetVideoCachePath);
        File.WriteAllText(copy, "no film");
        film.Play(VideoController.GetVideoCacheAssetRelastePath("intro", "1"), true, true, 0, told.Add);
        stage.Stage.Until(() => told.Contains(EventType.Error));
        Assert.False(File.Exists(copy));
    }

    [Fact]
    public void AFilmThatWaitsIsCancelledWithItsElement()
    {
        Play(true, 2);
        Assert.True(Play(true));
        stage.Frame(110);
        Assert.Equal(0, Players);
        stage.Frame(20);
        Assert.Equal(1, Players);
        film.GameObject.SetActive(false);
        stage.Frame();
        Assert.Equal(0, Players);
        film.GameObject.SetActive(true);
        Play(true, 2);
        film.GameObject.SetActive(false);
        film.GameObject.SetActive(true);
        stage.Frame(200);
        Assert.Equal(0, Players);
        // One of its own begins whenever it appears.
        (film.url, film.bPersistentPath) = ("film.webm", true);
        for (var time = 0; time < 2; time++)
        {
            film.GameObject.SetActive(false);
            film.GameObject.SetActive(true);
            WaitForPicture();
        }
    }

    [Fact]
    public void AFilmGoesOnWhenOneOfTwoScreensThatShowItCloses()
    {
        Play(true);
        WaitForPicture();
        var next = UiStage.Add<UIVideo>(stage.Canvas, "next", 0, 0, 360, 200);
        next.Play("film.webm", true, true, 0, null);
        film.GameObject.SetActive(false);
        stage.Frame(20);
        Assert.Equal((true, 1f, 1), (next.IsPlaying(), next.Color.a, Players));
        next.Stop();
        stage.Frame();
        Assert.Equal(0, Players);
    }

    [Fact]
    public void AllWhoAskForAFilmGetTheSamePlayer()
    {
        var player = VideoController.PlayVideo("film.webm", true, true)!;
        stage.Stage.Until(player.IsPrepared);
        player.Pause();
        Assert.Same(player, VideoController.PlayVideo("film.webm", true, false));
        Assert.True(player.IsPaused());
        Assert.Same(player, VideoController.PlayVideo("film.webm", true, true));
        Assert.False(player.IsPaused());
        // Whoever showed it, too, gets along without it.
        Play(true);
        Assert.Same(player, film.GetVideoPlayer());
        VideoController.StopVideo("film.webm");
        stage.Frame(3);
        Assert.Equal((null, 0f, 0), (film.GetVideoPlayer(), film.Color.a, Players));
        Assert.NotNull(VideoController.PlayVideo("film.webm", true, true));
        VideoController.Instance.Destroy();
        Assert.Null(VideoController.PlayVideo("other.webm", true, true));
        VideoController.Instance.Init();
        Play(true);
        WaitForPicture();
        Assert.Empty(log.Errors);
    }
}
