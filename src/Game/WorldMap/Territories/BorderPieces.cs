using System;

namespace Brimhold.Game.WorldMap;

/// <summary>
/// Chooses the two pictures that draw a cell's share of a border. A cell has eight neighbours, counted clockwise from the upper one,
/// so that odd numbers are sides and even ones corners.
/// </summary>
public static class BorderPieces
{
    /// <summary>The highest number of a picture; textures hold shares of it.</summary>
    public const int Count = 27;

    /// <param name="Corner1">With the other one, the corners that no border reaches from these sides; 0 for none.</param>
    private readonly record struct Side(int Key, byte First, byte Second, byte Corner1, byte Corner2);

    private static readonly Side[] sides =
    [
        new(100, 12, 0, 4, 6), new(300, 9, 0, 6, 8), new(500, 10, 0, 2, 8), new(700, 11, 0, 2, 4),
        new(130, 2, 0, 6, 0), new(350, 4, 0, 8, 0), new(570, 3, 0, 2, 0), new(170, 1, 0, 4, 0),
        new(150, 10, 12, 0, 0), new(370, 9, 11, 0, 0),
        new(135, 8, 0, 0, 0), new(357, 6, 0, 0, 0), new(157, 7, 0, 0, 0), new(137, 5, 0, 0, 0),
    ];

    private static readonly (int Key, byte Piece)[] corners =
    [
        (2000, 16), (4000, 13), (6000, 14), (8000, 15), (2400, 19), (2600, 22), (2800, 18), (4600, 20), (4800, 23), (6800, 21),
        (2460, 25), (2468, 17), (2480, 24), (2680, 27), (4680, 26),
    ];

    /// <param name="others">For each of the eight neighbours 1 when it belongs to somebody else, or 0.</param>
    /// <returns>The first picture in the high byte, the second in the low one; 0 inside of an area.</returns>
    public static short Of(ReadOnlySpan<byte> others)
    {
        var key = Key(others, 1, 100);
        var side = Array.Find(sides, s => s.Key == key);
        if (side.Key == 0)
            return Corner(Key(others, 2, 1000));
        var corners = 0;
        if (side.Corner1 != 0 && others[side.Corner1 - 1] != 0)
            corners = side.Corner1 * 1000;
        if (side.Corner2 != 0 && others[side.Corner2 - 1] != 0)
            corners += side.Corner2 * (corners == 0 ? 1000 : 100);
        return (short)(side.First * 256 + side.Second + Corner(corners));
    }

    private static int Key(ReadOnlySpan<byte> others, int first, int weight)
    {
        var key = 0;
        for (var number = first; number <= 8; number += 2)
        {
            if (others[number - 1] == 0)
                continue;
            key += weight * number;
            weight /= 10;
        }
        return key;
    }

    private static short Corner(int key) => Array.Find(corners, c => c.Key == key).Piece;
}
