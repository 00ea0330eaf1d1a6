/*
 * Checks the light that surfaces get without any lamp: ambient colours, the sky, lightmaps, probes
 * and fog. Most of the checks use ShowSides, which fills a picture of 30 by 10 with three squares
 * whose normals differ, so columns 5, 15 and 25 each read one normal. Settings are changed through
 * static classes, and each change shows only after another frame of the stage.
 */
using System.Reflection;
using Xunit;
using static Brimhold.Engine.Tests.Rendering.Scenery;

namespace Brimhold.Engine.Tests.Rendering;

public class LightingTests
{
    private static readonly Vector3[] sides = [Vector3.Up, Vector3.Down, Vector3.Back];

    /// <summary>Three squares that face up, down and the camera, each seen through a tilt.</summary>
    private static MeshRenderer[] ShowSides(Material material)
    {
        var shown = new MeshRenderer[3];
        for (var i = 0; i < 3; i++)
        {
            // Each square gets its own mesh, because the normals are written into it and Mesh.Quad
            // is shared. Only the normals turn; the squares themselves still face the camera.
            var mesh = EngineObject.Copy(Mesh.Quad);
            mesh.SetNormals([sides[i], sides[i], sides[i], sides[i]]);
            // The lightmap is read through the second set of coordinates, so the first is repeated
            // there.
            mesh.SetUvs(1, mesh.GetUvs(0));
            shown[i] = Show(mesh, material, new Vector3(i * 10 - 10, 0, 0), 10);
        }
        return shown;
    }

    [Fact]
    public void AmbientLightComesFromTheSkyThreeColoursOrOne()
    {
        using var stage = new Stage(30, 10);
        FlatCamera(10);
        ShowSides(Plain(Color.White, "Lit/Colour"));
        (Color32, Color32, Color32) Look()
        {
            stage.Frame();
            var picture = stage.Picture();
            return (picture[5, 5], picture[15, 5], picture[25, 5]);
        }
        RenderSettings.Ambient = Color.Red;
        Assert.Equal((Red, Red, Red), Look());
        RenderSettings.AmbientMode = AmbientMode.ThreeColors;
        (RenderSettings.AmbientSky, RenderSettings.AmbientGround, RenderSettings.AmbientSide) = (Color.Blue, Color.Green, Color.White);
        Assert.Equal((Blue, Green, White), Look());

        // New sky colours reach the ambient light through UpdateEnvironment. The intensity set
        // afterwards takes effect without another call.
        RenderSettings.AmbientMode = AmbientMode.Sky;
        var sky = RenderSettings.SkyMaterial!;
        foreach (var name in new[] { "_TopColor", "_HorizonColor", "_GroundColor" })
            sky.SetColor(name, Color.Green);
        RenderSettings.UpdateEnvironment();
        Assert.Equal((Green, Green, Green), Look());
        RenderSettings.AmbientIntensity = 0;
        Assert.Equal((Black, Black, Black), Look());
    }

    /// <summary>The next scene may have none of its own, and would be seen under this one's.</summary>
    [Fact]
    public void ASceneTakesItsSkyAlongWhenItGoes()
    {
        using var stage = new Stage(30, 10);
        var usual = RenderSettings.SkyMaterial;
        var scene = new GameObject("Dusk");
        // The component must not wake before its sky is set, so the object stays inactive until
        // the private field is filled. The field is found by its name: if it is renamed, GetField
        // returns null and this line throws.
        scene.SetActive(false);
        var dusk = new Material("Sky/Gradient");
        typeof(Surroundings).GetField("sky", BindingFlags.NonPublic | BindingFlags.Instance)!.SetValue(scene.AddComponent<Surroundings>(), dusk);
        scene.SetActive(true);
        Assert.Same(dusk, RenderSettings.SkyMaterial);
        EngineObject.DestroyNow(scene);
        Assert.Same(usual, RenderSettings.SkyMaterial);
    }

    [Fact]
    public void BakedLightTakesThePlaceOfTheAmbientOne()
    {
        using var stage = new Stage(30, 10);
        FlatCamera(10);
        RenderSettings.Ambient = Color.Red;
        var shown = ShowSides(Plain(Color.White, "Lit/Colour"));
        var baked = new Texture2D(2, 1) { Filter = TextureFilter.Point };
        baked.SetPixels32([Green, Blue]);
        baked.Apply();
        // Index 1 has a texture. Scale 0.5 and offset 0.5 map u from 0..1 to 0.5..1, the blue
        // texel. Index 7 lies beyond the list, and that square falls back to the red ambient
        // light.
        Lightmaps.Colors = [null, baked];
        // The right half of the lightmap.
        (shown[0].LightmapIndex, shown[0].LightmapScaleOffset) = (1, new Vector4(0.5f, 1, 0.5f, 0));
        shown[1].LightmapIndex = 7;
        var probes = new LightProbes();
        ProbeLight near = default, far = default;
        (near[0], far[0]) = (new Vector4(0, 1, 0), new Vector4(1, 0, 1));
        // The sample is taken 1 unit from the green probe and 500 from the other, so the green one
        // must count for at least 0.99, which the occlusion shows.
        probes.Set([new Vector3(0, 1, 0), new Vector3(0, 500, 0)], [near, far], [Vector4.One, Vector4.Zero]);
        probes.Sample(Vector3.Zero, out var light, out var occlusion);
        Assert.InRange(occlusion.x, 0.99f, 1);
        var block = new MaterialBlock();
        LightProbes.Apply(block, light);
        shown[2].SetBlock(block);
        stage.Frame();
        var picture = stage.Picture();
        Assert.Equal((Blue, Red, Green), (picture[5, 5], picture[15, 5], picture[25, 5]));
    }

    /// <summary>
    /// The camera stands 100 units from the square. Linear fog gives (100 - 50) / (150 - 50) = 0.5.
    /// Density times distance is 1, and so is its square, so both exponential modes give 1 - 1/e =
    /// 0.6321. Black ambient light leaves the square black, so its red channel is the share of fog
    /// alone.
    /// </summary>
    [Theory]
    [InlineData(FogMode.Linear, 0.5f)]
    [InlineData(FogMode.Exponential, 0.6321f)]
    [InlineData(FogMode.ExponentialSquared, 0.6321f)]
    public void FogThickensWithTheDistance(FogMode mode, float expected)
    {
        using var stage = new Stage(10, 10);
        FlatCamera(10);
        RenderSettings.Ambient = Color.Black;
        (RenderSettings.Fog, RenderSettings.FogMode, RenderSettings.FogColor) = (true, mode, Color.White);
        (RenderSettings.FogStart, RenderSettings.FogEnd, RenderSettings.FogDensity) = (50, 150, 0.01f);
        Show(Mesh.Quad, Plain(Color.White, "Lit/Colour"), size: 10);
        stage.Frame();
        Assert.InRange(stage.Picture()[5, 5].r / 255f, expected - 0.01f, expected + 0.01f);
    }
}
