namespace Brimhold.Engine;

public enum LineType
{
    SingleLine,
    /// <summary>Long text wraps, and the enter key submits it.</summary>
    MultiLineSubmit,
    /// <summary>The enter key begins a new line.</summary>
    MultiLineNewline,
}

/// <summary>What may be typed into a field.</summary>
public enum ContentType
{
    Standard,
    Integer,
    Decimal,
    Alphanumeric,
    /// <summary>Letters, blanks, hyphens and apostrophes.</summary>
    Name,
    Email,
    /// <summary>Anything, but dots are shown.</summary>
    Password,
    /// <summary>Digits, shown as dots.</summary>
    Pin,
}

internal static class TextRules
{
    public static bool IsHidden(ContentType type) => type is ContentType.Password or ContentType.Pin;

    /// <summary>Whether a character may come to that place of the text.</summary>
    public static bool Allows(ContentType type, string text, int place, char character) => type switch
    {
        ContentType.Integer => IsDigitOrSign(text, place, character),
        ContentType.Decimal => IsDigitOrSign(text, place, character) || (character == '.' && !text.Contains('.')),
        ContentType.Alphanumeric => char.IsAsciiLetterOrDigit(character),
        ContentType.Name => char.IsLetter(character) || char.IsSurrogate(character) || character is ' ' or '-' or '\'' or '’',
        ContentType.Email => char.IsAsciiLetterOrDigit(character) || (character == '@' && !text.Contains('@')) || "!#$%&'*+-/=?^_`{|}~.".Contains(character),
        ContentType.Pin => char.IsAsciiDigit(character),
        _ => true,
    };

    private static bool IsDigitOrSign(string text, int place, char character) =>
        place == 0 && text.StartsWith('-') ? false : char.IsAsciiDigit(character) || (character == '-' && place == 0);
}
