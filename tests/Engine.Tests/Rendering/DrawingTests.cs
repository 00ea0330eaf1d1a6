/*
 * Tests how meshes get from renderers and direct Draw calls to the screen: order, culling, copies,
 * shadows, and the forms a mesh takes after some frames. A test opens a Stage, sets up a camera
 * and things to show, renders with stage.Frame, and checks single pixels, draw calls or allocated
 * memory. Many tests go on in the same scene, changing one thing and looking again, so their steps
 * depend on the state left by those before. The local Look functions render a frame before they
 * read it. Hills supplies ground with flat, distinctly coloured triangles.
 */
using System;
using System.Collections.Generic;
using System.Linq;
using Xunit;
using static Brimhold.Engine.Tests.Rendering.Scenery;

namespace Brimhold.Engine.Tests.Rendering;

public class DrawingTests
{
    [Fact]
    public void ThingsCoverEachOtherByLayerOrderQueueAndDistance()
    {
        using var stage = new Stage(50, 10);
        FlatCamera(10);
        Material Glass(Color color, int queue = 3000)
        {
            var material = Plain(color, "UI/Pure Color");
            material.RenderQueue = queue;
            return material;
        }
        // Both quads fill the same square of 10 units, and red is made first. The pair's place
        // gives its column: place 0 lies at x = -20 and is read at column 5.
        void Pair(int place, Action<MeshRenderer, MeshRenderer> arrange)
        {
            var x = place * 10 - 20;
            arrange(Show(Mesh.Quad, Glass(Color.Red), new Vector3(x, 0, 0), 10), Show(Mesh.Quad, Glass(Color.Green), new Vector3(x, 0, 0), 10));
        }
        // In each pair the green one must win; the red one has what usually counts less on its side.
        Pair(0, (red, green) => red.Transform.Position += Vector3.Forward);
        // A later queue beats being nearer: red is moved 5 units towards the camera and still has
        // to be covered.
        Pair(1, (red, green) => (green.SharedMaterial!.RenderQueue, red.Transform.Position) = (3001, new Vector3(-10, 0, -5)));
        // Sorting order beats the queue, and in the next pair the sorting layer beats even an
        // order of 32000.
        Pair(2, (red, green) => (green.SortingOrder, red.SharedMaterial!.RenderQueue) = (1, 4000));
        Pair(3, (red, green) => (green.SortingLayer, red.SortingOrder) = (1, 32000));
        // Depth decides between solid things, and these are behind all glass.
        Pair(4, (red, green) => (red.SharedMaterial, red.SortingOrder) = (Plain(Color.Red), -1));
        stage.Frame();
        var picture = stage.Picture();
        for (var i = 0; i < 5; i++)
            Assert.Equal((i, Green), (i, picture[i * 10 + 5, 5]));
    }

    [Theory]
    [InlineData(10, true)]
    [InlineData(10, false)]
    [InlineData(1000, true)]
    public void CopiesAreTakenAtTheCallAndLastOneFrame(int copies, bool newerDriver)
    {
        // Many copies of a small mesh go another way to the graphics card than a few, and drivers of 3.3 need a third way.
        using var stage = new Stage(100, 20);
        FlatCamera(20);
        stage.Frame();
        // This can only take the ability away, so a machine without it isn't made to claim it.
        Gpu.HasBaseInstance &= newerDriver;
        var places = new Matrix4x4[Draw.MaxCopies];
        var material = Plain(Color.White, "Lit/Colour");
        material.SetColor("_Emission", Color.White);
        var block = new MaterialBlock();
        var tints = new Vector4[copies];
        // The last copy is tinted black and stands alone at x = 40; the others share eight columns
        // from -40 to 30.
        for (var i = 0; i < copies; i++)
            tints[i] = i == copies - 1 ? new Vector4(0, 0, 0, 1) : new Vector4(1, 1, 1, 1);
        for (var frame = 0; frame < 5; frame++)
        {
            for (var i = 0; i < copies; i++)
                places[i] = At(i == copies - 1 ? 40 : i % 8 * 10 - 40, 5, 8);
            // The white set before the loop must no longer hold, or the black copy would glow
            // white.
            material.SetColor("_Emission", Color.Clear);
            RenderSettings.Ambient = Color.White;
            block.SetVectors("_Color", tints);
            Draw.Instanced(Mesh.Quad, 0, material, places, copies, block);
            // Places and block are emptied before the frame is rendered, so the copies appear only
            // if the call took what it needs.
            Array.Clear(places);
            block.Clear();
            Draw.Mesh(Mesh.Quad, At(0, -5, 8), material);
            stage.Frame();
        }
        var picture = stage.Picture();
        // The last copy has a colour of its own.
        Assert.Equal((White, White, White, Black, Black), (picture[10, 5], picture[80, 5], picture[50, 15], picture[90, 5], picture[15, 5]));
        // Nothing is drawn for this frame, so the copies of the last one must be gone.
        stage.Frame();
        Assert.Equal(Black, stage.Picture()[10, 5]);
    }

