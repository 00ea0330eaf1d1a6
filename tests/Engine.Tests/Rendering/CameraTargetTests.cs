/*
 * Tests what cameras leave in their targets under different render scales, HDR settings and
 * numbers of samples. A test makes a Stage, sets PipelineAsset.Current, shows flat quads, draws
 * frames and then reads single pixels. Extra drawing comes in by two paths: a RenderFeature adds a
 * pass that runs within the camera, and a handler of RenderContext.CameraFinished runs at its end.
 * Where FlatCamera gets the height of the picture it fills, one unit is one pixel and x = 0 is the
 * middle. Rows of stage.Picture count from the top, those of ReadPixels from the bottom.
 */
using System.Collections.Generic;
using Xunit;
using static Brimhold.Engine.Tests.Rendering.Scenery;

namespace Brimhold.Engine.Tests.Rendering;

public class CameraTargetTests
{
    [Fact]
    public void SeveralSamplesSmoothTheEdgesOfSolidThings()
    {
        using var stage = new Stage(40, 40);
        PipelineAsset.Current.MsaaSamples = 4;
        var first = FlatCamera(40);
        Show(Mesh.Quad, Plain(Color.White), size: 20).Transform.EulerAngles = new Vector3(0, 0, 10);
        // A second camera adds to the picture of the first, depth included.
        var second = FlatCamera(40);
        (second.Depth, second.ClearMode, second.CullingMask) = (1, CameraClear.None, 1 << 5);
        // Layer 5 is left to the second camera, so the red quad can reach the picture only through
        // it.
        first.CullingMask = ~second.CullingMask;
        Show(Mesh.Quad, Plain(Color.Red), new Vector3(0, 0, 1), 30).GameObject.Layer = 5;
        stage.Frame();
        var picture = stage.Picture();
        var tones = new HashSet<byte>();
        for (var x = 0; x < 40; x++)
            tones.Add(picture[x, 11].g);
        // Red and black both have no green and white has all of it, so a third tone in this row
        // must be a pixel that the white quad's edge covers in part.
        Assert.True(tones.Count > 2, $"{tones.Count} tones along an edge");
        // Red is drawn later but lies behind at z = 1, so white in the middle shows that the first
        // camera's depth was kept. Column 6 is 13.5 left of the middle, where red reaches and the
        // turned white quad doesn't.
        Assert.Equal((White, Red), (picture[20, 20], picture[6, 20]));
    }

    [Theory]
    [InlineData(0.5f, false, 1)]
    [InlineData(1f, true, 1)]
    [InlineData(2f, true, 4)]
    public void ACameraOfAnotherSizeOrBrightnessShowsTheSame(float scale, bool hdr, int samples)
    {
        using var stage = new Stage(40, 20);
        (PipelineAsset.Current.RenderScale, PipelineAsset.Current.Hdr, PipelineAsset.Current.MsaaSamples) = (scale, hdr, samples);
        // The camera has the right half, columns 20 to 39, with its middle at column 30.
        FlatCamera(20).ViewportRect = new Rect(0.5f, 0, 0.5f, 1);
        Show(Mesh.Quad, Plain(Color.Green), new Vector3(5, 5, 0), 10);
        stage.Frame(2);
        var picture = stage.Picture();
        // The quad covers 0 to 10 right of and above the middle of the view, which is columns 30
        // to 39 and rows 0 to 9. No camera draws the left half, so it must be black.
        Assert.Equal((Green, Black, Black, Black), (picture[35, 5], picture[25, 5], picture[35, 15], picture[5, 5]));
    }

    /// <summary>A window whose edge is dragged has another size in each frame.</summary>
    [Fact]
    public void PicturesOfFormerSizesTakeNoMemory()
    {
        using var stage = new Stage(40, 40);
        FlatCamera(40);
        var pictures = new List<RenderTarget>();
        // Takes one more picture as large as the target whenever a camera is finished. The list
        // keeps them all, so that it can be seen later which were destroyed.
        RenderContext.CameraFinished += (context, _) => pictures.Add(context.TakeTemporary(Shader.PropertyId("_Seen"), context.TargetDescription));
        var lasting = 0;
        for (var width = 41; width <= 60; width++)
        {
            stage.Host.Resize(width, 40);
            // Somebody may still want to copy what was seen last.
            MainThread.Post(() => lasting += pictures.Count > 0 && !pictures[^1].IsDestroyed ? 1 : 0);
            // The posted check runs before this frame's camera is finished, so it looks at the
            // picture of the frame before.
            stage.Frame();
        }
        // Of the 20 widths the first has no earlier picture, which leaves 19 that had to live on
        // into the next frame.
        Assert.Equal((60, 19), (pictures[^1].Width, lasting));
        // At most 3 of the 20 pictures may still be there, so former sizes must really be
        // destroyed and not just laid aside for later use.
        Assert.InRange(pictures.FindAll(picture => !picture.IsDestroyed).Count, 1, 3);
    }

