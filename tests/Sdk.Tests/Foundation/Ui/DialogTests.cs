using System;
using System.Collections.Generic;
using System.Linq;
using Brimhold.Engine;
using ORN.Base.Foundation.UI.Framework;
using ORN.Core.Error;
using ORN.Framework;
using ORN.Framework.Internal;
using Xunit;

namespace Brimhold.Sdk.Tests.Foundation.Ui;

public class DialogTests
{
    private readonly List<string> heard = [];

    private ORNSimpleErrorDialogProvider Question(string name, bool backKey = true)
    {
        var question = new ORNSimpleErrorDialogProvider
        {
            Title = name,
            Message = "Really?",
            CanHandleBackKey = backKey,
            CloseAction = () => heard.Add(name + " closed"),
            DismissAction = () => heard.Add(name + " gone"),
        };
        question.SetButtonAction(() => heard.Add(name + " yes"), () => heard.Add(name + " no"));
        return question;
    }

    private static void Show(ORNSimpleErrorDialogProvider question) => ORNErrorDialogUtils.SharedInstance().ShowErrorDialog(question);

    private string Heard()
    {
        var all = string.Join(", ", heard);
        heard.Clear();
        return all;
    }

    /// <summary>The dialog's way out takes a moment, in which its buttons are still there.</summary>
    [Theory]
    [InlineData("ErrorTipDialog.Left", "a yes, a gone")]
    [InlineData("ErrorTipDialog.Right", "a no, a gone")]
    [InlineData("ErrorTipDialog.Close", "a closed, a gone")]
    public void TheFirstAnswerCounts(string button, string expected)
    {
        using var stage = new PanelStage();
        Show(Question("a"));
        stage.Seconds(0.5f);
        Assert.Null(PanelStage.Find("ErrorTipDialog.OK"));
        stage.Touch(button);
        stage.Touch(button);
        stage.Touch("ErrorTipDialog.Left");
        stage.Ui.Press(KeyCode.Escape);
        stage.Seconds(0.5f);
        Assert.Equal(expected, Heard());
        Assert.Null(PanelStage.Find("ErrorTipDialogPortraitYellowG(Clone)"));
        Assert.True(UIStackManager.Instance.IsEmpty);
    }

    [Fact]
    public void TheBackKeyClosesTheNewestThatAllowsIt()
    {
        using var stage = new PanelStage();
        Show(Question("a"));
        Show(Question("b"));
        stage.Seconds(0.5f);
        stage.Ui.Press(KeyCode.Escape);
        stage.Seconds(0.5f);
        Assert.Equal("b closed, b gone", Heard());
        Show(Question("c", backKey: false));
        stage.Seconds(0.5f);
        stage.Ui.Press(KeyCode.Escape);
        stage.Seconds(0.5f);
        Assert.Equal("", Heard());
        ORNErrorDialogUtils.SharedInstance().RemoveAllErrorDialog();
        stage.Seconds(0.5f);
        Assert.Equal("a gone, c gone", string.Join(", ", Heard().Split(", ").Order()));
        Assert.True(UIStackManager.Instance.IsEmpty);

        Show(Question("d"));
        stage.Seconds(0.5f);
        stage.Ui.Press(KeyCode.Escape);
        stage.Seconds(0.5f);
        Assert.Equal("d closed, d gone", Heard());
    }

    [Fact]
    public void AMessageHasOneButtonWithTheUsualWord()
    {
        using var stage = new PanelStage("th");
        ORNErrorDialogUtils.SharedInstance().ShowErrorDialog("Title", "Text", "42", hideCloseButton: true);
        stage.Seconds(0.5f);
        Assert.Equal("ตกลง", PanelStage.Find("ErrorTipDialog.OK")!.GetComponentInChildren<Text>()!.text);
        Assert.Equal("Text\n(42)", PanelStage.Find("ErrorTipDialog.Message")!.GetComponent<Text>()!.text);
        Assert.Null(PanelStage.Find("ErrorTipDialog.Close"));
        Assert.Null(PanelStage.Find("ErrorTipDialog.Left"));
        stage.Touch("ErrorTipDialog.OK");
        stage.Seconds(0.5f);
        Assert.Null(PanelStage.Find("ErrorTipDialogRoot(Clone)"));
    }

