using System;
using System.Collections.Generic;
using System.Linq;
using ORN.Core.Error;

namespace Brimhold.Sdk.Agreement;

/// <summary>The texts of the panel with the player's choices; empty for those that the service hasn't sent.</summary>
public class EuropeInformingViewContent
{
    public string Title { get; set; } = "";
    public string Content { get; set; } = "";
    public string RightBtnText { get; set; } = "";
    public string LeftBtnText { get; set; } = "";
    public string BottomBtnText { get; set; } = "";

    /// <param name="leftText">The only text for which the two panels differ.</param>
    internal static EuropeInformingViewContent From(ORNAgreementSigningFile? file, string? leftText, bool hasMore) => new()
    {
        Title = file?.LocalizedTitle ?? "",
        Content = file?.LocalizedCaption ?? "",
        RightBtnText = file?.LocalizedActionAcceptionAll ?? "",
        LeftBtnText = leftText ?? "",
        BottomBtnText = (hasMore ? file?.LocalizedActionMoreInfo : file?.LocalizedActionSign) ?? "",
    };
}

/// <summary>What the panel at the start shows. The signature stays on the device until the login.</summary>
public class EuropeAgreementInformingNonSettingModel
{
    public ORNAgreementSigningV2? Service { get; set; }

    /// <summary>The services to which the player agrees at the moment. The panel changes this very list.</summary>
    public List<string>? CachedAgrees { get; set; }
    public List<ORNAgreementSigningOption>? Options { get; set; }
    public ORNAgreementSigningStatus? SigningStatus { get; set; }
    public Action<ORNAgreement>? AgreementClickedAction { get; set; }
    public Action<ORNAgreementSigningStatus?, List<string>?, List<string>?>? ViewShownAction { get; set; }

    /// <summary>The player hasn't asked for the single choices yet.</summary>
    public bool HasMore { get; set; } = true;
    public Action<ORNError, ORNAgreementSigningStatus?, List<string>?, List<string>?>? SignFinishedAction { get; set; }

    public ORNAgreementSigningFile? Agreements => SigningStatus?.PrepareFileToBeSigned(null);
    public bool HasAgreedAllRequired => Options?.TrueForAll(option => option.required != 1 || CachedAgrees?.Contains(option.ItemId ?? "") == true) ?? true;
    public List<string> Disagrees => EuropeChoices.Refused(Options, CachedAgrees);
    public EuropeInformingViewContent ViewContent => EuropeInformingViewContent.From(Agreements, Agreements?.LocalizedActionRefuse, HasMore);

    public void Sign(Action? onResult)
    {
        Service?.PresignedEUSpecialConditions(Agreements, CachedAgrees, Disagrees);
        // Earlier choices count on, so the caller hears of all that is kept.
        var kept = new AgreementSigningStateRecord();
        SignFinishedAction?.Invoke(ORNError.NoneError(), SigningStatus, kept.GetCMPAgreeItems(), kept.GetCMPDisagreeItems());
        onResult?.Invoke();
    }

    public void OnViewShown() => ViewShownAction?.Invoke(SigningStatus, null, null);
}

/// <summary>What the settings show: the player's choices, which go to the service at once.</summary>
public class EuropeAgreementInformingSettingModel
{
    public ORNAgreementSigningV2? Service { get; set; }
    public List<ORNAgreementSigningOption>? Options { get; set; }
    public ORNAgreementSigningInSetting? SigningSetting { get; set; }
    public Action<ORNAgreement>? AgreementClickedAction { get; set; }
    public Action<ORNAgreementSigningInSetting?>? ViewShownAction { get; set; }

    /// <inheritdoc cref="EuropeAgreementInformingNonSettingModel.CachedAgrees"/>
    public List<string> CachedAgrees { get; set; } = [];
    public Action<ORNError, ORNAgreementSigningInSetting?, List<string>?, List<string>?>? SignFinishedAction { get; set; }
    public bool HasMore { get; } = true;

    public ORNAgreementSigningFile? Agreements => SigningSetting?.AgreementSigningFile;
    public List<string> Disagrees => EuropeChoices.Refused(Options, CachedAgrees);
    public EuropeInformingViewContent ViewContent => EuropeInformingViewContent.From(Agreements, Agreements?.LocalizedActionSign, HasMore);

    public void Save(Action<ORNError>? onSaveResult)
    {
        var owner = GameUser.Current;
        if (Service != null)
            Service.UpdateUserConsent(CachedAgrees, Disagrees, Finish);
        else
            Finish(ORNError.Error("no_service"));

        void Finish(ORNError error)
        {
            onSaveResult?.Invoke(error);
            if (error.IsNone() && owner == GameUser.Current) // or his choices would pass for somebody else's
                SignFinishedAction?.Invoke(error, SigningSetting, CachedAgrees, Disagrees);
        }
    }

    public void OnInformingShown() => ViewShownAction?.Invoke(SigningSetting);
    public void OnAgreementClicked(ORNAgreement agreement) => AgreementClickedAction?.Invoke(agreement);
}

internal static class EuropeChoices
{
    /// <summary>What isn't agreed to is refused.</summary>
    public static List<string> Refused(List<ORNAgreementSigningOption>? options, List<string>? agreed) =>
        [.. (options ?? []).Select(option => option.ItemId).OfType<string>().Where(item => agreed?.Contains(item) != true)];
}
