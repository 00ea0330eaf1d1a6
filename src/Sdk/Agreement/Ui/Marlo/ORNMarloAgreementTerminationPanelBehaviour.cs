using System;
using Brimhold.Engine;
using ORN.Base.Foundation.Extensions.Components;

namespace Brimhold.Sdk.Agreement;

/// <inheritdoc cref="ORNTerminationBehaviour"/>
public class ORNMarloAgreementTerminationPanelBehaviour() : MarloAgreementPanel("AgreementSigning_Signed_Dialog"), IAgreementTerminationView
{
    public const string RootNodeName = "AgreementSignedDialogRoot";

    private const string Names = "AgreementSigning.Signed.";

    private AgreementTerminationUIPresenter? presenter;

    private GameObject? Row => GameObject.FindBelow(Names + "Agreements.One");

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
        Write(Names + "Tilte", file?.LocalizedTitle);
        Write(Names + "Message", file?.LocalizedCaption);
        Write(Names + "DisagreeText", file?.LocalizedActionRefuse);
        Write(Names + "AgreeText", file?.LocalizedActionSign);
        AgreementPanelParts.AddRows(Row, file?.GetAgreements(), LinkColor, agreement => Do(() => presenter?.OnAgreementClicked(agreement)));
        Find<Button>(Names + "Agree")?.Transform.Parent?.SetAsLastSibling();
    }

    protected override void OnBindObject()
    {
        var message = Find<Text>(Names + "Message");
        if (message)
            message.Alignment = AgreementPanelParts.UpperStart;
        AgreementPanelParts.ClearRows(Row, Find<Text>(Names + "Tilte"), message, Find<Button>(Names + "Agree"), Find<Button>(Names + "Disagree"));
    }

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
