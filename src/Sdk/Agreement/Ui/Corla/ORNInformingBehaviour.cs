/*
 * Connects the game's plain signing panel to its presenter. When the base binds the panel, the
 * buttons get their work first, and then Fill has the presenter call back with the content through
 * ShowData. Taps go to the presenter, and the panel leaves through CloseOnSigned or
 * CloseWithoutAgree, which report the result.
 */
using System;
using Brimhold.Engine;

namespace Brimhold.Sdk.Agreement;

/// <summary>Shows what to sign, on a panel that the game brings along. There is nothing to choose: a player signs, or leaves the game.</summary>
public class ORNInformingBehaviour() : CorlaAgreementPanel("AgreementSigning_Signing_Dialog", "AgreementSigningAgreeDialog"), INormalAgreementInformingView
{
    private const string Names = "AgreementSigning.Signing.";

    private IAgreementInformingPresenter? presenter;

    /// <summary>
    /// Together with the empty Close this keeps the panel open against a general request to close;
    /// even the Close button only asks the presenter.
    /// </summary>
    public override bool CanClose() => false;

    public override void Close()
    {
    }

    public void SetPresenter(IAgreementInformingPresenter? presenter) => this.presenter = presenter;
    /// <summary>
    /// These setters store nothing here. An action given before SetPresenter is lost, as there is
    /// no presenter to take it.
    /// </summary>
    public void SetOnClose(Action? action) => presenter?.SetCloseViewWithoutSignAction(action);
    public void SetOnClosed(Action<ORNAgreementInformingNormalPanelResult>? action) => presenter?.SetOnViewClosed(action);
    public void SetOnViewAgreement(Action<ORNAgreement>? action) => presenter?.SetAgreementClickedAction(action);

    public virtual void ShowData(ORNAgreementSigningFile? file)
    {
        PlainPanelParts.Signing.Show(GameObject, file, IsYellow, agreement => Do(() => presenter?.OnAgreementClicked(agreement)));
        // Below the links, where it lies beside them.
        Find<Button>(Names + "Sign")?.Transform.SetAsLastSibling();
    }

    public virtual void CloseOnSigned()
    {
        // The presenter hears of the closing only if Leave returns true.
        if (Leave())
            presenter?.OnViewClosed(true);
    }

    public virtual void CloseWithoutAgree()
    {
        if (Leave())
            presenter?.OnViewClosed(false);
    }

    protected override void BindButtons()
    {
        PlainPanelParts.Signing.Prepare(GameObject);
        OnTap(Names + "Sign", () => presenter?.OnSignClicked(), isOnce: true);
        OnTap(Names + "Close", () => presenter?.OnCloseClicked());
    }

    protected override void Fill() => presenter?.OnShow();
    protected override void OnShown() => presenter?.OnInformingShown();
}
