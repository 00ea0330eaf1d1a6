using System;
using System.IO;

namespace Brimhold.Art;

/// <summary>The sample's small sounds, made of wood, strings and bells: touches, panels, coins, steps and blows; and an evening tune.</summary>
internal static class Sounds
{
    private const int Rate = Encoder.Rate;
    private const float D4 = 293.66f;

    // Overtones with their parts of the loudness and of the time that the lowest one rings.
    internal static readonly (float Pitch, float Loud, float Time)[] Wood = [(1, 1, 1), (2.57f, 0.45f, 0.6f), (4.9f, 0.16f, 0.35f)];
    internal static readonly (float Pitch, float Loud, float Time)[] Bell =
        [(0.5f, 0.35f, 1.2f), (1, 1, 1), (1.19f, 0.4f, 0.8f), (2, 0.5f, 0.6f), (2.74f, 0.18f, 0.4f), (4.1f, 0.07f, 0.25f)];
    internal static readonly (float Pitch, float Loud, float Time)[] Metal = [(1, 1, 1), (1.48f, 0.6f, 0.8f), (2.13f, 0.3f, 0.5f)];

    public static void Write(string folder)
    {
        for (var i = 0; i < 3; i++)
        {
            var pitch = 1 + (i - 1) * 0.06f;
            Save($"Touch{i + 1}", 0.16f, 0.4f, s => Strike(s, 0, Wood, 620 * pitch, 0.022f, 1));
            Save($"Coin{i + 1}", 0.6f, 0.34f, s =>
            {
                Strike(s, 0, Metal, 2350 * pitch, 0.07f, 0.7f);
                Strike(s, 0.07f + i * 0.012f, Metal, 2790 * pitch, 0.11f, 1);
            });
            Save($"StepGrass{i + 1}", 0.3f, 0.3f, s => Step(s, i, 0.07f, 0.55f));
            Save($"StepStone{i + 1}", 0.26f, 0.36f, s =>
            {
                Step(s, i + 9, 0.22f, 0.3f);
                Strike(s, 0.004f, Wood, 170 * pitch, 0.02f, 0.5f);
            });
            Save($"Blow{i + 1}", 0.5f, 0.6f, s =>
            {
                Strike(s, 0, Wood, 130 * pitch, 0.05f, 1);
                Strike(s, 0.006f, Wood, 410 * pitch, 0.03f, 0.45f);
                Strike(s, 0.012f, Metal, 1480 * pitch, 0.08f, 0.1f);
            });
        }
        Save("Choose", 0.3f, 0.4f, s =>
        {
            Strike(s, 0, Wood, 700, 0.025f, 0.8f);
            Strike(s, 0.07f, Wood, 935, 0.035f, 1);
        });
        Save("PanelOpens", 1.5f, 0.4f, s => Strings(s, 0, 7, 12));
        Save("PanelCloses", 1.4f, 0.34f, s => Strings(s, 12, 7));
        Save("SmallBell", 2.6f, 0.42f, s =>
        {
            Strike(s, 0, Bell, D4 * 2, 0.55f, 1);
            Strike(s, 0.16f, Bell, D4 * 3, 0.5f, 0.7f);
        });
        Save("Tick", 0.12f, 0.34f, s => Strike(s, 0, Wood, 1130, 0.009f, 1));
        Save("Hammer", 0.34f, 0.5f, s =>
        {
            Strike(s, 0, Wood, 240, 0.035f, 1);
            Strike(s, 0.002f, Wood, 690, 0.018f, 0.5f);
            Strike(s, 0.003f, Metal, 1720, 0.04f, 0.07f);
        });
        Save("Evening", Evening.Length, 0.5f, Evening.Play, loop: true);

        void Save(string name, float seconds, float peak, Action<float[]> play, bool loop = false)
        {
            var samples = new float[(int)(seconds * Rate)];
            play(samples);
            Finish(samples, peak, loop);
            Encoder.Sound(Path.Combine(folder, name + ".ogg"), samples);
        }
    }

    /// <summary>Many people who talk at once, some way off, with a knock or a coin now and then; its end runs into its beginning.</summary>
    public static void WriteBustle(string folder)
    {
        const int talkers = 16;
        var samples = new float[Rate * 15];
        var random = new Random(21);
        for (var i = 0; i < talkers; i++)
            Talk(samples, random, i % 3 == 0 ? 190 + i * 3 : 100 + i * 4, 0.4f + random.NextSingle() * 0.6f);
        for (var i = 0; i < 14; i++)
        {
            var at = random.NextSingle() * 15;
            if (i % 3 == 0)
                Strike(samples, at, Metal, 2200 + random.Next(700), 0.06f, 0.25f);
            else
                Strike(samples, at, Wood, 260 + random.Next(300), 0.03f, 0.9f);
        }
        Finish(samples, 0.5f, loop: true);
        Encoder.Sound(Path.Combine(folder, "MarketBustle.ogg"), samples);
    }

