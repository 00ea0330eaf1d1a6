using System;
using System.Collections.Generic;
using System.IO;
using System.Linq;
using System.Numerics;
using static Brimhold.Art.Folk;
using static Brimhold.Art.Paint;

namespace Brimhold.Art;

/// <summary>
/// The cellar under the ruin: three rooms of old stone, what was left there, and those who explore it. People are 2.2 times their
/// usual size, as the templates have them; the places of fires are also those in the shader.
/// </summary>
internal static class CellarArt
{
    /// <summary>The side of a flagstone, and of a wall's blocks.</summary>
    private const float Cell = 1.25f;

    private const float Block = 0.9f;

    private static readonly Vector3 stone = Rgb(0xA7A3A6), warm = Rgb(0xB3A590), moss = Rgb(0x7F9A68), wood = Rgb(0x8A623F), iron = Rgb(0x5B6472),
        gold = Rgb(0xF2BE4C), red = Rgb(0xB5483C), bone = Rgb(0xE8DFC8);

    /// <summary>Rooms and ways in cells: left, near, width, depth.</summary>
    private static readonly (int X, int Z, int Width, int Depth)[] floors =
        [(-6, -6, 12, 12), (-2, 6, 4, 2), (-6, 8, 12, 12), (6, 12, 2, 4), (8, 8, 12, 12), (-10, -3, 4, 4)];

    public static void Write(string folder)
    {
        Rooms().Save(Path.Combine(folder, "CellarRooms.glb"));
        Rock().Save(Path.Combine(folder, "CellarRock.glb"));
        Gate().Save(Path.Combine(folder, "CellarGate.glb"));
        Ruin().Save(Path.Combine(folder, "CellarRuin.glb"));
        Chest().Save(Path.Combine(folder, "CellarChest.glb"));
        Lid().Save(Path.Combine(folder, "CellarLid.glb"));
        Crown().Save(Path.Combine(folder, "CellarCrown.glb"));
        Scout().Save(Path.Combine(folder, "CellarScout.glb"));
        Porter().Save(Path.Combine(folder, "CellarPorter.glb"));
        Guard().Save(Path.Combine(folder, "CellarGuard.glb"));
        Healer().Save(Path.Combine(folder, "CellarHealer.glb"));
        Rat().Save(Path.Combine(folder, "CellarRat.glb"));
    }

    private static bool IsFloor(int x, int z) => floors.Any(f => x >= f.X && x < f.X + f.Width && z >= f.Z && z < f.Z + f.Depth);

    private static Solid Rooms()
    {
        var solid = new Solid();
        for (var z = -8; z < 23; z++)
        {
            for (var x = -12; x < 23; x++)
            {
                if (IsFloor(x, z))
                    Flagstone(solid, x, z);
                else if (HasFloorBeside(x, z))
                    Wall(solid, x, z);
            }
        }
        Stairs(solid);
        First(solid);
        Second(solid);
        Third(solid);
        // Posts beside the gates.
        foreach (var place in new[] { new Vector3(-2.9f, 0, 8.75f), new Vector3(2.9f, 0, 8.75f), new Vector3(8.75f, 0, 14.6f), new Vector3(8.75f, 0, 20.4f) })
        {
            solid.Box(place, new Vector3(1.5f, 0.5f, 1.5f), stone * 0.9f);
            solid.Box(place + new Vector3(0, 0.5f, 0), new Vector3(1.15f, 3.3f, 1.15f), warm);
            solid.Box(place + new Vector3(0, 3.8f, 0), new Vector3(1.5f, 0.45f, 1.5f), stone);
            solid.Column(place + new Vector3(0, 4.25f, 0), 0.7f, 0.5f, 0, 4, warm * 0.95f, MathF.PI / 4);
        }
        return solid;
    }

