using System;
using System.Collections.Generic;
using System.Diagnostics.CodeAnalysis;

namespace Brimhold.Framework.Serialize;

/// <summary>Reads or writes one value, as the archive's direction demands.</summary>
public delegate void SerializeValue<T>(CSerialize ar, ref T value);

/// <summary>Reads or writes one element.</summary>
public delegate void SerializeArrayNode<T>(CSerialize ar, ref T value);

/// <summary>Reads or writes one entry.</summary>
public delegate void SerializeIterator<TKey, TValue>(CSerialize ar, ref TKey key, ref TValue value);

// Collections are stored as their 32-bit count and then their elements. Loading replaces what they held.
public partial class CSerialize
{
    private int ReadCount()
    {
        int count = ReadInt32(0);
        return (uint)count <= ArchiveFile.MaxCount ? count : 0;
    }

    /// <summary>Puts a new object into a variable that holds none.</summary>
    public void AutoNewValue<T>([NotNull] ref T? value)
        where T : new() => value ??= new T();

    public void ReadWriteValue<T>([NotNullIfNotNull(nameof(value))] ref T? value, SerializeValue<T> func)
        where T : new()
    {
        AutoNewValue(ref value);
        func(this, ref value);
    }

    public void ReadWriteValue<T>([NotNull] ref T? value)
        where T : ISerializable, new()
    {
        AutoNewValue(ref value);
        value.Serialize(this);
    }

    /// <summary>Only the length: loading gives an array of default elements.</summary>
    public void SerializeArray<T>([NotNullIfNotNull(nameof(aValue))] ref T[]? aValue)
    {
        if (IsLoading()) aValue = new T[ReadCount()];
        else Write(aValue?.Length ?? 0);
    }

    public void SerializeArray<T>([NotNullIfNotNull(nameof(aValue))] ref T[]? aValue, SerializeArrayNode<T> serializeFunc)
    {
        SerializeArray(ref aValue);
        for (int i = 0; i < aValue?.Length; i++) serializeFunc(this, ref aValue[i]);
    }

    /// <summary>Elements that the callback leaves empty on loading are left out.</summary>
    public void SerializeArray<T>([NotNull] ref List<T>? aValue, SerializeArrayNode<T> serializeFunc)
        where T : new() => Transfer(aValue ??= [], serializeFunc, static () => new T());

    public void SerializeBaseArray([NotNullIfNotNull(nameof(aValue))] ref List<string>? aValue)
    {
        if (IsLoading()) aValue ??= [];
        Transfer(aValue, static (CSerialize ar, ref string item) => ar.ReadWriteValue(ref item), static () => "");
    }

    public void SerializeBaseArray([NotNullIfNotNull(nameof(aValue))] ref List<int>? aValue)
    {
        if (IsLoading()) aValue ??= [];
        Transfer(aValue, static (CSerialize ar, ref int item) => ar.ReadWriteValue(ref item), static () => 0);
    }

    /// <param name="list">May be null when it is written.</param>
    private void Transfer<T>(List<T>? list, SerializeArrayNode<T> serializeFunc, Func<T> create)
    {
        if (!IsLoading())
        {
            Write(list?.Count ?? 0);
            for (int i = 0; i < list?.Count; i++)
            {
                T item = list[i];
                serializeFunc(this, ref item);
            }
            return;
        }
        list!.Clear();
        for (int count = ReadCount(); count > 0; count--)
        {
            T item = create();
            serializeFunc(this, ref item);
            if (item != null) list.Add(item);
        }
    }

    /// <summary>An empty array comes back as null, and a missing object as a new one.</summary>
    public void SerializeObjectArray<T>(ref T[]? aValue)
        where T : ISerializable, new()
    {
        if (IsLoading())
        {
            int count = ReadCount();
            aValue = count > 0 ? new T[count] : null;
            for (int i = 0; i < count; i++)
            {
                aValue![i] = new T();
                aValue[i].Serialize(this);
            }
            return;
        }
        Write(aValue?.Length ?? 0);
        for (int i = 0; i < aValue?.Length; i++) (aValue[i] ?? new T()).Serialize(this);
    }

    public void SerializeStructArray<T>([NotNull] ref List<T>? aValue)
        where T : ISerializable, new() =>
        SerializeArray(ref aValue, static (CSerialize ar, ref T item) => ar.ReadWriteValue(ref item));

    /// <summary>Entries whose key or value the callback leaves empty on loading are left out; the last of equal keys stays.</summary>
    public void SerializeDictionary<TKey, TValue>(
        [NotNull] ref Dictionary<TKey, TValue>? aValue, SerializeIterator<TKey, TValue> serializeFunc)
        where TKey : notnull
    {
        aValue ??= [];
        if (!IsLoading())
        {
            Write(aValue.Count);
            foreach ((TKey k, TValue v) in aValue)
            {
                TKey key = k;
                TValue value = v;
                serializeFunc(this, ref key, ref value);
            }
            return;
        }
        aValue.Clear();
        for (int count = ReadCount(); count > 0; count--)
        {
            TKey key = default!;
            TValue value = default!;
            serializeFunc(this, ref key, ref value);
            if (key != null && value != null) aValue[key] = value;
        }
    }
}
