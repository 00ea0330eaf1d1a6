/*
 * Decides what a player may do under the compliance rules and gives the listener one kind of
 * answer. Check first looks whether the law applies, then asks for the real-name state, then loads
 * the published rules, and from both builds a status and restrictions for ComplianceActionDecider.
 * Both replies pass through GoOn, which drops them once the SDK has ended and starts over when the
 * player has changed. Rules that are missing or unreadable lead to OnFail, which still answers,
 * with default restrictions.
 */
using System;
using Brimhold.Framework.Util;
using ORN.Core;
using ORN.Core.Components;
using ORN.Core.Components.Module;
using ORN.Core.Error;
using ORN.Foundation.Log;
using ORN.Framework;
using ORN.Framework.VO;

namespace Brimhold.Sdk.Agreement;

/// <summary>Whether, for how long and when the law of mainland China lets a player in.</summary>
public interface ORNCompliance
{
    /// <exception cref="InvalidOperationException">Nobody has said for which edition of the game the law holds.</exception>
    void Check(IORNComplianceClearListener? listener);
    void ShowRealNamePanel(ORNVerificationPanelDelegate? verificationPanelDelegate);
}

/// <inheritdoc cref="ORNCompliance"/>
public class ORNComplianceImpl : AbstractModuleBase, ORNCompliance
{
    private const string TAG = "ORNComplianceImpl", configName = "compliance_v4";
    private const string NoRules = "340101", UnreadableRules = "340103";

    /// <summary>
    /// Shared by all checks of this object; Push empties it between them.
    /// </summary>
    private readonly EventComplianceLogInterceptor interceptor = new();
    private readonly ORNRealNameVerification realNameVerification = ModulesManager.ShareInstance().GetRealNameVerification();

    /// <summary>The edition of the game for which the rules are published, and for which the law always holds.</summary>
    public string? MainlandChinaGameId { get; set; } = ClientSettings.Get("SDK_MAINLAND_GAME_ID");

    /// <summary>
    /// Null is also the sign by which GoOn knows that the SDK has ended, so a check still under way
    /// stops without telling the listener. A later Check throws until the id is set again.
    /// </summary>
    public override void Destroy() => MainlandChinaGameId = null;

    /// <summary>
    /// A null listener doesn't stop the check: the state is still requested and its notification
    /// posted.
    /// </summary>
    public virtual void Check(IORNComplianceClearListener? listener) => CheckInternal(new ComplianceClearListenerWrapper(listener));

    /// <summary>
    /// Starts no check of its own. Closing the page invalidates the kept answer, so the next Check
    /// asks the service again.
    /// </summary>
    public virtual void ShowRealNamePanel(ORNVerificationPanelDelegate? verificationPanelDelegate) => realNameVerification.ShowPanel(verificationPanelDelegate);

    private void CheckInternal(ComplianceClearListenerWrapper listener)
    {
        UniformLogger.Debug(TAG, "CheckInternal");
        if (string.IsNullOrEmpty(MainlandChinaGameId))
            throw new InvalidOperationException("you has not set mainlandChinaGameId!");
        // Either condition is enough for the law to hold: a player in mainland China with another
        // edition is checked, and so is one abroad with the mainland edition. Only when neither is
        // true does the answer come at once, without any request.
        if (!Configuration.InMainlandChina && Configuration.GameId != MainlandChinaGameId)
            listener.OnPostponing(ORNComplianceStatus.CreatePostponingStatus(), new FailBack());
        else
            TryRequestVerificationStatus(listener);
    }

    private void TryRequestVerificationStatus(ComplianceClearListenerWrapper listener)
    {
        // Taken before the request, as GoOn needs the player who was asked about to compare with
        // the one present when the reply comes. With a valid kept answer the callback runs before
        // RequestState returns.
        var user = GameUser.Current;
        realNameVerification.RequestState(interceptor, new ComplianceRealNameVerifyListener((result, failBack) => GoOn(user, listener, () =>
        {
            ComponentManager.NotificationCenterCmpt().PostNotificationEasy(NotificationNames.RealNameState, result.State);
            // The interceptor is given only to the state request, so its round is over here,
            // before the rules are loaded.
            interceptor.Push();
            // An exempted player needs no rules, so none are loaded for him.
            if (result.State == ORNRealNameVerificationState.Exempted)
                listener.OnPostponing(ORNComplianceStatus.CreateDefaultStatus(result), failBack);
            else
                LoadComplianceAppConf(user, listener, result);
        })));
    }

    /// <summary>An answer about a player who has left the game to another one must not let that one in: he is asked about anew.</summary>
    private void GoOn(GameUser user, ComplianceClearListenerWrapper listener, Action step)
    {
        if (MainlandChinaGameId == null)
            UniformLogger.Debug(TAG, "The SDK has ended during the check");
        else if (user == GameUser.Current)
            step();
        else
            CheckInternal(listener);
    }

    private void LoadComplianceAppConf(GameUser user, ComplianceClearListenerWrapper listener, ORNRealNameVerificationResult verificationResult)
    {
        UniformLogger.Debug(TAG, "LoadComplianceAppConf");
        // The rules are those of the mainland edition, even when the running game has another id.
        ComponentManager.AppConfCmpt().AppConfCompatProxy?.Load(MainlandChinaGameId!, configName, (appConf, timestamp) => GoOn(user, listener, () =>
        {
            var failBack = new FailBack();
            if (appConf == null)
            {
                OnFail(ORNError.Error(NoRules), listener, failBack, verificationResult);
                return;
            }
            if (ComplianceConfiguration.Create(appConf.GetRawString()) is not { } rules)
            {
                OnFail(ORNError.Error(UnreadableRules), listener, failBack, verificationResult);
                return;
            }
            // A null time is logged as "latest" and doesn't count as a backup; a stored time makes
            // the wrapper call DidFailBack after the answer.
            failBack.PutLog("config", appConf.IsBackup() ? appConf.BackupTimestamp() : null);
            ParseComplianceCheckedResult(rules, ORNEasternStandardTime.Of(timestamp), verificationResult, listener, failBack);
        }));
    }

