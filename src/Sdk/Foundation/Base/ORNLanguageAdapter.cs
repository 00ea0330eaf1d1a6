/*
 * Looks a language code up in one fixed table and returns the entry's locale or region code. Both
 * public methods go through Find and put English in place of a missing entry, so neither returns
 * null.
 */
using System.Linq;

namespace ORN.Core.Language;

/// <summary>
/// Wider than the table: nl has a locale here but no entry, so the code "nl" gives en. The numeric
/// values follow the order, so a name put in the middle shifts those after it.
/// </summary>
public enum ORNLocaleIdentifier
{
    af, ar, eu, be, bg, ca, cs, da, nl, en, et, fo, fi, fr, de, el, he, hu, IS, id, it, ja, ko, lv, lt, no, pl, pt, ro, ru, hr, sk, sl,
    es_ES, es_CO, sv, th, tr, uk, vi, zh_CN, zh_TW,
}

/// <summary>Leads from the SDK's language codes to locales, and to the region codes of the translation service. Unknown ones count as English.</summary>
public static class ORNLanguageAdapter
{
    private sealed record Entry(ORNLocaleIdentifier Locale, string Language, string Region);

    private static readonly Entry[] languages =
    [
        new(ORNLocaleIdentifier.ar, "ar", "ar"), new(ORNLocaleIdentifier.de, "de", "de"), new(ORNLocaleIdentifier.en, "en", "en"),
        new(ORNLocaleIdentifier.es_ES, "es", "es"), new(ORNLocaleIdentifier.es_CO, "es-co", "es"), new(ORNLocaleIdentifier.fr, "fr", "fr"),
        new(ORNLocaleIdentifier.id, "id", "id"), new(ORNLocaleIdentifier.it, "it", "it"), new(ORNLocaleIdentifier.ja, "ja", "ja"),
        new(ORNLocaleIdentifier.ko, "ko", "ko"), new(ORNLocaleIdentifier.pt, "pt", "pt"), new(ORNLocaleIdentifier.ru, "ru", "ru"),
        new(ORNLocaleIdentifier.th, "th", "th"), new(ORNLocaleIdentifier.tr, "tr", "tr"), new(ORNLocaleIdentifier.uk, "uk", "uk"),
        new(ORNLocaleIdentifier.vi, "vi", "vi"), new(ORNLocaleIdentifier.zh_CN, "zh-Hans", "zh-CN"), new(ORNLocaleIdentifier.zh_TW, "zh-Hant", "zh-TW"),
    ];

    public static ORNLocaleIdentifier GetLanguageLocaleIdentifier(string? languageCode) => Find(languageCode)?.Locale ?? ORNLocaleIdentifier.en;

    public static string GetLanguageRegionCode(string? languageCode) => Find(languageCode)?.Region ?? "en";

    /// <summary>
    /// Compares exactly, case included: "zh-Hant" gives zh-TW, but "zh-hant" finds nothing and ends
    /// as "en". Null matches no entry either.
    /// </summary>
    private static Entry? Find(string? languageCode) => languages.FirstOrDefault(entry => entry.Language == languageCode);
}
