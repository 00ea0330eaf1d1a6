using Xunit;

namespace Brimhold.Engine.Tests;

public class TextGeneratorTests
{
    private readonly TextGenerator generator = new();

    private static TextSettings Settings(float size = 20) => new() { FontSize = size, Pivot = new Vector2(0, 1) };

    /// <summary>The rectangle is as wide as the text before the bar, so that the cases hold with every font.</summary>
    [Theory]
    [InlineData("one two |three", "one two ")]
    [InlineData("one two|   three", "one two   ")]
    [InlineData("10\u00A0000 gold| pieces", "10\u00A0000 gold ")]
    [InlineData("a 10\u00A0|000", "a ")]
    [InlineData("well-kno|wn", "well-")]
    [InlineData("Incompre|hensible", "Incompre")]
    [InlineData("行军队列已|满", "行军队列已")]
    [InlineData("行军队列|，已满", "行军队")]
    [InlineData("前往「|城堡」", "前往")]
    [InlineData("Lv 10 城堡|升级", "Lv 10 城堡")]
    [InlineData("สร้างเมื|องใหม่", "สร้าง")]
    [InlineData("กำลังพ|ลทหาร", "กำ")]
    [InlineData("ทหารราบก|ล้าหาญ", "ทหาร")]
    [InlineData("<b>one</b> |<i>two</i>", "<b>one</b> ")]
    [InlineData("one\ntwo|", "one\n")]
    public void Lines_break_where_a_reader_expects_it(string marked, string firstLine)
    {
        var text = marked.Replace("|", "");
        generator.Populate(marked[..marked.IndexOf('|')], Settings(), default);
        generator.Populate(text, Settings(), new Vector2(generator.PreferredWidth, 1000));
        Assert.Equal(firstLine, text[..generator.Lines[1].Start]);
        Assert.Equal(text.Length, generator.VisibleCharacters);
    }

    [Theory]
    [InlineData("<b>x</b><color=#ff0000>y</color><size=10>z</size>", 3)]
    [InlineData("<color=\"red\">x</color>", 1)]
    [InlineData("a < b > c", 5)]
    [InlineData("<b>never closed", 14)]
    [InlineData("<b><i>x</b></i>", 8)]
    [InlineData("<color=nonsense>x</color>", 25)]
    [InlineData("<link=a>x</link>", 16)]
    public void Only_whole_tags_vanish(string text, int glyphs)
    {
        generator.Populate(text, Settings(), new Vector2(1000, 100));
        Assert.Equal(glyphs * 4, generator.Vertices.Length);
        Assert.Equal(text.Length, generator.VisibleCharacters);
    }
}
