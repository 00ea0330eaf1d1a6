using System.Globalization;
using Newtonsoft.Json.Linq;
using ORN.Core.Error;
using ORN.Foundation.Log;

namespace Brimhold.Sdk.Agreement;

/// <summary>Remembers which parts of an answer are old ones.</summary>
public class FailBack
{
    private const string Latest = "latest";

    public JObject Log { get; } = [];
    public bool IsBackup { get; set; }

    /// <param name="timestamp">When it was stored, in Unix seconds; null for a fresh one.</param>
    public void PutLog(string name, long? timestamp)
    {
        Log[name] = timestamp?.ToString(CultureInfo.InvariantCulture) ?? Latest;
        IsBackup |= timestamp != null;
    }

    public override string ToString() => Log.ToString();
}

public delegate void ComplianceRealNameVerifyResultCB(ORNRealNameVerificationResult realNameResult, FailBack failBackInfo);

/// <summary>Has an answer for the check in any case: the fresh one, an old one, or that nothing is known.</summary>
public class ComplianceRealNameVerifyListener(ComplianceRealNameVerifyResultCB listener) : ORNRealNameVerificationListener
{
    private const string TAG = "RealNameVerificationListenerImpl", RealName = "real_name";

    private readonly FailBack failBack = new();

    public void OnSuccess(ORNRealNameVerificationResult result)
    {
        failBack.PutLog(RealName, null);
        OnRealNameResult(ORNError.NoneError(), result);
    }

    public void OnFailed(ORNError error, ORNRealNameVerificationResultBackup? result)
    {
        if (result != null)
            failBack.PutLog(RealName, result.BackupsTimeStamp);
        OnRealNameResult(result == null ? error : ORNError.NoneError(), result?.RealNameVerificationResult);
    }

    private void OnRealNameResult(ORNError internalError, ORNRealNameVerificationResult? verificationResult)
    {
        if (internalError.IsOccurred())
            UniformLogger.Debug(TAG, "realName verification get error: " + internalError.GetReadableUniqueCode());
        listener(verificationResult ?? new() { State = ORNRealNameVerificationState.Unknown }, failBack);
    }
}
