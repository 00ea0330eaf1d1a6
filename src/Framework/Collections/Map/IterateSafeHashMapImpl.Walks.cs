using System.Collections;
using System.Collections.Generic;

namespace Quarn.Runtime.Collections.Map;

public partial class IterateSafeHashMapImpl<TKey, TValue>
{
    /// <summary>The walks that are open, so that they can be ended. Made with the first of them.</summary>
    private List<Iterator>? IteratorList;

    public Enumerator GetEnumerator() => new(new Iterator(this), false);

    /// <summary>Ends all open walks. A walk that is reset begins anew.</summary>
    public void KillIterators()
    {
        foreach (var iterator in IteratorList ?? [])
            iterator.Kill();
    }

    /// <summary>Goes through the slots in order, whatever happens to the table meanwhile.</summary>
    internal sealed class Iterator(IterateSafeHashMapImpl<TKey, TValue> context)
    {
        private int cursor = -1;
        private bool isKill;

        /// <summary>The pair as it was when the walk reached it.</summary>
        public KeyValuePair<TKey, TValue> Current { get; private set; }

        public bool IsBegin() => isKill || cursor < 0;

        public bool IsEnd() => isKill || cursor >= context._count;

        public bool MoveNext()
        {
            Current = default;
            do
            {
                cursor++;
                if (IsEnd())
                    return false;
            }
            while (context._entries[cursor].hashCode < 0);
            ref var entry = ref context._entries[cursor];
            Current = new KeyValuePair<TKey, TValue>(entry.key, entry.value);
            return true;
        }

        public void Reset()
        {
            cursor = -1;
            isKill = false;
        }

        public void Kill() => isKill = true;

        public void Register() => (context.IteratorList ??= []).Add(this);

        public void Unregister() => context.IteratorList?.Remove(this);
    }

    /// <summary>Walks the pairs. It must be disposed, or the table keeps it.</summary>
    public sealed class Enumerator : IEnumerator<KeyValuePair<TKey, TValue>>, IDictionaryEnumerator
    {
        internal readonly Iterator Iterator;
        private readonly bool _isDicEntry;

        /// <param name="isDicEntry">Whether the untyped view shows dictionary entries in place of pairs.</param>
        internal Enumerator(Iterator iterator, bool isDicEntry)
        {
            Iterator = iterator;
            _isDicEntry = isDicEntry;
            iterator.Register();
        }

        public KeyValuePair<TKey, TValue> Current => Iterator.Current;

        object IEnumerator.Current => _isDicEntry ? Entry : Current;

        // An untyped entry allows a null key, though its constructor says otherwise.
        public DictionaryEntry Entry => new(Current.Key!, Current.Value);

        public object Key => Current.Key!;

        public object? Value => Current.Value;

        public bool MoveNext() => Iterator.MoveNext();

        public void Reset() => Iterator.Reset();

        public void Dispose() => Iterator.Unregister();
    }
}
