using System;
using System.Globalization;
using System.Text;
using Brimhold.Engine;
using ORN.Foundation.Log;

namespace ORN.Foundation.Helpers;

/// <summary>
/// The SDK's small values that outlive the program. Keys begin with "orn.sdk". A value that is missing or empty is also looked for
/// under the key's old form, which is never written and goes only with <see cref="DeleteKey"/>. Main thread only.
/// </summary>
public static class LocalStorage
{
    private const string TAG = "LocalStorage";

    private static string? concealKeyword;

    /// <summary>Doesn't look under the old form.</summary>
    public static bool HasKey(string key) => Preferences.Has(key);

    public static int ReadInt(string key) => Preferences.GetInt(key) is not 0 and var value ? value : Preferences.GetInt(ConversionKey(key));

    public static void WriteInt(string key, int value) => Preferences.SetInt(key, value);

    /// <exception cref="FormatException">The text there is no whole number.</exception>
    public static long ReadLong(string key) =>
        ReadString(key) is { Length: > 0 } text ? long.Parse(text, NumberStyles.AllowLeadingSign, CultureInfo.InvariantCulture) : 0;

    public static void WriteLong(string key, long value) => Preferences.SetString(key, value.ToString(CultureInfo.InvariantCulture));

    public static bool ReadBoolean(string key) =>
        (Preferences.GetInt(key, -1) is not -1 and var value ? value : Preferences.GetInt(ConversionKey(key))) != 0;

    public static void WriteBoolean(string key, bool value) => Preferences.SetInt(key, value ? 1 : 0);

    public static string ReadString(string key) =>
        Preferences.GetString(key) is { Length: > 0 } text ? text : Preferences.GetString(ConversionKey(key));

    public static void WriteString(string key, string? value)
    {
        if (!key.StartsWith("orn.sdk", StringComparison.Ordinal))
            UniformLogger.Error(TAG, "ERROR !!!!!! The key is not prefixed with 'orn.sdk' ! Write key:" + key);
        Preferences.SetString(key, value);
    }

    public static void DeleteKey(string key)
    {
        Preferences.Delete(key);
        Preferences.Delete(ConversionKey(key));
    }

    /// <summary>The form that the key had in old versions.</summary>
    public static string ConversionKey(string key) => key.Replace("orn", GetConcealKeyword(), StringComparison.Ordinal);

    public static string GetConcealKeyword() => concealKeyword ??= Encoding.UTF8.GetString(Convert.FromBase64String("emV2"));
}
