using System;
using Brimhold.Engine;
using ORN.Base.Foundation.Extensions.Components;
using ORN.Foundation.Log;

namespace Brimhold.Sdk.Agreement;

/// <inheritdoc cref="ORNSignedAgreementsBehaviour"/>
public class ORNMarloAgreementListingPanelBehaviour() : MarloAgreementPanel("AgreementSigning_List_Dialog"), IAgreementListView
{
    public const string RootNodeName = "AgreementSignListDialogRoot";

    private const string TAG = "ORNMarloAgreementListingPanelBehaviour";

    private AgreementListPresenter? presenter;

    private GameObject? Row => GameObject.FindBelow("AgreementSigning.Agreements.One");

    public virtual void SetPresenter(AgreementListPresenter? presenter) => this.presenter = presenter;
    public void SetOnClose(Action? action) => presenter?.SetViewClosedAction(action);
    public void SetOnViewAgreement(Action<ORNAgreement>? action) => presenter?.SetShowAgreementAction(action);

    public override bool OnBackKey()
    {
        CloseUIPanel();
        return true;
    }

    public virtual void ShowData(ORNAssignedAgreements? agreements) => AgreementPanelParts.AddRows(Row, agreements?.Agreements, AgreementPanelParts.OnDark, agreement => Do(() =>
    {
        UniformLogger.Debug(TAG, "OnAgreementClick " + agreement.LocalizedName);
        presenter?.OnAgreementClicked(agreement);
    }));

    protected override void OnBindObject() => AgreementPanelParts.ClearRows(Row);

    protected override void OnBindData()
    {
        Write("AgreementSigning.List.Title", GetI18NString("SignedAgreements_Entrance_Tip"));
        OnTap("AgreementSigning.List.Close", CloseUIPanel);
        presenter?.OnShow();
    }

    protected override void OnShown()
    {
        base.OnShown();
        presenter?.OnShown();
    }

    protected override void OnClosed()
    {
        base.OnClosed();
        presenter?.OnViewClosed();
    }
}
