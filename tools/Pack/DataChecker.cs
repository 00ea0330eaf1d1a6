/*
 * Checks materials, animator controllers, texture arrays and sprites for contradictions that no
 * single value shows. Run picks the check by the asset's kind, and each check reads the record and
 * passes a line and a message to the fault callback; nothing is changed. Parts that are missing or
 * of another kind are mostly skipped in silence, and a slice or texture that can't be found is not
 * reported here, as ContentChecker looks at references itself.
 */
using System;
using System.Collections.Generic;
using System.Linq;
using Brimhold.Formats.Bundles;
using Brimhold.Formats.Content;
using SkiaSharp;

namespace Brimhold.Pack;

/// <summary>Compares the parts of a data asset with each other and with what they name, beyond what its class says of them.</summary>
internal sealed class DataChecker(KnownNames names, Action<int, string> fault)
{
    /// <summary>
    /// The only names allowed at the top of a material; they also serve as suggestions for a
    /// mistyped one.
    /// </summary>
    private static readonly string[] materialFields = ["shader", "renderQueue", "instancing", "keywords", "properties"];

    public void Run(ContentAsset asset)
    {
        if (asset.Record is not RecordValue record)
            return;
        switch (asset.Kind)
        {
            case AssetKinds.Material:
                CheckMaterial(record);
                break;
            case "AnimatorController":
                CheckStates(record);
                break;
            case "TextureArray":
                CheckSizes(record);
                break;
            case AssetKinds.Sprite:
                CheckPlace(asset, record);
                break;
        }
    }

    private void CheckMaterial(RecordValue material)
    {
        foreach (var (name, value) in material.Fields.Where(f => !materialFields.Contains(f.Name)))
            fault(value.Line, $"Material has no field \"{name}\"{NearNames.After(name, materialFields)}");
        var properties = (material["properties"] as RecordValue)?.Fields ?? [];
        // Every text among the properties is taken for a colour. This needs no shader, so it comes
        // before the returns below.
        foreach (var (name, value) in properties)
        {
            if (value is TextValue color && ColorForm.Fault(color.Text) is { } wrong)
                fault(value.Line, $"{name}: {wrong}");
        }
        // A shader may be given as a text, an asset or a built-in path; all three come down to one
        // name to look up. Anything else gives null and ends the check.
        var shader = material["shader"] switch { TextValue text => text.Text, AssetReference asset => asset.Name, BuiltInReference path => path.Path, _ => null };
        if (shader is null || names.Shaders is not { } shaders)
            return;
        // Without a known shader there is nothing to compare the properties with, so the check
        // ends after this one fault.
        if (shaders.MissingShader(shader) is { } missing)
        {
            if (material["shader"] is not AssetReference) // of which it has been told as of any asset
                fault(material["shader"]!.Line, missing);
            return;
        }
        foreach (var (name, value) in properties)
        {
            if (shaders.MissingProperty(shader, name) is { } wrong)
                fault(value.Line, wrong);
        }
    }

    /// <summary>The game leaves out a transition that leads from or to nowhere, or waits for what nobody sets.</summary>
    private void CheckStates(RecordValue controller)
    {
        // Parameters are shared by all layers, while states count only within their own: a
        // transition in one layer can't lead to a state of another.
        var parameters = NamesIn(controller, "parameters");
        foreach (var layer in RecordsIn(controller, "layers"))
        {
            var states = NamesIn(layer, "states");
            Check("state", layer["start"], states);
            foreach (var transition in RecordsIn(layer, "transitions"))
            {
                Check("state", transition["from"], states);
                Check("state", transition["to"], states);
                foreach (var condition in RecordsIn(transition, "conditions"))
                    Check("parameter", condition["parameter"], parameters);
            }
        }

        // A missing or empty name passes. This also keeps the empty names that NamesIn gives for
        // nameless records from ever being matched.
        void Check(string what, ContentValue? value, List<string> known)
        {
            if (value is TextValue { Text: { Length: > 0 } name } && !known.Contains(name))
                fault(value.Line, $"there is no {what} \"{name}\"{NearNames.After(name, known)}");
        }
    }

    private void CheckSizes(RecordValue array)
    {
        (string Name, SKSizeI Size)? first = null;
        // The first slice whose size can be read sets the measure. Of 512 x 512, 256 x 256 and 512
        // x 512 only the second is reported; were the small one first, both others would be.
        foreach (var slice in (array["slices"] as ListValue)?.Items.OfType<AssetReference>() ?? [])
        {
            // A slice without a readable texture is passed over and doesn't become the measure.
            if (names.Assets.GetValueOrDefault(slice.Name)?.Find(a => a.Kind == AssetKinds.Texture) is not { } picture || SizeOf(picture) is not { } size)
                continue;
            first ??= (slice.Name, size);
            if (size != first.Value.Size)
                fault(slice.Line, $"\"{slice.Name}\" has {size.Width} x {size.Height} pixels, but \"{first.Value.Name}\" {first.Value.Size.Width} x {first.Value.Size.Height}");
        }
    }

    /// <summary>Of a sprite that lies outside its picture nothing is seen. What only reaches out is cut off there.</summary>
    private void CheckPlace(ContentAsset sprite, RecordValue cut)
    {
        // The texture must come from the sprite's own file; for one of the same name from
        // elsewhere nothing is checked.
        if (cut["rect"] is not RecordValue rect || cut["texture"] is not AssetReference texture
            || names.Assets.GetValueOrDefault(texture.Name)?.Find(a => a.Kind == AssetKinds.Texture && a.File == sprite.File) is not { } picture
            || SizeOf(picture) is not { } size)
            return;
        // In a picture 64 wide, a sprite at x 64 begins just past the last column, 63, and one at
        // -16 with width 16 ends just before the first, so both lie outside. One at 60 with width
        // 16 only reaches out and passes. A width or height of 0 or less isn't judged.
        double x = Number("x"), y = Number("y"), width = Number("width"), height = Number("height");
        if (width > 0 && height > 0 && (x >= size.Width || y >= size.Height || x + width <= 0 || y + height <= 0))
            fault(rect.Line, $"\"{sprite.Name}\" lies outside its picture, which has {size.Width} x {size.Height} pixels");

        // A missing number counts as 0, so a rect without a width or height is never reported.
        double Number(string name) => rect[name] switch { IntegerValue whole => whole.Number, RealValue real => real.Number, _ => 0 };
    }

    /// <summary>
    /// The codec reads the size from the picture's header without decoding its pixels. Data it
    /// can't recognise gives no codec and so null, which callers take as a reason to skip.
    /// </summary>
    private static SKSizeI? SizeOf(ContentAsset picture)
    {
        using var data = SKData.CreateCopy(picture.Data.Span);
        using var codec = SKCodec.Create(data);
        return codec?.Info.Size;
    }

    /// <summary>
    /// Gives nothing when the field is missing or no list, and leaves out items that aren't
    /// records, so callers can loop without asking.
    /// </summary>
    private static IEnumerable<RecordValue> RecordsIn(RecordValue record, string name) => (record[name] as ListValue)?.Items.OfType<RecordValue>() ?? [];

    /// <summary>
    /// A record without a name gives an empty text rather than none.
    /// </summary>
    private static List<string> NamesIn(RecordValue record, string name) => [.. RecordsIn(record, name).Select(r => (r["name"] as TextValue)?.Text ?? "")];
}
