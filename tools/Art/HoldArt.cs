using System;
using System.Collections.Generic;
using System.IO;
using System.Numerics;
using static Brimhold.Art.Folk;
using static Brimhold.Art.Paint;

namespace Brimhold.Art;

/// <summary>The hold on its cliff in the lake, as the opening scene shows it: the road, the bridge, the beacon, and the land around.</summary>
internal static class HoldArt
{
    /// <summary>The height of road, bridge and gate, all of which lie on the z axis.</summary>
    private const float Deck = 11;

    /// <summary>Where the bridge begins on the land, and where the gate stands.</summary>
    private const float Shore = -27, Gate = 17;

    private static readonly Vector2 rock = new(0, 34);

    private static readonly Vector3 stone = Rgb(0xC3BAB6), darkStone = Rgb(0x9A92A0), roof = Rgb(0x4690D6), darkRoof = Rgb(0x3474B6), gold = Rgb(0xF0C35C), wood = Rgb(0x8A623F),
        darkWood = Rgb(0x5E4230), pane = Rgb(0x4A5478), iron = Rgb(0x4A4F63);

    public static void Write(string folder)
    {
        Land().Save(Path.Combine(folder, "HoldLand.glb"));
        Water().Save(Path.Combine(folder, "HoldWater.glb"));
        var hold = new Solid();
        Cliff(hold);
        Castle(hold);
        Beacon(hold);
        Bridge(hold);
        hold.Save(Path.Combine(folder, "Hold.glb"));
        Lights(KeepWindows()).Save(Path.Combine(folder, "HoldLightsHigh.glb"));
        Lights(WallWindows()).Save(Path.Combine(folder, "HoldLightsLow.glb"));
        Lights(Lanterns()).Save(Path.Combine(folder, "HoldLightsBridge.glb"));
        Door(1).Save(Path.Combine(folder, "HoldDoorLeft.glb"));
        Door(-1).Save(Path.Combine(folder, "HoldDoorRight.glb"));
        Fir().Save(Path.Combine(folder, "DuskFir.glb"));
        Firs(Path.Combine(folder, "HoldFirs.bytes"));
    }

    private static float Smooth(float value)
    {
        value = Math.Clamp(value, 0, 1);
        return value * value * (3 - 2 * value);
    }

    private static float Height(float x, float z)
    {
        var hills = (Noise(x * 0.05f + 7, z * 0.05f + 3) - 0.5f) * 9;
        // The near land reaches into the lake where the bridge begins, and draws back at both sides.
        var near = Smooth((Shore + 1 - 0.016f * x * x - z) / 13 + 0.12f * MathF.Sin(x * 0.35f));
        var inland = Math.Clamp((-z - 45) / 60, 0, 1) + MathF.Abs(x) / 90;
        var distance = Vector2.Distance(new Vector2(x, z), rock);
        var far = Smooth((distance - 60 - 14 * Noise(x * 0.03f, z * 0.03f + 50)) / 24) * Smooth((z + 40) / 40);
        var peaks = MathF.Pow(Math.Clamp((distance - 82) / 76, 0, 1), 1.4f) * (16 + 56 * Noise(x * 0.035f + 40, z * 0.035f + 70));
        var height = -5 + near * (16 + (hills + 3) * inland) + far * (8 + hills * 0.8f) + peaks * Smooth((z + 20) / 60);
        // Level where the road runs.
        var road = 1 - Smooth((MathF.Abs(x) - 3.5f) / 7);
        return z < Shore + 2 ? height + (Deck - 0.12f - height) * road * Smooth((Shore + 2 - z) / 4) : height;
    }

