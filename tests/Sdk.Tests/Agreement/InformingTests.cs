/*
 * Tests what the game is told about agreements when no panel can be shown, when a panel is closed
 * or signed, and when a guardian has to agree. The class is both the game's callback and an
 * observer of the SDK's notification; both write into one list, whose order is therefore the order
 * in which they were told. Begin brings the SDK up for the tests without a panel. The others wire
 * a presenter to a view that draws nothing, or replace the browser by one that fails.
 */
using System;
using System.Collections.Generic;
using System.Linq;
using Brimhold.Realm.Services;
using Brimhold.Sdk.Agreement;
using Brimhold.Sdk.Tests.Account;
using Brimhold.Sdk.Tests.Kernel;
using Newtonsoft.Json.Linq;
using ORN.Base.Foundation.Platform;
using ORN.Base.Foundation.UI;
using ORN.Base.Foundation.UI.Framework;
using ORN.Core.Components;
using ORN.Core.Error;
using ORN.Foundation.Wrappers.Helpers;
using ORN.Framework;
using Xunit;

namespace Brimhold.Sdk.Tests.Agreement;

/// <summary>The game hears once how the question has ended, whatever happens, and the SDK's other modules hear it first.</summary>
public sealed class InformingTests : IDisposable, ORNAgreementSigningCallbackV2, INotificationObserver
{
    private readonly AgreementStage stage = new();
    /// <summary>
    /// Each call adds one entry, so the list shows repeated calls as well as missing ones.
    /// </summary>
    private readonly List<string> heard = [];

    private static ORNAgreementSigningUIImpl Panels => ModulesManager.ShareInstance().GetAgreementSigningUIV2();

    public void Dispose() => stage.Dispose();

    /// <summary>
    /// The first entry is the notification's, the second the game's. Without an agreement to sign
    /// both say "past"; otherwise the notification names the kind of panel, as in "finished 3" for
    /// Europe, and the game gets code 320601.
    /// </summary>
    [Theory]
    [InlineData(RealmRegion.None, "past 0, past")]
    [InlineData(RealmRegion.Other, "finished 1, finished 320601")]
    [InlineData(RealmRegion.Europe, "finished 3, finished 320601")]
    [InlineData(RealmRegion.Korea, "finished 2, finished 320601")]
    public void WithoutAPanelTheGameGoesOn(RealmRegion region, string expected)
    {
        stage.Service.Region = region;
        Begin();
        Panels.CheckAgreementsPendingSigning(null, this);
        // Waits for two entries, since the notification alone would end the wait too early.
        stage.Account.Kernel.Stage.Until(() => heard.Count > 1);
        Assert.Equal(expected, string.Join(", ", heard));
    }

    [Fact]
    public void AnAnswerOfBeforeTheSdksEndOpensNothing()
    {
        Begin();
        Panels.CheckAgreementsPendingSigning(null, this);
        // Starts the SDK anew while the question is under way. This also registers the observer
        // again, so an old answer would be heard if it got through, by the notification or by the
        // callback.
        Begin();
        stage.Account.Kernel.Stage.Frame(60);
        Assert.Empty(heard);
    }

    [Fact]
    public void ThePanelSignsAndTellsHowItWasClosed()
    {
        stage.Start();
        var finished = 0;
        var view = new View();
        var model = new NormalAgreementInformingModelV2
        {
            Service = AgreementStage.Module,
            Status = stage.Check().Status,
            OnSignFinishedAction = (_, _, _, _) => finished++,
        };
        var presenter = new NormalAgreementInformingPresenterV2(view, model);
        // View and presenter call each other, so this can only be joined once both exist. Closing
        // runs in a circle: the presenter's click makes the view close, the view reports it
        // through Closed, and the presenter then tells the listener.
        view.Closed = presenter.OnViewClosed;
        presenter.SetOnViewClosed(result => heard.Add(result.CloseGame ? "refused" : "signed"));
        presenter.SetCloseViewWithoutSignAction(view.CloseWithoutAgree);
        presenter.OnCloseClicked();
        // Refusing has signed nothing, so the next start asks again. Only after the click on
        // signing does it return null.
        Assert.NotNull(stage.Start());
        presenter.OnSignClicked();
        // One count for two closings: the action for a finished signature must not run when the
        // panel is merely closed.
        Assert.Equal("refused, signed, 1", $"{string.Join(", ", heard)}, {finished}");
        Assert.Null(stage.Start());
    }

