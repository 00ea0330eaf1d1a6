using ORN.Core.Configuration;

namespace Plateform;

/// <summary>What this build wants of the SDK. Only the theme is read.</summary>
public static class TivConfig
{
    public static string family = "";
    public static int GetIAPItemsPageSize = 100;
    public static bool UseUUIDForcefully;
    public static bool IsAutoBind;
    public static bool InMainlandChina;
    public static ORNRemoteNotificationServicePlanEnumeration RemoteNotificationServiceEnumeration = ORNRemoteNotificationServicePlanEnumeration.APNS;
    public static ORNPaymentServiceEnumeration PaymentServiceEnumeration = ORNPaymentServiceEnumeration.GooglePlay;

    /// <summary>Ends the names of the panels' templates.</summary>
    public static string uiTheme = "YellowG";
    public static bool roleManagerEnabled;
}
