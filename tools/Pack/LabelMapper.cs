using System;
using System.Collections.Generic;
using System.IO;
using System.Linq;
using Brimhold.Formats.Bundles;
using Brimhold.Formats.Content;
using static Brimhold.Pack.ValueMaker;

namespace Brimhold.Pack;

/// <summary>A picture in an atlas, in pixels from the lower left; borders are those of a frame that can be stretched.</summary>
internal sealed record PlacedPicture(string Name, int Left, int Bottom, int Width, int Height, int BorderLeft, int BorderBottom, int BorderRight, int BorderTop)
{
    public bool IsFrame => BorderLeft + BorderBottom + BorderRight + BorderTop > 0;
}

/// <summary>
/// Lets labels that are drawn by the thousand use an atlas: <c>Name.labels.json</c> in its folder becomes the mapping <c>Name</c>, by which
/// their shader finds the pictures. The file may give pictures further names, such as those of the digits that numbers are made of:
/// <c>{ "7": "HudNumber07" }</c>. Each picture is a sprite, too, for canvases to name.
/// </summary>
internal static class LabelMapper
{
    public const string Ending = ".labels.json";

    private const int MappingWidth = 64;

    /// <summary>Shaders can't name more exactly.</summary>
    private const int MostPictures = 2048;

    /// <param name="atlas">The texture, which has that many pixels on each side.</param>
    public static void Run(ContentLibrary library, string folder, string atlas, int side, IReadOnlyList<PlacedPicture> pictures)
    {
        foreach (var plan in library.Assets.FindAll(a => a.File.EndsWith(Ending, StringComparison.Ordinal) && Path.GetDirectoryName(a.File) == folder))
        {
            library.Assets.Remove(plan);
            try
            {
                Make(library, plan, atlas, side, pictures);
            }
            catch (ContentException e)
            {
                library.Faults.Add(new ContentFault(plan.File, e.Line, e.Message));
            }
        }
    }

    private static void Make(ContentLibrary library, ContentAsset plan, string atlas, int side, IReadOnlyList<PlacedPicture> pictures)
    {
        var further = TextForm.ReadValue(plan.Data.ToArray()) as RecordValue ?? throw new ContentException("further names for the pictures were expected");
        var name = Path.GetFileName(plan.File)[..^Ending.Length];
        var entries = pictures.SelectMany(Cut).ToList();
        if (entries.Count > MostPictures)
            throw new ContentException($"labels can't use more than {MostPictures} pictures, and the parts of frames count, too");
        var numbers = entries.Select((e, i) => (e.Name, Number: i)).ToDictionary(e => e.Name, e => e.Number);
        foreach (var (other, value) in further.Fields)
        {
            if (value is TextValue picture && numbers.TryGetValue(picture.Text, out var number))
                numbers[other] = number;
            else
                library.Faults.Add(new ContentFault(plan.File, value.Line, $"\"{other}\" needs the name of a picture beside this file"));
        }

        foreach (var picture in pictures)
        {
            Add(picture.Name, AssetKinds.Sprite,
                ("texture", new AssetReference(atlas)),
                ("rect", Record(("x", Whole(picture.Left)), ("y", Whole(picture.Bottom)), ("width", Whole(picture.Width)), ("height", Whole(picture.Height)))),
                ("border", Record(("x", Whole(picture.BorderLeft)), ("y", Whole(picture.BorderBottom)), ("z", Whole(picture.BorderRight)), ("w", Whole(picture.BorderTop)))));
        }
        var sprites = name + "_Sprites";
        Add(sprites, "SpriteAtlas", ("sprites", List(pictures.Select(p => new AssetReference(p.Name)))));
        Add(name, "AtlasMapping",
            ("m_SpriteAtlas", new AssetReference(sprites)),
            ("m_Width", Whole(side)),
            ("m_Height", Whole(side)),
            ("m_AtlasMappingWidth", Whole(MappingWidth)),
            ("m_AtlasMappingHeight", Whole((entries.Count + MappingWidth - 1) / MappingWidth)),
            ("nameToSpriteInfo", Record(
                ("_keys", List(numbers.Keys.Select(key => new TextValue(key)))),
                ("_values", List(numbers.Values.Select(number => Record(
                    ("index", Whole(number)),
                    ("size", Record(("x", Whole(entries[number].Width)), ("y", Whole(entries[number].Height)))))))))),
            ("places", List(entries.Select(e => Record(("x", Whole(e.Left)), ("y", Whole(e.Bottom)), ("z", Whole(e.Width)), ("w", Whole(e.Height)))))));

        void Add(string own, string kind, params ReadOnlySpan<(string, ContentValue)> fields) =>
            library.Assets.Add(new ContentAsset { Name = own, Kind = kind, File = plan.File, Record = Record(fields) });
    }

    /// <summary>A frame is there whole and in nine parts: columns from the left, each from below.</summary>
    private static IEnumerable<PlacedPicture> Cut(PlacedPicture whole)
    {
        yield return whole;
        if (!whole.IsFrame)
            yield break;
        int[] xs = [0, whole.BorderLeft, whole.Width - whole.BorderRight, whole.Width], ys = [0, whole.BorderBottom, whole.Height - whole.BorderTop, whole.Height];
        for (var i = 0; i < 9; i++)
        {
            int x = i / 3, y = i % 3, width = xs[x + 1] - xs[x], height = ys[y + 1] - ys[y];
            if (width > 0 && height > 0)
                yield return new PlacedPicture($"{whole.Name}_{i}", whole.Left + xs[x], whole.Bottom + ys[y], width, height, 0, 0, 0, 0);
        }
    }
}
