using System;
using System.IO;

namespace Brimhold.Art;

/// <summary>The sample's sounds: a dance in two voices of the same length, and a fire that crackles.</summary>
internal static class Tune
{
    private const int Rate = Encoder.Rate;
    private const float Eighth = 0.215f;
    private const int Bar = 6;

    // Name and octave of each note with its length in eighths.
    private const string Melody = """
        D5 2 E5 1 F5 2 A5 1   G5 2 E5 1 C5 3        D5 2 F5 1 E5 2 D5 1   C5 2 A4 1 A4 3
        D5 2 E5 1 F5 2 A5 1   G5 1 A5 1 G5 1 E5 2 C5 1   D5 2 F5 1 E5 2 C5 1   D5 6
        A5 2 A5 1 C6 2 A5 1   G5 2 E5 1 G5 3        F5 2 F5 1 A5 2 F5 1   E5 2 C5 1 E5 3
        D5 2 E5 1 F5 2 G5 1   A5 2 G5 1 F5 2 E5 1   D5 2 F5 1 E5 2 C5 1   D5 6
        """;

    // One root for each bar.
    private const string Roots = "D3 C3 D3 A2 D3 C3 A2 D3 F3 C3 D3 A2 D3 F3 A2 D3";

    public static void Write(string folder)
    {
        var bars = Roots.Split(' ').Length;
        var length = (int)(bars * Bar * Eighth * Rate);
        Encoder.Sound(Path.Combine(folder, "DanceLute.ogg"), Play(length, Pluck, 0.5f, plucked: true));
        Encoder.Sound(Path.Combine(folder, "DancePipe.ogg"), Play(length, Blow, 0.34f, plucked: false));
    }

    /// <summary>Noise of a slow roar, with cracks; its end runs into its beginning.</summary>
    public static void WriteFire(string folder)
    {
        var random = new Random(9);
        var samples = new float[Rate * 7];
        float low = 0, lower = 0;
        for (var i = -Rate; i < samples.Length; i++)
        {
            low += ((random.NextSingle() * 2 - 1) - low) * 0.03f;
            lower += (low - lower) * 0.05f;
            if (i >= 0)
                samples[i] = lower * (1.1f + 0.4f * MathF.Sin(i * MathF.Tau * 3 / samples.Length));
        }
        Crackle(samples, random, 46, 1);
        Sounds.Finish(samples, 0.47f, loop: true);
        Encoder.Sound(Path.Combine(folder, "FireCrackle.ogg"), samples);
    }

    /// <summary>So many cracks of burning wood, anywhere in a sound that repeats.</summary>
    internal static void Crackle(float[] into, Random random, int count, float loud)
    {
        for (var i = 0; i < count; i++)
        {
            var at = random.Next(into.Length);
            var strong = (0.08f + 0.3f * MathF.Pow(random.NextSingle(), 3)) * loud;
            var decay = 60 + random.Next(500);
            float sharp = 0;
            for (var n = 0; n < decay * 6; n++)
            {
                var noise = random.NextSingle() * 2 - 1;
                into[(at + n) % into.Length] += (noise - sharp) * strong * MathF.Exp(-n / (float)decay);
                sharp += (noise - sharp) * 0.4f;
            }
        }
    }

    private static float[] Play(int length, Action<float[], int, float, float, Random> voice, float volume, bool plucked)
    {
        var samples = new float[length];
        var random = new Random(2);
        var time = 0f;
        var words = Melody.Split((char[])[' ', '\n', '\r'], StringSplitOptions.RemoveEmptyEntries);
        for (var i = 0; i < words.Length; i += 2)
        {
            var eighths = int.Parse(words[i + 1]);
            voice(samples, (int)(time * Rate), Frequency(words[i]), eighths * Eighth, random);
            time += eighths * Eighth;
        }
        var roots = Roots.Split(' ');
        for (var bar = 0; bar < roots.Length; bar++)
        {
            var root = Frequency(roots[bar]);
            for (var half = 0; half < 2; half++)
            {
                var at = (int)((bar * Bar + half * 3) * Eighth * Rate);
                Pluck(samples, at, half == 0 ? root : root * 1.5f, 0.75f, random, 0.7f);
                if (plucked)
                    Pluck(samples, at + (int)(2 * Eighth * Rate), root * 2, 0.3f, random, 0.35f);
            }
        }
        for (var i = 0; i < length; i++)
            samples[i] = MathF.Tanh(samples[i] * volume * 1.4f) * 0.75f;
        return samples;
    }

    /// <param name="note">Its name and octave, such as "A4" or "F#5".</param>
    internal static float Frequency(string note)
    {
        var step = "C.D.EF.G.A.B".IndexOf(note[0]) + (note.Length - 2) + (note[^1] - '4') * 12 - 9;
        return 440 * MathF.Pow(2, step / 12f);
    }

    private static void Pluck(float[] into, int at, float frequency, float length, Random random) => Pluck(into, at, frequency, length, random, 1);

    /// <summary>A string: noise that runs round a loop and loses its edges.</summary>
    internal static void Pluck(float[] into, int at, float frequency, float length, Random random, float loud)
    {
        var loop = new float[(int)(Rate / frequency)];
        var last = 0f;
        for (var i = 0; i < loop.Length; i++)
            loop[i] = last = last * 0.35f + (random.NextSingle() * 2 - 1) * 0.65f;
        var ring = (int)((length + 0.9f) * Rate);
        for (var n = 0; n < ring; n++)
        {
            var place = n % loop.Length;
            into[(at + n) % into.Length] += loop[place] * loud * Math.Min(1, (ring - n) / 3000f);
            loop[place] = 0.9965f * (loop[place] * 0.5f + loop[(place + 1) % loop.Length] * 0.5f);
        }
    }

    /// <summary>A wooden pipe: few overtones, some breath, and a tone that begins to sway.</summary>
    internal static void Blow(float[] into, int at, float frequency, float length, Random random)
    {
        var count = (int)((length + 0.05f) * Rate);
        double phase = 0;
        var breath = 0f;
        for (var n = 0; n < count; n++)
        {
            var time = n / (float)Rate;
            var sway = 1 + 0.005f * MathF.Sin(time * MathF.Tau * 5.4f) * Math.Clamp((time - 0.18f) * 5, 0, 1);
            phase += frequency * sway / Rate;
            var p = (float)(phase % 1) * MathF.Tau;
            breath += (random.NextSingle() * 2 - 1 - breath) * 0.25f;
            var shape = Math.Min(1, time / 0.035f) * Math.Clamp((length + 0.04f - time) / 0.06f, 0, 1);
            into[(at + n) % into.Length] += shape * 0.62f * (MathF.Sin(p) + 0.28f * MathF.Sin(2 * p) + 0.1f * MathF.Sin(3 * p) + 0.05f * breath);
        }
    }
}
