using System.Collections.Generic;
using System.Linq;
using System.Runtime.CompilerServices;
using Brimhold.Engine;
using Brimhold.Realm.Services;
using Brimhold.Sdk.Agreement;
using ORN.Base.Foundation.UI.Framework;
using Xunit;

namespace Brimhold.Sdk.Tests.Agreement.Ui;

/// <summary>The panels in the SDK's own look, and those for withdrawing, as developers open them.</summary>
public sealed class MarloPanelTests
{
    private const string Europe = "AgreementSigningDialogEurope.", Korea = "AgreementSigningDialogKorea.";

    [UnsafeAccessor(UnsafeAccessorKind.Field, Name = "listeners")]
    private static extern ref List<ORNSDKBehaviourLifecycleListener> Listeners(UIModuleLifecycleManager manager);

    /// <summary>In English, which comes first.</summary>
    private static void Open(string name)
    {
        new PanelWorkshop(() => GameObject.Find("Canvas")!).Show(true);
        GameObject.FindAll<Button>().First(button => button.GetComponentInChildren<Text>()?.text == name).Clicked.Raise();
    }

    /// <summary>A panel that counts takes the back key and stays; the others go with it. The container goes with its panel.</summary>
    [Theory]
    [InlineData("SDK: Sign", true, "AgreementSigning.Signing.Sign")]
    [InlineData("SDK: Choose and sign", true, Europe + "Action.Top.Right.Action")]
    [InlineData("SDK: Tell one's age and sign", true, Korea + "AboveAdolescence.Select", Korea + "All.PolicyCheckbox", Korea + "Agree.Action")]
    [InlineData("SDK: Choices in the settings", false)]
    [InlineData("SDK: Agreements", false)]
    [InlineData("SDK: Withdraw", false)]
    public void TheBackKeyClosesOnlyWhatNeedNotBeSigned(string name, bool counts, params string[] touches)
    {
        using var stage = new AgreementPanelStage(RealmRegion.Other);
        var listeners = Listeners(UIModuleLifecycleManager.Instance).Count;
        for (var time = 0; time < 2; time++)
        {
            Open(name);
            stage.Seconds(0.4f);
            Assert.True(UIStackManager.Instance.OnBackKeyPressed());
            stage.Seconds(0.4f);
            Assert.Equal(counts, !UIStackManager.Instance.IsEmpty);
            foreach (var touch in touches)
                stage.Touch(touch);
            stage.Seconds(0.4f);
            Assert.True(UIStackManager.Instance.IsEmpty);
            Assert.Empty(GameObject.FindAll<MarloAgreementSigningUIContainerBehaviour>());
            Assert.Equal(listeners, Listeners(UIModuleLifecycleManager.Instance).Count);
        }
        Assert.Equal(counts, new AgreementSigningStateRecord().IsPresigned(""));
    }

    [Theory]
    [InlineData("Withdraw")]
    [InlineData("SDK: Withdraw")]
    public void WhoWithdrawsIsAskedOnceMore(string name)
    {
        using var stage = new AgreementPanelStage(RealmRegion.Other, isLoggedIn: true);
        var user = Account.AccountStage.Session.GetUserId();
        stage.Check();
        stage.TouchOnce("AgreementSigning.Signing.Sign");
        stage.Agreements.Upload();
        Assert.NotEmpty(stage.Agreements.Service.GetPolicies(user));

        foreach (var answer in new[] { "Agree", "Disagree" })
        {
            Open(name);
            stage.Seconds(0.4f);
            stage.Touch("AgreementSigning.Signed.Disagree");
            stage.Seconds(0.4f);
            Assert.Null(GameObject.Find("AgreementSigning.Signed.Disagree"));
            stage.Touch("AgreementSigning.SignedConfirm." + answer);
            stage.Seconds(0.4f);
            stage.AwaitRest();
            Assert.Equal(answer == "Agree", stage.Agreements.Service.GetPolicies(user).Length > 0);
        }
    }
}
