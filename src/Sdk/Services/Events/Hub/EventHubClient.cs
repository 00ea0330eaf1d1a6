using System.Collections.Generic;
using ORN.Core.Configuration;
using ORN.Foundation.Log;
using ORN.Modules.EventCollection.Internal.Filter;
using ORN.Modules.EventCollection.Internal.Packet;
using ORN.Modules.EventCollection.Internal.StreamService;
using ORN.Modules.EventCollection.Internal.Trigger;
using ORN.Modules.EventCollection.Internal.VO;
using ORN.Modules.EventCollection.Internal.Wrapper;
using ORN.Modules.EventCollection.VO;

namespace ORN.Modules.EventCollection.Internal.Client;

public enum EventHubClientType
{
    Game = 0,
    SDK = 1,
}

/// <summary>Takes events on their way to a data stream.</summary>
public interface IEventHubClient
{
    void Send(EventPackage eventPackage);

    /// <returns>whether the event was recorded</returns>
    bool Send(RawEvent rawEvent, ORNEventEscalation eventEscalation, ORNEventImportance importance);
}

/// <summary>One way for events: a filter, a stream, and triggers that decide when the stream sends. Main thread only.</summary>
/// <param name="writeEventFilter">null records everything.</param>
public abstract class EventHubClient(ORNConfiguration configuration, Mode mode, AWSKinesisStream streamService, UploadingTrigger uploadingTrigger,
    WriteEventFilter? writeEventFilter, EventPacketContextProvider eventPacketContextProvider, string ip, string gameVersionName) : IEventHubClient
{
    private const string TAG = "EventHubClient";

    private string ip = ip;

    protected ORNConfiguration Configuration => configuration;

    public virtual void Send(EventPackage eventPackage)
    {
        var rawEvent = eventPackage.GetEvent();
        UniformLogger.Debug(TAG, $"Push {rawEvent.name}");
        if (string.IsNullOrEmpty(rawEvent.name))
            UniformLogger.Error(TAG, "event name is null.");
        else
            Send(rawEvent, eventPackage.GetEscalation(), eventPackage.GetImportance());
    }

    public virtual bool Send(RawEvent rawEvent, ORNEventEscalation eventEscalation, ORNEventImportance importance)
    {
        UniformLogger.Debug(TAG, $"Send event: {rawEvent.name}");
        if (mode == Mode.Close)
        {
            UniformLogger.Debug(TAG, $"Mode is Close: {rawEvent.name}");
            return false;
        }
        var packet = new SingleEventPacket(
            eventPacketContextProvider.CreateEventPacketContext(), rawEvent, ip, (int)importance + (int)eventEscalation, gameVersionName);
        var isDiscarded = IsEventDiscard(packet);
        UniformLogger.Debug(TAG, $"IsEventDiscard is {isDiscarded} —— logName: {rawEvent.name}");
        if (isDiscarded)
            return false;
        // The event keeps it: one that is sent again gets no second one.
        if (rawEvent.name?.StartsWith(PrefixEventName(), System.StringComparison.Ordinal) != true)
            rawEvent.name = PrefixEventName() + rawEvent.name;
        UniformLogger.Debug(TAG, $"write event: {LogMask.Body(packet.Stringify())}");
        streamService.Write(packet);
        ShouldFlush(packet);
        return true;
    }

    /// <summary>Does nothing while the server wants events only kept.</summary>
    public virtual void Flush()
    {
        if (mode != Mode.Normal)
            return;
        UniformLogger.Debug(TAG, "flush");
        streamService.Flush();
    }

    public abstract string PrefixEventName();

    /// <summary>The hub has begun, or has heard from the server.</summary>
    public virtual void OnEventHubInit() => ShouldFlush(new EmptyEventPacket());

    public virtual void OnGameIdChanged(string? olderGameId, string newGameId) => Flush();

    public virtual void OnUserIdChanged(string? olderId, string? newId)
    {
    }

    public virtual void OnCreateGameSession()
    {
    }

    /// <summary>Sends what waits when it is time. Nothing is counted while events only wait.</summary>
    public bool ShouldFlush(EventPacket packet)
    {
        var isTime = mode == Mode.Normal && uploadingTrigger.Trig(packet);
        if (isTime)
        {
            Flush();
            uploadingTrigger.Trigged();
        }
        UniformLogger.Debug(TAG, $"Has Flushed: {isTime}");
        return isTime;
    }

    public void UpdateIp(string ip) => this.ip = ip;

    public bool IsEventDiscard(EventPacket packet) => writeEventFilter?.IsEventDiscard(packet) ?? false;

    internal void Close() => streamService.Close();
}

