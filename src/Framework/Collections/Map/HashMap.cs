/*
 * Forwards the map operations to one private Dictionary, so lookup cost, key comparison and
 * failures are the dictionary's own. The Foreach methods check their handler first: a null one is
 * logged and nothing is walked. Otherwise they call it from within an open walk of the dictionary.
 * The properties hand out the dictionary itself or its live views, so later changes show through.
 */
using System.Collections;
using System.Collections.Generic;
using System.Diagnostics.CodeAnalysis;

namespace Quarn.Runtime.Collections.Map;

/// <summary>
/// A <see cref="Map{TKey,TValue}"/> over the runtime's dictionary, whose exceptions it passes on: adding a present key,
/// reading a missing one and adding during a walk all fail.
/// </summary>
public class HashMap<TKey, TValue> : Map<TKey, TValue>
    where TKey : notnull
{
    private readonly Dictionary<TKey, TValue> dic;

    public HashMap() => dic = [];

    public HashMap(int capacity) => dic = new Dictionary<TKey, TValue>(capacity);

    public TValue this[TKey key]
    {
        get => dic[key];
        set => dic[key] = value;
    }

    public int Count => dic.Count;

    public bool IsEmpty => dic.Count == 0;

    public IEnumerable<TKey> Keys => dic.Keys;

    public IEnumerable<TValue> Values => dic.Values;

    public IEnumerable Enumerable => dic;

    public IEnumerable<KeyValuePair<TKey, TValue>> TEnumerable => dic;

    public bool Add(TKey key, TValue value)
    {
        dic.Add(key, value);
        // Dictionary.Add throws on a present key, so reaching this line means that the pair is
        // new; false is never returned.
        return true;
    }

    public bool Remove(TKey key) => dic.Remove(key);

    public bool TryGetValue(TKey key, [MaybeNullWhen(false)] out TValue value) => dic.TryGetValue(key, out value);

    public bool ContainsKey(TKey key) => dic.ContainsKey(key);

    public bool ContainsValue(TValue value) => dic.ContainsValue(value);

    public void Foreach(KeyValuePairHandler<TKey, TValue>? handler)
    {
        if (handler == null)
        {
            Log.Fatal("Foreach 的 KeyValuePairHandler<TKey, TValue> 不能为空");
            return;
        }
        // A handler that adds a key makes the next step throw, after it has already run for the
        // earlier pairs.
        foreach ((var key, var value) in dic)
            handler(key, value);
    }

    public void ForeachKeys(Handler<TKey>? handler)
    {
        if (handler == null)
        {
            Log.Fatal("ForeachKeys 的 Handler<T> 不能为空");
            return;
        }
        foreach (var key in dic.Keys)
            handler(key);
    }

    public void ForeachValues(Handler<TValue>? handler)
    {
        if (handler == null)
        {
            Log.Fatal("ForeachValues 的 Handler<T> 不能为空");
            return;
        }
        foreach (var value in dic.Values)
            handler(value);
    }

    /// <summary>
    /// The struct enumerator lets foreach on a HashMap variable walk without allocating; through
    /// the interface it is boxed.
    /// </summary>
    public Dictionary<TKey, TValue>.Enumerator GetEnumerator() => dic.GetEnumerator();

    IEnumerator<KeyValuePair<TKey, TValue>> Map<TKey, TValue>.GetEnumerator() => dic.GetEnumerator();

    public void Clear() => dic.Clear();
}
