using System;
using System.IO;
using System.Numerics;
using SkiaSharp;
using static Brimhold.Art.Paint;

namespace Brimhold.Art;

/// <summary>The player's city: a valley floor within walls, its landmarks, houses that can be moved, a house to look into, and its workers.</summary>
internal static class CityArt
{
    /// <summary>Half of the ground within the walls.</summary>
    private const float Width = 17, Depth = 25;

    private static readonly Vector3 stone = Rgb(0xD9D2C3), darkStone = Rgb(0xB3AA9A), wood = Rgb(0x9A6D45), darkWood = Rgb(0x6B4630), plaster = Rgb(0xF3E7CD), gold = Rgb(0xE8B95A),
        red = Rgb(0xC4553B), blue = Rgb(0x3F6CA8), ochre = Rgb(0xD39A4A), cream = Rgb(0xF4E9CF), glass = Rgb(0xBFE0EE);

    public static void Write(string folder)
    {
        void Save(string name, Action<Solid> draw)
        {
            var solid = new Solid();
            draw(solid);
            solid.Save(Path.Combine(folder, name + ".glb"));
        }
        Market.Meadow(72, 84, 1.7f, 10, Height, Ground).Save(Path.Combine(folder, "CityLand.glb"));
        var random = new Random(5);
        static bool IsWild(float x, float z) => MathF.Abs(x) > Width + 3.5f || z > Depth + 4 || z < -Depth - 3 && MathF.Abs(x) > 4;
        Market.Scatter(random, Path.Combine(folder, "CityOaks.bytes"), 150, 2.3f, IsWild, Height, -46);
        Market.Scatter(random, Path.Combine(folder, "CityConifers.bytes"), 260, 2.6f, IsWild, Height, -46);
        Save("CityWalls", Walls);
        Save("CityKeep", Keep);
        Save("CityStage", Stage);
        Save("CityStalls", Stalls);
        Save("CityCamp", Tents);
        Save("CityWell", solid => Market.Well(solid, Vector3.Zero));
        Save("CityLogs", Logs);
        Save("CityGardens", Gardens);
        Save("CitySite", Site);
        Save("CityRoad", Road);
        Save("HouseRed", solid => House(solid, new Vector3(4.4f, 2.5f, 3.6f), red, plaster, 1));
        Save("HouseBlue", solid => House(solid, new Vector3(4.2f, 3.3f, 3.7f), blue, Rgb(0xE9D6B0), 2));
        Save("HouseOchre", solid => House(solid, new Vector3(4.5f, 2.3f, 3.8f), ochre, cream, 3));
        Save("InnWalls", InnWalls);
        Save("InnRoof", solid => Tiles(solid, new Vector3(0, 2.7f, 0), new Vector3(8.6f, 2.5f, 6.9f), red, plaster));
        Save("InnDoor", solid => Door(solid, new Vector3(0.55f, 0, 0), 1.1f, 1.95f));
        Save("InnTable", Table);
        Save("InnStool", solid =>
        {
            solid.Column(new Vector3(0, 0.42f, 0), 0.08f, 0.25f, 0.25f, 9, wood);
            foreach (var (x, z) in new[] { (-0.13f, -0.1f), (0.13f, -0.1f), (0, 0.15f) })
                solid.Column(new Vector3(x, 0, z), 0.43f, 0.04f, 0.035f, 5, darkWood);
        });
        Save("InnBed", Bed);
        Save("InnShelf", Shelf);
        Save("WorkerLoad", solid =>
        {
            foreach (var (x, y) in new[] { (-0.09f, 0f), (0.09f, 0f), (0f, 0.14f) })
                solid.Beam(new Vector3(x, y, -0.75f), new Vector3(x, y, 0.75f), 0.085f, wood * 1.05f, Rgb(0xE3C08E));
        });
        Save("GoldenJug", Jug);
        for (var ring = 0; ring < jugProfile.Length - 1; ring++)
            JugShard(ring).Save(Path.Combine(folder, $"GoldenJugShard{ring}.glb"));
        Worker().Save(Path.Combine(folder, "CityWorker.glb"));
        EffectArt.Save(folder, "InnerCityGrid_MipMap", 64, canvas =>
        {
            using var line = new SKPaint { Color = SKColors.White, IsStroke = true, StrokeWidth = 3, IsAntialias = true };
            using var field = new SKPaint { Color = SKColors.White.WithAlpha(70), IsAntialias = true };
            canvas.DrawRoundRect(4, 4, 56, 56, 8, 8, field);
            canvas.DrawRoundRect(4, 4, 56, 56, 8, 8, line);
        });
    }

    /// <summary>Heights and radii of the jug's rings, from the foot to the brim.</summary>
    private static readonly (float Height, float Radius)[] jugProfile = [(0, 0.34f), (0.3f, 0.58f), (0.72f, 0.6f), (1.04f, 0.3f), (1.22f, 0.38f)];

