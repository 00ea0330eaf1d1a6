using System;
using System.IO;
using System.Numerics;
using static Brimhold.Art.Paint;

namespace Brimhold.Art;

/// <summary>A market behind the castle: walls to walk round, stalls, a well, and the country around it.</summary>
internal static class Market
{
    private const float Width = 9.2f, Depth = 14;

    private static readonly Vector3 stone = Rgb(0xD9D2C3), darkStone = Rgb(0xBDB5A5), wood = Rgb(0x8A623F), darkWood = Rgb(0x6B4630), gold = Rgb(0xE8B95A);

    public static void Write(string folder)
    {
        Land().Save(Path.Combine(folder, "MarketLand.glb"));
        Buildings().Save(Path.Combine(folder, "MarketPlace.glb"));
        Banner().Save(Path.Combine(folder, "GoalFlag.glb"));
        Colours().Save(Path.Combine(folder, "TownColours.glb"));
        Pole().Save(Path.Combine(folder, "FlagPole.glb"));
        var random = new Random(11);
        static bool IsWild(float x, float z) => Wildness(x, z) >= 1 && (MathF.Abs(x) >= Width + 2.5f || MathF.Abs(z) >= Depth + 3);
        Scatter(random, Path.Combine(folder, "MarketOaks.bytes"), 150, 2.3f, IsWild, Height);
        Scatter(random, Path.Combine(folder, "MarketConifers.bytes"), 330, 2.6f, IsWild, Height);
    }

    /// <summary>0 in the market and on its roads, 1 out on the meadows.</summary>
    private static float Wildness(float x, float z)
    {
        var market = MathF.Max(MathF.Abs(x) - Width, MathF.Abs(z) - Depth);
        var road = MathF.Abs(x - 2.5f * MathF.Sin(z * 0.11f)) - 1.5f;
        return Math.Clamp(MathF.Min(market, road) / 2, 0, 1);
    }

    private static float Height(float x, float z)
    {
        var far = MathF.Max(0, MathF.Sqrt(x * x + z * z * 0.6f) - 19) / 40;
        var hills = far * far * 26 * (0.55f + Noise(x * 0.045f + 7, z * 0.045f + 2));
        return (Noise(x * 0.16f, z * 0.16f) - 0.35f) * 1.1f * MathF.Min(1, Wildness(x, z) * MathF.Min(1, far * 9)) + hills * Wildness(x, z);
    }

    private static Solid Land() => Meadow(84, 84, 1.5f, 18, Height, Ground);

    /// <summary>Uneven triangles of ground, in cells of that width.</summary>
    /// <param name="ahead">How far its middle lies from the origin.</param>
    public static Solid Meadow(int columns, int rows, float cell, float ahead, Func<float, float, float> height, Func<Vector3, Vector3> ground)
    {
        var solid = new Solid();
        Vector3 At(int i, int j)
        {
            float x = (i - columns / 2f) * cell, z = (j - rows / 2f) * cell + ahead;
            x += (Hash(i, j + 70) - 0.5f) * cell * 0.5f;
            z += (Hash(j + 300, i) - 0.5f) * cell * 0.5f;
            return new Vector3(x, height(x, z), z);
        }
        for (var i = 0; i < columns; i++)
        {
            for (var j = 0; j < rows; j++)
            {
                Vector3 a = At(i, j), b = At(i, j + 1), c = At(i + 1, j + 1), d = At(i + 1, j);
                // Each half is as bare as its barest corner, and what stands out is cut off, or the edges of ways would look like saws.
                Vector3 atA = ground(a), atB = ground(b), atC = ground(c), atD = ground(d), along = Barer(atA, atC), across = Barer(atB, atD);
                if (along.X < across.X)
                {
                    solid.Triangle(a, b, c, Barer(along, atB));
                    solid.Triangle(a, c, d, Barer(along, atD));
                }
                else
                {
                    solid.Triangle(a, b, d, Barer(across, atA));
                    solid.Triangle(b, c, d, Barer(across, atC));
                }
            }
        }
        return solid;

        // Earth and stones are redder than grass.
        static Vector3 Barer(Vector3 one, Vector3 other) => one.X > other.X ? one : other;
    }

    private static Vector3 Ground(Vector3 at)
    {
        var grain = 0.965f + 0.07f * Hash((int)(at.X * 31), (int)(at.Z * 31));
        var patch = Noise(at.X * 0.11f + 20, at.Z * 0.11f + 5);
        var grass = Vector3.Lerp(Rgb(0x8FBF5A), Rgb(0x6FA84E), patch);
        var sand = Vector3.Lerp(Rgb(0xDCC79A), Rgb(0xCDB584), patch);
        return (Wildness(at.X, at.Z) > 0.35f ? grass : sand) * grain;
    }