    private static Solid Land()
    {
        const int columns = 84, rows = 96;
        const float cell = 3.3f;
        var solid = new Solid();
        Vector3 At(int i, int j)
        {
            var x = (i - columns / 2) * cell;
            var z = j * cell - 112;
            // The road stays straight.
            var loose = MathF.Abs(x) < 7 && z < Shore + 6 ? 0 : cell * 0.5f;
            x += (Hash(i, j + 90) - 0.5f) * loose;
            z += (Hash(j + 700, i) - 0.5f) * loose;
            return new Vector3(x, Height(x, z), z);
        }
        for (var i = 0; i < columns; i++)
        {
            for (var j = 0; j < rows; j++)
            {
                Vector3 a = At(i, j), b = At(i, j + 1), c = At(i + 1, j + 1), d = At(i + 1, j);
                // What lies deep in the lake is never seen.
                if (MathF.Max(MathF.Max(a.Y, b.Y), MathF.Max(c.Y, d.Y)) < -0.5f)
                    continue;
                if ((i + j) % 2 == 0)
                {
                    solid.Triangle(a, b, c, Ground(a, b, c));
                    solid.Triangle(a, c, d, Ground(a, c, d));
                }
                else
                {
                    solid.Triangle(a, b, d, Ground(a, b, d));
                    solid.Triangle(b, c, d, Ground(b, c, d));
                }
            }
        }
        Road(solid);
        return solid;
    }

    private static Vector3 Ground(Vector3 a, Vector3 b, Vector3 c)
    {
        var middle = (a + b + c) / 3;
        var steep = Vector3.Normalize(Vector3.Cross(b - a, c - a)).Y;
        var patch = Noise(middle.X * 0.09f + 20, middle.Z * 0.09f + 5);
        var grain = 0.95f + 0.1f * Hash((int)(middle.X * 31), (int)(middle.Z * 31));
        var color = middle.Y switch
        {
            < 0.8f => Rgb(0xC9AE8C),
            < 24 => Vector3.Lerp(Rgb(0x7FA058), Rgb(0x5E8A50), patch),
            < 33 => Vector3.Lerp(Rgb(0x8C8290), Rgb(0x746C82), patch),
            _ => Rgb(0xF1EBF0),
        };
        if (steep < 0.74f && middle.Y < 33)
            color = Vector3.Lerp(Rgb(0x93889A), Rgb(0x776F88), patch);
        return color * grain;
    }

    /// <summary>Beaten earth with two tracks, and stones along its edges.</summary>
    private static void Road(Solid solid)
    {
        for (var i = 0; i < 46; i++)
        {
            float z = Shore + 3 - i * 1.9f, next = z - 1.9f;
            float Edge(int at, float side) => side * (2.5f + 0.35f * Hash(at, (int)side + 5));
            Vector3 At(float x, float at) => new(x, Deck + 0.03f, at);
            var earth = Rgb(0xC7A27A) * (0.94f + 0.1f * Hash(i, 3));
            var strips = new[] { -1.25f, -0.65f, 0.65f, 1.25f };
            float left = Edge(i, -1), leftNext = Edge(i + 1, -1);
            for (var strip = 0; strip <= 4; strip++)
            {
                float right = strip < 4 ? strips[strip] : Edge(i, 1), rightNext = strip < 4 ? strips[strip] : Edge(i + 1, 1);
                solid.Quad(At(leftNext, next), At(left, z), At(right, z), At(rightNext, next), strip is 1 or 3 ? earth * 0.88f : earth);
                (left, leftNext) = (right, rightNext);
            }
            foreach (var side in new[] { -1f, 1f })
            {
                if (Hash(i, (int)side + 60) > 0.6f)
                    solid.Blob(new Vector3(Edge(i, side) * 1.12f, Deck, z), new Vector3(0.4f, 0.3f, 0.35f) * (0.6f + Hash(i, 9)), darkStone, i, 0.2f);
            }
        }
    }

