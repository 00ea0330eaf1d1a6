using System.Collections.Generic;
using System.Globalization;
using System.Text;
using Brimhold.Engine;

namespace Quillon;

/// <summary>Where the clients of the phone's trackers write what they are told. A desktop has none of these services.</summary>
internal static class TrackerLog
{
    public static void Write(string service, string what) => EngineLog.Write($"{service}: {what}");

    /// <summary>Such as <c>AppsFlyer: join_group group_id=5</c>.</summary>
    public static void Write(string service, string eventName, IEnumerable<KeyValuePair<string, object?>> parameters)
    {
        var line = new StringBuilder(eventName);
        foreach (var (name, value) in parameters)
            line.Append(' ').Append(name).Append('=').Append(TextOf(value));
        Write(service, line.ToString());
    }

    /// <returns>an empty text for null</returns>
    public static string TextOf(object? value) => System.Convert.ToString(value, CultureInfo.InvariantCulture) ?? "";
}