    /// <summary>What the rooms were dug into, as far as the widest window sees. It lies lower than the walls, and nobody walks there.</summary>
    private static Solid Rock()
    {
        const int Step = 2;
        static Vector3 At(int x, int z)
        {
            var isInside = IsFloor(x, z) || IsFloor(x - 1, z) || IsFloor(x, z - 1) || IsFloor(x - 1, z - 1);
            var isBeside = Enumerable.Range(0, 25).Any(i => IsFloor(x + i % 5 - 3, z + i / 5 - 3));
            var height = isInside ? -0.2f : isBeside ? 0.7f : 0.5f + 2.6f * Noise(x * 0.21f + 3, z * 0.21f) + 0.7f * Hash(x, z);
            var astray = isBeside ? Vector3.Zero : new Vector3(Hash(x + 9, z) - 0.5f, 0, Hash(x, z + 9) - 0.5f) * Cell;
            return new Vector3(x * Cell, height, z * Cell) + astray;
        }
        var solid = new Solid();
        for (var z = -12; z < 32; z += Step)
        {
            for (var x = -38; x < 46; x += Step)
            {
                Vector3 a = At(x, z), b = At(x, z + Step), c = At(x + Step, z + Step), d = At(x + Step, z);
                if (MathF.Max(MathF.Max(a.Y, b.Y), MathF.Max(c.Y, d.Y)) < 0)
                    continue;
                var color = Vector3.Lerp(Rgb(0x5E5568), Rgb(0x6E6258), Noise(x * 0.15f, z * 0.15f + 5));
                solid.Triangle(a, b, c, color * (0.85f + 0.3f * Hash(x, z)));
                solid.Triangle(a, c, d, color * (0.85f + 0.3f * Hash(z, x)));
            }
        }
        return solid;
    }

    private static bool HasFloorBeside(int x, int z)
    {
        for (var i = 0; i < 9; i++)
        {
            if (IsFloor(x + i % 3 - 1, z + i / 3 - 1))
                return true;
        }
        return false;
    }

    /// <summary>Some stones are as long as two.</summary>
    private static void Flagstone(Solid solid, int x, int z)
    {
        const float Joint = 0.04f;
        float left = x * Cell, near = z * Cell;
        var first = x - ((x + z) & 1);
        var isLong = Hash(first * 7, z * 3) > 0.45f && IsFloor(first, z) && IsFloor(first + 1, z);
        var stone = isLong ? first : x;
        var color = Vector3.Lerp(CellarArt.stone, warm, Hash(stone, z)) * (0.8f + 0.2f * Hash(stone + 50, z));
        if (Noise(stone * 0.35f + 4, z * 0.35f + 9) > 0.68f)
            color = Vector3.Lerp(color, moss * 0.85f, 0.5f);
        Joints(solid, x, z);
        Flat(solid, left + (isLong && x != first ? 0 : Joint), near + Joint, left + Cell - (isLong && x == first ? 0 : Joint), near + Cell - Joint, 0, color);
    }

    /// <summary>Dark ground between the stones of floors and walls.</summary>
    private static void Joints(Solid solid, int x, int z) => Flat(solid, x * Cell, z * Cell, (x + 1) * Cell, (z + 1) * Cell, -0.02f, Rgb(0x5C5862));

    private static void Flat(Solid solid, float left, float near, float right, float far, float height, Vector3 color) =>
        solid.Quad(new(left, height, near), new(left, height, far), new(right, height, far), new(right, height, near), color);

    /// <summary>Where it would hide a floor behind it, a wall is low.</summary>
    private static void Wall(Solid solid, int x, int z)
    {
        var hides = Enumerable.Range(1, 3).Any(i => IsFloor(x, z + i) || IsFloor(x - 1, z + i) || IsFloor(x + 1, z + i));
        var isSide = IsFloor(x + 1, z) || IsFloor(x - 1, z);
        Joints(solid, x, z);
        var rows = hides && !isSide ? 2 : hides ? 4 : 5;
        if (Hash(x * 3, z * 7) > 0.72f)
            rows--;
        for (var row = 0; row < rows; row++)
        {
            var grain = Hash(x * 5 + row, z * 3 - row);
            var color = Vector3.Lerp(stone, warm, grain) * (0.8f + 0.22f * Hash(x + row * 9, z));
            if (row == rows - 1 && grain > 0.7f)
                color = Vector3.Lerp(color, moss, 0.55f);
            var inset = 0.03f + 0.09f * Hash(x - row, z + row * 4);
            solid.Box(new Vector3((x + 0.5f) * Cell, row * Block, (z + 0.5f) * Cell), new Vector3(Cell - inset, Block - 0.03f, Cell - inset), color);
        }
    }

    /// <summary>By which one comes in. They lead up to the left, into the light of the day.</summary>
    private static void Stairs(Solid solid)
    {
        for (var i = 0; i < 7; i++)
        {
            var height = 0.55f * (i + 1);
            solid.Box(new Vector3(-8.1f - i * 0.7f, 0, -1.25f), new Vector3(0.72f, height, 4.9f), warm * (0.86f + 0.05f * (i % 2)));
        }
    }

