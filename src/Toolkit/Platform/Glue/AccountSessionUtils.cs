/*
 * Sends a player's id and key to the SDK's account simulator, either to log in or to check them,
 * with the result going to the listener.
 */
using System;
using Brimhold.Engine;
using Brimhold.Sdk.Account;
using Brimhold.Sdk.Services;

namespace Plateform;

/// <summary>Lets testers see what a login server would say about a player's key.</summary>
[HiddenFromScripts]
public static class AccountSessionUtils
{
    public static void SetToken(string userId, string accessKey, AccountSimulatorService.SimulatorLoginResultDelegate? listener) =>
        Try(service => service.SimulatorLogin(userId, accessKey, listener));

    public static void CheckToken(string userId, string accessKey, AccountSimulatorService.SimulatorCheckResultDelegate? listener) =>
        Try(service => service.SimulatorCheck(userId, accessKey, listener));

    /// <summary>
    /// Making the service lies inside the try too, so a failure there is logged and doesn't reach
    /// the caller; this code doesn't tell the listener.
    /// </summary>
    private static void Try(Action<ORNGameAccountService> ask)
    {
        try
        {
            ask(new ORNGameAccountService(KungfuInstance.Get().Configuration));
        }
        catch (Exception e)
        {
            EngineLog.Exception(e, "asking about a player's key");
        }
    }
}
