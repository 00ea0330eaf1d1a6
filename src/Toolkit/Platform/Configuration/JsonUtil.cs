using System;
using System.Collections;
using Brimhold.Engine;

namespace Plateform;

/// <summary>JSON for the platform's records, and for lists, which may not stand alone in the engine's form of it.</summary>
public static class JsonUtil
{
    private const string Head = """{"data":""";

    [Serializable]
    private class Pack<M>
    {
        public M data = default!;
    }

    /// <exception cref="FormatException">The text is no JSON.</exception>
    public static M? fromJson<M>(string json)
    {
        if (json == "null" && typeof(M).IsClass)
            return default;
        return IsList<M>() ? JsonMap.FromJson<Pack<M>>($"{Head}{json}}}").data : JsonMap.FromJson<M>(json);
    }

    public static string toJson<M>(M? obj)
    {
        if (obj is null)
            return "null";
        return IsList<M>() ? JsonMap.ToJson(new Pack<M> { data = obj })[Head.Length..^1] : JsonMap.ToJson(obj);
    }

    private static bool IsList<M>() => typeof(IList).IsAssignableFrom(typeof(M));
}
