using System;
using System.IO;
using System.Numerics;
using static Brimhold.Art.Paint;
using static Brimhold.Art.TownArt;

namespace Brimhold.Art;

/// <summary>What troops carry over the land, and what they leave behind.</summary>
internal static class MarchArt
{
    private static readonly Vector3 gold = Rgb(0xF0C35C), wood = Rgb(0x6B4630);

    public static void Write(string folder)
    {
        Banner(Rgb(0x3F6CA8), Rgb(0x35598C)).Save(Path.Combine(folder, "GuardBanner.glb"));
        Banner(Rgb(0xB8423A), Rgb(0x8F332E)).Save(Path.Combine(folder, "BanditBanner.glb"));
        ColdCamp().Save(Path.Combine(folder, "ColdCamp.glb"));
    }

    /// <summary>A cloth with two tails that hangs from a crossbar, to be known from a hill away.</summary>
    private static Solid Banner(Vector3 cloth, Vector3 fold)
    {
        var solid = new Solid();
        solid.Column(Vector3.Zero, 4.3f, 0.055f, 0.045f, 5, wood);
        solid.Blob(new Vector3(0, 4.4f, 0), new Vector3(0.13f, 0.17f, 0.13f), gold, 2, 0);
        solid.Box(new Vector3(0, 4.02f, 0.02f), new Vector3(1.5f, 0.08f, 0.08f), wood);
        foreach (var side in new[] { -1f, 1f })
        {
            Vector3 top = new(0, 4.02f, 0.07f), corner = new(side * 0.68f, 4.02f, 0.07f), tail = new(side * 0.62f, 2.1f, 0.2f), notch = new(0, 2.55f, 0.02f);
            Cloth(solid, top, corner, tail, notch, side < 0 ? cloth : fold);
            Vector3 lower = new(0, -0.22f, 0), front = new(0, 0, 0.015f);
            Cloth(solid, top + front, corner + front, corner + front + lower, top + front + lower, gold);
        }
        return solid;
    }

    /// <summary>Seen from both sides.</summary>
    private static void Cloth(Solid solid, Vector3 a, Vector3 b, Vector3 c, Vector3 d, Vector3 color)
    {
        solid.Quad(a, b, c, d, color);
        solid.Quad(d, c, b, a, color * 0.94f);
    }

    /// <summary>Where the tents of <see cref="WildsArt"/>'s camp have stood: a hearth gone cold, burnt patches, and what is left of the fence.</summary>
    private static Solid ColdCamp()
    {
        var solid = new Solid();
        Vector3 ash = Rgb(0xB4ADA3), soot = Rgb(0x4A423D), earth = Rgb(0xA98F66);
        solid.Column(new Vector3(0, -0.1f, 0), 0.16f, 2.9f, 2.6f, 9, earth);
        foreach (var (x, z, size) in new[] { (-1.5f, 0.9f, 0.95f), (1.5f, 1, 0.85f), (1.2f, -1.3f, 0.7f) })
        {
            solid.Column(new Vector3(x, 0, z), 0.12f, size, size * 0.85f, 7, soot * 1.5f, x);
            solid.Column(new Vector3(x, 0.1f, z), 0.1f, size * 0.6f, size * 0.3f, 6, ash, z);
        }
        var hearth = new Vector3(-0.3f, 0.05f, -0.7f);
        solid.Column(hearth, 0.32f, 0.8f, 0.25f, 7, ash * 1.08f);
        for (var i = 0; i < 9; i++)
        {
            var (s, c) = MathF.SinCos(i * MathF.Tau / 9);
            solid.Column(hearth + new Vector3(c, 0, s) * 0.98f, 0.22f + 0.04f * (i % 3), 0.25f, 0.13f, 5, DarkStone, i);
        }
        foreach (var turn in new[] { 0.4f, 1.5f, 2.6f })
            solid.Box(hearth + Vector3.UnitY * (0.16f + turn * 0.05f), new Vector3(1.5f, 0.17f, 0.17f), soot, turn);
        for (var i = 0; i < 16; i++)
        {
            if (i is 1 or 4 or 5 or 9 or 11 or 12 or 14)
                continue;
            var (s, c) = MathF.SinCos(i * MathF.Tau / 16);
            solid.Column(new Vector3(c, 0, s) * 2.95f, 0.35f + 0.16f * (i % 3), 0.22f, 0.14f, 4, i % 2 == 0 ? soot : DarkWood);
        }
        return solid;
    }
}
