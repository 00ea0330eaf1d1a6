/*
 * Presents the hash table through the standard dictionary interfaces, typed and untyped, and
 * through live collections of its keys and values. Writes end in the table's Modify or Remove, and
 * copying goes through CopyEach, which picks the wanted part of each used slot. Enumerators are
 * built on the table's Iterator: creating one registers the walk, so that KillIterators can end
 * it, and Dispose takes it off the list again. Untyped members test or cast what they are given,
 * and misfits lead to null, false or no action.
 */
using System;
using System.Collections;
using System.Collections.Generic;
using System.Threading;

namespace Quarn.Runtime.Collections.Map;

// The table as other kinds of collection. The views work on the table itself and, like it, raise no errors of their own.
public partial class IterateSafeHashMapImpl<TKey, TValue> : IDictionary<TKey, TValue>, IReadOnlyDictionary<TKey, TValue>, IDictionary
{
    /// <summary>
    /// Made on first request by a compare-exchange, so threads that race for it get the same
    /// object: the loser receives the winner's and drops its own.
    /// </summary>
    private object? _syncRoot;
    private KeyCollection? _keys;
    private ValueCollection? _values;

    /// <summary>
    /// Made once and kept. It holds no keys itself but reads the table at each call, so it never
    /// goes stale.
    /// </summary>
    public KeyCollection Keys => _keys ??= new KeyCollection(this);

    public ValueCollection Values => _values ??= new ValueCollection(this);

    ICollection<TKey> IDictionary<TKey, TValue>.Keys => Keys;
    ICollection<TValue> IDictionary<TKey, TValue>.Values => Values;
    IEnumerable<TKey> IReadOnlyDictionary<TKey, TValue>.Keys => Keys;
    IEnumerable<TValue> IReadOnlyDictionary<TKey, TValue>.Values => Values;
    ICollection IDictionary.Keys => Keys;
    ICollection IDictionary.Values => Values;

    public bool IsReadOnly => false;
    bool IDictionary.IsFixedSize => false;
    bool ICollection.IsSynchronized => false;

    /// <summary>For callers that share the table between threads; the table itself never takes it.</summary>
    public object SyncRoot => _syncRoot ?? Interlocked.CompareExchange(ref _syncRoot, new object(), null) ?? _syncRoot;

    /// <summary>
    /// Replaces the value of a present key, where a Dictionary would throw.
    /// </summary>
    public void Add(KeyValuePair<TKey, TValue> pair) => Modify(pair.Key, pair.Value);

    public bool Contains(KeyValuePair<TKey, TValue> pair) =>
        TryGetValue(pair.Key, out var value) && EqualityComparer<TValue>.Default.Equals(value, pair.Value);

    /// <summary>Only when the key has this value.</summary>
    public bool Remove(KeyValuePair<TKey, TValue> pair) => Contains(pair) && Remove(pair.Key);

    public void CopyTo(KeyValuePair<TKey, TValue>[] array, int arrayIndex) => CopyEach(static (key, value) => new(key, value), array, arrayIndex);

    /// <summary>Copies something of each pair, in the order of the slots.</summary>
    private void CopyEach<T>(Func<TKey, TValue, T> select, T[] array, int index)
    {
        // Free slots lie below _count too and must be skipped. The index moves just for pairs, so
        // the copy has no gaps: with slots 0 and 2 in use, slot 1 free and index 5, the pairs go
        // to 5 and 6. The array needs room for Count items from the index on.
        for (var i = 0; i < _count; i++)
        {
            if (_entries[i].hashCode >= 0)
                array[index++] = select(_entries[i].key, _entries[i].value);
        }
    }

    /// <summary>The same for arrays of any class; it stops quietly at the first item that the array can't hold.</summary>
    private void CopyUntyped(Func<TKey, TValue, object?> select, Array array, int index)
    {
        // Arrays of value types, such as int[], are not object arrays, so nothing is copied to
        // them. A string[] passes this test and fails at the first item that isn't a string; the
        // items before it stay written.
        if (array is not object?[] objects)
            return;
        try
        {
            CopyEach(select, objects, index);
        }
        catch (ArrayTypeMismatchException)
        {
        }
    }

    void ICollection.CopyTo(Array array, int index)
    {
        // Pairs and dictionary entries are structs, so their arrays would be turned away by
        // CopyUntyped and need branches of their own.
        if (array is KeyValuePair<TKey, TValue>[] pairs)
            CopyTo(pairs, index);
        else if (array is DictionaryEntry[] entries)
            CopyEach(static (key, value) => new DictionaryEntry(key!, value), entries, index);
        else
            CopyUntyped(static (key, value) => new KeyValuePair<TKey, TValue>(key, value), array, index);
    }

