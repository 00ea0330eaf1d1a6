using System;
using System.Globalization;
using ORN.Core;
using ORN.Foundation.Log;

namespace Brimhold.Sdk.Agreement;

public enum ORNRealNameMode
{
    /// <summary>The player may say who he is, or leave it.</summary>
    Gracefully = 0,

    /// <summary>He must, before he plays.</summary>
    Force = 1,
}

/// <summary>Which protections the law of the player's country asks for, and what is known of him.</summary>
public class ORNComplianceStatus
{
    private const string TAG = "ORNComplianceStatus";

    private static readonly string[] timesOfDay = ["H:mm", "H:mm:ss"];

    public bool IsRealNameVerificationEnable { get; set; }
    public ORNRealNameMode RealNameMode { get; set; }

    /// <summary>Guests are players who haven't said who they are.</summary>
    public bool IsGuestRestrictEnable { get; set; }
    public bool IsMinorsRestrictEnable { get; set; }

    /// <summary>Whoever has said who he is passes for an adult until that has been looked at.</summary>
    public bool IsVerifyingAsAdult { get; set; }
    public ORNRealNameVerificationResult? RealNameVerificationResult { get; set; }

    /// <summary>In Unix seconds; 0 when no rules were loaded.</summary>
    public long ServerTime { get; set; }

    /// <summary>The one that protects most.</summary>
    public static ORNComplianceStatus CreateDefaultStatus(ORNRealNameVerificationResult? realNameVerificationResult) => new()
    {
        IsRealNameVerificationEnable = true,
        RealNameMode = ORNRealNameMode.Force,
        IsGuestRestrictEnable = true,
        IsMinorsRestrictEnable = true,
        IsVerifyingAsAdult = true,
        RealNameVerificationResult = realNameVerificationResult,
    };

    /// <summary>Nothing is asked of the player.</summary>
    public static ORNComplianceStatus CreatePostponingStatus() => new() { IsVerifyingAsAdult = true };

    /// <summary>By the clock and the time zone of the device. Hours that can't be read restrict nobody.</summary>
    /// <returns>whether the player may not play now</returns>
    public static bool CheckViolation(ORNComplianceTimeRestriction? timeRestriction)
    {
        if (timeRestriction == null)
            return false;
        try
        {
            TimeSpan from = Parse(timeRestriction.Start), to = Parse(timeRestriction.End);
            var now = DateTimeOffset.FromUnixTimeSeconds(ORNSDKContext.GetNowTimeStamp()).ToLocalTime().TimeOfDay;
            UniformLogger.Debug(TAG, $"from:{from}, to:{to}, now:{now}");
            return !(to > from ? from <= now && now <= to : to < from && (now >= from || now <= to));
        }
        catch (FormatException e)
        {
            UniformLogger.Error(TAG, "CheckViolation Exception: " + e.Message);
            return false;
        }
    }

    private static TimeSpan Parse(string? time) => TimeOnly.ParseExact(time ?? "", timesOfDay, CultureInfo.InvariantCulture).ToTimeSpan();
}
