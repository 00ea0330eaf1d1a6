/*
 * Hands finished reports to the two event channels. The game sender copies the members into an
 * event value and translates the level into importance and escalation, while the SDK sender passes
 * the JSON object and the level on unchanged. Neither keeps state, so the analytics share one of
 * each among all purchases.
 */
using ORN.Base.Foundation.ORNObject;
using ORN.Core.Components;
using ORN.Framework;
using ORN.Modules.EventCollection.VO;

namespace Brimhold.Sdk.Payment;

/// <summary>Sends reports with the game's own events.</summary>
public sealed class ORNPaymentAnalyticsGameECSender
{
    /// <param name="level">From 1 to 9, the most important ones last.</param>
    public void Send(string eventName, ORNJObjectSafe value, int level)
    {
        // Members are copied as text, and a JSON null arrives as a null string.
        var eventValue = new ORNEventValue();
        foreach (var member in value.Properties())
            eventValue.Put(member.Name, (string?)member.Value);
        (var importance, var escalation) = level switch
        {
            <= 0 => (ORNEventImportance.Basic, ORNEventEscalation.Level1),
            <= 3 => (ORNEventImportance.Basic, (ORNEventEscalation)(level - 1)),
            <= 6 => (ORNEventImportance.Important, (ORNEventEscalation)(level - 4)),
            <= 9 => (ORNEventImportance.Crucial, (ORNEventEscalation)(level - 7)),
            _ => (ORNEventImportance.Crucial, ORNEventEscalation.None),
        };
        // The level is split into groups of three: 7, which the payment reports use, gives Crucial
        // with escalation value 0, and 9 gives Crucial with 2. Without an event collection the
        // report is dropped silently.
        ModulesManager.ShareInstance().GetEventCollection()?.CreateEventCollection().UnmanagedEventCollector().Push(eventName, eventValue, importance, escalation);
    }
}

/// <summary>Sends reports with the SDK's events.</summary>
public sealed class ORNPaymentAnalyticsSDKECSender
{
    /// <inheritdoc cref="ORNPaymentAnalyticsGameECSender.Send"/>
    public void Send(string eventName, ORNJObjectSafe value, int level) => ComponentManager.EventCmpt().LogEvent(eventName, value.JObject!, level);
}
