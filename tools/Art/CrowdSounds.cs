using System;
using System.IO;

namespace Brimhold.Art;

/// <summary>What fifteen hundred sound like together: their feet, their fight and their cheer.</summary>
internal static class CrowdSounds
{
    private const int Rate = Encoder.Rate;

    public static void Write(string folder)
    {
        Save("ManyFeet", 3.2f, 0.6f, March, loop: true);
        Save("ManyFight", 9, 0.55f, Fight, loop: true);
        Save("ManyCheer", 4.6f, 0.55f, Cheer, loop: false);

        void Save(string name, float seconds, float peak, Action<float[]> play, bool loop)
        {
            var samples = new float[(int)(seconds * Rate)];
            play(samples);
            Sounds.Finish(samples, peak, loop);
            Encoder.Sound(Path.Combine(folder, name + ".ogg"), samples);
        }
    }

    /// <summary>In step, but not to the moment. A foot comes down where it does in the soldiers' march, which takes 0.8 seconds for two.</summary>
    private static void March(float[] into)
    {
        const float first = 0.2f, apart = 0.4f;
        var random = new Random(31);
        for (var time = first; time < into.Length / (float)Rate; time += apart)
        {
            for (var i = 0; i < 150; i++)
                Tread(into, time + Spread(random) * 0.028f, 0.13f + random.NextSingle() * 0.16f, 0.2f + random.NextSingle() * 0.8f, random);
            for (var i = 0; i < 12; i++)
                Sounds.Strike(into, time + MathF.Abs(Spread(random)) * 0.02f, Instruments.Drum, 66 + random.Next(30), 0.05f, 0.3f);
            // What they carry knocks and rings a little later.
            for (var i = 0; i < 16; i++)
                Sounds.Strike(into, time + 0.09f + MathF.Abs(Spread(random)) * 0.06f, Sounds.Metal, 1500 + random.Next(1400), 0.02f, 0.03f);
        }
    }

    /// <summary>Blades, shields and voices without number, now nearer and now farther.</summary>
    private static void Fight(float[] into)
    {
        var random = new Random(32);
        var seconds = into.Length / (float)Rate;
        for (var i = 0; i < 420; i++)
        {
            var time = random.NextSingle() * seconds;
            var near = MathF.Pow(random.NextSingle(), 3);
            switch (i % 4)
            {
                case 0:
                    Sounds.Strike(into, time, Sounds.Metal, 900 + random.Next(1300), 0.05f + 0.04f * near, 0.05f + 0.2f * near);
                    break;
                case 1:
                    Sounds.Strike(into, time, Sounds.Wood, 110 + random.Next(130), 0.05f, 0.16f + 0.5f * near);
                    break;
                default:
                    Sounds.Strike(into, time, Sounds.Wood, 260 + random.Next(380), 0.025f, 0.08f + 0.3f * near);
                    break;
            }
        }
        for (var i = 0; i < 900; i++)
            Tread(into, random.NextSingle() * seconds, 0.07f, 0.3f + random.NextSingle() * 0.5f, random);
        for (var i = 0; i < 90; i++)
            Shout(into, random.NextSingle() * seconds, 0.3f + random.NextSingle() * 0.5f, 105 + random.Next(90), 0.1f + 0.25f * MathF.Pow(random.NextSingle(), 2), random);
        Instruments.Hall(into, 1.2f, 0.5f);
    }

    /// <summary>Three times, each a little higher, and not all begin together.</summary>
    private static void Cheer(float[] into)
    {
        var random = new Random(33);
        for (var call = 0; call < 3; call++)
        {
            for (var i = 0; i < 70; i++)
            {
                var time = 0.12f + call * 1.15f + MathF.Abs(Spread(random)) * 0.09f;
                Shout(into, time, 0.75f + random.NextSingle() * 0.35f + call * 0.15f, (100 + random.Next(75)) * (1 + call * 0.08f), 0.3f + random.NextSingle() * 0.3f, random);
            }
            for (var i = 0; i < 26; i++)
                Sounds.Strike(into, call * 1.15f + 0.85f + Spread(random) * 0.05f, Sounds.Wood, 150 + random.Next(220), 0.035f, 0.25f);
        }
        // The sound is longer than its echo, so nothing of the end comes round to the beginning.
        Instruments.Hall(into, 1, 0.45f);
    }

    /// <summary>Around 0, mostly nearer than 1.</summary>
    private static float Spread(Random random) => random.NextSingle() + random.NextSingle() + random.NextSingle() * 2 - 2;

    /// <summary>A foot on trodden earth.</summary>
    /// <param name="bright">0 to 1: how much of the high parts is left.</param>
    internal static void Tread(float[] into, float time, float bright, float loud, Random random)
    {
        var at = (int)(MathF.Max(0, time) * Rate);
        float first = 0, second = 0;
        for (var n = 0; n < 0.16f * Rate; n++)
        {
            var passed = n / (float)Rate;
            first += (random.NextSingle() * 2 - 1 - first) * bright;
            second += (first - second) * bright;
            into[(at + n) % into.Length] += second * loud * Math.Min(1, passed / 0.005f) * MathF.Exp(-passed / 0.03f);
        }
    }

    /// <summary>One long syllable: the mouth opens, and the voice rises and falls.</summary>
    private static void Shout(float[] into, float time, float length, float voice, float loud, Random random)
    {
        Sounds.Resonance throat = new(560 + random.Next(180), 110), mouth = new(980 + random.Next(260), 150), teeth = new(2300 + random.Next(500), 400);
        var phase = random.NextSingle();
        var count = (int)(length * Rate);
        for (var n = 0; n < count; n++)
        {
            var part = n / (float)count;
            phase = (phase + voice * (1 + 0.16f * MathF.Sin(part * MathF.PI)) / Rate) % 1;
            var buzz = (1 - phase) * (1 - phase) - 0.333f + (random.NextSingle() - 0.5f) * 0.25f;
            var shape = MathF.Min(1, part * 7) * MathF.Pow(1 - part, 0.8f);
            into[((int)(time * Rate) + n) % into.Length] += (throat.Pass(buzz) + mouth.Pass(buzz) * 1.1f + teeth.Pass(buzz) * 2) * loud * shape * 0.12f;
        }
    }
}
