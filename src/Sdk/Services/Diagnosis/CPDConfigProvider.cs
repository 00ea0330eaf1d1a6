using System;
using Newtonsoft.Json.Linq;
using ORN.Base.Foundation.ORNObject;
using ORN.Bridge.Common;
using ORN.Bridge.Foundation.Extension;

namespace ORN.Modules.ClientPerformanceDiagnosis;

/// <summary>Follows the application configuration, for as long as the program runs. Main thread only.</summary>
public sealed class CPDConfigProvider
{
    private const string TAG = "CPD.Config";

    private static CPDConfigProvider? instance;

    private CPDConfigProvider() => ORNBridge.ExecuteCommonBridge("ornsdk://notifiy/appconf_loaded", new JObject { ["action"] = "add" }, OnAppConfLoaded);

    /// <summary>After each load, also when nothing in it could be read.</summary>
    public event Action? Configured;

    public static CPDConfigProvider Instance => instance ??= new CPDConfigProvider();

    /// <summary>The same record all the time.</summary>
    public CPDConfig Config { get; } = new();

    private void OnAppConfLoaded(object? result)
    {
        ORNBridgeLog.Info(TAG, "OnAppconfLoaded");
        if (result is not string text)
            return;
        try
        {
            if (JsonText.ParseObject(text)["_"] is not { Type: not JTokenType.Null } meta)
            {
                ORNBridgeLog.Debug(TAG, "No META config in AppConf.");
                return;
            }
            // Without the blanks that may have slipped into a host's name.
            var cpd = ((JObject)meta)["cpd"] is { } found ? ((JObject)found).ToSimpleString() : null;
            if (string.IsNullOrEmpty(cpd))
                ORNBridgeLog.Debug(TAG, "No CPD configuration in META config.");
            else
                ORNBridgeLog.Info(TAG, "CPD config: " + cpd);
            Config.Parse(cpd);
            ORNBridgeLog.Debug(TAG, "CPD configured with AppConf.");
        }
        catch (Exception e)
        {
            // Not the text itself: it holds keys.
            ORNBridgeLog.Warn(TAG, $"CPD Meta config error in {text.Length} characters", e);
        }
        TellConfigured();
    }

    /// <summary>One handler that fails doesn't keep it from the others.</summary>
    private void TellConfigured()
    {
        foreach (var handler in Configured?.GetInvocationList() ?? [])
        {
            try
            {
                ((Action)handler)();
            }
            catch (Exception e)
            {
                ORNBridgeLog.Exception(TAG, "Configured", e);
            }
        }
    }
}
