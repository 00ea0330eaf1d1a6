using System;
using System.IO;
using System.Numerics;
using static Brimhold.Art.Paint;
using static Brimhold.Art.TownArt;

namespace Brimhold.Art;

/// <summary>
/// What stands on the hex map, seen from a hill's height: a tile is 7 units wide, a house 2. Panes are <see cref="lamp"/>, which the
/// material lights in the evening.
/// </summary>
internal static class WildsArt
{
    /// <summary>The material knows it by having no blue at all.</summary>
    private static readonly Vector3 lamp = new(1, 0.75f, 0);

    private static readonly Vector3 rock = Rgb(0xA49B8D), trunk = Rgb(0x80583A);
    private static readonly Vector3[] oaks = [Rgb(0x6FA546), Rgb(0x7DB34C), Rgb(0x8DBE55), Rgb(0x64993F)];
    private static readonly Vector3[] firs = [Rgb(0x3F7A4A), Rgb(0x4A8A50), Rgb(0x5A9C5C)];
    private static readonly TownArt towns = new(sides: 8, light: lamp);

    public static void Write(string folder)
    {
        void Save(string name, Action<Solid> draw)
        {
            var solid = new Solid();
            draw(solid);
            solid.Save(Path.Combine(folder, name + ".glb"));
        }
        Save("OakForest", solid => Forest(solid, Oak));
        Save("FirForest", solid => Forest(solid, Fir));
        Save("SnowForest", solid => Forest(solid, SnowFir));
        Save("OakTrees", solid => Copse(solid, Oak));
        Save("FirTrees", solid => Copse(solid, Fir));
        Save("SnowTrees", solid => Copse(solid, SnowFir));
        Save("LoneOak", solid => Oak(solid, new Vector3(1.1f, 0, 0.6f), 1.35f, 2));
        Save("LoneFir", solid =>
        {
            Fir(solid, new Vector3(-1.1f, 0, 0.9f), 1.2f, 1);
            Fir(solid, new Vector3(0.5f, 0, 1.7f), 0.8f, 2);
        });
        Save("Bushes", solid =>
        {
            solid.Blob(new Vector3(-1.3f, 0.3f, 0.7f), new Vector3(0.8f, 0.7f, 0.8f), oaks[1], 5, 0.2f);
            solid.Blob(new Vector3(-0.4f, 0.2f, 1.3f), new Vector3(0.55f, 0.5f, 0.55f), oaks[0], 8, 0.2f);
            solid.Blob(new Vector3(1.7f, 0.25f, -1.2f), new Vector3(0.65f, 0.55f, 0.65f), oaks[2], 6, 0.2f);
        });
        Save("Boulders", solid =>
        {
            solid.Blob(new Vector3(-0.9f, 0.15f, 0.5f), new Vector3(1, 0.75f, 0.8f), rock, 12, 0.25f);
            solid.Blob(new Vector3(0.5f, 0.05f, 1.1f), new Vector3(0.5f, 0.4f, 0.5f), rock * 0.95f, 14, 0.25f);
            solid.Blob(new Vector3(1.4f, 0, -1), new Vector3(0.6f, 0.45f, 0.65f), rock * 1.05f, 13, 0.25f);
        });
        Save("Flowers", Flowers);
        Save("TallGrass", solid => Blades(solid, 26, 0.75f, Rgb(0x8FBE55), Rgb(0xB4D070)));
        Save("Reeds", solid =>
        {
            Blades(solid, 30, 1.5f, Rgb(0x86A455), Rgb(0xA9B563));
            foreach (var (x, z) in new[] { (-1.2f, 0.4f), (0.8f, 1.2f), (1.4f, -0.9f), (-0.3f, -1.4f) })
                solid.Column(new Vector3(x, 1.1f, z), 0.5f, 0.1f, 0.1f, 5, DarkWood);
        });
        Save("DryShrubs", solid =>
        {
            Blades(solid, 14, 0.8f, Rgb(0xB7A562), Rgb(0xCDB973));
            solid.Blob(new Vector3(1.2f, 0.15f, 0.8f), new Vector3(0.6f, 0.45f, 0.6f), Rgb(0xA9A35C), 15, 0.25f);
        });
        Save("Palms", solid =>
        {
            Palm(solid, new Vector3(-0.7f, 0, 0.4f), 3.3f, 0.2f);
            Palm(solid, new Vector3(0.9f, 0, 1.2f), 2.5f, 1.1f);
        });
        Save("Haystacks", solid =>
        {
            foreach (var (x, z, size) in new[] { (-1.3f, 0.6f, 0.9f), (1f, 1.3f, 0.8f), (0.6f, -1.4f, 0.95f) })
            {
                solid.Column(new Vector3(x, 0, z), size * 0.9f, size * 0.8f, size * 0.9f, 7, Rgb(0xDDBB62));
                solid.Column(new Vector3(x, size * 0.9f, z), size * 0.8f, size * 0.9f, 0.1f, 7, Rgb(0xE9CB74), 0.3f);
            }
        });
        Save("WheatField", solid => Field(solid, Rgb(0xE8C65C), Rgb(0xDDB64C), 0.62f));
        Save("BarleyField", solid => Field(solid, Rgb(0xCFCB62), Rgb(0xC0BE55), 0.5f));
        Save("RyeField", solid => Field(solid, Rgb(0xDDB968), Rgb(0xD0A95A), 0.56f));
        Save("CabbageField", Cabbages);
        Save("Orchard", solid =>
        {
            for (var row = -1; row <= 1; row++)
            {
                for (var i = -1; i <= 1; i++)
                {
                    var foot = new Vector3(i * 2.05f + (row & 1) * 0.2f, 0, row * 1.75f);
                    solid.Column(foot, 0.7f, 0.12f, 0.1f, 4, trunk);
                    solid.Column(foot + Vector3.UnitY * 0.5f, 0.5f, 0.45f, 0.68f, 6, oaks[0], i);
                    solid.Column(foot + Vector3.UnitY, 0.55f, 0.68f, 0.2f, 6, oaks[2], i);
                    solid.Column(foot + new Vector3(0.38f, 0.95f, -0.5f), 0.2f, 0.11f, 0.07f, 4, Rgb(0xD2453A));
                    solid.Column(foot + new Vector3(-0.3f, 1.15f, -0.48f), 0.2f, 0.11f, 0.07f, 4, Rgb(0xD2453A));
                }
            }
        });
        Save("Ridge", Ridge);
        Save("StoneBridge", Bridge);
        Save("RockSpring", solid => Spring(solid, 1));
        Save("GrainFarm", Farm);
        Save("OreMine", Mine);
        Save("LumberMill", LumberMill);
        Save("RobberCamp", Camp);
        Save("Hamlet", Hamlet);
        for (var level = 1; level <= 5; level++)
            Save($"Town{level}", solid => Town(solid, level));
    }

