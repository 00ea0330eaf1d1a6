using System.Collections.Generic;
using ORN.Core.Components.Module;
using ORN.Core.Error;

namespace Brimhold.Sdk.Agreement;

/// <summary>What players sign, without any panel.</summary>
public class ORNAgreementSigningImpl : AbstractModuleBase, ORNAgreementSigningV2, ORNAgreementSigning
{
    public virtual void CheckAgreementsPendingSigning(Dictionary<string, string>? payload, ORNCheckAgreementsPendingSigningDelegate? checkDelegate) =>
        checkDelegate?.Invoke(ORNError.NoneError(), null, [], []);

    public virtual ORNAgreementTerminationController Termination() => new Nothing();
    public virtual string? GetAgreementsEntranceInSettingButtonText() => null;
    public virtual void UpdateUserConsent(List<string>? agrees, List<string>? disagrees, ORNSigningDelegate? signingDelegate) => signingDelegate?.Invoke(ORNError.Error("321001"));

    public virtual void PresignedKRSpecialConditions(ORNAgreementSigningFile? file, int guardianVerificationValue)
    {
    }

    public virtual void Presigned(ORNAgreementSigningFile? file)
    {
    }

    public virtual void PresignedEUSpecialConditions(ORNAgreementSigningFile? file, List<string>? agrees, List<string>? disagrees)
    {
    }

    public virtual void RestoreAssignedAgreements(ORNRestoreAssignedAgreementsDelegate? restoreDelegate) =>
        restoreDelegate?.Invoke(ORNError.Error("321101"), null, null, null);

    public virtual void RestoreAllAgreements(ORNRestoreAllAgreementsDelegate? restoreDelegate) => restoreDelegate?.Invoke(ORNError.Error("320801"), null);
    public virtual void RequestGuardianVerificationStatus(ORNGuardianVerificationStatusRequestDelegate? statusDelegate) => statusDelegate?.Invoke(ORNError.Error("320701"), null);

    /// <summary>After the login: sends what was signed before it.</summary>
    public virtual void Sign(ORNSigningDelegate? signingDelegate) => signingDelegate?.Invoke(ORNError.NoneError());

    public override void Destroy()
    {
    }

    private sealed class Nothing : ORNAgreementTerminationController
    {
        public void Terminate(ORNTerminateDelegate? terminateDelegate) => terminateDelegate?.Invoke(ORNError.Error("320501"));
    }
}
