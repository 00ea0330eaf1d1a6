using System;
using System.IO;
using System.Numerics;
using static Brimhold.Art.Paint;

namespace Brimhold.Art;

/// <summary>A watchtower in parts, from the first posts to the beacon, and what stands around it.</summary>
internal static class Watchtower
{
    private static readonly Vector3 stone = Rgb(0xD9D2C3), darkStone = Rgb(0xBDB5A5), wood = Rgb(0x9A6D45), darkWood = Rgb(0x6B4630), gold = Rgb(0xE8B95A);

    public static void Write(string folder)
    {
        void Save(string name, Action<Solid> draw)
        {
            var solid = new Solid();
            draw(solid);
            solid.Save(Path.Combine(folder, name + ".glb"));
        }
        Save("TowerFoot", Foot);
        Save("TowerPosts", Posts);
        Save("TowerWalls", Walls);
        Save("TowerRoof", Roof);
        Save("TowerBasket", Basket);
        Save("TowerFlag", Flag);
        Save("TowerStake", solid =>
        {
            solid.Column(Vector3.Zero, 1.25f, 0.17f, 0.15f, 5, wood);
            solid.Column(Vector3.UnitY * 1.25f, 0.32f, 0.15f, 0, 5, wood * 1.15f);
        });
        Save("TowerBalloon", Balloon);
    }

    private static void Foot(Solid solid)
    {
        solid.Column(Vector3.Zero, 0.35f, 2.5f, 2.35f, 10, darkStone);
        solid.Column(Vector3.UnitY * 0.35f, 0.35f, 2.15f, 2, 10, stone, 0.3f);
        solid.Box(new Vector3(0, 0, -2.6f), new Vector3(1.1f, 0.35f, 0.8f), stone);
    }

    private static void Posts(Solid solid)
    {
        foreach (var (x, z) in new[] { (-1f, -1f), (1f, -1f), (1f, 1f), (-1f, 1f) })
        {
            solid.Box(new Vector3(x * 1.1f, 0.6f, z * 1.1f), new Vector3(0.24f, 3.6f, 0.24f), wood);
            solid.Box(new Vector3(x * 1.1f, 4.3f, z * 1.1f), new Vector3(0.16f, 0.8f, 0.16f), darkWood);
        }
        for (var side = 0; side < 4; side++)
        {
            var turn = side * MathF.PI / 2;
            var (sin, cos) = MathF.SinCos(turn);
            foreach (var height in new[] { 1.5f, 2.9f, 4.95f })
                solid.Box(new Vector3(-sin * 1.1f, height, cos * 1.1f), new Vector3(2.5f, 0.16f, 0.14f), darkWood, turn);
        }
        solid.Box(new Vector3(0, 4.15f, 0), new Vector3(2.9f, 0.18f, 2.9f), wood * 1.1f);
        for (var step = 0; step < 9; step++)
            solid.Box(new Vector3(0, 0.8f + step * 0.38f, -1.35f), new Vector3(0.6f, 0.07f, 0.1f), darkWood);
    }

    private static void Walls(Solid solid)
    {
        solid.Column(Vector3.UnitY * 0.65f, 4.6f, 1.75f, 1.45f, 9, stone);
        solid.Column(Vector3.UnitY * 5.2f, 0.35f, 1.5f, 1.85f, 9, darkStone);
        for (var i = 0; i < 9; i++)
        {
            var (sin, cos) = MathF.SinCos((i + 0.5f) * MathF.Tau / 9);
            solid.Box(new Vector3(cos * 1.62f, 5.55f, sin * 1.62f), new Vector3(0.62f, 0.5f, 0.3f), stone, (i + 0.5f) * MathF.Tau / 9 + MathF.PI / 2);
            if (i % 3 == 0)
                solid.Box(new Vector3(cos * 1.52f, 3.1f, sin * 1.52f), new Vector3(0.3f, 0.8f, 0.2f), Rgb(0x3B4258), (i + 0.5f) * MathF.Tau / 9 + MathF.PI / 2);
        }
        solid.Box(new Vector3(0, 0.65f, -1.66f), new Vector3(0.95f, 1.5f, 0.24f), darkWood);
    }

    private static void Roof(Solid solid)
    {
        for (var i = 0; i < 4; i++)
        {
            var (sin, cos) = MathF.SinCos((i + 0.5f) * MathF.PI / 2);
            solid.Box(new Vector3(cos * 1.25f, 5.5f, sin * 1.25f), new Vector3(0.16f, 1.5f, 0.16f), darkWood);
        }
        solid.Column(Vector3.UnitY * 6.95f, 1.9f, 2.15f, 0, 9, Rgb(0x3F6CA8), 0.2f);
        solid.Column(Vector3.UnitY * 8.75f, 0.35f, 0.09f, 0.09f, 5, gold);
    }

    /// <summary>The beacon burns in it.</summary>
    private static void Basket(Solid solid)
    {
        solid.Column(Vector3.Zero, 0.42f, 0.3f, 0.52f, 8, Rgb(0x3B4258));
        solid.Column(Vector3.UnitY * 0.3f, 0.18f, 0.3f, 0.2f, 6, darkWood);
    }

    private static void Flag(Solid solid)
    {
        solid.Column(Vector3.Zero, 2.1f, 0.05f, 0.035f, 5, darkWood);
        Vector3 a = new(0.04f, 2.05f, 0), b = new(1.25f, 1.7f, 0.12f), c = new(0.04f, 1.3f, 0);
        solid.Triangle(a, b, c, Rgb(0xC8463C));
        solid.Triangle(a, c, b, Rgb(0xB03D35));
    }

    private static void Balloon(Solid solid)
    {
        solid.Blob(new Vector3(0, 3.4f, 0), new Vector3(1.5f, 1.7f, 1.5f), Rgb(0xE8B95A), 3, 0.02f, 0.3f);
        solid.Column(new Vector3(0, 3.1f, 0), 0.45f, 1.54f, 1.56f, 12, Rgb(0xC8463C));
        solid.Box(Vector3.Zero, new Vector3(0.8f, 0.55f, 0.8f), wood);
        foreach (var (x, z) in new[] { (-1f, -1f), (1f, -1f), (1f, 1f), (-1f, 1f) })
            solid.Box(new Vector3(x * 0.36f, 0.5f, z * 0.36f), new Vector3(0.035f, 1.5f, 0.035f), darkWood);
    }
}
