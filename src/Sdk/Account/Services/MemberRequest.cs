using System.Collections.Generic;
using ORN.Core.Components;
using ORN.Core.Components.Service;
using ORN.Core.Components.Service.Refactor;

namespace Brimhold.Sdk.Account;

/// <summary>What all requests to the member service have in common.</summary>
internal static class MemberRequest
{
    public static ILinkServiceBuilder Build(string method, string path) =>
        ComponentManager.ServiceCmpt().CreateServiceBuilder(ServiceModuleType.Account).SetMethod(method).SetPath(path);

    public static Dictionary<string, string?> Credentials(ORNThirdPartyAuthorizationProfile profile) =>
        new() { ["type"] = profile.GetPlatform().Name, ["platform_token"] = profile.ToJSON() };

    /// <summary>Each request has a prefix of its own, and counts the ways to fail in the same order.</summary>
    public static BaseErrorCodeAdaptor Errors(string prefix, int first = 1)
    {
        string Code(int number) => $"{prefix}{first + number:00}";
        return new BaseErrorCodeAdaptor(Code(0), Code(1), Code(1), Code(2), Code(4), Code(4), Code(3));
    }
}