    private static void Oak(Solid solid, Vector3 foot, float size, int number)
    {
        var color = oaks[number % oaks.Length];
        // Thousands are in view where the woods are deep, so that each face counts.
        solid.Column(foot, 1.1f * size, 0.17f * size, 0.12f * size, 3, trunk, covered: true);
        solid.Column(foot + Vector3.UnitY * 0.7f * size, 0.75f * size, 0.62f * size, 1.05f * size, 5, color * 0.93f, foot.X, covered: true);
        solid.Column(foot + Vector3.UnitY * 1.45f * size, 0.75f * size, 1.05f * size, 0.35f * size, 5, color * 1.04f, foot.X);
    }

    private static void Fir(Solid solid, Vector3 foot, float size, int number) => Conifer(solid, foot, size, firs[number % firs.Length], firs[(number + 1) % firs.Length]);

    private static void SnowFir(Solid solid, Vector3 foot, float size, int number) => Conifer(solid, foot, size, Rgb(0x4C7F6C) * (0.95f + 0.05f * (number % 3)), Rgb(0xEAF2F6));

    private static void Conifer(Solid solid, Vector3 foot, float size, Vector3 low, Vector3 high)
    {
        solid.Column(foot, 0.6f * size, 0.14f * size, 0.14f * size, 3, trunk, covered: true);
        solid.Column(foot + Vector3.UnitY * 0.4f * size, 1.25f * size, 0.92f * size, 0.25f * size, 6, low, foot.X, covered: true);
        solid.Column(foot + Vector3.UnitY * 1.3f * size, 1.35f * size, 0.68f * size, 0, 6, high, foot.Z);
    }

