using System.Collections.Generic;
using Brimhold.Engine;
using ORN.Core.Components.Session;
using ORN.Core.Configuration;

namespace Plateform;

/// <summary>From where the SDK's panels come.</summary>
public enum UIInjectionMode
{
    Legacy = 0,
    InScene = 1,
    Resource = 2,
    AssetBundle = 3,
}

/// <summary>What this build wants of the SDK's start, its login and its account panels.</summary>
[HiddenFromScripts]
public static class DemoConfig
{
    /// <summary>The law for minors applies.</summary>
    public static bool InMainlandChina;

    /// <summary>How players can log in here.</summary>
    public static List<ORNLoginType>? loginTypeList;

    /// <summary>Ends the names of the account panels' templates; <see cref="TivConfig.uiTheme"/> those of all others.</summary>
    public static string uiTheme = "SlateGrey";
    public static UIInjectionMode uiInjectMode = UIInjectionMode.Legacy;

    /// <summary>Takes the engine's font for the SDK's panels.</summary>
    public static bool useDefaultFont;

    // Nothing reads the fields from here on. The SDK's settings that count are those of its ORNConfigurationProvider,
    // which InitFlowHelper makes: the remark names the property, where there is one.
    public static string? currentGameId; // GetGameId
    public static string? family;
    public static int GetIAPItemsPageSize = 100; // IAPProductsLoadingPageSize
    public static bool UseUUIDForcefully; // GenerateUDIDFromUUID
    public static bool IsAutoBind;
    public static ORNRemoteNotificationServicePlanEnumeration RemoteNotificationServiceEnumeration = ORNRemoteNotificationServicePlanEnumeration.APNS; // of the same name
    public static ORNPaymentServiceEnumeration PaymentServiceEnumeration = ORNPaymentServiceEnumeration.GooglePlay; // of the same name
    public static ORNGuestLoginModel guestLoginModel = ORNGuestLoginModel.DEVICE_LOGIN_MODEL; // GuestLoginModel
    public static bool roleManagerEnabled;
    public static bool gameSupportMultipleRolesForPayment;
    public static int quickLoginUIMode;
    public static int httpCryptoType;
    public static bool isAddLoginTypes;
    public static bool isShowTicketButton;
    public static bool isSyncAnonymousSDKUdid;
    public static bool isProcessRepaymentPurchaseEnable; // IsProcessRepaymentPurchaseEnable
    public static bool isSimpleMode;
    public static bool IsOldAgreementSignMode;
    public static bool enableQuickLoginWithGooglePGS; // EnableQuickLoginWithGooglePGS
    public static bool useCustomUIForPGSResume;
    public static Dictionary<string, string>? payload;
    public static string? googlePGSWebClientId; // GooglePGSWebClientId
}
