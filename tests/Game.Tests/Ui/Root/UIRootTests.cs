using System;
using Brimhold.Engine;
using Brimhold.Toolkit.Ui;
using Quarn.Modular.UI;
using Xunit;
using Assert = Xunit.Assert;

namespace Brimhold.Game.Tests.Ui;

public sealed class UIRootTests
{
    private static string Show(RectTransform rect) =>
        FormattableString.Invariant($"{rect.AnchorMin.x:0.###} {rect.AnchorMin.y:0.###} {rect.AnchorMax.x:0.###} {rect.AnchorMax.y:0.###}");

    [Theory]
    [InlineData(270, 480, true, 0, 270, 1080, 1920)]
    [InlineData(540, 960, true, 0, 540, 1080, 1920)]
    [InlineData(270, 585, true, 0, 270, 1080, 2340)] // more height
    [InlineData(384, 512, true, 48, 336, 1440, 1920)] // a column
    [InlineData(384, 512, false, 0, 384, 1440, 1920)]
    [InlineData(320, 180, true, 109.375f, 210.625f, 3413.33f, 1920)]
    [InlineData(400, 400, true, 87.5f, 312.5f, 1920, 1920)]
    public void EveryWindowShowsTheWholeScreen(int width, int height, bool isFitAuto, float left, float right, float unitsWide, float unitsHigh)
    {
        using var stage = new RootStage(270, 480, isFitAuto);
        stage.Resize(width, height);

        var root = stage.Root;
        var (canvas, pixels) = (root.Canvas.RectTransform.Rect, root.Canvas.ScaleFactor);
        Assert.Equal(new Vector4(left, right, 0, height), root.GetScreenSize());
        Assert.Equal(unitsWide, canvas.width, 0.1f);
        Assert.Equal(unitsHigh, canvas.height, 0.1f);
        Assert.Equal(right - left, root.SafeAreaCenterTf!.Rect.width * pixels, 0.1f);
        Assert.Equal(left > 0, root.SafeAreaLeftTf!.GameObject.ActiveInHierarchy);
        Assert.Equal(left, root.SafeAreaLeftTf.Rect.width * pixels, 0.1f);
        Assert.Equal(left, root.SafeAreaRightTf!.Rect.width * pixels, 0.1f);
    }

    [Fact]
    public void AGridHasAsManyColumnsAsATurnedWindowHasRoomFor()
    {
        using var stage = new RootStage(270, 585, false);
        stage.Root.GameObject.AddComponent<ScreenAdaptManager>();
        stage.Root.GameObject.AddComponent<CanvasAdapt>();
        var view = RootStage.Add("View", stage.Root.Transform).GameObject.AddComponent<ScrollView>();
        view.Content = RootStage.Add("Content", view.Transform);
        var grid = view.GameObject.AddComponent<RecyclingGrid>();
        (grid.Template, grid.CellSize) = (RootStage.Add("Cell", view.Transform).GameObject, new Vector2(300, 300));
        var adapt = view.GameObject.AddComponent<RecyclingGridAdapt>();
        adapt.scroll = view;
        adapt.OnSavePortrait();
        view.GameObject.AddComponent<ScreenAdaptRoot>().AdaptBases.Add(adapt);
        foreach (var (width, height, columns) in new[] { (320, 180, 11), (270, 585, 3), (320, 180, 11) })
        {
            stage.Resize(width, height);
            Assert.Equal(columns, grid.FixedCount);
        }
    }

    [Fact]
    public void PanelsFollowTheScreenAndKeepClearOfNotches()
    {
        using var stage = new RootStage();
        var outer = RootStage.Add("Outer", stage.Root.Transform);
        var inner = RootStage.Add("Inner", outer);
        var panel = outer.GameObject.AddComponent<SafeAreaPanel>();
        inner.GameObject.AddComponent<SafeAreaPanel>();

        panel.FitNotchScreen(0.03f, 0.05f);
        Assert.Equal("0 0.03 1 0.95", Show(outer));
        panel.IsMirror = true;
        panel.FitNotchScreen(0.03f, 0.05f);
        Assert.Equal("0 0.05 1 0.95", Show(outer));
        Assert.Equal("0 0 1 1", Show(inner));

        stage.Resize(384, 512);
        Assert.Equal("0.125 0 0.875 1", Show(outer));
        stage.Resize(270, 480);
        Assert.Equal("0 0 1 1", Show(outer));
    }

