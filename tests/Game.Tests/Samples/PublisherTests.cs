using System.Linq;
using System.Threading.Tasks;
using Brimhold.Engine;
using Brimhold.Game.Startup;
using Brimhold.Game.Tests.Startup;
using Brimhold.Realm;
using Brimhold.Realm.Services;
using Brimhold.Toolkit.Script;
using ORN.Core.UI;
using Plateform;
using Xunit;

namespace Brimhold.Game.Tests.Samples;

/// <summary>What the publisher's services do for players of the sample.</summary>
public sealed class PublisherTests(PackedSample sample) : IClassFixture<PackedSample>
{
    private static bool Sees(string text) => GameObject.FindAll<Text>().Any(t => t.text == text);

    private static void Write(string field, string text) => StartStage.Find(field)!.GetComponent<InputField>()!.text = text;

    [Fact]
    public void AForeignWordIsTranslatedAndTurnedBackAndComplainedAbout()
    {
        using var stage = new StartStage(sample);
        stage.Enter("Toren");
        StartStage.Click("Chat");
        Write("Panel/Words", "你好");
        stage.Touch("Send");
        stage.WaitFor(() => Sees("你好"), "the word");
        Assert.False(StartStage.Find("Translate"));
        Assert.False(StartStage.Find("Complain"));
        GameHelper._ReturnLoginScene();
        stage.Enter("Elira");
        StartStage.Click("Chat");
        StartStage.Click("Translate");
        stage.WaitFor(() => Sees("Hello") && Sees("Toren · translated"), "the translation");
        StartStage.Click("Translate");
        Assert.True(Sees("你好") && Sees("Toren"));
        StartStage.Click("Complain");
        stage.Touch("Let it be");
        StartStage.Click("Complain");
        stage.Touch("Report");
        stage.WaitFor(() => Sees("The gatekeepers will look into it. Thank you."), "the gatekeepers");
        var complaint = Assert.Single(stage.Server.Services.Reports.Complaints);
        Assert.Equal(("Elira", "Toren", "你好"), (complaint.Reporter, complaint.Reported, complaint.Content));
    }

    [Fact]
    public void LettersComeInTheLanguageThatThePlayerChooses()
    {
        using var stage = new StartStage(sample);
        stage.Enter();
        Assert.Equal("en", Letters());
        StartStage.Click("Bar/Portrait");
        stage.WaitFor(() => StartStage.Find("Language/Thai"), "the player's page");
        StartStage.Find("Language/Thai")!.GetComponent<Toggle>()!.IsOn = true;
        stage.WaitFor(() => Letters() == "th", "the realm to hear it");

        string Letters() => stage.Server.Services.Languages.Of("70001");
    }

    [Fact]
    public void AGiftCodePaysOutOnce()
    {
        using var stage = new StartStage(sample);
        stage.Enter();
        StartStage.Click("Bar/Portrait");
        var homecoming = new TaskCompletionSource();
        stage.Server.Services.SetNext("/event/cdkey/exchange", ServiceAnswer.Refusal(1004, "nobody") with { After = homecoming.Task });
        Write("Panel/Gift", "FirstLight");
        StartStage.Click("Redeem");
        Assert.True(Sees("Sending a messenger…"));
        // He may come while the player is elsewhere.
        StartStage.Click("Panel/Close");
        homecoming.SetResult();
        stage.Frame(30);
        StartStage.Click("Bar/Portrait");
        stage.WaitFor(() => Sees("The messenger didn't come back. Try again in a moment."), "the messenger");
        // The next one brings the gift, and is lost on his way back.
        stage.Server.Faults.Add(RealmFault.Unheard, "/event/cdkey/exchange");
        StartStage.Click("Redeem"); // the code still stands there
        stage.WaitFor(() => !Sees("Sending a messenger…"), "the second messenger");
        Assert.True(Sees("The messenger didn't come back. Try again in a moment."));
        stage.Server.Faults.Clear();
        Write("Panel/Gift", "firstlight"); // within the same second it would be the same request
        StartStage.Click("Redeem");
        stage.WaitFor(() => Sees("The gift is in your stores."), "the gift");
        Write("Panel/Gift", "FIRSTLIGHT");
        StartStage.Click("Redeem");
        stage.WaitFor(() => Sees("You have had this gift already."), "the refusal");
        stage.WaitFor(() => StartStage.Find("Coin/Count")!.GetComponent<Text>()!.text == "1,000", "the gold");
    }