    private const int JugSides = 8;

    private static Vector3 JugColor(int ring) => ring switch { 0 => ochre * 0.8f, 2 => red, 3 => gold, _ => ochre };

    private static Vector3 JugCorner(int ring, float side)
    {
        var (sin, cos) = MathF.SinCos(side * MathF.Tau / JugSides);
        return new Vector3(jugProfile[ring].Radius * sin, jugProfile[ring].Height, jugProfile[ring].Radius * cos);
    }

    /// <summary>Stands before the inn that is named after it.</summary>
    private static void Jug(Solid solid)
    {
        for (var ring = 0; ring < jugProfile.Length - 1; ring++)
        {
            for (var side = 0; side < JugSides; side++)
                solid.Quad(JugCorner(ring, side), JugCorner(ring, side + 1), JugCorner(ring + 1, side + 1), JugCorner(ring + 1, side), JugColor(ring));
        }
        // What one sees through its mouth.
        for (var side = 0; side < JugSides; side++)
            solid.Triangle(JugCorner(3, side), JugCorner(3, side + 1), new Vector3(0, 1.06f, 0), darkWood * 0.6f);
    }

    /// <summary>One of the pieces of a ring, which are all alike, about its own middle.</summary>
    private static Solid JugShard(int ring)
    {
        var solid = new Solid();
        var corners = new[] { JugCorner(ring, -0.5f), JugCorner(ring, 0.5f), JugCorner(ring + 1, 0.5f), JugCorner(ring + 1, -0.5f) };
        var middle = (corners[0] + corners[1] + corners[2] + corners[3]) / 4;
        var inwards = new Vector3(0, 0, -0.07f);
        for (var i = 0; i < 4; i++)
            corners[i] -= middle;
        solid.Quad(corners[0], corners[1], corners[2], corners[3], JugColor(ring));
        solid.Quad(corners[3] + inwards, corners[2] + inwards, corners[1] + inwards, corners[0] + inwards, darkWood);
        for (var i = 0; i < 4; i++)
            solid.Quad(corners[(i + 1) % 4], corners[i], corners[i] + inwards, corners[(i + 1) % 4] + inwards, JugColor(ring) * 0.75f);
        return solid;
    }

    /// <summary>0 within the walls and on the road to the gate.</summary>
    internal static float Height(float x, float z)
    {
        var wild = Math.Clamp(MathF.Max(MathF.Abs(x) - Width - 2, MathF.Abs(z) - Depth - 2) / 5, 0, 1);
        if (z < 0)
            wild = MathF.Min(wild, Math.Clamp((MathF.Abs(x) - 3) / 4, 0, 1));
        var far = MathF.Max(0, MathF.Sqrt(x * x * 1.4f + z * z * 0.6f) - 26) / 40;
        return ((Noise(x * 0.16f, z * 0.16f) - 0.3f) * 0.9f + far * far * 30 * (0.5f + Noise(x * 0.045f + 7, z * 0.045f + 2))) * wild;
    }

    private static Vector3 Ground(Vector3 at)
    {
        var grain = 0.965f + 0.07f * Hash((int)(at.X * 31), (int)(at.Z * 31));
        var patch = Noise(at.X * 0.11f + 20, at.Z * 0.11f + 5);
        var square = Vector2.Distance(new Vector2(at.X, at.Z), Vector2.Zero) < 4.8f + Noise(at.X, at.Z);
        var road = MathF.Abs(at.X) < 1 && at.Z < 14;
        return (square || road ? Vector3.Lerp(Rgb(0xDCC79A), Rgb(0xCDB584), patch) : Vector3.Lerp(Rgb(0x96C55F), Rgb(0x79B054), patch)) * grain;
    }

    /// <summary>A saddle roof along x in rows of tiles, each a little over the next.</summary>
    private static void Tiles(Solid solid, Vector3 foot, Vector3 size, Vector3 color, Vector3 gable)
    {
        const int Rows = 6;
        foreach (var side in new[] { -1f, 1f })
        {
            for (var row = 0; row < Rows; row++)
            {
                Vector3 At(float x, float part, float lift) => foot + new Vector3(x * size.X / 2, size.Y * part + lift, side * size.Z / 2 * (1 - part));
                float low = row / (float)Rows, high = (row + 1f) / Rows;
                var shade = color * (0.9f + 0.05f * (row % 2) + 0.02f * row) * (side < 0 ? 1 : 0.93f);
                Vector3 a = At(-side, low, 0.1f), b = At(-side, high, 0.02f), c = At(side, high, 0.02f), d = At(side, low, 0.1f);
                solid.Quad(d, c, b, a, shade);
                solid.Quad(a, a - Vector3.UnitY * 0.09f, d - Vector3.UnitY * 0.09f, d, shade * 0.8f);
            }
        }
        foreach (var end in new[] { -1f, 1f })
        {
            var x = end * (size.X / 2 - 0.28f);
            Vector3 a = foot + new Vector3(x, 0, -size.Z / 2 * 0.94f), b = foot + new Vector3(x, size.Y * 0.96f, 0), c = foot + new Vector3(x, 0, size.Z / 2 * 0.94f);
            if (end > 0)
                solid.Triangle(a, b, c, gable * 0.96f);
            else
                solid.Triangle(c, b, a, gable * 0.96f);
            foreach (var side in new[] { -1f, 1f })
                solid.Beam(foot + new Vector3(end * size.X / 2, -0.02f, side * size.Z / 2), foot + new Vector3(end * size.X / 2, size.Y, 0), 0.09f, darkWood, darkWood);
        }
        solid.Box(foot + new Vector3(0, size.Y - 0.03f, 0), new Vector3(size.X + 0.1f, 0.16f, 0.26f), color * 0.8f);
    }

