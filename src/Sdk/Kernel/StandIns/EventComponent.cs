using Newtonsoft.Json.Linq;

namespace ORN.Core.Components;

/// <summary>Nobody collects events yet.</summary>
public class EventComponent
{
    /// <returns>whether the event was taken</returns>
    public bool LogEvent(string name, JObject value, int level) => false;

    /// <param name="time">Milliseconds that the phone took to tell its advertising id.</param>
    public void LogOAIDTimeEvent(long time)
    {
    }

    public void LogWindowsWebViewOpen(string url)
    {
    }

    public void LogWindowsWebViewOpenFail(string url, string msg, string pluginName)
    {
    }
}
