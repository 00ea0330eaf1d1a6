using System;

namespace Brimhold.Formats.Content;

/// <summary>An authored file can't be understood.</summary>
public sealed class ContentException(string message, int line = 0) : FormatException(message)
{
    public int Line { get; } = line;
}
