/*
 * Tests the panels that stop or warn a player: which buttons they show, how they fit a window, and
 * how the controller opens and closes them. In most controller tests the class itself stands in
 * for the compliance module: Check queues a guest's answer and ShowRealNamePanel keeps the
 * callback with which the page is closed. Tests tap buttons by their text, let some time pass for
 * the panels to move, and compare the visible buttons and the list of calls. The others go through
 * the SDK's own modules and the simulated service.
 */
using System;
using System.Collections.Generic;
using System.Linq;
using Brimhold.Engine;
using Brimhold.Realm.Services;
using Brimhold.Sdk.Agreement;
using Brimhold.Sdk.Tests.Agreement.Ui;
using ORN.Base.Foundation.UI.Framework;
using ORN.Core.Components;
using ORN.Core.Error;
using ORN.Framework;
using Xunit;

namespace Brimhold.Sdk.Tests.Agreement.Compliance;

/// <summary>Nobody gets past a panel that counts, and nobody is left without one or let in twice.</summary>
public sealed class CompliancePanelTests : IDisposable, ORNCompliance
{
    private readonly AgreementPanelStage stage = new(RealmRegion.None, "zh-Hans", isLoggedIn: true);
    private readonly List<string> heard = [];
    /// <summary>
    /// Answers not yet given, oldest first, so that a test can let a check that has been overtaken
    /// answer before the newer one.
    /// </summary>
    private readonly Queue<Action> answers = [];
    /// <summary>
    /// Set when the name page is opened. Calling it closes the page, with an error if the player
    /// gave up and without one if he finished.
    /// </summary>
    private ORNVerificationPanelDelegate? closePage;
    /// <summary>
    /// While true, Check leaves its answer in the queue for the test to give; otherwise it answers
    /// before it returns.
    /// </summary>
    private bool isSlow;

    /// <summary>
    /// Goes with each guest's answer here and leads to the panel with three buttons, which is why
    /// tests count three to prove that one panel is open.
    /// </summary>
    private static readonly ORNComplianceRestrictions afterHours = ORNComplianceRestrictions.CreateDefaultGuestRestrictions();

    /// <summary>
    /// Reads the whole scene from left to right, so two panels on top of each other would give six
    /// texts and a closed one gives none.
    /// </summary>
    private static IEnumerable<string> Buttons => GameObject.FindAll<Button>().Where(button => button.GameObject.ActiveInHierarchy && button.Name.EndsWith("Btn"))
        .OrderBy(button => button.Transform.Position.x).Select(button => button.GetComponentInChildren<Text>()!.text);

    public void Dispose() => stage.Dispose();

    void ORNCompliance.Check(IORNComplianceClearListener? listener)
    {
        heard.Add("check");
        answers.Enqueue(() => listener!.OnGuest(ORNComplianceStatus.CreateDefaultStatus(new() { State = ORNRealNameVerificationState.Unauthorized }), afterHours));
        if (!isSlow)
            answers.Dequeue()();
    }

    void ORNCompliance.ShowRealNamePanel(ORNVerificationPanelDelegate? verificationPanelDelegate)
    {
        heard.Add("page");
        closePage = verificationPanelDelegate;
    }

    /// <summary>
    /// Clicks by raising the event, whatever lies on top. First throws if no active button has this
    /// text, so a tap also proves that the button is there.
    /// </summary>
    private static void Tap(string text) => GameObject.FindAll<Button>()
        .First(button => button.GameObject.ActiveInHierarchy && button.GetComponentInChildren<Text>()?.text == text).Clicked.Raise();

