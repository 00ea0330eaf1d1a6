using System.IO;
using System.Linq;
using SkiaSharp;

namespace Brimhold.Lands;

/// <summary>Writes the colours in which the hex map shows who holds its cells, as pictures by whose numbers scripts ask for them.</summary>
internal static class Holdings
{
    /// <summary>The numbers of the pictures for the player's own land, the first alliance's, and the fields that the game itself asks for.</summary>
    private const int Own = 349, First = 350, Field = 359;

    private const string Gold = "#FFE2A0";

    public static void Write(string folder)
    {
        // The game takes held land from atlas 1 and fields from atlas 3.
        WriteAtlas(Path.Combine(folder, "held"), "HeldLand", 1, [("HeldOwn", Own, Gold), .. PlaceNames.Alliances.Select((alliance, i) => ($"Held{i + 1}", First + i, alliance.Color))]);
        WriteAtlas(Path.Combine(folder, "fields"), "HeldFields", 3, [("HeldField", Field, Gold)]);
    }

    private static void WriteAtlas(string folder, string name, int atlas, (string Name, int Number, string Color)[] pictures)
    {
        Directory.CreateDirectory(folder);
        foreach (var picture in pictures)
        {
            using var bitmap = new SKBitmap(16, 16);
            bitmap.Erase(SKColor.Parse(picture.Color));
            using var file = File.Create(Path.Combine(folder, picture.Name + ".png"));
            bitmap.Encode(file, SKEncodedImageFormat.Png, 100);
        }
        File.WriteAllText(Path.Combine(folder, name + ".atlas.json"), $"{{ \"atlas\": {atlas}, {string.Join(", ", pictures.Select(p => $"\"{p.Name}\": {p.Number}"))} }}");
    }
}