    /// <summary>Four tiles of trees: two in a row, and two in the next row, half a tile to the east.</summary>
    private static void Forest(Solid solid, Action<Solid, Vector3, float, int> tree)
    {
        var random = new Random(71);
        var number = 0;
        for (var row = 0; row < 6; row++)
        {
            for (var i = 0; i < 6; i++)
            {
                // Slanted like the tiles, with a clearing here and there.
                if (random.NextSingle() < 0.17f)
                    continue;
                var z = (row - 2.5f) * 2f;
                var at = new Vector3((i - 2.5f) * 2.31f + z * 0.288f * 2 + random.NextSingle() * 1.1f - 0.5f, 0, z + random.NextSingle() - 0.5f);
                tree(solid, at, 0.95f + random.NextSingle() * 0.45f, number++);
            }
        }
    }

    private static void Copse(Solid solid, Action<Solid, Vector3, float, int> tree)
    {
        var number = 0;
        foreach (var (x, z, size) in new[] { (-1.6f, -1.2f, 1.25f), (1.4f, -1.7f, 1.05f), (0.2f, 0.7f, 1.35f), (-2f, 1.7f, 1f), (2.2f, 1.3f, 1.15f), (0.3f, 2.6f, 0.9f) })
            tree(solid, new Vector3(x, 0, z), size, number++);
    }

    private static void Blades(Solid solid, int count, float height, Vector3 low, Vector3 high)
    {
        var random = new Random(count);
        for (var i = 0; i < count; i++)
        {
            var foot = new Vector3(random.NextSingle() - 0.5f, 0, random.NextSingle() - 0.5f) * 4.6f;
            var (s, c) = MathF.SinCos(random.NextSingle() * MathF.PI);
            var side = new Vector3(c, 0, s) * 0.13f;
            var tip = foot + new Vector3(random.NextSingle() * 0.3f, height * (0.7f + random.NextSingle() * 0.6f), random.NextSingle() * 0.3f);
            var color = Vector3.Lerp(low, high, random.NextSingle());
            solid.Triangle(foot - side, tip, foot + side, color);
            solid.Triangle(foot + side, tip, foot - side, color);
        }
    }

    private static void Flowers(Solid solid)
    {
        Blades(solid, 14, 0.5f, Rgb(0x86B653), Rgb(0xA5CB65));
        var random = new Random(5);
        Vector3[] colors = [Rgb(0xF4F0E6), Rgb(0xF2C744), Rgb(0xD8574E), Rgb(0x9A7BD0)];
        for (var i = 0; i < 18; i++)
        {
            var at = new Vector3(random.NextSingle() - 0.5f, 0, random.NextSingle() - 0.5f) * 4.4f;
            solid.Column(at + Vector3.UnitY * 0.3f, 0.12f, 0.08f, 0.2f, 5, colors[i * 7 % colors.Length]);
        }
    }

    private static void Palm(Solid solid, Vector3 foot, float height, float turn)
    {
        solid.Column(foot, height, 0.2f, 0.13f, 5, Rgb(0xA88458));
        var top = foot + Vector3.UnitY * height;
        for (var i = 0; i < 7; i++)
        {
            var (s, c) = MathF.SinCos(turn + i * MathF.Tau / 7);
            Vector3 way = new(c, 0, s), side = new Vector3(-s, 0, c) * 0.32f;
            Vector3 middle = top + way * 0.95f + Vector3.UnitY * 0.25f, end = top + way * 1.8f - Vector3.UnitY * 0.45f;
            var color = i % 2 == 0 ? Rgb(0x6FA546) : Rgb(0x83B552);
            solid.Quad(top, middle - side, end, middle + side, color);
            solid.Quad(top, middle + side, end, middle - side, color * 0.9f);
        }
    }

    /// <summary>Rows of a crop that fill a tile, whose corners point north and south.</summary>
    private static void Field(Solid solid, Vector3 ripe, Vector3 other, float height)
    {
        for (var i = -3; i <= 3; i++)
            Row(solid, i, 0.34f, height, (i & 1) == 0 ? ripe : other);
    }

