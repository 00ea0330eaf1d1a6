using System;
using System.Linq;
using Brimhold.Engine;
using Brimhold.Toolkit.Render;
using Xunit;

namespace Brimhold.Game.Tests.Render;

/// <summary>What the passes do to the picture of a camera that shows four units.</summary>
public sealed class PassTests : IDisposable
{
    private const int Size = 64;

    private const string FullScreen = """

        #property _MainTex texture black
        #pass One
        #cull off
        #depth test always write off
        #vertex
        #include full-screen
        #fragment
        #include full-screen

        """;

    private readonly Stage stage = new(Size, Size);
    private readonly PipelineRenderer renderer = new();
    private readonly Camera camera = new GameObject("Camera").AddComponent<Camera>();

    public PassTests()
    {
        (camera.Orthographic, camera.OrthographicSize, camera.ClearMode, camera.Background) = (true, 2, CameraClear.Color, Color.Black);
        camera.Transform.Position = new Vector3(0, 0, -10);
        PipelineAsset.Current = new PipelineAsset { MsaaSamples = 1, DepthTexture = true };
        for (var i = 0; i < 4; i++)
            PipelineAsset.Current.Renderers.Add(renderer);
    }

    public void Dispose()
    {
        RenderPipelineMgr.Instance.Destroy();
        stage.Dispose();
    }

    [Fact]
    public void ABlurReachesAsFarAsItIsToldAndEndsWithItsFeature()
    {
        AddQuad(new Vector3(1, 0, 0), new Vector2(2, 4), "Unlit/Color");
        var blur = new SceneBlurFeature { settings = { m_BlurAmount = new Vector2(1, 1), m_Material = new Material("Hidden/OffsetBlur") } };
        Assert.Equal(0, Reach());
        renderer.Features.Add(blur);
        var near = Reach();
        blur.settings.m_BlurAmount = new Vector2(3, 0);
        blur.SettingsChanged();
        Assert.InRange(near, 3, Reach() - 4);
        blur.Active = false;
        Assert.Equal(0, Reach());

        // Pixels to the left of the quad that it shines on.
        int Reach()
        {
            var picture = Draw();
            return Enumerable.Range(0, Size / 2).Count(x => picture[x, Size / 2].r > 2);
        }
    }

    [Fact]
    public void SurfacesBehindEachOtherBlendFromBackToFrontWhateverTheirOrder()
    {
        var first = Glass("DepthPeelingFirstPass", "");
        var next = Glass("DepthPeelingPass", "uniform sampler2D _MaxDepthTex;\n", """
            float nearer = texelFetch(_MaxDepthTex, ivec2(gl_FragCoord.xy), 0).r;
            if (nearer == 0.0 || gl_FragCoord.z <= nearer + 0.00001)
                discard;

            """);
        Shader.FromText("#shader Test/Glass\n#queue transparent\n#property _Color color 1 1 1 1\n" + first + next);
        // The nearest comes first, as in a mesh whose faces nobody sorts.
        AddQuad(new Vector3(0, 0, -1), new Vector2(4, 4), "Test/Glass", new Color(1, 0, 0, 0.5f), 3001);
        AddQuad(new Vector3(0, 0, 1), new Vector2(4, 4), "Test/Glass", new Color(0, 0, 1, 0.5f), 3003);
        AddQuad(new Vector3(0, 0, 0), new Vector2(4, 4), "Test/Glass", new Color(0, 1, 0, 0.5f), 3002);
        var peeling = new DepthPeelingFeature { settings = { m_Material = new Material("Hidden/PeeledLayers") } };
        renderer.Features.Add(peeling);
        Assert.Equal((128, 64, 32), Middle());
        peeling.settings.PassCount = 1;
        peeling.SettingsChanged();
        Assert.Equal((128, 0, 0), Middle());
        peeling.settings.m_Material = null;
        peeling.SettingsChanged();
        Assert.Equal((0, 0, 0), Middle());

        static string Glass(string pass, string declared, string test = "") => $$"""
            #pass {{pass}}
            #cull off
            #vertex
            void main() { gl_Position = toClip(toWorld(Position)); }
            #fragment
            uniform vec4 _Color;
            {{declared}}
            layout(location = 0) out vec4 result;
            layout(location = 1) out vec4 depth;
            void main()
            {
                {{test}}
                result = _Color;
                depth = vec4(gl_FragCoord.z);
            }

            """;
    }

