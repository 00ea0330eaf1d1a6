using System;
using System.Diagnostics.CodeAnalysis;
using Brimhold.Engine;

namespace Brimhold.Framework.Serialize;

/// <summary>
/// The archive for people: like <see cref="CSerialize"/>, but every value has a name and a line of its own. Names are not compared
/// when reading, so a data class reads its values in the order in which it writes them.
/// </summary>
/// <remarks>
/// A saving archive with a file must be closed: nobody else writes its last lines when the program ends.
/// The format is described at <see cref="CSerialzieTextStream"/>.
/// </remarks>
[HiddenFromScripts]
public partial class SerializeText
{
    private readonly CSerialzieTextStream m_arFile;
    private SerializeType m_arType;
    private string m_szFileName = "";
    private bool m_bCreate;

    /// <inheritdoc cref="CSerialize.m_nVersion"/>
    public int m_nVersion;

    public SerializeText(SerializeType arType)
    {
        m_arType = arType;
        m_arFile = new CSerialzieTextStream(arType);
        GC.SuppressFinalize(this); // there is no file to finish
    }

    /// <summary>Works on a copy of the data.</summary>
    public SerializeText(SerializeType arType, byte[]? pData, int nDataSize)
    {
        m_arType = arType;
        m_arFile = new CSerialzieTextStream(arType, pData, nDataSize);
        GC.SuppressFinalize(this);
    }

    /// <summary>Loads the file, if there is one; a saving archive touches it only when it is flushed.</summary>
    public SerializeText(SerializeType arType, string szFileName)
    {
        m_arType = arType;
        m_szFileName = szFileName;
        byte[] bytes = arType == SerializeType.read ? ArchiveFile.Load(szFileName) : [];
        m_arFile = new CSerialzieTextStream(arType, bytes, bytes.Length);
    }

    ~SerializeText()
    {
        if (!IsLoading() && m_szFileName.Length > 0) Close();
    }

    public bool IsLoading() => m_arType == SerializeType.read;

    public void SetVersion(int nVersion) => m_nVersion = nVersion;

    public int GetVersion() => m_nVersion;

    /// <inheritdoc cref="CSerialzieTextStream.GetBuffer"/>
    public byte[] GetBuffer() => m_arFile.GetBuffer();

    /// <summary>The number of bytes written so far.</summary>
    public int GetBufferSize() => m_arFile.GetBufferSize();

    /// <inheritdoc cref="CSerialize.Flush"/>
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

    public void Read(string szName, ref bool value) => m_arFile.ReadValue(szName, ref value);
    public void Read(string szName, ref byte value) => m_arFile.ReadValue(szName, ref value);
    public void Read(string szName, ref short value) => m_arFile.ReadValue(szName, ref value);
    public void Read(string szName, ref int value) => m_arFile.ReadValue(szName, ref value);
    public void Read(string szName, ref float value) => m_arFile.ReadValue(szName, ref value);
    public void Read(string szName, ref double value) => m_arFile.ReadValue(szName, ref value);
    public void Read(string szName, ref Vector3 value) => m_arFile.ReadValue(szName, ref value);
    public void Read(string szName, ref Quaternion value) => m_arFile.ReadValue(szName, ref value);
    public void Read(string szName, ref Rect value) => m_arFile.ReadValue(szName, ref value);
    public void Read(string szName, ref Bounds value) => m_arFile.ReadValue(szName, ref value);
    public void Read(string szName, [NotNull] ref string? value) => m_arFile.ReadValue(szName, ref value);
    public void Read(string szName, [NotNull] ref int[]? value) => m_arFile.ReadArray(szName, ref value);
    public void Read(string szName, [NotNull] ref string[]? value) => m_arFile.ReadArray(szName, ref value);

    public void Write(string szName, bool value) => m_arFile.WriteValue(szName, value);
    public void Write(string szName, byte value) => m_arFile.WriteValue(szName, value);
    public void Write(string szName, short value) => m_arFile.WriteValue(szName, value);
    public void Write(string szName, int value) => m_arFile.WriteValue(szName, value);
    public void Write(string szName, float value) => m_arFile.WriteValue(szName, value);
    public void Write(string szName, double value) => m_arFile.WriteValue(szName, value);
    public void Write(string szName, Vector3 value) => m_arFile.WriteValue(szName, value);
    public void Write(string szName, Quaternion value) => m_arFile.WriteValue(szName, value);
    public void Write(string szName, Rect value) => m_arFile.WriteValue(szName, value);
    public void Write(string szName, Bounds value) => m_arFile.WriteValue(szName, value);
    public void Write(string szName, string? value) => m_arFile.WriteValue(szName, value);
    public void Write(string szName, int[]? value) => m_arFile.WriteArray(szName, value);
    public void Write(string szName, string?[]? value) => m_arFile.WriteArray(szName, value);

    // One call for both directions: a loading archive reads the value, a saving one writes it.

    public void ReadWriteValue(string szName, ref bool value)
    {
        if (IsLoading()) Read(szName, ref value);
        else Write(szName, value);
    }

    public void ReadWriteValue(string szName, ref byte value)
    {
        if (IsLoading()) Read(szName, ref value);
        else Write(szName, value);
    }

    public void ReadWriteValue(string szName, ref short value)
    {
        if (IsLoading()) Read(szName, ref value);
        else Write(szName, value);
    }

    public void ReadWriteValue(string szName, ref int value)
    {
        if (IsLoading()) Read(szName, ref value);
        else Write(szName, value);
    }

    public void ReadWriteValue(string szName, ref float value)
    {
        if (IsLoading()) Read(szName, ref value);
        else Write(szName, value);
    }

    public void ReadWriteValue(string szName, ref double value)
    {
        if (IsLoading()) Read(szName, ref value);
        else Write(szName, value);
    }

    public void ReadWriteValue(string szName, ref Vector3 value)
    {
        if (IsLoading()) Read(szName, ref value);
        else Write(szName, value);
    }

    public void ReadWriteValue(string szName, ref Quaternion value)
    {
        if (IsLoading()) Read(szName, ref value);
        else Write(szName, value);
    }

    public void ReadWriteValue(string szName, ref Rect value)
    {
        if (IsLoading()) Read(szName, ref value);
        else Write(szName, value);
    }

    public void ReadWriteValue(string szName, ref Bounds value)
    {
        if (IsLoading()) Read(szName, ref value);
        else Write(szName, value);
    }

    public void ReadWriteValue(string szName, [NotNullIfNotNull(nameof(value))] ref string? value)
    {
        if (IsLoading()) Read(szName, ref value);
        else Write(szName, value);
    }

    public void ReadWriteValue(string szName, [NotNullIfNotNull(nameof(value))] ref int[]? value)
    {
        if (IsLoading()) Read(szName, ref value);
        else Write(szName, value);
    }

    public void ReadWriteValue(string szName, [NotNullIfNotNull(nameof(value))] ref string[]? value)
    {
        if (IsLoading()) Read(szName, ref value);
        else Write(szName, value);
    }
}