    private static void Cabbages(Solid solid)
    {
        for (var i = -3; i <= 3; i++)
        {
            Row(solid, i, 0.3f, 0.09f, Rgb(0x8C6A48));
            var half = MathF.Min(3.2f, (3.7f - MathF.Abs(i)) * 1.732f);
            for (var x = -half + 0.4f; x < half - 0.2f; x += 0.82f)
                solid.Column(new Vector3(x, 0.06f, i), 0.3f, 0.3f, 0.16f, 5, (i & 1) == 0 ? Rgb(0x9CCB62) : Rgb(0x86BB57), x);
        }
    }

    /// <summary>Ends where the tile does, so that fields side by side join.</summary>
    private static void Row(Solid solid, float z, float half, float height, Vector3 color)
    {
        float low = End(z - half), high = End(z + half);
        Vector3 a = new(-low, 0, z - half), b = new(low, 0, z - half), c = new(high, 0, z + half), d = new(-high, 0, z + half), up = Vector3.UnitY * height;
        solid.Quad(a, a + up, b + up, b, color * 0.9f);
        solid.Quad(b, b + up, c + up, c, color * 0.93f);
        solid.Quad(c, c + up, d + up, d, color * 0.9f);
        solid.Quad(d, d + up, a + up, a, color * 0.93f);
        solid.Quad(a + up, d + up, c + up, b + up, color);

        static float End(float z) => MathF.Min(3.4f, (3.93f - MathF.Abs(z)) * 1.732f);
    }

    /// <summary>Flat, nine tiles wide, with a corner in the middle of each tile and between two. The shader lifts it.</summary>
    private static void Ridge(Solid solid)
    {
        for (var i = -3; i < 3; i++)
        {
            for (var j = -3; j < 3; j++)
            {
                Vector3 a = At(i, j), b = At(i, j + 1), c = At(i + 1, j + 1), d = At(i + 1, j);
                if ((i + j & 1) == 0)
                {
                    solid.Triangle(a, b, c, Vector3.One);
                    solid.Triangle(c, d, a, Vector3.One);
                }
                else
                {
                    solid.Triangle(d, a, b, Vector3.One);
                    solid.Triangle(b, c, d, Vector3.One);
                }
            }
        }

        static Vector3 At(int i, int j) => new(i * 3.4641f, 0, j * 3);
    }

    private static void House(Solid solid, Vector3 foot, float size, float turn, Vector3 roof, Vector3? walls = null)
    {
        var wall = walls ?? Plaster;
        solid.Box(foot, new Vector3(1.5f, 0.95f, 1.1f) * size, wall, turn);
        solid.Roof(foot + Vector3.UnitY * 0.95f * size, new Vector3(1.8f, 0.95f, 1.5f) * size, roof, wall, turn);
        var (s, c) = MathF.SinCos(turn);
        Vector3 At(float x, float y, float z) => foot + new Vector3(x * c - z * s, y, x * s + z * c) * size;
        foreach (var side in new[] { -1f, 1f })
        {
            foreach (var x in new[] { -0.42f, 0.42f })
                solid.Box(At(x, 0.36f, 0.55f * side), new Vector3(0.28f, 0.32f, 0.06f) * size, lamp, turn);
        }
        solid.Box(At(0, 0, -0.56f), new Vector3(0.3f, 0.6f, 0.05f) * size, DarkWood, turn);
        solid.Box(At(0.45f, 1.3f, 0.15f), new Vector3(0.22f, 0.75f, 0.22f) * size, DarkStone, turn);
    }

    private static void Farm(Solid solid)
    {
        for (var i = 0; i < 5; i++)
            solid.Box(new Vector3(-1.5f, -0.1f, -1.9f + i * 0.8f), new Vector3(2.6f, 0.55f, 0.55f), i % 2 == 0 ? Rgb(0xE8C65C) : Rgb(0xB9C95B));
        House(solid, new Vector3(1.7f, 0, -0.4f), 1.15f, 1.57f, Tiles);
        House(solid, new Vector3(0.2f, 0, 2.2f), 0.95f, 0.1f, Thatch, Wood);
        // The mill's arms tell the farm from afar.
        solid.Column(new Vector3(-1.9f, 0, 2.1f), 2.4f, 0.62f, 0.46f, 7, Plaster);
        solid.Column(new Vector3(-1.9f, 2.4f, 2.1f), 0.65f, 0.62f, 0, 7, Tiles);
        var hub = new Vector3(-1.9f, 2.3f, 1.45f);
        for (var i = 0; i < 4; i++)
        {
            var (s, c) = MathF.SinCos(0.5f + i * MathF.PI / 2);
            Vector3 way = new Vector3(c, s, 0) * 1.5f, side = new Vector3(-s, c, 0) * 0.3f;
            solid.Quad(hub, hub + way, hub + way + side, hub + side, Canvas);
            solid.Quad(hub + side, hub + way + side, hub + way, hub, Canvas);
        }
        for (var i = -3; i <= 3; i++)
            solid.Box(new Vector3(i * 0.85f, 0, -2.75f), new Vector3(0.1f, 0.42f, 0.1f), DarkWood);
        solid.Box(new Vector3(0, 0.26f, -2.75f), new Vector3(5.3f, 0.09f, 0.06f), Wood);
    }

