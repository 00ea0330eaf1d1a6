using System;
using System.Collections.Generic;
using System.IO;
using System.Linq;
using System.Numerics;
using static Brimhold.Art.Paint;

namespace Brimhold.Art;

/// <summary>The sample's landscape: a valley with a lake, a castle on its hill, a village, and the places of its trees.</summary>
internal static class Valley
{
    private const int Cells = 110;
    private const float Cell = 1.2f;
    private const float WaterLevel = 0;
    private static readonly Vector2 hill = new(-6, 16), village = new(15, -4);

    public static void Write(string folder)
    {
        Land().Save(Path.Combine(folder, "ValleyLand.glb"));
        Castle().Save(Path.Combine(folder, "ValleyCastle.glb"));
        Houses().Save(Path.Combine(folder, "ValleyVillage.glb"));
        Water().Save(Path.Combine(folder, "ValleyWater.glb"));
        Conifer().Save(Path.Combine(folder, "Conifer.glb"));
        Oak().Save(Path.Combine(folder, "Oak.glb"));
        Rock().Save(Path.Combine(folder, "Rock.glb"));
        Cloud().Save(Path.Combine(folder, "Cloud.glb"));
        var random = new Random(7);
        Scatter(random, Path.Combine(folder, "ConiferPlaces.bytes"), 2600, h => h is > 2.2f and < 11, 0.55f);
        Scatter(random, Path.Combine(folder, "OakPlaces.bytes"), 900, h => h is > 0.7f and < 3.2f, 0.5f);
        Scatter(random, Path.Combine(folder, "RockPlaces.bytes"), 260, h => h is > -0.6f and < 14, 0.8f);
    }

    public static float Height(float x, float z)
    {
        var hills = (Noise(x * 0.045f + 3, z * 0.045f + 9) - 0.45f) * 7 + (Noise(x * 0.13f, z * 0.13f) - 0.5f) * 1.6f;
        var edge = MathF.Max(0, MathF.Sqrt(x * x * 0.75f + (z - 4) * (z - 4) * 0.7f) - 24) / 36;
        var peaks = edge * edge * (16 + 22 * Noise(x * 0.07f + 40, z * 0.07f + 70));
        // A river bed winds towards the viewer and widens into the lake.
        var river = MathF.Abs(x - 7 * MathF.Sin(z * 0.09f) - 2) / (z < 4 ? 7.5f - z * 0.06f : 4.2f);
        var bed = 3.1f * MathF.Exp(-river * river);
        var height = 1.6f + hills * 0.62f + peaks - bed * (1 - Math.Clamp(edge * 1.5f, 0, 0.9f));
        height = Level(height, hill, x, z, 8, 5.2f);
        return Level(height, village, x, z, 8.5f, 1.15f);
    }

    /// <summary>Flattens the ground for what stands on it.</summary>
    private static float Level(float height, Vector2 at, float x, float z, float radius, float wanted)
    {
        var distance = Vector2.Distance(at, new Vector2(x, z)) / radius;
        var share = Math.Clamp(1.7f - distance * 1.5f, 0, 1);
        share = share * share * (3 - 2 * share);
        return height + (wanted - height) * share;
    }

