using System.Collections.Generic;
using System.Linq;
using Newtonsoft.Json.Linq;
using ORN.Base.Foundation.ORNObject;
using ORN.Foundation.Log;

namespace Brimhold.Sdk.Agreement;

public enum ORNAgreementSigningStatusValue
{
    Signed = 1,
    ShouldRenew = 2,
    ShouldRenewButPostponed = 3,
    NotNeedRequest = 4,
    HasDisagreed = 5,
    NoConfiguration = 6,
}

/// <summary>What a player has to sign, and by the law of which region.</summary>
public class ORNAgreementSigningStatus
{
    public const int AGREEMENT_NORMAL_TYPE = 1, AGREEMENT_KO_TYPE = 2, AGREEMENT_EU_TYPE = 3;

    private const string TAG = "ORNAgreementSigningStatus", Elsewhere = "OTHER";

    private ORNAgreementSigningFile? agreementSigningFile;

    public ORNAgreementSigningStatusValue Value { get; set; }

    /// <summary>Which panel it takes: one of the types above; any other is shown like the normal one.</summary>
    public int Type { get; set; }

    /// <summary>null unless the panel has boxes to tick.</summary>
    public List<ORNAgreementSigningOption>? AgreementSigningOptions { get; set; }
    public ORNAgreementSigningGuardianVerification? AgreementSigningGuardianVerification { get; set; }

    /// <summary>What the service knows of the player's choices; null when it knows of none.</summary>
    public ORNCacheConsents? CacheConsents { get; set; }

    /// <summary>0 when there is no panel to show.</summary>
    public int PopUp { get; set; }

    /// <summary>In capitals.</summary>
    public string UserRegion { get; set; } = "";

    public static int GetAgreementSigningPopupType(ORNJObject data) => data.GetValue("popUpType", AGREEMENT_NORMAL_TYPE);
    public static int GetAgreementSigningPopup(ORNJObject data) => data.GetValue("popUp", 0);
    public static string GetAgreementSigningUserRegion(ORNJObject data) => data.GetValue("userRegion", Elsewhere)!.ToUpperInvariant();

    public static ORNCacheConsents? GetCacheConsents(ORNJObject data)
    {
        if (data.JObject?["consentedData"] is not JObject consented)
            return null;
        UniformLogger.Debug(TAG, "GetCacheConsents:consentedData");
        var consents = new ORNCacheConsents();
        foreach (var item in consented.Properties())
        {
            // One value that can't be read must not cost the player his other choices.
            if (ORNAgreementSigningFile.ReadInt(item.Value) is not { } value)
            {
                UniformLogger.Warn(TAG, $"GetCacheConsents: the value of {item.Name} is no number");
                continue;
            }
            (value != 0 ? consents.agrees : consents.disagrees).Add(item.Name);
        }
        return consents;
    }

    public void SetAgreementSigningFile(ORNAgreementSigningFile? file) => agreementSigningFile = file;

    /// <param name="agreementOrderInType">Types of agreements that come first, in this order: also for everybody else who holds the file. null changes nothing.</param>
    public ORNAgreementSigningFile? PrepareFileToBeSigned(List<int>? agreementOrderInType)
    {
        if (agreementSigningFile?.GetAgreements() is not { Count: > 0 } agreements || agreementOrderInType is not { Count: > 0 })
            return agreementSigningFile;
        UniformLogger.Debug(TAG, $"agreements size:{agreements.Count}");
        agreementSigningFile.SetAgreements(SortAgreements(agreementOrderInType, agreements));
        return agreementSigningFile;
    }

    public List<ORNAgreement> SortAgreements(List<int> agreementOrderInType, List<ORNAgreement> agreements) =>
    [
        .. agreementOrderInType.SelectMany(type => agreements.Where(agreement => agreement.Type == type)),
        .. agreements.Where(agreement => !IsOrderType(agreement, agreementOrderInType)),
    ];

    public bool IsOrderType(ORNAgreement agreement, List<int> agreementOrderInType) => agreementOrderInType.Contains(agreement.Type);
}

/// <summary>The services to which the player has agreed, and those that he has refused.</summary>
public class ORNCacheConsents
{
    public List<string> agrees { get; set; } = [];
    public List<string> disagrees { get; set; } = [];
}

/// <summary>What the settings show of the agreements.</summary>
public class ORNAgreementSigningInSetting
{
    private const string TAG = "ORNAgreementSigningInSetting";

    /// <summary>1 for a plain list, else the panel with the player's choices.</summary>
    public int Type { get; set; }

    /// <summary>Empty unless <see cref="Type"/> is 2.</summary>
    public List<ORNAgreementSigningOption> AgreementSigningOptions { get; set; } = [];
    public ORNAgreementSigningFile? AgreementSigningFile { get; set; }
    public string UserRegion { get; set; } = "";

    /// <summary>The text of the button that leads there.</summary>
    public string LocalizedForEntryBtn { get; set; } = "";

    /// <param name="response">A whole answer of the service, as it was kept.</param>
    /// <returns>null for an answer without data</returns>
    public static ORNAgreementSigningInSetting? CreateAgreementSigningInSettingFromResponse(JObject? response)
    {
        UniformLogger.Debug(TAG, $"response.data == null : {response?["data"] == null}");
        if (response?["data"] is not JObject found)
            return null;
        var data = ORNJObjectSafe.Parse(found);
        var type = data.GetValue("popUpTypeForSettingPage", ORNAgreementSigningStatus.AGREEMENT_NORMAL_TYPE);
        return new ORNAgreementSigningInSetting
        {
            AgreementSigningFile = ORNAgreementSigningFile.CreateAgreementSigningFileForSettingV2(data),
            Type = type,
            UserRegion = ORNAgreementSigningStatus.GetAgreementSigningUserRegion(data),
            LocalizedForEntryBtn = data.GetFiled("popUpDataForSettingPage.displayLabels.labelForEntryBtn", "")!,
            AgreementSigningOptions = type == 2 ? ORNAgreementSigningOption.CreateAgreementSigningOptionsForSettingV2(data) : [],
        };
    }
}
