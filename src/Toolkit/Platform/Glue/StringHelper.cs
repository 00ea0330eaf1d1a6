using System;
using System.Diagnostics.CodeAnalysis;
using System.Text;

namespace Plateform;

/// <summary>Questions about texts that may be missing.</summary>
public static class StringHelper
{
    public static bool IsEmpty([NotNullWhen(false)] string? text) => string.IsNullOrEmpty(text);

    /// <summary>In bytes.</summary>
    public static int Length(string text) => Encoding.UTF8.GetByteCount(text);

    public static byte[] Bytes(string text) => Encoding.UTF8.GetBytes(text);

    public static bool Equals(string? a, string? b) => string.Equals(a, b, StringComparison.Ordinal);

    public static bool StartWith(string? text, string? prefix) => text != null && prefix != null && text.StartsWith(prefix, StringComparison.Ordinal);
}