    [Theory]
    [InlineData("en", 720, 1280)]
    [InlineData("ar", 1280, 720)]
    public void ALongMessageLeavesTheButtonsOnTheScreen(string language, int width, int height)
    {
        using var stage = new PanelStage(language, width, height);
        var sentence = language == "ar" ? "يرجى المحاولة مرة أخرى بعد قليل. " : "Please try again in a moment. ";
        ORNErrorDialogUtils.SharedInstance().ShowErrorDialog("Title", string.Concat(Enumerable.Repeat(sentence, 70)), "", false);
        stage.Seconds(0.5f);
        stage.Picture("long-message-" + language);
        stage.Touch("ErrorTipDialog.OK");
        stage.Seconds(0.5f);
        Assert.True(UIStackManager.Instance.IsEmpty);
    }

    [Fact]
    public void WhoeverAsksForACloseButtonGetsOne()
    {
        using var stage = new PanelStage();
        var speaker = new GameObject("Speaker").AddComponent<ORNBaseBehaviour>();
        speaker.ShowErrorMessage("Title", "Text", "", showClose: true);
        stage.Seconds(0.5f);
        Assert.NotNull(PanelStage.Find("ErrorTipDialog.Close"));
        speaker.RemoveAllErrorMessages();
        stage.Seconds(0.5f);
        speaker.ShowErrorMessage("Title", "Text", "", showClose: false);
        stage.Seconds(0.5f);
        Assert.Null(PanelStage.Find("ErrorTipDialog.Close"));
    }

    [Theory]
    [InlineData("110102", false)]
    [InlineData("110104", true)]
    public void AFailedLoginLeavesTheChoiceToLeaveOrToTryAgain(string code, bool isShown)
    {
        using var stage = new PanelStage();
        var notice = new QuickLoginFailPresenter(ORNError.Error(code));
        notice.SetRetryAction(() => heard.Add("again"));
        notice.Show();
        stage.Seconds(0.5f);
        stage.Picture("login-failed");
        Assert.Equal(isShown, PanelStage.Find("ErrorTipDialog.Message") != null);
        if (!isShown)
            return;
        Assert.Null(PanelStage.Find("ErrorTipDialog.Close"));
        stage.Ui.Press(KeyCode.Escape);
        stage.Touch("ErrorTipDialog.Right");
        Assert.Equal("again", Heard());
    }

    [Fact]
    public void ADialogGoesEvenWhenItsCallerFails()
    {
        using var stage = new PanelStage();
        Show(new ORNSimpleErrorDialogProvider { Title = "a", DismissAction = () => throw new InvalidOperationException("The caller fails") });
        stage.Seconds(0.5f);
        stage.Touch("ErrorTipDialog.OK");
        stage.Seconds(0.5f);
        Assert.Null(PanelStage.Find("ErrorTipDialogPortraitYellowG(Clone)"));
        Assert.True(UIStackManager.Instance.IsEmpty);
    }

    /// <summary>The second time, and after the language has changed, too.</summary>
    [Fact]
    public void InArabicTheDialogIsTurnedRound()
    {
        using var stage = new PanelStage("ar");
        for (var i = 0; i < 4; i++)
        {
            var isArabic = i < 2;
            PanelWorkshop.Prepare(stage.Ui.Canvas.GameObject, isArabic ? "ar" : "en");
            Show(Question("a"));
            stage.Seconds(0.5f);
            float close = PanelStage.Find("ErrorTipDialog.Close")!.Transform.Position.x, title = PanelStage.Find("ErrorTipDialog.Title")!.Transform.Position.x;
            stage.Picture(isArabic ? "dialog-ar" : "dialog-en");
            Assert.Equal(isArabic, close < title);
            Assert.Equal(isArabic ? TextAnchor.MiddleRight : TextAnchor.MiddleLeft, PanelStage.Find("ErrorTipDialog.Message")!.GetComponent<Text>()!.Alignment);
            stage.Touch("ErrorTipDialog.Left");
            stage.Seconds(0.5f);
        }
    }

