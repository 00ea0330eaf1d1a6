using System;
using System.Collections.Generic;
using System.Linq;
using System.Numerics;

namespace Brimhold.Lands;

/// <summary>A river as the world map draws it.</summary>
internal sealed record Course(Vector2[] Points, float[] Widths);

/// <summary>Cities are drawn larger there than their tile, so rivers bend around their walls.</summary>
internal static class Courses
{
    /// <summary>Along a bend, in tiles.</summary>
    private const float Stride = 0.7f;

    public static Vector2 PlaceOf(int tile) => new(tile % Land.Size, tile / Land.Size);

    public static IEnumerable<Course> Of(Land land)
    {
        // Cities stand far enough apart for squares of this width.
        const int Square = 32;
        var cities = land.Places.Where(p => p.Kind == PlaceKind.City).ToLookup(c => (c.X / Square, c.Y / Square));
        foreach (var river in land.Rivers)
        {
            var points = new List<Vector2>();
            var widths = new List<float>();
            var corners = new List<int>();
            for (var i = 0; i < river.Tiles.Length; i++)
            {
                var place = PlaceOf(river.Tiles[i]);
                if (CityAt(place) is { } city)
                {
                    var first = i;
                    while (i + 1 < river.Tiles.Length && CityAt(PlaceOf(river.Tiles[i + 1])) == city)
                        i++;
                    corners.Add(points.Count);
                    Bend(PlaceOf(city.Tile), Room(city), place, PlaceOf(river.Tiles[i]), WidthAt(first));
                    corners.Add(points.Count);
                    continue;
                }
                points.Add(place);
                widths.Add(WidthAt(i));
            }
            foreach (var corner in corners)
                Round(corner);
            yield return new Course([.. points], [.. widths]);

            float WidthAt(int i) => river.Widths[Math.Min(i, river.Widths.Length - 1)];

            // Around a corner of the line, so that no river meets the way around the walls head-on.
            void Round(int corner)
            {
                for (var round = 0; round < 5; round++)
                {
                    for (var i = Math.Max(1, corner - 4); i < Math.Min(points.Count - 1, corner + 5); i++)
                        points[i] = (points[i - 1] + points[i] * 2 + points[i + 1]) / 4;
                }
            }

            void Bend(Vector2 middle, float radius, Vector2 from, Vector2 to, float width)
            {
                float start = MathF.Atan2(from.Y - middle.Y, from.X - middle.X), turn = MathF.IEEERemainder(MathF.Atan2(to.Y - middle.Y, to.X - middle.X) - start, MathF.Tau);
                var steps = Math.Max(1, (int)(MathF.Abs(turn) * radius / Stride));
                for (var step = 0; step <= steps; step++)
                {
                    var angle = start + turn * step / steps;
                    points.Add(middle + radius * new Vector2(MathF.Cos(angle), MathF.Sin(angle)));
                    widths.Add(width);
                }
            }
        }

        Place? CityAt(Vector2 place)
        {
            int x = (int)place.X / Square, y = (int)place.Y / Square;
            for (var i = 0; i < 9; i++)
            {
                foreach (var city in cities[(x + i % 3 - 1, y + i / 3 - 1)])
                {
                    if (Vector2.Distance(PlaceOf(city.Tile), place) < Room(city))
                        return city;
                }
            }
            return null;
        }
    }

    /// <summary>All tiles on which places stand there, as large as they are on the second level.</summary>
    public static IEnumerable<int> UnderPlaces(Land land)
    {
        foreach (var place in land.Places)
        {
            var half = Half(place);
            for (var y = (int)-half; y <= half; y++)
            {
                for (var x = (int)-half; x <= half; x++)
                {
                    if (x * x + y * y < half * half)
                        yield return place.Tile + x + y * Land.Size;
                }
            }
        }
    }

    /// <summary>From a city's middle to beyond its walls.</summary>
    private static float Room(Place city) => Half(city) + 0.5f;

    private static float Half(Place place) => place.Kind != PlaceKind.City ? 1.2f : place.Level >= 4 ? 4.9f : 2.9f;
}
