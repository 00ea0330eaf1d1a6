using System;
using System.Collections.Concurrent;
using System.Collections.Generic;
using System.Linq;
using System.Reflection;
using Brimhold.Formats.Bundles;

namespace Brimhold.Engine;

/// <summary>
/// How values of one type are read, copied and written where they stand. A place is a reference to the value itself,
/// be it a field, an array's element or the inside of a box.
/// </summary>
internal abstract class FieldKind
{
    private static readonly ConcurrentDictionary<(Type, bool Marked, bool PlainData), FieldKind?> known = new();

    /// <summary>Reads a packed value. What doesn't fit leaves the place as it is.</summary>
    public abstract void Read(ref byte place, ref PackedInput input, FieldReader reader);

    public abstract void Copy(ref byte from, ref byte to, FieldCopier copier);

    public abstract void Write(ref byte place, DataWriter json);

    /// <param name="marked">The field itself is marked as stored, so its class needs no mark.</param>
    /// <returns>null for types that aren't stored.</returns>
    public static FieldKind? Of(Type type, bool marked, bool plainData) =>
        known.TryGetValue((type, marked, plainData), out var kind) ? kind : known.GetOrAdd((type, marked, plainData), Create);

    private static FieldKind? Create((Type Type, bool Marked, bool PlainData) key)
    {
        var (type, marked, plainData) = key;
        if (type.IsEnum)
            return new EnumKind(type, Of(Enum.GetUnderlyingType(type), marked, plainData)!);
        if (type.IsPrimitive)
            return Primitive(type);
        if (type == typeof(string))
            return new TextKind();
        if (typeof(EngineObject).IsAssignableFrom(type))
            return new ReferenceKind(type);
        if (type.IsArray && type.GetArrayRank() == 1)
            return List(typeof(ArrayKind<>), type.GetElementType()!);
        if (type.IsGenericType && type.GetGenericTypeDefinition() == typeof(List<>))
            return List(typeof(ListKind<>), type.GetGenericArguments()[0]);
        if (typeof(Delegate).IsAssignableFrom(type) || type.IsInterface || type.IsPointer || type.IsByRefLike || StoredFields.IsOfRuntime(type))
            return null;
        if (type == typeof(Color))
            return new ColorKind();
        if (type == typeof(Color32))
            return new ByteColorKind();
        if (type == typeof(Quaternion))
            return new RotationKind();
        if (type.IsValueType)
            return Make(typeof(StructKind<>), type, plainData);
        return marked || plainData || IsRecord(type) ? new RecordKind(type, plainData) : null;

        FieldKind? List(Type kind, Type element) => Of(element, marked, plainData) is { } inner ? Make(kind, element, inner) : null;
    }

    /// <summary>
    /// Plain classes must say that they are meant to be stored. Otherwise copying a living component would copy
    /// everything that its public fields lead to.
    /// </summary>
    private static bool IsRecord(Type type)
    {
        if (type.IsDefined(typeof(SerializableAttribute), false))
            return true;
        for (var at = type; at is not null; at = at.BaseType)
        {
            if (at.GetFields(BindingFlags.Instance | BindingFlags.NonPublic | BindingFlags.Public | BindingFlags.DeclaredOnly)
                .Any(f => f.IsDefined(typeof(StoredAttribute))))
                return true;
        }
        return false;
    }

    private static FieldKind? Primitive(Type type) => Type.GetTypeCode(type) switch
    {
        TypeCode.Boolean => new FlagKind(),
        TypeCode.Char => new CharacterKind(),
        TypeCode.SByte => new NumberKind<sbyte>(),
        TypeCode.Byte => new NumberKind<byte>(),
        TypeCode.Int16 => new NumberKind<short>(),
        TypeCode.UInt16 => new NumberKind<ushort>(),
        TypeCode.Int32 => new NumberKind<int>(),
        TypeCode.UInt32 => new NumberKind<uint>(),
        TypeCode.Int64 => new NumberKind<long>(),
        TypeCode.UInt64 => new NumberKind<ulong>(),
        TypeCode.Single => new NumberKind<float>(),
        TypeCode.Double => new NumberKind<double>(),
        _ => null,
    };

    private static FieldKind Make(Type kind, Type argument, object given) =>
        (FieldKind)Activator.CreateInstance(kind.MakeGenericType(argument), given)!;
}
