using System;
using System.Collections.Generic;
using System.Numerics;
using static Brimhold.Art.Paint;

namespace Brimhold.Art;

/// <summary>What the towns of the land and those of the continent have in common.</summary>
/// <param name="depth">How far towers reach into the ground, where it isn't flat.</param>
/// <param name="light">The colour of windows; null where nobody comes near enough to see them.</param>
internal sealed class TownArt(int sides, float depth = 0, Vector3? light = null)
{
    public static readonly Vector3 Stone = Rgb(0xE3DCCB), DarkStone = Rgb(0xBDB5A5), Wood = Rgb(0x9A6D45), DarkWood = Rgb(0x6B4630), Gold = Rgb(0xF0C35C);
    public static readonly Vector3 Tiles = Rgb(0xC4553B), Slate = Rgb(0x3F6CA8), Thatch = Rgb(0xD7B36A), Plaster = Rgb(0xF1E6CE), Canvas = Rgb(0xE9DDC0);

    /// <summary>The side that faces the viewer has the gate.</summary>
    public static IEnumerable<(Vector3 From, Vector3 To, Vector3 Middle, float Turn, bool HasGate)> Walls(int corners, float radius)
    {
        for (var i = 0; i < corners; i++)
        {
            Vector3 from = Corner(i), to = Corner(i + 1);
            yield return (from, to, (from + to) / 2, MathF.Atan2(to.Z - from.Z, to.X - from.X), i == corners - 1);
        }

        Vector3 Corner(int number)
        {
            var (s, c) = MathF.SinCos((number + 0.5f) * MathF.Tau / corners - MathF.PI / 2);
            return new Vector3(c, 0, s) * radius;
        }
    }

    /// <summary>In a spiral between what stands in the middle and the walls. Sizes are from 0 to 1.</summary>
    public static IEnumerable<(Vector3 Foot, float Size, float Turn, Vector3 Roof)> Houses(int level, int count, float nearest, float furthest)
    {
        var random = new Random(40 + level);
        for (var i = 0; i < count; i++)
        {
            var (s, c) = MathF.SinCos(i * 2.39996f);
            var away = nearest + (furthest - nearest) * MathF.Sqrt((i + 0.5f) / count);
            yield return (new Vector3(c, 0, s) * away, random.NextSingle(), MathF.Round(random.NextSingle() * 3) * 0.7f,
                Vector3.Lerp(level >= 4 ? Rgb(0xB5583E) : Thatch, Tiles, random.NextSingle()));
        }
    }

    public void Tower(Solid solid, Vector3 foot, float height, float radius, Vector3 roof, bool flag = false)
    {
        solid.Column(foot - Vector3.UnitY * depth, height + depth, radius, radius * 0.88f, sides, Stone);
        solid.Column(foot + Vector3.UnitY * height, radius * 0.45f, radius * 1.15f, radius * 1.2f, sides, DarkStone);
        solid.Column(foot + Vector3.UnitY * (height + radius * 0.45f), radius * 2.1f, radius * 1.3f, 0, sides, roof);
        if (light is { } lit && height > 2.5f)
            solid.Box(foot + new Vector3(0, height * 0.68f, -radius * 0.92f), new Vector3(radius * 0.36f, radius * 0.6f, 0.12f), lit);
        if (!flag)
            return;
        var top = foot + Vector3.UnitY * (height + radius * 2.3f);
        solid.Column(top, radius * 1.9f, radius * 0.09f, radius * 0.07f, 4, DarkWood);
        Vector3 up = top + Vector3.UnitY * radius * 1.9f, low = up - Vector3.UnitY * radius, tip = up + new Vector3(radius * 1.9f, -radius * 0.5f, 0);
        solid.Triangle(up, tip, low, Gold);
        solid.Triangle(up, low, tip, Gold);
    }

    /// <summary>Stands on a hill, which the towns draw.</summary>
    public void Castle(Solid solid, float size, Vector3 roof, bool hasGoldenTower)
    {
        var hill = Vector3.UnitY * (1 + size * 1.6f);
        solid.Box(new Vector3(0, 0, 1) * size + hill, new Vector3(5.6f, 5, 4.4f) * size, Stone);
        solid.Roof(new Vector3(0, 5, 1) * size + hill, new Vector3(6.2f, 2.8f, 5.2f) * size, roof, Stone);
        for (var x = -1; light is { } lit && x <= 1; x++)
            solid.Box(new Vector3(x * 1.5f, 2.6f, -1.25f) * size + hill, new Vector3(0.5f, 1, 0.15f) * size, lit);
        foreach (var (x, z, height) in new[] { (-3.4f, 3f, 9.5f), (3.4f, 3.2f, 7.6f), (3.2f, -1.4f, 6.2f), (-3.2f, -1.4f, 6.2f) })
            Tower(solid, new Vector3(x, 0, z) * size + hill, height * size, 1.25f * size, roof, height > 9);
        if (hasGoldenTower)
            Tower(solid, new Vector3(0, 0, 2.6f) * size + hill, 12.5f * size, 1.5f * size, Gold, true);
    }
}
