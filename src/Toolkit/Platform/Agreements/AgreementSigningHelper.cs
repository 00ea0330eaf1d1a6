using System;
using System.Collections.Generic;
using System.Text;
using Brimhold.Engine;
using Brimhold.Sdk.Agreement;
using ORN.Base.Foundation.UI.Framework;
using ORN.Core.Error;
using ORN.Framework;
using Quarn.Runtime;

namespace Plateform;

/// <summary>What the scripts can show of the agreements that the player has signed.</summary>
public class AgreementSigningHelper : TSingleton<AgreementSigningHelper>, ORNShowAssignedAgreementsCallback
{
    /// <summary>In which language the platform has named them last, as far as this game knows.</summary>
    private static string? language;

    static AgreementSigningHelper() => GameSession.Ended += static () => language = null;

    /// <summary>Whether the SDK is asking the player to sign something.</summary>
    public bool IsAgreementSignShow { get; set; }

    private static ORNAgreementSigningUIV2 Panels => KungfuInstance.Get().GetPreparedAgreementSigningUIV2();

    /// <summary>For the button in the settings. Without a text there is nothing to show, as before the platform's start.</summary>
    public string GetAgreementBtnText() => KungfuInstance.IsNull() ? "" : Panels.GetAgreementsEntranceInSettingButtonText() ?? "";

    /// <summary>As they are kept on the device. In a language that the player has chosen since, the platform names them anew.</summary>
    public void ShowAssignedAgreements()
    {
        var panels = Panels;
        if (language == PanelTexts.Language)
        {
            panels.ShowAssignedAgreements(this);
            return;
        }
        ORNCommonLoadingDialog.ShowDialog();
        ModulesManager.ShareInstance().GetAgreementSigning().Renew(isNew =>
        {
            ORNCommonLoadingDialog.HideDialog();
            if (isNew)
                language = PanelTexts.Language;
            panels.ShowAssignedAgreements(this);
        });
    }

    /// <param name="callback">
    /// Gets name, address and type of each agreement, each followed by a comma, and null after a failure. Isn't called when there are none.
    /// </param>
    public void RequestAssignedAgreements(Action<string?>? callback) => Panels.RestoreAllAgreements((error, agreements) =>
    {
        if (error.IsOccurred())
        {
            callback?.Invoke(null);
            return;
        }
        if (agreements is { Count: > 0 })
            callback?.Invoke(ToText(agreements));
    });

    internal static string ToText(List<ORNAgreement> agreements)
    {
        var text = new StringBuilder();
        foreach (var agreement in agreements)
        {
            if (agreement.Type is >= 1 and <= 3)
                text.Append($"{agreement.LocalizedName},{agreement.URL},{agreement.Type},");
        }
        return text.ToString();
    }

    [HiddenFromScripts]
    public void OnShowAssignedAgreements(ORNAgreementSigningInSetting? inSetting) => Log.Info("[ORN_AS_CallbackV2] OnShowAssignedAgreements :");

    /// <summary>The player has saved his choices in the settings, or couldn't be shown any.</summary>
    [HiddenFromScripts]
    public void OnSigningFinished(ORNError error, ORNAgreementSigningInSetting? inSetting, List<string>? agree, List<string>? disagree)
    {
        if (error.IsNone())
            InitFlowHelper.PassConsentOn("OnSigningFinished", inSetting?.UserRegion, agree, disagree);
        else
            LogConsent("OnSigningFinished", inSetting?.UserRegion, agree, disagree);
    }

    internal static void LogConsent(string what, string? region, List<string>? agree, List<string>? disagree)
    {
        Log.Info($"[ORN_AS_CallbackV2] [发送 AD] [{region}] {what} agree count : {agree?.Count} - disagree count : {disagree?.Count}");
        if (agree is { Count: > 0 })
            Log.Info("agree: " + string.Join(',', agree));
        if (disagree is { Count: > 0 })
            Log.Info("disagree: " + string.Join(',', disagree));
    }
}