    [Fact]
    public void WhatMovesComesIntoViewAndOut()
    {
        using var stage = new Stage(20, 20);
        var camera = FlatCamera(20);
        var parent = new GameObject("Parent");
        // The test changes and destroys this mesh, so it works on a copy and leaves the shared
        // quad alone.
        var mesh = EngineObject.Copy(Mesh.Quad);
        var renderer = Show(mesh, Plain(Color.Red), new Vector3(100, 0, 0), 10);
        renderer.Transform.Parent = parent.Transform;
        Color32 Look()
        {
            stage.Frame();
            return stage.Picture()[10, 10];
        }
        Assert.Equal(Black, Look());
        // The parent alone moves. The child stands at 100 relative to it and so comes to 0, which
        // must reach the renderer's box.
        parent.Transform.Position = new Vector3(-100, 0, 0);
        Assert.Equal(Red, Look());
        renderer.GameObject.Layer = 5;
        camera.CullingMask = ~(1 << 5);
        Assert.Equal(Black, Look());
        camera.CullingMask = -1;
        renderer.enabled = false;
        Assert.Equal(Black, Look());
        renderer.enabled = true;
        Assert.Equal(Red, Look());
        // Out of sight until the mesh itself grows into the view.
        parent.Transform.Position = new Vector3(-80, 0, 0);
        Assert.Equal(Black, Look());
        // The quad's centre is at x = 20 and its scale is 10. With corners at 5 instead of 0.5 it
        // reaches from -30 to 70 and covers the middle.
        mesh.SetPositions([new(-5, -5, 0), new(-5, 5, 0), new(5, 5, 0), new(5, -5, 0)]);
        Assert.Equal(Red, Look());
        EngineObject.DestroyNow(mesh);
        Assert.Equal(Black, Look());
    }

    /// <summary>
    /// Counts how often its box is computed and draws nothing, which shows whether changes
    /// elsewhere cause work for a renderer that stands still.
    /// </summary>
    private sealed class CountedRenderer : Renderer
    {
        public int Boxes { get; private set; }

        private protected override Bounds ComputeBounds()
        {
            Boxes++;
            return default;
        }

        internal override void Collect(Camera camera, DrawList list, float distance)
        {
        }
    }

    [Fact]
    public void AChangingMeshConcernsOnlyWhatShowsIt()
    {
        using var stage = new Stage(20, 20);
        FlatCamera(20);
        var standing = new GameObject("Standing").AddComponent<CountedRenderer>();
        var mesh = EngineObject.Copy(Mesh.Quad);
        var renderers = new[] { Show(mesh, Plain(Color.Red)), Show(mesh, Plain(Color.Red)), Show(mesh, Plain(Color.Red)) };
        stage.Frame();
        Assert.Equal(1, standing.Boxes);
        // They come and go in any order.
        renderers[0].enabled = false;
        // Leaving the mesh, being destroyed and being disabled are different ways to stop showing
        // it. The remaining renderer must still hear of the mesh's change afterwards.
        renderers[1].GetComponent<MeshFilter>()!.Mesh = Mesh.Quad;
        renderers[0].enabled = true;
        EngineObject.DestroyNow(renderers[1].GameObject);
        renderers[2].enabled = false;
        renderers[0].Transform.Position = new Vector3(-100, -100, 0);
        stage.Frame();
        // The first renderer stands at -100, so corners from 95 to 105 put it at -5 to 5, in view
        // again. The standing one must still have computed its box just once.
        mesh.SetPositions([new(95, 95, 0), new(95, 105, 0), new(105, 105, 0), new(105, 95, 0)]);
        stage.Frame();
        Assert.Equal((1, Red), (standing.Boxes, stage.Picture()[10, 10]));
    }

