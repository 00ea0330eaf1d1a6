using System;
using System.Threading.Tasks;
using SkiaSharp;

namespace Brimhold.Lands;

/// <summary>Paints the land as one sees it from high above, to look at what the generator makes.</summary>
internal static class Overview
{
    public static void Write(Land land, string path)
    {
        var pixels = new SKColor[Land.Size * Land.Size];
        Parallel.For(0, Land.Size, y =>
        {
            for (var x = 0; x < Land.Size; x++)
                pixels[x + (Land.Size - 1 - y) * Land.Size] = Pixel(land, x, y);
        });
        using var picture = new SKBitmap(Land.Size, Land.Size) { Pixels = pixels };
        using (var canvas = new SKCanvas(picture))
        {
            using var paint = new SKPaint { IsAntialias = true };
            using var line = new SKPaint { IsAntialias = true, IsStroke = true, Color = new SKColor(0xFF3D93BD), StrokeCap = SKStrokeCap.Round };
            foreach (var river in land.Rivers)
            {
                for (var i = 1; i < river.Tiles.Length; i++)
                {
                    int a = river.Tiles[i - 1], b = river.Tiles[i];
                    if (land.Forms[a] == Landform.Lake)
                        continue;
                    line.StrokeWidth = river.Widths[i] * 2;
                    canvas.DrawLine(a % Land.Size, Land.Size - 1 - a / Land.Size, b % Land.Size, Land.Size - 1 - b / Land.Size, line);
                }
            }
            foreach (var place in land.Places)
            {
                if (place.Kind != PlaceKind.City)
                    continue;
                paint.Color = new SKColor(0xFF2A1E18);
                canvas.DrawCircle(place.X, Land.Size - 1 - place.Y, 1.5f + place.Level * 1.1f, paint);
                paint.Color = new SKColor(place.Level == 5 ? 0xFFFFD668 : 0xFFF5EDDB);
                canvas.DrawCircle(place.X, Land.Size - 1 - place.Y, 0.6f + place.Level * 1.0f, paint);
            }
        }
        using var file = System.IO.File.Create(path);
        picture.Encode(file, SKEncodedImageFormat.Png, 100);
    }

    private static SKColor Pixel(Land land, int x, int y)
    {
        var tile = land[x, y];
        var color = Palette.Of(land, x, y);
        if (tile.Road)
            color = Palette.Road;
        if (!tile.IsWater && x > 0 && y > 0 && x < Land.Size - 1 && y < Land.Size - 1)
        {
            var light = land[x - 1, y + 1].Height - land[x + 1, y - 1].Height;
            color *= Math.Clamp(1 - light * 0.16f, 0.6f, 1.25f);
            if (land[x + 1, y].Province != tile.Province || land[x, y + 1].Province != tile.Province)
                color = color * 0.6f + new System.Numerics.Vector3(0.2f, 0.05f, 0.05f) * 0.4f;
            else if (tile.Alliance > 0)
                color = color * 0.85f + Palette.Alliances[tile.Alliance] * 0.15f;
        }
        static byte Byte(float value) => (byte)Math.Clamp(value * 255, 0, 255);
        return new SKColor(Byte(color.X), Byte(color.Y), Byte(color.Z));
    }
}
