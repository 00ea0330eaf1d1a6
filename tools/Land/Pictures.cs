using System;
using System.Collections.Generic;
using System.IO;
using System.Numerics;
using System.Runtime.InteropServices;
using System.Threading.Tasks;
using SkiaSharp;
using Color32 = Brimhold.Engine.Color32;

namespace Brimhold.Lands;

/// <summary>The pictures from which the world map draws the ground, one pixel for a tile.</summary>
internal static class Pictures
{
    /// <summary>How far from a river, road or shore its distance is known, in tiles.</summary>
    private const float Reach = 2;

    public static void Write(Land land, string folder)
    {
        Parallel.Invoke(
            () => Save(folder, "LandPaint", Paint(land), """{ "wrap": "clamp", "mips": true }"""),
            () => Save(folder, "LandHeights", Heights(land), """{ "filter": "point", "wrap": "clamp" }"""),
            () => Save(folder, "LandLines", Lines(land), """{ "wrap": "clamp" }"""));
    }

    public static void Save(string folder, string name, Color32[] pixels, string settings)
    {
        // Picture files begin with the upper row.
        var rows = new Color32[pixels.Length];
        for (var y = 0; y < Land.Size; y++)
            pixels.AsSpan(y * Land.Size, Land.Size).CopyTo(rows.AsSpan((Land.Size - 1 - y) * Land.Size));
        using var picture = SKImage.FromPixelCopy(new SKImageInfo(Land.Size, Land.Size, SKColorType.Rgba8888, SKAlphaType.Unpremul), MemoryMarshal.AsBytes(rows.AsSpan()));
        using var pixmap = picture.PeekPixels();
        using (var file = File.Create(Path.Combine(folder, name + ".png")))
            pixmap.Encode(file, new SKPngEncoderOptions(SKPngEncoderFilterFlags.Sub, 2));
        File.WriteAllText(Path.Combine(folder, name + ".import.json"), settings);
    }

    /// <summary>Water takes the colour of the nearest shore here: where it begins is told by the distances, more finely than by tiles.</summary>
    public static Color32[] Paint(Land land)
    {
        var paint = new Vector3[Land.Size * Land.Size];
        var fields = Fields(land);
        Parallel.For(1, Land.Size - 1, y =>
        {
            for (var x = 1; x < Land.Size - 1; x++)
            {
                var tile = x + y * Land.Size;
                if (land.Forms[tile] <= Landform.Lake)
                    continue;
                // The sun stands in the west and a little north.
                var light = Height(tile + Land.Size - 1) - Height(tile - Land.Size + 1) + 0.6f * (Height(tile - 1) - Height(tile + 1));
                paint[tile] = (fields[tile] == 0 ? Palette.Of(land, x, y) : Palette.Crops[fields[tile]]) * Math.Clamp(1 - light * 0.13f, 0.62f, 1.22f);
            }
        });
        for (var round = 0; round < 9; round++)
        {
            var before = (Vector3[])paint.Clone();
            Parallel.For(1, Land.Size - 1, y =>
            {
                for (var tile = 1 + y * Land.Size; tile < Land.Size - 1 + y * Land.Size; tile++)
                {
                    if (before[tile] != Vector3.Zero)
                        continue;
                    foreach (var step in Land.Around(tile))
                    {
                        if (before[tile + step] != Vector3.Zero)
                            paint[tile] = before[tile + step];
                    }
                }
            });
        }
        return Array.ConvertAll(paint, c => c == Vector3.Zero ? new Color32(226, 207, 156, 255) : Pixel(c));

        float Height(int tile) => MathF.Max(land.Heights[tile], 0);
    }

    /// <summary>Farms and villages have fields around them, in patches of a few crops.</summary>
    public static byte[] Fields(Land land)
    {
        var fields = new byte[Land.Size * Land.Size];
        foreach (var place in land.Places)
        {
            var reach = place.Kind switch { PlaceKind.City => 6, PlaceKind.Village => 3, PlaceKind.Farm => 2, _ => 0 };
            for (var y = place.Y - reach; y <= place.Y + reach; y++)
            {
                for (var x = place.X - reach; x <= place.X + reach; x++)
                {
                    var tile = x + y * Land.Size;
                    if (reach == 0 || (uint)tile >= fields.Length || land.Woods[tile] || land.Forms[tile] is not (Landform.Meadow or Landform.Steppe))
                        continue;
                    if (Noise.Hash(x / 2, y / 3, 96) > Vector2.Distance(new(x, y), new(place.X, place.Y)) / (reach + 1.5f))
                        fields[tile] = (byte)(1 + (int)(Noise.Hash(x / 2, y / 3, 97) * (Palette.Crops.Length - 1)));
                }
            }
        }
        return fields;
    }

    public static Color32 Pixel(Vector3 color)
    {
        color = Vector3.Clamp(color, Vector3.Zero, Vector3.One) * 255;
        return new Color32((byte)color.X, (byte)color.Y, (byte)color.Z, 255);
    }

