using System.Collections.Generic;
using ORN.Core.Error;

namespace Brimhold.Sdk.Agreement;

/// <summary>Hears of the agreements at the start. The lists name the services to which the player has agreed, and those that he has refused.</summary>
public interface ORNAgreementSigningCallbackV2
{
    /// <summary>A panel is open.</summary>
    void OnShowAgreementsToSign(ORNAgreementSigningStatus? status, List<string>? agree, List<string>? disagree);

    /// <summary>The player has signed, or there is no panel to sign on.</summary>
    void OnSigningFinished(ORNError error, ORNAgreementSigningStatus? status, List<string>? agree, List<string>? disagree);

    /// <summary>There is nothing to sign, or nobody knows.</summary>
    void OnSignedInThePast(ORNError error, ORNAgreementSigningStatus? status, List<string>? agree, List<string>? disagree);
}

/// <summary>Hears of the agreements that a player looks at in the settings.</summary>
public interface ORNShowAssignedAgreementsCallback
{
    void OnShowAssignedAgreements(ORNAgreementSigningInSetting? inSetting);

    /// <summary>The player has changed his choices, or there is no panel to show.</summary>
    void OnSigningFinished(ORNError error, ORNAgreementSigningInSetting? inSetting, List<string>? agree, List<string>? disagree);
}

public interface ORNAgreementSigningUIV2
{
    void ShowAssignedAgreements(ORNShowAssignedAgreementsCallback? callback);

    /// <summary>Before the login: lets the player sign what there is to sign.</summary>
    void CheckAgreementsPendingSigning(Dictionary<string, string>? payload, ORNAgreementSigningCallbackV2? callback);

    /// <summary>null when there is nothing to show.</summary>
    string? GetAgreementsEntranceInSettingButtonText();
    void RestoreAllAgreements(ORNRestoreAllAgreementsDelegate? restored);
}
