using ORN.Foundation.Matcher;

namespace ORN.Core.Components.Service;

/// <summary>The addresses of an application configuration, in the order in which they are tried.</summary>
public enum ORNCDNType
{
    Static = 0,
    Dynamic = 1,
    SND = 2,
}

/// <summary>One of the family's services.</summary>
/// <param name="domain">null without a packaged configuration: the host that is then asked doesn't exist.</param>
internal sealed class FamilyUrlMatcher(string service, string? domain) : BaseURLMatcher
{
    public override string Scheme() => "https";
    public override string Service() => service;
    public override string Domain() => domain ?? "error";
    public override string Path() => "";
}

internal sealed class AppConfMatcher(ORNCDNType cdnType, string[]? prefixes) : IURLMatcher
{
    /// <returns>empty text when there are not that many addresses</returns>
    public string URL() => prefixes != null && (int)cdnType < prefixes.Length ? prefixes[(int)cdnType].Trim() : "";
}
