/*
 * Turns single Lua stack slots into C# values and raises an argument exception, built by Mismatch,
 * when a value doesn't fit. The integer readers go through Whole, which takes the 64-bit value,
 * and then apply their own range; the text readers go through Bytes, which looks straight into
 * Lua's memory. No reader pops its slot, so the caller keeps charge of the stack.
 */
using System;
using System.Runtime.CompilerServices;
using System.Text;

namespace Brimhold.Engine;

/// <summary>
/// Plain values from the stack. Whole floats pass for integers; anything else that would lose something is refused.
/// </summary>
internal static unsafe class LuaRead
{
    private const int MostNested = 500;

    /// <summary>
    /// By Lua's rule nil and false are false and everything else is true, even 0 and an empty text,
    /// so no kind is refused.
    /// </summary>
    public static bool Boolean(nint state, int index) => LuaApi.ToBoolean(state, index) != 0;

    public static long Int64(nint state, int index) => Whole(state, index, "integer");

    /// <summary>Also takes the unsigned form of the same 32 bits, since hashes and masks come in both.</summary>
    public static int Int32(nint state, int index)
    {
        var value = Whole(state, index, "32-bit integer");
        // Accepts -2147483648 to 4294967295. The upper half wraps: 4294967295 becomes -1.
        return value is >= int.MinValue and <= uint.MaxValue ? unchecked((int)value) : throw Mismatch(state, index, "32-bit integer");
    }

    /// <summary>
    /// Going through Int32 gives the same range, so -1 becomes 4294967295.
    /// </summary>
    public static uint UInt32(nint state, int index) => unchecked((uint)Int32(state, index));

    /// <summary>
    /// Lua's integers are signed, so values from 2^63 on arrive as negative ones: -1 stands for the
    /// highest ulong.
    /// </summary>
    public static ulong UInt64(nint state, int index) => unchecked((ulong)Int64(state, index));

    public static short Int16(nint state, int index) => Narrow<short>(state, index, short.MinValue, short.MaxValue);

    public static ushort UInt16(nint state, int index) => Narrow<ushort>(state, index, 0, ushort.MaxValue);

    public static sbyte SByte(nint state, int index) => Narrow<sbyte>(state, index, sbyte.MinValue, sbyte.MaxValue);

    public static byte Byte(nint state, int index) => Narrow<byte>(state, index, 0, byte.MaxValue);

    public static double Double(nint state, int index)
    {
        int ok;
        var value = LuaApi.ToNumber(state, index, &ok);
        return ok != 0 ? value : throw Mismatch(state, index, "number");
    }

    /// <summary>
    /// Rounds to the nearest float instead of refusing.
    /// </summary>
    public static float Single(nint state, int index) => (float)Double(state, index);

    /// <summary>
    /// Integers skip the way through double, which can't hold each one above 2^53 exactly.
    /// </summary>
    public static decimal Decimal(nint state, int index) =>
        LuaApi.IsInteger(state, index) != 0 ? Int64(state, index) : (decimal)Double(state, index);

    /// <summary>A text of one character, or its number.</summary>
    public static char Char(nint state, int index)
    {
        // Checked first because Bytes takes numbers as text too: 65 has to give 'A', not fail as
        // the two characters "65".
        if (LuaApi.Kind(state, index) == LuaKind.Number)
            return (char)UInt16(state, index);
        // Length counts UTF-16 units, so a character that needs a surrogate pair is refused.
        return String(state, index) is { Length: 1 } text ? text[0] : throw Mismatch(state, index, "one character");
    }

    public static string String(nint state, int index) => Encoding.UTF8.GetString(Bytes(state, index));

    /// <summary>A text for a library that may read brackets by recursion: too many would end the process.</summary>
    public static string? FlatString(nint state, int index)
    {
        if (LuaConverter.IsNothing(state, index))
            return null;
        var depth = 0;
        foreach (var character in Bytes(state, index))
        {
            // The depth rises at opening brackets alone; 500 within each other pass, the next one
            // raises. Kinds aren't matched and brackets inside quotes count too. Looking at bytes
            // is enough, since UTF-8 doesn't use these values within longer characters.
            if (character is (byte)'(' or (byte)'[' or (byte)'{' && ++depth > MostNested)
                throw new LuaUsageException("the text has too many brackets within each other");
            if (character is (byte)')' or (byte)']' or (byte)'}')
                depth--;
        }
        return String(state, index);
    }

    /// <summary>The string's bytes, valid while it stays on the stack.</summary>
    public static ReadOnlySpan<byte> Bytes(nint state, int index)
    {
        // Lua gives no bytes for other kinds, so they must be refused before the span is made.
        if (LuaApi.Kind(state, index) is not (LuaKind.String or LuaKind.Number))
            throw Mismatch(state, index, "string");
        nuint length;
        var bytes = LuaApi.ToBytes(state, index, &length);
        return new ReadOnlySpan<byte>(bytes, (int)length);
    }

    public static LuaArgumentException Mismatch(nint state, int index, string wanted) => new(index, $"{wanted} expected, got {KindName(state, index)}");

    /// <summary>What scripts call a type: <c>function</c> and <c>table</c> where they give one of these for it.</summary>
    public static string NameOf(Type type) =>
        typeof(Delegate).IsAssignableFrom(type) ? "function" : type.IsArray || type.IsConstructedGenericType ? "table" : type == typeof(string) ? "string" : type.Name;

    /// <summary>
    /// Floats are named apart so that a refused 1.5 reads "integer expected, got a float".
    /// </summary>
    public static string KindName(nint state, int index) => LuaApi.Kind(state, index) switch
    {
        LuaKind.None or LuaKind.Nil => "nothing",
        LuaKind.Number when LuaApi.IsInteger(state, index) == 0 => "a float",
        LuaKind.Pointer or LuaKind.UserData => "an object",
        var kind => kind.ToString().ToLowerInvariant(),
    };

    private static long Whole(nint state, int index, string wanted)
    {
        int ok;
        var value = LuaApi.ToInteger(state, index, &ok);
        return ok != 0 ? value : throw Mismatch(state, index, wanted);
    }

    private static T Narrow<T>(nint state, int index, long min, long max) where T : unmanaged
    {
        var value = Whole(state, index, typeof(T).Name);
        // Reads the low bytes of the long, which relies on little-endian memory. The range check
        // before it ensures that the bytes cut off hold nothing but the sign. Unlike Int32 it
        // doesn't wrap: -1 is no byte.
        return value >= min && value <= max ? Unsafe.As<long, T>(ref value) : throw Mismatch(state, index, typeof(T).Name);
    }
}
