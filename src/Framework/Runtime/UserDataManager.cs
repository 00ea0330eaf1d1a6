/*
 * Keeps typed values in the engine's Preferences and builds flags, arrays, vectors and rotations
 * out of its ints, floats and strings. The _UserData operations get their key from
 * GetKey_UserData, which reads the shared static prefix at the moment of the call, so
 * SetUserkeyFix has to run before a user's values are read or written. A compound value is spread
 * over several entries, named by the key and a suffix. Its setter, getter and deleter must agree
 * on these suffixes, or stored values are no longer found.
 */
using Brimhold.Engine;

namespace Quarn.Runtime.Util;

/// <summary>
/// Small settings that outlive the run. Each write and removal is kept at once. The operations whose names end in <c>_UserData</c>
/// put the signed-in user's prefix before the key, so that players on one device have their own values.
/// </summary>
public static class UserDataManager
{
    /// <summary>
    /// A change sends later calls to other entries; what is already stored stays under the old
    /// prefix.
    /// </summary>
    private static string _userkeyFix = "";

    /// <param name="zevId">The player's platform id.</param>
    public static void SetUserkeyFix(string ip, string zevId, string userId) => _userkeyFix = $"{zevId}_{userId}_";

    public static void ClearUserkeyFix() => _userkeyFix = "";

    /// <summary>
    /// For platform id 7 and user id 42 the key gold becomes 7_42_gold. The ip plays no part.
    /// </summary>
    public static string GetKey_UserData(string key) => _userkeyFix + key;

    /// <summary>
    /// The setters and deleters here save by themselves, so this matters only for values written to
    /// Preferences directly.
    /// </summary>
    public static void SavePlayerPrefs() => Preferences.Save();

    public static bool HasKey(string key) => Preferences.Has(key);

    public static void DeleteKey(string key)
    {
        Preferences.Delete(key);
        Preferences.Save();
    }

    /// <summary>Removes everything, of all users.</summary>
    public static void DeleteAll()
    {
        // The user prefix lives in this class and stays in force.
        Preferences.DeleteAll();
        Preferences.Save();
    }

    public static void SetInt(string key, int value)
    {
        Preferences.SetInt(key, value);
        Preferences.Save();
    }

    public static void SetFloat(string key, float value)
    {
        Preferences.SetFloat(key, value);
        Preferences.Save();
    }

    public static void SetString(string key, string? value)
    {
        Preferences.SetString(key, value);
        Preferences.Save();
    }

    public static int GetInt(string key) => Preferences.GetInt(key);
    public static int GetInt(string key, int DefaultValue) => Preferences.GetInt(key, DefaultValue);
    public static float GetFloat(string key) => Preferences.GetFloat(key);
    public static float GetFloat(string key, float DefaultValue) => Preferences.GetFloat(key, DefaultValue);
    public static string GetString(string key) => Preferences.GetString(key);
    public static string GetString(string key, string DefaultValue) => Preferences.GetString(key, DefaultValue);

    /// <summary>
    /// These add the prefix and hand over to the plain operation, which also does the saving. Pass
    /// the bare key: one from GetKey_UserData would get the prefix twice.
    /// </summary>
    public static bool HasKey_UserData(string key) => HasKey(GetKey_UserData(key));
    public static void DeleteKey_UserData(string key) => DeleteKey(GetKey_UserData(key));
    public static void SetInt_UserData(string key, int value) => SetInt(GetKey_UserData(key), value);
    public static void SetFloat_UserData(string key, float value) => SetFloat(GetKey_UserData(key), value);
    public static void SetString_UserData(string key, string? value) => SetString(GetKey_UserData(key), value);
    public static int GetInt_UserData(string key) => GetInt(GetKey_UserData(key));
    public static int GetInt_UserData(string key, int DefaultValue) => GetInt(GetKey_UserData(key), DefaultValue);
    public static float GetFloat_UserData(string key, float DefaultValue) => GetFloat(GetKey_UserData(key), DefaultValue);
    public static string GetString_UserData(string key) => GetString(GetKey_UserData(key));
    public static string GetString_UserData(string key, string DefaultValue) => GetString(GetKey_UserData(key), DefaultValue);

    /// <summary>
    /// Kept as the text True or False, which GetBool_UserData reads without regard to case. It
    /// shares its entry with SetString_UserData, so a text under the same key replaces the flag.
    /// </summary>
    public static void SetBool_UserData(string key, bool value) => SetString_UserData(key, value.ToString());

    /// <returns>false for a missing entry and for any text but "true".</returns>
    public static bool GetBool_UserData(string key) => bool.TryParse(GetString_UserData(key), out var value) && value;

    // An array is one entry for each element and one for their number. Elements of an earlier, longer one stay behind.

    public static void SetIntArray_UserData(string key, int[] value)
    {
        // For key a, [5, 6] becomes aIntArray0 = 5, aIntArray1 = 6 and aIntArray = 2. Each entry
        // is saved on its own, so an array of 100 elements costs 101 saves.
        for (var i = 0; i < value.Length; i++)
            SetInt_UserData($"{key}IntArray{i}", value[i]);
        // Written last: if the loop fails midway, the earlier number still stands. An empty array
        // stores just the number 0.
        SetInt_UserData(key + "IntArray", value.Length);
    }

    public static void SetFloatArray_UserData(string key, float[] value)
    {
        for (var i = 0; i < value.Length; i++)
            SetFloat_UserData($"{key}FloatArray{i}", value[i]);
        // The number is an int entry here too, and the getter and deleter read it as one.
        SetInt_UserData(key + "FloatArray", value.Length);
    }

