/*
 * Passes events and log lines to the platform's experimental collection, which takes a numeric
 * code to unlock. Init starts the preparation, and its callback sets hasPrepared, which both push
 * methods check first. They reach the collection through Collection(), which unlocks each newly
 * seen one with the code from GAME_EVENTS_UNLOCK before handing it out.
 */
using System.Globalization;
using Brimhold.Engine;
using Brimhold.Framework.Util;
using ORN.Core.Error;
using ORN.Modules.EventCollection;
using ORN.Modules.EventCollection.VO;

namespace Plateform;

public enum ECLogLevel
{
    Debug = 0,
    Info = 1,
    Warn = 2,
    Error = 3,
    Fatal = 4,
}

/// <summary>Sends events and lines of the log to a collection that the game must unlock. What comes before is dropped.</summary>
[HiddenFromScripts]
public class ExperimentalEventCollectionHelper
{
    private static ExperimentalEventCollectionHelper? instance;

    private bool hasPrepared;
    /// <summary>
    /// The collection seen last, kept so that the same one isn't unlocked at each push.
    /// </summary>
    private ORNExperimentalEventCollection? unlocked;

    public static ExperimentalEventCollectionHelper SharedInstance() => instance ??= new ExperimentalEventCollectionHelper();

    public void Init() => KungfuInstance.Get().PrepareExperimentalEventCollection(OnPrepared);

    public void PushWithUnLimit(string name, ORNEventValue value, ORNEventImportance importance, ORNEventEscalation escalation)
    {
        if (hasPrepared)
            Collection()?.GetUnmanagedEventCollector().Push(name, value, importance, escalation);
    }

    public void PushLog(string message, ECLogLevel level)
    {
        if (!hasPrepared || Collection()?.GetLogCollector() is not { } log)
            return;
        // Each level has its own method on the collector; a number cast to ECLogLevel outside 0 to
        // 4 matches no case and sends nothing.
        switch (level)
        {
            case ECLogLevel.Debug:
                log.Debug(message);
                break;
            case ECLogLevel.Info:
                log.Info(message);
                break;
            case ECLogLevel.Warn:
                log.Warn(message);
                break;
            case ECLogLevel.Error:
                log.Error(message);
                break;
            case ECLogLevel.Fatal:
                log.Fatal(message);
                break;
        }
    }

    private void OnPrepared(ORNError error)
    {
        hasPrepared = error.IsNone();
        // Unlocks at once, ahead of the first push.
        Collection();
    }

    /// <summary>Each configuration of the server brings another one, which is locked again.</summary>
    private ORNExperimentalEventCollection? Collection()
    {
        var collection = KungfuInstance.Get().GetPreparedExperimentalEventCollection();
        // A setting that is no whole number skips the unlocking, and the collection is handed out
        // all the same.
        if (collection != unlocked && int.TryParse(ClientSettings.Get("GAME_EVENTS_UNLOCK"), CultureInfo.InvariantCulture, out var code))
            collection?.Unlock(code);
        return unlocked = collection;
    }
}
