using System;
using System.Collections.Generic;
using System.Linq;
using Brimhold.Engine;
using ORN.Base.Foundation.Helper;
using Xunit;

namespace Brimhold.Sdk.Tests.Foundation.Texts;

public sealed class ArabicFixerTests : IDisposable
{
    private readonly UiStage stage = new();

    public void Dispose() => stage.Dispose();

    [Theory]
    [InlineData("سلام", "0645 FEFC FEB3")]
    [InlineData("لا", "FEFB")]
    [InlineData("ب", "0628")]
    [InlineData("مَد", "FEAA FEE3")]
    [InlineData("بيت", "FE96 FEF4 FE91")]
    public void LettersTakeTheirShapes(string word, string shapes) =>
        Assert.Equal(shapes, string.Join(' ', ArabicFixer.Fix(word, false, false).Select(c => ((int)c).ToString("X4"))));

    [Fact]
    public void MarksAndDigitsAreKeptOnDemand()
    {
        Assert.Equal("\uFEAA\u064E\uFEE3", ArabicFixer.Fix("مَد", true, false));
        Assert.Equal("\u0665 \u062F", ArabicFixer.Fix("د 5", false, true));
        Assert.Equal("\uFC60\u062F", ArabicFixer.Fix("دَّ", true, false));
    }

    [Fact]
    public void ForeignWordsKeepTheirOrderAndBracketsTurn()
    {
        Assert.Equal("Level 12 \u062F", ArabicFixer.Fix("د Level 12", false, false));
        Assert.Equal("(\u062F) \u062F", ArabicFixer.Fix("د (د)", false, false));
        Assert.Equal("a\n\u062F", ArabicFixer.Fix("a\nد", false, false));
    }

    [Fact]
    public void LinesBreakWhereAReaderExpectsIt()
    {
        var label = UiStage.Add<Text>(stage.Canvas, "Label", 0, 0, 600, 300);
        label.FontSize = 30;
        const string text = "دار ورد زار";
        TextFixer.FixLineText(label, text);
        Assert.Equal(ArabicFixer.Fix(text, false, false), label.text);
        label.RectTransform.SizeDelta = new Vector2(label.PreferredWidth * 0.75f, 300);
        TextFixer.FixLineText(label, text);
        Assert.Equal([ArabicFixer.Fix("دار ورد", false, false), ArabicFixer.Fix("زار", false, false)], label.text.Split('\n').Select(line => line.Trim()));

        label.RectTransform.SizeDelta = new Vector2(600, 300);
        TextFixer.FixLineText(label, "Hello\nyou\n");
        Assert.Equal("Hello\nyou", label.text);
        TextFixer.FixLineText(label, "");
        Assert.Equal("", label.text);
        TextFixer.FixLineTextForLink(label, "a KEY b", new Dictionary<string, string> { ["KEY"] = "<b>x</b>" });
        Assert.Equal("a <b>x</b> b", label.text);
    }
}
