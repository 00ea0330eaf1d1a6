using System;
using Brimhold.Engine;
using ORN.Base.Foundation.Extensions.Components;
using ORN.Foundation.Log;

namespace Brimhold.Sdk.Agreement;

/// <inheritdoc cref="ORNInformingBehaviour"/>
public class ORNMarloAgreementInformingPanelBehaviour() : MarloAgreementPanel("AgreementSigning_Signed_Dialog"), INormalAgreementInformingView
{
    public const string RootNodeName = "AgreementSigningDialogRoot";

    private const string TAG = "ORNMarloAgreementInformingPanelBehaviour", Names = "AgreementSigning.Signing.";

    private IAgreementInformingPresenter? presenter;

    private GameObject? Row => GameObject.FindBelow(Names + "TwoAgreements");

    public void SetPresenter(IAgreementInformingPresenter? presenter) => this.presenter = presenter;
    public void SetBackKeyAction(Action? action) => presenter?.SetBackKeyAction(action);
    public void SetOnClose(Action? action) => presenter?.SetCloseViewWithoutSignAction(action);
    public void SetOnClosed(Action<ORNAgreementInformingNormalPanelResult>? action) => presenter?.SetOnViewClosed(action);
    public void SetOnViewAgreement(Action<ORNAgreement>? action) => presenter?.SetAgreementClickedAction(action);

    /// <summary>The key is always taken.</summary>
    public override bool OnBackKey()
    {
        Do(() => presenter?.OnBackKey());
        return true;
    }

    public virtual void ShowData(ORNAgreementSigningFile? file)
    {
        Write(Names + "Tilte", file?.LocalizedTitle);
        Write(Names + "Message", file?.LocalizedCaption);
        Write(Names + "SignText", file?.LocalizedActionSign);
        if (file?.GetAgreements() is not { } agreements)
        {
            UniformLogger.Error(TAG, "agreementFile.GetAgreements() == null");
            return;
        }
        AgreementPanelParts.AddRows(Row, agreements, LinkColor, agreement => Do(() => presenter?.OnAgreementClicked(agreement)));
        Find<Button>(Names + "Sign")?.Transform.SetAsLastSibling();
    }

    public virtual void CloseOnSigned()
    {
        if (Leave())
            presenter?.OnViewClosed(true);
    }

    public virtual void CloseWithoutAgree()
    {
        if (Leave())
            presenter?.OnViewClosed(false);
    }

    protected override void OnBindObject()
    {
        var message = Find<Text>(Names + "Message");
        if (message)
            message.Alignment = AgreementPanelParts.UpperStart;
        AgreementPanelParts.ClearRows(Row, Find<Text>(Names + "Tilte"), message, Find<Button>(Names + "Sign"));
    }

    protected override void OnBindData()
    {
        OnTap(Names + "Sign", () => presenter?.OnSignClicked());
        OnTap(Names + "Close", () => presenter?.OnCloseClicked());
        presenter?.OnShow();
    }

    protected override void OnShown()
    {
        base.OnShown();
        presenter?.OnInformingShown();
    }
}
