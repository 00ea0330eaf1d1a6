using System;
using Brimhold.Engine;
using ORN.Foundation.Wrappers.Helpers;
using ORN.Framework;

namespace ORN.Core.Configuration;

public enum ORNPaymentServiceEnumeration
{
    GooglePlay = 0,
    Bazaar = 1,
    IOS = 2,
    Huawei = 3,
    Samsung = 4,
    Steam = 5,
    Xiaomi = 6,
    RuStore = 7,
    Default = 8,
}

public enum ORNRemoteNotificationServicePlanEnumeration
{
    APNS = 0,
    FCM = 1,
    PreferedADM = 2,
    PreferedBranded = 3,
    Default = 4,
    None = 5,
}

/// <summary>What a player without an account meets at the first start.</summary>
public enum ORNGuestLoginModel
{
    DEVICE_LOGIN_MODEL = 0,
    SELECT_LOGIN_MODEL = 1,
    SELECT_LOGIN_BACKWARD_COMPATIBILITY_MODEL = 2,
}

/// <summary>A game under review pays from this wallet.</summary>
public sealed class ComplianceReviewConfiguration(string walletId)
{
    public string WalletId { get; } = walletId;
}

/// <summary>What the SDK runs with: the game's own settings, and those that were packaged for it.</summary>
public class ORNConfiguration
{
    private bool inMainlandChina;

    /// <summary>Nothing turns it on yet.</summary>
    public bool IsHTTPCryptoEnable { get; internal init; }

    public string GameId { get; set; } = "";

    /// <summary>null when nothing was packaged.</summary>
    public ORNFamilyProfile? Family { get; set; }

    /// <summary>The packaged configuration as it was read, enciphered.</summary>
    public string? CypherString { get; set; }

    public ORNPreDebugProfile? PreDebugProfile { get; set; }

    /// <summary>Setting it turns on the device ids that are in use there, too.</summary>
    /// <exception cref="InvalidOperationException">These have been turned off since.</exception>
    public bool InMainlandChina
    {
        get => !inMainlandChina || IsOAIDEnabled ? inMainlandChina : throw new InvalidOperationException("Not set to true for OAID");
        set
        {
            inMainlandChina = value;
            if (value)
                IsOAIDEnabled = true;
        }
    }

    public ORNPaymentServiceEnumeration PaymentServiceEnumeration { get; set; }
    public ORNGuestLoginModel GuestLoginModel { get; set; }
    public ORNRemoteNotificationServicePlanEnumeration RemoteNotificationServicePlanEnumeration { get; set; }
    public bool EnableGameCenterBindingOnLoggedInAsGuest { get; set; }
    public bool EnableIAPFloatView { get; set; }
    public bool IsProcessRepaymentPurchaseEnable { get; set; }
    public bool EnableQuickLoginWithGooglePGS { get; set; }
    public bool GenerateUDIDFromUUID { get; set; }
    public string? ConsoleApplicationId { get; set; }
    public string? DeeplinkScheme { get; set; }
    public string? GooglePGSWebClientId { get; set; }
    public int IAPProductsLoadingPageSize { get; set; } = 100;
    public ORNGameDelegate? GameDelegate { get; set; }
    public bool IsOAIDEnabled { get; set; }
    public bool EnableAnonymousSDKId { get; set; }
    public bool EnableGameTaskRunner { get; set; } = true;
    public bool GooglePlayCoreV2 { get; set; }

    /// <summary>Keeps open panels when the game hands over another root for them.</summary>
    public bool DisableCleanSDKPanel { get; set; }

    public GameObject? WindowsWebViewPanelGameObject { get; set; }
    public string? I18nResourcesPath { get; set; }
    public ORNWebViewOrientation WebViewOrientationStatus { get; set; }

    /// <summary>Signs the game's requests. Never for the log, nor for the wire.</summary>
    public string SecretKey => Family?.System.APIGateway.GetSecretKey() ?? "";

    public string? AppStoreID => Family?.IOS.AppStoreID;

    /// <summary>null while the game isn't under review.</summary>
    public ComplianceReviewConfiguration? ComplianceReviewConfiguration =>
        Family?.Module.Payment.Mock.WalletID is { Length: > 0 } wallet ? new ComplianceReviewConfiguration(wallet) : null;

    public bool InComplianceReview() => ComplianceReviewConfiguration != null;
}
