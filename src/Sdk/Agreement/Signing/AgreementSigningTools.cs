using System.Collections.Generic;
using System.Linq;
using Newtonsoft.Json.Linq;
using ORN.Base.Foundation.Extensions;

namespace Brimhold.Sdk.Agreement;

/// <summary>The forms in which lists of agreements and services are sent, kept and logged.</summary>
public static class AgreementSigningTools
{
    /// <summary>Without the services that the configuration doesn't name. Where it names none, the list itself comes back.</summary>
    public static List<string>? RemoveNotExistAgreement(List<string>? targetList, List<string>? dpsAgreements) =>
        targetList is not { Count: > 0 } || dpsAgreements is not { Count: > 0 } ? targetList : targetList.FindAll(dpsAgreements.Contains);

    public static string SafeListLog(List<string>? list) => string.Join(',', list ?? []);

    public static string ListToJsonArray(List<ORNAgreement>? agreements) =>
        new JArray((agreements ?? []).Select(agreement => agreement.ToJObject())).ToSimpleString();

    /// <summary>1 for what the player has agreed to, 0 for what he has refused. A name in both lists is refused.</summary>
    public static string ListToJsonObject(List<string>? agrees, List<string>? disagrees)
    {
        var choices = new JObject();
        foreach (var name in agrees ?? [])
            choices[name] = 1;
        foreach (var name in disagrees ?? [])
            choices[name] = 0;
        return choices.ToSimpleString();
    }
}
