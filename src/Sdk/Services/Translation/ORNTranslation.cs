using System.Collections.Generic;

namespace ORN.Modules.Translation.VO;

public enum ORNTranslationType
{
    /// <summary>A list of texts.</summary>
    Normal = 0,

    /// <summary>Texts by names that the caller gave them.</summary>
    Name = 1,
}

public class ORNTranslationSource(string text)
{
    public string text = text;

    public virtual string GetText() => text;
}

public class ORNTranslationNamedSource(string name, string text) : ORNTranslationSource(text)
{
    public string name = name;

    public string GetName() => name;
}

/// <summary>One translated text.</summary>
public class ORNTranslation(string? text, string? language, string? p)
{
    public string? text = text;

    /// <summary>Into which it was translated.</summary>
    public string? language = language;

    /// <summary>What the service has added, as it came.</summary>
    public string? p = p;

    /// <summary>The one that the service found, if it said so.</summary>
    public string? sourceLanguage;
    public ORNTranslationSource? source;

    public string? GetText() => text;

    public void SetSourceInfo(string? sourceLanguage, ORNTranslationSource? source) => (this.sourceLanguage, this.source) = (sourceLanguage, source);
}

/// <summary>The answer to one request. Entries have the keys "t" (the text), "l" (the language it was in) and "p", each perhaps null.</summary>
public class ORNTranslationSet(ORNTranslationType type, string? sourceLanguage, List<ORNTranslationSource> translationSources, string? language)
{
    public ORNTranslationType type = type;
    public string? language = language;
    public string? sourceLanguage = sourceLanguage;
    public List<ORNTranslationSource> translationSources = translationSources;

    /// <summary>By the sources' names; null unless they have any.</summary>
    public Dictionary<string, Dictionary<string, string?>>? map;

    /// <summary>In the order of the sources; null for named ones.</summary>
    public List<Dictionary<string, string?>>? list;

    public void SetMap(Dictionary<string, Dictionary<string, string?>> map) => this.map = map;
    public void SetList(List<Dictionary<string, string?>> list) => this.list = list;

    /// <summary>Named texts are found in <see cref="map"/> alone.</summary>
    /// <returns>null when there is no such text</returns>
    public ORNTranslation? GetByIndex(int index)
    {
        if (list == null || index < 0 || index >= list.Count)
            return null;
        var entry = list[index];
        TrySetSourceLanguage(entry);
        var translation = new ORNTranslation(entry.GetValueOrDefault("t"), language, entry.GetValueOrDefault("p", ""));
        translation.SetSourceInfo(sourceLanguage, index < translationSources.Count ? translationSources[index] : null);
        return translation;
    }

    /// <summary>What the service has found in one text counts for those that are read later, too.</summary>
    public void TrySetSourceLanguage(Dictionary<string, string?> entry)
    {
        if (entry.GetValueOrDefault("l") is { Length: > 0 } found)
            sourceLanguage = found;
    }
}
