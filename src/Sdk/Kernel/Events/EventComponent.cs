using System;
using System.Globalization;
using Newtonsoft.Json.Linq;
using ORN.Base.Foundation.Extensions;
using ORN.Core.Components.VO;
using ORN.Core.Error;
using ORN.Foundation.Helpers;
using ORN.Foundation.Log;
using ORN.Foundation.Wrappers.Helpers;

namespace ORN.Core.Components;

/// <summary>Takes events for the publisher's statistics.</summary>
public interface IEventCollectionCompatProxy
{
    /// <param name="level">From 1 to 9, the most important ones last.</param>
    /// <param name="eventValue">A JSON object.</param>
    /// <returns>whether the event was taken</returns>
    bool SendEvent(string eventName, int level, string eventValue);

    /// <inheritdoc cref="SendEvent(string, int, string)"/>
    bool SendEvent(string eventName, int level, JObject eventValue) => SendEvent(eventName, level, eventValue.ToSimpleString());
}

/// <summary>
/// Reports what happens in the SDK: one operation for each event, with the names that the statistics know. Reporting never breaks its
/// caller, and what nobody collects is dropped.
/// </summary>
public partial class EventComponent : IComponent
{
    private const string TAG = "EventComponent";
    private const string HasSentInstall = "orn.sdk.has.send.init.install.event", PanelVersion = "orn.sdk.ec.ui.game.version.prefab.prefix.";
    private const int Basic = 2, Important = 4, Crucial = 7, Most = 9;

    private IEventCollectionCompatProxy? eventCollectionCompatProxy;

    public void OnInit(ComponentManager manager, ComponentInitializationParameters parameters) =>
        eventCollectionCompatProxy = parameters.EventCollectionCompatProxy;

    /// <inheritdoc cref="IEventCollectionCompatProxy.SendEvent(string, int, string)"/>
    public bool LogEvent(string name, string value, int level) => eventCollectionCompatProxy?.SendEvent(name, level, value) ?? false;

    /// <inheritdoc cref="IEventCollectionCompatProxy.SendEvent(string, int, string)"/>
    public bool LogEvent(string name, JObject value, int level) => eventCollectionCompatProxy?.SendEvent(name, level, value) ?? false;

    /// <summary>Reports a failure of one of the SDK's functions; success is none.</summary>
    public static void LogError(ORNError error)
    {
        if (error.IsOccurred() && ComponentManager.SharedInstance.IsInited())
            ComponentManager.EventCmpt().LogFunctionFailedEvent(error);
    }

    public void LogSDKLogs(string logName, string logText) => Send("sdk.logs", Crucial, new() { ["log_name"] = logName, ["log_logs"] = logText });

    public void SDKAPIFailedEvent(IAPIFailedEvent failure)
    {
        failure.SensitiveData();
        var value = failure.ToJson();
        UniformLogger.Debug(TAG, "SDKAPIFailedEvent:" + value.ToSimpleString());
        Send("sdk.api.failed", Crucial, value);
    }

    public void LogWindowsWebViewOpenFail(string url, string? msg, string pluginName)
    {
        var failure = new APIFailedEvent();
        failure.SetURL(url);
        failure.SetMsg(LogMask.Value("msg", msg));
        failure.SetHTTPCode("WindowsWebview_" + pluginName);
        SDKAPIFailedEvent(failure);
    }

    /// <summary>Once for each installation, as soon as somebody takes it.</summary>
    public void LogInitInstall()
    {
        if (!LocalStorage.ReadBoolean(HasSentInstall) && Send("sdk.init.install", Most, []))
            LocalStorage.WriteBoolean(HasSentInstall, true);
    }

    /// <summary>Once for each panel and version of the game, as soon as somebody takes it.</summary>
    public void LogUIPrefabs(string name, string remark, int type)
    {
        var version = AppInfoHelper.GetAppVersionName();
        if (LocalStorage.ReadString(PanelVersion + name) == version)
            return;
        if (Send("sdk.ui.operation", Crucial, new() { ["ui_name"] = name, ["remark"] = remark, ["type"] = type.ToString(CultureInfo.InvariantCulture) }))
            LocalStorage.WriteString(PanelVersion + name, version);
    }

    public void LogFunctionFailedEvent(ORNError error) => Send("sdk.function.failed", Crucial, new()
    {
        ["code"] = error.GetCode(),
        ["msg"] = error.GetMessage(),
        ["readable_unique_code"] = error.GetReadableUniqueCode(),
        ["underlying_exception_msg"] = error.GetUnderlyingException().GetMessage(),
    });

    /// <param name="time">Milliseconds that the phone took to tell its advertising id.</param>
    public void LogOAIDTimeEvent(long time) => Send("sdk.oaid.elapsed_time", Important, new() { ["oaid_elapsed_time"] = time });

    /// <returns>whether the event was taken</returns>
    private bool Send(string name, int level, JObject value)
    {
        try
        {
            return LogEvent(name, value, level);
        }
        catch (Exception e)
        {
            UniformLogger.Warn(TAG, $"{name} can't be reported: {e.Message}", e);
            return false;
        }
    }

    private void SendLog(string logName, JObject text) => LogSDKLogs(logName, text.ToSimpleString());
}
