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
/// <remarks>The format is described at <see cref="CSerialzieStream"/>.</remarks>
public partial class CSerialize : Archive<CSerialize>
{
    private static CSerialize? s_readAr;
    private static CSerialize? s_writeAr;

    private readonly CSerialzieStream m_arFile;

    public CSerialize(SerializeType arType)
        : base(arType) => m_arFile = new CSerialzieStream(arType);

    /// <summary>Reads the buffer in place, or writes over a copy of it.</summary>
    public CSerialize(SerializeType arType, byte[]? buffer, int nBufSize)
        : base(arType) => m_arFile = new CSerialzieStream(arType, buffer, nBufSize);

    /// <summary>Loads the file, if there is one; a saving archive touches it only when it is flushed.</summary>
    public CSerialize(SerializeType arType, string szFileName)
        : base(arType, szFileName)
    {
        var bytes = LoadFile();
        m_arFile = new CSerialzieStream(arType, bytes, bytes.Length);
    }

    /// <summary>Starts again, empty, with the storage and the file kept.</summary>
    public void ResetStream(SerializeType arType)
    {
        m_arType = arType;
        m_arFile.ResetStream(arType);
        SetVersion(0);
    }

    public void ResetStream(SerializeType arType, byte[]? buffer, int nBufSize)
    {
        m_arType = arType;
        m_arFile.ResetStream(arType, buffer, nBufSize);
        SetVersion(0);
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

    public override byte[] GetBuffer() => m_arFile.GetBuffer();

    public override int GetBufferSize() => m_arFile.GetBufferSize();

    private protected override void Empty() => m_arFile.Flush();
}
