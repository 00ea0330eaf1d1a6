using System;
using System.Linq;

namespace Brimhold.Art;

/// <summary>The instruments of the longer tunes, and the hall in which they play. What rings beyond a tune's end is heard at its beginning.</summary>
internal static class Instruments
{
    private const int Rate = Encoder.Rate;

    internal static readonly (float Pitch, float Loud, float Time)[] Drum = [(1, 1, 1), (1.59f, 0.5f, 0.5f), (2.3f, 0.2f, 0.3f)];

    /// <summary>Reads notes such as "F#5 3", each with its length in eighths; a "-" rests.</summary>
    /// <param name="play">Gets the time at which a note begins, its frequency and its seconds.</param>
    public static void Read(string notes, float begin, float eighth, Action<float, float, float> play)
    {
        var words = notes.Split((char[])[' ', '\n', '\r'], StringSplitOptions.RemoveEmptyEntries);
        for (var i = 0; i < words.Length; i += 2)
        {
            var length = int.Parse(words[i + 1]) * eighth;
            if (words[i] != "-")
                play(begin, Tune.Frequency(words[i]), length);
            begin += length;
        }
    }

    public static void Beat(float[] into, float time, float loud)
    {
        Sounds.Strike(into, time, Drum, 62, 0.14f, loud * 0.55f);
        Sounds.Strike(into, time, Drum, 155, 0.03f, loud * 0.2f);
    }

    /// <summary>A lute's string. Unlike the short loops of the other tunes it is in tune with those who hold their notes.</summary>
    /// <param name="ring">Seconds until it has a third of its loudness.</param>
    public static void Lute(float[] into, float time, float frequency, float ring, float loud, Random random)
    {
        // Once round the string takes no whole number of samples: the rest is the delay of an all-pass, and half a one that of the damping.
        var way = Rate / frequency - 0.5f;
        var line = new float[(int)(way - 0.5f)];
        var rest = way - line.Length;
        var turn = (1 - rest) / (1 + rest);
        var keep = MathF.Exp(-1 / (frequency * ring));
        float soft = 0, before = 0, turned = 0, last = 0;
        for (var i = 0; i < line.Length; i++)
            line[i] = soft += (random.NextSingle() * 2 - 1 - soft) * 0.25f;
        // Else the string would swing beside its place.
        var middle = line.Average();
        for (var i = 0; i < line.Length; i++)
            line[i] -= middle;
        var at = (int)(time * Rate);
        var count = (int)(ring * 5 * Rate);
        for (var n = 0; n < count; n++)
        {
            var here = n % line.Length;
            var now = line[here];
            into[(at + n) % into.Length] += now * loud * Math.Min(1, n / 50f) * Math.Min(1, (count - n) / 2000f);
            turned = turn * now + before - turn * turned;
            before = now;
            line[here] = keep * 0.5f * (turned + last);
            last = turned;
        }
    }

    /// <summary>Several strings, each a little out of tune.</summary>
    /// <param name="swell">Seconds until a bow has its full tone; it leaves the string a little slower.</param>
    public static void Bow(float[] into, float time, float length, float frequency, float loud, float swell = 0.5f)
    {
        foreach (var tune in new[] { 0.997f, 1.0025f })
        {
            double phase = 0;
            for (var n = 0; n < length * Rate; n++)
            {
                var passed = n / (float)Rate;
                phase += frequency * tune * (1 + 0.002f * MathF.Sin(passed * 31)) / Rate;
                var p = (float)(phase % 1) * MathF.Tau;
                var shape = MathF.Min(1, passed / swell) * MathF.Min(1, (length - passed) / (swell * 1.4f));
                into[((int)(time * Rate) + n) % into.Length] += loud * 0.6f * shape * (MathF.Sin(p) + 0.45f * MathF.Sin(2 * p) + 0.25f * MathF.Sin(3 * p) + 0.1f * MathF.Sin(4 * p));
            }
        }
    }

    /// <summary>A tone that opens as it grows.</summary>
    public static void Horn(float[] into, float time, float length, float frequency, float loud)
    {
        double phase = 0;
        for (var n = 0; n < (length + 0.2f) * Rate; n++)
        {
            var passed = n / (float)Rate;
            phase += frequency * (1 + 0.004f * MathF.Sin(passed * 33) * Math.Clamp(passed * 2 - 0.6f, 0, 1)) / Rate;
            var p = (float)(phase % 1) * MathF.Tau;
            var shape = Math.Min(1, passed / 0.06f) * Math.Clamp((length + 0.2f - passed) / 0.3f, 0, 1);
            var open = shape * (0.7f + 0.3f * MathF.Exp(-passed * 3));
            into[((int)(time * Rate) + n) % into.Length] += loud * shape * (MathF.Sin(p) + open * (0.6f * MathF.Sin(2 * p) + 0.42f * MathF.Sin(3 * p)) + open * open * (0.25f * MathF.Sin(4 * p) + 0.12f * MathF.Sin(5 * p)));
        }
    }

    /// <summary>Adds what the walls give back.</summary>
    /// <param name="seconds">Until nothing is left of it.</param>
    public static void Hall(float[] samples, float seconds, float loud)
    {
        var echo = new float[samples.Length];
        foreach (var way in new[] { 1116, 1277, 1422, 1557, 1693, 1867 })
            Repeat(samples, echo, way, MathF.Pow(0.001f, way / (seconds * Rate)));
        foreach (var way in new[] { 556, 341, 225 })
            Scatter(echo, way);
        for (var i = 0; i < samples.Length; i++)
            samples[i] += echo[i] * loud / 6;
    }

    /// <summary>Between two walls, which take the high parts first. The second round knows what is left of the end.</summary>
    private static void Repeat(float[] samples, float[] into, int way, float keep)
    {
        var line = new float[way];
        var soft = 0f;
        for (var n = 0; n < samples.Length * 2; n++)
        {
            var back = line[n % way];
            soft += (back - soft) * 0.6f;
            line[n % way] = samples[n % samples.Length] + soft * keep;
            if (n >= samples.Length)
                into[n - samples.Length] += back;
        }
    }

    /// <summary>Makes many small echoes of each.</summary>
    private static void Scatter(float[] samples, int way)
    {
        var line = new float[way];
        var first = (float[])samples.Clone();
        for (var n = 0; n < samples.Length * 2; n++)
        {
            var (back, now) = (line[n % way], first[n % samples.Length]);
            line[n % way] = now + back * 0.5f;
            samples[n % samples.Length] = back - now * 0.5f;
        }
    }
}