    /// <summary>A line of pennants on posts around a part of the valley.</summary>
    public static Solid Border(Vector2 low, Vector2 high)
    {
        var solid = new Solid();
        Vector2[] corners = [low, new(low.X, high.Y), high, new(high.X, low.Y), low];
        var number = 0;
        for (var side = 0; side < 4; side++)
        {
            Vector2 from = corners[side], way = corners[side + 1] - from;
            var count = (int)(way.Length() / 2.4f);
            Vector3 Top(int post)
            {
                var at = from + way * post / count;
                return new Vector3(at.X, MathF.Max(Height(at.X, at.Y), WaterLevel) + 1.5f, at.Y);
            }
            for (var post = 0; post < count; post++)
            {
                Vector3 top = Top(post), next = Top(post + 1);
                solid.Column(top - Vector3.UnitY * 2, 2.1f, 0.09f, 0.07f, 5, Rgb(0x7A5234));
                solid.Column(top + Vector3.UnitY * 0.1f, 0.22f, 0.14f, 0, 4, Rgb(0xE8B95A));
                // The rope sags a little; from it hang pennants in turn.
                Vector3 On(float share) => Vector3.Lerp(top, next, share) - Vector3.UnitY * (0.35f * 4 * share * (1 - share));
                for (var i = 0; i < 4; i++, number++)
                {
                    Vector3 left = On(i / 4f), right = On((i + 1) / 4f), tip = (left + right) / 2 - Vector3.UnitY * 0.55f;
                    var color = (number % 3) switch { 0 => Rgb(0xC8463C), 1 => Rgb(0xF3EBD8), _ => Rgb(0x3F6CA8) };
                    solid.Triangle(left, right, tip, color);
                    solid.Triangle(right, left, tip, color);
                }
            }
        }
        return solid;
    }

    private static Solid Land()
    {
        var solid = new Solid();
        Vector3 At(int i, int j)
        {
            float x = (i - Cells / 2f) * Cell, z = (j - Cells / 2f) * Cell + 8;
            x += (Hash(i, j) - 0.5f) * Cell * 0.5f;
            z += (Hash(j + 500, i) - 0.5f) * Cell * 0.5f;
            return new Vector3(x, Height(x, z), z);
        }
        for (var i = 0; i < Cells; i++)
        {
            for (var j = 0; j < Cells; j++)
            {
                Vector3 a = At(i, j), b = At(i, j + 1), c = At(i + 1, j + 1), d = At(i + 1, j);
                // Each half is of its lowest kind, and what stands out is cut off, or shores and the edge of the snow would look like saws.
                int atA = KindAt(a), atB = KindAt(b), atC = KindAt(c), atD = KindAt(d), along = Math.Min(atA, atC), across = Math.Min(atB, atD);
                if (along == across ? (i + j) % 2 == 0 : along > across)
                {
                    solid.Triangle(a, b, c, Ground(Math.Min(along, atB), a, b, c));
                    solid.Triangle(a, c, d, Ground(Math.Min(along, atD), a, c, d));
                }
                else
                {
                    solid.Triangle(a, b, d, Ground(Math.Min(across, atA), a, b, d));
                    solid.Triangle(b, c, d, Ground(Math.Min(across, atC), b, c, d));
                }
            }
        }
        return solid;
    }

    private static float Patch(Vector3 at) => Noise(at.X * 0.11f + 20, at.Z * 0.11f + 5);

    /// <summary>From the bed of the river up to the snow.</summary>
    private static int KindAt(Vector3 at)
    {
        var patch = Patch(at);
        var height = at.Y + (patch - 0.5f) * 1.6f;
        var slope = new Vector2(Height(at.X + 0.6f, at.Z) - Height(at.X - 0.6f, at.Z), Height(at.X, at.Z + 0.6f) - Height(at.X, at.Z - 0.6f)).Length() / 1.2f;
        return height switch
        {
            _ when at.Y < WaterLevel - 0.9f => 0,
            _ when at.Y < WaterLevel + 0.65f => 1,
            > 1.4f and < 11 when slope > 0.96f => 4,
            < 4.4f => 2,
            < 8.5f => 3,
            _ => height < 9 + 10 * patch ? 4 : 5,
        };
    }

    private static Vector3 Ground(int kind, Vector3 a, Vector3 b, Vector3 c)
    {
        var middle = (a + b + c) / 3;
        var patch = Patch(middle);
        var color = kind switch
        {
            0 => Rgb(0x5E7F74),
            1 => Rgb(0xE0C98F),
            2 => Vector3.Lerp(Rgb(0x8FBF5A), Rgb(0x6FA84E), patch),
            3 => Vector3.Lerp(Rgb(0x5E9450), Rgb(0x77995A), patch),
            4 => Vector3.Lerp(Rgb(0x8C8577), Rgb(0x7A7468), patch),
            _ => Rgb(0xD5DEEA),
        };
        return color * (0.96f + 0.08f * Hash((int)(middle.X * 31), (int)(middle.Z * 31)));
    }

