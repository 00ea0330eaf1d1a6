using System;
using System.Diagnostics.CodeAnalysis;
using System.Text.RegularExpressions;

namespace ORN.Base.Foundation.Helper;

public static partial class StringHelper
{
    public static bool IsEmpty([NotNullWhen(false)] string? text) => string.IsNullOrEmpty(text);

    public static bool IsEquals(string? txtLeft, string? txtRight) => txtLeft == txtRight;

    public static bool StartWith(string? txtLeft, string? startWith) =>
        txtLeft != null && startWith != null && txtLeft.StartsWith(startWith, StringComparison.Ordinal);

    /// <summary>Such as <c>#FFCC00</c>, or with a last pair for the opacity.</summary>
    public static bool IsColorString(string input) => ColorForm().IsMatch(input);

    /// <summary>Hands the text over in pieces of that length; the last one may be shorter.</summary>
    public static void CutOff(string str, int maxLength, Action<string>? action)
    {
        ArgumentOutOfRangeException.ThrowIfLessThan(maxLength, 1);
        var at = 0;
        for (; str.Length - at > maxLength; at += maxLength)
            action?.Invoke(str.Substring(at, maxLength));
        action?.Invoke(str[at..]);
    }

    [GeneratedRegex("^#([0-9a-fA-F]{6}|[0-9a-fA-F]{8})$")]
    private static partial Regex ColorForm();
}
