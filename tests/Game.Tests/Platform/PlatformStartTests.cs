using System;
using System.Collections.Generic;
using System.Linq;
using System.Runtime.CompilerServices;
using Brimhold.Engine;
using Brimhold.Game.Startup;
using Brimhold.Game.Tests.Startup;
using Brimhold.Realm;
using Brimhold.Sdk.Native;
using Brimhold.Realm.Services;
using Brimhold.Sdk.Payment;
using Brimhold.Toolkit.Settings;
using ORN.Core.Components;
using ORN.Core.Components.Session;
using ORN.Core.UI;
using Plateform;
using Quarn.Runtime.Util;
using Quillon;
using Script.Game.Helpers;
using Xunit;

namespace Brimhold.Game.Tests.Platform;

/// <summary>The platform's start in the running game: who plays, what the scripts hear of it, and what may fail on the way.</summary>
public sealed class PlatformStartTests(PackedSample sample) : IClassFixture<PackedSample>
{
    private const string LoggedIn = "Firebase: SDKStage_LOGIN userid=", ToldTheScripts = "sdk_userid ";

    /// <summary>Waits until the scripts have heard who plays, and the shop has started.</summary>
    private static void WaitForPlayer(StartStage stage)
    {
        stage.WaitForLoginScreen();
        stage.WaitFor(() => PlateformMangaer.Instance.IsGetUserId && PlatformPaymentHelper.IsInitSucc, "the player and the shop");
        stage.Frame(10);
    }

    [Fact]
    public void AGuestIsTheSamePersonInEveryGameHoweverEarlyHeLeavesTheStart()
    {
        using var stage = new StartStage(sample);
        using var log = new LogLines();
        WaitForPlayer(stage);
        var player = PlateformMangaer.Instance.UserId;
        Assert.NotEqual("0", player);
        Assert.Equal("Guest " + player, StartStage.Find("Panel/Name/Field/Hint")!.GetComponent<Text>()!.text); // the scripts have got their event
        foreach (var frames in (int[])[1, 3, 8, 20, 45, 90])
        {
            IGameRoot.Running?.ReturnLoginScene();
            stage.Frame(frames);
        }
        stage.WaitFor(() => IGameRoot.Running != null, "the next game");
        IGameRoot.Running!.ReturnLoginScene();
        log.Clear();
        stage.Frame();
        WaitForPlayer(stage);
        stage.Frame(100);
        Assert.Equal([LoggedIn + player], log.Lines.Where(line => line.StartsWith(LoggedIn, StringComparison.Ordinal)));
        Assert.Equal([ToldTheScripts + player], log.Lines.Where(line => line.StartsWith(ToldTheScripts, StringComparison.Ordinal)));
        Assert.Empty(log.Errors);
    }

    [Fact]
    public void WhoseSessionHasEndedLogsInAgainAtTheStart()
    {
        using var stage = new StartStage(sample);
        WaitForPlayer(stage);
        var player = PlateformMangaer.Instance.UserId;
        ORNAccountModule.SharedInstance()!.SessionManager.SetSessionToExpire();
        IGameRoot.Running!.ReturnLoginScene();
        stage.Frame();
        stage.Touch("OK");
        stage.WaitFor(() => StartStage.Label("Guest") != null, "the ways to log in");
        stage.Frame(60); // the panel comes to rest
        stage.Touch("Guest");
        stage.WaitFor(() => !ORNAccountModule.SharedInstance()!.SessionManager.CurrentORNSession.IsSessionExpired(), "the login");
        WaitForPlayer(stage);
        Assert.Equal(player, PlateformMangaer.Instance.UserId);
    }

