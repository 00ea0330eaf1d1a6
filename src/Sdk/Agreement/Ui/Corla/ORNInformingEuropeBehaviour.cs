using System;
using System.Collections.Generic;
using Brimhold.Engine;
using ORN.Base.Foundation.Extensions.Components;
using ORN.Foundation.Wrappers.Helpers;

namespace Brimhold.Sdk.Agreement;

/// <summary>The panel with the player's choices that the game brings along, at the start and in the settings.</summary>
public class ORNInformingEuropeBehaviour : CorlaAgreementPanel, IEuropeAgreementInformingView
{
    private const string Names = EuropePanelParts.Names;

    private readonly PolicyCheckboxes boxes = new(Names);
    private readonly ScrollHandle handle;
    private IEuropeAgreementInformingPresenter? presenter;

    public ORNInformingEuropeBehaviour() : base("AgreementSigning_Signing_Dialog", "AgreementSigningAgreeDialog") => handle = new ScrollHandle(this, staysVisible: true);

    private EuropePanelParts Parts => new(GameObject, IsYellow);

    public override bool CanClose() => presenter?.CanClose() == true;
    public override void Close() => Do(() => presenter?.OnCloseClicked());

    public virtual void SetPresenter(IEuropeAgreementInformingPresenter? presenter) => this.presenter = presenter;
    public void SetOnViewAgreement(Action<ORNAgreement>? action) => presenter?.SetAgreementClickedAction(action);
    public void SetOnClose(Action? action) => presenter?.SetCloseViewWithoutAgreeAction(action);
    public void SetOnClosed(Action<ORNAgreementInformingEuropePanelResult>? action) => presenter?.SetOnViewClosed(action);

    public virtual void ShowData(EuropeInformingViewContent content, ORNAgreementSigningFile? agreements,
        List<ORNAgreementSigningOption>? agreementSigningOptions, List<string>? cacheAgrees)
    {
        Parts.Write(content);
        boxes.Show(Parts.Boxes, agreementSigningOptions, Find<Text>(Names + "Title")?.Font, cacheAgrees,
            (option, isOn) => presenter?.OnPolicyCheckedChanged(option.ItemId ?? "", isOn),
            url => WebviewDialogHelper.Show(url, null, null, null, null, null, null, null, 0, 0, true));
        AgreementPanelParts.AddRows(Parts.Row, agreements?.GetAgreements(), AgreementPanelParts.OnPaper, agreement => Do(() => presenter?.OnAgreementClicked(agreement)));
    }

    public virtual void ArrangeSettingView() => Parts.Arrange(canClose: true, hasBoxes: true);

    public virtual void ArrangeNonSettingView(bool hasMore, EuropeInformingViewContent content)
    {
        Parts.Arrange(canClose: false, hasBoxes: !hasMore);
        Parts.ShowBottomButton(hasMore, content.BottomBtnText);
        if (!hasMore)
            ScrollTo(0);
    }

    public virtual void SetupThirdSDKAgreeStateForAll()
    {
        foreach ((var box, _) in boxes.All)
            box.IsOn = true;
    }

    public virtual void UpdateAgreeButton(bool enable)
    {
        if (Find<Button>(Names + "Action.Bottom.Action") is { } button)
            button.Interactable = enable;
    }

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

    protected override void Bind()
    {
        handle.Watch(Scroll);
        Parts.Prepare();
        OnFirstTap(Names + "Action.Top.Left.Action", () => presenter?.OnLeftButtonClick());
        OnFirstTap(Names + "Action.Top.Right.Action", () => presenter?.OnRightButtonClick());
        OnFirstTap(Names + "Action.Bottom.Action", () => presenter?.OnBottomButtonClick());
        OnTap(Names + "Close", () => presenter?.OnCloseClicked());
    }

    protected override void Fill() => presenter?.OnShowView();
    protected override void OnShown() => presenter?.OnViewShown();
}