    /// <summary>The material gets the way to each pixel: what it draws here is how high the place lies that the pixel shows.</summary>
    [Fact]
    public void FogKnowsWhereInTheWorldEachPixelLies()
    {
        Shader.FromText("#shader Test/Heights\n#property _FrustumCornersRay matrix" + FullScreen + """
            uniform mat4 _FrustumCornersRay;
            uniform sampler2D _CameraDepthTexture;
            vec3 corner(int row) { return vec3(_FrustumCornersRay[0][row], _FrustumCornersRay[1][row], _FrustumCornersRay[2][row]); }
            void main()
            {
                vec3 ray = mix(mix(corner(0), corner(1), uv.x), mix(corner(3), corner(2), uv.x), uv.y);
                vec3 place = CameraPosition.xyz + ray * eyeDistance(texture(_CameraDepthTexture, uv).r);
                result = vec4(place * 0.1 + 0.5, 1.0);
            }
            """);
        (camera.Orthographic, camera.FieldOfView, camera.Near) = (false, 60, 0.3f);
        AddQuad(default, new Vector2(40, 40), "Unlit/Color");
        var fog = new DepthFogFeature { settings = { fogMaterial = new Material("Test/Heights"), fogMaterialPassIndex = 7 } };
        renderer.Features.Add(fog);
        var picture = Draw();
        // Ten units away, half of the view is 5.77 high.
        Assert.Equal((0.5f + 0.577f * 0.5f, 0.5f), (picture[48, 32].r / 255f, picture[48, 32].b / 255f), (a, b) => MathF.Abs(a.Item1 - b.Item1) + MathF.Abs(a.Item2 - b.Item2) < 0.03f);
        Assert.Equal(0.5f - 0.577f * 0.5f, picture[32, 48].g / 255f, 0.02f);
        Assert.Equal(0, fog.settings.fogMaterialPassIndex);
        camera.Aspect = 16 / 9f;
        var rays = DepthFogPass.CornerRays(camera);
        Assert.Equal(1.5449f, new Vector3(rays.m20, rays.m21, rays.m22).Length, 0.0001f);
        fog.settings.fogMaterial = null;
        Assert.Equal((255, 255, 255), Middle());
    }

    [Theory]
    [InlineData(4, 2, 0.25f + 0.5f + 0.75f)]
    [InlineData(1, 2, 0)]
    [InlineData(4, 1, -1)]
    public void FurIsDrawnInShellsThatStandFartherAndFartherOff(int layers, int passes, float sum)
    {
        const string body = """
            #cull off
            #depth test always write off
            #vertex
            void main() { gl_Position = toClip(toWorld(Position)); }
            #fragment
            uniform float _FurLayerOffset;
            out vec4 result;

            """;
        Shader.FromText("#shader Test/Fur\n#pass Skin\n#blend one one\n" + body + "void main() { result = vec4(0.2 + _FurLayerOffset, 0.0, 0.0, 1.0); }\n"
            + "#pass Shell\n#blend one one\n" + body + "void main() { result = vec4(_FurLayerOffset * 0.4, 0.0, 0.0, 1.0); }");
        AddQuad(default, new Vector2(4, 4), "Test/Fur");
        var fur = new FurRendererFeature { settings = { Event = 100, LayerCount = layers, filterSettings = { LayerMask = -1 } } };
        fur.settings.filterSettings.PassNames.AddRange(new[] { "Skin", "Shell" }.Take(passes));
        renderer.Features.Add(fur);
        fur.settings.Event = PassEvent.AfterTransparents;
        Assert.Equal(sum < 0 ? 0 : (0.2f + sum * 0.4f) * 255, Middle().Item1, 1f);
    }

