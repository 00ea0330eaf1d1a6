using System;
using System.IO;
using System.Numerics;
using static Brimhold.Art.Paint;

namespace Brimhold.Art;

/// <summary>A castle yard at night, where people sit before a wall on which a film is shown. The film's light is part of the colours.</summary>
internal static class Theatre
{
    /// <summary>A row of the wall's stones.</summary>
    private const float High = 0.52f;

    private static readonly Vector3 screen = new(0, 3.4f, 0), stone = Rgb(0xB4AA9C), wood = Rgb(0x8A6040), red = Rgb(0xB83A34), gold = Rgb(0xE8B95A);

    public static void Write(string folder) => Yard().Save(Path.Combine(folder, "CastleYard.glb"));

    /// <summary>As the shining wall shows it: cold near by, hardly anything far away.</summary>
    private static Vector3 Lit(Vector3 color, Vector3 at)
    {
        var near = 1 / (1 + (at - screen).LengthSquared() / 13);
        return color * Vector3.Lerp(new Vector3(0.12f, 0.14f, 0.26f), new Vector3(0.8f, 0.84f, 1f), near);
    }

    private static Solid Yard()
    {
        // What is in front is drawn first, so that what it hides costs nothing.
        Solid solid = new(), wall = new();
        var random = new Random(4);
        Wall(wall, random);
        (float X, float Z)[] rows = [(0, -3.1f), (0.3f, -4.5f), (0, -5.9f)];
        foreach (var (x, z) in rows)
        {
            for (var side = -1; side <= 1; side += 2)
            {
                var middle = new Vector3(x + side * 1.28f, 0.34f, z);
                var half = new Vector3(0.95f, 0, 0);
                solid.Beam(middle - half, middle + half, 0.12f, Lit(wood, middle), Lit(wood, middle) * 1.2f);
                for (var seat = -1; seat <= 1; seat++)
                {
                    if (random.Next(6) == 0)
                        continue;
                    var at = new Vector3(middle.X + seat * 0.62f + (random.NextSingle() - 0.5f) * 0.16f, 0, z);
                    solid.Add(Visitor(random), Matrix4x4.CreateScale(0.9f + random.NextSingle() * 0.12f) * Matrix4x4.CreateTranslation(at), (color, _) => Lit(color, at));
                }
            }
        }
        Curtains(solid);
        Ground(solid);
        solid.Add(wall, Matrix4x4.Identity);
        // From the last row, and from further back.
        solid.DropUnseen(new(-2, 2, -8), new(2, 2, -8), new(0, 7, -8), new(-2, 2, -16), new(2, 2, -16), new(0, 7, -16));
        return solid;
    }

    /// <summary>Sits on a bench, and looks at the film in his own way.</summary>
    private static Solid Visitor(Random random)
    {
        uint coat = Pick(random, 0xC4553B, 0x3F6CA8, 0x6FA546, 0xB98534, 0x8A5A9C, 0xD9CDB4), hair = Pick(random, 0x5A3A26, 0x7A5234, 0xA8703A, 0xC8C0B4);
        var hat = Pick(random, 0, 0, 0xE8B95A, 0xF4E9CF, 0xC8463C);
        var visitor = Folk.Make(new Folk.Look(coat, 0x5C4A38, hair, hat, HasSkirt: hat == 0 && random.Next(2) == 0, HasHood: hat == 0xC8463C), out _, out _);
        var pose = new Puppet.Pose { Shift = new Vector3(0, -0.2f, 0) };
        pose["Chest"] = new Vector3(random.Next(-6, 10), 0, random.Next(-5, 6));
        pose["Head"] = new Vector3(-6, random.Next(-16, 17), random.Next(-9, 10));
        foreach (var (mark, side) in new[] { ("L", -1f), ("R", 1f) })
        {
            pose["Leg" + mark] = new Vector3(-84, side * 6, 0);
            pose["Foot" + mark] = new Vector3(78, 0, 0);
            pose["Arm" + mark] = new Vector3(-12 - random.Next(18), 0, side * 9);
            pose["Hand" + mark] = new Vector3(-58, side * -16, 0);
        }
        return visitor.Still(pose);
    }

    private static uint Pick(Random random, params ReadOnlySpan<uint> colors) => colors[random.Next(colors.Length)];

