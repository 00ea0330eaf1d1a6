/*
 * Checks that a fog drawn in the interface stays on its place in the world, and that a fog camera
 * takes over the lens of the scene's camera. Both tests hand the scene's camera over through a
 * GameConfig, run a few frames and then look at the result. The first reads the drawn picture and
 * the material, the second the camera and its texture.
 */
using System.Linq;
using Brimhold.Engine;
using Brimhold.Toolkit.Settings;
using Brimhold.Toolkit.Ui;
using Xunit;
using Assert = Xunit.Assert;

namespace Brimhold.Game.Tests.Ui;

public sealed class LockFogTests
{
    [Fact]
    public void FogOfTheInterfaceLiesOnItsPlaceInTheWorld()
    {
        using var stage = new UiStage(100, 100);
        using var log = new LogLines();
        // Ten pixels for a unit of the world, whose (20, 30) is in the middle.
        var config = new GameObject("Config").AddComponent<GameConfig>();
        var camera = config.worldCamera = MakeCamera("SceneCamera");
        // It sees the canvas as it lies over the screen.
        var eye = config.uiCamera = MakeCamera("UICamera");
        (eye.Orthographic, eye.OrthographicSize, eye.enabled) = (true, 50, false);
        eye.Transform.Position = new Vector3(50, 50, -10);
        (camera.Orthographic, camera.OrthographicSize) = (true, 5);
        // Turned by 90 degrees about x the camera looks straight down, so the world's x runs to
        // the right of the screen and its z runs up.
        camera.Transform.SetPositionAndRotation(new Vector3(20, 50, 30), Quaternion.Euler(90, 0, 0));

        var fog = UiStage.Add<UILockFog>(stage.Canvas, "Fog", 0, 0, 100, 100);
        (fog.Color, fog.Material) = (Color.Red, new Material("UI/Default"));
        // The panel is completed step by step, and each call stops at the next thing that is
        // wrong, which gives one message per call.
        var panel = new GameObject("Panel");
        fog.SetFogPanel(panel.Transform);
        panel.AddComponent<MeshFilter>();
        fog.SetFogPanel(panel.Transform);
        panel.GetComponent<MeshFilter>()!.Mesh = Mesh.Plane;
        fog.SetFogPanel(panel.Transform);
        Assert.Equal(["对象上没有MeshFilter组件", "MeshFilter中没有网格数据", "这不是一个标准的四边形面片，它包含 121 个顶点"], log.Lines);

        // With the camera over (20, 30), x from 21 to 23 lies on pixels 60 to 80, and so does z
        // from 31 to 33.
        fog.SetWorldCorners(new(21, 0, 31), new(23, 0, 31), new(21, 0, 33), new(23, 0, 33));
        stage.Frame(3);
        Assert.Equal("red open", Seen());
        Assert.InRange(((Vector3)fog.Material.GetVector("_WorldCamPos") - new Vector3(20, 0, 30)).Length, 0, 0.01f);
        // The corners stay where they are, so x from 21 to 23 now lies on pixels 20 to 40 and the
        // red moves from 70 to 30.
        camera.Transform.Position = new Vector3(24, 50, 30);
        stage.Frame(3);
        Assert.Equal("open red", Seen());

        // The picture's rows count from the top, so 99 - 70 is the row at height 70.
        string Seen() => string.Join(" ", new[] { 70, 30 }.Select(x => stage.Stage.Picture()[x, 99 - 70] is { r: 255, g: 0 } ? "red" : "open"));
    }

    [Fact]
    public void TheFogsPictureKeepsTheLensOfTheScene()
    {
        using var stage = new Stage(100, 50);
        var scene = MakeCamera("SceneCamera");
        new GameObject("Config").AddComponent<GameConfig>().worldCamera = scene;
        var own = MakeCamera("Fog");
        var fog = own.GameObject.AddComponent<UIFogCamera>();
        // The texture is fetched before the scene's lens is set, so the values can only come over
        // during the frames that follow.
        var picture = fog.GetRenderTexture();
        (scene.FieldOfView, scene.Aspect) = (33, 0.5f);
        stage.Frame(2);
        Assert.Same(picture, own.TargetTexture);
        Assert.Equal((33, 0.5f, 100), (own.FieldOfView, own.Aspect, picture.Width));
        EngineObject.DestroyNow(fog);
        Assert.Null(own.TargetTexture);
    }

    private static Camera MakeCamera(string name) => new GameObject(name).AddComponent<Camera>();
}
