/*
 * Converts values between the Lua stack and C# types, with one reader and one writer delegate
 * chosen for each C# type. Code that knows the type when it is compiled uses the fields of the
 * generic LuaConverter, which are filled once from Reader and Writer. Code that holds only a Type
 * goes through For, whose Boxing object forwards to those same fields. Collections, nullables and
 * table items fetch the converter of their inner type from the generic class again, so nested
 * types are resolved level by level.
 */
using System;
using System.Collections.Concurrent;
using System.Collections.Generic;
using System.Runtime.CompilerServices;

namespace Brimhold.Engine;

/// <param name="index">Counted from the bottom of the stack.</param>
internal delegate T LuaReader<T>(LuaHost host, nint state, int index);

internal delegate void LuaWriter<T>(LuaHost host, nint state, T value);

/// <summary>How values of one type cross the border, decided once.</summary>
internal static class LuaConverter<T>
{
    /// <summary>
    /// The cast holds only if Reader returns a delegate for exactly this T. A wrong choice there
    /// shows up as a failed type initialisation on first use, and again on each later use of that
    /// T.
    /// </summary>
    public static readonly LuaReader<T> Read = (LuaReader<T>)LuaConverter.Reader(typeof(T));
    public static readonly LuaWriter<T> Push = (LuaWriter<T>)LuaConverter.Writer(typeof(T));
}

/// <summary>The same for a type that is only known at run time.</summary>
internal abstract class LuaConverter
{
    private static readonly ConcurrentDictionary<Type, LuaConverter> known = [];

    public abstract void PushBoxed(LuaHost host, nint state, object value);

    public abstract object? ReadBoxed(LuaHost host, nint state, int index);

    /// <summary>
    /// Two threads that ask at once may both create a Boxing object, but one is kept and handed to
    /// both. The spare does no harm, as these objects hold no state.
    /// </summary>
    public static LuaConverter For(Type type) =>
        known.GetOrAdd(type, t => (LuaConverter)Activator.CreateInstance(typeof(Boxing<>).MakeGenericType(t))!);

    private sealed class Boxing<T> : LuaConverter
    {
        /// <summary>
        /// The cast unboxes, so the value must have exactly the type that For was given: a boxed
        /// int does not pass as long.
        /// </summary>
        public override void PushBoxed(LuaHost host, nint state, object value) => LuaConverter<T>.Push(host, state, (T)value);

        public override object? ReadBoxed(LuaHost host, nint state, int index) => LuaConverter<T>.Read(host, state, index);
    }

