using System.Collections.Generic;
using System.Linq;
using Newtonsoft.Json.Linq;
using ORN.Base.Foundation.ORNObject;
using ORN.Foundation.Log;

namespace Brimhold.Sdk.Agreement;

/// <summary>Something that players sign: terms of service, privacy policy and the like.</summary>
public class ORNAgreement
{
    private const string TAG = "ORNAgreement";

    public int ID { get; set; }
    public string? Title { get; set; }

    /// <summary>What kind of document it is. The game's own list shows 1 to 3.</summary>
    public int Type { get; set; }
    public string? Version { get; set; }

    /// <summary>null when there is no page to open.</summary>
    public string? URL { get; set; }

    /// <summary>What the player taps on.</summary>
    public string? LocalizedName { get; set; }
    public int InnerVersion { get; set; }
    public bool ShowInSettingPage { get; set; }

    /// <summary>null for a link like all others.</summary>
    public ORNPolicyTextStyle? PolicyTextStyle { get; set; }

    /// <summary>How the agreement's link is drawn.</summary>
    public class ORNPolicyTextStyle
    {
        /// <summary>Such as <c>#ff0000</c>; as the service sent it, so it may be no colour at all.</summary>
        public string? Color { get; set; }
        public bool Bold { get; set; }
        public bool Italic { get; set; }
    }

    public static ORNAgreement CreateAgreement(JObject jObject)
    {
        UniformLogger.Debug(TAG, "CreateAgreement");
        var data = ORNJObjectSafe.Parse(jObject);
        return new ORNAgreement
        {
            ID = data.GetValue("id", 0),
            Title = data.GetValue<string>("title", null),
            Type = data.GetValue("type", 0),
            LocalizedName = data.GetValue<string>("typeLabel", null),
            ShowInSettingPage = data.GetValue("showInSettingPage", 0) == 1,
            Version = data.GetValue<string>("version", null),
            InnerVersion = data.GetValue("innerVersion", 0),
            URL = data.GetValue<string>("url", null),
            PolicyTextStyle = data.IsNull("style") ? null : new ORNPolicyTextStyle
            {
                Color = data.GetFiled<string>("style.color", null),
                Bold = data.GetFiled("style.bold", 0) == 1,
                Italic = data.GetFiled("style.italic", 0) == 1,
            },
        };
    }

    /// <summary>All that the service knows, in its order. One that can't be read must not keep the player from signing the others.</summary>
    public static List<ORNAgreement> CreateAgreements(ORNJObject data) =>
        [.. (data.JObject?["policies"] as JArray ?? []).OfType<JObject>().Select(CreateAgreement)];

    public static ORNAgreement? GetAgreementById(List<ORNAgreement>? agreements, int id) => agreements?.Find(agreement => agreement.ID == id);

    /// <summary>What says which edition was signed: for the service, and for what is kept.</summary>
    public JObject ToJObject() => new() { ["id"] = ID, ["version"] = Version, ["innerVersion"] = InnerVersion };
}

/// <summary>The agreements that hold for a player.</summary>
public class ORNAssignedAgreements
{
    public List<ORNAgreement>? Agreements { get; set; }
}

/// <summary>The question whether a player really wants to withdraw.</summary>
public class ORNAgreementTerminationAlert(string? title, string? caption, string? actionDismiss, string? actionTerminate)
{
    public string? LocalizedTitle { get; } = title;
    public string? LocalizedCaption { get; } = caption;
    public string? LocalizedActionDismiss { get; } = actionDismiss;
    public string? LocalizedActionTerminate { get; } = actionTerminate;
}
