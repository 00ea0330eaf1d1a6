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
    public static string? currentGameId;
    public static string? family;
    public static int GetIAPItemsPageSize = 100;
    public static bool UseUUIDForcefully;
    public static bool IsAutoBind;
    public static bool InMainlandChina;
    public static ORNRemoteNotificationServicePlanEnumeration RemoteNotificationServiceEnumeration = ORNRemoteNotificationServicePlanEnumeration.APNS;
    public static ORNPaymentServiceEnumeration PaymentServiceEnumeration = ORNPaymentServiceEnumeration.GooglePlay;
    public static ORNGuestLoginModel guestLoginModel = ORNGuestLoginModel.DEVICE_LOGIN_MODEL;
    public static string uiTheme = "SlateGrey";
    public static bool roleManagerEnabled;
    public static bool gameSupportMultipleRolesForPayment;
    public static UIInjectionMode uiInjectMode = UIInjectionMode.Legacy;
    public static int quickLoginUIMode;
    public static int httpCryptoType;
    public static bool isAddLoginTypes;
    public static bool isShowTicketButton;
    public static bool isSyncAnonymousSDKUdid;
    public static bool isProcessRepaymentPurchaseEnable;

    /// <summary>How players can log in here.</summary>
    public static List<ORNLoginType>? loginTypeList;

    /// <summary>Takes the engine's font for the SDK's panels.</summary>
    public static bool useDefaultFont;
    public static bool isSimpleMode;
    public static bool IsOldAgreementSignMode;
    public static bool enableQuickLoginWithGooglePGS;
    public static bool useCustomUIForPGSResume;
    public static Dictionary<string, string>? payload;
    public static string? googlePGSWebClientId;
}
