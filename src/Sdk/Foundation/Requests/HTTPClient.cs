using System.Collections.Generic;
using System.Linq;
using ORN.Base.Foundation.Scheduler;
using ORN.Foundation.Net.HTTP.Request;

namespace ORN.Foundation.Net.HTTP;

/// <summary>
/// Sends the SDK's requests. Interceptors change and sign them, a failed one is sent once again when it allows that, and every one
/// ends with exactly one call of its callback. Main thread only.
/// </summary>
public class HTTPClient(ITaskManager taskManager) : IHTTPClient
{
    private readonly List<HTTPInterceptor> ornInterceptorsValue = [];

    public virtual IHTTPCall Request(IHTTPRequest httpRequest) => new HTTPCall(this, httpRequest);

    public virtual void AddHTTPInterceptor(HTTPInterceptor? interceptor)
    {
        if (interceptor != null)
            ornInterceptorsValue.Add(interceptor);
    }

    internal ITaskManager TaskManager => taskManager;

    /// <summary>Those of now, the highest priority first.</summary>
    internal HTTPInterceptor[] SortInterceptors() => [.. ornInterceptorsValue.OrderByDescending(interceptor => interceptor.Priority())];
}
