using System;
using ORN.Foundation.Helpers;
using ORN.Foundation.Log;

namespace ORN.Bridge;

/// <summary>Lets the bridge's commands use the SDK's stored values.</summary>
public static partial class LocalStorageBridge
{
    private const string TAG = "LocalStorageBridge";

    /// <summary>Stores a text, a whole number or a truth value. Anything else, and a failure, ends in the log.</summary>
    public static void Write<T>(string key, T value)
    {
        try
        {
            switch (value)
            {
                case string text: LocalStorage.WriteString(key, text); break;
                case int number: LocalStorage.WriteInt(key, number); break;
                case long number: LocalStorage.WriteLong(key, number); break;
                case bool flag: LocalStorage.WriteBoolean(key, flag); break;
                default: UniformLogger.Error(TAG, $"LocalStorageWrite failed : {key} - {LogMask.Value(key, $"{value}")}"); break;
            }
        }
        catch (Exception e)
        {
            UniformLogger.Exception(TAG, "Write", e);
        }
    }
}
