/*
 * Lists made-up compliance cases by name, each with an action that plays it through the real
 * controller. Prepare builds a new workshop for the chosen case and hands it to the controller as
 * its compliance service and, in the game's look, as the supplier of the panel too. The
 * controller's first check runs the canned answer at once, which leads to a panel or to the toast
 * for entering. A later check, such as the one that follows the real-name page, goes to the SDK's
 * own service.
 */
using System;
using System.Collections.Generic;
using Brimhold.Engine;
using Brimhold.Sdk.Payment;
using ORN.Base.Foundation.UI.Framework;
using ORN.Core.Error;
using ORN.Framework;

namespace Brimhold.Sdk.Agreement;

/// <summary>
/// All panels on which the law speaks to a player, for the developers' console, in both looks. The first check has a made-up answer; whoever
/// then says who he is, is checked in earnest.
/// </summary>
internal sealed class CompliancePanelWorkshop(GameObject root, Action<IORNComplianceClearListener> answer) : ORNComplianceUIDelegate, ORNCompliance
{
    private static readonly ORNComplianceRestrictions guests = ORNComplianceRestrictions.CreateDefaultGuestRestrictions();

    private static readonly ORNComplianceRestrictions minors = ORNComplianceRestrictions.CreateDefaultMinorRestrictions(Minor);

    /// <summary>
    /// The clock still counts: a case named for the wrong hour shows its no-play panel if the
    /// device's time lies outside the hours in the restrictions. Cases that set the notice alone
    /// bring no hours to break, and the guest who may say his name has IsGuestRestrictEnable off,
    /// so his hours aren't looked at.
    /// </summary>
    private static readonly (string Name, Action<IORNComplianceClearListener> Answer)[] logins =
    [
        ("Guest at the wrong hour", listener => listener.OnGuest(ORNComplianceStatus.CreateDefaultStatus(Guest), guests)),
        ("Guest who needn't say his name, at the wrong hour", listener =>
            listener.OnGuest(new() { IsGuestRestrictEnable = true, RealNameVerificationResult = Guest }, guests)),
        ("Guest who must say his name", listener =>
            listener.OnGuest(ORNComplianceStatus.CreateDefaultStatus(Guest), new() { AdvanceNotice = guests.AdvanceNotice })),
        ("Guest who may say his name", listener =>
            listener.OnGuest(new() { IsRealNameVerificationEnable = true, RealNameVerificationResult = Guest }, guests)),
        ("Minor at the wrong hour", listener => listener.OnMinor(ORNComplianceStatus.CreateDefaultStatus(Minor), minors)),
        ("Minor", listener => listener.OnMinor(ORNComplianceStatus.CreateDefaultStatus(Minor), new() { AdvanceNotice = minors.AdvanceNotice })),
    ];

    /// <summary>
    /// OnFail makes the controller record the status and restrictions and no more, so no login
    /// panel comes before that of the shop.
    /// </summary>
    private static readonly (string Name, Action<IORNComplianceClearListener> Answer)[] purchases =
    [
        ("Guest in the shop", listener => listener.OnFail(ORNError.NoneError(), ORNComplianceStatus.CreateDefaultStatus(Guest), guests)),
        ("Minor in the shop", listener => listener.OnFail(ORNError.NoneError(), ORNComplianceStatus.CreateDefaultStatus(Minor), minors)),
    ];

    private GameObject? panel;
    private bool hasAnswered;

    private static ORNRealNameVerificationResult Guest => new() { State = ORNRealNameVerificationState.Unauthorized };

    /// <summary>
    /// Made anew at each read. Authorized together with IsMinor is what the controller takes for a
    /// minor.
    /// </summary>
    private static ORNRealNameVerificationResult Minor =>
        new() { State = ORNRealNameVerificationState.Authorized, IsMinor = true, JuvenilesLevel = ORNJuvenilesLevel.Level2 };

    /// <param name="root">Where the panels are to be drawn.</param>
    public static IEnumerable<(string Name, Action Show)> Panels(Func<GameObject> root)
    {
        foreach (var isSdks in (bool[])[false, true])
        {
            var look = isSdks ? "SDK: " : "";
            // root() runs when an entry is chosen, not when the list is read. Six logins and two
            // purchases in two looks make 16 entries.
            foreach ((var name, var answer) in logins)
                yield return (look + name, () => Prepare(root(), answer, isSdks).OnCheckCompliance());
            foreach ((var name, var answer) in purchases)
            {
                yield return (look + name, () =>
                {
                    var controller = Prepare(root(), answer, isSdks);
                    // Has to come first: the canned answer is recorded before this returns, and
                    // without it the controller sees neither a guest nor a minor and gives no
                    // purchase panel.
                    controller.OnCheckCompliance();
                    // For the minor, 180 takes the place of {usedQuota} in the tip; the guest's
                    // panel ignores the rule.
                    controller.GetPurchaseRestrictionPanel(new() { RuleType = ORNPurchaseRestrictionRuleType.MONTH, UsedQuote = 180 })?.ShowUIPanel();
                });
            }
        }
    }

    public override ORNComplianceUIGameObjects WillSetupUIGameObjects()
    {
        // Kept for later requests, so a second check in the game's look fills the same panel
        // instead of adding a copy.
        if (!panel)
        {
            var made = EngineObject.Copy(BuiltIn.Load<GameObject>(MarloComplianceViewFactory.TemplatePath)!, root.Transform);
            // Web pages, waiting signs and errors lie above.
            made.Transform.SetAsFirstSibling();
            panel = made.Transform.Find("ORNComplianceUI")!.GameObject;
        }
        return new(panel);
    }

    public void Check(IORNComplianceClearListener? listener)
    {
        if (hasAnswered)
            ModulesManager.ShareInstance().GetCompliance().Check(listener);
        else
            answer(listener!);
        hasAnswered = true;
    }

    public void ShowRealNamePanel(ORNVerificationPanelDelegate? verificationPanelDelegate) =>
        ModulesManager.ShareInstance().GetCompliance().ShowRealNamePanel(verificationPanelDelegate);

    private static ORNComplianceUIController Prepare(GameObject root, Action<IORNComplianceClearListener> answer, bool isSdks)
    {
        var workshop = new CompliancePanelWorkshop(root, answer);
        return new ORNComplianceUIController(isSdks ? new MarloComplianceViewFactory() : new CorlaComplianceViewFactory(workshop),
            (_, _) => ORNUIFramework.Instance.ShowToast("进入游戏"), workshop);
    }
}
