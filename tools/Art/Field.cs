using System;
using System.IO;
using System.Numerics;
using static Brimhold.Art.Paint;

namespace Brimhold.Art;

/// <summary>The muster field: a long meadow between wooded hills, trodden bare where the armies meet.</summary>
internal static class Field
{
    private const float Width = 19, Depth = 44;

    public static void Write(string folder)
    {
        Market.Meadow(56, 84, 2, 13, Height, Ground).Save(Path.Combine(folder, "FieldLand.glb"));
        Camp().Save(Path.Combine(folder, "FieldCamp.glb"));
        var random = new Random(23);
        Market.Scatter(random, Path.Combine(folder, "FieldOaks.bytes"), 170, 2.6f, IsWood, Height);
        Market.Scatter(random, Path.Combine(folder, "FieldConifers.bytes"), 380, 2.9f, IsWood, Height);
    }

    /// <summary>How far it is to the meadow.</summary>
    private static float Outside(float x, float z)
    {
        float right = MathF.Max(0, MathF.Abs(x) - Width), ahead = MathF.Max(0, MathF.Abs(z) - Depth);
        return MathF.Sqrt(right * right + ahead * ahead);
    }

    private static bool IsWood(float x, float z) => Outside(x, z) > 4;

    private static float Height(float x, float z)
    {
        var far = Outside(x, z);
        return far * far * 0.011f * (0.5f + Noise(x * 0.05f + 3, z * 0.05f + 8)) + MathF.Min(1, far) * (Noise(x * 0.15f, z * 0.15f) - 0.3f);
    }

    private static Vector3 Ground(Vector3 at)
    {
        var grain = 0.97f + 0.06f * Hash((int)(at.X * 31), (int)(at.Z * 31));
        var patch = Noise(at.X * 0.09f + 20, at.Z * 0.09f + 5);
        var grass = Vector3.Lerp(Rgb(0x93C25E), Rgb(0x76AD53), patch);
        // Bare earth where they meet, and two trodden ways that lead there.
        var bare = 1 - MathF.Abs(at.Z) / 7 - MathF.Max(0, MathF.Abs(at.X) - 13) / 4;
        var way = 0.95f - MathF.Abs(MathF.Abs(at.X) - 6.5f) / 3;
        var trodden = Math.Clamp(MathF.Max(bare, way) + 0.9f * (patch - 0.55f), 0, 1) * (Outside(at.X, at.Z) > 0 ? 0 : 1);
        return Vector3.Lerp(grass, Vector3.Lerp(Rgb(0xD3BE8E), Rgb(0xC2AA7A), patch), trodden > 0.3f ? 0.75f : 0) * grain;
    }

    /// <summary>Tents of an army, with its banner before them; each side has one.</summary>
    private static Solid Camp()
    {
        var solid = new Solid();
        var random = new Random(5);
        for (var i = 0; i < 7; i++)
        {
            var at = new Vector3((i - 3) * 4.6f + random.NextSingle() - 0.5f, 0, -random.NextSingle() * 1.5f);
            var size = 1.5f + 0.5f * random.NextSingle();
            var cloth = i % 2 == 0 ? Rgb(0xF2E7CF) : Rgb(0xE3D2B0);
            solid.Column(at, 1.1f * size, size, size * 0.86f, 8, cloth, i);
            solid.Column(at + new Vector3(0, 1.1f * size, 0), 0.95f * size, size * 1.06f, 0, 8, i % 2 == 0 ? Rgb(0xD9A441) : Rgb(0xC98A3D), i);
            solid.Column(at + new Vector3(0, 2 * size, 0), 0.7f, 0.04f, 0.03f, 4, Rgb(0x6B4630));
        }
        return solid;
    }
}
