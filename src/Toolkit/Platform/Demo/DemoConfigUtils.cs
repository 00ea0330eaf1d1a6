using System;
using System.Collections.Generic;
using System.Linq;
using Brimhold.Engine;
using Brimhold.Framework.Util;

namespace Plateform;

/// <summary>Lists for testers: the game's editions, the SDK's packaged settings, the languages. Nothing here calls it.</summary>
[HiddenFromScripts]
public static class DemoConfigUtils
{
    /// <summary>From an id to its label, such as <c>20410199020-EN</c>.</summary>
    public static Dictionary<string, string> GetGameIdMap() => GetAndroidGameIdMap();

    /// <inheritdoc cref="GetGameIdMap"/>
    public static Dictionary<string, string> GetAndroidGameIdMap() => Read("ANDROID");

    /// <inheritdoc cref="GetGameIdMap"/>
    public static Dictionary<string, string> GetIOSGameIdMap() => Read("IOS");

    /// <inheritdoc cref="GetGameIdMap"/>
    public static Dictionary<string, string> GetWindowsGameIdMap() => Read("WINDOWS");

    /// <summary>From a family of games to the resource with its settings.</summary>
    public static Dictionary<string, string> GetConfTomlMap() =>
        Words("DEMO_FAMILIES").Select(entry => entry.Split('=')).ToDictionary(parts => parts[0], parts => parts[1]);

    /// <summary>A heading, and the languages' codes below it.</summary>
    public static List<string> GetLanguageList() =>
    [
        "GameId", "en", "ar", "de", "es", "es-co", "fr", "id", "it", "ja", "ko", "pt", "ru", "th", "tr", "uk", "vi", "zh-Hans", "zh-Hant",
    ];

    private static Dictionary<string, string> Read(string system) => Words("DEMO_GAME_IDS_" + system).ToDictionary(label => label.Split('-')[0]);

    private static string[] Words(string setting) => ClientSettings.Get(setting).Split(' ', StringSplitOptions.RemoveEmptyEntries);
}
