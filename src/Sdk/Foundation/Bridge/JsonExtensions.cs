using System;
using Newtonsoft.Json;
using Newtonsoft.Json.Linq;
using ORN.Bridge.Common;

namespace ORN.Bridge.Foundation.Extension;

/// <summary>
/// The bridge's own reading of JSON, and for the bridge alone: a member that holds null is there, and blanks go. All others take
/// <see cref="Base.Foundation.Extensions.JObjectExtend"/>.
/// </summary>
public static class JObjectExtend
{
    private const string TAG = "JObjectExtend";

    public static bool IsNull(this JObject jObject, string key) => jObject[key] is null;

    public static T? GetValue<T>(this JObject jObject, string key)
    {
        try
        {
            return jObject.IsNull(key) ? default : jObject[key]!.ToObject<T>();
        }
        catch (Exception e)
        {
            ORNBridgeLog.Warn(TAG, "GetValue Exception", e);
            return default;
        }
    }

    /// <summary>One line without any blank, not even those inside texts.</summary>
    public static string ToSimpleString(this JObject jObject) => jObject.ToString().Replace("\n", "").Replace("\r", "").Replace(" ", "");
}

public static class JArrayExtend
{
    public static string ToSimpleString(this JArray array) => array.ToString(Formatting.None);
}
