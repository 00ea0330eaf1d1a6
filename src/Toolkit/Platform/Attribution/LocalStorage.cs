using System;
using System.Globalization;
using Brimhold.Engine;

namespace Quillon;

/// <summary>Settings of the attribution SDK. What older clients wrote under their own names is still read, until the new name has a value.</summary>
internal static class LocalStorage
{
    public static int ReadInt(string key) => Preferences.GetInt(key) is var value and not 0 ? value : Preferences.GetInt(ConversionKey(key));

    public static void WriteInt(string key, int value) => Preferences.SetInt(key, value);

    /// <returns>0 for a text that is no number</returns>
    public static long ReadLong(string key) =>
        long.TryParse(ReadString(key), NumberStyles.AllowLeadingSign, CultureInfo.InvariantCulture, out var value) ? value : 0;

    /// <summary>As text, because the settings know no long numbers.</summary>
    public static void WriteLong(string key, long value) => Preferences.SetString(key, value.ToString(CultureInfo.InvariantCulture));

    /// <summary>A stored "no" counts, too.</summary>
    public static bool ReadBoolean(string key) => Preferences.GetInt(key, -1) is var value and not -1 ? value != 0 : Preferences.GetInt(ConversionKey(key)) != 0;

    public static void WriteBoolean(string key, bool value) => Preferences.SetInt(key, value ? 1 : 0);

    public static string ReadString(string key) => Preferences.GetString(key) is { Length: > 0 } value ? value : Preferences.GetString(ConversionKey(key));

    public static void WriteString(string key, string value) => Preferences.SetString(key, value);

    public static void DeleteKey(string key)
    {
        Preferences.Delete(key);
        Preferences.Delete(ConversionKey(key));
    }

    /// <summary>The name that older clients gave it.</summary>
    public static string ConversionKey(string key) => key.Replace("orn", "zev", StringComparison.Ordinal);
}
