using Brimhold.Sdk.Payment;
using Brimhold.Sdk.Services;
using ORN.Core.Error;

namespace Brimhold.Sdk.Agreement;

/// <summary>Hears whether the law lets the player in now. The texts of the restrictions may hold tags of their own.</summary>
public interface IORNComplianceClearListener
{
    bool RemoveRichTextTags { get; }
    void OnPostponing(ORNComplianceStatus? status);
    void OnAdult(ORNComplianceStatus? status);
    void OnVerifying(ORNComplianceStatus? status, ORNComplianceRestrictions? restrictions);
    void OnMinor(ORNComplianceStatus? status, ORNComplianceRestrictions? restrictions);
    void OnFail(ORNError error, ORNComplianceStatus? status, ORNComplianceRestrictions? restrictions);
    void OnGuest(ORNComplianceStatus? status, ORNComplianceRestrictions? restrictions);
    void DidFailBack(string log);
}

public interface ORNCompliance;

public delegate void ORNVerificationPanelDelegate(ORNError error);

public class ORNComplianceImpl : FutureModule, ORNCompliance
{
    /// <summary>There is no panel yet, which callers hear at once.</summary>
    public void ShowRealNamePanel(ORNVerificationPanelDelegate? done) => done?.Invoke(ORNError.Error("no_service"));
}

public class ORNComplianceUIImpl : FutureModule
{
    /// <summary>Tells the player which limit has kept him from paying.</summary>
    public virtual void ShowPurchaseRestrictionPanel(ORNPurchaseRestrictionRuleImposedOn? ruleImposedOn)
    {
    }
}

public enum ORNRealNameVerificationState
{
    Sumbitted = 0,
    Authorized = 1,
    Denied = 2,
    Unauthorized = -1,
    Exempted = -2,
    Unknown = -99,
}

public class ORNRealNameVerificationResult
{
    public ORNRealNameVerificationState State { get; set; }
    public bool IsMinor { get; set; }

    /// <summary>For how long the answer counts, in seconds.</summary>
    public long Duration { get; set; }

    /// <summary>In Unix seconds.</summary>
    public long ExpiresAt { get; set; }
}

/// <summary>An answer that was kept.</summary>
public class ORNRealNameVerificationResultBackup
{
    public ORNRealNameVerificationResult? RealNameVerificationResult { get; set; }
}

public interface ORNRealNameVerificationListener
{
    void OnSuccess(ORNRealNameVerificationResult result);

    /// <param name="result">The last good answer; null when there is none.</param>
    void OnFailed(ORNError error, ORNRealNameVerificationResultBackup? result);
}
