using ORN.Base.Foundation.Scheduler;
using ORN.Base.Foundation.UI.Framework;
using ORN.Core.Components.Engine;
using ORN.Core.Components.Session;
using ORN.Core.Configuration;
using ORN.Framework.Delegate;
using ORN.Framework.Listener;

namespace ORN.Core.Components.VO;

/// <summary>What the components get when the SDK starts.</summary>
public class ComponentInitializationParameters
{
    public string GameSessionId { get; set; } = "";
    public ORNConfiguration Configuration { get; set; } = new();
    public ORNAdvertisingListener? AdvertisingListener { get; set; }
    public ORNEventListener? EventListener { get; set; }
    public ISessionCompatProxy? SessionCompatProxy { get; set; }
    public IAppConfCompatProxy? AppConfCompatProxy { get; set; }
    public IEventCollectionCompatProxy? EventCollectionCompatProxy { get; set; }
    public II18NCompatProxy? II18NCompatProxy { get; set; }
    public ITaskManager? TaskManager { get; set; }
    public IMBehaviour? EngineBehaviour { get; set; }

    /// <summary>Prepares the modules that know nothing but the bridge.</summary>
    public ORNInitializeSubModuleDelegate? InitializeSubModuleDelegate { get; set; }
}