    private static Solid Buildings()
    {
        var solid = new Solid();
        // The two walls that one has to go round, and what is left of a gate between them.
        Wall(solid, new Vector3(-6.6f, 0, -2), new Vector3(3.4f, 0, -2));
        Wall(solid, new Vector3(-2.6f, 0, 4.2f), new Vector3(6.6f, 0, 4.2f));
        Tower(solid, new Vector3(3.4f, 0, -2));
        Tower(solid, new Vector3(-2.6f, 0, 4.2f));

        Stall(solid, new Vector3(-6.6f, 0, 8.6f), MathF.PI / 2, Rgb(0xC4553B));
        Stall(solid, new Vector3(6.6f, 0, 9.6f), -MathF.PI / 2, Rgb(0x3F6CA8));
        Stall(solid, new Vector3(0.4f, 0, 12.4f), MathF.PI, Rgb(0xD9A441));
        Stall(solid, new Vector3(-6.8f, 0, -7.6f), MathF.PI / 2, Rgb(0x5A8F4F));
        Stall(solid, new Vector3(6.8f, 0, -6.2f), -MathF.PI / 2, Rgb(0xC4553B));
        Well(solid, new Vector3(1.2f, 0, 8.2f));

        foreach (var (x, z, size) in new[] { (-5.9f, 1.2f, 0.8f), (-5.1f, 1.6f, 0.6f), (-5.7f, 1.9f, 0.55f), (5.6f, 1f, 0.75f), (6.4f, 0.6f, 0.9f), (5.4f, -11.8f, 0.8f), (6.2f, -11.4f, 0.65f) })
            Crate(solid, new Vector3(x, 0, z), size, x * 1.7f + z);
        foreach (var (x, z) in new[] { (-6.5f, 3.9f), (-6f, 4.6f), (6.6f, 1.9f), (-6.4f, -11.6f), (-5.7f, -12.1f), (2.9f, 12.6f) })
            Barrel(solid, new Vector3(x, 0, z));
        Fence(solid);
        Paving(solid, 9, 16, (x, z) =>
        {
            var road = MathF.Abs(x - 2.5f * MathF.Sin(z * 0.11f)) / 2.2f;
            var well = Vector2.Distance(new Vector2(x, z), new Vector2(1.2f, 8.2f)) / 3.4f;
            return MathF.Abs(z) > Depth ? 2 : MathF.Min(road, well);
        });
        return solid;
    }

    /// <summary>Flat stones along ways and round wells, as if those further out had sunk into the sand.</summary>
    /// <param name="depth">From 0, where all stones are seen, to 1, where hardly any is.</param>
    internal static void Paving(Solid solid, int columns, int rows, Func<float, float, float> depth)
    {
        const float Step = 0.95f;
        for (var i = -columns; i <= columns; i++)
        {
            for (var j = -rows; j <= rows; j++)
            {
                float x = (i + 0.5f * (j & 1)) * Step + (Hash(i, j) - 0.5f) * 0.3f, z = j * Step * 0.9f + (Hash(j, i + 40) - 0.5f) * 0.3f;
                if (depth(x, z) + 0.75f * Hash(i + 90, j + 7) > 1.05f)
                    continue;
                var radius = 0.34f + 0.12f * Hash(i + 5, j + 5);
                var color = Vector3.Lerp(Rgb(0xC9BCA0), Rgb(0xB5AB98), Hash(j, i)) * 1.02f;
                Vector3 At(int corner)
                {
                    var (s, c) = MathF.SinCos(-corner * MathF.Tau / 6 + i);
                    return new Vector3(x, 0.02f, z) + new Vector3(c, 0, s) * radius * (0.86f + 0.28f * Hash(corner + i, j));
                }
                for (var corner = 1; corner < 5; corner++)
                    solid.Triangle(At(0), At(corner), At(corner + 1), color);
            }
        }
    }

