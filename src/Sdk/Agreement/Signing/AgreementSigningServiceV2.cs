using System;
using System.Collections.Generic;
using System.Globalization;
using Newtonsoft.Json.Linq;
using ORN.Base.Foundation.Extensions;
using ORN.Base.Foundation.ORNObject;
using ORN.Core.Components;
using ORN.Core.Components.Service;
using ORN.Core.Components.Service.Refactor;
using ORN.Core.Components.Service.Refactor.Link;
using ORN.Core.Error;
using ORN.Foundation.Log;

namespace Brimhold.Sdk.Agreement;

/// <summary>Asks what a player has to sign, and brings his signature.</summary>
public class AgreementSigningServiceV2
{
    private const string TAG = "AgreementSigningServiceV2", Underlying = "7000";

    private readonly AgreementSigningDataCacher cacher = new();

    /// <param name="adSDKList">Names of services, with commas between them.</param>
    /// <param name="timeout">In milliseconds.</param>
    public void RequestStatus(Dictionary<string, string>? payload, string ssotoken, string adSDKList, int timeout, ORNStatusRequestDelegate? stateDelegate)
    {
        var query = new Dictionary<string, string?> { ["sso_token"] = ssotoken };
        if (payload is { Count: > 0 })
            query["payload"] = JObject.FromObject(payload).ToSimpleString();
        query["ad_sdk_list"] = adSDKList;
        ComponentManager.ServiceCmpt().CreateServiceBuilder(ServiceModuleType.AgreementV2, LinkListType.APIGATEWAY_CACHE)
            .SetMethod("GET").SetPath("/ums/policy/consent_mode/check").SetQuery(query).SetConnectTimeOut(timeout).Build().Request(response =>
                new LinkResponseDataFormatListener<ORNAgreementSigningStatus>(response, BaseErrorCodeAdaptor.ShortOf("3201")).Callback(
                    CreateStatusFromResponse,
                    status =>
                    {
                        cacher.CacheAgreementCheckData(response.Result);
                        stateDelegate?.Invoke(ORNError.NoneError(), status);
                    },
                    error => stateDelegate?.Invoke(error, null),
                    (error, errorBase, _, _) =>
                    {
                        UniformLogger.Debug(TAG, "baseError code: " + errorBase.GetCode());
                        stateDelegate?.Invoke(error, null);
                    }));
    }

    /// <exception cref="FormatException">There is nothing in the answer, which must not pass for a player who has signed.</exception>
    public ORNAgreementSigningStatus CreateStatusFromResponse(ORNJObject data)
    {
        if (data.JObject is not { Count: > 0 })
            throw new FormatException("The answer is empty");
        data = ORNJObjectSafe.Parse(data.JObject);
        var status = new ORNAgreementSigningStatus
        {
            Type = ORNAgreementSigningStatus.GetAgreementSigningPopupType(data),
            PopUp = ORNAgreementSigningStatus.GetAgreementSigningPopup(data),
            CacheConsents = ORNAgreementSigningStatus.GetCacheConsents(data),
            UserRegion = ORNAgreementSigningStatus.GetAgreementSigningUserRegion(data),
        };
        status.Value = status.PopUp == 0 ? ORNAgreementSigningStatusValue.Signed : ORNAgreementSigningStatusValue.ShouldRenew;
        status.SetAgreementSigningFile(ORNAgreementSigningFile.CreateAgreementSigningFileV2(data));
        if (status.Type is ORNAgreementSigningStatus.AGREEMENT_KO_TYPE or ORNAgreementSigningStatus.AGREEMENT_EU_TYPE)
            status.AgreementSigningOptions = ORNAgreementSigningOption.CreateAgreementSigningOptionsV2(data);
        if (status.Type == ORNAgreementSigningStatus.AGREEMENT_KO_TYPE)
        {
            status.AgreementSigningGuardianVerification = new ORNAgreementSigningGuardianVerification
            {
                GuardianVerificationChildhood = ORNGuardianVerificationChildhood.CreateGuardianVerificationChildhood2(data),
                GuardianVerificationAboveAdolescence = ORNGuardianVerificationAboveAdolescence.CreateGuardianVerificationAboveAdolescence2(data),
            };
        }
        return status;
    }

    public void SignNormal(string ssoToken, List<ORNAgreement>? agreements, ORNSigningDelegate? signingDelegate)
    {
        var policies = AgreementListToString(agreements);
        ComponentManager.EventCmpt().LogAgreementSigningSigned("1", policies, "", "");
        SignCommon(Form(ssoToken, policies), signingDelegate);
    }

