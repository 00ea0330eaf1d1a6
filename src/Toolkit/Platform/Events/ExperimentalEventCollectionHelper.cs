using System.Globalization;
using Brimhold.Engine;
using Brimhold.Framework.Util;
using ORN.Core.Error;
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

    public static ExperimentalEventCollectionHelper SharedInstance() => instance ??= new ExperimentalEventCollectionHelper();

    public void Init() => KungfuInstance.Get().PrepareExperimentalEventCollection(OnPrepared);

    public void PushWithUnLimit(string name, ORNEventValue value, ORNEventImportance importance, ORNEventEscalation escalation)
    {
        if (hasPrepared)
            KungfuInstance.Get().GetPreparedExperimentalEventCollection()?.GetUnmanagedEventCollector().Push(name, value, importance, escalation);
    }

    public void PushLog(string message, ECLogLevel level)
    {
        if (!hasPrepared || KungfuInstance.Get().GetPreparedExperimentalEventCollection()?.GetLogCollector() is not { } log)
            return;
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
        if (int.TryParse(ClientSettings.Get("GAME_EVENTS_UNLOCK"), CultureInfo.InvariantCulture, out var code))
            KungfuInstance.Get().GetPreparedExperimentalEventCollection()?.Unlock(code);
    }
}
