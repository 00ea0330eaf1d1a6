using ORN.Core.Components.Module;

namespace Brimhold.Sdk.Services;

/// <summary>Holds a place in the registry: players are rated by the publisher alone.</summary>
public class ORNRiskManagementImpl : AbstractModuleBase
{
    public override void Destroy()
    {
    }
}