    [Theory]
    [InlineData("Guest at the wrong hour", "退出游戏 切换账号 实名认证", null)]
    [InlineData("Guest who needn't say his name, at the wrong hour", "退出游戏 切换账号 实名认证", null)]
    [InlineData("Guest who must say his name", "退出游戏 实名认证", null)]
    [InlineData("Guest who may say his name", "进入游戏 实名认证", "进入游戏")]
    [InlineData("Guest in the shop", "确定 实名认证", "确定")]
    [InlineData("Minor at the wrong hour", "退出游戏 切换账号", null)]
    [InlineData("Minor", "确定", "确定")]
    [InlineData("Minor in the shop", "确定", "确定")]
    public void EachPanelHasItsButtons(string name, string buttons, string? closing)
    {
        // Each panel exists twice, as the game's and, with "SDK: " before its name, as the SDK's;
        // both have to behave alike.
        foreach (var look in new[] { "", "SDK: " })
        {
            CompliancePanelWorkshop.Panels(() => GameObject.Find("Canvas")!).First(panel => panel.Name == look + name).Show();
            stage.Seconds(0.4f);
            Assert.Equal(buttons, string.Join(' ', Buttons));
            // No button of such a panel leads into the game, so it is ended by what makes it
            // pointless: the player has changed.
            if (closing == null)
                ComponentManager.NotificationCenterCmpt().PostNotificationEasy(NotificationNames.UserIdChanged, null);
            else
                Tap(closing);
            stage.Seconds(0.4f);
            Assert.Empty(Buttons);
        }
    }

    [Fact]
    public void APanelFitsTheWindowThatWasTurned()
    {
        var window = Engine.Tests.UiStage.Add<RectTransform>(GameObject.Find("Canvas")!.Transform, "Window", 0, 0, 3413, 1920);
        var container = ORNUILoader.InstantiateUIPrefab<MarloCompliancePanelContainerBehaviour>("ORNSDK/Prefabs/Compliance/ComplianceDialogYellowG")!;
        var panel = (RectTransform)container.GetCompliancePanel<ORNMarloCompliancePanelBehaviour>("panel").Transform;
        container.Transform.SetParent(window, false);
        var widths = new List<float>();
        // Turning back to 3413 has to give 1408 again. If the panel were scaled from its last size
        // and not from its own, it would stay at 960 or drift.
        foreach (var width in new[] { 3413, 1080, 3413 })
        {
            window.SizeDelta = new Vector2(width, 1920);
            stage.Seconds(0.1f);
            // Takes one step to the right in the panel's units through the world into the window's
            // units. The panel's width times that factor is the width seen in the window, whatever
            // scales lie between.
            widths.Add(panel.Rect.width * window.InverseTransformVector(panel.TransformVector(Vector3.Right)).x);
        }
        Assert.Equal([1408, 960, 1408], widths.Select(width => MathF.Round(width)));
        EngineObject.DestroyNow(container.GameObject);
    }

    /// <summary>The answer to his second check comes while the panel of the first still goes.</summary>
    [Fact]
    public void WhoDoesntFinishSeesThePanelAgain()
    {
        // The callback would write "in" when the player is let in. No round below expects it,
        // since a guest at the wrong hour stays out.
        new ORNComplianceUIController(new MarloComplianceViewFactory(), (_, _) => heard.Add("in"), this).OnCheckCompliance();
        stage.Seconds(0.4f);
        // Each round starts and ends with one open panel, so the second and third prove that the
        // panel shown again works like the first.
        for (var time = 0; time < 3; time++)
        {
            heard.Clear();
            Tap("实名认证");
            // A second tap while the page is open must not open another. The error brings him back
            // to the same panel, the third tap opens the page again, and two closings without an
            // error lead to one check: page, page, check.
            Tap("实名认证");
            closePage!(ORNError.Error("1"));
            Tap("实名认证");
            closePage!(ORNError.NoneError());
            closePage!(ORNError.NoneError());
            stage.Seconds(0.4f);
            Assert.Equal(["page", "page", "check"], heard);
            // The answer came within the call of the check, while the old panel was closing. Three
            // buttons mean that the new panel survived this and that the old one is gone.
            Assert.Equal(3, Buttons.Count());
        }
    }

    [Fact]
    public void WhoLogsInAgainDuringACheckSeesOnePanel()
    {
        isSlow = true;
        var controller = new ORNComplianceUIController(new MarloComplianceViewFactory(), (_, _) => heard.Add("in"), this);
        controller.OnCheckCompliance();
        controller.OnCheckCompliance();
        // Answers the first check, which the second has overtaken, so no panel may come of it. The
        // second answer then opens exactly one.
        answers.Dequeue()();
        stage.Seconds(0.4f);
        Assert.Empty(Buttons);
        answers.Dequeue()();
        stage.AwaitRest();
        Assert.Equal(3, Buttons.Count());
    }