    IEnumerator<KeyValuePair<TKey, TValue>> IEnumerable<KeyValuePair<TKey, TValue>>.GetEnumerator() => GetEnumerator();

    IEnumerator IEnumerable.GetEnumerator() => GetEnumerator();

    /// <summary>
    /// With true, the untyped Current gives a DictionaryEntry, which callers of IDictionary expect,
    /// in place of a pair.
    /// </summary>
    IDictionaryEnumerator IDictionary.GetEnumerator() => new Enumerator(new Iterator(this), true);

    object? IDictionary.this[object key]
    {
        // Null can mean a key of the wrong type, a missing key or a stored null; Contains tells
        // the last from the others.
        get => key is TKey typed && TryGetValue(typed, out var value) ? value : null;
        set => ((IDictionary)this).Add(key, value);
    }

    void IDictionary.Add(object key, object? value)
    {
        try
        {
            // The casts throw on a wrong type, and on null for a plain value type. The catch also
            // covers a comparer that refuses the key; Modify hashes before it changes anything, so
            // the table is then as it was.
            Modify((TKey)key, (TValue)value!);
        }
        catch (Exception)
        {
            // Keys and values that don't fit are ignored.
        }
    }

    void IDictionary.Remove(object key)
    {
        if (key is TKey typed)
            Remove(typed);
    }

    bool IDictionary.Contains(object key) => key is TKey typed && ContainsKey(typed);

    /// <summary>One side of all pairs. It can't be changed: attempts do nothing.</summary>
    public abstract class View<T>(IterateSafeHashMapImpl<TKey, TValue> hashMap) : ICollection<T>, ICollection
    {
        private protected readonly IterateSafeHashMapImpl<TKey, TValue> _hashMap = hashMap;

        private protected abstract T Select(TKey key, TValue value);

        public abstract bool Contains(T item);

        public int Count => _hashMap.Count;
        public bool IsReadOnly => true;
        public bool IsSynchronized => false;
        public object SyncRoot => _hashMap.SyncRoot;

        public void Add(T item)
        {
        }

        public bool Remove(T item) => false;

        public void Clear()
        {
        }

        public void CopyTo(T[] array, int index) => _hashMap.CopyEach(Select, array, index);

        void ICollection.CopyTo(Array array, int index)
        {
            if (array is T[] typed)
                CopyTo(typed, index);
            else
                _hashMap.CopyUntyped((key, value) => Select(key, value), array, index);
        }

        public Enumerator GetEnumerator() => new(this, new Iterator(_hashMap));

        IEnumerator<T> IEnumerable<T>.GetEnumerator() => GetEnumerator();

        IEnumerator IEnumerable.GetEnumerator() => GetEnumerator();

        /// <summary>Copies of an enumerator share their walk.</summary>
        public readonly struct Enumerator : IEnumerator<T>
        {
            private readonly View<T> view;
            private readonly Iterator Iterator;

            internal Enumerator(View<T> view, Iterator iterator)
            {
                this.view = view;
                Iterator = iterator;
                // The walk stays in the table's list until Dispose. A foreach sees to that; code
                // that calls MoveNext itself must dispose too.
                iterator.Register();
            }

            /// <summary>
            /// Shows the pair as it was when the walk reached it, even if it has been changed or
            /// removed since. Before the first MoveNext and after the end it selects from a default
            /// pair.
            /// </summary>
            public T Current => view.Select(Iterator.Current.Key, Iterator.Current.Value);

            object? IEnumerator.Current => Current;

            public bool MoveNext() => Iterator.MoveNext();

            public void Reset() => Iterator.Reset();

            public void Dispose() => Iterator.Unregister();
        }
    }

    public sealed class KeyCollection(IterateSafeHashMapImpl<TKey, TValue> hashMap) : View<TKey>(hashMap)
    {
        private protected override TKey Select(TKey key, TValue value) => key;

        /// <summary>
        /// Finds the key by its hash, while the Contains of the value collection has to compare
        /// slot by slot.
        /// </summary>
        public override bool Contains(TKey item) => _hashMap.ContainsKey(item);
    }

    public sealed class ValueCollection(IterateSafeHashMapImpl<TKey, TValue> hashMap) : View<TValue>(hashMap)
    {
        private protected override TValue Select(TKey key, TValue value) => value;

        public override bool Contains(TValue item) => _hashMap.ContainsValue(item);
    }
}
