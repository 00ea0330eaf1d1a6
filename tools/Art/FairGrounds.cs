using System;
using System.IO;
using System.Numerics;
using static Brimhold.Art.Paint;

namespace Brimhold.Art;

/// <summary>What is seen around the podium at the fair: a hill with stalls, the land below it, and flowers nearby. Each can shift by itself.</summary>
internal static class FairGrounds
{
    private const float Ground = -0.3f;

    private static readonly Vector3 wood = Rgb(0x8A623E), cord = Rgb(0x5A3E28), gold = Rgb(0xE8B95A), cream = Rgb(0xF3EBD8);
    private static readonly Vector3[] cloths = [Rgb(0xC8463C), cream, Rgb(0x3F6CA8), gold];

    public static void Write(string folder)
    {
        Hill().Save(Path.Combine(folder, "FairHill.glb"));
        Stalls().Save(Path.Combine(folder, "FairStalls.glb"));
        Land().Save(Path.Combine(folder, "FairLand.glb"));
        Flowers().Save(Path.Combine(folder, "FairFlowers.glb"));
    }

    /// <summary>A round top that falls off at its edge.</summary>
    private static Solid Hill() => Market.Meadow(30, 22, 0.8f, 3.4f,
        (x, z) => Ground - MathF.Pow(Math.Max(0, new Vector2(x, z).Length() - 6) * 0.5f, 2) - 0.04f * Noise(x, z + 9),
        at =>
        {
            var grass = Vector3.Lerp(Rgb(0x7FAE56), Rgb(0x5E9650), Noise(at.X * 0.5f + 20, at.Z * 0.5f + 5));
            // Where people walk, from the podium to the stalls.
            var trodden = Math.Clamp(2.2f - MathF.Abs(at.Z - 1.4f) * 0.8f - MathF.Abs(at.X) * 0.25f, 0, 1);
            return Vector3.Lerp(grass, Rgb(0xC9B07E), trodden * 0.75f) * (0.96f + 0.08f * Hash((int)(at.X * 31), (int)(at.Z * 31)));
        });

    private static Solid Stalls()
    {
        var solid = new Solid();
        Market.Stall(solid, new Vector3(-3.2f, Ground, 4.4f), -0.5f, Rgb(0xC8463C));
        Market.Stall(solid, new Vector3(3.3f, Ground, 4.6f), 0.5f, Rgb(0x3F6CA8));
        Market.Barrel(solid, new Vector3(-1.6f, Ground, 5));
        Market.Crate(solid, new Vector3(1.75f, Ground, 4.9f), 0.5f, 0.3f);
        foreach (var (x, z, size) in new[] { (-4.4f, 6.2f, 1.5f), (-3.3f, 6.9f, 1.15f), (4.4f, 6.2f, 1.3f), (3.5f, 6.6f, 1.6f), (2.3f, 7, 0.8f) })
            Fir(solid, new Vector3(x, Ground - 0.1f, z), size);
        Garland(solid, new Vector3(-2.9f, 2.5f, 2.1f), new Vector3(2.9f, 2.5f, 2.1f), 0.5f, 20, 0.2f);
        return solid;
    }

    /// <summary>Ridge behind ridge, and the castle on one of them.</summary>
    private static Solid Land()
    {
        var solid = new Solid();
        Ridge(solid, 60, 3.6f, 5.5f, 3, Rgb(0x6C6C9C));
        Ridge(solid, 44, 0.6f, 3.2f, 8, Rgb(0x5A7388));
        Ridge(solid, 30, -1.6f, 1.6f, 14, Rgb(0x4E7C5E));
        solid.Blob(new Vector3(-4.4f, -4, 28.5f), new Vector3(5, 3.4f, 1.5f), Rgb(0x4E7C5E), 6, 0.04f);
        Castle(solid, new Vector3(-4.2f, -0.9f, 28));
        return solid;
    }

    private static Solid Flowers()
    {
        var solid = new Solid();
        foreach (var side in new[] { -1, 1 })
        {
            for (var i = 0; i < 14; i++)
            {
                var foot = new Vector3(side * (0.72f + 0.04f * i), -0.1f, -2 + 0.2f * Hash(i, side + 4));
                var tip = foot + new Vector3(0.16f * (Hash(i + 9, side + 7) - 0.5f), 0.28f + 0.25f * Hash(i, side + 20) + 0.012f * i, 0);
                var green = Vector3.Lerp(Rgb(0x3E6E48), Rgb(0x5E8E4C), Hash(i + 30, side + 2));
                solid.Triangle(foot - Vector3.UnitX * 0.025f, tip, foot + Vector3.UnitX * 0.025f, green);
                if (i % 4 == 1)
                    solid.Blob(tip, new Vector3(0.035f, 0.035f, 0.035f), cloths[i / 4 % 4], i, 0.1f);
            }
        }
        return solid;
    }

    private static void Ridge(Solid solid, float distance, float low, float high, int seed, Vector3 color)
    {
        const int Steps = 36;
        Vector3 At(int i) => new((i - Steps / 2) * distance / 22, low + (high - low) * Noise(i * 0.31f + seed, seed), distance + 2 * Hash(i, seed));
        for (var i = 0; i < Steps; i++)
        {
            Vector3 a = At(i), b = At(i + 1), down = new(0, -14, -6);
            solid.Quad(a + down, a, b, b + down, color * (0.95f + 0.1f * Hash(i + 50, seed)));
        }
    }

    private static void Castle(Solid solid, Vector3 foot)
    {
        Vector3 stone = Rgb(0xC9BCB4), roof = Rgb(0x38A0D8), light = Rgb(0xFFE9A8);
        solid.Box(foot, new Vector3(3, 1.5f, 1), stone);
        foreach (var (x, height) in new[] { (-1.5f, 2.2f), (-0.2f, 3.3f), (1.5f, 2.4f) })
        {
            var tower = foot + new Vector3(x, 0, -0.3f);
            solid.Column(tower, height, 0.42f, 0.4f, 8, stone * 0.97f, covered: true);
            solid.Column(tower + Vector3.UnitY * height, 1, 0.55f, 0, 8, roof);
            solid.Box(tower + new Vector3(0, height - 0.6f, -0.42f), new Vector3(0.14f, 0.3f, 0.06f), light);
        }
    }

    private static void Fir(Solid solid, Vector3 foot, float size)
    {
        solid.Column(foot, 0.5f * size, 0.11f * size, 0.09f * size, 5, wood);
        for (var i = 0; i < 3; i++)
            solid.Column(foot + Vector3.UnitY * (0.35f + i * 0.52f) * size, 0.9f * size, (0.62f - i * 0.14f) * size, (0.1f - i * 0.05f) * size, 7, Rgb(0x3F7A4A) * (1 + i * 0.1f), i * 0.4f);
    }

    /// <summary>Pennants on a cord that sags from a point on the left to one on the right.</summary>
    private static void Garland(Solid solid, Vector3 from, Vector3 to, float sag, int pennants, float length)
    {
        Vector3 At(float part) => Vector3.Lerp(from, to, part) - Vector3.UnitY * sag * 4 * part * (1 - part);
        var thick = Vector3.UnitY * length * 0.07f;
        for (var i = 0; i < pennants; i++)
        {
            Vector3 a = At(i / (float)pennants), b = At((i + 1f) / pennants), inset = (b - a) * 0.1f, tip = (a + b) / 2 - Vector3.UnitY * length;
            solid.Quad(a, a + thick, b + thick, b, cord);
            solid.Triangle(a + inset, b - inset, tip, cloths[i % cloths.Length]);
        }
    }
}
