/*
 * Connects the game's age and signing panel to its presenter. KoreaPanelParts holds the widgets
 * and judges whether signing is possible; the presenter receives the changes of age and the final
 * tap, and answers through methods such as SetChildhood and UpdateAgreeButtonState. The presenter
 * has to be set before the panel is filled, because Fill does nothing without it.
 */
using System;
using System.Collections.Generic;
using Brimhold.Engine;
using ORN.Base.Foundation.UI.Framework;

namespace Brimhold.Sdk.Agreement;

/// <summary>The panel that the game brings along on which a player says how old he is before he signs. There is no way past it.</summary>
public class ORNInformingKoreaBehaviour : CorlaAgreementPanel, IKoreaAgreementInformingView
{
    private const string Images = "ORNSDK/Images/AgreementSigning/agreement_sign_";

    private readonly ScrollHandle handle;
    private KoreaPanelParts? parts;
    private IKoreaAgreementInformingPresenter? presenter;

    public ORNInformingKoreaBehaviour() : base("AgreementSigning_Signing_Dialog", "AgreementSigningAgreeDialog") => handle = new ScrollHandle(this, staysVisible: false);

    /// <summary>
    /// Made at first use. The image path, the button style and the theme are passed as functions,
    /// so they follow IsYellow as it is when they are called. In the light theme a chosen box gets
    /// "ORNSDK/Images/AgreementSigning/agreement_sign_select_bg_yellow_g", and in the other one an
    /// unchosen box ends in "unselect_bg_slategrey".
    /// </summary>
    private KoreaPanelParts Parts => parts ??= new KoreaPanelParts(
        GameObject, BuiltIn.Load<Sprite>, isChosen => $"{Images}{(isChosen ? "select" : "unselect")}_bg_{Theme}", SignStyle, () => IsYellow);

    private string Theme => IsYellow ? "yellow_g" : "slategrey";

    /// <summary>
    /// With the empty Close below, this leaves CloseOnSigned and CloseWithoutAgree as the ways out
    /// in this class.
    /// </summary>
    public override bool CanClose() => false;

    public override void Close()
    {
    }

    public virtual void SetPresenter(IKoreaAgreementInformingPresenter? presenter) => this.presenter = presenter;
    public void SetOnClosed(Action<ORNAgreementInformingKoreaPanelResult>? action) => presenter?.SetOnClosed(action);

    public virtual void ShowData(ORNAgreementSigningFile? agreementSigningFile, List<ORNAgreementSigningOption>? agreementSigningOptions,
        ORNAgreementSigningGuardianVerification? agreementSigningGuardianVerification)
    {
        Parts.Write(agreementSigningFile, agreementSigningOptions, url => presenter?.OnOpenUrl(url));
        // The ages have a method of their own, so they can be written again later without the rest
        // of the content.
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

    protected override void BindButtons()
    {
        handle.Watch(AgreementPanelParts.ScrollOf(GameObject));
        // The order matters: first the callback for the older group, then the one for children.
        // Both take a bool, so the compiler wouldn't notice a swap.
        Parts.Prepare(on => Do(() => presenter?.OnAboveAdolescenceValueChanged(on)), on => Do(() => presenter?.OnChildhoodValueChanged(on)));
        OnTap(KoreaPanelParts.Names + "Agree.Action", Sign, isOnce: true);
    }

    protected override void Fill() => presenter?.OnShowView();
    protected override void OnShown() => presenter?.OnViewShown();

    private void Sign()
    {
        // There are three outcomes: the presenter is called if signing is possible, a message
        // appears if there is a fault to name, and nothing happens if CanSign refuses without one.
        if (Parts.CanSign(out var fault))
            presenter?.OnSignClicked();
        else if (fault != null)
            ShowErrorMessage(GetI18NString("Common_Error_Label"), fault, "", true);
    }

    /// <summary>
    /// Only the enabled text changes its colour with the theme, black on the light one and white
    /// otherwise; the disabled text is white in both, and both backgrounds follow Theme.
    /// </summary>
    private ORNButtonStyle SignStyle() => new()
    {
        TextColor = IsYellow ? Color.Black : Color.White,
        TextDisabledColor = Color.White,
        BackgroundPath = $"{Images}agree_pure_enable_{Theme}",
        BackgroundDisabledPath = $"{Images}agree_pure_unable_{Theme}",
    };
}