    private static void Mine(Solid solid)
    {
        solid.Blob(new Vector3(0, 0, 1.1f), new Vector3(2.9f, 2.9f, 2), rock * 0.95f, 7, 0.2f);
        solid.Blob(new Vector3(-2, 0, 0.3f), new Vector3(1.3f, 1.4f, 1.2f), rock * 0.88f, 8, 0.2f);
        solid.Box(new Vector3(0.2f, 0, -0.9f), new Vector3(1.6f, 1.75f, 0.9f), DarkWood);
        solid.Box(new Vector3(0.2f, 0, -1.25f), new Vector3(1, 1.4f, 0.3f), Rgb(0x3A3230));
        solid.Box(new Vector3(0.95f, 1.05f, -1.45f), new Vector3(0.22f, 0.3f, 0.16f), lamp);
        foreach (var x in new[] { -0.12f, 0.52f })
            solid.Box(new Vector3(x, 0, -2.3f), new Vector3(0.09f, 0.08f, 2), DarkStone);
        solid.Box(new Vector3(0.2f, 0.16f, -2.5f), new Vector3(0.9f, 0.55f, 0.75f), Wood);
        solid.Blob(new Vector3(0.2f, 0.75f, -2.5f), new Vector3(0.42f, 0.3f, 0.34f), Gold, 3, 0.2f);
        solid.Blob(new Vector3(2, 0.1f, -1.5f), new Vector3(0.75f, 0.6f, 0.65f), Gold * 0.92f, 4, 0.3f);
    }

    private static void LumberMill(Solid solid)
    {
        House(solid, new Vector3(1.2f, 0, 1), 1.45f, 0.15f, Rgb(0x8A6A4A), Wood * 1.15f);
        for (var i = 0; i < 4; i++)
        {
            solid.Box(new Vector3(-1.7f, 0, -1.6f + i * 0.6f), new Vector3(2.4f, 0.5f, 0.5f), i % 2 == 0 ? Wood : Wood * 1.15f);
            if (i < 3)
                solid.Box(new Vector3(-1.7f, 0.5f, -1.3f + i * 0.6f), new Vector3(2.4f, 0.48f, 0.5f), Wood * (1.2f - 0.06f * i));
        }
        foreach (var (x, z) in new[] { (1.2f, -1.7f), (2f, -2.1f), (0.5f, -2.3f) })
            solid.Column(new Vector3(x, 0, z), 0.3f, 0.26f, 0.24f, 7, Rgb(0xCFA472));
    }

    private static void Camp(Solid solid)
    {
        foreach (var (x, z, size) in new[] { (-1.5f, 0.8f, 1.3f), (1.4f, 1.2f, 1.15f), (1f, -1.3f, 0.95f) })
        {
            solid.Column(new Vector3(x, 0, z), size * 1.35f, size, 0, 6, Canvas * (0.9f + 0.07f * size), x);
            solid.Column(new Vector3(x, size * 1.1f, z), size * 0.6f, 0.08f, 0.07f, 4, DarkWood);
            solid.Box(new Vector3(x, 0, z - size * 0.78f), new Vector3(0.5f, 0.6f, 0.15f) * size, DarkWood);
        }
        for (var i = 0; i < 16; i++)
        {
            if (i is 11 or 12)
                continue;
            var (s, c) = MathF.SinCos(i * MathF.Tau / 16);
            solid.Column(new Vector3(c, 0, s) * 2.95f, 1.1f + 0.2f * (i % 3), 0.24f, 0, 4, DarkWood);
        }
        solid.Column(new Vector3(-0.5f, 0, -0.9f), 0.7f, 0.36f, 0, 5, lamp);
        solid.Column(new Vector3(-0.5f, 0, -0.9f), 0.14f, 0.55f, 0.5f, 6, DarkStone);
        solid.Column(new Vector3(-2.5f, 0, 1.6f), 3.5f, 0.1f, 0.08f, 4, DarkWood);
        Vector3 a = new(-2.5f, 3.5f, 1.6f), b = new(-1.1f, 3.3f, 1.6f), d = new(-1.4f, 2.6f, 1.6f), e = new(-2.5f, 2.5f, 1.6f);
        solid.Quad(a, b, d, e, Rgb(0xA83A34));
        solid.Quad(e, d, b, a, Rgb(0xA83A34));
    }

