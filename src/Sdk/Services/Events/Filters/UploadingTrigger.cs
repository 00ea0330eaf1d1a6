/*
 * Decides, one event at a time, whether the waiting events should be sent now. UploadingTrigger
 * picks the strategy for the current player, asks each of its triggers and says yes if at least
 * one does; after the sending, Trigged lets them start their counts and clocks afresh. The record
 * count and the time of the last sending live in local storage, under keys that depend on the
 * client type, so they carry over to the next run.
 */
using System.Collections.Generic;
using Brimhold.Engine;
using ORN.Core;
using ORN.Foundation.Helpers;
using ORN.Foundation.Log;
using ORN.Modules.EventCollection.Internal.Client;
using ORN.Modules.EventCollection.Internal.Filter;
using ORN.Modules.EventCollection.Internal.StreamService;
using ORN.Modules.EventCollection.Internal.VO;

namespace ORN.Modules.EventCollection.Internal.Trigger;

public interface Trigger
{
    bool ShouldTrig(EventPacket packet, EventStrategyConfig strategyConfig);

    /// <summary>The events have been sent off.</summary>
    void OnTrigged();

    /// <summary>Why the last decision was made.</summary>
    string FlushCondition();
}

/// <summary>Decides after each event whether those that wait are sent.</summary>
public class UploadingTrigger(EventStrategyConfig config, EventStrategyConfig currentUserConfig, List<string>? userIds)
{
    private const string TAG = "UploadingTrigger";

    private readonly List<Trigger> triggers = [];

    public void AddTrigger(Trigger trigger) => triggers.Add(trigger);

    /// <summary>All triggers see each event, for their own counts.</summary>
    public bool Trig(EventPacket packet)
    {
        // Chosen anew for each event, since the player can change while this object lives.
        var strategy = WriteEventFilter.ForPlayer(config, userIds, currentUserConfig);
        var shouldTrig = false;
        foreach (var trigger in triggers)
        {
            // There is no early exit after a yes: VolumeTrigger counts the event inside
            // ShouldTrig, and a skipped call would lose it.
            if (!trigger.ShouldTrig(packet, strategy))
                continue;
            shouldTrig = true;
            UniformLogger.Debug(TAG, $"Flush Trigger: {trigger.GetType().Name} Flush Condition: {trigger.FlushCondition()}");
        }
        return shouldTrig;
    }

    public void Trigged()
    {
        foreach (var trigger in triggers)
            trigger.OnTrigged();
    }
}

/// <summary>Before the server has said what it wants, nothing waits, and so nothing is counted.</summary>
public sealed class EachEventTrigger : Trigger
{
    public bool ShouldTrig(EventPacket packet, EventStrategyConfig strategyConfig) => true;

    public void OnTrigged()
    {
    }

    public string FlushCondition() => "each event";
}

/// <summary>What the device is like is sent at once.</summary>
public sealed class DeviceEventTrigger : Trigger
{
    public bool ShouldTrig(EventPacket packet, EventStrategyConfig strategyConfig) => DeviceEvent.IsOne(packet.RawEvent.name);

    public void OnTrigged()
    {
    }

    public string FlushCondition() => "a device event";
}

/// <summary>Many events, or long ones, are sent. Their number outlives the program.</summary>
public sealed class VolumeTrigger : Trigger
{
    private const int Mebibyte = 1 << 20;

    private readonly string key;
    private readonly AWSKinesisStream streamService;
    private int recordCount, limit;
    private bool isKeeping;

    public VolumeTrigger(EventHubClientType type, AWSKinesisStream streamService)
    {
        key = "orn.sdk.ec.record.count" + (type == EventHubClientType.SDK ? "SDK" : "GAME");
        this.streamService = streamService;
        recordCount = LocalStorage.ReadInt(key);
    }

    public bool ShouldTrig(EventPacket packet, EventStrategyConfig strategyConfig)
    {
        // Counted before the comparison, so the event itself is included: with a limit of 10 and 9
        // counted, this one triggers. An empty packet adds 0 and only asks.
        Count(recordCount + packet.GetCount());
        limit = strategyConfig.maxRecordCount;
        return recordCount >= limit || IsReachMaxCacheSize(packet, strategyConfig.maxCacheSize);
    }

    public void OnTrigged() => Count(0);
    public string FlushCondition() => $"maxRecordCountUse:{limit} recordCount:{recordCount}";

    /// <summary>
    /// Reached only while the count is below the limit, which spares writing the packet's text just
    /// for its length. The product is computed as long: 2048 MiB is 2,147,483,648 bytes, one more
    /// than an int holds.
    /// </summary>
    private bool IsReachMaxCacheSize(EventPacket packet, int maxCacheSize) =>
        (long)streamService.DiskBytesUsed() + packet.GetLength() > (long)maxCacheSize * Mebibyte;

    /// <summary>Writes it down once for all events of a frame.</summary>
    private void Count(int count)
    {
        if (count == recordCount)
            return;
        recordCount = count;
        if (isKeeping)
            return;
        // One write covers all changes until it runs, because the callback reads the field only
        // then: counts of 5, 6 and 7 in one frame store just the 7.
        isKeeping = true;
        MainThread.Post(() =>
        {
            isKeeping = false;
            LocalStorage.WriteInt(key, recordCount);
        });
    }
}

/// <summary>Events that have waited for long are sent.</summary>
public sealed class FlushingCycleTrigger(EventHubClientType type) : Trigger
{
    private readonly string key = "orn.sdk.ec.last.flush.timestamp" + (type == EventHubClientType.SDK ? "SDK" : "Game");
    private long waited, patience;

    public bool ShouldTrig(EventPacket packet, EventStrategyConfig strategyConfig)
    {
        var last = LocalStorage.ReadLong(key);
        var now = ORNSDKContext.GetNowTimeStamp();
        // With no sending on record the clock starts now; otherwise the wait would be the whole
        // timestamp and the first event would trigger.
        if (last == 0)
        {
            OnTrigged();
            last = now;
        }
        (waited, patience) = (now - last, strategyConfig.sendInternal * 60L);
        // The wait must be strictly longer: a sendInternal of 5 gives 300 seconds, so 300 is not
        // enough and 301 is.
        return patience < waited;
    }

    public void OnTrigged() => LocalStorage.WriteLong(key, ORNSDKContext.GetNowTimeStamp());
    public string FlushCondition() => $"{waited}>{patience}";
}
