using System;
using System.Collections.Generic;
using System.Linq;
using System.Text.RegularExpressions;
using ORN.Base.Foundation.ORNObject;
using ORN.Foundation.Log;

namespace Brimhold.Sdk.Payment;

/// <summary>
/// Says which reports a channel doesn't want. The text holds rules, separated by #. A rule holds pairs of a member and a pattern, such as
/// <c>flow_stage=^pay$&amp;result_state=1</c>, and counts when all of them fit. A member that the report lacks fits, and so does a rule
/// without pairs.
/// </summary>
public sealed class ORNEventIgnoreFliterImpl
{
    private const string TAG = "ORNEventIgnoreFliter";

    /// <summary>The patterns come from a server.</summary>
    private static readonly TimeSpan longestSearch = TimeSpan.FromSeconds(1);

    private readonly List<Dictionary<string, string>> ignoreRegexs = [];

    public ORNEventIgnoreFliterImpl(string? ignoreRegex)
    {
        foreach (var rule in string.IsNullOrEmpty(ignoreRegex) ? [] : ignoreRegex.Split('#'))
        {
            Dictionary<string, string> pairs = [];
            foreach (var pair in rule.Split('&'))
            {
                if (pair.Split('=') is not [var name, var pattern, ..] || !pairs.TryAdd(name, pattern))
                    UniformLogger.Error(TAG, $"The rule \"{rule}\" has a pair that doesn't count: \"{pair}\"");
            }
            ignoreRegexs.Add(pairs);
        }
    }

    /// <exception cref="ArgumentException">A pattern is no regular expression.</exception>
    /// <exception cref="RegexMatchTimeoutException"></exception>
    public bool Ignore(ORNJObjectSafe value) => ignoreRegexs.Exists(rule => rule.All(pair =>
        value.IsNull(pair.Key) || Regex.IsMatch(value[pair.Key].ToString() ?? "", pair.Value, RegexOptions.None, longestSearch)));
}
