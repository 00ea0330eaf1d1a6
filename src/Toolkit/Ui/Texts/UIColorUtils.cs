/*
 * Copies the colour and gradient tables into static dictionaries keyed by name hash, which the
 * getters search with an enum member's number. Until the tables have been loaded and copied, each
 * lookup misses, logs a warning and returns its fallback. Entries added to a loaded table later
 * are found only after InitRuntimeData has run again.
 */
using System;
using System.Collections.Generic;
using Brimhold.Engine;

namespace Brimhold.Toolkit.Ui;

/// <summary>The interface's named colours and gradients, for scripts. A name that the tables don't have is logged and gives white.</summary>
public static class UIColorUtils
{
    private static readonly Dictionary<int, Color> colorDict = [];
    private static readonly Dictionary<int, string> colorStringDict = [];
    private static readonly Dictionary<int, Gradient> gradientDict = [];

    public static UIColorTable? UiColorConfig { get; private set; }

    public static UIGradientTable? UiGradientConfig { get; private set; }

    /// <summary>Reads both tables, which come with the program.</summary>
    public static void LoadGamePlayerConfig()
    {
        UiColorConfig = BuiltIn.Load<UIColorTable>("ui_color_config");
        UiGradientConfig = BuiltIn.Load<UIGradientTable>("ui_gradient_config");
        InitRuntimeData();
    }

    /// <summary>Takes over what the loaded tables hold now.</summary>
    public static void InitRuntimeData()
    {
        colorDict.Clear();
        // A table that is null counts as empty here, so its lookups end in the fallback.
        foreach (var entry in UiColorConfig?.entries ?? [])
        {
            // The cast gives the signed form that the enum members hold, such as -77784422 for
            // Def_DARKGRAY. Of two entries with the same name, the later one wins.
            var key = (int)NameHash.Of(entry.name);
            var colour = (Color32)entry.color;
            colorDict[key] = entry.color;
            // Alpha is left out, so colours that differ only in transparency give the same string.
            colorStringDict[key] = $"#{colour.r:X2}{colour.g:X2}{colour.b:X2}";
        }
        gradientDict.Clear();
        foreach (var entry in UiGradientConfig?.entries ?? [])
            gradientDict[(int)NameHash.Of(entry.name)] = entry.gradient;
    }

    public static Color GetDefColor(UIColorGenDef.UIColorConfigDef def) => Find(colorDict, def, "ui_color_config", Color.White);

    /// <returns>For example "#FF8800".</returns>
    public static string GetDefColorStr(UIColorGenDef.UIColorConfigDef def) => Find(colorStringDict, def, "ui_color_config", "#FFFFFF");

    public static Gradient GetDefGradient(UIGradientGenDef.UIGradientConfigDef def) =>
        Find(gradientDict, def, "ui_gradient_config", new Gradient());

    /// <summary>
    /// Taking Enum lets both enum types share this lookup; Convert.ToInt32 yields the member's
    /// number, which is the key.
    /// </summary>
    private static T Find<T>(Dictionary<int, T> values, Enum def, string table, T missing)
    {
        if (values.TryGetValue(Convert.ToInt32(def), out var value))
            return value;
        EngineLog.Warn($"{table} 中 不存在 {def}");
        return missing;
    }
}
