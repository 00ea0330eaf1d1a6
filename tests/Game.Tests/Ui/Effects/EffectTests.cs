using System;
using System.Linq;
using Brimhold.Engine;
using Brimhold.Toolkit.Render;
using Brimhold.Toolkit.Ui;
using Xunit;
using Assert = Xunit.Assert;

namespace Brimhold.Game.Tests.Ui;

public sealed class EffectTests
{
    private static string Show(Vector3 v) => FormattableString.Invariant($"{v.x:0.##} {v.y:0.##} {v.z:0.##}");

    private static GameObject Child(GameObject parent, string name, params Type[] components)
    {
        var made = new GameObject(name, components);
        made.Transform.SetParent(parent.Transform, false);
        return made;
    }

    [Theory]
    [InlineData(2436, 1125, false, "2 3 1")]
    [InlineData(1920, 1080, false, "2 3.65 1")]
    [InlineData(1920, 1080, true, "2.44 3.65 1")]
    public void EffectsFitTheScreen(int width, int height, bool uniform, string expected)
    {
        using var stage = new Stage(width, height);
        foreach (var hasParticles in new[] { true, false })
        {
            var effect = new GameObject("effect");
            var scaled = hasParticles ? Child(effect, "fire", typeof(ParticleSystem)) : effect;
            scaled.Transform.LocalScale = new Vector3(2, 3, 4);
            effect.AddComponent<UIParticleScale>().IsUniformScale = uniform;
            stage.Frame();
            Assert.Equal(expected, Show(scaled.Transform.LocalScale));

            // A copy has the size already.
            var copy = EngineObject.Copy(effect);
            stage.Frame();
            Assert.Equal(expected, Show((hasParticles ? copy.Transform.GetChild(0) : copy.Transform).LocalScale));
        }
    }

    [Fact]
    public void AnEffectsElementsGrowWithWhatItDecorates()
    {
        using var stage = new UiStage();
        var rect = UiStage.Add<RectTransform>(stage.Canvas, "glow", 0, 0, 50, 20);
        using var content = new Engine.Tests.Assets.ContentFolder();
        content.Write("Glow.template.json", """
            { "objects": [ { "id": 1, "name": "Glow", "components": [ { "type": "RectTransform", "fields": { "sizeDelta": { "x": 50, "y": 20 } } },
              { "type": "UIParticleNode", "fields": { "_uiWidth": 100, "_uiHeight": 50, "_uiRectTransforms": [ { "ref": 1 } ], "_particleTransforms": [ { "ref": 1 } ] } } ] } ] }
            """);
        var bundle = Engine.Assets.OpenLoose(content.Path);
        var node = EngineObject.Copy(bundle.Load<GameObject>("Glow")!, stage.Canvas.Transform).GetComponent<UIParticleNode>()!;
        node.SetUIScale(0, 200);
        Assert.Equal(new Vector2(50, 20), ((RectTransform)node.Transform).SizeDelta);
        node.SetUIScale(200, 100);
        node.SetScale(new Vector3(2, 2, 2));
        Assert.Equal((new Vector2(100, 40), new Vector3(2, 2, 2)), (((RectTransform)node.Transform).SizeDelta, node.Transform.LocalScale));
        bundle.Unload(true);
    }

    [Fact]
    public void EffectsAreClippedToARectangleAlsoAfterOneHasGone()
    {
        using var stage = new UiStage();
        var window = UiStage.Add<RectTransform>(stage.Canvas, "window", 100, 200, 30, 40);
        var first = new GameObject("first").AddComponent<MeshRenderer>();
        var second = new GameObject("second").AddComponent<MeshRenderer>();
        foreach (var renderer in new[] { first, second })
        {
            renderer.Transform.SetParent(window, false);
            renderer.SharedMaterial = new Material("Effects/Particle");
        }
        window.GameObject.AddComponent<ClipHelper>();
        var block = new MaterialBlock();
        block.SetFloat("_AlphaFade", 0.5f);
        second.SetBlock(block);
        stage.Frame();
        EngineObject.DestroyNow(first);
        window.SizeDelta = new Vector2(50, 40);
        stage.Frame(2);
        second.GetBlock(block);
        Assert.Equal((new Vector4(100, 200, 150, 240), 1f, 0.5f), (block.GetVector("_ClipRect"), block.GetFloat("_UIClip"), block.GetFloat("_AlphaFade")));
        Assert.True(second.SharedMaterial!.IsKeywordEnabled("UNITY_UI_CLIP_RECT"));
    }

