using System.Globalization;
using ORN.Base.Foundation.ORNObject;
using ORN.Core.Components;
using ORN.Foundation.Log;
using ORN.Modules.EventCollection.Internal.Wrapper;
using ORN.Modules.EventCollection.VO;

namespace ORN.Modules.EventCollection.Internal.VO;

/// <summary>Something that has happened, with both clocks' time of it.</summary>
public abstract class RawEvent
{
    private const string TAG = "RawEvent", WholeSecond = ".000";

    /// <summary>Gets its client's prefix when it is recorded.</summary>
    public string? name;
    public ORNJObject? value;
    public string initTime;

    protected RawEvent(string? name, ORNJObject? value)
    {
        (this.name, this.value) = (name, value);
        initTime = InitTimeCreate();
        serverTime = ReadServerTime();
        UniformLogger.Debug(TAG, $"initTime:{initTime}");
    }

    public string serverTime { get; }

    public virtual string ValueKey() => "value";
    public virtual string Version() => "v4";

    public string GetInitTime() => initTime;
    public string GetServerTime() => serverTime;

    /// <summary>The device's time in seconds. The phone's side tells it as such, with a fraction, or in milliseconds.</summary>
    public static string InitTimeCreate() => ToSeconds(EventCollectionHelper.GetAWSServerTimestamp());

    internal static string ToSeconds(string? time) =>
        string.IsNullOrEmpty(time) ? "" : time.Contains('.') ? time : time.Length > 3 ? time[..^3] + WholeSecond : "0" + WholeSecond;

    private static string ReadServerTime()
    {
        if (!ComponentManager.SharedInstance.IsInited() || !ComponentManager.ServerTimeCmpt().IsSynchronizedServerTime())
            return "0";
        var time = ComponentManager.ServerTimeCmpt().GetSeverTimestamp();
        UniformLogger.Debug(TAG, $"serverTime:{time}");
        return (time / 1000).ToString(CultureInfo.InvariantCulture) + WholeSecond;
    }
}

/// <summary>An event of the SDK itself.</summary>
/// <param name="formatVersion">Stays here: the packet has a version of its own.</param>
public class InternalEvent(string? name, ORNJObject? value, string formatVersion) : RawEvent(name, value)
{
    internal const string Format = "v1";

    public string formatVersion = formatVersion;
}

/// <summary>An event on its way to a client of the hub.</summary>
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
