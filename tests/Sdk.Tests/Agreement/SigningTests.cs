/*
 * Follows a signature from the panel through the local store to the service, across restarts,
 * logins, refusals and changes of player. A test signs before or after a login, then uploads, and
 * compares three views: whether the next Start still returns something to sign, what Check says of
 * the choices, and what the service has stored for the user. Writing an earlier session back into
 * the session store makes that player the current one again. SignedBefore shifts the time of the
 * last answer, so that the service is asked again.
 */
using System;
using System.Threading.Tasks;
using Brimhold.Realm.Services;
using Brimhold.Sdk.Agreement;
using Brimhold.Sdk.Tests.Account;
using ORN.Core.Components;
using ORN.Core.Components.Session;
using ORN.Foundation.Helpers;
using Xunit;

namespace Brimhold.Sdk.Tests.Agreement;

/// <summary>Nobody is asked twice for what he has signed, and what never reached the service doesn't count as signed.</summary>
public sealed class SigningTests : IDisposable
{
    private readonly AgreementStage stage = new();

    public void Dispose() => stage.Dispose();

    [Theory]
    [InlineData(RealmRegion.Other, 1)]
    [InlineData(RealmRegion.Korea, 2)]
    [InlineData(RealmRegion.Europe, 3)]
    public void WhatWasSignedBeforeTheLoginReachesTheServiceAndIsNeverAskedAgain(RealmRegion region, int type)
    {
        stage.Service.Region = region;
        // Start gives the status of a player who still has to sign, and null if there is nothing
        // to ask him.
        var status = stage.Start()!;
        Assert.Equal(type, status.Type);
        var file = status.PrepareFileToBeSigned(null)!;
        switch (type)
        {
            case 1: AgreementStage.Module.Presigned(file); break;
            case 2: AgreementStage.Module.PresignedKRSpecialConditions(file, 2); break;
            default: AgreementStage.Module.PresignedEUSpecialConditions(file, ["hold"], ["heralds"]); break;
        }
        // The program is killed before the login.
        Assert.Null(stage.Start());
        // The signature was made without a user, so it has to be assigned to the one who now logs
        // in.
        Assert.Equal("0", stage.LogInAndUpload());
        var user = AccountStage.Session.GetUserId();
        Assert.Equal("""[{"id":1,"version":"1.0","innerVersion":1},{"id":2,"version":"1.0","innerVersion":1}]""", stage.Service.GetPolicies(user));
        // Only the European form carries choices: what was agreed to arrives as 1, what was
        // declined as 0.
        Assert.Equal(type == 3 ? """{"hold":1,"heralds":0}""" : "", stage.Service.GetChoices(user));
        Assert.Null(stage.Start());
        // Two days are more than the one day for which an answer counts, so now the service itself
        // has to confirm that nothing is left to sign.
        AgreementStage.SignedBefore(2);
        Assert.Null(stage.Start());
        Assert.Equal(ORNAgreementSigningStatusValue.ShouldRenewButPostponed, stage.Check().Status!.Value);
        Assert.NotEmpty(AgreementStage.Module.GetAgreementsEntranceInSettingButtonText()!);
    }

    [Fact]
    public void ASignatureThatCouldNotBeSentWaitsForTheNextLogin()
    {
        Sign();
        // The service refuses the upload once, which the client reports as 320204. The signature
        // stays on the device: the player isn't asked again, and the next login sends it.
        stage.Account.Services.SetNext(AgreementStage.SubmitPath, ServiceAnswer.Refusal(7, "No"));
        Assert.Equal("320204", stage.LogInAndUpload());
        var user = AccountStage.Session.GetUserId();
        Assert.Empty(stage.Service.GetPolicies(user));
        Assert.Null(stage.Start());
        Assert.Equal("0", stage.LogInAndUpload());
        Assert.NotEmpty(stage.Service.GetPolicies(user));
    }

