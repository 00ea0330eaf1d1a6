/*
 * Runs a compliance check and acts on its answer. OnCheckCompliance hands a new listener to the
 * service; the listener records status and restrictions in the model, then asks one of the panel
 * methods for a view and shows it, or calls EnterGame if it gets none. The panel methods read that
 * record, so a check has to answer before they can give a panel. Bind joins view, buttons and text
 * through a presenter, whose real-name button leads back to OnCheckCompliance. End drops a running
 * check and closes the open panels.
 */
using System;
using System.Collections.Generic;
using Brimhold.Sdk.Payment;
using ORN.Base.Foundation.Helper;
using ORN.Core.Error;
using ORN.Framework;

namespace Brimhold.Sdk.Agreement;

/// <summary>What the last check has found.</summary>
public class ComplianceControllerModel(ORNComplianceListener? complianceResultListener)
{
    public ORNComplianceListener? ComplianceResultListener { get; } = complianceResultListener;
    public ORNComplianceStatus? ComplianceStatus { get; set; }
    public ORNComplianceRestrictions? ComplianceRestrictions { get; set; }

    public bool IsMinors => Result is { State: ORNRealNameVerificationState.Authorized, IsMinor: true };
    public bool IsVerificationSumbitted => Result?.State == ORNRealNameVerificationState.Sumbitted;
    /// <summary>
    /// Without a result this is false, as are the two above, and then neither a purchase panel nor
    /// a no-play panel is given.
    /// </summary>
    public bool IsGuest => Result?.State is ORNRealNameVerificationState.Unknown or ORNRealNameVerificationState.Unauthorized;

    private ORNRealNameVerificationResult? Result => ComplianceStatus?.RealNameVerificationResult;
}

/// <summary>Has a player checked, and shows him why he may not play or pay, or what holds for him. Whoever need not be told is let in at once.</summary>
/// <param name="entered">Hears that the player may play.</param>
public class ORNComplianceUIController(IORNComplianceViewFactory viewFactory, ORNComplianceListener? entered, ORNCompliance? service = null)
{
    private readonly ComplianceControllerModel model = new(entered);
    /// <summary>
    /// Kept so that End can close them; closed ones are dropped when the next is bound.
    /// </summary>
    private readonly List<ComplianceUIPresenter> open = [];

    /// <summary>Whoever logs in again during a check is checked anew, and sees only what this one has found.</summary>
    private ComplianceResultListener? latest;
    private bool isWaiting;

    /// <summary>null ends the program.</summary>
    public Action? ExitGameAction { get; set; }

    public PriorityValue<Action> SwitchAccountAction { get; } = new();

    private ORNCompliance Service => service ?? ModulesManager.ShareInstance().GetCompliance();

    private ORNComplianceStatus? Status => model.ComplianceStatus;
    private ORNComplianceRestrictions? Restrictions => model.ComplianceRestrictions;
    /// <summary>
    /// Worked out from the clock anew at each read. With hours from 8:00 to 22:00, 22:30 is out of
    /// hours; without a time restriction this is false.
    /// </summary>
    private bool IsOutOfHours => ORNComplianceStatus.CheckViolation(Restrictions?.TimeRestriction);
    /// <summary>
    /// Exactly 0 counts; a missing duration restriction limits nothing.
    /// </summary>
    private bool HasNoTimeLeft => Restrictions?.DurationRestriction is { Duration: 0 };
    private string? HoursText => Restrictions?.TimeRestriction?.Tips?.Restricted;
    private string? DurationText => Restrictions?.DurationRestriction?.Tips?.Restricted;

    /// <inheritdoc cref="ORNCompliance.Check"/>
    public void OnCheckCompliance()
    {
        // Stored before Check, because the answer may come inside that call and Record compares
        // the listener with this field.
        var listener = latest = new ComplianceResultListener(this);
        Service.Check(listener);
        // Where the law doesn't hold, the answer has come at once, and there is nothing to wait for.
        if (listener.HasAnswer)
            return;
        isWaiting = true;
        viewFactory.UpdateLoadingState(true);
    }

    /// <summary>Takes everything off the screen. Nobody hears of a check that is still running.</summary>
    public void End()
    {
        // An answer that comes later no longer matches this field, and Record drops it.
        latest = null;
        EndWaiting();
        // Closing in this way doesn't let the player in. Presenters that are closed already do
        // nothing here.
        open.ForEach(presenter => presenter.CloseView());
        open.Clear();
    }

    public void EnterGame() => model.ComplianceResultListener?.Invoke(Status, Restrictions);

