using System.Globalization;
using Brimhold.Engine;
using SdkStorage = ORN.Foundation.Helpers.LocalStorage;

namespace Quillon;

/// <summary>Settings of the attribution SDK. What older clients wrote under their own names is still read, until the new name has a value.</summary>
internal static class LocalStorage
{
    public static int ReadInt(string key) => SdkStorage.ReadInt(key);

    public static void WriteInt(string key, int value) => Preferences.SetInt(key, value);

    /// <returns>0 for a text that is no number</returns>
    public static long ReadLong(string key) =>
        long.TryParse(ReadString(key), NumberStyles.AllowLeadingSign, CultureInfo.InvariantCulture, out var value) ? value : 0;

    /// <summary>As text, because the settings know no long numbers.</summary>
    public static void WriteLong(string key, long value) => SdkStorage.WriteLong(key, value);

    /// <summary>A stored "no" counts, too.</summary>
    public static bool ReadBoolean(string key) => SdkStorage.ReadBoolean(key);

    public static void WriteBoolean(string key, bool value) => Preferences.SetInt(key, value ? 1 : 0);

    public static string ReadString(string key) => SdkStorage.ReadString(key);

    public static void WriteString(string key, string value) => Preferences.SetString(key, value);

    public static void DeleteKey(string key) => SdkStorage.DeleteKey(key);

    /// <summary>The name that older clients gave it.</summary>
    public static string ConversionKey(string key) => SdkStorage.ConversionKey(key);
}
