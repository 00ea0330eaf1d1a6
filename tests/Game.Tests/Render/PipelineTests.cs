using System;
using System.Linq;
using Brimhold.Engine;
using Brimhold.Engine.Tests.Assets;
using Brimhold.Toolkit.Render;
using Xunit;

namespace Brimhold.Game.Tests.Render;

public sealed class PipelineTests : IDisposable
{
    private const int Size = 64;

    private readonly Stage stage = new(Size, Size);
    private readonly ContentFolder content = new();

    public PipelineTests()
    {
        content.Write("Pipeline.data.json", """
            { "type": "PipelineAsset", "fields": { "msaaSamples": 1, "renderers": [ { "asset": "Plain" }, { "asset": "Scene" }, { "asset": "Plain" }, { "asset": "Models" } ] } }
            """);
        content.Write("Plain.data.json", """{ "type": "PipelineRenderer" }""");
        content.Write("Scene.data.json", """{ "type": "PipelineRenderer", "fields": { "features": [{ "asset": "First" }, { "asset": "Second" }] } }""");
        content.Write("Models.data.json", """{ "type": "PipelineRenderer", "fields": { "features": [{ "asset": "Smooth" }, null, null, null, { "asset": "Shadow" }] } }""");
        content.Write("First.data.json", """{ "type": "OverdrawRendererFeature", "fields": { "isActive": false } }""");
        content.Write("Second.data.json", """{ "type": "OverdrawRendererFeature" }""");
        content.Write("Smooth.data.json", """
            { "type": "FXAAFeature", "fields": { "isActive": false, "settings": { "threshold": 0.1, "material": { "builtin": "Hidden/FXAA" } } } }
            """);
        content.Write("Shadow.data.json", """
            { "type": "PlanarShadowFeature", "fields": { "isActive": false, "settings": { "Event": 300,
              "filterSettings": { "LayerMask": 64 }, "overrideMaterial": { "builtin": "Effects/PlanarShadow" } } } }
            """);
        PipelineAsset.Current = Engine.Assets.OpenLoose(content.Path).Load<PipelineAsset>("Pipeline")!;
    }

    private static RenderPipelineMgr Pipeline => RenderPipelineMgr.Instance;

    public void Dispose()
    {
        Pipeline.Destroy();
        stage.Dispose();
        content.Dispose();
    }

    [Fact]
    public void FeaturesAreFoundByTheirNumbersAndComeBackAsTheyWere()
    {
        Assert.Equal("First", Pipeline.GetRendererFeature(RendererDataType.Main, RendererFeatureType.SceneDistort)!.Name);
        Assert.Equal("Shadow", Pipeline.GetRendererFeature(RendererDataType.UI3D, RendererFeatureType.PlanarShadow)!.Name);
        Assert.Null(Pipeline.GetRendererFeature(RendererDataType.UI3D, RendererFeatureType.SSAO));
        Assert.Null(Pipeline.GetRendererFeature(RendererDataType.UI, RendererFeatureType.UIBlur));
        Pipeline.SetRendererFeatureActive(RendererDataType.Main, (RendererFeatureType)3, false);
        Pipeline.SetRendererFeatureActive(RendererDataType.Main, RendererFeatureType.SceneDistort, true);
        Pipeline.SetRendererFeatureActive(RendererDataType.Main, RendererFeatureType.FogMask, false);
        var features = Pipeline.GetRendererFeatures(RendererDataType.Main)!;
        Assert.Equal([true, false], features.Select(f => f.Active));
        Pipeline.Destroy();
        Assert.Equal([false, true], features.Select(f => f.Active));
    }

    [Fact]
    public void SettingsGoToThePresentPipeline()
    {
        var asset = PipelineAsset.Current;
        Pipeline.SetRenderScaleActive(true);
        Assert.Equal(0.8f, asset.RenderScale);
        Pipeline.SetRenderScale(0.6f);
        Pipeline.SetRenderScaleActive(false);
        Assert.Equal(1, asset.RenderScale);
        Pipeline.SetRenderScaleActive(true);
        Assert.Equal(0.6f, asset.RenderScale);
        Pipeline.SetCameraDepthTextureActive(true);
        Assert.True(asset.DepthTexture);

        var volume = new GameObject("Global Volume").AddComponent<Volume>();
        volume.Profile = new VolumeProfile();
        Pipeline.SetDepthOfFieldActive(true);
        Pipeline.SetDepthOfFieldActive(true);
        var blur = Assert.IsType<DepthOfField>(Assert.Single(volume.Profile.Components));
        Assert.Equal((true, DepthOfField.Gaussian, 1.5f), (blur.active, blur.mode.value, blur.gaussianMaxRadius.value));
    }

    /// <summary>Scripts set the threshold and the place in the frame while the feature draws.</summary>
    [Fact]
    public void EdgesAreSmoothedAsScriptsWish()
    {
        var camera = MakeCamera();
        var slanted = MakeCube(default, Layers.UI3D);
        slanted.Transform.Rotation = Quaternion.Euler(0, 0, 20);
        Assert.Equal(0, CountMixed());
        var smooth = (FXAAFeature)Pipeline.GetRendererFeature(RendererDataType.UI3D, RendererFeatureType.FXAA)!;
        smooth.Active = true;
        Assert.True(CountMixed() > 20);
        smooth.settings.threshold = 1;
        Assert.Equal(0, CountMixed());
        smooth.settings.threshold = 0.1f;
        Pipeline.ChangeRendererFeatureRenderPassEvent(RendererDataType.UI3D, RendererFeatureType.FXAA, PassEvent.BeforeShadows);
        Assert.Equal(PassEvent.BeforeShadows, Pipeline.GetRendererFeatureRenderPassEvent(RendererDataType.UI3D, RendererFeatureType.FXAA));
        Assert.Equal(0, CountMixed()); // there is nothing yet to smooth
        Assert.True(camera);

        int CountMixed()
        {
            stage.Frame();
            var picture = stage.Picture();
            return Enumerable.Range(0, Size * Size).Count(i => picture[i % Size, i / Size].r is > 20 and < 235);
        }
    }

