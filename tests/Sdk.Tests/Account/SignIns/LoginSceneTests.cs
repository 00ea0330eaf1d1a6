/*
 * Plays the game's login screen with sign-ins from other platforms. A sign-in is first checked for
 * an account and then, through the context or the inspector's action, logged in or given a new
 * player. Outcomes pass through Tell into the game's list of reports, which Result waits for and
 * returns. Test doubles hold back their answers, so the tests can let them come late, twice or
 * after a restart. PlayGames takes the place of the Java helper, and the last test covers the
 * simulator that gives testers accounts.
 */
using System;
using System.Collections.Generic;
using System.IO;
using System.Text;
using Brimhold.Engine;
using Brimhold.Realm.Services;
using Brimhold.Sdk.Account;
using ORN.Core.Components;
using ORN.Core.Components.Session;
using ORN.Core.Error;
using Xunit;

namespace Brimhold.Sdk.Tests.Account;

/// <summary>Logins in two steps: whose account is it, and then to him or to somebody new.</summary>
public sealed class LoginSceneTests : IDisposable
{
    private readonly SignInStage stage = new();

    public void Dispose() => stage.Dispose();

    /// <summary>
    /// The part of the token before the dot names the account, so two profiles with the same name
    /// lead to the same member. The result lets a test hand over a profile from a sign-in that was
    /// canceled or failed.
    /// </summary>
    private static ORNThirdPartyAuthorizationProfile Profile(string name, ORNThirdPartyAccountProfileResult result = ORNThirdPartyAccountProfileResult.Success)
    {
        var profile = new ORNGoogleAccountAuthenticationProfile();
        profile.SetToken(name + ".1");
        profile.SetThirdPartyAccountProfileResult(result);
        return profile;
    }

    /// <summary>
    /// Gives "0 70001" for a login and the bare code for an error without a user, since Trim
    /// removes the blank that is left.
    /// </summary>
    private void Tell(ORNError error, ORNSession? session, string? banned) => stage.Heard.Add($"{error.GetReadableUniqueCode()} {session?.GetUserId()}{banned}".Trim());

    private ORNPreparingLoginScene Prepare() => new(ComponentManager.DataCenterCmpt().Configuration, Tell);

    /// <summary>The game's client of another platform, which answers when the player has done his part.</summary>
    private sealed class Client : ORNThirdAccountProfileDelegate
    {
        /// <summary>
        /// Nothing is answered by itself: a test calls a stored delegate when the player is meant
        /// to come back from the other platform.
        /// </summary>
        public List<ORNThirdAccountProfileResultDelegate> Asked { get; } = [];

        public void Get(ORNThirdAccountProfileResultDelegate? resultDelegate) => Asked.Add(resultDelegate!);
    }

    /// <summary>He left the first sign-in, began another, and then the first one answers.</summary>
    [Fact]
    public void WhoWasCheckedIsWhoLogsIn()
    {
        Client first = new(), second = new();
        var scenes = SignInStage.Guideline.GetAccountLoginScene();
        ORNLoginOperationContext? context = null;
        scenes.GetThirdPartyAccountLoginSceneV2(first, true).CheckCandidate((_, _, found) => context = found);
        // The second sign-in stays open to the end. It must neither cancel the first one nor
        // receive its profile.
        scenes.GetThirdPartyAccountLoginSceneV2(second, true).CheckCandidate((_, _, _) => { });
        first.Asked[0](ORNThirdPartyAccountProfileResult.Success, Profile("anna"));
        // Once is enough.
        first.Asked[0](ORNThirdPartyAccountProfileResult.Success, Profile("eve"));
        stage.Game.Kernel.Stage.Until(() => context != null);
        // The login has to use the profile that was checked, not the later one of eve or the
        // second client's.
        context!.CreateAndLogin(Tell);
        var anna = stage.Game.Result();
        Assert.Equal((1, 1), (first.Asked.Count, second.Asked.Count));
        stage.Game.Switch("ben");
        // Going to Ben and back shows whose account it was: had eve been logged in above, Anna
        // would now get a different id.
        Assert.Equal(anna, "0 " + stage.Game.Switch("anna").GetUserId());
    }

    /// <summary>
    /// A success that brings no profile counts as an error, with the same code as a reported one.
    /// </summary>
    [Theory]
    [InlineData(ORNThirdPartyAccountProfileResult.Canceled, "115611-117002")]
    [InlineData(ORNThirdPartyAccountProfileResult.Error, "115612-117001")]
    [InlineData(ORNThirdPartyAccountProfileResult.Success, "115612-117001")]
    public void ASignInWithoutAProfileIsNoLogin(ORNThirdPartyAccountProfileResult result, string code)
    {
        var client = new Client();
        SignInStage.Guideline.GetAccountLoginScene().GetThirdPartyAccountLoginSceneV2(client, false).CheckCandidate((error, _, _) => Tell(error, null, null));
        client.Asked[0](result, null);
        Assert.Equal(code, stage.Game.Result());
        // The guest of the first start is still logged in, so a failed sign-in doesn't cost him
        // his session.
        Assert.Equal(stage.Guest, AccountStage.Session.GetUserId());
    }

