/*
 * Connects the list of agreements in the settings with the actions of its caller. OnShow hands the
 * model's agreements to the view, while the other handlers pass on that the panel has come up, was
 * closed or had an agreement clicked. The presenter keeps no state of the panel itself, only the
 * actions to call.
 */
using System;
using ORN.Base.Foundation.Helper;
using ORN.Base.Foundation.UI.Framework;

namespace Brimhold.Sdk.Agreement;

/// <summary>What the list of agreements in the settings shows.</summary>
public class AgreementListModel
{
    public ORNAssignedAgreements? Agreements { get; set; }
    public Action? OnViewShownAction { get; set; }
    public Action<ORNAgreement>? OnAgreementClickedAction { get; set; }
}

public interface IAgreementListView : IORNErrorView
{
    void ShowUIPanel();
    void ShowData(ORNAssignedAgreements? agreements);
}

/// <inheritdoc cref="IAgreementInformingPresenter"/>
public class AgreementListPresenter
{
    private readonly IAgreementListView view;
    private readonly AgreementListModel model;
    private readonly PriorityValue<Action<ORNAgreement>> agreementClickedAction = new();
    private readonly PriorityValue<Action> viewClosedAction = new();

    public AgreementListPresenter(IAgreementListView view, AgreementListModel model)
    {
        this.view = view;
        this.model = model;
        // Read once, here: a later change of the model's OnAgreementClickedAction isn't noticed,
        // while Agreements and OnViewShownAction are read at each call.
        agreementClickedAction.SetCodeDefaultValue(model.OnAgreementClickedAction);
    }

    public void SetShowAgreementAction(Action<ORNAgreement>? action) => agreementClickedAction.SetUserCustomerValue(action);
    public void SetViewClosedAction(Action? action) => viewClosedAction.SetUserCustomerValue(action);

    /// <summary>The panel wants its content.</summary>
    public void OnShow() => view.ShowData(model.Agreements);

    /// <summary>The panel has come up.</summary>
    public void OnShown() => model.OnViewShownAction?.Invoke();
    /// <summary>
    /// The model has no default for this, so only SetViewClosedAction supplies an action.
    /// </summary>
    public void OnViewClosed() => viewClosedAction.GetValue()?.Invoke();
    public void OnAgreementClicked(ORNAgreement agreement) => agreementClickedAction.GetValue()?.Invoke(agreement);
}
