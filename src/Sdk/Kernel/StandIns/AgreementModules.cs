using Brimhold.Sdk.Services;
using ORN.Core.Error;

namespace Brimhold.Sdk.Agreement;

public delegate void ORNSigningDelegate(ORNError error);

public abstract class ORNAgreementSigningUIDelegate;

/// <summary>There is nothing to sign yet.</summary>
public class ORNAgreementSigningImpl : FutureModule
{
    public void Sign(ORNSigningDelegate? signed) => signed?.Invoke(ORNError.NoneError());
}

public interface ORNAgreementSigningUIV2;

public class ORNAgreementSigningUIImpl : FutureModule, ORNAgreementSigningUIV2
{
    public void SetAsCorla(ORNAgreementSigningUIDelegate? uiDelegate)
    {
    }
}

public interface ORNCompliance;

public class ORNComplianceImpl : FutureModule, ORNCompliance;

public class ORNComplianceUIImpl : FutureModule;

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
