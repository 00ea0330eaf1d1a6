using System;
using System.IO;
using System.Numerics;
using static Brimhold.Art.Paint;

namespace Brimhold.Art;

/// <summary>A village square by day with the barrel organ that drives round its well, and what stands before a film in the evening.</summary>
internal static class Square
{
    private static readonly Vector3 gold = Rgb(0xE8B95A), red = Rgb(0xC8463C), cream = Rgb(0xF4E9CF), blue = Rgb(0x3F6CA8), wood = Rgb(0x7A5234), stone = Rgb(0xB9B2A4);

    public static void Write(string folder)
    {
        Place().Save(Path.Combine(folder, "VillageSquare.glb"));
        Organ().Save(Path.Combine(folder, "BarrelOrgan.glb"));
        Wheels().Save(Path.Combine(folder, "OrganWheels.glb"));
    }

    private static Solid Place()
    {
        var solid = new Solid();
        var random = new Random(12);
        Ground(solid, random);
        Well(solid);
        (float X, float Z, float Turn, uint Roof)[] houses =
        [
            (-4.7f, 4.6f, 0.62f, 0xC4553B), (-1.7f, 6.7f, 0.16f, 0x3F6CA8), (1.9f, 6.6f, -0.2f, 0xA8673F), (4.9f, 4.4f, -0.7f, 0xC4553B),
            (-6.8f, 1f, 1.25f, 0x7A8F4A), (6.9f, 0.8f, -1.3f, 0x3F6CA8), (-4.4f, 9.4f, 0.3f, 0xA8673F), (4.6f, 9.6f, -0.3f, 0x7A8F4A), (0.2f, 10.6f, 0, 0xC4553B),
        ];
        foreach (var (x, z, turn, roof) in houses)
            House(solid, new Vector3(x, 0, z), turn, Rgb(roof), random);
        for (var i = 0; i < 90; i++)
        {
            var angle = random.NextSingle() * MathF.Tau;
            var distance = 11.5f + random.NextSingle() * 13;
            var at = new Vector3(MathF.Cos(angle) * distance, -0.05f, MathF.Sin(angle) * distance + 3);
            if (at.Z < -2.5f)
                continue;
            var size = 1.3f + random.NextSingle() * 0.9f;
            solid.Column(at, 0.75f * size, 0.13f * size, 0.09f * size, 5, Rgb(0x80583A));
            solid.Blob(at + new Vector3(0, 1.2f * size, 0), new Vector3(0.62f, 0.6f, 0.62f) * size, Vector3.Lerp(Rgb(0x7DB34C), Rgb(0x5E9450), random.NextSingle()), i);
        }
        return solid;
    }

    private static void Ground(Solid solid, Random random)
    {
        const int rings = 20, parts = 44;
        Vector3 At(int ring, int part)
        {
            var reach = ring < 12 ? ring * 0.42f : 5.04f + (ring - 12) * (ring - 12) * 0.45f + (ring - 12) * 0.8f;
            var (s, c) = MathF.SinCos((part + ring % 2 * 0.5f) * MathF.Tau / parts);
            return new Vector3(c * reach, ring < 12 ? 0 : -0.02f, s * reach);
        }
        for (var ring = 0; ring < rings; ring++)
        {
            for (var part = 0; part < parts; part++)
            {
                var shift = ring % 2;
                Vector3 a = At(ring, part), b = At(ring, part + 1), c = At(ring + 1, part + shift), d = At(ring + 1, part + 1 + shift);
                var color = ring < 11 ? Vector3.Lerp(Rgb(0xCFC3A8), Rgb(0xB7A98C), random.NextSingle()) : Vector3.Lerp(Rgb(0x8FBF5A), Rgb(0x78AE50), random.NextSingle());
                Up(solid, a, c, d, color * (ring % 4 == 3 && ring < 11 ? 0.9f : 1));
                Up(solid, a, d, b, color * 0.98f);
            }
        }
    }

    /// <summary>A triangle of the ground, whatever the order of its corners.</summary>
    private static void Up(Solid solid, Vector3 a, Vector3 b, Vector3 c, Vector3 color)
    {
        if (Vector3.Cross(b - a, c - a).Y < 0)
            (b, c) = (c, b);
        solid.Triangle(a, b, c, color);
    }

    private static void Well(Solid solid)
    {
        solid.Column(Vector3.Zero, 0.62f, 0.78f, 0.72f, 10, stone);
        solid.Column(new Vector3(0, 0.6f, 0), 0.04f, 0.56f, 0.56f, 10, Rgb(0x3A5A78));
        foreach (var side in new[] { -0.66f, 0.66f })
            solid.Box(new Vector3(side, 0.5f, 0), new Vector3(0.12f, 1.25f, 0.12f), wood);
        solid.Beam(new Vector3(-0.72f, 1.45f, 0), new Vector3(0.72f, 1.45f, 0), 0.07f, wood, wood * 1.2f);
        solid.Roof(new Vector3(0, 1.7f, 0), new Vector3(1.75f, 0.62f, 1.25f), red, cream);
    }

