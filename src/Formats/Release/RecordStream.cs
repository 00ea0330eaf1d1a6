/*
 * Serializes a tree of Item objects into bytes that an NRBF decoder can read. Write puts out the
 * header, the library and the root, then the arrays of the lists met on the way, and last the end
 * mark. WriteItem writes a class in two steps: WriteHead declares names and types, and WriteValues
 * follows with the values in the same order. The steps share the output, the queue of lists and
 * the last number given out, none of which is reset, so each Write needs a new instance.
 */
using System.Collections.Generic;
using System.IO;

namespace Brimhold.Formats.Release;

/// <summary>
/// Writes objects as a stream in the binary form of MS-NRBF, as far as records of texts, numbers, flags, records and lists need it.
/// </summary>
internal sealed class RecordStream(string library)
{
    /// <summary>An object of a class of the library, with its fields in order. Values are texts, int, bool, other objects, lists and null.</summary>
    public sealed record Item(string Type, params (string Name, Field Value)[] Fields);

    /// <summary>A value with the type that its field was declared with.</summary>
    public readonly record struct Field(object? Value, string Type)
    {
        /// <summary>
        /// The empty type marks a plain text, number or flag, and WriteHead decides by it. A null
        /// string therefore still counts as a text.
        /// </summary>
        public static implicit operator Field(string? text) => new(text, "");
        public static implicit operator Field(int number) => new(number, "");
        public static implicit operator Field(bool flag) => new(flag, "");
    }

    /// <summary>
    /// These values go into the stream as they are, so they can't be renumbered.
    /// </summary>
    private enum Mark : byte
    {
        Header = 0,
        SystemClass = 4,
        Class = 5,
        Text = 6,
        Array = 7,
        Reference = 9,
        Null = 10,
        End = 11,
        Library = 12,
    }

    /// <summary>
    /// Typed as byte because BinaryWriter chooses its overload by type: an int would put out four
    /// bytes instead of one.
    /// </summary>
    private const byte PrimitiveField = 0, TextField = 1, SystemClassField = 3, ClassField = 4;
    private const byte BooleanCode = 1, Int32Code = 8;
    private const int LibraryId = 2;

    private readonly MemoryStream stream = new();
    /// <summary>
    /// Arrays still to be written, under numbers that WriteList has already given out and referred
    /// to.
    /// </summary>
    private readonly Queue<(int Id, string Type, IReadOnlyList<Item> Items)> lists = [];
    private BinaryWriter output = null!;
    /// <summary>
    /// The root is 1 and the library 2, so the next object gets 3.
    /// </summary>
    private int lastId = LibraryId;

    public byte[] Write(Item root)
    {
        output = new BinaryWriter(stream);
        Put(Mark.Header);
        output.Write(1); // the root's number
        output.Write(-1);
        output.Write(1); // version 1.0
        output.Write(0);
        Put(Mark.Library);
        output.Write(LibraryId);
        output.Write(library);
        WriteItem(root, 1);
        // Arrays can't stand inside other records.
        while (lists.TryDequeue(out var list))
        {
            Put(Mark.Array);
            output.Write(list.Id);
            output.Write((byte)0); // one dimension, from 0
            output.Write(1);
            output.Write(list.Items.Count);
            output.Write(ClassField);
            output.Write(list.Type);
            output.Write(LibraryId);
            // An item can hold lists itself. WriteValues queues them, and the outer loop goes on
            // until the queue is empty.
            foreach (var item in list.Items)
                WriteItem(item, ++lastId);
        }
        Put(Mark.End);
        return stream.ToArray();
    }

    private void WriteItem(Item item, int id)
    {
        Put(Mark.Class);
        WriteHead(id, item.Type, item.Fields);
        output.Write(LibraryId);
        WriteValues(item.Fields);
    }

    /// <summary>
    /// Writes three runs: all names, a kind byte for each field, then the details each kind needs.
    /// These are a code for flags and numbers, a type name for lists, a type name and library for
    /// other classes, and nothing for texts.
    /// </summary>
    private void WriteHead(int id, string type, (string Name, Field Value)[] fields)
    {
        output.Write(id);
        output.Write(type);
        output.Write(fields.Length);
        foreach (var (name, _) in fields)
            output.Write(name);
        // A null with a type, such as a missing file entry, passes the first cases and is declared
        // as a class; a null without one is a text.
        foreach (var (_, field) in fields)
            output.Write(field switch
            {
                { Type: "", Value: null or string } => TextField,
                { Type: "" } => PrimitiveField,
                { Value: IReadOnlyList<Item> } => SystemClassField,
                _ => ClassField,
            });
        foreach (var (_, field) in fields)
        {
            if (field.Value is bool)
                output.Write(BooleanCode);
            else if (field.Value is int)
                output.Write(Int32Code);
            else if (field.Value is IReadOnlyList<Item>)
                output.Write(ListOf(field.Type));
            else if (field.Type.Length > 0)
            {
                output.Write(field.Type);
                output.Write(LibraryId);
            }
        }
    }

    private void WriteValues((string Name, Field Value)[] fields)
    {
        foreach (var (_, field) in fields)
        {
            switch (field.Value)
            {
                case null:
                    Put(Mark.Null);
                    break;
                // Flags and numbers stand without a mark, since the head has already told their
                // type.
                case bool flag:
                    output.Write(flag);
                    break;
                case int number:
                    output.Write(number);
                    break;
                case string text:
                    Put(Mark.Text);
                    // Equal texts are written out again, each under its own number.
                    output.Write(++lastId);
                    output.Write(text);
                    break;
                case Item item:
                    WriteItem(item, ++lastId);
                    break;
                case IReadOnlyList<Item> items:
                    WriteList(field.Type, items);
                    break;
                case ArrayReference array:
                    Put(Mark.Reference);
                    output.Write(array.Id);
                    break;
            }
        }
    }

    /// <summary>
    /// Writes a List as its three inner fields and only refers to the array. In a config whose
    /// eight texts are all set, they take the numbers 3 to 10, the array 11 and the list 12.
    /// </summary>
    private void WriteList(string type, IReadOnlyList<Item> items)
    {
        (string, Field)[] fields = [("_items", new Field(new ArrayReference(++lastId), type + "[]")), ("_size", items.Count), ("_version", 0)];
        // Must stand between the two increments, while lastId is still the array's number.
        lists.Enqueue((lastId, type, items));
        // List is a system class, so no library number follows its head, unlike in WriteItem.
        Put(Mark.SystemClass);
        WriteHead(++lastId, ListOf(type), fields);
        WriteValues(fields);
    }

    private string ListOf(string type) => $"System.Collections.Generic.List`1[[{type}, {library}]]";

    private void Put(Mark mark) => output.Write((byte)mark);

    /// <summary>
    /// Stands in for the array among a list's fields; Write puts out the array itself later.
    /// </summary>
    private sealed record ArrayReference(int Id);
}