    private static Solid Water()
    {
        var solid = new Solid();
        const float reach = 140, tile = 14;
        for (var x = -reach; x < reach; x += tile)
        {
            for (var z = -70f; z < 170; z += tile)
            {
                Vector3 At(float px, float pz) => new(px, 0, pz);
                // The evening sky lies on the far water.
                var glow = Smooth((z + 50) / 150) * 0.9f;
                var color = Vector3.Lerp(Rgb(0x5A8094), Rgb(0xD0A48C), glow) * (0.97f + 0.06f * Hash((int)x, (int)z));
                solid.Quad(At(x, z), At(x, z + tile), At(x + tile, z + tile), At(x + tile, z), color);
            }
        }
        var random = new Random(4);
        for (var i = 0; i < 260; i++)
        {
            float x = (random.NextSingle() - 0.5f) * 200, z = random.NextSingle() * 190 - 60, length = 0.8f + 2.6f * random.NextSingle(), wide = 0.09f + 0.1f * random.NextSingle();
            var color = Vector3.Lerp(Rgb(0x8FA3D0), Rgb(0xFFD2A6), Smooth((z + 50) / 120));
            solid.Quad(new(x - length, 0.04f, z), new(x, 0.04f, z + wide), new(x + length, 0.04f, z), new(x, 0.04f, z - wide), color);
        }
        return solid;
    }

    /// <summary>A rock in facets, from the lake to a flat top.</summary>
    private static void Crag(Solid solid, Vector2 centre, float radius, float foot, float top, float spread, int sides, int seed)
    {
        var levels = Math.Max(2, (int)((top - foot) / 3.8f));
        Vector3 At(int side, int level)
        {
            side %= sides;
            var up = level / (float)levels;
            var loose = level == levels ? 0.05f : 0.16f;
            var turn = (side + (level % 2) * 0.5f + (Hash(side + seed, level) - 0.5f) * 0.5f * (level == levels ? 0.3f : 1)) * MathF.Tau / sides;
            var reach = radius * (1 + spread * MathF.Pow(1 - up, 1.4f)) * (1 + (Hash(side * 3 + seed, level * 7) - 0.5f) * loose * 2);
            var (sin, cos) = MathF.SinCos(turn);
            var height = foot + (top - foot) * up + (level is 0 || level == levels ? 0 : (Hash(side, level + seed) - 0.5f) * 2.2f);
            return new Vector3(centre.X + cos * reach, height, centre.Y + sin * reach);
        }
        for (var side = 0; side < sides; side++)
        {
            for (var level = 0; level < levels; level++)
            {
                Vector3 a = At(side, level), b = At(side, level + 1), c = At(side + 1, level + 1), d = At(side + 1, level);
                var outward = (a + c) / 2 - new Vector3(centre.X, (a.Y + c.Y) / 2, centre.Y);
                Vector3 Shade(int part) => Vector3.Lerp(Rgb(0x5C6580), Rgb(0x8C8E9E), Hash(side * 5 + part + seed, level * 11));
                void Face(Vector3 p, Vector3 q, Vector3 r, int part) => RidersArt.Facing(solid, outward, p, q, r, r, Shade(part));
                if (level % 2 == 0)
                {
                    Face(a, b, d, 0);
                    Face(b, c, d, 1);
                }
                else
                {
                    Face(a, b, c, 0);
                    Face(a, c, d, 1);
                }
            }
            RidersArt.Facing(solid, Vector3.UnitY, new Vector3(centre.X, top, centre.Y), At(side, levels), At(side + 1, levels), At(side + 1, levels), Rgb(0x7F9468));
        }
    }

    private static void Cliff(Solid solid)
    {
        Crag(solid, rock, 18.5f, -4, Deck, 0.28f, 20, 1);
        Crag(solid, rock + new Vector2(0.6f, 5.4f), 11, Deck - 1, 17, 0.1f, 13, 40);
        // A spur below the beacon, which would hang over the edge.
        Crag(solid, new Vector2(-12.5f, 22.5f), 3.3f, -4, Deck - 0.2f, 0.5f, 9, 130);
        // Smaller ones in the water.
        Crag(solid, new Vector2(-25, 22), 2.6f, -3, 3.4f, 0.7f, 7, 70);
        Crag(solid, new Vector2(23, 17), 3.2f, -3, 4.6f, 0.6f, 7, 90);
        Crag(solid, new Vector2(-17, 5), 1.5f, -3, 1.6f, 0.9f, 6, 110);
    }

