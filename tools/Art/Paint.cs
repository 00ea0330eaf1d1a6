using System;
using System.Numerics;

namespace Brimhold.Art;

/// <summary>Colours, and what keeps them and the ground from looking flat: it seems to be chance, but a place always has the same.</summary>
internal static class Paint
{
    public static Vector3 Rgb(uint hex) => new((hex >> 16 & 255) / 255f, (hex >> 8 & 255) / 255f, (hex & 255) / 255f);

    public static float Noise(float x, float z)
    {
        float sum = 0, weight = 0.5f;
        for (var octave = 0; octave < 4; octave++)
        {
            int i = (int)MathF.Floor(x), j = (int)MathF.Floor(z);
            float u = x - i, v = z - j;
            u = u * u * (3 - 2 * u);
            v = v * v * (3 - 2 * v);
            var low = Hash(i, j) * (1 - u) + Hash(i + 1, j) * u;
            var high = Hash(i, j + 1) * (1 - u) + Hash(i + 1, j + 1) * u;
            sum += (low * (1 - v) + high * v) * weight;
            (x, z, weight) = (x * 2.03f + 17, z * 2.03f + 11, weight / 2);
        }
        return sum / 0.9375f;
    }

    public static float Hash(int x, int z)
    {
        var h = unchecked((uint)(x * 374761393 + z * 668265263));
        h = unchecked((h ^ h >> 13) * 1274126177);
        return ((h ^ h >> 16) & 0xFFFFFF) / 16777215f;
    }
}
