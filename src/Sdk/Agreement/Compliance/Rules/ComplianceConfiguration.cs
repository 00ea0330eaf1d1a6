using System;
using System.Globalization;
using ORN.Base.Foundation.ORNObject;
using ORN.Foundation.Log;

namespace Brimhold.Sdk.Agreement;

/// <summary>
/// The publisher's rules for minors and for players who haven't said who they are. A part that is missing, or can't be read, restricts nobody.
/// </summary>
public class ComplianceConfiguration
{
    public bool On { get; set; }
    public RealNameConfig? RealNameConfig { get; set; }
    public GuestComplianceConfig? GuestComplianceConfig { get; set; }
    public VerifyingConfig? VerifyingConfig { get; set; }
    public MinorsComplianceConfig? MinorsComplianceConfig { get; set; }

    /// <returns>null for what is no such document</returns>
    public static ComplianceConfiguration? Create(string? configRawData) => ComplianceBlock.Try("ORNComplianceConfiguration", () =>
    {
        var rules = ORNJObjectUnsafe.Parse(configRawData ?? "");
        return new ComplianceConfiguration
        {
            On = rules.GetValue("on", 0) != 0,
            RealNameConfig = RealNameConfig.Create(rules),
            MinorsComplianceConfig = MinorsComplianceConfig.Create(rules),
            GuestComplianceConfig = GuestComplianceConfig.Create(rules),
            VerifyingConfig = VerifyingConfig.Create(rules),
        };
    });
}

/// <summary>Whether, and how strictly, players have to say who they are.</summary>
public class RealNameConfig
{
    private const string Gracefully = "gracefully";

    public bool On { get; set; }

    /// <summary>For <see cref="ComplianceHelper.GetMode"/>; null when the rules don't say.</summary>
    public string? Mode { get; set; }

    public static RealNameConfig? Create(ORNJObject rules) => rules.IsNull("realname") ? null : ComplianceBlock.Try(nameof(RealNameConfig), () =>
    {
        var block = ORNJObjectUnsafe.Parse(rules["realname"].ToString() ?? "");
        return new RealNameConfig
        {
            On = block.GetValue("on", 0) != 0,
            Mode = block.IsNull("mode") ? null : block["mode"].ToString() == Gracefully ? Gracefully : ComplianceHelper.Force,
        };
    });
}

/// <summary>What counts for players whose papers are still being looked at.</summary>
public class VerifyingConfig
{
    public bool AsAdult { get; set; } = true;

    public static VerifyingConfig? Create(ORNJObject rules) => ComplianceBlock.Read(nameof(VerifyingConfig), rules, "verifying",
        block => new VerifyingConfig { AsAdult = block.IsNull("asAdult") || block.GetValue("asAdult", 0) == 1 });
}

/// <summary>What minors and guests have in common.</summary>
public class ComplianceConfig
{
    public bool On { get; set; }
    public PeriodAllowed? PeriodAllowed { get; set; }
    public DurationAllowed? DurationAllowed { get; set; }
    public string? AdvanceNotice { get; set; }

    private protected void Fill(ORNJObject block)
    {
        On = block.GetValue("on", 0) != 0;
        PeriodAllowed = PeriodAllowed.Create(block);
        DurationAllowed = DurationAllowed.Create(block);
        AdvanceNotice = block.GetValue<string>("advanceNotice", null);
    }
}

public class MinorsComplianceConfig : ComplianceConfig
{
    public StagedPaymentCap? StagedPaymentCap { get; set; }

    public static MinorsComplianceConfig? Create(ORNJObject rules) => ComplianceBlock.Read("ORNMinorsComplianceConfig", rules, "minors", block =>
    {
        var config = new MinorsComplianceConfig { StagedPaymentCap = StagedPaymentCap.Create(block) };
        config.Fill(block);
        return config;
    });
}

public class GuestComplianceConfig : ComplianceConfig
{
    public PaymentCap? PaymentCap { get; set; }

