/*
 * Gives the three identity headers as a plain dictionary, from the data centre or from the
 * caller's own values.
 */
using System.Collections.Generic;

namespace ORN.Core.Components.Service.Refactor.Module;

/// <summary>Who asks, for requests that don't go through the link service.</summary>
public static class HeaderModule
{
    public static Dictionary<string, string> ProvideDefaultRequestHeader()
    {
        var data = ComponentManager.DataCenterCmpt();
        // An unknown family becomes an empty header here, whereas DefaultRequestHeaders leaves it
        // out.
        return ProvideDefaultRequestHeader(data.GetUIID(), data.GetUDID(), data.Configuration.Family?.Entity?.Alias ?? "");
    }

    /// <summary>
    /// Takes uiid before udid, the reverse of DefaultRequestHeaders.
    /// </summary>
    public static Dictionary<string, string> ProvideDefaultRequestHeader(string uiid, string udid, string familyAlias) => new()
    {
        ["x-orn-uiid"] = uiid,
        ["x-orn-udid"] = udid,
        ["x-orn-family"] = familyAlias,
    };
}
