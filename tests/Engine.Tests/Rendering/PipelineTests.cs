using System;
using System.Collections.Generic;
using Brimhold.Engine;
using Xunit;
using static Brimhold.Engine.Tests.Rendering.Scenery;

namespace Brimhold.Engine.Tests.Rendering;

public class PipelineTests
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
        first.CullingMask = ~second.CullingMask;
        Show(Mesh.Quad, Plain(Color.Red), new Vector3(0, 0, 1), 30).GameObject.Layer = 5;
        stage.Frame();
        var picture = stage.Picture();
        var tones = new HashSet<byte>();
        for (var x = 0; x < 40; x++)
            tones.Add(picture[x, 11].g);
        Assert.True(tones.Count > 2, $"{tones.Count} tones along an edge");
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
        FlatCamera(20).ViewportRect = new Rect(0.5f, 0, 0.5f, 1);
        Show(Mesh.Quad, Plain(Color.Green), new Vector3(5, 5, 0), 10);
        stage.Frame(2);
        var picture = stage.Picture();
        Assert.Equal((Green, Black, Black, Black), (picture[35, 5], picture[25, 5], picture[35, 15], picture[5, 5]));
    }

    private sealed class Stamp(int at, Color color, List<string> log) : RenderPass
    {
        public override void Configure(RenderContext context, in TargetDescription target) => log.Add($"configure {at} {target.Width}");

        public override void Execute(RenderContext context)
        {
            log.Add($"execute {at}");
            if (at == 0)
                throw new InvalidOperationException("This pass always fails");
            var list = CommandList.Take("Stamp");
            list.DrawMesh(Mesh.Quad, At(0, 0, 10), Plain(color));
            context.Run(list);
            list.Return();
        }

        public override void CleanUp(RenderContext context) => log.Add($"clean {at}");
    }

    private sealed class Stamps(List<string> log) : RenderFeature
    {
        private readonly List<RenderPass> made = [];

        public override void Create()
        {
            log.Add("create");
            made.Clear();
            made.Add(new Stamp(600, Color.Green, log) { Event = PassEvent.AfterPostProcessing });
            made.Add(new Stamp(0, Color.Red, log) { Event = PassEvent.BeforeRendering });
            made.Add(new Stamp(451, Color.Blue, log) { Event = 451 });
        }

        public override void AddPasses(RenderContext context) => made.ForEach(context.AddPass);

        public override void TargetsReady(RenderContext context) => log.Add("ready");
    }

    [Fact]
    public void FeaturesAddPassesToTheCamerasOfTheirRenderer()
    {
        using var stage = new Stage(10, 10);
        var log = new List<string>();
        var feature = new Stamps(log);
        var renderer = new PipelineRenderer();
        renderer.Features.Add(feature);
        PipelineAsset.Current.Renderers.AddRange([new PipelineRenderer(), renderer]);
        FlatCamera(10).RendererIndex = 1;
        FlatCamera(10).Depth = -1;
        // The failure of one pass is logged and leaves the others alone.
        stage.Frame();
        Assert.Equal(Green, stage.Picture()[5, 5]);
        Assert.Equal(["create", "ready", "configure 0 10", "execute 0", "configure 451 10", "execute 451", "configure 600 10", "execute 600",
            "clean 0", "clean 451", "clean 600"], log);
        log.Clear();
        feature.Active = false;
        stage.Frame();
        Assert.Equal((0, Black), (log.Count, stage.Picture()[5, 5]));
    }

    [Fact]
    public void PipelinesAndProfilesAreAuthored()
    {
        using var stage = new Stage();
        using var content = new Assets.ContentFolder();
        content.Write("a/Main.data.json", """
            { "type": "PipelineAsset", "fields": { "msaaSamples": 2, "renderers": [ { "asset": "Scene" } ] } }
            """);
        content.Write("a/Scene.data.json", """{ "type": "PipelineRenderer", "fields": { "features": [ { "asset": "Walls" } ] } }""");
        content.Write("a/Walls.data.json", """
            { "type": "RedrawFeature", "fields": { "isActive": false, "settings": { "Event": 500, "filterSettings": { "LayerMask": 64, "PassNames": ["Outline"] } } } }
            """);
        content.Write("a/Look.data.json", """
            { "type": "VolumeProfile", "fields": { "components": [ { "$type": "Bloom", "intensity": { "value": 2, "overrideState": true } } ] } }
            """);
        var bundle = Bundle.Open(content.Pack())!;
        var pipeline = bundle.Load<PipelineAsset>("Main")!;
        var walls = (RedrawFeature)pipeline.Renderers[0].Features[0];
        Assert.Equal((2, false, 500, 64, "Outline"), (pipeline.MsaaSamples, walls.Active, walls.settings.Event,
            walls.settings.filterSettings.LayerMask, Assert.Single(walls.settings.filterSettings.PassNames)));
        var bloom = bundle.Load<VolumeProfile>("Look")!.Find<Bloom>()!;
        Assert.Equal((2f, true, false, 0.9f), (bloom.intensity.value, bloom.intensity.overrideState, bloom.threshold.overrideState, bloom.threshold.value));
    }

    [Fact]
    public void ChosenObjectsAreDrawnOnceMoreInAnotherWay()
    {
        using var stage = new Stage(30, 10);
        var redraw = new RedrawFeature();
        redraw.settings.filterSettings.LayerMask = 1 << 6;
        redraw.settings.overrideMaterial = Plain(Color.Green);
        redraw.settings.overrideDepthState = true;
        redraw.settings.depthCompareFunction = CompareFunction.Greater;
        var renderer = new PipelineRenderer();
        renderer.Features.Add(redraw);
        PipelineAsset.Current.Renderers.Add(renderer);
        FlatCamera(10);
        // Only where the wall hides them do the objects of layer 6 show, in the other colour.
        Show(Mesh.Quad, Plain(Color.White), new Vector3(-5, 0, -1), 10);
        Show(Mesh.Quad, Plain(Color.Red), new Vector3(0, 0, 0), 8).GameObject.Layer = 6;
        Show(Mesh.Quad, Plain(Color.Red), new Vector3(-11, 0, 0), 8);
        stage.Frame();
        var picture = stage.Picture();
        Assert.Equal((White, Green, Red), (picture[8, 5], picture[13, 5], picture[17, 5]));
    }

    [Theory]
    [InlineData("instanced", "")]
    [InlineData("", "uniform vec4 _Color;")]
    public void ObjectsKeepTheirOwnColoursInAnotherMaterial(string kind, string declaration)
    {
        using var stage = new Stage(30, 10);
        RenderSettings.Ambient = Color.White;
        var redraw = new RedrawFeature();
        redraw.settings.filterSettings.LayerMask = -1;
        // Red becomes green, green blue, and blue red.
        redraw.settings.overrideMaterial = new Material(Shader.FromText($$"""
            #shader Test/Turned
            #property _Other color 0 0 0 0 instanced
            #property _Color color 1 1 1 1 {{kind}}
            #pass UniversalForward
            #vertex
            {{declaration}}
            flat out vec4 turned;
            void main()
            {
                turned = _Color.brga + _Other;
                gl_Position = toClip(toWorld(Position));
            }
            #fragment
            flat in vec4 turned;
            out vec4 result;
            void main() { result = turned; }
            """));
        var renderer = new PipelineRenderer();
        renderer.Features.Add(redraw);
        PipelineAsset.Current.Renderers.Add(renderer);
        FlatCamera(10);
        // With their own material all three are one draw.
        var shared = Plain(Color.White, "Lit/Colour");
        var block = new MaterialBlock();
        for (var i = 0; i < 3; i++)
        {
            block.SetColor("_Color", new[] { Color.Red, Color.Green, Color.Blue }[i]);
            Show(Mesh.Quad, shared, new Vector3(i * 10 - 10, 0, 0), 10).SetBlock(block);
        }
        stage.Frame();
        var picture = stage.Picture();
        Assert.Equal((Green, Blue, Red), (picture[5, 5], picture[15, 5], picture[25, 5]));
    }

    [Theory]
    [InlineData(1)]
    [InlineData(4)]
    public void CornersAreDarkerThanOpenGround(int samples)
    {
        using var stage = new Stage(80, 80);
        PipelineAsset.Current.MsaaSamples = samples;
        var renderer = new PipelineRenderer();
        renderer.Features.Add(new AmbientOcclusionFeature { settings = { radius = 1 } });
        PipelineAsset.Current.Renderers.Add(renderer);
        var camera = new GameObject("Camera").AddComponent<Camera>();
        camera.Transform.Position = new Vector3(0, 4, -8);
        camera.Transform.LookAt(new Vector3(0, 0, 0));
        Show(Mesh.Plane, Plain(Color.White));
        Show(Mesh.Quad, Plain(Color.White), new Vector3(0, 0, 1), 10);
        stage.Frame();
        var picture = stage.Picture();
        var corner = camera.WorldToScreen(new Vector3(0, 0, 0.8f));
        var open = camera.WorldToScreen(new Vector3(0, 0, -3));
        Assert.InRange(picture[(int)corner.x, 79 - (int)corner.y].r, 60, 215);
        Assert.InRange(picture[(int)open.x, 79 - (int)open.y].r, 245, 255);
        Assert.True(GraphicsFeatures.CanDrawInto(TargetFormat.RgbaHalf) && GraphicsFeatures.MaxTextureSize >= 1024);
    }

    [Fact]
    public void CommandListsDrawIntoTargetsOfTheirOwn()
    {
        using var stage = new Stage(20, 10);
        FlatCamera(10);
        var half = Shader.PropertyId("_Half");
        RenderTarget kept = new(4, 4), sized = new(9, 3);
        var tint = Shader.PropertyId("_Color");
        RenderContext.CameraFinished += (context, _) =>
        {
            var list = CommandList.Take("Aside");
            list.TakeTemporary(half, context.TargetDescription.Resized(10, 5));
            list.SetTarget(TargetId.Named(half));
            list.ClearTarget(true, true, Color.Blue);
            list.SetViewProjection(Matrix4x4.Identity, Matrix4x4.Ortho(0, 10, 0, 5, -1, 1));
            var places = new[] { At(2.5f, 2.5f, 5), Matrix4x4.Zero };
            list.DrawInstanced(Mesh.Quad, 0, Plain(Color.Green), -1, places, 1);
            places[0] = Matrix4x4.Zero;
            list.Copy(TargetId.Named(half), TargetId.Camera);
            list.SetGlobalColor(tint, Color.Red);
            list.Blit(null, kept, new Material("Unlit/Color"));
            list.SetGlobalColor(tint, Color.White);
            list.Blit(null, sized, Size());
            list.ReleaseTemporary(half);
            context.Run(list);
            list.Return();
            list.Return();
            Assert.NotSame(CommandList.Take("One"), CommandList.Take("Another"));
        };
        stage.Frame();
        Assert.Equal((Green, Blue), (stage.Picture()[4, 5], stage.Picture()[15, 5]));
        Assert.Equal(new Color32(9, 3, 0), sized.ReadPixels()[0]);
        var material = new Material("Unlit/Texture");
        material.SetTexture("_MainTex", kept);
        Draw.Mesh(Mesh.Quad, At(0, 0, 20), material);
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
        list.SetGlobalFloat(light, 1);
        list.DrawInstanced(Mesh.Quad, 0, material, 0, places, copies, block);
        for (var i = 0; i < copies; i++)
            places[i].m13 += 10;
        parts.AsSpan().Reverse();
        block.SetMatrices("_Parts", parts);
        list.SetGlobalFloat(light, 0.2f);
        list.DrawInstanced(Mesh.Quad, 0, material, 0, places, copies, block);
        material.SetMatrix("_Parts", parts[^1]);
        list.SetGlobalFloat(light, 1);
        list.Blit(null, own, material);
        stage.Frame();
        list.Run();
        list.Return();
        var picture = stage.Picture();
        Assert.Equal((Red, Green, Blue), (picture[5, 15], picture[15, 15], picture[25, 15]));
        Assert.Equal(new Color32(0, 0, 51, 51), picture[copies == 3 ? 5 : 15, 5]);
        Assert.Equal(Red, own.ReadPixels()[5]);
    }

    /// <summary>Shows the size of what it is drawn into: red and green are width and height.</summary>
    private static Material Size() => new(Shader.FromText("""
        #shader Test/Size
        #pass UniversalForward
        #vertex
        void main() { gl_Position = toClip(toWorld(Position)); }
        #fragment
        out vec4 result;
        void main() { result = vec4(TargetSize.xy / 255.0, 0.0, 1.0); }
        """));

    /// <summary>Draws a row of marks that tell what is left of the camera's depth, stencil and size.</summary>
    private sealed class Marks : RenderPass
    {
        private readonly Material size = Size();

        public override void Execute(RenderContext context) => Draw(context, -5);

        public void Draw(RenderContext context, int y)
        {
            var where = Plain(Color.Green, "UI/Pure Color");
            where.SetInt("_Stencil", 7);
            where.SetInt("_StencilComp", (int)CompareFunction.Equal);
            var list = CommandList.Take("Marks");
            // Behind the wall and before it, where the stencil is set and where it isn't, and the size.
            list.DrawMesh(Mesh.Quad, Matrix4x4.Translate(new Vector3(0, 0, 1)) * At(-25, y, 8), Plain(Color.Red));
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
        var stencil = Plain(Color.White, "UI/Pure Color");
        (stencil.RenderQueue, Color32 yes, Color32 no) = (2400, Green, White);
        stencil.SetInt("_Stencil", 7);
        stencil.SetInt("_StencilOp", (int)StencilOperation.Replace);
        Show(Mesh.Quad, stencil, new Vector3(-15, 0, -0.5f), 30);
        var renderer = new PipelineRenderer();
        renderer.Features.Add(new MarksFeature());
        PipelineAsset.Current.Renderers.Add(renderer);
        var marks = new Marks();
        RenderContext.CameraFinished += (context, _) => marks.Draw(context, 5);
        stage.Frame();
        var picture = stage.Picture();
        Assert.Equal((no, yes, yes, no), (picture[5, 15], picture[15, 15], picture[25, 15], picture[35, 15]));
        Assert.Equal((no, yes, yes, no), (picture[5, 5], picture[15, 5], picture[25, 5], picture[35, 5]));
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
            private static readonly int Half = Shader.PropertyId("_Half");

            private readonly ObjectFilter filter = new(["Half"]);

            public override void Execute(RenderContext context)
            {
                var size = context.TargetDescription;
                var list = CommandList.Take("Small");
                list.TakeTemporary(Half, size.Resized(size.Width / 2, size.Height / 2) with { HasDepth = false });
                list.SetTarget(TargetId.Named(Half), TargetId.Camera);
                list.ClearTarget(false, true, Color.Black);
                context.Run(list);
                context.DrawObjects(filter);
                list.Clear();
                // Once more with nothing in their way.
                list.SetTarget(TargetId.Camera, TargetId.None);
                list.DrawMesh(Mesh.Quad, Matrix4x4.Translate(new Vector3(0, 0, 50)) * At(5, -5, 10), Plain(Color.Blue));
                list.Blit(TargetId.Named(Half), TargetId.Named("_Shown"), new Material("Hidden/Copy"));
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
        glass.RenderQueue = 3000;
        Show(Mesh.Quad, glass, new Vector3(0, 5, 10), 10);
        stage.Frame();
        var (picture, small) = (stage.Picture(), shown.ReadPixels());
        Assert.Equal((Black, Green, Black), (small[10 * 40 + 15], small[10 * 40 + 25], small[10 * 40 + 35]));
        Assert.Equal((White, Red, Blue), (picture[17, 5], picture[23, 5], picture[23, 15]));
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
        list.Blit(dot, half, material, 0);
        list.Blit(half, whole, material, 1);
        list.Run();
        list.Return();
        // Along x alone a line remains; its middle has the share of one look.
        Color32[] line = half.ReadPixels(), spot = whole.ReadPixels();
        Assert.InRange(line[7 * 15 + 7].r, middle - 4, middle + 4);
        Assert.True(line[7 * 15 + 5].r > 10 && line[5 * 15 + 7].r == 0 && spot[5 * 15 + 7].r > 0 && spot[0].r == 0);
    }

    [Fact]
    public void FinishedPicturesGetSmoothEdgesOrABlurAlongOneWay()
    {
        using var stage = new Stage(10, 10);
        var stairs = new Texture2D(32, 32);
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
            for (var i = 8 * 32; i < 24 * 32; i++)
                sum += MathF.Abs(picture[i].r / 255f - Maths.Clamp01(i % 32 - 8 - (i / 32 - 1) / 3f));
            return sum;
        }
        float before = Roughness(stairs.GetPixels32()), after = Roughness(Through("Hidden/FXAA"));
        Assert.True(after < before * 0.95f, $"{before} became {after}");
        var blurred = Through("Hidden/OffsetBlur");
        Assert.Equal((0, 13, 38, 76, 179), (blurred[1 * 32 + 5].r, blurred[1 * 32 + 6].r, blurred[1 * 32 + 7].r, blurred[1 * 32 + 8].r, blurred[1 * 32 + 9].r));
    }

    [Fact]
    public void VolumesBlendByPriorityAndDistance()
    {
        using var stage = new Stage(20, 20);
        var camera = FlatCamera(20);
        camera.PostProcessing = true;
        Show(Mesh.Quad, Plain(new Color(0.5f, 0.5f, 0.5f)), size: 20);
        Volume Add(Color filter, float priority)
        {
            var volume = new GameObject("Volume").AddComponent<Volume>();
            volume.Profile = new VolumeProfile();
            volume.Profile.Add<ColorAdjustments>().colorFilter.Override(filter);
            volume.Priority = priority;
            return volume;
        }
        Color32 Look()
        {
            stage.Frame();
            return stage.Picture()[10, 10];
        }
        var late = Add(Color.Red, 1);
        Add(Color.Green, 0);
        Assert.Equal(new Color32(128, 0, 0), Look());
        late.Weight = 0.5f;
        Assert.Equal(new Color32(64, 64, 0), Look());
        // Half way out of a place of its own.
        (late.Weight, late.IsGlobal, late.Radius, late.BlendDistance) = (1, false, 90, 20);
        Assert.Equal(new Color32(64, 64, 0), Look());
        late.Transform.Position = new Vector3(0, 50, 0);
        Assert.Equal(new Color32(0, 128, 0), Look());
        camera.VolumeMask = 0;
        Assert.Equal(new Color32(128, 128, 128), Look());
    }

    [Serializable]
    public sealed class Glare : VolumeComponent
    {
        public FloatParameter strength = new(0, 0, 1);

        public override void Override(VolumeComponent state, float t)
        {
            base.Override(state, t);
            Shader.SetGlobalColor("_Color", new Color(((Glare)state).strength.value, 0, 0));
            if (strength.value < 0)
                throw new InvalidOperationException("This component always fails");
        }
    }

    [Fact]
    public void TheGamesOwnComponentsHearOfEveryCamera()
    {
        using var stage = new Stage(10, 10);
        FlatCamera(10);
        Show(Mesh.Quad, new Material("Unlit/Color"), size: 10);
        var volume = new GameObject("Volume").AddComponent<Volume>();
        volume.Profile = new VolumeProfile();
        var glare = volume.Profile.Add<Glare>();
        glare.strength.Override(1);
        volume.Weight = 0.2f;
        stage.Frame();
        Assert.Equal(new Color32(51, 0, 0), stage.Picture()[5, 5]);
        // One that fails takes no picture along.
        glare.strength.value = -1;
        stage.Frame();
        Assert.Equal(Black, stage.Picture()[5, 5]);
    }

    [Fact]
    public void EffectsChangeThePicture()
    {
        using var stage = new Stage(64, 64);
        var camera = FlatCamera(64);
        camera.PostProcessing = true;
        Show(Mesh.Quad, Plain(Color.White), size: 16);
        var profile = new VolumeProfile();
        new GameObject("Volume").AddComponent<Volume>().Profile = profile;
        Picture With<T>(Action<T> set) where T : VolumeComponent
        {
            set(profile.Add<T>(overrides: true));
            stage.Frame();
            profile.Remove(typeof(T));
            return stage.Picture(typeof(T).Name);
        }
        // The square's light spreads over its surroundings, and fades with the distance.
        var glow = With<Bloom>(b => (b.intensity.value, b.threshold.value) = (1, 0.5f));
        Assert.True(glow[20, 32].r > glow[4, 32].r + 5, $"{glow[20, 32]} near, {glow[4, 32]} far");
        // Smeared towards the centre, the square reaches beyond its edge and stays inside.
        var rush = With<RadialBlur>(b => b.blurRadius.value = 0.5f);
        Assert.InRange(rush[20, 32].r, 10, 245);
        Assert.Equal((White, Black), (rush[32, 32], rush[2, 32]));
        var blurred = With<DepthOfField>(d => (d.mode.value, d.gaussianStart.value, d.gaussianEnd.value, d.gaussianMaxRadius.value) = (1, 10, 50, 1.5f));
        Assert.True(blurred[23, 32].r is > 0 and < 255 || blurred[24, 32].r is > 0 and < 255);
        var sharp = With<DepthOfField>(d => (d.mode.value, d.gaussianStart.value, d.gaussianEnd.value) = (1, 110, 150));
        Assert.Equal((Black, White), (sharp[21, 32], sharp[24, 32]));
        var framed = With<Vignette>(v => (v.intensity.value, v.color.value) = (1, Color.Black));
        Assert.Equal(White, framed[32, 32]);
        Assert.True(framed[25, 25].r < 255);
    }
}