    /// <summary>
    /// The order of the tests matters, since the first that fits decides. Whatever none of them
    /// claims ends in ReadObject, which takes the value only if it already is of the wanted type.
    /// </summary>
    public static Delegate Reader(Type type)
    {
        // Enums must come before the switch below: GetTypeCode gives the code of the underlying
        // type, so an enum over int would get a reader for int, which is no reader for the enum.
        if (type.IsEnum)
            return Make(nameof(ReadEnum), typeof(LuaReader<>), type, type);
        if (Nullable.GetUnderlyingType(type) is { } inner)
            return Make(nameof(ReadNullable), typeof(LuaReader<>), type, inner);
        if (LuaRecord.Fits(type))
            return LuaRecord.Reader(type);
        // Delegate and MulticastDelegate themselves have no Invoke signature from which
        // LuaCallback could compile a call, so they are left to ReadObject.
        if (typeof(Delegate).IsAssignableFrom(type) && type != typeof(Delegate) && type != typeof(MulticastDelegate))
            return Make(nameof(ReadDelegate), typeof(LuaReader<>), type, type);
        // byte[] is left out because it is read from a value's bytes in the switch below, not item
        // by item from a table.
        if (type.IsSZArray && type != typeof(byte[]))
            return Make(nameof(ReadArray), typeof(LuaReader<>), type, type.GetElementType()!);
        if (type.IsConstructedGenericType)
        {
            // The question is whether a List or Dictionary could be assigned to the wanted type,
            // so interfaces are served too: IReadOnlyList of int gets a List of int. HashSet of
            // int fails the test and falls through to ReadObject.
            var arguments = type.GetGenericArguments();
            if (type.IsAssignableFrom(typeof(List<>).MakeGenericType(arguments[0])) && arguments.Length == 1)
                return Make(nameof(ReadList), typeof(LuaReader<>), type, type, arguments[0]);
            if (arguments.Length == 2 && type.IsAssignableFrom(typeof(Dictionary<,>).MakeGenericType(arguments)))
                return Make(nameof(ReadDictionary), typeof(LuaReader<>), type, type, arguments[0], arguments[1]);
        }
        return Type.GetTypeCode(type) switch
        {
            TypeCode.Boolean => (LuaReader<bool>)((_, state, index) => LuaRead.Boolean(state, index)),
            TypeCode.Char => (LuaReader<char>)((_, state, index) => LuaRead.Char(state, index)),
            TypeCode.SByte => (LuaReader<sbyte>)((_, state, index) => LuaRead.SByte(state, index)),
            TypeCode.Byte => (LuaReader<byte>)((_, state, index) => LuaRead.Byte(state, index)),
            TypeCode.Int16 => (LuaReader<short>)((_, state, index) => LuaRead.Int16(state, index)),
            TypeCode.UInt16 => (LuaReader<ushort>)((_, state, index) => LuaRead.UInt16(state, index)),
            TypeCode.Int32 => (LuaReader<int>)((_, state, index) => LuaRead.Int32(state, index)),
            TypeCode.UInt32 => (LuaReader<uint>)((_, state, index) => LuaRead.UInt32(state, index)),
            TypeCode.Int64 => (LuaReader<long>)((_, state, index) => LuaRead.Int64(state, index)),
            TypeCode.UInt64 => (LuaReader<ulong>)((_, state, index) => LuaRead.UInt64(state, index)),
            TypeCode.Single => (LuaReader<float>)((_, state, index) => LuaRead.Single(state, index)),
            TypeCode.Double => (LuaReader<double>)((_, state, index) => LuaRead.Double(state, index)),
            TypeCode.Decimal => (LuaReader<decimal>)((_, state, index) => LuaRead.Decimal(state, index)),
            TypeCode.String => (LuaReader<string?>)((_, state, index) => IsNothing(state, index) ? null : LuaRead.String(state, index)),
            _ when type == typeof(byte[]) =>
                (LuaReader<byte[]?>)((host, state, index) => host.ObjectAt(state, index) as byte[] ?? (IsNothing(state, index) ? null : LuaRead.Bytes(state, index).ToArray())),
            _ when type == typeof(object) => (LuaReader<object?>)((host, state, index) => host.ReadAny(state, index)),
            _ => Make(nameof(ReadObject), typeof(LuaReader<>), type, type),
        };
    }

    /// <summary>
    /// Enums and nullables are tested first for the same reasons as in Reader. Collections have no
    /// case here and go out through PushReference, although Reader copies tables into new ones.
    /// </summary>
    public static Delegate Writer(Type type)
    {
        if (type.IsEnum)
            return Make(nameof(PushEnum), typeof(LuaWriter<>), type, type);
        if (Nullable.GetUnderlyingType(type) is { } inner)
            return Make(nameof(PushNullable), typeof(LuaWriter<>), type, inner);
        if (LuaRecord.Fits(type))
            return LuaRecord.Writer(type);
        // A ulong keeps its bits but not its sign: ulong.MaxValue arrives in Lua as -1. A decimal
        // is rounded to the nearest double.
        return Type.GetTypeCode(type) switch
        {
            TypeCode.Boolean => (LuaWriter<bool>)((_, state, value) => LuaApi.PushBoolean(state, value ? 1 : 0)),
            TypeCode.Char => (LuaWriter<char>)((host, state, value) => host.PushString(state, value.ToString())),
            TypeCode.SByte => (LuaWriter<sbyte>)((_, state, value) => LuaApi.PushInteger(state, value)),
            TypeCode.Byte => (LuaWriter<byte>)((_, state, value) => LuaApi.PushInteger(state, value)),
            TypeCode.Int16 => (LuaWriter<short>)((_, state, value) => LuaApi.PushInteger(state, value)),
            TypeCode.UInt16 => (LuaWriter<ushort>)((_, state, value) => LuaApi.PushInteger(state, value)),
            TypeCode.Int32 => (LuaWriter<int>)((_, state, value) => LuaApi.PushInteger(state, value)),
            TypeCode.UInt32 => (LuaWriter<uint>)((_, state, value) => LuaApi.PushInteger(state, value)),
            TypeCode.Int64 => (LuaWriter<long>)((_, state, value) => LuaApi.PushInteger(state, value)),
            TypeCode.UInt64 => (LuaWriter<ulong>)((_, state, value) => LuaApi.PushInteger(state, unchecked((long)value))),
            TypeCode.Single => (LuaWriter<float>)((_, state, value) => LuaApi.PushNumber(state, value)),
            TypeCode.Double => (LuaWriter<double>)((_, state, value) => LuaApi.PushNumber(state, value)),
            TypeCode.Decimal => (LuaWriter<decimal>)((_, state, value) => LuaApi.PushNumber(state, (double)value)),
            TypeCode.String => (LuaWriter<string?>)((host, state, value) => host.PushString(state, value)),
            _ when type.IsValueType => Make(nameof(PushStruct), typeof(LuaWriter<>), type, type),
            _ => Make(nameof(PushReference), typeof(LuaWriter<>), type, type),
        };
    }

