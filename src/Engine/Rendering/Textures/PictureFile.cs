using System;
using System.Runtime.InteropServices;
using SkiaSharp;

namespace Brimhold.Engine;

/// <summary>Reads picture files of all usual kinds and writes PNG. Rows run from the lower left, alpha isn't multiplied in.</summary>
internal static class PictureFile
{
    /// <summary>What is decoded at most, 256 MB: a damaged or hostile head must not ask for all memory.</summary>
    private const int LongestSide = 16384, MostPixels = 8192 * 8192;

    public static (byte[] Pixels, int Width, int Height)? Decode(ReadOnlySpan<byte> file)
    {
        if (file.IsEmpty)
            return null;
        using var data = SKData.CreateCopy(file);
        using var codec = SKCodec.Create(data);
        if (codec is null || codec.Info.Width is < 1 or > LongestSide || codec.Info.Height is < 1 or > LongestSide
            || codec.Info.Width * codec.Info.Height > MostPixels)
            return null;
        var info = new SKImageInfo(codec.Info.Width, codec.Info.Height, SKColorType.Rgba8888, SKAlphaType.Unpremul);
        var pixels = new byte[info.BytesSize];
        var pin = GCHandle.Alloc(pixels, GCHandleType.Pinned);
        try
        {
            // A file that ends early still shows what it has.
            if (codec.GetPixels(info, pin.AddrOfPinnedObject()) is not (SKCodecResult.Success or SKCodecResult.IncompleteInput))
                return null;
        }
        finally
        {
            pin.Free();
        }
        FlipRows(pixels, info.Width * 4);
        return (pixels, info.Width, info.Height);
    }

    public static byte[] EncodePng(ReadOnlySpan<Color32> colors, int width, int height)
    {
        var pixels = MemoryMarshal.AsBytes(colors[..(width * height)]).ToArray();
        FlipRows(pixels, width * 4);
        var info = new SKImageInfo(width, height, SKColorType.Rgba8888, SKAlphaType.Unpremul);
        using var image = SKImage.FromPixelCopy(info, pixels);
        using var data = image.Encode(SKEncodedImageFormat.Png, 100);
        return data.ToArray();
    }

    private static void FlipRows(Span<byte> pixels, int row)
    {
        Span<byte> kept = new byte[row];
        for (int low = 0, high = pixels.Length - row; low < high; low += row, high -= row)
        {
            pixels.Slice(low, row).CopyTo(kept);
            pixels.Slice(high, row).CopyTo(pixels[low..]);
            kept.CopyTo(pixels[high..]);
        }
    }
}
