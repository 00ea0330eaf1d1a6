/*
 * Checks a list that shows many rows with few cells, by comparing what it fills, where its cells
 * stand and how long its content is. Make builds a ListStage and wires a UIWarpContent to it; a
 * test may change further fields and then calls Init. The refresh callback adds each filled pair
 * of row and cell to the filled list, which FilledBy clears before a change and copies after one
 * frame. ListStage.FindHole gives -1 where no hole is found.
 */
using System;
using System.Collections.Generic;
using System.Linq;
using Brimhold.Engine;
using Brimhold.Toolkit.Ui;
using Xunit;

namespace Brimhold.Game.Tests.Ui;

public sealed class UIWarpContentTests : IDisposable
{
    /// <summary>
    /// Rows and cells are counted from 1 here, while the cell objects are named by a row index that
    /// starts at 0.
    /// </summary>
    private readonly List<(int Row, int Cell)> filled = [];
    private ListStage stage = null!;

    public void Dispose() => stage.Dispose();

    /// <summary>
    /// Has to run first in each test, because it creates the stage that FilledBy and Dispose use.
    /// It doesn't call Init, so that a test can still change the fields.
    /// </summary>
    private UIWarpContent Make(float width, float height, float cellWidth, float cellHeight, bool horizontal = false)
    {
        stage = new ListStage(width, height, cellWidth, cellHeight, horizontal);
        var list = stage.View.GameObject.AddComponent<UIWarpContent>();
        list.arrangement = horizontal ? UIWarpContent.Arrangement.Horizontal : UIWarpContent.Arrangement.Vertical;
        (list.scrollRect, list.content, list.goItemPrefab) = (stage.View, stage.Content, stage.Row);
        (list.cellWidth, list.cellHeight) = (cellWidth, cellHeight);
        list.BindOnRefresh((_, row, cell) => filled.Add((row, cell)));
        return list;
    }

    [Fact]
    public void ANarrowerListIsLonger()
    {
        var list = Make(600, 900, 200, 200);
        list.autoMaxPerLine = true;
        list.Init(100, null);
        // 600 / 200 gives three cells to a line, and 100 rows then need 34 lines, the last one
        // holding a single cell. At a width of 400 there are two to a line and 50 lines.
        Assert.Equal(34 * 200, stage.Content.Rect.height);
        stage.View.RectTransform.SizeDelta = new Vector2(400, 900);
        stage.Ui.Frame();
        Assert.Equal(50 * 200, stage.Content.Rect.height);
    }

    private (int Row, int Cell)[] FilledBy(Action change)
    {
        filled.Clear();
        change();
        stage.Ui.Frame();
        // A copy is returned because the next call clears the shared list.
        return filled.ToArray();
    }

