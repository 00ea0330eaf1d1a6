/*
 * Turns one panel section of the service's answer into the agreements to sign and the texts around
 * them. Both public creators run through the common one, which reads all known policies first and
 * then looks up the panel's ids among them. A missing panel or missing labels end the reading
 * early, with whatever is filled by then. The option and status classes share the helpers for
 * finding the panel, an agreement and a number, so a change to what counts as an id reaches
 * checkboxes and consents too.
 */
using System.Collections.Generic;
using System.Globalization;
using System.Linq;
using Newtonsoft.Json.Linq;
using ORN.Base.Foundation.ORNObject;

namespace Brimhold.Sdk.Agreement;

/// <summary>What one panel shows and the player signs there. All texts may be missing.</summary>
public class ORNAgreementSigningFile
{
    private List<ORNAgreement>? agreements;

    public string? LocalizedTitle { get; set; }
    public string? LocalizedCaption { get; set; }
    public string? LocalizedActionSign { get; set; }
    public string? LocalizedActionRefuse { get; set; }
    public string? LocalizedAgreeAllPolicies { get; set; }
    public string? LocalizedActionMoreInfo { get; set; }
    public string? LocalizedActionAcceptionAll { get; set; }

    /// <summary>For the panel at the start.</summary>
    public static ORNAgreementSigningFile CreateAgreementSigningFileV2(ORNJObject data) => CreateAgreementSigningFileCommon(data, false);

    public static ORNAgreementSigningFile CreateAgreementSigningFileForSettingV2(ORNJObject data) => CreateAgreementSigningFileCommon(data, true);

    public static ORNAgreementSigningFile CreateAgreementSigningFileCommon(ORNJObject data, bool isSetting)
    {
        var known = ORNAgreement.CreateAgreements(data);
        var file = new ORNAgreementSigningFile();
        if (Panel(data, isSetting) is not { } panel)
            return file;
        // Ids keep the panel's order, and OfType drops the nulls that Find gives. With policies 1
        // and 2, the ids [2, 9, "1"] give agreements 2 and 1. A panel without usable ids leaves an
        // empty list, not null.
        file.agreements = [.. ((panel["policyIds"] as JArray) ?? []).Select(id => Find(known, id)).OfType<ORNAgreement>()];
        // The list is already set here, so a panel without labels still has its agreements, and
        // only its texts stay null.
        if (panel["displayLabels"] is not JObject labels)
            return file;
        var texts = ORNJObjectSafe.Parse(labels);
        file.LocalizedTitle = texts.GetValue<string>("title", null);
        file.LocalizedCaption = texts.GetValue<string>("content", null);
        file.LocalizedActionSign = texts.GetValue<string>("labelForSubmit", null);
        file.LocalizedActionRefuse = texts.GetValue<string>("labelForRejectAll", null);
        file.LocalizedAgreeAllPolicies = texts.GetValue<string>("labelForCheckAllWithOneClick", null);
        file.LocalizedActionMoreInfo = texts.GetValue<string>("labelForMoreInfo", null);
        file.LocalizedActionAcceptionAll = texts.GetValue<string>("labelForAcceptAll", null);
        return file;
    }

    /// <summary>In the order of the panel; null when the service has sent no panel.</summary>
    public List<ORNAgreement>? GetAgreements() => agreements;

    public void SetAgreements(List<ORNAgreement>? agreements) => this.agreements = agreements;

    /// <summary>
    /// The cast turns a missing section, a JSON null and any other kind of value into null alike,
    /// so callers have one case to check.
    /// </summary>
    internal static JObject? Panel(ORNJObject data, bool isSetting) => data.JObject?[isSetting ? "popUpDataForSettingPage" : "popUpData"] as JObject;

    /// <returns>null for what is no id, and for one that nothing has</returns>
    internal static ORNAgreement? Find(List<ORNAgreement> known, JToken id) => ReadInt(id) is { } number ? ORNAgreement.GetAgreementById(known, number) : null;

    /// <returns>null for what is no whole number</returns>
    internal static int? ReadInt(JToken value) => value.Type == JTokenType.Boolean ? ((bool)value ? 1 : 0)
        : int.TryParse(value.ToString(), NumberStyles.AllowLeadingSign, CultureInfo.InvariantCulture, out var number) ? number : null;
}
