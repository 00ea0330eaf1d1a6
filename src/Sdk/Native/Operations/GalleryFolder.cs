using System;
using System.Collections.Generic;
using System.IO;
using System.Linq;
using System.Runtime.InteropServices;
using Brimhold.Engine;
using SkiaSharp;

namespace Brimhold.Sdk.Native;

/// <summary>The pictures in the player's own folder, with small ones to choose by. For worker threads.</summary>
internal static class GalleryFolder
{
    public const int PreviewSize = 256;

    private const int MostPictures = 60, LongestSide = 16384;

    private static readonly string[] kinds = [".jpg", ".jpeg", ".png", ".webp", ".bmp", ".gif"];

    /// <summary>The newest first, each as soon as it has been read.</summary>
    public static IEnumerable<(string Path, Color32[] Preview)> Read(Func<bool> isOver)
    {
        var folder = Environment.GetFolderPath(Environment.SpecialFolder.MyPictures);
        if (folder.Length == 0 || !Directory.Exists(folder))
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

    /// <returns>the middle of the picture, rows from below; null for what is none</returns>
    private static Color32[]? Shrink(string path)
    {
        using var codec = SKCodec.Create(path);
        if (codec == null || Math.Max(codec.Info.Width, codec.Info.Height) > LongestSide)
            return null;
        // Some kinds can be read small, which is many times faster.
        var size = codec.GetScaledDimensions((float)PreviewSize / Math.Min(codec.Info.Width, codec.Info.Height));
        using var whole = new SKBitmap(new SKImageInfo(size.Width, size.Height, SKColorType.Rgba8888, SKAlphaType.Premul));
        if (codec.GetPixels(whole.Info, whole.GetPixels()) is not (SKCodecResult.Success or SKCodecResult.IncompleteInput))
            return null;
        using var preview = new SKBitmap(new SKImageInfo(PreviewSize, PreviewSize, SKColorType.Rgba8888, SKAlphaType.Premul));
        using var canvas = new SKCanvas(preview);
        canvas.Scale(1, -1, 0, PreviewSize / 2f);
        var side = Math.Min(size.Width, size.Height);
        var middle = SKRect.Create((size.Width - side) / 2f, (size.Height - side) / 2f, side, side);
        using var image = SKImage.FromBitmap(whole);
        canvas.DrawImage(image, middle, SKRect.Create(PreviewSize, PreviewSize), new SKSamplingOptions(SKFilterMode.Linear, SKMipmapMode.Linear));
        return MemoryMarshal.Cast<byte, Color32>(preview.GetPixelSpan()).ToArray();
    }
}
