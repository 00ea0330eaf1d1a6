using System;
using Brimhold.Engine;
using Xunit;
using static Brimhold.Engine.Tests.Rendering.Scenery;

namespace Brimhold.Engine.Tests.Rendering;

public class TextureTests
{
    [Fact]
    public void PicturesAreDecodedWithRowsFromBelow()
    {
        var drawn = new Texture2D(3, 2);
        Color32[] pixels = [new(1, 2, 3), new(4, 5, 6), new(7, 8, 9), new(10, 20, 30, 0), new(40, 50, 60, 128), new(70, 80, 90)];
        drawn.SetPixels32(pixels);
        var file = drawn.EncodePng();

        var texture = new Texture2D(1, 1);
        Assert.True(texture.LoadImage(file));
        Assert.Equal((3, 2), (texture.Width, texture.Height));
        // The hidden pixel's colour may be lost, all else is exact.
        pixels[3] = texture.GetPixels32()[3] with { a = 0 };
        Assert.Equal(pixels, texture.GetPixels32());
        Assert.Equal(new Color32(7, 8, 9), (Color32)texture.GetPixel(2, 0));

        Assert.False(texture.LoadImage([1, 2, 3, 4]));
        Assert.False(texture.LoadImage(file.AsSpan(0, 20)));
        Assert.Equal((3, 2), (texture.Width, texture.Height));
    }

    [Fact]
    public void ChangesShowWhenTheyAreApplied()
    {
        using var stage = new Stage(8, 8);
        FlatCamera(8);
        var texture = new Texture2D(8, 8) { Filter = TextureFilter.Point };
        var material = new Material("Unlit/Texture");
        material.SetTexture("_MainTex", texture);
        texture.SetPixels32(Filled(64, Black));
        texture.Apply();
        Show(Mesh.Quad, material, size: 8);
        stage.Frame();
        texture.SetPixels32(2, 1, 3, 4, Filled(12, Red));
        texture.SetPixel(7, 7, Color.Green);
        stage.Frame();
        Assert.Equal(Black, stage.Picture()[3, 5]);
        texture.Apply();
        texture.SetPixel(0, 0, Color.Blue);
        stage.Frame();
        var picture = stage.Picture();
        for (var y = 0; y < 8; y++)
        {
            for (var x = 0; x < 8; x++)
            {
                var expected = x is >= 2 and < 5 && y is >= 1 and < 5 ? Red : (x, y) == (7, 7) ? Green : Black;
                Assert.Equal((x, y, expected), (x, y, picture[x, 7 - y]));
            }
        }
        Assert.Throws<ArgumentOutOfRangeException>(() => texture.SetBlock(7, 0, 2, 1, new byte[8]));
        Assert.Throws<ArgumentException>(() => texture.SetBlock(0, 0, 2, 1, new byte[7]));
    }

    private static Color32[] Filled(int count, Color32 color)
    {
        var result = new Color32[count];
        Array.Fill(result, color);
        return result;
    }
}
