using System;
using Brimhold.Engine;

namespace Brimhold.Toolkit.Hud;

/// <summary>Puts two numbers of half precision into the bits of one float, as the labels' shader takes them.</summary>
public static class HudUtils
{
    private const ushort Infinity = 0x7C00, NotANumber = 0x7E00;

    /// <param name="a">Goes to the high half.</param>
    public static float ToOneFloat(float a, float b) => BitConverter.UInt32BitsToSingle((uint)ToHalf(a) << 16 | ToHalf(b));

    /// <returns>the high half and the low half</returns>
    public static Vector2 ToTowFloat(float fv)
    {
        var bits = BitConverter.SingleToUInt32Bits(fv);
        return new Vector2((float)BitConverter.UInt16BitsToHalf((ushort)(bits >> 16)), (float)BitConverter.UInt16BitsToHalf((ushort)bits));
    }

    /// <returns>red and green, blue and alpha</returns>
    public static Vector2 ColorToFloat(Color color) => new(ToOneFloat(color.r, color.g), ToOneFloat(color.b, color.a));

    /// <summary>Rounds ties away from zero, where the runtime's own conversion takes the even neighbour.</summary>
    private static ushort ToHalf(float value)
    {
        const uint smallestNormal = 0x38800000, rebias = 0x38000000, halfStep = 0x1000;
        if (float.IsNaN(value))
            return NotANumber;
        var bits = BitConverter.SingleToUInt32Bits(value);
        var sign = bits >> 16 & 0x8000;
        var size = bits & 0x7FFFFFFF;
        // What is too small for an exponent counts steps of 2 to the power of -24.
        var half = size < smallestNormal
            ? (uint)Math.Round(Math.Abs((double)value) * (1 << 24), MidpointRounding.AwayFromZero)
            : Math.Min(size - rebias + halfStep >> 13, Infinity);
        return (ushort)(sign | half);
    }
}