    /// <summary>The texture moves by the way in the units of the level that the object belongs to.</summary>
    [Theory]
    [InlineData("Level_3", -6)] // the world's holder is twice as large
    [InlineData("Other", -3)] // the object itself is four times as large
    public void ATrailsTextureStandsStill(string parentName, float expected)
    {
        using var stage = new Stage();
        var world = new GameObject("World");
        world.Transform.LocalScale = new Vector3(2, 2, 2);
        var trail = Child(Child(world, parentName), "trail", typeof(TrailRenderer));
        trail.Transform.LocalScale = new Vector3(2, 2, 2);
        var material = trail.GetComponent<TrailRenderer>()!.SharedMaterial = new Material("Effects/Particle");
        trail.AddComponent<TrailOffset>();
        stage.Frame();
        trail.Transform.Position += new Vector3(4, 0, 0);
        stage.Frame();
        trail.Transform.Position += new Vector3(0, 8, 0);
        stage.Frame();
        Assert.Equal(expected, material.GetFloat("_Offset"));
        Assert.Equal(TrailTexture.Tiled, trail.GetComponent<TrailRenderer>()!.Texture);
    }

    [Fact]
    public void AnEffectFliesAlongItsCurves()
    {
        using var stage = new Stage();
        var effect = new GameObject("effect").AddComponent<TrailEffect>();
        var (first, second) = (Child(effect.GameObject, "a").Transform, Child(effect.GameObject, "b").Transform);
        effect.EffectObjs = [first, second];
        effect.AnimationCurvesList = [Curve.Linear(0, 0, 1, 10)];
        effect.secondAnimationCurvesList = [Curve.Linear(0, 0, 1, -10), Curve.Linear(0, 5, 1, 5)];
        effect.Go(1, Vector3.Right, false);
        stage.Frame(3, 0.25f);
        Assert.Equal(("1 0 0", "5 0 0", "5 0 0"), (Show(effect.Transform.Up), Show(first.LocalPosition), Show(second.LocalPosition)));
        effect.Go(1, Vector3.Right, true);
        stage.Frame(3, 0.25f);
        Assert.Equal(("-5 0 0", "5 0 0"), (Show(first.LocalPosition), Show(second.LocalPosition)));
        effect.enabled = false;
        Assert.Equal(Vector3.Zero, first.LocalPosition);
    }

    /// <summary>A line through four points; where the moving object is after a run with that many seconds left, and a frame later.</summary>
    [Theory]
    [InlineData(10, "0 0 0")]
    [InlineData(5, "15 0 0")]
    [InlineData(0, "29.99 0 0")]
    public void AnObjectMovesAlongASmoothLine(float secondsLeft, string expected)
    {
        using var stage = new Stage();
        var points = new GameObject("points");
        for (var i = 0; i < 4; i++)
            Child(points, "point").Transform.LocalPosition = new Vector3(i * 10, 0, 0);
        var holder = new GameObject("line", typeof(LineRenderer));
        holder.SetActive(false);
        var line = holder.AddComponent<DrawBezierLine>();
        (line.BasePoint, line.mobile) = (points.Transform, new GameObject("mobile").Transform);
        holder.SetActive(true);
        stage.Frame(2);
        Assert.Equal((200, "0 0 0"), (holder.GetComponent<LineRenderer>()!.PointCount, Show(line.mobile.Position)));

        Assert.Equal("30 0 0", Show(line.Interp(line.PathControlPointGenerator([Vector3.Zero, new(10, 0, 0), new(30, 0, 0)]), 1)));

        line.InitPoint(); // again: the way doesn't grow
        line.TotalTime = 10;
        line.Run(secondsLeft);
        stage.Frame(1, 0);
        var at = line.mobile.Position;
        Assert.Equal(float.Parse(expected.Split(' ')[0], System.Globalization.CultureInfo.InvariantCulture), at.x, 0.2f);
        stage.Frame(1, 0.01f); // a fifth of the way to the line's next point
        Assert.Equal(secondsLeft > 0 ? 0.03f : 0, line.mobile.Position.x - at.x, 0.005f);
        stage.Frame(50, 0.25f);
        Assert.InRange(line.mobile.Position.x, 29.8f, 30);
    }

