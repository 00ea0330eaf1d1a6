using System.Collections.Generic;
using Newtonsoft.Json;
using Newtonsoft.Json.Linq;
using ORN.Base.Foundation.ORNObject;
using ORN.Core.Components;
using ORN.Core.Components.Module;
using ORN.Core.Configuration;
using ORN.Modules.EventCollection.Internal.VO;
using ORN.Modules.EventCollection.VO;

namespace ORN.Modules.EventCollection.VO
{
    public enum ORNEventImportance
    {
        Undefined = 0,
        Basic = 1,
        Important = 4,
        Crucial = 7,
    }

    public enum ORNEventEscalation
    {
        None = 0,
        Level1 = 1,
        Level2 = 2,
    }

    /// <summary>An event of the game that is collected, and how much it matters.</summary>
    public class ORNPredefinedEvent
    {
        public string Name { get; set; } = "";
        public ORNEventImportance EventImportance { get; set; }
    }

    /// <summary>What there is to say about an event. Empty texts are left out.</summary>
    public class ORNEventValue
    {
        private readonly JObject eventValue = [];

        public void Put(string key, string? value)
        {
            if (!string.IsNullOrEmpty(value))
                eventValue[key] = value;
        }

        public string Serialize() => eventValue.ToString(Formatting.None);
    }

    public class ORNEvent(string? name, ORNJObject? value)
    {
        public string? name = name;
        public ORNJObject? value = value;
    }
}

namespace ORN.Modules.EventCollection.Internal.VO
{
    public class EventPackage(ORNEvent eventValue)
    {
        private ORNEventImportance importance;
        private ORNEventEscalation escalation;

        public ORNEvent GetEvent() => eventValue;
        public ORNEventImportance GetImportance() => importance;
        public ORNEventEscalation GetEscalation() => escalation;
        public void SetImportance(ORNEventImportance importance) => this.importance = importance;
        public void SetEscalation(ORNEventEscalation escalation) => this.escalation = escalation;
    }
}

namespace ORN.Modules.EventCollection
{
    public interface ORNEventCollection
    {
        ORNEventCollector EventCollector();
        ORNUnmanagedEventCollector UnmanagedEventCollector();
    }

    /// <summary>Takes the events that were named to it at first.</summary>
    public interface ORNEventCollector
    {
        void Initialize(List<ORNPredefinedEvent> predefinedEvents);
        void Push(string name, ORNEventValue value, ORNEventEscalation eventEscalation);
    }

    /// <summary>Takes any event.</summary>
    public interface ORNUnmanagedEventCollector
    {
        void Push(string name, ORNEventValue value, ORNEventImportance importance, ORNEventEscalation escalation);
    }

    /// <summary>Says nothing until it has been unlocked.</summary>
    public interface ORNExperimentalEventCollection
    {
        ORNLogCollector GetLogCollector();
        ORNUnmanagedEventCollector GetUnmanagedEventCollector();
        void Unlock(int password);
    }

    public interface ORNLogCollector
    {
        void Debug(string message);
        void Info(string message);
        void Warn(string message);
        void Error(string message);
        void Fatal(string message);
    }
}

namespace ORN.Modules.EventCollection.Internal.Client
{
    public interface IEventHubClient
    {
        void Send(EventPackage eventPackage);
    }

    /// <summary>Nobody collects events yet.</summary>
    public class EventHub(ORNConfiguration configuration) : CompatProxyModuleBase(configuration)
    {
        private sealed class NoCollection
            : IEventCollectionCompatProxy, ORNEventCollection, ORNExperimentalEventCollection, ORNEventCollector, ORNUnmanagedEventCollector, ORNLogCollector
        {
            public bool SendEvent(string eventName, int level, string eventValue) => false;
            public ORNEventCollector EventCollector() => this;
            public ORNUnmanagedEventCollector UnmanagedEventCollector() => this;
            public ORNUnmanagedEventCollector GetUnmanagedEventCollector() => this;
            public ORNLogCollector GetLogCollector() => this;

            public void Initialize(List<ORNPredefinedEvent> predefinedEvents)
            {
            }

            public void Push(string name, ORNEventValue value, ORNEventEscalation eventEscalation)
            {
            }

            public void Push(string name, ORNEventValue value, ORNEventImportance importance, ORNEventEscalation escalation)
            {
            }

            public void Unlock(int password)
            {
            }

            public void Debug(string message)
            {
            }

            public void Info(string message)
            {
            }

            public void Warn(string message)
            {
            }

            public void Error(string message)
            {
            }

            public void Fatal(string message)
            {
            }
        }

        private readonly NoCollection nothing = new();

        public IEventHubClient? GameClient() => null;
        public IEventHubClient? DefaultClient() => null;
        public IEventCollectionCompatProxy CreateInternalEventCollection() => nothing;
        public ORNEventCollection CreateEventCollection() => nothing;
        public ORNExperimentalEventCollection CreateExperimentalEventCollection() => nothing;

        public override void OnInit()
        {
        }

        public override void OnInitialized()
        {
        }

        public override void Destroy()
        {
        }
    }

    public static class EventCollectionHelper
    {
        /// <summary>The time of the last answer that the events' server gave.</summary>
        public static string GetAWSServerTimestamp() => "";
    }
}
