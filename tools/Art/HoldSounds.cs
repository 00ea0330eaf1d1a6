using System;
using System.IO;
using static Brimhold.Art.Instruments;

namespace Brimhold.Art;

/// <summary>What the opening scene sounds like: its music, which follows the scene's cuts, many hooves, a fire that catches and an old gate.</summary>
internal static class HoldSounds
{
    private const int Rate = Encoder.Rate;
    private const float D2 = 73.42f;

    private static readonly (float Pitch, float Loud, float Time)[] bell = [(1, 1, 1), (2, 0.4f, 0.6f), (2.76f, 0.25f, 0.5f), (5.4f, 0.08f, 0.2f)];
    private static readonly (float Pitch, float Loud, float Time)[] stone = [(1, 1, 1), (2.4f, 0.5f, 0.6f), (4.3f, 0.2f, 0.4f)];

    /// <param name="figures">The folder for what other places hear, too.</param>
    public static void Write(string folder, string figures)
    {
        Save("DuskTheme", 62, 0.62f, Theme);
        Save("HoovesRoad", 2, 0.5f, s => Hooves(s, isStone: false), loop: true, figures);
        Save("HoovesBridge", 2, 0.5f, s => Hooves(s, isStone: true), loop: true);
        Save("BeaconCatches", 2.6f, 0.6f, s =>
        {
            Rush(s, 0, 1.6f, 0.02f, 0.16f, 1);
            Rush(s, 0.25f, 2, 0.1f, 0.02f, 0.8f);
        });
        Save("GateOpens", 3.4f, 0.5f, Gate);

        void Save(string name, float seconds, float peak, Action<float[]> play, bool loop = false, string? other = null)
        {
            var samples = new float[(int)(seconds * Rate)];
            play(samples);
            Sounds.Finish(samples, peak, loop);
            Encoder.Sound(Path.Combine(other ?? folder, name + ".ogg"), samples);
        }
    }

    /// <summary>Half tones above the lowest D.</summary>
    private static float Tone(int step) => D2 * MathF.Pow(2, step / 12f);

    private static void Theme(float[] into)
    {
        var random = new Random(6);
        var strings = new float[into.Length];
        void Lute(float time, int step, float loud, float length = 0.9f) => Tune.Pluck(strings, (int)(time * Rate), Tone(step), length, random, loud);
        void Chord(float time, float length, float loud, params ReadOnlySpan<int> steps)
        {
            foreach (var step in steps)
                Bow(into, time, length, Tone(step), loud);
        }

        // The evening: a lute alone above long notes.
        Chord(0, 5, 0.11f, 0, 12, 19);
        Chord(4.8f, 5, 0.11f, -4, 8, 15, 24);
        foreach (var (time, step) in new[] { (0.9f, 24), (1.5f, 31), (2.1f, 36), (2.7f, 39), (3.9f, 38), (4.5f, 34), (5.1f, 32), (5.7f, 36), (6.3f, 39), (7.5f, 41), (8.1f, 39), (8.7f, 36) })
            Lute(time, step, 0.95f);
        // The beacon: the heart beats faster until the fire is there.
        Chord(9.5f, 3, 0.08f, 0, 7, 12);
        for (var (time, gap) = (9.6f, 0.9f); time < 12; time += gap, gap = MathF.Max(0.3f, gap * 0.84f))
            Beat(into, time, 0.35f);
        Beat(into, 12.05f, 1);
        Chord(12, 5.2f, 0.13f, 0, 12, 19, 24, 27);
        Horn(into, 12.2f, 1.2f, Tone(24), 0.2f);
        Horn(into, 13.5f, 3, Tone(31), 0.24f);
        // The hills answer, each from farther away.
        Chord(17, 7.2f, 0.09f, -4, 8, 15, 20);
        foreach (var (time, step, loud) in new[] { (18.4f, 31, 0.17f), (19.3f, 36, 0.12f), (20.2f, 39, 0.09f), (21.1f, 43, 0.06f) })
        {
            Horn(into, time, 1.7f, Tone(step), loud);
            Sounds.Strike(into, time, bell, Tone(step + 12), 0.8f, 0.08f);
        }
        Ride(into, Lute, Chord);
        // Before the gate there is time for a few words.
        foreach (var (time, step) in new[] { (43.9f, 24), (44.4f, 31), (45.4f, 30), (46.9f, 29), (47.4f, 36), (48.4f, 34), (48.9f, 31), (49.4f, 29), (49.9f, 28) })
            Lute(time, step, 1);
        Chord(43.6f, 3, 0.09f, 0, 12, 19);
        Chord(46.6f, 4, 0.09f, -2, 10, 17);
        // It opens, and all is well: the same song in a major key.
        Chord(50.6f, 2.6f, 0.13f, 5, 17, 21, 24);
        Chord(53, 2.6f, 0.13f, 7, 19, 23, 26);
        Chord(55.4f, 6.4f, 0.15f, 0, 12, 16, 19, 24, 28);
        foreach (var (time, length, step) in new[] { (50.8f, 0.55f, 29), (51.4f, 0.55f, 33), (52, 1, 36), (53.1f, 0.55f, 38), (53.7f, 0.55f, 35), (54.3f, 1, 31), (55.5f, 1.1f, 36), (56.7f, 4, 40) })
            Horn(into, time, length, Tone(step), 0.2f);
        foreach (var (time, step) in new[] { (50.6f, 41), (53f, 43), (55.4f, 48), (56.6f, 52), (57.8f, 55), (59, 60) })
            Sounds.Strike(into, time, bell, Tone(step), 1.1f, 0.12f);
        Beat(into, 50.6f, 0.7f);
        Beat(into, 55.4f, 0.8f);

        var soft = 0f;
        for (var i = 0; i < into.Length; i++)
        {
            soft += (strings[i] - soft) * 0.34f;
            into[i] += soft * 0.42f;
        }
    }

