using System.Collections.Generic;
using System.Diagnostics.CodeAnalysis;

namespace Brimhold.Framework.Serialize;

/// <summary>Reads or writes one value, as the archive's direction demands.</summary>
public delegate void SerializeValue<T>(CSerialize ar, ref T value);

// Collections are stored as their 32-bit count and then their elements. Loading replaces what they held.
public partial class CSerialize
{
    /// <summary>Writes the count, or gives the stored one back.</summary>
    private int TransferCount(int count)
    {
        if (IsLoading())
            return LimitCount(ReadInt32(0));
        Write(count);
        return count;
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
        var count = TransferCount(aValue?.Length ?? 0);
        if (IsLoading())
            aValue = new T[count];
    }

    public void SerializeArray<T>([NotNullIfNotNull(nameof(aValue))] ref T[]? aValue, SerializeArrayNode<T> serializeFunc)
    {
        SerializeArray(ref aValue);
        for (var i = 0; i < aValue?.Length; i++)
            serializeFunc(this, ref aValue[i]);
    }

    /// <summary>Elements that the callback leaves empty on loading are left out.</summary>
    public void SerializeArray<T>([NotNull] ref List<T>? aValue, SerializeArrayNode<T> serializeFunc)
        where T : new()
    {
        aValue ??= [];
        Transfer(aValue, TransferCount(aValue.Count), serializeFunc, static () => new T());
    }

    public void SerializeBaseArray([NotNullIfNotNull(nameof(aValue))] ref List<string>? aValue)
    {
        if (IsLoading())
            aValue ??= [];
        Transfer(aValue ?? [], TransferCount(aValue?.Count ?? 0), static (CSerialize ar, ref string item) => ar.ReadWriteValue(ref item), static () => "");
    }

    public void SerializeBaseArray([NotNullIfNotNull(nameof(aValue))] ref List<int>? aValue)
    {
        if (IsLoading())
            aValue ??= [];
        Transfer(aValue ?? [], TransferCount(aValue?.Count ?? 0), static (CSerialize ar, ref int item) => ar.ReadWriteValue(ref item), static () => 0);
    }

    /// <summary>An empty array comes back as null, and a missing object as a new one.</summary>
    public void SerializeObjectArray<T>(ref T[]? aValue)
        where T : ISerializable, new()
    {
        var count = TransferCount(aValue?.Length ?? 0);
        if (IsLoading())
            aValue = count > 0 ? new T[count] : null;
        for (var i = 0; i < aValue?.Length; i++)
        {
            if (IsLoading())
                aValue[i] = new T();
            if (aValue[i] is null)
                new T().Serialize(this);
            else
                aValue[i].Serialize(this); // in its place: a struct from an expression would be a copy
        }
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
        Transfer(aValue, TransferCount(aValue.Count), serializeFunc);
    }
}
