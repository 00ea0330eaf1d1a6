using ORN.Core;
using ORN.Core.Components;
using ORN.Core.Components.Service.Refactor.Module;
using ORN.Core.Components.Service.Request.API.Client;
using ORN.Foundation.Wrappers.Helpers;
using ORN.Framework;

namespace ORN.Bridge;

/// <summary>What the SDK runs with.</summary>
public sealed class BridgeConfigurationInterface : BaseBridgeInterface
{
    public BridgeConfigurationInterface() => RequestHandlers = new()
    {
        ["ornsdk://config/game_id"] = (_, _) => SDKConfiguration.GameId,
        ["ornsdk://config/ec_access_key_id"] = (_, _) => SDKConfiguration.Family!.Module.EventCollection.AccessKeyID,
        ["ornsdk://config/ec_secret_key"] = (_, _) => SDKConfiguration.Family!.Module.EventCollection.SecretKey,
        ["ornsdk://config/ec_region"] = (_, _) => SDKConfiguration.Family!.Module.EventCollection.Region,
        ["ornsdk://config/ec_streamName"] = (_, _) => SDKConfiguration.Family!.Module.EventCollection.Stream,
        ["ornsdk://appConf/domain_general"] = (_, _) => SDKConfiguration.Family!.Entity!.Domain.General,
        ["ornsdk://appConf/domain_web"] = (_, _) => SDKConfiguration.Family!.Entity!.Domain.Web,
        ["ornsdk://appConf/domain_statics"] = (_, _) => SDKConfiguration.Family!.Entity!.Domain.Statics,
        ["ornsdk://appConf/storage_path_statics"] = (_, _) => "statics-global",
        ["ornsdk://appConf/cypher_string"] = (_, _) => SDKConfiguration.CypherString,
        ["ornsdk://config/approval_wallet_id"] = (_, _) => SDKConfiguration.ComplianceReviewConfiguration?.WalletId,
        ["ornsdk://ui/windows_webview"] = (_, _) => ModulesManager.ShareInstance().GetWindowsWebView().GetWindowsWebView(),
        ["ornsdk://config/product_version"] = (_, _) => ORNSDKContext.Version.GenerateProduct(),
        ["ornsdk://config/sdk_meta"] = (_, _) => SDKMetaHelper.GetSDKMeta(),
        ["ornsdk://config/uiid"] = (_, _) => ComponentManager.DataCenterCmpt().GetUIID(),
        ["ornsdk://config/user_agent"] = (_, _) => UserAgentGenerator.Generate(),
        ["ornsdk://timer/create"] = (_, _) => ComponentManager.EngineCmpt().CreateTimer(),
        ["ornsdk://delayer/create"] = (_, _) => ComponentManager.EngineCmpt().CreateDelayer(),
        ["ornsdk://i18n/text"] = (key, _) => key is string text ? ComponentManager.I18NCmpt().GetString(text) : null,
        ["ornsdk://sdk/lifecycle_id"] = (_, _) => ComponentManager.SharedInstance.LifeCycleId,
        ["ornsdk://config/remote_notification_service"] = (_, _) => (int)SDKConfiguration.RemoteNotificationServicePlanEnumeration,
        ["ornsdk://request/default_header"] = (_, _) => HeaderModule.ProvideDefaultRequestHeader(),
        ["ornsdk://appConf/server_timestamp"] = (_, _) => ServerTimestamp(),
    };

    private static long ServerTimestamp()
    {
        var time = ComponentManager.ServerTimeCmpt();
        return time.IsSynchronizedServerTime() ? time.GetSeverTimestamp() : ORNSDKContext.GetNowTimeStampMillisecond();
    }
}

