using System.Collections.Generic;
using ORN.Base.Foundation.Scheduler;
using ORN.Foundation.Net.HTTP.Request;

namespace ORN.Foundation.Net.HTTP;

/// <summary>
/// Sends the SDK's requests. Interceptors change and sign them, a failed one is sent once again when it allows that, and every one
/// ends with exactly one call of its callback. Main thread only.
/// </summary>
public class HTTPClient(ITaskManager taskManager) : IHTTPClient
{
    /// <summary>The highest priority first.</summary>
    private readonly List<HTTPInterceptor> ornInterceptorsValue = [];

    public virtual IHTTPCall Request(IHTTPRequest httpRequest) => new HTTPCall(this, httpRequest);

    public virtual void AddHTTPInterceptor(HTTPInterceptor? interceptor)
    {
        if (interceptor == null)
            return;
        var place = ornInterceptorsValue.Count;
        while (place > 0 && ornInterceptorsValue[place - 1].Priority() < interceptor.Priority())
            place--;
        ornInterceptorsValue.Insert(place, interceptor);
    }

    internal ITaskManager TaskManager => taskManager;

    /// <summary>Those of now, in the order in which they are asked.</summary>
    internal HTTPInterceptor[] GetInterceptors() => [.. ornInterceptorsValue];
}