    /// <summary>Twenty seconds at full gallop: long, short, short, and the horns above it.</summary>
    private static void Ride(float[] into, Action<float, int, float, float> lute, Chorus chord)
    {
        const float begin = 24, bar = 2;
        int[] roots = [0, -2, -4, -5, 0, -2, -4, 3, 5, 0];
        (float Beats, int Step)[] song = [(2, 24), (1, 27), (1, 29), (3, 31), (1, 29), (2, 27), (2, 24), (4, 26), (2, 24), (1, 27), (1, 29), (3, 34), (1, 31), (2, 32), (2, 36), (3, 39), (1, 38), (4, 36), (4, 36)];
        for (var number = 0; number < roots.Length - 1; number++)
        {
            var root = roots[number];
            var third = root is 0 or 5 ? 3 : 4;
            var time = begin + number * bar;
            var loud = 0.6f + 0.4f * MathF.Min(1, number / 4f);
            chord(time, bar + 0.25f, 0.08f * loud, root, root + 12, root + 12 + third, root + 19);
            for (var beat = 0; beat < 4; beat++)
            {
                foreach (var (part, step) in new[] { (0f, 12), (0.5f, 19), (0.75f, 12 + third) })
                    lute(time + (beat + part) * 0.5f, root + step + (beat % 2 == 0 ? 0 : 12), 0.55f * loud, 0.3f);
                Beat(into, time + beat * 0.5f, (beat % 2 == 0 ? 0.6f : 0.35f) * loud);
                Beat(into, time + beat * 0.5f + 0.375f, 0.2f * loud);
            }
        }
        var at = begin + bar;
        foreach (var (beats, step) in song)
        {
            if (at > begin + bar * (roots.Length - 1))
                break;
            Horn(into, at, beats * 0.5f, Tone(step), 0.2f);
            at += beats * 0.5f;
        }
    }

    private delegate void Chorus(float time, float length, float loud, params ReadOnlySpan<int> steps);

    /// <summary>Air or fire that rushes by.</summary>
    /// <param name="from">0 to 1: how much of the high parts is heard at first, and <paramref name="to"/> in the end.</param>
    private static void Rush(float[] into, float time, float length, float from, float to, float loud)
    {
        var random = new Random(17);
        float first = 0, second = 0;
        for (var n = 0; n < length * Rate && (int)(time * Rate) + n < into.Length; n++)
        {
            var part = n / (length * Rate);
            var bright = from + (to - from) * part;
            first += (random.NextSingle() * 2 - 1 - first) * bright;
            second += (first - second) * bright;
            into[(int)(time * Rate) + n] += second / MathF.Sqrt(bright) * loud * MathF.Sin(part * MathF.PI);
        }
    }

    /// <summary>Seven horses at full gallop, whose end runs into their beginning.</summary>
    private static void Hooves(float[] into, bool isStone)
    {
        var random = new Random(9);
        for (var horse = 0; horse < 7; horse++)
        {
            for (var leap = 0; leap < 4; leap++)
            {
                foreach (var leg in new[] { 0, 0.13f, 0.42f, 0.56f })
                {
                    var time = (leap + leg) * 0.5f + horse * 0.137f % 0.5f + random.NextSingle() * 0.012f;
                    var loud = (0.4f + 0.6f * random.NextSingle()) * (horse < 3 ? 1 : 0.5f);
                    Sounds.Strike(into, time, Drum, 72 + random.Next(30), 0.035f, loud);
                    if (isStone)
                        Sounds.Strike(into, time, stone, 620 + random.Next(420), 0.012f, loud * 0.5f);
                    else
                        Sounds.Strike(into, time, stone, 210 + random.Next(90), 0.01f, loud * 0.4f);
                }
            }
        }
    }

    private static void Gate(float[] into)
    {
        var random = new Random(3);
        Sounds.Strike(into, 0.02f, Drum, 88, 0.1f, 0.9f);
        Sounds.Strike(into, 0.1f, stone, 340, 0.04f, 0.4f);
        // The hinges stick and slip.
        for (var time = 0.35f; time < 2.9f; time += 0.011f + 0.01f * random.NextSingle() + 0.006f * MathF.Sin(time * 5))
            Sounds.Strike(into, time, stone, 240 + 90 * MathF.Sin(time * 2.2f) + random.Next(30), 0.008f, 0.16f * MathF.Sin((time - 0.3f) / 2.7f * MathF.PI));
        Sounds.Strike(into, 2.95f, Drum, 70, 0.12f, 0.8f);
    }
}