    [Fact]
    public void FacesAreSeenFromWhereTheyRunClockwise()
    {
        using var stage = new Stage(20, 10);
        FlatCamera(10);
        Show(Mesh.Quad, Plain(Color.Red), new Vector3(-5, 0, 0), 10);
        // Turned by half a circle, this quad shows its back and must be left out.
        Show(Mesh.Quad, Plain(Color.Red), new Vector3(5, 0, 0), 10).Transform.EulerAngles = new Vector3(0, 180, 0);
        stage.Frame();
        Assert.Equal((Red, Black), (stage.Picture()[5, 5], stage.Picture()[15, 5]));
    }

    [Fact]
    public void TheSunThrowsShadowsOnWhatReceivesThem()
    {
        using var stage = new Stage(60, 60);
        RenderSettings.Ambient = Color.Black;
        var camera = new GameObject("Camera").AddComponent<Camera>();
        camera.Transform.Position = new Vector3(0, 30, 0);
        camera.Transform.EulerAngles = new Vector3(90, 0, 0);
        camera.FieldOfView = 40;
        var sun = new GameObject("Sun").AddComponent<Light>();
        // The light falls at 45 degrees towards positive x, so open ground gets about 255 * 0.707
        // = 180, the middle of the range expected below.
        sun.Transform.EulerAngles = new Vector3(45, 90, 0);
        var ground = Show(Mesh.Plane, Plain(Color.White, "Lit/Colour"), size: 3);
        // A roof at height 5: with the sun at 45 degrees its shadow lies 5 units further along x.
        var roof = Show(Mesh.Plane, Plain(Color.White, "Lit/Colour"), new Vector3(-5, 5, 0), 0.2f);
        (byte Shade, byte Open) Look()
        {
            stage.Frame();
            var picture = stage.Picture();
            // The first pixel is where the roof's shadow falls, the second is open ground in the
            // same column.
            return (picture[30, 30].r, picture[30, 50].r);
        }
        var (shade, open) = Look();
        Assert.InRange(shade, 0, 10);
        Assert.InRange(open, 170, 190);
        ground.ReceiveShadows = false;
        Assert.Equal(open, Look().Shade);
        ground.ReceiveShadows = true;
        roof.CastShadows = false;
        Assert.Equal(open, Look().Shade);
        roof.CastShadows = true;
        Assert.Equal(shade, Look().Shade);
        // The shadow follows at once, also after the roof has stood still for long.
        for (var i = 0; i < 2; i++)
        {
            roof.Transform.Position = new Vector3(10, 5, 0);
            Assert.Equal(open, Look().Shade);
            roof.Transform.Position = new Vector3(-5, 5, 0);
            Assert.Equal(shade, Look().Shade);
            stage.Frame(40);
            Assert.Equal(shade, Look().Shade);
        }
        // So it does when its material casts none any more.
        var material = roof.SharedMaterial!;
        var (usual, transparent, plain) = (material.Shader, Shader.Find("Lit/Transparent"), Shader.Find("Unlit/Color"));
        // Each way takes the shadow away and gives it back. The name is compared along with the
        // brightness, so a failure tells which way it was.
        foreach (var (way, change) in (ReadOnlySpan<(string, Action<bool>)>)[
            ("pass", on => material.SetPassEnabled("ShadowCaster", on)), ("queue", on => material.RenderQueue = on ? -1 : 3000),
            ("shader", on => material.Shader = on ? usual : transparent)])
        {
            change(false);
            Assert.Equal((way, open), (way, Look().Shade));
            change(true);
            Assert.Equal((way, shade), (way, Look().Shade));
        }
        // A shader without a pass for shadows throws them, too, and can be told not to.
        material.Shader = plain;
        Assert.Equal(shade, Look().Shade);
        material.SetPassEnabled("ShadowCaster", false);
        Assert.Equal(open, Look().Shade);
        PipelineAsset.Current.Shadows = false;
        Assert.Equal(open, Look().Shade);
    }

    [Fact]
    public void ACameraForTheInterfaceLeavesTheKeptShadowsAlone()
    {
        using var stage = new Stage(60, 60);
        var camera = new GameObject("Camera").AddComponent<Camera>();
        camera.Transform.Position = new Vector3(0, 30, 0);
        camera.Transform.EulerAngles = new Vector3(90, 0, 0);
        // The first camera leaves the interface layer out, so the quad added later costs it no
        // draw.
        camera.CullingMask = ~(1 << Layers.UI);
        new GameObject("Sun").AddComponent<Light>().Transform.EulerAngles = new Vector3(45, 90, 0);
        Show(Mesh.Plane, Plain(Color.White, "Lit/Colour"), size: 3);
        Show(Mesh.Plane, Plain(Color.White, "Lit/Colour"), new Vector3(-5, 5, 0), 0.2f);
        stage.Frame(10);
        var before = Gpu.DrawCalls;

        var second = new GameObject("UICamera").AddComponent<Camera>();
        second.Transform.Position = new Vector3(0, 0, -1000);
        (second.CullingMask, second.ClearMode, second.Depth) = (1 << Layers.UI, CameraClear.Depth, 1);
        Show(Mesh.Quad, Plain(Color.Red, "UI/Pure Color"), new Vector3(0, 0, -990)).GameObject.Layer = Layers.UI;
        stage.Frame(10);
        // The one additional draw is the quad itself. If the second camera disturbed the shadows
        // kept for the first, they would be drawn again and the count would be higher.
        Assert.Equal(before + 1, Gpu.DrawCalls);
    }

