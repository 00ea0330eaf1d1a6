using System;
using Brimhold.Engine;
using ORN.Foundation.Log;

namespace Brimhold.Sdk.Agreement;

/// <inheritdoc cref="ORNInformingBehaviour"/>
public class ORNMarloAgreementInformingPanelBehaviour() : MarloAgreementPanel("AgreementSigning_Signed_Dialog"), INormalAgreementInformingView
{
    public const string RootNodeName = "AgreementSigningDialogRoot";

    private const string TAG = "ORNMarloAgreementInformingPanelBehaviour", Names = "AgreementSigning.Signing.";

    private IAgreementInformingPresenter? presenter;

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
        if (file?.GetAgreements() == null)
            UniformLogger.Error(TAG, "agreementFile.GetAgreements() == null");
        PlainPanelParts.Signing.Show(GameObject, file, IsThemeStyleYellowG, agreement => Do(() => presenter?.OnAgreementClicked(agreement)));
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

    protected override void OnBindObject() => PlainPanelParts.Signing.Prepare(GameObject);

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
