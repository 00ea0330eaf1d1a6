using System;
using System.Collections.Generic;
using System.IO;
using Brimhold.Engine;
using Brimhold.Formats;

namespace Brimhold.Framework.Serialize;

/// <summary>
/// What the binary and the text archive have in common: their direction, their file, the version of their data, and the way of
/// collections through them. A failure of the file is logged, and the archive goes on without it.
/// </summary>
/// <typeparam name="TArchive">The archive's own class, which the callbacks get.</typeparam>
[HiddenFromScripts]
public abstract class Archive<TArchive>
    where TArchive : Archive<TArchive>
{
    /// <summary>Collections with more entries than this are damaged.</summary>
    private const uint MaxCount = 1 << 20;

    private protected SerializeType m_arType;
    private string m_szFileName;
    private bool m_bCreate;
    private int m_nVersion;

    private protected Archive(SerializeType arType, string szFileName = "")
    {
        m_arType = arType;
        m_szFileName = szFileName;
        if (string.IsNullOrEmpty(szFileName))
            GC.SuppressFinalize(this); // there is no file to finish
    }

    ~Archive() => Close();

    /// <summary>Reads or writes one element.</summary>
    public delegate void SerializeArrayNode<T>(TArchive ar, ref T value);

    /// <summary>Reads or writes one key and its value.</summary>
    public delegate void SerializeIterator<TKey, TValue>(TArchive ar, ref TKey key, ref TValue value);

    public bool IsLoading() => m_arType == SerializeType.read;

    /// <summary>For the data classes, which store the version themselves: tells the inner ones which fields to expect.</summary>
    public void SetVersion(int nVersion) => m_nVersion = nVersion;

    public int GetVersion() => m_nVersion;

    /// <summary>The storage itself, of which the first <see cref="GetBufferSize"/> bytes have been written.</summary>
    public abstract byte[] GetBuffer();

    /// <summary>The number of bytes written so far.</summary>
    public abstract int GetBufferSize();

    /// <summary>Empties the stream once its bytes are in the file.</summary>
    private protected abstract void Empty();

    /// <summary>The content of the file that the archive loads; nothing for a saving archive, which touches its file only when it is flushed.</summary>
    private protected byte[] LoadFile()
    {
        try
        {
            return IsLoading() && File.Exists(m_szFileName) ? File.ReadAllBytes(m_szFileName) : [];
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            EngineLog.Error($"The archive {m_szFileName} can't be read: {e.Message}");
            return [];
        }
    }

    /// <summary>
    /// Moves the bytes to the file: in mode <c>write</c> the first flush replaces it, later ones add to it.
    /// When that fails, the old file and the bytes stay.
    /// </summary>
    public void Flush()
    {
        if (m_szFileName.Length == 0 || IsLoading())
            return;
        var replace = m_arType == SerializeType.write && !m_bCreate;
        if (!replace && GetBufferSize() == 0)
            return;
        try
        {
            if (replace)
                WholeFile.Write(m_szFileName, GetBuffer(), GetBufferSize());
            else
                WholeFile.Append(m_szFileName, GetBuffer(), GetBufferSize());
        }
        catch (Exception e) // also from the finaliser's thread, where it would end the process
        {
            EngineLog.Error($"The archive {m_szFileName} can't be written: {e.Message}");
            return;
        }
        m_bCreate |= replace;
        Empty();
    }

    /// <summary>Every saving archive with a file needs it: nobody else writes its last bytes when the program ends.</summary>
    public void Close()
    {
        Flush();
        m_bCreate = false;
        m_arType = SerializeType.read;
        m_szFileName = "";
        GC.SuppressFinalize(this);
    }

    private protected static int LimitCount(int count) => (uint)count <= MaxCount ? count : 0;

    /// <summary>Saving passes the elements through the callback, loading so many new ones; those that it leaves empty are left out.</summary>
    private protected void Transfer<T>(List<T> list, int count, SerializeArrayNode<T> serializeFunc, Func<T> create)
    {
        if (!IsLoading())
        {
            for (var i = 0; i < list.Count; i++)
            {
                var item = list[i];
                serializeFunc((TArchive)this, ref item);
            }
            return;
        }
        list.Clear();
        for (; count > 0; count--)
        {
            var item = create();
            serializeFunc((TArchive)this, ref item);
            if (item != null)
                list.Add(item);
        }
    }

    /// <summary>The same for entries. Of equal keys the last one stays.</summary>
    private protected void Transfer<TKey, TValue>(Dictionary<TKey, TValue> map, int count, SerializeIterator<TKey, TValue> serializeFunc)
        where TKey : notnull
    {
        if (!IsLoading())
        {
            foreach ((var k, var v) in map)
            {
                var key = k;
                var value = v;
                serializeFunc((TArchive)this, ref key, ref value);
            }
            return;
        }
        map.Clear();
        for (; count > 0; count--)
        {
            TKey key = default!;
            TValue value = default!;
            serializeFunc((TArchive)this, ref key, ref value);
            if (key != null && value != null)
                map[key] = value;
        }
    }
}