/// <summary>Takes the game's events.</summary>
public sealed class GameEventHubClient(ORNConfiguration configuration, Mode mode, AWSKinesisStream streamService, UploadingTrigger uploadingTrigger,
    WriteEventFilter writeEventFilter, EventPacketContextProvider eventPacketContextProvider, string ip, string gameVersionName)
    : EventHubClient(configuration, mode, streamService, uploadingTrigger, writeEventFilter, eventPacketContextProvider, ip, gameVersionName)
{
    public override string PrefixEventName() => "game.";
}

/// <summary>Takes the SDK's events, and adds those about the device and the game's sessions.</summary>
public abstract class DeviceEventHubClient(ORNConfiguration configuration, Mode mode, AWSKinesisStream streamService, UploadingTrigger uploadingTrigger,
    WriteEventFilter? writeEventFilter, EventPacketContextProvider eventPacketContextProvider, string ip, string gameVersionName)
    : EventHubClient(configuration, mode, streamService, uploadingTrigger, writeEventFilter, eventPacketContextProvider, ip, gameVersionName)
{
    private const string TAG = "DeviceEventHubClient";

    public override string PrefixEventName() => "sdk.";

    public override void OnEventHubInit()
    {
        if (CreateDeviceEvent().GenerateByCondition() is { } deviceEvent)
            Record(deviceEvent);
        else
            UniformLogger.Debug(TAG, "should not send DeviceEvent!");
        base.OnEventHubInit();
    }

    public override void OnUserIdChanged(string? olderId, string? newId)
    {
        Record(CreateDeviceEvent().Generate());
        EventCollectionHelper.CleanOnUploadDeviceEvent();
    }

    public override void OnCreateGameSession()
    {
        var isRecorded = Send(new GameSessionEvent().Generate(), ORNEventEscalation.Level2, ORNEventImportance.Crucial);
        UniformLogger.Debug(TAG, $"record game session event: {isRecorded}");
    }

    protected abstract AbstractDeviceEvent CreateDeviceEvent();

    private void Record(InternalEvent deviceEvent)
    {
        if (Send(deviceEvent, ORNEventEscalation.Level2, ORNEventImportance.Crucial))
            CreateDeviceEvent().Update();
        else
            UniformLogger.Debug(TAG, "record device Event error!!");
    }
}

/// <summary>Takes everything while the server hasn't said yet what it wants.</summary>
public sealed class DefaultEventHubClient(ORNConfiguration configuration, UploadingTrigger uploadingTrigger,
    EventPacketContextProvider eventPacketContextProvider, string ip, string gameVersionName)
    : DeviceEventHubClient(configuration, Mode.Normal, new AWSDefaultKinesisStream(new DefaultStreamConfig()), uploadingTrigger, null, eventPacketContextProvider, ip, gameVersionName)
{
    protected override AbstractDeviceEvent CreateDeviceEvent() => new DeviceEvent(Configuration);
}

public sealed class SDKEventHubClient(ORNConfiguration configuration, Mode mode, AWSKinesisStream streamService, UploadingTrigger uploadingTrigger,
    WriteEventFilter writeEventFilter, EventPacketContextProvider eventPacketContextProvider, string ip, string gameVersionName,
    List<string>? userIds, EventStrategyConfig config, EventStrategyConfig currentUserConfig)
    : DeviceEventHubClient(configuration, mode, streamService, uploadingTrigger, writeEventFilter, eventPacketContextProvider, ip, gameVersionName)
{
    protected override AbstractDeviceEvent CreateDeviceEvent() => WriteEventFilter.ForPlayer(config, userIds, currentUserConfig).isSendDeviceDetailed
        ? new DeviceDetailedEvent(Configuration) : new DeviceEvent(Configuration);
}
