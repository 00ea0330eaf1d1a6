namespace Brimhold.Sdk.Agreement;

/// <summary>The panel that the game brings along and that asks once more. It stays after a yes, until the player closes it.</summary>
public class ORNTerminationConfirmingBehaviour() : CorlaAgreementPanel("AgreementSigning_SignedConfirm_Dialog", "AgreementSignedDisagreeConfirmDialog"), IAgreementTerminationConfirmView
{
    private const string Names = "AgreementSigning.SignedConfirm.";

    private AgreementTerminationConfirmUIPresenter? presenter;

    public override bool CanClose() => true;
    public override void Close() => Leave();

    public virtual void SetPresenter(AgreementTerminationConfirmUIPresenter? presenter) => this.presenter = presenter;

    public virtual void ShowTerminationAlert(ORNAgreementTerminationAlert? alert) => AgreementPanelParts.WriteAlert(GameObject, Names, alert);

    protected override void BindButtons()
    {
        OnTap(Names + "Disagree", () => presenter?.OnConfirmed(), isOnce: true);
        OnTap(Names + "Agree", Close);
    }

    protected override void Fill() => presenter?.OnBindData();
}
