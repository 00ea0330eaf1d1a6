/*
 * Decides when a login may go on under the mainland China rules, and logs what the check answers.
 * CheckCompliance runs the given action at once when no mainland China game id is set; otherwise
 * it starts the SDK's check, and the first answer that still belongs to the current start runs the
 * action. The explicit listener methods take no part in that: they log the answer, and the
 * EnterGame that some of them call only writes a line. The nested classes serve callers who bring
 * handlers or a delegate of their own.
 */
using System;
using System.Text;
using Brimhold.Engine;
using Brimhold.Sdk.Agreement;
using ORN.Core.Error;
using ORN.Framework;
using Quarn.Runtime;
using Script.Game.Helpers;

namespace Plateform;

// What the law of mainland China says to a player who logs in. The SDK's panels speak to him; as a listener of its own the game only writes down the answer.
public partial class TivLoginBehaviour : IORNComplianceClearListener
{
    bool IORNComplianceClearListener.RemoveRichTextTags => true;

    void IORNComplianceClearListener.OnPostponing(ORNComplianceStatus? status)
    {
        Dump("OnPostponing", status);
        // A null status doesn't match the pattern, so it goes on just as when verification is
        // switched off; that is also why status can be read unchecked after the ||. With
        // verification on, only Authorized goes on. A missing result doesn't, since null equals no
        // state.
        if (status is not { IsRealNameVerificationEnable: true } || status.RealNameVerificationResult?.State == ORNRealNameVerificationState.Authorized)
            EnterGame();
    }

    void IORNComplianceClearListener.OnGuest(ORNComplianceStatus? status, ORNComplianceRestrictions? restrictions)
    {
        Dump("OnGuest", status);
        // A guest gets no EnterGame, whatever the status says; only the line about verification is
        // logged.
        LogRealNameWanted(status);
    }

    void IORNComplianceClearListener.OnAdult(ORNComplianceStatus? status)
    {
        Dump("OnAdult", status);
        EnterGame();
    }

    void IORNComplianceClearListener.OnVerifying(ORNComplianceStatus? status, ORNComplianceRestrictions? restrictions)
    {
        Dump("OnVerifying", status);
        // The restrictions decide here, not the status: while some are given the player still has
        // to prove who he is, and null lets him go on.
        if (restrictions != null)
            LogRealNameWanted(status);
        else
            EnterGame();
    }

    void IORNComplianceClearListener.OnMinor(ORNComplianceStatus? status, ORNComplianceRestrictions? restrictions)
    {
        Log.Info("OnMinor");
        EnterGame();
    }

    void IORNComplianceClearListener.OnFail(ORNError error, ORNComplianceStatus? status, ORNComplianceRestrictions? restrictions) => EnterGame();

    void IORNComplianceClearListener.DidFailBack(string log)
    {
    }

    /// <summary>For the log.</summary>
    [HiddenFromScripts]
    public static void PrintComplianceRestrictionsInfo(ORNComplianceRestrictions? restrictions)
    {
        if (restrictions == null)
            return;
        // A part is added only if it is present, so restrictions with none of the three leave an
        // empty line in the log.
        var line = new StringBuilder();
        if (restrictions.DurationRestriction is { } duration)
            line.Append($"DurationRestriction.Duration:{duration.Duration},DurationRestriction.Rotation:{duration.Rotation},DurationRestriction.Tips:{duration.Tips?.Restricted},");
        if (restrictions.TimeRestriction is { } hours)
            line.Append($"TimeRestriction.End:{hours.End},TimeRestriction.Start:{hours.Start},TimeRestriction.Tips:{hours.Tips?.Restricted},");
        if (restrictions.PurchaseRestriction is { } purchases)
            line.Append($"PurchaseRestriction.Monthly:{purchases.Monthly},PurchaseRestriction.Single:{purchases.Single},PurchaseRestriction.Tips:{purchases.Tips?.Restricted}");
        Log.Info(line.ToString());
    }

