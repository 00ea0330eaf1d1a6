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
}
