/*
 * Reads, copies and writes fields that hold one value: numbers, flags, characters, texts,
 * enumerations and references to engine objects. Read takes the tag and chooses by it; a tag that
 * doesn't fit goes to FieldReader.Misfit without the place, so the field keeps its value. EnumKind
 * leaves the storage to the number kind it is given, and ReferenceKind leaves finding objects to
 * the reader and mapping them to the copier. The place must really hold the type that the kind
 * takes it for, since the Unsafe casts check nothing.
 */
using System;
using System.Globalization;
using System.Numerics;
using System.Runtime.CompilerServices;
using Brimhold.Formats.Bundles;

namespace Brimhold.Engine;

/// <summary>Numbers of all sizes. One that is too large for its field becomes the largest that fits.</summary>
internal sealed class NumberKind<T> : FieldKind where T : unmanaged, INumber<T>
{
    /// <summary>
    /// Saturating works downwards too: -5 becomes 0 in a byte. Whole numbers lose the fraction, so
    /// 2.9 becomes 2 in an int. True and false count as 1 and 0.
    /// </summary>
    public override void Read(ref byte place, ref PackedInput input, FieldReader reader)
    {
        ref var value = ref Unsafe.As<byte, T>(ref place);
        switch (input.Tag())
        {
            case ValueTag.Single: value = T.CreateSaturating(input.Single()); break;
            case ValueTag.Double: value = T.CreateSaturating(input.Double()); break;
            case ValueTag.Integer: value = T.CreateSaturating(input.Signed()); break;
            case ValueTag.True: value = T.One; break;
            case ValueTag.False: value = T.Zero; break;
            case var other: reader.Misfit(other, ref input, "a number"); break;
        }
    }

    public override void Copy(ref byte from, ref byte to, FieldCopier copier) => Unsafe.As<byte, T>(ref to) = Unsafe.As<byte, T>(ref from);

    public override void Write(ref byte place, DataWriter json)
    {
        // The invariant culture keeps the decimal sign a point on every machine; a comma would
        // break the JSON. NaN and the infinities are written as 0.
        var value = Unsafe.As<byte, T>(ref place);
        // JSON has no sign for what is no number.
        json.WriteRawValue(T.IsFinite(value) ? value.ToString(null, CultureInfo.InvariantCulture) : "0");
    }
}

internal sealed class FlagKind : FieldKind
{
    public override void Read(ref byte place, ref PackedInput input, FieldReader reader)
    {
        switch (input.Tag())
        {
            case ValueTag.True: place = 1; break;
            case ValueTag.False: place = 0; break;
            // The place is the byte of a bool, so 5 is stored as 1: true then has one form in
            // memory.
            case ValueTag.Integer: place = input.Signed() != 0 ? (byte)1 : (byte)0; break;
            case var other: reader.Misfit(other, ref input, "true or false"); break;
        }
    }

    public override void Copy(ref byte from, ref byte to, FieldCopier copier) => to = from;

    public override void Write(ref byte place, DataWriter json) => json.WriteValue(place != 0);
}

/// <summary>A character, as its code or as a text of one.</summary>
internal sealed class CharacterKind : FieldKind
{
    public override void Read(ref byte place, ref PackedInput input, FieldReader reader)
    {
        ref var value = ref Unsafe.As<byte, char>(ref place);
        switch (input.Tag())
        {
            case ValueTag.Integer: value = (char)input.Signed(); break;
            // Takes the first character and drops the rest: "yes" gives 'y'. An empty text gives
            // the zero character.
            case ValueTag.Text: value = input.Text() is { Length: > 0 } text ? text[0] : '\0'; break;
            case var other: reader.Misfit(other, ref input, "a character"); break;
        }
    }

    public override void Copy(ref byte from, ref byte to, FieldCopier copier) => Unsafe.As<byte, char>(ref to) = Unsafe.As<byte, char>(ref from);

    /// <summary>
    /// Written as its code, so 'A' becomes 65, which Read takes back as an integer.
    /// </summary>
    public override void Write(ref byte place, DataWriter json) => json.WriteValue((int)Unsafe.As<byte, char>(ref place));
}

internal sealed class TextKind : FieldKind
{
    public override void Read(ref byte place, ref PackedInput input, FieldReader reader)
    {
        switch (input.Tag())
        {
            case ValueTag.Text: Unsafe.As<byte, string>(ref place) = input.Text(); break;
            case var other: reader.Misfit(other, ref input, "a text"); break;
        }
    }

    /// <summary>
    /// Both places share one string, which is fine because strings don't change.
    /// </summary>
    public override void Copy(ref byte from, ref byte to, FieldCopier copier) =>
        Unsafe.As<byte, string?>(ref to) = Unsafe.As<byte, string?>(ref from);

    /// <summary>
    /// A null text becomes an empty one, so the two can't be told apart in the JSON.
    /// </summary>
    public override void Write(ref byte place, DataWriter json) => json.WriteValue(Unsafe.As<byte, string?>(ref place) ?? "");
}

/// <summary>Stored as a number; authors may write the member's name, or several with commas.</summary>
internal sealed class EnumKind(Type type, FieldKind number) : FieldKind
{
    public override void Read(ref byte place, ref PackedInput input, FieldReader reader)
    {
        // Keeps the position before the tag. The number kind takes the tag itself, so the input
        // must be set back before it reads.
        var start = input;
        if (input.Tag() != ValueTag.Text)
        {
            input = start;
            number.Read(ref place, ref input, reader);
            return;
        }
        var text = input.Text();
        // Enum.TryParse also accepts digits, so "3" passes even when no member has that value. The
        // member comes in a box, and the number kind copies it out of there, so that kind must
        // match the enumeration's underlying type. After a failure the field is unchanged.
        if (Enum.TryParse(type, text, ignoreCase: true, out var member))
            number.Copy(ref FieldPlace.Start(member), ref place, FieldCopier.Plain);
        else
            reader.Complain($"\"{text}\" is no member of {type.Name}");
    }

    public override void Copy(ref byte from, ref byte to, FieldCopier copier) => number.Copy(ref from, ref to, copier);

    public override void Write(ref byte place, DataWriter json) => number.Write(ref place, json);
}

/// <summary>Another engine object. Copies of it point to the copy, when that was made in the same go.</summary>
internal sealed class ReferenceKind(Type type) : FieldKind
{
    public override void Read(ref byte place, ref PackedInput input, FieldReader reader)
    {
        var tag = input.Tag();
        // Null is a value like the others and clears the field, whereas a misfit leaves the old
        // reference.
        if (tag is ValueTag.Null)
            Unsafe.As<byte, EngineObject?>(ref place) = null;
        else if (tag is ValueTag.Local or ValueTag.Asset or ValueTag.BuiltIn)
            Unsafe.As<byte, EngineObject?>(ref place) = reader.Reference(tag, ref input, type);
        else
            reader.Misfit(tag, ref input, "a reference");
    }

    /// <summary>
    /// The copier decides what the copy points to; the reference is never copied straight across
    /// here.
    /// </summary>
    public override void Copy(ref byte from, ref byte to, FieldCopier copier) =>
        Unsafe.As<byte, EngineObject?>(ref to) = copier.Map(Unsafe.As<byte, EngineObject?>(ref from));

    // The client's own JSON carries data; an engine object means nothing outside this run.
    public override void Write(ref byte place, DataWriter json) => json.WriteNull();
}