    private static void House(Solid solid, Vector3 at, float turn, Vector3 roof, Random random)
    {
        var (s, c) = MathF.SinCos(turn);
        Vector3 On(float x, float y, float z) => at + new Vector3(x * c - z * s, y, x * s + z * c);
        var size = new Vector3(2.3f + random.NextSingle() * 0.5f, 1.7f + random.NextSingle() * 0.5f, 2f);
        var wall = Vector3.Lerp(Rgb(0xF2E6CC), Rgb(0xE0CBA4), random.NextSingle());
        solid.Box(at, size, wall, turn);
        solid.Roof(On(0, size.Y, 0), new Vector3(size.X + 0.4f, 1.4f, size.Z + 0.6f), roof, wall * 0.96f, turn);
        var front = -size.Z / 2;
        solid.Box(On(-0.45f, 0, front), new Vector3(0.6f, 1.1f, 0.1f), wood, turn);
        foreach (var (x, y) in new[] { (0.55f, 0.75f), (-0.45f, 1.45f), (0.55f, 1.45f) })
        {
            if (y + 0.4f > size.Y)
                continue;
            solid.Box(On(x, y - 0.05f, front), new Vector3(0.52f, 0.56f, 0.06f), wood, turn);
            solid.Box(On(x, y, front - 0.03f), new Vector3(0.4f, 0.44f, 0.06f), Rgb(0xBFE0EE), turn);
        }
        solid.Box(On(size.X * 0.3f, size.Y + 0.5f, 0.3f), new Vector3(0.32f, 1.1f, 0.32f), stone, turn);
    }

    /// <summary>It drives along x. Its pipes grow from the front to the back.</summary>
    private static Solid Organ()
    {
        var solid = new Solid();
        solid.Box(new Vector3(0, 0.42f, 0), new Vector3(1.5f, 0.12f, 0.84f), wood);
        solid.Box(new Vector3(0, 0.54f, 0), new Vector3(1.36f, 0.56f, 0.72f), red);
        foreach (var side in new[] { -0.37f, 0.37f })
        {
            solid.Box(new Vector3(0, 0.62f, side), new Vector3(1.1f, 0.4f, 0.03f), cream);
            for (var i = -2; i <= 2; i++)
                solid.Box(new Vector3(i * 0.2f, 0.68f, side * 1.03f), new Vector3(0.1f, 0.28f, 0.03f), i % 2 == 0 ? blue : gold);
        }
        for (var i = 0; i < 7; i++)
            solid.Column(new Vector3(-0.54f + i * 0.18f, 1.1f, -0.14f), 0.66f - i * 0.06f, 0.072f, 0.072f, 7, gold * (1 - i % 2 * 0.07f));
        for (var i = 0; i < 6; i++)
            solid.Column(new Vector3(-0.45f + i * 0.18f, 1.1f, 0.12f), 0.58f - i * 0.05f, 0.065f, 0.065f, 7, gold * 0.94f);
        foreach (var (x, z) in new[] { (-0.66f, -0.34f), (0.66f, -0.34f), (-0.66f, 0.34f), (0.66f, 0.34f) })
            solid.Box(new Vector3(x, 1.08f, z), new Vector3(0.05f, 0.85f, 0.05f), wood);
        for (var i = 0; i < 6; i++)
            solid.Roof(new Vector3(-0.7f + i * 0.28f, 1.92f, 0), new Vector3(0.28f, 0.4f, 1.04f), i % 2 == 0 ? red : cream, i % 2 == 0 ? red : cream);
        solid.Beam(new Vector3(0.7f, 0.5f, 0.25f), new Vector3(1.35f, 0.72f, 0.25f), 0.035f, wood, wood);
        solid.Beam(new Vector3(0.7f, 0.5f, -0.25f), new Vector3(1.35f, 0.72f, -0.25f), 0.035f, wood, wood);
        solid.Beam(new Vector3(1.33f, 0.715f, -0.32f), new Vector3(1.33f, 0.715f, 0.32f), 0.035f, wood, wood);
        Person(solid, new Vector3(1.62f, 0, 0), blue, Rgb(0xF0C8A0), gold, 1.15f);
        return solid;
    }

    /// <summary>A figure as children cut it out of wood.</summary>
    internal static void Person(Solid solid, Vector3 at, Vector3 coat, Vector3 head, Vector3 hat, float size)
    {
        solid.Column(at, 0.78f * size, 0.25f * size, 0.12f * size, 8, coat);
        solid.Blob(at + new Vector3(0, 0.93f * size, 0), new Vector3(0.17f, 0.18f, 0.17f) * size, head, 2, 0.02f);
        solid.Column(at + new Vector3(0, 1.0f * size, 0), 0.05f * size, 0.25f * size, 0.24f * size, 9, hat * 0.9f);
        solid.Column(at + new Vector3(0, 1.04f * size, 0), 0.24f * size, 0.15f * size, 0.06f * size, 8, hat);
    }

    /// <summary>One pair; its axle lies in the origin.</summary>
    private static Solid Wheels()
    {
        var solid = new Solid();
        foreach (var side in new[] { -0.46f, 0.46f })
        {
            const int parts = 12;
            for (var i = 0; i < parts; i++)
            {
                Vector3 Rim(int n, float radius, float z)
                {
                    var (s, c) = MathF.SinCos(n * MathF.Tau / parts);
                    return new Vector3(c * radius, s * radius, z);
                }
                foreach (var z in new[] { side - 0.04f, side + 0.04f })
                    Both(Rim(i, 0.42f, z), Rim(i + 1, 0.42f, z), Rim(i + 1, 0.33f, z), Rim(i, 0.33f, z), wood * 1.1f);
                Both(Rim(i, 0.42f, side - 0.04f), Rim(i + 1, 0.42f, side - 0.04f), Rim(i + 1, 0.42f, side + 0.04f), Rim(i, 0.42f, side + 0.04f), wood);
                if (i % 2 == 0)
                    solid.Beam(new Vector3(0, 0, side), Rim(i, 0.36f, side), 0.028f, gold, gold);
            }
        }
        return solid;

        void Both(Vector3 a, Vector3 b, Vector3 c, Vector3 d, Vector3 color)
        {
            solid.Quad(a, b, c, d, color);
            solid.Quad(d, c, b, a, color);
        }
    }
}
