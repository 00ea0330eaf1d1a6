using System;
using System.IO;
using System.Runtime.CompilerServices;
using Brimhold.Formats.Bundles;
using Brimhold.Formats.Content;

namespace Brimhold.Engine;

/// <summary>
/// Turns the client's own data into JSON and back, by the names of public fields. An absent key leaves its field as it is, an
/// unknown one is passed over, a list is replaced whole, enumerations are numbers. Fields marked as not stored are never touched.
/// May be called from any thread.
/// </summary>
public static class JsonMap
{
    /// <summary>Without blanks.</summary>
    public static string ToJson(object? value)
    {
        if (value is null)
            return "null";
        var text = new StringWriter();
        using (var json = new DataWriter(text))
            KindOf(value.GetType()).Write(ref PlaceOf(ref value), json);
        return text.ToString();
    }

    /// <exception cref="FormatException">The text is no JSON.</exception>
    public static T FromJson<T>(string json) => (T)FromJson(json, typeof(T));

    /// <exception cref="FormatException">The text is no JSON.</exception>
    public static object FromJson(string json, Type type)
    {
        var value = type.IsArray ? Array.CreateInstance(type.GetElementType()!, 0) : StoredFields.OfPlainData(type).Create();
        Read(json, ref value);
        return value;
    }

    /// <summary>Overwrites the fields that the text names. A boxed value type is changed inside its box.</summary>
    /// <exception cref="FormatException">The text is no JSON; the object is then unchanged.</exception>
    public static void Fill(string json, object target)
    {
        ArgumentNullException.ThrowIfNull(target);
        Read(json, ref target);
    }

    private static void Read(string json, ref object target)
    {
        var names = new PackedNamesWriter();
        var output = new PackedOutput();
        new ValueWriter(names, output).Value(TextForm.ReadPlain(json));

        var type = target.GetType();
        var input = new PackedInput(output.Written);
        var reader = new FieldReader(new ShapeLinks(names.ToNames()), () => $"JSON for a {type.Name}");
        KindOf(type).Read(ref PlaceOf(ref target!), ref input, reader);
    }

    // Inside data an engine object is a reference; as the data itself it is a record like any other.
    private static FieldKind KindOf(Type type) =>
        (typeof(EngineObject).IsAssignableFrom(type) ? new RecordKind(type, plainData: true) : FieldKind.Of(type, marked: true, plainData: true))
        ?? throw new NotSupportedException($"{type} can't be turned into JSON");

    private static ref byte PlaceOf(ref object value)
    {
        if (value.GetType().IsValueType)
            return ref FieldPlace.Start(value);
        return ref Unsafe.As<object, byte>(ref value);
    }
}
