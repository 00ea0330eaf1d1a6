using System;
using System.Collections.Generic;
using System.Linq;
using Brimhold.Engine;
using ORN.Core.UI;
using Xunit;

namespace Brimhold.Sdk.Tests.Foundation.Texts;

public sealed class HyperlinkTests : IDisposable
{
    private readonly UiStage stage = new(600, 300);
    private readonly ORNHyperlinkText label;
    private readonly List<string> touched = [];

    public HyperlinkTests()
    {
        label = UiStage.Add<ORNHyperlinkText>(stage.Canvas, "Agreement", 0, 0, 600, 300);
        label.FontSize = 30;
        label.onHrefClick.Add(touched.Add);
    }

    public void Dispose() => stage.Dispose();

    private void Show(string text)
    {
        label.SetTextCustom(text);
        stage.Frame(2);
    }

    private string TouchAt(float x, float y)
    {
        touched.Clear();
        var point = label.Transform.TransformPoint(new Vector3(x, y, 0));
        stage.Tap(point.x, point.y);
        return string.Join(",", touched);
    }

    /// <summary>The first and the last letter answer, their neighbours don't, whatever stands before the link.</summary>
    [Theory]
    [InlineData("I accept the <a href=terms>terms</a> and so on")]
    [InlineData("One\nTwo\n<b>I</b> accept <a href=terms>the terms</a>.")]
    [InlineData("<a href=terms>Terms</a>")]
    [InlineData("أوافق على <a href=terms>شروط الخدمة</a> كلها")]
    public void ALinkFeelsATouchOnItsLetters(string text)
    {
        Show(text);
        var box = Assert.Single(label.Links[0].boxes);
        var y = box.y + box.height / 2;
        Assert.Equal("terms", TouchAt(box.XMin + 2, y));
        Assert.Equal("terms", TouchAt(box.XMax - 2, y));
        Assert.Equal("terms", TouchAt(box.XMin + 2, box.YMin - 8));
        Assert.Equal("", TouchAt(box.XMin - 2, y));
        Assert.Equal("", TouchAt(box.XMax + 2, y));
    }

    [Fact]
    public void ALinkOverTwoLinesAnswersInBoth()
    {
        label.RectTransform.SizeDelta = new Vector2(220, 300);
        Show("Read <a href=rules>all the rules</a> first, <a href=more>more</a>");
        var boxes = label.Links[0].boxes;
        Assert.Equal(2, boxes.Count);
        Assert.True(boxes[1].YMax < boxes[0].YMin);
        Assert.All(boxes, box => Assert.Equal("rules", TouchAt(box.XMin + 2, box.y + 3)));
        Assert.Single(label.Links[1].boxes);
    }

    [Theory]
    [InlineData("see <a href=>this page</a>", "see this page")]
    [InlineData("see <a href=my page>this page</a>", "see this page")]
    [InlineData("see <a href=a>b</a>", "see <color=#1A73E8>b</color>")]
    [InlineData("see <a href=\"a\">b</a>", "see <color=#1A73E8>b</color>")]
    [InlineData("no link", "no link")]
    public void ALinkThatLeadsNowhereShowsItsWords(string text, string drawn) => Assert.Equal(drawn, label.GetOutputText(text));

    [Fact]
    public void StylesColourTheLinksAndAColourStays()
    {
        label.SetHyperlinkTextStyles(new()
        {
            ["a"] = new() { CustomColor = "#112233", EnableBoldface = true },
            ["b"] = new() { CustomColor = "112233", EnableItalics = true },
        });
        Assert.Equal("<color=#112233><b>1</b></color> <color=#112233><i>2</i></color> <color=#112233>3</color>",
            label.GetOutputText("<a href=a>1</a> <a href=b>2</a> <a href=c>3</a>"));
        Assert.Equal([(0, 8), (0, 12), (4, 16)], label.Links.Select(link => (link.startIndex, link.endIndex)));
    }

    /// <summary>Addresses are long, but nobody sees them.</summary>
    [Fact]
    public void OnlyWhatIsDrawnTakesRoom()
    {
        Show("the terms");
        (var width, var height) = (label.PreferredWidth, label.PreferredHeight);
        Show($"the <a href=https://brimhold.example/{new string('x', 200)}>terms</a>");
        Assert.Equal((width, height), (label.PreferredWidth, label.PreferredHeight));
        Show("אב\n<a href=x>גד</a>");
        height = label.PreferredHeight;
        Show("אב\r\n<a href=x>גד</a>");
        Assert.Equal(height, label.PreferredHeight);
    }
}
