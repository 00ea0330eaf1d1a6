using ORN.Core.Configuration;

namespace Plateform;

/// <summary>The theme of the SDK's panels. Nothing reads the other fields.</summary>
public static class TivConfig
{
    /// <summary>Ends the names of the panels' templates.</summary>
    public static string uiTheme = "YellowG";

    // What counts is DemoConfig.InMainlandChina.
    public static bool InMainlandChina;

    // Without effect, as the fields of the same names in DemoConfig, where the settings stand that count in their place.
    public static string family = "";
    public static int GetIAPItemsPageSize = 100;
    public static bool UseUUIDForcefully;
    public static bool IsAutoBind;
    public static ORNRemoteNotificationServicePlanEnumeration RemoteNotificationServiceEnumeration = ORNRemoteNotificationServicePlanEnumeration.APNS;
    public static ORNPaymentServiceEnumeration PaymentServiceEnumeration = ORNPaymentServiceEnumeration.GooglePlay;
    public static bool roleManagerEnabled;
}