    private static void House(Solid solid, Vector3 size, Vector3 roof, Vector3 wall, int seed)
    {
        float x = size.X / 2, front = -size.Z / 2;
        solid.Box(Vector3.Zero, new Vector3(size.X + 0.24f, 0.36f, size.Z + 0.24f), darkStone);
        solid.Box(Vector3.UnitY * 0.3f, size, wall);
        var top = size.Y + 0.3f;
        Tiles(solid, new Vector3(0, top, 0), new Vector3(size.X + 0.8f, 1.9f, size.Z + 1), roof, wall);
        // The timbers stand out of the plaster.
        foreach (var side in new[] { -1f, 1f })
        {
            foreach (var along in new[] { -x, x, -x / 3, x / 3 })
                solid.Box(new Vector3(along, 0.3f, side * size.Z / 2), new Vector3(0.17f, size.Y, 0.13f), darkWood);
            solid.Box(new Vector3(0, top - 0.2f, side * size.Z / 2), new Vector3(size.X, 0.18f, 0.14f), darkWood);
            solid.Box(new Vector3(side * x, top - 0.2f, 0), new Vector3(0.14f, 0.18f, size.Z), darkWood);
            solid.Beam(new Vector3(side * x, 0.45f, -size.Z / 2 + 0.2f), new Vector3(side * x, top - 0.2f, size.Z / 2 - 0.2f), 0.07f, darkWood, darkWood);
        }
        Door(solid, new Vector3(0, 0.3f, front - 0.08f), 0.95f, 1.55f);
        solid.Box(new Vector3(0, 0, front - 0.45f), new Vector3(1.2f, 0.18f, 0.7f), stone);
        foreach (var side in new[] { -1f, 1f })
            Window(solid, new Vector3(side * size.X * 0.34f, 1.15f, front - 0.03f), seed + (int)side);
        if (size.Y > 3)
            Window(solid, new Vector3(0, 2.42f, front - 0.03f), seed);
        solid.Box(new Vector3(size.X * 0.28f, top + 0.5f, 0.7f), new Vector3(0.6f, 1.75f, 0.6f), darkStone);
        solid.Box(new Vector3(size.X * 0.28f, top + 2.2f, 0.7f), new Vector3(0.78f, 0.16f, 0.78f), stone);
        Market.Barrel(solid, new Vector3(x + 0.45f, 0, front + 0.7f));
        if (seed != 2)
            Market.Crate(solid, new Vector3(-x - 0.5f, 0, front + 0.9f), 0.6f, 0.4f);
    }

    private static void Door(Solid solid, Vector3 foot, float width, float height)
    {
        for (var i = 0; i < 4; i++)
            solid.Box(foot + new Vector3((i - 1.5f) * width / 4, 0, 0), new Vector3(width / 4 * 0.95f, height, 0.1f), wood * (0.92f + 0.08f * (i % 2)));
        foreach (var y in new[] { 0.2f, 0.72f })
            solid.Box(foot + new Vector3(0, height * y, 0), new Vector3(width, 0.1f, 0.15f), darkWood);
        solid.Box(foot + new Vector3(width * 0.34f, height * 0.48f, 0), new Vector3(0.08f, 0.08f, 0.24f), gold);
    }

    private static void Window(Solid solid, Vector3 at, int seed)
    {
        solid.Box(at, new Vector3(0.66f, 0.78f, 0.1f), darkWood);
        solid.Box(at + new Vector3(0, 0.08f, -0.03f), new Vector3(0.5f, 0.62f, 0.1f), glass);
        solid.Box(at + new Vector3(0, 0.08f, -0.05f), new Vector3(0.05f, 0.62f, 0.1f), darkWood);
        foreach (var side in new[] { -0.46f, 0.46f })
            solid.Box(at + new Vector3(side, 0.02f, -0.03f), new Vector3(0.2f, 0.74f, 0.08f), Rgb(0x5A8F4F));
        solid.Box(at + new Vector3(0, -0.17f, -0.14f), new Vector3(0.8f, 0.17f, 0.24f), wood);
        for (var i = 0; i < 4; i++)
            solid.Blob(at + new Vector3(-0.28f + i * 0.19f, 0.06f, -0.16f), new Vector3(0.12f, 0.1f, 0.1f), (i + seed) % 2 == 0 ? Rgb(0xE06A5A) : Rgb(0xF2C75C), i + seed, 0.1f);
    }