    private static void First(Solid solid)
    {
        var random = new Random(3);
        foreach (var (x, z, size) in new[] { (5.9f, -5.8f, 2.4f), (4.1f, -6.3f, 2.1f), (6.2f, -3.9f, 2.2f) })
            Cask(solid, new Vector3(x, 0, z), size);
        foreach (var (x, z, size, turn) in new[] { (-6.2f, -6.1f, 1.6f, 0.2f), (-4.4f, -6.5f, 1.3f, 0.7f), (6.4f, 1.2f, 1.5f, 0.3f) })
            Market.Crate(solid, new Vector3(x, 0, z), size, turn);
        Market.Crate(solid, new Vector3(-6, 1.6f, -6.2f), 1.1f, 0.6f);
        // Casks on their sides, along the right wall.
        foreach (var z in new[] { 3.4f, 5.4f })
        {
            solid.Box(new Vector3(6.3f, 0, z), new Vector3(2, 0.35f, 0.35f), wood * 0.7f);
            solid.Beam(new Vector3(5.2f, 1.15f, z), new Vector3(7.2f, 1.15f, z), 0.85f, wood, wood * 1.25f);
        }
        for (var i = 0; i < 9; i++)
            solid.Blob(new Vector3(-6.6f + random.NextSingle() * 3, 0.1f, 4 + random.NextSingle() * 3), new Vector3(0.2f, 0.16f, 0.2f) * (0.6f + random.NextSingle()), stone * 0.85f, i, 0.2f);
        Basket(solid, new Vector3(-5.2f, 0, 6.2f));
        Basket(solid, new Vector3(5.2f, 0, 6.2f));
    }

    /// <summary>A hall with broken pillars, dark until somebody lights its two bowls.</summary>
    private static void Second(Solid solid)
    {
        foreach (var (x, z, height) in new[] { (-3.6f, 14f, 1.5f), (3.6f, 14f, 3.1f), (-3.6f, 21f, 4.3f), (3.6f, 21f, 2.2f) })
        {
            var foot = new Vector3(x, 0, z);
            solid.Box(foot, new Vector3(1.7f, 0.4f, 1.7f), stone * 0.85f);
            solid.Column(foot + new Vector3(0, 0.4f, 0), height, 0.66f, 0.6f, 8, warm * 1.05f);
            solid.Column(foot + new Vector3(0.1f, 0.4f + height, 0), 0.3f, 0.45f, 0.2f, 6, warm * 0.9f, x);
        }
        // What broke off.
        solid.Beam(new Vector3(-6.4f, 0.55f, 12.2f), new Vector3(-5, 0.55f, 15), 0.6f, warm, warm * 1.1f);
        solid.Beam(new Vector3(1, 0.5f, 23.9f), new Vector3(3.2f, 0.5f, 23.2f), 0.55f, warm * 0.95f, warm * 1.1f);
        Bowl(solid, new Vector3(-5.9f, 0, 22.6f));
        Bowl(solid, new Vector3(5.9f, 0, 11.9f));
        // Somebody didn't find the way out.
        var bones = new Vector3(-0.6f, 0, 23.8f);
        solid.Blob(bones + new Vector3(0, 0.28f, 0), new Vector3(0.3f, 0.3f, 0.32f), bone, 2, 0.03f);
        foreach (var side in new[] { -0.11f, 0.11f })
            solid.Box(bones + new Vector3(side, 0.26f, -0.3f), new Vector3(0.11f, 0.12f, 0.08f), Rgb(0x2A2530));
        for (var i = 0; i < 4; i++)
            solid.Beam(bones + new Vector3(-1.3f + i * 0.2f, 0.1f, -0.4f), bones + new Vector3(-0.7f + i * 0.22f, 0.1f, 0.3f), 0.06f, bone, bone);
    }

