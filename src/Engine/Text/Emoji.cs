using System;
using System.Buffers;
using System.Text;
using SkiaSharp;

namespace Brimhold.Engine;

/// <summary>
/// The coloured pictures that people write as characters. Several characters can be one picture: flags, families, tones of the skin.
/// </summary>
internal static class Emoji
{
    private const int Joiner = 0x200D, AsText = 0xFE0E, AsPicture = 0xFE0F, Keycap = 0x20E3;

    /// <summary>Of the older signs, those that are pictures without a mark that says so.</summary>
    private const string Pictures = "⌚⌛⏩⏪⏫⏬⏰⏳◽◾☔☕♈♉♊♋♌♍♎♏♐♑♒♓♿⚓⚡⚪⚫⚽⚾⛄⛅⛎⛔⛪⛲⛳⛵⛺⛽✅✊✋✨❌❎❓❔❕❗➕➖➗➰➿⬛⬜⭐⭕";

    /// <summary>One of these is in every text with a picture; the last three begin the pairs of the newer ones.</summary>
    private static readonly SearchValues<char> signs = SearchValues.Create([.. Pictures, (char)AsPicture, '\uD83C', '\uD83D', '\uD83E']);

    private static readonly Lazy<FontFace?> face = new(static () =>
        SKFontManager.Default.MatchCharacter(null, SKFontStyle.Normal, ["und-Zsye"], 0x1F600) is { } typeface
        && new FontFace(typeface, FontStyle.Normal) is { IsColored: true } face ? face : null);

    /// <summary>Whether it is worth looking for pictures: most texts have none.</summary>
    public static bool MayBeIn(ReadOnlySpan<char> text) => text.ContainsAny(signs);

    /// <param name="text">Begins with the character.</param>
    /// <param name="length">Of the character in the text; of the whole picture afterwards.</param>
    /// <returns>null when no picture begins here, and when the system has no font of them.</returns>
    public static FontGlyph? Read(ReadOnlySpan<char> text, int character, ref int length)
    {
        var next = length < text.Length ? text[length] : 0;
        if (next != AsPicture && (next == AsText || !IsPicture(character)))
            return null;
        if (Emoji.face.Value is not { } face)
            return null;
        var end = EndOf(text, character, length);
        if (end > length && face.FindWhole(text[..end]) is { } whole)
        {
            length = end;
            return whole;
        }
        return character < 0x80 ? null : face.Find(character);
    }

    private static bool IsPicture(int character) =>
        character is >= 0x1F000 and < 0x20000 || (character <= char.MaxValue && Pictures.Contains((char)character));

    private static int EndOf(ReadOnlySpan<char> text, int character, int end)
    {
        var isFlag = IsFlagLetter(character);
        while (end < text.Length)
        {
            Rune.DecodeFromUtf16(text[end..], out var rune, out var length);
            if (rune.Value == Joiner && end + length < text.Length)
            {
                Rune.DecodeFromUtf16(text[(end + length)..], out _, out var joined);
                length += joined;
            }
            else if (isFlag && IsFlagLetter(rune.Value))
            {
                isFlag = false;
            }
            else if (rune.Value is not (AsPicture or Keycap or (>= 0x1F3FB and <= 0x1F3FF) or (>= 0xE0020 and <= 0xE007F)))
            {
                break;
            }
            end += length;
        }
        return end;
    }

    private static bool IsFlagLetter(int character) => character is >= 0x1F1E6 and <= 0x1F1FF;
}
