/*
 * Turns the buttons, boxes and keys of the consent panel into changes of a model, on two
 * occasions: at the start of the game and in the settings. The base class holds the actions for
 * links, the back key and closing, which the game may set. OnShowView gives the view its content,
 * OnPolicyCheckedChanged keeps the model's CachedAgrees in step with the boxes, and the buttons
 * sign or save that list. After a success the view is told to close; OnViewClosed then reports the
 * result and logs actionName, which the handlers have set by then.
 */
using System;
using System.Collections.Generic;
using ORN.Base.Foundation.Helper;
using ORN.Base.Foundation.UI.Framework;
using ORN.Core.Components;
using ORN.Core.Error;
using ORN.Foundation.Log;
using ORN.Foundation.Wrappers.Helpers;

namespace Brimhold.Sdk.Agreement;

/// <summary>The panel on which players choose, service by service, who may use their data.</summary>
public interface IEuropeAgreementInformingView : IORNLoadingView, IORNErrorView
{
    void ShowUIPanel();

    /// <param name="cacheAgrees">The boxes that are ticked.</param>
    void ShowData(EuropeInformingViewContent content, ORNAgreementSigningFile? agreements, List<ORNAgreementSigningOption>? agreementSigningOptions, List<string>? cacheAgrees);

    /// <summary>In the settings the panel can be closed, and the boxes are there at once.</summary>
    void ArrangeSettingView();

    /// <param name="hasMore">The boxes are still hidden.</param>
    void ArrangeNonSettingView(bool hasMore, EuropeInformingViewContent content);

    /// <summary>Ticks all boxes. The presenter hears of each that changes before this returns.</summary>
    void SetupThirdSDKAgreeStateForAll();

    /// <summary>For the button below the others.</summary>
    void UpdateAgreeButton(bool enable);
    void CloseWithoutAgree();
    void CloseOnSigned();
}

/// <inheritdoc cref="IAgreementInformingPresenter"/>
public interface IEuropeAgreementInformingPresenter
{
    void SetBackKeyAction(Action? action);
    void SetCloseViewWithoutAgreeAction(Action? action);
    void SetAgreementClickedAction(Action<ORNAgreement>? action);
    void SetOnViewClosed(Action<ORNAgreementInformingEuropePanelResult>? action);

    /// <summary>The panel wants its content.</summary>
    void OnShowView();

    /// <summary>The panel has come up.</summary>
    void OnViewShown();

    /// <summary>The panel goes.</summary>
    void OnViewClosed(bool signed);
    void OnLeftButtonClick();
    void OnRightButtonClick();
    void OnBottomButtonClick();
    void OnPolicyCheckedChanged(string id, bool accept);

    /// <returns>whether the key has done something</returns>
    bool OnBackKey();
    void OnCloseClicked();
    void OnAgreementClicked(ORNAgreement agreement);
    bool CanClose();
}

/// <summary>What the panel's two presenters share: the game's own actions, and the count of what players do last.</summary>
public abstract class EuropeAgreementInformingPresenterBase(IEuropeAgreementInformingView view) : IEuropeAgreementInformingPresenter
{
    protected readonly IEuropeAgreementInformingView view = view;
    protected readonly PriorityValue<Action<ORNAgreement>> agreementClickedAction = new();
    protected readonly PriorityValue<Action> onBackKey = new();
    protected readonly PriorityValue<Action> closeViewWithoutAgreeAction = new();
    protected readonly PriorityValue<Action<ORNAgreementInformingEuropePanelResult>> viewClosedAction = new();
    /// <summary>
    /// What the log gets when the panel goes. The last name set counts, and this one stays if no
    /// handler sets another.
    /// </summary>
    protected string actionName = "un_action";

