using System.Text;

namespace Quarn.Runtime.Util;

/// <summary>One reusable builder for short texts. For one thread at a time; it is yours only until the next <see cref="Acquire"/>.</summary>
public static class StringBuilderCache
{
    public const int MAX_BUILDER_SIZE = 360;

    private static StringBuilder? instance;

    public static StringBuilder Instance => instance ??= new StringBuilder(MAX_BUILDER_SIZE);

    /// <returns>The shared builder, emptied; a new one for a capacity above <see cref="MAX_BUILDER_SIZE"/>.</returns>
    public static StringBuilder Acquire(int capacity) =>
        capacity > MAX_BUILDER_SIZE ? new StringBuilder(capacity) : Instance.Clear();
}
