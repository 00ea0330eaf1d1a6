using System;
using System.Linq;
using Newtonsoft.Json.Linq;
using ORN.Base.Foundation.Extensions;
using ORN.Foundation.Log;

namespace ORN.Modules.EventCollection.Internal.VO;

/// <summary>What the server wants recorded, and when it wants it sent. A limit of -1 says nothing.</summary>
public class EventStrategyConfig(string name)
{
    private const string TAG = "EventStrategyConfig";
    private const int Unset = -1, AllLevels = 511;

    public string name = name;

    /// <summary>Regular expressions: events whose names match one are dropped.</summary>
    public string[]? eventNameFilters;

    /// <summary>How many events may wait.</summary>
    public int maxRecordCount = Unset;

    /// <summary>How many mebibytes of events may wait.</summary>
    public int maxCacheSize = Unset;

    /// <summary>How many minutes events may wait.</summary>
    public int sendInternal = Unset;

    /// <summary>The lowest bit accepts events of level 1, the ninth those of level 9.</summary>
    public int eventLevel = Unset;

    public bool isSendDeviceDetailed, isConfigureSendDeviceDetailed, isTrackSDKLog;

    public bool IsMaxRecordCountValid() => maxRecordCount != Unset;
    public bool IsMaxCacheSizeValid() => maxCacheSize != Unset;
    public bool IsSendInternalValid() => sendInternal != Unset;
    public bool IsEventLevelValid() => eventLevel != Unset;
    public bool IsEventNameFiltersValid() => eventNameFilters?.Length > 0;
    public bool IsConfigureSendDeviceDetailed() => isConfigureSendDeviceDetailed;
    public bool IsTrackSDKLog() => isTrackSDKLog;

    /// <summary>Sends each event at once and drops none.</summary>
    public void Rest()
    {
        eventNameFilters = null;
        (maxRecordCount, maxCacheSize, sendInternal, eventLevel) = (1, 1, 30, AllLevels);
    }

    public override string ToString() => $"{name}{{eventNameFilters={Filters}, maxRecordCount={maxRecordCount}, maxCacheSize={maxCacheSize}, sendInternal={sendInternal}, eventLevel={eventLevel}}}";

    private protected string Filters => string.Join(',', eventNameFilters ?? []);

    /// <summary>Takes what the section of that name says. What comes after a member that can't be read stays as it was.</summary>
    public virtual void Generate(JObject eventCollectionConfig, string name)
    {
        try
        {
            if (eventCollectionConfig[name] is not { } found)
                return;
            var section = (JObject)found;
            if (section["discarded"] is { } discarded)
                eventNameFilters = discarded.ToObject<string[]>();
            if (section["edges"] is JArray { Count: > 0 } edges)
                (maxRecordCount, maxCacheSize, sendInternal) = ((int)edges[0], (int)edges[1], (int)edges[2]);
            if (section["levels"] != null)
                eventLevel = section.GetValueSafe("levels", 0);
            if (Switch(section, name, "sdk-device-detailed") is { } detailed)
                (isConfigureSendDeviceDetailed, isSendDeviceDetailed) = (true, detailed);
            if (Switch(section, name, "sdk-logs") is { } logs)
                isTrackSDKLog = logs;
        }
        catch (Exception e)
        {
            UniformLogger.Warn(TAG, "Generate EventStrategyConfig Exception", e);
        }
    }

    private static bool? Switch(JObject section, string name, string what)
    {
        var value = section["events"]?[what]?["on"];
        if (string.IsNullOrEmpty(value?.ToString()))
        {
            UniformLogger.Debug(TAG, $"[{name}]{what} not configure");
            return null;
        }
        var isOn = value.ToObject<bool>();
        UniformLogger.Debug(TAG, $"[{name}]{what}:{isOn}");
        return isOn;
    }
}

/// <summary>The strategy for chosen players.</summary>
public class UserIdConfig(string name) : EventStrategyConfig(name)
{
    public string[]? UserIds { get; set; }

    public override void Generate(JObject eventCollectionConfig, string name)
    {
        base.Generate(eventCollectionConfig, name);
        try
        {
            UserIds = eventCollectionConfig["vips"]?.Select(id => (string?)id ?? "").ToArray();
        }
        catch (Exception e)
        {
            UniformLogger.Warn("UserIdConfig", "UserIdConfig Generate", e);
        }
    }

    public override string ToString() =>
        $"{name}{{ eventNameFilters={Filters}, maxRecordCount={maxRecordCount}, maxCacheSize={maxCacheSize}, sendInternal={sendInternal}, eventLevel={eventLevel}, userIds={string.Join(',', UserIds ?? [])}}}";
}
