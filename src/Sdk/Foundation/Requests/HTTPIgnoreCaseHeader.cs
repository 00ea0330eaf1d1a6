using System;
using System.Collections;
using System.Collections.Generic;
using System.Linq;

namespace ORN.Base.Foundation;

/// <summary>HTTP headers. Names keep the case in which they were added and are looked up without regard to it.</summary>
public class HTTPIgnoreCaseHeader : IEnumerable<KeyValuePair<string, string>>
{
    /// <summary>There are about a dozen: to look through them costs less than a map.</summary>
    private readonly List<KeyValuePair<string, string>> headers = [];

    public HTTPIgnoreCaseHeader()
    {
    }

    public HTTPIgnoreCaseHeader(IEnumerable<KeyValuePair<string, string>>? headers) => SetHeaders(headers);

    public void SetHeaders(IEnumerable<KeyValuePair<string, string>>? headers)
    {
        this.headers.Clear();
        this.headers.AddRange(headers ?? []);
    }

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
        headers.Add(new(key, value));
    }

    public void AddHeaders(IEnumerable<KeyValuePair<string, string>>? dict)
    {
        foreach ((var key, var value) in dict ?? [])
            AddHeader(key, value);
    }

    public bool ContainsKey(string key) => Find(key) >= 0;

    public bool Remove(string key)
    {
        var known = Find(key);
        if (known >= 0)
            headers.RemoveAt(known);
        return known >= 0;
    }

    /// <returns>empty text for a header that isn't there</returns>
    public string GetValue(string key) => Find(key) is >= 0 and var known ? headers[known].Value : "";

    public override string ToString() => string.Concat(headers.Select(header => $"{header.Key}:{header.Value} | "));

    IEnumerator<KeyValuePair<string, string>> IEnumerable<KeyValuePair<string, string>>.GetEnumerator() => headers.GetEnumerator();
    IEnumerator IEnumerable.GetEnumerator() => headers.GetEnumerator();

    private int Find(string key)
    {
        for (var i = 0; i < headers.Count; i++)
        {
            if (headers[i].Key.Equals(key, StringComparison.OrdinalIgnoreCase))
                return i;
        }
        return -1;
    }
}