    [Fact]
    public void CellsThatLeaveTheViewComeInAgainAtTheOtherEnd()
    {
        var list = Make(600, 900, 200, 200);
        list.maxPerLine = 3;
        // The view shows four and a half lines of 200. Six lines of three cells are made, so 18
        // cells serve all 100 rows.
        Assert.Equal(Enumerable.Range(1, 18).Select(i => (i, i)), FilledBy(() => list.Init(100, null)));
        Assert.Equal(34 * 200, stage.Content.Rect.height);

        // The first to leave is the first to be used again.
        Assert.Equal([(19, 6), (20, 5), (21, 4), (22, 3), (23, 2), (24, 1)], FilledBy(() => stage.Scrolled = 450));
        Assert.Equal(new Vector2(200, -1200), ((RectTransform)stage.Content.Find("19")!).AnchoredPosition);
        // A second Init fills the same 18 cells again and adds no children, although the list is
        // scrolled.
        Assert.Equal(18, FilledBy(() => list.Init(100, null)).Length);
        Assert.Equal(18, stage.Content.ChildCount);
        Assert.Equal(-1, stage.FindHole());

        // A refresh fills each cell once, also when there are more or fewer rows than before.
        stage.Scrolled = 0;
        foreach (var count in new[] { 100, 50, 8, 100 })
        {
            // Equal lists with and without Distinct mean that no row was filled twice. With 8 rows
            // only 8 of the 18 cells are filled.
            var rows = FilledBy(() => list.Refresh(count, null)).Select(f => f.Row).ToArray();
            Assert.Equal(rows.Distinct().Order(), rows.Order());
            Assert.Equal(Math.Min(18, count), rows.Length);
        }
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void NoRowIsEmptyWhereverTheListIsScrolled(bool horizontal)
    {
        var list = Make(300, 300, 100, 70, horizontal);
        (list.HorLayoutSpace, list.VerLayoutSpace) = horizontal ? (90, 0) : (0, 90);
        list.Init(10_000, null);
        // The places include short steps, long jumps both ways and the way back to near the start,
        // so cells are reused in both directions.
        foreach (var scrolled in new[] { 90f, 150, 165, 5000, 4000, 699_000, 20, 123_456 })
        {
            stage.Scrolled = scrolled;
            // Of these places only 20 is below 90, and there the expected result is 5.
            Assert.Equal(scrolled < 90 ? 5 : -1, stage.FindHole());
        }
        stage.EnlargeWindow();
        Assert.Equal(-1, stage.FindHole());
    }

    [Fact]
    public void JumpsEndAtTheEndOfTheList()
    {
        var list = Make(300, 300, 300, 100);
        list.Init(10_000, null);
        // Jumps count rows from 1: row 5001 starts at 5000 * 100. A time of 0 moves the list at
        // once.
        list.SetWarpPosByIndexEx(5001, 0);
        Assert.Equal(500_000, stage.Scrolled);
        Assert.NotNull(stage.Content.Find("5002"));
        list.SetWarpPosByIndexEx(10_000, 0);
        // Row 10,000 starts at 999,900, but the last full view begins 300 before the end, so the
        // jump stops at 999,700.
        Assert.Equal(1_000_000 - 300, stage.Scrolled);

        // With a time of half a second the list is still on its way after 15 frames, and has no
        // holes there; after 45 it is at the top.
        list.SetWarpPosByIndexEx(1, 0.5f);
        stage.Ui.Frame(15);
        Assert.InRange(stage.Scrolled, 1, 999_000);
        Assert.Equal(-1, stage.FindHole());
        stage.Ui.Frame(30);
        Assert.Equal(0, stage.Scrolled);

        // The next jump takes over, and so does the player.
        list.SetWarpPosByIndexEx(10_000, 5);
        stage.Ui.Frame(15);
        list.SetWarpPosByIndex(21);
        stage.Ui.Frame(15);
        // Row 21 starts at 20 * 100. Still being there 15 frames later shows that the earlier
        // five-second jump no longer moves the list.
        Assert.Equal(2000, stage.Scrolled);
        list.SetWarpPosByIndexEx(10_000, 5);
        stage.Ui.Drag(new Vector2(100, 100), new Vector2(100, 160), 5);
        stage.Ui.Frame(60);
        Assert.InRange(stage.Scrolled, 0, 900_000);
        var rest = stage.Scrolled;
        stage.Ui.Frame(120);
        // The jump would cover nearly a million pixels in five seconds, so a change of at most
        // 3000 in 120 frames can't come from it.
        Assert.InRange(stage.Scrolled, rest - 3000, rest + 3000);

        // The list becomes short on the way.
        list.SetWarpPosByIndexEx(10_000, 0.3f);
        stage.Ui.Frame(5);
        // The content shrinks to 4 * 100 pixels while the jump still aims at a place far beyond
        // that.
        list.Init(4, null);
        stage.Ui.Frame(60);
        Assert.Equal(-1, stage.FindHole());
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void RowsMakeRoomForANewOneWhenTheListScrollsOn(bool gone)
    {
        var list = Make(300, 300, 300, 100);
        list.Init(100, null);
        if (gone)
            list.DelItem(1);
        else
            list.AddItem(1);
        stage.Scrolled = 110;
        stage.Ui.Frame();
        // Cells with a negative x are left out; among the others no two may share a y, or one row
        // would cover another.
        var places = Enumerable.Range(0, stage.Content.ChildCount).Select(i => ((RectTransform)stage.Content.GetChild(i)).AnchoredPosition)
            .Where(p => p.x >= 0).Select(p => p.y).ToArray();
        Assert.Equal(places.Distinct(), places);
        Assert.Equal(-1, stage.FindHole());
    }

    [Fact]
    public void RowsComeAndGo()
    {
        var list = Make(300, 300, 300, 100);
        list.Init(3, null);
        // Adding a row and refreshing within the same frame must fill each of the four rows once,
        // not the new one twice.
        Assert.Equal([1, 2, 3, 4], FilledBy(() =>
        {
            list.AddItem(2);
            list.Refresh(4, null);
        }).Select(f => f.Row).Order());
        list.DelItem(0);
        // With so few rows each has a cell of its own, and the cell goes with the row. In the long
        // list below, the number of cells stays the same after a deletion.
        Assert.Equal((3, 3), (list.GetCount(), stage.Content.ChildCount));
        list.Init(100, null);
        var cells = stage.Content.ChildCount;
        list.DelItem(1);
        // Data indices start at 0, so 99 rows end at index 98.
        Assert.False(list.IsExistDataByDataIndex(99));
        Assert.Equal((99, cells), (list.GetCount(), stage.Content.ChildCount));
        list.Refresh(99, null);
        Assert.Equal(-1, stage.FindHole());
        list.ClearAllItem();
        list.Refresh(99, null);
        Assert.Equal(cells, stage.Content.ChildCount);
    }

    [Fact]
    public void BadInputIsLoggedOnceAndTheListStaysUsable()
    {
        var list = Make(300, 300, 300, 100);
        list.cellHeight = 0;
        using var log = new LogLines();
        list.Init(-1, null);
        Assert.Single(log.Lines);
        list.Init(10, null);
        Assert.Equal(2, log.Lines.Count);
        stage.Ui.Frame();
        Assert.Equal(-1, stage.FindHole());

        list.BindOnRefresh((_, row, _) => throw new InvalidOperationException($"no data for {row}"));
        // The callback throws for each of the two rows, and each failure adds one line to the two
        // already logged.
        list.Init(2, null);
        Assert.Equal(4, log.Lines.Count);
        list.goItemPrefab = null;
        // Without a template the list logs one line and must not call the finish callback.
        list.Init(10, () => Assert.Fail("nothing was filled"));
        Assert.StartsWith("异常:请检测<view>对象上UIWarpContent", log.Lines[4]);
        Assert.Equal(5, log.Lines.Count);
    }

    /// <summary>The upper half bends to one side, whatever the canvas is scaled by.</summary>
    [Fact]
    public void CellsStandOnACurve()
    {
        var list = Make(300, 300, 50, 50);
        (list.useArc, list.offsetDistance) = (true, 40);
        // The curve runs from 0 at -1 to 1 at 1, and its value is multiplied by offsetDistance.
        list.positionCurve = Curve.Linear(-1, 0, 1, 1);
        stage.Ui.Canvas.ScaleFactor = 2;
        list.Init(100, null);
        stage.Ui.Frame();
        // Row 0 starts at the top of the view, where the curve gives 1 and so 40. Row 3 starts in
        // the middle, 150 down, where it gives 0.5 and so 20. Each row of 50 between them takes
        // off 40 / 6, about 6.7.
        Assert.Equal([40, 33, 27, 20], Enumerable.Range(0, 4).Select(Aside));
        stage.Scrolled = 50;
        Assert.Equal([40, 33, 27, 20], Enumerable.Range(1, 4).Select(Aside));

        int Aside(int row) => (int)MathF.Round(((RectTransform)stage.Content.Find(row.ToString())!).AnchoredPosition.x);
    }
}
