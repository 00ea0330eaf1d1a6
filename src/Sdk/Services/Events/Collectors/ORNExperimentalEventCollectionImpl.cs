using System;
using System.Globalization;
using Brimhold.Framework.Util;
using Newtonsoft.Json.Linq;
using ORN.Base.Foundation.Helper;
using ORN.Foundation.Log;
using ORN.Modules.EventCollection.Internal.Client;
using ORN.Modules.EventCollection.VO;

namespace ORN.Modules.EventCollection.Extended;

/// <summary>For trials: the code that unlocks it follows from the game's id.</summary>
public sealed class ORNExperimentalEventCollectionImpl(IEventHubClient? channelClient, string? gameId) : ORNExperimentalEventCollection
{
    private const string TAG = "ORNExperimentalEventCollectionImpl";
    private const int Used = 4;

    private readonly ORNUnmanagedEventCollectorImpl unmanagedEventCollector = new(channelClient);
    private readonly ORNLogCollectorImpl logCollector = new(channelClient);
    private bool isLocked = true;

    public ORNLogCollector GetLogCollector() => Unlocked(logCollector);
    public ORNUnmanagedEventCollector GetUnmanagedEventCollector() => Unlocked(unmanagedEventCollector);

    public void Unlock(int password)
    {
        if (gameId is not { Length: >= Used })
            return;
        var digest = MD5Helper.GetMd5String(gameId[..Used] + ClientSettings.Get("SDK_EVENTS_SALT"));
        if (password != int.Parse("f" + digest[..Used], NumberStyles.HexNumber, CultureInfo.InvariantCulture))
            return;
        UniformLogger.Debug(TAG, "unlock");
        isLocked = false;
    }

    private T Unlocked<T>(T collector) => isLocked ? throw new InvalidOperationException("need to unlock!") : collector;
}

/// <summary>Sends lines of a log as events.</summary>
public sealed class ORNLogCollectorImpl(IEventHubClient? channelClient) : ORNLogCollector
{
    public void Debug(string message) => Send(message, ORNEventImportance.Basic, ORNEventEscalation.Level1);
    public void Info(string message) => Send(message, ORNEventImportance.Basic, ORNEventEscalation.Level2);
    public void Warn(string message) => Send(message, ORNEventImportance.Important, ORNEventEscalation.None);
    public void Error(string message) => Send(message, ORNEventImportance.Important, ORNEventEscalation.Level1);
    public void Fatal(string message) => Send(message, ORNEventImportance.Crucial, ORNEventEscalation.None);

    private void Send(string message, ORNEventImportance importance, ORNEventEscalation escalation) =>
        ORNUnmanagedEventCollectorImpl.Send(channelClient, "_.log", new JObject { ["message"] = message }, importance, escalation);
}
