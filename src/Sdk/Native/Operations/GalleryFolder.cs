using System;
using System.Collections.Generic;
using System.IO;
using System.Linq;
using System.Runtime.InteropServices;
using Brimhold.Engine;
using SkiaSharp;

namespace Brimhold.Sdk.Native;

/// <summary>The pictures in a folder, with small ones to choose by. Photos stand upright, however the camera was held. For worker threads.</summary>
internal static class GalleryFolder
{
    public const int PreviewSize = 256;

    private const int MostPictures = 60, LongestSide = 16384, ShortSide = 1080, Quality = 92;
    private const long MostPixels = 8192 * 8192;

    private static readonly string[] kinds = [".jpg", ".jpeg", ".png", ".webp", ".bmp", ".gif"];

    /// <summary>The newest first, each as soon as it has been read.</summary>
    public static IEnumerable<(string Path, Color32[] Preview)> Read(string folder, Func<bool> isOver)
    {
        if (!Directory.Exists(folder))
            yield break;
        var options = new EnumerationOptions { RecurseSubdirectories = true, MaxRecursionDepth = 2 };
        var newest = new DirectoryInfo(folder).EnumerateFiles("*", options)
            .Where(file => kinds.Contains(file.Extension.ToLowerInvariant())).OrderByDescending(file => file.LastWriteTimeUtc).Take(MostPictures);
        foreach (var file in newest)
        {
            if (isOver())
                yield break;
            if (Shrink(file.FullName) is { } preview)
                yield return (file.FullName, preview);
        }
    }

    /// <summary>Writes a copy that is no larger than the game needs: photos have many times more pixels.</summary>
    /// <returns>false for what is no picture, or when there is no room for it</returns>
    public static bool Copy(string path, string target)
    {
        using var picture = Decode(path, ShortSide);
        if (picture == null)
            return false;
        using var data = picture.Encode(picture.AlphaType == SKAlphaType.Opaque ? SKEncodedImageFormat.Jpeg : SKEncodedImageFormat.Png, Quality);
        try
        {
            Directory.CreateDirectory(Path.GetDirectoryName(target)!);
            using var file = File.Create(target);
            data.SaveTo(file);
            return true;
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            EngineLog.Error($"The picture can't be copied to {target}: {e.Message}");
            return false;
        }
    }

    /// <summary>Reads all of it, as small as its kind allows. Files from the web may be made to cost more than a photo ever does.</summary>
    public static bool IsPicture(byte[] file)
    {
        using var data = SKData.CreateCopy(file);
        using var codec = SKCodec.Create(data);
        if (codec == null || PixelsOf(codec.Info.Size) > MostPixels)
            return false;
        using var picture = Decode(codec, PreviewSize);
        return picture != null;
    }

    /// <returns>the middle of the picture, rows from below</returns>
    private static Color32[]? Shrink(string path)
    {
        using var picture = Decode(path, PreviewSize);
        if (picture == null)
            return null;
        using var preview = new SKBitmap(new SKImageInfo(PreviewSize, PreviewSize, SKColorType.Rgba8888, SKAlphaType.Premul));
        using var canvas = new SKCanvas(preview);
        canvas.Scale(1, -1, 0, PreviewSize / 2f);
        var side = Math.Min(picture.Width, picture.Height);
        var middle = SKRect.Create((picture.Width - side) / 2f, (picture.Height - side) / 2f, side, side);
        canvas.DrawImage(picture, middle, SKRect.Create(PreviewSize, PreviewSize), new SKSamplingOptions(SKFilterMode.Linear, SKMipmapMode.Linear));
        return MemoryMarshal.Cast<byte, Color32>(preview.GetPixelSpan()).ToArray();
    }

    /// <param name="shortSide">Larger pictures shrink to it.</param>
    private static SKImage? Decode(string path, int shortSide)
    {
        using var codec = SKCodec.Create(path);
        return Decode(codec, shortSide);
    }

    private static SKImage? Decode(SKCodec? codec, int shortSide)
    {
        if (codec == null || Math.Max(codec.Info.Width, codec.Info.Height) > LongestSide)
            return null;
        // Some kinds can be read small, which is many times faster.
        var share = Math.Min(1, (float)shortSide / Math.Min(codec.Info.Width, codec.Info.Height));
        var read = codec.GetScaledDimensions(share);
        if (PixelsOf(read) > MostPixels)
            return null;
        var alpha = codec.Info.AlphaType == SKAlphaType.Opaque ? SKAlphaType.Opaque : SKAlphaType.Premul;
        using var lying = new SKBitmap(new SKImageInfo(read.Width, read.Height, SKColorType.Rgba8888, alpha));
        if (codec.GetPixels(lying.Info, lying.GetPixels()) is not (SKCodecResult.Success or SKCodecResult.IncompleteInput))
            return null;
        float width = MathF.Round(codec.Info.Width * share), height = MathF.Round(codec.Info.Height * share);
        var isTurned = codec.EncodedOrigin >= SKEncodedOrigin.LeftTop;
        using var surface = SKSurface.Create(new SKImageInfo((int)(isTurned ? height : width), (int)(isTurned ? width : height), SKColorType.Rgba8888, alpha));
        surface.Canvas.SetMatrix(Turn(codec.EncodedOrigin, width, height));
        using var image = SKImage.FromBitmap(lying);
        surface.Canvas.DrawImage(image, SKRect.Create(width, height), new SKSamplingOptions(SKFilterMode.Linear, SKMipmapMode.Linear));
        return surface.Snapshot();
    }

    private static long PixelsOf(SKSizeI size) => (long)size.Width * size.Height;

    private static SKMatrix Turn(SKEncodedOrigin origin, float width, float height) => origin switch
    {
        SKEncodedOrigin.TopRight => new(-1, 0, width, 0, 1, 0, 0, 0, 1),
        SKEncodedOrigin.BottomRight => new(-1, 0, width, 0, -1, height, 0, 0, 1),
        SKEncodedOrigin.BottomLeft => new(1, 0, 0, 0, -1, height, 0, 0, 1),
        SKEncodedOrigin.LeftTop => new(0, 1, 0, 1, 0, 0, 0, 0, 1),
        SKEncodedOrigin.RightTop => new(0, -1, height, 1, 0, 0, 0, 0, 1),
        SKEncodedOrigin.RightBottom => new(0, -1, height, -1, 0, width, 0, 0, 1),
        SKEncodedOrigin.LeftBottom => new(0, 1, 0, -1, 0, width, 0, 0, 1),
        _ => SKMatrix.Identity,
    };
}
