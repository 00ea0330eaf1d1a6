using System;
using System.Collections.Generic;
using System.Globalization;
using System.Linq;
using Brimhold.Engine;
using Newtonsoft.Json.Linq;
using ORN.Base.Foundation.UI.Framework;
using ORN.Bridge.Common;
using ORN.Core;
using ORN.Core.Components;
using ORN.Core.Configuration;
using ORN.Foundation.Wrappers.Helpers;

namespace ORN.Debugger;

/// <param name="IsLong">Wants a line for itself.</param>
public readonly record struct DORNFact(string Key, string? Value, bool IsLong = false);

/// <summary>What a tester must tell about where he has met a fault. What isn't known yet is empty.</summary>
public static class DORNEnvironment
{
    private const string Engine = "Brimhold engine";

    /// <param name="forLog">The log has some names, one order and one time of its own, which its readers search for.</param>
    /// <returns>groups with their titles; those of the SDK's start only after it</returns>
    public static IEnumerable<(string Title, DORNFact[] Facts)> Describe(bool forLog = false)
    {
        yield return (forLog ? Engine : "Unify",
        [
            new(Engine, typeof(EngineHost).Assembly.GetName().Version?.ToString(3)),
            new("Debug", IsDebugBuild.ToString()),
            new("Platform", SystemInfo.OperatingSystem.Split(' ')[0]),
            new("Native AOT", "No"),
            new("ApplicationId", Application.Id),
            new("ApplicationVersion", Application.Version),
        ]);
        yield return ("System",
        [
            new(forLog ? "Operation System" : "OperationSystem", SystemInfo.OperatingSystem),
            new(forLog ? "Device Model" : "DeviceModel", DeviceInfoHelper.GetModel()),
            new("ADID", DeviceInfoHelper.GetAdId()),
            new("IDFA", DeviceInfoHelper.GetAdId()),
        ]);
        DORNFact[] versions =
        [
            new(forLog ? "ORN SDK" : "ORNSDK", ORNSDKContext.Version.GenerateProduct()),
            new(forLog ? "Operations SDK" : "OperationsSDK", GetOperationsVersion()),
        ];
        if (!ComponentManager.SharedInstance.IsInited())
        {
            yield return ("SDK Info", versions);
            yield break;
        }
        var configuration = ComponentManager.DataCenterCmpt().Configuration;
        yield return ("SDK Info", [.. versions, .. DescribeSession(configuration, forLog)]);
        DORNFact root = new("PrefabRootName", UIStackManager.Instance.GetObjectRoot()?.Name ?? "-");
        DORNFact mainland = new("IsMainlandChina", YesOrNo(configuration.InMainlandChina));
        yield return ("Init Config",
        [
            new("PaymentPlatform", configuration.PaymentServiceEnumeration.ToString()),
            new("StoreItemPageSize", configuration.IAPProductsLoadingPageSize.ToString(CultureInfo.InvariantCulture)),
            new("GuestLoginModel", configuration.GuestLoginModel.ToString()),
            new(forLog ? "AutoBindingGameCenter" : "BindingGameCenter", YesOrNo(configuration.EnableGameCenterBindingOnLoggedInAsGuest)),
            new("I18nResourcesPath", configuration.I18nResourcesPath),
            forLog ? mainland : root,
            forLog ? root : mainland,
        ]);
    }

#if DEBUG
    private static bool IsDebugBuild => true;
#else
    private static bool IsDebugBuild => false;
#endif

    private static string YesOrNo(bool value) => value ? "YES" : "NO";

    private static DORNFact[] DescribeSession(ORNConfiguration configuration, bool forLog)
    {
        var data = ComponentManager.DataCenterCmpt();
        return
        [
            new("GameId", configuration.GameId),
            new("GuestId", data.GetGuestID()),
            new("UDID", data.GetUDID(), IsLong: true),
            new("UserId", ComponentManager.SessionCmpt().GetLastLoginUserId()),
            new("ChartId", configuration.GameDelegate?.GetGameCharacter()?.GetCharName()),
            new("DeviceTime", DateTime.Now.ToString(forLog ? "yyyy-MM-dd HH:mm:ss" : "o", CultureInfo.InvariantCulture)),
            new("ServersTime", data.EasternStandardTime?.StringValue),
            new("APIGateway", configuration.Family?.System.APIGateway.Prefixes?.FirstOrDefault()),
            new("LifecycleId", ComponentManager.SharedInstance.LifeCycleId),
        ];
    }

    /// <summary>A module of its own, which answers only by a call.</summary>
    private static string GetOperationsVersion()
    {
        var version = "";
        ORNBridge.ExecuteCommonBridge("ornoperations://operations/version", null, answer => version = (string?)(answer as JObject)?["version"] ?? "");
        return version;
    }
}
