/*
 * Draws quads packed into two matrices per instance with the HUD/Instanced shader and checks
 * pixels of the finished picture. Tiny point-filtered textures give each id its own colours, so a
 * colour tells which texel was fetched. The numbers of the three copies lie in one array, which is
 * cut into _Param1 and _Param2 and drawn when the camera has finished. The array must therefore be
 * filled and the handler attached before the frame is run.
 */
using System;
using System.Runtime.InteropServices;
using Xunit;
using static Brimhold.Engine.Tests.Rendering.Scenery;

namespace Brimhold.Engine.Tests.Rendering;

public class HudShaderTests
{
    /// <summary>
    /// Puts the bits of two halves into one float, high in the upper 16. The result is a container,
    /// and arithmetic on it would spoil both halves.
    /// </summary>
    private static float Two(float high, float low) => BitConverter.UInt32BitsToSingle(
        (uint)BitConverter.HalfToUInt16Bits((Half)high) << 16 | BitConverter.HalfToUInt16Bits((Half)low));

    /// <summary>
    /// Expects eight halves, four for each id: x, y, width and height in texels. (1, 0, 2, 1) is a
    /// picture two texels wide that begins at the second.
    /// </summary>
    private static Texture2D Mapping(params Half[] numbers)
    {
        var mapping = new Texture2D(2, 1, TextureFormat.RgbaHalf) { Filter = TextureFilter.Point };
        mapping.SetBlock(0, 0, 2, 1, MemoryMarshal.AsBytes(numbers.AsSpan()));
        mapping.Apply();
        return mapping;
    }

    private static Texture2D Row(params Color32[] colors)
    {
        var row = new Texture2D(colors.Length, 1) { Filter = TextureFilter.Point };
        row.SetPixels32(colors);
        row.Apply();
        return row;
    }

    [Fact]
    public void PicturesAndLettersComeFromTheirNumbers()
    {
        using var stage = new Stage(60, 20);
        FlatCamera(20);
        var material = new Material("HUD/Instanced");
        // The first picture is red, the second green and blue. The letter is white with one pixel around it.
        material.SetTexture("_AtlasTex", Row(Red, Green, Blue, Black));
        material.SetTexture("_AtlasMappingTex", Mapping((Half)0, (Half)0, (Half)1, (Half)1, (Half)1, (Half)0, (Half)2, (Half)1));
        material.SetTexture("_MainTex", Row(Black, Red, White, Green));
        material.SetTexture("_FontMappingTex", Mapping(default, default, default, default, (Half)2, (Half)0, (Half)1, (Half)1));
        foreach (var (name, value) in new[] { ("_AtlasWidth", 4), ("_AtlasMappingWidth", 2), ("_TextureWidth", 4), ("_FontMappingWidth", 2) })
            material.SetInt(name, value);
        var numbers = new float[3, 32];
        void Quad(int copy, int quad, int id, Vector2 at, Vector2 size)
        {
            numbers[copy, quad] = Two(at.x, at.y);
            numbers[copy, 16 + quad] = Two(size.x, size.y);
            // Two ids share a float, the even quad in the upper half: quads 0 and 1 use slot 9,
            // quad 8 uses slot 13. Masking keeps the neighbour's id. Ids are stored one higher, so
            // id 0 differs from an untouched slot.
            ref var ids = ref numbers[copy, 9 + quad / 2];
            var bits = BitConverter.SingleToUInt32Bits(ids);
            var half = (uint)BitConverter.HalfToUInt16Bits((Half)(id + 1));
            ids = BitConverter.UInt32BitsToSingle(quad % 2 == 0 ? bits & 0xFFFF | half << 16 : bits & 0xFFFF0000 | half);
        }
        for (var copy = 0; copy < 3; copy++)
            (numbers[copy, 30], numbers[copy, 31]) = (Two(1, 1), Two(1, 1));
        // Ten units of the world wide, in hundredths: the first and the last of the nine, half as bright.
        Quad(0, 0, 0, new Vector2(-500, -500), new Vector2(1000, 1000));
        // Slot 14 shifts this copy by -20, so the span 5 to 15 lands on columns 15 to 25. The 0.2
        // in slot 30 dims only green: 0.2 * 255 = 51.
        Quad(0, 8, 1, new Vector2(500, -500), new Vector2(1000, 1000));
        (numbers[0, 14], numbers[0, 30]) = (-20, Two(1, 0.2f));
        // The right half of the second picture, turned upside down.
        Quad(1, 1, 1, new Vector2(0, -500), new Vector2(500, 1000));
        (numbers[1, 26], numbers[1, 27], numbers[1, 28]) = (1, 0.5f, MathF.PI);
        // A letter of three units with its margin.
        Quad(2, 0, 1, new Vector2(0, 0), new Vector2(9, 5));
        (numbers[2, 14], numbers[2, 25], numbers[2, 27], numbers[2, 29]) = (15, 1, 1, 1);

        Matrix4x4[] places = [Matrix4x4.Identity, Matrix4x4.Identity, Matrix4x4.Identity], first = new Matrix4x4[3], second = new Matrix4x4[3];
        // The array lies row after row in memory, so each copy begins 32 floats after the last.
        // The casts below move bits without converting them, as packed halves need.
        var all = MemoryMarshal.CreateSpan(ref numbers[0, 0], numbers.Length);
        for (var copy = 0; copy < 3; copy++)
        {
            first[copy] = MemoryMarshal.Cast<float, Matrix4x4>(all.Slice(copy * 32, 16))[0];
            second[copy] = MemoryMarshal.Cast<float, Matrix4x4>(all.Slice(copy * 32 + 16, 16))[0];
        }
        var block = new MaterialBlock();
        block.SetMatrices("_Param1", first);
        block.SetMatrices("_Param2", second);
        RenderContext.CameraFinished += (context, _) =>
        {
            var list = CommandList.Take("Labels");
            list.DrawInstanced(BuiltInMeshes.NineQuads, 0, material, 0, places, 3, block);
            context.Run(list);
            list.Return();
        };
        stage.Frame();
        var picture = stage.Picture();
        Assert.Equal((Black, Red), (picture[3, 10], picture[10, 10]));
        Assert.Equal((new Color32(0, 51, 0), Blue), (picture[17, 10], picture[22, 10]));
        // The half turn takes the span 0 to 5 to -5 to 0, which is columns 25 to 30.
        Assert.Equal((Black, Blue, Black), (picture[24, 4], picture[27, 10], picture[32, 10]));
        // Nine units from column 45 show three texels, three columns each: margin, letter, margin.
        Assert.Equal((Red, White, Green, Black), (picture[46, 8], picture[49, 8], picture[52, 8], picture[49, 12]));
    }
}
