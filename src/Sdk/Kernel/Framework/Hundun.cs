/*
 * Passes the facade's lifecycle steps on to the shared ComponentManager and holds no state of its
 * own. The constructor readies the manager; PreInit and RegisterModule then come before Init, and
 * the parameterless OnInitialized follows it.
 */
using Brimhold.Engine;
using ORN.Core;
using ORN.Core.Components;
using ORN.Core.Components.Module;
using ORN.Core.Components.VO;
using ORN.Foundation.Log;
using ORN.Foundation.Log.Wrapper;
using ORN.Framework.VO;
using ORN.Modules.AppConf.VO;

namespace ORN.Framework.Extended;

/// <summary>The facade's way to the components and modules.</summary>
internal sealed class Hundun
{
    private const string TAG = "Hundun";

    public Hundun()
    {
        EngineLog.Write("[ORNSDK-LOG] Hundun");
        ComponentManager.SharedInstance.InitOnce();
    }

    public void PreInit()
    {
        LogHelper.Init("0", "");
        UniformLogger.Info(TAG, "PreInit —— ORNSDK Version:" + ORNSDKContext.Version.GenerateProduct());
    }

    public void RegisterModule(IModuleBase module) => ComponentManager.ModuleCenterCmpt().AddModule(module);

    /// <summary>
    /// The configuration travels inside the parameters, so it can be read back from the data center
    /// only after OnInit.
    /// </summary>
    public void Init(ComponentInitializationParameters parameters)
    {
        ComponentManager.SharedInstance.OnInit(parameters);
        var configuration = ComponentManager.DataCenterCmpt().Configuration;
        UniformLogger.Info(TAG, "Game ID:" + configuration.GameId);
        UniformLogger.Info(TAG, $"InMainlandChina:{configuration.InMainlandChina}");
    }

    public void OnInitialized() => ComponentManager.SharedInstance.OnInitialized();

    /// <summary>
    /// Runs after a successful load and after a failed one. Either value may be null, and a null
    /// overwrites what was stored before.
    /// </summary>
    public void OnInitialized(ORNPrimaryAppConf? primaryAppConf, ORNEasternStandardTime? easternStandardTime)
    {
        UniformLogger.Debug(TAG, "======== OnInitialized");
        var dataCenter = ComponentManager.DataCenterCmpt();
        (dataCenter.Appconf, dataCenter.EasternStandardTime) = (primaryAppConf, easternStandardTime);
    }

    public void Uninitialize() => ComponentManager.SharedInstance.OnReset();
}