    private static void ParseComplianceCheckedResult(ComplianceConfiguration rules, ORNEasternStandardTime? easternStandardTime,
        ORNRealNameVerificationResult result, ComplianceClearListenerWrapper listener, FailBack failBack)
    {
        // Rules that are switched off hold nobody back, but the status still carries what is known
        // of the player.
        if (!rules.On)
        {
            var postponing = ORNComplianceStatus.CreatePostponingStatus();
            postponing.RealNameVerificationResult = result;
            listener.OnPostponing(postponing, failBack);
            return;
        }
        var status = CreateComplianceStatusWithConfig(rules, result);
        // The time that came with the rules goes first; the SDK's own clock serves only when there
        // is none.
        status.ServerTime = easternStandardTime?.Timestamp ?? ORNSDKContext.GetNowTimeStamp();
        ComplianceActionDecider(failBack, listener, status, CreateComplianceRestrictionsWithConfig(rules, result));
    }

    /// <summary>
    /// A missing section counts as switched off, except for VerifyingConfig: without it, a player
    /// whose proof is still being looked at is taken for an adult.
    /// CreateComplianceRestrictionsWithConfig repeats that test, and the two must agree.
    /// </summary>
    private static ORNComplianceStatus CreateComplianceStatusWithConfig(ComplianceConfiguration rules, ORNRealNameVerificationResult result)
    {
        var status = ORNComplianceStatus.CreateDefaultStatus(result);
        status.IsRealNameVerificationEnable = rules.RealNameConfig?.On == true;
        status.RealNameMode = ComplianceHelper.GetMode(rules.RealNameConfig?.Mode);
        status.IsGuestRestrictEnable = rules.GuestComplianceConfig?.On == true;
        status.IsMinorsRestrictEnable = rules.MinorsComplianceConfig?.On == true;
        status.IsVerifyingAsAdult = rules.VerifyingConfig?.AsAdult != false;
        return status;
    }

    /// <summary>
    /// Null means no restrictions. The order of the cases matters: adults leave at the second, so
    /// the later Authorized holds only minors, who get an empty object when their rules are off.
    /// The default takes Denied, Unauthorized and Unknown, and also Sumbitted when AsAdult is
    /// false.
    /// </summary>
    private static ORNComplianceRestrictions? CreateComplianceRestrictionsWithConfig(ComplianceConfiguration rules, ORNRealNameVerificationResult result)
    {
        switch (result.State)
        {
            case ORNRealNameVerificationState.Exempted:
            case ORNRealNameVerificationState.Authorized when !result.IsMinor:
            case ORNRealNameVerificationState.Sumbitted when rules.VerifyingConfig?.AsAdult != false:
                return null;
            case ORNRealNameVerificationState.Authorized:
                return rules.MinorsComplianceConfig?.On == true ? ORNComplianceRestrictions.CreateMinorRestrictions(result, rules) : new();
            default:
                return ORNComplianceRestrictions.CreateGuestRestrictions(result, rules);
        }
    }

    /// <summary>
    /// The state picks the callback, and the switches count only for players in none of the named
    /// states. Denied with guest restrictions on goes to OnGuest; Denied with both switches off
    /// goes to OnPostponing, which passes no restrictions on.
    /// </summary>
    private static void ComplianceActionDecider(FailBack failBack, ComplianceClearListenerWrapper listener, ORNComplianceStatus status, ORNComplianceRestrictions? restrictions)
    {
        switch (status.RealNameVerificationResult!.State)
        {
            case ORNRealNameVerificationState.Authorized when status.RealNameVerificationResult.IsMinor:
                listener.OnMinor(status, restrictions, failBack);
                break;
            case ORNRealNameVerificationState.Authorized:
                listener.OnAdult(status, failBack);
                break;
            case ORNRealNameVerificationState.Sumbitted:
                listener.OnVerifying(status, restrictions, failBack);
                break;
            // Matches any state, so it must stay below the named ones.
            case var _ when status.IsRealNameVerificationEnable || status.IsGuestRestrictEnable:
                listener.OnGuest(status, restrictions, failBack);
                break;
            default:
                listener.OnPostponing(status, failBack);
                break;
        }
    }

    /// <summary>Without the publisher's rules the law counts as strictly as it can be read.</summary>
    private static void OnFail(ORNError error, ComplianceClearListenerWrapper listener, FailBack failBack, ORNRealNameVerificationResult result)
    {
        EventComponent.LogError(error);
        UniformLogger.Debug(TAG, "Compliance onError:" + error.GetReadableUniqueCode());
        // Stricter than with readable rules: a Sumbitted player gets the default guest
        // restrictions here, where rules without a VerifyingConfig would give him none. Only an
        // authorized adult gets null.
        var restrictions = result.IsMinor ? ORNComplianceRestrictions.CreateDefaultMinorRestrictions(result)
            : result.State == ORNRealNameVerificationState.Authorized ? null
            : ORNComplianceRestrictions.CreateDefaultGuestRestrictions();
        // The listener gets an ordinary answer and not the error, which goes only to the logs
        // above.
        ComplianceActionDecider(failBack, listener, ORNComplianceStatus.CreateDefaultStatus(result), restrictions);
    }
}