    private static void Battlements(Solid solid, Vector3 from, Vector3 to, float height, float thickness)
    {
        var (way, middle) = (to - from, (from + to) / 2);
        var turn = MathF.Atan2(way.Z, way.X);
        var length = way.Length();
        solid.Box(middle - Vector3.UnitY * 0.4f, new Vector3(length, height + 0.4f, thickness), stone, turn);
        solid.Box(middle + Vector3.UnitY * height, new Vector3(length, 0.2f, thickness + 0.3f), darkStone, turn);
        var count = (int)(length / 1.3f);
        for (var i = 0; i < count; i++)
        {
            var place = Vector3.Lerp(from, to, (i + 0.5f) / count);
            solid.Box(place + Vector3.UnitY * (height + 0.2f), new Vector3(0.7f, 0.5f, thickness + 0.2f), darkStone, turn);
            for (var row = 0; row < (int)(height / 0.7f); row++)
            {
                if (Hash(i * 5 + row, (int)(from.Z + from.X) + 50) > 0.66f)
                    solid.Box(Vector3.Lerp(from, to, (i + 0.3f + 0.4f * (row & 1)) / count) + Vector3.UnitY * (0.3f + 0.62f * row), new Vector3(0.6f, 0.28f, thickness + 0.05f), stone * 0.91f, turn);
            }
        }
    }

    private static void Tower(Solid solid, Vector3 foot, float height, float radius, Vector3 roof)
    {
        solid.Column(foot - Vector3.UnitY * 0.5f, height + 0.5f, radius * 1.1f, radius, 10, stone);
        solid.Column(foot + Vector3.UnitY * height, 0.5f, radius * 1.22f, radius * 1.25f, 10, darkStone);
        solid.Column(foot + Vector3.UnitY * (height + 0.5f), radius * 1.7f, radius * 1.4f, 0, 10, roof);
        solid.Column(foot + Vector3.UnitY * (height + 0.4f + radius * 1.65f), 1.2f, 0.05f, 0.04f, 4, gold);
        var pole = foot + Vector3.UnitY * (height + 1.2f + radius * 1.65f);
        foreach (var (a, b) in new[] { (0.34f, -0.12f), (-0.12f, 0.34f) })
            solid.Triangle(pole + Vector3.UnitY * a, pole + new Vector3(0.95f, 0.1f, 0), pole + Vector3.UnitY * b, gold);
        foreach (var side in new[] { -0.6f, 0.6f })
            solid.Box(foot + new Vector3(side * radius * 0.6f, height * 0.62f, -radius * 0.93f), new Vector3(0.24f, 0.75f, 0.3f), Rgb(0x4A4F63));
    }

    private static void Walls(Solid solid)
    {
        Battlements(solid, new Vector3(-Width, 0, -Depth), new Vector3(-3.1f, 0, -Depth), 2.3f, 1.1f);
        Battlements(solid, new Vector3(3.1f, 0, -Depth), new Vector3(Width, 0, -Depth), 2.3f, 1.1f);
        foreach (var side in new[] { -1f, 1f })
        {
            Battlements(solid, new Vector3(side * Width, 0, -Depth), new Vector3(side * Width, 0, Depth), 2.3f, 1.1f);
            Tower(solid, new Vector3(side * Width, 0, -Depth), 3.8f, 1.5f, blue);
            Tower(solid, new Vector3(side * Width, 0, Depth), 4.4f, 1.6f, blue);
            Tower(solid, new Vector3(side * 3.1f, 0, -Depth), 4.2f, 1.25f, red);
        }
        Battlements(solid, new Vector3(-Width, 0, Depth), new Vector3(Width, 0, Depth), 2.7f, 1.1f);
        solid.Box(new Vector3(0, 2.9f, -Depth), new Vector3(4.4f, 1.1f, 1), stone);
        solid.Roof(new Vector3(0, 4, -Depth), new Vector3(4.6f, 0.9f, 1.7f), red, stone);
    }

