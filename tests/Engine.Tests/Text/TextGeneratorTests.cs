/*
 * Checks how TextGenerator breaks, places, counts and scales text. A test calls Populate with
 * text, settings and the size of the rectangle, and then reads lines, characters, vertices or
 * links from the same generator. Each call replaces those results, so whatever a later comparison
 * needs must be read before the next one. Many tests populate twice: first to measure, then with a
 * rectangle derived from the measurement. Expectations rest on relations rather than fixed widths,
 * as the font may differ.
 */
using Xunit;

namespace Brimhold.Engine.Tests;

public class TextGeneratorTests
{
    private readonly TextGenerator generator = new();

    /// <summary>
    /// With the pivot at the upper left corner, x grows from 0 to the right and y falls below 0
    /// further down.
    /// </summary>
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
    [InlineData("他说\"走\"|，然后", "他说")]
    [InlineData("已满 |！行军", "已")]
    [InlineData("Elira|，欢迎", "Elir")]
    [InlineData("满|！！行军", "满！！")]
    [InlineData("Lv 10 城堡|升级", "Lv 10 城堡")]
    [InlineData("สร้างเมื|องใหม่", "สร้าง")]
    [InlineData("กำลังพ|ลทหาร", "กำ")]
    [InlineData("ทหารราบก|ล้าหาญ", "ทหาร")]
    [InlineData("<b>one</b> |<i>two</i>", "<b>one</b> ")]
    [InlineData("one\ntwo|", "one\n")]
    public void LinesBreakWhereAReaderExpectsIt(string marked, string firstLine)
    {
        var text = marked.Replace("|", "");
        // Measures the part before the bar, whose preferred width becomes the width of the
        // rectangle. In "well-kno|wn" there is room for "well-kno", but the line has to end after
        // the hyphen.
        generator.Populate(marked[..marked.IndexOf('|')], Settings(), default);
        generator.Populate(text, Settings(), new Vector2(generator.PreferredWidth, 1000));
        // The second line starts where the first one ends, so its start is also the length of the
        // first line.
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
    public void OnlyWholeTagsVanish(string text, int glyphs)
    {
        generator.Populate(text, Settings(), new Vector2(1000, 100));
        // Each glyph has four vertices, and spaces have none. In "<b><i>x</b></i>" the pair of b
        // vanishes, while the crossing i stays as text: 3 + 1 + 4 = 8 glyphs. Links are plain text
        // with these settings, which makes 16.
        Assert.Equal(glyphs * 4, generator.Vertices.Length);
        // Characters of vanished tags count as visible too.
        Assert.Equal(text.Length, generator.VisibleCharacters);
    }

    [Fact]
    public void TheAnchorPlacesTheBlockAndEachLine()
    {
        var places = new (float left, float top)[9];
        for (var anchor = 0; anchor < 9; anchor++)
        {
            generator.Populate("wide line\nx", Settings() with { Anchor = (TextAnchor)anchor }, new Vector2(300, 200));
            // "wide line" and the line break take the indices 0 to 9, so character 10 is the x,
            // whose short line shows the horizontal alignment best.
            places[anchor] = (generator.Characters[10].CursorX, generator.Lines[0].Top);
        }
        var height = generator.PreferredHeight;
        var width = generator.Characters[10].Width;
        for (var anchor = 0; anchor < 9; anchor++)
        {
            // The remainder by 3 is the column and the quotient the row. Anchor 5 is column 2 and
            // row 1: the x ends at the right edge, and the block has half of the spare height
            // above it.
            Assert.Equal((300 - width) * (anchor % 3) / 2, places[anchor].left, 1f);
            Assert.Equal(-(200 - height) * (anchor / 3) / 2, places[anchor].top, 1f);
        }
    }

    /// <summary>A line counts when its letters fit, the air around them may not.</summary>
    [Theory]
    [InlineData(19, 0)]
    [InlineData(40, 13)]
    [InlineData(44, 19)]
    [InlineData(67, 24)]
    public void CharactersAreCountedAsFarAsTheyFit(float height, int visible)
    {
        // The width of 70 breaks the text after "three ". The tags count, so the lines end at 13
        // (3 + 5 + 4 + 1), at 19 with the line break, and at 24.
        generator.Populate("<b>three</b> short\nlines", Settings(20), new Vector2(70, height));
        Assert.Equal(3, generator.Lines.Length);
        Assert.Equal(visible, generator.VisibleCharacters);
    }

    [Fact]
    public void BestFitTakesTheLargestSizeThatFits()
    {
        var settings = Settings() with { BestFit = true, MinSize = 8, MaxSize = 60 };
        const string text = "Upgrade the castle to march further";
        var size = new Vector2(200, 60);
        generator.Populate(text, settings, size);
        var best = generator.FontSize;
        Assert.Equal(text.Length, generator.VisibleCharacters);
        // A result strictly between the limits shows that neither of them has decided it.
        Assert.InRange(best, 9, 59);
        generator.Populate(text, Settings(best + 1), size);
        Assert.True(generator.VisibleCharacters < text.Length);
        // No size fits: the smallest is used.
        generator.Populate(text, settings, new Vector2(20, 10));
        Assert.Equal(8, generator.FontSize);
    }

    [Fact]
    public void ATextFitsIntoItsPreferredSizeAtEveryScale()
    {
        // Scales such as 0.89 lead to sizes that are not whole pixels (17 × 0.89 = 15.13).
        // Rounding must not make a text too wide for its own preferred width, or it would break
        // into a second line.
        foreach (var scale in (float[])[0.5f, 0.89f, 1, 1.5f, 2.37f])
        {
            const string text = "Iron Gate 城堡 ที่นี่";
            var settings = Settings(17) with { PixelsPerUnit = scale };
            generator.Populate(text, settings, default);
            generator.Populate(text, settings, new Vector2(generator.PreferredWidth, generator.PreferredHeight));
            Assert.Equal(1, generator.Lines.Length);
            Assert.Equal(text.Length, generator.VisibleCharacters);
        }
    }

    [Fact]
    public void LinksKnowTheirTextAndPlace()
    {
        const string text = "Ask <link=\"player:7\"><b>Ann</b></link> or <link=b>Bob<link=c>!</link></link>";
        generator.Populate(text, Settings() with { Tags = TextTags.Rich }, new Vector2(1000, 100));
        Assert.Equal(["player:7", "b"], [generator.Links[0].Id, generator.Links[1].Id]);
        // A link inside another one is not a link: its tags remain part of the outer link's text,
        // and the outer one ends at the last closing tag.
        Assert.Equal("Bob<link=c>!</link>", text.Substring(generator.Links[1].Start, generator.Links[1].Length));
        // The start positions skip earlier occurrences of the same letter: from 40 on, r is the
        // one in "or", not the one in "player".
        Assert.Equal([-1, 0, -1, 1], [LinkUnder('k'), LinkUnder('A', 5), LinkUnder('r', 40), LinkUnder('B', 40)]);
        Assert.Equal(-1, generator.LinkAt(new Vector2(-5, -10)));

        int LinkUnder(char character, int from = 0)
        {
            var place = generator.Characters[text.IndexOf(character, from)];
            // Aims at the middle of the character, 10 below the top, which is inside a line of
            // size 20.
            return generator.LinkAt(new Vector2(place.CursorX + place.Width / 2, -10));
        }
    }

    [Fact]
    public void MarksTakeNoRoomAndDoNotTouch()
    {
        generator.Populate("ที่", Settings(100), new Vector2(1000, 1000));
        var characters = generator.Characters;
        Assert.Equal(0, characters[1].Width);
        // Index 3 lies behind the last character and gives the position where the text ends. The
        // vowel sign already stands there, so neither mark has moved the cursor.
        Assert.Equal(characters[3].CursorX, characters[1].CursorX);
        // With four vertices per glyph, 8 belongs to the third glyph, the tone, and 5 to the
        // second, the vowel.
        var vertices = generator.Vertices;
        // The pictures have an empty border of one pixel each.
        Assert.True(vertices[8].Position.y + 1 > vertices[5].Position.y - 1, "The tone stands above the vowel");
    }
}
