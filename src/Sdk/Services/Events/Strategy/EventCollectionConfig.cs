using System;
using System.Linq;
using Newtonsoft.Json.Linq;
using ORN.Base.Foundation.ORNObject;
using ORN.Core;
using ORN.Foundation.Log;

namespace ORN.Modules.EventCollection.Internal.VO;

public enum Mode
{
    Normal = 0,

    /// <summary>Events wait on the device.</summary>
    OnlyRecord = 1,

    /// <summary>Events are dropped.</summary>
    Close = 2,
}

/// <summary>
/// What the server says about events: for all, for the SDK or the game, for one version of either, and for chosen players. For each value
/// the narrowest section that has it counts.
/// </summary>
public class EventCollectionConfig
{
    private const string TAG = "EventCollectionConfig";

    public Mode mode;
    public EventStrategyConfig sdk = new("sdk"), game = new("game"), defaultConfig = new("default"), common = new("common");
    public EventStrategyConfig currentSDKVersion = new("current SDK Version"), currentGameVersion = new("current Game Version");
    public UserIdConfig currentUserId = new("current USERID");

    public EventCollectionConfig() => defaultConfig.Rest();

    /// <param name="responseString">The meta data, which hold keys, too.</param>
    public static EventCollectionConfig Create(string responseString, string gameVersionName)
    {
        var config = new EventCollectionConfig();
        config.Generate(responseString, gameVersionName);
        return config;
    }

    public void Generate(string responseString, string gameVersionName)
    {
        var ec = ReadSection(responseString) ?? [];
        mode = GetMode(responseString, ec);
        UniformLogger.Debug(TAG, $"mode : {mode}");
        common.Generate(ec, "global");
        sdk.Generate(ec, "sdk");
        currentSDKVersion.Generate(ec, SDKSection);
        game.Generate(ec, "game");
        currentGameVersion.Generate(ec, "game-" + gameVersionName);
        currentUserId.Generate(ec, "user");
    }

    /// <summary>Its lowest bit keeps events on the device.</summary>
    public static int GetFlags(string responseString)
    {
        try
        {
            return (int?)JsonText.ParseObject(responseString).SelectToken("flags.sdk") ?? 0;
        }
        catch (Exception e)
        {
            UniformLogger.Warn(TAG, "GetFlags", e);
            return 0;
        }
    }

    public static Mode GetMode(string responseString, JObject ec)
    {
        if (ec["streams"] is not JArray { Count: > 0 })
        {
            UniformLogger.Warn(TAG, "eventCollectionConfig[streams]");
            return Mode.Close;
        }
        return (GetFlags(responseString) & 1) != 0 ? Mode.OnlyRecord : Mode.Normal;
    }

    public EventStrategyConfig SDKConfig()
    {
        EventStrategyConfig[] chain = [currentSDKVersion, sdk, common, defaultConfig];
        var config = Resolve("sdk", chain, chain);
        config.isSendDeviceDetailed = chain.FirstOrDefault(one => one.IsConfigureSendDeviceDetailed())?.isSendDeviceDetailed ?? false;
        config.isTrackSDKLog = chain.Any(one => one.IsTrackSDKLog());
        return config;
    }

    /// <summary>Names of events to drop are only looked for under this version and under all.</summary>
    public EventStrategyConfig GameConfig() =>
        Resolve("game", [currentGameVersion, game, common, defaultConfig], [currentGameVersion, common, defaultConfig]);

    /// <summary>For the chosen players, who get nothing from the other sections.</summary>
    public EventStrategyConfig CurrentConfig()
    {
        EventStrategyConfig[] chain = [currentUserId, defaultConfig];
        var config = Resolve("USERID", chain, chain);
        config.isSendDeviceDetailed = currentUserId.IsConfigureSendDeviceDetailed() && currentUserId.isSendDeviceDetailed;
        return config;
    }

    public string[]? GetCurrentUserIds() => currentUserId.UserIds;

    /// <summary>The section for this version of the SDK alone.</summary>
    internal static string SDKSection => "sdk-" + ORNSDKContext.Version.GenerateProduct();

    /// <returns>null when there is none</returns>
    internal static JObject? ReadSection(string responseString)
    {
        try
        {
            return JsonText.ParseObject(responseString)["ec"]?["v1"] as JObject;
        }
        catch (Exception e)
        {
            UniformLogger.Warn(TAG, "The meta data can't be read", e);
            return null;
        }
    }

    private static EventStrategyConfig Resolve(string name, EventStrategyConfig[] chain, EventStrategyConfig[] filterChain) => new(name)
    {
        eventNameFilters = filterChain.FirstOrDefault(one => one.IsEventNameFiltersValid())?.eventNameFilters,
        maxRecordCount = chain.First(one => one.IsMaxRecordCountValid()).maxRecordCount,
        maxCacheSize = chain.First(one => one.IsMaxCacheSizeValid()).maxCacheSize,
        sendInternal = chain.First(one => one.IsSendInternalValid()).sendInternal,
        eventLevel = chain.First(one => one.IsEventLevelValid()).eventLevel,
    };
}
