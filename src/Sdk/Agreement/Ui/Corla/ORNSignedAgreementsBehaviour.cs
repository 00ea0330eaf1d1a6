using System;
using Brimhold.Engine;
using ORN.Base.Foundation.Extensions.Components;

namespace Brimhold.Sdk.Agreement;

/// <summary>The list of the player's agreements that the game brings along. Nothing is signed there.</summary>
public class ORNSignedAgreementsBehaviour : CorlaAgreementPanel, IAgreementListView
{
    private readonly ScrollHandle handle;
    private AgreementListPresenter? presenter;

    public ORNSignedAgreementsBehaviour() : base("AgreementSigning_List_Dialog", "AgreementSigningListDialog") => handle = new ScrollHandle(this, staysVisible: false);

    private GameObject? Row => GameObject.FindBelow("AgreementSigning.Agreements.One");

    public override bool CanClose() => true;

    public override void Close()
    {
        if (Leave())
            presenter?.OnViewClosed();
    }

    public virtual void SetPresenter(AgreementListPresenter? presenter) => this.presenter = presenter;
    public void SetOnClose(Action? action) => presenter?.SetViewClosedAction(action);
    public void SetOnViewAgreement(Action<ORNAgreement>? action) => presenter?.SetShowAgreementAction(action);

    public virtual void ShowData(ORNAssignedAgreements? agreements) => AgreementPanelParts.AddRows(
        Row, agreements?.Agreements, AgreementPanelParts.OnDark, agreement => Do(() => presenter?.OnAgreementClicked(agreement)));

    protected override void BindButtons()
    {
        handle.Watch(AgreementPanelParts.ScrollOf(GameObject));
        AgreementPanelParts.ClearRows(Row);
        Write("AgreementSigning.List.Title", GetI18NString("SignedAgreements_Entrance_Tip"));
        OnTap("AgreementSigning.List.Close", Close);
    }

    protected override void Fill() => presenter?.OnShow();
    protected override void OnShown() => presenter?.OnShown();
}
