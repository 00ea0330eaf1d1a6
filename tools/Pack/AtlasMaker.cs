/*
 * Packs each folder's pictures into one square picture and lists them all in a binary catalogue.
 * Run makes an atlas from each plan, then numbers those that asked for no number, and only then
 * writes the catalogue, whose entries repeat these numbers. Make takes the plan and its pictures
 * out of the library, tries larger squares until Place fits them in, and adds what Draw gives in
 * their stead. A ContentException in one plan becomes a fault in the library's list, and the other
 * plans go on.
 */
using System;
using System.Collections.Generic;
using System.IO;
using System.Linq;
using System.Text;
using Brimhold.Formats.Bundles;
using Brimhold.Formats.Content;
using SkiaSharp;

namespace Brimhold.Pack;

/// <summary>
/// Puts the pictures of a folder into one, for the head-up display, and writes the catalogue by which it finds them. The folder holds
/// <c>Name.atlas.json</c> with a number for each picture, by which settings name it: <c>{ "HudSword": 7 }</c>. A border in the
/// picture's own <c>.import.json</c> makes it a frame that can be stretched. The game asks for some atlases by number: <c>"atlas": 3</c>
/// beside the pictures gives it; all others take what is free.
/// </summary>
internal sealed class AtlasMaker
{
    private const string Ending = ".atlas.json", Catalogue = "assets_all";
    private const string NumberOfAtlas = "atlas";
    /// <summary>
    /// Gap is the clear space around each picture and along the edges. At 2, two neighbours each
    /// have a clear pixel of their own for SpreadColors to fill; at 1 they would share it. The
    /// largest picture that fits is 4092 pixels wide or high.
    /// </summary>
    private const int Gap = 2, Smallest = 64, Largest = 4096;

    private readonly ContentLibrary library;
    private readonly List<Atlas> atlases = [];

    /// <summary>A picture and its place, counted from the upper left.</summary>
    private sealed record Piece(string Name, int Number, SKBitmap Picture, SKRect Border)
    {
        /// <summary>
        /// Copied when the piece is made, since Make disposes the picture while later checks and
        /// the catalogue still need its size.
        /// </summary>
        public int Width { get; } = Picture.Width;

        public int Height { get; } = Picture.Height;

        public SKPointI At { get; set; }

        /// <summary>
        /// The height is turned to count from the lower edge: in a square of 64, a picture 10 high
        /// and 2 from the top begins at 64 - 2 - 10 = 52. Fractions of a border are cut off here,
        /// but not in the catalogue.
        /// </summary>
        public PlacedPicture InAtlas(int side) => new(
            Name, At.X, side - At.Y - Height, Width, Height, (int)Border.Left, (int)Border.Bottom, (int)Border.Right, (int)Border.Top);
    }

    private sealed record Atlas(string Name, int Side, List<Piece> Pieces)
    {
        /// <summary>0 until it has one.</summary>
        public int Number { get; set; }
    }

    private AtlasMaker(ContentLibrary library) => this.library = library;

    public static void Run(ContentLibrary library)
    {
        var maker = new AtlasMaker(library);
        // The list is a copy, because Make removes from library.Assets and adds to it.
        var plans = library.Assets.Where(a => a.File.EndsWith(Ending, StringComparison.Ordinal)).ToList();
        foreach (var plan in plans)
            maker.Make(plan);
        // The numbers that plans asked for are all known by now. With 1 and 3 taken, two other
        // atlases get 2 and 4.
        var next = 1;
        foreach (var atlas in maker.atlases.Where(a => a.Number == 0))
        {
            while (maker.atlases.Exists(a => a.Number == next))
                next++;
            atlas.Number = next;
        }
        if (plans.Count > 0)
            library.Assets.Add(new ContentAsset { Name = Catalogue, Kind = AssetKinds.Text, File = plans[0].File, Data = maker.WriteCatalogue() });
    }