    public static void SetStringArray_UserData(string key, string?[] value)
    {
        for (var i = 0; i < value.Length; i++)
            SetString_UserData($"{key}StringArray{i}", value[i]);
        // Each element type has its own suffix, so an int, a float and a string array can share a
        // key.
        SetInt_UserData(key + "StringArray", value.Length);
    }

    /// <returns>One element, 0, when nothing is stored.</returns>
    public static int[] GetIntArray_UserData(string key)
    {
        // Tells a missing array from a stored empty one, which has the number 0 and comes back
        // with no elements. A missing one can't be told from a stored [0].
        if (!HasKey_UserData(key + "IntArray"))
            return [0];
        var value = new int[GetInt_UserData(key + "IntArray")];
        for (var i = 0; i < value.Length; i++)
            value[i] = GetInt_UserData($"{key}IntArray{i}");
        return value;
    }

    /// <inheritdoc cref="GetIntArray_UserData"/>
    public static float[] GetFloatArray_UserData(string key)
    {
        if (!HasKey_UserData(key + "FloatArray"))
            return [0];
        var value = new float[GetInt_UserData(key + "FloatArray")];
        // An element that was deleted reads as 0.
        for (var i = 0; i < value.Length; i++)
            value[i] = GetFloat_UserData($"{key}FloatArray{i}", 0);
        return value;
    }

    /// <returns>One element, null, when nothing or an empty array is stored.</returns>
    public static string?[] GetStringArray_UserData(string key)
    {
        // Goes by the number alone, without asking for the key first, so missing and empty come
        // out alike.
        var count = GetInt_UserData(key + "StringArray");
        if (count == 0)
            return [null];
        var value = new string[count];
        for (var i = 0; i < value.Length; i++)
            value[i] = GetString_UserData($"{key}StringArray{i}");
        return value;
    }

    /// <summary>
    /// The suffix is added here because DeleteElements appends only the index and the user prefix.
    /// </summary>
    public static void DeleteIntArray_UserData(string key) => DeleteElements(key + "IntArray");
    public static void DeleteFloatArray_UserData(string key) => DeleteElements(key + "FloatArray");
    public static void DeleteStringArray_UserData(string key) => DeleteElements(key + "StringArray");

    /// <summary>The number of elements stays, so that the array reads as so many empty ones.</summary>
    private static void DeleteElements(string entry)
    {
        // The stored number bounds the loop: after saving 5 elements and then 2, only elements 0
        // and 1 are removed.
        var count = GetInt_UserData(entry);
        for (var i = 0; i < count; i++)
            DeleteKey_UserData($"{entry}{i}");
    }

    /// <summary>
    /// The type is part of the suffix, so a Vector2 and a Vector3 under one key don't overwrite
    /// each other.
    /// </summary>
    public static void SetVector2_UserData(string key, Vector2 value)
    {
        SetFloat_UserData(key + "Vector2X", value.x);
        SetFloat_UserData(key + "Vector2Y", value.y);
    }

    public static void SetVector3_UserData(string key, Vector3 value)
    {
        SetFloat_UserData(key + "Vector3X", value.x);
        SetFloat_UserData(key + "Vector3Y", value.y);
        SetFloat_UserData(key + "Vector3Z", value.z);
    }

    /// <summary>
    /// The four parts are stored as given, without normalising.
    /// </summary>
    public static void SetQuaternion_UserData(string key, Quaternion value)
    {
        SetFloat_UserData(key + "QuaternionX", value.x);
        SetFloat_UserData(key + "QuaternionY", value.y);
        SetFloat_UserData(key + "QuaternionZ", value.z);
        SetFloat_UserData(key + "QuaternionW", value.w);
    }

    /// <summary>
    /// A missing part reads as 0, so an absent vector looks like a stored zero vector.
    /// </summary>
    public static Vector2 GetVector2_UserData(string key) =>
        new(GetFloat_UserData(key + "Vector2X", 0), GetFloat_UserData(key + "Vector2Y", 0));

    public static Vector3 GetVector3_UserData(string key) =>
        new(GetFloat_UserData(key + "Vector3X", 0), GetFloat_UserData(key + "Vector3Y", 0), GetFloat_UserData(key + "Vector3Z", 0));

    /// <summary>
    /// With nothing stored this gives (0, 0, 0, 0), not the identity rotation, whose w is 1.
    /// </summary>
    public static Quaternion GetQuaternion_UserData(string key) => new(
        GetFloat_UserData(key + "QuaternionX", 0), GetFloat_UserData(key + "QuaternionY", 0),
        GetFloat_UserData(key + "QuaternionZ", 0), GetFloat_UserData(key + "QuaternionW", 0));

    /// <summary>
    /// Removes the value entirely, unlike the array deleters, which leave the number behind.
    /// </summary>
    public static void DeleteVector2_UserData(string key)
    {
        DeleteKey_UserData(key + "Vector2X");
        DeleteKey_UserData(key + "Vector2Y");
    }

    public static void DeleteVector3_UserData(string key)
    {
        DeleteKey_UserData(key + "Vector3X");
        DeleteKey_UserData(key + "Vector3Y");
        DeleteKey_UserData(key + "Vector3Z");
    }

    /// <summary>
    /// All four parts have to go, since one left behind would turn up in the next read beside
    /// zeros.
    /// </summary>
    public static void DeleteQuaternion_UserData(string key)
    {
        DeleteKey_UserData(key + "QuaternionX");
        DeleteKey_UserData(key + "QuaternionY");
        DeleteKey_UserData(key + "QuaternionZ");
        DeleteKey_UserData(key + "QuaternionW");
    }
}
