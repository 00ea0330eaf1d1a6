/*
 * Walks JSON token by token and builds the content model from it: a list of ContentObject for
 * scenes and templates, or a single ContentValue. The public methods open a reader and hand
 * Objects or Value to Guard, which steps to the first token, runs them and turns reader errors
 * into ContentException. The reading methods share one forward-only reader and one convention: a
 * method starts with the reader on the first token of its value and leaves it on the last. Fields
 * and Items step from one value to the next, so a method that breaks the convention shifts
 * everything after it.
 */
using System;
using System.Collections.Generic;
using System.Globalization;
using System.IO;
using System.Numerics;
using System.Text;
using Newtonsoft.Json;

namespace Brimhold.Formats.Content;

/// <summary>
/// Reads the JSON that authors write into the document model. It knows the shape of the files and no class of the program.
/// Numbers are read exactly, comments are allowed, and every fault names its line.
/// </summary>
public sealed class TextForm : IDisposable
{
    /// <summary>
    /// Value calls itself for nested lists and records, so this bounds the call stack too. The
    /// reader throws on deeper input, and Guard makes a ContentException of that.
    /// </summary>
    private const int DeepestNesting = 64;

    private readonly JsonTextReader reader;
    /// <summary>
    /// When true, $type names the type of a record, and a record with just a ref, asset or builtin
    /// field can become a reference. When false, these are ordinary fields.
    /// </summary>
    private readonly bool references;

    private TextForm(TextReader text, bool references)
    {
        this.references = references;
        // If dates were parsed, a text that looks like one would arrive as a Date token and Text
        // would refuse it. Value unboxes fractions with a cast to double, so they must arrive as
        // doubles.
        reader = new JsonTextReader(text)
        {
            DateParseHandling = DateParseHandling.None,
            FloatParseHandling = FloatParseHandling.Double,
            Culture = CultureInfo.InvariantCulture,
            MaxDepth = DeepestNesting,
        };
    }

    /// <summary>Reads a <c>.scene.json</c> or <c>.template.json</c> file.</summary>
    public static List<ContentObject> ReadObjects(byte[] file)
    {
        using var form = Open(file);
        return form.Guard(form.Objects);
    }

    /// <summary>Reads a file that holds one value, such as <c>bundles.json</c>.</summary>
    public static ContentValue ReadValue(byte[] file)
    {
        using var form = Open(file);
        return form.Guard(form.Value);
    }

    /// <summary>Reads plain JSON data: objects with one field called <c>ref</c> or <c>asset</c> are records like all others.</summary>
    public static ContentValue ReadPlain(string json)
    {
        // A StringReader leaves a leading byte order mark in the text, so it is cut off here; the
        // StreamReader in Open skips it by itself.
        using var form = new TextForm(new StringReader(json.TrimStart('\uFEFF')), references: false);
        return form.Guard(form.Value);
    }

    public void Dispose() => ((IDisposable)reader).Dispose();

    private static TextForm Open(byte[] file) =>
        new(new StreamReader(new MemoryStream(file, writable: false), Encoding.UTF8), references: true);

    /// <summary>
    /// Runs one reading method over the whole input. An empty file already fails at the first Next,
    /// and after the value only comments may follow.
    /// </summary>
    private T Guard<T>(Func<T> read)
    {
        try
        {
            Next();
            var result = read();
            while (reader.Read())
            {
                if (reader.TokenType != JsonToken.Comment)
                    throw Fault("there is more after the end");
            }
            return result;
        }
        catch (JsonReaderException e)
        {
            throw new ContentException(Plain(e), e.LineNumber);
        }
    }

    // The reader's message ends in "Path 'a.b', line 3, position 7."; the line is told apart from it.
    private static string Plain(JsonReaderException e)
    {
        if (e.Message.StartsWith("After parsing a value", StringComparison.Ordinal))
            return $"a comma or a closing bracket is missing after {e.Path}";
        var path = e.Message.IndexOf(" Path '", StringComparison.Ordinal);
        return path < 0 ? e.Message : e.Message[..path];
    }

    private List<ContentObject> Objects()
    {
        var objects = new List<ContentObject>();
        Fields(name =>
        {
            if (name == "objects")
                Items(() => objects.Add(Object()));
            else
                throw Fault($"\"{name}\" is unknown here; a scene or template has \"objects\"");
        });
        return objects;
    }

    private ContentObject Object()
    {
        // Taken before Fields moves the reader on, so it is the line where the object opens, not
        // where it ends.
        var line = reader.LineNumber;
        // These values stand for fields that are left out. When a field is given twice the last
        // one counts, except for components, which add up.
        int? id = null, parent = null;
        string name = "GameObject", layer = "", tag = "";
        var active = true;
        var components = new List<ContentComponent>();
        Fields(field =>
        {
            switch (field)
            {
                case "id": id = Whole(); break;
                // Null is the same as leaving the parent out; for id it is a fault.
                case "parent": parent = reader.TokenType == JsonToken.Null ? null : Whole(); break;
                case "name": name = Text(); break;
                case "active": active = Flag(); break;
                // A layer may be a number or a name and is kept as text either way: 8 becomes "8".
                case "layer": layer = reader.TokenType == JsonToken.Integer ? Whole().ToString(CultureInfo.InvariantCulture) : Text(); break;
                case "tag": tag = Text(); break;
                case "components": Items(() => components.Add(Component())); break;
                default: throw Fault($"\"{field}\" is unknown in an object");
            }
        });
        var result = new ContentObject { Id = id, Parent = parent, Name = name, Active = active, Layer = layer, Tag = tag, Line = line };
        result.Components.AddRange(components);
        return result;
    }

