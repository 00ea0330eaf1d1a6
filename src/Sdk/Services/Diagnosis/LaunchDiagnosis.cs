using System;
using ORN.Bridge.Common;

namespace ORN.Modules.ClientPerformanceDiagnosis.Client;

/// <summary>Tells the steps from the SDK's start until the player is in the game. Others are dropped.</summary>
public interface ICPDLaunchDiagnosis
{
    void Start();
    void End();
    void Push(CPDLaunchEvent launchEvent);
}

/// <inheritdoc/>
public sealed class CPDLaunchDiagnosis : ICPDLaunchDiagnosis
{
    private bool started;

    public void Start()
    {
        if (started)
            return;
        started = true;
        Push(new CPDLaunchEvent("start"));
    }

    public void End()
    {
        if (!started)
            return;
        Push(new CPDLaunchEvent("end"));
        started = false;
    }

    public void Push(CPDLaunchEvent launchEvent)
    {
        if (!started)
            return;
        try
        {
            CPDEventClient.Send(launchEvent);
        }
        catch (Exception e)
        {
            ORNBridgeLog.Warn("CPD.Launch", $"The step {launchEvent.Node} can't be told", e);
        }
    }
}

/// <summary>Takes what the game has measured of sign-ins.</summary>
public class CPDGameDiagnosis
{
    public void Send(CPDThirdPartyMetric metric) => CPDPublisher.Instance.SendThirdParty(metric);
}
