using System;
using Brimhold.Engine;

namespace Brimhold.Sdk.Agreement;

/// <summary>The panel that the game brings along on which a player withdraws what he has signed, or keeps it.</summary>
public class ORNTerminationBehaviour() : CorlaAgreementPanel("AgreementSigning_Signed_Dialog", "AgreementSignedDisagreeDialog"), IAgreementTerminationView
{
    private const string Names = "AgreementSigning.Signed.";

    private AgreementTerminationUIPresenter? presenter;

    public override bool CanClose() => true;
    public override void Close() => Leave();

    public virtual void SetPresenter(AgreementTerminationUIPresenter? presenter) => this.presenter = presenter;
    public void SetOnConfirmRequired(Action<ORNAgreementTerminationAlert?, Action>? action) => presenter?.SetConfirmationAction(action);
    public void SetOnViewAgreement(Action<ORNAgreement>? action) => presenter?.SetAgreementClickedAction(action);

    public virtual void ShowAgreements(ORNAgreementSigningFile? file)
    {
        PlainPanelParts.Termination.Show(GameObject, file, IsYellow, agreement => Do(() => presenter?.OnAgreementClicked(agreement)));
        Find<Button>(Names + "Agree")?.Transform.Parent?.SetAsLastSibling();
    }

    protected override void BindButtons()
    {
        PlainPanelParts.Termination.Prepare(GameObject);
        OnTap(Names + "Agree", Close);
        OnTap(Names + "Disagree", () =>
        {
            presenter?.OnTerminateClick();
            Leave();
        });
    }

    protected override void Fill() => presenter?.OnBindData();
}
