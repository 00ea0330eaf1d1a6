using System;
using System.Linq;
using Brimhold.Engine;
using Brimhold.Toolkit.Render;
using Brimhold.Toolkit.Settings;
using Xunit;

namespace Brimhold.Game.Tests.Render;

public sealed class CameraTests : IDisposable
{
    private const E_Camera_Type Main = E_Camera_Type.TYPE_CAMERA_MAIN, Ui = E_Camera_Type.TYPE_CAMERA_UI;

    private readonly Stage stage = new();
    private GameObject app = MakeStartScene();

    private static CameraMgr Cameras => CameraMgr.Instance;

    public void Dispose()
    {
        Cameras.Destroy();
        RenderPipelineMgr.Instance.Destroy();
        EngineObject.DestroyNow(app);
        stage.Dispose();
    }

    [Fact]
    public void TheInterfaceDrawsOverTheSceneOrAlone()
    {
        PipelineAsset.Current = new PipelineAsset();
        Cameras.SwitchCameraStack(Main, true);
        Assert.Equal("SceneCamera: UnPostProcessCamera UI3DCamera UICamera", Drawn());
        Cameras.SwitchCameraStack(Main, false);
        Assert.Equal(("SceneCamera: UnPostProcessCamera UICamera", true), (Drawn(), PipelineAsset.Current.DepthTexture));
        Cameras.SwitchCameraStack(Ui, true);
        Assert.Equal(("UI3DCamera: UICamera", true), (Drawn(), PipelineAsset.Current.DepthTexture));
        Cameras.SwitchCameraStack(Ui, false);
        Assert.Equal(("UICamera:", false), (Drawn(), PipelineAsset.Current.DepthTexture));
        Assert.False(Cameras.IsSceneRender());

        Cameras.LockCameraStack(true);
        Cameras.SwitchCameraStack(Main, true);
        Cameras.SetBaseRenderCamera(Main, false);
        Assert.False(Cameras.GetEnableMainCamera()!.enabled);
        Assert.True(Cameras.GetEnableMainCameraIgnoreLimit()!.enabled);
        Cameras.SwitchCameraStackIgnoreLimit(Main, true);
        Assert.Equal("SceneCamera: UnPostProcessCamera UI3DCamera UICamera", Drawn());
    }

    [Fact]
    public void SingleCamerasJoinAndLeave()
    {
        Cameras.InsertOverlayCamera(E_Camera_Def.SceneCamera, E_Camera_Def.UI3DCamera, 0);
        Assert.Equal("SceneCamera: UI3DCamera UnPostProcessCamera", Drawn());
        Cameras.RemoveOverlayCamera(E_Camera_Def.SceneCamera, E_Camera_Def.UI3DCamera);
        var scene = Cameras.GetCameraByType(E_Camera_Def.SceneCamera)!;
        scene.enabled = false;
        Cameras.AddOverlayCamera(E_Camera_Def.SceneCamera, E_Camera_Def.UICamera);
        Assert.False(scene.enabled);
        scene.ClearMode = CameraClear.Sky;
        Cameras.SetCameraBackgroundColor(E_Camera_Def.SceneCamera, Color.Red);
        Assert.NotEqual(Color.Red, scene.Background);
        Assert.Null(Cameras.GetCameraByType((E_Camera_Def)9));
    }

    /// <summary>Whoever asks for a camera between two games doesn't spoil the second one.</summary>
    [Fact]
    public void ANewStartSceneBringsNewCameras()
    {
        Cameras.SwitchCameraStack(Ui, false);
        EngineObject.DestroyNow(app);
        Assert.Null(Cameras.GetCameraByType(E_Camera_Def.UICamera));
        Assert.Null(Cameras.GetEnableMainCamera());
        Cameras.SwitchCameraStack(Main, false);
        app = MakeStartScene();
        Assert.True(Cameras.GetCameraByType(E_Camera_Def.UICamera));
        Cameras.SwitchCameraStack(Main, false);
        Assert.Equal("SceneCamera: UnPostProcessCamera UICamera", Drawn());
    }

    private static GameObject MakeStartScene()
    {
        var app = new GameObject("GameApp");
        var config = app.AddComponent<GameConfig>();
        config.worldCamera = Add("SceneCamera");
        config.uiCamera = Add("UICamera");
        config.ui3DCamera = Add("UI3DCamera");
        config.unPostProcessCamera = Add("UnPostProcessCamera");
        config.unPostProcessCamera.GameObject.Layer = LayerDefine.UnPostProcessLayer;
        config.unPostProcessCamera.Role = CameraRole.Overlay;
        config.worldCamera.Stack.Add(config.unPostProcessCamera);
        return app;

        Camera Add(string name)
        {
            var camera = new GameObject(name).AddComponent<Camera>();
            camera.Transform.SetParent(app.Transform, false);
            return camera;
        }
    }

    /// <summary>The first base camera that is on, and what draws over it.</summary>
    private static string Drawn()
    {
        var drawn = Enumerable.Range(1, 4).Select(i => Cameras.GetCameraByType((E_Camera_Def)i)!).First(c => c is { enabled: true, Role: CameraRole.Base });
        return string.Join(" ", drawn.Stack.Where(c => c is { enabled: true, Role: CameraRole.Overlay }).Select(c => c.Name).Prepend(drawn.Name + ":"));
    }
}
