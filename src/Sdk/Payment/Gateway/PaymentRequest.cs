using System.Collections.Generic;
using ORN.Core.Components;
using ORN.Core.Components.Service;
using ORN.Core.Components.Service.Refactor;
using ORN.Core.Components.Service.Refactor.Interceptor;

namespace Brimhold.Sdk.Payment;

/// <summary>What all requests to the payment services have in common.</summary>
internal static class PaymentRequest
{
    /// <param name="retries">How often it may be sent again after a failure.</param>
    public static ILinkServiceBuilder Build(string method, string path, Dictionary<string, string?> query, Dictionary<string, string?>? body = null, int retries = 0) =>
        ComponentManager.ServiceCmpt().CreateServiceBuilder(ServiceModuleType.Payment, retries).SetMethod(method).SetPath(path).SetQuery(query).SetBody(body ?? []);

    /// <summary>Tells which device asks.</summary>
    public static ILinkServiceBuilder WithDevice(this ILinkServiceBuilder builder)
    {
        var data = ComponentManager.DataCenterCmpt();
        return builder.AddInterceptor(new DeviceInfoHeaderInterceptor(data.GetUDID(), data.GetUIID()));
    }

    /// <summary>Asks only for what has changed since the last time.</summary>
    public static ILinkServiceBuilder WithCache(this ILinkServiceBuilder builder) =>
        builder.SetHeader(new() { [TextContentCacheInterceptor.Marker] = "true" }).AddInterceptor(new TextContentCacheInterceptor());
}
