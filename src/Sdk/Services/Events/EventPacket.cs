using System;
using System.Globalization;
using System.IO;
using System.Text;
using Newtonsoft.Json;
using ORN.Base.Foundation.ORNObject;
using ORN.Core.Components;
using ORN.Modules.EventCollection.Internal.Packet;
using ORN.Modules.EventCollection.Internal.VO;

namespace ORN.Modules.EventCollection.Internal;

/// <summary>An event with all that the data stream wants to know beside it.</summary>
/// <param name="ip">The player's address as the server has seen it; empty before it told.</param>
public abstract class EventPacket(EventPacketContext context, RawEvent rawEvent, string ip, int level, string gameVersionName)
{
    /// <summary>Each thread writes one text at a time.</summary>
    [ThreadStatic]
    private static StringBuilder? buffer;

    private string? text;

    public EventPacketContext Context => context;
    public RawEvent RawEvent => rawEvent;

    /// <summary>From 1 to 9; 0 for an event whose importance nobody has told.</summary>
    public int Level => level;

    /// <summary>In bytes.</summary>
    public abstract int GetLength();
    public abstract int GetCount();

    /// <summary>The text that the stream gets. Written once: the event must have its final name.</summary>
    public string Stringify() => text ??= Write();

    private string Write()
    {
        buffer = buffer?.Clear() ?? new StringBuilder();
        using var json = new JsonTextWriter(new StringWriter(buffer, CultureInfo.InvariantCulture));
        json.WriteStartObject();
        json.WritePropertyName("app");
        json.WriteStartObject();
        Member("version", gameVersionName);
        json.WriteEndObject();
        json.WritePropertyName("context");
        json.WriteRawValue(context.Text);
        json.WritePropertyName("event");
        json.WriteStartObject();
        Member("name", rawEvent.name);
        json.WritePropertyName("level");
        json.WriteValue(level);
        Member("time", rawEvent.GetInitTime());
        Member("ip", ip);
        Member("server_time", rawEvent.serverTime);
        if (rawEvent.value?.JObject is { } value)
        {
            json.WritePropertyName(rawEvent.ValueKey());
            value.WriteTo(json);
        }
        if (rawEvent is InternalEvent)
            Member("lifecycle_id", ComponentManager.SharedInstance.LifeCycleId);
        json.WriteEndObject();
        Member("version", rawEvent.Version());
        json.WriteEndObject();
        return buffer.ToString();

        void Member(string name, string? value)
        {
            json.WritePropertyName(name);
            json.WriteValue(value);
        }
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