    /// <param name="ruleImposedOn">The limit that the payment has met, if it is known.</param>
    /// <returns>null when nothing restricts the player</returns>
    public IComplianceView? GetPurchaseRestrictionPanel(ORNPurchaseRestrictionRuleImposedOn? ruleImposedOn)
    {
        var restriction = Restrictions?.PurchaseRestriction;
        var message = restriction?.Tips?.Restricted ?? "";
        if (model.IsMinors)
        {
            // A known limit can put the sum spent into the text; without one the tip goes in as
            // written.
            return Bind(viewFactory.GetMinorsInGamePurchaseView(), new MinorsInGamePurchaseRestrictionPanel(),
                ruleImposedOn == null ? message : GetComplianceImposedMessage(restriction, ruleImposedOn));
        }
        // Whoever has handed in his name and awaits the result gets the minors' panel, without a
        // sum.
        if (model.IsVerificationSumbitted)
            return Bind(viewFactory.GetMinorsInGamePurchaseView(), new MinorsInGamePurchaseRestrictionPanel(), message);
        return model.IsGuest ? Bind(viewFactory.GetGuestInGamePurchaseView(), new GuestInGamePurchaseRestrictionPanel(), message) : null;
    }

    /// <summary>
    /// Doesn't look at the clock itself; GetNoPlayPanel does so before it calls this.
    /// </summary>
    public IComplianceView? GetTimeRestrictedPanel() => GetRestrictedPanel(HoursText);

    public IComplianceView? GetDurationsRestrictedPanel() => GetRestrictedPanel(DurationText);

    public IComplianceView? GetMinorsCompliancePanel()
    {
        if (Status?.IsMinorsRestrictEnable != true)
            return null;
        // Being kept out goes before the notice, which is for a minor who may play now.
        return GetNoPlayPanel() ?? Bind(viewFactory.GetMinorsLoginNotificationView(), new MinorsLoginNotificationPanel(), Restrictions?.AdvanceNotice);
    }

    public IComplianceView? GetGuestCompliancePanel()
    {
        if (Status?.IsRealNameVerificationEnable != true)
            return Status?.IsGuestRestrictEnable == true ? GetNoPlayPanel() : null;
        var isForced = Status.RealNameMode == ORNRealNameMode.Force;
        // Hours and duration count for a guest who must say his name or whom the guest rules
        // restrict. With Gracefully and IsGuestRestrictEnable off, he gets the notification even
        // at 23:00 under hours that end at 22:00. If both hours and duration are against him, he
        // reads the text on hours.
        if ((isForced || Status.IsGuestRestrictEnable) && (IsOutOfHours || HasNoTimeLeft))
            return Bind(viewFactory.GetGuestLoginRestrictionView(), new GuestLoginRestrictionPanel(), IsOutOfHours ? HoursText : DurationText);
        return isForced
            ? Bind(viewFactory.GetGuestLoginForceRealNameView(), new GuestLoginForceRealNamePanel(), Restrictions?.AdvanceNotice)
            : Bind(viewFactory.GetGuestLoginNotificationView(), new GuestLoginNotificationPanel(), Restrictions?.AdvanceNotice);
    }

    public IComplianceView? GetVerifyingPanel() => Status?.IsGuestRestrictEnable == true ? GetNoPlayPanel() : null;

    /// <summary>Its blanks are ones at which no line breaks.</summary>
    public static string GetComplianceImposedMessage(ORNPurchaseRestriction? purchaseRestriction, ORNPurchaseRestrictionRuleImposedOn imposedOn)
    {
        var tips = purchaseRestriction?.Tips;
        // NOT_ALLOWED shows the tip as written. Under another rule type, a UsedQuote of 180 turns
        // {usedQuota} into 180.
        var message = imposedOn.RuleType == ORNPurchaseRestrictionRuleType.NOT_ALLOWED ? tips?.Restricted : tips?.RestrictedOf(imposedOn.UsedQuote);
        return (message ?? "").Replace(' ', '\u00A0');
    }

    /// <summary>
    /// A snapshot: the panel keeps the actions, status and restrictions of this moment.
    /// ExitGameAction and SwitchAccountAction therefore have to be set before the panel is made,
    /// and a panel's enter button passes on the findings it was made with, not those of a later
    /// check.
    /// </summary>
    public ComplianceUIModel CreateComplianceUIModel(CompliancePanelConfigurations cfg) => new(cfg)
    {
        RealnameVerifyAction = Service.ShowRealNamePanel,
        CheckComplianceAction = OnCheckCompliance,
        ExitGameAction = ExitGameAction,
        SwitchAccountAction = SwitchAccountAction.GetValue(),
        ComplianceListener = model.ComplianceResultListener,
        ComplianceStatus = Status,
        ComplianceRestrictions = Restrictions,
    };

