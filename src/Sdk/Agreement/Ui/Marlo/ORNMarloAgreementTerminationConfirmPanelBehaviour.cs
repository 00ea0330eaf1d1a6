namespace Brimhold.Sdk.Agreement;

/// <summary>Asks once more, in the SDK's own look, and closes after either answer.</summary>
public class ORNMarloAgreementTerminationConfirmPanelBehaviour() : MarloAgreementPanel("AgreementSigning_SignedConfirm_Dialog"), IAgreementTerminationConfirmView
{
    public const string RootNodeName = "AgreementSignedConfirmDialogRoot";

    private const string Names = "AgreementSigning.SignedConfirm.";

    private AgreementTerminationConfirmUIPresenter? presenter;

    public virtual void SetPresenter(AgreementTerminationConfirmUIPresenter? presenter) => this.presenter = presenter;

    public override bool OnBackKey()
    {
        CloseUIPanel();
        return true;
    }

    public virtual void ShowTerminationAlert(ORNAgreementTerminationAlert? alert) => AgreementPanelParts.WriteAlert(GameObject, Names, alert);

    protected override void OnBindObject()
    {
    }

    protected override void OnBindData()
    {
        OnTap(Names + "Agree", CloseUIPanel);
        OnTap(Names + "Disagree", () =>
        {
            presenter?.OnConfirmed();
            CloseUIPanel();
        });
        presenter?.OnBindData();
    }
}
