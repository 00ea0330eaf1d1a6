/*
 * Makes a texture asset of a picture, then sprite assets that refer to the texture by its name.
 * Read is an iterator: settings are checked and faults reported only while the caller walks
 * through the result. A faulty setting or sprite is reported and skipped, and the others are still
 * made.
 */
using System;
using System.Collections.Generic;
using System.Linq;
using Brimhold.Formats.Bundles;

namespace Brimhold.Formats.Content;

/// <summary>
/// Makes a texture and its sprites of a picture. <c>name.import.json</c> beside it may say how the texture is sampled and
/// which rectangles of it are sprites; without it the whole picture is one sprite.
/// </summary>
internal static class ImageImport
{
    private static readonly string[] textureKeys = ["filter", "wrap", "mips"];
    private static readonly string[] spriteKeys = ["pivot", "border", "pixelsPerUnit"];
    /// <summary>
    /// Must stand below the two arrays it joins, since static fields are set in the order of the
    /// text.
    /// </summary>
    private static readonly string[] keys = [.. textureKeys, .. spriteKeys, "sprites"];

    /// <param name="settingsFile">Has the settings, if there are any.</param>
    public static IEnumerable<ContentAsset> Read(string name, string file, byte[] image, string settingsFile, RecordValue? settings, Action<int, string> fault)
    {
        foreach (var field in settings?.Fields ?? [])
        {
            if (!keys.Contains(field.Name))
                fault(field.Value.Line, $"\"{field.Name}\" is no setting of a picture{NearNames.After(field.Name, keys)}");
        }
        yield return new ContentAsset
        {
            Name = name,
            Kind = AssetKinds.Texture,
            File = file,
            ValuesFile = settingsFile,
            Record = new RecordValue(null, Chosen(settings, textureKeys)),
            Data = image,
            Compressed = true,
        };
        var texture = new ContentField("texture", new AssetReference(name));
        if (settings?["sprites"] is not ListValue sprites)
        {
            // A missing or null "sprites" silently means one sprite. Another value is reported and
            // then treated alike, whereas an empty list gives no sprites.
            if (settings?["sprites"] is { } other and not NullValue)
                fault(other.Line, "\"sprites\" needs a list");
            yield return Sprite(name, Chosen(settings, spriteKeys));
            yield break;
        }
        foreach (var item in sprites.Items)
        {
            // The picture's settings come first and the sprite's own after them, because the last
            // of equal names counts: a sprite's "pivot" beats the picture's.
            if (item is RecordValue sprite && sprite["name"] is TextValue own && sprite["rect"] is RecordValue)
                yield return Sprite(own.Text, [.. Chosen(settings, spriteKeys), .. sprite.Fields.Where(f => f.Name != "name")]);
            else
                fault(item.Line, "a sprite needs a \"name\" and a \"rect\"");
        }

        ContentAsset Sprite(string own, List<ContentField> fields) => new()
        {
            Name = own,
            Kind = AssetKinds.Sprite,
            File = file,
            ValuesFile = settingsFile,
            Record = new RecordValue(null, [texture, .. fields]),
        };
    }

    /// <summary>
    /// Keeps the order and repeated names, so the last one still counts.
    /// </summary>
    private static List<ContentField> Chosen(RecordValue? settings, string[] keys) =>
        settings is null ? [] : [.. settings.Fields.Where(f => keys.Contains(f.Name))];
}
