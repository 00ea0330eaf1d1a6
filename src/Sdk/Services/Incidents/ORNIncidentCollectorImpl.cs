using Brimhold.Sdk.Services;
using ORN.Core.Components.Module;
using ORN.Core.Error;
using ORN.Modules.Incident.Internal;
using ORN.Modules.Incident.VO;

namespace ORN.Modules.Incident;

public delegate void ORNSaveIncidentResultDelegate(ORNError error, ORNSaveIncidentResult result);

public interface ORNIncidentCollector
{
    /// <summary>The report must stay as it is until the answer comes.</summary>
    void SaveIncident(ORNIncident incident, ORNSaveIncidentResultDelegate? resultDelegate);
}

/// <summary>Sends reports of problems to the makers, each once.</summary>
public class ORNIncidentCollectorImpl : AbstractModuleBase, ORNIncidentCollector
{
    private readonly IncidentService service = new();

    public virtual void SaveIncident(ORNIncident incident, ORNSaveIncidentResultDelegate? resultDelegate) => service.Collect(
        incident, (error, result) => GameCallback.Tell("ORNIncidentCollectorImpl", error, () => resultDelegate?.Invoke(error, result)));

    public override void Destroy()
    {
    }
}
