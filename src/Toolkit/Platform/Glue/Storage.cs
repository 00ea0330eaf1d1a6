using System.Globalization;
using Brimhold.Engine;

namespace Plateform;

/// <summary>Settings of the game's platform code. What was never written reads as nothing.</summary>
public static class LocalStorage
{
    public static int ReadInt(string key) => Preferences.GetInt(key);
    public static void WriteInt(string key, int value) => Preferences.SetInt(key, value);

    public static long ReadLong(string key) =>
        long.TryParse(Preferences.GetString(key), NumberStyles.AllowLeadingSign, CultureInfo.InvariantCulture, out var value) ? value : 0;

    /// <summary>As text, because the settings know no long numbers.</summary>
    public static void WriteLong(string key, long value) => Preferences.SetString(key, value.ToString(CultureInfo.InvariantCulture));

    public static bool ReadBoolean(string key) => Preferences.GetInt(key) != 0;
    public static void WriteBoolean(string key, bool value) => Preferences.SetInt(key, value ? 1 : 0);
    public static string ReadString(string key) => Preferences.GetString(key);
    public static void WriteString(string key, string? value) => Preferences.SetString(key, value);
}

/// <summary>Texts that are on the disk as soon as they are saved.</summary>
public static class PersistentUtil
{
    public static void Save(string key, string? value)
    {
        Preferences.SetString(key, value);
        Preferences.Save();
    }

    /// <returns>empty for a missing key; the default only when the store gives nothing at all</returns>
    public static string Read(string key, string defaultText) => Preferences.GetString(key) ?? defaultText;
}
