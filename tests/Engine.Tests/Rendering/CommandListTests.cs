/*
 * Tests command lists by recording work into them and comparing pixels afterwards. The usual path
 * is to open a Stage, take a list by name, record targets, globals, draws and blits, run the list,
 * return it, and then read a target or the stage's picture. The first test runs its list through
 * the render context when a camera finishes; the others call Run themselves. A recorded call must
 * keep the values it was given, so the first two tests change their arrays after recording.
 * Pictures are indexed by column and row, with row 0 at the top.
 */
using System;
using Xunit;
using static Brimhold.Engine.Tests.Rendering.Scenery;

namespace Brimhold.Engine.Tests.Rendering;

public class CommandListTests
{
    [Fact]
    public void CommandListsDrawIntoTargetsOfTheirOwn()
    {
        using var stage = new Stage(20, 10);
        FlatCamera(10);
        var half = Shader.PropertyId("_Half");
        RenderTarget kept = new(4, 4), sized = new(9, 3);
        var tint = Shader.PropertyId("_Color");
        // This runs inside the first stage.Frame below, so the asserts after that frame see what
        // the list has drawn.
        RenderContext.CameraFinished += (context, _) =>
        {
            var list = CommandList.Take("Aside");
            list.TakeTemporary(half, context.TargetDescription.Resized(10, 5));
            list.SetTarget(TargetId.Named(half));
            list.ClearTarget(true, true, Color.Blue);
            list.SetViewProjection(Matrix4x4.Identity, Matrix4x4.Ortho(0, 10, 0, 5, -1, 1));
            // Two places are given but the count is 1. A quad of size 5 around 2.5 covers x from 0
            // to 5 of the 10 in view, so the copy to the camera is green on the left and blue on
            // the right.
            var places = new[] { At(2.5f, 2.5f, 5), Matrix4x4.Zero };
            list.DrawInstanced(Mesh.Quad, 0, Plain(Color.Green), -1, places, 1);
            // The list hasn't run yet, so the green half appears only if DrawInstanced took its
            // own copy of the places.
            places[0] = Matrix4x4.Zero;
            list.Copy(TargetId.Named(half), TargetId.Camera);
            // The same global is red for the first blit and white after it. The kept target must
            // come out red, so globals have to change in the order of the list, not before it
            // runs.
            list.SetGlobalColor(tint, Color.Red);
            list.Blit(null, kept, new Material("Unlit/Color"));
            list.SetGlobalColor(tint, Color.White);
            list.Blit(null, sized, ShownSize());
            list.ReleaseTemporary(half);
            context.Run(list);
            list.Return();
            // The second return is deliberate: if it put the list into the pool twice, the two
            // lists taken next would be one and the same.
            list.Return();
            Assert.NotSame(CommandList.Take("One"), CommandList.Take("Another"));
        };
        stage.Frame();
        Assert.Equal((Green, Blue), (stage.Picture()[4, 5], stage.Picture()[15, 5]));
        Assert.Equal(new Color32(9, 3, 0), sized.ReadPixels()[0]);
        var material = new Material("Unlit/Texture");
        material.SetTexture("_MainTex", kept);
        Draw.Mesh(Mesh.Quad, At(0, 0, 20), material);
        // Without this the handler would run again and copy its green and blue over the mesh; the
        // pixel checked below would be blue instead of red.
        RenderContext.Reset();
        stage.Frame();
        Assert.Equal(Red, stage.Picture()[10, 5]);
        // A target that has gone back stays safe to look at, and returning it twice doesn't give it to two owners.
        Assert.NotNull(Shader.GetGlobalTexture(half));
        var target = TargetPool.Take(8, 8);
        TargetPool.Return(target);
        TargetPool.Return(target);
        Assert.Same(target, TargetPool.Take(8, 8));
        Assert.NotSame(target, TargetPool.Take(8, 8));
    }

