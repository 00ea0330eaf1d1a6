/*
 * Reads, copies and writes fields that hold an array or a List, through a reference to the place
 * where the list stands. ElementsKind walks the elements and passes each to the element kind,
 * while its two subclasses make the new list and show its elements as a span. Stored, a list is a
 * tag, a count and then the elements in order.
 */
using System;
using System.Collections.Generic;
using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using Brimhold.Formats.Bundles;

namespace Brimhold.Engine;

/// <summary>What arrays and lists have in common. A stored list replaces the old one whole.</summary>
internal abstract class ElementsKind<T>(FieldKind element) : FieldKind
{
    /// <summary>
    /// True for int, whose elements can be copied as one block; false for string, whose elements go
    /// through the element kind one by one.
    /// </summary>
    private static readonly bool isPlain = !RuntimeHelpers.IsReferenceOrContainsReferences<T>();

    public override void Read(ref byte place, ref PackedInput input, FieldReader reader)
    {
        var tag = input.Tag();
        if (tag != ValueTag.List)
        {
            reader.Misfit(tag, ref input, "a list");
            return;
        }
        input.Enter();
        // The new list is in the place before its first element is read, and its elements start as
        // default(T).
        foreach (ref var item in Replace(ref place, input.Count()))
            element.Read(ref Unsafe.As<T, byte>(ref item), ref input, reader);
        input.Leave();
    }

    public override void Copy(ref byte from, ref byte to, FieldCopier copier)
    {
        // Keeps null apart from an empty list: Items gives an empty span for both.
        if (Unsafe.As<byte, object?>(ref from) is null)
        {
            Unsafe.As<byte, object?>(ref to) = null;
            return;
        }
        var source = Items(ref from);
        var target = Replace(ref to, source.Length);
        if (isPlain)
        {
            source.CopyTo(target);
            return;
        }
        for (var i = 0; i < source.Length; i++)
            element.Copy(ref Unsafe.As<T, byte>(ref source[i]), ref Unsafe.As<T, byte>(ref target[i]), copier);
    }

    public override void Write(ref byte place, DataWriter json)
    {
        json.WriteStartArray();
        // A null list is written as an empty one.
        if (Unsafe.As<byte, object?>(ref place) is not null)
        {
            foreach (ref var item in Items(ref place))
                element.Write(ref Unsafe.As<T, byte>(ref item), json);
        }
        json.WriteEndArray();
    }

    /// <summary>Puts a new list of that length into the place and gives its elements.</summary>
    protected abstract Span<T> Replace(ref byte place, int count);

    protected abstract Span<T> Items(ref byte place);
}

internal sealed class ArrayKind<T>(FieldKind element) : ElementsKind<T>(element)
{
    protected override Span<T> Replace(ref byte place, int count) => Unsafe.As<byte, T[]>(ref place) = count == 0 ? [] : new T[count];

    protected override Span<T> Items(ref byte place) => Unsafe.As<byte, T[]>(ref place);
}

internal sealed class ListKind<T>(FieldKind element) : ElementsKind<T>(element)
{
    protected override Span<T> Replace(ref byte place, int count)
    {
        var list = new List<T>(count);
        // Capacity alone isn't enough: the span covers Count elements and would be empty without
        // this.
        CollectionsMarshal.SetCount(list, count);
        Unsafe.As<byte, List<T>>(ref place) = list;
        return CollectionsMarshal.AsSpan(list);
    }

    protected override Span<T> Items(ref byte place) => CollectionsMarshal.AsSpan(Unsafe.As<byte, List<T>>(ref place));
}
