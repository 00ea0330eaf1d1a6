/*
 * Finds the references to other assets at any depth of an asset's values, by flattening them to
 * single values and keeping those of the right type.
 */
using System.Collections.Generic;
using System.Linq;
using Brimhold.Formats.Content;

namespace Brimhold.Pack;

internal static class UsedAssets
{
    /// <summary>All references to other assets, in the order of the file.</summary>
    public static IEnumerable<AssetReference> Of(ContentAsset asset) => ValuesOf(asset).OfType<AssetReference>();

    private static IEnumerable<ContentValue> ValuesOf(ContentAsset asset)
    {
        // Objects take precedence over the record; an asset with neither yields nothing.
        var roots = asset.Objects?.SelectMany(o => o.Components).SelectMany(c => c.Fields).Select(f => f.Value) ?? (asset.Record is null ? [] : [asset.Record]);
        return roots.SelectMany(Inside);
    }

    /// <summary>
    /// Lists and records are replaced by their contents, so only single values come out.
    /// </summary>
    private static IEnumerable<ContentValue> Inside(ContentValue value) => value switch
    {
        ListValue list => list.Items.SelectMany(Inside),
        RecordValue record => record.Fields.SelectMany(f => Inside(f.Value)),
        _ => [value],
    };
}