    private static void Wall(Solid solid, Vector3 from, Vector3 to)
    {
        var length = Vector3.Distance(from, to);
        var middle = (from + to) / 2;
        solid.Box(middle - Vector3.UnitY * 0.2f, new Vector3(length, 2.2f, 0.8f), stone);
        solid.Box(middle + Vector3.UnitY * 1.9f, new Vector3(length, 0.18f, 1), darkStone);
        var count = (int)(length / 0.95f);
        for (var i = 0; i < count; i++)
            solid.Box(Vector3.Lerp(from, to, (i + 0.5f) / count) + Vector3.UnitY * 2.08f, new Vector3(0.5f, 0.42f, 0.95f), darkStone);
        // A few stones of another shade, on both faces.
        for (var i = 0; i < count; i++)
        {
            for (var row = 0; row < 4; row++)
            {
                if (Hash(i * 5 + row, (int)from.Z + 50) < 0.62f)
                    continue;
                var place = Vector3.Lerp(from, to, (i + 0.3f + 0.4f * (row & 1)) / count) + Vector3.UnitY * (0.16f + 0.42f * row);
                solid.Box(place, new Vector3(0.44f, 0.2f, 0.83f), stone * (0.9f + 0.05f * (row & 1)));
            }
        }
    }

    private static void Tower(Solid solid, Vector3 foot)
    {
        solid.Column(foot - Vector3.UnitY * 0.2f, 3.1f, 0.95f, 0.85f, 8, stone);
        solid.Column(foot + Vector3.UnitY * 2.9f, 0.4f, 1.05f, 1.1f, 8, darkStone);
        solid.Column(foot + Vector3.UnitY * 3.3f, 1.5f, 1.2f, 0, 8, Rgb(0x3F6CA8));
        solid.Column(foot + Vector3.UnitY * 4.7f, 0.6f, 0.035f, 0.035f, 4, gold);
    }

    internal static void Stall(Solid solid, Vector3 foot, float turn, Vector3 cloth)
    {
        var (s, c) = MathF.SinCos(turn);
        Vector3 At(float x, float y, float z) => foot + new Vector3(x * c - z * s, y, x * s + z * c);
        foreach (var (x, z) in new[] { (-1.25f, -0.65f), (1.25f, -0.65f), (-1.25f, 0.65f), (1.25f, 0.65f) })
            solid.Column(At(x, 0, z), z < 0 ? 2.05f : 2.4f, 0.06f, 0.06f, 5, wood);
        solid.Box(At(0, 0, -0.35f), new Vector3(2.4f, 0.85f, 0.7f), wood, turn);
        solid.Box(At(0, 0.85f, -0.35f), new Vector3(2.55f, 0.07f, 0.85f), darkWood, turn);
        for (var i = 0; i < 6; i++)
        {
            float left = -1.5f + i * 0.5f, right = left + 0.5f;
            var color = i % 2 == 0 ? cloth : Rgb(0xF3EBD8);
            solid.Quad(At(left, 2.45f, 0.8f), At(right, 2.45f, 0.8f), At(right, 2, -0.95f), At(left, 2, -0.95f), color);
            solid.Quad(At(right, 2.45f, 0.8f), At(left, 2.45f, 0.8f), At(left, 2, -0.95f), At(right, 2, -0.95f), color * 0.75f);
            solid.Quad(At(left, 2, -0.95f), At(right, 2, -0.95f), At(right, 1.8f, -0.97f), At(left, 1.8f, -0.97f), color * 0.94f);
        }
        // Bread, apples, pots: little heaps in the colours of the cloth's opposite.
        for (var i = 0; i < 5; i++)
        {
            var goods = (i % 3) switch { 0 => Rgb(0xC8463C), 1 => Rgb(0xD9A441), _ => Rgb(0x7DB34C) };
            solid.Blob(At(-0.95f + i * 0.47f, 0.98f, -0.35f), new Vector3(0.19f, 0.13f, 0.19f), goods, i + 3, 0.15f);
        }
    }

    internal static void Well(Solid solid, Vector3 foot)
    {
        solid.Column(foot, 0.8f, 0.85f, 0.8f, 10, stone);
        solid.Column(foot + Vector3.UnitY * 0.78f, 0.05f, 0.58f, 0.58f, 10, Rgb(0x4FA3C7));
        foreach (var side in new[] { -0.72f, 0.72f })
            solid.Box(foot + new Vector3(side, 0.6f, 0), new Vector3(0.12f, 1.5f, 0.12f), wood);
        solid.Box(foot + new Vector3(0, 1.6f, 0), new Vector3(1.5f, 0.09f, 0.09f), darkWood);
        solid.Roof(foot + new Vector3(0, 2, 0), new Vector3(1.9f, 0.65f, 1.5f), Rgb(0xC4553B), wood);
        solid.Box(foot + new Vector3(0, 1.05f, 0), new Vector3(0.26f, 0.28f, 0.26f), darkWood);
    }

    internal static void Crate(Solid solid, Vector3 foot, float size, float turn)
    {
        solid.Box(foot, new Vector3(size, size, size), wood * 1.08f, turn);
        solid.Box(foot + Vector3.UnitY * size * 0.42f, new Vector3(size * 1.04f, size * 0.14f, size * 1.04f), darkWood, turn);
    }

