using System;
using System.Collections.Generic;
using Brimhold.Engine;
using Brimhold.Toolkit.Media;
using Quarn.Runtime;
using Xunit;
using Assert = Xunit.Assert;
using EventType = Brimhold.Toolkit.Media.MediaPlayerEvent.EventType;

namespace Brimhold.Game.Tests.Media;

/// <summary>Films on a device whose own player is there.</summary>
public sealed class PhoneFilmTests : IDisposable
{
    /// <summary>Plays nothing, but says what a phone would.</summary>
    public sealed class Wrapper
    {
        public static readonly List<string> Calls = [];
        public static readonly HashSet<int> Indices = [];
        public static bool Opens, Plays, Ended;
        public static int Handle;

        public static string GetPluginVersion() => "7";
        public void Initialise(object activity, int index) => Indices.Add(index);
        public void SetPlayerCallback(JavaProxy listener) => listener.Invoke("OnPlaybackStateChanged", [3]);
        public void SetDeinitialiseFlagged() => Calls.Add("gone");

        public bool OpenVideoFromFile(string path, long offset, string? headers)
        {
            Calls.Add(path[path.LastIndexOf('/')..]);
            return Opens;
        }

        public void Play() => Plays = true;
        public void Pause() => Plays = false;
        public void Stop() => Plays = false;
        public void SetLooping(bool value) { }
        public void SetPlaybackPosition(float part) => Calls.Add($"to {part}");
        public void SetVolume(float value) { }
        public bool IsLooping() => false;
        public bool CanPlay() => true;
        public bool GetIsPlaying() => Plays;
        public bool IsPaused() => !Plays;
        public bool IsFinished() => Ended;
        public bool IsBuffering() => false;
        public double GetPlaybackPosition() => 1.5;
        public int GetFrameCount() => Handle > 0 ? 3 : 0;
        public float GetVolume() => 1;
        public int GetWidth() => 64;
        public int GetHeight() => 32;
        public int GetTextureHandle() => Handle;
        public long GetLength() => 6;
    }

    private readonly string before = NativeVideoPlayer.WrapperClass;
    private readonly Stage stage = new();
    private readonly List<EventType> told = [];

    public PhoneFilmTests()
    {
        NativeVideoPlayer.WrapperClass = "test.Wrapper";
        JavaClasses.Add("test.Wrapper", typeof(Wrapper));
        Wrapper.Calls.Clear();
        (Wrapper.Opens, Wrapper.Plays, Wrapper.Ended, Wrapper.Handle) = (true, false, false, 0);
    }

    public void Dispose()
    {
        GameSession.End();
        stage.Dispose();
        NativeVideoPlayer.WrapperClass = before;
    }

    private NativeVideoPlayer Open()
    {
        var player = (NativeVideoPlayer)VideoController.PlayVideo("a.mp4", true, true)!;
        player.AddListener((_, type, _) => told.Add(type));
        return player;
    }

    [Fact]
    public void ItsCourseIsTold()
    {
        var player = Open();
        player.Seek(3000);
        stage.Frame(3);
        Assert.Null(player.GetTexture(0));
        Wrapper.Handle = 5;
        stage.Frame(3);
        Assert.Equal((64, 32, 6000f, 1500f), (player.GetTexture(0)!.Width, player.GetTexture(0)!.Height, player.GetDurationMs(), player.GetCurrentTimeMs()));
        player.SetCurveAlpha(Curve.Linear(0, 0, 1, 1));
        Assert.Equal(0.25f, player.GetAlhpa(true));
        player.Seek(3000);
        Assert.Equal(["/a.mp4", "to 0.5"], Wrapper.Calls);

        Wrapper.Ended = true;
        stage.Frame(2);
        Assert.Equal([EventType.Started, EventType.MetaDataReady, EventType.FirstFrameReady, EventType.FinishedPlaying], told);
        Assert.Equal("gone", Wrapper.Calls[^1]);
        Assert.NotSame(player, VideoController.PlayVideo("a.mp4", true, true));
    }

    private sealed class Pausable : NativeVideoPlayer
    {
        public void SetPaused(bool paused) => OnApplicationPause(paused);
    }

    [Fact]
    public void OnlyAFilmThatPlayedGoesOnAfterTheGamesPause()
    {
        var player = new GameObject("film").AddComponent<Pausable>();
        player.OpenVideoFromFile("a.mp4", true, true, 0, null);
        foreach (var plays in (bool[])[true, false])
        {
            Wrapper.Plays = plays;
            player.SetPaused(true);
            Assert.False(Wrapper.Plays);
            player.SetPaused(false);
            Assert.Equal(plays, Wrapper.Plays);
        }
    }

    [Fact]
    public void FilmsCanBeOpenedAnyNumberOfTimes()
    {
        for (var time = 0; time < 300; time++)
        {
            Open();
            VideoController.ClearVideo();
            stage.Frame();
        }
        Assert.All(Wrapper.Indices, index => Assert.InRange(index, 0, 255));
        Wrapper.Opens = false;
        Assert.Null(VideoController.PlayVideo("b.mp4", true, true));
        stage.Frame();
        Assert.Equal(0, GameObject.Find("VideoSystem")!.Transform.ChildCount);
    }
}