    public void SetBackKeyAction(Action? action) => onBackKey.SetUserCustomerValue(action);
    public void SetCloseViewWithoutAgreeAction(Action? action) => closeViewWithoutAgreeAction.SetUserCustomerValue(action);
    public void SetAgreementClickedAction(Action<ORNAgreement>? action) => agreementClickedAction.SetUserCustomerValue(action);
    public void SetOnViewClosed(Action<ORNAgreementInformingEuropePanelResult>? action) => viewClosedAction.SetUserCustomerValue(action);

    public abstract void OnShowView();
    public abstract void OnViewShown();

    public void OnViewClosed(bool signed)
    {
        viewClosedAction.GetValue()?.Invoke(new ORNAgreementInformingEuropePanelResult(!signed));
        // Passed as a function, so actionName is read when the task runs, not now.
        LogLater(() => actionName);
    }

    public abstract void OnLeftButtonClick();
    public abstract void OnRightButtonClick();
    public abstract void OnBottomButtonClick();
    public abstract void OnPolicyCheckedChanged(string id, bool accept);

    public virtual bool OnBackKey()
    {
        var action = onBackKey.GetValue();
        action?.Invoke();
        // Without an action the key counts as unused, which tells the caller that nothing has
        // happened.
        return action != null;
    }

    public virtual void OnCloseClicked() => closeViewWithoutAgreeAction.GetValue()?.Invoke();
    public void OnAgreementClicked(ORNAgreement agreement) => agreementClickedAction.GetValue()?.Invoke(agreement);
    public abstract bool CanClose();

    /// <summary>A second later: the player has other things to wait for now.</summary>
    protected static void LogLater(Func<string> action) =>
        ComponentManager.EngineCmpt().TaskManager.AddTimerTask(() => ComponentManager.EventCmpt().LogAgreementSigningConsentModeUserAction(action()), 1);
}

/// <summary>At the start nobody gets past the panel: he signs, or leaves the game.</summary>
public class EuropeAgreementInformingNonSettingPresenter : EuropeAgreementInformingPresenterBase
{
    private readonly EuropeAgreementInformingNonSettingModel model;

    public EuropeAgreementInformingNonSettingPresenter(IEuropeAgreementInformingView view, EuropeAgreementInformingNonSettingModel model) : base(view)
    {
        this.model = model;
        agreementClickedAction.SetCodeDefaultValue(model.AgreementClickedAction);
        closeViewWithoutAgreeAction.SetCodeDefaultValue(() =>
        {
            view.CloseWithoutAgree();
            ApplicationHelper.Quit();
        });
    }

    public override void OnShowView()
    {
        view.ShowData(model.ViewContent, model.Agreements, model.Options, model.CachedAgrees);
        Arrange();
    }

    public override void OnViewShown() => model.OnViewShown();

    public override void OnLeftButtonClick()
    {
        // Logged at once and not through LogLater, whose task would have to outlive the Quit
        // below.
        ComponentManager.EventCmpt().LogAgreementSigningConsentModeUserAction("exit");
        ApplicationHelper.Quit();
    }

    public override void OnRightButtonClick()
    {
        actionName = "agreeall";
        // Has to come before Sign: each box that changes comes back through
        // OnPolicyCheckedChanged, so CachedAgrees is complete when it is signed. With A ticked out
        // of A, B and C, this adds B and C.
        view.SetupThirdSDKAgreeStateForAll();
        model.Sign(view.CloseOnSigned);
    }

    public override void OnBottomButtonClick()
    {
        UniformLogger.Debug(nameof(EuropeAgreementInformingNonSettingPresenter), $"OnBottomButtonClick HasMore? : {model.HasMore}");
        // The button has two uses. The first click, with HasMore true, only reveals the boxes; the
        // next finds it false and signs what is ticked.
        if (model.HasMore)
        {
            // Set before Arrange, which reads HasMore for the button's text and for whether to
            // update its state.
            model.HasMore = false;
            LogLater(() => "more");
            Arrange();
            return;
        }
        actionName = "saveAndEnter";
        model.Sign(view.CloseOnSigned);
    }