    public static GuestComplianceConfig? Create(ORNJObject rules) => ComplianceBlock.Read("ORNGuestComplianceConfig", rules, "guest", block =>
    {
        var config = new GuestComplianceConfig { PaymentCap = PaymentCap.Create(block) };
        config.Fill(block);
        return config;
    });
}

/// <summary>The hours in which one may play, by the player's own clock.</summary>
public class PeriodAllowed
{
    /// <summary>Of a day that never begins: a rule without a bound restricts nobody.</summary>
    private const string Missing = "24:00";

    public ORNComplianceTimeRestriction.Text? Tip { get; set; }
    public string From { get; set; } = Missing;
    public string To { get; set; } = Missing;

    public static PeriodAllowed? Create(ORNJObject parent) => ComplianceBlock.Read("ORNPeriodAllowed", parent, "periodAllowed", block =>
    {
        var period = new PeriodAllowed
        {
            Tip = ComplianceBlock.Child(block, "text") is not { } texts ? null : new ORNComplianceTimeRestriction.Text
            {
                Alert = texts.GetValue("alert", ""),
                Executed = texts.GetValue("executed", ""),
                Restricted = texts.GetValue("restricted", ""),
            },
            From = block.GetValue("from", Missing)!,
            To = block.GetValue("to", Missing)!,
        };
        return period.IsValid() ? period : null;
    });

    public bool IsValid() => IsValid(From) && IsValid(To);

    public static bool IsValid(string timeFormat) =>
        timeFormat.Split(':') is [var hour, var minute] && IsWithin(hour, 24) && IsWithin(minute, 60);

    private static bool IsWithin(string number, int most) =>
        int.TryParse(number, NumberStyles.Integer, CultureInfo.InvariantCulture, out var value) && value >= 0 && value <= most;
}

/// <summary>How long one may play, in hours.</summary>
public class DurationAllowed
{
    public ORNComplianceDurationRestriction.Text? Tip { get; set; }
    public float General { get; set; }
    public float LegalHolidays { get; set; }

    /// <summary>In how many days.</summary>
    public int Rotation { get; set; }

    public static DurationAllowed? Create(ORNJObject parent) => ComplianceBlock.Read("ORNDurationAllowed", parent, "durationAllowed", block => new DurationAllowed
    {
        Tip = ComplianceBlock.Child(block, "text") is not { } texts ? null : new ORNComplianceDurationRestriction.Text
        {
            Alert = texts.GetValue("alert", ""),
            Executed = texts.GetValue("executed", ""),
            Staged = texts.GetValue("staged", ""),
            Restricted = texts.GetValue("restricted", ""),
        },
        General = block.GetValue("general", 0f),
        LegalHolidays = block.GetValue("legalHolidays", 0f),
        Rotation = block.GetValue("rotation", 0),
    });
}

public static class ComplianceHelper
{
    internal const string Force = "force";

    public static ORNRealNameMode GetMode(string? name) => name == Force ? ORNRealNameMode.Force : ORNRealNameMode.Gracefully;
}

/// <summary>Reads the parts of the rules. One that fails doesn't cost the others.</summary>
internal static class ComplianceBlock
{
    public static T? Read<T>(string tag, ORNJObject parent, string key, Func<ORNJObject, T?> read) where T : class =>
        Child(parent, key) is { } block ? Try(tag, () => read(block)) : null;

    /// <summary>An object, also one that was written as text. Anything else reads like an empty one.</summary>
    public static ORNJObject? Child(ORNJObject parent, string key) => parent.IsNull(key) ? null : ORNJObjectSafe.Parse(parent[key].ToString());

    public static T? Try<T>(string tag, Func<T?> read) where T : class
    {
        try
        {
            return read();
        }
        catch (Exception e)
        {
            UniformLogger.Warn(tag, "", e);
            return null;
        }
    }
}
