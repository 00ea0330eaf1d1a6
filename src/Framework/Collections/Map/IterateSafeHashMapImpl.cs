using System;
using System.Collections.Generic;
using System.Diagnostics.CodeAnalysis;
using Quarn.Runtime.Util;

namespace Quarn.Runtime.Collections.Map;

/// <summary>
/// The table of <see cref="IterateSafeHashMap{TKey,TValue}"/>. A pair keeps its slot from its insertion to its removal, also when the
/// table grows, and a walk goes through the slots in order: this is why changes never disturb it.
/// </summary>
public partial class IterateSafeHashMapImpl<TKey, TValue>
{
    /// <summary>Clears the sign of a hash code.</summary>
    private const int const_int_max = int.MaxValue;

    private const int Free = -1;

    private struct Entry
    {
        /// <summary>0 or more for a pair, <see cref="Free"/> otherwise.</summary>
        public int hashCode;

        /// <summary>The next slot of the same bucket or of the free list; -1 ends both.</summary>
        public int next;

        public TKey key;
        public TValue value;
    }

    private readonly IEqualityComparer<TKey> _comparer;

    // Both as long as each other, or both empty before the first pair.
    private int[] _buckets = [];
    private Entry[] _entries = [];

    /// <summary>The slots that have been used so far, free ones included.</summary>
    private int _count;

    /// <summary>The slot that was freed last.</summary>
    private int _freeIndex = -1;

    private int _freeCount;

    public IterateSafeHashMapImpl()
        : this(0, null)
    {
    }

    public IterateSafeHashMapImpl(int capacity)
        : this(capacity, null)
    {
    }

    public IterateSafeHashMapImpl(IEqualityComparer<TKey>? comparer)
        : this(0, comparer)
    {
    }

    public IterateSafeHashMapImpl(int capacity, IEqualityComparer<TKey>? comparer)
    {
        if (capacity > 0)
            Resize(HashHelpers.GetPrime(capacity));
        _comparer = comparer ?? EqualityComparer<TKey>.Default;
    }

    public int Count => _count - _freeCount;

    public bool IsEmpty => _count == _freeCount;

    /// <summary>A missing key reads as the default value.</summary>
    public TValue this[TKey key]
    {
        get => FindEntry(key) is var i and >= 0 ? _entries[i].value : default!;
        set => Modify(key, value);
    }

    /// <summary>Replaces the value of a present key.</summary>
    public void Add(TKey key, TValue value) => Modify(key, value);

    public bool ContainsKey(TKey key) => FindEntry(key) >= 0;

    public bool ContainsValue(TValue value)
    {
        for (var i = 0; i < _count; i++)
        {
            if (_entries[i].hashCode >= 0 && EqualityComparer<TValue>.Default.Equals(_entries[i].value, value))
                return true;
        }
        return false;
    }

    public bool TryGetValue(TKey key, [MaybeNullWhen(false)] out TValue value)
    {
        var i = FindEntry(key);
        value = i >= 0 ? _entries[i].value : default;
        return i >= 0;
    }

    private int HashOf(TKey key) => _comparer.GetHashCode(key!) & const_int_max;

    private int FindEntry(TKey key) => FindEntry(key, _buckets.Length == 0 ? 0 : HashOf(key));

    private int FindEntry(TKey key, int hash)
    {
        if (_buckets.Length == 0)
            return -1;
        var i = _buckets[hash % _buckets.Length];
        while (i >= 0 && (_entries[i].hashCode != hash || !_comparer.Equals(_entries[i].key, key)))
            i = _entries[i].next;
        return i;
    }

    private void Modify(TKey key, TValue value)
    {
        var hash = HashOf(key); // before anything changes: a comparer may refuse the key
        var i = FindEntry(key, hash);
        if (i >= 0)
        {
            _entries[i].value = value;
            return;
        }
        if (_freeCount > 0)
        {
            i = _freeIndex;
            _freeIndex = _entries[i].next;
            _freeCount--;
        }
        else
        {
            if (_count == _entries.Length)
                Resize(_count == 0 ? HashHelpers.GetPrime(2) : HashHelpers.ExpandPrime(_count));
            i = _count++;
        }
        ref var bucket = ref _buckets[hash % _buckets.Length];
        _entries[i] = new Entry { hashCode = hash, next = bucket, key = key, value = value };
        bucket = i;
    }

    private void Resize(int newSize)
    {
        var buckets = new int[newSize];
        Array.Fill(buckets, -1);
        Array.Resize(ref _entries, newSize);
        for (var i = 0; i < _count; i++)
        {
            ref var entry = ref _entries[i];
            if (entry.hashCode < 0)
                continue;
            ref var bucket = ref buckets[entry.hashCode % newSize];
            entry.next = bucket;
            bucket = i;
        }
        _buckets = buckets;
    }

    public bool Remove(TKey key)
    {
        var found = FindEntry(key);
        if (found < 0)
            return false;
        ref var entry = ref _entries[found];
        ref var link = ref _buckets[entry.hashCode % _buckets.Length];
        while (link != found)
            link = ref _entries[link].next;
        link = entry.next;
        entry = new Entry { hashCode = Free, next = _freeIndex };
        _freeIndex = found;
        _freeCount++;
        return true;
    }

    /// <summary>Keeps the room. Walks end at their next step.</summary>
    public void Clear()
    {
        if (_count == 0)
            return;
        Array.Fill(_buckets, -1);
        Array.Clear(_entries, 0, _count);
        _count = 0;
        _freeIndex = -1;
        _freeCount = 0;
    }
}