    private static void Third(Solid solid)
    {
        var middle = new Vector3(18.1f, 0, 18.6f);
        solid.Column(middle, 0.3f, 3.6f, 3.5f, 12, stone * 0.95f);
        solid.Column(middle + new Vector3(0, 0.3f, 0), 0.3f, 2.6f, 2.5f, 12, warm * 1.1f);
        foreach (var x in new[] { 13.1f, 16.9f, 20.6f })
            Banner(solid, new Vector3(x, 4.1f, 24.85f));
        var random = new Random(8);
        foreach (var (x, z, size) in new[] { (22.9f, 23f, 1.5f), (23.5f, 20.8f, 1f), (12, 23.4f, 1.1f), (21.3f, 23.8f, 0.9f) })
            Heap(solid, new Vector3(x, 0, z), size, random);
        foreach (var (x, z) in new[] { (24f, 12f), (22.9f, 11.1f), (11.2f, 11.2f) })
        {
            solid.Column(new Vector3(x, 0, z), 0.7f, 0.35f, 0.6f, 8, red);
            solid.Column(new Vector3(x, 0.7f, z), 0.5f, 0.6f, 0.28f, 8, red * 1.1f);
            solid.Column(new Vector3(x, 1.2f, z), 0.2f, 0.28f, 0.4f, 8, gold);
        }
        Basket(solid, new Vector3(12.2f, 0, 21.4f));
        Basket(solid, new Vector3(23.6f, 0, 16.2f));
    }

    /// <summary>What is left of a tower on the land, with the way down. Its people are smaller than the cellar's.</summary>
    private static Solid Ruin()
    {
        var solid = new Solid();
        const int Blocks = 14;
        const float Radius = 3.3f, Height = 0.9f, Hill = 0.7f;
        // It stands on rubble, over what has been sown around it.
        solid.Column(new Vector3(0, -0.2f, 0), Hill + 0.2f, 4.9f, 4.3f, 11, moss * 0.95f);
        for (var i = 0; i < Blocks; i++)
        {
            var angle = i * MathF.Tau / Blocks;
            var (s, c) = MathF.SinCos(angle);
            // Open towards the viewer, highest behind.
            var rows = (int)MathF.Round(1.2f + 2.6f * (s + 0.35f) + 1.6f * Hash(i, 5));
            for (var row = 0; row < rows; row++)
            {
                var color = Vector3.Lerp(stone, warm, Hash(i, row)) * (0.95f + 0.15f * Hash(row, i));
                if (row == rows - 1 && i % 3 == 0)
                    color = Vector3.Lerp(color, moss, 0.6f);
                solid.Box(new Vector3(c * Radius, Hill + row * Height, s * Radius), new Vector3(1.05f, Height - 0.04f, 1.6f), color, angle);
            }
        }
        Flat(solid, -2, -1.9f, 2, 1.9f, Hill + 0.05f, warm * 0.8f);
        // The stairs go down into the dark, from which somebody's fire shines.
        Flat(solid, -1.2f, -1.4f, 1.2f, 1.2f, Hill + 0.09f, Rgb(0x2A2434));
        for (var i = 0; i < 4; i++)
            Flat(solid, -1, -1.25f + i * 0.42f, 1, -0.92f + i * 0.42f, Hill + 0.13f, Vector3.Lerp(warm, Rgb(0xE08A3C), i / 3f) * (0.9f - 0.1f * i));
        foreach (var (x, z, size) in new[] { (-3.1f, -2.9f, 0.8f), (3.4f, -2.4f, 0.7f), (-1.2f, -3.9f, 0.5f) })
            solid.Box(new Vector3(x, Hill - 0.1f, z), new Vector3(size * 1.5f, size, size), stone, x);
        solid.Column(new Vector3(2.3f, 0, -3), 3.6f, 0.14f, 0.12f, 5, wood);
        solid.Quad(new(2.35f, 2.5f, -3), new(2.35f, 3.5f, -3), new(3.7f, 3.3f, -3), new(3.4f, 2.7f, -3), red);
        return solid;
    }

    private static void Cask(Solid solid, Vector3 foot, float size)
    {
        solid.Column(foot, size / 2, size * 0.33f, size * 0.4f, 9, wood);
        solid.Column(foot + Vector3.UnitY * size / 2, size / 2, size * 0.4f, size * 0.33f, 9, wood * 1.06f);
        foreach (var height in new[] { 0.2f, 0.72f })
            solid.Column(foot + Vector3.UnitY * size * height, size * 0.08f, size * 0.405f, size * 0.405f, 9, iron);
    }

    /// <summary>An iron basket on a stand, whose fire burns at a height of 2.7.</summary>
    private static void Basket(Solid solid, Vector3 foot)
    {
        for (var i = 0; i < 3; i++)
        {
            var (s, c) = MathF.SinCos(i * MathF.Tau / 3 + 0.5f);
            solid.Beam(foot + new Vector3(c * 0.55f, 0, s * 0.55f), foot + new Vector3(0, 1.7f, 0), 0.07f, iron, iron);
        }
        solid.Column(foot + new Vector3(0, 1.6f, 0), 0.7f, 0.25f, 0.62f, 7, iron * 0.9f);
        solid.Column(foot + new Vector3(0, 2.3f, 0), 0.12f, 0.5f, 0.2f, 6, Rgb(0xFF9A3C));
    }