    private static void Tower(Solid solid, Vector3 foot, float height, float radius, float roof, int sides = 9)
    {
        solid.Column(foot - Vector3.UnitY * 3, height + 3, radius * 1.08f, radius, sides, stone, covered: true);
        Barrel(solid, foot + Vector3.UnitY * height, radius * 0.32f, radius * 1.1f, radius * 1.24f, sides, darkStone);
        if (roof <= 0)
            return;
        var eaves = foot + Vector3.UnitY * (height + radius * 0.32f);
        for (var i = 0; i < sides; i++)
        {
            // Every second strip of tiles is darker.
            var (s0, c0) = MathF.SinCos(i * MathF.Tau / sides);
            var (s1, c1) = MathF.SinCos((i + 1) * MathF.Tau / sides);
            solid.Triangle(eaves + new Vector3(c0, -0.1f, s0) * (radius * 1.42f), eaves + Vector3.UnitY * roof, eaves + new Vector3(c1, -0.1f, s1) * (radius * 1.42f), i % 2 == 0 ? HoldArt.roof : Vector3.Lerp(HoldArt.roof, darkRoof, 0.45f));
        }
        Flag(solid, eaves + Vector3.UnitY * (roof - 0.2f), 0.6f + radius * 0.5f);
    }

    private static void Flag(Solid solid, Vector3 foot, float size)
    {
        solid.Column(foot, size * 1.7f, 0.05f, 0.04f, 4, gold);
        var top = foot + Vector3.UnitY * size * 1.65f;
        Vector3 tip = top + new Vector3(size * 1.5f, -size * 0.3f, size * 0.2f), low = top - Vector3.UnitY * size * 0.65f;
        solid.Triangle(top, tip, low, gold);
        solid.Triangle(top, low, tip, gold * 0.92f);
    }

    private static void Wall(Solid solid, Vector3 from, Vector3 to, float height, float thick)
    {
        var way = to - from;
        var turn = MathF.Atan2(way.Z, way.X);
        solid.Box((from + to) / 2 - Vector3.UnitY, new Vector3(way.Length(), height + 1, thick), stone * 0.97f, turn);
        var count = Math.Max(2, (int)(way.Length() / 1.5f));
        for (var i = 0; i < count; i++)
            solid.Box(Vector3.Lerp(from, to, (i + 0.5f) / count) + Vector3.UnitY * height, new Vector3(0.85f, 0.7f, thick + 0.25f), darkStone, turn);
    }

    /// <summary>The corners of the outer wall, from one side of the gate round to the other.</summary>
    private static Vector3[] Corners()
    {
        var corners = new Vector3[8];
        for (var i = 0; i < corners.Length; i++)
        {
            // The gap looks to the bridge.
            var turn = -MathF.PI / 2 + 0.22f + i * (MathF.Tau - 0.44f) / (corners.Length - 1);
            var (sin, cos) = MathF.SinCos(turn);
            corners[i] = new Vector3(rock.X + cos * 16.6f, Deck, rock.Y + sin * 16.6f);
        }
        return corners;
    }

    private static readonly (float X, float Z, float Height, float Radius, float Roof)[] keepTowers =
    [
        (0.6f, 37, 19, 3.1f, 9), (-5.2f, 34.5f, 11.5f, 2, 6.2f), (6, 34, 13.5f, 2.1f, 6.6f), (-4, 42.5f, 14.5f, 2, 6.4f), (7, 41.5f, 9.5f, 1.9f, 5.6f),
    ];

