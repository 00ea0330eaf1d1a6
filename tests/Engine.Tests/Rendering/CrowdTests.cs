/*
 * Tests crowds whose figures are moved by bones stored in a texture, both in their colours and in
 * their shadows. Movement builds that texture, and a MaterialBlock hands it to the instanced draw
 * together with a frame for each copy. The first test reads the places of three figures from the
 * picture. The second moves a roof through the block alone and watches its shadow and the number
 * of draw calls.
 */
using System;
using System.Runtime.InteropServices;
using Xunit;
using static Brimhold.Engine.Tests.Rendering.Scenery;

namespace Brimhold.Engine.Tests.Rendering;

public class CrowdTests
{
    private const int Width = 4, Height = 8, Bones = 2;

    /// <summary>Three frames: the first bone stays, the second moves ten units to the right with each frame.</summary>
    private static Texture2D Movement()
    {
        // Texels hold rows of matrices, so they are read by point: filtering would mix
        // neighbouring rows.
        var texture = new Texture2D(Width, Height, TextureFormat.RgbaHalf) { Filter = TextureFilter.Point };
        var rows = new Half[Width * Height * 4];
        for (var pixel = 0; pixel < 3 * Bones * 3; pixel++)
        {
            // A bone takes three texels, one for each row of its matrix, and a frame takes six.
            // Pixel 15 is row 0 of bone 1 in frame 2, so its fourth number, the shift along x, is
            // 1 * 2 * 10 = 20.
            int row = pixel % 3, bone = pixel / 3 % Bones, frame = pixel / 3 / Bones;
            rows[pixel * 4 + row] = (Half)1;
            if (row == 0)
                rows[pixel * 4 + 3] = (Half)(bone * frame * 10);
        }
        texture.SetBlock(0, 0, Width, Height, MemoryMarshal.AsBytes(rows.AsSpan()));
        texture.Apply();
        return texture;
    }

    [Fact]
    public void EachFigureOfACrowdIsAtItsOwnMoment()
    {
        using var stage = new Stage(60, 40);
        FlatCamera(40);
        RenderSettings.Ambient = Color.White;
        var figure = EngineObject.Copy(Mesh.Quad);
        // Each corner hangs wholly on bone 1, the one that moves; the second corner does so by two
        // halves, which must add up to the same shift.
        figure.SetUvs(2, [new Vector4(1, 1, 0, 0), new(1, 0.5f, 1, 0.5f), new(1, 1, 0, 0), new(1, 1, 0, 0)]);
        var block = new MaterialBlock();
        block.SetTexture("BoneAnimTex", Movement());
        block.SetVector("BoneAnimTex_Size_BoneNum", new Vector4(Width, Height, Bones, 1));
        // The first frame, half way to the second, and the third by its first pixel.
        block.SetVectors("VTFSkinning_Frame_LeftFrame_RightFrame_Percent", [new(0, 1, 0, 0), new(0, 1, 0.5f, 0), new(2 * Bones * 3, 0, 0, 1)]);
        block.SetVectors("Gpu_Instanced_Vector4_Param", [new(1, 0, 0, 1), new(0, 1, 0, 1), new(0, 0, 1, 1)]);
        // The third figure has blue as its colour but 0 here, and is expected to come out white.
        block.SetFloats("Gpu_Instanced_Float_Param", [1, 1, 0]);
        var places = new Matrix4x4[3];
        for (var i = 0; i < 3; i++)
            places[i] = Matrix4x4.Translate(new Vector3(-25, 15 - i * 10, 0)) * Matrix4x4.TRS(default, Quaternion.Identity, new Vector3(1, 10, 1));
        figure.SetPositions([new(-5, -0.5f, 0), new(-5, 0.5f, 0), new(5, 0.5f, 0), new(5, -0.5f, 0)]);
        Draw.Instanced(figure, 0, new Material("Crowd/Colour"), places, 3, block);
        stage.Frame();
        var picture = stage.Picture();
        // Unmoved, a figure covers columns 0 to 10. The second is shifted by half of 10 and covers
        // 5 to 15, the third by 20 and covers 20 to 30.
        Assert.Equal((Red, Black), (picture[5, 5], picture[11, 5]));
        Assert.Equal((Black, Green, Black), (picture[3, 15], picture[7, 15], picture[16, 15]));
        Assert.Equal((Black, White, Black), (picture[18, 25], picture[25, 25], picture[31, 25]));
    }

    [Fact]
    public void ShadowsFollowACrowdAndStayWhereNothingMoves()
    {
        using var stage = new Stage(60, 60);
        RenderSettings.Ambient = Color.Black;
        var camera = new GameObject("Camera").AddComponent<Camera>();
        camera.Transform.Position = new Vector3(0, 30, 0);
        camera.Transform.EulerAngles = new Vector3(90, 0, 0);
        camera.FieldOfView = 40;
        new GameObject("Sun").AddComponent<Light>().Transform.EulerAngles = new Vector3(45, 90, 0);
        // The ground and the five small planes stand still. The planes are away from the middle
        // and add standing things whose shadows shouldn't have to be drawn again.
        Show(Mesh.Plane, Plain(Color.White, "Lit/Colour"), size: 3);
        for (var i = 0; i < 5; i++)
            Show(Mesh.Plane, Plain(Color.White, "Lit/Colour"), new Vector3(i * 3 - 6, 1, 8), 0.1f);
        // A roof at height 5, whose shadow lies 5 units further along x.
        var roof = new Mesh();
        roof.SetPositions([new(-7, 5, -2), new(-7, 5, 2), new(-3, 5, 2), new(-3, 5, -2)]);
        roof.SetNormals([Vector3.Up, Vector3.Up, Vector3.Up, Vector3.Up]);
        roof.SetUvs(2, [new Vector4(1, 1, 0, 0), new(1, 1, 0, 0), new(1, 1, 0, 0), new(1, 1, 0, 0)]);
        roof.SetTriangles([0, 1, 2, 2, 3, 0]);
        var (block, material) = (new MaterialBlock(), new Material("Crowd/Colour"));
        block.SetTexture("BoneAnimTex", Movement());
        block.SetVector("BoneAnimTex_Size_BoneNum", new Vector4(Width, Height, Bones, 1));
        (bool Shade, int Draws) Look(int frame)
        {
            // Mesh, places and material stay the same between looks, so a change of the shadow has
            // to be noticed from the block's values. Frame 2 moves the roof by 20 and its shadow
            // out of the middle.
            block.SetVectors("VTFSkinning_Frame_LeftFrame_RightFrame_Percent", [new Vector4(frame, 0, 0, 0), new(frame, 0, 0, 0)]);
            Draw.Instanced(roof, 0, material, [Matrix4x4.Identity, Matrix4x4.Identity], 2, block);
            stage.Frame();
            return (stage.Picture()[30, 30].r < 20, Gpu.DrawCalls);
        }
        // Many equal frames let the shadows settle, so that the count taken next is that of a
        // scene at rest.
        for (var i = 0; i < 40; i++)
            Look(0);
        var (shade, draws) = Look(0);
        Assert.True(shade);
        // The draw calls of this first change aren't compared; those of the next two looks are.
        Assert.False(Look(2).Shade);
        // Only what moves is drawn once more.
        Assert.Equal((true, draws + 1), Look(0));
        Assert.Equal((false, draws + 1), Look(2));
    }
}