    [Fact]
    public void EachButtonOfTheGamesLoginScreenEndsInOneReport()
    {
        var scene = Prepare();
        // Each button is pressed only after the report of the one before, and the comparison is
        // exact, so a second report would fail the test. The cast gives the method groups and
        // lambdas their delegate type.
        foreach ((var login, var result) in (ReadOnlySpan<(Action, string)>)[
            (scene.LoginWithGuest, "0 " + stage.Guest),
            (scene.LoginWithApple, "115504-114201"),
            (scene.LoginWithGameCenter, "115506-115513"),
            (scene.LoginWithGooglePGS, "115542-0"),
            (() => scene.LoginWithThirdPartyAccount(Profile("anna", ORNThirdPartyAccountProfileResult.Canceled)), "115510-0"),
            (() => scene.LoginWithThirdPartyAccount(Profile("anna", ORNThirdPartyAccountProfileResult.Error)), "115509-0")])
        {
            login();
            Assert.Equal(result, stage.Game.Result());
        }
        scene.LoginWithORNAccount();
        // This login waits for a choice on a page, and declining has to be reported like any other
        // end.
        stage.Choose("Not now");
        Assert.Equal("115511-114103", stage.Game.Result());
        scene.LoginWithThirdPartyAccount(Profile("anna"));
        var anna = stage.Game.Result();
        Assert.Equal(anna, "0 " + AccountStage.Session.GetUserId());
        // Anna gets an account of her own, and the guest's isn't bound to her by the way.
        Assert.NotEqual("0 " + stage.Guest, anna);
        // The refusal hits the check of whose account it is, so even Anna, known by now, can't be
        // logged in.
        stage.Game.Services.SetNext("/ums/member/binding/platform", ServiceAnswer.Refusal(7, "No"));
        scene.LoginWithThirdPartyAccount(Profile("anna"));
        Assert.StartsWith("115508-1105", stage.Game.Result());
    }

    /// <summary>He went back to the game's first screen while the other platform's page was open.</summary>
    [Fact]
    public void ASignInFromBeforeTheSdksNewStartLogsNobodyIn()
    {
        var client = new Client();
        SignInStage.Guideline.GetAccountLoginScene().GetThirdPartyAccountLoginSceneV2(client, true).CheckCandidate((error, _, context) =>
        {
            Tell(error, null, null);
            context?.CreateAndLogin(Tell);
        });
        // The new start comes while the client still holds the delegate of the old run.
        Assert.Equal(stage.Guest, stage.Game.Start());
        client.Asked[0](ORNThirdPartyAccountProfileResult.Success, Profile("anna"));
        // Nothing is expected, so there is no report to wait for; the frames give a wrong login
        // time to show itself.
        stage.Game.Kernel.Stage.Frame(60);
        Assert.Empty(stage.Heard);
        // A count of one shows that the realm wasn't asked to make a player for Anna either.
        Assert.Equal((stage.Guest, 1), (AccountStage.Session.GetUserId(), stage.Game.Services.Members.Count));
    }

    /// <summary>The realm has made the player, or bound the account, but its answer meets another run of the program.</summary>
    [Fact]
    public void AProgramThatIsKilledInBetweenLosesNobody()
    {
        // The realm's own records show that a request has been carried out, without the SDK having
        // heard of it.
        var members = stage.Game.Kernel.Stage.DataFolder + "/realm/records/members";
        void Kill(string name)
        {
            // One frame sends the request. Without more no answer reaches the game.
            stage.Game.Kernel.Stage.Frame();
            // This wait must not run frames, or the answer could get through. Latin1 turns any
            // byte into a character, so names can be found whatever else the records contain.
            Stage.Wait(() => File.ReadAllText(members, Encoding.Latin1).Contains(name));
            Assert.Equal(stage.Guest, stage.Game.Start());
            // Right for both calls: corwin becomes the second member, while maren is only bound to
            // the guest and adds none.
            Assert.Equal(2, stage.Game.Services.Members.Count);
        }
        new BaseLoginScene().CreateAndLogin(new ProfileThirdPartyAuthorizationAction(Profile("corwin")), Tell);
        Kill("corwin");
        new ThirdPartyBindingFlow(new ProfileThirdPartyAuthorizationAction(Profile("maren"))).Bind(null);
        Kill("maren");
        // The scene is made after the restarts, since a sign-in begun before a new start logs
        // nobody in.
        var scene = Prepare();
        scene.LoginWithThirdPartyAccount(Profile("corwin"));
        Assert.Equal("0 70002", stage.Game.Result());
        scene.LoginWithThirdPartyAccount(Profile("maren"));
        // The binding was kept although its answer was lost, so maren leads to the guest instead
        // of a new player.
        Assert.Equal("0 " + stage.Guest, stage.Game.Result());
        Assert.Equal(2, stage.Game.Services.Members.Count);
    }