    private static void Castle(Solid solid)
    {
        var corners = Corners();
        for (var i = 0; i < corners.Length; i++)
        {
            if (i + 1 < corners.Length)
                Wall(solid, corners[i], corners[i + 1], 4.6f, 1.3f);
            if (i is > 0 and < 7)
                Tower(solid, corners[i], i % 2 == 0 ? 7.4f : 6.2f, 1.75f, i % 2 == 0 ? 4.6f : 4.2f);
        }
        // The gatehouse: two towers, an arch between them, a passage behind it.
        foreach (var side in new[] { -1f, 1f })
        {
            Tower(solid, new Vector3(side * 4, Deck, Gate + 0.6f), 8.2f, 1.9f, 5);
            solid.Box(new Vector3(side * 2.25f, Deck - 1, Gate + 1.4f), new Vector3(1, 5.2f, 3.2f), stone);
            for (var i = 0; i < 3; i++)
                solid.Box(new Vector3(side * (1.66f - i * 0.42f), Deck + 3.5f + i * 0.34f, Gate + 1.4f), new Vector3(0.5f, 1.2f, 3.1f), darkStone);
            // Long banners beside the gate.
            solid.Box(new Vector3(side * 4, Deck + 3.2f, Gate - 1.42f), new Vector3(1, 3.4f, 0.08f), Rgb(0x3F6CA8));
            solid.Box(new Vector3(side * 4, Deck + 4.4f, Gate - 1.48f), new Vector3(0.5f, 0.7f, 0.08f), gold);
            solid.Box(new Vector3(side * 4, Deck + 3.1f, Gate - 1.46f), new Vector3(1, 0.16f, 0.08f), gold);
        }
        solid.Box(new Vector3(0, Deck + 4.3f, Gate + 1.2f), new Vector3(4.6f, 1.9f, 3), stone);
        for (var i = -2; i <= 2; i++)
            solid.Box(new Vector3(i * 0.95f, Deck + 6.2f, Gate - 0.1f), new Vector3(0.55f, 0.6f, 0.4f), darkStone);
        solid.Box(new Vector3(0, Deck - 0.3f, Gate + 5), new Vector3(4.2f, 0.34f, 14), Rgb(0xB8A692));

        Courtyard(solid);
        foreach (var (x, z, height, radius, roof) in keepTowers)
            Tower(solid, new Vector3(x, 17, z), height, radius, roof, radius > 3 ? 10 : 8);
        for (var i = 1; i < keepTowers.Length; i++)
        {
            var next = keepTowers[i switch { 1 => 2, 2 => 4, 4 => 3, _ => 1 }];
            Wall(solid, new Vector3(keepTowers[i].X, 17, keepTowers[i].Z), new Vector3(next.X, 17, next.Z), 6.5f, 1.2f);
        }
    }

    /// <summary>As far as one sees it through the gate: a hall at its end, houses at its sides, pennants above.</summary>
    private static void Courtyard(Solid solid)
    {
        var plaster = Rgb(0xE2CDB0);
        solid.Box(new Vector3(0, Deck - 0.4f, Gate + 11.6f), new Vector3(7.4f, 4.4f, 4), plaster);
        solid.Roof(new Vector3(0, Deck + 4, Gate + 11.6f), new Vector3(5, 2.8f, 8.4f), roof, plaster, MathF.PI / 2);
        solid.Box(new Vector3(0, Deck, Gate + 9.58f), new Vector3(1.9f, 2.6f, 0.16f), darkWood);
        solid.Box(new Vector3(0, Deck - 0.2f, Gate + 9.2f), new Vector3(2.6f, 0.42f, 0.9f), darkStone);
        foreach (var side in new[] { -1f, 1f })
        {
            foreach (var x in new[] { 1.25f, 3.6f })
                solid.Box(new Vector3(side * x, Deck, Gate + 9.56f), new Vector3(0.22f, 4, 0.16f), darkWood);
            solid.Box(new Vector3(side * 2.4f, Deck + 3.7f, Gate + 9.56f), new Vector3(2.6f, 0.22f, 0.16f), darkWood);
            var roof = side < 0 ? Rgb(0x3F6CA8) : Rgb(0xC48A42);
            solid.Box(new Vector3(side * 5.2f, Deck - 0.4f, Gate + 6.4f), new Vector3(3.4f, 3.4f, 3.4f), plaster * 0.96f);
            solid.Roof(new Vector3(side * 5.2f, Deck + 3, Gate + 6.4f), new Vector3(4.2f, 1.9f, 4), roof, plaster * 0.96f, MathF.PI / 2);
            Market.Barrel(solid, new Vector3(side * 2.9f, Deck, Gate + 8.7f));
        }
        for (var row = 0; row < 2; row++)
        {
            Vector3 left = new(-3.6f, Deck + 4.5f - row * 0.3f, Gate + 5 + row * 2.6f), right = left with { X = 3.6f };
            for (var i = 0; i < 9; i++)
            {
                Vector3 On(float share) => Vector3.Lerp(left, right, share) - Vector3.UnitY * (0.9f * 4 * share * (1 - share));
                Vector3 a = On(i / 9f), b = On((i + 1) / 9f), tip = (a + b) / 2 - Vector3.UnitY * 0.62f;
                var color = ((i + row) % 3) switch { 0 => Rgb(0xC8463C), 1 => Rgb(0xF3EBD8), _ => gold };
                solid.Triangle(a, b, tip, color);
                solid.Triangle(b, a, tip, color);
            }
        }
    }

