using Newtonsoft.Json.Linq;
using ORN.Base.Foundation.Extensions;
using ORN.Base.Foundation.ORNObject;
using ORN.Core.Components;
using ORN.Foundation.Log;
using ORN.Modules.EventCollection.Internal.Client;
using ORN.Modules.EventCollection.Internal.VO;
using ORN.Modules.EventCollection.VO;

namespace ORN.Modules.EventCollection.Internal;

/// <summary>Takes the kernel's events.</summary>
public sealed class InternalEventCollection : IEventCollectionCompatProxy
{
    private const string TAG = "InternalEventCollection";

    private IEventHubClient? eventHubClient, defaultEventClient;

    public IEventHubClient? EventHubClient
    {
        set => eventHubClient = value;
    }

    /// <summary>For the time when there is no other one.</summary>
    public IEventHubClient? DefaultEventClient
    {
        set => defaultEventClient = value;
    }

    public IEventHubClient? GetClient() => eventHubClient;
    public IEventHubClient? GetPlanBClient() => defaultEventClient;

    public bool SendEvent(string eventName, int level, string eventValue) => Send(eventName, level, ORNJObjectSafe.Parse(eventValue));

    public bool SendEvent(string eventName, int level, JObject eventValue) => Send(eventName, level, ORNJObjectSafe.Parse(eventValue));

    private bool Send(string eventName, int level, ORNJObjectSafe eventValue)
    {
        UniformLogger.Debug(TAG, $"SendEvent {eventName} : {LogMask.Body(eventValue.JObject?.ToSimpleString())}");
        var (importance, escalation) = Split(level);
        return PushWithPlanB(new InternalEvent(eventName, eventValue, InternalEvent.Format), escalation, importance);
    }

    public bool PushWithPlanB(InternalEvent internalEvent, ORNEventEscalation eventEscalation, ORNEventImportance eventImportance)
    {
        if (string.IsNullOrEmpty(internalEvent.name))
        {
            UniformLogger.Warn(TAG, "event name is null.");
            return false;
        }
        if ((GetClient() ?? GetPlanBClient()) is { } client)
            return client.Send(internalEvent, eventEscalation, eventImportance);
        UniformLogger.Error(TAG, $"Plan B client is null!!! {internalEvent.name}, the components are ready: {ComponentManager.SharedInstance.IsInited()}");
        return false;
    }

    private static (ORNEventImportance, ORNEventEscalation) Split(int level) => level switch
    {
        < 1 => (ORNEventImportance.Basic, ORNEventEscalation.Level1),
        > 9 => (ORNEventImportance.Crucial, ORNEventEscalation.None),
        _ => ((ORNEventImportance)((level - 1) / 3 * 3 + 1), (ORNEventEscalation)((level - 1) % 3)),
    };
}
