using System;
using System.Diagnostics;
using System.IO;
using System.Linq;
using System.Threading;
using Brimhold.Engine;
using Brimhold.Game.Startup;
using Brimhold.Game.Tests.Startup;
using Brimhold.Realm;
using Brimhold.Realm.Services;
using Brimhold.Toolkit.Settings;
using Brimhold.Toolkit.Ui;
using Xunit;

namespace Brimhold.Game.Tests.Samples;

/// <summary>Each question that the start can ask, answered with each of its buttons as a player touches them.</summary>
public sealed class StartQuestionTests : IClassFixture<PackedSample>, IDisposable
{
    private readonly PackedSample sample;
    private readonly string folder = Directory.CreateTempSubdirectory("brimhold-browser-").FullName;
    private readonly string? path = Environment.GetEnvironmentVariable("PATH");

    public StartQuestionTests(PackedSample sample)
    {
        this.sample = sample;
        // In place of the player's browser.
        File.WriteAllText($"{folder}/xdg-open", $"#!/bin/sh\necho \"$1\" > '{folder}/new' && mv '{folder}/new' '{folder}/page'\n");
        if (!OperatingSystem.IsWindows())
            File.SetUnixFileMode($"{folder}/xdg-open", UnixFileMode.UserRead | UnixFileMode.UserExecute);
        Environment.SetEnvironmentVariable("PATH", $"{folder}:{path}");
    }

    public void Dispose()
    {
        Environment.SetEnvironmentVariable("PATH", path);
        Directory.Delete(folder, true);
    }

    private static bool Sees(string text) => GameObject.FindAll<Text>().Any(t => t.text.Contains(text, StringComparison.Ordinal));

    /// <summary>Answers in turn, each with what must come of it: the game, the store's page, the end, or the same question again.</summary>
    private void Answer(StartStage stage, string question, string answers)
    {
        foreach (var answer in answers.Split(", "))
        {
            var (button, outcome) = answer.Split(" > ") is [var b, var o] ? (b, o) : throw new ArgumentException(answer);
            stage.WaitFor(() => Sees(question), $"the question \"{question}\"");
            stage.Touch(button);
            foreach (var part in outcome.Split(" and "))
            {
                switch (part)
                {
                    case "plays":
                        stage.WaitForLoginScreen();
                        Assert.Null(stage.ExitCode);
                        break;
                    case "quits":
                        stage.WaitFor(() => stage.ExitCode == 0, "the end");
                        break;
                    case "store":
                        stage.WaitFor(() => File.Exists($"{folder}/page"), "the store's page");
                        Assert.Equal("https://store.brimhold.example/client", File.ReadAllText($"{folder}/page").Trim());
                        File.Delete($"{folder}/page");
                        break;
                    case "goes on":
                        stage.WaitFor(() => !Sees(question), "the next attempt");
                        break;
                    case "asks":
                        stage.Frame(30);
                        Assert.True(Sees(question) && stage.ExitCode == null);
                        break;
                    default:
                        throw new ArgumentException(part);
                }
            }
        }
        Assert.False(File.Exists($"{folder}/page"));
    }

    [Theory]
    [InlineData("newclient", "A newer client shows all of it", "Later > plays")]
    [InlineData("newclient", "A newer client shows all of it", "Update > store and quits")]
    [InlineData("requiredclient", "too large for this client", "Update > store and quits")]
    [InlineData("agedclient", "play on with this one", "Later > plays")]
    [InlineData("agedclient", "play on with this one", "Get it > store and asks, Later > plays")]
    [InlineData("oldclient", "too old for the realm", "Get it > store and asks, Quit > quits")]
    public void ANewClientIsOffered(string notice, string question, string answers)
    {
        using var stage = new StartStage(sample, notices: notice);
        stage.WaitFor(() => Sees(question), question);
        Assert.Equal(notice is "newclient" or "agedclient", StartStage.Label("Later") != null);
        Answer(stage, question, answers);
    }

    [Theory]
    [InlineData("", "Quit > quits", null)]
    [InlineData("", "Download > plays", "Aye")]
    [InlineData("optionalupdate", "Later > plays", "OK")]
    [InlineData("optionalupdate", "Download > plays", "Aye")]
    [InlineData("newclient", "Download > plays", "Aye")] // also after the player has stayed with the old client
    public void NewContentIsOffered(string notice, string answers, string? word)
    {
        using var changing = new PackedSample();
        using var stage = new StartStage(changing, notices: notice);
        changing.Release("start/words/en/prefabTextConfig.txt", "1 | Aye");
        if (notice == "newclient")
            Answer(stage, "A newer client shows all of it", "Later > goes on");
        Answer(stage, "MB must be downloaded", answers);
        if (word == null)
            return;
        stage.Server.Notices = stage.Server.Notices with { Kinds = stage.Server.Notices.Kinds & RealmNotice.OptionalUpdate };
        Assert.Equal(word, LocalizationTable.GetLocalizationText(1));
        // Who has put it off is asked again at the next start, and then gets it.
        GameHelper.ReturnLoginScene();
        stage.Frame();
        if (word == "OK")
            Answer(stage, "MB must be downloaded", "Later > plays");
        else
            stage.WaitForLoginScreen();
        GameHelper.ReturnLoginScene();
        stage.Frame();
        if (word == "OK")
            Answer(stage, "MB must be downloaded", "Download > plays");
        else
            stage.WaitForLoginScreen();
        Assert.Equal("Aye", LocalizationTable.GetLocalizationText(1));
    }

