using System;
using Brimhold.Engine;
using Brimhold.Sdk.Foundation.Texts;
using Xunit;

namespace Brimhold.Sdk.Tests.Foundation.Texts;

public sealed class TextRTLTests : IDisposable
{
    private readonly UiStage stage = new();

    public void Dispose() => stage.Dispose();

    private TextRTL Label(string text, float width = 600)
    {
        var label = UiStage.Add<TextRTL>(stage.Canvas, "Label", 0, 0, width, 400);
        label.FontSize = 30;
        label.text = text;
        return label;
    }

    /// <summary>Hebrew letters have one shape, so that one sees what happens to them.</summary>
    [Theory]
    [InlineData("אבג", "גבא")]
    [InlineData("<b>אבג</b>", "<b>גבא</b>")]
    [InlineData("אב <color=#FF0000>גד</color> הו", "וה <color=#FF0000>דג</color> בא")]
    [InlineData("<b>אב:</b> גד abc", "abc דג <b>:בא</b>")]
    [InlineData("<b>אב abc</b> גד", "דג <b>abc בא</b>")]
    [InlineData("אב (<i>גד</i>)", "(<i>דג</i>) בא")]
    [InlineData("א\n<b>אב</b>", "א\n<b>בא</b>")]
    [InlineData("אב\r\n<b>גד\r</b>\nהו", "בא\n<b>דג</b>\nוה")]
    [InlineData("Hello <b>you</b>", "Hello <b>you</b>")]
    [InlineData("", "")]
    public void TagsStayAroundTheirWords(string text, string seen) => Assert.Equal(seen, Label(text).text);

    [Fact]
    public void TagsThatAreNotClosedInTurnArePlainText()
    {
        var label = Label("");
        Assert.Null(label.CheckOutRichTags("<b>א"));
        Assert.Null(label.CheckOutRichTags("<b><i>א</b></i>"));
        Assert.Equal(2, label.CheckOutRichTags("<b><i>א</i></b>")!.Count);
        label.text = "אב<b>";
        Assert.Equal("<b>בא", label.text);
    }

    [Fact]
    public void EachWrappedLineIsInOrderByItself()
    {
        var label = Label("אאא בבב <color=#FF0000>גגג דדד</color> ההה");
        label.RectTransform.SizeDelta = new Vector2(label.PreferredWidth * 0.6f, 400);
        var lines = label.text.Split('\n');
        Assert.Equal(["<color=#FF0000>גגג</color> בבב אאא", "ההה <color=#FF0000>דדד</color>"], lines);
        Assert.Equal("אאא בבב <color=#FF0000>גגג דדד</color> ההה", label.LogicalText);
    }

    /// <summary>A line that begins with a foreign word still begins at the right.</summary>
    [Fact]
    public void ALineRunsAsItsParagraphDoes()
    {
        var label = Label("אאאאא בבבבב Brim גגג");
        label.RectTransform.SizeDelta = new Vector2(label.PreferredWidth * 0.7f, 400);
        Assert.Equal(["בבבבב אאאאא", "גגג Brim"], label.text.Split('\n'));
    }

    /// <summary>What was measured to fit is drawn in one line, and its height is that of its lines.</summary>
    [Fact]
    public void ThePreferredSizeIsThatOfWhatIsDrawn()
    {
        var label = Label("سلام عليكم ورحمة الله وبركاته");
        label.RectTransform.SizeDelta = new Vector2(label.PreferredWidth, 400);
        Assert.DoesNotContain('\n', label.text);
        var one = label.PreferredHeight;
        label.RectTransform.SizeDelta = new Vector2(label.PreferredWidth * 0.75f, 400);
        Assert.Equal(2, label.text.Split('\n').Length);
        Assert.Equal(one * 2, label.PreferredHeight, 1f);
    }
}
