using System;
using System.IO;
using System.Numerics;
using System.Runtime.InteropServices;
using System.Threading.Tasks;
using SkiaSharp;
using Color32 = Brimhold.Engine.Color32;

namespace Brimhold.Lands;

/// <summary>
/// Writes the ground of the hex map in square pieces. Each has a picture: the ground's colour, and in alpha how far it is to the water's
/// edge, a little finer than by cells, so that shores and rivers are smooth lines.
/// </summary>
internal static class Ground
{
    private const float PieceSize = 500;
    private const int Columns = 22, Rows = 20;

    /// <summary>A piece's picture shows a little of its neighbours, so that no seam is seen.</summary>
    private const int Pixels = 128, Margin = 2, Inside = Pixels - 2 * Margin;

    private const int Width = Columns * Inside + 2 * Margin, Height = Rows * Inside + 2 * Margin;
    private const float PixelSize = PieceSize / Inside;

    /// <summary>How far from the water's edge its distance is known, in world units.</summary>
    private const float Reach = 8;

    public static void Write(Land land, string folder)
    {
        var config = Path.Combine(folder, "config");
        var texture = Directory.CreateDirectory(Path.Combine(folder, "texture")).FullName;
        var colors = Pictures.Paint(land);
        var edges = Edges(land);
        Parallel.Invoke(
            () => Parallel.For(0, Columns * Rows, piece => WritePiece(piece % Columns, piece / Columns, colors, edges, config, texture)),
            () => WriteWater(land, colors, folder));
    }

    private static Vector2 PlaceOf(int x, int y) => new Vector2(x - Margin + 0.5f, y - Margin + 0.5f) * PixelSize - new Vector2(PieceSize);

    /// <summary>Above 0 on land, below it in the sea, lakes and rivers.</summary>
    private static float[] Edges(Land land)
    {
        var nearWater = NearWater(land);
        var edges = new float[Width * Height];
        Parallel.For(0, Height, y =>
        {
            for (var x = 0; x < Width; x++)
                edges[x + y * Width] = Shore(land, nearWater, PlaceOf(x, y));
        });
        foreach (var river in land.Rivers)
            Dig(edges, river);
        foreach (var place in land.Places)
        {
            if (place.Kind == PlaceKind.City)
                Fill(edges, HexLand.PlaceOf(place.Tile), Scenery.TownRadius(place.Level));
        }
        return edges;
    }

    /// <summary>The tiles that have both land and water around them: 1; all others 0.</summary>
    private static byte[] NearWater(Land land)
    {
        var near = new byte[Land.Size * Land.Size];
        Parallel.For(2, Land.Size - 2, y =>
        {
            for (var tile = 2 + y * Land.Size; tile < Land.Size - 2 + y * Land.Size; tile++)
            {
                var water = land.Forms[tile] <= Landform.Lake;
                for (var dy = -2; dy <= 2 && near[tile] == 0; dy++)
                {
                    for (var dx = -2; dx <= 2; dx++)
                    {
                        if (land.Forms[tile + dx + dy * Land.Size] <= Landform.Lake != water)
                            near[tile] = 1;
                    }
                }
            }
        });
        return near;
    }

    private static float Shore(Land land, byte[] nearWater, Vector2 at)
    {
        const float Blur = 11;
        var row = (int)MathF.Round(at.Y / HexLand.Row);
        var column = (int)MathF.Round(at.X / HexLand.Column - (row & 1) * 0.5f);
        if (column < 2 || row < 2 || column >= Land.Size - 2 || row >= Land.Size - 2)
            return -Reach;
        var own = column + row * Land.Size;
        if (nearWater[own] == 0)
            return land.Forms[own] <= Landform.Lake ? -Reach : Reach;
        float dry = 0, all = 0;
        for (var y = row - 2; y <= row + 2; y++)
        {
            for (var x = column - 2; x <= column + 2; x++)
            {
                var weight = 1 - (HexLand.PlaceOf(x, y) - at).LengthSquared() / (Blur * Blur);
                if (weight <= 0)
                    continue;
                weight *= weight;
                all += weight;
                if (land.Forms[x + y * Land.Size] > Landform.Lake)
                    dry += weight;
            }
        }
        var edge = (dry / all - 0.5f) * Blur * 1.5f + Noise.Smooth(at.X * 0.07f, at.Y * 0.07f, 110, 2) * 1.6f;
        // No house, road or tree stands in the water.
        if (land.PlaceOf[own] >= 0 || land.RoadTiles[own] || land.Woods[own])
            edge = MathF.Max(edge, 4.6f - Vector2.Distance(HexLand.PlaceOf(own), at));
        return edge;
    }