    /// <summary>
    /// 16 bits in red and green, from 4 tile widths below the sea to 20 above it. Blue and alpha are about provinces: how far each tile
    /// is from their border, and a number that no two neighbours share.
    /// </summary>
    private static Color32[] Heights(Land land)
    {
        var signs = Borders.Signs(land);
        var pixels = new Color32[Land.Size * Land.Size];
        Parallel.For(0, Land.Size, y =>
        {
            for (var tile = y * Land.Size; tile < (y + 1) * Land.Size; tile++)
            {
                var value = (int)(Math.Clamp((land.Heights[tile] + 4) / 24, 0, 1) * 65535);
                var share = Borders.Share(land, tile);
                pixels[tile] = new Color32((byte)(value >> 8), (byte)value, (byte)MathF.Round((share + 1) * 127.5f), signs[land.ProvinceOf[tile]]);
            }
        });
        return pixels;
    }

    /// <summary>
    /// Distances to a river's edge in red and to the shore in blue. Between pixels they give lines that are smooth from nearby, too.
    /// Roads are narrower than a tile, so green says how far they lie to the left or right, and alpha how far away.
    /// </summary>
    private static Color32[] Lines(Land land)
    {
        var rivers = Rivers(land);
        var roads = Far();
        var sides = Far();
        foreach (var road in land.Roads)
            Draw(roads, sides, Line(road, rivers), _ => 0);
        Join(land, roads, sides);
        var shores = Shores(land);
        var pixels = new Color32[Land.Size * Land.Size];
        Parallel.For(0, Land.Size, y =>
        {
            for (var tile = y * Land.Size; tile < (y + 1) * Land.Size; tile++)
                pixels[tile] = new Color32(Byte(rivers[tile]), Byte(sides[tile]), Byte(shores[tile]), Byte(roads[tile]));
        });
        return pixels;

        static byte Byte(float distance) => (byte)MathF.Round(Math.Clamp(distance / Reach / 2 + 0.5f, 0, 1) * 255);
    }

    /// <summary>How far each tile's middle is from a river's edge, as rivers are drawn; less than 0 in the water.</summary>
    public static float[] Rivers(Land land)
    {
        var rivers = Far();
        foreach (var course in Courses.Of(land))
            Draw(rivers, [], course.Points, i => course.Widths[i]);
        return rivers;
    }

    /// <summary>A road as it is drawn: on the bank where its tiles lie under a broad river, and from there straight across.</summary>
    public static Vector2[] Line(Road road, float[] toRiver) => Array.ConvertAll(road.Tiles, tile => Courses.PlaceOf(tile) + Aside(toRiver, tile));

    /// <summary>Nothing in the middle of a river, where no bank is nearer than the other: there a road crosses it.</summary>
    private static Vector2 Aside(float[] toRiver, int tile)
    {
        const float Room = 0.4f;
        var away = Slope(toRiver, tile);
        return away / MathF.Max(away.Length(), 0.5f) * MathF.Max(Room - toRiver[tile], 0);
    }

    private static Vector2 Slope(float[] distances, int tile) =>
        new Vector2(distances[tile + 1] - distances[tile - 1], distances[tile + Land.Size] - distances[tile - Land.Size]) / 2;

    private static float[] Far()
    {
        var distances = new float[Land.Size * Land.Size];
        Array.Fill(distances, Reach);
        return distances;
    }

    /// <summary>
    /// Where three roads meet, left and right can't be told apart for all of them, and one would end before it is there. The tiles of
    /// such a piece are said to lie on the road itself.
    /// </summary>
    private static void Join(Land land, float[] distances, float[] sides)
    {
        const float Gap = 0.1f;
        var steps = new Dictionary<int, HashSet<int>>();
        foreach (var road in land.Roads)
        {
            for (var i = 1; i < road.Tiles.Length; i++)
            {
                Note(road.Tiles[i - 1], road.Tiles[i]);
                Note(road.Tiles[i], road.Tiles[i - 1]);
            }
        }
        foreach (var (tile, next) in steps)
        {
            if (next.Count < 3)
                continue;
            foreach (var other in next)
            {
                // A slanting step passes between two more tiles.
                int one = other % Land.Size + tile / Land.Size * Land.Size, two = tile % Land.Size + other / Land.Size * Land.Size;
                if (!HasGap())
                    continue;
                Cover(tile);
                Cover(other);
                if (HasGap())
                    Cover(MathF.Abs(sides[one]) < MathF.Abs(sides[two]) ? one : two);

                // Roads pass half way between the middles of their tiles.
                bool HasGap() => MathF.Abs(sides[tile] + sides[other] + sides[one] + sides[two]) / 4 > Gap;
            }
        }

        void Note(int from, int to)
        {
            if (!steps.TryGetValue(from, out var next))
                steps.Add(from, next = []);
            next.Add(to);
        }

        void Cover(int tile) => distances[tile] = sides[tile] = 0;
    }