    private static void Hamlet(Solid solid)
    {
        foreach (var (x, z, turn) in new[] { (-2f, -0.9f, 0.3f), (0.4f, -1.9f, -0.2f), (2.2f, -0.3f, 1.2f), (-1.1f, 1.8f, -0.5f), (1.5f, 2f, 0.4f) })
            House(solid, new Vector3(x, 0, z), 0.98f, turn, turn > 0.35f ? Thatch : Tiles);
        solid.Column(new Vector3(0, 0, 0.2f), 0.5f, 0.42f, 0.42f, 7, DarkStone);
        solid.Column(new Vector3(0, 0.95f, 0.2f), 0.45f, 0.62f, 0, 7, Tiles);
        foreach (var x in new[] { -0.36f, 0.36f })
            solid.Box(new Vector3(x, 0.4f, 0.2f), new Vector3(0.08f, 0.6f, 0.08f), DarkWood);
        Oak(solid, new Vector3(-2.6f, 0, 0.9f), 0.8f, 1);
    }

    /// <summary>Rocks around a river's first water, which comes out between them and flows on along x.</summary>
    internal static void Spring(Solid solid, float size)
    {
        void Rock(float x, float z, float width, float height, int seed) =>
            solid.Blob(new Vector3(x, 0, z) * size, new Vector3(width, height, width * 0.9f) * size, rock * (0.94f + 0.03f * (seed % 4)), seed, 0.25f);
        Rock(-3.2f, 1.1f, 1.5f, 2.3f, 21);
        Rock(-3.3f, -1.2f, 1.3f, 1.8f, 22);
        Rock(-2, 2.8f, 1.2f, 1.3f, 23);
        Rock(-2.1f, -2.7f, 1, 1, 25);
        Rock(0, 3.5f, 0.7f, 0.6f, 26);
        Rock(-1.3f, -3.9f, 0.6f, 0.5f, 28);
        solid.Blob(new Vector3(-3.4f, 0.2f, 2.9f) * size, new Vector3(0.9f, 0.8f, 0.9f) * size, oaks[1], 5, 0.2f);
        solid.Blob(new Vector3(-3.6f, 0.1f, -2.8f) * size, new Vector3(0.7f, 0.6f, 0.7f) * size, oaks[0], 8, 0.2f);
        // Water falls in a bow from between the rocks and foams where it meets the river. Near its banks that is drawn as high as the land.
        Vector3 water = Rgb(0xD8F1F5), foam = Rgb(0xF4FBFB);
        Vector3 Fall(float x, float y, float z) => new Vector3(x, y, z) * size;
        var bow = new[] { (-2.7f, 1.3f, 0.5f), (-1.7f, 1.15f, 0.55f), (-1.05f, 0.8f, 0.6f), (-0.6f, 0.1f, 0.66f) };
        for (var i = 1; i < bow.Length; i++)
        {
            var ((x0, y0, half0), (x1, y1, half1)) = (bow[i - 1], bow[i]);
            solid.Quad(Fall(x0, y0, half0), Fall(x1, y1, half1), Fall(x1, y1, -half1), Fall(x0, y0, -half0), i % 2 == 0 ? water : foam);
        }
        for (var i = 0; i < 5; i++)
            solid.Column(Fall(-0.5f + 0.14f * (i & 1), -0.1f, (i - 2) * 0.36f), 0.3f * size, 0.34f * size, 0.2f * size, 5, foam, i);
    }

