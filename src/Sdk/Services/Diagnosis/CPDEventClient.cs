using System.Collections.Generic;
using Brimhold.Engine;
using Newtonsoft.Json.Linq;
using ORN.Bridge.Common;

namespace ORN.Modules.ClientPerformanceDiagnosis.Client;

/// <summary>Hands what was measured to the event collection. Open to all threads.</summary>
public static class CPDEventClient
{
    private const int Most = 32;

    /// <summary>What nobody has taken yet is offered again with each later event; the oldest give way.</summary>
    private static readonly List<JObject> pendingEvents = [];

    public static void Send(CPDBaseEvent measured)
    {
        if (!MainThread.IsCurrent)
        {
            MainThread.Post(() => Send(measured));
            return;
        }
        ORNBridgeLog.Info("CPD.ECClient", "SendSdkEvent: " + measured.EventName);
        pendingEvents.Add(new JObject { ["name"] = measured.EventName, ["object"] = measured.ToJson() });
        if (pendingEvents.Count > Most)
            pendingEvents.RemoveAt(0);
        pendingEvents.RemoveAll(one => ORNBridge.ExecuteCommonBridge("ornsdk://event/log_internal", one, null) is true);
    }
}
