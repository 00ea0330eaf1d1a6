using System;
using System.Collections.Generic;
using System.Runtime.CompilerServices;
using System.Threading.Tasks;
using Brimhold.Formats.Bundles;

namespace Brimhold.Engine;

/// <summary>Ties the shapes of one set of packed names to classes: names are matched once, however many records follow.</summary>
internal sealed class ShapeLinks
{
    private readonly ShapeLink?[] links;

    public ShapeLinks(PackedNames names)
    {
        Names = names;
        links = new ShapeLink?[names.Shapes.Length];
    }

    public PackedNames Names { get; }

    /// <summary>
    /// Looks at the component classes on another thread, so that the objects that are about to be made needn't wait for that.
    /// </summary>
    public void ReadAhead() => Task.Run(() =>
    {
        foreach (var shape in Names.Shapes)
        {
            if (ClassNames.Find(shape.Class, typeof(Component)) is not { IsAbstract: false } type)
                continue;
            ComponentType.Of(type);
            foreach (var field in StoredFields.Of(type).All)
            {
                if (field.Info.FieldType is { IsValueType: true, IsPrimitive: false, IsEnum: false } value)
                    StoredFields.Of(value);
            }
        }
    });

    public ShapeLink Read(ref PackedInput input)
    {
        var index = input.Index(links.Length);
        return links[index] ??= new ShapeLink(Names.Shapes[index]);
    }
}

internal sealed class ShapeLink(Shape shape)
{
    private readonly StoredField?[] none = new StoredField?[shape.Fields.Length];
    private Type? component;
    private bool componentKnown;
    private StoredFields? lastType;
    private StoredField?[]? last;
    private Dictionary<StoredFields, StoredField?[]>? all;

    public string Class => shape.Class;

    public string[] FieldNames => shape.Fields;

    /// <summary>The component class that the shape names; null when there is none.</summary>
    public Type? Component
    {
        get
        {
            if (!componentKnown)
                (component, componentKnown) = (ClassNames.Find(shape.Class, typeof(Component)), true);
            return component;
        }
    }

    /// <summary>The field that each value belongs to; null for those that the class doesn't have.</summary>
    public StoredField?[] For(StoredFields? type)
    {
        if (type is null)
            return none;
        if (ReferenceEquals(type, lastType))
            return last!;
        all ??= [];
        if (!all.TryGetValue(type, out var fields))
            all.Add(type, fields = Array.ConvertAll(shape.Fields, type.Find));
        (lastType, last) = (type, fields);
        return fields;
    }

    public bool Names(string field) => Array.IndexOf(shape.Fields, field) >= 0;
}

/// <summary>Fills fields from packed values. One is made for each loaded asset; it knows what references mean there.</summary>
/// <param name="about">Names the asset and its file in messages.</param>
internal sealed class FieldReader(ShapeLinks shapes, Func<string> about)
{
    private HashSet<string>? complaints;
    private StoredField? current;

    /// <summary>What local references mean: all objects, then all components, in the order of the file.</summary>
    public EngineObject?[] Locals { get; set; } = [];

    /// <summary>The bundle whose assets come first when a name is looked up.</summary>
    public Bundle? Home { get; init; }

    /// <summary>Fills an object from an asset that is one record.</summary>
    public void Object(object target, byte[] data)
    {
        var input = new PackedInput(data);
        if (input.Tag() != ValueTag.Record)
            throw new DamagedBundleException("a record was expected");
        var shape = Shape(ref input);
        Fields(ref FieldPlace.Start(target), ref input, shape.For(StoredFields.Of(target.GetType())));
        StoredHooks.AfterLoad(target);
    }

    /// <summary>Reads the value that an asset begins with.</summary>
    /// <returns>where the rest of the data begins</returns>
    public int Value<T>(ref T value, byte[] data) where T : struct
    {
        var input = new PackedInput(data);
        Value(ref value, ref input);
        return input.Position;
    }

    public void Value<T>(ref T value, ref PackedInput input) where T : struct =>
        FieldKind.Of(typeof(T), marked: true, plainData: false)!.Read(ref Unsafe.As<T, byte>(ref value), ref input, this);

    public ShapeLink Shape(ref PackedInput input) => shapes.Read(ref input);

    public string Name(ref PackedInput input) => shapes.Names.Name(ref input);

    public void Fields(ref byte start, ref PackedInput input, StoredField?[] fields)
    {
        foreach (var field in fields)
        {
            if (field is null)
            {
                Skip(ref input);
                continue;
            }
            current = field;
            field.Kind.Read(ref Unsafe.AddByteOffset(ref start, field.Distance), ref input, this);
        }
    }

    public void Skip(ref PackedInput input) => input.Skip(input.Tag(), shapes.Names);

    /// <summary>Finds what a reference points to. Where a component is wanted, a reference to its object will do, and the reverse.</summary>
    public EngineObject? Reference(ValueTag tag, ref PackedInput input, Type wanted)
    {
        EngineObject? found;
        string name;
        if (tag == ValueTag.Local)
        {
            found = Locals[input.Index(Locals.Length)];
            name = found?.Name ?? "";
            // The class of the component is missing; that has been told already.
            if (found is null)
                return null;
        }
        else
        {
            name = Name(ref input);
            found = tag == ValueTag.BuiltIn ? BuiltIn.Load(name, AssetType(wanted)) : Assets.Find(name, AssetType(wanted), Home);
        }
        var fitting = found switch
        {
            not null when wanted.IsInstanceOfType(found) => found,
            GameObject item when typeof(Component).IsAssignableFrom(wanted) => item.GetComponent(wanted),
            Component component when wanted == typeof(GameObject) => component.GameObject,
            _ => null,
        };
        // An asset that is there and can't be built has been reported with its own name.
        var reported = found is null && tag == ValueTag.Asset && Assets.Find(name, AssetType(wanted), s => s.HasFailed) is not null;
        if (fitting is null && !reported)
            Complain(found is null ? $"there is no {wanted.Name} \"{name}\"" : $"\"{name}\" is a {found.GetType().Name} and no {wanted.Name}");
        return fitting;
    }

    /// <summary>Passes over a value of the wrong kind. An explicit null says the same as leaving the field out.</summary>
    public void Misfit(ValueTag tag, ref PackedInput input, string expected)
    {
        if (tag != ValueTag.Null)
            Complain($"{expected} was expected and {Describe(tag)} found");
        input.Skip(tag, shapes.Names);
    }

    /// <summary>Says what is wrong with the current field, once for each fault.</summary>
    public void Complain(string fault)
    {
        if (current is not null)
            fault = $"{current.Info.DeclaringType!.Name}.{current.Name}: {fault}";
        if ((complaints ??= []).Add(fault))
            EngineLog.Write($"{about()}: {fault}", LogKind.Error, stack: false);
    }

    // Templates are stored as objects, so a component of another file is found through its object.
    private static Type AssetType(Type wanted) => typeof(Component).IsAssignableFrom(wanted) ? typeof(GameObject) : wanted;

    private static string Describe(ValueTag tag) => tag switch
    {
        ValueTag.True or ValueTag.False => "true or false",
        ValueTag.Integer or ValueTag.Single or ValueTag.Double => "a number",
        ValueTag.Text => "a text",
        ValueTag.List => "a list",
        ValueTag.Record => "a record",
        _ => "a reference",
    };
}