    /// <summary>Draws a row of marks that tell what is left of the camera's depth, stencil and size.</summary>
    private sealed class Marks : RenderPass
    {
        /// <summary>
        /// Paints the size of the target being drawn to as red and green, which the test reads at
        /// column 45.
        /// </summary>
        private readonly Material size = ShownSize();

        /// <summary>
        /// The pass puts its row at y = -5 and the handler in the test at y = 5, so one picture
        /// shows both moments.
        /// </summary>
        public override void Execute(RenderContext context) => Draw(context, -5);

        public void Draw(RenderContext context, int y)
        {
            // Passes only where the stencil holds 7, the value that the second quad of the test
            // writes.
            var where = Plain(Color.Green, "UI/Pure Color");
            where.SetInt("_Stencil", 7);
            where.SetInt("_StencilComp", (int)CompareFunction.Equal);
            var list = CommandList.Take("Marks");
            // Behind the wall and before it, where the stencil is set and where it isn't, and the size.
            list.DrawMesh(Mesh.Quad, Matrix4x4.Translate(new Vector3(0, 0, 1)) * At(-25, y, 8), Plain(Color.Red));
            // At z = -1 a mark is nearer than the wall at 0 and the stencil quad at -0.5, so depth
            // can't hide it. The red one at z = 1 must stay hidden.
            list.DrawMesh(Mesh.Quad, Matrix4x4.Translate(new Vector3(0, 0, -1)) * At(-15, y, 8), Plain(Color.Green));
            list.DrawMesh(Mesh.Quad, Matrix4x4.Translate(new Vector3(0, 0, -1)) * At(-5, y, 8), where);
            list.DrawMesh(Mesh.Quad, Matrix4x4.Translate(new Vector3(0, 0, -1)) * At(5, y, 8), where);
            list.DrawMesh(Mesh.Quad, Matrix4x4.Translate(new Vector3(0, 0, -1)) * At(15, y, 8), size);
            context.Run(list);
            list.Return();
        }
    }

    private sealed class MarksFeature : RenderFeature
    {
        private readonly Marks marks = new() { Event = PassEvent.BeforePostProcessing };

        public override void Create()
        {
        }

        public override void AddPasses(RenderContext context) => context.AddPass(marks);
    }

    [Theory]
    [InlineData(1f, false, 1)]
    [InlineData(1f, false, 4)]
    [InlineData(0.5f, false, 1)]
    [InlineData(0.5f, false, 4)]
    [InlineData(1f, true, 1)]
    public void DepthAndStencilLastUntilTheCamerasEnd(float scale, bool hdr, int samples)
    {
        using var stage = new Stage(60, 20);
        (PipelineAsset.Current.RenderScale, PipelineAsset.Current.Hdr, PipelineAsset.Current.MsaaSamples) = (scale, hdr, samples);
        FlatCamera(20);
        Show(Mesh.Quad, Plain(Color.White), size: 60);
        // White like the wall, so the picture alone doesn't tell the two apart; the quad's trace
        // is the stencil it writes from x = -30 to 0.
        var stencil = Plain(Color.White, "UI/Pure Color");
        (stencil.RenderQueue, var yes, var no) = (2400, Green, White);
        stencil.SetInt("_Stencil", 7);
        stencil.SetInt("_StencilOp", (int)StencilOperation.Replace);
        Show(Mesh.Quad, stencil, new Vector3(-15, 0, -0.5f), 30);
        var renderer = new PipelineRenderer();
        renderer.Features.Add(new MarksFeature());
        PipelineAsset.Current.Renderers.Add(renderer);
        var marks = new Marks();
        // This row is drawn when the camera is finished, so depth and stencil must still match the
        // picture then, even if the camera drew at another scale or with several samples.
        RenderContext.CameraFinished += (context, _) => marks.Draw(context, 5);
        stage.Frame();
        var picture = stage.Picture();
        // The marks at x = -25, -15, -5 and 5 lie at columns 5, 15, 25 and 35. Row 15 comes from
        // the pass and row 5 from the handler, and both must read: hidden, in front, stencil set,
        // stencil not set.
        Assert.Equal((no, yes, yes, no), (picture[5, 15], picture[15, 15], picture[25, 15], picture[35, 15]));
        Assert.Equal((no, yes, yes, no), (picture[5, 5], picture[15, 5], picture[25, 5], picture[35, 5]));
        // Within the camera the target has the scaled size, 30 x 10 at a scale of 0.5, but at the
        // camera's end it is the full 60 x 20.
        Assert.Equal((new Color32((byte)(60 * scale), (byte)(20 * scale), 0), new Color32(60, 20, 0)), (picture[45, 15], picture[45, 5]));
    }

