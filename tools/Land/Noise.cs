using System;

namespace Brimhold.Lands;

/// <summary>The same numbers for the same place, on every machine and in any order.</summary>
internal static class Noise
{
    /// <summary>0 to 1.</summary>
    public static float Hash(int x, int y, int seed = 0)
    {
        var h = unchecked((uint)(x * 374761393 + y * 668265263 + seed * 974634777));
        h = unchecked((h ^ h >> 13) * 1274126177);
        h = unchecked((h ^ h >> 15) * 2246822519);
        return ((h ^ h >> 16) & 0xFFFFFF) / 16777216f;
    }

    /// <summary>Soft hills between -1 and 1.</summary>
    public static float Smooth(float x, float y, int seed, int octaves)
    {
        float sum = 0, weight = 1, total = 0;
        // Turned, so that the grid under the noise never runs along rows and columns.
        (x, y) = (x * 0.8f + y * 0.6f, y * 0.8f - x * 0.6f);
        for (var octave = 0; octave < octaves; octave++)
        {
            int i = (int)MathF.Floor(x), j = (int)MathF.Floor(y);
            float u = x - i, v = y - j;
            u = u * u * u * (u * (u * 6 - 15) + 10);
            v = v * v * v * (v * (v * 6 - 15) + 10);
            var low = Hash(i, j, seed) * (1 - u) + Hash(i + 1, j, seed) * u;
            var high = Hash(i, j + 1, seed) * (1 - u) + Hash(i + 1, j + 1, seed) * u;
            sum += (low * (1 - v) + high * v) * weight;
            total += weight;
            (x, y, weight) = (x * 1.93f + y * 0.31f + 17.3f, y * 1.93f - x * 0.31f + 11.7f, weight * 0.5f);
        }
        return sum / total * 2 - 1;
    }
}
