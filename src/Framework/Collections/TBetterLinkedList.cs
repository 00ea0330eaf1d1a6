/*
 * Keeps elements in a chain of nodes that runs from head to last, with count kept in step.
 * Additions go through AddNode, which hands the new node to InsertNodeToEmptyList or
 * InsertAfterNode; removals, Pop included, end in the Remove that takes a node, which relinks the
 * neighbours and then wipes the node. Clear wipes the nodes one after another, while Dispose only
 * forgets them. The enumerator remembers the count it started with and compares it when Current is
 * read. Nothing here locks, so threads that share a list must take turns.
 */
using System;
using System.Collections;
using System.Collections.Generic;
using Quarn.Base;
using Quarn.Runtime.Util;

namespace Quarn.Runtime.Collections;

/// <summary>A place in a <see cref="TBetterLinkedList{T}"/>. Whoever keeps it can remove its element at once.</summary>
public class TBetterLinkedListNode<T>(T value)
{
    internal TBetterLinkedListNode<T>? next;
    internal TBetterLinkedListNode<T>? previous;
    internal T item = value;

    public TBetterLinkedListNode<T>? Next => next;

    public TBetterLinkedListNode<T>? Previous => previous;

    public T Value
    {
        get => item;
        set => item = value;
    }

    /// <summary>
    /// Wiping the item stops a node that someone still keeps from holding on to the element. The
    /// links go as well, so a caller who removes nodes during a walk must read Next before the
    /// removal.
    /// </summary>
    internal void Invalidate()
    {
        item = default!;
        next = null;
        previous = null;
    }
}

/// <summary>A doubly linked list that grows at its end and is also a stack. Misuse is reported on the console, not thrown.</summary>
public class TBetterLinkedList<T> : ICollection<T>, IPool<T>, IDisposable
{
    private TBetterLinkedListNode<T>? head;
    private TBetterLinkedListNode<T>? last;
    private int count;

    public TBetterLinkedList()
    {
    }

    public TBetterLinkedList(IEnumerable<T> collection)
    {
        if (collection == null)
            ThrowHelper.ThrowArgumentNullException(ExceptionArgument.collection);
        foreach (var item in collection!)
            Add(item);
    }

    public TBetterLinkedListNode<T>? First => head;

    public TBetterLinkedListNode<T>? Last => last;

    public int Count => count;

    public bool IsReadOnly => false;

    public TBetterLinkedListNode<T> AddNode(T value)
    {
        var node = new TBetterLinkedListNode<T>(value);
        if (last == null)
            InsertNodeToEmptyList(node);
        else
            InsertAfterNode(last, node);
        return node;
    }

    internal void InsertNodeToEmptyList(TBetterLinkedListNode<T> newNode)
    {
        newNode.next = null;
        newNode.previous = null;
        head = last = newNode;
        count++;
    }

    internal void InsertAfterNode(TBetterLinkedListNode<T> node, TBetterLinkedListNode<T> newNode)
    {
        if (node == last)
            last = newNode;
        // The old successor must be linked back before node.next is overwritten below. With B put
        // between A and C: C.previous becomes B, B.next becomes C, A.next becomes B and B.previous
        // becomes A.
        if (node.next != null)
            node.next.previous = newNode;
        newNode.next = node.next;
        node.next = newNode;
        newNode.previous = node;
        count++;
    }

    public void Add(T value) => AddNode(value);

    public void Push(T t) => Add(t);

    public T? Pop()
    {
        if (last == null)
            return default;
        // Read first, because Remove resets the node's item to the default value.
        var item = last.item;
        Remove(last);
        return item;
    }

    public T? Peek() => last == null ? default : last.item;

    /// <summary>
    /// Walks from the head, so the cost grows with the length and the first of several equal
    /// elements is found.
    /// </summary>
    public TBetterLinkedListNode<T>? Find(T value)
    {
        var node = head;
        while (node != null && !EqualityComparer<T>.Default.Equals(node.item, value))
            node = node.next;
        return node;
    }

    public bool Contains(T value) => Find(value) != null;

    public bool Remove(T value) => Remove(Find(value));

    /// <param name="node">Must be in this list.</param>
    public bool Remove(TBetterLinkedListNode<T>? node)
    {
        if (node == null)
            return false;
        // For a sole node this test and the next both hold, and head and last both become null, as
        // AddNode expects of an empty list.
        if (node == head)
            head = node.next;
        if (node == last)
            last = node.previous;
        if (node.previous != null)
            node.previous.next = node.next;
        if (node.next != null)
            node.next.previous = node.previous;
        node.Invalidate();
        count--;
        return true;
    }

    public void CopyTo(T[] array, int index)
    {
        // With count 3 and five slots, index 2 passes (5 - 2 = 3) and index 3 is refused. An index
        // equal to the array's length is refused even for an empty list.
        if (index < 0 || index >= array.Length || array.Length - index < count)
        {
            ThrowHelper.ThrowArgumentOutOfRangeException(ExceptionArgument.startIndex, ExceptionResource.Argument_InvalidOffLen);
            return;
        }
        for (var node = head; node != null; node = node.next)
            array[index++] = node.item;
    }

    public void Clear()
    {
        while (head != null)
        {
            var node = head;
            head = node.next;
            node.Invalidate();
        }
        Dispose();
    }

    /// <summary>Drops the nodes at once. They keep their links and elements.</summary>
    public void Dispose()
    {
        head = null;
        last = null;
        count = 0;
    }

    public IEnumerator<T> GetEnumerator() => new Enumerator(this);

    IEnumerator IEnumerable.GetEnumerator() => new Enumerator(this);

    /// <summary>Reports a changed number of elements when the current one is read.</summary>
    public struct Enumerator : IEnumerator<T>
    {
        private TBetterLinkedList<T>? list;
        private TBetterLinkedListNode<T>? node;
        private int index;
        private int count;

        public Enumerator(TBetterLinkedList<T> list)
        {
            this.list = list;
            index = -1;
            count = list.count;
        }

        public readonly T Current
        {
            get
            {
                if (index < 0 || index >= count || list?.count != count)
                    ThrowHelper.ThrowInvalidOperationException(ExceptionResource.InvalidOperation_EnumOpCantHappen);
                return node == null ? default! : node.item;
            }
        }

        readonly object? IEnumerator.Current => Current;

        public bool MoveNext()
        {
            // Stops at the remembered count. After Dispose that count is 0, so the forgotten list
            // is not touched.
            if (++index >= count)
                return false;
            node = index == 0 ? list!.head : node?.next;
            return true;
        }

        /// <summary>
        /// The remembered count stays as it was at construction, so a restart does not accept a
        /// changed number of elements.
        /// </summary>
        public void Reset()
        {
            node = null;
            index = -1;
        }

        public void Dispose()
        {
            Reset();
            list = null;
            count = 0;
        }
    }
}