    [Fact]
    public void WhoChangesHisAccountIsBackAtTheLogin()
    {
        using var stage = new StartStage(sample);
        using var log = new LogLines();
        WaitForPlayer(stage);
        var (game, guest) = (IGameRoot.Running, PlateformMangaer.Instance.UserId);
        PlateformInterface.ShowMemberUI();
        stage.Touch("Switch account");
        stage.WaitFor(() => StartStage.Label("Google") != null, "the ways to log in");
        stage.Frame(60); // the panel comes to rest
        stage.Touch("Google");
        stage.WaitFor(() => Link("Corwin") != null, "Google's page");
        Link("Corwin")!.onHrefClick.Raise(Link("Corwin")!.Links[0].name);
        stage.Touch("OK"); // a new player
        stage.WaitFor(() => IGameRoot.Running != game, "the end of the game");
        log.Clear();
        WaitForPlayer(stage);
        Assert.NotEqual(guest, PlateformMangaer.Instance.UserId);
        Assert.Contains(LoggedIn + PlateformMangaer.Instance.UserId, log.Lines);
        Assert.Contains($"AppsFlyer: SIGN_UP userid={PlateformMangaer.Instance.UserId} method=googleplus", log.Lines);

        static ORNHyperlinkText? Link(string words) =>
            GameObject.FindAll<ORNHyperlinkText>().FirstOrDefault(text => text.text.Contains(words, StringComparison.Ordinal) && text.Links.Count > 0);
    }

    [Fact]
    public void InEuropeTheTrackersHearWhatANewPlayerAllows()
    {
        using var stage = new StartStage(sample);
        using var log = new LogLines();
        stage.Server.Services.Agreements.Region = RealmRegion.Europe;
        stage.WaitFor(() => StartStage.Label("Accept all") != null, "the agreement");
        stage.Frame(60); // the panel comes to rest
        stage.Touch("Accept all");
        WaitForPlayer(stage);
        Assert.Equal(["Firebase: consent granted", "AppsFlyer: consent granted"], log.Lines.Where(line => line.Contains("consent", StringComparison.Ordinal)));
    }

    private sealed class Broken : ORNADVendor
    {
        public readonly List<string> Asked = [];

        public void Initialize(string gameId, bool fullyInitialize) => Fail(nameof(Initialize));
        public void SetUserConsent(string? userRegion, List<ORNADVendorType> agree, List<ORNADVendorType> disagree) => Fail(nameof(SetUserConsent));
        public void SendEvent(string name, Dictionary<string, object?> customParams) => Fail(name);
        public void UnInitialize() => Fail(nameof(UnInitialize));

        public void SetIsDebug(bool debug)
        {
        }

        private void Fail(string what)
        {
            Asked.Add(what);
            throw new InvalidOperationException("broken vendor");
        }
    }

    [Fact]
    public void AVendorThatFailsKeepsNobodyFromTheGame()
    {
        using var stage = new StartStage(sample);
        var vendor = new Broken();
        stage.WaitFor(() => TivGlobalMonoBehaviour.ShareInstance() != null, "the platform");
        QuillonSDK.AttachVendor(vendor);
        try
        {
            WaitForPlayer(stage);
            Assert.Equal(["SetUserConsent", "SIGN_UP", "Device_id", "Device_RAM", "Game_Start"], vendor.Asked);
        }
        finally
        {
            InitFlowHelper.SharedInstance().TrackAD("1");
        }
        QuillonSDK.SendEvent("after the next start", []);
        Assert.Equal("UnInitialize", vendor.Asked[^1]);
    }

    [Fact]
    public void AnotherEditionOfTheGameReachesTheSdk()
    {
        using var stage = new StartStage(sample);
        WaitForPlayer(stage);
        var english = KungfuInstance.Get().Configuration.GameId;
        UserDataManager.SetString(UpdateScene.DefaultLangCodeKey, "localize-cn"); // what a player chooses counts from the next start on
        GameHelper.ReturnLoginScene();
        stage.Frame();
        WaitForPlayer(stage);
        Assert.NotEqual(english, Global.GetGameId());
        Assert.Equal(Global.GetGameId(), KungfuInstance.Get().Configuration.GameId);
    }

