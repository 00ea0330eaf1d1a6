using System;
using System.Collections.Generic;
using System.Linq;
using System.Text;

namespace Brimhold.Formats.Bundles;

/// <summary>The names and shapes of a bundle, as its reader sees them. Names become strings when they are first asked for.</summary>
public sealed class PackedNames
{
    private readonly string?[] names;
    private readonly int[] ends;
    private readonly byte[] characters;

    internal PackedNames(ref PackedInput input)
    {
        ends = new int[input.Count()];
        names = new string?[ends.Length];
        var end = 0L;
        for (var i = 0; i < ends.Length; i++)
        {
            end += input.Count();
            if (end > input.Left)
                throw new DamagedBundleException("the names are cut off");
            ends[i] = (int)end;
        }
        characters = input.Bytes((int)end).ToArray();
        Shapes = new Shape[input.Count(2)];
        for (var i = 0; i < Shapes.Length; i++)
        {
            var type = Name(ref input);
            var fields = new string[input.Count()];
            for (var f = 0; f < fields.Length; f++)
                fields[f] = Name(ref input);
            Shapes[i] = new Shape(type, fields);
        }
    }

    internal PackedNames(string[] names, Shape[] shapes)
    {
        this.names = names;
        ends = [];
        characters = [];
        Shapes = shapes;
    }

    public Shape[] Shapes { get; }

    public int Count => names.Length;

    // Two threads may make the same string at the same time; either will do.
    public string this[int index] =>
        names[index] ??= Encoding.UTF8.GetString(characters.AsSpan(index == 0 ? 0 : ends[index - 1], ends[index] - (index == 0 ? 0 : ends[index - 1])));

    /// <summary>Reads the number of a name and gives the name.</summary>
    public string Name(ref PackedInput input) => this[input.Index(names.Length)];
}

/// <summary>Collects names and shapes while values are written, and numbers them in the order of their first use.</summary>
public sealed class PackedNamesWriter
{
    private readonly Dictionary<string, int> numbers = [];
    private readonly List<string> names = [];
    private readonly Dictionary<(int Before, int Name), int> steps = [];
    private readonly List<int> shapeOf = [];
    private readonly List<(int Class, int[] Fields)> shapes = [];

    public int Name(string name)
    {
        if (!numbers.TryGetValue(name, out var index))
        {
            numbers.Add(name, index = names.Count);
            names.Add(name);
        }
        return index;
    }

    /// <summary>The number of the shape with that class and those fields in that order.</summary>
    public int Shape(string type, ReadOnlySpan<string> fields)
    {
        // Shapes form a tree of names, so that looking one up makes no garbage.
        var at = Step(-1, Name(type));
        foreach (var field in fields)
            at = Step(at, Name(field));
        if (shapeOf[at] >= 0)
            return shapeOf[at];
        var indices = new int[fields.Length];
        for (var i = 0; i < indices.Length; i++)
            indices[i] = Name(fields[i]);
        shapes.Add((Name(type), indices));
        return shapeOf[at] = shapes.Count - 1;
    }

    /// <summary>For values that are read again without becoming a file.</summary>
    public PackedNames ToNames() =>
        new([.. names], [.. shapes.Select(s => new Shape(names[s.Class], Array.ConvertAll(s.Fields, f => names[f])))]);

    public void Write(PackedOutput output)
    {
        output.Number(names.Count);
        foreach (var name in names)
            output.Number(Encoding.UTF8.GetByteCount(name));
        foreach (var name in names)
            output.Bytes(Encoding.UTF8.GetBytes(name));
        output.Number(shapes.Count);
        foreach (var (type, fields) in shapes)
        {
            output.Number(type);
            output.Number(fields.Length);
            foreach (var field in fields)
                output.Number(field);
        }
    }

    private int Step(int before, int name)
    {
        if (!steps.TryGetValue((before, name), out var at))
        {
            steps.Add((before, name), at = shapeOf.Count);
            shapeOf.Add(-1);
        }
        return at;
    }
}
