using System;
using System.Collections.Generic;
using System.Linq;
using Brimhold.Engine;

namespace Quillon;

/// <summary>
/// Tells a service of the game's events in its own words: some it doesn't take, some it knows under other names, all others go out as they
/// are. An event that can't be sent is logged, and neither the game nor the next vendor hears of it.
/// </summary>
[HiddenFromScripts]
public abstract class TranslatingVendor(string tag, string logName, params HashSet<string> discarded) : ORNADVendor
{
    private readonly Dictionary<string, Action<Dictionary<string, object?>>> trackers = [];

    public abstract ORNADVendorType VendorType();
    public abstract void Initialize(string gameId, bool fullyInitialize);

    public virtual void SetUserConsent(string? userRegion, List<ORNADVendorType> agree, List<ORNADVendorType> disagree)
    {
    }

    public virtual void UnInitialize()
    {
    }

    public virtual void SetIsDebug(bool debug)
    {
    }

    public void SendEvent(string name, Dictionary<string, object?> customParams)
    {
        try
        {
            if (!PrepareSending())
                return;
            if (discarded.Contains(name))
            {
                Log($"{name} is discard");
                return;
            }
            var tracker = trackers.GetValueOrDefault(name);
            Log($"{name} is SecondEvent: {tracker != null}");
            if (tracker != null)
                tracker(customParams);
            else
                SendUnknown(name, customParams);
        }
        catch (Exception e)
        {
            EngineLog.Exception(e, $"{tag}, sending the event {name}");
        }
    }

    /// <returns>false while the service takes no events</returns>
    private protected virtual bool PrepareSending() => true;

    /// <summary>Sends an event that the service knows.</summary>
    private protected abstract void Send(string name, Dictionary<string, object?> parameters);

    /// <summary>Sends one of the game's own events.</summary>
    private protected abstract void SendUnknown(string name, Dictionary<string, object?> parameters);

    private protected void Track(string name, Action<Dictionary<string, object?>> tracker) => trackers[name] = tracker;

    /// <param name="serviceName">What the service calls the event.</param>
    /// <param name="names">What it calls the parameters; null for those that it doesn't get.</param>
    private protected void Track(string name, string serviceName, Dictionary<string, string?>? names = null) =>
        Track(name, parameters => Send(serviceName, Translate(parameters, names ?? [])));

    /// <summary>Of two parameters that the service calls the same the later one counts.</summary>
    private protected static Dictionary<string, object?> Translate(Dictionary<string, object?> parameters, Dictionary<string, string?> names)
    {
        Dictionary<string, object?> translated = [];
        foreach (var (name, value) in parameters)
        {
            if (!names.TryGetValue(name, out var serviceName))
                translated[name] = value;
            else if (serviceName != null)
                translated[serviceName] = value;
        }
        return translated;
    }

    private protected static Dictionary<string, object?> ToTexts(Dictionary<string, object?> parameters) =>
        parameters.ToDictionary(parameter => parameter.Key, object? (parameter) => TrackerLog.TextOf(parameter.Value));

    private protected static string Describe(string? userRegion, List<ORNADVendorType> agree, List<ORNADVendorType> disagree) =>
        $"consent user {userRegion} {string.Join('-', agree)} {string.Join('-', disagree)}";

    private protected static bool IsEurope(string? userRegion) => string.Equals(userRegion, "eu", StringComparison.OrdinalIgnoreCase);

    private protected void Log(string message) => UniformLogger.Info(tag, $"{logName} {message}");
}