    private void Make(ContentAsset plan)
    {
        var folder = Path.GetDirectoryName(plan.File);
        var name = Path.GetFileName(plan.File)[..^Ending.Length];
        // Only this very folder counts, not those below it. The list must be complete before the
        // removal that follows, or it would be empty.
        var own = library.Assets.Where(a => Path.GetDirectoryName(a.File) == folder && (a.Kind is AssetKinds.Texture or AssetKinds.Sprite)).ToList();
        library.Assets.RemoveAll(a => a == plan || own.Contains(a));
        var pieces = new List<Piece>();
        try
        {
            var numbers = TextForm.ReadValue(plan.Data.ToArray()) as RecordValue ?? throw new ContentException("the numbers of the pictures were expected");
            var ownNumber = (int)((numbers[NumberOfAtlas] as IntegerValue)?.Number ?? 0);
            if (ownNumber > 0 && atlases.Find(a => a.Number == ownNumber) is { } other)
                throw new ContentException($"the atlas has the number {ownNumber}, which is that of \"{other.Name}\"");
            foreach (var (picture, value) in numbers.Fields)
            {
                if (picture == NumberOfAtlas)
                    continue;
                // Numbers from 1 to 32766 are accepted. Read gives null for a picture that is
                // missing or can't be decoded.
                if (value is IntegerValue { Number: > 0 and < short.MaxValue } number && Read(picture, (int)number.Number) is { } piece)
                    pieces.Add(piece);
                else
                    Fault(value.Line, $"\"{picture}\" needs a number from 1 on, and a picture of that name beside this file");
            }
            // All atlases share the numbers, by which settings name pictures.
            foreach (var piece in pieces)
            {
                // The first holder of a number finds itself and passes; a later one finds the
                // first and is reported, but stays in the atlas.
                if (atlases.SelectMany(a => a.Pieces).Concat(pieces).FirstOrDefault(p => p.Number == piece.Number) is { } first && first != piece)
                    Fault(0, $"\"{piece.Name}\" has the number {piece.Number}, which is that of \"{first.Name}\"");
            }
            foreach (var left in own.Where(a => a.Kind == AssetKinds.Texture && !pieces.Exists(p => p.Name == a.Name)))
                Fault(0, $"the picture \"{left.Name}\" has no number and is left out");
            var side = Smallest;
            // Each try overwrites the places of the one before. If 4096 fails too, the exception
            // leaves before the atlas is listed.
            while (!Place(pieces, side))
                side = side < Largest ? side * 2 : throw new ContentException($"the pictures don't fit into {Largest} x {Largest} pixels");
            atlases.Add(new Atlas(name, side, pieces) { Number = ownNumber });
            LabelMapper.Run(library, folder!, name, side, [.. pieces.Select(p => p.InAtlas(side))]);
            library.Assets.Add(new ContentAsset
            {
                Name = name,
                Kind = AssetKinds.Texture,
                File = plan.File,
                Record = new RecordValue(null, []),
                Data = Draw(pieces, side),
                Compressed = true,
            });
        }
        catch (ContentException e)
        {
            Fault(e.Line, e.Message);
        }
        finally
        {
            pieces.ForEach(p => p.Picture.Dispose());
        }

        Piece? Read(string picture, int number)
        {
            if (own.Find(a => a.Name == picture && a.Kind == AssetKinds.Texture) is not { } texture || SKBitmap.Decode(texture.Data.Span) is not { } bitmap)
                return null;
            var border = (own.Find(a => a.Name == picture && a.Kind == AssetKinds.Sprite)?.Record as RecordValue)?["border"] as RecordValue;
            // Left, bottom, right and top.
            return new Piece(picture, number, bitmap, new SKRect(Side("x"), Side("w"), Side("z"), Side("y")));

            float Side(string side) => border?[side] switch { IntegerValue whole => whole.Number, RealValue real => (float)real.Number, _ => 0 };
        }

        void Fault(int line, string message) => library.Faults.Add(new ContentFault(plan.File, line, message));
    }

    /// <summary>Row by row, the highest first.</summary>
    private static bool Place(List<Piece> pieces, int side)
    {
        int x = Gap, y = Gap, row = 0;
        // With the highest first, a row's first picture sets its height. The number settles ties,
        // so the order of entries in the plan doesn't matter.
        foreach (var piece in pieces.OrderByDescending(p => p.Height).ThenBy(p => p.Number))
        {
            // In a square of 64, two pictures 30 wide can't share a row: the second would need 34
            // + 30 + 2 = 66. It starts a new one at x = 2.
            if (x + piece.Width + Gap > side)
                (x, y, row) = (Gap, y + row + Gap, 0);
            // The width is tested again, because a picture may be too wide even for an empty row.
            if (x + piece.Width + Gap > side || y + piece.Height + Gap > side)
                return false;
            piece.At = new SKPointI(x, y);
            x += piece.Width + Gap;
            row = Math.Max(row, piece.Height);
        }
        return true;
    }

