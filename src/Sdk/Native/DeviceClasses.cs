using System;
using System.Linq;
using Brimhold.Engine;
using Newtonsoft.Json;
using Newtonsoft.Json.Linq;
using ORN.Core;
using ORN.Foundation.Wrappers.Helpers;

namespace Brimhold.Sdk.Native;

/// <summary>The facts of a desktop, in a phone's terms.</summary>
[JavaName("com.orn.wrapper.unity.DeviceInfoHelper")]
public static class NativeDeviceInfo
{
    /// <summary>A desktop has no advertising id.</summary>
    public static string getADID() => "";

    public static string getBrand() => "desktop";
    public static string getModel() => SystemInfo.DeviceModel;
    public static string getManufacturer() => "desktop";
    public static string getDeviceDisplay() => $"{Screen.Width}*{Screen.Height}";

    /// <summary>The first number of the system's text, such as <c>12</c>.</summary>
    public static string getOsVersionName() => Array.Find(SystemInfo.OperatingSystem.Split(' '), word => char.IsAsciiDigit(word[0])) ?? "";

    /// <summary>The number after <c>API-</c>.</summary>
    public static int getOsVersion() => int.Parse(SystemInfo.OperatingSystem.AsSpan(SystemInfo.OperatingSystem.LastIndexOf('-') + 1));

    public static string getNetworkState() => "wifi";

    /// <summary>Minutes before or behind UTC.</summary>
    public static int getTimeZoneOffset() => (int)TimeZoneInfo.Local.GetUtcOffset(DateTimeOffset.Now).TotalMinutes;

    public static string getLanguage() => SystemInfo.Language switch
    {
        SystemLanguage.Chinese or SystemLanguage.ChineseSimplified or SystemLanguage.ChineseTraditional => "zh",
        SystemLanguage.German => "de",
        SystemLanguage.French => "fr",
        SystemLanguage.Russian => "ru",
        SystemLanguage.Spanish => "es",
        SystemLanguage.Vietnamese => "vi",
        SystemLanguage.Thai => "th",
        SystemLanguage.Japanese => "ja",
        SystemLanguage.Korean => "ko",
        SystemLanguage.Indonesian => "id",
        SystemLanguage.Portuguese => "pt",
        SystemLanguage.Turkish => "tr",
        SystemLanguage.Italian => "it",
        SystemLanguage.Arabic => "ar",
        SystemLanguage.Ukrainian => "uk",
        _ => "en",
    };

    public static string getCountry() => SystemInfo.Region;

    /// <summary>The stores of the sample sell in one currency.</summary>
    public static string getCurrency() => "USD";

    public static string getHttpUserAgent() => $"({getOsVersionName()}; {ToPlainText(getModel())})";
    public static bool isNotificationEnabled() => NativePermissions.HasNotices;

    /// <summary>Makers write signs such as ® into a model's name, and a user agent takes no others than those of ASCII.</summary>
    internal static string ToPlainText(string name) => string.Concat(name.Where(letter => letter is >= ' ' and <= '~')).Trim();
}

[JavaName("com.orn.sdk.wexley.utils.JNetworkUtils")]
public static class JNetworkUtils
{
    public static string getCellularType(Activity? activity) => "";
    public static string getNetworkType(Activity? activity) => "wifi";
}

/// <summary>The flags choose among a phone's sources of identity; a desktop has one.</summary>
[JavaName("com.orn.wrapper.sdk.deviceid.ORNDeviceIdCreator")]
public sealed class ORNDeviceIdCreator
{
    private readonly KeptIdentifier identifier = KeptIdentifier.OfDevice(nameof(ORNDeviceIdCreator));

    public string create(bool isForceUseUUID, bool isSupportOaid, bool enableAnonymousSDKId) => identifier.Get(false);
    public string reset() => identifier.Get(true);
    public string getOAID() => "";
}

/// <inheritdoc cref="ORNDeviceIdCreator"/>
[JavaName("com.orn.wrapper.sdk.deviceid.ORNGuestIdCreator")]
public sealed class ORNGuestIdCreator
{
    private readonly KeptIdentifier identifier = KeptIdentifier.OfGuest(nameof(ORNGuestIdCreator));

    public string create(bool isForceUseUUID, bool isSupportOaid, bool enableAnonymousSDKId) => identifier.Get(false);
    public string reset() => identifier.Get(true);
}

/// <summary>Values that only the phone's side writes.</summary>
[JavaName("com.orn.wrapper.unity.LocalStorageHelper")]
public static class NativeLocalStorage
{
    public static long readLong(string file, string key) => 0;
}

[JavaName("com.orn.wrapper.sdk.utils.common.VEXADeviceInfoUtil")]
public static class VEXADeviceInfoUtil
{
    /// <returns>the text of a JSON object</returns>
    public static string getDetail() => new JObject
    {
        ["model"] = SystemInfo.DeviceModel,
        ["os"] = SystemInfo.OperatingSystem,
        ["cpu"] = SystemInfo.ProcessorType,
        ["cpu_count"] = SystemInfo.ProcessorCount,
        ["memory"] = SystemInfo.MemoryMegabytes,
        ["gpu"] = SystemInfo.GraphicsName,
        ["screen"] = NativeDeviceInfo.getDeviceDisplay(),
    }.ToString(Formatting.None);
}

[JavaName("com.orn.wrapper.sdk.utils.common.VEXAMetaUtil")]
public static class VEXAMetaUtil
{
    public static string getSDKMetasStr() => ORNSDKContext.Version.GenerateProduct();
}