    /// <summary>Lets the player in when the law does, which the SDK's panels tell him otherwise.</summary>
    /// <param name="enter">Runs once: a player who says who he is in the middle of the game is in already.</param>
    private void CheckCompliance(Action enter)
    {
        if (string.IsNullOrEmpty(ModulesManager.ShareInstance().GetCompliance().MainlandChinaGameId))
        {
            // Runs before this method returns, so whatever the action relies on must be set before
            // the call.
            enter();
            return;
        }
        // A copy for the listener below to compare: if starts is 3 now and 4 when an answer comes,
        // that answer belongs to an earlier start and is dropped.
        var start = starts;
        // Belongs to this one call. A further check has a flag of its own, so the limit of one run
        // holds for each check and not for the whole object.
        var isIn = false;
        var panels = ModulesManager.ShareInstance().GetComplianceUI();
        panels.SwitchAccountAction = MemberManagerUIHelper.ShowSwitchUI;
        panels.ComplianceListener = (_, _) =>
        {
            if (isIn || start != starts)
                return;
            // Set before the action runs, so that an answer arriving during it is turned away too.
            isIn = true;
            enter();
        };
        // Comes last, because both handlers must be in place before the panels can answer or offer
        // another account.
        panels.CheckCompliance();
    }

    /// <summary>
    /// A null status is logged as verification switched off, since null == true is false.
    /// </summary>
    private static void LogRealNameWanted(ORNComplianceStatus? status) =>
        Log.Info(status?.IsRealNameVerificationEnable == true ? "ShowRealnameModeTips" : "未实名认证的用户，实名认证已关闭");

    /// <summary>Never with the player's name, nor with the number of his card.</summary>
    private static void Dump(string answer, ORNComplianceStatus? status)
    {
        Log.Info(answer);
        // Without a result only the name of the answer is logged, even if the status has other
        // values to show.
        if (status?.RealNameVerificationResult is not { } result)
            return;
        Log.Debug($"IsRealNameVerificationEnable:{status.IsRealNameVerificationEnable},RealNameMode:{status.RealNameMode},"
            + $"IsGuestRestrictEnable:{status.IsGuestRestrictEnable},IsMinorsRestrictEnable:{status.IsMinorsRestrictEnable},ServerTime:{status.ServerTime},"
            + $"ORNRealNameVerificationResult.State:{result.State},ORNRealNameVerificationResult.IsMinor:{result.IsMinor},"
            + $"ORNRealNameVerificationResult.JuvenilesLevel:{result.JuvenilesLevel},ORNRealNameVerificationResult.IsLegalHoliday:{result.IsLegalHoliday},");
    }

    /// <summary>A check with handlers of one's own; those that are missing do nothing.</summary>
    [HiddenFromScripts]
    public sealed class DemoComplianceCheckResultListener(
        Action<ORNComplianceStatus?>? onPostponing, Action<ORNComplianceStatus?, ORNComplianceRestrictions?>? onGuest, Action<ORNComplianceStatus?>? onAdult,
        Action<ORNComplianceStatus?, ORNComplianceRestrictions?>? onMinor, Action<ORNError, ORNComplianceStatus?, ORNComplianceRestrictions?>? onFail,
        Action<string>? onFailBack, Action<ORNComplianceStatus?, ORNComplianceRestrictions?>? onVerifying) : IORNComplianceClearListener
    {
        public bool RemoveRichTextTags => true;
        /// <summary>
        /// Mind the order of the constructor's arguments: onGuest, onMinor and onVerifying share
        /// one type, as do onPostponing and onAdult, so the compiler accepts them swapped.
        /// </summary>
        public void OnPostponing(ORNComplianceStatus? status) => onPostponing?.Invoke(status);
        public void OnAdult(ORNComplianceStatus? status) => onAdult?.Invoke(status);
        public void OnVerifying(ORNComplianceStatus? status, ORNComplianceRestrictions? restrictions) => onVerifying?.Invoke(status, restrictions);
        public void OnMinor(ORNComplianceStatus? status, ORNComplianceRestrictions? restrictions) => onMinor?.Invoke(status, restrictions);
        public void OnFail(ORNError error, ORNComplianceStatus? status, ORNComplianceRestrictions? restrictions) => onFail?.Invoke(error, status, restrictions);
        public void OnGuest(ORNComplianceStatus? status, ORNComplianceRestrictions? restrictions) => onGuest?.Invoke(status, restrictions);
        public void DidFailBack(string log) => onFailBack?.Invoke(log);
    }

    /// <summary>The game has no panel of its own for this.</summary>
    [HiddenFromScripts]
    public sealed class DemoComplianceUIDelegateImpl : ORNComplianceUIDelegate
    {
        public override ORNComplianceUIGameObjects WillSetupUIGameObjects() => default;
    }
}