    /// <summary>A round tower with a bowl of wood on top, which stands free before the wall.</summary>
    private static void Beacon(Solid solid)
    {
        Vector3 foot = new(-12.5f, Deck, 22.5f);
        solid.Column(foot - Vector3.UnitY, 15.2f, 2.5f, 2.1f, 10, stone, covered: true);
        Barrel(solid, foot + Vector3.UnitY * 14.2f, 0.8f, 2.2f, 3, 12, darkStone);
        for (var i = 0; i < 12; i++)
        {
            var (sin, cos) = MathF.SinCos((i + 0.5f) * MathF.Tau / 12);
            solid.Box(foot + new Vector3(cos * 2.72f, 15, sin * 2.72f), new Vector3(0.75f, 0.6f, 0.35f), stone, (i + 0.5f) * MathF.Tau / 12 + MathF.PI / 2);
        }
        var top = foot + Vector3.UnitY * 15;
        Barrel(solid, top, 0.55f, 0.55f, 0.3f, 7, darkStone);
        Barrel(solid, top + Vector3.UnitY * 0.5f, 0.5f, 0.45f, 1.05f, 8, iron);
        for (var i = 0; i < 8; i++)
        {
            var (sin, cos) = MathF.SinCos(i * MathF.Tau / 8 + 0.2f);
            solid.Beam(top + new Vector3(cos * 0.85f, 0.9f, sin * 0.85f), top + new Vector3(-cos * 0.1f, 1.6f, -sin * 0.1f), 0.1f, wood, Rgb(0xE3C08E));
        }
    }

