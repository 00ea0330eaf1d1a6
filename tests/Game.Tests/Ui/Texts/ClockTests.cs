using System;
using Brimhold.Engine;
using Brimhold.Toolkit.Ui;
using Xunit;

namespace Brimhold.Game.Tests.Ui;

public sealed class ClockTests : IDisposable
{
    private readonly UiStage stage = new();

    public void Dispose() => stage.Dispose();

    private T Add<T>() where T : UITextAdapter => UiStage.Add<RichText>(stage.Canvas, "clock", 0, 0, 100, 30).GameObject.AddComponent<T>();

    [Theory]
    [InlineData(7, "00:07", "7", "00:07", "00:07", "00:00:07")]
    [InlineData(65, "01:05", "01:05", "01:05", "01:05", "00:01:05")]
    [InlineData(3725, "01:02:05", "01:02:05", "01:02:05", "1H", "01:02:05")]
    [InlineData(90061, "1d 01:01:01", "1d 01:01:01", "1D 01H", "25H", "1d 01:01:01")]
    [InlineData(172800, "2d 00:00:00", "2d 00:00:00", "2D 00H", "2d 00:00:00", "2d 00:00:00")]
    public void TimesAreWrittenInFiveWays(int seconds, params string[] texts)
    {
        for (var type = 1; type <= 5; type++)
            Assert.Equal(texts[type - 1], UIClockHelper.FormatTime(seconds, type));
    }

    [Fact]
    public void ACountdownShowsWhatIsLeftAndEndsOnce()
    {
        var clock = Add<UIClock>();
        var bar = UiStage.Add<Image>(UiStage.Add<RectTransform>(stage.Canvas, "frame", 0, 0, 200, 10), "bar", 0, 0, 200, 10);
        (bar.RectTransform.AnchorMax, bar.RectTransform.SizeDelta) = (Vector2.One, default);
        bar.Type = ImageType.Sliced;
        clock.maskFilled = bar;
        clock.ResetFillSize();
        var ends = 0;
        clock.OnTimeUp = () => ends++;
        clock.SetTickInterval(1);
        clock.SetTotalTime(10);
        clock.SetLessStatus(5, Color.Red);
        clock.SetCustomTimeText("Ready in {0}");

        clock.SetLessTime(7.5, "Ready");
        Assert.Equal(("Ready in 00:08", Color.White), (clock.text, clock.color));
        clock.SetLessTime(3.4, "Ready");
        Assert.Equal(("Ready in 00:03", Color.Red), (clock.text, clock.color));
        stage.Frame();
        Assert.InRange(bar.RectTransform.Rect.width, 40, 68);
        clock.SetSpeedUp(1e6f);
        Stage.HoldClock(0.001);
        stage.Frame(3);
        Assert.Equal(("Ready", 1, 0f), (clock.text, ends, bar.RectTransform.Rect.width));
        clock.SetLessTime(0, "Nothing");
        stage.Frame();
        Assert.Equal(("Nothing", 1), (clock.text, ends));

        using var log = new LogLines();
        clock.SetCustomTimeText("{1}");
        clock.SetLessTime(1e9, "");
        stage.Frame(2);
        Assert.Single(log.Lines);
        Assert.Contains("d ", clock.text);
    }

    [Fact]
    public void APauseCostsNothingAndANewSpeedCountsFromNowOn()
    {
        var clock = Add<UIClock>();
        Stage.HoldClock();
        clock.SetTickInterval(1);
        clock.SetLessTime(100_000, "");
        clock.SetSpeedUp(1000);
        Stage.HoldClock(2);
        clock.SetPause(true);
        Stage.HoldClock(20);
        clock.SetSpeedUp(100);
        clock.SetPause(true);
        stage.Frame();
        clock.SetPause(false);
        Stage.HoldClock(3);
        stage.Frame();
        Assert.Equal(100_000 - 2 * 1000 - 3 * 100, clock.GetRealTime(), 0.1);
    }

    [Fact]
    public void AClockCountsUpToItsWhole()
    {
        Stage.HoldClock();
        var clock = Add<UIClockForward>();
        var ends = 0;
        clock.OnTimeUp = () => ends++;
        clock.InitUIClockTime(0, 0, "idle", null, 1);
        Assert.Equal("idle", clock.text);
        clock.InitUIClockTime(3600, 65, "done", null, 1);
        Assert.Equal("01:05", clock.text);
        clock.InitUIClockTime(60, 61, "done", null, 1);
        stage.Frame(40);
        Assert.Equal(("done", 1), (clock.text, ends));
        clock.InitUIClockTime(-1, 100, "done", null, 1);
        stage.Frame(40);
        Assert.Equal(("01:40", 1), (clock.text, ends));

        // A clock that was hidden is right at once.
        clock.GameObject.SetActive(false);
        clock.InitUIClockTime(-1, 100, "done", null, 1);
        Stage.HoldClock(1.1);
        clock.GameObject.SetActive(true);
        stage.Frame();
        Assert.Equal("01:41", clock.text);
    }
}
