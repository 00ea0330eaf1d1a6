using System;
using Brimhold.Engine;
using Brimhold.Toolkit.Ui;
using Xunit;

namespace Brimhold.Game.Tests.Ui;

/// <summary>A window that the player turns.</summary>
public sealed class ScreenAdaptTests : IDisposable
{
    private readonly UiStage stage = new(300, 400);
    private readonly ScreenAdaptRoot root;

    public ScreenAdaptTests()
    {
        new GameObject("Manager").AddComponent<ScreenAdaptManager>();
        stage.Canvas.GameObject.AddComponent<CanvasAdapt>();
        root = UiStage.Add<ScreenAdaptRoot>(stage.Canvas, "root", 0, 0, 100, 100);
        stage.Frame();
    }

    public void Dispose() => stage.Dispose();

    private void Turn(int width, int height)
    {
        stage.Stage.Host.Resize(width, height);
        stage.Frame(2);
    }

    [Fact]
    public void EachElementHasOneLayoutForEachShapeOfTheWindow()
    {
        var panel = UiStage.Add<RectTransformAdapt>(root, "panel", 10, 20, 30, 40);
        var group = UiStage.Add<GridGroup>(root, "group", 0, 0, 100, 100).GameObject.AddComponent<GridLayoutGroupAdapt>();
        var rect = (RectTransform)panel.Transform;
        root.AdaptBases.AddRange([panel, stage.Canvas, group]);
        // The first save fills both.
        panel.OnSavePortrait();
        group.OnSavePortrait();
        rect.AnchoredPosition = new Vector2(50, 60);
        rect.Pivot = new Vector2(1, 1);
        group.GetComponent<GridGroup>()!.CellSize = new Vector2(7, 8);
        panel.OnSaveLandscape();
        group.OnSaveLandscape();

        Turn(400, 400);
        Assert.False(ScreenAdaptManager.IsLandscape());
        Turn(500, 400);
        Turn(300, 400);
        Assert.Equal((new Vector2(10, 20), Vector2.Zero, 100), (rect.AnchoredPosition, rect.Pivot, group.GetComponent<GridGroup>()!.CellSize.x));
        Turn(401, 400);
        Assert.Equal((new Vector2(50, 60), Vector2.One, 7), (rect.AnchoredPosition, rect.Pivot, group.GetComponent<GridGroup>()!.CellSize.x));

        // What comes later is brought into the present layout.
        rect.AnchoredPosition = default;
        var late = UiStage.Add<ScreenAdaptRoot>(stage.Canvas, "late", 0, 0, 100, 100);
        late.AdaptBases.Add(panel);
        stage.Frame();
        Assert.Equal(new Vector2(50, 60), rect.AnchoredPosition);
        EngineObject.DestroyNow(late.GameObject);
        Turn(300, 400);
        Assert.Equal(new Vector2(10, 20), rect.AnchoredPosition);
    }

    [Fact]
    public void ListsTurnWithTheWindow()
    {
        var view = UiStage.Add<ScrollView>(root, "view", 0, 0, 1000, 400);
        view.Content = UiStage.Add<RectTransform>(view, "content", 0, 0, 1000, 400);
        var cell = UiStage.Add<Image>(root, "cell", 0, 0, 180, 50).GameObject;
        var grid = view.GameObject.AddComponent<RecyclingGrid>();
        (grid.Template, grid.CellSize, grid.Spacing, grid.Padding) = (cell, new Vector2(180, 50), new Vector2(20, 0), new Padding(10, 10, 0, 0));
        var adapt = view.GameObject.AddComponent<RecyclingGridAdapt>();
        adapt.scroll = view;
        (view.Horizontal, view.Vertical) = (false, true);
        adapt.OnSavePortrait();
        grid.Fix(GridFixing.Rows, 1);
        (view.Horizontal, view.Vertical) = (true, false);
        adapt.OnSaveLandscape();
        root.AdaptBases.Add(adapt);
        grid.Show(100, static _ => { });
        view.Content.AnchoredPosition = new Vector2(-50, 0);

        root.OnPortrait();
        Assert.Equal((GridFixing.Columns, 5, true, 0f), (grid.Fixing, grid.FixedCount, view.Vertical, view.Content.AnchoredPosition.x));
        root.OnLandscape();
        Assert.Equal((GridFixing.Rows, 8, true), (grid.Fixing, grid.FixedCount, view.Horizontal));
        Assert.Equal(13 * 200 + 20 - 20, view.Content.Rect.width);
    }

    [Fact]
    public void AGridCountsItsColumnsInTheNewScaleOfTheCanvas()
    {
        var canvas = stage.Canvas.GetComponent<CanvasAdapt>()!;
        canvas.mComponent = stage.Canvas.GameObject.AddComponent<CanvasScaler>();
        canvas.mComponent.ScaleMode = ScaleMode.ReferenceSize;
        (canvas.PortraitConfig.referenceResolution, canvas.LandscapeConfig.referenceResolution) = (new Vector2(300, 400), new Vector2(1600, 800));
        canvas.OnPortrait();
        var view = UiStage.Add<ScrollView>(root, "view", 0, 0, 100, 100);
        foreach (var rect in new[] { root.GetComponent<RectTransform>()!, view.RectTransform })
            (rect.AnchorMin, rect.AnchorMax, rect.SizeDelta) = (Vector2.Zero, Vector2.One, Vector2.Zero);
        view.Content = UiStage.Add<RectTransform>(view, "content", 0, 0, 100, 100);
        var grid = view.GameObject.AddComponent<RecyclingGrid>();
        (grid.Template, grid.CellSize) = (UiStage.Add<Image>(root, "cell", 0, 0, 100, 50).GameObject, new Vector2(100, 50));
        var adapt = view.GameObject.AddComponent<RecyclingGridAdapt>();
        adapt.scroll = view;
        adapt.OnSavePortrait();
        root.AdaptBases.Add(adapt);
        Turn(800, 400);
        Assert.Equal(16, grid.FixedCount);
        Turn(300, 400);
        Assert.Equal(3, grid.FixedCount);
    }
}