    [Fact]
    public void ThingsThrowFlatShadowsWhereScriptsWantThem()
    {
        var camera = MakeCamera();
        camera.Transform.Position = new Vector3(0, 10, 0);
        camera.Transform.Rotation = Quaternion.Euler(90, 0, 0);
        var ground = MakeCube(new Vector3(0, -1, 0), Layers.Default);
        ground.Transform.LocalScale = new Vector3(8, 2, 8);
        MakeCube(new Vector3(0, 1, 0), Layers.UI3D).Transform.LocalScale = new Vector3(1, 2, 1);
        Pipeline.SetRendererFeatureActive(RendererDataType.UI3D, RendererFeatureType.PlanarShadow, true);
        Pipeline.SetRendererFeatureColor(3, 205, "_Color", Color.Black);
        Pipeline.SetRendererFeatureParameter(3, 205, "_ShadowOffset", new Vector4(0.5f, 0, 0, 0));
        Assert.Equal((0, 255), Shades());
        Pipeline.SetRendererFeatureParameter(3, 205, "_ShadowOffset", new Vector4(-0.5f, 0, 0, 0));
        Assert.Equal((255, 0), Shades());

        // One unit right and one unit left of the cube.
        (int Right, int Left) Shades()
        {
            stage.Frame();
            var picture = stage.Picture();
            return (picture[32 + 16, 32].r, picture[32 - 16, 32].r);
        }
    }

    [Fact]
    public void CloudsInterfaceAndSignsComeIntoThePictureByPassesOfTheirOwn()
    {
        using var log = new LogLines();
        MakeCamera();
        const string head = """

            #property _MainTex texture black
            #pass One
            #cull off
            #depth test always write off
            #vertex
            #include full-screen
            #fragment
            #include full-screen

            """;
        // The first passes mark their picture, the second ones tell its size.
        Shader.FromText("#shader Test/Clouds" + head + "void main() { result = vec4(0.0, 1.0, 0.0, 1.0); }\n" + head[head.IndexOf("#pass")..].Replace("One", "Two")
            + "void main() { result = textureSize(_MainTex, 0) == ivec2(31) ? texture(_MainTex, uv) : vec4(1.0); }");
        Shader.FromText("#shader Test/Interface" + head + "void main() { result = texture(_MainTex, uv).a == 0.0 ? vec4(0.0, 0.0, 1.0, 1.0) : vec4(1.0); }");
        var features = Pipeline.GetRendererFeatures(RendererDataType.UI3D)!;
        features.Clear();
        features.Add(new VolumetricCloudFeature { settings = { m_Material = new Material("Test/Clouds"), RTScale = 0.499f } });
        var clouds = Middle();
        Assert.Empty(log.Lines);
        Assert.Equal(new Color32(0, 255, 0), clouds);
        features[0] = new UIGammaFix { settings = { material = new Material("Test/Interface") } };
        Assert.Equal(new Color32(0, 0, 255), Middle());
        var sign = MakeCube(default, Layers.Default);
        sign.GetComponent<MeshRenderer>()!.SharedMaterial!.RenderQueue = 3000;
        Assert.Equal(new Color32(255, 255, 255), Middle());
        EngineObject.DestroyNow(sign);
        features[0] = new HUDRendererFeature();
        Assert.Equal(new Color32(0, 0, 0), Middle());
        (HUDRendererPass.mesh, HUDRendererPass.mat) = (MakeCube(default, Layers.Default).GetComponent<MeshFilter>()!.Mesh, new Material("Unlit/Color"));
        GameObject.Find("Cube")!.SetActive(false);
        Assert.Equal(new Color32(255, 255, 255), Middle());
        Quarn.Runtime.GameSession.End();
        Assert.Equal(new Color32(0, 0, 0), Middle());

        Color32 Middle()
        {
            stage.Frame();
            return stage.Picture()[Size / 2, Size / 2];
        }
    }

    /// <summary>Shows four units.</summary>
    private static Camera MakeCamera()
    {
        var camera = new GameObject("Camera").AddComponent<Camera>();
        (camera.Orthographic, camera.OrthographicSize, camera.ClearMode, camera.Background, camera.RendererIndex) = (true, 2, CameraClear.Color, Color.Black, 3);
        camera.Transform.Position = new Vector3(0, 0, -10);
        return camera;
    }

    private static GameObject MakeCube(Vector3 place, int layer)
    {
        var cube = new GameObject("Cube") { Layer = layer };
        cube.Transform.Position = place;
        var mesh = new Mesh();
        Vector3[] corners = [.. Enumerable.Range(0, 8).Select(i => new Vector3((i & 1) - 0.5f, (i >> 1 & 1) - 0.5f, (i >> 2) - 0.5f))];
        mesh.SetPositions(corners);
        mesh.SetTriangles([0, 2, 1, 1, 2, 3, 4, 5, 6, 5, 7, 6, 0, 4, 2, 2, 4, 6, 1, 3, 5, 3, 7, 5, 2, 6, 3, 3, 6, 7, 0, 1, 4, 1, 5, 4]);
        cube.AddComponent<MeshFilter>().Mesh = mesh;
        cube.AddComponent<MeshRenderer>().SharedMaterial = new Material("Unlit/Color");
        return cube;
    }
}
