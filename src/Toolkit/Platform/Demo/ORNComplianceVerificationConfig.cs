/*
 * Keeps the status and the restrictions of the last compliance check in one shared object. The
 * setters for the player's kinds replace both values together, while SetStatus and SetRestrictions
 * touch only their own. The questions are answered from the status at each call and have a
 * fallback for when there is none. The end of a game session drops the shared object, so take it
 * from SharedInstance() at each use: a kept reference would still show the former player.
 */
using System.Globalization;
using Brimhold.Engine;
using Brimhold.Sdk.Agreement;
using Quarn.Runtime;

namespace Plateform;

/// <summary>What the last check of the player's age and name has yielded.</summary>
[HiddenFromScripts]
public class ORNComplianceVerificationConfig
{
    /// <summary>
    /// Stands for "no result yet" in GetRealNameVerificationState, beside the SDK's own states cast
    /// to int.
    /// </summary>
    private const int Unknown = -99;

    private static ORNComplianceVerificationConfig? instance;

    private ORNComplianceStatus? status;
    private ORNComplianceRestrictions? restrictions;

    // The next player is another person.
    static ORNComplianceVerificationConfig() => GameSession.Ended += static () => instance = null;

    public string? ComplianceBackupTime { get; set; }

    /// <summary>When the answer was given, in Unix seconds; empty without one.</summary>
    public string RealNameBackupTime => Result is { } result ? (result.ExpiresAt - result.Duration).ToString(CultureInfo.InvariantCulture) : "";

    /// <summary>
    /// Null without a status and also when the status carries no result; the readers built on it
    /// then give an empty text, Unknown or false.
    /// </summary>
    private ORNRealNameVerificationResult? Result => status?.RealNameVerificationResult;

    public static ORNComplianceVerificationConfig SharedInstance() => instance ??= new ORNComplianceVerificationConfig();

    /// <summary>Keeps the restrictions.</summary>
    public void SetStatus(ORNComplianceStatus? status) => this.status = status;

    /// <summary>
    /// The null clears restrictions left by an earlier minor or guest.
    /// </summary>
    public void SetPostponingData(ORNComplianceStatus? status) => Set(status, null);
    public void SetAdultData(ORNComplianceStatus? status) => Set(status, null);
    public void SetMinorData(ORNComplianceStatus? status, ORNComplianceRestrictions? restrictions) => Set(status, restrictions);
    public void SetGuestData(ORNComplianceStatus? status, ORNComplianceRestrictions? restrictions) => Set(status, restrictions);
    public void SetRestrictions(ORNComplianceRestrictions? restrictions) => this.restrictions = restrictions;
    public ORNComplianceRestrictions? GetRestrictions() => restrictions;
    public ORNComplianceStatus? GetComplianceStatus() => status;
    /// <summary>
    /// Comparing with true turns a missing status into false.
    /// </summary>
    public bool IsEnableRealnameVerification() => status?.IsRealNameVerificationEnable == true;
    public bool IsEnableAntiAddiction() => status?.IsMinorsRestrictEnable == true;
    public bool IsEnableGuestRestrict() => status?.IsGuestRestrictEnable == true;
    public int GetRealNameVerificationState() => Result is { } result ? (int)result.State : Unknown;
    public bool IsMinor() => Result?.IsMinor == true;

    private void Set(ORNComplianceStatus? status, ORNComplianceRestrictions? restrictions) => (this.status, this.restrictions) = (status, restrictions);
}
