/*
 * Lets the header delegates work as interceptors by merging their sets into each passing request.
 * One reads the ids and the family from the data centre every time, the other keeps the ids it was
 * built with.
 */
using ORN.Core.Components.Service.Request.API.Client;
using ORN.Foundation.Net.HTTP;
using ORN.Foundation.Net.HTTP.Request;

namespace ORN.Core.Components.Service.Refactor.Interceptor;

/// <summary>Tells services that take unsigned requests who asks.</summary>
public sealed class NormalDefaultHeadersInterceptor : HTTPInterceptor
{
    public void InterceptRequest(IHTTPRequest request)
    {
        // Until the SDK is initialised a request goes on without these headers, and the data
        // centre isn't touched.
        if (!ComponentManager.SharedInstance.IsInited())
            return;
        var data = ComponentManager.DataCenterCmpt();
        request.GetHeaders().AddHeaders(new DefaultRequestHeaders(data.GetUDID(), data.GetUIID(), data.Configuration.Family).GetHeader().GetHeaders());
    }
}

/// <inheritdoc cref="DeviceInfoHeaderDelegate"/>
public sealed class DeviceInfoHeaderInterceptor(string udid, string uiid) : HTTPInterceptor
{
    private readonly DeviceInfoHeaderDelegate device = new(udid, uiid);

    public void InterceptRequest(IHTTPRequest request) => request.GetHeaders().AddHeaders(device.GetHeader().GetHeaders());
}
