using System;
using Brimhold.Engine;
using ORN.Base.Foundation.Extensions.Components;

namespace Brimhold.Sdk.Agreement;

/// <summary>The panel that the game brings along on which a player withdraws what he has signed, or keeps it.</summary>
public class ORNTerminationBehaviour() : CorlaAgreementPanel("AgreementSigning_Signed_Dialog", "AgreementSignedDisagreeDialog"), IAgreementTerminationView
{
    private const string Names = "AgreementSigning.Signed.";

    private AgreementTerminationUIPresenter? presenter;

    private GameObject? Row => GameObject.FindBelow(Names + "Agreements.One");

    public override bool CanClose() => true;
    public override void Close() => Leave();

    public virtual void SetPresenter(AgreementTerminationUIPresenter? presenter) => this.presenter = presenter;
    public void SetOnConfirmRequired(Action<ORNAgreementTerminationAlert?, Action>? action) => presenter?.SetConfirmationAction(action);
    public void SetOnViewAgreement(Action<ORNAgreement>? action) => presenter?.SetAgreementClickedAction(action);

    public virtual void ShowAgreements(ORNAgreementSigningFile? file)
    {
        Write(Names + "Tilte", file?.LocalizedTitle);
        Write(Names + "Message", file?.LocalizedCaption);
        Write(Names + "DisagreeText", file?.LocalizedActionRefuse);
        Write(Names + "AgreeText", file?.LocalizedActionSign);
        AgreementPanelParts.AddRows(Row, file?.GetAgreements(), LinkColor, agreement => Do(() => presenter?.OnAgreementClicked(agreement)));
        Find<Button>(Names + "Agree")?.Transform.Parent?.SetAsLastSibling();
    }

    protected override void Bind()
    {
        var message = Find<Text>(Names + "Message");
        if (message)
            message.Alignment = AgreementPanelParts.UpperStart;
        AgreementPanelParts.ClearRows(Row, Find<Text>(Names + "Tilte"), message, Find<Button>(Names + "Agree"), Find<Button>(Names + "Disagree"));
        OnTap(Names + "Agree", Close);
        OnTap(Names + "Disagree", () =>
        {
            presenter?.OnTerminateClick();
            Leave();
        });
    }

    protected override void Fill() => presenter?.OnBindData();
}