    private static byte[] Draw(List<Piece> pieces, int side)
    {
        // Alpha is kept apart from the colours; premultiplied, a clear pixel would lose the colour
        // that SpreadColors gives it.
        using var whole = new SKBitmap(new SKImageInfo(side, side, SKColorType.Rgba8888, SKAlphaType.Unpremul));
        whole.Erase(SKColors.Transparent);
        foreach (var piece in pieces)
        {
            for (var y = 0; y < piece.Height; y++)
            {
                for (var x = 0; x < piece.Width; x++)
                    whole.SetPixel(piece.At.X + x, piece.At.Y + y, piece.Picture.GetPixel(x, y));
            }
        }
        SpreadColors(whole);
        using var data = whole.Encode(SKEncodedImageFormat.Png, 100);
        return data.ToArray();
    }

    /// <summary>Clear pixels take the colour of a neighbour: where pictures are stretched the two mix, and black would show as a dark seam.</summary>
    private static void SpreadColors(SKBitmap whole)
    {
        // Two separate copies: colours are read only from the first, so they spread by one pixel
        // and no further.
        var before = whole.Pixels;
        var after = whole.Pixels;
        var width = whole.Width;
        for (var i = 0; i < before.Length; i++)
        {
            if (before[i].Alpha > 0)
                continue;
            // At the end of a row, i + 1 is the first pixel of the next, but Gap keeps the outer
            // columns clear, so no colour crosses over. The last coloured neighbour wins.
            foreach (var near in (ReadOnlySpan<int>)[i - 1, i + 1, i - width, i + width])
            {
                // As uint, a negative index becomes huge, so one comparison guards both ends of
                // the array.
                if ((uint)near < (uint)before.Length && before[near].Alpha > 0)
                    after[i] = before[near].WithAlpha(0);
            }
        }
        whole.Pixels = after;
    }

    /// <summary>The fourth version of the format; numbers are little-endian, texts have their length in bytes before them.</summary>
    private byte[] WriteCatalogue()
    {
        var memory = new MemoryStream();
        var file = new BinaryWriter(memory);
        file.Write((byte)4);
        file.Write(0);
        file.Write(atlases.Sum(a => a.Pieces.Count));
        foreach (var atlas in atlases)
        {
            foreach (var piece in atlas.Pieces)
            {
                Text(piece.Name);
                Text(piece.Name);
                float left = piece.At.X, top = piece.At.Y, right = left + piece.Width, bottom = top + piece.Height;
                Area(left, top, right, bottom);
                // The part inside the border: a picture at 10, 20 wide, with borders of 4 and 6,
                // has it from 14 to 24.
                Area(left + piece.Border.Left, top + piece.Border.Top, right - piece.Border.Right, bottom - piece.Border.Bottom);
                file.Write(false);
                Area(0, 0, 0, 0); // no margins
                Text(atlas.Name);
                file.Write(piece.Number);
                file.Write(atlas.Number);
            }
        }
        file.Write(atlases.Count);
        foreach (var atlas in atlases)
        {
            Text(atlas.Name);
            Text(atlas.Name);
            Text(atlas.Name);
            file.Write(0); // measured in pixels
            file.Write(1);
            file.Write(atlas.Side);
            file.Write(atlas.Side);
            file.Write(atlas.Number);
            Text("");
            file.Write(false);
        }
        return memory.ToArray();

        void Text(string text)
        {
            // BinaryWriter's own way with strings stores the length in a varying number of bytes;
            // here it is always four.
            var bytes = Encoding.UTF8.GetBytes(text);
            file.Write(bytes.Length);
            file.Write(bytes);
        }

        void Area(float left, float top, float right, float bottom)
        {
            file.Write(left);
            file.Write(top);
            file.Write(right);
            file.Write(bottom);
        }
    }
}