    /// <summary>A bowl of oil on a plinth, whose fire burns at a height of 2.</summary>
    private static void Bowl(Solid solid, Vector3 foot)
    {
        solid.Box(foot, new Vector3(1.5f, 0.35f, 1.5f), stone * 0.9f);
        solid.Column(foot + new Vector3(0, 0.35f, 0), 0.8f, 0.35f, 0.3f, 8, warm);
        solid.Column(foot + new Vector3(0, 1.15f, 0), 0.5f, 0.4f, 1, 10, gold * 0.8f);
        solid.Column(foot + new Vector3(0, 1.6f, 0), 0.08f, 0.85f, 0.85f, 10, Rgb(0x4A3528));
    }

    private static void Banner(Solid solid, Vector3 top)
    {
        Vector3 At(float x, float y) => top + new Vector3(x, y, -0.02f);
        solid.Quad(At(-0.85f, -2.9f), At(-0.85f, 0), At(0.85f, 0), At(0.85f, -2.9f), red);
        solid.Triangle(At(-0.85f, -2.9f), At(0, -2.9f), At(-0.85f, -3.5f), red * 0.95f);
        solid.Triangle(At(0, -2.9f), At(0.85f, -2.9f), At(0.85f, -3.5f), red * 0.95f);
        Vector3 Sign(float x, float y) => top + new Vector3(x, y - 1.7f, -0.06f);
        solid.Quad(Sign(-0.45f, -0.25f), Sign(-0.45f, 0.05f), Sign(0.45f, 0.05f), Sign(0.45f, -0.25f), gold);
        foreach (var x in new[] { -0.32f, 0f, 0.32f })
            solid.Triangle(Sign(x - 0.14f, 0.05f), Sign(x, 0.45f), Sign(x + 0.14f, 0.05f), gold);
        solid.Box(top + new Vector3(0, -0.05f, 0), new Vector3(2.1f, 0.14f, 0.14f), wood);
    }

    private static void Heap(Solid solid, Vector3 foot, float size, Random random)
    {
        solid.Blob(foot, new Vector3(size, size * 0.55f, size * 0.8f), gold, (int)(size * 10), 0.1f);
        for (var i = 0; i < 14; i++)
        {
            var (s, c) = MathF.SinCos(random.NextSingle() * MathF.Tau);
            var far = size * (0.8f + 0.7f * random.NextSingle());
            solid.Column(foot + new Vector3(c * far, 0, s * far), 0.06f, 0.14f, 0.14f, 6, gold * (0.9f + 0.2f * random.NextSingle()));
        }
    }

    /// <summary>Bars that rise from the floor, across a way that leads on. Four cells wide.</summary>
    private static Solid Gate()
    {
        var solid = new Solid();
        for (var i = 0; i < 8; i++)
        {
            var x = -2.1f + i * 0.6f;
            solid.Box(new Vector3(x, 0, 0), new Vector3(0.17f, 2.7f, 0.17f), iron * 1.15f);
            solid.Column(new Vector3(x, 2.7f, 0), 0.55f, 0.15f, 0, 4, gold, MathF.PI / 4);
        }
        foreach (var height in new[] { 0.5f, 2.1f })
            solid.Box(new Vector3(0, height, 0), new Vector3(4.7f, 0.2f, 0.24f), iron);
        return solid;
    }

    private static Solid Chest()
    {
        var solid = new Solid();
        solid.Box(default, new Vector3(2.2f, 1, 1.4f), wood * 1.1f);
        solid.Box(new Vector3(0, 1, 0), new Vector3(1.9f, 0.02f, 1.1f), gold);
        foreach (var x in new[] { -0.85f, 0.85f })
            solid.Box(new Vector3(x, 0, 0), new Vector3(0.22f, 1.02f, 1.48f), gold * 0.9f);
        solid.Box(new Vector3(0, 0.6f, -0.72f), new Vector3(0.4f, 0.42f, 0.1f), gold);
        return solid;
    }

