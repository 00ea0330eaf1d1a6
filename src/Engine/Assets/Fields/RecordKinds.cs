/*
 * Reads, copies and writes fields that are made of other fields: value types where they stand,
 * classes through the reference in the field. Read takes the tag, enters the record, reads its
 * shape, links that to the StoredFields of the type and lets FieldReader fill the fields; the load
 * hook runs last. The colour and rotation kinds build on StructKind and change what happens with a
 * record of a certain shape, and for colours also with a text. Writing ends in
 * RecordKind.WriteFields for structs and classes alike.
 */
using System;
using System.Runtime.CompilerServices;
using Brimhold.Formats.Bundles;
using Brimhold.Formats.Content;

namespace Brimhold.Engine;

/// <summary>A value type: vectors, rectangles and the client's own. Its fields are set where they stand.</summary>
internal class StructKind<T>(bool plainData) : FieldKind where T : struct
{
    private StoredFields? fields;

    /// <summary>
    /// Worked out at first use and kept. If two threads come here at once, both get the same
    /// object, as StoredFields keeps one for each type and mode.
    /// </summary>
    private StoredFields Fields => fields ??= plainData ? StoredFields.OfPlainData(typeof(T)) : StoredFields.Of(typeof(T));

    public override void Read(ref byte place, ref PackedInput input, FieldReader reader)
    {
        var tag = input.Tag();
        if (tag == ValueTag.Record)
        {
            input.Enter();
            // The shape is read before the call is made, so ReadFields starts behind it, at the
            // value of the first field.
            ReadFields(ref place, ref input, reader, reader.Shape(ref input));
            input.Leave();
        }
        else
        {
            ReadOther(ref place, tag, ref input, reader);
        }
    }

    /// <summary>
    /// Overrides get the shape while no field value has been read yet, so they can choose by its
    /// names how to go on.
    /// </summary>
    protected virtual void ReadFields(ref byte place, ref PackedInput input, FieldReader reader, ShapeLink shape)
    {
        reader.Fields(ref place, ref input, shape.For(Fields));
        if (Unsafe.As<byte, T>(ref place) is IStoredHooks hooks)
        {
            // The hook works on a box, which then holds the result.
            StoredHooks.AfterLoad(hooks);
            Unsafe.As<byte, T>(ref place) = (T)hooks;
        }
    }

    protected virtual void ReadOther(ref byte place, ValueTag tag, ref PackedInput input, FieldReader reader) =>
        reader.Misfit(tag, ref input, $"a {typeof(T).Name}");

    public override void Copy(ref byte from, ref byte to, FieldCopier copier)
    {
        // Without references the whole value is copied, fields that aren't stored included. With
        // references the loop below copies the stored fields alone, and the others in the target
        // stay as they were.
        if (!RuntimeHelpers.IsReferenceOrContainsReferences<T>())
        {
            Unsafe.As<byte, T>(ref to) = Unsafe.As<byte, T>(ref from);
            return;
        }
        foreach (var field in Fields.All)
            field.Kind.Copy(ref Unsafe.AddByteOffset(ref from, field.Distance), ref Unsafe.AddByteOffset(ref to, field.Distance), copier);
    }

    public override void Write(ref byte place, DataWriter json) => RecordKind.WriteFields(ref place, Fields, json);
}

/// <summary>A colour as a record, or as <c>#RRGGBB</c>, <c>#RRGGBBAA</c> or a name. Without "a" it is opaque.</summary>
internal sealed class ColorKind() : StructKind<Color>(false)
{
    protected override void ReadFields(ref byte place, ref PackedInput input, FieldReader reader, ShapeLink shape)
    {
        // Must come before the base call, which leaves alone what the shape doesn't name. A record
        // with r, g and b thus ends with a = 1, whatever alpha the field had before.
        if (!shape.Names("a"))
            Unsafe.As<byte, Color>(ref place).a = 1;
        base.ReadFields(ref place, ref input, reader, shape);
    }

    protected override void ReadOther(ref byte place, ValueTag tag, ref PackedInput input, FieldReader reader)
    {
        if (tag != ValueTag.Text)
            base.ReadOther(ref place, tag, ref input, reader);
        else if (Parse(ref input, reader) is { } color)
            Unsafe.As<byte, Color>(ref place) = color;
    }

    /// <summary>
    /// Expects that the Text tag has been taken already. After a complaint it gives null, and both
    /// callers then leave the field as it was.
    /// </summary>
    internal static Color? Parse(ref PackedInput input, FieldReader reader)
    {
        var text = input.Text();
        if (Color.TryParse(text, out var color))
            return color;
        // The "!" relies on ColorForm.Fault having a message for each text that Color.TryParse
        // refuses, so the two must agree.
        reader.Complain(ColorForm.Fault(text)!);
        return null;
    }
}

/// <summary>The same with bytes: 0 to 255.</summary>
internal sealed class ByteColorKind() : StructKind<Color32>(false)
{
    protected override void ReadFields(ref byte place, ref PackedInput input, FieldReader reader, ShapeLink shape)
    {
        // 255 is opaque here, as 1 is for Color. It is set first for the same reason: the base
        // call overwrites it only when the shape names "a".
        if (!shape.Names("a"))
            Unsafe.As<byte, Color32>(ref place).a = 255;
        base.ReadFields(ref place, ref input, reader, shape);
    }

