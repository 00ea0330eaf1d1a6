using System;
using System.IO;
using static Brimhold.Art.Instruments;

namespace Brimhold.Art;

/// <summary>
/// The tune of the land and the continent: a pipe tells of far hills above a lute that walks on, and strings answer. It has the pulse of the
/// evening's tune and a key beside it, so that one can give way to the other, and repeats without a seam.
/// </summary>
internal static class LandTune
{
    private const int Rate = Encoder.Rate, Bar = 6;
    private const float Eighth = 0.31f;

    // One for each bar. A small letter is a minor chord.
    private const string Chords = """
        G D e C
        G D e C G a C D   G D e C G C D G
        e C G D e C a D   C D G e C D G G
        C a D D
        """;

    // The pipe begins after four bars and rests while the strings sing.
    private const string Pipe = """
        D5 2 G5 1 B5 3    A5 2 G5 1 F#5 3   G5 2 F#5 1 E5 2 B4 1   E5 4 G5 2
        D5 2 G5 1 B5 2 C6 1   A5 3 C6 2 B5 1   G5 2 E5 1 G5 3   A5 5 - 1
        D5 2 G5 1 B5 3    A5 2 G5 1 F#5 3   G5 2 F#5 1 E5 2 B4 1   E5 4 G5 2
        B5 2 A5 1 G5 2 D5 1   E5 2 F#5 1 G5 3   A5 2 F#5 1 E5 2 F#5 1   G5 5 - 1
        - 48
        E5 2 G5 1 C6 3    B5 2 A5 1 F#5 3   G5 2 A5 1 B5 2 G5 1   E5 5 - 1
        E5 2 G5 1 C6 2 B5 1   A5 3 F#5 2 E5 1   G5 10 - 2
        """;

    private const string Strings = """
        B4 3 E5 3   G5 4 F#5 1 E5 1   D5 3 B4 3   A4 6
        B4 3 G5 3   E5 4 D5 1 C5 1    C5 3 E5 3   D5 3 F#5 3
        """;

    // At the beginning, with the last part of the pipe's song and on the way back.
    private const string Bells = """
        D6 12 B5 12   - 144   G5 6 A5 6 B5 6 G5 6   G5 6 A5 6 B5 12   E6 6 C6 6 D6 6 A5 6
        """;

    public static void Write(string folder)
    {
        var chords = Chords.Split((char[])[' ', '\n', '\r'], StringSplitOptions.RemoveEmptyEntries);
        var samples = new float[(int)(chords.Length * Bar * Eighth * Rate)];
        var random = new Random(12);
        for (var bar = 0; bar < chords.Length; bar++)
            Accompany(samples, bar, chords[bar], random);

        var pipe = new float[samples.Length];
        Read(Pipe, 4 * Bar * Eighth, Eighth, (time, frequency, length) => Tune.Blow(pipe, (int)(time * Rate), frequency, length * 0.96f, random));
        for (var i = 0; i < samples.Length; i++)
            samples[i] += pipe[i] * 0.2f;
        Read(Strings, 20 * Bar * Eighth, Eighth, (time, frequency, length) => Bow(samples, time, length + 0.12f, frequency, 0.12f, 0.13f));
        Read(Bells, 0, Eighth, (time, frequency, _) => Sounds.Strike(samples, time, Sounds.Bell, frequency, 0.6f, 0.06f));

        Hall(samples, 1.8f, 0.3f);
        Sounds.Finish(samples, 0.6f, loop: true);
        Encoder.Sound(Path.Combine(folder, "WideLand.ogg"), samples);
    }

    /// <summary>The lute's steps through a chord, with the bass and two quiet strings.</summary>
    private static void Accompany(float[] into, int bar, string chord, Random random)
    {
        var time = bar * Bar * Eighth;
        var root = Tune.Frequency(char.ToUpperInvariant(chord[0]) + "3");
        if (root > 200)
            root /= 2;
        var third = char.IsLower(chord[0]) ? 3 : 4;
        var steps = bar % 2 == 0 ? new[] { 0, 7, 12, 12 + third, 12, 7 } : [0, 7, 12 + third, 19, 12 + third, 12];
        for (var i = 0; i < steps.Length; i++)
            Lute(into, time + i * Eighth + random.NextSingle() * 0.012f, Above(steps[i]), 0.55f, (i % 3 == 0 ? 0.5f : 0.36f) + random.NextSingle() * 0.05f, random);
        var isQuiet = bar is < 4 or >= 36;
        Bow(into, time, Bar * Eighth + 0.4f, Above(0), 0.055f);
        // Close to each other around the middle, wherever the root is.
        foreach (var step in new[] { third, 7 })
            Bow(into, time, Bar * Eighth + 0.4f, Above(root < 140 ? step + 12 : step), isQuiet ? 0.02f : 0.03f);
        if (!isQuiet)
            Beat(into, time, 0.12f);

        float Above(int step) => root * MathF.Pow(2, step / 12f);
    }
}
