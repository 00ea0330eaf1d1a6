/*
 * Follows a player named Anna, signed in through another platform on a device whose own account is
 * a guest. The constructor sets this up for each case, so every test begins with two members and
 * Anna's session. Tests then age her key, queue answers, hold answers back with a
 * TaskCompletionSource, or damage the stored files, and start the SDK again. Whatever happens, she
 * must not end up in the guest's account unnoticed, and late answers must not touch a player who
 * has taken her place.
 */
using System;
using System.Collections.Generic;
using System.IO;
using System.Linq;
using System.Reflection;
using System.Threading.Tasks;
using Brimhold.Engine;
using Brimhold.Realm.Services;
using Brimhold.Sdk.Account;
using ORN.Core;
using ORN.Core.Components.Session;
using Xunit;

namespace Brimhold.Sdk.Tests.Account;

/// <summary>A player with a session, who has signed in with an account of another platform.</summary>
public sealed class SessionRenewalTests : IDisposable
{
    /// <summary>
    /// The ids follow the order in which the constructor makes the members, the guest first; its
    /// checks fail at once if that order changes.
    /// </summary>
    private const string Guest = "70001", Anna = "70002";

    private readonly AccountStage stage = new();

    public SessionRenewalTests()
    {
        Assert.Equal(Guest, stage.Start());
        Assert.Equal(Anna, stage.Switch("anna").GetUserId());
    }

    public void Dispose() => stage.Dispose();

    /// <summary>As at the first start of a new day.</summary>
    private static void LetADayPass(long seconds = 86400) => new ORNSessionProfile().SaveLastRefreshSessionTimestamp(ORNSDKContext.GetNowTimeStamp() - seconds);

    /// <summary>
    /// Answers a renewal with an access key and an SSO token that both carry the name, so a key
    /// that reached the wrong player can be recognised.
    /// </summary>
    private static object Key(string name) => new { access_token = name, lifecycle = 1000, sso_token = new { token = "of " + name, expires_at = 7, created_at = 6 } };

    /// <summary>
    /// The age is in seconds, and a day is 86400. The ten seconds missing from 86390 leave the test
    /// time for both of its starts before the key is due. A negative age is a time in the future,
    /// which must lead to a renewal too, or the key would stay unrenewed until the clock caught up.
    /// </summary>
    [Theory]
    [InlineData(86390, false)]
    [InlineData(86400, true)]
    [InlineData(-86400, true)] // The clock ran ahead at the last login.
    public void TheAccessKeyIsRenewedOnceADay(long age, bool isRenewed)
    {
        var key = AccountStage.Session.GetAccesskey();
        LetADayPass(age);
        Assert.Equal(Anna, stage.Start());
        Assert.Equal(isRenewed, key != AccountStage.Session.GetAccesskey());
        // Whether renewed or not, the key must stay the same at the next start, so a renewal has
        // to store its own time as well.
        key = AccountStage.Session.GetAccesskey();
        Assert.Equal(Anna, stage.Start());
        Assert.Equal(key, AccountStage.Session.GetAccesskey());
    }

    /// <summary>
    /// Each row holds the queued answers to the renewal, what the first start reports and what the
    /// next one does. A single 916 is overcome within the same start, while two of them surface as
    /// 111904-916. After 910 the session stays ended at the next start; after the other failures
    /// Anna is logged in again.
    /// </summary>
    public static TheoryData<ServiceAnswer[], string, string> Answers { get; } = new()
    {
        { [ServiceAnswer.Refusal(910, "No")], "ended:110102:70002 110101-910", "110101 ended:110101:70002" },
        { [ServiceAnswer.Refusal(911, "No")], "banned:General:70002 111904-911", Anna },
        { [ServiceAnswer.Refusal(916, "No")], Anna, Anna },
        { [ServiceAnswer.Refusal(916, "No"), ServiceAnswer.Refusal(916, "No")], "111904-916", Anna },
        { [ServiceAnswer.Refusal(7, "No")], "111904-7", Anna },
        { [ServiceAnswer.Data(new { access_token = "?" })], "111905-5001", Anna },
    };

    [Theory]
    [MemberData(nameof(Answers))]
    public void AFailedRenewalIsToldAndNobodyElseIsLoggedIn(ServiceAnswer[] answers, string heard, string heardNext)
    {
        LetADayPass();
        stage.Services.SetNext(AccountStage.VerifyKey, answers);
        Assert.Equal(heard, stage.Start());
        Assert.Equal(heardNext, stage.Start());
        // Even an ended session keeps her id, so the device's guest does not slip into her place.
        Assert.Equal(Anna, AccountStage.Session.GetUserId());
    }

