using System.Collections.Generic;
using ORN.Core;
using ORN.Core.Components;
using ORN.Core.Error;

namespace Brimhold.Sdk.Agreement;

/// <summary>
/// Asks the service what there is to sign, but not within a day of the player's last signature, unless another one has chosen on the device since.
/// </summary>
public class ORNAgreementSigningControllerImpl(string informType) : ORNAgreementSigningController
{
    private const long Day = 86400;

    private readonly AgreementSigningServiceV2 serviceV2 = new();
    private readonly AgreementSigningStorage signingStorage = new();
    private readonly AgreementSigningStateRecord signingStateRecord = new();

    public string InformType { private get; set; } = informType;

    public void CheckAgreementsPendingSigning(Dictionary<string, string>? payload, int timeout, ORNStatusRequestDelegate? checkDelegate)
    {
        // After a clock that was wrong once, the last signature may lie ahead for years.
        if (!signingStateRecord.HasAnothersChoices() && ORNSDKContext.GetNowTimeStamp() - signingStorage.GetLastSigningTimestamp() is >= 0 and <= Day)
        {
            checkDelegate?.Invoke(ORNError.NoneError(), Postponed(signingStateRecord));
            return;
        }
        var owner = GameUser.Current;
        var services = ComponentManager.DataCenterCmpt().Configuration.Family?.Module.AgreementSigningProfile.AgreementSigningDPS.GetDPSString() ?? "";
        var token = ComponentManager.SessionCmpt().CurrentSession?.GetSSOToken() ?? "";
        serviceV2.RequestStatus(payload, token, services, timeout, (error, status) =>
        {
            if (error.IsOccurred())
                ComponentManager.EventCmpt().LogAgreementSigningConsentModeCheckApi(error.GetBaseErrorCode(), error.GetMessage());
            if (status?.Value == ORNAgreementSigningStatusValue.Signed)
                signingStorage.UpdateLastSigningTimestamp(ORNSDKContext.GetNowTimeStamp(), owner);
            if (status != null && owner == GameUser.Current)
                signingStateRecord.SetUserRegion(status.UserRegion);
            checkDelegate?.Invoke(error, status);
        });
    }

    /// <summary>The answer without a question: there is no panel to show now.</summary>
    internal static ORNAgreementSigningStatus Postponed(AgreementSigningStateRecord record) => new()
    {
        Value = ORNAgreementSigningStatusValue.ShouldRenewButPostponed,
        UserRegion = record.GetUserRegion(),
    };
}