    [Fact]
    public void AShaderMayMoveVerticesIntoTheView()
    {
        using var stage = new Stage(20, 20);
        FlatCamera(20);
        // The shader shifts everything by -1000 along x. The mesh's own place is far outside the
        // view, so leaving it out by its box would be wrong here.
        var material = new Material(Shader.FromText("""
            #shader Test/Moved
            #moves-vertices
            #pass UniversalForward
            #vertex
            void main() { gl_Position = toClip(toWorld(Position) - vec3(1000.0, 0.0, 0.0)); }
            #fragment
            out vec4 result;
            void main() { result = vec4(1.0, 0.0, 0.0, 1.0); }
            """));
        // Hills lies flat, so it is turned to face the camera and made 20 wide to fill the view.
        var far = Matrix4x4.TRS(new Vector3(1000, 0, 0), Quaternion.Euler(-90, 0, 0), new Vector3(20, 20, 20));
        // Large enough to be looked at in pieces, once it has stood for a moment.
        var mesh = Hills(40);
        for (var i = 0; i < 4; i++)
        {
            Draw.Mesh(mesh, far, material);
            stage.Frame();
        }
        Assert.Equal(Red, stage.Picture()[10, 10]);
        // Copies are tested with leaveOutUnseen on, which must not drop this one although its
        // place is out of sight.
        Draw.Instanced(Mesh.Quad, 0, material, [At(1000, 0, 20)], 1, leaveOutUnseen: true);
        stage.Frame();
        Assert.Equal(Red, stage.Picture()[10, 10]);
    }

    [Theory]
    [InlineData(1, false)]
    [InlineData(1, true)]
    [InlineData(70, false)]
    public void AMeshThatStaysLooksTheSameInEveryForm(int copies, bool textured)
    {
        // After some frames meshes with plain faces, small ones and large ones go to the graphics card in other forms.
        using var stage = new Stage(80, 60);
        var camera = new GameObject("Camera").AddComponent<Camera>();
        camera.Transform.Position = new Vector3(3, 6, -7);
        camera.Transform.LookAt(Vector3.Zero);
        new GameObject("Sun").AddComponent<Light>().Transform.EulerAngles = new Vector3(50, 30, 0);
        var mesh = Hills(copies == 1 ? 60 : 4);
        var material = Plain(Color.White, "Lit/Colour");
        if (textured)
        {
            // All but the last row of faces share their corners' places on the texture.
            var uvs = new Vector2[mesh.VertexCount];
            // Adding i pulls corners at the same spot apart on the texture, so the faces at the
            // end can't share them like the rest.
            for (var i = 0; i < uvs.Length; i++)
                uvs[i] = new Vector2(mesh.Positions[i].x + (i > uvs.Length - 300 ? i : 0), mesh.Positions[i].z);
            mesh.SetUvs(0, uvs);
            var stripes = new Texture2D(2, 2) { Wrap = TextureWrap.Repeat };
            stripes.SetPixels32([Red, White, White, Green]);
            stripes.Apply();
            material.SetTexture("_MainTex", stripes);
        }
        // A single mesh is large, with 60 * 60 cells. The 70 small ones stand in seven rows of
        // ten.
        for (var i = 0; i < copies; i++)
            Show(mesh, material, copies == 1 ? default : new Vector3(i % 10 * 0.9f - 4, i / 10 * 0.2f, i / 10), copies == 1 ? 6 : 1);
        stage.Frame();
        var first = stage.Picture("FirstForm");
        stage.Frame(8);
        var later = stage.Picture("LaterForm");
        // Proves that the mesh has got its other form; otherwise the comparison could hold just
        // because nothing had changed.
        Assert.NotNull(mesh.Faces);
        for (var i = 0; i < 80 * 60; i++)
        {
            Color32 a = first[i % 80, i / 80], b = later[i % 80, i / 80];
            // Edges of shadows may move by a part of a texel.
            Assert.True(Math.Abs(a.r - b.r) + Math.Abs(a.g - b.g) + Math.Abs(a.b - b.b) < 30, $"{i % 80}, {i / 80}: {a} became {b}");
        }
        // Two nearby pixels differ, so the pictures can't have matched by being one plain colour.
        Assert.NotEqual(first[40, 30], first[42, 33]);
    }

