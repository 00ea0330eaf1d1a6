using ORN.Core.Components.Journal.Performance;
using ORN.Core.Error;

namespace ORN.Framework.Internal;

/// <summary>There is nobody to send logs to yet, which callers hear.</summary>
public class RunningTimeLogUploadService : IRunningTimeLogUploadService
{
    public void Upload(string userId, string file, RunningTimeLogUploadResultDelegate? resultDelegate) =>
        ORN.Core.Components.ComponentManager.EngineCmpt().TaskManager.AddRunnable(() => resultDelegate?.Invoke(ORNError.NoneError(), false));
}
