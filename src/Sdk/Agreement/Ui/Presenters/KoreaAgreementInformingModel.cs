using System;
using System.Collections.Generic;
using ORN.Core.Error;
using ORN.Foundation.Wrappers.Helpers;

namespace Brimhold.Sdk.Agreement;

/// <summary>What the panel shows on which a player says how old he is, and what he has chosen there.</summary>
public interface IKoreaAgreementInformingModel
{
    Action<string?>? OpenUrlAction { get; }
    ORNAgreementSigningFile? Agreements { get; }
    List<ORNAgreementSigningOption>? Options { get; }
    ORNAgreementSigningGuardianVerification? GuardianVerification { get; set; }

    /// <summary>Whether a child may sign: false until his guardian has agreed.</summary>
    bool GuardianVerifyChildhoodStatus { get; }
    void OnInformingShown();

    /// <summary>Opens the page on which the guardian agrees.</summary>
    /// <param name="listener">Hears of its end, also when there is no page.</param>
    void ShowGuardianVerificationPanel(IWebviewDialogStateListener listener);
    void GetGuardianVerificationStatus(ORNGuardianVerificationStatusRequestDelegate? onResult);
    void Sign(Action<ORNError>? onResult);
    bool AboveAdolescence { set; }
    bool Childhood { set; }
}

/// <inheritdoc/>
public abstract class KoreaAgreementInformingModelBase : IKoreaAgreementInformingModel
{
    public ORNAgreementSigningStatus? Status { get; set; }
    public bool AboveAdolescence { get; set; }
    public bool Childhood { get; set; }
    public Action<string?, IWebviewDialogStateListener>? ShowGuardianVerificationPanelAction { get; set; }
    public Action<string?>? OpenUrlAction { get; set; }

    public List<ORNAgreementSigningOption>? Options => Status?.AgreementSigningOptions;
    public ORNAgreementSigningFile? Agreements => Status?.PrepareFileToBeSigned(null);

    public ORNAgreementSigningGuardianVerification? GuardianVerification
    {
        get => Status?.AgreementSigningGuardianVerification;
        set
        {
            if (Status != null)
                Status.AgreementSigningGuardianVerification = value;
        }
    }

    /// <summary>What is signed with: the value of the chosen age, 0 for none.</summary>
    public int Value =>
        Childhood ? GuardianVerification?.GuardianVerificationChildhood?.value ?? 0
        : AboveAdolescence ? GuardianVerification?.GuardianVerificationAboveAdolescence?.value ?? 0
        : 0;

    public bool GuardianVerifyChildhoodStatus =>
        GuardianVerification?.GuardianVerificationChildhood is not { status: ORNGuardianVerificationChildhood.ORN_GUARDIAN_VERIFICATION_STATUS_UNVERIFIED };

    public string? UrlForShowGuardianVerificationPanel => GuardianVerification?.GuardianVerificationChildhood?.UrlForShowGuardianVerificationPanel;

    public abstract void OnInformingShown();
    public abstract void Sign(Action<ORNError>? onResult);
    public abstract void GetGuardianVerificationStatus(ORNGuardianVerificationStatusRequestDelegate? onResult);

    public void ShowGuardianVerificationPanel(IWebviewDialogStateListener listener)
    {
        if (ShowGuardianVerificationPanelAction != null)
            ShowGuardianVerificationPanelAction(UrlForShowGuardianVerificationPanel, listener);
        else
            listener.OnClose();
    }
}

/// <summary>The signature stays on the device until the login.</summary>
public class KoreaAgreementInformingModelV2 : KoreaAgreementInformingModelBase
{
    public ORNAgreementSigningV2? Service { get; set; }

    /// <summary>Handed on as they came, like <see cref="Disagreed"/>.</summary>
    public List<string>? Agreed { get; set; }
    public List<string>? Disagreed { get; set; }
    public Action<ORNError, ORNAgreementSigningStatus?, List<string>?, List<string>?>? OnSignFinishedAction { get; set; }
    public Action<ORNAgreementSigningStatus?, List<string>?, List<string>?>? OnInformingShownAction { get; set; }

    public override void OnInformingShown() => OnInformingShownAction?.Invoke(Status, Agreed, Disagreed);

    /// <summary>Always succeeds; <paramref name="onResult"/> isn't called.</summary>
    public override void Sign(Action<ORNError>? onResult)
    {
        Service?.PresignedKRSpecialConditions(Agreements, Value);
        OnSignFinishedAction?.Invoke(ORNError.NoneError(), Status, Agreed, Disagreed);
    }

    public override void GetGuardianVerificationStatus(ORNGuardianVerificationStatusRequestDelegate? onResult)
    {
        if (Service != null)
            Service.RequestGuardianVerificationStatus(onResult);
        else
            onResult?.Invoke(ORNError.Error("no_service"), null);
    }
}
