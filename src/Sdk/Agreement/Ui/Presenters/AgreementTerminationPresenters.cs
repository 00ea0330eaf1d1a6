/*
 * Leads a player through withdrawing his signature, with a second question in between.
 * OnTerminateClick hands the alert and OnTerminateConfirmed to the confirmation action; once that
 * calls back, the model asks the service to terminate. The answer goes first to the presenter,
 * which ends the loading state and shows a failure, and then to TerminatedAction. The confirming
 * panel has its own small model and presenter, which show the alert and pass on the consent.
 */
using System;
using ORN.Base.Foundation.Helper;
using ORN.Base.Foundation.UI.Framework;
using ORN.Core.Error;

namespace Brimhold.Sdk.Agreement;

/// <summary>The panel on which a player withdraws what he has signed, or keeps it.</summary>
public interface IAgreementTerminationView : IORNLoadingView, IORNErrorView
{
    void SetPresenter(AgreementTerminationUIPresenter presenter);
    void ShowUIPanel();
    void ShowAgreements(ORNAgreementSigningFile? file);
}

/// <summary>The panel that asks once more.</summary>
public interface IAgreementTerminationConfirmView
{
    void SetPresenter(AgreementTerminationConfirmUIPresenter presenter);
    void ShowUIPanel();
    void ShowTerminationAlert(ORNAgreementTerminationAlert? alert);
}

public class AgreementTerminationUIModel
{
    public ORNAgreementSigning? Service { get; set; }
    public ORNAgreementTerminationAlert? TerminationAlert { get; set; }
    public ORNAgreementSigningFile? Agreements { get; set; }

    /// <summary>Asks the player once more, and calls the action that it gets if he still wants to.</summary>
    public Action<ORNAgreementTerminationAlert?, Action>? NeedConfirmAction { get; set; }
    public Action? DismissAction { get; set; }

    /// <summary>Gets no status after a failure.</summary>
    public Action<ORNError, ORNAgreementSigningStatus?>? TerminatedAction { get; set; }
    public Action<ORNAgreement>? AgreementClickedAction { get; set; }

    /// <summary>
    /// Without a service the answer comes before this returns, as the error no_service, so callers
    /// must be ready for it at once.
    /// </summary>
    public void Terminate(Action<ORNError>? onResult)
    {
        if (Service != null)
            Service.Termination().Terminate(Finish);
        else
            Finish(ORNError.Error("no_service"));

        void Finish(ORNError error)
        {
            // The panel hears first, so its loading state is over before TerminatedAction runs.
            onResult?.Invoke(error);
            // The status is made here and not read from the service: a result without an error
            // becomes HasDisagreed.
            TerminatedAction?.Invoke(error, error.IsNone() ? new ORNAgreementSigningStatus { Value = ORNAgreementSigningStatusValue.HasDisagreed } : null);
        }
    }
}

/// <inheritdoc cref="IAgreementInformingPresenter"/>
public class AgreementTerminationUIPresenter
{
    private readonly IAgreementTerminationView view;
    private readonly AgreementTerminationUIModel model;
    private readonly PriorityValue<Action<ORNAgreement>> agreementClickedAction = new();
    private readonly PriorityValue<Action<ORNAgreementTerminationAlert?, Action>> confirmationRequiredAction = new();

    public AgreementTerminationUIPresenter(IAgreementTerminationView view, AgreementTerminationUIModel model)
    {
        this.view = view;
        this.model = model;
        // Both defaults are taken from the model once, here; setting its properties later doesn't
        // reach this presenter.
        agreementClickedAction.SetCodeDefaultValue(model.AgreementClickedAction);
        confirmationRequiredAction.SetCodeDefaultValue(model.NeedConfirmAction);
    }

    public void SetAgreementClickedAction(Action<ORNAgreement>? action) => agreementClickedAction.SetUserCustomerValue(action);

    /// <inheritdoc cref="AgreementTerminationUIModel.NeedConfirmAction"/>
    public void SetConfirmationAction(Action<ORNAgreementTerminationAlert?, Action>? action) => confirmationRequiredAction.SetUserCustomerValue(action);

    public void OnBindData() => view.ShowAgreements(model.Agreements);
    public void OnAgreementClicked(ORNAgreement agreement) => agreementClickedAction.GetValue()?.Invoke(agreement);
    /// <summary>
    /// Nothing is withdrawn yet. Without a confirmation action the click does nothing, and with one
    /// it is that action which decides whether OnTerminateConfirmed runs.
    /// </summary>
    public void OnTerminateClick() => confirmationRequiredAction.GetValue()?.Invoke(model.TerminationAlert, OnTerminateConfirmed);

    public void OnTerminateConfirmed()
    {
        // Comes before the call, since Terminate may answer at once; the other way round the
        // loading state would stay on.
        view.UpdateLoadingState(true);
        model.Terminate(error =>
        {
            view.UpdateLoadingState(false);
            // After a success nothing more happens here: what follows is left to TerminatedAction.
            if (error.IsOccurred())
                AgreementPanelParts.ShowFailure(view, error);
        });
    }
}

public class AgreementTerminationConfirmUIModel
{
    public ORNAgreementTerminationAlert? TerminationAlert { get; set; }
    public Action? TerminationAction { get; set; }
}

public class AgreementTerminationConfirmUIPresenter(IAgreementTerminationConfirmView view, AgreementTerminationConfirmUIModel model)
{
    public void OnBindData() => view.ShowTerminationAlert(model.TerminationAlert);
    /// <summary>
    /// The model's owner puts the consequence in TerminationAction; with null the consent has no
    /// effect.
    /// </summary>
    public void OnConfirmed() => model.TerminationAction?.Invoke();
}
