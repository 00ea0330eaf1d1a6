using System.Collections.Generic;
using System.Linq;
using ORN.Foundation.Helpers;
using ORN.Foundation.Log;

namespace ORN.Core.Components.Service.Refactor.Link;

public enum LinkRuleMode
{
    /// <summary>In the order of the list.</summary>
    General = 0,

    /// <summary>Beginning with the one that has worked, also after a restart.</summary>
    PickOver = 1,
}

/// <summary>A service's links, and which of them works.</summary>
/// <param name="fileName">Begins the rule's keys in the local storage.</param>
public sealed class LinkRule(string fileName, List<string> links)
{
    private const string TAG = "LinkRule";

    private string selectedLink = "";

    public LinkRuleMode RuleMode { get; set; }
    public List<string> Prefixes { get; } = links;

    /// <summary>The list's version: what is stored for another one doesn't count.</summary>
    public string UpdatedAt { get; set; } = "";

    private string PickedKey => fileName + "_pick_prefix";
    private string ModeKey => fileName + "_sal_rule_mode";
    private string VersionKey => fileName + "_updated_at";

    /// <summary>A new list, in the order in which they are to be tried.</summary>
    public List<string> GetLinks()
    {
        var first = 0;
        if (RuleMode == LinkRuleMode.PickOver && LocalStorage.ReadString(VersionKey) == UpdatedAt)
            first = Prefixes.IndexOf(LocalStorage.ReadString(PickedKey));
        List<string> links = first > 0 ? [.. Prefixes.Skip(first), .. Prefixes.Take(first)] : [.. Prefixes];
        UniformLogger.Info(TAG, $"GetLinks mode:{RuleMode} {string.Join(' ', links)}");
        return links;
    }

    /// <returns>empty text while none has answered in this run</returns>
    public string GetSelectedLink() => selectedLink;

    public void SetSelectedLink(string link)
    {
        if (link == selectedLink)
            return;
        UniformLogger.Info(TAG, "SetSelectedLink:" + link);
        selectedLink = link;
        if (RuleMode == LinkRuleMode.PickOver)
            UpdatePersistentInfo(link, nameof(LinkRuleMode.PickOver), UpdatedAt);
        else if (LocalStorage.ReadString(ModeKey) == nameof(LinkRuleMode.PickOver))
            UpdatePersistentInfo("", "", "");
    }

    /// <summary>Later requests look for a working link anew.</summary>
    public void ClearSelectedLink() => selectedLink = "";

    public void UpdatePersistentInfo(string pickPrefix, string salRuleModeName, string updatedAt)
    {
        UniformLogger.Info(TAG, "UpdatePersistentInfo:" + PickedKey);
        LocalStorage.WriteString(PickedKey, pickPrefix);
        LocalStorage.WriteString(ModeKey, salRuleModeName);
        LocalStorage.WriteString(VersionKey, updatedAt);
    }
}