    /// <summary>What blades, bows and fires add to the blows.</summary>
    public static void WriteFight(string folder)
    {
        Save("FightBow", 0.5f, 0.4f, s =>
        {
            Strike(s, 0, Wood, 190, 0.05f, 1);
            Sweep(s, 0.01f, 0.22f, 0.5f, 0.12f, 0.7f);
        });
        Save("FightBlade", 0.5f, 0.4f, s =>
        {
            Sweep(s, 0, 0.2f, 0.1f, 0.6f, 1);
            Strike(s, 0.1f, Metal, 1900, 0.07f, 0.08f);
        });
        Save("FightRush", 1.5f, 0.55f, s =>
        {
            Sweep(s, 0, 0.7f, 0.3f, 0.03f, 1);
            Strike(s, 0, Wood, 62, 0.22f, 0.5f);
        });

        void Save(string name, float seconds, float peak, Action<float[]> play)
        {
            var samples = new float[(int)(seconds * Rate)];
            play(samples);
            Finish(samples, peak, false);
            Encoder.Sound(Path.Combine(folder, name + ".ogg"), samples);
        }
    }

    /// <summary>Air that something drives before it.</summary>
    /// <param name="from">0 to 1: how much of the high parts is heard at first, and <paramref name="to"/> in the end.</param>
    private static void Sweep(float[] into, float time, float length, float from, float to, float loud)
    {
        var random = new Random(17);
        var (at, count) = ((int)(time * Rate), (int)(length * 1.8f * Rate));
        float first = 0, second = 0;
        for (var n = 0; n < count && at + n < into.Length; n++)
        {
            var part = n / (float)count;
            var bright = from + (to - from) * part;
            first += (random.NextSingle() * 2 - 1 - first) * bright;
            second += (first - second) * bright;
            into[at + n] += second * loud * MathF.Min(1, part * 14) * MathF.Exp(-part * 4.5f);
        }
    }

    /// <summary>Something hard is struck and rings.</summary>
    /// <param name="ring">Seconds until it has a third of its loudness.</param>
    internal static void Strike(float[] into, float time, (float Pitch, float Loud, float Time)[] overtones, float frequency, float ring, float loud)
    {
        const float attack = 0.0015f;
        var at = (int)(time * Rate);
        foreach (var (pitch, part, lasting) in overtones)
        {
            var decay = ring * lasting;
            var turn = frequency * pitch * MathF.Tau / Rate;
            for (var n = 0; n < decay * 7 * Rate; n++)
            {
                var passed = n / (float)Rate;
                into[(at + n) % into.Length] += MathF.Sin(n * turn) * part * loud * MathF.Exp(-passed / decay) * Math.Min(1, passed / attack);
            }
        }
    }

    private static void Strings(float[] into, params int[] steps)
    {
        var random = new Random(5);
        for (var i = 0; i < steps.Length; i++)
            Tune.Pluck(into, (int)(i * 0.075f * Rate), D4 * MathF.Pow(2, steps[i] / 12f), 0.2f, random, 0.8f);
        Soften(into);
    }

    /// <summary>Takes the edge off plucked strings.</summary>
    private static void Soften(float[] samples)
    {
        var soft = 0f;
        // Twice, so that a tune that repeats has no seam.
        for (var i = -samples.Length; i < samples.Length; i++)
        {
            soft += (samples[i < 0 ? i + samples.Length : i] - soft) * 0.3f;
            if (i >= 0)
                samples[i] = soft;
        }
    }

    /// <summary>Heel and toe: two soft rushes.</summary>
    /// <param name="bright">0 to 1: how much of the high parts is left.</param>
    private static void Step(float[] into, int seed, float bright, float toe)
    {
        var random = new Random(seed);
        Rush(0, 0.03f, 1);
        Rush(0.07f + random.NextSingle() * 0.02f, 0.035f, toe);

        void Rush(float time, float length, float loud)
        {
            var at = (int)(time * Rate);
            float first = 0, second = 0;
            for (var n = 0; n < length * 5 * Rate && at + n < into.Length; n++)
            {
                var passed = n / (float)Rate;
                first += (random.NextSingle() * 2 - 1 - first) * bright;
                second += (first - second) * bright;
                into[at + n] += second * loud * Math.Min(1, passed / 0.006f) * MathF.Exp(-passed / length);
            }
        }
    }

