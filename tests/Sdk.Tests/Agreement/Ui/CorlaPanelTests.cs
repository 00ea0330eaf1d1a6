using System.Linq;
using System.Threading.Tasks;
using Brimhold.Engine;
using Brimhold.Realm.Services;
using Brimhold.Sdk.Agreement;
using ORN.Core.UI;
using Xunit;

namespace Brimhold.Sdk.Tests.Agreement.Ui;

/// <summary>Whoever stands before a panel that counts signs or leaves the game, and he signs what he has chosen.</summary>
public sealed class CorlaPanelTests
{
    private const string Europe = "AgreementSigningDialogEurope.", Korea = "AgreementSigningDialogKorea.", Bottom = Europe + "Action.Bottom.Action";

    [Theory]
    [InlineData(RealmRegion.Other, "AgreementSigning.Signing.Sign", "AgreementSigning.Signing.Close", "signed 0 + -")]
    [InlineData(RealmRegion.Europe, Europe + "Action.Top.Right.Action", Europe + "Action.Top.Left.Action", "signed 0 +hold+GOOGLE_ANALYTICS_SDK+APPSFLYER_SDK -")]
    public void APanelStaysUntilItIsSignedOnce(RealmRegion region, string sign, string refuse, string expected)
    {
        using var stage = new AgreementPanelStage(region);
        stage.Check();
        Assert.Equal("shown", stage.Take());
        var panel = GameObject.FindAll<CorlaAgreementPanel>().Single();
        Assert.False(panel.CanClose());
        stage.TouchOnce(refuse);
        Assert.Equal("", stage.Take());
        Assert.Equal(0, EngineHost.Current!.ExitCode);

        // He starts the game again.
        stage.Check();
        Assert.Equal("shown", stage.Take());
        stage.Touch(sign);
        stage.Touch(sign);
        stage.Touch(refuse);
        stage.Seconds(0.4f);
        Assert.Equal(expected, stage.Take());
        Assert.False(panel.GameObject.ActiveInHierarchy);
        stage.Check();
        Assert.Equal("past", stage.Take());
    }

    [Fact]
    public void WhoChoosesTicksWhatIsRequired()
    {
        using var stage = new AgreementPanelStage(RealmRegion.Europe);
        stage.Check();
        stage.Take();
        stage.TouchOnce(Bottom);
        stage.TouchOnce(Bottom);
        Assert.Equal("", stage.Take());
        var boxes = AgreementPanelStage.All<Toggle>(Europe + "PolicyCheckbox");
        Assert.Equal([false, false, false], boxes.Select(box => box.IsOn));
        var text = boxes[0].Transform.Parent!.GetComponentInChildren<ORNHyperlinkText>()!;
        Assert.Equal(["terms", "privacy"], text.Links.Select(link => link.name.Split('/')[^1]));
        text.onHrefClick.Raise(text.Links[0].name);
        stage.FollowLink(null);
        stage.TouchOnce("ORNCommonBrower.Panel.Close");
        stage.Touch(boxes[2].GameObject);
        stage.Touch(boxes[0].GameObject);
        stage.Touch(boxes[2].GameObject);
        stage.TouchOnce(Bottom);
        Assert.Equal("signed 0 +hold -GOOGLE_ANALYTICS_SDK-APPSFLYER_SDK", stage.Take());
    }

    [Fact]
    public void ARequiredBoxThatBelongsToNoServiceCanBeTicked()
    {
        using var stage = new AgreementPanelStage(RealmRegion.Europe);
        var model = new EuropeAgreementInformingNonSettingModel { Options = [new ORNAgreementSigningOption { required = 1 }] };
        new CorlaAgreementViewFactory(stage).AgreementsInformingEuropeView(model)!.ShowUIPanel();
        stage.Seconds(0.4f);
        stage.TouchOnce(Bottom);
        var sign = AgreementPanelStage.All<Button>(Bottom).Single();
        Assert.False(sign.Interactable);
        stage.Touch(AgreementPanelStage.All<Toggle>(Europe + "PolicyCheckbox").Single().GameObject);
        Assert.True(sign.Interactable);
    }

    [Fact]
    public void AChildSignsOnceItsGuardianHasAgreed()
    {
        using var stage = new AgreementPanelStage(RealmRegion.Korea);
        stage.Check();
        Assert.Equal("shown", stage.Take());
        var child = AgreementPanelStage.All<Toggle>(Korea + "Childhood.Select").Single();
        var above = AgreementPanelStage.All<Toggle>(Korea + "AboveAdolescence.Select").Single();
        var sign = AgreementPanelStage.All<Button>(Korea + "Agree.Action").Single();
        stage.Touch(above.GameObject);
        stage.Touch(Korea + "All.PolicyCheckbox");
        Assert.True(sign.Interactable);

        stage.Touch(child.GameObject);
        Assert.False(child.IsOn);
        stage.Picture("guardian");
        stage.FollowLink("guardian/agreed");
        stage.Agreements.Account.Services.SetNext("/ums/policy/get_guardian_verification_state", ServiceAnswer.Data(new { childhood = new { status = 1 } }));
        stage.TouchOnce("ORNCommonBrower.Panel.Close");
        stage.AwaitRest();
        stage.Picture("guardian-closed");
        stage.Touch(child.GameObject);
        Assert.Equal((true, false, true), (child.IsOn, above.IsOn, sign.Interactable));
        stage.Touch(AgreementPanelStage.All<Toggle>(Korea + "PolicyCheckbox")[1].GameObject);
        Assert.False(sign.Interactable);
        stage.Touch(AgreementPanelStage.All<Toggle>(Korea + "PolicyCheckbox")[1].GameObject);
        stage.Picture("child");
        stage.TouchOnce(Korea + "Agree.Action");
        Assert.Equal("signed 0 + -", stage.Take());
        Assert.Equal(1, new AgreementSigningStateRecord().GetAgreeGuardianVerificationState());
    }

