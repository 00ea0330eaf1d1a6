using System.Collections.Generic;

namespace Brimhold.Formats.Content;

/// <summary>
/// One object of a scene or template file. Ids are unique within the file, objects and components together;
/// what nobody refers to needs none.
/// </summary>
public sealed class ContentObject
{
    public int? Id { get; init; }

    /// <summary>The id of an object that stands earlier in the file; null for a root.</summary>
    public int? Parent { get; init; }

    public string Name { get; init; } = "";
    public bool Active { get; init; } = true;

    /// <summary>A layer's name, or its number as text.</summary>
    public string Layer { get; init; } = "";

    public string Tag { get; init; } = "";
    public int Line { get; init; }
    public List<ContentComponent> Components { get; } = [];
}

public sealed class ContentComponent
{
    public int? Id { get; init; }

    /// <summary>The class name, in full where two classes share it.</summary>
    public string Class { get; init; } = "";

    /// <summary>null leaves it to the class.</summary>
    public bool? Enabled { get; init; }

    public int Line { get; init; }
    public List<ContentField> Fields { get; init; } = [];
}