    private static Solid Water()
    {
        var solid = new Solid();
        const float Reach = Cells * Cell / 2;
        for (var x = -Reach; x < Reach; x += 6)
        {
            for (var z = -Reach; z < Reach; z += 6)
            {
                Vector3 At(float px, float pz) => new(px, WaterLevel, pz + 8);
                solid.Quad(At(x, z), At(x, z + 6), At(x + 6, z + 6), At(x + 6, z), Rgb(0x4FA3C7) * (0.97f + 0.06f * Hash((int)x, (int)z)));
            }
        }
        return solid;
    }

    private static Solid Castle()
    {
        var solid = new Solid();
        Vector3 stone = Rgb(0xD9D2C3), dark = Rgb(0xBDB5A5), roof = Rgb(0x3F6CA8), gold = Rgb(0xE8B95A), wood = Rgb(0x7A5234);
        Vector3 At(float x, float y, float z) => new(hill.X + x, 5.2f + y, hill.Y + z);
        const float Half = 4.1f;
        foreach (var (x, z) in new[] { (-Half, -Half), (Half, -Half), (Half, Half), (-Half, Half) })
        {
            solid.Column(At(x, -1.5f, z), 4.6f, 1.05f, 0.95f, 8, stone);
            solid.Column(At(x, 3.1f, z), 0.5f, 1.2f, 1.25f, 8, dark);
            solid.Column(At(x, 3.6f, z), 1.9f, 1.3f, 0, 8, roof);
            solid.Column(At(x, 5.4f, z), 0.7f, 0.04f, 0.04f, 4, gold);
        }
        for (var side = 0; side < 4; side++)
        {
            var turn = side * MathF.PI / 2;
            var (s, c) = MathF.SinCos(turn);
            var middle = new Vector3(s * Half, 0, -c * Half);
            solid.Box(At(middle.X, -1.5f, middle.Z), new Vector3(Half * 2, 3.3f, 0.6f), stone, turn);
            for (var i = -4; i <= 4; i++)
                solid.Box(At(middle.X + c * i * 0.8f, 1.8f, middle.Z + s * i * 0.8f), new Vector3(0.42f, 0.4f, 0.62f), dark, turn);
        }
        solid.Box(At(0, 0, -Half - 0.1f), new Vector3(2.4f, 2.7f, 1.2f), stone);
        solid.Box(At(0, 0, -Half - 0.68f), new Vector3(1.2f, 1.7f, 0.12f), wood);
        solid.Roof(At(0, 2.7f, -Half - 0.1f), new Vector3(2.8f, 1, 1.6f), roof, stone);
        solid.Box(At(0.2f, 0, 0.9f), new Vector3(3.6f, 4.4f, 3.2f), stone);
        solid.Roof(At(0.2f, 4.4f, 0.9f), new Vector3(4, 1.9f, 3.7f), roof, stone);
        solid.Column(At(-1.6f, 0, 1.9f), 7.4f, 0.95f, 0.85f, 8, stone);
        solid.Column(At(-1.6f, 7.4f, 1.9f), 0.5f, 1.1f, 1.15f, 8, dark);
        solid.Column(At(-1.6f, 7.9f, 1.9f), 2.6f, 1.2f, 0, 8, roof);
        solid.Column(At(-1.6f, 10.3f, 1.9f), 1.1f, 0.05f, 0.05f, 4, gold);
        solid.Triangle(At(-1.6f, 11.3f, 1.9f), At(-0.6f, 11.05f, 1.9f), At(-1.6f, 10.8f, 1.9f), Rgb(0xC8463C));
        solid.Triangle(At(-1.6f, 11.3f, 1.9f), At(-1.6f, 10.8f, 1.9f), At(-0.6f, 11.05f, 1.9f), Rgb(0xC8463C));
        foreach (var (foot, size, turn) in CastleWindows())
            solid.Box(foot, size, Rgb(0x4A5A78), turn);
        return solid;
    }