    /// <summary>
    /// Finds a private static method by name, so these names must stay without overloads. The
    /// arguments close the method and the type closes the delegate: for int[] it binds ReadArray of
    /// int to a LuaReader of int[]. If the two don't agree, CreateDelegate throws.
    /// </summary>
    private static Delegate Make(string method, Type shape, Type type, params Type[] arguments) =>
        typeof(LuaConverter).GetMethod(method, System.Reflection.BindingFlags.NonPublic | System.Reflection.BindingFlags.Static)!
            .MakeGenericMethod(arguments).CreateDelegate(shape.MakeGenericType(type));

    /// <summary>
    /// Covers both None (-1), where the stack has no such slot, and Nil (0), so an argument left
    /// out counts the same as an explicit nil.
    /// </summary>
    public static bool IsNothing(nint state, int index) => LuaApi.Kind(state, index) <= LuaKind.Nil;

    /// <summary>
    /// BitCast throws when the sizes differ, so the size of the enum picks the arm. Nothing checks
    /// that the number names a member of the enum.
    /// </summary>
    private static T ReadEnum<T>(LuaHost host, nint state, int index) where T : struct, Enum
    {
        return Unsafe.SizeOf<T>() switch
        {
            1 => Unsafe.BitCast<byte, T>(LuaRead.Byte(state, index)),
            2 => Unsafe.BitCast<short, T>(LuaRead.Int16(state, index)),
            4 => Unsafe.BitCast<int, T>(LuaRead.Int32(state, index)),
            _ => Unsafe.BitCast<long, T>(LuaRead.Int64(state, index)),
        };
    }

    /// <summary>
    /// Goes by the underlying type, not just its size, so that widening to long keeps the value: a
    /// byte of 200 is pushed as 200 and an sbyte of -1 as -1. The last arm serves the 64-bit types,
    /// where a ulong above long.MaxValue turns negative.
    /// </summary>
    private static void PushEnum<T>(LuaHost host, nint state, T value) where T : struct, Enum =>
        LuaApi.PushInteger(state, Type.GetTypeCode(typeof(T)) switch
        {
            TypeCode.SByte => Unsafe.BitCast<T, sbyte>(value),
            TypeCode.Byte => Unsafe.BitCast<T, byte>(value),
            TypeCode.Int16 => Unsafe.BitCast<T, short>(value),
            TypeCode.UInt16 => Unsafe.BitCast<T, ushort>(value),
            TypeCode.Int32 => Unsafe.BitCast<T, int>(value),
            TypeCode.UInt32 => Unsafe.BitCast<T, uint>(value),
            _ => Unsafe.BitCast<T, long>(value),
        });

    private static T? ReadNullable<T>(LuaHost host, nint state, int index) where T : struct =>
        IsNothing(state, index) ? null : LuaConverter<T>.Read(host, state, index);

    /// <summary>
    /// A missing value still pushes nil, so the stack grows by one slot either way.
    /// </summary>
    private static void PushNullable<T>(LuaHost host, nint state, T? value) where T : struct
    {
        if (value is { } present)
            LuaConverter<T>.Push(host, state, present);
        else
            LuaApi.PushNil(state);
    }

    /// <summary>
    /// A script function goes through LuaCallback.At, which gives an equal delegate for the same
    /// function while its callback lives. Anything else, such as a C# delegate coming back from the
    /// script or nil, is left to ReadObject.
    /// </summary>
    private static T? ReadDelegate<T>(LuaHost host, nint state, int index) where T : Delegate =>
        LuaApi.Kind(state, index) == LuaKind.Function ? LuaCallback.At(host, state, index).As<T>() : ReadObject<T>(host, state, index);

