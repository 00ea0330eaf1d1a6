/*
 * Scrolls each kind of list far down, gives it another number of rows and checks that rows are in
 * view in the very next frame. Make builds the list with 1000 rows and returns an action that sets
 * a new count in the way this kind of list offers. The test calls that action for several counts
 * in a row on the same list, so each one starts from what the last has left.
 */
using System;
using System.Linq;
using Brimhold.Engine;
using Brimhold.Toolkit.Ui;
using OpenScripts.GameApp.LODMap.Tools.InfiniteScrollView;
using Xunit;

namespace Brimhold.Game.Tests.Ui;

/// <summary>A list that stands at its end and is given fewer rows, as when a player searches in it.</summary>
public sealed class ShorterListTests : IDisposable
{
    private readonly ListStage stage = new(300, 400, 300, 70);

    public void Dispose() => stage.Dispose();

    private Action<int> Make(string kind)
    {
        switch (kind)
        {
            case "equal" or "equal, from the start":
                var equal = stage.View.GameObject.AddComponent<UIWarpContent>();
                (equal.arrangement, equal.scrollRect, equal.content, equal.goItemPrefab) = (UIWarpContent.Arrangement.Vertical, stage.View, stage.Content, stage.Row);
                (equal.cellWidth, equal.cellHeight) = (300, 70);
                equal.Init(1000, null);
                // One list is tested in two ways: Refresh on the running list, or a second Init.
                return count =>
                {
                    if (kind == "equal")
                        equal.Refresh(count, null);
                    else
                        equal.Init(count, null);
                };
            case "recycling":
                var list = stage.View.GameObject.AddComponent<RecyclingList>();
                list.Template = stage.Row;
                var rows = 1000;
                // The list asks for the count through this function, so the captured variable must
                // change before Reload is called.
                list.CountOf = () => rows;
                list.Reload();
                return count =>
                {
                    rows = count;
                    list.Reload(true);
                };
            case "measured":
                var measured = stage.View.GameObject.AddComponent<IrregularList>();
                (measured.rectEdge, measured.cellPrefab) = (RectEdge.Top, stage.Row);
                measured.Init(null, static (cell, _, _) => ((RectTransform)cell.Transform).SetSize(RectAxis.Vertical, 70));
                measured.ShowList(1000, true, false);
                return count => measured.ShowList(count, false, false);
            default:
                var grid = kind == "grid" ? stage.Content.GameObject.AddComponent<InfiniteScrollView2>() : stage.Content.GameObject.AddComponent<InfiniteScrollView_Variable>();
                (grid.constraint, grid.cellSize) = (InfiniteScrollView2.InfiniteScrollViewConstraint.FixedColumnCount, new Vector2(300, 70));
                grid.Init(1000, stage.Row, false, false);
                return count => grid.Init(count, stage.Row, true, false);
        }
    }

    [Theory]
    [InlineData("equal")]
    [InlineData("equal, from the start")]
    [InlineData("recycling")]
    [InlineData("measured")]
    [InlineData("grid")]
    [InlineData("variable")]
    public void ItsRowsAreSeenAtOnce(string kind)
    {
        var fill = Make(kind);
        // Twenty rows are 1400 units long, three are shorter than the view, none empties it, and
        // 1000 fill it anew.
        foreach (var count in new[] { 20, 3, 0, 1000 })
        {
            // Beyond the end for the short counts: 20 rows of 70 in a view of 400 can be scrolled
            // by 1000.
            stage.Scrolled = 3000;
            fill(count);
            stage.Ui.Frame();
            // The first point that is probed lies at 5, so this asks for a row at the very top of
            // the view; a hole further down is let pass at this moment.
            if (count > 0)
                Assert.NotEqual(5, stage.FindHole());
            // Active rows far to the left are parked and don't count. For a count of 0 none may be
            // left.
            var seen = stage.Content.Count(row => row.GameObject.ActiveSelf && ((RectTransform)row).AnchoredPosition.x > -1000);
            Assert.InRange(seen, 0, count);
            // A little may have to glide back.
            stage.Ui.Frame(90);
            // The count stands on both sides so that a failure names it. Three rows are probed
            // over 210 units, and for 0 nothing is probed, which gives -1.
            Assert.Equal((count, -1), (count, stage.FindHole(Math.Min(400, count * 70))));
        }
    }
}
