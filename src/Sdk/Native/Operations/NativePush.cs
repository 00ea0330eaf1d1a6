using System;
using System.Globalization;
using System.IO;
using System.Text;
using Brimhold.Engine;
using Brimhold.Formats;
using Newtonsoft.Json.Linq;

namespace Brimhold.Sdk.Native;

/// <summary>Knows for whom the phone's push clients register the device.</summary>
[JavaName("com.orn.wrapper.sdk.push.ORNPushNotificationHelper")]
public static class NativePushHelper
{
    internal static string GameId { get; private set; } = "";
    internal static string UserId { get; private set; } = "";

    public static void registerUnityMainActivityLifeCycle()
    {
    }

    public static void saveRegisterDeviceInfo(string? gameId, string? userId, string? udid, string? uiid) => (GameId, UserId) = (gameId ?? "", userId ?? "");

    public static void removeUnityMainActivityLifeCycle()
    {
    }
}

/// <summary>
/// A push client whose notices nobody can send to a desktop. It registers the device all the same, once for each player, by the files that the
/// SDK looks for.
/// </summary>
[JavaName("com.orn.wrapper.sdk.push.ORNFCMPushNotification")]
[JavaName("com.orn.wrapper.sdk.push.ORNGeTuiPushNotification")]
public sealed class NativePushClient
{
    private const string Known = "native_push_registered", Token = "native_push_token", MessageType = "8";

    private static readonly NativePushClient shared = new();

    public static NativePushClient sharedInstance() => shared;

    public void initialize()
    {
        var registered = $"{NativePushHelper.GameId} {NativePushHelper.UserId}";
        if (NativePushHelper.UserId.Length == 0 || Preferences.GetString(Known) == registered)
            return;
        Preferences.SetString(Known, registered);
        if (Preferences.GetString(Token).Length == 0)
            Preferences.SetString(Token, Guid.NewGuid().ToString("N"));
        Write(new JObject
        {
            ["function"] = "register",
            ["data"] = new JObject
            {
                ["push_message_type"] = MessageType,
                ["user_id"] = NativePushHelper.UserId,
                ["gameid"] = NativePushHelper.GameId,
                ["reg_id"] = Preferences.GetString(Token),
                ["timezone"] = (NativeDeviceInfo.getTimeZoneOffset() / 60).ToString(CultureInfo.InvariantCulture),
                ["country"] = NativeDeviceInfo.getCountry(),
                ["language"] = NativeDeviceInfo.getLanguage(),
                ["model"] = NativeDeviceInfo.getModel(),
                ["manufacturer"] = NativeDeviceInfo.getManufacturer(),
                ["os_version"] = NativeDeviceInfo.getOsVersionName(),
            },
        });
    }

    public void SDKValueChanged(string key, string value)
    {
    }

    public void OnForciblyRegisterForNextTime() => Preferences.SetString(Known, "");

    public void uninitialize()
    {
    }

    private static void Write(JObject task)
    {
        var path = $"{Folders.PersistentData}/task/push/{DateTimeOffset.UtcNow.ToUnixTimeMilliseconds()}";
        Directory.CreateDirectory(Path.GetDirectoryName(path)!);
        var text = Encoding.UTF8.GetBytes(task.ToString());
        WholeFile.Write(path, text, text.Length);
    }
}
