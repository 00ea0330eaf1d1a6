using System;
using System.Globalization;
using System.Net.NetworkInformation;
using Brimhold.Engine;
using ORN.Foundation.Log;

namespace ORN.Foundation.Wrappers.Helpers;

public sealed class DeviceInfoHelperAndroid : IDeviceInfoHelper
{
    private const string TAG = "DeviceInfoHelperAndroid";

    private readonly JavaClass deviceInfoHelper = new("com.orn.wrapper.unity.DeviceInfoHelper");

    /// <summary>Every request carries it, and it stays as it is.</summary>
    private string? httpUserAgent;

    public string GetAdId() => Ask("getADID");
    public string GetBrand() => Ask("getBrand");
    public string GetModel() => Ask("getModel");
    public string GetManufacturer() => Ask("getManufacturer");
    public string GetDeviceDisplay() => Ask("getDeviceDisplay");
    public string GetOsVersionName() => "android," + GetSimpleOsVersionName();
    public string GetSimpleOsVersionName() => Ask("getOsVersionName");
    public string GetOsVersion() => deviceInfoHelper.CallStatic<int>("getOsVersion").ToString(CultureInfo.InvariantCulture);
    public string GetNetworkState() => Ask("getNetworkState");
    public int GetTimeZoneOffset() => deviceInfoHelper.CallStatic<int>("getTimeZoneOffset");
    public string GetLanguage() => Ask("getLanguage");
    public string GetHTTPUserAgent() => httpUserAgent ??= Ask("getHttpUserAgent");
    public string GetCountryCode() => Ask("getCountry");
    public bool IsNotificationEnabled() => deviceInfoHelper.CallStatic<bool>("isNotificationEnabled");
    public string GetCellularType() => AskNetwork("getCellularType");
    public string GetCurrentNetworkType() => AskNetwork("getNetworkType");
    public string GetCurrency() => Ask("getCurrency");

    public string GetBiosUUID()
    {
        UniformLogger.Debug(TAG, "Android GetBiosUUID");
        return "";
    }

    public string GetBaseBoardSN()
    {
        UniformLogger.Debug(TAG, "Android GetBaseBoardSN");
        return "";
    }

    public string GetSystemName() => "Android";

    private string Ask(string method) => deviceInfoHelper.CallStatic<string>(method);

    private static string AskNetwork(string method)
    {
        using var network = new JavaClass("com.orn.sdk.wexley.utils.JNetworkUtils");
        using var activity = UnityPlayer.CurrentActivity;
        return network.CallStatic<string>(method, activity);
    }
}

public sealed class DeviceInfoHelperIOS : IDeviceInfoHelper
{
    private const string TAG = "DeviceInfoHelperIOS";

    public string GetOsVersionName() => "iOS,";
    public string GetOsVersion() => "0";

    public string GetBiosUUID()
    {
        UniformLogger.Debug(TAG, "iOS GetBiosUUID");
        return "";
    }

    public string GetBaseBoardSN()
    {
        UniformLogger.Debug(TAG, "iOS GetBaseBoardSN");
        return "";
    }

    public string GetSystemName() => "iOS";
}

public sealed class DeviceInfoHelperWindows : IDeviceInfoHelper
{
    private const string TAG = "DeviceInfoHelperWindows";

    public string GetOsVersionName() => "Editor";
    public string GetHTTPUserAgent() => $"({DeviceInfoHelper.GetOsVersionName()}; {Application.EngineName} {Application.EngineVersion})";
    public bool IsNotificationEnabled() => false;
    public bool IsNetworkAvailable() => Application.IsNetworkReachable;
    public string GetSystemName() => "Windows";

    /// <summary>Of the first interface that has an address, or of "en0" when it comes before that one.</summary>
    public string GetDeviceMAC()
    {
        var address = "";
        try
        {
            foreach (var card in NetworkInterface.GetAllNetworkInterfaces())
            {
                EngineLog.Write(card.Description);
                address = card.GetPhysicalAddress().ToString();
                if (address.Length > 0 || card.Description == "en0")
                    break;
            }
        }
        catch (Exception e)
        {
            UniformLogger.Exception(TAG, "GetDeviceMAC", e);
        }
        UniformLogger.Debug(TAG, "physicalAddress:" + address);
        return address;
    }
}