    [Theory]
    [InlineData(3)]
    [InlineData(200)]
    public void CopiesInACommandListBringValuesOfTheirOwn(int copies)
    {
        using var stage = new Stage(40, 20);
        var material = new Material(Shader.FromText("""
            #shader Test/Copies
            #property _Light float 0 instanced
            #property _Parts matrix instanced
            #pass UniversalForward
            #cull off
            #vertex
            flat out uvec4 parts;
            flat out float light;
            void main()
            {
                parts = _PartsBits(6 >> 1);
                light = _Light * halves(_PartsBits(0).x).y;
                gl_Position = toClip(toWorld(Position));
            }
            #fragment
            flat in uvec4 parts;
            flat in float light;
            out vec4 result;
            void main() { result = vec4(parts.xyz, 255.0) / 255.0 * light; }
            """));
        // Small integers are floats that a graphics card takes for zero.
        static float Raw(int number) => BitConverter.Int32BitsToSingle(number);
        var places = new Matrix4x4[copies];
        var parts = new Matrix4x4[copies];
        // Copy i stands in column i % 4 and carries 255 in one channel: red in column 0, green in
        // 1, blue in 2 and none in 3. With 200 copies those in one column cover each other, but
        // have the same colour.
        for (var i = 0; i < copies; i++)
        {
            places[i] = At(i % 4 * 10 + 5, 5, 8);
            // Two halves in one number: 7 and 1.
            parts[i].m00 = Raw(0x47003C00);
            (parts[i].m03, parts[i].m13, parts[i].m23) = (Raw(i % 4 == 0 ? 255 : 0), Raw(i % 4 == 1 ? 255 : 0), Raw(i % 4 == 2 ? 255 : 0));
        }
        var block = new MaterialBlock();
        block.SetMatrices("_Parts", parts);
        var light = Shader.PropertyId("_Light");
        var own = new RenderTarget(4, 4);
        var list = CommandList.Take("Copies");
        list.SetViewProjection(Matrix4x4.Identity, Matrix4x4.Ortho(0, 40, 0, 20, -1, 1));
        // The block holds no values for _Light, so each draw uses the global as it stands at that
        // point of the list.
        list.SetGlobalFloat(light, 1);
        list.DrawInstanced(Mesh.Quad, 0, material, 0, places, copies, block);
        // The second draw goes 10 units higher, to row 5 of the picture, while the first must stay
        // at row 15 although both use this array.
        for (var i = 0; i < copies; i++)
            places[i].m13 += 10;
        // Reversed, column 0 gets blue for 3 copies. For 200 copies place 1 gets what copy 198
        // had, and 198 % 4 is 2, so blue is in column 1.
        parts.AsSpan().Reverse();
        block.SetMatrices("_Parts", parts);
        list.SetGlobalFloat(light, 0.2f);
        list.DrawInstanced(Mesh.Quad, 0, material, 0, places, copies, block);
        // After the reversal the last matrix is the one that came first, which is red. The blit
        // has no block, so it must find the matrix in the material.
        material.SetMatrix("_Parts", parts[^1]);
        list.SetGlobalFloat(light, 1);
        list.Blit(null, own, material);
        stage.Frame();
        list.Run();
        list.Return();
        var picture = stage.Picture();
        Assert.Equal((Red, Green, Blue), (picture[5, 15], picture[15, 15], picture[25, 15]));
        // The light of 0.2 gives 0.2 * 255 = 51 in blue and alpha. This also shows which half was
        // read: with 7 instead of 1 the product would be 1.4 and end at 255.
        Assert.Equal(new Color32(0, 0, 51, 51), picture[copies == 3 ? 5 : 15, 5]);
        Assert.Equal(Red, own.ReadPixels()[5]);
    }

    [Theory]
    [InlineData("Hidden/GaussianBlur", 2, 55)]
    [InlineData("Hidden/BoxBlur", 2, 51)]
    public void BlursSpreadTheirPictureInTwoPasses(string shader, int strength, int middle)
    {
        using var stage = new Stage(10, 10);
        var dot = new Texture2D(15, 15);
        dot.SetPixel(7, 7, Color.White);
        var material = new Material(shader);
        material.SetInt("_BlurStrength", strength);
        RenderTarget half = new(15, 15), whole = new(15, 15);
        var list = CommandList.Take("Blur");
        // The second blit reads what the first has written, so their order matters: pass 0 spreads
        // along x, pass 1 along y.
        list.Blit(dot, half, material, 0);
        list.Blit(half, whole, material, 1);
        list.Run();
        list.Return();
        // Along x alone a line remains; its middle has the share of one look.
        Color32[] line = half.ReadPixels(), spot = whole.ReadPixels();
        // For the box blur 51 is 255 / 5, an equal share for five looks; the Gaussian one gives
        // its middle slightly more.
        Assert.InRange(line[7 * 15 + 7].r, middle - 4, middle + 4);
        Assert.True(line[7 * 15 + 5].r > 10 && line[5 * 15 + 7].r == 0 && spot[5 * 15 + 7].r > 0 && spot[0].r == 0);
    }

    [Fact]
    public void FinishedPicturesGetSmoothEdgesOrABlurAlongOneWay()
    {
        using var stage = new Stage(10, 10);
        var stairs = new Texture2D(32, 32);
        // The edge moves right by one pixel every three rows: white starts at x = 9 in rows 0 to 2
        // and at x = 10 in rows 3 to 5.
        for (var i = 0; i < 32 * 32; i++)
            stairs.SetPixel(i % 32, i / 32, i % 32 > i / 32 / 3 + 8 ? Color.White : Color.Black);
        stairs.Apply();
        Color32[] Through(string shader)
        {
            var target = new RenderTarget(32, 32);
            var list = CommandList.Take("Through");
            list.SetGlobalVector(Shader.PropertyId("offsets"), new Vector4(1 / 32f, 0, 0, 0));
            list.Blit(stairs, target, new Material(shader));
            list.Run();
            list.Return();
            return target.ReadPixels();
        }
        // How far a picture is from one in which each pixel has as much white as lies right of a straight line.
        float Roughness(Color32[] picture)
        {
            var sum = 0f;
            // Rows near the top and bottom are left out. In the untouched stairs the middle row of
            // each step fits the line and the other two are off by a third of a pixel, so 11 of
            // these 16 rows add up to about 3.67.
            for (var i = 8 * 32; i < 24 * 32; i++)
                sum += MathF.Abs(picture[i].r / 255f - Maths.Clamp01(i % 32 - 8 - (i / 32 - 1) / 3f));
            return sum;
        }
        float before = Roughness(stairs.GetPixels32()), after = Roughness(Through("Hidden/FXAA"));
        Assert.True(after < before * 0.95f, $"{before} became {after}");
        var blurred = Through("Hidden/OffsetBlur");
        // White starts at x = 9, so these are running sums of the weights from the outside in:
        // 0.05, 0.15, 0.3 and 0.7 of 255. Pixel 5 is four away from the edge and gets nothing.
        Assert.Equal((0, 13, 38, 76, 179), (blurred[1 * 32 + 5].r, blurred[1 * 32 + 6].r, blurred[1 * 32 + 7].r, blurred[1 * 32 + 8].r, blurred[1 * 32 + 9].r));
    }
}
