/*
 * Wraps one IterateSafeHashMapImpl, which holds the pairs and does the work, in the Map interface.
 * Each Foreach method logs a null handler and returns; otherwise it walks the table with foreach,
 * which disposes the walk at the end, also when a handler throws. Handlers may add or remove keys
 * as they go, because pairs keep their slots.
 */
using System.Collections;
using System.Collections.Generic;
using System.Diagnostics.CodeAnalysis;

namespace Quarn.Runtime.Collections.Map;

/// <summary>
/// A map that may be changed while it is walked. Pairs added during a walk are usually visited by it. Missing keys read as the
/// default value, and adding a present key replaces its value.
/// </summary>
public class IterateSafeHashMap<TKey, TValue>(int capacity) : Map<TKey, TValue>
{
    private readonly IterateSafeHashMapImpl<TKey, TValue> _hashMap = new(capacity);

    public IterateSafeHashMap()
        : this(0)
    {
    }

    public TValue this[TKey key]
    {
        get => _hashMap[key];
        set => _hashMap[key] = value;
    }

    public int Count => _hashMap.Count;

    public bool IsEmpty => _hashMap.IsEmpty;

    public IEnumerable Enumerable => _hashMap;

    public IEnumerable<KeyValuePair<TKey, TValue>> TEnumerable => _hashMap;

    public bool Add(TKey key, TValue value)
    {
        _hashMap.Add(key, value);
        // Also true when the key was present and just its value was replaced, so the result
        // doesn't tell whether the pair is new.
        return true;
    }

    public bool Remove(TKey key) => _hashMap.Remove(key);

    public bool TryGetValue(TKey key, [MaybeNullWhen(false)] out TValue value) => _hashMap.TryGetValue(key, out value);

    public bool ContainsKey(TKey key) => _hashMap.ContainsKey(key);

    public bool ContainsValue(TValue value) => _hashMap.ContainsValue(value);

    public void Clear() => _hashMap.Clear();

    public IEnumerator<KeyValuePair<TKey, TValue>> GetEnumerator() => _hashMap.GetEnumerator();

    public void Foreach(KeyValuePairHandler<TKey, TValue>? handler)
    {
        if (handler == null)
        {
            Log.Fatal("Foreach 的 KeyValuePairHandler<TKey, TValue> 不能为空");
            return;
        }
        // A pair that the handler adds takes the slot freed last, if there is one. With the walk
        // at slot 2 and slot 0 free, it lands in slot 0 and is missed; with slots 0 to 2 in use
        // and none free, it gets slot 3 and is visited.
        foreach ((var key, var value) in _hashMap)
            handler(key, value);
    }

    public void ForeachKeys(Handler<TKey>? handler)
    {
        if (handler == null)
        {
            Log.Fatal("ForeachKeys 的 Handler<T> 不能为空");
            return;
        }
        foreach ((var key, _) in _hashMap)
            handler(key);
    }

    public void ForeachValues(Handler<TValue>? handler)
    {
        if (handler == null)
        {
            Log.Fatal("ForeachValues 的 Handler<T> 不能为空");
            return;
        }
        foreach ((_, var value) in _hashMap)
            handler(value);
    }
}
