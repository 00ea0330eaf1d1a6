using System;
using System.Collections.Generic;
using System.Text.RegularExpressions;
using ORN.Foundation.Log;

namespace Brimhold.Sdk.Services.Events;

/// <summary>
/// Regular expressions that came from a server. One that can't be read matches nothing, and neither does one any longer that has twice taken
/// too much of a frame.
/// </summary>
internal sealed class ServerPatterns
{
    private const string TAG = "ServerPatterns";

    private static readonly TimeSpan patience = TimeSpan.FromMilliseconds(5);

    private readonly Dictionary<string, Regex?> known = [];

    /// <summary>Looks for the pattern anywhere in the text.</summary>
    public bool Matches(string pattern, string text)
    {
        if (!known.TryGetValue(pattern, out var regex))
            known[pattern] = regex = Read(pattern);
        if (regex == null)
            return false;
        // The first search also prepares the code for it, which alone can take longer than this.
        if ((Search(regex, text) ?? Search(regex, text)) is { } isFound)
            return isFound;
        UniformLogger.Warn(TAG, $"The pattern {pattern} takes too long and is left out from now on");
        known[pattern] = null;
        return false;
    }

    /// <returns>null when it takes too long</returns>
    private static bool? Search(Regex regex, string text)
    {
        try
        {
            return regex.IsMatch(text);
        }
        catch (RegexMatchTimeoutException)
        {
            return null;
        }
    }

    private static Regex? Read(string pattern)
    {
        try
        {
            return new Regex(pattern, RegexOptions.CultureInvariant, patience);
        }
        catch (ArgumentException e)
        {
            UniformLogger.Warn(TAG, $"{pattern} is no pattern", e);
            return null;
        }
    }
}