    private static void Bridge(Solid solid)
    {
        const float half = 2.7f, span = 11;
        for (var z = Shore; z < Gate - 1; z += span)
        {
            foreach (var side in new[] { -1f, 1f })
            {
                var outward = Vector3.UnitX * side;
                // The arch from pier to pier, and the wall above it.
                for (var i = 0; i < 8; i++)
                {
                    Vector3 Low(int at) => new(side * half, Deck - 7.4f + 6.2f * MathF.Sin(MathF.Acos(1 - at / 4f)), z + 1.2f + (span - 2.4f) * at / 8f);
                    Vector3 a = Low(i), b = Low(i + 1), up = Vector3.UnitY * (Deck - 0.1f);
                    RidersArt.Facing(solid, outward, a, a with { Y = up.Y }, b with { Y = up.Y }, b, stone * (0.93f + 0.05f * (i % 2)));
                    if (side > 0)
                        RidersArt.Facing(solid, new Vector3(0, -1, 0.001f), a, b, b with { X = -half }, a with { X = -half }, darkStone * 0.9f);
                }
                solid.Box(new Vector3(side * (half - 0.1f), Deck - 0.15f, z + span / 2), new Vector3(0.5f, 1.05f, span), darkStone);
                solid.Box(new Vector3(side * (half - 0.1f), Deck - 0.4f, z + span / 2), new Vector3(0.7f, 0.3f, span), stone);
                solid.Box(new Vector3(side * (half - 0.05f), Deck - 0.2f, z), new Vector3(0.75f, 1.5f, 0.75f), stone);
                solid.Column(new Vector3(side * (half - 0.05f), Deck + 1.3f, z), 1.3f, 0.07f, 0.05f, 5, iron);
                solid.Column(new Vector3(side * (half - 0.05f), Deck + 2.98f, z), 0.25f, 0.3f, 0, 4, iron, MathF.PI / 4);
            }
            for (var i = 0; i < 6; i++)
            {
                var from = z + i * span / 6;
                solid.Quad(new(-half, Deck, from), new(-half, Deck, from + span / 6), new(half, Deck, from + span / 6), new(half, Deck, from), Rgb(0xBFB2A8) * (0.92f + 0.1f * Hash((int)(from * 3), 2)));
            }
        }
        // The land draws back below the road, so the first arch needs a wall that reaches into it.
        solid.Box(new Vector3(0, -5, Shore - 3.5f), new Vector3(half * 2 + 0.1f, Deck + 4.9f, 9.5f), stone * 0.96f);
        for (var z = Shore + span; z < Gate - 1; z += span)
        {
            solid.Box(new Vector3(0, -5, z), new Vector3(half * 2 + 0.1f, Deck + 4.9f, 2.5f), stone * 0.96f);
            foreach (var side in new[] { -1f, 1f })
                solid.Column(new Vector3(side * half, -5, z), 9.5f, 1.7f, 0.3f, 6, darkStone);
        }
    }

    /// <summary>A pane with the way that it looks.</summary>
    private readonly record struct Window(Vector3 Foot, Vector3 Size, float Turn);

    private static IEnumerable<Window> KeepWindows()
    {
        foreach (var (x, z, height, radius, _) in keepTowers)
        {
            for (var (y, i) = (2.4f, 0); y < height - 1.4f; y += 3.1f, i++)
            {
                foreach (var turn in new[] { -1.25f, -0.45f, 0.4f, 1.2f })
                {
                    if ((i + (int)(turn * 3 + x + 20)) % 2 == 0)
                        yield return On(new Vector3(x, 17 + y, z), radius * (1.06f - 0.08f * y / height), turn, new Vector3(0.5f, 1.15f, 0.2f));
                }
            }
        }
    }

    private static Window On(Vector3 middle, float radius, float turn, Vector3 size) =>
        new(middle + new Vector3(MathF.Sin(turn) * radius, 0, -MathF.Cos(turn) * radius), size, turn);

    private static IEnumerable<Window> WallWindows()
    {
        foreach (var corner in Corners()[1..7])
        {
            var out0 = MathF.Atan2(corner.X - rock.X, -(corner.Z - rock.Y));
            foreach (var turn in new[] { out0 - 0.5f, out0 + 0.5f })
                yield return On(corner + Vector3.UnitY * 4.6f, 1.74f, turn, new Vector3(0.42f, 0.95f, 0.16f));
        }
        foreach (var side in new[] { -1f, 1f })
        {
            foreach (var turn in new[] { -0.85f, 0, 0.85f })
                yield return On(new Vector3(side * 4, Deck + 6.7f, Gate + 0.6f), 1.9f, turn, new Vector3(0.42f, 0.95f, 0.16f));
        }
        foreach (var turn in new[] { -1.2f, -0.1f, 1 })
        {
            yield return On(new Vector3(-12.5f, Deck + 4, 22.5f), 2.36f, turn, new Vector3(0.42f, 0.95f, 0.2f));
            yield return On(new Vector3(-12.5f, Deck + 10, 22.5f), 2.2f, turn, new Vector3(0.42f, 0.95f, 0.2f));
        }
        foreach (var side in new[] { -1f, 1f })
        {
            yield return new Window(new Vector3(side * 2.4f, Deck + 1.2f, Gate + 9.58f), new Vector3(1.1f, 1.4f, 0.12f), 0);
            yield return new Window(new Vector3(side * 0.9f, Deck + 4.7f, Gate + 9.58f), new Vector3(0.6f, 0.9f, 0.12f), 0);
            yield return new Window(new Vector3(side * 3.48f, Deck + 1.1f, Gate + 6.4f), new Vector3(0.12f, 1.1f, 1.2f), 0);
        }
    }

