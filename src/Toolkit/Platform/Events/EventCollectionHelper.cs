/*
 * Passes game events to the platform's event collection, after registering the predefined events
 * listed in a packaged JSON text. Init must come first: its callback sets hasPrepared, without
 * which both push methods return at once. Each push then fetches the current collection through
 * Collection(), which registers the list again whenever the platform hands out a different one.
 * Push uses the collector of predefined events, PushWithUnLimit the unmanaged one, which takes the
 * importance with each event.
 */
using System;
using System.Collections.Generic;
using Brimhold.Engine;
using Newtonsoft.Json.Linq;
using ORN.Core.Error;
using ORN.Modules.EventCollection;
using ORN.Modules.EventCollection.VO;

namespace Plateform;

/// <summary>Sends events of the game to the platform's collection. What comes before the collection is ready is dropped.</summary>
[HiddenFromScripts]
public class EventCollectionHelper
{
    private const string Resource = "VEXAConfig";

    private static EventCollectionHelper? instance;

    private bool hasPrepared;
    /// <summary>
    /// The collection that last went through Collection(); comparing with it shows whether the
    /// events must be registered again.
    /// </summary>
    private ORNEventCollection? prepared;

    public static EventCollectionHelper SharedInstance() => instance ??= new EventCollectionHelper();

    public void Init() => KungfuInstance.Get().PrepareEventCollection(OnPrepared);

    /// <param name="importance">What the event was given beforehand counts.</param>
    public void Push(string name, ORNEventValue value, ORNEventImportance importance, ORNEventEscalation escalation)
    {
        // Even after a successful preparation the collection can be null, and the event is then
        // dropped without an error.
        if (hasPrepared)
            Collection()?.EventCollector().Push(name, value, escalation);
    }

    /// <summary>For events that nobody has named beforehand.</summary>
    public void PushWithUnLimit(string name, ORNEventValue value, ORNEventImportance importance, ORNEventEscalation escalation)
    {
        if (!hasPrepared || Collection()?.UnmanagedEventCollector() is not { } collector)
            return;
        EngineLog.Error($"value:{value.GetHashCode()}");
        EngineLog.Error($"KungfuInstance.Get().GetPreparedEventCollection().UnmanagedEventCollector：{collector.GetHashCode()}");
        collector.Push(name, value, importance, escalation);
    }

    /// <summary>The first event whose importance can't be read ends the list; others that can't be read are left out.</summary>
    internal static List<ORNPredefinedEvent> ReadPredefinedEvents(string text)
    {
        List<ORNPredefinedEvent> events = [];
        try
        {
            // If EventCollection or events is missing, this line throws before the first entry,
            // and the outer catch leaves the list empty.
            foreach (var entry in (JArray)JObject.Parse(text)["EventCollection"]!["events"]!)
            {
                // A try for each entry, so that one of the wrong shape, such as a bare string, is
                // logged and the loop goes on.
                try
                {
                    var one = new ORNPredefinedEvent { Name = (string)entry["name"]!, EventImportance = ImportanceOf((string?)entry["importance"]) };
                    // With the importances basic, rare, crucial, the second gives Undefined and
                    // only the first event is returned.
                    if (one.EventImportance == ORNEventImportance.Undefined)
                    {
                        ORNLog.Error("{0}, Importance 配置异常 ,请检测 Resources VEXAConfig.txt 配置", entry);
                        return events;
                    }
                    events.Add(one);
                    ORNLog.Debug($"event:({one.Name},{one.EventImportance})");
                }
                catch (Exception)
                {
                    ORNLog.Error("请检测 Resources VEXAConfig.txt 配置");
                }
            }
        }
        catch (Exception e)
        {
            ORNLog.Exception(e);
        }
        return events;
    }

    /// <summary>
    /// Case counts: "Basic" gives Undefined, as does a missing importance.
    /// </summary>
    private static ORNEventImportance ImportanceOf(string? name) => name switch
    {
        "basic" => ORNEventImportance.Basic,
        "important" => ORNEventImportance.Important,
        "crucial" => ORNEventImportance.Crucial,
        _ => ORNEventImportance.Undefined,
    };

    private static List<ORNPredefinedEvent> LoadPredefinedEvents()
    {
        if (BuiltIn.Load<TextAsset>(Resource) is { } resource)
            return ReadPredefinedEvents(resource.Text);
        ORNLog.Error("vexaConfigResources == null");
        return [];
    }

    private void OnPrepared(ORNError error)
    {
        hasPrepared = error.IsNone();
        // Registers the events right away instead of at the first push.
        Collection();
    }

    /// <summary>Each configuration of the server brings another one, which knows no event yet.</summary>
    private ORNEventCollection? Collection()
    {
        var collection = KungfuInstance.Get().GetPreparedEventCollection();
        // A null collection is remembered too, so the next real one differs from it and gets its
        // events.
        if (collection != prepared)
            collection?.EventCollector().Initialize(LoadPredefinedEvents());
        return prepared = collection;
    }
}
