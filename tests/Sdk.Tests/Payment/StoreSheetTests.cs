using System.Collections.Generic;
using Brimhold.Engine;
using Brimhold.Sdk.Native;
using Brimhold.Sdk.Tests.Foundation.Ui;
using Xunit;

namespace Brimhold.Sdk.Tests.Payment;

public sealed class StoreSheetTests
{
    private static readonly NativeProduct gold = new("1002", "A chest of gold", "3,000 gold. The lid no longer shuts.", "$4.99", 4990000, "USD", null);

    [Theory]
    [InlineData("en", 1280, 720)]
    [InlineData("ar", 720, 1280)]
    [InlineData("th", 720, 1280)]
    [InlineData("zh-Hans", 1280, 720)]
    public void AllAnswersAreInThePlayersLanguageAndFit(string language, int width, int height)
    {
        using var stage = new PanelStage(language, width, height);
        SampleStoreSheet.Show(gold, (_, _) => { });
        stage.Seconds(0.5f);
        var words = PanelStage.Find("Answer")!.GetComponentInChildren<Text>()!;
        var seen = new HashSet<string>();
        while (seen.Add(words.text))
        {
            Assert.Equal(language == "en", words.text.Contains("No real money"));
            Assert.InRange(words.PreferredWidth, 0, words.RectTransform.Rect.width);
            stage.Touch("Answer");
            stage.Seconds(0.1f);
        }
        Assert.Equal(8, seen.Count);
        stage.Picture("StoreSheet-" + language + width);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void EnterBuysOnlyWhenItIsPressedAnew(bool choosesAnswer)
    {
        using var stage = new PanelStage("en");
        var heard = new List<bool>();
        InputQueue.KeyDown(KeyCode.Return);
        SampleStoreSheet.Show(gold, (pays, _) => heard.Add(pays));
        for (var i = 0; i < 10; i++)
        {
            InputQueue.KeyDown(KeyCode.Return);
            stage.Seconds(0.1f);
        }
        Assert.Empty(heard);
        if (choosesAnswer)
            stage.Touch("Answer");
        InputQueue.KeyUp(KeyCode.Return);
        stage.Ui.Press(KeyCode.Return);
        Assert.Equal([true], heard);
    }

    [Fact]
    public void TheSecondTouchOfAQuickFingerNeitherBuysNorRefuses()
    {
        using var stage = new PanelStage("en");
        var heard = new List<bool>();
        SampleStoreSheet.Show(gold, (pays, _) => heard.Add(pays));
        stage.Seconds(0.25f);
        stage.Touch("Buy");
        stage.Ui.Tap(20, Screen.Height - 20);
        Assert.Empty(heard);
        stage.Seconds(1);
        stage.Ui.Tap(20, Screen.Height - 20);
        Assert.Equal([false], heard);
    }

    [Fact]
    public void ThePlayerIsAskedOnceAndTheSheetGoes()
    {
        var stage = new PanelStage("en");
        var heard = new List<string>();
        SampleStoreSheet.Show(gold, (pays, how) => heard.Add($"{pays} {how}"));
        stage.Seconds(0.5f);
        stage.Picture("StoreSheet");
        stage.Touch("Answer");
        stage.Touch("Buy");
        stage.Touch("Cancel");
        Assert.Equal(["True Late"], heard);
        stage.Seconds(0.5f);
        Assert.Null(PanelStage.Find("Buy"));

        var close = SampleStoreSheet.Show(gold, (pays, how) => heard.Add($"{pays} {how}"));
        close();
        close();
        SampleStoreSheet.Show(gold, (pays, _) => heard.Add($"{pays} at the end"));
        stage.Dispose();
        Assert.Equal(["True Late", "False AtOnce", "False at the end"], heard);
    }
}
