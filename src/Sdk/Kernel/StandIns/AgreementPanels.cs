using System;
using System.Collections.Generic;
using ORN.Core.Error;
using ORN.Foundation.Wrappers.Helpers;

namespace Brimhold.Sdk.Agreement;

/// <summary>Where the panels come from. null stands for one that can't be shown.</summary>
public interface IAgreementSigningViewFactory
{
    INormalAgreementInformingView? AgreementsInformingView(NormalAgreementInformingModelV2 model);
    IEuropeAgreementInformingView? AgreementsInformingEuropeView(EuropeAgreementInformingSettingModel model);
    IEuropeAgreementInformingView? AgreementsInformingEuropeView(EuropeAgreementInformingNonSettingModel model);
    IKoreaAgreementInformingView? AgreementsInformingKoreaView(KoreaAgreementInformingModelV2 model);
    IAgreementListView? SignedAgreementsView(AgreementListModel model);
}

/// <summary>There are no panels yet.</summary>
public class CorlaAgreementViewFactory(ORNAgreementSigningUIDelegate? agreementSigningUiDelegate) : IAgreementSigningViewFactory
{
    internal ORNAgreementSigningUIDelegate? UiDelegate { get; } = agreementSigningUiDelegate;

    public INormalAgreementInformingView? AgreementsInformingView(NormalAgreementInformingModelV2 model) => null;
    public IEuropeAgreementInformingView? AgreementsInformingEuropeView(EuropeAgreementInformingSettingModel model) => null;
    public IEuropeAgreementInformingView? AgreementsInformingEuropeView(EuropeAgreementInformingNonSettingModel model) => null;
    public IKoreaAgreementInformingView? AgreementsInformingKoreaView(KoreaAgreementInformingModelV2 model) => null;
    public IAgreementListView? SignedAgreementsView(AgreementListModel model) => null;
}

public interface IEuropeAgreementInformingView
{
    void ShowUIPanel();
}

public interface IKoreaAgreementInformingView
{
    void ShowUIPanel();
}

public interface IAgreementListView
{
    void ShowUIPanel();
}

public class AgreementListModel
{
    public ORNAssignedAgreements? Agreements { get; set; }
    public Action? OnViewShownAction { get; set; }
    public Action<ORNAgreement>? OnAgreementClickedAction { get; set; }
}

public class EuropeAgreementInformingNonSettingModel
{
    public ORNAgreementSigningV2? Service { get; set; }
    public List<string>? CachedAgrees { get; set; }
    public List<ORNAgreementSigningOption>? Options { get; set; }
    public ORNAgreementSigningStatus? SigningStatus { get; set; }
    public Action<ORNAgreement>? AgreementClickedAction { get; set; }
    public Action<ORNAgreementSigningStatus?, List<string>?, List<string>?>? ViewShownAction { get; set; }
    public bool HasMore { get; set; } = true;
    public Action<ORNError, ORNAgreementSigningStatus?, List<string>?, List<string>?>? SignFinishedAction { get; set; }
}

public class EuropeAgreementInformingSettingModel
{
    public ORNAgreementSigningV2? Service { get; set; }
    public List<ORNAgreementSigningOption>? Options { get; set; }
    public ORNAgreementSigningInSetting? SigningSetting { get; set; }
    public Action<ORNAgreement>? AgreementClickedAction { get; set; }
    public Action<ORNAgreementSigningInSetting?>? ViewShownAction { get; set; }
    public List<string> CachedAgrees { get; set; } = [];
    public Action<ORNError, ORNAgreementSigningInSetting?, List<string>?, List<string>?>? SignFinishedAction { get; set; }
}

public class KoreaAgreementInformingModelV2
{
    public ORNAgreementSigningStatus? Status { get; set; }
    public Action<string?, IWebviewDialogStateListener>? ShowGuardianVerificationPanelAction { get; set; }
    public Action<string?>? OpenUrlAction { get; set; }
    public ORNAgreementSigningV2? Service { get; set; }
    public List<string>? Agreed { get; set; }
    public List<string>? Disagreed { get; set; }
    public Action<ORNError, ORNAgreementSigningStatus?, List<string>?, List<string>?>? OnSignFinishedAction { get; set; }
    public Action<ORNAgreementSigningStatus?, List<string>?, List<string>?>? OnInformingShownAction { get; set; }
}
