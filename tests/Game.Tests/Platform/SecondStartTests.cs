using System;
using System.Linq;
using System.Threading;
using Brimhold.Engine;
using Brimhold.Game.Tests.Startup;
using Brimhold.Toolkit.Settings;
using ORN.Core.Components.Session;
using Plateform;
using Xunit;

namespace Brimhold.Game.Tests.Platform;

/// <summary>Players whom the game has sent back to the login, and a platform that is started again while the game runs.</summary>
public sealed class SecondStartTests(PackedSample sample) : IClassFixture<PackedSample>
{
    private static void WaitForPlayer(StartStage stage)
    {
        stage.WaitForLoginScreen();
        stage.WaitFor(() => PlateformMangaer.Instance.IsGetUserId, "the player");
        stage.Frame(10);
    }

    /// <summary>On the panel that says why the player has to.</summary>
    private static void LogInAgain(StartStage stage)
    {
        stage.Touch("OK");
        stage.WaitFor(() => StartStage.Label("Guest") != null, "the ways to log in");
        stage.Frame(60); // they come to rest
        var game = IGameRoot.Running;
        stage.Touch("Guest");
        stage.WaitFor(() => IGameRoot.Running != game, "the next game");
        WaitForPlayer(stage);
    }

    [Fact]
    public void WhoWasSentBackIsToldWhyAndComesBackIn()
    {
        using var stage = new StartStage(sample);
        using var log = new LogLines();
        WaitForPlayer(stage);
        var player = PlateformMangaer.Instance.UserId;
        PlateformInterface.GameServerNotifySessionExpired();
        stage.Frame();
        LogInAgain(stage);
        Assert.Equal(player, PlateformMangaer.Instance.UserId);
        PlateformInterface.OnSdkLoginSessionExpire(0); // he has logged in elsewhere
        LogInAgain(stage);
        Assert.Equal(player, PlateformMangaer.Instance.UserId);
        Assert.Empty(log.Errors);
    }

    [Fact]
    public void WhoseLoginHasRunOutEverywhereLogsInOnce()
    {
        using var stage = new StartStage(sample);
        WaitForPlayer(stage);
        ORNAccountModule.SharedInstance()!.SessionManager.SetSessionToExpire();
        PlateformInterface.GameServerNotifySessionExpired();
        stage.Frame();
        LogInAgain(stage);
    }

    [Fact]
    public void WhoIsBannedReadsWhyAndLeaves()
    {
        using var stage = new StartStage(sample);
        WaitForPlayer(stage);
        PlateformInterface.OnSdkLoginSessionExpire(1);
        IGameRoot.Running!.ReturnLoginScene();
        stage.Frame();
        stage.WaitFor(() => StartStage.Label("OK") != null, "the notice");
        Assert.Contains(GameObject.FindAll<Text>(), label => label.text.StartsWith("This account is banned.") && label.text.EndsWith("(911)"));
        stage.Frame(60); // it comes to rest
        stage.Touch("OK");
        Assert.Equal(0, stage.ExitCode);
    }

    [Fact]
    public void APlatformThatIsStartedAgainAndAgainLogsInOnce()
    {
        using var stage = new StartStage(sample);
        WaitForPlayer(stage);
        using var log = new LogLines();
        PlateformMangaer.Instance.ReInitTivSDK();
        stage.WaitFor(() => Stages().Contains("SDKStage_APPCONF"), "the configuration"); // whose login begins in the next frame
        log.Clear();
        PlateformMangaer.Instance.ReInitTivSDK();
        stage.WaitFor(() => Stages().Contains("SDKStage_LOGIN"), "the login");
        for (var i = 0; i < 100; i++)
        {
            stage.Frame();
            Thread.Sleep(2); // for more answers
        }
        Assert.Equal(["SDKStage_INIT", "SDKStage_APPCONF", "SDKStage_LOGIN"], Stages());
        Assert.Empty(log.Errors);

        string[] Stages() =>
            [.. log.Lines.Where(line => line.StartsWith("Firebase: SDKStage", StringComparison.Ordinal)).Select(line => line.Split(' ')[1])];
    }
}
