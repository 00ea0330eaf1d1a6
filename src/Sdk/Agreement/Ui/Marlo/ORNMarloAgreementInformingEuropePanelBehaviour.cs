using System;
using System.Collections.Generic;

namespace Brimhold.Sdk.Agreement;

/// <inheritdoc cref="ORNInformingEuropeBehaviour"/>
public class ORNMarloAgreementInformingEuropePanelBehaviour : MarloAgreementPanel, IEuropeAgreementInformingView
{
    public const string RootNodeName = EuropePanelParts.Root;

    private readonly ScrollHandle handle;
    private EuropePanelParts? parts;
    private IEuropeAgreementInformingPresenter? presenter;

    public ORNMarloAgreementInformingEuropePanelBehaviour() : base("AgreementSigning_Signing_Dialog") => handle = new ScrollHandle(this, staysVisible: true);

    private EuropePanelParts Parts => parts ??= new EuropePanelParts(GameObject, () => IsThemeStyleYellowG, () => presenter, Do);

    public override bool OnBackKey() => IsClosing || presenter?.OnBackKey() == true;

    public virtual void SetPresenter(IEuropeAgreementInformingPresenter? presenter) => this.presenter = presenter;
    public void SetBackKeyAction(Action? action) => presenter?.SetBackKeyAction(action);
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
        if (Leave())
            presenter?.OnViewClosed(true);
    }

    protected override void OnBindObject()
    {
        handle.Watch(AgreementPanelParts.ScrollOf(GameObject));
        Parts.Bind();
    }

    protected override void OnBindData() => presenter?.OnShowView();

    protected override void OnShown()
    {
        base.OnShown();
        presenter?.OnViewShown();
    }
}