    private static IEnumerable<Window> Lanterns()
    {
        for (var z = Shore; z < Gate - 1; z += 11)
        {
            foreach (var side in new[] { -1f, 1f })
                yield return new Window(new Vector3(side * 2.65f, Deck + 2.55f, z), new Vector3(0.32f, 0.42f, 0.32f), 0);
        }
    }

    private static Solid Lights(IEnumerable<Window> windows)
    {
        var solid = new Solid();
        foreach (var (foot, size, turn) in windows)
            solid.Box(foot, size, pane, turn);
        return solid;
    }

    /// <summary>A wing of the gate, which turns about its edge.</summary>
    private static Solid Door(float side)
    {
        var solid = new Solid();
        for (var i = 0; i < 5; i++)
            solid.Box(new Vector3(side * (0.17f + i * 0.345f), 0, 0), new Vector3(0.325f, 4.45f - 0.1f * (4 - i), 0.2f), wood * (0.92f + 0.1f * (i % 2)));
        foreach (var y in new[] { 0.5f, 2.1f, 3.6f })
            solid.Box(new Vector3(side * 0.86f, y, 0), new Vector3(1.68f, 0.2f, 0.3f), iron);
        solid.Box(new Vector3(side * 1.5f, 1.5f, 0), new Vector3(0.12f, 0.4f, 0.44f), gold);
        return solid;
    }

    private static Solid Fir()
    {
        var solid = new Solid();
        solid.Column(Vector3.Zero, 0.4f, 0.1f, 0.08f, 4, darkWood, covered: true);
        solid.Column(new Vector3(0, 0.3f, 0), 1.05f, 0.6f, 0, 6, Rgb(0x3F6E52), covered: true);
        solid.Column(new Vector3(0, 0.9f, 0), 0.95f, 0.45f, 0, 6, Rgb(0x4A7E5A), 0.5f, covered: true);
        solid.Column(new Vector3(0, 1.45f, 0), 0.85f, 0.3f, 0, 5, Rgb(0x5A9064), 0.2f, covered: true);
        return solid;
    }

    private static void Firs(string path)
    {
        using var file = new BinaryWriter(File.Create(path));
        var random = new Random(12);
        void Plant(float x, float z, float size)
        {
            file.Write(x);
            file.Write(Height(x, z) - 0.15f);
            file.Write(z);
            file.Write(size);
        }
        // They leave room for the road, and beside it for whoever rides along with the troop and looks at it.
        for (var i = 0; i < 2400; i++)
        {
            var isNear = i < 700;
            float x = (random.NextSingle() - 0.5f) * (isNear ? 150 : 260), z = isNear ? Shore - 3 - random.NextSingle() * 80 : random.NextSingle() * 130 - 20;
            var height = Height(x, z);
            var slope = MathF.Abs(Height(x + 1, z) - height) + MathF.Abs(Height(x, z + 1) - height);
            if (height is < 1.4f or > 27 || slope > 1.3f || z < 0 && (x is > -11 and < 5.4f || z > -48 && MathF.Abs(x) < 13))
                continue;
            if (Noise(x * 0.07f + 60, z * 0.07f + 31) < random.NextSingle() * 0.5f + (isNear ? 0.2f : 0.32f))
                continue;
            Plant(x, z, 2 + 1.9f * random.NextSingle());
        }
    }
}
