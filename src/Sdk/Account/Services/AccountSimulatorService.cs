using System;
using System.Collections.Generic;
using System.Linq;
using ORN.Base.Foundation.ORNObject;
using ORN.Core.Components;
using ORN.Core.Components.Service;
using ORN.Core.Components.Service.Refactor;
using ORN.Core.Components.Service.Refactor.Module;
using ORN.Core.Error;
using ORN.Foundation.Log;

namespace Brimhold.Sdk.Account;

/// <summary>
/// For test builds: the publisher plays the game's login server and hands out accounts of other platforms that nobody owns.
/// </summary>
public class AccountSimulatorService
{
    private const string TAG = "AccountSimulatorService", Simulator = "/client/login_server_simulator/";
    private const int InvalidKey = 910, Banned = 911;

    public delegate void SimulatorLoginResultDelegate(TokenInValidType tokenInValidType);

    public delegate void SimulatorCheckResultDelegate(TokenInValidType tokenInValidType);

    /// <param name="virtualAccounts">null after a failure</param>
    public delegate void GetVirtualPlatformAccountsResultDelegate(ORNError error, List<string>? virtualAccounts);

    /// <param name="token">null after a failure</param>
    public delegate void GetVirtualPlatformTokenResultDelegate(ORNError error, string? token);

    /// <summary>Why an access token isn't taken.</summary>
    public enum TokenInValidType
    {
        Expire = 0,
        Kick = 1,
        Banned = 2,

        /// <summary>Also for a good one.</summary>
        Unknow = 3,
    }

    public void Login(string userId, string accessToken, SimulatorLoginResultDelegate? completion) =>
        Judge("login", userId, accessToken, TokenInValidType.Expire, state => completion?.Invoke(state));

    public void Check(string userId, string accessToken, SimulatorCheckResultDelegate? completion) =>
        Judge("check", userId, accessToken, TokenInValidType.Kick, state => completion?.Invoke(state));

    public void GetVirtualPlatformAccounts(string mockType, GetVirtualPlatformAccountsResultDelegate? completion)
    {
        if (Build("GET", "virtual_platform_accounts") is not { } request)
        {
            completion?.Invoke(ORNError.Error("115211"), null);
            return;
        }
        request.SetQuery(new() { ["mock_type"] = mockType }).Build().Request(response =>
            new LinkResponseDataFormatListener<List<string>>(response, BaseErrorCodeAdaptor.Of("1152", 11)).Callback(
                (ORNJArray data) => [.. Enumerable.Range(0, data.Count).Select(i => data[i].ToObject<string>(null)!)],
                accounts => completion?.Invoke(ORNError.NoneError(), accounts), error => completion?.Invoke(error, null)));
    }

    public void GetVirtualPlatformToken(string mockType, string platformUID, GetVirtualPlatformTokenResultDelegate? completion)
    {
        if (Build("POST", "virtual_platform_token") is not { } request)
        {
            completion?.Invoke(ORNError.Error("115221"), null);
            return;
        }
        request.SetBody(new() { ["mock_type"] = mockType, ["platform_uid"] = platformUID }).Build().Request(response =>
            new LinkResponseDataFormatListener<string>(response, BaseErrorCodeAdaptor.Of("1152", 21)).Callback(
                (ORNJObject data) => data["virtual_token"].ToObject<string>(null) ?? throw new FormatException("There is no token"),
                token => completion?.Invoke(ORNError.NoneError(), token), error => completion?.Invoke(error, null), null));
    }

    public APIBaseClientHeadersBuilder GetHeadersBuilder()
    {
        var device = ComponentManager.DataCenterCmpt();
        return new ORNSignHeadersBuilder(device.Configuration.GameId, device.Configuration.SecretKey, "2.7", device.GetUDID(), device.GetUIID());
    }

    /// <param name="invalid">What an invalid access token means here.</param>
    private void Judge(string operation, string userId, string accessToken, TokenInValidType invalid, Action<TokenInValidType> completion)
    {
        if (Build("POST", operation) is not { } request)
        {
            completion(TokenInValidType.Unknow);
            return;
        }
        request.SetBody(new() { ["user_id"] = userId, ["access_token"] = accessToken }).Build().Request(response =>
            new LinkResponseListener(response, BaseErrorCodeAdaptor.Of("1152", 11)).Callback(
                () => completion(TokenInValidType.Unknow), _ => completion(TokenInValidType.Unknow), (_, errorCode, _) => completion(errorCode switch
                {
                    Banned => TokenInValidType.Banned,
                    InvalidKey => invalid,
                    _ => TokenInValidType.Unknow,
                })));
    }

    /// <returns>null while no address of the member service is known</returns>
    private ILinkServiceBuilder? Build(string method, string operation)
    {
        var addresses = ServiceURLBuilderManager.SharedInstance().GetServiceUrlBuilder(RuleType.UMS, Simulator + operation).Build();
        if (addresses.Count == 0)
        {
            UniformLogger.Error(TAG, "urlList is empty");
            return null;
        }
        return ComponentManager.ServiceCmpt().CreateServiceBuilder(ServiceModuleType.AccountSimulator, addresses[0])
            .SetMethod(method).AddInterceptor(new APIBaseClientHeadersInterceptor(GetHeadersBuilder));
    }
}