    [Fact]
    public void AChildWaitsForHisGuardianButNotForAPageThatNeverOpens()
    {
        stage.Service.Region = RealmRegion.Korea;
        stage.Account.Start();
        // The token has characters that would split a query. They have to arrive escaped, as
        // a%26b%3Dc, or the page would read a shorter token and another parameter.
        AccountStage.Session.SetSSOToken("a&b=c");
        AccountStage.Session.SetSSOTokenExpirationTime(long.MaxValue / 2);
        WebviewDialogHelper.AddHeader("a", "b"); // makes the usual browser, which the broken one takes the place of
        var broken = new BrokenBrowser();
        // The broken browser fills all five places, so it is used whichever of them the activator
        // picks.
        ORNPlatformActivator.CreateInstance<IWebviewDialogHelper>(broken, broken, broken, broken, broken);
        try
        {
            // The browser throws from Show. The exception must not reach the caller, and the
            // listener has to hear "closed", or a game that waits for the page would wait forever.
            Panels.ShowGuardianVerificationPanel("https://pages.example/?game_id=1", new WebviewDialogStateListener(null, () => heard.Add("closed")));
        }
        finally
        {
            // The helper is shared by whatever runs next, so the usual one is put back even if the
            // call throws.
            var usual = new WebviewDialogHelperAndroid();
            ORNPlatformActivator.CreateInstance<IWebviewDialogHelper>(usual, usual, usual, usual, usual);
        }
        Assert.Equal(["https://pages.example/?game_id=1&sso_token=a%26b%3Dc", "closed"], [broken.Address, .. heard]);

        var childhood = stage.Check().Status!.AgreementSigningGuardianVerification!.GuardianVerificationChildhood;
        Assert.Equal(0, childhood.status);
        var page = new Uri(childhood.UrlForShowGuardianVerificationPanel);
        // Drops the leading question mark and takes the pairs apart before unescaping them, so an
        // escaped "&" or "=" within a value can't be taken for a separator.
        var query = page.Query[1..].Split('&').Select(pair => pair.Split('=')).ToDictionary(pair => pair[0], pair => (string?)Uri.UnescapeDataString(pair[1]));
        // Agrees in the guardian's place, with the parameters of the page's own address; they tell
        // the service which child is meant. The status then goes from 0 to 1.
        stage.Account.Kernel.Run(KernelStage.Ask(page.AbsolutePath + "/agreed", "GET").SetQuery(query));
        var states = new List<int?>();
        AgreementStage.Module.RequestGuardianVerificationStatus((_, state) => states.Add(state?.GuardianVerificationChildhood.status));
        stage.Account.Kernel.Stage.Until(() => states.Count > 0);
        Assert.Equal([1], states);
    }

    /// <summary>
    /// No test here expects this entry; if a panel were announced, the comparisons of the list
    /// would fail.
    /// </summary>
    void ORNAgreementSigningCallbackV2.OnShowAgreementsToSign(ORNAgreementSigningStatus? status, List<string>? agree, List<string>? disagree) => heard.Add("shown");

    void ORNAgreementSigningCallbackV2.OnSigningFinished(ORNError error, ORNAgreementSigningStatus? status, List<string>? agree, List<string>? disagree) =>
        heard.Add("finished " + error.GetCode());

    void ORNAgreementSigningCallbackV2.OnSignedInThePast(ORNError error, ORNAgreementSigningStatus? status, List<string>? agree, List<string>? disagree) =>
        heard.Add("past");

    void INotificationObserver.OnNotification(ORNNotification notification)
    {
        var content = (JObject)notification.GetObject()!;
        // Where popup is 0 the kind of panel is written as 0 too, whatever the notification holds
        // there.
        heard.Add($"{content["type"]} {((int)content["popup"]! == 0 ? 0 : content["popup_type"])}");
    }

    private void Begin()
    {
        stage.Account.Kernel.Initialize();
        // Asking before SetAsCorla has been called must throw and not fail silently. With null
        // given to it the check goes through, but there is nothing to show a panel with.
        Assert.Throws<InvalidOperationException>(() => Panels.CheckAgreementsPendingSigning(null, this));
        Panels.SetAsCorla(null);
        ComponentManager.NotificationCenterCmpt().AddObserver(NotificationNames.AgreementPresigned, this);
    }

    private sealed class BrokenBrowser : IWebviewDialogHelper
    {
        public string Address { get; private set; } = "";

        public void Show(string url, ORNIWindowsWebViewUI? webViewUI, IWebviewDialogStateListener? webViewDialogStateListener, bool registerDefaultJavaScript)
        {
            // Kept before it throws, so the test can still see which address would have been
            // opened.
            Address = url;
            throw new InvalidOperationException("There is no browser");
        }

        public void AddHeader(string key, string value)
        {
        }

        public void AddLoadListener()
        {
        }
    }

    /// <summary>
    /// Shows nothing and only passes on how it was closed: true after signing, false without.
    /// </summary>
    private sealed class View : ORNCommonVirtualView, INormalAgreementInformingView
    {
        public Action<bool>? Closed { get; set; }

        public void ShowUIPanel()
        {
        }

        public void ShowData(ORNAgreementSigningFile? file)
        {
        }

        public void CloseOnSigned() => Closed?.Invoke(true);
        public void CloseWithoutAgree() => Closed?.Invoke(false);
    }
}