    [Fact]
    public void AWaitingSignatureThatAnotherPlayerHasReplacedIsAskedForAgain()
    {
        Sign();
        stage.Account.Services.SetNext(AgreementStage.SubmitPath, ServiceAnswer.Refusal(7, "No"));
        stage.LogInAndUpload();
        var first = AccountStage.Session;
        stage.Account.Switch("ysolde");
        // The device keeps one waiting signature, so this one replaces the first player's, which
        // never reached the service.
        Sign();
        new SessionLocalStorage().Write(first);
        // He has to be asked again, and an upload without a new signature must succeed without
        // sending the other player's in his name.
        Assert.NotNull(stage.Start());
        Assert.Equal("0", stage.LogInAndUpload());
        Assert.Empty(stage.Service.GetPolicies(first.GetUserId()));
    }

    /// <summary>He may close the game at the panel, as often as he likes.</summary>
    [Fact]
    public void WhoseSignatureWasLostIsAskedUntilHeSigns()
    {
        stage.Service.Region = RealmRegion.Europe;
        SignEurope("hold");
        stage.Account.Services.SetNext(AgreementStage.SubmitPath, ServiceAnswer.Refusal(7, "No"));
        stage.LogInAndUpload();
        var first = AccountStage.Session;
        stage.Account.Switch("ysolde");
        SignEurope("heralds");
        Assert.Equal("0", stage.Upload());
        new SessionLocalStorage().Write(first);
        // Started twice without signing: having been asked must not count as an answer, or the
        // second start would return null.
        Assert.NotNull(stage.Start());
        Assert.NotNull(stage.Start());
        Assert.Equal("0", stage.LogInAndUpload());
        Assert.Empty(stage.Service.GetPolicies(first.GetUserId()));
        SignEurope("statistics");
        Assert.Equal("0", stage.Upload());
        // Only what he chose last may arrive. "hold" was lost with his first signature, and
        // "heralds" is the other player's.
        Assert.Equal("""{"statistics":1}""", stage.Service.GetChoices(first.GetUserId()));
    }

    [Fact]
    public void WhatWasChosenBeforeTheLoginCountsAlsoWhenTheProgramIsKilledBetweenLoginAndUpload()
    {
        stage.Service.Region = RealmRegion.Europe;
        SignEurope("hold");
        // Logs in but uploads nothing, and the next line starts the SDK anew. The choice made
        // before the login has to survive both, and then the upload too.
        stage.Account.Start();
        stage.Account.Kernel.Initialize();
        Assert.Equal(["hold"], stage.Check().Agrees);
        Assert.Equal("0", stage.Upload());
        Assert.Equal(["hold"], stage.Check().Agrees);
    }

    /// <summary>
    /// With an answer the first player gets back his own "hold" from the service. Without one there
    /// are only the choices on the device, which are by now another's, so he gets none.
    /// </summary>
    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void WhatAnotherHasChosenSinceCountsForNobodyElse(bool isAnswered)
    {
        stage.Service.Region = RealmRegion.Europe;
        SignEurope("hold");
        stage.LogInAndUpload();
        var first = AccountStage.Session;
        stage.Account.Switch("ysolde");
        SignEurope("heralds");
        Assert.Equal("0", stage.Upload());
        new SessionLocalStorage().Write(first);
        stage.Account.Kernel.Initialize();
        if (!isAnswered)
            stage.Account.Services.SetNext(AgreementStage.CheckPath, ServiceAnswer.Refusal(7, "No"));
        (_, _, var agrees, var disagrees) = stage.Check();
        Assert.Equal(isAnswered ? ["hold"] : [], agrees);
        Assert.Equal([], disagrees);
    }

