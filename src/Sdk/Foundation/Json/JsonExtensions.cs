using System;
using System.Collections.Generic;
using Newtonsoft.Json;
using Newtonsoft.Json.Linq;

namespace ORN.Base.Foundation.Extensions;

/// <summary>Reading and writing JSON, for everything but the bridge to the platform, which has a set of its own with the same names.</summary>
public static class JObjectExtend
{
    private const string TAG = "JObjectExtend";

    /// <summary>Missing members count as null, too.</summary>
    public static bool IsNull(this JObject jObject, string key) => jObject[key] is null or { Type: JTokenType.Null };

    /// <summary>Compact text that keeps the blanks inside texts: for what is sent or stored.</summary>
    public static string ToSimpleString(this JObject jObject) => jObject.ToString(Formatting.None);

    public static T? GetValueSafe<T>(this JObject jObject, string key, T? defaultValue)
    {
        try
        {
            return jObject.IsNull(key) ? defaultValue : jObject[key]!.ToObject<T>();
        }
        catch (Exception e)
        {
            FoundationLog.Error(TAG, "GetValueSafe Exception, key:" + key, e);
            return defaultValue;
        }
    }

    /// <returns>null for a missing and for an empty array; items that can't be read keep their type's default, and so do those after them</returns>
    public static T?[]? GetArray<T>(this JObject jObject, string key)
    {
        T?[]? items = null;
        try
        {
            if (jObject.IsNull(key))
                return null;
            var array = (JArray)jObject[key]!;
            if (array.Count == 0)
                return null;
            items = new T?[array.Count];
            for (var i = 0; i < items.Length; i++)
                items[i] = array[i].ToObject<T>();
        }
        catch (Exception e)
        {
            FoundationLog.Error(TAG, "GetStringArray Exception", e);
        }
        return items;
    }
}

public static class JArrayExtend
{
    private const string TAG = "JArrayExtend";

    /// <returns>empty text for what isn't there or is no text</returns>
    public static string GetString(this JArray? array, int index)
    {
        if (array == null || (uint)index >= array.Count)
            return "";
        try
        {
            return array[index].ToObject<string>() ?? "";
        }
        catch (Exception e)
        {
            FoundationLog.Error(TAG, "GetString", e);
            return "";
        }
    }

    public static string ToSimpleString(this JArray array) => array.ToString(Formatting.None);
}

public static class DictionaryExtend
{
    /// <summary>Replaces the values of keys that are there already.</summary>
    public static void AddAll(this IDictionary<string, string?> dest, IEnumerable<KeyValuePair<string, string?>>? src)
    {
        foreach ((var key, var value) in src ?? [])
            dest[key] = value;
    }
}

public static class ListExtend
{
    public static void AddAll<T>(this List<T> dest, IEnumerable<T>? src)
    {
        if (src != null)
            dest.AddRange(src);
    }
}
