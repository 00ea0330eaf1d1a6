using System.Collections.Generic;
using System.Diagnostics.CodeAnalysis;

namespace Brimhold.Framework.Serialize;

// Collections are stored as an entry with their count and then whatever is written for their elements.
public partial class SerializeText
{
    /// <summary>Reads or writes one element's entries.</summary>
    public delegate void SerializeArrayNode<T>(SerializeText ar, ref T value);

    /// <summary>Reads or writes the entries of one key and its value.</summary>
    public delegate void SerializeIterator<TKey, TValue>(SerializeText ar, ref TKey key, ref TValue value);

    private int ReadCount(string szName)
    {
        int count = 0;
        Read(szName, ref count);
        return (uint)count <= ArchiveFile.MaxCount ? count : 0;
    }

    /// <summary>Only the length: loading gives an array of default elements, or null when there are none.</summary>
    public void SerializeArray<T>(string szName, ref T[]? aValue)
    {
        if (!IsLoading()) Write(szName, aValue?.Length ?? 0);
        else aValue = ReadCount(szName) is var count and > 0 ? new T[count] : null;
    }

    public void SerializeArray<T>(string szName, [NotNullIfNotNull(nameof(aValue))] ref T[]? aValue, SerializeArrayNode<T> serializeFunc)
    {
        if (IsLoading()) aValue = new T[ReadCount(szName)];
        else Write(szName, aValue?.Length ?? 0);
        for (int i = 0; i < aValue?.Length; i++) serializeFunc(this, ref aValue[i]);
    }

    /// <summary>Elements that the callback leaves empty on loading are left out.</summary>
    public void SerializeArray<T>(string szName, [NotNull] ref List<T>? aValue, SerializeArrayNode<T> serializeFunc)
        where T : new()
    {
        aValue ??= [];
        if (!IsLoading())
        {
            Write(szName, aValue.Count);
            for (int i = 0; i < aValue.Count; i++)
            {
                T item = aValue[i];
                serializeFunc(this, ref item);
            }
            return;
        }
        aValue.Clear();
        for (int count = ReadCount(szName); count > 0; count--)
        {
            var item = new T();
            serializeFunc(this, ref item);
            if (item != null) aValue.Add(item);
        }
    }

    /// <param name="szKey">The name of each text's entry.</param>
    public void SerializeArray(string szName, [NotNull] ref List<string>? aValue, string szKey)
    {
        aValue ??= [];
        if (!IsLoading())
        {
            Write(szName, aValue.Count);
            foreach (string text in aValue) Write(szKey, text);
            return;
        }
        aValue.Clear();
        for (int count = ReadCount(szName); count > 0; count--)
        {
            string? text = null;
            Read(szKey, ref text);
            aValue.Add(text);
        }
    }

    /// <summary>Entries whose key or value the callback leaves empty on loading are left out; the last of equal keys stays.</summary>
    public void SerializeDictionary<TKey, TValue>(
        string szName, [NotNull] ref Dictionary<TKey, TValue>? aValue, SerializeIterator<TKey, TValue> serializeFunc)
        where TKey : notnull
    {
        aValue ??= [];
        if (!IsLoading())
        {
            Write(szName, aValue.Count);
            foreach ((TKey k, TValue v) in aValue)
            {
                TKey key = k;
                TValue value = v;
                serializeFunc(this, ref key, ref value);
            }
            return;
        }
        aValue.Clear();
        for (int count = ReadCount(szName); count > 0; count--)
        {
            TKey key = default!;
            TValue value = default!;
            serializeFunc(this, ref key, ref value);
            if (key != null && value != null) aValue[key] = value;
        }
    }
}
