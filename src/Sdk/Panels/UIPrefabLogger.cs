using System;
using System.Collections.Generic;
using System.Linq;
using ORN.Base.Foundation.UI.Framework;
using ORN.Core.Components;
using ORN.Foundation.Log;

namespace Brimhold.Sdk.Panels;

/// <summary>Counts which panels players get to see, each once for a version of the game.</summary>
public static class UIPrefabLogger
{
    private const string TAG = "UIPrefabLogger";

    /// <summary>Panels, and the classes by which testers look for them in the log.</summary>
    private static readonly OrderedDictionary<string, string> panels = new()
    {
        ["AccountUIAccountLoginPanel"] = "ORNAccountReLoginPanelBehaviour",
        ["AccountUIAccountSwitchingPanel"] = "ORNAccountSwitchingPanelBehaviour",
        ["AccountUIProfileManagementPanel"] = "ORNProfileManagementPanelBehaviour",
        ["AppRatingMinimizedDialog"] = "ORNMinimizedRatingBehaviour",
        ["AppRatingStandardDialog"] = "AppRatingStandardDialog",
        ["AppRatingStandardPraiseDialog"] = "AppRatingStandardPraiseDialog",
        ["AppRatingStandardNegativeDialog"] = "AppRatingStandardNegativeDialog",
        ["AppRatingStandardNegativeSubmitDialog"] = "ORNStandardNegativeSubmitRatingBehaviour",
        ["AppRatingStandardNegativeSubmitSuccessDialog"] = "AppRatingStandardNegativeSubmitSuccessDialog",
        ["AgreementSignListDialog"] = "ORNAgreementSigningListDialog",
        ["AgreementSigningDialog"] = "ORNAgreementSigningAgreeDialog",
        ["AgreementSigningKoreaDialog"] = "AgreementSigningKoreaDialog",
        ["AgreementSignedDialog"] = "ORNAgreementSignedDisagreeDialog",
        ["AgreementSignedConfirmDialog"] = "ORNAgreementSignedDisagreeConfirmDialog",
        ["SignedAgreementsEntrance"] = "ORNSignedAgreementsEntranceBehaviour",
        ["ComplianceDialog"] = "CompliancePanel",
    };

    /// <param name="objectName">That of the panel's object: the template's, with theme, form and what copying adds.</param>
    public static void SendEventLog(string objectName)
    {
        foreach (var panel in PanelsIn(objectName))
        {
            UniformLogger.ITDInfo(TAG, $"{panel} - {panels[panel]} open");
            ComponentManager.EventCmpt().LogUIPrefabs(panel, objectName, 0);
        }
    }

    /// <summary>Some panels hold their content in an object called after them, which doesn't count.</summary>
    internal static IEnumerable<string> PanelsIn(string objectName)
    {
        var name = objectName.Replace("Portrait", "", StringComparison.Ordinal);
        return panels.Keys.Where(panel => name.Contains(panel, StringComparison.Ordinal) && name != panel + "Root");
    }
}

/// <summary>Tells <see cref="UIPrefabLogger"/> of every panel that is about to be shown.</summary>
public class BehaviourLifecycleSDKListener : ORNSDKBehaviourLifecycleListener
{
    public void UIModulePreparing(ORNBaseBehaviour behaviour, Type typeOfBehaviour) => UIPrefabLogger.SendEventLog(behaviour.GameObject.Name);

    public void UIModuleShown(ORNBaseBehaviour behaviour, Type typeOfBehaviour)
    {
    }

    public void UIModuleClosed(ORNBaseBehaviour behaviour, Type typeOfBehaviour)
    {
    }
}
