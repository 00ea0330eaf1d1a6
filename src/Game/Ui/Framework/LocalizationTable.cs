using System.Collections.Generic;
using System.Globalization;
using Brimhold.Engine;
using Brimhold.Game.Startup;
using Quarn.Runtime.Util;

namespace Brimhold.Game.Ui;

/// <summary>The texts of the interface in the player's language, by number.</summary>
public static class LocalizationTable
{
    private const string prefabTextFile = "prefabTextConfig";

    private static Dictionary<int, string?>? _localizationTab;

    /// <summary>Reads the table anew. Without a readable one the present table stays.</summary>
    public static void ReloadLocalizationTab()
    {
        var loader = ResourceLoader.Create();
        loader.LoadAsset(prefabTextFile, Use, ResourceLoadMethod.Sync);
        ResourceLoader.Destroy(loader);
    }

    /// <returns>An empty text without a table, null for a number that isn't in it.</returns>
    public static string? GetLocalizationText(int id)
    {
        if (_localizationTab == null)
            ReloadLocalizationTab();
        return _localizationTab == null ? "" : _localizationTab.GetValueOrDefault(id)?.Replace("[n]", "\n");
    }

    private static void Use(EngineObject? asset)
    {
        if (asset is not TextAsset table)
            return;
        var entries = TableUtil.ReadContent<Entry>(table.Text, (entry, line) => entry.Read(line));
        if (entries.Count == 0)
            return;
        _localizationTab ??= new Dictionary<int, string?>(entries.Count);
        _localizationTab.Clear();
        foreach (var entry in entries)
            _localizationTab[entry.Id] = entry.Text;
    }

    private sealed class Entry
    {
        public int Id { get; private set; }

        public string? Text { get; private set; }

        public void Read(string line)
        {
            var cells = line.Split('|');
            if (cells.Length < 2)
                return;
            Id = int.TryParse(cells[0].Trim(), NumberStyles.Integer, CultureInfo.InvariantCulture, out var id) ? id : 0;
            Text = cells[1].Trim();
        }
    }
}
