using System.Collections.Generic;
using Brimhold.Engine;

namespace Quarn.Runtime.Collections;

/// <summary>
/// A dictionary that components and data assets can keep in a stored field: while it is saved, copied or loaded, its pairs
/// travel in two arrays.
/// </summary>
public abstract class SerializableDictionaryBase<TKey, TValue, TValueStorage> : Dictionary<TKey, TValue>, IStoredHooks
    where TKey : notnull
{
    [Stored] private TKey[]? _keys;
    [Stored] private TValueStorage[]? _values;

    protected SerializableDictionaryBase()
    {
    }

    protected SerializableDictionaryBase(IDictionary<TKey, TValue> dict)
        : base(dict.Count) => Fill(dict);

    /// <summary>Takes over all pairs of another dictionary; its own are gone first.</summary>
    public void CopyFrom(IDictionary<TKey, TValue> dict)
    {
        Clear();
        Fill(dict);
    }

    private void Fill(IDictionary<TKey, TValue> dict)
    {
        foreach ((var key, var value) in dict)
            this[key] = value;
    }

    public void BeforeSave()
    {
        _keys = new TKey[Count];
        _values = new TValueStorage[Count];
        var i = 0;
        foreach ((var key, var value) in this)
        {
            _keys[i] = key;
            SetValue(_values, i++, value);
        }
    }

    /// <summary>Arrays that don't match leave the pairs as they are. Of equal keys the last one counts.</summary>
    public void AfterLoad()
    {
        if (_keys == null || _values == null || _keys.Length != _values.Length)
            return;
        Clear();
        for (var i = 0; i < _keys.Length; i++)
            this[_keys[i]] = GetValue(_values, i);
        _keys = null;
        _values = null;
    }

    protected abstract void SetValue(TValueStorage[] storage, int i, TValue value);

    protected abstract TValue GetValue(TValueStorage[] storage, int i);
}

/// <summary>For values that can be stored as they are.</summary>
public class SerializableDictionary<TKey, TValue> : SerializableDictionaryBase<TKey, TValue, TValue>
    where TKey : notnull
{
    public SerializableDictionary()
    {
    }

    public SerializableDictionary(IDictionary<TKey, TValue> dict)
        : base(dict)
    {
    }

    protected override void SetValue(TValue[] storage, int i, TValue value) => storage[i] = value;

    protected override TValue GetValue(TValue[] storage, int i) => storage[i];
}

/// <summary>For values that can't be elements of a stored array, such as arrays: each travels in a storage object.</summary>
public class SerializableDictionary<TKey, TValue, TValueStorage> : SerializableDictionaryBase<TKey, TValue, TValueStorage>
    where TKey : notnull
    where TValueStorage : SerializableDictionary.Storage<TValue>, new()
{
    public SerializableDictionary()
    {
    }

    public SerializableDictionary(IDictionary<TKey, TValue> dict)
        : base(dict)
    {
    }

    protected override void SetValue(TValueStorage[] storage, int i, TValue value) => storage[i] = new TValueStorage { data = value };

    protected override TValue GetValue(TValueStorage[] storage, int i) => storage[i].data;
}

public static class SerializableDictionary
{
    public class Storage<T>
    {
        public T data = default!;
    }
}
