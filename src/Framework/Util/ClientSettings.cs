using System;
using System.Collections.Generic;
using System.IO;
using System.Text.Json;
using Brimhold.Engine;

namespace Brimhold.Framework.Util;

/// <summary>The values of the file settings.json beside the program. They can be changed there without building it anew.</summary>
internal static class ClientSettings
{
    private static readonly string path = Folders.ApplicationData + "/settings.json";
    private static readonly Dictionary<string, string> values = Load();

    /// <returns>The empty text, and a line in the log, when the setting is missing.</returns>
    public static string Get(string name)
    {
        if (values.TryGetValue(name, out var value))
            return value;
        EngineLog.Error($"The setting {name} is missing in {path}");
        return "";
    }

    private static Dictionary<string, string> Load()
    {
        var found = new Dictionary<string, string>();
        try
        {
            // Read by hand, since the start waits for it: the serializer would first look at the types.
            using var document = JsonDocument.Parse(File.ReadAllBytes(path));
            foreach (var setting in document.RootElement.EnumerateObject())
                found[setting.Name] = setting.Value.GetString() ?? "";
            return found;
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException or JsonException or InvalidOperationException)
        {
            EngineLog.Error($"The settings in {path} can't be read: {e.Message}");
            return [];
        }
    }
}
