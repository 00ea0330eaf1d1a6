using System;
using System.Collections.Generic;
using System.IO;
using Brimhold.Engine;
using Brimhold.Sdk.Native;
using Brimhold.Sdk.Panels;
using Brimhold.Sdk.Tests.Foundation.Ui;
using ORN.Base.Foundation.UI.Framework;
using SkiaSharp;
using Xunit;

namespace Brimhold.Sdk.Tests.Services.Operations;

public sealed class CropperTests : IDisposable
{
    private const string Template = "ORNSDK/Prefabs/Operations/ImageCropperYellowG", Take = "ORNImageCropper.CropButton";
    private const int Size = 60;

    private PanelStage stage = new();

    public void Dispose() => stage.Dispose();

    /// <summary>Nine fields of different colours, so that each part of it can be told.</summary>
    private string Paint(int width, int height)
    {
        var texture = new Texture2D(width, height);
        for (var y = 0; y < height; y++)
        {
            for (var x = 0; x < width; x++)
                texture.SetPixel(x, y, new Color32((byte)(x * 255 / (width - 1)), (byte)(y * 255 / (height - 1)), 0, 255));
        }
        var path = $"{stage.Ui.Stage.DataFolder}/{width}x{height}.png";
        File.WriteAllBytes(path, texture.EncodePng());
        return path;
    }

    private static ORNMarloImageCropperBehaviour Open(string path, ORNImageCropperDelegate cropped)
    {
        var cropper = ORNUILoader.InstantiateUIPrefab<ORNMarloImageCropperBehaviour>(Template)!;
        cropper.Show(path, Size, cropped);
        return cropper;
    }

    /// <summary>Which part of the picture was cut out, in hundredths of its width and height: left, right, lower, upper.</summary>
    private static string Part(Texture2D cut)
    {
        Color32 low = cut.GetPixel(0, 0), high = cut.GetPixel(Size - 1, Size - 1);
        return $"{Share(low.r)}-{Share(high.r)} {Share(low.g)}-{Share(high.g)}";

        static int Share(byte tone) => (int)MathF.Round(tone / 255f * 20) * 5;
    }

    [Theory]
    [InlineData(400, 200, "25-75 0-100", "0-50 0-100")]
    [InlineData(150, 300, "0-100 25-75", "0-100 25-75")]
    public void TheWindowIsFilledHoweverThePictureIsMovedAndNeverSqueezed(int width, int height, string atFirst, string dragged)
    {
        var parts = new List<string>();
        void Cropped(bool result, Texture2D? original, Texture2D? cut) => parts.Add(result ? Part(cut!) : "nothing");
        var path = Paint(width, height);
        Open(path, Cropped);
        stage.Seconds(0.2f);
        stage.Touch(Take);
        Open(path, Cropped);
        stage.Seconds(0.2f);
        float x = Screen.Width / 2f, y = Screen.Height / 2f;
        stage.Ui.Drag(new Vector2(x, y), new Vector2(x + 600, y), 4);
        stage.Touch(Take);
        Assert.Equal([atFirst, dragged], parts);
    }

    [Fact]
    public void WhatIsNoPictureShowsNothingAndGivesNothing()
    {
        var results = new List<string>();
        void Cropped(bool result, Texture2D? original, Texture2D? cut) => results.Add($"{result} {original != null} {cut != null}");
        var damaged = stage.Ui.Stage.DataFolder + "/damaged.png";
        File.WriteAllText(damaged, "no picture");
        foreach (var path in (string[])[damaged, damaged + ".gone"])
        {
            Open(path, Cropped);
            stage.Seconds(0.2f);
            stage.Touch(Take);
            stage.Seconds(0.2f);
        }
        Assert.Equal(["False False False", "False False False"], results);
    }

    [Theory]
    [InlineData(720, 1280)]
    [InlineData(1280, 720)]
    public void APortraitIsChosenAndCutOut(int width, int height)
    {
        stage.Dispose();
        stage = new PanelStage("en", width, height);
        var chosen = new List<string?>();
        PicturePicker.AskPlayer(true, chosen.Add);
        stage.Seconds(0.5f);
        stage.Picture($"picker-{width}");
        stage.Touch("Cell(Clone)");
        stage.Seconds(0.5f);
        stage.Picture($"cropper-{width}");
        stage.Touch(Take);
        stage.Seconds(0.5f);
        var portrait = new Texture2D(2, 2);
        Assert.True(portrait.LoadImage(File.ReadAllBytes(Assert.Single(chosen)!)));
        Assert.Equal((256, 256), (portrait.Width, portrait.Height));
    }

    /// <summary>A camera writes down how it was held, and leaves the picture lying.</summary>
    [Fact]
    public void PhotosOfThePlayerStandUpright()
    {
        var folder = stage.Ui.Stage.DataFolder + "/photos";
        Directory.CreateDirectory(folder);
        // Red at the left, which is up when the camera was turned; its note stands before all else in the file.
        using var bitmap = new SKBitmap(2000, 1500);
        using (var canvas = new SKCanvas(bitmap))
        {
            canvas.Clear(SKColors.Blue);
            canvas.DrawRect(0, 0, 1000, 1500, new SKPaint { Color = SKColors.Red });
        }
        using var photo = bitmap.Encode(SKEncodedImageFormat.Jpeg, 95);
        byte[] turned = [0xFF, 0xE1, 0, 34, .. "Exif\0\0MM"u8, 0, 42, 0, 0, 0, 8, 0, 1, 0x01, 0x12, 0, 3, 0, 0, 0, 1, 0, 6, 0, 0, 0, 0, 0, 0];
        File.WriteAllBytes(folder + "/photo.jpg", [.. photo.ToArray()[..2], .. turned, .. photo.ToArray()[2..]]);
        File.WriteAllText(folder + "/notes.png", "no picture");

        var preview = Assert.Single(GalleryFolder.Read(folder, () => false)).Preview;
        Assert.True(preview[^100].r > 200 && preview[100].b > 200, "The preview lies on its side");
        Assert.True(GalleryFolder.Copy(folder + "/photo.jpg", folder + "/copy"));
        var copy = new Texture2D(2, 2);
        Assert.True(copy.LoadImage(File.ReadAllBytes(folder + "/copy")));
        Assert.Equal((1080, 1440), (copy.Width, copy.Height));
        Assert.True(copy.GetPixel(500, 1400).r > 0.8f);
    }

    /// <summary>Phones take more pixels than anybody wants from the web.</summary>
    [Fact]
    public void PhotosOfThePlayerMayBeVeryLarge()
    {
        var folder = stage.Ui.Stage.DataFolder + "/photos";
        Directory.CreateDirectory(folder);
        using var bitmap = new SKBitmap(new SKImageInfo(16000, 4500, SKColorType.Gray8, SKAlphaType.Opaque));
        using var photo = bitmap.Encode(SKEncodedImageFormat.Jpeg, 10);
        File.WriteAllBytes(folder + "/photo.jpg", photo.ToArray());
        Assert.Single(GalleryFolder.Read(folder, () => false));
        Assert.False(GalleryFolder.IsPicture(photo.ToArray()));
    }
}
