using System;
using System.Collections.Generic;
using System.Linq;
using Brimhold.Engine;
using Brimhold.Framework.Util;

namespace Plateform;

/// <summary>Lists for testers: the game's editions, the SDK's packaged settings, the languages.</summary>
[HiddenFromScripts]
public static class DemoConfigUtils
{
    private static readonly string[] editions = ["EN", "CN", "TW", "ARB", "DE", "ES", "FR", "ID", "IT", "JP", "KR", "PT", "RU", "TH", "TR", "UA", "VN", "PL"];

    /// <summary>From an id to its label, such as <c>20410199020-EN</c>.</summary>
    public static Dictionary<string, string> GetGameIdMap() => GetAndroidGameIdMap();

    /// <inheritdoc cref="GetGameIdMap"/>
    public static Dictionary<string, string> GetAndroidGameIdMap() => Read("ANDROID", [.. editions, "Huawei-EN", "CN2"]);

    /// <inheritdoc cref="GetGameIdMap"/>
    public static Dictionary<string, string> GetIOSGameIdMap() => Read("IOS", editions);

    /// <inheritdoc cref="GetGameIdMap"/>
    public static Dictionary<string, string> GetWindowsGameIdMap() => Read("WINDOWS", editions);

    /// <summary>From a family of games to the resource with its settings.</summary>
    public static Dictionary<string, string> GetConfTomlMap() => Entries("DEMO_FAMILIES").ToDictionary(pair => pair.Key, pair => pair.Value);

    /// <summary>A heading, and the languages' codes below it.</summary>
    public static List<string> GetLanguageList() =>
    [
        "GameId", "en", "ar", "de", "es", "es-co", "fr", "id", "it", "ja", "ko", "pt", "ru", "th", "tr", "uk", "vi", "zh-Hans", "zh-Hant",
    ];

    private static Dictionary<string, string> Read(string system, string[] order)
    {
        var ids = Entries("DEMO_GAME_IDS_" + system).ToDictionary(pair => pair.Key, pair => pair.Value);
        return order.Where(ids.ContainsKey).ToDictionary(edition => ids[edition], edition => $"{ids[edition]}-{edition}");
    }

    /// <summary>Such as <c>EN=20410199020 CN=20411999020</c>.</summary>
    private static IEnumerable<KeyValuePair<string, string>> Entries(string setting) => ClientSettings.Get(setting)
        .Split(' ', StringSplitOptions.RemoveEmptyEntries).Select(entry => entry.Split('=', 2)).Where(parts => parts.Length == 2)
        .Select(parts => KeyValuePair.Create(parts[0], parts[1]));
}
