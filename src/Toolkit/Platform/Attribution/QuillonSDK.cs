using System.Collections.Generic;
using Brimhold.Engine;

namespace Quillon;

/// <summary>
/// Tells the attached vendors where players come from and what they do, and sends a few events of its own after each login. Without a
/// vendor nothing is sent. A vendor that fails ends the call that it failed in. Main thread only.
/// </summary>
[HiddenFromScripts]
public static partial class QuillonSDK
{
    private const string TAG = "QuillonSDK", Uninstall = "uninstall";

    private static readonly List<ORNADVendor> vendors = [];
    private static readonly ORNQuillonSDKVersion sdkVersion = new();

    private static bool isDebug;
    private static int requireAndroidVersion;
    private static ORNPlayer? player;
    private static string? currentUserId;

    /// <summary>Who has logged in last.</summary>
    internal static string? CurrentUserId => currentUserId;

    /// <summary>What vendors call the event for a recent version of the system.</summary>
    public static string? RequireVersionEventName { get; private set; }

    public static string GetSDKVersion() => sdkVersion.GenerateCodebase();

    public static void SetIsDebug(bool debug)
    {
        isDebug = debug;
        UniformLogger.SetIsDebug(debug);
    }

    public static void AttachVendor(ORNADVendor vendor)
    {
        UniformLogger.Info(TAG, "QuillonSDK AttachVendor");
        vendors.Add(vendor);
    }

    public static void Initialize(string gameId)
    {
        UniformLogger.Info(TAG, "QuillonSDK Initialize");
        foreach (var vendor in vendors)
        {
            vendor.SetIsDebug(isDebug);
            vendor.Initialize(gameId, false);
        }
    }

    /// <summary>Lets go of the vendors.</summary>
    public static void UnInitialize()
    {
        UniformLogger.Info(TAG, "QuillonSDK UnInitialize");
        ORNADVendor[] former = [.. vendors];
        vendors.Clear(); // first: one that fails mustn't stay for the next start
        foreach (var vendor in former)
            vendor.UnInitialize();
    }

    /// <summary>What has waited for the player's consent goes out now.</summary>
    /// <param name="agree">Services by the names of the agreements. Those that are no vendors are left out.</param>
    /// <param name="disagree"><inheritdoc cref="SetORNUserConsent" path="/param[@name='agree']"/></param>
    public static void SetORNUserConsent(string? userRegion, List<string>? agree, List<string>? disagree)
    {
        UniformLogger.Info(TAG, "QuillonSDK SetORNUserConsent");
        foreach (var vendor in vendors)
            vendor.SetUserConsent(userRegion, ToVendorTypes(agree), ToVendorTypes(disagree));
        foreach (var task in PendingSendTask.Restore())
        {
            if (task.Name == Uninstall)
                UniformLogger.Info(TAG, $"QuillonSDK TrackUninstallInternal token: {task.Parameters.GetValueOrDefault("token", "").Length} characters");
        }
    }

    public static void ExposeFromAndroidVersion(int version)
    {
        UniformLogger.Info(TAG, $"QuillonSDK ExposeFromAndroidVersion:{version}");
        requireAndroidVersion = version;
        RequireVersionEventName = $"ANDROID_{version}_AND_ABOVE";
    }

    /// <summary>Counts on Apple's phones alone.</summary>
    public static void ExposeFromiOSVersion(int version) => UniformLogger.Info(TAG, $"QuillonSDK ExposeFromiOSVersion:{version}");

    /// <param name="customParams">The game's own events get the player's id added.</param>
    public static void SendEvent(string name, Dictionary<string, object?> customParams)
    {
        UniformLogger.Info(TAG, "QuillonSDK LogEvent");
        foreach (var vendor in vendors)
        {
            if (!string.IsNullOrEmpty(currentUserId) && EventNames.IsCustomEvent(name))
                customParams.TryAdd("userid", currentUserId);
            vendor.SendEvent(name, customParams);
        }
    }

    public static void SendPurchase(float purchaseAmount, string currency, Dictionary<string, object?>? parameters) => Send("orn_purchase", new()
    {
        ["orn_purchase_amount"] = purchaseAmount,
        ["orn_purchase_currency"] = currency,
        ["orn_purchase_parameters"] = parameters,
    });

    public static void SendLevelUp(string character, long level) => Send("orn_level_up", new()
    {
        ["orn_level_up_character"] = character,
        ["orn_level_up_level"] = level,
    });

    public static void SendTutorialBegin() => Send("orn_tutorial_begin", new() { ["userid"] = currentUserId });

    public static void SendTutorialComplete(string content, string contentId, bool success) => Send("orn_tutorial_complete", new()
    {
        ["orn_tutorial_complete_content"] = content,
        ["orn_tutorial_complete_content_id"] = contentId,
        ["orn_tutorial_complete_success"] = success ? "1" : "0",
        ["orn_tutorial_complete_user_id"] = currentUserId,
    });

    public static void SendJoinGroup(string groupId) => Send("orn_join_group", new() { ["orn_join_group_group_id"] = groupId, ["userid"] = currentUserId });

    public static void SendUnlockAchievement(string achievementId) =>
        Send("orn_unlock_achievement", new() { ["orn_unlock_achievement_achievement_id"] = achievementId });

    public static void SendEarnVirtualCurrency(string currencyName, double value) => Send("orn_earn_virtual_currency", new()
    {
        ["orn_earn_virtual_currency_currencyname"] = currencyName,
        ["orn_earn_virtual_currency_value"] = value,
    });

    public static void SendSpendVirtualCurrency(string content, string contentId, string contentType, double value, string itemName) =>
        Send("orn_spend_virtual_currency", new()
        {
            ["orn_spend_virtual_currency_content"] = content,
            ["orn_spend_virtual_currency_content_id"] = contentId,
            ["orn_spend_virtual_currency_content_type"] = contentType,
            ["orn_spend_virtual_currency_value"] = value,
            ["orn_spend_virtual_currency_item_name"] = itemName,
        });

    /// <summary>Lets the vendors know this device by the token under which it gets notices, if there is one.</summary>
    public static void TrackUninstall()
    {
        if (ADInfoHelper.GetDeviceToken() is { Length: > 0 } token)
            TrackUninstall(token);
    }

    /// <summary>Waits for the player's consent.</summary>
    public static void TrackUninstall(string token)
    {
        UniformLogger.Info(TAG, $"QuillonSDK TrackUninstall token: {token.Length} characters");
        PendingSendTask.Store(Uninstall, new() { ["token"] = token });
    }

    private static void Send(string name, Dictionary<string, object?> parameters)
    {
        UniformLogger.Info(TAG, "QuillonSDK " + name);
        SendEvent(name, parameters);
    }

    private static List<ORNADVendorType> ToVendorTypes(List<string>? names)
    {
        List<ORNADVendorType> types = [];
        foreach (var name in names ?? [])
        {
            ORNADVendorType? type = name switch
            {
                "APPSFLYER_SDK" => ORNADVendorType.AppsFlyer,
                "GOOGLE_ANALYTICS_SDK" => ORNADVendorType.Firebase,
                "FACEBOOK_ANALYTICS_SDK" => ORNADVendorType.Facebook,
                _ => null,
            };
            if (type is { } known)
                types.Add(known);
        }
        return types;
    }
}