    [Fact]
    public void WhoProvesHisAgeIsLetInOnce()
    {
        stage.Agreements.Account.Services.Ages.Age = new(KnownAge.Guest);
        ModulesManager.ShareInstance().GetCompliance().MainlandChinaGameId = SampleGame.Id;
        var panels = ModulesManager.ShareInstance().GetComplianceUI();
        // Writes the state along with "in", so one assertion shows both that he was let in once
        // and on what grounds.
        panels.ComplianceListener = (status, _) => heard.Add($"in {status!.RealNameVerificationResult!.State}");
        panels.CheckCompliance();
        stage.Agreements.Account.Kernel.Stage.Until(() => Buttons.Any());
        stage.Seconds(0.4f);
        Tap("实名认证");
        // Two steps on the page: the first makes him an adult at the service, the second closes
        // the page, whereupon the controller has to check again by itself.
        stage.FollowLink("is=Adult");
        stage.FollowLink("closeView");
        stage.Agreements.Account.Kernel.Stage.Until(() => heard.Count > 0);
        stage.Seconds(0.4f);
        Assert.Equal(["in Authorized"], heard);
        Assert.Empty(Buttons);
        // A panel that vanished but stayed on the stack would go unnoticed by Buttons.
        Assert.True(UIStackManager.Instance.IsEmpty);
    }

    /// <summary>
    /// Starts a check through the SDK's own modules and returns while it is under way. The SDK must
    /// be running, and a caller who needs the panel has to wait for it.
    /// </summary>
    private void CheckGuest()
    {
        stage.Agreements.Account.Services.Ages.Age = new(KnownAge.Guest);
        ModulesManager.ShareInstance().GetCompliance().MainlandChinaGameId = SampleGame.Id;
        ModulesManager.ShareInstance().GetComplianceUI().CheckCompliance();
    }

    /// <summary>Scripts may start it anew at any time.</summary>
    [Fact]
    public void WithThePlatformItsPanelsEndAndNobodyWaitsForItOrComesBackToIt()
    {
        var account = stage.Agreements.Account;
        CheckGuest();
        account.Kernel.Stage.Until(() => Buttons.Any());
        // Opens the name page over the panel. Its callback must not come once the platform has
        // ended, which the empty list at the end proves.
        ModulesManager.ShareInstance().GetRealNameVerification().ShowPanel(_ => heard.Add("back"));
        stage.FollowLink(null);
        account.Kernel.Kungfu.Uninitialize();
        stage.Seconds(1);
        Assert.Empty(Buttons);

        account.Start();
        CheckGuest();
        // This time the end comes during the question, while the loading sign is up. The sign has
        // to go, and the answer must not open a panel afterwards.
        Assert.Contains(GameObject.FindAll<ORNCommonLoadingDialog>(), sign => sign.IsActiveAndEnabled);
        account.Kernel.Kungfu.Uninitialize();
        stage.Seconds(1);
        Assert.DoesNotContain(GameObject.FindAll<ORNCommonLoadingDialog>(), sign => sign.IsActiveAndEnabled);
        Assert.Empty(Buttons);
        Assert.Empty(heard);
    }

    /// <summary>Both play the same clips.</summary>
    [Fact]
    public void TheGamesPanelAndAnErrorBesideItBothClose()
    {
        var panel = CompliancePanelWorkshop.Panels(() => GameObject.Find("Canvas")!).First(panel => panel.Name == "Minor");
        ORNErrorDialogUtils.SharedInstance().ShowErrorDialog("a", "b", "1", true);
        panel.Show();
        stage.Seconds(0.1f);
        Tap("确定");
        // The game's panel goes first and the error 0.4 seconds later, so one closing must not
        // stop or finish the other's.
        stage.Seconds(0.4f);
        stage.Touch("ErrorTipDialog.OK");
        stage.Seconds(0.6f);
        Assert.Empty(Buttons);
        Assert.Null(GameObject.Find("ErrorTipDialog.OK"));
    }
}