    [Fact]
    public void AModelIsBoundAndDyed()
    {
        using var stage = new Stage();
        var model = new GameObject("model", typeof(MeshRenderer));
        Child(model, "Point1");
        Child(model, "Point3").Transform.LocalPosition = new Vector3(1, 0, 0);
        var preview = new GameObject("preview").AddComponent<UIEquipmentPreview>();
        preview.Bind(model);
        Assert.Equal("Point1 - Point3 -", string.Join(" ", preview.PointTargets.Select(p => p ? p.Name : "-")));
        Assert.Equal(2, preview.GetConvertPoint((RectTransform)new GameObject("rect", typeof(RectTransform)).Transform, E_Camera_Def.UICamera).Count);
        foreach (var index in new[] { -1, 0, 1, 2 }) // the model has one part
            preview.SetColor(index, Color.Red, Color.Green, Color.Blue);
        var block = new MaterialBlock();
        preview.RenderTargets[0]!.GetBlock(block);
        Assert.Equal((Color.Red, Color.Green, Color.Blue), (block.GetColor("_BaseColor"), block.GetColor("_MaskColor"), block.GetColor("_MaskColor2")));
        preview.UnBind();
        Assert.All(preview.PointTargets, p => Assert.Null(p));
    }

    /// <summary>A picture of 400 units behind a window of 200, in a view that can be scrolled by 1000.</summary>
    [Theory]
    [InlineData(-500, 50)]
    [InlineData(-2000, 100)] // no farther than the picture reaches
    [InlineData(500, 0)]
    [InlineData(0, 7)]
    public void LayersMoveWhenAPictureIsScrolled(float scrolled, float expected)
    {
        using var stage = new ListStage(200, 100, 10, 10, true);
        var picture = UiStage.Add<RectTransform>(stage.Content, "picture", 0, 0, 200, 100);
        var layer = UiStage.Add<RectTransform>(picture, "layer", 7, 0, 400, 100);
        var depth = picture.GameObject.AddComponent<Image3DSimulate>();
        depth.layerList = [new Image3DSimulate.LayerMoveParameter { trans = layer, moveRate = 1 }];
        (depth.TextureWidth, depth.MaskWidth, depth.ItemCount) = (400, 200, 6);
        depth.SetScrollRect(stage.View);
        stage.View.Movement = ScrollMovement.Unrestricted;
        depth.OnScrollChange(default);
        stage.Content.AnchoredPosition += new Vector2(scrolled, 0);
        depth.OnScrollChange(default);
        Assert.Equal(expected, layer.LocalPosition.x, 0.01f);

        depth.Zoom(true);
        stage.Ui.Frame(70);
        Assert.Equal("2 2 2", Show(layer.LocalScale));
    }

    [Fact]
    public void APanelGetsAStillPictureOfTheScreen()
    {
        using var stage = new UiStage(60, 60);
        using var content = new Engine.Tests.Assets.ContentFolder();
        content.Write("Pipeline.data.json", """{ "type": "PipelineAsset", "fields": { "renderers": [ { "asset": "Plain" }, { "asset": "Plain" }, { "asset": "Ui" } ] } }""");
        content.Write("Plain.data.json", """{ "type": "PipelineRenderer", "fields": {} }""");
        content.Write("Ui.data.json", """{ "type": "PipelineRenderer", "fields": { "features": [ { "asset": "Grab" }, { "asset": "Grab" } ] } }""");
        content.Write("Grab.data.json", """{ "type": "GrabFeature", "fields": { "isActive": false } }""");
        var bundle = Engine.Assets.OpenLoose(content.Path);
        PipelineAsset.Current = bundle.Load<PipelineAsset>("Pipeline")!;
        var camera = new GameObject("camera").AddComponent<Camera>();
        (camera.Orthographic, camera.RendererIndex, camera.ClearMode, camera.Background) = (true, 2, CameraClear.Color, Color.Black);
        (stage.Canvas.RenderMode, stage.Canvas.Camera) = (CanvasMode.Camera, camera);
        var shown = UiStage.Add<Image>(stage.Canvas, "shown", 0, 0, 30, 60);
        shown.Color = Color.Red;
        var panel = UiStage.Add<RawImage>(stage.Canvas, "panel", 0, 0, 60, 60);
        panel.enabled = false;
        var grab = panel.GameObject.AddComponent<ScreenGrab>();
        stage.Frame(2);
        var calls = 0;
        grab.captureCompleteFun = () => calls++;
        grab.CaptureScreen();
        grab.CaptureScreen();
        stage.Frame(3);
        Assert.Equal(1, calls);
        Assert.False(RenderPipelineMgr.Instance.GetRendererFeature(RendererDataType.UI, RendererFeatureType.ScreenGrab)!.Active);
        var pixels = ((RenderTarget)panel.Texture!).ReadPixels();
        Assert.Equal((new Color32(255, 0, 0), new Color32(0, 0, 0)), (pixels[30 * 60 + 10], pixels[30 * 60 + 50]));
        panel.GameObject.SetActive(false);
        Assert.Null(panel.Texture);
        bundle.Unload(true);
    }
}
