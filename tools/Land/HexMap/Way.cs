using System.Collections.Generic;
using System.Numerics;

namespace Brimhold.Lands;

/// <summary>A way over tiles goes in steps. In the world of the hex map it is a soft line.</summary>
internal static class Way
{
    /// <summary>Three points for each tile, the first and the last in the middle of theirs.</summary>
    public static List<Vector2> Smooth(int[] tiles)
    {
        var line = new List<Vector2> { HexLand.PlaceOf(tiles[0]) };
        for (var i = 0; i < tiles.Length; i++)
        {
            var here = HexLand.PlaceOf(tiles[i]);
            var before = i == 0 ? here : (HexLand.PlaceOf(tiles[i - 1]) + here) / 2;
            var after = i == tiles.Length - 1 ? here : (HexLand.PlaceOf(tiles[i + 1]) + here) / 2;
            for (var part = 1; part <= 3; part++)
            {
                var t = part / 3f;
                line.Add(Vector2.Lerp(Vector2.Lerp(before, here, t), Vector2.Lerp(here, after, t), t));
            }
        }
        return line;
    }
}
