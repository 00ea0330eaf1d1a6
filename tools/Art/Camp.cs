using System;
using System.IO;
using System.Numerics;
using static Brimhold.Art.Paint;

namespace Brimhold.Art;

/// <summary>
/// Places in the evening, lit by a fire. Its light is part of the colours: warm beside it, blue where it doesn't reach.
/// </summary>
internal static class Camp
{
    private const float Reach = 22;

    private static readonly Vector3 grass = Rgb(0x7FAE52), earth = Rgb(0xB08A5C), stone = Rgb(0xA9A296), bark = Rgb(0x8A6040), cut = Rgb(0xE0BE8A),
        needles = Rgb(0x4A8A52), canvas = Rgb(0xE3CFA6), warm = new(1.2f, 0.98f, 0.72f), night = new(0.2f, 0.27f, 0.44f);

    public static void Write(string folder)
    {
        Clearing().Save(Path.Combine(folder, "Clearing.glb"));
        Wisp().Save(Path.Combine(folder, "Wisp.glb"));
        Fox().Save(Path.Combine(folder, "Fox.glb"));
        Flask().Save(Path.Combine(folder, "Flask.glb"));
    }

    /// <summary>The colour of something at a place, as the fire in the middle shows it.</summary>
    private static Vector3 Lit(Vector3 color, Vector3 at)
    {
        var near = 1 / (1 + at.LengthSquared() / 14);
        return color * Vector3.Lerp(night, warm, near);
    }

    private static Solid Clearing()
    {
        var solid = new Solid();
        var random = new Random(5);
        Ground(solid, random);
        for (var i = 0; i < 9; i++)
        {
            var (s, c) = MathF.SinCos(i * MathF.Tau / 9);
            var at = new Vector3(c * 1.05f, 0.08f, s * 1.05f);
            solid.Blob(at, new Vector3(0.26f, 0.2f, 0.24f), Lit(stone, at), i + 3, 0.2f);
        }
        for (var i = 0; i < 5; i++)
            Log(solid, i * MathF.Tau / 5 + 0.3f);
        Bench(solid, new Vector3(-2.5f, 0, 0.9f), 1.1f);
        Bench(solid, new Vector3(2.4f, 0, 1.3f), -1.2f);
        Tent(solid, new Vector3(-2.9f, 0, 5.2f), 0.5f);
        Tent(solid, new Vector3(3.1f, 0, 5.8f), -0.45f);
        for (var i = 0; i < 130; i++)
        {
            var angle = random.NextSingle() * MathF.Tau;
            var distance = 7.2f + 13.5f * MathF.Sqrt(random.NextSingle());
            var at = new Vector3(MathF.Cos(angle) * distance, 0, MathF.Sin(angle) * distance);
            // The way in stays open.
            if (at.Z < -3 && MathF.Abs(at.X) < 3.4f - at.Z * 0.22f)
                continue;
            Tree(solid, at with { Y = Height(at.X, at.Z) }, 1.5f + random.NextSingle() * 1.5f, random.NextSingle());
        }
        return solid;
    }

    private static float Height(float x, float z) =>
        MathF.Max(0, MathF.Sqrt(x * x + z * z) - 6) * 0.1f + 0.22f * MathF.Sin(x * 0.7f + 1) * MathF.Sin(z * 0.6f) * MathF.Min(1, (x * x + z * z) / 30);

    private static void Ground(Solid solid, Random random)
    {
        const float step = 1.35f;
        var count = (int)(Reach * 2 / step);
        var places = new Vector3[count + 1, count + 1];
        for (var i = 0; i <= count; i++)
        {
            for (var j = 0; j <= count; j++)
            {
                var x = i * step - Reach + (random.NextSingle() - 0.5f) * 0.5f;
                var z = j * step - Reach + (random.NextSingle() - 0.5f) * 0.5f;
                places[i, j] = new Vector3(x, Height(x, z), z);
            }
        }
        for (var i = 0; i < count; i++)
        {
            for (var j = 0; j < count; j++)
            {
                Vector3 a = places[i, j], b = places[i, j + 1], c = places[i + 1, j + 1], d = places[i + 1, j];
                Triangle(a, b, c);
                Triangle(a, c, d);
            }
        }

        void Triangle(Vector3 a, Vector3 b, Vector3 c)
        {
            var middle = (a + b + c) / 3;
            var trodden = Math.Clamp(2.1f - middle.Length() * 0.62f, 0, 1);
            var color = Vector3.Lerp(grass, earth, trodden) * (0.93f + 0.14f * random.NextSingle());
            solid.Triangle(a, b, c, Lit(color, middle));
        }
    }

