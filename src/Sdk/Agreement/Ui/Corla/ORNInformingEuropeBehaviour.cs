/*
 * Connects the game's panel of choices to a presenter, which decides whether it is arranged for
 * the start or for the settings. The drawing and the state of the choices are left to
 * EuropePanelParts, to which the view's methods pass their calls. Binding hooks up the scroll
 * handle and the buttons, then Fill asks the presenter for the content.
 */
using System;
using System.Collections.Generic;

namespace Brimhold.Sdk.Agreement;

/// <summary>The panel with the player's choices that the game brings along, at the start and in the settings.</summary>
public class ORNInformingEuropeBehaviour : CorlaAgreementPanel, IEuropeAgreementInformingView
{
    private readonly ScrollHandle handle;
    private EuropePanelParts? parts;
    private IEuropeAgreementInformingPresenter? presenter;

    /// <summary>
    /// Set in the constructor because a field initializer can't refer to this.
    /// </summary>
    public ORNInformingEuropeBehaviour() : base("AgreementSigning_Signing_Dialog", "AgreementSigningAgreeDialog") => handle = new ScrollHandle(this, staysVisible: true);

    /// <summary>
    /// Made at first use and then kept. The theme and the presenter are handed over as functions,
    /// since Bind may still change IsYellow and SetPresenter may replace the presenter after the
    /// parts exist.
    /// </summary>
    private EuropePanelParts Parts => parts ??= new EuropePanelParts(GameObject, () => IsYellow, () => presenter, Do);

    /// <summary>
    /// Without a presenter the answer is false. With one, it decides, and Close merely passes the
    /// wish on to it instead of leaving.
    /// </summary>
    public override bool CanClose() => presenter?.CanClose() == true;
    public override void Close() => Do(() => presenter?.OnCloseClicked());

    public virtual void SetPresenter(IEuropeAgreementInformingPresenter? presenter) => this.presenter = presenter;
    public void SetOnViewAgreement(Action<ORNAgreement>? action) => presenter?.SetAgreementClickedAction(action);
    public void SetOnClose(Action? action) => presenter?.SetCloseViewWithoutAgreeAction(action);
    public void SetOnClosed(Action<ORNAgreementInformingEuropePanelResult>? action) => presenter?.SetOnViewClosed(action);

    public virtual void ShowData(EuropeInformingViewContent content, ORNAgreementSigningFile? agreements,
        List<ORNAgreementSigningOption>? agreementSigningOptions, List<string>? cacheAgrees) =>
        Parts.Show(content, agreements, agreementSigningOptions, cacheAgrees);

    public virtual void ArrangeSettingView() => Parts.ArrangeForSettings();
    public virtual void ArrangeNonSettingView(bool hasMore, EuropeInformingViewContent content) => Parts.ArrangeForStart(hasMore, content.BottomBtnText);
    public virtual void SetupThirdSDKAgreeStateForAll() => Parts.TickAll();
    public virtual void UpdateAgreeButton(bool enable) => Parts.EnableBottomButton(enable);

    public virtual void CloseWithoutAgree()
    {
        if (Leave())
            presenter?.OnViewClosed(false);
    }

    public virtual void CloseOnSigned()
    {
        // The presenter is told true for signed only when Leave succeeds; CloseWithoutAgree does
        // the same with false.
        if (Leave())
            presenter?.OnViewClosed(true);
    }

    protected override void BindButtons()
    {
        handle.Watch(AgreementPanelParts.ScrollOf(GameObject));
        Parts.Bind();
    }

    protected override void Fill() => presenter?.OnShowView();
    protected override void OnShown() => presenter?.OnViewShown();
}
