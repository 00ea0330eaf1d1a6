using System;
using ORN.Foundation.Log;

namespace Brimhold.Sdk.Agreement;

/// <summary>How long and when a minor or a guest may play, and what he may spend. What is missing doesn't restrict him.</summary>
public partial class ORNComplianceRestrictions
{
    private const string TAG = "ORNComplianceRestrictions";

    public ORNComplianceDurationRestriction? DurationRestriction { get; set; }
    public ORNComplianceTimeRestriction? TimeRestriction { get; set; }
    public ORNPurchaseRestriction? PurchaseRestriction { get; set; }

    /// <summary>Explains the rules before the game begins.</summary>
    public string? AdvanceNotice { get; set; }

    public static ORNComplianceRestrictions CreateGuestRestrictions(ORNRealNameVerificationResult? result, ComplianceConfiguration configuration) =>
        configuration.GuestComplianceConfig is { } guest ? Create(result, guest, CreateGuestPurchaseRestriction(guest.PaymentCap)) : new();

    public static ORNComplianceRestrictions CreateMinorRestrictions(ORNRealNameVerificationResult? result, ComplianceConfiguration configuration) =>
        configuration.MinorsComplianceConfig is { } minors ? Create(result, minors, CreateMinorPurchaseRestriction(result, minors.StagedPaymentCap)) : new();

    public static ORNPurchaseRestriction? CreateGuestPurchaseRestriction(PaymentCap? paymentCap) => Create(paymentCap?.Cap, paymentCap?.Tip);

    /// <summary>A minor whose age nobody knows counts as one of the youngest.</summary>
    public static ORNPurchaseRestriction? CreateMinorPurchaseRestriction(ORNRealNameVerificationResult? result, StagedPaymentCap? stagedPaymentCap)
    {
        if (stagedPaymentCap == null)
            return null;
        var level = result?.JuvenilesLevel is { } known and not ORNJuvenilesLevel.Unknow ? known : ORNJuvenilesLevel.Level1;
        if (stagedPaymentCap.Stages.TryGetValue((int)level, out var stage))
            return Create(stage?.Cap, stage?.Tip);
        UniformLogger.Debug(TAG, $"Do not find stage in config.{level}");
        return null;
    }

    private static ORNComplianceRestrictions Create(ORNRealNameVerificationResult? result, ComplianceConfig rules, ORNPurchaseRestriction? purchases) => new()
    {
        DurationRestriction = ORNComplianceDurationRestriction.Create(result, rules.DurationAllowed),
        TimeRestriction = ORNComplianceTimeRestriction.Create(rules.PeriodAllowed),
        PurchaseRestriction = purchases,
        AdvanceNotice = rules.AdvanceNotice,
    };

    private static ORNPurchaseRestriction? Create(Cap? cap, ORNPurchaseRestriction.Text? tips)
    {
        var restriction = ORNPurchaseRestriction.Create(cap);
        restriction?.Tips = tips;
        return restriction;
    }
}

/// <summary>How long one may play.</summary>
public class ORNComplianceDurationRestriction
{
    public const float UNLIMITED = 0;
    public const int ROTATION_DEFAULT = 1;

    private const float LeastHours = 0.1f;

    /// <summary>In hours. 0 stands for no time left; so does anything shorter than six minutes.</summary>
    public float Duration { get; set => field = Math.Abs(value) < LeastHours ? 0 : value; }

    /// <summary>In how many days.</summary>
    public int Rotation { get; set; } = ROTATION_DEFAULT;

    public Text? Tips { get; set; }

    public static ORNComplianceDurationRestriction? Create(ORNRealNameVerificationResult? result, DurationAllowed? durationAllowed) => durationAllowed == null ? null : new()
    {
        Duration = result?.IsLegalHoliday == true ? durationAllowed.LegalHolidays : durationAllowed.General,
        Rotation = durationAllowed.Rotation,
        Tips = durationAllowed.Tip,
    };

    /// <summary>On the way, shortly before the end, at the end, and for whoever comes back after it.</summary>
    public class Text
    {
        public string? Staged { get; set; }
        public string? Alert { get; set; }
        public string? Executed { get; set; }
        public string? Restricted { get; set; }
    }
}

/// <summary>In which hours one may play, such as from 20:00 to 21:00. They may span midnight; equal ones are no time at all.</summary>
public class ORNComplianceTimeRestriction
{
    public string? Start { get; set; } = "";
    public string? End { get; set; } = "";
    public Text? Tips { get; set; }

    public static ORNComplianceTimeRestriction? Create(PeriodAllowed? periodAllowed) =>
        periodAllowed == null ? null : new() { Start = periodAllowed.From, End = periodAllowed.To, Tips = periodAllowed.Tip };

    /// <summary>Shortly before the end, at the end, and for whoever comes at another hour.</summary>
    public class Text
    {
        public string? Alert { get; set; }
        public string? Executed { get; set; }
        public string? Restricted { get; set; }
    }
}
