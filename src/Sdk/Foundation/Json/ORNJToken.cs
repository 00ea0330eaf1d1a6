using System;
using Newtonsoft.Json.Linq;

namespace ORN.Base.Foundation.ORNObject;

/// <summary>Any JSON value, or nothing at all when it was taken from a member that is missing.</summary>
public interface ORNJToken
{
    JToken? JToken { get; }

    /// <summary>Gives the SDK's own wrappers, too; these hold copies.</summary>
    T? ToObject<T>(T? defaultValue);
    string ToString();
}

public abstract class BaseJToken(JToken? jToken)
{
    public virtual JToken? JToken { get; } = jToken;

    public override string ToString() => JToken?.ToString() ?? "";

    public object? ParseToType(Type objectType)
    {
        if (JToken == null)
            throw new InvalidOperationException("There is no JSON value");
        if (objectType == typeof(ORNJObject) || objectType == typeof(ORNJObjectSafe))
            return ORNJObjectSafe.Parse(ToString());
        if (objectType == typeof(ORNJObjectUnsafe))
            return ORNJObjectUnsafe.Parse(ToString());
        if (objectType == typeof(ORNJArray) || objectType == typeof(ORNJArraySafe))
            return ORNJArraySafe.Parse(ToString());
        if (objectType == typeof(ORNJArrayUnsafe))
            return ORNJArrayUnsafe.Parse(ToString());
        return JToken.ToObject(objectType);
    }

    public T? ParseToType<T>()
    {
        var value = ParseToType(typeof(T));
        if (value == null && default(T) != null)
            throw new InvalidCastException($"JSON null is no {typeof(T).Name}");
        return (T?)value;
    }
}

/// <summary>Gives the default, without a word, for what can't be read.</summary>
public sealed class ORNJTokenSafe(JToken? jToken) : BaseJToken(jToken), ORNJToken
{
    public T? ToObject<T>(T? defaultValue)
    {
        try
        {
            return ParseToType<T>();
        }
        catch (Exception)
        {
            return defaultValue;
        }
    }
}

/// <summary>Ignores the default and throws for what can't be read.</summary>
public sealed class ORNJTokenUnsafe(JToken? jToken) : BaseJToken(jToken), ORNJToken
{
    public T? ToObject<T>(T? defaultValue) => ParseToType<T>();
}