    /// <summary>"Do you want a new player for this account?" may be answered at once, later, again or never.</summary>
    [Fact]
    public void AnInspectorDecidesWhetherAndWhenTheLoginGoesOn()
    {
        var scene = Prepare();
        var inspector = new Inspector();
        scene.AddCheckCandidateResultInspector(inspector);
        scene.LoginWithThirdPartyAccount(Profile("anna"));
        stage.Game.Kernel.Stage.Until(() => inspector.Asked.Count > 0);
        // The inspector has been asked but hasn't called its action, and during these frames the
        // login must not go on by itself.
        stage.Game.Kernel.Stage.Frame(10);
        Assert.Empty(stage.Heard);
        Assert.Equal(stage.Guest, AccountStage.Session.GetUserId());
        scene.LoginWithThirdPartyAccount(Profile("anna"));
        stage.Game.Kernel.Stage.Until(() => inspector.Asked.Count > 1);
        // The action of the first question is used although a second one has been asked since, so
        // an older question must still be answerable.
        inspector.Asked["new"]();
        var anna = stage.Game.Result();
        scene.LoginWithThirdPartyAccount(Profile("anna"));
        // Anna has an account now, so the same sign-in leads to the other question and then to the
        // same id.
        stage.Game.Kernel.Stage.Until(() => inspector.Asked.ContainsKey("known"));
        inspector.Asked["known"]();
        Assert.Equal(anna, stage.Game.Result());
    }

    /// <summary>
    /// Keeps the action of each question under a name instead of running it, so the test decides
    /// when the login goes on. Errors are passed on at once. Its login type is None, yet it is
    /// asked about the Google sign-ins of this test.
    /// </summary>
    private sealed class Inspector : ORNPreparingLoginScene.ICheckCandidateResultInspector
    {
        public Dictionary<string, Action> Asked { get; } = [];
        public ORNLoginType LoginType => ORNLoginType.None;
        public void OnHasBind(ORNCheckCandidateResult result, Action? defaultAction) => Asked["known"] = defaultAction!;
        /// <summary>
        /// The first question is stored as "new" and a later one as "again", so the second doesn't
        /// overwrite the action that the test still wants to call.
        /// </summary>
        public void OnHasNotBind(Action? defaultAction) => Asked[Asked.ContainsKey("new") ? "again" : "new"] = defaultAction!;
        public void OnError(ORNError error, Action? defaultAction) => defaultAction!();
    }

    /// <summary>A phone with Play Games, where the player is signed in or not.</summary>
    public sealed class PlayGames
    {
        public const string Name = "com.orn.wrapper.sdk.account.googlepgs.ORNGooglePGSHelper";

        /// <summary>
        /// A list of phrases that the methods search for, such as "signed in" or "getPlayer fails".
        /// It is static because the SDK creates the object, and the test has no instance to set up.
        /// </summary>
        public static string Answers { get; set; } = "";
        public static List<string> Calls { get; } = [];

        private readonly string client;

        /// <summary>
        /// The word "broken" makes the creation itself fail, so no method is ever called, as on a
        /// phone without the provider.
        /// </summary>
        public PlayGames(string client) => this.client = Answers == "broken" ? throw new JavaException("No such provider") : client;

        public bool hasInstalled() => true;
        public void isAuthenticated(JavaProxy listener) => Answer(listener, Answers.Contains("signed in"));
        public void signIn(JavaProxy listener) => Answer(listener, !Answers.Contains("stays out"));
        public void requestServerSideAccess(JavaProxy listener) => Answer(listener, "code for " + client);
        public void getPlayer(JavaProxy listener) => Answer(listener, new Player());

        /// <summary>
        /// The compiler fills in the name of the calling method. That name goes into Calls and is
        /// matched with phrases like "signIn fails", so renaming one of these methods changes what
        /// the rows below must contain.
        /// </summary>
        private static void Answer(JavaProxy listener, object result, [System.Runtime.CompilerServices.CallerMemberName] string what = "")
        {
            Calls.Add(what);
            // The code "0" means success and "-7" a failure. The result is passed along in both
            // cases, so the SDK has to look at the code too.
            listener.InvokeLater("onComplete", new Failure(Answers.Contains(what + " fails") ? "-7" : "0"), null, result);
        }
    }

    public sealed class Player
    {
        public string getPlayerId() => "pgs-1";
        public string getTitle() => "Rider";
        public string getDisplayName() => "Ann";
        public long getRetrievedTimestamp() => 5;
    }