    [Fact]
    public void AnswersForTheFormerPlayerDontReachTheNewOne()
    {
        foreach (var late in (ServiceAnswer[])[ServiceAnswer.Data(Key("late")), ServiceAnswer.Refusal(910, "No"), ServiceAnswer.Refusal(911, "No"), ServiceAnswer.Refusal(7, "No")])
        {
            var moment = new TaskCompletionSource();
            LetADayPass();
            // The answer is held back until the moment is set, by which time Ben has logged in.
            // The four kinds of answer would renew, end, ban or fail Anna's session.
            stage.Services.SetNext(AccountStage.VerifyKey, late with { After = moment.Task });
            stage.Begin();
            var ben = stage.Switch("ben");
            var key = ben.GetAccesskey();
            moment.SetResult();
            Assert.Equal(ben.GetUserId(), stage.Result());
            // Ben must keep the same session object with the same key, and Anna's 910 must not
            // mark it as expired.
            Assert.Equal((ben, key, false), (AccountStage.Session, ben.GetAccesskey(), ben.IsSessionExpired()));
            // The next round needs Anna's session again as the one to be renewed.
            stage.Switch("anna");
        }
    }

    /// <summary>The device was still logging in when the player chose another account.</summary>
    [Theory]
    [InlineData(AccountStage.CheckDevice)]
    [InlineData(AccountStage.LoginDevice)]
    public void ALateLoginDoesntTakeThePlayerBack(string slow)
    {
        var moment = new TaskCompletionSource();
        AccountStage.ForgetSession();
        var token = new { type = "guest", lifecycle = 1000, key = "" };
        // One answer serves both cases: it has the ids that the check reads and the key and token
        // data that the login reads.
        var late = ServiceAnswer.Data(new { user_id = Guest, device_id = "", guest_id = "", access_token = "late", token_info = token });
        stage.Services.SetNext(slow, late with { After = moment.Task });
        stage.Begin();
        var ben = stage.Switch("ben");
        moment.SetResult();
        Assert.Equal(ben.GetUserId(), stage.Result());
        Assert.Equal(ben, AccountStage.Session);
    }

    [Fact]
    public void TokensAndBindingsStayWithTheirPlayer()
    {
        var moment = new TaskCompletionSource();
        AccountStage.Module.SetSupportedLoginTypes([ORNLoginType.GooglePlus]);
        // An expired token forces the request whose answer is then held back.
        AccountStage.Session.SetSSOTokenExpirationTime(0);
        stage.Services.SetNext(AccountStage.SsoToken, ServiceAnswer.Data(new { sso_token = "late", expires_at = long.MaxValue / 2 }) with { After = moment.Task });
        stage.Services.SetNext(AccountStage.Bindings, ServiceAnswer.Data(new[] { new { type = "googleplus", key = "anna", label = "anna" } }) with { After = moment.Task });
        var answers = new List<string?>();
        AccountStage.Session.RequestSSOTokenForWeb("test", (error, token) => answers.Add(token));
        AccountStage.Module.Guideline.LoadUser((error, _) => answers.Add(error.GetCode()));
        var ben = stage.Switch("ben");
        var token = ben.GetSSOToken();
        moment.SetResult();
        stage.Kernel.Stage.Until(() => answers.Count == 2);
        // The answers may come in either order, hence the sorting. Both callers are still
        // answered, Anna's token included; only storing the results for Ben is forbidden.
        Assert.Equal(["0", "late"], answers.Order());
        Assert.Equal((token, 0), (ben.GetSSOToken(), AccountStage.Module.DataCenter.BindingProfiles.Count));

        answers.Clear();
        // A new load must ask for Ben's bindings and not reuse the late ones of Anna.
        AccountStage.Module.Guideline.LoadUser((error, user) => answers.Add(Assert.Single(user.GetBindingProfiles()!).GetKey()));
        stage.Kernel.Stage.Until(() => answers.Count > 0);
        Assert.Equal("ben", answers[0]);
    }

    /// <summary>Whoever is already logging in must not be sent to log in.</summary>
    [Fact]
    public void TheEndOfASessionIsToldOnce()
    {
        AccountStage.Module.SessionManager.SetSessionToExpire();
        Assert.Equal("110101 ended:110101:70002", stage.Start());
        // Provokes a refusal that means the end of a session: the stored token is made to expire,
        // so that the queued 910 is really met, and the call returns when the caller has been
        // answered.
        void AskForAToken()
        {
            stage.Services.SetNext(AccountStage.SsoToken, ServiceAnswer.Refusal(910, "No"));
            AccountStage.Session.SetSSOTokenExpirationTime(0);
            var hasEnded = false;
            AccountStage.Session.RequestSSOTokenForWeb("test", (_, _) => hasEnded = true);
            stage.Kernel.Stage.Until(() => hasEnded);
        }
        AskForAToken();
        // The start has already told the game about this end, so the refused token request adds
        // nothing.
        Assert.Empty(stage.Heard);
        var ben = stage.Switch("ben").GetUserId();
        AskForAToken();
        AskForAToken();
        // Ben's session is a new one, so its end is told, but only for the first of the two
        // refusals.
        Assert.Equal([$"ended:110102:{ben}"], stage.Heard);
    }