    /// <summary>Turns about its far edge.</summary>
    private static Solid Lid()
    {
        var solid = new Solid();
        solid.Box(new Vector3(0, 0, -0.7f), new Vector3(2.26f, 0.3f, 1.46f), wood * 1.2f);
        solid.Box(new Vector3(0, 0.3f, -0.7f), new Vector3(2.2f, 0.24f, 1), wood * 1.25f);
        foreach (var x in new[] { -0.85f, 0.85f })
            solid.Box(new Vector3(x, 0, -0.7f), new Vector3(0.22f, 0.58f, 1.5f), gold * 0.95f);
        return solid;
    }

    private static Solid Crown()
    {
        var solid = new Solid();
        const int Sides = 8;
        for (var i = 0; i < Sides; i++)
        {
            Vector3 At(float part, float radius, float height)
            {
                var (s, c) = MathF.SinCos(part * MathF.Tau / Sides);
                return new Vector3(c * radius, height, s * radius);
            }
            foreach (var (radius, isOut) in new[] { (0.56f, true), (0.5f, false) })
            {
                Vector3 a = At(i, radius, 0), b = At(i, radius * 1.08f, 0.36f), c = At(i + 1, radius * 1.08f, 0.36f), d = At(i + 1, radius, 0), tip = At(i + 0.5f, radius * 1.2f, 0.82f);
                if (isOut)
                {
                    solid.Quad(a, b, c, d, gold * 1.05f);
                    solid.Triangle(b, tip, c, gold * 1.1f);
                }
                else
                {
                    solid.Quad(d, c, b, a, gold * 0.8f);
                    solid.Triangle(c, tip, b, gold * 0.85f);
                }
            }
            solid.Blob(At(i + 0.5f, 0.59f, 0.2f), new Vector3(0.08f, 0.08f, 0.08f), i % 2 == 0 ? red : Rgb(0x4FA3C7), i, 0);
        }
        return solid;
    }

    /// <summary>Goes ahead with the torch, which one hand always holds up.</summary>
    private static Puppet Scout()
    {
        var figure = Make(new Look(0x4A7A8C, 0x5C4A38, 0x8A4A2A, 0x3B6474, HasHood: true), out var chest, out var right);
        right.Beam(new Vector3(0.24f, 0.66f, -0.16f), new Vector3(0.24f, 0.66f, 0.44f), 0.035f, wood, wood);
        right.Beam(new Vector3(0.24f, 0.66f, 0.4f), new Vector3(0.24f, 0.66f, 0.55f), 0.065f, Rgb(0xFFB04A), Rgb(0xFFD27A));
        // A rope over the shoulder.
        for (var i = 0; i < 8; i++)
        {
            Vector3 At(int part)
            {
                var (s, c) = MathF.SinCos(part * MathF.Tau / 8);
                return new Vector3(0.2f * c, 1.02f + 0.2f * c, 0.19f * s);
            }
            chest.Beam(At(i), At(i + 1), 0.035f, bone * 0.85f, bone);
        }
        figure.AddMovement("Rest", 2.6f, true, time => Lift(Breathe(time)));
        figure.AddMovement("Move", Jog, true, time => Lift(Run(time)));
        figure.AddMovement("Cheer", 3.2f, false, time => Lift(Cheer(time * 3)));
        return figure;
    }

    private static Puppet Porter()
    {
        var figure = Make(new Look(0xA8763E, 0x5E4A3C, 0x6B4630, 0), out var chest, out _);
        chest.Box(new Vector3(0, 0.86f, -0.32f), new Vector3(0.42f, 0.46f, 0.26f), wood * 0.95f);
        chest.Box(new Vector3(0, 1.3f, -0.32f), new Vector3(0.46f, 0.09f, 0.3f), wood * 1.2f);
        chest.Beam(new Vector3(-0.3f, 1.46f, -0.32f), new Vector3(0.3f, 1.46f, -0.32f), 0.08f, red, bone);
        var head = figure.AddJoint("Beard", "Head", new Vector3(0, 1.24f, 0));
        head.Blob(new Vector3(0, 1.31f, 0.13f), new Vector3(0.15f, 0.15f, 0.09f), Rgb(0x8A4A2A), 5, 0.08f);
        figure.AddMovement("Rest", 2.6f, true, Breathe);
        figure.AddMovement("Move", Jog, true, Run);
        figure.AddMovement("Cheer", 3.2f, false, time => Cheer(time * 3));
        return figure;
    }

