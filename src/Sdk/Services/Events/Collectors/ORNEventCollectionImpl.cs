using System.Collections.Generic;
using Newtonsoft.Json.Linq;
using ORN.Base.Foundation.ORNObject;
using ORN.Foundation.Log;
using ORN.Modules.EventCollection.Internal.Client;
using ORN.Modules.EventCollection.Internal.VO;
using ORN.Modules.EventCollection.VO;

namespace ORN.Modules.EventCollection.Extended;

/// <param name="channelClient">null before the server has said what it wants: then events are dropped.</param>
public sealed class ORNEventCollectionImpl(IEventHubClient? channelClient) : ORNEventCollection
{
    private readonly ORNEventCollectorImpl eventCollector = new(channelClient);
    private readonly ORNUnmanagedEventCollectorImpl unmanagedEventCollector = new(channelClient);

    public ORNEventCollector EventCollector() => eventCollector;
    public ORNUnmanagedEventCollector UnmanagedEventCollector() => unmanagedEventCollector;
}

public sealed class ORNEventCollectorImpl(IEventHubClient? channelClient) : ORNEventCollector
{
    private const string TAG = "ORNEventCollectorImpl";

    private readonly List<ORNPredefinedEvent> predefinedEvents = [];
    private bool hasInit;

    public void Initialize(List<ORNPredefinedEvent>? predefinedEvents)
    {
        if (hasInit)
            return;
        UniformLogger.Debug(TAG, $"ORNEventCollector initialize:{hasInit}");
        this.predefinedEvents.AddRange(predefinedEvents ?? []);
        hasInit = true;
    }

    public void Push(string name, ORNEventValue value, ORNEventEscalation eventEscalation) =>
        Take(name, value.Copy(), eventEscalation);

    public void DeprecatedPush(string name, JObject value, ORNEventEscalation eventEscalation) =>
        Take(name, (JObject)value.DeepClone(), eventEscalation);

    private void Take(string name, JObject value, ORNEventEscalation eventEscalation)
    {
        if (!hasInit)
        {
            UniformLogger.Error(TAG, "Have ORNEventCollector initialized yet?");
            return;
        }
        if (predefinedEvents.Find(one => one.Name == name) is { } known)
            ORNUnmanagedEventCollectorImpl.Send(channelClient, name, value, known.EventImportance, eventEscalation);
        else
            UniformLogger.Error(TAG, "Event not register");
    }
}

public sealed class ORNUnmanagedEventCollectorImpl(IEventHubClient? channelClient) : ORNUnmanagedEventCollector
{
    private const string TAG = "ORNUnmanagedEventCollectorImpl";

    public void Push(string name, ORNEventValue value, ORNEventImportance importance, ORNEventEscalation escalation) =>
        Send(channelClient, name, value.Copy(), importance, escalation);

    public void DeprecatedPush(string name, JObject value, ORNEventImportance importance, ORNEventEscalation escalation) =>
        Send(channelClient, name, (JObject)value.DeepClone(), importance, escalation);

    /// <param name="value">Nobody else may change it any longer.</param>
    internal static void Send(IEventHubClient? client, string name, JObject value, ORNEventImportance importance, ORNEventEscalation escalation)
    {
        if (client == null)
        {
            UniformLogger.Warn(TAG, "EventCollection has not inited");
            return;
        }
        var package = new EventPackage(new ORNEvent(name, ORNJObjectSafe.Parse(value)));
        package.SetImportance(importance);
        package.SetEscalation(escalation);
        client.Send(package);
    }
}