    private static void Dig(float[] edges, River river)
    {
        const float SpringPoints = 18; // of the line, until a river is as broad as it should be
        var line = Way.Smooth(river.Tiles);
        for (var i = 1; i < line.Count; i++)
        {
            // Narrower ones would fall between the pixels and break up into puddles. The spring falls into a small pool.
            var half = MathF.Max(4.6f - i * 0.2f, 2.8f + MathF.Min(1, i / SpringPoints) * 3.3f * river.Widths[Math.Min((int)(i * (float)river.Widths.Length / line.Count), river.Widths.Length - 1)]);
            Vector2 from = line[i - 1], way = line[i] - from;
            Vector2 low = Vector2.Min(from, line[i]) - new Vector2(half + Reach), high = Vector2.Max(from, line[i]) + new Vector2(half + Reach);
            Each(low, high, (pixel, at) =>
            {
                var share = Math.Clamp(Vector2.Dot(at - from, way) / MathF.Max(way.LengthSquared(), 1e-4f), 0, 1);
                edges[pixel] = MathF.Min(edges[pixel], Vector2.Distance(at, from + way * share) - half);
            });
        }
    }

    /// <summary>Rivers run below the towns that lie across them.</summary>
    private static void Fill(float[] edges, Vector2 middle, float radius) => Each(
        middle - new Vector2(radius), middle + new Vector2(radius), (pixel, at) => edges[pixel] = MathF.Max(edges[pixel], radius - Vector2.Distance(at, middle)));

    private static void Each(Vector2 low, Vector2 high, Action<int, Vector2> pixel)
    {
        for (var y = Math.Max(0, Pixel(low.Y)); y <= Math.Min(Height - 1, Pixel(high.Y)); y++)
        {
            for (var x = Math.Max(0, Pixel(low.X)); x <= Math.Min(Width - 1, Pixel(high.X)); x++)
                pixel(x + y * Width, PlaceOf(x, y));
        }

        static int Pixel(float place) => (int)MathF.Round((place + PieceSize) / PixelSize) + Margin;
    }

    private static void WritePiece(int column, int row, Color32[] colors, float[] edges, string config, string texture)
    {
        var pixels = new Color32[Pixels * Pixels];
        var land = false;
        for (var y = 0; y < Pixels; y++)
        {
            for (var x = 0; x < Pixels; x++)
            {
                int i = column * Inside + x, j = row * Inside + y;
                var edge = edges[i + j * Width];
                land |= edge > -Reach;
                // Picture files begin with the upper row.
                pixels[x + (Pixels - 1 - y) * Pixels] = edge > -Reach ? ColorAt(colors, PlaceOf(i, j)) with { a = Byte(edge / Reach * 0.5f + 0.5f) } : new Color32(226, 207, 156, 0);
            }
        }
        // The open sea has one picture for all of its pieces.
        var name = land ? $"Ground_{column}_{row}" : "GroundSea";
        if (land || (column, row) == (0, 0))
        {
            Save(texture, name, pixels, Pixels, Pixels, """{ "wrap": "clamp" }""");
        }
        WriteNode(Path.Combine(config, $"d_{column}_{row}.bytes"), name);
    }

