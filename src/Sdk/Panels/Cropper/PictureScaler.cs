/*
 * Draws a rectangle of a texture into a square one, blending pixels when it grows and averaging
 * them when it shrinks. For each new pixel Scale takes up to 4 by 4 evenly spread samples; Sample
 * mixes the four source pixels around a point, and Tone adds them up until Mean makes a colour of
 * the sum. Each axis has its own scale, so a part that isn't square comes out stretched.
 */
using System;
using Brimhold.Engine;

namespace Brimhold.Sdk.Panels;

internal static class PictureScaler
{
    /// <summary>More samples along each side of a new pixel cost more than they show.</summary>
    private const int MostSamples = 4;

    /// <returns>a part of the texture, drawn into a square</returns>
    public static Texture2D Scale(Texture2D texture, int x, int y, int width, int height, int size)
    {
        var result = new Texture2D(size, size);
        var pixels = new Color32[size * size];
        var source = texture.GetPixels32(x, y, width, height);
        int across = Samples(width, size), down = Samples(height, size);
        for (var row = 0; row < size; row++)
        {
            for (var column = 0; column < size; column++)
            {
                var sum = default(Tone);
                for (var i = 0; i < across * down; i++)
                {
                    // The half taken off leads from positions to pixel centres: 200 pixels into
                    // 100 take two samples, which for column 0 fall on 0.25 * 2 - 0.5 = 0 and 0.75
                    // * 2 - 0.5 = 1.
                    var u = (column + (i % across + 0.5f) / across) * width / size - 0.5f;
                    var v = (row + (i / across + 0.5f) / down) * height / size - 0.5f;
                    sum += Sample(source, width, height, u, v);
                }
                pixels[row * size + column] = sum.Mean(across * down);
            }
        }
        result.SetPixels32(pixels);
        result.Apply();
        return result;
    }

    /// <summary>
    /// 200 pixels into 100 give 2 samples, 50 give 1, and 1000 stop at 4.
    /// </summary>
    private static int Samples(int from, int to) => Math.Clamp((int)MathF.Ceiling((float)from / to), 1, MostSamples);

    private static Tone Sample(Color32[] source, int width, int height, float u, float v)
    {
        // When 50 pixels become 100, the first sample lies at -0.25; it is drawn to 0, which
        // repeats the edge.
        u = Maths.Clamp(u, 0, width - 1);
        v = Maths.Clamp(v, 0, height - 1);
        int left = (int)u, low = (int)v, right = Math.Min(left + 1, width - 1), high = Math.Min(low + 1, height - 1);
        float x = u - left, y = v - low;
        return new Tone(source[low * width + left], (1 - x) * (1 - y)) + new Tone(source[low * width + right], x * (1 - y))
            + new Tone(source[high * width + left], (1 - x) * y) + new Tone(source[high * width + right], x * y);
    }

    /// <summary>Colours with their alpha multiplied in: what can't be seen must not shine through at the edges.</summary>
    private readonly record struct Tone(float R, float G, float B, float A)
    {
        public Tone(Color32 color, float weight) : this(color.r * color.a * weight, color.g * color.a * weight, color.b * color.a * weight, color.a * weight)
        {
        }

        public static Tone operator +(Tone a, Tone b) => new(a.R + b.R, a.G + b.G, a.B + b.B, a.A + b.A);

        /// <summary>
        /// Dividing by A takes the alpha out again, while alpha itself is averaged over all
        /// samples: one opaque red and one clear sample give full red at alpha 128. Without any
        /// alpha the division would be by zero.
        /// </summary>
        public Color32 Mean(int samples) => A <= 0 ? default
            : new((byte)MathF.Round(R / A), (byte)MathF.Round(G / A), (byte)MathF.Round(B / A), (byte)MathF.Round(A / samples));
    }
}
