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
        try
        {
            return JsonSerializer.Deserialize<Dictionary<string, string>>(File.ReadAllBytes(path)) ?? [];
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException or JsonException)
        {
            EngineLog.Error($"The settings in {path} can't be read: {e.Message}");
            return [];
        }
    }
}
