/*
 * Turns content values and object trees into tagged bytes, while names and shapes go to a
 * PackedNamesWriter and only their numbers into the output. Value writes one value and calls
 * itself for the contents of lists and records. Objects works out a place for each object and
 * component, writes the tree, then writes the component fields through a second writer that shares
 * names and places. Local references resolve only through those places, so before Objects has run
 * they are reported and become null. ContentAsset hands the collected Assets to the bundle as what
 * the asset uses.
 */
using System;
using System.Collections.Generic;
using System.Linq;
using Brimhold.Formats.Content;

namespace Brimhold.Formats.Bundles;

/// <summary>Writes values and object trees of the document model in the packed form, and notes which assets they name.</summary>
/// <param name="fault">Is told of references that lead nowhere, with their line; nothing is written in their place.</param>
public sealed class ValueWriter(PackedNamesWriter names, PackedOutput output, Action<int, string>? fault = null)
{
    /// <summary>
    /// Ids of the objects and components in the current tree, with their places; empty until
    /// Objects runs.
    /// </summary>
    private Dictionary<int, int> places = [];

    /// <summary>The assets named so far, each once, in order of appearance.</summary>
    public List<string> Assets { get; } = [];

    public void Value(ContentValue value)
    {
        switch (value)
        {
            case NullValue:
                Tag(ValueTag.Null);
                break;
            case FlagValue flag:
                Tag(flag.Flag ? ValueTag.True : ValueTag.False);
                break;
            case IntegerValue integer:
                Tag(ValueTag.Integer);
                output.Signed(integer.Number);
                break;
            // Single is used only when nothing is lost: 0.5 fits, 0.1 doesn't. NaN equals nothing,
            // itself included, and so goes out as Double.
            case RealValue real when (float)real.Number == real.Number:
                Tag(ValueTag.Single);
                output.Single((float)real.Number);
                break;
            case RealValue real:
                Tag(ValueTag.Double);
                output.Double(real.Number);
                break;
            case TextValue text:
                Tag(ValueTag.Text);
                output.Text(text.Text);
                break;
            case ListValue list:
                Tag(ValueTag.List);
                output.Number(list.Items.Count);
                foreach (var item in list.Items)
                    Value(item);
                break;
            case RecordValue record:
                Tag(ValueTag.Record);
                Fields(record.Class ?? "", record.Fields);
                break;
            case LocalReference local when places.TryGetValue(local.Id, out var place):
                Tag(ValueTag.Local);
                output.Number(place);
                break;
            case LocalReference local:
                fault?.Invoke(local.Line, $"nothing in this file has the id {local.Id}");
                // The null keeps the number of values in step with the list's count or the
                // record's shape.
                Tag(ValueTag.Null);
                break;
            case AssetReference asset:
                Tag(ValueTag.Asset);
                output.Number(names.Name(asset.Name));
                Use(asset.Name);
                break;
            case BuiltInReference builtIn:
                Tag(ValueTag.BuiltIn);
                output.Number(names.Name(builtIn.Path));
                Use(builtIn.Path);
                break;
        }
    }

    /// <summary>
    /// Writes first what a reader needs to create all objects and components, then the components' fields: references may
    /// point forwards, and everything they point to must exist when fields are filled.
    /// </summary>
    public void Objects(List<ContentObject> objects)
    {
        // Comes before any writing, since parents and references are written as places.
        places = Places(objects);
        output.Number(objects.Count);
        foreach (var item in objects)
        {
            // Zero means no parent, so places are shifted by one: a parent at place 0 is written
            // as 1.
            output.Number(item.Parent is { } parent && places.TryGetValue(parent, out var above) ? above + 1 : 0);
            output.Number(names.Name(item.Name));
            output.Byte((byte)(item.Active ? 1 : 0));
            output.Number(names.Name(item.Layer));
            output.Number(names.Name(item.Tag));
            output.Number(item.Components.Count);
            foreach (var component in item.Components)
            {
                output.Number(names.Shape(component.Class, FieldNames(component.Fields)));
                output.Byte(component.Enabled switch { null => 0, false => 1, true => 2 });
            }
        }
        // The length before each component lets a reader pass over a class that it doesn't have.
        var body = new PackedOutput();
        // Shares names and places, so that numbers mean the same in both outputs, but collects its
        // own assets.
        var fields = new ValueWriter(names, body, fault) { places = places };
        foreach (var component in objects.SelectMany(o => o.Components))
        {
            body.Clear();
            foreach (var field in component.Fields)
                fields.Value(field.Value);
            output.Number(body.Length);
            output.Bytes(body.Written);
        }
        Assets.AddRange(fields.Assets.Except(Assets));
    }

    private void Fields(string type, List<ContentField> fields)
    {
        // The shape number stands for class, field names and count, so the values follow bare, in
        // field order.
        output.Number(names.Shape(type, FieldNames(fields)));
        foreach (var field in fields)
            Value(field.Value);
    }

    private Dictionary<int, int> Places(List<ContentObject> objects)
    {
        var found = new Dictionary<int, int>();
        var place = 0;
        foreach (var item in objects)
        {
            // Only earlier objects are in the dictionary yet, so a parent further down is reported
            // as well as a missing one.
            if (item.Parent is { } parent && !found.ContainsKey(parent))
                fault?.Invoke(item.Line, $"the parent {parent} of \"{item.Name}\" doesn't stand before it");
            Add(item.Id, item.Line);
        }
        foreach (var component in objects.SelectMany(o => o.Components))
            Add(component.Id, component.Line);
        return found;

        void Add(int? id, int line)
        {
            if (id is { } named && !found.TryAdd(named, place))
                fault?.Invoke(line, $"the id {named} is used twice");
            // Moves on even without an id or with a repeated one, because places count positions,
            // not ids: two objects and one component get 0, 1 and 2. A repeated id stays with its
            // first holder.
            place++;
        }
    }

    private static string[] FieldNames(List<ContentField> fields)
    {
        var result = new string[fields.Count];
        for (var i = 0; i < result.Length; i++)
            result[i] = fields[i].Name;
        return result;
    }

    private void Tag(ValueTag tag) => output.Byte((byte)tag);

    private void Use(string name)
    {
        if (!Assets.Contains(name))
            Assets.Add(name);
    }
}
