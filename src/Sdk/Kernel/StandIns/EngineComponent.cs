using ORN.Base.Foundation.Scheduler;
using ORN.Core.Components.Engine;

namespace ORN.Core.Components;

public class EngineComponent
{
    /// <summary>Main thread only: the object that does the work may have to be made first.</summary>
    public ITaskManager TaskManager => ORNGlobalGameObject.GetInstance().TaskManager;
}
