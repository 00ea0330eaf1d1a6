using System;
using System.Linq;
using Brimhold.Engine;
using Brimhold.Game.WorldMap;
using Xunit;

namespace Brimhold.Game.Tests.WorldMap;

public sealed class ClusterCloudTests : IDisposable
{
    private readonly FogStage stage = new();

    public void Dispose() => stage.Dispose();

    [Fact]
    public void CloudsDissolveInTheOrderOfTheirDistance()
    {
        Shader.FromText("""
            #shader Test/Cluster
            #queue opaque
            #property Cluster_ColorExposureDisslove vector 0 0 0 0 instanced
            #pass UniversalForward
            #cull off
            #vertex
            out float gone;
            void main()
            {
                gone = Cluster_ColorExposureDisslove.y;
                gl_Position = toClip(toWorld(Position));
            }
            #fragment
            in float gone;
            out vec4 result;
            void main() { result = vec4(1.0 - gone, 1.0, 0.0, 1.0); }
            """);
        FogStage.LookDown(0, 0, 32);
        // More than one draw can take. All but the last two stand aside, and these are as good as equally far from the eye.
        const int count = 1500;
        var clouds = new GameObject("Clouds").AddComponent<ClusterCloudEffect>();
        clouds.randCount = count;
        clouds.localOffsets = [.. Enumerable.Range(0, count).Select(i => i < count - 2 ? new Vector3(500 + i, 0, 0) : new Vector3(0, 0, i == count - 1 ? -20 : 20.00001f))];
        clouds.localRotations = [.. Enumerable.Repeat(Quaternion.Identity, count)];
        clouds.localScales = [.. Enumerable.Repeat(Vector3.One, count)];
        (clouds.cloudMesh, clouds.cloudMaterial) = (Mesh.Plane, new Material("Test/Cluster") { Instancing = true });
        stage.Frame(2);
        Assert.Equal((255, 255), Seen());
        clouds.SetDissloveTime(9);
        clouds.SetDissloveParam(0.1f, 0.5f, default, Vector3.Forward, null, false);
        clouds.EnableDisslove(true);
        Assert.Equal([count - 1, count - 2, 0, 1], clouds.DissloveOrder.Take(4));
        clouds.SetDissloveTime(0.5f);
        stage.Frame(2);
        Assert.Equal((0, 51), Seen());
        clouds.EnableDisslove(false);
        stage.Frame(2);
        Assert.Equal((255, 255), Seen());

        // The red of the lower and of the upper cloud.
        (int, int) Seen()
        {
            var picture = stage.Stage.Picture();
            Assert.Equal(255, picture[32, 12].g);
            return (picture[32, 52].r, picture[32, 12].r);
        }
    }

    [Fact]
    public void ACloudFlashesAgainWithItsSecondEffect()
    {
        var clouds = new GameObject("Clouds").AddComponent<ClusterCloudEffect>();
        (clouds.randCount, clouds.effectPrefab, clouds.effectDuration, clouds.effectRandomCnt) = (1, new GameObject("Flash"), 1, new(1, 1));
        clouds.colorExposureCurve = Curve.Linear(startValue: 1, endValue: 0);
        stage.Frame();
        clouds.PlayEffectAtClouds();
        stage.Frame(6, 0.1f);
        Assert.Equal(0.4f, clouds.BrightnessOf(0), 0.01f);
        clouds.PlayEffectAtClouds();
        stage.Frame(1, 0.1f);
        Assert.Equal(0.9f, clouds.BrightnessOf(0), 0.01f);
        stage.Frame(5, 0.1f);
        Assert.Equal(0.4f, clouds.BrightnessOf(0), 0.01f);
    }

    [Fact]
    public void EffectsComeBackToThePool()
    {
        var clouds = new GameObject("Clouds").AddComponent<ClusterCloudEffect>();
        (clouds.effectPrefab, clouds.effectDuration, clouds.effectRandomCnt) = (new GameObject("Flash"), 1, new(3, 3));
        clouds.minDistance = 5000; // room for one only
        stage.Frame();
        Assert.Equal([false, true, true, true, true, true], clouds.localScales!.Select(s => s == Vector3.Zero));
        clouds.PlayEffectAtClouds();
        clouds.PlayEffectAtClouds();
        stage.Frame(5, 0.1f);
        Assert.Equal((6, 0), (clouds.EffectsPlaying, clouds.EffectsAtRest));
        stage.Frame(8, 0.1f);
        Assert.Equal((0, 3), (clouds.EffectsPlaying, clouds.EffectsAtRest));
        clouds.PlayEffectAtClouds();
        Assert.Equal((3, 0), (clouds.EffectsPlaying, clouds.EffectsAtRest));
        EngineObject.Destroy(clouds.GameObject);
        stage.Frame();
        Assert.Equal("Flash", Assert.Single(GameObject.FindAll<Transform>(true), t => t.Name.StartsWith("Flash", StringComparison.Ordinal)).Name);
    }
}