    [Fact]
    public void WhoWithdrawsWhileHisSignatureStillWaitsHasNotAgreed()
    {
        Sign();
        stage.Account.Services.SetNext(AgreementStage.SubmitPath, ServiceAnswer.Refusal(7, "No"));
        Assert.Equal("320204", stage.LogInAndUpload());
        // Withdrawing has to remove the waiting signature as well; otherwise the next login would
        // send an agreement that he has taken back.
        Assert.Equal("0", stage.End(done => AgreementStage.Module.Termination().Terminate(error => done(error))));
        Assert.NotNull(stage.Start());
        Assert.Equal("0", stage.LogInAndUpload());
        Assert.Empty(stage.Service.GetPolicies(AccountStage.Session.GetUserId()));
    }

    [Fact]
    public void ChoicesCountForNobodyElseAndNoLongerOnceTheyAreWithdrawn()
    {
        stage.Service.Region = RealmRegion.Europe;
        AgreementStage.Module.PresignedEUSpecialConditions(stage.Start()!.PrepareFileToBeSigned(null), ["hold", "heralds"], ["statistics"]);
        Assert.Equal("0", stage.LogInAndUpload());
        var first = AccountStage.Session;
        stage.Account.Switch("ysolde");
        Assert.NotNull(stage.Start());
        // The first player's choices lie on the same device, but they must not be shown as those
        // of the new one.
        Assert.Equal([], stage.Check().Agrees);

        new SessionLocalStorage().Write(first);
        // Makes the answer too old, so that his choices have to come back from the service, where
        // they were uploaded.
        AgreementStage.SignedBefore(2);
        Assert.Null(stage.Start());
        AgreementStage.SignedBefore(2);
        Assert.Equal(["hold", "heralds"], stage.Check().Agrees);
        Assert.Equal("0", stage.End(done => AgreementStage.Module.Termination().Terminate(error => done(error))));
        // The service doesn't answer, so what Check returns is what the device has kept after the
        // withdrawal.
        stage.Account.Services.SetNext(AgreementStage.CheckPath, ServiceAnswer.Refusal(7, "No"));
        (_, _, var agrees, var disagrees) = stage.Check();
        Assert.Equal([], agrees);
        // What he had declined stays in front, and what he withdrew follows in the order in which
        // he had agreed to it.
        Assert.Equal(["statistics", "hold", "heralds"], disagrees);
    }

    [Fact]
    public void WhoChoosesAnewIsNotBoundByWhatAnOldVersionHasKept()
    {
        stage.Service.Region = RealmRegion.Europe;
        // Puts lists where an older version kept them, names joined by commas. The new choice
        // turns them all around, so a list that is merely added to would leave a name on both
        // sides.
        Keep("agree", "hold,heralds");
        Keep("disagree", "statistics");
        AgreementStage.Module.PresignedEUSpecialConditions(stage.Start()!.PrepareFileToBeSigned(null), [], ["hold", "heralds", "statistics"]);
        Assert.Equal([], stage.Check().Agrees);
        // The same in the other direction: now everything is agreed to, and nothing may remain
        // declined.
        AgreementStage.Module.PresignedEUSpecialConditions(new(), ["hold", "heralds", "statistics"], []);
        Assert.Equal([], stage.Check().Disagrees);

        // The key goes through ConversionKey, as the store would otherwise not find the list under
        // the name it looks for.
        static void Keep(string list, string names) => LocalStorage.WriteString(LocalStorage.ConversionKey($"orn.sdk.agreementsigning.cmp.{list}.items"), names);
    }

    [Fact]
    public void ChoicesChangedInTheSettingsDoNotKeepNewAgreementsAway()
    {
        stage.Service.Region = RealmRegion.None;
        stage.LogInAndUpload();
        // Choices without any signature, in a region that asks for none. Once the region does, the
        // panel has to come all the same, and the choices have to be kept.
        Assert.Equal("0", stage.End(done => AgreementStage.Module.UpdateUserConsent(["statistics"], ["heralds"], error => done(error))));
        Assert.Equal("0", stage.Upload());
        stage.Service.Region = RealmRegion.Europe;
        Assert.NotNull(stage.Start());
        (_, _, var agrees, var disagrees) = stage.Check();
        Assert.Equal(["statistics"], agrees);
        Assert.Equal(["heralds"], disagrees);
    }

