using System;
using System.Collections.Generic;
using Brimhold.Engine;
using Brimhold.Sdk.Panels;
using ORN.Base.Foundation.UI.Framework;
using ORN.Foundation.Log;

namespace Brimhold.Sdk.Agreement;

/// <inheritdoc cref="ORNInformingKoreaBehaviour"/>
public class ORNMarloAgreementInformingKoreaPanelBehaviour : MarloAgreementPanel, IKoreaAgreementInformingView
{
    public const string RootNodeName = KoreaPanelParts.Root;

    private const string TAG = "ORNMarloAgreementInformingKoreaPanelBehaviour";

    private readonly ScrollHandle handle;
    private KoreaPanelParts? parts;
    private IKoreaAgreementInformingPresenter? presenter;

    public ORNMarloAgreementInformingKoreaPanelBehaviour() : base("AgreementSigning_Signing_Dialog") => handle = new ScrollHandle(this, staysVisible: false);

    private static IORNDynamicAssetsProvider? Assets => ORNUIModuleManager.Instance.GetDynamicAssetsProvider();

    private KoreaPanelParts Parts => parts ??= new KoreaPanelParts(GameObject, path => ORNUIFramework.Instance.AssetLoader?.LoadAsset<Sprite>(path),
        isChosen => Assets?.AgreementToggleBgImagePath(isChosen) ?? "", () => Assets?.AgreementButtonAgree() ?? new ORNButtonStyle(), () => IsThemeStyleYellowG);

    public virtual void SetPresenter(IKoreaAgreementInformingPresenter? presenter) => this.presenter = presenter;
    public void SetBackKeyAction(Action? action) => presenter?.SetBackKeyAction(action);
    public void SetOnClosed(Action<ORNAgreementInformingKoreaPanelResult>? action) => presenter?.SetOnClosed(action);

    public override bool OnBackKey()
    {
        Do(() => presenter?.OnBackKey());
        return false;
    }

    public virtual void ShowData(ORNAgreementSigningFile? agreementSigningFile, List<ORNAgreementSigningOption>? agreementSigningOptions,
        ORNAgreementSigningGuardianVerification? agreementSigningGuardianVerification)
    {
        Parts.Write(agreementSigningFile, agreementSigningOptions, url => presenter?.OnOpenUrl(url));
        UpdateGuardianVerification(agreementSigningGuardianVerification);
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

    public virtual void SetChildhood(bool on) => Parts.SetAge(KoreaPanelParts.Child, on);
    public virtual void SetAboveAdolescence(bool on) => Parts.SetAge(KoreaPanelParts.Above, on);
    public virtual void UpdateAgreeButtonState() => Parts.UpdateAgreeButtonState();
    public virtual void UpdateGuardianVerification(ORNAgreementSigningGuardianVerification? guardianVerification) => Parts.WriteAges(guardianVerification);

    protected override void OnBindObject()
    {
        handle.Watch(AgreementPanelParts.ScrollOf(GameObject));
        Parts.Prepare(on => Do(() => presenter?.OnAboveAdolescenceValueChanged(on)), on => Do(() => presenter?.OnChildhoodValueChanged(on)));
        OnTap(KoreaPanelParts.Names + "Agree.Action", Sign, isOnce: true);
    }

    protected override void OnBindData() => presenter?.OnShowView();

    protected override void OnShown()
    {
        base.OnShown();
        presenter?.OnViewShown();
    }

    private void Sign()
    {
        if (Parts.CanSign(out var fault))
            presenter?.OnSignClicked();
        else
            UniformLogger.Error(TAG, fault ?? "请勾选协议");
    }
}
