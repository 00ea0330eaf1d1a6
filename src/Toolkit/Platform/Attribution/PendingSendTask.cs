using System.Collections.Generic;
using System.Globalization;
using System.Linq;
using Newtonsoft.Json;
using Newtonsoft.Json.Linq;

namespace Quillon;

/// <param name="TimeStamp">When it was stored, in Unix seconds.</param>
internal sealed record PendingTask(string Name, long TimeStamp, Dictionary<string, string> Parameters);

/// <summary>What has to wait for the player's consent. It is kept over the program's end, and never logged: a device's token is in it.</summary>
internal static class PendingSendTask
{
    private const string TAG = "PendingSendTask", Key = "pending_tasks";

    public static void Store(string eventName, Dictionary<string, string>? paramsData)
    {
        var tasks = Read() ?? [];
        tasks.Add(new JObject
        {
            ["name"] = eventName,
            ["timestamp"] = DateTimeHelper.GetNowTimeStamp(),
            ["value"] = JObject.FromObject(paramsData ?? []),
        });
        LocalStorage.WriteString(Key, tasks.ToString(Formatting.None));
        UniformLogger.Info(TAG, $"Stored tasks: {tasks.Count}");
    }

    /// <summary>Takes them all out of the store. Of several with the same name and second the last one counts.</summary>
    /// <returns>the oldest first</returns>
    public static List<PendingTask> Restore()
    {
        if (Read() is not { } stored)
            return [];
        LocalStorage.DeleteKey(Key);
        Dictionary<(string, long), PendingTask> tasks = [];
        foreach (var entry in stored.OfType<JObject>())
        {
            var task = new PendingTask(Text(entry["name"]), long.TryParse(Text(entry["timestamp"]), CultureInfo.InvariantCulture, out var time) ? time : 0,
                (entry["value"] as JObject ?? []).Properties().ToDictionary(member => member.Name, member => Text(member.Value)));
            tasks[(task.Name, task.TimeStamp)] = task;
        }
        UniformLogger.Info(TAG, $"Restored tasks: {tasks.Count}");
        return [.. tasks.Values.OrderBy(task => task.TimeStamp)];
    }

    private static string Text(JToken? value) => value?.ToString() ?? "";

    /// <returns>null for none, and for a text that can't be read, which stays where it is</returns>
    private static JArray? Read()
    {
        try
        {
            return LocalStorage.ReadString(Key) is { Length: > 0 } text ? JArray.Parse(text) : null;
        }
        catch (JsonException)
        {
            UniformLogger.Info(TAG, "read pending task fail");
            return null;
        }
    }
}
