namespace Brimhold.Sdk.Agreement;

/// <summary>What the law of the player's country asks of the game, and whether he has met it.</summary>
public class ORNComplianceStatus
{
    public bool IsRealNameVerificationEnable { get; set; }
    public bool IsGuestRestrictEnable { get; set; }
    public bool IsMinorsRestrictEnable { get; set; }
    public ORNRealNameVerificationResult? RealNameVerificationResult { get; set; }
}

/// <summary>How long and when a minor or a guest may play, and what he may spend.</summary>
public class ORNComplianceRestrictions;
