/*
 * Writes known pixels into textures, arrays, cube maps and render targets and checks what comes
 * back, either by reading the pixels or by drawing a frame. The drawing tests open a Stage, place
 * a flat camera, show a quad whose material samples the texture, run Frame and then inspect
 * Picture. Sizes are chosen so that the expected colours can be worked out by hand. Texture rows
 * count from below and Picture rows from above, so comparisons by place flip y.
 */
using System;
using Xunit;
using static Brimhold.Engine.Tests.Rendering.Scenery;

namespace Brimhold.Engine.Tests.Rendering;

public class TextureTests
{
    [Fact]
    public void PicturesAreDecodedWithRowsFromBelow()
    {
        var drawn = new Texture2D(3, 2);
        // Pixels run along a row first: with a width of 3, index 2 is (2, 0) and index 3 starts
        // the second row.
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
        // A PNG's width ends at byte 20 (8 of signature, 4 of length, 4 of type, 4 of width), so
        // this cut loses the height and what follows. The refused load must leave the earlier size
        // in place.
        Assert.False(texture.LoadImage(file.AsSpan(0, 20)));
        Assert.Equal((3, 2), (texture.Width, texture.Height));

        // A few bytes that announce 16384 x 16384 pixels, which would take a gigabyte.
        byte[] huge = [.. "BM"u8, 0, 0, 0, 0, 0, 0, 0, 0, 54, 0, 0, 0, 40, 0, 0, 0, 0, 64, 0, 0, 0, 64, 0, 0, 1, 0, 24, 0, .. new byte[100]];
        // Width and height are each stored as 0, 64, 0, 0, low byte first, which is 64 * 256 =
        // 16384, yet only 100 bytes follow the header.
        Assert.False(texture.LoadImage(huge));
    }

    [Fact]
    public void FromAfarAPixelShowsTheMeanOfWhatItCovers()
    {
        // 40 x 24 texture pixels on 5 x 3 screen pixels make each screen pixel cover a block of 8
        // x 8.
        using var stage = new Stage(5, 3);
        FlatCamera(3);
        var texture = new Texture2D(40, 24, mips: true);
        for (var i = 0; i < 40 * 24; i++)
        {
            // Every second pixel is black, the others get brighter from block to block.
            var (x, y) = (i % 40, i / 40);
            // The integer division x / 8 gives the block, 0 to 4. Half of each block is black,
            // which halves its mean: block 1 has red 0.25 * 255 / 2, about 32, the step expected
            // below.
            texture.SetPixel(x, y, (x + y) % 2 == 0 ? Color.Black : new Color(x / 8 / 4f, y / 8 / 2f, 1));
        }
        texture.Apply();
        var material = new Material("Unlit/Texture");
        material.SetTexture("_MainTex", texture);
        Show(Mesh.Quad, material).Transform.LocalScale = new Vector3(5, 3, 1);
        stage.Frame();
        var picture = stage.Picture();
        for (var i = 0; i < 15; i++)
        {
            var seen = picture[i % 5, 2 - i / 5];
            Assert.Equal((i % 5 * 32, i / 5 * 64, 128), (Near(seen.r, 32), Near(seen.g, 64), Near(seen.b, 128)));
        }

        // Adding 4 first lets a value fall up to 4 short of its step: with step 32, 28 to 59 count
        // as 32.
        static int Near(byte value, int step) => (value + 4) / step * step;
    }