    [Fact]
    public void AnSdkThatDoesntStartIsToldAndTheGameGoesOnWithWhatItHas()
    {
        using var stage = new StartStage(sample);
        WaitForPlayer(stage);
        TimeIsKnownUntil(ComponentManager.ServerTimeCmpt()) = 0; // or the start ends at once
        List<string> heard = [];
        var flow = InitFlowHelper.SharedInstance();
        flow.InitFlow(Global.GetGameId(), null, new OnInitFlowListener
        {
            onCompleteStage = (reached, _) => heard.Add($"{reached}"),
            onFailed = (failed, error) => heard.Add($"{failed} failed {error?.GetCode()}"),
            onLoadGameDefaultConfig = () => heard.Add("default"),
        }, new PlatformPaymentHelper.OnPaymentListener());
        KungfuInstance.Get().Uninitialize(); // before its start has ended
        stage.WaitFor(() => heard.Count >= 4, "the end of the start");
        Assert.Equal(["INIT", "INIT failed 900101", "default", "APPCONF failed "], heard);
    }

    [Fact]
    public void AStoreThatIsNotReadyInTheFirstSecondsSellsAllTheSame()
    {
        using var stage = new StartStage(sample);
        stage.Server.Faults.Add(RealmFault.Refuse, "/pay/hub/get_card_list", 1); // so that the shop starts before its items are there
        SampleStore.SetNextAnswer("init", SampleStoreAnswer.Refused);
        stage.WaitFor(() => PlatformPaymentHelper.ErrorCode != null, "the start of the shop");
        Assert.Equal("120399--15", PlatformPaymentHelper.ErrorCode);
        stage.Enter();
        StartStage.Find("Controls")!.Transform.GetChild(1).GetComponent<Button>()!.Clicked.Raise();
        stage.WaitFor(() => StartStage.Label("$0.99") != null, "the goods");
        StartStage.Label("$0.99")!.GetComponentInParent<Button>()!.Clicked.Raise();
        stage.WaitFor(() => StartStage.Find("Sheet/Buttons/Buy"), "the store");
    }

    [Fact]
    public void WhoMustBuyInsteadOfSubscribingIsSentThereOnce()
    {
        using var stage = new StartStage(sample);
        WaitForPlayer(stage);
        List<string> sent = [];
        PlatformPaymentHelper.SetOnPaymentListener(new() { onShouldMakePurchaseInsteadOfSubscriptionFailed = (id, _) => sent.Add(id) });
        new PlatformPaymentHelper.OnCompletePaymentListener().OnORNSubscriptionShouldMakeRecurringPaymentsInstead(new ORNGameItem { ID = "9" }, null);
        stage.WaitFor(() => sent.Count > 0, "the shop's items");
        stage.Frame(10); // it may tell what it has kept, and then what is new
        Assert.Equal(["9"], sent);
    }

    [Fact]
    public void EachQuestionForATokenGetsItsOwnAnswer()
    {
        using var stage = new StartStage(sample);
        WaitForPlayer(stage);
        List<string> answers = [];
        PlateformInterface.GetSsoToken("page", token => answers.Add("first " + (token.Length > 0)));
        PlateformInterface.GetSsoToken("page", token => answers.Add("second " + (token.Length > 0)));
        stage.WaitFor(() => answers.Count == 2, "the tokens");
        stage.Frame(30);
        Assert.Equal(["first True", "second True"], answers.Order());

        ORNAccountModule.SharedInstance()!.SessionManager.CurrentORNSession = new ORNSession();
        PlateformInterface.GetSsoToken("page", token => answers.Add($"nobody: {token}"));
        Assert.Equal("nobody: ", answers[^1]);
    }

    [UnsafeAccessor(UnsafeAccessorKind.Field, Name = "expiresTimeNTP")]
    private static extern ref long TimeIsKnownUntil(ServerTime time);
}