    [Theory]
    [InlineData(1)]
    [InlineData(4)]
    public void ATargetWithoutDepthShowsTheSameWithAnyNumberOfSamples(int samples)
    {
        using var stage = new Stage(10, 10);
        PipelineAsset.Current.MsaaSamples = samples;
        var target = new RenderTarget(10, 10, hasDepth: false);
        var camera = FlatCamera(10);
        (camera.TargetTexture, camera.ViewportRect) = (target, new Rect(0, 0, 1, 0.5f));
        Show(Mesh.Quad, Plain(Color.Red), size: 20);
        stage.Frame(3);
        // Row 2 from the bottom, column 5, lies in the lower half, which is the part the camera's
        // viewport covers.
        Assert.Equal(Red, target.ReadPixels()[2 * 10 + 5]);
    }

    /// <summary>Draws the pass "Half" of all objects in half the size, against the depth so far, and copies it to the global target "_Shown".</summary>
    private sealed class SmallObjects : RenderFeature
    {
        private readonly SmallPass pass = new() { Event = PassEvent.BeforeTransparents };

        public override void Create()
        {
        }

        public override void AddPasses(RenderContext context) => context.AddPass(pass);

        private sealed class SmallPass : RenderPass
        {
            private static readonly int half = Shader.PropertyId("_Half");

            private readonly ObjectFilter filter = new(["Half"]);

            public override void Execute(RenderContext context)
            {
                var size = context.TargetDescription;
                var list = CommandList.Take("Small");
                // Made without a depth of its own, since the next command pairs it with the
                // camera's depth.
                list.TakeTemporary(half, size.Resized(size.Width / 2, size.Height / 2) with { HasDepth = false });
                list.SetTarget(TargetId.Named(half), TargetId.Camera);
                // Clears the colours but leaves the depth, which is the camera's and still holds
                // the wall.
                list.ClearTarget(false, true, Color.Black);
                // Has to run before DrawObjects, or the objects would go to the target that was
                // set before.
                context.Run(list);
                context.DrawObjects(filter);
                // Emptied so that the commands already run, the clearing included, don't run a
                // second time.
                list.Clear();
                // Once more with nothing in their way.
                list.SetTarget(TargetId.Camera, TargetId.None);
                // Covers 0 to 10 right of and below the middle. At z = 50 it lies far behind, and
                // a blue pixel shows that no depth was tested.
                list.DrawMesh(Mesh.Quad, Matrix4x4.Translate(new Vector3(0, 0, 50)) * At(5, -5, 10), Plain(Color.Blue));
                list.Blit(TargetId.Named(half), TargetId.Named("_Shown"), new Material("Hidden/Copy"));
                context.Run(list);
                list.Return();
            }
        }
    }

    [Theory]
    [InlineData(1f, 1)]
    [InlineData(1f, 4)]
    [InlineData(2f, 4)]
    public void ThingsAreDrawnSmallerAgainstTheCamerasDepth(float scale, int samples)
    {
        using var stage = new Stage(40, 20);
        (PipelineAsset.Current.RenderScale, PipelineAsset.Current.MsaaSamples) = (scale, samples);
        FlatCamera(20);
        var renderer = new PipelineRenderer();
        renderer.Features.Add(new SmallObjects());
        PipelineAsset.Current.Renderers.Add(renderer);
        var shown = new RenderTarget(40, 20);
        Shader.SetGlobalTexture("_Shown", shown);
        // Its one pass is called Half, the name that the filter in SmallPass asks for.
        var half = new Material(Shader.FromText("""
            #shader Test/Half
            #pass Half
            #vertex
            void main() { gl_Position = toClip(toWorld(Position)); }
            #fragment
            out vec4 result;
            void main() { result = vec4(0.0, 1.0, 0.0, 1.0); }
            """));
        // A wall at the left, and things behind it and beside it. Glass that comes later is still hidden by the wall.
        Show(Mesh.Quad, Plain(Color.White), new Vector3(-20, 0, 0), 40);
        Show(Mesh.Quad, half, new Vector3(0, 0, 5), 20);
        var glass = Plain(Color.Red);
        // Queue 3000 puts the glass after the pass, so it tells whether the camera's depth is in
        // use again once something was drawn without it.
        glass.RenderQueue = 3000;
        Show(Mesh.Quad, glass, new Vector3(0, 5, 10), 10);
        stage.Frame();
        var (picture, small) = (stage.Picture(), shown.ReadPixels());
        // Columns 15, 25 and 35 are x = -5, 5 and 15: behind the wall, beside it, and past the
        // object's edge at 10.
        Assert.Equal((Black, Green, Black), (small[10 * 40 + 15], small[10 * 40 + 25], small[10 * 40 + 35]));
        // The glass spans x = -5 to 5. At column 17 the wall hides it, at column 23 nothing does,
        // and row 15 is below it, where the blue quad is.
        Assert.Equal((White, Red, Blue), (picture[17, 5], picture[23, 5], picture[23, 15]));
    }
}
