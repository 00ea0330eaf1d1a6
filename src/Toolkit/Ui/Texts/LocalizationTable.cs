using System;
using System.Collections.Generic;
using System.Globalization;
using System.Text.RegularExpressions;
using Brimhold.Engine;
using Brimhold.Toolkit.Resources;
using Quarn.Runtime;
using Quarn.Runtime.Util;

namespace Brimhold.Toolkit.Ui;

/// <summary>
/// The texts of the interface in the player's language, by number. Each line of the table is <c>number | text</c>; <c>[n]</c> in a text
/// stands for a line break.
/// </summary>
public static partial class LocalizationTable
{
    private const string prefabTextFile = "prefabTextConfig";

    private static Dictionary<int, string?>? _localizationTab;

    // The next game may have other texts, or another language.
    static LocalizationTable() => GameSession.Ended += static () => _localizationTab = null;

    /// <summary>Another table is in use.</summary>
    internal static UiEvent Reloaded { get; } = new();

    /// <summary>Reads the table anew, and all labels that show its texts change at once. Without a readable table the present one stays.</summary>
    public static void ReloadLocalizationTab()
    {
        var loader = ResourceLoader.Create();
        loader.LoadAsset(prefabTextFile, Use, ResourceLoadMethod.Sync);
        ResourceLoader.Destroy(loader);
    }

    /// <inheritdoc cref="ReloadLocalizationTab"/>
    public static void InitLocalizationText() => ReloadLocalizationTab();

    /// <returns>An empty text without a table, null for a number that isn't in it.</returns>
    public static string? GetLocalizationText(int id)
    {
        if (_localizationTab == null)
            ReloadLocalizationTab();
        if (_localizationTab == null)
            return "";
        if (!_localizationTab.TryGetValue(id, out var text) || text == null || !text.Contains("[n]", StringComparison.Ordinal))
            return text;
        // Kept, because labels ask again whenever they are measured and drawn.
        return _localizationTab[id] = text.Replace("[n]", "\n", StringComparison.Ordinal);
    }

    public static bool IsContainsChinese(string? text) => !string.IsNullOrEmpty(text) && Chinese().IsMatch(text);

    /// <summary>The same for a text in which characters may be written as <c>\u4E00</c> and the like.</summary>
    public static bool PlainText_IsContainsChinese(string? text)
    {
        if (string.IsNullOrEmpty(text))
            return false;
        try
        {
            return IsContainsChinese(Regex.Unescape(text));
        }
        catch (ArgumentException)
        {
            return IsContainsChinese(text); // a backslash that begins nothing
        }
    }

    [GeneratedRegex("[一-龻]")]
    private static partial Regex Chinese();

    private static void Use(EngineObject? asset)
    {
        if (asset is not TextAsset table)
            return;
        var entries = TableUtil.ReadContent<LocalizeText>(table.Text, static (entry, line) => entry.Read(line));
        if (entries.Count == 0)
            return;
        _localizationTab ??= new Dictionary<int, string?>(entries.Count);
        _localizationTab.Clear();
        _localizationTab.EnsureCapacity(entries.Count);
        foreach (var entry in entries)
            _localizationTab[entry.id] = entry.text;
        Reloaded.Raise();
    }

    /// <summary>One line of the table. A line without a text is number 0.</summary>
    public class LocalizeText
    {
        public int id;
        public string? text;

        public void Read(string line)
        {
            var cells = line.Split('|');
            if (cells.Length < 2)
                return;
            int.TryParse(cells[0].Trim(), NumberStyles.Integer, CultureInfo.InvariantCulture, out id);
            text = cells[1].Trim();
        }
    }
}