    public override void OnPolicyCheckedChanged(string id, bool accept)
    {
        // A second tick of the same id adds nothing, and removing one that isn't there does
        // nothing. A null list is made at the first tick and kept in the model.
        if (!accept)
            model.CachedAgrees?.Remove(id);
        else if (model.CachedAgrees?.Contains(id) != true)
            (model.CachedAgrees ??= []).Add(id);
        UpdateAgreeButton();
    }

    public override bool CanClose() => false;

    private void Arrange()
    {
        // ViewContent is made anew from HasMore, so the bottom text is the one for more
        // information while it is true, and the one for signing after that.
        view.ArrangeNonSettingView(model.HasMore, model.ViewContent);
        UpdateAgreeButton();
    }

    /// <summary>Before the boxes are shown, the button leads to them.</summary>
    private void UpdateAgreeButton()
    {
        // While the boxes are hidden the button is left alone: an unticked required option would
        // otherwise disable it, and the player couldn't get to the boxes.
        if (!model.HasMore)
            view.UpdateAgreeButton(model.HasAgreedAllRequired);
    }
}

/// <summary>In the settings a player changes his choices, or leaves them as they are.</summary>
public class EuropeAgreementInformingSettingPresenter : EuropeAgreementInformingPresenterBase
{
    private readonly EuropeAgreementInformingSettingModel model;

    public EuropeAgreementInformingSettingPresenter(IEuropeAgreementInformingView view, EuropeAgreementInformingSettingModel model) : base(view)
    {
        this.model = model;
        agreementClickedAction.SetCodeDefaultValue(model.OnAgreementClicked);
        // The back key goes the way of the close button, so it is logged as close too.
        onBackKey.SetCodeDefaultValue(OnCloseClicked);
        closeViewWithoutAgreeAction.SetCodeDefaultValue(view.CloseWithoutAgree);
    }

    public override void OnShowView()
    {
        view.ShowData(model.ViewContent, model.Agreements, model.Options, model.CachedAgrees);
        view.ArrangeSettingView();
    }

    public override void OnViewShown() => model.OnInformingShown();
    public override void OnLeftButtonClick() => Save("save");

    public override void OnRightButtonClick()
    {
        // The ticks fill CachedAgrees through OnPolicyCheckedChanged first, so Save sends the full
        // list.
        view.SetupThirdSDKAgreeStateForAll();
        Save("agreeall");
    }

    /// <summary>
    /// Does nothing, as the settings show the boxes from the start and there is nothing left to
    /// reveal.
    /// </summary>
    public override void OnBottomButtonClick()
    {
    }

    public override void OnPolicyCheckedChanged(string id, bool accept)
    {
        // A tick counts only for an id among Options, so with null Options none is added. Removing
        // goes by the id alone.
        if (!accept)
            model.CachedAgrees.Remove(id);
        else if (model.Options?.Exists(option => option.ItemId == id) == true && !model.CachedAgrees.Contains(id))
            model.CachedAgrees.Add(id);
    }

    public override bool OnBackKey()
    {
        // The base result is dropped: in the settings the key counts as used even if no action
        // ran.
        base.OnBackKey();
        return true;
    }

    public override void OnCloseClicked()
    {
        // Replaces the name that a failed save has left, so that the log tells how the player got
        // out in the end.
        actionName = "close";
        base.OnCloseClicked();
    }

    public override bool CanClose() => true;

    private void Save(string action)
    {
        actionName = action;
        // Switched on before Save, which answers at once if there is no service; OnSaved must be
        // the last to set this state.
        view.UpdateLoadingState(true);
        model.Save(OnSaved);
    }

    private void OnSaved(ORNError error)
    {
        view.UpdateLoadingState(false);
        // A failure leaves the panel open and CachedAgrees as it is, so the player can try again.
        // After a success the view is told to close before the model calls SignFinishedAction.
        if (error.IsNone())
            view.CloseOnSigned();
        else
            AgreementPanelParts.ShowFailure(view, error);
    }
}
