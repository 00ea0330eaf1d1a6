using System;
using System.Collections.Generic;
using System.Linq;

namespace Brimhold.Formats.Content;

/// <summary>Tells whoever has misspelt a name what there is instead.</summary>
public static class NearNames
{
    private const int MostAlike = 3, MostAtAll = 12;

    /// <param name="onlyAlike">For names of which there are thousands.</param>
    /// <returns>The end of a message: the names that look like the wrong one, or all; empty when there is nothing to tell.</returns>
    public static string After(string wrong, IEnumerable<string> known, bool onlyAlike = false)
    {
        var names = known.Distinct().Order(StringComparer.Ordinal).ToList();
        var alike = names.Select(n => (Name: n, Distance: Distance(wrong, n))).Where(n => IsAlike(wrong, n.Name, n.Distance))
            .OrderBy(n => n.Distance).Take(MostAlike).Select(n => n.Name).ToList();
        var shown = alike.Count > 0 ? alike : onlyAlike ? [] : names.Take(MostAtAll).ToList();
        if (shown.Count == 0)
            return "";
        var more = alike.Count == 0 && names.Count > MostAtAll ? $" and {names.Count - MostAtAll} more" : "";
        return $"; there {(shown.Count == 1 ? "is" : "are")} {string.Join(", ", shown)}{more}";
    }

    private static bool IsAlike(string wrong, string name, int distance) =>
        distance < wrong.Length && distance <= Math.Max(1, wrong.Length / 3) || wrong.Length > 3 && name.Contains(wrong, StringComparison.OrdinalIgnoreCase);

    /// <summary>How many letters must be added, left out or changed to make one of the other, whatever their case.</summary>
    private static int Distance(string one, string other)
    {
        var row = new int[other.Length + 1];
        for (var j = 0; j <= other.Length; j++)
            row[j] = j;
        for (var i = 1; i <= one.Length; i++)
        {
            var corner = row[0];
            row[0] = i;
            for (var j = 1; j <= other.Length; j++)
            {
                var change = corner + (char.ToLowerInvariant(one[i - 1]) == char.ToLowerInvariant(other[j - 1]) ? 0 : 1);
                corner = row[j];
                row[j] = Math.Min(change, Math.Min(row[j], row[j - 1]) + 1);
            }
        }
        return row[other.Length];
    }
}