    private static Puppet Guard()
    {
        var figure = Make(new Look(0x9A4038, 0x4A4F63, 0x6B4630, 0), out var chest, out var right);
        var steel = Rgb(0xB9C4D0);
        Barrel(chest, new Vector3(0, 0.9f, 0), 0.33f, 0.215f, 0.185f, 8, steel);
        foreach (var side in new[] { -1f, 1f })
            chest.Blob(new Vector3(side * 0.235f, 1.2f, 0), new Vector3(0.12f, 0.1f, 0.13f), steel, 3, 0.02f);
        var head = figure.AddJoint("Helmet", "Head", new Vector3(0, 1.24f, 0));
        Barrel(head, new Vector3(0, 1.5f, -0.02f), 0.05f, 0.28f, 0.26f, 9, steel * 0.9f);
        head.Blob(new Vector3(0, 1.54f, -0.02f), new Vector3(0.225f, 0.19f, 0.215f), steel, 3, 0);
        right.Box(new Vector3(0.24f, 0.64f, 0.08f), new Vector3(0.24f, 0.05f, 0.05f), gold);
        right.Box(new Vector3(0.24f, 0.64f, 0.5f), new Vector3(0.03f, 0.08f, 0.82f), steel);
        var shield = figure.AddJoint("Shield", "HandL", new Vector3(-0.24f, 0.7f, 0));
        foreach (var (radius, x, color) in new[] { (0.36f, -0.3f, gold), (0.31f, -0.33f, red), (0.11f, -0.37f, gold) })
            shield.Beam(new Vector3(x + 0.03f, 0.78f, 0), new Vector3(x, 0.78f, 0), radius, color, color);
        return figure;
    }

    private static Puppet Healer()
    {
        var figure = Make(new Look(0xE6DCC6, 0x5E4A3C, 0xD9A066, 0, HasSkirt: true), out var chest, out var right);
        Barrel(chest, new Vector3(0, 1.1f, 0), 0.1f, 0.21f, 0.16f, 8, Rgb(0x5A9A8C));
        right.Beam(new Vector3(0.24f, 0.64f, -0.65f), new Vector3(0.24f, 0.64f, 0.95f), 0.028f, wood, wood);
        right.Blob(new Vector3(0.24f, 0.64f, 1.05f), new Vector3(0.1f, 0.1f, 0.12f), Rgb(0x9FF0DC), 5, 0.05f);
        return figure;
    }

    /// <summary>Seconds for two steps.</summary>
    private const float Jog = 0.72f;

    private static Puppet.Pose Breathe(float time)
    {
        var (breath, sway) = (MathF.Sin(time * MathF.Tau * 2), MathF.Sin(time * MathF.Tau));
        var pose = new Puppet.Pose { Shift = new Vector3(0, -0.02f + 0.008f * breath, 0) };
        pose["Hips"] = new Vector3(1, -6, 0);
        pose["Chest"] = new Vector3(2 + 1.5f * breath, -2 + 3 * sway, 0);
        pose["Head"] = new Vector3(-3 - breath, 8 + 16 * sway, 0);
        pose["ArmR"] = new Vector3(-8 + 2 * breath, 0, 8);
        pose["HandR"] = new Vector3(-22, 0, 0);
        pose["ArmL"] = new Vector3(-6 + 2 * breath, 0, -8);
        pose["HandL"] = new Vector3(-20, 0, 0);
        pose["LegL"] = new Vector3(-8, 0, -4);
        pose["FootL"] = new Vector3(8, 0, 0);
        pose["LegR"] = new Vector3(4, 0, 5);
        pose["FootR"] = new Vector3(6, 0, 0);
        return pose;
    }

    private static Puppet.Pose Run(float time)
    {
        var (sin, cos) = MathF.SinCos(time * MathF.Tau);
        var pose = new Puppet.Pose { Shift = new Vector3(0, -0.045f + 0.05f * MathF.Cos(time * MathF.Tau * 2), 0) };
        pose["Hips"] = new Vector3(7, 8 * sin, 0);
        pose["Chest"] = new Vector3(6, -14 * sin, 2 * cos);
        pose["Head"] = new Vector3(-9, 6 * sin, 0);
        foreach (var (mark, side) in new[] { ("L", 1f), ("R", -1f) })
        {
            pose["Leg" + mark] = new Vector3(-40 * sin * side - 8, 0, 0);
            pose["Foot" + mark] = new Vector3(12 + 66 * MathF.Max(0, cos * side), 0, 0);
            pose["Arm" + mark] = new Vector3(28 * sin * side, 0, -9 * side);
            pose["Hand" + mark] = new Vector3(-56, 0, 0);
        }
        return pose;
    }