    protected override void ReadOther(ref byte place, ValueTag tag, ref PackedInput input, FieldReader reader)
    {
        // A text is parsed as a Color, and the assignment below converts it to bytes.
        if (tag != ValueTag.Text)
            base.ReadOther(ref place, tag, ref input, reader);
        else if (ColorKind.Parse(ref input, reader) is { } color)
            Unsafe.As<byte, Color32>(ref place) = color;
    }
}

/// <summary>A rotation as a quaternion, or without "w" as Euler angles in degrees.</summary>
internal sealed class RotationKind() : StructKind<Quaternion>(false)
{
    protected override void ReadFields(ref byte place, ref PackedInput input, FieldReader reader, ShapeLink shape)
    {
        if (shape.Names("w"))
        {
            base.ReadFields(ref place, ref input, reader, shape);
            return;
        }
        // Starts at zero, so an angle that is left out counts as 0 and not as what the field held:
        // a record with just y = 90 gives Euler(0, 90, 0).
        var degrees = default(Vector3);
        reader.Fields(ref Unsafe.As<Vector3, byte>(ref degrees), ref input, shape.For(StoredFields.Of(typeof(Vector3))));
        Unsafe.As<byte, Quaternion>(ref place) = Quaternion.Euler(degrees.x, degrees.y, degrees.z);
    }
}

/// <summary>A plain class. In lists its elements may be of subclasses, which the stored form then names.</summary>
internal sealed class RecordKind(Type type, bool plainData) : FieldKind
{
    /// <summary>
    /// Callers pass the class of the object itself, not the declared one, so that the fields of a
    /// subclass are included.
    /// </summary>
    private StoredFields FieldsOf(Type actual) => plainData ? StoredFields.OfPlainData(actual) : StoredFields.Of(actual);

    public override void Read(ref byte place, ref PackedInput input, FieldReader reader)
    {
        ref var target = ref Unsafe.As<byte, object?>(ref place);
        var tag = input.Tag();
        if (tag == ValueTag.Null)
        {
            target = null;
            return;
        }
        if (tag != ValueTag.Record)
        {
            reader.Misfit(tag, ref input, $"a {type.Name}");
            return;
        }
        input.Enter();
        // A class name in the shape forces a new object even when the field holds one. Without a
        // name an existing object is filled in place and keeps its identity.
        var shape = reader.Shape(ref input);
        // What the constructor has put there keeps the fields that the stored form leaves out.
        if (target is null || shape.Class.Length > 0)
            target = Create(shape, reader);
        // Create has complained and the field is now null. The values are still run through the
        // reader, linked to no fields, so that the input ends up behind the record.
        if (target is null)
        {
            reader.Fields(ref place, ref input, shape.For(null));
        }
        else
        {
            var made = target;
            reader.Fields(ref FieldPlace.Start(made), ref input, shape.For(FieldsOf(made.GetType())));
            StoredHooks.AfterLoad(made);
        }
        input.Leave();
    }

    /// <summary>
    /// The source's own class picks the fields, so an object of a subclass is copied with the
    /// fields that the declared type doesn't have.
    /// </summary>
    public override void Copy(ref byte from, ref byte to, FieldCopier copier)
    {
        var source = Unsafe.As<byte, object?>(ref from);
        Unsafe.As<byte, object?>(ref to) = source is null ? null : copier.Record(source, FieldsOf(source.GetType()));
    }

    public override void Write(ref byte place, DataWriter json)
    {
        if (Unsafe.As<byte, object?>(ref place) is not { } value)
        {
            json.WriteNull();
            return;
        }
        // Comes before the fields are written, so that what the hook changes in the object gets
        // into the JSON.
        StoredHooks.BeforeSave(value);
        WriteFields(ref FieldPlace.Start(value), FieldsOf(value.GetType()), json);
    }

    /// <summary>
    /// The distances count from start, which is the struct's own place or FieldPlace.Start of an
    /// object. Nothing checks that fields belong to the type that stands there; the caller must see
    /// to it.
    /// </summary>
    public static void WriteFields(ref byte start, StoredFields fields, DataWriter json)
    {
        json.WriteStartObject();
        foreach (var field in fields.All)
        {
            json.WritePropertyName(field.Name);
            field.Kind.Write(ref Unsafe.AddByteOffset(ref start, field.Distance), json);
        }
        json.WriteEndObject();
    }

    /// <summary>
    /// Gives null after a complaint when the named class isn't found or the class is abstract.
    /// </summary>
    private object? Create(ShapeLink shape, FieldReader reader)
    {
        var wanted = type;
        if (shape.Class.Length > 0)
        {
            wanted = ClassNames.Find(shape.Class, type);
            if (wanted is null)
            {
                reader.Complain($"there is no class {shape.Class} that is a {type.Name}");
                return null;
            }
        }
        // Also reached when the shape names no class and the declared type itself is abstract.
        if (wanted.IsAbstract)
        {
            reader.Complain($"{wanted.Name} is abstract: \"$type\" must name a subclass");
            return null;
        }
        return FieldsOf(wanted).Create();
    }
}