    [Fact]
    public void TheRealmWritesInTheLanguageOfTheEditionThatAsks()
    {
        using var stage = new StartStage(sample, notices: "newclient");
        Global.DeviceLangType = LangType.CN;
        stage.Server.Services.Agreements.Region = RealmRegion.Other;
        stage.WaitFor(() => Sees("进入城堡的人都要遵守这里的规矩"), "the agreement");
        stage.Touch("签署并进入");
        stage.WaitFor(() => Sees("王国变大了"), "the news");
    }

    [Fact]
    public void AnUnreachableRealmIsAskedAgainAsOftenAsThePlayerWants()
    {
        using var stage = new StartStage(sample);
        stage.Server.Faults.Add(RealmFault.Refuse, "applicationConfig", 2);
        Answer(stage, "Try again", "Try again > goes on, Try again > plays");
    }

    [Fact]
    public void WhoseFirstNewsDidntComeLearnsWhereTheServersAreWhenHeLogsIn()
    {
        using var stage = new StartStage(sample);
        stage.Server.Faults.Add(RealmFault.Refuse, "server_config");
        stage.WaitForLoginScreen();
        stage.WaitFor(() => Sees("The gates stay closed") || LogIn(), "the failure");
        stage.Server.Faults.Clear();
        stage.WaitFor(() => StartStage.Label("Ashford") != null || LogIn(), "the lands");

        static bool LogIn()
        {
            StartStage.Find("Panel/Name/Enter")?.GetComponent<Button>()!.Clicked.Raise();
            return false;
        }
    }

    [Fact]
    public void AFailedDownloadIsTriedAgain()
    {
        using var changing = new PackedSample();
        using var stage = new StartStage(changing);
        changing.Release("start/words/en/prefabTextConfig.txt", "1 | Aye");
        stage.Server.Faults.Add(RealmFault.Refuse, "start/words");
        Answer(stage, "MB must be downloaded", "Download > goes on");
        stage.WaitFor(() => StartStage.Label("Try again"), "the failure");
        stage.Server.Faults.Clear();
        stage.Touch("Try again");
        stage.WaitFor(() => StartStage.Label("Download") || !LaunchLoadingMgr.IsShowing(), "the next attempt");
        if (StartStage.Label("Download"))
            stage.Touch("Download");
        stage.WaitForLoginScreen();
        Assert.Equal("Aye", LocalizationTable.GetLocalizationText(1));
    }

    [Fact]
    public void ARepairIsOnlyDoneWhenThePlayerAgrees()
    {
        using var changing = new PackedSample();
        using var stage = new StartStage(changing);
        changing.Release("start/words/en/prefabTextConfig.txt", "1 | Aye");
        Answer(stage, "MB must be downloaded", "Download > plays");
        stage.Server.Faults.Add(RealmFault.Silent, "server_config", 1);
        GameHelper.ReturnLoginScene();
        stage.WaitFor(() => StartStage.Find("BtnFixCache"), "the button that repairs");
        stage.Touch(StartStage.Find("BtnFixCache")!.GetComponent<Button>()!);
        Answer(stage, "Repair now?", "Cancel > plays");
        Assert.Equal("Aye", LocalizationTable.GetLocalizationText(1));

        stage.Server.Faults.Add(RealmFault.Silent, "server_config", 1);
        GameHelper.ReturnLoginScene();
        stage.WaitFor(() => StartStage.Find("BtnFixCache"), "the button that repairs");
        stage.Touch(StartStage.Find("BtnFixCache")!.GetComponent<Button>()!);
        stage.Touch("OK");
        // Without its downloads the game is offered them anew.
        Answer(stage, "MB must be downloaded", "Download > plays");
    }

    [Fact]
    public void WhoDoesntWantMissingFilesRepairedLeaves()
    {
        using var stage = new StartStage(sample, missing: "shader.bundle");
        stage.WaitFor(() => Sees("Repair them now?"), "the question");
        stage.Touch("Quit");
        Assert.Equal(1, stage.ExitCode);
    }

    [Fact]
    public void AClosedRealmIsLookedAtAgainUntilItOpens()
    {
        using var stage = new StartStage(sample, notices: "maintenance");
        stage.WaitForLoginScreen();
        const string Why = "The bridge is being mended";
        stage.WaitFor(() => Sees(Why), "the sign");
        Assert.False(GameObject.FindAll<Text>().Any(t => t.text.Contains(':')), "Nobody knows the end");
        Answer(stage, Why, "Look again > asks");
        stage.Type("behind the sign");
        stage.Server.Notices = new RealmNotices();
        // While the realm still answers the first look, the button takes no touch.
        for (var looks = 0; Sees(Why); looks++)
        {
            Assert.True(looks < 20, "The gates stay closed");
            stage.Touch("Look again");
            for (var waited = Stopwatch.StartNew(); Sees(Why) && waited.Elapsed.TotalSeconds < 3;)
            {
                stage.Frame();
                Thread.Sleep(1);
            }
        }

        // It closes while the player stands at the gates, and opens by itself at the end.
        stage.Server.Notices = new RealmNotices().With("maintenance:10");
        stage.Type("Elira");
        Assert.Equal("Elira", StartStage.Find("Panel/Name/Field")!.GetComponent<InputField>()!.text);
        stage.Press(KeyCode.Return);
        stage.WaitFor(() => Sees(Why), "the sign");
        // It opens at a whole minute, so a part of one more may be left.
        Assert.Contains(GameObject.FindAll<Text>(), t => t.text is ['0', '9', ':', ..] or ['1', '0', ':', ..] or "11:00");
        Answer(stage, Why, "Quit > quits");
    }
}
