using ORN.Core.Components.Module;

namespace Brimhold.Sdk.Services;

/// <summary>A feature that has its place in the registry, and nothing else yet.</summary>
public abstract class FutureModule : AbstractModuleBase
{
    public override void Destroy()
    {
    }
}
