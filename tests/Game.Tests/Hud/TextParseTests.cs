/*
 * Feeds marked-up strings to the shared HUDTextParse instance and compares what each parse leaves
 * in it: units, plain text, colours and links. The results live in the parser's fields and the
 * next ParseText replaces them, so they are read right after the call. Entries of m_Sprites count
 * only up to m_SpriteCount.
 */
using System.Linq;
using Brimhold.Engine;
using Brimhold.Toolkit.Hud;
using Xunit;

namespace Brimhold.Game.Tests.Hud;

public sealed class TextParseTests
{
    /// <summary>
    /// A bracket with a number and # whose contents don't fit stays as written, as [4#] and the
    /// eight digits of [2#25500000] do. A bracket without them is dropped alone, so [x] leaves x].
    /// </summary>
    [Theory]
    // Letters stand for themselves; < > hold those of a link, { } signs with number and size, | is a new line, _ room.
    [InlineData("abc", "abc", "abc")]
    [InlineData("a\nb\\nc\\\\d\\x", "a|b|c\\d\\x", "a\nb\\nc\\\\d\\x")]
    [InlineData("[2#255000000]Hit[0#]!", "Hit!", "Hit!")]
    [InlineData("[4#1001;32;16;4]x", "{1001 32x16}x", "x")]
    [InlineData("[4#7]", "{7 0x0}", "")]
    [InlineData("[4#]", "[4#]", "[4#]")]
    [InlineData("[4#99999999999]", "{2147483647 0x0}", "")]
    [InlineData("[6#3;20;10]", "{3 20x10}", "")]
    [InlineData("[8#20-10]x", "_x", "x")]
    [InlineData("[8#20]x", "[8#20]x", "[8#20]x")]
    [InlineData("[x]", "x]", "x]")]
    [InlineData("[3#a]", "[3#a]", "[3#a]")]
    [InlineData("[2#25500000]", "[2#25500000]", "[2#25500000]")]
    [InlineData("[7#Shop;U:open]", "<Shop>", "Shop")]
    [InlineData("[7#Shop] now; or never]", "<Shop> now; or never]", "Shop now; or never]")]
    [InlineData("[7#[ff0000]Red[-] shop]!", "<Red shop>!", "Red shop!")]
    [InlineData("[7#Shop", "[7#Shop", "[7#Shop")]
    [InlineData("a[", "a", "a")]
    public void TagsBecomeUnits(string text, string units, string plain)
    {
        var parser = HUDTextParse.Instance;
        parser.ParseText(text);
        // Each letter of a link is a unit of its own: Shop first comes out as <S><h><o><p>, and
        // the Replace joins it to <Shop>.
        var found = string.Concat(parser.m_Sprites.Take(parser.m_SpriteCount).Select(unit => unit.CharType switch
        {
            UIFontUnitType.UnitType_Char => unit.ch.ToString(),
            UIFontUnitType.UnitType_Link => $"<{unit.ch}>",
            UIFontUnitType.UnitType_Enter => "|",
            UIFontUnitType.UnitType_Space => "_",
            _ => $"{{{unit.SpriteID} {unit.SpriteWidth}x{unit.SpriteHeight}}}",
        })).Replace("><", "");
        Assert.Equal((units, plain), (found, parser.m_szText));
    }

    [Fact]
    public void ColoursHoldUntilTheyEndAndStartAnewWithEachText()
    {
        var parser = HUDTextParse.Instance;
        Color32[] Colors(string text)
        {
            parser.ParseText(text);
            return [.. parser.m_Sprites.Take(parser.m_SpriteCount).Select(unit => unit.bCustomColor ? unit.CustomColor : default)];
        }
        Color32 red = new(255, 0, 0), pale = new(255, 255, 255, 128), green = new(0, 255, 0);
        // Tag 2 takes three digits each for red, green and blue, and 999 ends at 255. [0#] returns
        // to the colour outside, so c is red again and d has none.
        Assert.Equal([red, green, red, default], Colors("[2#999000000]a[2#000255000]b[0#]c[0#]d"));
        Assert.Equal((true, (Color)red, (Color)green), (parser.HasRichColor, parser.m_topColor, parser.m_richColor));
        // Tag 1 puts alpha first: 128, then three times 255.
        Assert.Equal([pale], Colors("[1#128255255255]x"));
        // A colour from tag 1 reaches m_richColor but leaves m_topColor white.
        Assert.Equal((Color.White, (Color)pale), (parser.m_topColor, parser.m_richColor));
        Colors("plain");
        Assert.Equal((false, Color.White, Color.White), (parser.HasRichColor, parser.m_topColor, parser.m_richColor));
    }

    [Fact]
    public void LongTextsAndLinksAreKept()
    {
        var parser = HUDTextParse.Instance;
        parser.ParseText(new string('a', 150) + "[7#Gate;F:open the gate]");
        // 150 letters and the four of Gate; the description makes no units.
        Assert.Equal(154, parser.m_SpriteCount);
        var link = Assert.Single(parser.m_CustomObj);
        Assert.Equal(("Gate", "open the gate", UIHyperlinkType.Underline_Flash), (link.m_szLink, link.m_szCustomDesc, link.m_HyperlinkType));
    }
}