    /// <summary>A square of ground in which every triangle has a colour and a normal of its own.</summary>
    private static Mesh Hills(int cells)
    {
        var places = new List<Vector3>();
        var colors = new List<Color32>();
        // The height depends on the corner's x and z alone, so neighbouring cells meet without
        // gaps. Dividing by the number of cells keeps the slopes alike for any size.
        Vector3 At(int x, int z) => new((float)x / cells - 0.5f, MathF.Sin(x * 7 + z * 3) * 0.3f / cells, (float)z / cells - 0.5f);
        for (var cell = 0; cell < cells * cells; cell++)
        {
            int x = cell % cells, z = cell / cells;
            // Two triangles of a cell get six corners of their own. Sharing them would blend
            // colours and normals across the edges.
            places.AddRange([At(x, z), At(x, z + 1), At(x + 1, z + 1), At(x + 1, z + 1), At(x + 1, z), At(x, z)]);
            // i / 3 is 0 for the first triangle and 1 for the second. The casts to byte wrap
            // round: cell 7 gives 7 * 37 = 259, which becomes 3.
            for (var i = 0; i < 6; i++)
                colors.Add(new Color32((byte)(cell * 37 + i / 3 * 90), (byte)(cell * 11), (byte)(200 - i / 3 * 50)));
        }
        var mesh = new Mesh();
        mesh.SetPositions(places.ToArray());
        mesh.SetColors(colors.ToArray());
        mesh.SetTriangles(Enumerable.Range(0, places.Count).ToArray());
        // Needs the triangles, so it comes last.
        mesh.RecalculateNormals();
        return mesh;
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void AStandingSceneTakesNoMemory(bool withEverything)
    {
        using var stage = new Stage(40, 40);
        var camera = new GameObject("Camera").AddComponent<Camera>();
        camera.Transform.Position = new Vector3(0, 5, -20);
        new GameObject("Sun").AddComponent<Light>();
        var material = Plain(Color.White, "Lit/Colour");
        // Every second quad has a transparent material of its own, so sorting and changes of
        // material are part of what is measured.
        for (var i = 0; i < 200; i++)
            Show(Mesh.Quad, i % 2 == 0 ? material : Plain(Color.Red, "Lit/Transparent"), new Vector3(i % 20 - 10, 0, i / 20));
        if (withEverything)
        {
            var pipeline = PipelineAsset.Current;
            (pipeline.MsaaSamples, pipeline.Hdr, pipeline.DepthTexture, pipeline.OpaqueTexture) = (4, true, true, true);
            pipeline.Renderers.Add(new PipelineRenderer());
            pipeline.Renderers[0].Features.Add(new AmbientOcclusionFeature());
            camera.PostProcessing = true;
            var profile = new VolumeProfile();
            profile.Add<Bloom>(true).intensity.value = 1;
            profile.Add<DepthOfField>(true).mode.value = DepthOfField.Bokeh;
            profile.Add<Vignette>(true).intensity.value = 1;
            new GameObject("Volume").AddComponent<Volume>().Profile = profile;
        }
        // The first frames may allocate while buffers and lists grow; what is measured is the
        // twenty after them.
        stage.Frame(5);
        Assert.Equal(0, Stage.Allocated(() =>
        {
            for (var i = 0; i < 20; i++)
                RenderSystem.RenderFrame();
        }));
    }

    [Fact]
    public void TheNextWindowShowsWhatTheLastOneHasMade()
    {
        var texture = new Texture2D(1, 1);
        texture.SetPixels32([new Color32(0, 255, 0, 255)]);
        texture.Apply();
        // The texture is made once, before any window. Each round opens and closes a stage of its
        // own, so the second must show the pixels without another Apply.
        for (var window = 0; window < 2; window++)
        {
            using var stage = new Stage(10, 10);
            FlatCamera(10);
            var material = new Material("Unlit/Texture");
            material.SetTexture("_MainTex", texture);
            Show(Mesh.Quad, material, size: 10);
            stage.Frame();
            Assert.Equal(Green, stage.Picture()[5, 5]);
        }
    }
}