    [Fact]
    public void WhatALateMessengerSaysIsNotForTheNextPlayer()
    {
        using var stage = new StartStage(sample);
        var (first, second) = (new TaskCompletionSource(), new TaskCompletionSource());
        stage.Enter("Toren");
        Send(ServiceAnswer.Refusal(1001, "unknown") with { After = first.Task });
        GameHelper._ReturnLoginScene();
        stage.Enter("Elira");
        Send(ServiceAnswer.Refusal(1002, "used") with { After = second.Task });
        first.SetResult();
        stage.Frame(30);
        second.SetResult();
        stage.WaitFor(() => !Sees("Sending a messenger…"), "an answer");
        Assert.True(Sees("You have had this gift already."));

        void Send(ServiceAnswer answer)
        {
            StartStage.Click("Bar/Portrait");
            stage.Server.Services.SetNext("/event/cdkey/exchange", answer);
            Write("Panel/Gift", "FIRSTLIGHT");
            StartStage.Click("Redeem");
            stage.Frame(30); // until the realm has the code
        }
    }

    [Fact]
    public void AfterSomeVictoriesPlayersSayWhatTheyThinkAlsoInTheNextGame()
    {
        using var stage = new StartStage(sample);
        for (var game = 0; game < 2; game++)
        {
            stage.Enter();
            Run("for _ = 1, 10 do require('publisher').celebrate() end");
            stage.WaitFor(() => StartStage.Find(game == 0 ? "AppRatingStandardDialog.Close" : "AppRatingStandardDialog.Unlike"), "the question");
            if (game == 0)
            {
                StartStage.Click("AppRatingStandardDialog.Close");
                GameHelper._ReturnLoginScene();
                continue;
            }
            StartStage.Click("AppRatingStandardDialog.Unlike");
            stage.WaitFor(() => StartStage.Find("AppRatingStandardNegativeDialog.Confirm"), "the makers' regret");
            StartStage.Click("AppRatingStandardNegativeDialog.Confirm");
            stage.WaitFor(() => StartStage.Find("AppRatingStandardNegativeSubmitDialog.TextView"), "the field");
            Write("AppRatingStandardNegativeSubmitDialog.TextView", "More cheese");
            StartStage.Click("AppRatingStandardNegativeSubmitDialog.Rating2");
            StartStage.Click("AppRatingStandardNegativeSubmitDialog.Confirm");
            stage.WaitFor(() => StartStage.Find("AppRatingStandardNegativeSubmitSuccessDialog.Close"), "thanks");
        }
        var opinion = Assert.Single(stage.Server.Services.Reports.Opinions);
        Assert.Equal((2, "More cheese"), (opinion.Stars, opinion.Words));
        Assert.Equal(1d, System.Convert.ToDouble(Run("return require('cache').get 'hasRated'")[0]));
    }

    [Fact]
    public void WhoeverPutsHisSealUnderTheSurveyIsThanked()
    {
        using var stage = new StartStage(sample);
        stage.Enter();
        StartStage.Click("Bar/Portrait");
        foreach (var seals in new[] { false, true })
        {
            stage.WaitFor(() => StartStage.Find("Survey"), "the player's page");
            StartStage.Click("Survey");
            Follow("answer=");
            if (seals)
                Follow("surveyComplete");
            Follow("closeWebView");
            stage.Frame(60);
            Assert.Equal(seals, Sees("Thank you for your answers!"));
        }

        void Follow(string link)
        {
            ORNHyperlinkText? label = null;
            stage.WaitFor(() => (label = GameObject.FindAll<ORNHyperlinkText>().FirstOrDefault(text => text.Links.Any(one => one.name.Contains(link)))) != null, link);
            label!.onHrefClick.Raise(label.Links.First(one => one.name.Contains(link)).name);
        }
    }

    [Fact]
    public void ScriptsHearWhetherTheGameMaySendNotices()
    {
        using var stage = new StartStage(sample);
        stage.Enter();
        Run("noticed = '' cs.LuaHelper.RegisterFunc(cs.LuaEventDefine.LUA_PushPemissionCall, function(answer) noticed = noticed .. answer end)");
        Run("cs.PlateformInterface.CheckNotiPussPemission()");
        stage.WaitFor(() => StartStage.Find("RationaleForShowSystemPermissionDialog.Right"), "the reason");
        Assert.True(PostNotificationPermissionsHelp.Instance.IsOpenDialog);
        StartStage.Click("RationaleForShowSystemPermissionDialog.Right");
        Assert.False(PostNotificationPermissionsHelp.Instance.IsOpenDialog);
        stage.WaitFor(() => StartStage.Find("ErrorTipDialog.Right"), "the system's question");
        Run("cs.PlateformInterface.CheckNotiPussPemission()"); // he is asked once, and both hear it
        StartStage.Click("ErrorTipDialog.Right");
        stage.WaitFor(() => Equals(Run("return noticed")[0], "11"), "the answers");
        Assert.False(PostNotificationPermissionsHelp.Instance.IsOpenDialog);
    }

    private static object?[] Run(string script) => ScriptLuaModule.LuaModule!.Env!.Run(script, "test");
}
