using System;
using System.Reflection;
using System.Reflection.Emit;
using System.Runtime.CompilerServices;

namespace Brimhold.Engine;

/// <summary>
/// Finds fields in memory. Reading and copying thousands of components must not box every value or compile code for every
/// field, so a field is known by its distance from the start of its object's data, which never changes while the type lives.
/// </summary>
internal static class FieldPlace
{
    // Every object's data begins where this class has its only field.
    private sealed class Data
    {
        public byte First;
    }

    private static readonly FieldInfo first = typeof(Data).GetField(nameof(Data.First))!;

    /// <summary>The start of an object's data, or of the value inside a box.</summary>
    public static ref byte Start(object target) => ref Unsafe.As<Data>(target).First;

    public static ref T At<T>(ref byte start, nint distance) => ref Unsafe.As<byte, T>(ref Unsafe.AddByteOffset(ref start, distance));

    /// <summary>The distance of each field from the start. For a value type that is the start of the value.</summary>
    public static nint[] Distances(Type type, FieldInfo[] fields)
    {
        var result = new nint[fields.Length];
        if (fields.Length == 0)
            return result;
        var method = new DynamicMethod("Distances", null, [typeof(object), typeof(nint[])], typeof(FieldPlace).Module, skipVisibility: true);
        var il = method.GetILGenerator();
        for (var i = 0; i < fields.Length; i++)
        {
            // result[i] = address of the field - address of the first byte. Both stay tracked references until they are subtracted.
            il.Emit(OpCodes.Ldarg_1);
            il.Emit(OpCodes.Ldc_I4, i);
            il.Emit(OpCodes.Ldarg_0);
            if (type.IsValueType)
                il.Emit(OpCodes.Unbox, type);
            il.Emit(OpCodes.Ldflda, fields[i]);
            il.Emit(OpCodes.Ldarg_0);
            il.Emit(OpCodes.Ldflda, first);
            il.Emit(OpCodes.Sub);
            il.Emit(OpCodes.Stelem_I);
        }
        il.Emit(OpCodes.Ret);
        var probe = RuntimeHelpers.GetUninitializedObject(type);
        GC.SuppressFinalize(probe);
        method.CreateDelegate<Action<object, nint[]>>()(probe, result);
        return result;
    }
}
