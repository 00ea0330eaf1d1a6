using System.Collections.Generic;
using Brimhold.Engine;
using Brimhold.Sdk.Panels;
using ORN.Base.Foundation.ORNObject;
using ORN.Base.Foundation.UI.Framework;
using ORN.Foundation.Log;

namespace ORN.Modules.I18N.Extended;

/// <summary>Reads the packaged texts. Their language is told by the fifth and sixth characters of the game's id.</summary>
public sealed class ORNI18NHelper
{
    private const string TAG = "ORNI18NHelper", English = "en";
    private const string YellowG = "ORNSDK/i18n_YellowG", SlateGrey = "ORNSDK/i18n_SlateGrey", Plain = "ORNSDK/i18n";

    private static readonly Dictionary<string, string> gameIdToLanguageCodeMap = new()
    {
        ["01"] = English,
        ["02"] = "zh-Hant",
        ["05"] = "de",
        ["06"] = "fr",
        ["07"] = "ru",
        ["08"] = "ja",
        ["09"] = "es",
        ["10"] = "th",
        ["11"] = "id",
        ["12"] = "it",
        ["13"] = "ko",
        ["15"] = "vi",
        ["16"] = "tr",
        ["18"] = "ar",
        ["19"] = "zh-Hans",
        ["22"] = "pt",
        ["24"] = "uk",
        ["38"] = "es-co",
        ["39"] = "vi",
    };

    private readonly Dictionary<string, string> extendedText = [];
    private readonly Dictionary<string, ORNJObject> languageCodeToLocalStringMap = [];
    private string resourcesPath = "";

    public void SetResourcesPath(string path)
    {
        UniformLogger.Debug(TAG, " SetResourcesPath : " + path);
        if (resourcesPath != path)
            ClearCache();
        resourcesPath = path;
    }

    public void SetString(string key, string value) => extendedText[key] = value;

    /// <returns>empty for an id that is too short to have one</returns>
    public string GetFlagFromGameId(string gameId) => gameId.Length >= 6 ? gameId[4..6] : "";

    public string GetLanguageCodeWithGameIdPart(string gameIdPart) => gameIdToLanguageCodeMap.GetValueOrDefault(gameIdPart, English);

    public string GetLanguageCode(string gameId) => GetLanguageCodeWithGameIdPart(GetFlagFromGameId(gameId));

    /// <returns>the English text for one that the language lacks; null when that is missing, too, and empty text when there are no texts at all</returns>
    public string? GetString(string gameId, string key)
    {
        if (extendedText.TryGetValue(key, out var text))
        {
            UniformLogger.Debug(TAG, "GetString extendedText - " + key);
            return text;
        }
        if (GetLocalStringsByGameId(gameId) is not { } texts)
            return "";
        return texts.GetValue<string>(key, null) ?? GetLocalStringsByLanguageCode(English)?.GetValue<string>(key, null);
    }

    public ORNJObject? GetLocalStringsByGameId(string gameId) => GetLocalStringsByLanguageCode(GetLanguageCode(gameId));

    /// <returns>the English ones for a language without any; null when they are missing, too</returns>
    public ORNJObject? GetLocalStringsByLanguageCode(string languageCode)
    {
        if (languageCodeToLocalStringMap.TryGetValue(languageCode, out var known))
            return known;
        var file = BuiltIn.Load<TextAsset>(GetResourceFileName(languageCode));
        if (!file)
        {
            UniformLogger.Warn(TAG, languageCode + " file not found, use default file:en");
            file = BuiltIn.Load<TextAsset>(GetResourceFileName(English));
        }
        if (!file)
        {
            UniformLogger.Error(TAG, "error : en file not found");
            return null;
        }
        return languageCodeToLocalStringMap[languageCode] = ORNJObjectSafe.Parse(file.Text);
    }

    public string GetResourceFileName(string languageCode) => FileIn(GetI18NResourcesPath(), languageCode);

    /// <summary>Chosen once, unless the game names it.</summary>
    public string GetI18NResourcesPath() => resourcesPath.Length > 0 ? resourcesPath : resourcesPath = ChoosePath();

    public void ClearCache() => languageCodeToLocalStringMap.Clear();

    private static string FileIn(string path, string languageCode) => $"{path}/{languageCode}/strings";

    private static string ChoosePath()
    {
        if (ORNUIModuleManager.Instance.GetThemeProvider() is { } theme)
            return theme.GetThemeStyle() == ORNThemeStyle.YellowG ? YellowG : SlateGrey;
        if (BuiltIn.Load<TextAsset>(FileIn(YellowG, English)))
            return YellowG;
        return BuiltIn.Load<TextAsset>(FileIn(SlateGrey, English)) ? SlateGrey : Plain;
    }
}
