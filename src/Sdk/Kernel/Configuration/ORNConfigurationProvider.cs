using System;
using System.Collections.Generic;
using Brimhold.Engine;
using Newtonsoft.Json;
using Newtonsoft.Json.Linq;
using ORN.Base.Foundation.Helper;
using ORN.Base.Foundation.ORNObject;
using ORN.Base.Foundation.Scheduler;
using ORN.Core.Components.Engine;
using ORN.Foundation.Log;
using ORN.Foundation.Wrappers.Helpers;
using ORN.Framework;

namespace ORN.Core.Configuration;

/// <summary>The game's own settings for the SDK. Whatever it doesn't set stays as here.</summary>
public class ORNConfigurationProvider
{
    private readonly PriorityValue<bool> googlePlayCoreV2 = new();

    public ORNConfigurationProvider(string gameId, ORNGameDelegate? gameDelegate)
    {
        (GetGameId, GameDelegate) = (gameId, gameDelegate);
        EngineLog.Write($"SDK Version: {ORNSDKContext.Version.GenerateProduct()}, platform : {ORNSDKContext.Platform}");
        googlePlayCoreV2.SetLocalDefaultValue(ORNProviderDitingConfig.CreateWithLoad().AndroidConfig.GooglePlayCodeV2);
    }

    public string GetGameId { get; set; }
    public ORNGameDelegate? GameDelegate { get; set; }
    public bool InMainlandChina { get; set; }
    public ORNPaymentServiceEnumeration PaymentServiceEnumeration { get; set; } = ORNPaymentServiceEnumeration.Default;
    public ORNRemoteNotificationServicePlanEnumeration RemoteNotificationServiceEnumeration { get; set; } = ORNRemoteNotificationServicePlanEnumeration.Default;
    public bool GenerateUDIDFromUUID { get; set; }
    public bool EnableGameCenterBindingOnLoggedInAsGuest { get; set; }
    public bool EnableIAPFloatView { get; set; } = true;
    public string? ConsoleApplicationId { get; set; }
    public string? DeeplinkScheme { get; set; }
    public bool IsProcessRepaymentPurchaseEnable { get; set; }
    public bool EnableQuickLoginWithGooglePGS { get; set; }
    public string? GooglePGSWebClientId { get; set; }
    public int IAPProductsLoadingPageSize { get; set; } = 100;
    public bool EnableGameTaskRunner { get; set; } = true;
    public bool EnableAnonymousSDKId { get; set; }
    public bool DisableCleanSDKPanel { get; set; }

    /// <summary>Whether <see cref="GuestLoginModel"/> counts, and not the packaged one.</summary>
    public bool IsCustomGuestLoginModel { get; set; }
    public ORNGuestLoginModel GuestLoginModel { get; set; }
    public ORNWebViewOrientation WebViewOrientationStatus { get; set; }

    /// <summary>What else the SDK's object in the scene gets; at most three.</summary>
    public List<Type?> AddtionalComponents { get; set; } = [];

    /// <summary>The game's own, in place of those of the SDK's object.</summary>
    public ITaskManager? TaskManager { get; set; }

    /// <inheritdoc cref="TaskManager"/>
    public IMBehaviour? EngineBehaviour { get; set; }

    public GameObject? WindowsWebViewPanelGameObject;
    public string? I18nResourcesPath;

    public bool GooglePlayCodeV2Enable => googlePlayCoreV2.GetValue();
}

/// <summary>Switches that are packaged with the game.</summary>
public sealed class ORNProviderDitingConfig
{
    private const string TAG = "ORNProviderDitingConfig";

    public ORNProviderDitingAndroidConfig AndroidConfig { get; private init; } = new();

    public static ORNProviderDitingConfig CreateWithLoad() =>
        CreateFromJson(BuiltIn.Load<TextAsset>("ORNSDK/ORN.Base/ornsdk_configuration_provider")?.Text);

    public static ORNProviderDitingConfig CreateFromJson(string? json)
    {
        UniformLogger.Debug(TAG, "CreateFromJson : " + json);
        if (string.IsNullOrEmpty(json))
        {
            UniformLogger.Warn(TAG, "ornsdk_configuration_provider.json is nul");
            return new();
        }
        try
        {
            return JsonText.ParseObject(json)["android"] is JObject android ? new() { AndroidConfig = ORNProviderDitingAndroidConfig.Create(android) } : new();
        }
        catch (Exception e) when (e is JsonException or FormatException or ArgumentException)
        {
            UniformLogger.Exception(TAG, "CreateFromJson", e);
            return new();
        }
    }
}

public sealed class ORNProviderDitingAndroidConfig
{
    public bool GooglePlayCodeV2 { get; private init; }

    public static ORNProviderDitingAndroidConfig Create(JObject obj) => new() { GooglePlayCodeV2 = (bool?)obj["googlePlayCoreV2"] ?? false };
}
