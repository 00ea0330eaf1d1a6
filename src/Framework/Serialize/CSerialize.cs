using System;
using System.Diagnostics.CodeAnalysis;
using Brimhold.Engine;

namespace Brimhold.Framework.Serialize;

/// <summary>A data class that stores itself: one method, which both reads and writes its fields.</summary>
public interface ISerializable
{
    void Serialize(CSerialize ar);
}

/// <summary>
/// The binary archive. One method of a data class serves loading and saving, since every <c>ReadWriteValue</c> takes its direction
/// from the archive. Missing and damaged data raise no error: values keep what they hold or take the documented default.
/// </summary>
/// <remarks>
/// A saving archive with a file must be closed: nobody else writes its last bytes when the program ends.
/// The format is described at <see cref="CSerialzieStream"/>.
/// </remarks>
[HiddenFromScripts]
public partial class CSerialize
{
    private static CSerialize? s_readAr;
    private static CSerialize? s_writeAr;

    private readonly CSerialzieStream m_arFile;
    private SerializeType m_arType;
    private string m_szFileName = "";
    private bool m_bCreate;

    /// <summary>For the data classes, which store it themselves: tells the inner ones which fields to expect.</summary>
    public int m_nVersion;

    public CSerialize(SerializeType arType)
    {
        m_arType = arType;
        m_arFile = new CSerialzieStream(arType);
        GC.SuppressFinalize(this); // there is no file to finish
    }

    /// <summary>Reads the buffer in place, or writes over a copy of it.</summary>
    public CSerialize(SerializeType arType, byte[]? buffer, int nBufSize)
    {
        m_arType = arType;
        m_arFile = new CSerialzieStream(arType, buffer, nBufSize);
        GC.SuppressFinalize(this);
    }

    /// <summary>Loads the file, if there is one; a saving archive touches it only when it is flushed.</summary>
    public CSerialize(SerializeType arType, string szFileName)
    {
        m_arType = arType;
        m_szFileName = szFileName;
        byte[] bytes = arType == SerializeType.read ? ArchiveFile.Load(szFileName) : [];
        m_arFile = new CSerialzieStream(arType, bytes, bytes.Length);
    }

    ~CSerialize()
    {
        if (!IsLoading() && m_szFileName.Length > 0) Close();
    }

    /// <summary>Starts again, empty, with the storage and the file kept.</summary>
    public void ResetStream(SerializeType arType)
    {
        m_arType = arType;
        m_arFile.ResetStream(arType);
        m_nVersion = 0;
    }

    public void ResetStream(SerializeType arType, byte[]? buffer, int nBufSize)
    {
        m_arType = arType;
        m_arFile.ResetStream(arType, buffer, nBufSize);
        m_nVersion = 0;
    }

    /// <summary>The shared loading archive, over this buffer. Main thread; it is yours until the next call.</summary>
    public static CSerialize ReadStream(byte[]? buffer, int nBuffSize)
    {
        s_readAr ??= new CSerialize(SerializeType.read);
        s_readAr.ResetStream(SerializeType.read, buffer, nBuffSize);
        return s_readAr;
    }

    /// <summary>The shared saving archive, emptied. Main thread; it is yours until the next call.</summary>
    public static CSerialize WriteStream()
    {
        s_writeAr ??= new CSerialize(SerializeType.write);
        s_writeAr.ResetStream(SerializeType.write);
        return s_writeAr;
    }

    public bool IsLoading() => m_arType == SerializeType.read;

    public void SetVersion(int nVersion) => m_nVersion = nVersion;

    public int GetVersion() => m_nVersion;

    /// <inheritdoc cref="CSerialzieStream.GetBuffer"/>
    public byte[] GetBuffer() => m_arFile.GetBuffer();

    /// <summary>The number of bytes written so far.</summary>
    public int GetBufferSize() => m_arFile.GetBufferSize();

    /// <summary>
    /// Moves the bytes to the file: in mode <c>write</c> the first flush replaces it, later ones add to it.
    /// When that fails, the old file and the bytes stay.
    /// </summary>
    public void Flush()
    {
        if (m_szFileName.Length == 0 || IsLoading()) return;
        if (ArchiveFile.Save(m_szFileName, m_arType, ref m_bCreate, GetBuffer(), GetBufferSize())) m_arFile.Flush();
    }

    public void Close()
    {
        Flush();
        m_bCreate = false;
        m_arType = SerializeType.read;
        m_szFileName = "";
        GC.SuppressFinalize(this);
    }
}
