using System.Collections.Generic;
using ORN.Foundation.Log;

namespace ORN.Base.Foundation.UI.Framework;

/// <returns>whether the language's own font is for this text</returns>
public delegate bool OverridingFitter(string? lang, string uiElementName);

/// <summary>Gives languages a font of their own, for all texts or for those that a filter names.</summary>
public class DefaultFontInfoProvider : IORNFontInfoProvider
{
    private const string TAG = "DefaultFontInfoProvider";

    private readonly Dictionary<string, string?> fontMap = [];
    private readonly List<OverridingFitter?> filters = [];

    /// <param name="language">Empty for all languages without a font of their own.</param>
    /// <param name="fontPath">Empty takes the language's font away.</param>
    public DefaultFontInfoProvider SetOverridingFont(string language, string? fontPath)
    {
        if (!string.IsNullOrEmpty(fontPath) || !fontMap.Remove(language))
            fontMap[language] = fontPath;
        return this;
    }

    public DefaultFontInfoProvider AddOverridingFilter(OverridingFitter? filter)
    {
        filters.Add(filter);
        return this;
    }

    public string? GetFontPath(string? lang, string uiElementName, string uiModuleType)
    {
        if (filters.Count == 0 || filters.Exists(filter => filter != null && filter(lang, uiElementName)))
        {
            UniformLogger.Debug(TAG, "Using filtered font");
            if (lang != null && fontMap.TryGetValue(lang, out var own))
            {
                UniformLogger.Debug(TAG, "Using filtered font1");
                return own;
            }
        }
        if (!fontMap.TryGetValue("", out var common))
            return null;
        UniformLogger.Debug(TAG, "Using default overriding font");
        return common;
    }
}