/// <summary>What is known of the device.</summary>
public sealed class BridgeDeviceInfoInterface : BaseBridgeInterface
{
    public BridgeDeviceInfoInterface() => RequestHandlers = new()
    {
        ["ornsdk://device/udid"] = (_, _) => ComponentManager.DataCenterCmpt().GetUDID(),
        ["ornsdk://device/adfv"] = (_, _) => DeviceInfoHelper.GetADFV(),
        ["ornsdk://device/adid"] = (_, _) => DeviceInfoHelper.GetAdId(),
        ["ornsdk://device/brand"] = (_, _) => DeviceInfoHelper.GetBrand(),
        ["ornsdk://device/model"] = (_, _) => DeviceInfoHelper.GetModel(),
        ["ornsdk://device/manufacturer"] = (_, _) => DeviceInfoHelper.GetManufacturer(),
        ["ornsdk://device/display"] = (_, _) => DeviceInfoHelper.GetDeviceDisplay(),
        ["ornsdk://device/os_version_name"] = (_, _) => DeviceInfoHelper.GetOsVersionName(),
        ["ornsdk://device/os_version"] = (_, _) => DeviceInfoHelper.GetOsVersion(),
        ["ornsdk://device/system_name"] = (_, _) => DeviceInfoHelper.GetSystemName(),
        ["ornsdk://device/timezone_offset"] = (_, _) => DeviceInfoHelper.GetTimeZoneOffset(),
        ["ornsdk://device/language"] = (_, _) => DeviceInfoHelper.GetLanguage(),
        ["ornsdk://device/http_useragent"] = (_, _) => DeviceInfoHelper.GetHTTPUserAgent(),
        ["ornsdk://device/country_code"] = (_, _) => DeviceInfoHelper.GetCountryCode(),
        ["ornsdk://device/attention_info"] = (_, _) => DeviceInfoHelper.GetAttentionDeviceInfo(),
        ["ornsdk://device/currency"] = (_, _) => DeviceInfoHelper.GetCurrency(),
        ["ornsdk://device/ios_version_above"] = (_, _) => DeviceInfoHelper.IsIOSOSVersionAbove(),
        ["ornsdk://device/network_available"] = (_, _) => DeviceInfoHelper.IsNetworkAvailable(),
        ["ornsdk://device/network_state"] = (_, _) => DeviceInfoHelper.GetNetworkState(),
        ["ornsdk://device/cellular_type"] = (_, _) => DeviceInfoHelper.GetCellularType(),
        ["ornsdk://device/current_network_type"] = (_, _) => DeviceInfoHelper.GetCurrentNetworkType(),
        ["ornsdk://device/oaid"] = (_, _) => DeviceIdCreatorHelper.GetOAID(),
        ["ornsdk://device/detail_info"] = (_, _) => SDKDeviceInfoHelper.GetDetail(SDKConfiguration.AppStoreID ?? ""),
        ["ornsdk://device/is_notification_enabled"] = (_, _) => DeviceInfoHelper.IsNotificationEnabled(),
    };
}

/// <summary>What is known of the game, and who plays it where.</summary>
public sealed class BridgeGameInfoInterface : BaseBridgeInterface
{
    public BridgeGameInfoInterface() => RequestHandlers = new()
    {
        ["ornsdk://app/package_name"] = (_, _) => AppInfoHelper.GetPackageName(),
        ["ornsdk://app/version_name"] = (_, _) => AppInfoHelper.GetAppVersionName(),
        ["ornsdk://app/version_name_and_code"] = (_, _) => AppInfoHelper.GetAppVersionNameAndCode(),
        ["ornsdk://game/server_id"] = (_, _) => SDKConfiguration.GameDelegate!.GetGameServer()!.serverId,
        ["ornsdk://game/character_id"] = (_, _) => SDKConfiguration.GameDelegate!.GetGameCharacter()!.charId,
        ["ornsdk://game/character_name"] = (_, _) => SDKConfiguration.GameDelegate!.GetGameCharacter()!.charName,
        ["ornsdk://game/session_id"] = (_, _) => ComponentManager.SharedInstance.IsInited() ? ComponentManager.DataCenterCmpt().GameSessionId : "",
    };
}
