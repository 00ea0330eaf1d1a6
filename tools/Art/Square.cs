using System;
using System.IO;
using System.Numerics;
using static Brimhold.Art.Paint;

namespace Brimhold.Art;

/// <summary>A square of the town with the barrel organ that is pushed round its well. Houses, ground and people are the city's.</summary>
internal static class Square
{
    private static readonly Vector3 gold = Rgb(0xE8B95A), red = Rgb(0xC8463C), cream = Rgb(0xF4E9CF), blue = Rgb(0x3F6CA8), wood = Rgb(0x7A5234);

    public static void Write(string folder)
    {
        Place().Save(Path.Combine(folder, "VillageSquare.glb"));
        Organ().Save(Path.Combine(folder, "BarrelOrgan.glb"));
        Wheels().Save(Path.Combine(folder, "OrganWheels.glb"));
        Player().Save(Path.Combine(folder, "OrganPlayer.glb"));
        // Behind the houses, up to where the city's own trees begin.
        Market.Scatter(new Random(12), Path.Combine(folder, "SquareOaks.bytes"), 60, 2.2f,
            static (x, z) => MathF.Abs(x) < 21 && z is > -6 and < 30 && (MathF.Abs(x) > 14 || z > 19.5f), CityArt.Height);
    }

    /// <summary>What lies and stands on the ground.</summary>
    private static Solid Place()
    {
        var solid = new Solid();
        Market.Paving(solid, 6, 17, static (x, z) =>
        {
            var square = (MathF.Sqrt(x * x + z * z) - 3.4f) / 2.4f;
            return MathF.Max(0, z > 14 ? 2 : MathF.Min(square, MathF.Abs(x) / 1.9f));
        });
        Market.Stall(solid, new Vector3(-7.4f, 0, 1.6f), MathF.PI / 2 - 0.2f, blue);
        Market.Stall(solid, new Vector3(7.5f, 0, 1.2f), -MathF.PI / 2 + 0.2f, red);
        foreach (var (x, z, size) in new[] { (-6.9f, 3.8f, 0.7f), (-6.2f, 4.2f, 0.5f), (7f, 3.5f, 0.65f), (1.95f, 7.4f, 0.55f) })
            Market.Crate(solid, new Vector3(x, 0, z), size, x + z);
        foreach (var (x, z) in new[] { (-7f, -0.7f), (6.3f, 3.9f), (-1.9f, 7.3f) })
            Market.Barrel(solid, new Vector3(x, 0, z));
        return solid;
    }

    /// <summary>It is pushed along x. Its pipes grow from the front to the back.</summary>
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
        return solid;
    }

    /// <summary>Walks behind the organ, with both hands on its handle.</summary>
    private static Puppet Player()
    {
        var player = Folk.Make(new Folk.Look(0x3F6CA8, 0x5C4A38, 0x6B4630, 0xE8B95A), out var chest, out _);
        Folk.Barrel(chest, new Vector3(0, 0.89f, 0), 0.3f, 0.21f, 0.18f, 8, red);
        player.AddMovement("Push", 0.84f, true, time =>
        {
            var pose = Folk.Walk(time);
            (pose["Hips"], pose["Chest"], pose["Head"]) = (new Vector3(5, 0, 0), new Vector3(4, 0, 0), new Vector3(-7, 0, 0));
            foreach (var mark in new[] { "L", "R" })
                (pose["Arm" + mark], pose["Hand" + mark]) = (new Vector3(-24, 0, 0), new Vector3(-34, 0, 0));
            return pose;
        });
        return player;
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