    private static IEnumerable<(Vector3 Foot, Vector3 Size, float Turn)> CastleWindows()
    {
        static Vector3 At(float x, float y, float z) => new(hill.X + x, 5.2f + y, hill.Y + z);
        for (var i = 0; i < 3; i++)
            yield return (At(-0.9f + i * 1.1f, 2.5f, -0.72f), new Vector3(0.34f, 0.8f, 0.06f), 0);
        // In the two faces of each tower that look to the valley.
        foreach (var (x, y, z, radius) in new[] { (-4.1f, 1.7f, -4.1f, 0.92f), (4.1f, 1.7f, -4.1f, 0.92f), (4.1f, 2.1f, 4.1f, 0.91f), (-4.1f, 2.1f, 4.1f, 0.91f), (-1.6f, 5.9f, 1.9f, 0.8f) })
        {
            foreach (var turn in new[] { -MathF.PI / 8, MathF.PI / 8 })
                yield return (At(x + MathF.Sin(turn) * radius, y, z - MathF.Cos(turn) * radius), new Vector3(0.24f, 0.6f, 0.08f), turn);
        }
    }

    private readonly record struct House(Vector3 Foot, Vector3 Size, float Turn, Vector3 Wall, Vector3 Roof);

    private static IEnumerable<House> Plan()
    {
        var random = new Random(21);
        for (var i = 0; i < 15; i++)
        {
            var angle = i * 2.39996f;
            var distance = 1.2f + 1.75f * MathF.Sqrt(i);
            float x = village.X + MathF.Cos(angle) * distance, z = village.Y + MathF.Sin(angle) * distance;
            yield return new House(
                new Vector3(x, Height(x, z), z),
                new Vector3(1.5f + random.NextSingle() * 0.5f, 0.95f + random.NextSingle() * 0.35f, 1.15f),
                MathF.Round(angle * 2) * 0.4f,
                Vector3.Lerp(Rgb(0xEFE2C6), Rgb(0xD8C29A), random.NextSingle()),
                Vector3.Lerp(Rgb(0xC4553B), Rgb(0xA8673F), random.NextSingle()));
        }
    }

    private static Solid Houses()
    {
        var solid = new Solid();
        foreach (var (foot, size, turn, wall, roof) in Plan())
        {
            solid.Box(foot - Vector3.UnitY * 0.4f, size + Vector3.UnitY * 0.4f, wall, turn);
            solid.Roof(foot + Vector3.UnitY * size.Y, new Vector3(size.X + 0.3f, 0.85f, size.Z + 0.45f), roof, wall, turn);
            var (s, c) = MathF.SinCos(turn);
            solid.Box(foot + new Vector3(c * 0.4f, size.Y + 0.25f, s * 0.4f), new Vector3(0.22f, 0.75f, 0.22f), Rgb(0x8C8577), turn);
            solid.Box(foot + new Vector3(s * size.Z * 0.5f, 0, -c * size.Z * 0.5f), new Vector3(0.34f, 0.62f, 0.06f), Rgb(0x6B4630), turn);
        }
        foreach (var (foot, size, turn) in HouseWindows())
            solid.Box(foot, size, Rgb(0x4A5A78), turn);
        return solid;
    }

    /// <summary>Two on each long side.</summary>
    private static IEnumerable<(Vector3 Foot, Vector3 Size, float Turn)> HouseWindows()
    {
        foreach (var house in Plan())
        {
            var (s, c) = MathF.SinCos(house.Turn);
            foreach (var (along, across) in new[] { (-0.5f, -0.5f), (0.5f, -0.5f), (-0.4f, 0.5f), (0.4f, 0.5f) })
            {
                float x = along, z = across * house.Size.Z;
                yield return (house.Foot + new Vector3(x * c - z * s, 0.42f, x * s + z * c), new Vector3(0.28f, 0.32f, 0.06f), house.Turn);
            }
        }
    }