    /// <summary>Each time there is one set of rows and boxes, and what wasn't saved is forgotten.</summary>
    [Fact]
    public void InTheSettingsChoicesAreSavedOrLeftAsTheyWere()
    {
        using var stage = new AgreementPanelStage(RealmRegion.Europe, isLoggedIn: true);
        stage.Check();
        stage.TouchOnce(Europe + "Action.Top.Right.Action");
        stage.Take();
        bool[] expected = [true, true, true];
        foreach (var way in new[] { "Close", "Action.Top.Left.Action", "Close" })
        {
            AgreementPanelStage.Ui.ShowAssignedAgreements(stage);
            stage.Await();
            Assert.Equal("shown", stage.Take());
            stage.Picture("settings-" + way);
            Assert.Equal(2, AgreementPanelStage.All<Button>("Link").Length + AgreementPanelStage.All<Button>("Link(Clone)").Length);
            Assert.Equal(1, AgreementPanelStage.All<ScrollView>("AgreementSigningDialogEuropeRoot.Scroll").Single().PositionChanged.Count);
            var boxes = AgreementPanelStage.All<Toggle>(Europe + "PolicyCheckbox");
            Assert.Equal(expected, boxes.Select(box => box.IsOn));
            stage.Touch(boxes[1].GameObject);
            stage.TouchOnce(Europe + way);
            if (way != "Close")
            {
                stage.Await();
                expected[1] = false;
            }
            Assert.Equal(way == "Close" ? "" : "saved 0 +hold+APPSFLYER_SDK -GOOGLE_ANALYTICS_SDK", stage.Take());
            Assert.Empty(AgreementPanelStage.All<Toggle>(Europe + "PolicyCheckbox"));
        }
    }

    /// <summary>Nobody waits for a page that can't come.</summary>
    [Fact]
    public void WithoutAPageForGuardiansGrownPlayersStillSign()
    {
        using var stage = new AgreementPanelStage(RealmRegion.Korea);
        new CorlaAgreementViewFactory(stage).AgreementsInformingKoreaView(new KoreaAgreementInformingModelV2 { Status = stage.Agreements.Check().Status })!.ShowUIPanel();
        stage.Seconds(0.4f);
        stage.Touch(Korea + "Childhood.Select");
        stage.AwaitRest();
        stage.Touch(Korea + "AboveAdolescence.Select");
        Assert.True(AgreementPanelStage.All<Toggle>(Korea + "AboveAdolescence.Select").Single().IsOn);
    }

    [Fact]
    public void ChoicesThatArentSavedCanBeSavedAgain()
    {
        using var stage = new AgreementPanelStage(RealmRegion.Europe);
        new CorlaAgreementViewFactory(stage).AgreementsInformingEuropeView(new EuropeAgreementInformingSettingModel())!.ShowUIPanel();
        stage.Seconds(0.4f);
        for (var time = 0; time < 2; time++)
        {
            stage.TouchOnce(Europe + "Action.Top.Left.Action");
            stage.AwaitRest();
            stage.TouchOnce("ErrorTipDialog.OK");
        }
    }

    [Theory]
    [InlineData(false, "saved 0")]
    [InlineData(true, "")]
    public void WhatWasSavedForAnotherPlayerIsNotToldOnceSomebodyElseIsThere(bool isOther, string expected)
    {
        using var stage = new AgreementStage();
        stage.Account.Start();
        var late = new TaskCompletionSource();
        stage.Account.Services.SetNext(AgreementStage.SubmitPath, ServiceAnswer.Data(new { }) with { After = late.Task });
        var told = "";
        var model = new EuropeAgreementInformingSettingModel
        {
            Service = AgreementStage.Module,
            SignFinishedAction = (error, _, _, _) => told += "saved " + error.GetCode(),
        };
        Assert.Equal("0", stage.End(done =>
        {
            model.Save(done);
            if (isOther)
                stage.Account.Switch("ysolde");
            late.SetResult();
        }));
        Assert.Equal(expected, told);
    }

    [Fact]
    public void TheListInTheSettingsLeadsToTheAgreements()
    {
        using var stage = new AgreementPanelStage(RealmRegion.Other, isLoggedIn: true);
        stage.Check();
        stage.TouchOnce("AgreementSigning.Signing.Sign");
        stage.Take();
        for (var time = 0; time < 2; time++)
        {
            AgreementPanelStage.Ui.ShowAssignedAgreements(stage);
            stage.Await();
            Assert.Equal("shown", stage.Take());
            stage.Picture("list");
            var list = GameObject.FindAll<ORNSignedAgreementsBehaviour>().Single();
            var links = list.GetComponentsInChildren<Button>().Where(button => button.GetComponentInChildren<Text>() != null).ToArray();
            Assert.Equal(["Terms of the hold", "Privacy notice"], links.Select(link => link.GetComponentInChildren<Text>()!.text));
            stage.Touch(links[0].GameObject);
            stage.FollowLink(null);
            stage.TouchOnce("ORNCommonBrower.Panel.Close");
            Assert.True(list.CanClose());
            list.Close();
            stage.Seconds(0.4f);
            Assert.False(list.GameObject.ActiveInHierarchy);
        }
    }
}