    /// <summary>
    /// Copies the table, so later changes to the array don't reach the script. A value that isn't a
    /// table may still be a C# array that the script holds.
    /// </summary>
    private static T[]? ReadArray<T>(LuaHost host, nint state, int index)
    {
        if (LuaApi.Kind(state, index) != LuaKind.Table)
            return ReadObject<T[]>(host, state, index);
        // The raw length ignores __len and is only sure for a sequence without gaps: with nil
        // inside, Lua may stop at any gap. Other keys are not read.
        var items = new T[(int)LuaApi.RawLength(state, index)];
        for (var i = 0; i < items.Length; i++)
            items[i] = ReadItem<T>(host, state, index, i + 1);
        return items;
    }

    private static TList? ReadList<TList, T>(LuaHost host, nint state, int index) where TList : class
    {
        if (LuaApi.Kind(state, index) != LuaKind.Table)
            return ReadObject<TList>(host, state, index);
        var count = (int)LuaApi.RawLength(state, index);
        var items = new List<T>(count);
        for (var i = 1; i <= count; i++)
            items.Add(ReadItem<T>(host, state, index, i));
        // The cast goes by way of object because the compiler can't relate TList to List; Reader
        // has already checked that it fits.
        return (TList)(object)items;
    }

    /// <summary>
    /// Reads one item by its Lua key, which counts from 1. The table's index must count from the
    /// bottom of the stack, as the item is pushed above it.
    /// </summary>
    private static T ReadItem<T>(LuaHost host, nint state, int table, int key)
    {
        // Each level of nesting keeps its item on the stack while the inner ones are read, so each
        // level asks for room before it pushes.
        if (LuaApi.Reserve(state, 8) == 0)
            throw new LuaException("The table is nested too deeply");
        LuaApi.RawGet(state, table, key);
        try
        {
            // The top is the item just pushed, and as an index from the bottom it stays right
            // while inner readers push more.
            return LuaConverter<T>.Read(host, state, LuaApi.Top(state));
        }
        catch (LuaArgumentException e)
        {
            // The inner index is a passing stack slot that means nothing to the script, so the
            // table's own index replaces it. Through nested tables the text grows from the outside
            // in, as in "item 2: item 3: ...".
            throw e.Within(table, $"item {key}");
        }
        finally
        {
            // Also runs when the read fails. It takes off one slot, so a reader has to leave the
            // stack as high as it was.
            LuaApi.Pop(state);
        }
    }

    private static TMap? ReadDictionary<TMap, TKey, TValue>(LuaHost host, nint state, int index) where TMap : class where TKey : notnull
    {
        if (LuaApi.Kind(state, index) != LuaKind.Table)
            return ReadObject<TMap>(host, state, index);
        var map = new Dictionary<TKey, TValue>();
        using var table = new LuaTable(host, host.Reference(state, index));
        // Assigning through the indexer lets two script keys that convert to the same C# key
        // overwrite each other, where Add would throw.
        table.ForEach((s, key, value) => map[LuaConverter<TKey>.Read(host, s, key)] = LuaConverter<TValue>.Read(host, s, value));
        return (TMap)(object)map;
    }

    /// <summary>
    /// The common fallback, also for the delegate and collection readers when the script gives no
    /// function or table. Nil becomes null for a reference type and a mismatch for a value type.
    /// Userdata is resolved to its object, other kinds take their plain form from ReadAny, and the
    /// result must already be a T.
    /// </summary>
    private static T? ReadObject<T>(LuaHost host, nint state, int index)
    {
        if (IsNothing(state, index))
            return typeof(T).IsValueType ? throw LuaRead.Mismatch(state, index, LuaRead.NameOf(typeof(T))) : default;
        // Anything may be wanted as the interface that its plain form has, such as IComparable.
        return (LuaApi.Kind(state, index) == LuaKind.UserData ? host.ObjectAt(state, index) : host.ReadAny(state, index)) switch
        {
            T value => value,
            LuaHost.Loosened when !typeof(T).IsValueType => default,
            _ => throw LuaRead.Mismatch(state, index, LuaRead.NameOf(typeof(T))),
        };
    }

    /// <summary>
    /// The struct constraint here and the class constraint below match the split in Writer;
    /// MakeGenericMethod throws if a type is sent to the wrong one.
    /// </summary>
    private static void PushStruct<T>(LuaHost host, nint state, T value) where T : struct => host.PushObject(state, value);

    private static void PushReference<T>(LuaHost host, nint state, T value) where T : class => host.PushAny(state, value);
}
