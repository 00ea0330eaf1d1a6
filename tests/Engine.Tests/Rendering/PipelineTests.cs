/*
 * Checks how renderers, features and passes build a camera's picture. A camera picks a renderer by
 * index, the renderer's features add passes, and the passes run in the order of their events. The
 * first test records this in a log shared by its passes; the others look at pixels left by the
 * redraw and occlusion features, or load pipeline assets from JSON. Renderers are added to the
 * current pipeline before the frame is run.
 */
using System;
using System.Collections.Generic;
using Xunit;
using static Brimhold.Engine.Tests.Rendering.Scenery;

namespace Brimhold.Engine.Tests.Rendering;

public class PipelineTests
{
    /// <summary>
    /// Covers the picture in one colour, so the pass that ran last decides what is seen. Each call
    /// is logged with the pass's number, and number 0 throws after logging and before it draws.
    /// </summary>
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
            // The list is emptied first, so creating the feature again would not add its passes
            // twice.
            made.Clear();
            // The passes are made out of order on purpose: the log must show them sorted by event.
            // An event may also be a plain number, such as 451, which falls between the two named
            // ones here.
            made.Add(new Stamp(600, Color.Green, log) { Event = PassEvent.AfterPostProcessing });
            made.Add(new Stamp(0, Color.Red, log) { Event = PassEvent.BeforeRendering });
            made.Add(new Stamp(451, Color.Blue, log) { Event = 451 });
        }

        /// <summary>
        /// The passes made in Create are handed over again for each camera, not built anew.
        /// </summary>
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
        // This camera draws first because of its lower depth, so its black background does not
        // cover the other's picture. It uses the renderer at index 0, which has no features, so
        // the log holds one run only.
        FlatCamera(10).Depth = -1;
        // The failure of one pass is logged and leaves the others alone.
        stage.Frame();
        Assert.Equal(Green, stage.Picture()[5, 5]);
        // Each pass is configured just before it runs, and cleaning up waits until all have run.
        // Pass 0 is cleaned too, although it threw.
        Assert.Equal(["create", "ready", "configure 0 10", "execute 0", "configure 451 10", "execute 451", "configure 600 10", "execute 600",
            "clean 0", "clean 451", "clean 600"], log);
        log.Clear();
        feature.Active = false;
        stage.Frame();
        Assert.Equal((0, Black), (log.Count, stage.Picture()[5, 5]));
    }

    /// <summary>
    /// Assets name each other by file name without the ending, and loading Main brings in the
    /// renderer and the feature behind it. The files must be written before Pack. Layer mask 64 is
    /// 1 &lt;&lt; 6. The bloom threshold is not in the file, so it keeps its default of 0.9 and is
    /// not marked as overridden.
    /// </summary>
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
        // Greater turns the usual depth test round: the second drawing shows only where something
        // nearer is already there.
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
        // The wall covers columns 5 to 14 and the square of layer 6 columns 11 to 18, one unit
        // behind it. At 13 the square is hidden and drawn in green. At 17 it is seen, its own
        // depth is not greater than itself, and it stays red.
        Assert.Equal((White, Green, Red), (picture[8, 5], picture[13, 5], picture[17, 5]));
    }

    /// <summary>
    /// The override shader gets _Color once as an instanced property, which its text uses without
    /// declaring, and once as an ordinary uniform. In both cases each object's own block must reach
    /// it, even though the objects share one draw with their own material.
    /// </summary>
    [Theory]
    [InlineData("instanced", "")]
    [InlineData("", "uniform vec4 _Color;")]
    public void ObjectsKeepTheirOwnColoursInAnotherMaterial(string kind, string declaration)
    {
        using var stage = new Stage(30, 10);
        RenderSettings.Ambient = Color.White;
        var redraw = new RedrawFeature();
        // All bits are set, so the mask takes in all layers.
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
        // One block serves all three squares, because SetBlock copies the values before the next
        // round changes them.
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

    /// <summary>
    /// The material is unlit and white, so any darkening comes from the occlusion. The corner point
    /// lies 0.2 before the wall at z = 1, within the radius of 1; the open point is 4 away from it.
    /// The test runs with and without multisampling.
    /// </summary>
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
        // Screen positions count upwards from the bottom and picture rows downwards from the top,
        // so the row is 79 - y in a picture 80 high.
        Assert.InRange(picture[(int)corner.x, 79 - (int)corner.y].r, 60, 215);
        Assert.InRange(picture[(int)open.x, 79 - (int)open.y].r, 245, 255);
        Assert.True(GraphicsFeatures.CanDrawInto(TargetFormat.RgbaHalf) && GraphicsFeatures.MaxTextureSize >= 1024);
    }
}