    /// <summary>Leans against the others over the fire.</summary>
    private static void Log(Solid solid, float turn)
    {
        var (s, c) = MathF.SinCos(turn);
        Vector3 foot = new(c * 0.62f, 0.02f, s * 0.62f), top = new(-c * 0.1f, 0.82f, -s * 0.1f);
        solid.Beam(foot, top, 0.1f, new Vector3(0.34f, 0.2f, 0.14f), new Vector3(1, 0.55f, 0.2f));
    }

    private static void Bench(Solid solid, Vector3 at, float turn)
    {
        var (s, c) = MathF.SinCos(turn);
        var half = new Vector3(s, 0, c) * 0.95f;
        var middle = at + new Vector3(0, 0.24f, 0);
        solid.Beam(middle - half, middle + half, 0.26f, Lit(bark, at * 0.7f), Lit(cut, at * 0.7f));
    }

    private static void Tent(Solid solid, Vector3 at, float turn)
    {
        at.Y = Height(at.X, at.Z) - 0.05f;
        var (s, c) = MathF.SinCos(turn);
        Vector3 At(float x, float y, float z) => at + new Vector3(x * c - z * s, y, x * s + z * c);
        Vector3 left = At(-1.25f, 0, -1.4f), right = At(1.25f, 0, -1.4f), backLeft = At(-1.25f, 0, 1.4f), backRight = At(1.25f, 0, 1.4f);
        Vector3 front = At(0, 1.95f, -1.5f), back = At(0, 1.85f, 1.4f);
        // The side towards the fire has its light.
        solid.Quad(left, backLeft, back, front, Lit(canvas, at * 0.62f) * 0.86f);
        solid.Quad(right, front, back, backRight, Lit(canvas, at * 0.62f));
        Vector3 gapLeft = At(-0.42f, 0, -1.42f), gapRight = At(0.42f, 0, -1.42f);
        solid.Triangle(left, front, gapLeft, Lit(canvas, at * 0.48f) * 1.06f);
        solid.Triangle(gapRight, front, right, Lit(canvas, at * 0.48f) * 1.06f);
        solid.Triangle(At(-0.5f, 0, -1.1f), At(0, 1.8f, -1.2f), At(0.5f, 0, -1.1f), Lit(Rgb(0x5A4632), at * 0.7f));
        solid.Beam(front - new Vector3(0, 0.05f, 0), front + new Vector3(0, 0.3f, 0), 0.05f, Lit(bark, at * 0.7f), Lit(bark, at * 0.7f));
    }

    private static void Tree(Solid solid, Vector3 at, float size, float turn)
    {
        solid.Column(at, 0.5f * size, 0.11f * size, 0.09f * size, 5, Lit(bark, at));
        var green = Lit(Vector3.Lerp(needles, Rgb(0x5E9C5C), turn), at);
        solid.Column(at + new Vector3(0, 0.35f * size, 0), 0.95f * size, 0.62f * size, 0.12f * size, 7, green * 0.9f, turn);
        solid.Column(at + new Vector3(0, 0.9f * size, 0), 0.85f * size, 0.48f * size, 0.08f * size, 7, green, turn + 0.4f);
        solid.Column(at + new Vector3(0, 1.4f * size, 0), 0.8f * size, 0.34f * size, 0, 7, green * 1.1f, turn + 0.8f);
    }