    [Fact]
    public void AGameCanBringItsOwnDialog()
    {
        using var stage = new PanelStage();
        var ground = Engine.Tests.UiStage.Add<CanvasGroup>(stage.Ui.Canvas, "Ground", 0, 0, 400, 400);
        var own = Engine.Tests.UiStage.Add<CanvasGroup>(ground, "Own", 0, 0, 400, 400);
        Engine.Tests.UiStage.Add<Text>(own, "ErrorTipDialog.Title", 0, 0, 100, 100);
        own.GameObject.AddComponent<ORNCommonErrorDialog>();
        stage.Ui.Frame();
        Assert.False(ground.GameObject.ActiveSelf);
        Show(Question("a"));
        stage.Ui.Frame(2);
        Assert.Equal("a", PanelStage.Find("Ground/Own(Clone)/ErrorTipDialog.Title")!.GetComponent<Text>()!.text);
        // The back key is for the newest question, whether that allows it or not. Closing the platform's panels leaves them open.
        Show(Question("b", backKey: false));
        stage.Ui.Frame(2);
        UIStackManager.Instance.CloseAll();
        Assert.True(UIStackManager.Instance.OnBackKeyPressed());
        Assert.Equal("", Heard());
        Show(Question("c"));
        stage.Ui.Frame(2);
        Assert.True(UIStackManager.Instance.OnBackKeyPressed());
        Assert.Equal("c gone, c closed", Heard());
        ORNErrorDialogUtils.SharedInstance().RemoveAllErrorDialog();
        stage.Ui.Frame(2);
        Assert.Equal("a gone, b gone", string.Join(", ", Heard().Split(", ").Order()));
        Assert.False(ground.GameObject.ActiveSelf);
        Assert.False(UIStackManager.Instance.OnBackKeyPressed());
    }

    /// <summary>Also when something else has been opened between it and an older one.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void TheBackKeyIsForTheQuestionThatLiesOnTop(bool isGamesOwn)
    {
        using var stage = new PanelStage();
        if (isGamesOwn)
        {
            var ground = Engine.Tests.UiStage.Add<CanvasGroup>(stage.Ui.Canvas, "Ground", 0, 0, 400, 400);
            Engine.Tests.UiStage.Add<CanvasGroup>(ground, "Own", 0, 0, 400, 400).GameObject.AddComponent<ORNCommonErrorDialog>();
        }
        stage.Ui.Frame();
        Show(Question("a"));
        ORNCommonLoadingDialog.ShowDialog();
        Show(Question("b"));
        stage.Seconds(0.5f);
        Assert.True(UIStackManager.Instance.OnBackKeyPressed());
        stage.Seconds(0.5f);
        Assert.Equal(["b closed", "b gone"], Heard().Split(", ").Order());
        ORNCommonLoadingDialog.HideDialog();
        ORNErrorDialogUtils.SharedInstance().RemoveAllErrorDialog();
        stage.Seconds(0.5f);
        Assert.True(UIStackManager.Instance.IsEmpty);
    }

    [Fact]
    public void WaitingKeepsTheBackKeyFromThePanelsBelow()
    {
        using var stage = new PanelStage();
        Show(Question("a"));
        ORNCommonLoadingDialog.ShowDialog();
        ORNCommonLoadingDialog.ShowDialog();
        stage.Seconds(0.5f);
        Assert.NotNull(PanelStage.Find("LoadingDialogYellowG(Clone)"));
        stage.Ui.Press(KeyCode.Escape);
        stage.Seconds(0.3f);
        Assert.Equal("", Heard());
        ORNCommonLoadingDialog.HideDialog();
        ORNCommonLoadingDialog.HideDialog();
        stage.Ui.Press(KeyCode.Escape);
        stage.Seconds(0.3f);
        Assert.Equal("a closed, a gone", Heard());
        Assert.Null(PanelStage.Find("LoadingDialogYellowG(Clone)"));
    }
}
