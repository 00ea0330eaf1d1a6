/*
 * Saves or loads named values as text, handing each one to a single CSerialzieTextStream that does
 * the formatting and parsing. The direction is fixed at construction and given to both the base
 * class and the stream. Data classes can call ReadWriteValue for either direction, and it forwards
 * to Read or Write depending on IsLoading; collections build on the same calls by storing a count
 * first. The overrides give the base class access to the stream's bytes and let it empty the
 * stream.
 */
using System.Diagnostics.CodeAnalysis;
using Brimhold.Engine;

namespace Brimhold.Framework.Serialize;

/// <summary>
/// The archive for people: like <see cref="CSerialize"/>, but every value has a name and a line of its own. Names are not compared
/// when reading, so a data class reads its values in the order in which it writes them.
/// </summary>
/// <remarks>The format is described at <see cref="CSerialzieTextStream"/>.</remarks>
public partial class SerializeText : Archive<SerializeText>
{
    /// <summary>
    /// Holds the text and the one cursor that the calls below share, so each call continues where
    /// the last one stopped.
    /// </summary>
    private readonly CSerialzieTextStream m_arFile;

    /// <summary>
    /// Starts without text. A saving archive grows its storage as it writes; a loading one finds
    /// nothing and reads 0, false or empty values.
    /// </summary>
    public SerializeText(SerializeType arType)
        : base(arType) => m_arFile = new CSerialzieTextStream(arType);

    /// <summary>Works on a copy of the data.</summary>
    public SerializeText(SerializeType arType, byte[]? pData, int nDataSize)
        : base(arType) => m_arFile = new CSerialzieTextStream(arType, pData, nDataSize);

    /// <summary>Loads the file, if there is one; a saving archive touches it only when it is flushed.</summary>
    public SerializeText(SerializeType arType, string szFileName)
        : base(arType, szFileName)
    {
        // The base constructor has already received the file name when this runs, which LoadFile
        // depends on.
        var bytes = LoadFile();
        m_arFile = new CSerialzieTextStream(arType, bytes, bytes.Length);
    }

    /// <summary>
    /// Usually longer than the text, so use it together with GetBufferSize: the first short entry
    /// in an empty stream already allocates 4096 bytes.
    /// </summary>
    public override byte[] GetBuffer() => m_arFile.GetBuffer();

    /// <summary>
    /// Counts the whole text, not what has been read so far, so it doesn't change while an archive
    /// loads.
    /// </summary>
    public override int GetBufferSize() => m_arFile.GetBufferSize();

    /// <summary>
    /// Resets length and position but keeps the storage, which later writes fill again from the
    /// first byte.
    /// </summary>
    private protected override void Empty() => m_arFile.Flush();

    /// <summary>
    /// A Read consumes the next entry whatever its name is. Skipping a call or changing its type
    /// therefore shifts or distorts the values that follow.
    /// </summary>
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
    /// <summary>
    /// Replaces null with a text, which is empty if the entry has no value.
    /// </summary>
    public void Read(string szName, [NotNull] ref string? value) => m_arFile.ReadValue(szName, ref value);
    /// <summary>
    /// Takes its length from the line itself and assigns a new array; the elements of the old one
    /// are not reused.
    /// </summary>
    public void Read(string szName, [NotNull] ref int[]? value) => m_arFile.ReadArray(szName, ref value);
    public void Read(string szName, [NotNull] ref string[]? value) => m_arFile.ReadArray(szName, ref value);

    /// <summary>
    /// Each Write adds one line and has to produce what the Read of the same type expects, so
    /// change the two together.
    /// </summary>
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
    /// <summary>
    /// Null is written like the empty text, as a name with nothing after the colon, and so loads as
    /// "".
    /// </summary>
    public void Write(string szName, string? value) => m_arFile.WriteValue(szName, value);
    /// <summary>
    /// Null and an empty array leave the same line, and both load as an empty array.
    /// </summary>
    public void Write(string szName, int[]? value) => m_arFile.WriteArray(szName, value);
    public void Write(string szName, string?[]? value) => m_arFile.WriteArray(szName, value);

