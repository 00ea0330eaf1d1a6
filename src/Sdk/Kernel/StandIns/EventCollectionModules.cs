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
    public interface ORNEventCollection;

    public interface ORNExperimentalEventCollection;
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
        private sealed class NoCollection : IEventCollectionCompatProxy, ORNEventCollection, ORNExperimentalEventCollection
        {
            public bool SendEvent(string eventName, int level, string eventValue) => false;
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
