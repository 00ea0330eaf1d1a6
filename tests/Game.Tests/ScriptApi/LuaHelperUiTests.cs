using System;
using System.Linq;
using Brimhold.Engine;
using Brimhold.Game.ScriptApi;
using Brimhold.Game.Startup;
using Brimhold.Toolkit.Settings;
using Brimhold.Toolkit.Ui;
using Quarn.Modular.UI;
using Xunit;
using Assert = Xunit.Assert;

namespace Brimhold.Game.Tests.ScriptApi;

/// <summary>The interface is an overlay, so that a point of the screen is one of its world. The scene's camera sees 100 pixels a unit.</summary>
public sealed class LuaHelperUiTests : IDisposable
{
    private readonly UiStage stage = new();
    private readonly Camera camera;

    public LuaHelperUiTests()
    {
        stage.Canvas.GameObject.AddComponent<CanvasScaler>(); // constant pixels
        stage.Canvas.GameObject.AddComponent<UIRoot>();
        camera = new GameObject("Camera").AddComponent<Camera>();
        camera.Orthographic = true;
        camera.OrthographicSize = Screen.Height / 200f;
        camera.Transform.Position = new Vector3(0, 0, -10);
        GameConfig.Instance.worldCamera = camera;
        stage.Frame();
    }

    public void Dispose() => stage.Dispose();

    private static string Show(Vector3 v) => FormattableString.Invariant($"{MathF.Round(v.x, 2) + 0f} {MathF.Round(v.y, 2) + 0f} {MathF.Round(v.z, 2) + 0f}");

    [Theory]
    [InlineData(100, 100, true)] // the lower left edges are inside
    [InlineData(149.9f, 119.9f, true)]
    [InlineData(150, 110, false)]
    [InlineData(110, 120, false)]
    [InlineData(99.9f, 110, false)]
    public void APointIsInARectangleOrNot(float x, float y, bool inside)
    {
        var rect = UiStage.Add<RectTransform>(stage.Canvas, "Field", 100, 100, 50, 20);
        Assert.Equal(inside, LuaHelper.IsRectContains(rect, new Vector3(x, y, 0)));
        Assert.Equal(inside, LuaHelper.IsRectContainsByScreenPoint(rect, new Vector3(x, y, 7)));
    }

    [Fact]
    public void ElementsFollowPointsOfTheWorld()
    {
        GameConfig.Instance.uiCamera = camera;
        var layer = UiStage.Add<RectTransform>(new GameObject("World").Transform, "Layer", 0, 0, 100, 100);
        var mark = UiStage.Add<RectTransform>(layer, "Mark", 0, 0, 1, 1);
        var target = new Vector3(1, 1, 0);

        LuaHelper.UIFollowTargetWorldPos(mark, layer, target, 0.5f, 0.25f, 0, -3);
        Assert.Equal("1.5 1.25 0", Show(mark.LocalPosition));
        LuaHelper.UIFollowTargetWorldPos(mark, layer, target, 0.5f, 0.25f, 2, 0);
        Assert.Equal("3 1.25 0", Show(mark.LocalPosition));
    }

    [Fact]
    public void ARayMeetsAPlaneOnlyAheadOfTheCamera()
    {
        var wall = new GameObject("Wall").Transform;
        var point = new Vector3(Screen.Width / 2f + 100, Screen.Height / 2f, 0);

        Assert.Equal("1 0 0", Show(LuaHelper.ScreenPointToRay(wall, point, Toolkit.Render.E_Camera_Def.SceneCamera)));
        wall.Position = new Vector3(0, 0, -20);
        Assert.Equal("0 0 0", Show(LuaHelper.ScreenPointToRay(wall, point, Toolkit.Render.E_Camera_Def.SceneCamera)));
        wall.Forward = Vector3.Up; // the ray runs along it
        Assert.Equal("0 0 0", Show(LuaHelper.ScreenPointToRay(wall, point, Toolkit.Render.E_Camera_Def.SceneCamera)));
    }

    [Fact]
    public void CopiesAndLayersKeepTheirNames()
    {
        var template = UiStage.Add<RectTransform>(stage.Canvas, "Panel", 5, 6, 7, 8).GameObject;
        template.SetActive(false);
        var parent = UiStage.Add<RectTransform>(stage.Canvas, "Parent", 50, 60, 70, 80);

        var copy = LuaHelper.Instantiate(LuaHelper.GetAddUIWrapperComponent(template)!, parent);
        Assert.Equal(("Panel", true, new Vector2(5, 6)), (copy.Name, copy.ActiveSelf, ((RectTransform)copy.Transform).AnchoredPosition));
        Assert.Same(parent, copy.Transform.Parent);
        Assert.False(template.GetComponent<UIWrapper>()!.ComUnlockFlag);

        GameHelper.WorldObjs.Transform.Position = new Vector3(1, 2, 3);
        var layer = LuaHelper.CreateLayerRoot("Troops");
        Assert.Equal("0 0 0", Show(layer.Transform.Position));
        Assert.Same(layer, LuaHelper.CreateLayerRoot("Troops"));
        var inner = LuaHelper.CreateLayerRoot("Flags", GameHelper.WorldObjs);
        Assert.Equal("1 2 3", Show(inner.Transform.Position));
        Assert.NotSame(inner, LuaHelper.CreateLayerRoot("Flags", layer));
    }

    [Fact]
    public void AReversedClipStartsAtItsEnd()
    {
        using var log = new LogLines();
        var player = LuaHelper.AddAnimationComponent(new GameObject("Door"))!;
        player.AddClip(new AnimationClip("Open", 2, false));

        LuaHelper.SetAnimationSpeed(player, "Open", -1);
        Assert.Equal((2f, -1f), (player["Open"]!.Time, player["Open"]!.Speed));
        player["Open"]!.Time = 0.5f;
        LuaHelper.SetAnimationSpeed(player, "Open", -2);
        Assert.Equal((0.5f, -2f), (player["Open"]!.Time, player["Open"]!.Speed));
        LuaHelper.SetAnimationSpeed(player, "Close", 1);
        LuaHelper.SetAnimationSpeed(null, "Open", 1);
    }

    [Fact]
    public void TheBoxAroundAllMeshesIsExact()
    {
        var root = new GameObject("House");
        Assert.Equal(default, LuaHelper.CalculatePreciseBounds(root));
        var wall = new GameObject("Wall", typeof(MeshFilter));
        wall.GetComponent<MeshFilter>()!.Mesh = Mesh.Quad;
        wall.Transform.SetParent(root.Transform);
        wall.Transform.Position = new Vector3(5, 0, 0);
        // A turned square reaches out to its corners, and no farther.
        wall.Transform.EulerAngles = new Vector3(0, 0, 45);
        EngineObject.Copy(wall, root.Transform).Transform.Position = new Vector3(-5, 1, 2);

        var box = LuaHelper.CalculatePreciseBounds(root);
        Assert.Equal(("-5.71 -0.71 0", "5.71 1.71 2"), (Show(box.Min), Show(box.Max)));
    }

    [Fact]
    public void AGradientHasTwoColours()
    {
        var image = UiStage.Add<Image>(stage.Canvas, "Bar", 0, 0, 10, 10);
        var gradient = image.GameObject.AddComponent<UIGradient>();

        LuaHelper.SetUIGradient(gradient, "#FF000080", "no colour");

        Assert.Equal([new Color(1, 0, 0, 128 / 255f), default], gradient.gradient.ColorKeys.ToArray().Select(k => k.color));
        Assert.Equal([128 / 255f, 0], gradient.gradient.AlphaKeys.ToArray().Select(k => k.alpha));
    }
}
