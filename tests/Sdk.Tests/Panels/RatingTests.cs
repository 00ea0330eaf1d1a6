using System;
using System.Collections.Generic;
using System.Linq;
using Brimhold.Engine;
using Brimhold.Realm.Services;
using Brimhold.Sdk.Foundation.Web;
using Brimhold.Sdk.Panels;
using Brimhold.Sdk.Tests.Account;
using Brimhold.Sdk.Tests.Account.Ui;
using ORN.Core.Components;
using ORN.Core.UI;
using ORN.Framework.Listener;
using ORN.Framework.VO;
using ORN.Modules.AppConf.VO;
using Xunit;

namespace Brimhold.Sdk.Tests.Panels;

public sealed class RatingTests : IDisposable, ORNAppRatingUIActionDelegate, ORNAppConfListener
{
    private const string Ask = "AppRatingStandardDialog.", Why = "AppRatingStandardNegativeDialog.", Submit = "AppRatingStandardNegativeSubmitDialog.";
    private const string Minimized = "AppRatingMinimizedDialog.", Report = "/report_center/report_info/score/do";

    private readonly List<string> heard = [];
    private AccountPanelStage stage = new();

    public void Dispose() => stage.Dispose();

    void ORNAppRatingUIActionDelegate.OnLike() => heard.Add("like");
    void ORNAppRatingUIActionDelegate.OnDislike() => heard.Add("dislike");
    void ORNAppRatingUIActionDelegate.OnInStoreRating() => heard.Add("store");
    void ORNAppRatingUIActionDelegate.OnFeedbackSubmitted() => heard.Add("sent");
    void ORNAppRatingUIActionDelegate.OnFeedbackSubmittingFailed() => heard.Add("not sent");
    void ORNAppConfListener.OnInitialized(ORNPrimaryAppConf appConf, ORNEasternStandardTime? easternStandardTime) => heard.Add("configured");
    void ORNAppConfListener.OnFailback(ORNPrimaryAppConfBackup? appConfBackup, ORNEasternStandardTime? easternStandardTime) => heard.Add("no configuration");

    private string Heard()
    {
        stage.Seconds(0.5f);
        var all = string.Join(", ", heard);
        heard.Clear();
        return all;
    }

    private ORNAppRatingUI Prepare()
    {
        var panels = stage.Game.Kernel.Kungfu.GetPreparedAppRatingUI();
        panels.SetAppRatingUiActionDelegate(this);
        return panels;
    }

    private void Configure()
    {
        stage.Game.Kernel.Kungfu.LoadAppConf("server_config", this);
        stage.Game.Kernel.Stage.Until(() => heard.Count > 0);
        Assert.Equal("configured", Heard());
    }

    private void Request() => Prepare().RequestReview((error, status) => heard.Add($"{error.GetCode()} {status?.GetMode()}"));

    private void TouchTwice(string name)
    {
        var button = stage.Await(name).GetComponent<Button>()!;
        button.Clicked.Raise();
        button.Clicked.Raise();
        stage.Seconds(0.5f);
    }

    [Fact]
    public void WhoWasAboutToBeAskedWhenThePlatformEndedIsAskedTheNextTime()
    {
        var panels = Prepare();
        Configure();
        Request();
        stage.Game.Kernel.Kungfu.Uninitialize();
        stage.Game.Start();
        Configure();
        panels.RequestReview(null);
        stage.Await(Ask + "Unlike");
    }

    [Theory]
    [InlineData("en", 720, 1280, "Rating4")]
    [InlineData("ar", 720, 1280, "Rating2")]
    [InlineData("en", 1280, 720, "Rating4")]
    [InlineData("th", 1280, 720, "Rating4")]
    public void StarsAndWordsReachTheMakers(string language, int width, int height, string star)
    {
        stage.Dispose();
        stage = new AccountPanelStage(language, width, height);
        var look = $"{language}-{width}";
        Configure();
        Request();
        Request();
        stage.Await(Ask + "Unlike");
        Request();
        stage.Picture($"rating-ask-{look}");
        TouchTwice(Ask + "Unlike");
        stage.Picture($"rating-why-{look}");
        TouchTwice(Why + "Confirm");
        Assert.Equal("dislike", Heard());

        stage.Touch(Submit + "Confirm");
        stage.Picture($"rating-empty-{look}");
        stage.Touch("ErrorTipDialog.Close");
        stage.Touch(Submit + star);
        stage.Await(Submit + "TextView").GetComponent<InputField>()!.text = "More cheese & ladders=+";
        stage.Seconds(0.2f);
        stage.Picture($"rating-words-{look}");
        stage.Game.Services.SetNext(Report, ServiceAnswer.Refusal(7, "no"));
        TouchTwice(Submit + "Confirm");
        stage.Game.Kernel.Stage.Until(() => heard.Count > 0);
        Assert.Equal("not sent", Heard());
        stage.Touch("ErrorTipDialog.Close");
        TouchTwice(Submit + "Confirm");
        stage.Await("AppRatingStandardNegativeSubmitSuccessDialog.Confirm");
        stage.Picture($"rating-thanks-{look}");
        stage.Touch("AppRatingStandardNegativeSubmitSuccessDialog.Confirm");
        Assert.Equal("sent", Heard());
        Assert.Equal(new Opinion(AccountPanelStage.Player, 4, "More cheese & ladders=+"), Assert.Single(stage.Game.Services.Reports.Opinions));
        Assert.Empty(GameObject.FindAll<MarloAppRatingUIContainerBehaviour>());
    }

