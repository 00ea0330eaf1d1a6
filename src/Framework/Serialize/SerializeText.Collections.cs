using System.Collections.Generic;
using System.Diagnostics.CodeAnalysis;

namespace Brimhold.Framework.Serialize;

// Collections are stored as an entry with their count and then whatever is written for their elements.
public partial class SerializeText
{
    /// <summary>Writes the count, or gives the stored one back.</summary>
    private int TransferCount(string szName, int count)
    {
        ReadWriteValue(szName, ref count);
        return IsLoading() ? LimitCount(count) : count;
    }

    /// <summary>Only the length: loading gives an array of default elements, or null when there are none.</summary>
    public void SerializeArray<T>(string szName, ref T[]? aValue)
    {
        var count = TransferCount(szName, aValue?.Length ?? 0);
        if (IsLoading())
            aValue = count > 0 ? new T[count] : null;
    }

    public void SerializeArray<T>(string szName, [NotNullIfNotNull(nameof(aValue))] ref T[]? aValue, SerializeArrayNode<T> serializeFunc)
    {
        var count = TransferCount(szName, aValue?.Length ?? 0);
        if (IsLoading())
            aValue = new T[count];
        for (var i = 0; i < aValue?.Length; i++)
            serializeFunc(this, ref aValue[i]);
    }

    /// <summary>Elements that the callback leaves empty on loading are left out.</summary>
    public void SerializeArray<T>(string szName, [NotNull] ref List<T>? aValue, SerializeArrayNode<T> serializeFunc)
        where T : new()
    {
        aValue ??= [];
        Transfer(aValue, TransferCount(szName, aValue.Count), serializeFunc, static () => new T());
    }

    /// <param name="szKey">The name of each text's entry.</param>
    public void SerializeArray(string szName, [NotNull] ref List<string>? aValue, string szKey)
    {
        aValue ??= [];
        Transfer(aValue, TransferCount(szName, aValue.Count), (SerializeText ar, ref string text) => ar.ReadWriteValue(szKey, ref text), static () => "");
    }

    /// <summary>Entries whose key or value the callback leaves empty on loading are left out; the last of equal keys stays.</summary>
    public void SerializeDictionary<TKey, TValue>(
        string szName, [NotNull] ref Dictionary<TKey, TValue>? aValue, SerializeIterator<TKey, TValue> serializeFunc)
        where TKey : notnull
    {
        aValue ??= [];
        Transfer(aValue, TransferCount(szName, aValue.Count), serializeFunc);
    }
}
