using System;
using System.Collections.Generic;

namespace Quillon;

/// <summary>What the game uses of Firebase's client.</summary>
internal class FirebaseClient
{
    /// <summary>The state of a client that can run.</summary>
    public const int Available = 0;

    private const string Service = "Firebase";

    internal static FirebaseClient Client { get; set; } = new();

    /// <param name="completed">Gets the client's state. May be called on another thread.</param>
    public virtual void CheckAndFixDependencies(Action<int> completed) => completed(Available);

    public void SetAnalyticsCollectionEnabled(bool isEnabled) => TrackerLog.Write(Service, isEnabled ? "collects events" : "collects nothing");

    /// <summary>For storing analytics and advertising data, for personal advertisements, and for the player's data in them.</summary>
    public void SetConsent(bool isGranted) => TrackerLog.Write(Service, isGranted ? "consent granted" : "consent denied");

    /// <returns>an empty text without an id</returns>
    public virtual string GetAnalyticsInstanceId() => "";

    public void LogEvent(string name, params IEnumerable<KeyValuePair<string, object?>> parameters) => TrackerLog.Write(Service, name, parameters);
}
