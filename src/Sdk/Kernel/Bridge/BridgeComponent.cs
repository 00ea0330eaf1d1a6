using ORN.Bridge;
using ORN.Bridge.Common;
using ORN.Core.Components.VO;
using ORN.Foundation.Log;

namespace ORN.Core.Components;

/// <summary>Gives the modules that know only the bridge what the kernel can do, and tells them of its life.</summary>
public sealed class BridgeComponent : IComponent
{
    public BridgeComponent() => BridgeSubModuleImpl.InitBridge();

    public void OnInit(ComponentManager manager, ComponentInitializationParameters parameters)
    {
        UniformLogger.Debug("BridgeComponent", "BridgeComponent OnInit");
        parameters.InitializeSubModuleDelegate?.Invoke();
    }

    public void OnInitialized()
    {
        ORNBridgeInternal.OnInitialized();
        ORNBridgeWrapper.PostLifeCycleCacheEvent();
    }

    public void Reset() => ORNBridgeInternal.Reset();
    public void OnGameIdChanged(string oldOne, string newOne) => ORNBridgeInternal.OnGameIdChanged(oldOne, newOne);
    public void OnUserIdChanged(string oldOne, string newOne) => ORNBridgeInternal.OnUserIdChanged(oldOne, newOne);
    public void OnMetaLoaded(string meta) => ORNBridgeInternal.OnMetaLoaded(meta);
}
