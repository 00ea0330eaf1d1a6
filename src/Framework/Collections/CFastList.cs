using System.Runtime.CompilerServices;

/// <summary>
/// A doubly linked list that ends in a node of its own, which holds no element. Two lists exchange their contents at once.
/// Walk it from <see cref="begin"/> until the iterator equals <see cref="end"/>.
/// </summary>
public class CFastList<T>
{
    private CFastListNode m_pHeader;
    private CFastListNode m_pEnd;
    private iterator m_pEndItera;
    private int m_nCount;

    public CFastList()
    {
        m_pEnd = new CFastListNode();
        m_pEnd.m_pLast = m_pEnd;
        m_pHeader = m_pEnd;
        m_pEndItera = new iterator(m_pEnd);
    }

    public int size() => m_nCount;

    /// <summary>The default value on an empty list.</summary>
    public T front() => m_pHeader.m_value;

    /// <inheritdoc cref="front"/>
    public T back() => m_pEnd.m_pLast!.m_value;

    public CFastListNode front_ptr() => m_pHeader;

    /// <summary>The node after the last element.</summary>
    public CFastListNode back_ptr() => m_pEnd;

    public void push_back(T value) => push_back(new CFastListNode { m_value = value });

    /// <summary>Takes in a node made elsewhere, with the element that it holds.</summary>
    public void push_back(CFastListNode pNode)
    {
        if (m_nCount == 0)
        {
            pNode.m_pLast = null;
            m_pHeader = pNode;
        }
        else
        {
            pNode.m_pLast = m_pEnd.m_pLast;
            m_pEnd.m_pLast!.m_pNext = pNode;
        }
        pNode.m_pNext = m_pEnd;
        m_pEnd.m_pLast = pNode;
        m_nCount++;
    }

    public void pop_front()
    {
        if (m_nCount < 1)
            return;
        m_pHeader = m_pHeader.m_pNext!;
        // Without this cut every element that ever passed through would stay in memory, each held by the one after it.
        m_pHeader.m_pLast = m_pHeader == m_pEnd ? m_pEnd : null;
        m_nCount--;
    }

    public void pop_back()
    {
        if (m_nCount > 0)
            erase(m_pEnd.m_pLast!);
    }

    /// <param name="itWhere">Must stand in this list; at its end nothing happens.</param>
    public void erase(iterator itWhere)
    {
        if (itWhere.ptr() != m_pEnd)
            erase(itWhere.ptr()!);
    }

    private void erase(CFastListNode node)
    {
        if (node == m_pHeader)
        {
            pop_front();
        }
        else
        {
            node.m_pLast!.m_pNext = node.m_pNext;
            node.m_pNext!.m_pLast = node.m_pLast;
            m_nCount--;
        }
        node.m_pLast = null;
        node.m_pNext = null;
    }

    /// <summary>Unlinks all elements.</summary>
    public void clear()
    {
        while (m_nCount > 0)
            pop_back();
    }

    public void swap(CFastList<T> other)
    {
        (m_pHeader, other.m_pHeader) = (other.m_pHeader, m_pHeader);
        (m_pEnd, other.m_pEnd) = (other.m_pEnd, m_pEnd);
        (m_pEndItera, other.m_pEndItera) = (other.m_pEndItera, m_pEndItera);
        (m_nCount, other.m_nCount) = (other.m_nCount, m_nCount);
    }

    public iterator begin() => new(m_pHeader);

    /// <summary>The same object each time: it must not be moved.</summary>
    public iterator end() => m_pEndItera;

    public class CFastListNode
    {
        public CFastListNode? m_pLast;
        public CFastListNode? m_pNext;
        public T m_value = default!;
    }

    /// <summary>A place in a list. <c>++</c> moves the object itself; iterators are equal when they stand on the same node.</summary>
    public class @iterator
    {
        private CFastListNode? m_pNode;

        public iterator()
        {
        }

        public iterator(CFastListNode? pNode) => m_pNode = pNode;

        public T value => m_pNode!.m_value;

        public CFastListNode? ptr() => m_pNode;

        public static iterator operator ++(iterator it)
        {
            it.m_pNode = it.m_pNode?.m_pNext;
            return it;
        }

        public static bool operator ==(iterator? a, iterator? b) => a is null || b is null ? ReferenceEquals(a, b) : a.m_pNode == b.m_pNode;

        public static bool operator !=(iterator? a, iterator? b) => !(a == b);

        public override bool Equals(object? obj) => obj is iterator other && this == other;

        public override int GetHashCode() => RuntimeHelpers.GetHashCode(this);
    }
}

/// <summary>Lets any number of threads append and one thread take everything appended so far, without holding the others up.</summary>
public class CThreadFastList<T>
{
    private readonly CFastList<T> m_List = new();

    /// <param name="nMaxCount">The value is dropped when the list holds so many already; 0 for no limit.</param>
    public void push_back(T value, int nMaxCount)
    {
        var node = new CFastList<T>.CFastListNode { m_value = value };
        lock (this)
        {
            if (nMaxCount < 1 || m_List.size() < nMaxCount)
                m_List.push_back(node);
        }
    }

    /// <summary>Replaces the content of the consumer's own list with what was appended since the last call.</summary>
    public void pop_list(CFastList<T> sList)
    {
        sList.clear();
        lock (this)
            m_List.swap(sList);
    }
}
