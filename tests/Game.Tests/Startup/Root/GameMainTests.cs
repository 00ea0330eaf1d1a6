using System.Collections.Generic;
using System.IO;
using Brimhold.Engine;
using Brimhold.Game.Startup;
using Brimhold.Game.Tests.Resources;
using Brimhold.Toolkit.Resources;
using Brimhold.Toolkit.Settings;
using Quarn.Modular.Update;
using Quarn.Runtime.Util;
using Xunit;
using Assert = Xunit.Assert;

namespace Brimhold.Game.Tests.Startup;

public sealed class GameMainTests
{
    [Fact]
    public void QueuedActionsRunOnePerFrameAndWaitWhileTheGameIsPaused()
    {
        using var stage = new Stage();
        var root = new GameObject("GameApp").AddComponent<Root>();
        var ran = new List<int>();
        for (var i = 0; i < 5; i++)
        {
            var number = i;
            root.RunInMainThread(() => ran.Add(number));
        }
        stage.Frame(2);
        Assert.Equal([0, 1], ran);

        root.Pause(true);
        stage.Frame(3);
        Assert.Equal(2, ran.Count);
        root.RunInMainThreadSendSdkCallBack(); // the platform has an answer although nobody has resumed the game
        stage.Frame();
        Assert.Equal([0, 1, 2], ran);

        root.Pause(false);
        stage.Frame(9);
        Assert.Equal([0, 1, 2, 3, 4], ran);
    }

    [Theory]
    [InlineData(60, 40, 30)]
    [InlineData(60, 55, 60)]
    [InlineData(75, 40, 45)]
    [InlineData(30, 10, 30)]
    public void ADeviceThatStaysSlowGetsALowerFrameRate(int target, int frameRate, int expected)
    {
        using var stage = new Stage();
        new GameObject("GameApp").AddComponent<Root>();
        Time.TargetFrameRate = target;
        stage.Frame(25 * frameRate, 1f / frameRate);
        Assert.Equal(target, Time.TargetFrameRate);
        stage.Frame(8 * frameRate, 1f / frameRate);
        Assert.Equal(expected, Time.TargetFrameRate);
    }

    [Fact]
    public void TimeInTheBackgroundSaysNothingAboutTheDevice()
    {
        using var stage = new Stage();
        var root = new GameObject("GameApp").AddComponent<Root>();
        Time.TargetFrameRate = 60;
        stage.Frame(60);
        root.Pause(true);
        stage.Frame(120, 0.5f);
        root.Pause(false);
        stage.Frame(60);
        Assert.Equal(60, Time.TargetFrameRate);
    }

    [Theory]
    [InlineData("", true)]
    [InlineData("1.2.0", false)]
    [InlineData("dropped", false)] // by a program that was killed meanwhile
    [InlineData("1.3.0", true)]
    public void OnlyDownloadsOfAnotherClientAreDropped(string stored, bool kept)
    {
        using var stage = new Stage();
        var root = new GameObject("GameApp").AddComponent<Root>();
        GameHelper.GameGenParam = new GameGenParamConfig();
        if (stored.Length > 0)
            UserDataManager.SetString("CSVersion", stored);
        UserDataManager.SetString(UpdateConfig.RES_VERSION_KEY, "1.2.7");
        Directory.CreateDirectory(UpdateConfig.UPDATE_ASSET_PATH);

        root.CheckCSVersion();

        Assert.Equal("1.3.0", UserDataManager.GetString("CSVersion"));
        Assert.Equal(kept, Directory.Exists(UpdateConfig.UPDATE_ASSET_PATH));
        Assert.Equal(kept ? "1.2.7" : "1.3.0", GameHelper.GetGameAssetVersion());
    }

    public sealed class Root : GameMain
    {
        public void Pause(bool paused) => OnApplicationPause(paused);
    }
}

public sealed class LaunchScreenTests
{
    [Theory]
    [InlineData("3\nfirst\nsecond\nthird", "first first second third first")]
    [InlineData("3\nonly", "only only only only only")]
    [InlineData("three\nfirst\nsecond", "old old old old old")]
    [InlineData("3", "old old old old old")]
    public void TipsTakeTurns(string text, string expected)
    {
        using var stage = new BundleStage();
        stage.Content.Write("bundles.json", """{ "words": { "bundle": "words.bundle", "variant": "en" } }""");
        stage.Content.Write("words/LoadingTip.txt", text);
        stage.Start();
        Fake<IResPackService>.Bind();
        var view = new GameObject("Launch").AddComponent<LaunchLoadingView>();
        view.LaunchTip = new GameObject("Tip").AddComponent<Text>();
        view.LaunchTip.text = "old";

        view.StartShowLoadingTips();

        var shown = new List<string>();
        foreach (var frames in new[] { 1, 5, 5, 10, 10 })
        {
            stage.Frame(frames, 1 / 3f);
            shown.Add(view.LaunchTip.text);
        }
        Assert.Equal(expected, string.Join(' ', shown));
    }

    [Fact]
    public void TheBarCountsUnitsAndItsCallbackRunsOnceInTheNextFrame()
    {
        using var stage = new Stage();
        var view = new GameObject("Launch").AddComponent<LaunchLoadingView>();
        view.Progress = new GameObject("Bar").AddComponent<Image>();
        view.ProgressNum = new GameObject("Percent").AddComponent<Text>();
        var calls = 0;
        view.UpdateProgress(45, () => calls++);
        Assert.Equal(("50%", 0.5f, 0), (view.ProgressNum.text, view.Progress.FillAmount, calls));
        stage.Frame(2);
        Assert.Equal(1, calls);
        view.UpdateProgress1(90, null);
        Assert.Equal(("100%", 1f), (view.ProgressNum.text, view.Progress.FillAmount));
    }
}