    private static void Keep(Solid solid)
    {
        solid.Box(-Vector3.UnitY * 0.2f, new Vector3(9.6f, 0.7f, 6.6f), darkStone);
        solid.Box(Vector3.UnitY * 0.4f, new Vector3(8, 4.6f, 5), stone);
        Tiles(solid, Vector3.UnitY * 5, new Vector3(8.8f, 2.9f, 6.2f), blue, stone);
        foreach (var side in new[] { -1f, 1f })
        {
            Tower(solid, new Vector3(side * 4.3f, 0, -2.4f), 7, 1.2f, blue);
            Tower(solid, new Vector3(side * 4.3f, 0, 2.4f), 5.8f, 1.1f, blue);
            foreach (var y in new[] { 1.7f, 3.4f })
                Window(solid, new Vector3(side * 2, y, -2.53f), 3);
            // Long banners.
            solid.Box(new Vector3(side * 0.98f, 2.75f, -2.58f), new Vector3(0.5f, 1.9f, 0.06f), red);
            solid.Box(new Vector3(side * 0.98f, 3.5f, -2.6f), new Vector3(0.24f, 0.36f, 0.08f), gold);
        }
        Door(solid, new Vector3(0, 0.4f, -2.56f), 1.5f, 2.2f);
        for (var step = 0; step < 3; step++)
            solid.Box(new Vector3(0, -0.1f, -3.4f - step * 0.4f), new Vector3(2.6f, 0.52f - step * 0.15f, 0.5f), stone * (1 - step * 0.03f));
    }

    /// <summary>A stage with a cloth on which films are shown, and benches before it.</summary>
    private static void Stage(Solid solid)
    {
        solid.Box(Vector3.Zero, new Vector3(6.4f, 0.8f, 2.6f), wood);
        solid.Box(Vector3.UnitY * 0.8f, new Vector3(6.6f, 0.12f, 2.8f), darkWood);
        foreach (var side in new[] { -1f, 1f })
        {
            solid.Box(new Vector3(side * 3, 0.9f, 0.9f), new Vector3(0.28f, 3.7f, 0.28f), darkWood);
            for (var fold = 0; fold < 4; fold++)
                solid.Column(new Vector3(side * (2.72f - fold * 0.25f), 0.92f, 0.75f), 3.2f, 0.16f, 0.13f, 6, red * (0.9f + 0.1f * (fold % 2)));
        }
        solid.Box(new Vector3(0, 1.25f, 1), new Vector3(4.2f, 2.6f, 0.08f), Rgb(0xFBF5E6));
        for (var i = 0; i < 8; i++)
            solid.Box(new Vector3(-2.8f + i * 0.8f, 3.95f, 0.65f), new Vector3(0.8f, 0.65f, 0.3f), i % 2 == 0 ? red : gold);
        solid.Roof(new Vector3(0, 4.6f, 0.7f), new Vector3(7, 0.9f, 1.8f), blue, wood);
        foreach (var (x, z) in new[] { (-1.6f, -2.6f), (1.6f, -2.6f), (-1.6f, -3.8f), (1.6f, -3.8f) })
        {
            solid.Box(new Vector3(x, 0.4f, z), new Vector3(2.5f, 0.12f, 0.42f), wood);
            foreach (var leg in new[] { -1f, 1f })
                solid.Box(new Vector3(x + leg, 0, z), new Vector3(0.14f, 0.42f, 0.36f), darkWood);
        }
    }

    private static void Stalls(Solid solid)
    {
        Market.Stall(solid, new Vector3(-2.1f, 0, 1.4f), 0, red);
        Market.Stall(solid, new Vector3(1.7f, 0, 1.5f), 0, blue);
        Market.Stall(solid, new Vector3(2.9f, 0, -1.9f), -MathF.PI / 2, ochre);
        foreach (var (x, z, size) in new[] { (-3.2f, -0.6f, 0.7f), (-2.6f, -1.1f, 0.55f), (0.1f, 2.1f, 0.6f) })
            Market.Crate(solid, new Vector3(x, 0, z), size, x);
        Market.Barrel(solid, new Vector3(-3.2f, 0, 0.4f));
        foreach (var side in new[] { -1.7f, 1f })
            solid.Column(new Vector3(side, 0, -3), 3.1f, 0.09f, 0.07f, 6, darkWood);
        solid.Box(new Vector3(-0.35f, 2.6f, -3), new Vector3(2.9f, 0.55f, 0.1f), cream);
        solid.Box(new Vector3(-0.35f, 2.55f, -3), new Vector3(2.9f, 0.09f, 0.14f), red);
    }