    private static Puppet.Pose Cheer(float time)
    {
        var hop = MathF.Abs(MathF.Sin(time * MathF.Tau));
        var pose = new Puppet.Pose { Shift = new Vector3(0, 0.15f * hop - 0.03f, 0) };
        pose["Chest"] = new Vector3(-8 * hop, 0, 0);
        pose["Head"] = new Vector3(-12, 0, 0);
        pose["ArmR"] = new Vector3(-140 - 16 * hop, 0, 10);
        pose["HandR"] = new Vector3(-12 + 24 * hop, 0, 0);
        pose["ArmL"] = new Vector3(-110 * hop, 0, -14);
        pose["HandL"] = new Vector3(-40, 0, 0);
        pose["LegL"] = pose["LegR"] = new Vector3(-12 * (1 - hop), 0, 0);
        pose["FootL"] = pose["FootR"] = new Vector3(22 * (1 - hop), 0, 0);
        return pose;
    }

    private static Puppet.Pose Lift(Puppet.Pose pose)
    {
        pose["ArmR"] = new Vector3(-62, 0, 16) + pose["Chest"] * -0.5f;
        pose["HandR"] = new Vector3(-34, 0, 0);
        return pose;
    }

    private static Puppet Rat()
    {
        var figure = new Puppet();
        var fur = Rgb(0x7A6A66);
        var body = figure.AddJoint("Hips", null, new Vector3(0, 0.2f, 0));
        body.Blob(new Vector3(0, 0.22f, -0.08f), new Vector3(0.17f, 0.17f, 0.3f), fur, 3, 0.05f);
        var chest = figure.AddJoint("Chest", "Hips", new Vector3(0, 0.22f, 0.15f));
        chest.Blob(new Vector3(0, 0.24f, 0.28f), new Vector3(0.12f, 0.12f, 0.18f), fur * 1.1f, 4, 0.03f);
        chest.Blob(new Vector3(0, 0.22f, 0.46f), new Vector3(0.035f, 0.035f, 0.035f), Rgb(0xE2A0A0), 1, 0);
        foreach (var side in new[] { -1f, 1f })
        {
            chest.Blob(new Vector3(side * 0.09f, 0.36f, 0.22f), new Vector3(0.06f, 0.07f, 0.03f), Rgb(0xC99A98), 2, 0);
            chest.Box(new Vector3(side * 0.07f, 0.27f, 0.39f), new Vector3(0.03f, 0.03f, 0.03f), Rgb(0x1E1A1A));
        }
        var tail = figure.AddJoint("Tail", "Hips", new Vector3(0, 0.2f, -0.34f));
        tail.Beam(new Vector3(0, 0.2f, -0.34f), new Vector3(0, 0.1f, -0.85f), 0.025f, Rgb(0xC99A98), Rgb(0xC99A98));
        var feet = new List<string>();
        foreach (var (name, x, z) in new[] { ("FL", -0.11f, 0.16f), ("FR", 0.11f, 0.16f), ("BL", -0.12f, -0.2f), ("BR", 0.12f, -0.2f) })
        {
            figure.AddJoint(name, "Hips", new Vector3(x, 0.14f, z)).Box(new Vector3(x, 0, z + 0.03f), new Vector3(0.06f, 0.15f, 0.1f), Rgb(0xC99A98));
            feet.Add(name);
        }
        figure.AddMovement("Rest", 1.4f, true, time =>
        {
            var pose = new Puppet.Pose();
            pose["Chest"] = new Vector3(-10 + 5 * MathF.Sin(time * MathF.Tau * 3), 14 * MathF.Sin(time * MathF.Tau), 0);
            pose["Tail"] = new Vector3(0, 18 * MathF.Sin(time * MathF.Tau), 0);
            return pose;
        });
        figure.AddMovement("Move", 0.3f, true, time =>
        {
            var (sin, cos) = MathF.SinCos(time * MathF.Tau);
            var pose = new Puppet.Pose { Shift = new Vector3(0, 0.03f * MathF.Abs(cos), 0) };
            pose["Hips"] = new Vector3(6 * sin, 0, 0);
            pose["Tail"] = new Vector3(-10, 26 * sin, 0);
            for (var i = 0; i < feet.Count; i++)
                pose[feet[i]] = new Vector3(i is 0 or 3 ? 46 * sin : -46 * sin, 0, 0);
            return pose;
        });
        return figure;
    }
}
