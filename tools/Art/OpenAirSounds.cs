using System;
using System.IO;

namespace Brimhold.Art;

/// <summary>
/// What city and land sound like while nobody does anything there: leaves that move, and people or birds some way off. The leaves take another
/// time than the others, so that together they are never heard twice in the same way.
/// </summary>
internal static class OpenAirSounds
{
    private const int Rate = Encoder.Rate;

    public static void Write(string folder)
    {
        Save("MovedLeaves", 29, Leaves);
        Save("CityLife", 41, City);
        Save("LandLife", 47, Land);

        void Save(string name, int seconds, Action<float[], Random> play)
        {
            var samples = new float[seconds * Rate];
            play(samples, new Random(seconds));
            Sounds.Finish(samples, 0.4f, loop: true);
            Encoder.Sound(Path.Combine(folder, name + ".ogg"), samples);
        }
    }

    /// <summary>Soft noise that comes and goes; the stronger the air, the brighter.</summary>
    private static void Leaves(float[] into, Random random)
    {
        var air = new float[into.Length];
        for (var i = 0; i < air.Length; i++)
            air[i] = random.NextSingle() * 2 - 1;
        float first = 0, second = 0, deep = 0;
        // Twice, so that the end leads on to the beginning, where the air is stillest.
        for (var i = -air.Length; i < air.Length; i++)
        {
            var part = i * MathF.Tau / air.Length;
            var gust = 0.5f - 0.22f * MathF.Cos(part * 2) - 0.14f * MathF.Cos(part * 3) - 0.14f * MathF.Cos(part * 7);
            var bright = 0.06f + 0.05f * gust;
            first += (air[i < 0 ? i + air.Length : i] - first) * bright;
            second += (first - second) * bright;
            deep += (second - deep) * 0.03f;
            if (i >= 0)
                into[i] = (second - deep * 0.7f) * (0.55f + 0.45f * gust);
        }
    }

    private static void City(float[] into, Random random)
    {
        foreach (var voice in new[] { 108, 119, 131, 146, 196, 218 })
            Sounds.Talk(into, random, voice, 0.3f + random.NextSingle() * 0.1f);
        // They meet, and they part.
        for (var i = 0; i < into.Length; i++)
            into[i] *= 0.65f - 0.35f * MathF.Cos(i * MathF.Tau * 3 / into.Length);
        var apart = into.Length / (float)Rate / 8;
        for (var i = 0; i < 8; i++)
            Walk(into, (i + random.NextSingle() * 0.5f) * apart, random);
        // Somebody mends a fence.
        foreach (var time in new[] { 13.2f, 28.5f })
        {
            for (var knock = 0; knock < 4; knock++)
                Sounds.Strike(into, time + knock * 0.52f + random.NextSingle() * 0.04f, Sounds.Wood, 228 + random.Next(12), 0.03f, 0.14f);
        }
        Tune.Crackle(into, random, 130, 0.15f);
        for (var i = 0; i < 4; i++)
            Sing(into, 4 + i * 9.3f + random.NextSingle() * 3, 2700, 0.02f, song: i % 3);
        Instruments.Hall(into, 0.9f, 0.4f);
    }

    private static void Land(float[] into, Random random)
    {
        // They answer each other, each from its own place.
        for (var (time, bird) = (1.5f, 0); time < into.Length / (float)Rate - 4; time += 2.4f + random.NextSingle() * 3.4f, bird++)
            Sing(into, time, new[] { 2050, 2640, 1720 }[bird % 3], new[] { 0.1f, 0.06f, 0.08f }[bird % 3], song: bird % 5);
        // Sheep graze behind the hill.
        for (var i = 0; i < 34; i++)
            Sounds.Strike(into, random.NextSingle() * into.Length / Rate, Sounds.Metal, new[] { 740, 880, 990 }[random.Next(3)], 0.09f, 0.012f + random.NextSingle() * 0.03f);
        Instruments.Hall(into, 2.2f, 0.8f);
    }

    /// <summary>Somebody comes by and goes on.</summary>
    private static void Walk(float[] into, float time, Random random)
    {
        const int steps = 11;
        var pace = 0.46f + random.NextSingle() * 0.12f;
        for (var step = 0; step < steps; step++)
        {
            var near = MathF.Sin((step + 0.5f) / steps * MathF.PI);
            CrowdSounds.Tread(into, time + step * pace + random.NextSingle() * 0.02f, 0.1f, 0.9f * near * near, random);
        }
    }

    /// <summary>A bird whistles a few notes, the last of them longer.</summary>
    private static void Sing(float[] into, float time, float frequency, float loud, int song)
    {
        var random = new Random(song);
        var notes = 3 + random.Next(3);
        for (var note = 0; note < notes; note++)
        {
            var length = note == notes - 1 ? 0.26f : 0.1f + random.NextSingle() * 0.07f;
            var height = frequency * MathF.Pow(2, new[] { -3, 0, 2, 4 }[random.Next(4)] / 12f);
            var slide = height * (random.NextSingle() - 0.5f) * 0.14f;
            var phase = 0f;
            for (var n = 0; n < length * Rate; n++)
            {
                var part = n / (length * Rate);
                var shape = MathF.Sin(part * MathF.PI);
                phase = (phase + (height + slide * part) / Rate) % 1;
                into[((int)(time * Rate) + n) % into.Length] += MathF.Sin(phase * MathF.Tau) * shape * shape * loud;
            }
            time += length + 0.03f + random.NextSingle() * 0.05f;
        }
    }
}