    private static void Tents(Solid solid)
    {
        foreach (var (x, z, color) in new[] { (-2f, 1.5f, Rgb(0xC2A474)), (1.7f, 1.9f, ochre) })
        {
            solid.Roof(new Vector3(x, 0, z), new Vector3(2.5f, 1.8f, 2.3f), color, color * 0.78f, 0.5f * MathF.Sign(x) + MathF.PI / 2);
            solid.Column(new Vector3(x, 0, z), 2.1f, 0.05f, 0.05f, 5, darkWood);
        }
        for (var i = 0; i < 9; i++)
        {
            var (s, c) = MathF.SinCos(i * MathF.Tau / 9);
            solid.Blob(new Vector3(c * 0.72f, 0.08f, s * 0.72f - 0.6f), new Vector3(0.2f, 0.16f, 0.2f), darkStone, i, 0.2f);
        }
        for (var i = 0; i < 4; i++)
        {
            var (s, c) = MathF.SinCos(i * MathF.Tau / 4 + 0.4f);
            solid.Beam(new Vector3(c * 0.5f, 0.05f, s * 0.5f - 0.6f), new Vector3(0, 0.5f, -0.6f), 0.08f, darkWood, wood);
        }
        foreach (var (x, z, turn) in new[] { (-1.9f, -0.9f, 1.3f), (1.7f, -1.1f, 1.9f), (0.1f, -2.4f, 0f) })
        {
            var (s, c) = MathF.SinCos(turn);
            solid.Beam(new Vector3(x - c * 0.8f, 0.22f, z - s * 0.8f), new Vector3(x + c * 0.8f, 0.22f, z + s * 0.8f), 0.22f, wood, Rgb(0xE3C08E));
        }
    }

    /// <summary>What stands by the way: lanterns along the street, bushes and flowers on the grass, a few bales.</summary>
    private static void Gardens(Solid solid)
    {
        foreach (var z in new[] { -20.5f, -14.5f, -8.5f, 7.5f, 13.5f })
        {
            foreach (var x in new[] { -1.9f, 1.9f })
            {
                solid.Column(new Vector3(x, 0, z), 0.25f, 0.16f, 0.12f, 6, darkStone);
                solid.Column(new Vector3(x, 0.2f, z), 2, 0.06f, 0.05f, 5, darkWood);
                solid.Box(new Vector3(x, 2.2f, z), new Vector3(0.26f, 0.34f, 0.26f), Rgb(0xFFE2A0));
                solid.Column(new Vector3(x, 2.54f, z), 0.2f, 0.24f, 0, 4, Rgb(0x4A4F63), MathF.PI / 4);
            }
        }
        var random = new Random(8);
        for (var i = 0; i < 120; i++)
        {
            float x = (random.NextSingle() - 0.5f) * 2 * (Width - 1), z = (random.NextSingle() - 0.5f) * 2 * (Depth - 1);
            // Along the walls and in the corners, where nobody builds.
            var edge = MathF.Min(Width - MathF.Abs(x), Depth - MathF.Abs(z));
            if (MathF.Abs(x) < 3 && z < 16 || edge > 2.2f && i % 3 != 0)
                continue;
            if (edge < 1.8f)
            {
                var size = 0.35f + 0.3f * random.NextSingle();
                solid.Blob(new Vector3(x, size * 0.6f, z), new Vector3(size, size * 0.8f, size), Vector3.Lerp(Rgb(0x7DB34C), Rgb(0x5E9450), random.NextSingle()), i, 0.15f);
            }
            for (var flower = 0; flower < 4; flower++)
            {
                var at = new Vector3(x + random.NextSingle() - 0.5f, 0, z + random.NextSingle() - 0.5f);
                var color = (i % 4) switch { 0 => Rgb(0xF2C75C), 1 => Rgb(0xE06A5A), 2 => Rgb(0xF6F0E2), _ => Rgb(0x8E7CC8) };
                solid.Column(at, 0.12f, 0.03f, 0.09f, 4, color);
            }
        }
    }

    private static void Logs(Solid solid)
    {
        for (var row = 0; row < 4; row++)
        {
            for (var i = 0; i < 5 - row; i++)
            {
                var at = new Vector3((i - (4 - row) / 2f) * 0.52f, 0.26f + row * 0.45f, 0);
                solid.Beam(at - Vector3.UnitZ * 1.5f, at + Vector3.UnitZ * 1.5f, 0.26f, wood * (0.9f + 0.1f * (i % 2)), Rgb(0xE3C08E));
            }
        }
        foreach (var side in new[] { -1.45f, 1.45f })
            solid.Column(new Vector3(side, 0, -0.9f), 1.3f, 0.1f, 0.08f, 6, darkWood);
        solid.Column(new Vector3(2.5f, 0, 0.3f), 0.55f, 0.42f, 0.4f, 9, wood);
    }