    internal static void Barrel(Solid solid, Vector3 foot)
    {
        solid.Column(foot, 0.42f, 0.28f, 0.36f, 9, wood);
        solid.Column(foot + Vector3.UnitY * 0.42f, 0.42f, 0.36f, 0.28f, 9, wood * 0.97f);
        solid.Column(foot + Vector3.UnitY * 0.38f, 0.09f, 0.375f, 0.375f, 9, darkWood);
    }

    private static void Fence(Solid solid)
    {
        void Rail(Vector3 from, Vector3 to)
        {
            var length = Vector3.Distance(from, to);
            var turn = MathF.Atan2(to.Z - from.Z, to.X - from.X);
            foreach (var height in new[] { 0.35f, 0.7f })
                solid.Box((from + to) / 2 + Vector3.UnitY * height, new Vector3(length, 0.1f, 0.07f), wood, turn);
            var posts = (int)(length / 1.6f);
            for (var i = 0; i <= posts; i++)
                solid.Box(Vector3.Lerp(from, to, i / (float)posts), new Vector3(0.14f, 0.98f, 0.14f), darkWood, turn);
        }
        const float X = Width - 1, Z = Depth - 0.2f;
        Rail(new Vector3(-X, 0, -Z), new Vector3(-X, 0, Z));
        Rail(new Vector3(X, 0, -Z), new Vector3(X, 0, Z));
        foreach (var end in new[] { -Z, Z })
        {
            Rail(new Vector3(-X, 0, end), new Vector3(-2.8f, 0, end));
            Rail(new Vector3(2.8f, 0, end), new Vector3(X, 0, end));
        }
    }

    /// <summary>Marks a place to go to.</summary>
    private static Solid Banner()
    {
        var solid = new Solid();
        solid.Column(Vector3.Zero, 0.06f, 0.42f, 0.36f, 10, gold);
        solid.Column(Vector3.Zero, 1.7f, 0.04f, 0.035f, 5, darkWood);
        foreach (var (a, b) in new[] { (1.65f, 1.1f), (1.1f, 1.65f) })
            solid.Triangle(new Vector3(0.02f, a, 0), new Vector3(0.85f, 1.375f, 0), new Vector3(0.02f, b, 0), Rgb(0xC8463C));
        solid.Blob(new Vector3(0, 1.74f, 0), new Vector3(0.07f, 0.07f, 0.07f), gold, 2, 0);
        return solid;
    }

    private static Solid Pole()
    {
        var solid = new Solid();
        solid.Column(Vector3.Zero, 0.3f, 0.5f, 0.42f, 8, stone);
        solid.Column(Vector3.Zero, 6.2f, 0.08f, 0.06f, 6, darkWood);
        solid.Blob(new Vector3(0, 6.3f, 0), new Vector3(0.14f, 0.14f, 0.14f), gold, 2, 0);
        return solid;
    }

    /// <summary>The town's flag, in waves, hanging beside its pole.</summary>
    private static Solid Colours()
    {
        var solid = new Solid();
        const int Folds = 8;
        for (var i = 0; i < Folds; i++)
        {
            Vector3 At(int fold, float height) => new(0.08f + fold * 0.26f, height - fold * 0.03f, 0.13f * MathF.Sin(fold * 1.3f) * fold / Folds);
            foreach (var (low, high, color) in new[] { (0f, 0.45f, Rgb(0x3F6CA8)), (0.45f, 0.8f, Rgb(0xF3EBD8)), (0.8f, 1.25f, Rgb(0x3F6CA8)) })
            {
                solid.Quad(At(i, low), At(i, high), At(i + 1, high), At(i + 1, low), color);
                solid.Quad(At(i + 1, low), At(i + 1, high), At(i, high), At(i, low), color * 0.93f);
            }
        }
        return solid;
    }

    /// <summary>Lists places for trees, in groves.</summary>
    public static void Scatter(Random random, string path, int count, float size, Func<float, float, bool> isFree, Func<float, float, float> height, float nearest = -22)
    {
        using var file = new BinaryWriter(File.Create(path));
        while (count > 0)
        {
            float x = (random.NextSingle() - 0.5f) * 110, z = nearest + random.NextSingle() * (78 - nearest);
            if (!isFree(x, z) || Noise(x * 0.1f + 60, z * 0.1f + 31) < random.NextSingle() * 0.6f + 0.22f)
                continue;
            file.Write(x);
            file.Write(height(x, z) - 0.1f);
            file.Write(z);
            file.Write(size * (0.75f + random.NextSingle() * 0.6f));
            count--;
        }
    }
}