    [Fact]
    public void PraiseLeadsToTheStoreOnce()
    {
        Configure();
        Request();
        TouchTwice(Ask + "Like");
        stage.Picture("rating-praise");
        TouchTwice("AppRatingStandardPraiseDialog.Confirm");
        Assert.Equal("like, store", Heard());
        ORNHyperlinkText? link = null;
        stage.Game.Kernel.Stage.Until(() => (link = GameObject.FindAll<ORNHyperlinkText>().FirstOrDefault(text => text.Links.Any(one => one.name.Contains("stars=5")))) != null);
        Assert.Single(GameObject.FindAll<ORN.Base.Foundation.UI.ORNMarloWindowsWebViewPanel>(), panel => panel.GameObject.ActiveInHierarchy);
        link!.onHrefClick.Raise(link.Links.First(one => one.name.Contains("stars=5")).name);
        stage.Game.Kernel.Stage.Until(() => !stage.Game.Services.Reports.Opinions.IsEmpty);
        Assert.Equal(5, Assert.Single(stage.Game.Services.Reports.Opinions).Stars);
    }

    /// <summary>What the game chooses while a player is being asked counts from the next time on.</summary>
    [Fact]
    public void PlayersCanWriteOnAPageThatKnowsThem()
    {
        Configure();
        AccountStage.Session.SetSSOToken("a+b&c#d");
        Prepare().SetIsEnableWebFeedback(true);
        Request();
        Prepare().SetIsEnableWebFeedback(false);
        TouchTwice(Ask + "Unlike");
        TouchTwice(Why + "Confirm");
        stage.Game.Kernel.Stage.Until(() => GameObject.FindAll<PageView>().Any(page => page.Address.Length > 0));
        Assert.EndsWith($"/score?game_id={SampleGame.Id}&sso_token=a%2Bb%26c%23d", Assert.Single(GameObject.FindAll<PageView>()).Address);
        Assert.Null(GameObject.Find(Submit + "TextView"));
    }

    /// <summary>The same panel can be asked for again after each answer.</summary>
    [Fact]
    public void TheConfigurationDecidesHowPlayersAreAsked()
    {
        ComponentManager.DataCenterCmpt().Appconf = null;
        Request();
        Assert.Equal("310105 ", Heard());
        var configuration = new Configuration { Mode = 0 };
        ComponentManager.DataCenterCmpt().Appconf = configuration;
        Request();
        Assert.Equal("0 Disable", Heard());
        configuration.Mode = 2;
        stage.Game.Services.SetNext("/appdist/" + SampleGame.Id, ServiceAnswer.Refusal(7, "no"));
        Request();
        stage.Game.Kernel.Stage.Until(() => heard.Count > 0);
        Assert.Equal("310107 ", Heard());
        foreach (var answer in (string[])["Cancel", "Close", "Confirm"])
        {
            Request();
            stage.Await(Minimized + answer);
            stage.Picture("rating-minimized");
            TouchTwice(Minimized + answer);
        }
        Assert.Equal("dislike, dislike, like, store", Heard());
    }

    private sealed class Configuration : ORNPrimaryAppConf
    {
        public int Mode;

        public int GetInAppRatingMode() => Mode;
        public int GetEnableGGPRating() => 1;
        public string GetInformType() => "";
        public string GetPGSAutoLoginSwitch() => "";
        public ORNPaymentConfig GetPaymentConfig() => new();
        public string GetRawString() => "";
        public ORNPrimaryAppConfParsedDataV2? GetPrimaryAppConfParsedDataV2() => null;
    }
}