    /// <summary>A small bird of light, its wings up.</summary>
    private static Solid Wisp()
    {
        var solid = new Solid();
        Vector3 light = new(0.85f, 1, 1), blue = new(0.45f, 0.85f, 1);
        Vector3 beak = new(0, 0, 0.34f), tail = new(0, 0.05f, -0.5f), back = new(0, 0.1f, 0), belly = new(0, -0.09f, 0);
        foreach (var side in new[] { -1f, 1f })
        {
            Vector3 flank = new(0.1f * side, 0, 0), wing = new(0.62f * side, 0.3f, -0.16f);
            Both(beak, back, flank, light);
            Both(back, tail, flank, blue);
            Both(beak, flank, belly, blue);
            Both(belly, flank, tail, blue * 0.8f);
            Both(new Vector3(0.05f * side, 0.05f, 0.14f), wing, new Vector3(0.05f * side, 0.05f, -0.2f), light);
        }
        return solid;

        void Both(Vector3 a, Vector3 b, Vector3 c, Vector3 color)
        {
            solid.Triangle(a, b, c, color);
            solid.Triangle(a, c, b, color);
        }
    }

    /// <summary>Curled up asleep, its nose on its tail.</summary>
    private static Solid Fox()
    {
        Vector3 red = Rgb(0xE08A42), cream = Rgb(0xFFF0D8), dark = Rgb(0x6A3C28);
        var solid = new Solid();
        solid.Blob(new Vector3(0.02f, 0.24f, 0.08f), new Vector3(0.52f, 0.27f, 0.36f), red, 2, 0.02f);
        solid.Blob(new Vector3(0.36f, 0.22f, -0.06f), new Vector3(0.26f, 0.24f, 0.27f), red * 0.97f, 3, 0.02f);
        solid.Blob(new Vector3(-0.38f, 0.2f, -0.06f), new Vector3(0.2f, 0.2f, 0.22f), red, 4, 0.02f);
        // The tail lies in front, from the haunch to the nose.
        for (var i = 0; i < 7; i++)
        {
            var along = i / 6f;
            var at = new Vector3(0.5f - 0.78f * along, 0.1f, -0.2f - 0.24f * MathF.Sin(along * 2.6f));
            solid.Blob(at, new Vector3(0.14f, 0.075f + 0.03f * MathF.Sin(along * MathF.PI), 0.1f), Vector3.Lerp(red, cream, Math.Clamp(along * 4 - 2.9f, 0, 1)), i + 10, 0.02f);
        }
        solid.Blob(new Vector3(-0.4f, 0.23f, -0.3f), new Vector3(0.17f, 0.14f, 0.16f), red * 1.04f, 5, 0.01f);
        solid.Blob(new Vector3(-0.33f, 0.18f, -0.44f), new Vector3(0.085f, 0.065f, 0.12f), cream, 6, 0.01f);
        solid.Blob(new Vector3(-0.3f, 0.19f, -0.56f), new Vector3(0.026f, 0.024f, 0.024f), dark, 7, 0);
        foreach (var ear in new[] { new Vector3(-0.5f, 0.33f, -0.27f), new Vector3(-0.32f, 0.34f, -0.25f) })
            solid.Column(ear, 0.15f, 0.055f, 0, 6, dark * 1.3f);
        solid.Soften();
        return solid;
    }

    /// <summary>A round bottle, half full.</summary>
    private static Solid Flask()
    {
        Vector3 glass = Rgb(0xBFE6FF), drink = Rgb(0xFF5A7A), cork = Rgb(0xC89A62);
        var solid = new Solid();
        solid.Blob(new Vector3(0, 0.16f, 0), new Vector3(0.16f, 0.16f, 0.16f), glass, 1, 0);
        solid.Blob(new Vector3(0, 0.12f, 0), new Vector3(0.125f, 0.085f, 0.125f), drink, 2, 0);
        solid.Column(new Vector3(0, 0.29f, 0), 0.13f, 0.05f, 0.06f, 9, glass);
        solid.Column(new Vector3(0, 0.38f, 0), 0.08f, 0.045f, 0.05f, 7, cork);
        solid.Soften();
        return solid;
    }
}