    /// <summary>Colours change softly from tile to tile, along lines that don't show the tiles.</summary>
    private static Color32 ColorAt(Color32[] colors, Vector2 at)
    {
        at += new Vector2(Noise.Smooth(at.X * 0.11f, at.Y * 0.11f, 111, 2), Noise.Smooth(at.X * 0.11f, at.Y * 0.11f, 112, 2)) * 4.5f;
        var row = Math.Clamp(at.Y / HexLand.Row, 0, Land.Size - 1.01f);
        var low = (int)row;
        return Mix(Along(low), Along(low + 1), row - low);

        Color32 Along(int y)
        {
            var column = Math.Clamp(at.X / HexLand.Column - (y & 1) * 0.5f, 0, Land.Size - 1.01f);
            var left = (int)column;
            return Mix(colors[left + y * Land.Size], colors[left + 1 + y * Land.Size], column - left);
        }

        static Color32 Mix(Color32 a, Color32 b, float share) =>
            new((byte)(a.r + (b.r - a.r) * share), (byte)(a.g + (b.g - a.g) * share), (byte)(a.b + (b.b - a.b) * share), 255);
    }

    private static void WriteNode(string path, string picture)
    {
        using var file = new BinaryWriter(File.Create(path));
        file.Write("Ground");
        file.Write(Pixels);
        file.Write(Pixels);
        foreach (var number in new[] { 0, 0, PieceSize, PieceSize })
            file.Write(number);
        file.Write(1);
        file.Write(1);
        foreach (var number in new[] { Inside / (float)Pixels, Inside / (float)Pixels, Margin / (float)Pixels, Margin / (float)Pixels })
            file.Write(number);
        for (var layer = 0; layer < 4; layer++)
        {
            foreach (var number in new[] { 1f, 1, 0, 0 })
                file.Write(number);
        }
        file.Write("");
        file.Write("");
        file.Write(picture);
        file.Write("");
    }

    /// <summary>One picture of the whole land, two tiles for a pixel: what hills are coloured with, and in alpha how far out at sea one is.</summary>
    private static void WriteWater(Land land, Color32[] colors, string folder)
    {
        const int Size = Land.Size / 2;
        const int Far = 12;
        var distances = new byte[Size * Size];
        for (var i = 0; i < distances.Length; i++)
            distances[i] = land.Forms[i % Size * 2 + i / Size * 2 * Land.Size] <= Landform.Lake ? (byte)Far : (byte)0;
        for (var round = 1; round < Far; round++)
        {
            var before = (byte[])distances.Clone();
            Parallel.For(1, Size - 1, y =>
            {
                for (var i = 1 + y * Size; i < Size - 1 + y * Size; i++)
                {
                    if (before[i] == Far && (before[i - 1] < Far || before[i + 1] < Far || before[i - Size] < Far || before[i + Size] < Far
                        || (round % 2 == 0 && (before[i - Size - 1] < Far || before[i - Size + 1] < Far || before[i + Size - 1] < Far || before[i + Size + 1] < Far))))
                        distances[i] = (byte)round;
                }
            });
        }
        var pixels = new Color32[Size * Size];
        Parallel.For(0, Size, y =>
        {
            for (var x = 0; x < Size; x++)
                pixels[x + (Size - 1 - y) * Size] = colors[x * 2 + y * 2 * Land.Size] with { a = Around(x, y) };
        });
        Save(folder, "LandTones", pixels, Size, Size, """{ "wrap": "clamp" }""");

        // The mean of 49, because steps over squares have corners.
        byte Around(int x, int y)
        {
            var sum = 0;
            for (var j = Math.Max(0, y - 3); j <= Math.Min(Size - 1, y + 3); j++)
            {
                for (var i = Math.Max(0, x - 3); i <= Math.Min(Size - 1, x + 3); i++)
                    sum += distances[i + j * Size];
            }
            return (byte)(sum * 255 / (49 * Far));
        }
    }

    private static byte Byte(float share) => (byte)MathF.Round(Math.Clamp(share, 0, 1) * 255);

    private static void Save(string folder, string name, Color32[] pixels, int width, int height, string settings)
    {
        using var picture = SKImage.FromPixelCopy(new SKImageInfo(width, height, SKColorType.Rgba8888, SKAlphaType.Unpremul), MemoryMarshal.AsBytes(pixels.AsSpan()));
        using var pixmap = picture.PeekPixels();
        using (var file = File.Create(Path.Combine(folder, name + ".png")))
            pixmap.Encode(file, new SKPngEncoderOptions(SKPngEncoderFilterFlags.Sub, 3));
        File.WriteAllText(Path.Combine(folder, name + ".import.json"), settings);
    }
}
