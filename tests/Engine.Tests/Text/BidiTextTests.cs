/*
 * Checks how text in reading order becomes the order in which it is drawn from left to right, with
 * brackets, numbers, embedded directions and joined Arabic letters. The theories compare the
 * string from BidiText.ToVisual, and the last test looks at the characters of a paragraph, which
 * lead back to their place in the source.
 */
using System.Linq;
using Xunit;

namespace Brimhold.Engine.Tests;

public class BidiTextTests
{
    /// <summary>Hebrew letters stand for text that runs to the left: they have one shape only.</summary>
    [Theory]
    [InlineData("abc", "abc")]
    [InlineData("אבג", "גבא")]
    [InlineData("אב 12 גד", "דג 12 בא")]
    [InlineData("אב (גד) abc!", "!abc (דג) בא")]
    [InlineData("abc אב 1,5 גד.", "abc דג 1,5 בא.")]
    [InlineData("אב [x (ג) y]", "[y (ג) x] בא")]
    [InlineData("$5 אב -3%", "3%- בא $5")]
    [InlineData("a\u202Bבג d\u202Cש", "a\u202Bשd\u202C גב")]
    [InlineData("א \u2066b ג\u2069 ד", "ד \u2069b ג\u2066 א")]
    [InlineData("אב\nabc", "בא\nabc")]
    [InlineData("אב  ", "  בא")]
    [InlineData("א😀ב", "ב😀א")]
    [InlineData("א\u05B9ב", "בא\u05B9")]
    [InlineData("א👨‍👩‍👧ב", "ב👨‍👩‍👧א")]
    [InlineData("", "")]
    public void EverybodyReadsHisPartInHisOwnDirection(string text, string seen) => Assert.Equal(seen, BidiText.ToVisual(text));

    /// <summary>What stands left is seen left.</summary>
    [Theory]
    [InlineData("سلام", "FEE1 FEFC FEB3")]
    [InlineData("لا", "FEFB")]
    [InlineData("مَدّ", "FEAA 0651 FEE3 064E")]
    [InlineData("ب ب", "FE8F 0020 FE8F")]
    [InlineData("بـ", "0640 FE91")]
    [InlineData("بيت5", "0035 FE96 FEF4 FE91")]
    [InlineData("گچی", "FBFD FB7D FB94")]
    [InlineData("دار", "FEAD FE8D FEA9")]
    [InlineData("ﺳﻼﻡ", "FEE1 FEFC FEB3")]
    public void ArabicLettersJoin(string word, string shapes) =>
        Assert.Equal(shapes, string.Join(' ', BidiText.ToVisual(word).Select(c => ((int)c).ToString("X4"))));

    [Fact]
    public void ADrawnCharacterKnowsWhatItStandsFor()
    {
        var paragraph = Assert.Single(BidiText.Split("a سلام"));
        Assert.Equal((0, 0), (paragraph.BaseLevel, paragraph.Characters[0].Level));
        // Drawn from the left: a, the space, then the Arabic word backwards. Lam and alef (3 and
        // 4) merge into one shape, which has index 3 and length 2, so 4 is missing from the list.
        Assert.Equal([0, 1, 5, 3, 2], paragraph.Characters.Select(c => c.Index));
        Assert.Equal([1, 1, 1, 2, 1], paragraph.Characters.Select(c => c.Length));
        // Arabic letters start out in a class of their own, AL, and are R once the rules have been
        // applied.
        Assert.Equal(BidiClass.R, paragraph.Characters[2].Class);
        // The same line in the middle of an Arabic text begins at the right.
        Assert.EndsWith("a", new BidiParagraph("a سلام", 1).VisualText);
    }
}
