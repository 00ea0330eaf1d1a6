using System;
using Brimhold.Engine;

namespace Brimhold.Sdk.Agreement;

/// <inheritdoc cref="ORNTerminationBehaviour"/>
public class ORNMarloAgreementTerminationPanelBehaviour() : MarloAgreementPanel("AgreementSigning_Signed_Dialog"), IAgreementTerminationView
{
    public const string RootNodeName = "AgreementSignedDialogRoot";

    private const string Names = "AgreementSigning.Signed.";

    private AgreementTerminationUIPresenter? presenter;

    public virtual void SetPresenter(AgreementTerminationUIPresenter? presenter) => this.presenter = presenter;
    public void SetOnViewAgreement(Action<ORNAgreement>? action) => presenter?.SetAgreementClickedAction(action);
    public void SetOnConfirmRequired(Action<ORNAgreementTerminationAlert?, Action>? action) => presenter?.SetConfirmationAction(action);

    public override bool OnBackKey()
    {
        CloseUIPanel();
        return true;
    }

    public virtual void ShowAgreements(ORNAgreementSigningFile? file)
    {
        PlainPanelParts.Termination.Show(GameObject, file, IsThemeStyleYellowG, agreement => Do(() => presenter?.OnAgreementClicked(agreement)));
        Find<Button>(Names + "Agree")?.Transform.Parent?.SetAsLastSibling();
    }

    protected override void OnBindObject() => PlainPanelParts.Termination.Prepare(GameObject);

    protected override void OnBindData()
    {
        OnTap(Names + "Agree", CloseUIPanel);
        OnTap(Names + "Disagree", () =>
        {
            presenter?.OnTerminateClick();
            CloseUIPanel();
        });
        presenter?.OnBindData();
    }
}
