using System.Collections.Generic;
using Brimhold.Engine;
using Newtonsoft.Json;
using Newtonsoft.Json.Linq;

namespace Plateform;

/// <summary>The few texts of the game's own platform code.</summary>
public static class Localization
{
    public const string PATH = "Localization/CN-zh";

    private static readonly Dictionary<string, string> sText = [];
    private static JObject? sLocalization;

    /// <summary>Once, before the first text is wanted.</summary>
    public static void Init()
    {
        if (BuiltIn.Load<TextAsset>(PATH) is not { } resource)
        {
            EngineLog.Error($"{PATH} Not Found.");
            return;
        }
        try
        {
            sLocalization = JObject.Parse(resource.Text);
        }
        catch (JsonException e)
        {
            EngineLog.Exception(e, "reading " + PATH);
            return;
        }
        sText.Clear();
        foreach (var (key, value) in sLocalization["texts"] as JObject ?? [])
            sText[key] = value?.ToString() ?? "";
    }

    public static string GetText(string key)
    {
        if (sText.TryGetValue(key, out var text))
            return text;
        EngineLog.Write($"unknow key:{key} in {PATH}");
        return $"UnKnow Text Key:{key}";
    }
}
