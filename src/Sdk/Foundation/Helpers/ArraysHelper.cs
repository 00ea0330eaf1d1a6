using System.Collections.Generic;
using System.Diagnostics.CodeAnalysis;

namespace ORN.Base.Foundation.Helper;

public static class ArraysHelper
{
    public static bool IsNullOrEmpty<T>([NotNullWhen(false)] IReadOnlyCollection<T>? array) => array is not { Count: > 0 };

    /// <summary>The items with commas between them, for logs.</summary>
    public static string PrintString<T>(IReadOnlyCollection<T>? array) => string.Join(',', array ?? []);
}