    [Fact]
    public void WhatBendsThePictureShowsItUntilTheLastEffectHasGone()
    {
        Shader.FromText("""
            #shader Test/Air
            #queue transparent
            #pass Distort
            #cull off
            #depth test always write off
            #vertex
            void main() { gl_Position = toClip(toWorld(Position)); }
            #fragment
            uniform sampler2D _CustomAfterPostProcessTexture;
            out vec4 result;
            void main() { result = texture(_CustomAfterPostProcessTexture, vec2(1.0 - gl_FragCoord.x / TargetSize.x, 0.5)); }
            """);
        AddQuad(new Vector3(1, 0, 0), new Vector2(2, 4), "Unlit/Color");
        var air = AddQuad(new Vector3(-1, 0, -1), new Vector2(2, 4), "Test/Air");
        var feature = new DistortRendererFeature { Active = false, settings = { IsOnlyShowOpaque = false, filterSettings = { LayerMask = -1 } } };
        feature.settings.filterSettings.PassNames.Add("Distort");
        renderer.Features.Add(feature);
        Assert.Equal(0, Draw()[16, 32].r);
        var one = air.AddComponent<EffectDistort>();
        var other = new GameObject("Other").AddComponent<EffectDistort>();
        Assert.Equal(255, Draw()[16, 32].r);
        other.enabled = false;
        Assert.Equal(255, Draw()[16, 32].r);
        one.enabled = false;
        Assert.Equal(0, Draw()[16, 32].r);
    }

    /// <summary>Smoke at half the size must be hidden by what stands before it, and by nothing that stands elsewhere.</summary>
    [Fact]
    public void SmokeAtHalfTheSizeIsHiddenOnlyByWhatStandsBeforeIt()
    {
        AddQuad(new Vector3(1, 1, -1), new Vector2(2, 2), "Unlit/Color", new Color(0, 0, 1));
        var smoke = AddQuad(default, new Vector2(4, 4), "Effects/Smoke", new Color(1, 0, 0));
        var material = smoke.GetComponent<MeshRenderer>()!.SharedMaterial!;
        material.SetColor("_MainColor", new Color(1, 0, 0, 0.5f));
        material.SetPassEnabled("UniversalForward", false);
        var layer = new RTScaleObjectRender { settings = { Event = PassEvent.AfterTransparents, filterSettings = { RenderQueueType = 1, LayerMask = -1 } } };
        layer.settings.filterSettings.PassNames.Add("HalfSize");
        renderer.Features.Add(layer);
        renderer.Features.Add(new BlitRTFeature { material = new Material("Hidden/HalfSizeLayer") });
        var picture = Draw();
        Assert.Equal(((128, 0), (128, 0), (128, 0), (0, 255)), (At(16, 16), At(16, 48), At(48, 48), At(48, 16)));
        // Without the layer nothing of an earlier frame comes into the picture.
        layer.Active = false;
        picture = Draw();
        Assert.Equal((0, 0), At(16, 16));

        (int, int) At(int x, int y) => (picture[x, y].r, picture[x, y].b);
    }

    private static GameObject AddQuad(Vector3 place, Vector2 size, string shader, Color? color = null, int queue = -1)
    {
        var quad = new GameObject("Quad");
        quad.Transform.Position = place;
        quad.Transform.LocalScale = new Vector3(size.x, size.y, 1);
        var mesh = quad.AddComponent<MeshFilter>().Mesh = new Mesh();
        mesh.SetPositions([new(-0.5f, -0.5f, 0), new(-0.5f, 0.5f, 0), new(0.5f, 0.5f, 0), new(0.5f, -0.5f, 0)]);
        mesh.SetTriangles([0, 1, 2, 0, 2, 3]);
        var material = new Material(shader) { RenderQueue = queue };
        if (color is { } given)
            material.SetColor("_Color", given);
        quad.AddComponent<MeshRenderer>().SharedMaterial = material;
        return quad;
    }

    private Picture Draw()
    {
        stage.Frame();
        return stage.Picture();
    }

    private (int, int, int) Middle()
    {
        var color = Draw()[Size / 2, Size / 2];
        return (color.r, color.g, color.b);
    }
}