    /// <summary>Where a house is about to stand.</summary>
    private static void Site(Solid solid)
    {
        solid.Box(Vector3.Zero, new Vector3(4.7f, 0.3f, 3.9f), darkStone);
        foreach (var x in new[] { -2.1f, 0, 2.1f })
        {
            foreach (var z in new[] { -1.7f, 1.7f })
                solid.Box(new Vector3(x, 0.3f, z), new Vector3(0.18f, 2.5f, 0.18f), wood);
        }
        foreach (var z in new[] { -1.7f, 1.7f })
            solid.Box(new Vector3(0, 2.8f, z), new Vector3(4.5f, 0.18f, 0.18f), wood);
        foreach (var x in new[] { -2.1f, 2.1f })
        {
            solid.Box(new Vector3(x, 2.8f, 0), new Vector3(0.18f, 0.18f, 3.6f), wood);
            foreach (var z in new[] { -1.8f, 1.8f })
                solid.Beam(new Vector3(x, 2.95f, z), new Vector3(x, 4.4f, 0), 0.09f, wood, wood);
        }
        solid.Beam(new Vector3(-2.1f, 4.4f, 0), new Vector3(2.1f, 4.4f, 0), 0.09f, wood, wood);
        solid.Beam(new Vector3(-1, 0.3f, -2.9f), new Vector3(-1, 2.9f, -1.9f), 0.06f, darkWood, darkWood);
        solid.Beam(new Vector3(-0.5f, 0.3f, -2.9f), new Vector3(-0.5f, 2.9f, -1.9f), 0.06f, darkWood, darkWood);
        for (var rung = 1; rung < 6; rung++)
            solid.Box(new Vector3(-0.75f, 0.3f + rung * 0.43f, -2.9f + rung * 0.165f), new Vector3(0.5f, 0.07f, 0.07f), wood);
    }

    /// <summary>One cell of road, two units wide before it is laid at nine times its size.</summary>
    private static void Road(Solid solid)
    {
        const float Scale = 1 / 18f;
        for (var i = 0; i < 3; i++)
        {
            for (var j = 0; j < 3; j++)
            {
                var (x, z) = ((i - 1) * 0.66f + (j % 2 - 0.5f) * 0.14f, (j - 1) * 0.66f);
                Vector3 At(float a, float b) => new((x + a) * Scale, 0.03f, (z + b) * Scale);
                var size = 0.27f + 0.04f * Hash(i, j);
                solid.Quad(At(-size, -size * 0.8f), At(-size * 0.85f, size), At(size, size * 0.85f), At(size * 0.8f, -size), Vector3.Lerp(Rgb(0xCFC3A8), Rgb(0xB0A792), Hash(j + 3, i)));
            }
        }
    }

    private static void InnWalls(Solid solid)
    {
        const float X = 3.9f, Z = 2.9f, High = 2.6f;
        solid.Box(Vector3.Zero, new Vector3(X * 2 + 0.4f, 0.12f, Z * 2 + 0.4f), darkStone);
        for (var plank = 0; plank < 12; plank++)
            solid.Box(new Vector3(0, 0.1f, -Z + (plank + 0.5f) * Z / 6), new Vector3(X * 2, 0.05f, Z / 6 * 0.96f), wood * (1.02f + 0.07f * (plank % 3)));
        void Wall(Vector3 from, Vector3 to)
        {
            var size = new Vector3(MathF.Max(0.24f, MathF.Abs(to.X - from.X)), High, MathF.Max(0.24f, MathF.Abs(to.Z - from.Z)));
            solid.Box((from + to) / 2 + Vector3.UnitY * 0.1f, size, plaster);
            solid.Box((from + to) / 2 + Vector3.UnitY * High, new Vector3(size.X + 0.05f, 0.16f, size.Z + 0.05f), darkWood);
        }
        Wall(new Vector3(-X, 0, Z), new Vector3(X, 0, Z));
        Wall(new Vector3(-X, 0, -Z), new Vector3(-X, 0, Z));
        Wall(new Vector3(X, 0, -Z), new Vector3(X, 0, Z));
        Wall(new Vector3(-X, 0, -Z), new Vector3(-0.6f, 0, -Z));
        Wall(new Vector3(0.6f, 0, -Z), new Vector3(X, 0, -Z));
        foreach (var x in new[] { -X, -0.66f, 0.66f, X })
            solid.Box(new Vector3(x, 0.1f, -Z), new Vector3(0.2f, High, 0.34f), darkWood);
        foreach (var x in new[] { -2.3f, 2.3f })
            Window(solid, new Vector3(x, 1.1f, -Z - 0.12f), 4);
        // The sign over the street.
        solid.Box(new Vector3(1.1f, 2.25f, -Z - 0.55f), new Vector3(0.08f, 0.08f, 1), darkWood);
        solid.Box(new Vector3(1.1f, 1.55f, -Z - 0.65f), new Vector3(0.08f, 0.62f, 0.7f), gold);
        solid.Box(new Vector3(2.9f, 0.12f, 2.35f), new Vector3(1.5f, 1.5f, 0.8f), darkStone);
        solid.Box(new Vector3(2.9f, 0.16f, 1.96f), new Vector3(0.8f, 0.8f, 0.1f), Rgb(0xF0903A));
    }