    /// <summary>
    /// Just under a day the kept answer still counts, just over it doesn't. With -400 the last
    /// answer lies in the future; by its age alone it would count for 400 days, so it has to be
    /// asked for again.
    /// </summary>
    [Theory]
    [InlineData(0.9, false)]
    [InlineData(1.1, true)]
    [InlineData(-400, true)]
    public void TheServiceIsAskedOnceADayAlsoAfterAClockThatWasWrong(double days, bool isAsked)
    {
        stage.Service.Region = RealmRegion.None;
        Assert.Null(stage.Start());
        // Now there is something to sign, but only who asks the service learns of it, so a status
        // from Start proves that it was asked.
        stage.Service.Region = RealmRegion.Other;
        AgreementStage.SignedBefore(days);
        Assert.Equal(isAsked, stage.Start() != null);
    }

    [Fact]
    public void AnAnswerThatComesAfterAnotherPlayerHasLoggedInIsNotTakenForHis()
    {
        stage.LogInAndUpload();
        AgreementStage.SignedBefore(2);
        var late = new TaskCompletionSource();
        stage.Account.Services.SetNext(AgreementStage.CheckPath,
            ServiceAnswer.Data(new { popUp = 0, userRegion = "EU", consentedData = new { statistics = 1 } }) with { After = late.Task });
        var isAnswered = false;
        AgreementStage.Module.CheckAgreementsPendingSigning(null, (_, _, _, _) => isAnswered = true);
        stage.Account.Switch("ysolde");
        late.SetResult();
        // The one who asked is still called back, although the answer is no longer of use for the
        // current player.
        stage.Account.Kernel.Stage.Until(() => isAnswered);
        (_, var status, _, _) = stage.Check();
        Assert.Equal((ORNAgreementSigningStatusValue.ShouldRenew, "OTHER", null), (status!.Value, status.UserRegion, status.CacheConsents));
        // The late answer must not leave the first player's choices on the device either, where a
        // later check would find them.
        Assert.False(new AgreementSigningStateRecord().HasCMPAgreeItems());
    }

    [Fact]
    public void WithoutAnAnswerANewPlayerGetsOnAndIsAskedAtTheNextStart()
    {
        stage.Account.Services.SetNext(AgreementStage.CheckPath, ServiceAnswer.Data(null));
        stage.Account.Kernel.Initialize();
        (var error, var status, _, _) = stage.Check();
        // An answer without data is a failure, with code 320103 and no status. It must not be kept
        // as "nothing to sign": the next start has to ask.
        Assert.Equal(("320103", null), (error.GetCode(), status));
        Assert.NotNull(stage.Start());
    }

    [Fact]
    public void ThePanelsGetAListOfTheirOwn()
    {
        stage.Account.Kernel.Initialize();
        var configured = ComponentManager.DataCenterCmpt().Configuration.Family!.Module.AgreementSigningProfile.AgreementSigningDPS.DPS!;
        configured.Add("statistics");
        // Clears the list that the check gave out. If it were the configured one, the service's
        // defaults would be gone for later panels.
        stage.Check().Agrees!.Clear();
        Assert.Equal(["statistics"], configured);
    }

    /// <summary>
    /// Needs a start that has something to sign; otherwise Start returns null and the test breaks
    /// off here. So it also proves that the player is asked.
    /// </summary>
    private void SignEurope(string service) => AgreementStage.Module.PresignedEUSpecialConditions(stage.Start()!.PrepareFileToBeSigned(null), [service], []);

    /// <summary>
    /// Signs the plain form without choices, and like SignEurope starts the SDK anew before it
    /// does.
    /// </summary>
    private void Sign() => AgreementStage.Module.Presigned(stage.Start()!.PrepareFileToBeSigned(null));
}
