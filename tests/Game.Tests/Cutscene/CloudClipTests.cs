/*
 * Checks the cutscene clips that open the world map's clouds, by reading back the mask texture
 * that shaders get, and the clip that dissolves an actor's own clouds. The cutscene stage runs on
 * the engine of the fog stage, so the fog stage has to be made first and disposed of last.
 */
using System;
using Brimhold.Engine;
using Brimhold.Game.Cutscene;
using Brimhold.Game.Tests.WorldMap;
using Brimhold.Game.WorldMap;
using Xunit;

namespace Brimhold.Game.Tests.Cutscene;

public sealed class CloudClipTests : IDisposable
{
    private readonly FogStage fog = new();
    private readonly CutsceneStage stage;

    public CloudClipTests() => stage = new CutsceneStage(fog.Stage);

    public void Dispose()
    {
        // Just the manager is shut down, since disposing of stage would also dispose of the engine
        // that fog supplied.
        stage.Manager.Shutdown();
        fog.Dispose();
    }

    [Theory]
    [InlineData(EClipEdgeType.None, false)]
    [InlineData(EClipEdgeType.KeepState, true)]
    public void TheCloudsOpenAlongARoadAndWhereSomebodyGoes(EClipEdgeType end, bool stays)
    {
        CutsceneStage.Actor(6, new Vector3(5000, 0, 1000));
        var prop = new BaseClipProp { duration = 1, endEdgeType = end };
        // Binder ids count up from 5, so the second group gets actor 6. Its opening lies 500
        // beside the actor, whose own place stays closed with a radius of 200. The road is half
        // open after 0.5 s, up to about 2000.
        stage.Write("dusk", 5, [new CutsceneCloudPathMaskClip
        {
            baseProp = prop, cloudMaskName = WorldMaskManager.CLOUD_UNLOCK_MASK, blurIteration = 0, roadFade = 0,
            roadPoints = [new RodePath { point = new Vector3(1000, 0, 1000), roadWeight = 400 }, new RodePath { point = new Vector3(3000, 0, 1000), roadWeight = 400 }],
        }], [new CutsceneCloudRegionMaskClip
        {
            baseProp = prop, cloudMaskName = WorldMaskManager.CLOUD_UNLOCK_MASK, blurIteration = 0, fadeRadius = 0, maskRadius = 200, followBindObject = true,
            offsetPosition = new Vector3(0, 0, 500),
        }]);
        stage.Play("dusk");
        stage.Frame(2);
        Assert.Equal((true, false, true, false), (IsOpen(2000, 1000), IsOpen(2500, 1000), IsOpen(5000, 1500), IsOpen(5000, 1000)));
        stage.Frame(4);
        Assert.False(stage.Manager.IsCutscenePlaying(null));
        // The mask is read only if there is data for it.
        Assert.Equal(stays, WorldMaskManager.HasMaskData(WorldMaskManager.CLOUD_UNLOCK_MASK) && IsOpen(2000, 1000));
    }

    [Fact]
    public void AnActorsCloudsDissolveWhileTheirClipLasts()
    {
        var clouds = CutsceneStage.Actor(5).AddComponent<ClusterCloudEffect>();
        stage.Write("dusk", 5, [new CutsceneCloudDissloveClip { baseProp = new BaseClipProp { time = 0.25f, duration = 0.5f } }], [new ProbeClip("rest", 0, 2)]);
        stage.Play("dusk");
        stage.Frame(2);
        Assert.True(clouds.isDisslove());
        stage.Frame(2);
        Assert.False(clouds.isDisslove());
    }

    /// <summary>
    /// A world coordinate divided by 7 and cut to a whole number gives the texel, such as 285 for
    /// 2000.
    /// </summary>
    private static bool IsOpen(float x, float z) => FogStage.Read(Shader.GetGlobalTexture("_CloudUnlockMaskTex"), (int)(x / 7), (int)(z / 7)).r > 128;
}