    /// <summary>How far each tile's middle is from the shore, as it is drawn; less than 0 in lakes and the sea.</summary>
    public static float[] Shores(Land land)
    {
        var shores = new float[Land.Size * Land.Size];
        var isWater = Array.ConvertAll(land.Forms, form => form <= Landform.Lake);
        foreach (var tile in Courses.UnderPlaces(land))
            isWater[tile] = false;
        Parallel.For(0, Land.Size, y =>
        {
            for (var x = 0; x < Land.Size; x++)
            {
                var water = isWater[x + y * Land.Size];
                var nearest = Reach + 0.5f;
                for (var j = Math.Max(0, y - 2); j <= Math.Min(Land.Size - 1, y + 2); j++)
                {
                    for (var i = Math.Max(0, x - 2); i <= Math.Min(Land.Size - 1, x + 2); i++)
                    {
                        if (isWater[i + j * Land.Size] != water)
                            nearest = MathF.Min(nearest, Vector2.Distance(new(x, y), new(i, j)));
                    }
                }
                shores[x + y * Land.Size] = water ? 0.5f - nearest : nearest - 0.5f;
            }
        });
        shores = Steepen(Soften(Soften(shores)));
        // Islets that were softened away lie too deep for foam.
        for (var tile = 0; tile < shores.Length; tile++)
        {
            if (!isWater[tile] && shores[tile] < 0)
                shores[tile] = MathF.Min(shores[tile], -0.5f);
        }
        return shores;
    }

    /// <summary>Rounds the corners that tiles make.</summary>
    private static float[] Soften(float[] values)
    {
        var soft = (float[])values.Clone();
        Parallel.For(1, Land.Size - 1, y =>
        {
            for (var tile = 1 + y * Land.Size; tile < Land.Size - 1 + y * Land.Size; tile++)
            {
                soft[tile] = values[tile] * 0.25f
                    + (values[tile - 1] + values[tile + 1] + values[tile - Land.Size] + values[tile + Land.Size]) * 0.125f
                    + (values[tile - 1 - Land.Size] + values[tile + 1 - Land.Size] + values[tile - 1 + Land.Size] + values[tile + 1 + Land.Size]) * 0.0625f;
            }
        });
        return soft;
    }

    /// <summary>Has distances grow by 1 with each tile again. Where land is narrow, softening leaves flats, on which a shore's foam would be as broad as they are.</summary>
    private static float[] Steepen(float[] values)
    {
        const float Flattest = 0.1f;
        var steep = (float[])values.Clone();
        Parallel.For(1, Land.Size - 1, y =>
        {
            for (var tile = 1 + y * Land.Size; tile < Land.Size - 1 + y * Land.Size; tile++)
                steep[tile] /= MathF.Max(Slope(values, tile).Length(), Flattest);
        });
        return steep;
    }

    private static void Draw(float[] distances, float[] sides, Vector2[] line, Func<int, float> width)
    {
        var last = line[0];
        foreach (var (next, point) in Smooth(line))
        {
            Stroke(distances, sides, last, next, width(point));
            last = next;
        }
    }

    /// <summary>A way over tiles goes in steps; half way between its points it is smooth.</summary>
    /// <returns>The places along it after the first, each with the number of the point before it.</returns>
    public static IEnumerable<(Vector2 Place, int Point)> Smooth(Vector2[] line)
    {
        for (var i = 0; i + 1 < line.Length; i++)
        {
            var before = i == 0 ? line[0] : (line[i - 1] + line[i]) / 2;
            var after = i + 2 == line.Length ? line[i + 1] : (line[i] + line[i + 1]) / 2;
            for (var part = 1; part <= 3; part++)
            {
                var t = part / 3f;
                yield return (Vector2.Lerp(Vector2.Lerp(before, line[i], t), Vector2.Lerp(line[i], after, t), t), i);
            }
        }
    }

    private static void Stroke(float[] distances, float[] sides, Vector2 from, Vector2 to, float width)
    {
        var way = to - from;
        var length = MathF.Max(way.LengthSquared(), 1e-6f);
        Vector2 low = Vector2.Min(from, to) - new Vector2(Reach + width), high = Vector2.Max(from, to) + new Vector2(Reach + width);
        for (var y = Math.Max(0, (int)MathF.Ceiling(low.Y)); y <= Math.Min(Land.Size - 1, (int)high.Y); y++)
        {
            for (var x = Math.Max(0, (int)MathF.Ceiling(low.X)); x <= Math.Min(Land.Size - 1, (int)high.X); x++)
            {
                var at = new Vector2(x, y);
                var share = Math.Clamp(Vector2.Dot(at - from, way) / length, 0, 1);
                var distance = Vector2.Distance(at, from + way * share) - width;
                // Roads share ways, and the second one may come from the other side.
                if (distance >= distances[x + y * Land.Size] - 0.01f)
                    continue;
                distances[x + y * Land.Size] = distance;
                if (sides.Length > 0)
                    sides[x + y * Land.Size] = way.X * (at.Y - from.Y) < way.Y * (at.X - from.X) ? -distance : distance;
            }
        }
    }
}
