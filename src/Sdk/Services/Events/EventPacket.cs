using System.Text;
using Newtonsoft.Json.Linq;
using ORN.Base.Foundation.Extensions;
using ORN.Base.Foundation.ORNObject;
using ORN.Core.Components;
using ORN.Modules.EventCollection.Internal.Packet;
using ORN.Modules.EventCollection.Internal.VO;

namespace ORN.Modules.EventCollection.Internal;

/// <summary>An event with all that the data stream wants to know beside it.</summary>
/// <param name="ip">The player's address as the server has seen it; empty before it told.</param>
public abstract class EventPacket(EventPacketContext context, RawEvent rawEvent, string ip, int level, string gameVersionName)
{
    private string? text;

    public EventPacketContext Context => context;
    public RawEvent RawEvent => rawEvent;

    /// <summary>From 1 to 9; 0 for an event whose importance nobody has told.</summary>
    public int Level => level;

    /// <summary>In bytes.</summary>
    public abstract int GetLength();
    public abstract int GetCount();

    /// <summary>The text that the stream gets. Put together once: the event must have its final name.</summary>
    public string Stringify() => text ??= new JObject
    {
        ["app"] = CreateAppJsonObject(),
        ["context"] = context.ToJObject(),
        ["event"] = CreateEventJsonObject(),
        ["version"] = rawEvent.Version(),
    }.ToSimpleString();

    public JObject CreateAppJsonObject() => new() { ["version"] = gameVersionName };

    public JObject CreateEventJsonObject()
    {
        var json = new JObject
        {
            ["name"] = rawEvent.name,
            ["level"] = level,
            ["time"] = rawEvent.GetInitTime(),
            ["ip"] = ip,
            ["server_time"] = rawEvent.serverTime,
        };
        if (rawEvent.value?.JObject is { } value)
            json[rawEvent.ValueKey()] = value;
        if (rawEvent is InternalEvent)
            json["lifecycle_id"] = ComponentManager.SharedInstance.LifeCycleId;
        return json;
    }
}

public sealed class SingleEventPacket(EventPacketContext context, RawEvent rawEvent, string ip, int level, string gameVersionName)
    : EventPacket(context, rawEvent, ip, level, gameVersionName)
{
    public override int GetLength() => Encoding.UTF8.GetByteCount(Stringify());
    public override int GetCount() => 1;
}

/// <summary>Asks the triggers whether it is time to send, without an event.</summary>
public sealed class EmptyEventPacket()
    : EventPacket(new EventPacketContext("", "", "", "", "", "", ""), new InternalEvent("", new ORNJObjectSafe(), InternalEvent.Format), "", 0, "")
{
    public override int GetLength() => 0;
    public override int GetCount() => 0;
}
