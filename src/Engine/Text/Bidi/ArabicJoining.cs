using System.Collections.Generic;

namespace Brimhold.Engine;

/// <summary>Gives Arabic letters the shape that they take beside their neighbours.</summary>
internal static class ArabicJoining
{
    private const char Lam = '\u0644', Stroke = '\u0640', Joiner = '\u200D';

    /// <summary>Where a letter's shapes begin in the character set, and how many it has, in the order alone, last, first, middle.</summary>
    private static readonly Dictionary<char, (char First, int Count)> shapes = [];

    static ArabicJoining()
    {
        Add(0xFE80, Letters(0x621, 26), "12222424244444222244444444");
        Add(0xFED1, Letters(0x641, 10), "4444444224");
        Add(0xFB50,
            [
                0x671, 0x67B, 0x67E, 0x680, 0x67A, 0x67F, 0x679, 0x6A4, 0x6A6, 0x684, 0x683, 0x686, 0x687, 0x68D, 0x68C, 0x68E,
                0x688, 0x698, 0x691, 0x6A9, 0x6AF, 0x6B3, 0x6B1, 0x6BA, 0x6BB, 0x6C0, 0x6C1, 0x6BE, 0x6D2, 0x6D3,
            ],
            "244444444444422222244442424422");
        Add(0xFBD3, [0x6AD, 0x6C7, 0x6C6, 0x6C8], "4222");
        Add(0xFBDE, [0x6CB, 0x6C5, 0x6C9, 0x6D0], "2224");
        Add(0xFBFC, [0x6CC], "4");
    }

    /// <summary>The letter at a place as it is drawn there.</summary>
    /// <param name="levels">Letters join only where they run the same way.</param>
    /// <param name="swallowed">The place of the alef that a lam has taken into itself, or -1.</param>
    public static char Shape(string text, byte[] levels, int place, out int swallowed)
    {
        swallowed = -1;
        if (!ArabicJoining.shapes.TryGetValue(text[place], out var shapes))
            return text[place];
        var before = Neighbour(text, levels, place, -1);
        var after = Neighbour(text, levels, place, 1);
        var joinsBefore = shapes.Count > 1 && before >= 0 && JoinsAfter(text[before]);
        if (text[place] == Lam && after >= 0 && LamWith(text[after]) is var together and not '\0')
        {
            swallowed = after;
            return (char)(together + (joinsBefore ? 1 : 0));
        }
        var joinsAfter = shapes.Count == 4 && after >= 0 && JoinsBefore(text[after]);
        return (char)(shapes.First + (joinsAfter ? 2 : 0) + (joinsBefore ? 1 : 0));
    }

    private static char LamWith(char alef) => alef switch
    {
        '\u0622' => '\uFEF5',
        '\u0623' => '\uFEF7',
        '\u0625' => '\uFEF9',
        '\u0627' => '\uFEFB',
        _ => '\0',
    };

    private static bool JoinsAfter(char letter) => letter is Stroke or Joiner || (ArabicJoining.shapes.TryGetValue(letter, out var shapes) && shapes.Count == 4);

    private static bool JoinsBefore(char letter) => letter is Stroke or Joiner || (ArabicJoining.shapes.TryGetValue(letter, out var shapes) && shapes.Count > 1);

    /// <returns>The next letter on that side, marks passed over; -1 where none runs the same way.</returns>
    private static int Neighbour(string text, byte[] levels, int place, int step)
    {
        var level = levels[place];
        do
            place += step;
        while (place >= 0 && place < text.Length && levels[place] == level && LineBreaks.IsMark(text[place]));
        return place >= 0 && place < text.Length && levels[place] == level ? place : -1;
    }

    private static int[] Letters(int first, int count)
    {
        var letters = new int[count];
        for (var i = 0; i < count; i++)
            letters[i] = first + i;
        return letters;
    }

    private static void Add(int shape, int[] letters, string counts)
    {
        for (var i = 0; i < letters.Length; i++)
        {
            shapes.Add((char)letters[i], ((char)shape, counts[i] - '0'));
            shape += counts[i] - '0';
        }
    }
}
