using System.Collections.Generic;
using ORN.Base.Foundation;

namespace ORN.Foundation.Net.HTTP.Request;

public sealed class HTTPRequestHeaders
{
    private readonly HTTPIgnoreCaseHeader header = new();

    /// <summary>A copy with all names in lower case.</summary>
    public Dictionary<string, string> GetHeaders() => header.GetHeaders();

    public void AddHeaders(IEnumerable<KeyValuePair<string, string>>? headers) => header.AddHeaders(headers);

    /// <summary>Replaces a header whose name differs only in case.</summary>
    public void AddHeader(string key, string value) => header.AddHeader(key, value);

    /// <returns>empty text for a header that isn't there</returns>
    public string GetValue(string key) => header.GetValue(key);

    public override string ToString() => header.ToString();
}
