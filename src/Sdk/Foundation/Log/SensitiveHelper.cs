using System.Diagnostics.CodeAnalysis;
using System.Text.RegularExpressions;

namespace ORN.Base.Foundation.Helper;

public static partial class SensitiveHelper
{
    /// <summary>Hides every 32 hexadecimal digits in a row: keys and tokens look like that.</summary>
    [return: NotNullIfNotNull(nameof(original))]
    public static string? Process(string? original) => original == null ? null : Digits().Replace(original, "******");

    /// <summary>For people who must tell keys apart without seeing them.</summary>
    public static string KeepLastSixKey(string? key) => key is { Length: > 6 } ? "******" + key[^6..] : "******";

    [GeneratedRegex("[0-9a-fA-F]{32}")]
    private static partial Regex Digits();
}
