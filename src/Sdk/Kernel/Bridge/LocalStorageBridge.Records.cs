using System;
using Newtonsoft.Json.Linq;
using ORN.Foundation.Helpers;
using ORN.Foundation.Log;

namespace ORN.Bridge;

/// <summary>The commands come as records with <c>key</c>, <c>type</c> (string, bool, int or long) and <c>value</c>.</summary>
public static partial class LocalStorageBridge
{
    public static void Write(JObject? record) => Try<object>("Write obj", null, () =>
    {
        if (record == null)
            return null;
        var key = Key(record);
        var value = record["value"] ?? throw new FormatException("There is no value");
        switch ((string?)record["type"])
        {
            case "string":
                LocalStorage.WriteString(key, value.ToString());
                break;
            case "bool":
                LocalStorage.WriteBoolean(key, (bool)value);
                break;
            case "int":
                LocalStorage.WriteInt(key, (int)value);
                break;
            case "long":
                LocalStorage.WriteLong(key, (long)value);
                break;
        }
        return null;
    });

    /// <returns>null for no record and for an unknown type</returns>
    public static object? Read(JObject? record) => Try<object>("Read", null, () => (string?)record?["type"] switch
    {
        "string" => LocalStorage.ReadString(Key(record!)),
        "bool" => LocalStorage.ReadBoolean(Key(record!)),
        "int" => LocalStorage.ReadInt(Key(record!)),
        "long" => LocalStorage.ReadLong(Key(record!)),
        _ => null,
    });

    public static void Delete(JObject? record) => Try<object>("Delete", null, () =>
    {
        LocalStorage.DeleteKey(Key(record ?? throw new ArgumentNullException(nameof(record))));
        return null;
    });

    /// <returns>null for no record</returns>
    public static object? HasKey(JObject? record) => Try<object>("HasKey", false, () => record == null ? null : LocalStorage.HasKey(Key(record)));

    private static string Key(JObject record) => (string?)record["key"] ?? throw new FormatException("There is no key");

    private static T? Try<T>(string what, T? failed, Func<T?> work) where T : class
    {
        try
        {
            return work();
        }
        catch (Exception e)
        {
            UniformLogger.Exception(TAG, what, e);
            return failed;
        }
    }
}