    // One call for both directions: a loading archive reads the value, a saving one writes it.

    public void ReadWriteValue(string szName, ref bool value)
    {
        // Saved as "True" or "False"; a hand-edited file may also use numbers such as 1 and 0.
        if (IsLoading())
            Read(szName, ref value);
        else
            Write(szName, value);
    }

    /// <summary>
    /// Goes through an int on loading, so a value in the range 0 to 255 comes back as it was saved.
    /// </summary>
    public void ReadWriteValue(string szName, ref byte value)
    {
        if (IsLoading())
            Read(szName, ref value);
        else
            Write(szName, value);
    }

    public void ReadWriteValue(string szName, ref short value)
    {
        if (IsLoading())
            Read(szName, ref value);
        else
            Write(szName, value);
    }

    /// <summary>
    /// Also carries the element counts of collections, so a change to this format affects those as
    /// well.
    /// </summary>
    public void ReadWriteValue(string szName, ref int value)
    {
        if (IsLoading())
            Read(szName, ref value);
        else
            Write(szName, value);
    }

    /// <summary>
    /// Formatted with the invariant culture and parsed the same way: 0.1 is stored as "0.1" on any
    /// system, and exponents are accepted on loading.
    /// </summary>
    public void ReadWriteValue(string szName, ref float value)
    {
        if (IsLoading())
            Read(szName, ref value);
        else
            Write(szName, value);
    }

    public void ReadWriteValue(string szName, ref double value)
    {
        if (IsLoading())
            Read(szName, ref value);
        else
            Write(szName, value);
    }

    /// <summary>
    /// Three numbers on one line: (1, 2.5, 3) saved as "pos" becomes "pos:1,2.5,3".
    /// </summary>
    public void ReadWriteValue(string szName, ref Vector3 value)
    {
        if (IsLoading())
            Read(szName, ref value);
        else
            Write(szName, value);
    }

    /// <summary>
    /// Stored as x, y, z and w with a closing ";", for example "rot:0,0,0,1;".
    /// </summary>
    public void ReadWriteValue(string szName, ref Quaternion value)
    {
        if (IsLoading())
            Read(szName, ref value);
        else
            Write(szName, value);
    }

    /// <summary>
    /// Stored as its edges rather than as position and size, so a rectangle from (2, 3) to (12, 8)
    /// becomes "2,3,12,8".
    /// </summary>
    public void ReadWriteValue(string szName, ref Rect value)
    {
        if (IsLoading())
            Read(szName, ref value);
        else
            Write(szName, value);
    }

    /// <summary>
    /// Stored as two corners, minimum first, with ";" between them.
    /// </summary>
    public void ReadWriteValue(string szName, ref Bounds value)
    {
        if (IsLoading())
            Read(szName, ref value);
        else
            Write(szName, value);
    }

    /// <summary>
    /// Saving leaves the variable alone, so null stays null there, while loading always assigns a
    /// text. The attribute promises just that much.
    /// </summary>
    public void ReadWriteValue(string szName, [NotNullIfNotNull(nameof(value))] ref string? value)
    {
        if (IsLoading())
            Read(szName, ref value);
        else
            Write(szName, value);
    }

    /// <summary>
    /// Keeps the elements on one line without a count, unlike SerializeArray, which stores the
    /// count as an entry of its own.
    /// </summary>
    public void ReadWriteValue(string szName, [NotNullIfNotNull(nameof(value))] ref int[]? value)
    {
        if (IsLoading())
            Read(szName, ref value);
        else
            Write(szName, value);
    }

    /// <summary>
    /// Separators inside an element are escaped, so "a,b" stays one element. Empty elements between
    /// others are lost: "a", "", "b" loads as two texts.
    /// </summary>
    public void ReadWriteValue(string szName, [NotNullIfNotNull(nameof(value))] ref string[]? value)
    {
        if (IsLoading())
            Read(szName, ref value);
        else
            Write(szName, value);
    }
}
