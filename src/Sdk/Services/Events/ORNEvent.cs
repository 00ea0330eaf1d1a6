using Newtonsoft.Json;
using Newtonsoft.Json.Linq;
using ORN.Base.Foundation.ORNObject;
using ORN.Modules.EventCollection.Internal.VO;

namespace ORN.Modules.EventCollection.VO;

/// <summary>Together with the escalation it gives an event's level, from 1 to 9.</summary>
public enum ORNEventImportance
{
    Undefined = 0,
    Basic = 1,
    Important = 4,
    Crucial = 7,
}

/// <inheritdoc cref="ORNEventImportance"/>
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

    internal JObject Copy() => (JObject)eventValue.DeepClone();
}

/// <summary>An event of the game or of a module.</summary>
public class ORNEvent(string? name, ORNJObject? value) : RawEvent(name, value);
