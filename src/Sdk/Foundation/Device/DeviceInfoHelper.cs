using ORN.Base.Foundation.Helper;
using ORN.Base.Foundation.Platform;
using ORN.Foundation.Log;

namespace ORN.Foundation.Wrappers.Helpers;

/// <summary>What a platform knows of its device. What it doesn't know is empty.</summary>
public interface IDeviceInfoHelper
{
    string GetADFV() => "";
    string GetAdId() => "";
    string GetBrand() => "";
    string GetModel() => "";
    string GetManufacturer() => "";
    string GetDeviceDisplay() => "";
    string GetOsVersionName();
    string GetSimpleOsVersionName() => "";
    string GetOsVersion() => "";
    string GetNetworkState() => "";
    int GetTimeZoneOffset() => 0;
    string GetLanguage() => "";
    string GetHTTPUserAgent() => "";
    string GetCountryCode() => "";
    string GetAttentionDeviceInfo() => "";
    bool IsNotificationEnabled() => true;
    string GetCellularType() => "";
    string GetCurrentNetworkType() => "";
    bool IsNetworkAvailable() => true;
    bool IsOnMac() => false;
    string GetCurrency() => "";
    string GetDeviceMAC() => "";
    string GetBiosUUID() => "";
    string GetBaseBoardSN() => "";
    string GetSystemName();
}

/// <summary>What the SDK tells about the device in requests, reports and prices. Texts that the platform doesn't know are empty.</summary>
public static class DeviceInfoHelper
{
    private const string TAG = "DeviceInfoHelper";

    static DeviceInfoHelper() => ORNPlatformActivator.CreateInstance<IDeviceInfoHelper>(
        new DeviceInfoHelperAndroid(), new DeviceInfoHelperIOS(),
        new DeviceInfoHelperWindows(), new DeviceInfoHelperWindows(), new DeviceInfoHelperWindows());

    private static IDeviceInfoHelper? Helper => ORNPlatformActivator.GetInstance<IDeviceInfoHelper>(null);

    public static string GetADFV() => Helper?.GetADFV() ?? "";
    public static string GetAdId() => Helper?.GetAdId() ?? "";
    public static string GetBrand() => Helper?.GetBrand() ?? "";
    public static string GetModel() => Helper?.GetModel() ?? "";
    public static string GetManufacturer() => Helper?.GetManufacturer() ?? "";
    public static string GetDeviceDisplay() => Helper?.GetDeviceDisplay() ?? "";

    /// <summary>With the system's name before it, such as <c>android,12</c>.</summary>
    public static string GetOsVersionName() => Helper?.GetOsVersionName() ?? "";
    public static string GetSimpleOsVersionName() => Helper?.GetSimpleOsVersionName() ?? "";
    public static string GetOsVersion() => Helper?.GetOsVersion() ?? "";
    public static string GetNetworkState() => Helper?.GetNetworkState() ?? "";
    public static int GetTimeZoneOffset() => Helper?.GetTimeZoneOffset() ?? 0;

    public static string GetLanguage()
    {
        var language = Helper?.GetLanguage() ?? "";
        UniformLogger.Debug(TAG, "Device Language:" + language);
        return language;
    }

    public static string GetHTTPUserAgent() => Helper?.GetHTTPUserAgent() ?? "";

    public static string GetCountryCode()
    {
        var code = Helper?.GetCountryCode() ?? "";
        UniformLogger.Debug(TAG, "Device CountryCode:" + code);
        return code;
    }

    public static string? GetAttentionDeviceInfo() => Helper?.GetAttentionDeviceInfo();
    public static bool IsNotificationEnabled() => Helper?.IsNotificationEnabled() ?? true;
    public static string GetCellularType() => Helper?.GetCellularType() ?? "";
    public static string GetCurrentNetworkType() => Helper?.GetCurrentNetworkType() ?? "";
    public static bool IsNetworkAvailable() => Helper?.IsNetworkAvailable() ?? true;
    public static bool IsOnMac() => Helper?.IsOnMac() ?? false;
    public static string GetCurrency() => Helper?.GetCurrency() is { Length: > 0 } currency ? currency : "USD";
    public static string GetDeviceMAC() => Helper?.GetDeviceMAC() ?? "";

    public static string GetBiosUUID()
    {
        UniformLogger.Debug(TAG, "ALL GetBiosUUID");
        if (Helper is { } helper)
            return helper.GetBiosUUID();
        UniformLogger.Debug(TAG, "ALL GetBiosUUID return empty");
        return "";
    }

    public static string GetBaseBoardSN()
    {
        UniformLogger.Debug(TAG, "ALL GetBaseBoardSN");
        if (Helper is { } helper)
            return helper.GetBaseBoardSN();
        UniformLogger.Debug(TAG, "ALL GetBaseBoardSN return empty");
        return "";
    }

    public static string GetSystemName() => Helper!.GetSystemName();

    /// <summary>Whether this is iOS 13 or later, which needs a font of its own for Thai.</summary>
    public static bool IsIOSOSVersionAbove() => IOSSystemVersionHelper.IsAbove13();
}