    [Fact]
    public void ShadersReadDistancesFromPicturesWithoutSteps()
    {
        // The two values lie only 4 apart. A blend rounded to whole bytes could give just 5
        // levels, and once stretched to the full range these would miss the tolerance of 4.
        const int Size = 64, Low = 100, High = 104;
        using var stage = new Stage(Size, Size);
        FlatCamera(Size);
        var texture = new Texture2D(2, 2);
        texture.SetPixels32([new(Low, Low, 0), new(High, Low, 0), new(Low, High, 0), new(High, High, 0)]);
        texture.Apply();
        var material = new Material(Shader.FromText($$"""
            #shader Test/Distances
            #property _MainTex texture white
            #pass UniversalForward
            #vertex
            out vec2 uv;
            void main() { uv = Uv0.xy; gl_Position = toClip(toWorld(Position)); }
            #fragment
            uniform sampler2D _MainTex;
            in vec2 uv;
            out vec4 result;
            void main() { result = vec4((blended(_MainTex, uv).rg * 255.0 - {{Low}}.0) / {{High - Low}}.0, 0.0, 1.0); }
            """));
        material.SetTexture("_MainTex", texture);
        Show(Mesh.Quad, material, size: Size);
        stage.Frame();
        var picture = stage.Picture();
        // From the middle of one pixel to that of the next.
        static int Expected(int place) => (int)(Math.Clamp((place + 0.5f) / Size * 2 - 0.5f, 0, 1) * 255);
        // Red grows with x and green with y from below. Expected(0) is clamped to 0, Expected(32)
        // is (32.5 / 64 * 2 - 0.5) * 255 = 131, and Expected(63) is clamped to 255.
        for (var i = 0; i < Size; i++)
        {
            Assert.InRange(picture[i, 20].r, Expected(i) - 4, Expected(i) + 4);
            Assert.InRange(picture[20, Size - 1 - i].g, Expected(i) - 4, Expected(i) + 4);
        }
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
        // Place (3, 5) from above is texture pixel (3, 2), inside the red block of columns 2 to 4
        // and rows 1 to 4, which has not been applied yet.
        Assert.Equal(Black, stage.Picture()[3, 5]);
        texture.Apply();
        // Set after Apply, so the loop below still expects black at (0, 0).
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
        // Eight bytes are right for two pixels, so only the place is wrong: column 7 plus 2
        // exceeds 8. The next call fits but is a byte short. Assert.Throws wants the exact type,
        // so one exception can't stand in for the other.
        Assert.Throws<ArgumentOutOfRangeException>(() => texture.SetBlock(7, 0, 2, 1, new byte[8]));
        Assert.Throws<ArgumentException>(() => texture.SetBlock(0, 0, 2, 1, new byte[7]));
    }

    [Fact]
    public void ArraysAndCubesShowTheLayerThatTheShaderAsksFor()
    {
        using var stage = new Stage(20, 10);
        FlatCamera(10);
        var red = new Texture2D(2, 2);
        red.SetPixels32(Filled(4, Red));
        var array = new TextureArray(2, 2, 3);
        array.SetSlice(2, red);
        var cube = new CubeMap(2);
        cube.SetFace(CubeFace.Down, red);
        Assert.Throws<ArgumentException>(() => array.SetSlice(0, new Texture2D(1, 2)));
        Material Sample(string type, string place, Texture texture)
        {
            var material = new Material(Shader.FromText($$"""
                #shader Test/{{type}}
                #property _Layers texture white
                #pass UniversalForward
                #vertex
                void main() { gl_Position = toClip(toWorld(Position)); }
                #fragment
                uniform {{type}} _Layers;
                out vec4 result;
                void main() { result = texture(_Layers, {{place}}); }
                """));
            material.SetTexture("_Layers", texture);
            return material;
        }
        // The third coordinate picks slice 2, and the direction (0, -1, 0) picks the face Down,
        // the only layers that were given red. The quads fill the left and right half of the
        // picture.
        Show(Mesh.Quad, Sample("sampler2DArray", "vec3(0.5, 0.5, 2.0)", array), new Vector3(-5, 0, 0), 10);
        Show(Mesh.Quad, Sample("samplerCube", "vec3(0.0, -1.0, 0.0)", cube), new Vector3(5, 0, 0), 10);
        stage.Frame();
        Assert.Equal((Red, Red), (stage.Picture()[5, 5], stage.Picture()[15, 5]));
    }

    [Fact]
    public void TargetsAreFilledAndReadBetweenTheFrames()
    {
        using var stage = new Stage(10, 10);
        var target = new RenderTarget(4, 2);
        var list = CommandList.Take("Fill");
        list.SetTarget(target);
        list.ClearTarget(true, true, Color.Blue);
        // One unit is one pixel of the 4 x 2 target, so the quad around (0.5, 0.5) covers just the
        // first pixel of the lowest row, where ReadPixels begins.
        list.SetViewProjection(Matrix4x4.Identity, Matrix4x4.Ortho(0, 4, 0, 2, -1, 1));
        list.DrawMesh(Mesh.Quad, At(0.5f, 0.5f, 1), Plain(Color.Red));
        list.Run();
        list.Return();
        Assert.Equal([Red, Blue, Blue, Blue, Blue, Blue, Blue, Blue], target.ReadPixels());
        // Two pixels from the start of the second row; the first row would have begun with red.
        Assert.Equal([Blue, Blue], target.ReadPixels(0, 1, 2, 1));
        // The frame that follows is not disturbed.
        FlatCamera(10);
        Show(Mesh.Quad, Plain(Color.Green), size: 10);
        stage.Frame();
        Assert.Equal(Green, stage.Picture()[5, 5]);
    }

    private static Color32[] Filled(int count, Color32 color)
    {
        var result = new Color32[count];
        Array.Fill(result, color);
        return result;
    }
}
