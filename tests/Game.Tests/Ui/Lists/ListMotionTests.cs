/*
 * Flicks six kinds of lists with a simulated finger and compares, frame by frame, where their rows
 * are on the screen. Show builds the list that a name stands for, and its callbacks note in rows
 * which row each cell has been given. Places turns that into the upper edges of the rows in view,
 * using Edges and the shared corners array. The canvas must be tied to the camera before Show, so
 * that the lists are laid out as they will be measured.
 */
using System;
using System.Collections.Generic;
using Brimhold.Engine;
using Brimhold.Toolkit.Ui;
using OpenScripts.GameApp.LODMap.Tools.InfiniteScrollView;
using Xunit;

namespace Brimhold.Game.Tests.Ui;

/// <summary>All kinds of lists, on a canvas that hangs before a camera as the game's does.</summary>
public sealed class ListMotionTests : IDisposable
{
    private readonly ListStage stage = new(300, 400, 300, 70);
    private readonly Camera camera = new GameObject("Camera").AddComponent<Camera>();
    private readonly Vector3[] corners = new Vector3[4];

    /// <summary>What each cell shows.</summary>
    private readonly Dictionary<RectTransform, int> rows = [];

    public void Dispose() => stage.Dispose();

    /// <summary>
    /// Repeats 40, 70, 100, 55 and 85. The average of 70 is the height of the equal rows, so all
    /// kinds of lists are about equally long.
    /// </summary>
    private static float LengthOf(int row) => 40 + row * 7 % 5 * 15;

    private void Fill(GameObject cell, int row) => rows[(RectTransform)cell.Transform] = row;

    private void FillAndSize(GameObject cell, int row)
    {
        Fill(cell, row);
        ((RectTransform)cell.Transform).SetSize(RectAxis.Vertical, LengthOf(row));
    }

    private void Show(string kind)
    {
        switch (kind)
        {
            case "equal":
                var equal = stage.View.GameObject.AddComponent<UIWarpContent>();
                (equal.arrangement, equal.scrollRect, equal.content, equal.goItemPrefab) = (UIWarpContent.Arrangement.Vertical, stage.View, stage.Content, stage.Row);
                (equal.cellWidth, equal.cellHeight) = (300, 70);
                // The callbacks are bound before Init, since Init already fills cells and would
                // otherwise leave rows empty.
                equal.BindOnRefresh((cell, row, _) => Fill(cell, row));
                equal.Init(1000, null);
                break;
            case "told":
                var told = stage.View.GameObject.AddComponent<UIWarpList>();
                (told.Scroller, told.cellViewPrefab) = (stage.View.GameObject.AddComponent<RecyclingList>(), stage.Row);
                told.BindOnGetCount(static () => 1000);
                // This list is told the lengths beforehand, so filling a cell doesn't have to set
                // its size.
                told.BindOnGetViewSize(LengthOf);
                told.BindOnRefresh((cell, row, _) => Fill(cell, row));
                told.Init(0, null);
                break;
            case "measured" or "upwards":
                var measured = stage.View.GameObject.AddComponent<IrregularList>();
                (measured.rectEdge, measured.cellPrefab) = (kind == "upwards" ? RectEdge.Bottom : RectEdge.Top, stage.Row);
                // Here a length is known only after the callback has sized the cell.
                measured.Init(null, (cell, row, _) => FillAndSize(cell, row));
                measured.ShowList(1000, true, false);
                break;
            default:
                var grid = kind == "grid" ? stage.Content.GameObject.AddComponent<InfiniteScrollView2>() : stage.Content.GameObject.AddComponent<InfiniteScrollView_Variable>();
                (grid.constraint, grid.cellSize) = (InfiniteScrollView2.InfiniteScrollViewConstraint.FixedColumnCount, new Vector2(300, 70));
                grid.OnItemShow += kind == "grid" ? Fill : (cell, row) =>
                {
                    // The cell is sized first and the list told afterwards; SetItemSize is what
                    // moves the rows behind it.
                    FillAndSize(cell, row);
                    ((InfiniteScrollView_Variable)grid).SetItemSize(row, new Vector2(300, LengthOf(row)));
                };
                grid.Init(1000, stage.Row, false, false);
                break;
        }
    }

