using System;

namespace Brimhold.Engine;

/// <summary>Languages by the names under which the client asks for them.</summary>
public enum SystemLanguage
{
    Unknown, English, Chinese, ChineseSimplified, ChineseTraditional, German, French, Russian, Spanish, Vietnamese, Thai, Japanese,
    Korean, Indonesian, Portuguese, Turkish, Italian, Arabic, Polish, Dutch, Swedish, Danish, Norwegian, Finnish, Czech, Slovak,
    Hungarian, Romanian, Bulgarian, Greek, Ukrainian, Hebrew, Hindi,
}

/// <summary>What a locale such as <c>zh_TW.UTF-8</c>, <c>zh-Hant-HK</c> or <c>de-AT</c> says.</summary>
internal readonly record struct Locale(SystemLanguage Language, string Region)
{
    public static Locale Parse(string? text)
    {
        var parts = (text ?? "").Split('.', '@')[0].Split('_', '-');
        var region = Array.Find(parts, p => p.Length == 2 && char.IsAsciiLetterUpper(p[0]) && char.IsAsciiLetterUpper(p[1])) ?? "";
        var language = parts[0].ToLowerInvariant() switch
        {
            "en" => SystemLanguage.English,
            "zh" when Array.IndexOf(parts, "Hant") > 0 => SystemLanguage.ChineseTraditional,
            "zh" when Array.IndexOf(parts, "Hans") > 0 => SystemLanguage.ChineseSimplified,
            "zh" when region is "TW" or "HK" or "MO" => SystemLanguage.ChineseTraditional,
            "zh" => SystemLanguage.ChineseSimplified,
            "de" => SystemLanguage.German,
            "fr" => SystemLanguage.French,
            "ru" => SystemLanguage.Russian,
            "es" => SystemLanguage.Spanish,
            "vi" => SystemLanguage.Vietnamese,
            "th" => SystemLanguage.Thai,
            "ja" => SystemLanguage.Japanese,
            "ko" => SystemLanguage.Korean,
            "id" or "in" => SystemLanguage.Indonesian,
            "pt" => SystemLanguage.Portuguese,
            "tr" => SystemLanguage.Turkish,
            "it" => SystemLanguage.Italian,
            "ar" => SystemLanguage.Arabic,
            "pl" => SystemLanguage.Polish,
            "nl" => SystemLanguage.Dutch,
            "sv" => SystemLanguage.Swedish,
            "da" => SystemLanguage.Danish,
            "nb" or "nn" or "no" => SystemLanguage.Norwegian,
            "fi" => SystemLanguage.Finnish,
            "cs" => SystemLanguage.Czech,
            "sk" => SystemLanguage.Slovak,
            "hu" => SystemLanguage.Hungarian,
            "ro" => SystemLanguage.Romanian,
            "bg" => SystemLanguage.Bulgarian,
            "el" => SystemLanguage.Greek,
            "uk" => SystemLanguage.Ukrainian,
            "he" or "iw" => SystemLanguage.Hebrew,
            "hi" => SystemLanguage.Hindi,
            "c" or "posix" => SystemLanguage.English,
            _ => SystemLanguage.Unknown,
        };
        return new(language, region);
    }
}
