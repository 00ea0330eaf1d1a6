/*
 * Declares the contract of a key-value map and the two delegate types that its callback walks use.
 * Pairs can be visited by handler or by enumerator; the public GetEnumerator lets a foreach
 * statement run on the map directly, although the interface doesn't extend IEnumerable.
 */
using System.Collections;
using System.Collections.Generic;
using System.Diagnostics.CodeAnalysis;

namespace Quarn.Runtime.Collections.Map;

public delegate void KeyValuePairHandler<TKey, TValue>(TKey key, TValue value);

public delegate void Handler<T>(T t);

/// <summary>The framework's key-value map.</summary>
public interface Map<TKey, TValue>
{
    TValue this[TKey key] { get; set; }
    int Count { get; }
    bool IsEmpty { get; }
    bool Add(TKey key, TValue value);
    bool Remove(TKey key);
    bool TryGetValue(TKey key, [MaybeNullWhen(false)] out TValue value);
    bool ContainsKey(TKey key);
    bool ContainsValue(TValue value);
    void Foreach(KeyValuePairHandler<TKey, TValue>? handler);
    void ForeachKeys(Handler<TKey>? handler);
    void ForeachValues(Handler<TValue>? handler);
    IEnumerator<KeyValuePair<TKey, TValue>> GetEnumerator();
    void Clear();
    IEnumerable Enumerable { get; }
    IEnumerable<KeyValuePair<TKey, TValue>> TEnumerable { get; }
}