    /// <summary>The light in the valley's windows at night, just before the panes.</summary>
    public static Solid Lamps()
    {
        var solid = new Solid();
        foreach (var (foot, size, turn) in CastleWindows().Concat(HouseWindows()))
            solid.Box(foot - Vector3.UnitY * 0.01f, size + new Vector3(0.02f, 0.02f, 0.02f), Rgb(0x4A5A78), turn);
        return solid;
    }

    private static Solid Conifer()
    {
        var solid = new Solid();
        solid.Column(Vector3.Zero, 0.5f, 0.11f, 0.09f, 5, Rgb(0x7A5234));
        solid.Column(new Vector3(0, 0.35f, 0), 0.95f, 0.62f, 0.12f, 7, Rgb(0x3F7A4A));
        solid.Column(new Vector3(0, 0.9f, 0), 0.85f, 0.48f, 0.08f, 7, Rgb(0x4A8A52), 0.4f);
        solid.Column(new Vector3(0, 1.4f, 0), 0.8f, 0.34f, 0, 7, Rgb(0x5A9C5C), 0.8f);
        return solid;
    }

    private static Solid Oak()
    {
        var solid = new Solid();
        solid.Column(Vector3.Zero, 0.75f, 0.13f, 0.09f, 5, Rgb(0x80583A));
        solid.Blob(new Vector3(0, 1.2f, 0), new Vector3(0.62f, 0.55f, 0.62f), Rgb(0x7DB34C), 3);
        solid.Blob(new Vector3(0.32f, 0.95f, 0.1f), new Vector3(0.36f, 0.32f, 0.36f), Rgb(0x6FA546), 5);
        return solid;
    }

    private static Solid Rock()
    {
        var solid = new Solid();
        solid.Blob(Vector3.Zero, new Vector3(0.5f, 0.36f, 0.42f), Rgb(0x9A948A), 11, 0.25f);
        return solid;
    }

    /// <summary>Round heaps of several sizes on one level: flat ones looked like floes of ice before the snow.</summary>
    private static Solid Cloud()
    {
        var solid = new Solid();
        var white = Rgb(0xFAFCFF);
        var seed = 1;
        foreach (var (x, z, radius) in new[] { (-0.3f, 0, 1.45f), (1.3f, 0.3f, 1.1f), (-1.7f, -0.2f, 0.95f), (0.5f, -0.8f, 1), (2.5f, -0.1f, 0.65f), (-2.7f, 0.2f, 0.55f) })
            solid.Blob(new Vector3(x, radius * 0.55f, z), new Vector3(radius * 1.1f, radius * 0.85f, radius), white, seed++, 0.05f);
        return solid;
    }

    /// <summary>x, y, z and size of each copy, where the ground suits and nothing has been built.</summary>
    private static void Scatter(Random random, string path, int count, Func<float, bool> suits, float smallest)
    {
        using var file = new BinaryWriter(File.Create(path));
        for (var tries = 0; count > 0 && tries < 400_000; tries++)
        {
            float x = (random.NextSingle() - 0.5f) * Cells * Cell * 0.94f, z = (random.NextSingle() - 0.5f) * Cells * Cell * 0.94f + 8;
            var height = Height(x, z);
            var slope = MathF.Abs(Height(x + 0.5f, z) - height) + MathF.Abs(Height(x, z + 0.5f) - height);
            var grove = Noise(x * 0.12f + 60, z * 0.12f + 31);
            var at = new Vector2(x, z);
            if (!suits(height) || slope > 0.75f || grove < random.NextSingle() * 0.55f + 0.27f
                || Vector2.Distance(at, hill) < 8 || Vector2.Distance(at, village) < 8.6f)
                continue;
            file.Write(x);
            file.Write(height - 0.05f);
            file.Write(z);
            file.Write(smallest + random.NextSingle() * 0.7f);
            count--;
        }
    }
}
