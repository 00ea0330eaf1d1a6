using System;
using Brimhold.Framework.Collections;

/// <summary>
/// A growable array for tables of ids: <see cref="GrowSet"/> writes at any index, and a null within the used slots is a free place
/// that <see cref="FindNextNull"/> finds.
/// </summary>
public class CMyArray<_Ty>
{
    private const int FirstGrowth = 16;

    private _Ty[] m_pData = [];
    private int m_nLeng;

    /// <returns>Above 0 when <paramref name="p1"/> belongs after <paramref name="p2"/>.</returns>
    public delegate int custom_compare<_TyParam>(_Ty p1, _Ty p2, _TyParam param);

    /// <summary>Makes room for this many elements in all, and not for more.</summary>
    public bool reserve(int nSize)
    {
        if (m_pData.Length >= nSize)
            return true;
        var grown = new _Ty[nSize];
        Array.Copy(m_pData, grown, m_nLeng);
        m_pData = grown;
        return true;
    }

    private void GrowWhenFull()
    {
        if (m_nLeng >= m_pData.Length)
            reserve(m_pData.Length == 0 ? FirstGrowth : 2 * m_pData.Length);
    }

    /// <summary>Gives up the storage too.</summary>
    public void Clear()
    {
        m_pData = [];
        m_nLeng = 0;
    }

    /// <summary>The slots keep their contents, which <see cref="GrowSet"/> may bring back.</summary>
    public void FastClear() => m_nLeng = 0;

    public void ClearAnSetNull()
    {
        Array.Clear(m_pData, 0, m_nLeng);
        m_nLeng = 0;
    }

    public int size() => m_nLeng;

    public bool IsValid(int nIndex) => (uint)nIndex < (uint)m_nLeng;

    public void push_front(_Ty value)
    {
        GrowWhenFull();
        Array.Copy(m_pData, 0, m_pData, 1, m_nLeng++);
        m_pData[0] = value;
    }

    public void push_back(_Ty value)
    {
        GrowWhenFull();
        m_pData[m_nLeng++] = value;
    }

    /// <summary>A slot of the storage, whether it is in use or not.</summary>
    public _Ty this[int nIndex]
    {
        get => m_pData[nIndex];
        set => m_pData[nIndex] = value;
    }

    public _Ty Get(int nIndex) => m_pData[nIndex];

    public void Set(int nIndex, _Ty value) => m_pData[nIndex] = value;

    public _Ty front => m_pData[0];

    public _Ty back => m_pData[m_nLeng - 1];

    public void Remove(int nIndex)
    {
        if (!IsValid(nIndex))
            return;
        m_nLeng--;
        Array.Copy(m_pData, nIndex + 1, m_pData, nIndex, m_nLeng - nIndex);
        m_pData[m_nLeng] = default!;
    }

    public void pop_front() => Remove(0);

    public void pop_back() => Remove(m_nLeng - 1);

    /// <summary>Writes at any index from 0 on, extending the array to it.</summary>
    public void GrowSet(int nIndex, _Ty value)
    {
        if (nIndex < 0)
            return;
        if (nIndex >= m_nLeng)
        {
            reserve(nIndex + 1);
            m_nLeng = nIndex + 1;
        }
        m_pData[nIndex] = value;
    }

    /// <returns>The first null at or after the index; the size when there is none.</returns>
    public int FindNextNull(int nIndex)
    {
        while (nIndex < m_nLeng && m_pData[nIndex] != null)
            nIndex++;
        return Math.Min(nIndex, m_nLeng);
    }

    /// <summary>A copy of the elements; null when there are none.</summary>
    public _Ty[]? ToArray() => m_nLeng == 0 ? null : m_pData[..m_nLeng];

    /// <inheritdoc cref="BetterList{T}.Sort"/>
    public bool Sort(Comparison<_Ty> comparer) => ExchangeSort.Sort(m_pData.AsSpan(0, m_nLeng), comparer);

    /// <inheritdoc cref="BetterList{T}.Sort"/>
    public bool Sort<_TyParam>(custom_compare<_TyParam> comparer, _TyParam param) =>
        ExchangeSort.SortInFullPasses(m_pData.AsSpan(0, m_nLeng), (p1, p2) => comparer(p1, p2, param));
}
