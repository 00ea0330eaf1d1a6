/*
 * Helps the tools that turn authors' records into JSON: two methods unwrap a value or throw with
 * its line, CheckNames reports unknown fields without stopping, and Json writes a whole value tree
 * as text.
 */
using System;
using System.Collections.Generic;
using System.IO;
using System.Text;
using System.Text.Json;
using Brimhold.Formats.Content;

namespace Brimhold.Pack;

/// <summary>Takes apart what authors write as plain JSON, and writes what the program reads as such.</summary>
internal static class PlainForm
{
    /// <summary>
    /// A value of another kind throws with its own line, so that the message can point at the place
    /// in the author's file.
    /// </summary>
    public static RecordValue RecordOf(ContentValue value) => value as RecordValue ?? throw new ContentException("a record was expected", value.Line);

    public static List<ContentValue> ItemsOf(ContentValue value) => (value as ListValue)?.Items ?? throw new ContentException("a list was expected", value.Line);

    /// <summary>Tells the author of each name that nothing reads.</summary>
    public static void CheckNames(ICollection<ContentFault> faults, ContentAsset plan, RecordValue record, params ReadOnlySpan<string> known)
    {
        foreach (var (name, value) in record.Fields)
        {
            // Names are compared exactly, case included. The loop goes on after a fault, so one
            // run reports each unknown name.
            if (!known.Contains(name))
                faults.Add(new ContentFault(plan.File, value.Line, $"\"{name}\" is unknown here; there can be {string.Join(", ", known.ToArray())}"));
        }
    }

    public static string Json(ContentValue value)
    {
        var text = new MemoryStream();
        // The writer holds text back until it is disposed, so this block must end before the
        // stream is read.
        using (var json = new Utf8JsonWriter(text))
            Write(json, value);
        return Encoding.UTF8.GetString(text.ToArray());
    }

    private static void Write(Utf8JsonWriter json, ContentValue value)
    {
        switch (value)
        {
            case FlagValue flag:
                json.WriteBooleanValue(flag.Flag);
                break;
            case IntegerValue whole:
                json.WriteNumberValue(whole.Number);
                break;
            // Has to stand before the general case for real numbers: JSON has no NaN or infinity,
            // and the writer's own exception would lack the author's line.
            case RealValue real when !double.IsFinite(real.Number):
                throw new ContentException("a number without an end can't stand here", real.Line);
            case RealValue real:
                json.WriteNumberValue(real.Number);
                break;
            case TextValue words:
                json.WriteStringValue(words.Text);
                break;
            case ListValue list:
                json.WriteStartArray();
                list.Items.ForEach(item => Write(json, item));
                json.WriteEndArray();
                break;
            case RecordValue record:
                json.WriteStartObject();
                foreach (var (name, field) in record.Fields)
                {
                    json.WritePropertyName(name);
                    Write(json, field);
                }
                json.WriteEndObject();
                break;
            // Whatever is none of the kinds above becomes null in the JSON.
            default:
                json.WriteNullValue();
                break;
        }
    }
}
