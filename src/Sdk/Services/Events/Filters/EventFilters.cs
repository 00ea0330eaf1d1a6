using System.Collections.Generic;
using Brimhold.Sdk.Services.Events;
using ORN.Core.Components;
using ORN.Foundation.Log;
using ORN.Modules.EventCollection.Internal.VO;

namespace ORN.Modules.EventCollection.Internal.Filter;

/// <summary>Sees events under the names that their producers gave them, without a prefix.</summary>
public interface EventFilter
{
    bool IsAcceptable(EventPacket packet, EventStrategyConfig strategyConfig);
}

/// <summary>Decides whether an event is recorded at all.</summary>
public class WriteEventFilter(EventStrategyConfig config, List<string>? userIds, EventStrategyConfig userConfig)
{
    private readonly List<EventFilter> filters = [];

    public void AddFilter(EventFilter filter) => filters.Add(filter);

    public bool IsEventDiscard(EventPacket packet)
    {
        var strategy = ForPlayer(config, userIds, userConfig);
        foreach (var filter in filters)
        {
            if (!filter.IsAcceptable(packet, strategy))
                return true;
        }
        return false;
    }

    /// <returns>the second strategy for a player of the list</returns>
    internal static EventStrategyConfig ForPlayer(EventStrategyConfig config, List<string>? userIds, EventStrategyConfig userConfig)
    {
        if (userIds is not { Count: > 0 } || ComponentManager.SessionCmpt().CurrentSession?.GetUserId() is not { } player)
            return config;
        var chosen = userIds.Contains(player) ? userConfig : config;
        UniformLogger.Debug("WriteEventFilter", $"currentUserId:{player} tempConfig:{chosen}");
        return chosen;
    }
}

/// <summary>Device events always pass.</summary>
public sealed class EventLevelFilter : EventFilter
{
    public bool IsAcceptable(EventPacket packet, EventStrategyConfig strategyConfig)
    {
        if (DeviceEvent.IsOne(packet.RawEvent.name))
            return true;
        // A shift takes the low five bits: level 0 is bit 31, which no mask of the server has.
        var isWanted = (strategyConfig.eventLevel & (1 << (packet.Level - 1))) != 0;
        UniformLogger.Debug("EC_RUNNING_FILTER", $"limit level:{strategyConfig.eventLevel},packet level:{packet.Level},ret:{isWanted}");
        return isWanted;
    }
}

public sealed class EventNameFilter : EventFilter
{
    private readonly ServerPatterns patterns = new();

    public bool IsAcceptable(EventPacket packet, EventStrategyConfig strategyConfig)
    {
        foreach (var pattern in strategyConfig.eventNameFilters ?? [])
        {
            if (!Matches(pattern, packet.RawEvent.name ?? ""))
                continue;
            UniformLogger.Debug("EventNameFilter", $"Pattern.matches({pattern},{packet.RawEvent.name})");
            return false;
        }
        return true;
    }

    public bool Matches(string regex, string data) => patterns.Matches(regex, data);
}

/// <summary>The SDK's own logs are long, and only taken on request.</summary>
public sealed class EventSdkLogsFilter : EventFilter
{
    public bool IsAcceptable(EventPacket packet, EventStrategyConfig strategyConfig) =>
        packet.RawEvent.name != "sdk.logs" || strategyConfig.IsTrackSDKLog();
}
