/*
 * Sends the two requests as GETs with the player's token in the query, and lets a listener turn
 * each response into one call of the caller's delegate. Success arrives as NoneError, failure as
 * the listener's error. A null delegate loses the outcome, but the request still goes out.
 */
using ORN.Base.Foundation.ORNObject;
using ORN.Core.Components;
using ORN.Core.Components.Service;
using ORN.Core.Components.Service.Refactor;
using ORN.Core.Components.Service.Refactor.Link;
using ORN.Core.Error;

namespace Brimhold.Sdk.Agreement;

/// <summary>Asks whether a child's guardian has agreed, and tells that a player withdraws.</summary>
public class AgreementSigningService
{
    /// <summary>
    /// The answer is read with an empty path, so both choices must lie directly in the data and not
    /// under popUpData as in the panel's answer. A missing status is read as 0, which means
    /// unverified.
    /// </summary>
    public void RequestGuardianVerificationStatus(string ssotoken, ORNGuardianVerificationStatusRequestDelegate? statusRequestDelegate) =>
        ComponentManager.ServiceCmpt().CreateServiceBuilder(ServiceModuleType.Agreement, LinkListType.APIGATEWAY_CACHE)
            .SetMethod("GET").SetPath("/ums/policy/get_guardian_verification_state").SetQuery(new() { ["sso_token"] = ssotoken }).Build().Request(response =>
                new LinkResponseDataFormatListener<ORNAgreementSigningGuardianVerification>(response, BaseErrorCodeAdaptor.ShortOf("3207")).Callback(
                    (ORNJObject data) => ORNAgreementSigningGuardianVerification.CreateAgreementSigningGuardianVerification(ORNJObjectSafe.Parse(data.JObject)),
                    state => statusRequestDelegate?.Invoke(ORNError.NoneError(), state),
                    error => statusRequestDelegate?.Invoke(error, null),
                    null));

    /// <summary>
    /// Success carries no data, and nothing kept on the device changes here.
    /// </summary>
    public void Terminate(string ssotoken, ORNTerminateDelegate? terminateDelegate) =>
        ComponentManager.ServiceCmpt().CreateServiceBuilder(ServiceModuleType.Agreement)
            .SetMethod("GET").SetPath("/ums/policy/disagree").SetQuery(new() { ["sso_token"] = ssotoken }).Build().Request(response =>
                new LinkResponseListener(response, BaseErrorCodeAdaptor.ShortOf("3205")).Callback(
                    () => terminateDelegate?.Invoke(ORNError.NoneError()), error => terminateDelegate?.Invoke(error), null));
}
