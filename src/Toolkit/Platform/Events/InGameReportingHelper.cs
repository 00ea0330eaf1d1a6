/*
 * Fills one rule violation from the caller's values and hands it to the platform's reporting
 * service, which passes the outcome to the callback. The violation and the service are made at the
 * first report and reused until OnDispose clears both.
 */
using System.Globalization;
using Brimhold.Engine;
using Brimhold.Sdk.Services;
using ORN.Modules.InGameReporting.VO;
using Quarn.Runtime;

namespace Plateform;

/// <summary>Reports players who break the rules.</summary>
public class InGameReportingHelper : TSingleton<InGameReportingHelper>
{
    private ORNInGameReporting? reporting;
    /// <summary>
    /// Reused between reports, which is how optional values outlast one: after a report with scene
    /// type "3", one with an empty scene type still sends "3".
    /// </summary>
    private ORNRuleViolation? violation;

    /// <param name="sceneType">An empty one leaves that of the last report, as do the next two.</param>
    [HiddenFromScripts]
    public void Report(
        int type, string userId, string nickname, string content, string serverId, string remark,
        string? sceneType, string? resourceID, string? payload, ORNInGameReportingDelegate? callback)
    {
        violation ??= new ORNRuleViolation();
        (violation.userId, violation.nickname, violation.content) = (userId, nickname, content);
        (violation.type, violation.serverId, violation.remark) = (type.ToString(CultureInfo.InvariantCulture), serverId, remark);
        if (!string.IsNullOrEmpty(sceneType))
            violation.sceneType = sceneType;
        if (!string.IsNullOrEmpty(resourceID))
            violation.resourceID = resourceID;
        if (!string.IsNullOrEmpty(payload))
            violation.payload = payload;
        // Fetched only now, so the platform needs to have its reporting prepared by the first
        // report, not earlier.
        reporting ??= KungfuInstance.Get().GetPreparedInGameReporting();
        reporting.Report(violation, callback);
    }

    protected override void OnDispose()
    {
        base.OnDispose();
        Log.Info("InGameReportingHelper OnDispose");
        (reporting, violation) = (null, null);
    }
}
