using System;
using System.IO;

namespace Brimhold.Art;

/// <summary>What is heard under the ruin: wind in the stairs, drops that fall into old water, and a torch. It repeats without a seam.</summary>
internal static class CellarSounds
{
    private const int Rate = Encoder.Rate, Seconds = 26;

    public static void Write(string folder)
    {
        var samples = new float[Seconds * Rate];
        var random = new Random(8);
        for (var i = 0; i < 13; i++)
        {
            var time = i * 2 + random.NextSingle() * 1.6f;
            // Always into the same few puddles, each with its own tone.
            Drop(samples, time, 587 * MathF.Pow(2, new[] { 0, 3, 7, 10, 12 }[random.Next(5)] / 12f), 0.16f + random.NextSingle() * 0.16f);
        }
        Instruments.Hall(samples, 3, 0.9f);
        Wind(samples, random);
        Tune.Crackle(samples, random, 80, 0.4f);
        Sounds.Finish(samples, 0.5f, loop: true);
        Encoder.Sound(Path.Combine(folder, "CellarAir.ogg"), samples);
    }

    /// <summary>The hole that it makes closes, so its tone rises.</summary>
    private static void Drop(float[] into, float time, float frequency, float loud)
    {
        var phase = 0f;
        for (var n = 0; n < Rate / 4; n++)
        {
            var passed = n / (float)Rate;
            phase = (phase + frequency * (1 + 0.35f * MathF.Min(1, passed / 0.06f)) / Rate) % 1;
            into[((int)(time * Rate) + n) % into.Length] += MathF.Sin(phase * MathF.Tau) * loud * MathF.Min(1, passed / 0.002f) * MathF.Exp(-passed / 0.035f);
        }
    }

    /// <summary>It swells and falls, and finds two tones in the stairs.</summary>
    private static void Wind(float[] into, Random random)
    {
        var air = new float[into.Length];
        for (var i = 0; i < air.Length; i++)
            air[i] = random.NextSingle() * 2 - 1;
        Sounds.Resonance low = new(147, 60), high = new(294, 50);
        var soft = 0f;
        // Twice, so that the end leads on to the beginning.
        for (var i = -air.Length; i < air.Length; i++)
        {
            var now = air[i < 0 ? i + air.Length : i];
            soft += (now - soft) * 0.02f;
            var (deep, thin) = (low.Pass(now), high.Pass(now));
            if (i < 0)
                continue;
            var part = i * MathF.Tau / air.Length;
            var gust = 0.5f - 0.32f * MathF.Cos(part * 2) - 0.18f * MathF.Cos(part * 5);
            into[i] += (soft * 0.9f + deep * 0.16f + thin * 0.1f * gust) * (0.15f + gust) * 0.28f;
        }
    }
}
