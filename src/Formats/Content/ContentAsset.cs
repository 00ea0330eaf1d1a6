using System;
using System.Collections.Generic;
using Brimhold.Formats.Bundles;

namespace Brimhold.Formats.Content;

/// <summary>A fault in authored content, for the person who wrote it.</summary>
/// <param name="Line">0 when the whole file is meant.</param>
public sealed record ContentFault(string File, int Line, string Message)
{
    public override string ToString() => Line > 0 ? $"{File}({Line}): {Message}" : $"{File}: {Message}";
}

/// <summary>
/// What a content file has become: a tree of objects, or a record, raw data, or both. A file can give several assets.
/// </summary>
public sealed class ContentAsset
{
    public required string Name { get; init; }

    /// <summary>The class of the loaded object, see <see cref="AssetKinds"/>.</summary>
    public required string Kind { get; init; }

    /// <summary>Relative to the content folder, with "/".</summary>
    public required string File { get; init; }

    /// <summary>Where its values stand. Those of a picture have a file of their own.</summary>
    public string ValuesFile { get => field ?? File; init; }

    public List<ContentObject>? Objects { get; init; }

    /// <summary>Stands before the data. Texts have none: their data is exactly the file.</summary>
    public ContentValue? Record { get; init; }

    public ReadOnlyMemory<byte> Data { get; init; }

    /// <summary>The data is compressed already.</summary>
    public bool Compressed { get; init; }

    public void AddTo(BundleWriter bundle, ICollection<ContentFault> faults)
    {
        var output = new PackedOutput();
        var values = new ValueWriter(bundle.Names, output, (line, message) => faults.Add(new ContentFault(ValuesFile, line, message)));
        if (Objects is not null)
            values.Objects(Objects);
        else if (Record is not null)
            values.Value(Record);
        output.Bytes(Data.Span);
        bundle.Add(Name, Kind, output.Written, values.Assets, Compressed);
    }
}