    private static void Table(Solid solid)
    {
        solid.Column(Vector3.UnitY * 0.72f, 0.09f, 0.72f, 0.72f, 10, wood);
        solid.Column(Vector3.Zero, 0.74f, 0.14f, 0.1f, 6, darkWood);
        solid.Column(new Vector3(0.25f, 0.81f, 0.1f), 0.2f, 0.08f, 0.09f, 7, gold);
        solid.Column(new Vector3(-0.28f, 0.81f, -0.1f), 0.2f, 0.08f, 0.09f, 7, gold);
        solid.Blob(new Vector3(0, 0.88f, -0.3f), new Vector3(0.18f, 0.1f, 0.12f), ochre, 3, 0.05f);
    }

    private static void Bed(Solid solid)
    {
        solid.Box(Vector3.Zero, new Vector3(1.1f, 0.34f, 2), darkWood);
        solid.Box(Vector3.UnitY * 0.34f, new Vector3(1, 0.16f, 1.9f), cream);
        solid.Box(new Vector3(0, 0.4f, -0.3f), new Vector3(1.06f, 0.17f, 1.25f), blue);
        solid.Box(new Vector3(0, 0.5f, 0.7f), new Vector3(0.7f, 0.13f, 0.35f), Rgb(0xFFFFFF));
        solid.Box(new Vector3(0, 0, 1), new Vector3(1.14f, 1, 0.1f), wood);
    }

    private static void Shelf(Solid solid)
    {
        foreach (var side in new[] { -0.75f, 0.75f })
            solid.Box(new Vector3(side, 0, 0), new Vector3(0.08f, 1.9f, 0.4f), darkWood);
        for (var board = 0; board < 4; board++)
        {
            solid.Box(new Vector3(0, 0.1f + board * 0.56f, 0), new Vector3(1.5f, 0.07f, 0.4f), wood);
            for (var i = 0; i < 5 && board < 3; i++)
                solid.Column(new Vector3(-0.56f + i * 0.28f, 0.17f + board * 0.56f, 0), 0.2f + 0.12f * Hash(i, board), 0.09f, 0.06f, 6, new[] { red, blue, ochre, Rgb(0x5A8F4F) }[(i + board) % 4]);
        }
    }

    /// <summary>An apron, rolled sleeves and a straw hat, and a hammer that he never puts down.</summary>
    private static Puppet Worker()
    {
        var worker = Folk.Make(new Folk.Look(0xE0A24A, 0x5C6478, 0x6B4630, 0xE9CF8E), out var chest, out var right);
        chest.Box(new Vector3(0, 0.55f, 0.19f), new Vector3(0.3f, 0.58f, 0.05f), Rgb(0x8A5A3A));
        right.Beam(new Vector3(0.24f, 0.66f, -0.12f), new Vector3(0.24f, 0.66f, 0.4f), 0.025f, wood, wood);
        right.Box(new Vector3(0.24f, 0.56f, 0.4f), new Vector3(0.11f, 0.24f, 0.13f), Rgb(0x8C97A3));
        worker.AddMovement("Walk", 0.84f, true, Folk.Walk);
        worker.AddMovement("Idle", 3.6f, true, Folk.Rest);
        worker.AddMovement("Hammer", 0.9f, true, Hammer);
        worker.AddMovement("Carry", 0.84f, true, time =>
        {
            var pose = Folk.Walk(time);
            (pose["ArmL"], pose["HandL"]) = (new Vector3(-150, 0, 14), new Vector3(-60, 0, 0));
            pose["Chest"] = pose["Chest"] + new Vector3(5, 0, -4);
            return pose;
        });
        return worker;
    }

    /// <summary>Lifted slowly, brought down at once, and a moment's rest on the nail.</summary>
    private static Puppet.Pose Hammer(float time)
    {
        var lift = time < 0.55f ? MathF.Sin(time / 0.55f * MathF.PI / 2) : MathF.Max(0, 1 - (time - 0.55f) / 0.12f);
        var hit = time is > 0.66f and < 0.9f ? MathF.Sin((time - 0.66f) / 0.24f * MathF.PI) : 0;
        var pose = Folk.Rest(0);
        pose["Hips"] = new Vector3(6 - 4 * lift, -6, 0);
        pose["Chest"] = new Vector3(16 - 20 * lift + 5 * hit, -8 + 14 * lift, 0);
        pose["Head"] = new Vector3(8 + 4 * lift, 0, 0);
        pose["ArmR"] = new Vector3(-44 - 104 * lift, 0, 8);
        pose["HandR"] = new Vector3(-34 - 44 * lift + 8 * hit, 0, 0);
        pose["ArmL"] = new Vector3(-34, 0, -8);
        pose["HandL"] = new Vector3(-48, 0, 0);
        pose["LegL"] = new Vector3(-16, 0, -4);
        pose["LegR"] = new Vector3(10, 0, 4);
        pose["FootR"] = new Vector3(6, 0, 0);
        return pose;
    }
}
