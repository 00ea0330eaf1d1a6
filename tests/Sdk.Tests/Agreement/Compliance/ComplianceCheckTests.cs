/*
 * Runs whole compliance checks against a simulated service and compares the words that the stage's
 * listener writes down with those expected. Each test builds a ComplianceStage, which starts the
 * SDK with a player logged in; then it spoils, delays or changes what the service will say and
 * calls Check, which turns frames until an answer is heard. The SDK's modules are reached through
 * a shared instance, so the stage has to be disposed before another one starts.
 */
using System;
using System.IO;
using System.Linq;
using System.Threading.Tasks;
using Brimhold.Realm.Services;
using Brimhold.Sdk.Agreement;
using Brimhold.Sdk.Tests.Account;
using ORN.Core;
using ORN.Framework;
using Xunit;

namespace Brimhold.Sdk.Tests.Agreement.Compliance;

/// <summary>Each check has one answer, about the player who is there when it comes, and a failure lets no minor pass for an adult.</summary>
public sealed class ComplianceCheckTests
{
    private static ORNRealNameVerification RealNames => ModulesManager.ShareInstance().GetRealNameVerification();

    [Theory]
    [InlineData(KnownAge.None, "postponing", "guest")]
    [InlineData(KnownAge.Guest, "guest", "guest")]
    [InlineData(KnownAge.Verifying, "verifying", "verifying")]
    [InlineData(KnownAge.Minor, "minor", "minor")]
    [InlineData(KnownAge.Adult, "adult", "adult")]
    public void APlayersAgeDecidesHowHeIsLetIn(KnownAge age, string expected, string withoutRules)
    {
        using var stage = new ComplianceStage(age);
        // Three checks in a row: the first gets no rules, the second loads them, the third fails
        // to load them and falls back on those kept from the second. KnownAge.None shows the
        // difference: "guest", then "postponing", then "postponing, old rules".
        stage.BreakRules();
        Assert.Equal(withoutRules, stage.Check());
        // These restrictions come from the check without rules, so 50 and 0:00 are what a minor is
        // bound by when the publisher's rules can't be had.
        if (age == KnownAge.Minor)
            Assert.Equal((50, "0:00"), (stage.Restrictions!.PurchaseRestriction!.Single, stage.Restrictions.TimeRestriction!.End));
        Assert.Equal(expected, stage.Check());
        Assert.DoesNotContain('<', stage.Restrictions?.AdvanceNotice ?? "");
        stage.BreakRules();
        Assert.Equal(expected + ", old rules", stage.Check());
    }

    [Fact]
    public void WhereTheLawDoesntHoldNobodyIsAsked()
    {
        using var stage = new ComplianceStage(KnownAge.Minor);
        ComplianceStage.Module.MainlandChinaGameId = "another";
        // Goes to the module directly and turns no frames: where the game isn't the one the law
        // holds for, the answer comes within the call.
        ComplianceStage.Module.Check(stage);
        Assert.Equal(["postponing"], stage.Heard);
        ComplianceStage.Module.MainlandChinaGameId = "";
        Assert.Throws<InvalidOperationException>(() => ComplianceStage.Module.Check(stage));
    }

    [Fact]
    public void WhoeverLogsInDuringACheckIsCheckedHimself()
    {
        using var stage = new ComplianceStage(KnownAge.Adult);
        var question = new TaskCompletionSource();
        // The first player's answer says adult, but it is held back until the question is set
        // free, by which time ann is logged in and the service knows a minor. Only "minor" may be
        // heard: an "adult" would let ann in on another's answer.
        stage.Account.Services.SetNext(ComplianceStage.State, ServiceAnswer.Data(new { state = 1, is_adult = 1 }) with { After = question.Task });
        stage.Service.Age = new(KnownAge.Minor);
        Assert.Equal("minor", stage.Check(() =>
        {
            stage.Account.Switch("ann");
            question.SetResult();
        }));
        // A minor has proved his name too, so the state is Authorized. It belongs to ann alone,
        // and with bob it has to be Unknown again.
        Assert.Equal(ORNRealNameVerificationState.Authorized, RealNames.GetRealNameVerificationState());
        stage.Account.Switch("bob");
        Assert.Equal(ORNRealNameVerificationState.Unknown, RealNames.GetRealNameVerificationState());
    }

    /// <summary>Whoever has asked is gone, and the next game asks for itself.</summary>
    [Fact]
    public void ACheckEndsWithTheSdk()
    {
        using var stage = new ComplianceStage(KnownAge.Adult);
        ComplianceStage.Module.Check(stage);
        // The check is still on its way here. A hundred frames after the restart its listener must
        // have heard nothing, while a new check gets its answer.
        stage.Account.Kernel.Kungfu.Uninitialize();
        stage.Account.Start();
        ComplianceStage.Module.MainlandChinaGameId = SampleGame.Id;
        stage.Account.Kernel.Stage.Frame(100);
        Assert.Empty(stage.Heard);
        Assert.Equal("adult", stage.Check());
    }

    /// <summary>Only a fresh answer knows whether a minor may play today, and one who has just proved his age is no longer bound by the old one.</summary>
    [Fact]
    public void KeptAnswersCountOnlyWhereNothingCanHaveChanged()
    {
        using var stage = new ComplianceStage(KnownAge.Minor);
        Assert.Equal("minor", stage.Check());
        stage.Service.Age = new(KnownAge.Adult);
        // A minor's answer is asked for anew, so the change to adult is seen at once. An adult's
        // is kept: the service says guest next, and the check still says adult.
        Assert.Equal("adult", stage.Check());
        stage.Service.Age = new(KnownAge.Guest);
        Assert.Equal("adult", stage.Check());

        new RealNameVerificationInternal(SampleGame.Id, AccountStage.Session.GetUserId(), AccountStage.Session.GetAccesskey()).Invalidate();
        // From here on questions about the state fail, yet the answer has to stay "adult", without
        // the "old answer" that the stage would add if the listener were told of a fallback.
        stage.BreakState();
        Assert.Equal("adult", stage.Check());
        // Looks through what lies on the disk after these checks: no file may hold the field with
        // the identity number.
        Assert.DoesNotContain(Directory.EnumerateFiles(ORNSDKContext.DataPath, "*", SearchOption.AllDirectories).Select(File.ReadAllText), text => text.Contains("idcard"));
    }

    [Fact]
    public void AFailedQuestionIsReportedWithoutWhoThePlayerIs()
    {
        using var stage = new ComplianceStage(KnownAge.Guest);
        // The same personal data comes once with a refusal and once with status 200, so neither
        // way of reading an answer may carry it into a report.
        const string person = """{"error":{"code":5},"data":{"name":"do-not-tell","idcard":"do-not-tell","pi":"do-not-tell"}}""";
        stage.Account.Services.SetNext(ComplianceStage.State, new ServiceAnswer(401, person), ServiceAnswer.OfStatus(500), new ServiceAnswer(200, person));
        stage.Check();
        stage.BreakState();
        stage.Check();
        // Two checks have run, but just one report of this kind may exist, with the token in its
        // address masked.
        var report = Assert.Single(stage.Events, report => report.Contains("realname_verification.precheck"));
        Assert.Contains("get_state?sso_token=******", report);
        Assert.DoesNotContain(stage.Events, text => text.Contains("do-not-tell"));
        Assert.DoesNotContain("小溪", new ORNRealNameVerificationResult { Name = "石小溪", IDCard = "1", PI = "2" }.ToString());
    }
}
