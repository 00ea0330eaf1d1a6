using Brimhold.Sdk.Account;
using ORN.Core.Configuration;

namespace Brimhold.Sdk.Services;

/// <summary>The publisher's test accounts, and its stand-in for the game's login server, as the game reaches them.</summary>
public class ORNGameAccountService(ORNConfiguration configuration)
{
    public ORNConfiguration Configuration { get; } = configuration;

    public void SimulatorLogin(string userId, string accessToken, AccountSimulatorService.SimulatorLoginResultDelegate? resultDelegate) =>
        new AccountSimulatorService().Login(userId, accessToken, resultDelegate);

    public void SimulatorCheck(string userId, string accessToken, AccountSimulatorService.SimulatorCheckResultDelegate? resultDelegate) =>
        new AccountSimulatorService().Check(userId, accessToken, resultDelegate);

    public void GetVirtualPlatformAccounts(string mockType, AccountSimulatorService.GetVirtualPlatformAccountsResultDelegate? resultDelegate) =>
        new AccountSimulatorService().GetVirtualPlatformAccounts(mockType, resultDelegate);

    public void GetVirtualPlatformToken(string mockType, string platformUID, AccountSimulatorService.GetVirtualPlatformTokenResultDelegate? resultDelegate) =>
        new AccountSimulatorService().GetVirtualPlatformToken(mockType, platformUID, resultDelegate);
}
