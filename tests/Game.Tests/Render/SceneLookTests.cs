using System;
using System.Linq;
using Brimhold.Engine;
using Brimhold.Toolkit.Render;
using Xunit;

namespace Brimhold.Game.Tests.Render;

/// <summary>What changes the look of everything for a while, and who puts it back.</summary>
public sealed class SceneLookTests : IDisposable
{
    private readonly Stage stage = new();

    public void Dispose()
    {
        CameraMgr.Instance.Destroy();
        RenderPipelineMgr.Instance.Destroy();
        stage.Dispose();
    }

    /// <summary>A new screen opens before the old one has gone.</summary>
    [Theory]
    [InlineData(0, 1, 2)]
    [InlineData(1, 0, 2)]
    [InlineData(2, 0, 1)]
    [InlineData(2, 1, 0)]
    public void ScenesWithinTheInterfacePutBackWhatTheyFoundInWhateverOrderTheyGo(params int[] order)
    {
        PipelineAsset.Current = new PipelineAsset { MsaaSamples = 4, ShadowDistance = 99 };
        var sun = new GameObject("Sun").AddComponent<Light>();
        Camera shared = AddCamera(), own = AddCamera();
        (RenderSettings.Fog, RenderSettings.FogEnd, RenderSettings.Ambient) = (true, 42, Color.Red);
        var before = State();
        UI3DSceneConfig[] scenes = [AddScene(shared, 1), AddScene(own, 2), AddScene(shared, 3)];
        Assert.Equal((3f, 30f, 20f), (RenderSettings.FogEnd, shared.FieldOfView, own.FieldOfView));
        for (var i = 0; i < 3; i++)
        {
            EngineObject.DestroyNow(scenes[order[i]].GameObject);
            scenes[order[i]] = null!;
            if (scenes.LastOrDefault(s => s is not null) is { } latest)
                Assert.Equal(latest.m_fogEndDistance, RenderSettings.FogEnd);
        }
        Assert.Equal(before, State());

        string State() => string.Join(" ", RenderSettings.Fog, RenderSettings.FogEnd, RenderSettings.Ambient, RenderSettings.AmbientMode, sun.enabled,
            PipelineAsset.Current.MsaaSamples, PipelineAsset.Current.ShadowDistance, shared.FieldOfView, own.FieldOfView, shared.Transform.LocalPosition);
    }

    [Fact]
    public void ANewSceneHasItsSunAlthoughTheOldOneKeptItOut()
    {
        PipelineAsset.Current = new PipelineAsset();
        var sun = new GameObject("Sun").AddComponent<Light>();
        var camera = AddCamera();
        var dark = AddScene(camera, 1);
        Assert.False(sun.enabled);
        var bright = AddScene(camera, 2, sunny: true);
        EngineObject.DestroyNow(dark.GameObject);
        Assert.True(sun.enabled);
        var last = AddScene(camera, 3);
        EngineObject.DestroyNow(last.GameObject);
        Assert.True(sun.enabled);
        EngineObject.DestroyNow(bright.GameObject);
        Assert.True(sun.enabled);
    }

    /// <summary>The player leaves a place whose screen shows a model: the cameras already show the next place when the screen goes.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void CamerasThatWereSwitchedMeanwhileKeepTheirDepthTexture(bool anotherSceneFollows)
    {
        PipelineAsset.Current = new PipelineAsset();
        CameraMgr.Instance.SwitchCameraStackIgnoreLimit(E_Camera_Type.TYPE_CAMERA_UI, false);
        var camera = AddCamera();
        var scene = AddScene(camera, 1);
        CameraMgr.Instance.SwitchCameraStackIgnoreLimit(E_Camera_Type.TYPE_CAMERA_MAIN, false);
        var next = anotherSceneFollows ? AddScene(camera, 2) : null;
        EngineObject.DestroyNow(scene.GameObject);
        if (next is not null)
            EngineObject.DestroyNow(next.GameObject);
        Assert.True(PipelineAsset.Current.DepthTexture);
    }

