using System.Globalization;

namespace Brimhold.Engine;

/// <summary>How good a place between two characters is for a new line.</summary>
internal enum LineBreak : byte
{
    None,
    /// <summary>Between two syllables of a script without blanks: taken when the line would otherwise stay half empty.</summary>
    Syllable,
    Word,
}

/// <summary>
/// Where lines may break: after blanks and hyphens, around Chinese and Japanese characters (but not before closing
/// or after opening punctuation), and in Thai between syllables, which it writes without blanks.
/// </summary>
internal static class LineBreaks
{
    private const string NeverFirst =
        "!%),.:;?]}¢°·’”†‡›℃、。々〉》」』】〕〗〞︰︱︳﹐﹑﹒﹓﹔﹕﹖﹘﹚﹜！），．：；？］｜｝～…‥ー" +
        "ぁぃぅぇぉっゃゅょゎァィゥェォッャュョヮヵヶゝゞヽヾ％－ๆฯ";

    private const string NeverLast = "([{£¥‘“‹〈《「『【〔〖〝﹙﹛＄（．［｛￡￥$#＃";

    /// <summary>Signs that belong to the character before them and take no room.</summary>
    public static bool IsMark(int character) =>
        character >= 0x300 && CharUnicodeInfo.GetUnicodeCategory(character) is UnicodeCategory.NonSpacingMark or UnicodeCategory.EnclosingMark;

    /// <summary>Characters that steer layout and are never drawn.</summary>
    public static bool IsInvisible(int character) =>
        character < 0x20 || character is 0x7F or 0xAD or 0xFEFF or (>= 0x200B and <= 0x200F) or (>= 0x202A and <= 0x202E)
            or (>= 0x2060 and <= 0x2069) or (>= 0xFE00 and <= 0xFE0F);

    /// <summary>No line begins with it.</summary>
    public static bool StaysBehind(int character) => Contains(NeverFirst, character);

    public static bool IsBlank(int character) => character is ' ' or '\t' or 0x3000 or (>= 0x2000 and <= 0x200A);

    /// <param name="next">The character behind the two; 0 when there is none.</param>
    public static LineBreak Between(int left, int right, int next)
    {
        if (IsBlank(right) || IsMark(right) || right == 0xA0 || left is 0xA0 or 0x202F or 0x2060 || right is 0x202F or 0x2060)
            return LineBreak.None;
        if (IsBlank(left) || left == 0x200B)
            return right >= 0x80 && StaysBehind(right) ? LineBreak.None : LineBreak.Word;
        if (left < 0x80 && right < 0x80)
            return left == '-' && char.IsAsciiLetter((char)right) ? LineBreak.Word : LineBreak.None;
        if (StaysBehind(right) || Contains(NeverLast, left))
            return LineBreak.None;
        if (IsIdeographic(left) || IsIdeographic(right))
            return LineBreak.Word;
        return IsThai(left) && IsThai(right) ? BetweenThai(left, right, next) : LineBreak.None;
    }

    private static bool Contains(string set, int character) => character <= char.MaxValue && set.Contains((char)character);

    private static bool IsIdeographic(int c) =>
        c is (>= 0x2E80 and <= 0x9FFF) or (>= 0xAC00 and <= 0xD7AF) or (>= 0xF900 and <= 0xFAFF)
            or (>= 0xFE30 and <= 0xFE4F) or (>= 0xFF00 and <= 0xFFEF) or (>= 0x20000 and <= 0x3FFFF);

    public static bool IsThai(int c) => c is >= 0xE00 and <= 0xE7F;

    /// <summary>
    /// Without a dictionary: a syllable surely begins at a vowel that stands before its consonant, and probably at a
    /// consonant with a vowel of its own, unless the two consonants are one of the usual pairs.
    /// </summary>
    private static LineBreak BetweenThai(int left, int right, int next)
    {
        // เ แ โ ใ ไ stand before their consonant; ะ า ำ ๅ stand behind it.
        if (left is >= 0xE40 and <= 0xE44 || IsThaiVowelBehind(right))
            return LineBreak.None;
        if (right is >= 0xE40 and <= 0xE44 || left is 0xE30 or 0xE33 or 0xE46 or 0xE2F)
            return LineBreak.Word;
        var hasVowel = IsThaiVowelBehind(next) || IsMark(next);
        var isPair = "กขคตทปผพซศส".Contains((char)left) && right is 'ร' or 'ล' or 'ว' || left is 'ห' or 'อ';
        return hasVowel && !isPair ? LineBreak.Syllable : LineBreak.None;
    }

    private static bool IsThaiVowelBehind(int c) => c is 0xE30 or 0xE32 or 0xE33 or 0xE45;
}
