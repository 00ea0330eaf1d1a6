/*
 * Lets one call both load and save a value: the archive's IsLoading decides the direction, and the
 * ref parameter is either filled or written. The helpers give this a common shape for single
 * elements and for keyed entries, whose key goes first. Changing an order here changes the layout
 * of the saved data.
 */
using Brimhold.Engine;
using Brimhold.Framework.Serialize;

namespace HexTiles;

/// <summary>Values that the archive itself can only write.</summary>
public static class CSerializeExtension
{
    public static void ReadWriteValue(this CSerialize ar, ref Vector2 value)
    {
        // C# evaluates arguments from left to right, so x is read before y.
        if (ar.IsLoading())
            value = new Vector2(ar.ReadFloat(0), ar.ReadFloat(0));
        else
            ar.Write(value);
    }

    public static void ReadWriteValue(this CSerialize ar, ref Vector4 value)
    {
        if (ar.IsLoading())
            value = new Vector4(ar.ReadFloat(0), ar.ReadFloat(0), ar.ReadFloat(0), ar.ReadFloat(0));
        else
            ar.Write(value);
    }
}

/// <summary>How elements and entries of a region's collections go through the archive.</summary>
public static class CSerializeHelper
{
    public static void Vector3(CSerialize ar, ref Vector3 value) => ar.ReadWriteValue(ref value);

    public static void Vector4(CSerialize ar, ref Vector4 value) => ar.ReadWriteValue(ref value);

    public static void Quaternion(CSerialize ar, ref Quaternion value) => ar.ReadWriteValue(ref value);

    public static void PointOffset(CSerialize ar, ref short key, ref Vector2 value)
    {
        ar.ReadWriteValue(ref key);
        ar.ReadWriteValue(ref value);
    }

    public static void Name(CSerialize ar, ref short key, ref string value)
    {
        // Replaces null in the caller's variable too, so the archive is never handed a null name.
        value ??= "";
        ar.ReadWriteValue(ref key);
        ar.ReadWriteValue(ref value);
    }

    /// <summary>A unit or tile under its id.</summary>
    public static void Record<T>(CSerialize ar, ref int key, ref T value) where T : ISerializable, new()
    {
        ar.ReadWriteValue(ref key);
        ar.ReadWriteValue(ref value);
    }
}