    [Fact]
    public void APanelOfAWideStartKeepsToTheColumn()
    {
        using var stage = new RootStage(320, 180);
        var rect = RootStage.Add("Panel", stage.Root.Transform);
        var panel = rect.GameObject.AddComponent<SafeAreaPanel>();
        Assert.Equal("0.342 0 0.658 1", Show(rect));
        panel.FitNotchScreen(0.4f, 0);
        Assert.Equal("0.4 0 0.658 1", Show(rect));
    }

    [Theory]
    [InlineData(100, 100)]
    [InlineData(50, 100)]
    [InlineData(300, 100)]
    public void ABackgroundCoversTheScreenInEveryWindow(int width, int height)
    {
        using var stage = new RootStage();
        var image = RootStage.Add("Background", stage.Root.Transform).GameObject.AddComponent<RawImage>();
        image.Texture = new Texture2D(width, height);
        image.GameObject.AddComponent<BgAutoFit>().IsDynamicRawImage = false;
        stage.Stage.Frame();
        foreach (var (w, h) in new[] { (270, 480), (270, 585), (384, 512), (320, 180), (585, 270) })
        {
            stage.Resize(w, h);
            var (covered, shown) = (stage.Root.SafeAreaCenterTf!.Rect, image.RectTransform.Rect);
            Assert.Equal((float)width / height, shown.width / shown.height, 0.001f);
            Assert.InRange(Math.Min(shown.width / covered.width, shown.height / covered.height), 0.999f, 1.001f);
        }
    }

    [Fact]
    public void ThePlatformsLayerIsMadeOnceAboveEverything()
    {
        using var stage = new RootStage();
        var layer = stage.Root.GetTivUI();
        Assert.Same(layer, stage.Root.GetTivUI());
        Assert.Equal(30000, layer.GetComponent<Canvas>()!.SortingOrder);
    }

    [Fact]
    public void TheStageForModelsIsClearedAtOnce()
    {
        using var stage = new RootStage();
        var models = new GameObject("Models").AddComponent<UI3DRoot>();
        foreach (var name in new[] { "Hero", "Horse" })
            models.AddTo3DScene(new GameObject(name) { Transform = { Position = new Vector3(1, 2, 3) } }.Transform);
        Assert.Equal(Vector3.Zero, models.Get3DScene().GetChild(1).LocalPosition);

        models.Active3DScene("Horse", false);
        models.Del3DScene("Hero");
        stage.Stage.Frame();
        Assert.Equal(("Horse", false), (models.Get3DScene().GetChild(0).Name, models.Get3DScene().GetChild(0).GameObject.ActiveSelf));

        // The next one may come under the same name in the same frame.
        var old = models.Get3DScene().GetChild(0).GameObject;
        models.Del3DScene("Horse");
        models.AddTo3DScene(new GameObject("Horse").Transform);
        models.Active3DScene("Horse", false);
        Assert.Equal((1, false), (models.Get3DScene().ChildCount, models.Get3DScene().GetChild(0).GameObject.ActiveSelf));
        stage.Stage.Frame();
        Assert.True(old.IsDestroyed);
        models.Del3DScene();
        Assert.Equal(0, models.Get3DScene().ChildCount);
    }

    [Fact]
    public void AThrowingListenerLeavesTheScreenUsable()
    {
        using var stage = new RootStage();
        using var log = new LogLines();
        var heard = 0;
        stage.Root.AddScreenSizeChangedCallback(() => throw new InvalidOperationException("broken"));
        stage.Root.AddScreenSizeChangedCallback(() => heard++);
        stage.Resize(320, 180);
        Assert.True(heard > 0);
        Assert.Equal(0.316f, stage.Root.SafeRect.width, 0.001f);
        Assert.Contains(log.Lines, l => l.Contains("broken"));
    }
}