    public sealed class Failure(string code)
    {
        public string getCode() => code;
        public Failure? getUnderlyingException() => null;
    }

    /// <summary>
    /// Each row gives the phone's state, whether a sign-in page may open, the report and the calls
    /// in order. A failure's number is appended to the SDK's code, hence 117203--7 for -7. In the
    /// last row isAuthenticated fails but its result says signed in, and the login goes on.
    /// </summary>
    [Theory]
    [InlineData("signed in", true, "0 pgs-1", "isAuthenticated requestServerSideAccess getPlayer")]
    [InlineData("", true, "0 pgs-1", "isAuthenticated signIn requestServerSideAccess getPlayer")]
    [InlineData("", false, "117205", "isAuthenticated")]
    [InlineData("broken", true, "117205", "")]
    [InlineData("stays out", true, "117204", "isAuthenticated signIn")]
    [InlineData("signIn fails", true, "117203--7", "isAuthenticated signIn")]
    [InlineData("signed in, getPlayer fails", true, "117202--7", "isAuthenticated requestServerSideAccess getPlayer")]
    [InlineData("signed in, isAuthenticated fails", true, "0 pgs-1", "isAuthenticated requestServerSideAccess getPlayer")]
    public void PlayGamesAreAskedOnlyAsFarAsNeeded(string answers, bool canPop, string result, string calls)
    {
        // Puts the double under the name of the real helper; the finally block registers the SDK's
        // own classes again, so that later tests don't meet the double.
        JavaClasses.Add(PlayGames.Name, typeof(PlayGames));
        try
        {
            PlayGames.Answers = answers;
            // The list is static and still holds the calls of the row before.
            PlayGames.Calls.Clear();
            AccountStage.Module.DataCenter.CanPopupGooglePGSLoginWhenAutoLogin = canPop;
            new GooglePGSAuthorizationAction("web") { Scene = "test", PGSPopStrategy = new PGSPopStrategyForHasInstalled(new GooglePGSManager("web"), "test") }
                .GetProfile((error, profile) => stage.Heard.Add($"{error.GetReadableUniqueCode()} {(profile as ORNGooglePGSAccountAuthenticationProfile)?.GetPlayerId()}".Trim()));
            Assert.Equal(result, stage.Game.Result());
            // Comparing the joined names checks the order as well, and that nothing was asked
            // after the answer that decided the matter.
            Assert.Equal(calls, string.Join(' ', PlayGames.Calls));
        }
        finally
        {
            JavaClasses.AddFrom(typeof(ORNAccountModule).Assembly);
        }
    }

    [Fact]
    public void TestersGetAccountsOfOtherPlatformsAndJudgementsOnTheirKeys()
    {
        var simulator = new AccountSimulatorService();
        simulator.GetVirtualPlatformAccounts("facebook", (error, _) => stage.Heard.Add(error.GetCode()));
        // Without the service's meta data the simulator has no accounts to offer and reports an
        // error; the next lines load that data and ask again.
        Assert.Equal("115211", stage.Game.Result());
        ComponentManager.ServiceCmpt().OnMetaLoaded(stage.Game.Services.Configuration.Meta.ToJsonString());
        // If the list is missing, the error's code takes its place, so a failure shows its reason
        // in the comparison.
        simulator.GetVirtualPlatformAccounts("facebook", (error, accounts) => stage.Heard.Add(error.GetCode() + " " + string.Join(',', accounts ?? [error.GetReadableUniqueCode()])));
        Assert.Equal("0 ysolde,corwin,maren", stage.Game.Result());
        // Only the name before the dot is compared, because the rest of the token isn't known
        // beforehand.
        simulator.GetVirtualPlatformToken("facebook", "maren", (error, token) => stage.Heard.Add(error.GetCode() + " " + token!.Split('.')[0]));
        Assert.Equal("0 maren", stage.Game.Result());
        // The same refusal is judged differently by the two calls: 910 is Expire at the login but
        // Kick at the check, while 911 and an unknown number read alike in both.
        foreach ((var code, var login, var check) in (ReadOnlySpan<(int, string, string)>)[(910, "Expire", "Kick"), (911, "Banned", "Banned"), (7, "Unknow", "Unknow")])
        {
            stage.Game.Services.SetNext("/client/login_server_simulator/login", ServiceAnswer.Refusal(code, "No"));
            stage.Game.Services.SetNext("/client/login_server_simulator/check", ServiceAnswer.Refusal(code, "No"));
            simulator.Login("1", "key", state => stage.Heard.Add(state.ToString()));
            Assert.Equal(login, stage.Game.Result());
            simulator.Check("1", "key", state => stage.Heard.Add(state.ToString()));
            Assert.Equal(check, stage.Game.Result());
        }
    }
}
