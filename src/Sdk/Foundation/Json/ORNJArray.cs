using System;
using System.Collections;
using System.Collections.Generic;
using System.Linq;
using Newtonsoft.Json.Linq;

namespace ORN.Base.Foundation.ORNObject;

public interface ORNJArray : IEnumerable<ORNJToken>
{
    int Count { get; }
    ORNJToken this[int index] { get; }

    /// <summary>Reads the whole text, which need not be an array.</summary>
    T? ToObject<T>(T? defaultValue);
}

/// <summary>A JSON array, or none when the text held another JSON value: then there is nothing to count or to walk.</summary>
public abstract class BaseJArray(JArray? jArray, JToken whole)
{
    protected readonly ORNJToken ORNJToken = new ORNJTokenSafe(whole);

    public virtual JArray? JArray { get; } = jArray;

    public virtual int Count => JArray?.Count ?? 0;

    public override string ToString() => JArray?.ToString() ?? "";

    public string ToSimpleString() => ToString().Replace("\n", "").Replace("\r", "").Replace(" ", "");

    public virtual T? ToObject<T>(T? defaultValue) => ORNJToken.ToObject(defaultValue);

    private protected JToken At(int index) => JArray?[index] ?? throw new ArgumentOutOfRangeException(nameof(index));
}

public sealed class ORNJArraySafe : BaseJArray, ORNJArray
{
    private const string TAG = "ORNJArraySafe";

    private ORNJArraySafe(JArray? jArray, JToken whole) : base(jArray, whole)
    {
    }

    public ORNJToken this[int index] => new ORNJTokenSafe(At(index));

    /// <summary>JSON that is no array gives an empty one. Text that is no JSON at all throws, here too.</summary>
    public static ORNJArraySafe Parse(string data)
    {
        var whole = JsonText.Parse(data);
        var array = whole as JArray;
        if (array == null)
            FoundationLog.Error(TAG, "", new FormatException("The JSON is no array"));
        return new ORNJArraySafe(array, whole);
    }

    public string GetString(int index)
    {
        try
        {
            return At(index).ToObject<string>() ?? "";
        }
        catch (Exception e)
        {
            FoundationLog.Error(TAG, e.Message, e);
            return "";
        }
    }

    public IEnumerator<ORNJToken> GetEnumerator() => (JArray ?? []).Select(item => new ORNJTokenSafe(item)).GetEnumerator();

    IEnumerator IEnumerable.GetEnumerator() => GetEnumerator();
}

public sealed class ORNJArrayUnsafe : BaseJArray, ORNJArray
{
    private ORNJArrayUnsafe(JArray jArray) : base(jArray, jArray)
    {
    }

    public ORNJToken this[int index] => new ORNJTokenUnsafe(At(index));

    public static ORNJArrayUnsafe Parse(string data) => new(JsonText.ParseArray(data));

    public IEnumerator<ORNJToken> GetEnumerator() => (JArray ?? []).Select(item => new ORNJTokenUnsafe(item)).GetEnumerator();

    IEnumerator IEnumerable.GetEnumerator() => GetEnumerator();
}
