namespace Brimhold.Formats.Wire;

/// <summary>
/// Client and servers exchange frames: a 32-bit little-endian length field, then the message. The field counts itself;
/// servers add <see cref="CompressBit"/> when the body behind the message's head is packed.
/// </summary>
public static class Frame
{
    public const int HeaderLength = 4;

    /// <summary>By how much the length field exceeds the length of the message.</summary>
    public const int LengthOffset = 4;

    public const uint CompressBit = 1 << 24;

    /// <summary>In bytes. A length field never reaches beyond it either, or it would touch the compress bit.</summary>
    public const int LongestMessage = 0xFFFFFF;
}
