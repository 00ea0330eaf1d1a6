using System;
using System.IO;
using static Brimhold.Art.Instruments;

namespace Brimhold.Art;

/// <summary>What drives a fight on: drums and low strings, horns above them, and a calmer part before they come back. It repeats without a seam.</summary>
internal static class FightTune
{
    private const int Rate = Encoder.Rate, Bar = 8;
    private const float Eighth = 0.23f;

    // One for each bar. A small letter is a minor chord.
    private const string Chords = """
        d d A# C  d d A# A
        d F C d   g d A# A
        A# C d d  g C F A
        d F C d   g A# A d
        """;

    private const string Horns = """
        D4 3 E4 1 F4 2 A4 2   C5 4 A4 4   G4 3 A4 1 G4 2 E4 2   F4 6 - 2
        G4 3 A4 1 A#4 2 D5 2  A4 4 F4 4   F4 2 G4 2 A#4 4       A4 6 - 2
        - 64
        D4 3 E4 1 F4 2 A4 2   C5 4 A4 4   G4 3 A4 1 G4 2 E4 2   F4 2 G4 2 A4 4
        A#4 3 A4 1 G4 2 D5 2  D5 4 A#4 2 F4 2   E4 3 F4 1 E4 2 C#4 2   D4 7 - 1
        """;

    private const string Strings = """
        D5 4 C5 2 A#4 2  C5 4 E4 2 G4 2  A4 6 F4 2  A4 4 D5 4
        D5 4 A#4 4       C5 4 G4 4       A4 4 C5 4  C#5 4 E5 4
        """;

    public static void Write(string folder)
    {
        var chords = Chords.Split((char[])[' ', '\n', '\r'], StringSplitOptions.RemoveEmptyEntries);
        var samples = new float[(int)(chords.Length * Bar * Eighth * Rate)];
        var random = new Random(14);
        for (var bar = 0; bar < chords.Length; bar++)
        {
            Drive(samples, bar, chords[bar], random);
            Drums(samples, bar, isCalm: bar / 8 == 2);
        }
        Read(Horns, 8 * Bar * Eighth, Eighth, (time, frequency, length) => Horn(samples, time, length * 0.9f, frequency, 0.095f));
        Read(Strings, 16 * Bar * Eighth, Eighth, (time, frequency, length) => Bow(samples, time, length + 0.1f, frequency, 0.095f, 0.1f));
        Hall(samples, 1.4f, 0.25f);
        Sounds.Finish(samples, 0.7f, loop: true);
        Encoder.Sound(Path.Combine(folder, "FightTheme.ogg"), samples);
    }

    /// <summary>Short low strings that never rest, and long ones behind them.</summary>
    private static void Drive(float[] into, int bar, string chord, Random random)
    {
        var time = bar * Bar * Eighth;
        var root = Tune.Frequency(char.ToUpperInvariant(chord[0]) + chord[1..] + "3");
        if (root > 180)
            root /= 2;
        var third = char.IsLower(chord[0]) ? 3 : 4;
        var steps = new[] { 0, 0, 7, 0, 12, 0, 7, 12 };
        for (var i = 0; i < steps.Length; i++)
            Lute(into, time + i * Eighth + random.NextSingle() * 0.006f, Above(steps[i]), 0.16f, i % 4 == 0 ? 0.75f : 0.5f, random);
        foreach (var step in new[] { 0, 12 + third, 19 })
            Bow(into, time, Bar * Eighth + 0.3f, Above(step), 0.035f, 0.3f);

        float Above(int step) => root * MathF.Pow(2, step / 12f);
    }

    private static void Drums(float[] into, int bar, bool isCalm)
    {
        var time = bar * Bar * Eighth;
        foreach (var (beat, loud) in new[] { (0, 1f), (3, 0.5f), (4, 0.75f), (6, 0.5f), (7, 0.35f) })
        {
            if (!isCalm || beat is 0 or 4)
                Beat(into, time + beat * Eighth, loud * (isCalm ? 0.35f : 0.6f));
        }
    }
}
