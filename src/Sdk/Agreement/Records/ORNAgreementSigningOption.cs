using System.Collections.Generic;
using System.Linq;
using Newtonsoft.Json.Linq;
using ORN.Base.Foundation.ORNObject;
using ORN.Foundation.Log;

namespace Brimhold.Sdk.Agreement;

/// <summary>A box that the player ticks or leaves alone: the use of his data by one service.</summary>
public class ORNAgreementSigningOption
{
    private const string TAG = "ORNAgreementSigningOption";

    /// <summary>A name between two "#" stands where the link to that agreement goes.</summary>
    public string? lable { get; set; }

    /// <summary>By the names in the text, in the service's order; null for an agreement that nobody knows.</summary>
    public Dictionary<string, ORNAgreement?>? agreements { get; set; }

    /// <summary>1 when nobody gets on without it.</summary>
    public int required { get; set; }
    public string? Desc { get; set; }
    public string? ItemId { get; set; }

    /// <summary>For the panel at the start.</summary>
    public static List<ORNAgreementSigningOption> CreateAgreementSigningOptionsV2(ORNJObject data) => CreateAgreementSigningV2(data, false);

    public static List<ORNAgreementSigningOption> CreateAgreementSigningOptionsForSettingV2(ORNJObject data) => CreateAgreementSigningV2(data, true);

    public static List<ORNAgreementSigningOption> CreateAgreementSigningV2(ORNJObject data, bool isSetting)
    {
        var known = ORNAgreement.CreateAgreements(data);
        var boxes = ORNAgreementSigningFile.Panel(data, isSetting)?["checkboxes"] as JArray ?? [];
        List<ORNAgreementSigningOption> options = [.. boxes.OfType<JObject>().Select(box => Read(box, known))];
        foreach (var option in options)
            UniformLogger.Debug(TAG, $"agreementSigningOption:{option}");
        return options;
    }

    public static ORNAgreement? GetAgreement(int searchID, List<ORNAgreement>? agreements) => ORNAgreement.GetAgreementById(agreements, searchID);

    public override string ToString() => $"lable:{lable},required:{required},Desc:{Desc},ItemId:{ItemId},agreements:"
        + string.Concat((agreements ?? []).Select(pair => $"{pair.Key}:{pair.Value},"));

    private static ORNAgreementSigningOption Read(JObject box, List<ORNAgreement> known)
    {
        var data = ORNJObjectSafe.Parse(box);
        return new ORNAgreementSigningOption
        {
            lable = data.GetValue<string>("label", null),
            required = data.GetValue("required", 0),
            Desc = data.GetValue<string>("desc", null),
            ItemId = data.GetValue<string>("item_id", null),
            agreements = (box["policyIds"] as JObject)?.Properties().ToDictionary(name => name.Name, name => ORNAgreementSigningFile.Find(known, name.Value)),
        };
    }
}
