/*
 * Checks when a guide step counts as done and what it leaves on the screen when it ends. Some
 * tests ask GuideStepHandler.OnGuideCheckSign about one step with made-up input; others run a
 * short chain of steps on a PanelStage and compare PanelStage.At with the number of the step that
 * should be current. The running guide is reached through static members such as
 * GuideStage.System, so the stage is disposed after each test. Tests that queue input or wait for
 * time have to run frames in between.
 */
using System;
using Brimhold.Engine;
using Framework.Guide;
using Xunit;
using TouchInput = Framework.Guide.TouchInput;

namespace Brimhold.Game.Tests.Guide;

public sealed class StepTests : IDisposable
{
    private readonly PanelStage stage = new();

    public void Dispose() => stage.Dispose();

    /// <summary>The widget 12 is called Buy and lies below the tag Shop; another one with that number lies elsewhere.</summary>
    [Theory]
    [InlineData("Shop", 0, 12, -1, "Shop", true)]
    [InlineData("Shop", 0, 12, -1, "Buy", true)]
    [InlineData("Shop", 0, 12, -1, "Sell", false)]
    [InlineData("Shop", 0, 12, -1, null, true)]
    [InlineData("", 0, 12, -1, "Sell", true)]
    [InlineData("Shop", 0, 13, -1, "Shop", false)]
    [InlineData("Shop", 2, 12, -1, "Shop", true)]
    [InlineData("Shop", 3, 12, 2, "Shop", true)]
    [InlineData("Shop", 2, 12, 2, "Shop", false)]
    public void AClickIsMeantByItsWidget(string tag, int item, int widget, int clickedItem, string? clickedTag, bool isDone)
    {
        // The button starts with number 0 and gets its tag and number afterwards, so its marker is
        // entered by hand with OnAdd once both are set.
        var buy = stage.Button("Buy", 0, 0);
        buy.GameObject.AddComponent<GuideTag>().SetTag("Shop");
        var marker = buy.GetComponent<GuideGuid>()!;
        marker.guid = 12;
        GuideGuidUtl.OnAdd(marker, false);
        stage.Button("Sell", 12, 50);
        // The step counts list items from 1 and the click from 0: item 3 accepts index 2, item 2
        // refuses it, and index -1 passes even for item 2. The step's tag is met by the tag above
        // the widget, by the widget's own name or by null. An empty tag in the step accepts even
        // Sell.
        var step = Step(GuideStepType.ClickUI, 12, tag, item);
        var click = new CallbackParam { widgetGuid = widget, listIndex = clickedItem, widgetTag = clickedTag, triggerType = EUIWidgetTriggerType.Click };
        Assert.Equal(isDone, GuideStepHandler.OnGuideCheckSign(step, click));
        click.triggerType = EUIWidgetTriggerType.Down;
        Assert.False(GuideStepHandler.OnGuideCheckSign(step, click));
    }

    /// <summary>The screen is 400 x 400. Slides are measured from its middle, taps from its corner.</summary>
    [Theory]
    [InlineData(true, 150, 200, 300, 210, GuideStepType.Slide, 0, "", 0, -50, 0, 10, 0, 100, 0, 20)]
    [InlineData(false, 150, 200, 330, 210, GuideStepType.Slide, 0, "", 0, -50, 0, 10, 0, 100, 0, 20)]
    [InlineData(false, 170, 200, 300, 210, GuideStepType.Slide, 0, "", 0, -50, 0, 10, 0, 100, 0, 20)]
    [InlineData(true, 10, 10, 110, 46, GuideStepType.SlideCheckDirection, 0, 0, 100, 0, 0, 30)]
    [InlineData(false, 10, 10, 10, 110, GuideStepType.SlideCheckDirection, 0, 0, 100, 0, 0, 30)]
    [InlineData(true, 10, 10, 10, 10, GuideStepType.SlideCheckDirection, 0, 0, 100, 0, 0, 30)]
    [InlineData(true, 130, 340, 130, 340, GuideStepType.ClickZoom, 0, 0, 0, 100_000, 300_000, 0, 50_000)]
    [InlineData(false, 140, 340, 140, 340, GuideStepType.ClickZoom, 0, 0, 0, 100_000, 300_000, 0, 50_000)]
    public void AFingerMustGoTheWayThatIsAskedFor(bool isDone, float fromX, float fromY, float toX, float toY, GuideStepType type, params object[] ports)
    {
        // Seen from the middle, the first slide goes from (-50, 0) to (100, 10). It must start
        // within 10 of (-50, 0) and end within 20 of (100, 0), so an end at x 330 is 30 off and
        // fails. ClickZoom takes thousandths: (130, 340) is exactly 50 from (100, 300) and still
        // passes, while (140, 340) is about 57 away.
        var step = Step(type, ports);
        var done = false;
        foreach (var kind in new[] { ETouchType.Begin, ETouchType.End })
        {
            var place = kind == ETouchType.Begin ? new Vector2(fromX, fromY) : new Vector2(toX, toY);
            // The operator |= doesn't short-circuit, so End is told even when Begin has passed
            // already. A slide needs both, as it is also judged by where it began.
            done |= GuideStepHandler.OnGuideCheckSign(step, new CallbackParam { touchType = kind, mousePos = place });
        }
        Assert.Equal(isDone, done);
        // The start of a touch serves once: another End without a new Begin must not pass.
        Assert.False(GuideStepHandler.OnGuideCheckSign(step, new CallbackParam { touchType = ETouchType.End, mousePos = new Vector2(toX, toY) }));
    }