    /// <summary>Syllables without words: a buzz that two hollows colour, as throat and mouth do.</summary>
    internal static void Talk(float[] into, Random random, float voice, float loud)
    {
        ReadOnlySpan<(float Throat, float Mouth)> vowels = [(300, 2100), (450, 1800), (700, 1150), (480, 850), (330, 750)];
        var time = random.NextSingle();
        var end = into.Length / (float)Rate + time;
        while (time < end)
        {
            var (throat, mouth) = vowels[random.Next(vowels.Length)];
            var length = 0.11f + random.NextSingle() * 0.14f;
            var pitch = voice * (0.9f + random.NextSingle() * 0.3f);
            var count = (int)(length * Rate);
            Resonance low = new(throat, 90), high = new(mouth, 140);
            var phase = 0f;
            for (var n = 0; n < count; n++)
            {
                var part = n / (float)count;
                phase = (phase + pitch * (1.05f - part * 0.15f) / Rate) % 1;
                var buzz = (1 - phase) * (1 - phase) - 0.333f;
                var shape = MathF.Sin(part * MathF.PI);
                into[((int)(time * Rate) + n) % into.Length] += (low.Pass(buzz) + high.Pass(buzz) * 0.35f) * loud * shape * shape * 0.1f;
            }
            time += length * 0.9f + (random.Next(7) == 0 ? 0.4f + random.NextSingle() * 1.6f : 0.02f);
        }
    }

    /// <summary>Sets the loudness, and lets both ends be silent: packing changes them a little, and a leap there is heard as a click.</summary>
    internal static void Finish(float[] samples, float peak, bool loop)
    {
        const float begin = Rate * 0.002f;
        var highest = 0f;
        foreach (var sample in samples)
            highest = Math.Max(highest, Math.Abs(sample));
        var end = loop ? begin : Rate * 0.04f;
        for (var i = 0; i < samples.Length; i++)
            samples[i] *= peak / highest * Math.Min(1, i / begin) * Math.Min(1, (samples.Length - 1 - i) / end);
    }

    /// <summary>Lets pass what is near one pitch.</summary>
    internal struct Resonance(float frequency, float width)
    {
        private readonly float keep = MathF.Exp(-MathF.PI * width / Rate);
        private readonly float turn = 2 * MathF.Cos(MathF.Tau * frequency / Rate);
        private float last, before;

        public float Pass(float value)
        {
            var now = (1 - keep) * value + keep * turn * last - keep * keep * before;
            (last, before) = (now, last);
            return now;
        }
    }

    /// <summary>A lute that wanders through quiet chords, and a bell that sings over it. It repeats without a seam.</summary>
    private static class Evening
    {
        private const float Eighth = 0.31f;
        private const int Bar = 8;

        // Half tones above D3, one chord for each bar: root, third, fifth.
        private static readonly int[][] chords =
        [
            [0, 4, 7], [-3, 0, 4], [-7, -3, 0], [-5, -1, 2], [0, 4, 7], [4, 7, 11], [-7, -3, 0], [-5, -1, 2],
            [-3, 0, 4], [-7, -3, 0], [0, 4, 7], [-5, -1, 2], [-7, -3, 0], [-5, -1, 2], [0, 4, 7], [0, 4, 7],
        ];

        // Which note of the chord, with 3 for each octave higher.
        private static readonly int[] wander = [0, 2, 3, 4, 5, 4, 3, 2];

        // Half tones above D4 and eighths.
        private static readonly (int Step, int Eighths)[] song =
        [
            (16, 4), (14, 2), (12, 2), (9, 6), (12, 2), (9, 4), (12, 4), (11, 4), (14, 4),
            (16, 4), (19, 4), (19, 2), (16, 2), (11, 4), (9, 4), (12, 2), (17, 2), (14, 8),
            (16, 4), (12, 4), (17, 4), (16, 2), (14, 2), (16, 4), (12, 4), (14, 6), (11, 2),
            (9, 4), (5, 4), (7, 4), (11, 4), (12, 12), (7, 2), (12, 2),
        ];

        public static float Length => chords.Length * Bar * Eighth;

        public static void Play(float[] into)
        {
            var random = new Random(3);
            for (var i = 0; i < chords.Length * Bar; i++)
            {
                var chord = chords[i / Bar];
                var note = wander[i % Bar];
                var step = chord[note % 3] + note / 3 * 12;
                var loud = i % Bar == 0 ? 0.75f : 0.42f + random.NextSingle() * 0.1f;
                Tune.Pluck(into, (int)((i * Eighth + random.NextSingle() * 0.012f) * Rate), D4 / 2 * MathF.Pow(2, step / 12f), 0.9f, random, loud);
            }
            var time = 0f;
            foreach (var (step, eighths) in song)
            {
                Strike(into, time, Bell, D4 * MathF.Pow(2, step / 12f), 0.5f, 0.16f);
                time += eighths * Eighth;
            }
            Soften(into);
        }
    }
}