    /// <returns>null when the player may play now</returns>
    private IComplianceView? GetNoPlayPanel() => IsOutOfHours ? GetTimeRestrictedPanel() : HasNoTimeLeft ? GetDurationsRestrictedPanel() : null;

    /// <summary>
    /// For an adult whose name is confirmed this gives null, as no kind of panel fits him.
    /// </summary>
    private IComplianceView? GetRestrictedPanel(string? message)
    {
        if (model.IsMinors || model.IsVerificationSumbitted)
            return Bind(viewFactory.GetMinorsTimeRestrictedView(), new MinorsTimeRestrictedPanel(), message);
        return model.IsGuest ? Bind(viewFactory.GetGuestTimeRestrictedView(), new GuestTimeRestrictedPanel(), message) : null;
    }

    private IComplianceView? Bind(IComplianceView? view, CompliancePanelConfigurations panel, string? message)
    {
        // Leaves before a presenter is made, because its constructor signs it up for
        // notifications.
        if (view == null)
            return null;
        var content = CreateComplianceUIModel(panel);
        content.Message = message ?? "";
        var presenter = new ComplianceUIPresenter(view, content);
        open.RemoveAll(former => former.IsClosed);
        open.Add(presenter);
        // Has to happen before the view is shown, since the game's panel binds its buttons to the
        // presenter it holds at that time.
        view.SetPresenter(presenter);
        return view;
    }

    private void EndWaiting()
    {
        // Takes away a sign that this controller has put up; a second call does nothing.
        if (isWaiting)
            viewFactory.UpdateLoadingState(false);
        isWaiting = false;
    }

    /// <summary>Turns the answer of a check into a panel, or lets the player in.</summary>
    private sealed class ComplianceResultListener(ORNComplianceUIController controller) : IORNComplianceClearListener
    {
        public bool RemoveRichTextTags => false;
        public bool HasAnswer { get; private set; }

        public void OnPostponing(ORNComplianceStatus? status) => Take(status, null, null);
        public void OnAdult(ORNComplianceStatus? status) => Take(status, null, null);

        public void OnVerifying(ORNComplianceStatus? status, ORNComplianceRestrictions? restrictions)
        {
            // Taken for an adult, he goes in with null restrictions, and those passed here aren't
            // recorded.
            if (status?.IsVerifyingAsAdult == true)
                OnAdult(status);
            else
                Take(status, restrictions, controller.GetVerifyingPanel);
        }

        public void OnMinor(ORNComplianceStatus? status, ORNComplianceRestrictions? restrictions) =>
            Take(status, restrictions, controller.GetMinorsCompliancePanel);

        /// <summary>
        /// Neither shows a panel nor lets the player in; it ends the waiting and keeps the
        /// findings, from which a purchase panel can be made.
        /// </summary>
        public void OnFail(ORNError error, ORNComplianceStatus? status, ORNComplianceRestrictions? restrictions) => Record(status, restrictions);

        public void OnGuest(ORNComplianceStatus? status, ORNComplianceRestrictions? restrictions) =>
            Take(status, restrictions, controller.GetGuestCompliancePanel);

        public void DidFailBack(string log)
        {
        }

        /// <returns>false when a later check answers in its place</returns>
        private bool Record(ORNComplianceStatus? status, ORNComplianceRestrictions? restrictions)
        {
            // Set for an outdated check too, so that OnCheckCompliance puts up no waiting sign on
            // its behalf.
            HasAnswer = true;
            // If a second check starts while the first still runs, the first one's answer stops
            // here and leaves the record and the waiting sign alone.
            if (controller.latest != this)
                return false;
            controller.EndWaiting();
            (controller.model.ComplianceStatus, controller.model.ComplianceRestrictions) = (status, restrictions);
            return true;
        }

        private void Take(ORNComplianceStatus? status, ORNComplianceRestrictions? restrictions, Func<IComplianceView?>? find)
        {
            if (!Record(status, restrictions))
                return;
            // find runs after Record because the panel methods read the status and restrictions
            // just stored. Postponing and adults pass no find and go straight in.
            if (find?.Invoke() is { } panel)
                panel.ShowUIPanel();
            else
                controller.EnterGame();
        }
    }
}
