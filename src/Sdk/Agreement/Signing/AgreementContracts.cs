using System.Collections.Generic;
using ORN.Core.Error;

namespace Brimhold.Sdk.Agreement;

/// <param name="agrees">The services to which the player has agreed; null when nobody knows.</param>
/// <param name="disagrees">Those that he has refused.</param>
public delegate void ORNCheckAgreementsPendingSigningDelegate(ORNError error, ORNAgreementSigningStatus? status, List<string>? agrees, List<string>? disagrees);

public delegate void ORNStatusRequestDelegate(ORNError error, ORNAgreementSigningStatus? status);

public delegate void ORNSigningDelegate(ORNError error);

public delegate void ORNTerminateDelegate(ORNError error);

public delegate void ORNGuardianVerificationStatusRequestDelegate(ORNError error, ORNAgreementSigningGuardianVerification? guardianVerification);

public delegate void ORNRestoreAllAgreementsDelegate(ORNError error, List<ORNAgreement>? agreements);

/// <inheritdoc cref="ORNCheckAgreementsPendingSigningDelegate"/>
public delegate void ORNRestoreAssignedAgreementsDelegate(ORNError error, ORNAgreementSigningInSetting? setting, List<string>? agrees, List<string>? disagrees);

public delegate void ORNRestoreAssignedAgreementsSettingDelegate(ORNError error, ORNAgreementSigningInSetting? setting);

public interface ORNAgreementSigning
{
    /// <summary>Asks before the login whether there is something to sign.</summary>
    void CheckAgreementsPendingSigning(Dictionary<string, string>? payload, ORNCheckAgreementsPendingSigningDelegate? checkDelegate);
    ORNAgreementTerminationController Termination();
}

/// <summary>What the panels need. A signature is kept on the device and goes to the service after the next login.</summary>
public interface ORNAgreementSigningV2
{
    /// <summary>null when there is nothing to show.</summary>
    string? GetAgreementsEntranceInSettingButtonText();

    /// <summary>Takes the place of all earlier choices, at the service first.</summary>
    void UpdateUserConsent(List<string>? agrees, List<string>? disagrees, ORNSigningDelegate? signingDelegate);
    void PresignedKRSpecialConditions(ORNAgreementSigningFile? file, int guardianVerificationValue);
    void Presigned(ORNAgreementSigningFile? file);
    void PresignedEUSpecialConditions(ORNAgreementSigningFile? file, List<string>? agrees, List<string>? disagrees);
    void RestoreAssignedAgreements(ORNRestoreAssignedAgreementsDelegate? restoreDelegate);
    void RestoreAllAgreements(ORNRestoreAllAgreementsDelegate? restoreDelegate);
    void RequestGuardianVerificationStatus(ORNGuardianVerificationStatusRequestDelegate? statusDelegate);
}

public interface ORNAgreementSigningController
{
    string InformType { set; }

    /// <param name="timeout">In milliseconds.</param>
    void CheckAgreementsPendingSigning(Dictionary<string, string>? payload, int timeout, ORNStatusRequestDelegate? checkDelegate);
}

public interface ORNAgreementTerminationController
{
    /// <summary>The player withdraws all that he has signed.</summary>
    void Terminate(ORNTerminateDelegate? terminateDelegate);
}
