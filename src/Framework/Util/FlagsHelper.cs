using System;
using System.Runtime.CompilerServices;

namespace Quarn.Base;

/// <summary>Tests and changes bits of an enumeration value. The compiled code is the plain bit operation, without boxing.</summary>
public static class FlagsHelper
{
    /// <returns>Whether the two share at least one bit.</returns>
    public static bool IsSet<T>(T flags, T flag)
        where T : struct, Enum => (Bits(flags) & Bits(flag)) != 0;

    public static void Set<T>(ref T flags, T flag)
        where T : struct, Enum => flags = Value<T>(Bits(flags) | Bits(flag));

    public static void UnSet<T>(ref T flags, T flag)
        where T : struct, Enum => flags = Value<T>(Bits(flags) & ~Bits(flag));

    private static ulong Bits<T>(T value) => Unsafe.SizeOf<T>() switch
    {
        1 => Unsafe.As<T, byte>(ref value),
        2 => Unsafe.As<T, ushort>(ref value),
        4 => Unsafe.As<T, uint>(ref value),
        _ => Unsafe.As<T, ulong>(ref value),
    };

    // The low bytes come first on every platform that runs the game.
    private static T Value<T>(ulong bits) => Unsafe.As<ulong, T>(ref bits);
}