    /// <summary>Where the upper edges of the rows in view are, in pixels.</summary>
    private Dictionary<int, float> Places()
    {
        var (places, view) = (new Dictionary<int, float>(), Edges(stage.View.Viewport));
        foreach (var (cell, row) in rows)
        {
            // Edges must run for the cell just before the next line, which reads the corners it
            // leaves behind. Those are world units, and a cell parked far to the left is left out
            // by them.
            var edges = Edges(cell);
            if (cell.GameObject.ActiveInHierarchy && corners[0].x > -10 && edges.Top > view.Bottom && edges.Bottom < view.Top)
                places[row] = edges.Top;
        }
        return places;
    }

    private (float Bottom, float Top) Edges(RectTransform rect)
    {
        // Overwrites the shared array. Corner 0 is the lower left one and corner 1 the upper left
        // one.
        rect.GetWorldCorners(corners);
        return (camera.WorldToScreen(corners[0]).y, camera.WorldToScreen(corners[1]).y);
    }

    /// <summary>Flicked to and fro, over the first row, too: no row moves unlike the others, or faster than the finger did.</summary>
    [Theory]
    [InlineData("equal")]
    [InlineData("told")]
    [InlineData("measured")]
    [InlineData("upwards")]
    [InlineData("grid")]
    [InlineData("variable")]
    public void RowsMoveTogetherAndNeverJump(string kind)
    {
        (camera.Orthographic, camera.OrthographicSize) = (true, 5);
        (stage.Ui.Canvas.RenderMode, stage.Ui.Canvas.Camera) = (CanvasMode.Camera, camera);
        stage.Ui.Frame(2);
        Show(kind);
        stage.Ui.Frame(2);
        // Places needs a filled list, so the first picture is taken after Show and two frames.
        var (before, furthest) = (Places(), 0);
        // The first five flicks lead into the list, and the five of -50 lead back past the first
        // row.
        foreach (var way in new[] { 20, 50, 50, -30, 50, -50, -50, -50, -50, -50 })
        {
            // A list that starts at the bottom is led on by a finger that moves down.
            var step = new Vector2(0, kind == "upwards" ? -way : way);
            for (var frame = 0; frame < 50; frame++)
            {
                // The finger moves in frames 1 to 6 and is lifted in frame 7 where it stands; in
                // the other 42 frames the list glides by itself.
                var at = new Vector2(200, 250) + step * Math.Min(frame, 6);
                InputQueue.PointerMoved(at.x, at.y);
                if (frame == 0)
                    InputQueue.ButtonDown(0, at.x, at.y);
                else if (frame == 7)
                    InputQueue.ButtonUp(0, at.x, at.y);
                stage.Ui.Frame();
                var now = Places();
                float? moved = null;
                foreach (var (row, place) in now)
                {
                    furthest = Math.Max(furthest, row);
                    // A row that has just come into view has no earlier place to compare with.
                    if (!before.TryGetValue(row, out var last))
                        continue;
                    // The first row seen in both frames sets the measure, and the others may
                    // differ from it by 0.2 pixels.
                    moved ??= place - last;
                    Assert.Equal(moved.Value, place - last, 0.2f);
                }
                // If no row was in view in both frames, moved is still null and this throws, so a
                // jump by a whole view fails as well. For a step of 50 the limit is 50.6, also
                // while the list glides.
                Assert.InRange(Math.Abs(moved!.Value), 0, Math.Abs(way) + 0.6f);
                before = now;
            }
        }
        // Keeps the test from passing on a list that hardly moved, or on one that ran off towards
        // row 1000.
        Assert.InRange(furthest, 40, 200);
    }
}
