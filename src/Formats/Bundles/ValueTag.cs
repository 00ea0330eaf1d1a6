namespace Brimhold.Formats.Bundles;

/// <summary>The first byte of every packed value. The numbers are part of the bundle format.</summary>
public enum ValueTag : byte
{
    Null = 0,
    False = 1,
    True = 2,
    /// <summary>A whole number in as few bytes as it needs.</summary>
    Integer = 3,
    /// <summary>A number that 32 bits hold exactly.</summary>
    Single = 4,
    Double = 5,
    Text = 6,
    List = 7,
    /// <summary>A shape (class and field names, see <see cref="Shape"/>) and then the fields' values in that order.</summary>
    Record = 8,
    /// <summary>An object or component of the same asset, by its place there: all objects first, then all components.</summary>
    Local = 9,
    Asset = 10,
    BuiltIn = 11,
}