    [Fact]
    public void AWindowThatIsShownAgainBlursTheNewScene()
    {
        var window = new GameObject("Window").AddComponent<RadialBlurUIAnimation>();
        (window.VolumeObjName, window.BlurRadius) = ("Replay", 0.5f);
        foreach (var _ in new[] { "first", "second" })
        {
            var replay = new GameObject("Replay").AddComponent<VolumeAnimation>();
            window.enabled = true;
            stage.Frame(2);
            Assert.Equal(0.5f, replay.BlurRadius);
            window.enabled = false;
            Assert.Equal(0, replay.BlurRadius);
            EngineObject.DestroyNow(replay.GameObject);
        }
    }

    [Fact]
    public void LayersFollowTheTiltOfTheDeviceOnceTheyAreAtRest()
    {
        var scene = new GameObject("Scene");
        scene.SetActive(false);
        var gyro = scene.AddComponent<UI3DSceneGygo>();
        Transform near = new GameObject("Near").Transform, far = new GameObject("Far").Transform;
        near.LocalPosition = new Vector3(5, 1, 2);
        (gyro.m_frontTf, gyro.m_bgTf) = ([near], [far]);
        scene.SetActive(true);
        InputQueue.Accelerated(0.5f * 9.81f, 0, 0);
        stage.Frame(40);
        var tilt = Input.Acceleration.x;
        Assert.NotEqual(0, tilt);
        Assert.Equal((5 + tilt * 1.5f, 1f, tilt * 0.3f), (near.LocalPosition.x, near.LocalPosition.y, far.LocalPosition.x));
        gyro.bIsAnimationComplete = false;
        InputQueue.Accelerated(0, 0, 0);
        stage.Frame(40);
        Assert.Equal(5 + tilt * 1.5f, near.LocalPosition.x);
        Input.SensesMotion = false;
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void CutscenesLeaveTheGlobalVolumeAsItWas(bool wasOn)
    {
        var global = new GameObject("Global Volume").AddComponent<Volume>();
        global.enabled = wasOn;
        VolumeAnimation one = Animate(), other = Animate();
        Assert.False(global.enabled);
        one.enabled = false;
        Assert.Equal(wasOn, global.enabled);
        other.enabled = false;
        Assert.Equal(wasOn, global.enabled);

        (one.isUpdate, one.mode, one.focusDistance, one.intensity, one.tintEnable) = (true, DepthOfField.Gaussian, 3, 2, false);
        one.enabled = true;
        stage.Frame();
        var profile = one.volume!.Profile!;
        Assert.Equal((DepthOfField.Gaussian, 10f), (profile.Find<DepthOfField>()!.mode.value, profile.Find<DepthOfField>()!.focusDistance.value));
        Assert.Equal((2f, true, false), (profile.Find<Bloom>()!.intensity.value, profile.Find<Bloom>()!.intensity.overrideState, profile.Find<Bloom>()!.tint.overrideState));
        one.mode = DepthOfField.Bokeh;
        stage.Frame();
        Assert.Equal(3f, profile.Find<DepthOfField>()!.focusDistance.value);

        static VolumeAnimation Animate()
        {
            var volume = new GameObject("Volume").AddComponent<Volume>();
            volume.Profile = new VolumeProfile();
            volume.Profile.Add<DepthOfField>();
            volume.Profile.Add<Bloom>();
            return volume.GameObject.AddComponent<VolumeAnimation>();
        }
    }

    private static Camera AddCamera()
    {
        var camera = new GameObject("Camera").AddComponent<Camera>();
        camera.Transform.LocalPosition = new Vector3(1, 2, 3);
        return camera;
    }

    private static UI3DSceneConfig AddScene(Camera camera, int number, bool sunny = false)
    {
        var scene = new GameObject("Scene");
        scene.SetActive(false);
        var look = scene.AddComponent<UI3DSceneConfig>();
        (look._ui3DCamera, look.m_AmbientMode, look.m_fogEndDistance, look.m_FieldOfView) = (camera, AmbientMode.Flat, number, number * 10);
        look.m_AmbientLightEnable = sunny;
        scene.SetActive(true);
        return look;
    }
}