    [Fact]
    public void APlayerWhoseKeyIsLostIsAskedToLogInAgain()
    {
        // The VITAL files hold the secrets, so overwriting them loses the key while the other
        // stored values remain.
        foreach (var file in Directory.GetFiles(ORNSDKContext.DataPath, "VITAL*"))
            File.WriteAllText(file, "damaged");
        Assert.Equal("110101 ended:110101:70002", stage.Start());
        // The second start must say the same: reporting the end must not clear the traces of Anna
        // and let the device's guest in.
        Assert.Equal("110101 ended:110101:70002", stage.Start());
        Assert.Equal(2, stage.Services.Members.Count);
    }

    /// <summary>Everything but the keys is gone, or is that of the guest who played before.</summary>
    [Theory]
    [InlineData(true, "110101 ended:110101:70002")]
    [InlineData(false, Anna)]
    public void DamagedValuesDontLeadAPlayerToTheDevicesAccount(bool areGone, string heard)
    {
        if (areGone)
            Preferences.DeleteAll();
        else
        {
            // Only the id and the login type are changed to the guest's, as if they were left over
            // from him.
            Preferences.SetString("orn.sdk.account.ornid", Guest);
            Preferences.SetString("orn.sdk.account.login.type", "guest");
        }
        Assert.Equal(heard, stage.Start());
        // Both must have been read from somewhere other than these preferences, which are empty in
        // one case and name the guest in the other.
        Assert.Equal((Anna, ORNLoginType.GooglePlus), (AccountStage.Session.GetUserId(), AccountStage.Session.GetLoginType()));
    }

    /// <summary>Stored values are appended to their file one by one, and the secrets are written after them.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void KilledAtAnyMomentOfStoringAnotherLoginOneOfBothPlayersIsThere(bool isBackToGuest)
    {
        var values = stage.Kernel.Stage.DataFolder + "/preferences";
        byte[] ReadValues()
        {
            // The preferences still have this file open, so the reader must allow others to write
            // to it and delete it.
            using var file = new FileStream(values, FileMode.Open, FileAccess.Read, FileShare.ReadWrite | FileShare.Delete);
            var bytes = new byte[file.Length];
            file.ReadExactly(bytes);
            return bytes;
        }
        static Dictionary<string, string> ReadSecrets() => Directory.GetFiles(ORNSDKContext.DataPath, "VITAL*").ToDictionary(path => path, File.ReadAllText);

        // The constructor leaves Anna logged in. To test the change to her, the guest must log in
        // first, so that his values and secrets are the starting point.
        if (!isBackToGuest)
            LogInAsGuest();
        (var start, var secrets) = (ReadValues().Length, ReadSecrets());
        if (isBackToGuest)
            LogInAsGuest();
        else
            stage.Switch("anna");
        (var all, var newSecrets) = (ReadValues(), ReadSecrets());
        var outcomes = new SortedSet<string>();
        // Each round keeps the values up to one point of the second login. Steps of nine bytes
        // also cut in the middle of entries, not just between them.
        for (var cut = start; cut <= all.Length; cut += 9)
        {
            stage.Kernel.Kungfu.Uninitialize();
            // The preferences must let go of the file before it is replaced, and the next start
            // must read it from the disk instead of memory.
            typeof(Preferences).GetMethod("Close", BindingFlags.NonPublic | BindingFlags.Static)!.Invoke(null, null);
            File.WriteAllBytes(values, all[..cut]);
            // The secrets are those from before the login, because a program killed while writing
            // its values has not reached them yet.
            foreach ((var path, var text) in secrets)
                File.WriteAllText(path, text);
            outcomes.Add(stage.Start());
            // Otherwise he would be led to the other account once his key has expired.
            Assert.Equal(AccountStage.Session.GetUserId() == Guest ? ORNLoginType.Guest : ORNLoginType.GooglePlus, AccountStage.Session.GetLoginType());
        }
        // Back to the guest, Anna stays the player at every cut. In the other direction both
        // outcomes must occur: the guest while too little of Anna's login is stored, and then
        // Anna, asked to log in again because her key is missing.
        Assert.Equal(isBackToGuest ? [Anna] : [Guest, "110101 ended:110101:70002"], outcomes);
        Assert.Equal(2, stage.Services.Members.Count);

        void LogInAsGuest()
        {
            var done = false;
            // Logs in by the device directly, since a start would go on with Anna's session. An
            // error leaves done false, so the wait doesn't take it for a login.
            new DeviceLoginTask(ScenarioOnBanned.Switching).Login((error, _) => done = error.IsNone());
            stage.Kernel.Stage.Until(() => done);
        }
    }
}
