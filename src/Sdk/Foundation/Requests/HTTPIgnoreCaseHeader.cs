using System;
using System.Collections.Generic;
using System.Linq;

namespace ORN.Base.Foundation;

/// <summary>HTTP headers. Names keep the case in which they were added and are looked up without regard to it.</summary>
public class HTTPIgnoreCaseHeader
{
    private IDictionary<string, string> headers = null!;

    /// <summary>Whether the map itself finds names in any case. One that was given may not.</summary>
    private bool isOwnMap;

    public HTTPIgnoreCaseHeader() : this(null)
    {
    }

    /// <param name="dict">Used as it is, not copied.</param>
    public HTTPIgnoreCaseHeader(IDictionary<string, string>? dict) => SetHeaders(dict);

    /// <inheritdoc cref="HTTPIgnoreCaseHeader(IDictionary{string, string}?)"/>
    public void SetHeaders(IDictionary<string, string>? dict) =>
        (headers, isOwnMap) = (dict ?? new Dictionary<string, string>(StringComparer.OrdinalIgnoreCase), dict == null);

    /// <summary>A copy with all names in lower case.</summary>
    public Dictionary<string, string> GetHeaders()
    {
        var result = new Dictionary<string, string>(headers.Count);
        foreach ((var key, var value) in headers)
            result[key.ToLowerInvariant()] = value;
        return result;
    }

    public bool IsNullOrEmpty() => headers.Count == 0;

    /// <summary>Replaces a header whose name differs only in case.</summary>
    public void AddHeader(string key, string value)
    {
        Remove(key);
        headers[key] = value;
    }

    public void AddHeaders(IEnumerable<KeyValuePair<string, string>>? dict)
    {
        foreach ((var key, var value) in dict ?? [])
            AddHeader(key, value);
    }

    public bool ContainsKey(string key) => Find(key) != null;

    public bool Remove(string key) => Find(key) is { } found && headers.Remove(found);

    /// <returns>empty text for a header that isn't there</returns>
    public string GetValue(string key) => Find(key) is { } found ? headers[found] : "";

    public override string ToString() => string.Concat(headers.Select(header => $"{header.Key}:{header.Value} | "));

    private string? Find(string key)
    {
        if (headers.ContainsKey(key))
            return key;
        if (isOwnMap)
            return null;
        foreach (var known in headers.Keys)
        {
            if (known.Equals(key, StringComparison.OrdinalIgnoreCase))
                return known;
        }
        return null;
    }
}