    private static void Wall(Solid solid, Random random)
    {
        foreach (var side in new[] { -1f, 1f })
        {
            var foot = new Vector3(side * 5.4f, 0, 0.6f);
            solid.Column(foot, 8.6f, 1.3f, 1.2f, 10, Lit(stone, foot with { Y = 4 }));
            solid.Column(foot + new Vector3(0, 8.6f, 0), 2.6f, 1.6f, 0, 10, Lit(Rgb(0x3F6CA8), foot with { Y = 8 }) * 1.4f);
        }
        // Up to the towers, which hide its ends. Wide windows show that it goes on behind them, lower and in the dark.
        Stones(solid, random, -4.55f, 4.55f, 13);
        for (var i = -3; i <= 3; i++)
            Merlon(solid, i * 1.25f, 13);
        var beyond = new Random(2);
        Stones(solid, beyond, -11.6f, -6.3f, 9);
        Stones(solid, beyond, 6.3f, 11.6f, 9);
        for (var i = 0; i < 4; i++)
        {
            Merlon(solid, 7.2f + i * 1.25f, 9);
            Merlon(solid, -7.2f - i * 1.25f, 9);
        }
    }

    /// <summary>The faces of stones in their rows, before the mortar.</summary>
    private static void Stones(Solid solid, Random random, float left, float right, int rows)
    {
        for (var row = 0; row < rows; row++)
        {
            for (var x = left; x < right - 0.05f;)
            {
                var width = MathF.Min(0.8f + random.NextSingle() * 0.5f, right - x);
                var at = new Vector3(x + width / 2, row * High, 0.05f + random.NextSingle() * 0.05f);
                var color = Lit(stone * (0.9f + random.NextSingle() * 0.16f), at with { Z = -0.6f });
                Face(at, width - 0.03f, High - 0.03f, color);
                Face(at with { Z = 0.12f }, width, High, color * 0.6f);
                x += width;
            }
        }

        void Face(Vector3 foot, float width, float height, Vector3 color)
        {
            Vector3 half = new(width / 2, 0, 0), up = new(0, height, 0);
            solid.Quad(foot - half, foot - half + up, foot + half + up, foot + half, color);
        }
    }

    private static void Merlon(Solid solid, float x, int rows) =>
        solid.Box(new Vector3(x, rows * High, 0.35f), new Vector3(0.7f, 0.62f, 0.6f), Lit(stone, new Vector3(x, 8, -1)));

    private static void Curtains(Solid solid)
    {
        solid.Beam(new Vector3(-2.6f, 4.95f, -0.12f), new Vector3(2.6f, 4.95f, -0.12f), 0.07f, Lit(gold, screen), Lit(gold, screen));
        foreach (var side in new[] { -1f, 1f })
        {
            for (var fold = 0; fold < 5; fold++)
            {
                float x0 = side * (2.06f + fold * 0.11f), x1 = side * (2.06f + (fold + 1) * 0.11f);
                float z0 = fold % 2 == 0 ? -0.1f : -0.22f, z1 = fold % 2 == 0 ? -0.22f : -0.1f;
                Vector3 a = new(x0, 1.7f, z0), b = new(x0, 4.9f, z0), c = new(x1, 4.9f, z1), d = new(x1, 1.7f, z1);
                var color = Lit(red, screen) * (fold % 2 == 0 ? 1 : 0.78f);
                if (side > 0)
                    solid.Quad(a, b, c, d, color);
                else
                    solid.Quad(d, c, b, a, color);
            }
        }
        solid.Box(new Vector3(0, 1.86f, -0.08f), new Vector3(4.3f, 0.1f, 0.12f), Lit(wood, screen));
    }

    /// <summary>The paving of the market, on the yard's earth.</summary>
    private static void Ground(Solid solid)
    {
        var stones = new Solid();
        Market.Paving(stones, 14, 11, static (_, z) => z > 0.4f ? 2 : 0.1f);
        solid.Add(stones, Matrix4x4.Identity, Lit);
        solid.Add(Market.Meadow(22, 11, 1.5f, -7.5f, static (_, _) => 0, static at => Lit(stone * (0.74f + 0.08f * Hash((int)(at.X * 31), (int)(at.Z * 31))), at)), Matrix4x4.Identity);
    }
}
