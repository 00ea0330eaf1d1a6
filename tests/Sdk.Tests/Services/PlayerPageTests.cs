using System.Collections.Generic;
using System.Linq;
using Brimhold.Engine;
using Brimhold.Realm.Services;
using Brimhold.Sdk.Tests.Account;
using Brimhold.Sdk.Tests.Account.Ui;
using ORN.Core.UI;
using ORN.Modules.Survey;
using Xunit;

namespace Brimhold.Sdk.Tests.Services;

public class PlayerPageTests
{
    [Fact]
    public void PagesGetThePlayersTokenUnharmed()
    {
        using var stage = new PlayingStage();
        AccountStage.Session.SetSSOToken("a+b&c#d/");
        Assert.Matches("^0 https://goto[^?]+/game/forum/20410199020\\?sso_token=a%2Bb%26c%23d%2F&reset_access_mode=1$",
            stage.Ask(told => stage.Kungfu.GetPreparedURLBundle().ForumURL((error, url) => told($"{error.GetCode()} {url}"))));
        AccountStage.Session.SetSSOToken("");
        stage.Services.SetNext(AccountStage.SsoToken, ServiceAnswer.Refusal(1, "no"));
        Assert.Matches("^370101 .+/payment\\?sso_token=&game_info=version:[^&# ]+&reset_access_mode=1$",
            stage.Ask(told => stage.Kungfu.GetPreparedURLBundle().PaymentLivechatURL((error, url) => told($"{error.GetCode()} {url}"))));
    }

    [Fact]
    public void ASurveyTellsHowFarThePlayerHasCome()
    {
        using var stage = new AccountPanelStage();
        var results = new List<ORNSurveyResult>();
        Show(true);
        stage.Await("ErrorTipDialog.Right");
        stage.Picture("survey-prompt");
        stage.Touch("ErrorTipDialog.Right");
        Assert.Equal([ORNSurveyResult.NextTime], results);

        Show(true);
        stage.Touch("ErrorTipDialog.Left");
        Follow("answer=");
        stage.Picture("survey");
        Follow("surveyComplete");
        Follow("closeWebView");
        stage.Game.Kernel.Stage.Until(() => results.Count == 2);
        Show(false);
        Follow("closeWebView");
        stage.Game.Kernel.Stage.Until(() => results.Count == 3);
        Assert.Equal([ORNSurveyResult.NextTime, ORNSurveyResult.Complete, ORNSurveyResult.Quit], results);

        void Show(bool asks) => stage.Game.Kernel.Kungfu.GetPreparedSurvey().Show("a&b", true, asks, results.Add);

        void Follow(string link)
        {
            ORNHyperlinkText? label = null;
            stage.Game.Kernel.Stage.Until(() => (label = Labels().FirstOrDefault(text => text.Links.Any(one => one.name.Contains(link)))) != null, link);
            label!.onHrefClick.Raise(label.Links.First(one => one.name.Contains(link)).name);
        }

        static IEnumerable<ORNHyperlinkText> Labels() => GameObject.Find("ORNCommonBrower.Browser.GUI")?.GetComponentsInChildren<ORNHyperlinkText>() ?? [];
    }
}