    [Fact]
    public void AStepWaitsForAWidgetToComeOrGo()
    {
        // A widget that can't be found doesn't hold the guide up: nothing has the number 13, yet
        // the wait for it passes both times. The steps are made before the button, so the widget
        // has to be looked up at the check.
        var (comes, goes, unknown) = (Wait(12, 1), Wait(12, 0), Wait(13, 1));
        var button = stage.Button("Buy", 12, 100);
        Assert.Equal([true, false, true], [IsDone(comes), IsDone(goes), IsDone(unknown)]);
        button.GameObject.SetActive(false);
        Assert.Equal([false, true, true], [IsDone(comes), IsDone(goes), IsDone(unknown)]);

        StepNode Wait(int widget, int active) => Step(GuideStepType.WaitGameobjectActive, widget, active);

        static bool IsDone(StepNode step) => GuideStepHandler.OnGuideCheckSign(step, new CallbackParam());
    }

    /// <summary>Else only the old target could be touched while the guide waits for something else.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void AStepThatScriptsEndTakesItsMaskAlong(bool isSkipped)
    {
        stage.Button("Buy", 12, 100);
        stage.Run(stage.Tap(1, 2, 12, isMasked: true, mask: EMaskType.Box), GuideStage.Step(2, 0));
        stage.Ui.Frame();
        Assert.True(stage.Elements.BgMask!.IsActiveAndEnabled);
        // The callback may end step 1 but not step 2, so both ways stop at step 2. The button is
        // still there, so the mask has to go because its step ended, not because its target did.
        stage.Guides.IsDone = (node, _) => node.Guid == 1;
        if (isSkipped)
            GuideStage.System.DoNext();
        else
            GuideStage.System.OnCustomCallback(1, 0, null);
        stage.Ui.Frame();
        Assert.Equal((2, false, false), (PanelStage.At, stage.Elements.BgMask.IsActiveAndEnabled, stage.Elements.Fingers[0]!.GameObject.ActiveSelf));
    }

    /// <summary>After a pause, or a step of the scripts' own, the player's fingers reach the game again.</summary>
    [Theory]
    [InlineData(true, 1, false)]
    [InlineData(true, 0, true)] // passes at once, and so leaves what it shows
    [InlineData(false, 0, false)]
    public void TheMaskOfAPauseGoesWithIt(bool passes, float time, bool isMaskLeft)
    {
        var pause = GuideStage.Step(2, 3);
        (pause.bAutoNext, pause.fAutoTime) = (passes, time);
        stage.Run(stage.Deed(1, 2, GuideExcudeType.MaskAble, 1), pause, stage.SlideRight(3, 0));
        stage.Ui.Frame();
        Assert.True(stage.Elements.BgMask!.IsActiveAndEnabled);
        if (!passes)
            GuideStage.System.DoNext();
        // Three frames of 0.5 outlast the pause of 1. Without bAutoNext a time of 0 doesn't end
        // the pause, which is why DoNext was needed above.
        stage.Ui.Frame(3, 0.5f);
        Assert.Equal((3, isMaskLeft), (PanelStage.At, stage.Elements.BgMask.IsActiveAndEnabled));
    }

    /// <summary>
    /// The callback comes between press and release and must not make the guide forget the press.
    /// No step follows the tapped one, so At is 0 once the tap has counted.
    /// </summary>
    [Fact]
    public void ATapCountsWhateverElseTheGameTellsMeanwhile()
    {
        Step(GuideStepType.ClickAnywhere);
        InputQueue.ButtonDown(0, 300, 300);
        stage.Ui.Frame();
        GuideStage.System.OnCustomCallback(1, 0, null);
        InputQueue.ButtonUp(0, 300, 300);
        stage.Ui.Frame();
        Assert.Equal(0, PanelStage.At);
    }

    [Fact]
    public void FingersAndMouseButtonsAreToldOnce()
    {
        var touches = new TouchInput();
        var heard = "";
        touches.Init();
        touches.OnMouseDown = touch => heard += $"down {touch.touchID} ";
        touches.OnMouseMove = touch => heard += $"move {touch.position.x} ";
        touches.OnMouseUp = touch => heard += $"up {touch.touchID} ";
        InputQueue.TouchBegan(7, 10, 10);
        Poll();
        // Polling again without new input must add nothing to the text, here and after the finger
        // is lifted.
        Poll();
        InputQueue.TouchMoved(7, 30, 10);
        Poll();
        InputQueue.TouchEnded(7, 30, 10);
        Poll();
        Poll();
        InputQueue.ButtonDown(1, 50, 50);
        // The button goes down under a grab, and one grab is followed by two releases. The press
        // must still be told exactly once, and the surplus release must not silence the "up 1"
        // that follows.
        touches.GrabTouchCnt();
        Poll();
        touches.ReleaseTouchCnt();
        touches.ReleaseTouchCnt();
        Poll();
        InputQueue.ButtonUp(1, 50, 50);
        Poll();
        Assert.Equal("down 7 move 30 up 7 down 1 up 1 ", heard);

        void Poll()
        {
            // The frame comes first, so that Update sees the input queued before it.
            stage.Ui.Frame();
            touches.Update(0);
        }
    }

    /// <summary>
    /// Runs a lone step with number 1 and no successor, and returns it so that a test can also put
    /// it to the handler directly.
    /// </summary>
    private StepNode Step(GuideStepType type, params object[] ports)
    {
        var step = stage.Step(1, 0, type, ports);
        stage.Run(step);
        return step;
    }
}
