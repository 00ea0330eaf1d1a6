using System;
using System.IO;
using System.Numerics;
using SkiaSharp;
using static Brimhold.Art.Paint;

namespace Brimhold.Art;

/// <summary>Clouds as a bird sees them: round heaps on heaps, in a square that goes on in itself.</summary>
internal sealed class CloudArt
{
    private const int Side = 512;

    private readonly float[] heights = new float[Side * Side];
    private readonly Vector3[] normals = new Vector3[Side * Side];

    /// <summary>Red holds how much light a place gets, green how high it lies; colours and edges are the shader's.</summary>
    public static void WriteHeaps(string folder)
    {
        var clouds = new CloudArt();
        clouds.Heap(5, 80, 1, 1);
        clouds.Heap(8, 44, 0.8f, 2);
        clouds.Heap(13, 22, 0.5f, 3);
        clouds.Save(Path.Combine(folder, "CloudHeaps.png"), Side, (light, height) => new SKColor(Part(light), Part(height / 130), 0));
    }

    /// <summary>Four single ones for particles, two in each row, in the colours of the others.</summary>
    public static void WritePuffs(string folder)
    {
        var clouds = new CloudArt();
        for (var puff = 0; puff < 4; puff++)
        {
            var middle = new Vector2(puff % 2 + 0.5f, puff / 2 + 0.5f) * Side / 2;
            clouds.Dome(middle, 70, 0);
            for (var i = 0; i < 4; i++)
            {
                var (sin, cos) = MathF.SinCos((i + 0.6f * Hash(puff, i)) * MathF.Tau / 4);
                clouds.Dome(middle + new Vector2(cos, sin) * 58, 44 + 20 * Hash(i, puff + 9), 18 * Hash(i, puff + 20));
            }
        }
        Vector3 shade = Rgb(0x94ADDB), white = Rgb(0xFFFCF7);
        clouds.Save(Path.Combine(folder, "CloudPuffs.png"), Side / 2, (light, height) =>
        {
            var color = Vector3.Lerp(shade, white, Math.Clamp(MathF.Floor(light * 5) / 4, 0, 1));
            return new SKColor(Part(color.X), Part(color.Y), Part(color.Z), height > 0 ? (byte)255 : (byte)0);
        });
    }

    private static byte Part(float share) => (byte)(255 * Math.Clamp(share, 0, 1) + 0.5f);

    private static int At(float x, float y) => ((int)y + Side) % Side * Side + ((int)x + Side) % Side;

    /// <summary>Domes in rows, each a little aside and of its own size, on what is there already.</summary>
    private void Heap(int rows, float radius, float share, int seed)
    {
        var ground = (float[])heights.Clone();
        for (var i = 0; i < rows * rows; i++)
        {
            float Luck(int what) => Hash(i * 4 + what, seed * 7 + 5);
            var middle = new Vector2(i % rows + 0.8f * Luck(0) + i / rows % 2 * 0.5f, i / rows + 0.8f * Luck(1)) * Side / rows;
            if (Luck(3) < share)
                Dome(middle, radius * (0.7f + 0.6f * Luck(2)), ground[At(middle.X, middle.Y)] * 0.75f);
        }
    }

    private void Dome(Vector2 middle, float radius, float foot)
    {
        for (var y = (int)(middle.Y - radius); y <= middle.Y + radius; y++)
        {
            for (var x = (int)(middle.X - radius); x <= middle.X + radius; x++)
            {
                var aside = (new Vector2(x, y) - middle) / radius;
                var up = MathF.Sqrt(MathF.Max(0, 1 - aside.LengthSquared()));
                if (up > 0 && foot + radius * up > heights[At(x, y)])
                    (heights[At(x, y)], normals[At(x, y)]) = (foot + radius * up, new Vector3(aside, up));
            }
        }
    }

    /// <summary>From the upper left, as eyes expect it of round things; less in the valleys and behind higher heaps.</summary>
    private float Light(int x, int y)
    {
        var towards = Vector3.Normalize(new Vector3(-0.5f, -0.6f, 0.8f));
        float here = heights[At(x, y)], above = 0, around = 0;
        for (var step = 2; step < 40; step += 2)
            above = MathF.Max(above, heights[At(x + towards.X * step, y + towards.Y * step)] - here - towards.Z * step);
        for (var i = 0; i < 16; i++)
        {
            var (sin, cos) = MathF.SinCos(i * MathF.Tau / 8);
            var far = i < 8 ? 7 : 16;
            around += MathF.Max(0, heights[At(x + cos * far, y + sin * far)] - here) / far / 16;
        }
        return 0.5f + 0.5f * Vector3.Dot(normals[At(x, y)], towards) - 0.35f * around - MathF.Min(0.25f, above * 0.04f);
    }

    private void Save(string path, int size, Func<float, float, SKColor> paint)
    {
        using var picture = new SKBitmap(new SKImageInfo(Side, Side, SKColorType.Rgba8888, SKAlphaType.Unpremul));
        for (var i = 0; i < heights.Length; i++)
            picture.SetPixel(i % Side, i / Side, paint(Light(i % Side, i / Side), heights[i]));
        using var small = picture.Resize(new SKSizeI(size, size), new SKSamplingOptions(SKFilterMode.Linear, SKMipmapMode.Linear));
        using var data = small.Encode(SKEncodedImageFormat.Png, 100);
        using var file = File.Create(path);
        data.SaveTo(file);
    }
}