    public void SignKO(string ssoToken, List<ORNAgreement>? agreements, int guardianVerificationValue, ORNSigningDelegate? signingDelegate)
    {
        var policies = AgreementListToString(agreements);
        var guardian = guardianVerificationValue.ToString(CultureInfo.InvariantCulture);
        ComponentManager.EventCmpt().LogAgreementSigningSigned("2", policies, "", guardian);
        var form = Form(ssoToken, policies);
        form["guardian_verification"] = guardian;
        SignCommon(form, signingDelegate);
    }

    public void SignEU(string ssoToken, List<ORNAgreement>? agreements, List<string>? agrees, List<string>? disagrees, ORNSigningDelegate? signingDelegate)
    {
        ComponentManager.EventCmpt().LogAgreementSigningSigned(
            "3", AgreementListToString(agreements), AgreementSigningTools.ListToJsonObject(agrees, disagrees), "");
        UpdateCMP(ssoToken, agreements, agrees, disagrees, signingDelegate);
    }

    public void UpdateCMP(string ssoToken, List<ORNAgreement>? agreements, List<string>? agrees, List<string>? disagrees, ORNSigningDelegate? signingDelegate)
    {
        var form = Form(ssoToken, AgreementListToString(agreements));
        form["ad_sdk_list"] = AgreementSigningTools.ListToJsonObject(agrees, disagrees);
        SignCommon(form, signingDelegate);
    }

    public void SignCommon(Dictionary<string, string?> parameters, ORNSigningDelegate? signingDelegate) =>
        ComponentManager.ServiceCmpt().CreateServiceBuilder(ServiceModuleType.AgreementV2)
            .SetMethod("POST").SetPath("/ums/policy/consent_mode/submit").SetBody(parameters).Build().Request(response =>
                new LinkResponseListener(response, BaseErrorCodeAdaptor.ShortOf("3202")).Callback(
                    () => signingDelegate?.Invoke(ORNError.NoneError()), error => signingDelegate?.Invoke(error), null));

    /// <returns>empty text for no agreements</returns>
    public string AgreementListToString(List<ORNAgreement>? agreements) =>
        agreements is { Count: > 0 } ? AgreementSigningTools.ListToJsonArray(agreements) : "";

    /// <summary>All agreements of the last answer, for a player who is logged in.</summary>
    public void RestoreAllAgreements(ORNRestoreAllAgreementsDelegate? restoreAllAgreementsDelegate)
    {
        if (!IsLoggedIn())
        {
            restoreAllAgreementsDelegate?.Invoke(ORNError.Error("320802", "", ORNError.Error(Underlying)), null);
            return;
        }
        List<ORNAgreement> agreements;
        try
        {
            var data = ORNJObjectUnsafe.Parse(cacher.ReadAgreementSigningData()).JObject!["data"] as JObject;
            agreements = ORNAgreement.CreateAgreements(ORNJObjectSafe.Parse(data));
        }
        catch (Exception e)
        {
            UniformLogger.Warn(TAG, "RestoreAllAgreements", e);
            restoreAllAgreementsDelegate?.Invoke(ORNError.Error("320801", ORNError.Error(Underlying)), null);
            return;
        }
        restoreAllAgreementsDelegate?.Invoke(ORNError.NoneError(), agreements);
    }

    /// <returns>null when nothing is kept, or nothing that can be read</returns>
    public ORNAgreementSigningInSetting? GetStoreAgreementSigningInSetting()
    {
        if (cacher.ReadAgreementSigningData() is not { Length: > 0 } text)
            return null;
        try
        {
            return ORNAgreementSigningInSetting.CreateAgreementSigningInSettingFromResponse(ORNJObjectUnsafe.Parse(text).JObject);
        }
        catch (Exception e)
        {
            UniformLogger.Exception(TAG, "GetStoreAgreementSigningInSetting", e);
            return null;
        }
    }

    public void RestoreAssignedAgreements(ORNRestoreAssignedAgreementsSettingDelegate? settingDelegate)
    {
        if (!IsLoggedIn())
            settingDelegate?.Invoke(ORNError.Error("321102", "", ORNError.Error(Underlying)), null);
        else if (GetStoreAgreementSigningInSetting() is { } setting)
            settingDelegate?.Invoke(ORNError.NoneError(), setting);
        else
            settingDelegate?.Invoke(ORNError.Error("321101", ORNError.Error(Underlying)), null);
    }

    internal static bool IsLoggedIn() => ComponentManager.SessionCmpt().CurrentSession is { } session && session.IsValid() && session.GetUserId().Length > 0;

    private static Dictionary<string, string?> Form(string ssoToken, string policies)
    {
        var form = new Dictionary<string, string?> { ["sso_token"] = ssoToken };
        if (policies.Length > 0)
            form["policies"] = policies;
        return form;
    }
}
