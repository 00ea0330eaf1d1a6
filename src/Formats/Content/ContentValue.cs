using System.Collections.Generic;

namespace Brimhold.Formats.Content;

/// <summary>A value as authors write it, before any class of the program is known.</summary>
public abstract record ContentValue
{
    public static readonly ContentValue Null = new NullValue();

    /// <summary>Where it stands in its file, for messages; 0 when it was made by an importer.</summary>
    public int Line { get; init; }
}

public sealed record NullValue : ContentValue;

public sealed record FlagValue(bool Flag) : ContentValue;

/// <summary>A number without a fraction. Kept apart from <see cref="RealValue"/> so that 64-bit numbers lose nothing.</summary>
public sealed record IntegerValue(long Number) : ContentValue;

public sealed record RealValue(double Number) : ContentValue;

public sealed record TextValue(string Text) : ContentValue;

public sealed record ListValue(List<ContentValue> Items) : ContentValue;

/// <summary>Named fields, for records, vectors and colours alike.</summary>
/// <param name="Class">The class of an element that is a subclass of what its list declares; else null.</param>
public sealed record RecordValue(string? Class, List<ContentField> Fields) : ContentValue
{
    /// <summary>The last of two equal names counts, as in every JSON reader.</summary>
    public ContentValue? this[string name] => Fields.FindLast(f => f.Name == name).Value;
}

public readonly record struct ContentField(string Name, ContentValue Value);

/// <summary><c>{"ref":12}</c>: an object or component of the same file, by its id there.</summary>
public sealed record LocalReference(int Id) : ContentValue;

/// <summary><c>{"asset":"name"}</c>: an asset of any bundle.</summary>
public sealed record AssetReference(string Name) : ContentValue;

/// <summary><c>{"builtin":"path"}</c>: something that comes with the program.</summary>
public sealed record BuiltInReference(string Path) : ContentValue;
