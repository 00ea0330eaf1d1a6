/*
 * Wraps a signing callback so that each of its three steps is first posted as an
 * AgreementPresigned notification and then forwarded with the same arguments. The steps share that
 * one notification name, and the type field (onShow, finished or past) tells them apart. The error
 * reaches only the wrapped callback, and when that is null the notification still goes out.
 */
using System.Collections.Generic;
using Newtonsoft.Json.Linq;
using ORN.Core.Components;
using ORN.Core.Error;
using ORN.Foundation.Log;

namespace Brimhold.Sdk.Agreement;

/// <summary>Tells each step to the SDK's other modules first, and then to the game.</summary>
internal sealed class InternalAgreementSignCallbackWrapper(ORNAgreementSigningCallbackV2? callback) : ORNAgreementSigningCallbackV2
{
    private const string TAG = "ORNAgreementSigningScenes";

    public void OnShowAgreementsToSign(ORNAgreementSigningStatus? status, List<string>? agree, List<string>? disagree)
    {
        SendSigningNotification("onShow", nameof(OnShowAgreementsToSign), status, agree, disagree);
        callback?.OnShowAgreementsToSign(status, agree, disagree);
    }

    public void OnSigningFinished(ORNError error, ORNAgreementSigningStatus? status, List<string>? agree, List<string>? disagree)
    {
        SendSigningNotification("finished", nameof(OnSigningFinished), status, agree, disagree);
        callback?.OnSigningFinished(error, status, agree, disagree);
    }

    public void OnSignedInThePast(ORNError error, ORNAgreementSigningStatus? status, List<string>? agree, List<string>? disagree)
    {
        SendSigningNotification("past", nameof(OnSignedInThePast), status, agree, disagree);
        callback?.OnSignedInThePast(error, status, agree, disagree);
    }

    private static void SendSigningNotification(string type, string step, ORNAgreementSigningStatus? status, List<string>? agree, List<string>? disagree)
    {
        var content = new JObject { ["type"] = type };
        // A null list leaves its key out, while an empty one is sent as an empty array, so a
        // listener has to allow for both.
        if (agree != null)
            content["agrees"] = new JArray(agree);
        if (disagree != null)
            content["disagrees"] = new JArray(disagree);
        // Without a status the region and both popup keys are missing altogether.
        if (status != null)
        {
            content["user_region"] = status.UserRegion;
            content["popup"] = status.PopUp;
            content["popup_type"] = status.Type;
        }
        ComponentManager.NotificationCenterCmpt().PostNotificationEasy(NotificationNames.AgreementPresigned, content);
        UniformLogger.Info(TAG, $"{step} UserRegion : {status?.UserRegion} - {agree?.Count} - {disagree?.Count}");
    }
}