    private ContentComponent Component()
    {
        var line = reader.LineNumber;
        int? id = null;
        string? type = null;
        bool? enabled = null;
        List<ContentField> fields = [];
        Fields(field =>
        {
            switch (field)
            {
                case "id": id = Whole(); break;
                case "type": type = Text(); break;
                case "enabled": enabled = Flag(); break;
                // A $type among these fields is read and dropped, as the class comes from "type".
                // A second "fields" replaces the first.
                case "fields": fields = RecordFields(out _); break;
                default: throw Fault($"\"{field}\" is unknown in a component; its own values stand under \"fields\"");
            }
        });
        // The type can stand anywhere in the component, so it is checked only after all fields are
        // read. The fault names the starting line, since the reader is at the end by now.
        return new ContentComponent
        {
            Id = id,
            Class = type ?? throw new ContentException("a component has no \"type\"", line),
            Enabled = enabled,
            Fields = fields,
            Line = line,
        };
    }

    private ContentValue Value()
    {
        var line = reader.LineNumber;
        switch (reader.TokenType)
        {
            case JsonToken.Null or JsonToken.Undefined:
                return ContentValue.Null;
            case JsonToken.Boolean:
                return new FlagValue((bool)reader.Value!) { Line = line };
            case JsonToken.Integer:
                // The reader gives a long, or a BigInteger for what a long can't hold:
                // 9223372036854775808 becomes a RealValue.
                return reader.Value is BigInteger large
                    ? new RealValue((double)large) { Line = line }
                    : new IntegerValue((long)reader.Value!) { Line = line };
            case JsonToken.Float:
                return new RealValue((double)reader.Value!) { Line = line };
            case JsonToken.String:
                return new TextValue((string)reader.Value!) { Line = line };
            case JsonToken.StartArray:
                var items = new List<ContentValue>();
                Items(() => items.Add(Value()));
                return new ListValue(items) { Line = line };
            case JsonToken.StartObject:
                var fields = RecordFields(out var type);
                // {"ref": 5} becomes a LocalReference, but a second field or a $type beside it
                // keeps the whole a record.
                if (references && type is null && fields.Count == 1 && Reference(fields[0], line) is { } reference)
                    return reference;
                return new RecordValue(type, fields) { Line = line };
            default:
                throw Fault($"a value was expected, not {reader.TokenType}");
        }
    }

    /// <summary>
    /// Returns null for whatever is no reference, and Value then keeps the record. So {"ref": "5"}
    /// and {"ref": 3000000000}, which doesn't fit an int, stay records without a fault.
    /// </summary>
    private static ContentValue? Reference(ContentField field, int line) => field switch
    {
        { Name: "ref", Value: IntegerValue id } when id.Number == (int)id.Number => new LocalReference((int)id.Number) { Line = line },
        { Name: "asset", Value: TextValue name } => new AssetReference(name.Text) { Line = line },
        { Name: "builtin", Value: TextValue path } => new BuiltInReference(path.Text) { Line = line },
        _ => null,
    };

    private List<ContentField> RecordFields(out string? type)
    {
        // A lambda can't assign an out parameter, so the type goes through this local.
        string? found = null;
        var fields = new List<ContentField>();
        Fields(name =>
        {
            if (references && name == "$type")
            {
                found = Text();
                return;
            }
            // Fields keep their order, and a name given twice is kept twice.
            fields.Add(new ContentField(name, Value()));
        });
        type = found;
        return fields;
    }

    /// <summary>
    /// Calls read for each field with the reader on the first token of its value. It must leave the
    /// reader on the last token, so that the next step lands on a field name or the closing brace.
    /// An empty object gives no calls.
    /// </summary>
    private void Fields(Action<string> read)
    {
        if (reader.TokenType != JsonToken.StartObject)
            throw Fault($"{{ was expected, not {reader.TokenType}");
        for (Next(); reader.TokenType != JsonToken.EndObject; Next())
        {
            var name = (string)reader.Value!;
            Next();
            read(name);
        }
    }

    /// <summary>
    /// Works like Fields without names: for [1, 2] it calls read on 1, then on 2, and stops on the
    /// closing bracket.
    /// </summary>
    private void Items(Action read)
    {
        if (reader.TokenType != JsonToken.StartArray)
            throw Fault($"[ was expected, not {reader.TokenType}");
        for (Next(); reader.TokenType != JsonToken.EndArray; Next())
            read();
    }

    /// <summary>
    /// 5.0 is refused because it arrives as a Float token; a number outside int fails the
    /// comparison or is no long at all.
    /// </summary>
    private int Whole() => reader.TokenType == JsonToken.Integer && reader.Value is long value && value == (int)value
        ? (int)value
        : throw Fault("a whole number was expected");

    private string Text() => reader.TokenType == JsonToken.String ? (string)reader.Value! : throw Fault("a text was expected");

    private bool Flag() => reader.TokenType == JsonToken.Boolean ? (bool)reader.Value! : throw Fault("true or false was expected");

    /// <summary>
    /// Skips comments, so that the other methods needn't expect them. The end of the input is a
    /// fault here, which is why Guard looks for it with reader.Read instead.
    /// </summary>
    private void Next()
    {
        do
        {
            if (!reader.Read())
                throw Fault("the file ends too early");
        }
        while (reader.TokenType == JsonToken.Comment);
    }

    private ContentException Fault(string message) => new(message, reader.LineNumber);
}