    /// <summary>Thirteen long, from bank to bank along x. It rises above the road, which runs through below the deck.</summary>
    private static void Bridge(Solid solid)
    {
        for (var i = -4; i <= 4; i++)
        {
            float height = 1.15f - i * i * 0.066f, next = 1.15f - (MathF.Abs(i) + 1) * (MathF.Abs(i) + 1) * 0.066f;
            solid.Box(new Vector3(i * 1.3f, height - 0.7f, 0), new Vector3(1.32f, 0.7f, 2.5f), i % 2 == 0 ? Rgb(0xDCCBA6) : Rgb(0xD3C19A));
            foreach (var side in new[] { -1.25f, 1.25f })
                solid.Box(new Vector3(i * 1.3f, MathF.Min(height, next) - 0.75f, side), new Vector3(1.32f, 1.2f, 0.3f), i % 2 == 0 ? Stone : DarkStone);
        }
        foreach (var x in new[] { -2f, 2f })
            solid.Box(new Vector3(x, -2.5f, 0), new Vector3(0.9f, 3, 2.7f), DarkStone);
        foreach (var x in new[] { -5.3f, 5.3f })
        {
            foreach (var side in new[] { -1.3f, 1.3f })
            {
                solid.Box(new Vector3(x, -0.2f, side), new Vector3(0.55f, 1.3f, 0.55f), Stone);
                solid.Box(new Vector3(x, 1.1f, side), new Vector3(0.3f, 0.32f, 0.3f), lamp);
            }
        }
    }

    /// <summary>From a palisade with a watchtower to a castle above a walled town.</summary>
    private static void Town(Solid solid, int level)
    {
        var radius = level switch { 1 => 8.2f, 2 => 9.2f, 3 => 10.4f, 4 => 15f, _ => 17.5f };
        var corners = level switch { < 3 => 6, 3 => 8, _ => 10 };
        var roof = level >= 4 ? Slate : Tiles;
        var wall = level == 1 ? Wood : Stone;
        foreach (var (from, to, middle, turn, hasGate) in Walls(corners, radius))
        {
            var height = 1.1f + level * 0.3f;
            solid.Box(middle, new Vector3((to - from).Length(), height, 0.8f), wall, turn);
            for (var tooth = -3; tooth <= 3; tooth++)
                solid.Box(Vector3.Lerp(middle, to, tooth * 0.26f) + Vector3.UnitY * height, new Vector3(0.55f, 0.38f, 0.8f), wall, turn);
            if (hasGate)
            {
                solid.Box(middle, new Vector3(3.2f, height + 1.5f, 1.5f), wall * 1.02f, turn);
                solid.Box(middle + new Vector3(0, 0, -0.65f), new Vector3(1.4f, height + 0.3f, 0.4f), DarkWood, turn);
                foreach (var x in new[] { -1.1f, 1.1f })
                    solid.Box(middle + new Vector3(x, height * 0.6f, -0.8f), new Vector3(0.26f, 0.36f, 0.2f), lamp, turn);
            }
            if (level == 1)
                solid.Column(from, height + 1.3f, 0.55f, 0.45f, 6, DarkWood);
            else
                towns.Tower(solid, from, height + 1f, 0.78f + level * 0.1f, roof);
        }
        var houses = level switch { 1 => 9, 2 => 14, 3 => 20, 4 => 40, _ => 54 };
        foreach (var (foot, size, turn, top) in Houses(level, houses, radius * (level == 1 ? 0.3f : 0.42f), radius - 1.9f))
            House(solid, foot, 0.95f + size * 0.3f, turn, top);
        switch (level)
        {
            case 1:
                towns.Tower(solid, new Vector3(0, 0, 0.6f), 4, 1.1f, Tiles, true);
                break;
            case 2:
                solid.Box(new Vector3(0, 0, 0.6f), new Vector3(4, 3.2f, 2.9f), Stone);
                solid.Roof(new Vector3(0, 3.2f, 0.6f), new Vector3(4.5f, 1.9f, 3.6f), Tiles, Stone);
                towns.Tower(solid, new Vector3(-2, 0, 1.4f), 5.8f, 1.1f, Tiles, true);
                break;
            default:
                var scale = level == 3 ? 0.72f : level == 4 ? 1.08f : 1.35f;
                solid.Column(new Vector3(0, 0, 1), 1 + scale * 1.6f, 6.2f * scale, 5.4f * scale, 9, rock);
                towns.Castle(solid, scale, roof, level == 5);
                break;
        }
    }
}
