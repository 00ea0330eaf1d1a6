using Brimhold.Engine;
using ORN.Core.Configuration;
using ORN.Core.Error;

namespace Brimhold.Sdk.Services;

/// <summary>Lets developers play without real accounts at other platforms.</summary>
public class ORNModuleMocker(GameObject? panelObject) : FutureModule
{
    internal GameObject? PanelObject { get; } = panelObject;

    public ORNVirtualPlatformAccountShower GetVirtualPlatformAccountShower() => new();
}

/// <param name="token">null when no account was chosen</param>
public delegate void GetVirtualPlatformTokenResultDelegate(ORNError error, string? token);

/// <summary>There are no test accounts yet, which callers hear at once.</summary>
public class ORNVirtualPlatformAccountShower
{
    public void GetVirtualPlatformToken(string mockType, GetVirtualPlatformTokenResultDelegate? resultDelegate) =>
        resultDelegate?.Invoke(ORNError.Error("no_accounts"), null);
}

public enum TokenInValidType
{
    Expire = 0,
    Kick = 1,
    Banned = 2,
    Unknow = 3,
}

public delegate void SimulatorResultDelegate(TokenInValidType tokenInValidType);

/// <summary>Nobody plays the login server yet, which callers hear at once.</summary>
public class ORNGameAccountService(ORNConfiguration configuration)
{
    internal ORNConfiguration Configuration { get; } = configuration;

    public void SimulatorLogin(string userId, string accessKey, SimulatorResultDelegate? callback) => callback?.Invoke(TokenInValidType.Unknow);
    public void SimulatorCheck(string userId, string accessKey, SimulatorResultDelegate? callback) => callback?.Invoke(TokenInValidType.Unknow);
}
