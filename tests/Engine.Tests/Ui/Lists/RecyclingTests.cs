/*
 * Checks that lists and grids in a scroll view make cell objects for what is in sight, fill them
 * through a callback and use them again while scrolling. The constructor builds the view, its
 * content and an inactive template, and Make puts the list or grid under test on that view.
 * Several tests change it inside FilledBy, which reports the indexes filled by the change and one
 * frame, and then measure cells with PlaceOf. The expected places follow from cell size, spacing
 * and padding within the 200 x 200 view.
 */
using System;
using System.Collections.Generic;
using System.Linq;
using Xunit;

namespace Brimhold.Engine.Tests;

/// <summary>Lists and grids in a view of 200 x 200.</summary>
public sealed class RecyclingTests : IDisposable
{
    private readonly UiStage ui = new();
    /// <summary>
    /// Indexes in the order in which their cells were filled, with repeats kept, so a test can tell
    /// a second fill of the same cell from none.
    /// </summary>
    private readonly List<int> filled = [];
    private readonly ScrollView view;
    private readonly GameObject template;

    /// <summary>
    /// xUnit makes a new instance of the class for each test, so no cells, scroll position or noted
    /// indexes carry over from one test to the next.
    /// </summary>
    public RecyclingTests()
    {
        view = UiStage.Add<Image>(ui.Canvas, "view", 100, 100, 200, 200).GameObject.AddComponent<ScrollView>();
        view.Content = UiStage.Add<RectTransform>(view, "content", 0, 0, 200, 200);
        template = UiStage.Add<Image>(view, "cell", 0, 0, 50, 40).GameObject;
        // Inactive, so that the pattern itself neither shows in the view nor takes part in clicks
        // and key navigation.
        template.SetActive(false);
    }

    public void Dispose() => ui.Dispose();

    private T Make<T>() where T : RecyclingView
    {
        var made = view.GameObject.AddComponent<T>();
        made.Template = template;
        return made;
    }

    private void Note(RecycledCell cell) => filled.Add(cell.Index);

    /// <summary>
    /// Returns a copy, because the next call clears the shared list while the test may still
    /// compare the earlier result. The frame after the change lets a list that reacts to scrolling
    /// catch up before the indexes are read.
    /// </summary>
    private int[] FilledBy(Action change)
    {
        filled.Clear();
        change();
        ui.Frame();
        return filled.ToArray();
    }

    /// <summary>Where the cell stands in the view, from the view's lower left.</summary>
    private Rect PlaceOf(RecyclingView list, int index)
    {
        // Corner 0 is the lower left and corner 2 the upper right. Taking off 100 removes the
        // view's own place on the canvas, and rounding removes float noise, so that whole numbers
        // can be compared exactly. The index must have a cell at that moment, or CellOf gives null
        // and the test fails here.
        var corners = new Vector3[4];
        list.CellOf(index)!.RectTransform.GetWorldCorners(corners);
        return Rect.MinMax(MathF.Round(corners[0].x) - 100, MathF.Round(corners[0].y) - 100, MathF.Round(corners[2].x) - 100, MathF.Round(corners[2].y) - 100);
    }

    /// <summary>
    /// Cells are 40 high with 10 between them, so cell i begins 20 + 50 * i below the top of the
    /// content. Cell 3 begins at 170 and is half in sight, cell 4 begins at 220 and isn't. Cell 0
    /// therefore stands at 200 - 20 - 40 = 140. The last cell has no gap after it, hence the - 10
    /// in the height.
    /// </summary>
    [Fact]
    public void OnlyCellsInViewExistAndAreUsedAgain()
    {
        var list = Make<RecyclingList>();
        list.Spacing = 10;
        list.Padding = new Padding(0, 0, 20, 30);
        Assert.Equal([0, 1, 2, 3], FilledBy(() => list.Show(10_000, Note)));
        Assert.Equal(new Rect(0, 140, 50, 40), PlaceOf(list, 0));
        Assert.Equal(20 + 10_000 * 50 - 10 + 30, view.Content!.Rect.height);

        // The window now reaches from 70 to 270. Cell 0 ended at 60 and is freed, cell 4 begins at
        // 220, and cell 5 begins exactly at 270, which already counts as in sight.
        Assert.Equal([4, 5], FilledBy(() => view.Content!.AnchoredPosition += new Vector2(0, 70)));
        Assert.Null(list.CellOf(0));
        // The one that was free shows 4, and remembers for what it was made.
        Assert.Equal((0, 5), (list.CellOf(4)!.InstanceNumber, list.CellOf(5)!.InstanceNumber));
        // Sorted, since the order of filling after a jump isn't part of what is checked. The lower
        // padding of 30 keeps the last cell 30 above the edge, and the five objects made so far
        // are enough.
        Assert.Equal([9996, 9997, 9998, 9999], FilledBy(() => list.JumpTo(9999)).Order());
        Assert.Equal(new Rect(0, 30, 50, 40), PlaceOf(list, 9999));
        Assert.Equal(5, view.Content!.ChildCount);

        // With 0.5 the cell stands in the middle of the view: (200 - 40) / 2 = 80.
        FilledBy(() => list.JumpTo(500, 0.5f));
        Assert.Equal(new Rect(0, 80, 50, 40), PlaceOf(list, 500));
        var cells = FilledBy(list.Refresh);
        Assert.Equal(Enumerable.Range(cells[0], cells.Length), cells);
        // The cell stays the same one: the player may be pressing it.
        var pressed = list.CellOf(500);
        Assert.Equal(cells, FilledBy(() => list.Reload(keepPlace: true)));
        Assert.Same(pressed, list.CellOf(500));
        // Show starts again from the first cell although the list stood at 500 before, and a count
        // of 0 must leave no cell active.
        Assert.Equal([0, 1], FilledBy(() => list.Show(2, Note)));
        Assert.Empty(FilledBy(() => list.Show(0, Note)));
        Assert.DoesNotContain(view.Content!.GetComponentsInChildren<RecycledCell>(), c => c.IsActiveAndEnabled);
    }

    /// <summary>
    /// Sizes repeat as 30, 60, 90, so cells 0 to 3 begin at 0, 30, 90 and 180, and the fourth is
    /// partly in sight. From the top, cell 0 stands at 200 - 30 = 170 and cell 1 at 200 - 30 - 60 =
    /// 110; from the bottom they stand at 0 and 30. The sideways directions give the same numbers
    /// on the x axis.
    /// </summary>
    [Theory]
    [InlineData(ListArrangement.TopToBottom, 0, 170, 1, 110)]
    [InlineData(ListArrangement.BottomToTop, 0, 0, 1, 30)]
    [InlineData(ListArrangement.LeftToRight, 0, 0, 1, 30)]
    [InlineData(ListArrangement.RightToLeft, 0, 170, 1, 110)]
    public void CellsOfDifferentSizeFollowEachOtherInAnyDirection(ListArrangement arrangement, int a, float placeA, int b, float placeB)
    {
        var list = Make<RecyclingList>();
        list.Arrangement = arrangement;
        list.SizeOf = i => 30 + 30 * (i % 3);       // 30, 60, 90
        Assert.Equal([0, 1, 2, 3], FilledBy(() => list.Show(3000, Note)));
        var axis = arrangement <= ListArrangement.BottomToTop ? 1 : 0;
        Assert.Equal((placeA, placeB), (PlaceOf(list, a).Min[axis], PlaceOf(list, b).Min[axis]));
        Assert.Equal((30, 60), (PlaceOf(list, a).Size[axis], PlaceOf(list, b).Size[axis]));

        // 1502 % 3 is 2, so this cell is 90 long. Without a second argument the jump puts it at
        // the start of the view, which is 200 - 90 = 110 where the start is the top or the right.
        // Cell 1501 ends exactly at that edge and doesn't count as in sight.
        list.JumpTo(1502);
        ui.Frame();
        var first = PlaceOf(list, 1502);
        Assert.Equal(90, first.Size[axis]);
        Assert.Equal(arrangement is ListArrangement.TopToBottom or ListArrangement.RightToLeft ? 110 : 0, first.Min[axis]);
        Assert.Null(list.CellOf(1501));
    }

    /// <summary>
    /// A row takes 60 + 20 = 80, so rows begin at 5, 85 and 165 and nine cells are in sight. Cell 4
    /// is in column 1 of row 1: x = 5 + 70 and y = 200 - 85 - 60. A hundred cells need 34 rows, the
    /// last of which holds cell 99 alone.
    /// </summary>
    [Fact]
    public void AGridFillsItsColumnsOrRowsAndCanChangeThem()
    {
        var grid = Make<RecyclingGrid>();
        grid.Fix(GridFixing.Columns, 3);
        grid.Spacing = new Vector2(10, 20);
        grid.CellSize = new Vector2(60, 60);
        grid.Padding = new Padding(5, 5, 5, 5);
        Assert.Equal(Enumerable.Range(0, 9), FilledBy(() => grid.Show(100, Note)));
        Assert.Equal(new Rect(75, 55, 60, 60), PlaceOf(grid, 4));
        Assert.Equal(10 + 34 * 80 - 20, view.Content!.Rect.height);
        Assert.Equal([99], FilledBy(() => grid.JumpTo(99)).Where(i => i >= 99));
        Assert.Null(grid.CellOf(100));

        // With two rows fixed the cells run down each column first, so cell 2 heads the second
        // column. Columns begin at 5, 75 and 145, which puts three of them, or six cells, in
        // sight. The content also goes back to its start, as its old offset belonged to the other
        // direction.
        Assert.Equal(Enumerable.Range(0, 6), FilledBy(() => grid.Fix(GridFixing.Rows, 2)));
        Assert.Equal((new Rect(75, 135, 60, 60), Vector2.Zero), (PlaceOf(grid, 2), view.Content!.AnchoredPosition));
    }

    /// <summary>Also faster than the view scrolls, and where no further row is half seen. What the wheel has taken out of view is chosen no more.</summary>
    [Fact]
    public void ArrowKeysGoThroughAllRows()
    {
        // Added before the first Show, because cells are copied from the template and need the
        // button to be chosen with keys.
        template.AddComponent<Button>();
        view.GameObject.AddComponent<RectMask>();
        UiStage.Add<Image>(ui.Canvas, "below", 100, 20, 50, 40).GameObject.AddComponent<Button>();
        var list = Make<RecyclingList>();
        list.Spacing = 10;
        list.Show(30, Note);
        ui.Frame();
        for (var i = 0; i < 30; i++)
            Choose(KeyCode.Down, i);
        // After the last row the next press leaves the list for the button under the view, which
        // has no RecycledCell and so gives null.
        Choose(KeyCode.Down, null);
        for (var i = 29; i > 9; i--)
            Choose(KeyCode.Up, i);
        // The pointer has to be over the view for the wheel to reach it. Row 10 was chosen last,
        // and within the 40 frames it goes out of sight, so its cell must not stay selected while
        // it may serve another row.
        InputQueue.PointerMoved(200, 200);
        InputQueue.Wheel(0, 5);
        ui.Frame(40);
        Assert.Null(ui.Events.Selected);

        // Something must be selected after each press, whether it is a cell or not; a lost
        // selection fails the test as well.
        void Choose(KeyCode key, int? row)
        {
            ui.Press(key);
            Assert.Equal(row, ui.Events.Selected!.GetComponent<RecycledCell>()?.Index);
        }
    }

    [Fact]
    public void AFillThatFailsOrReloadsHarmsNothing()
    {
        var list = Make<RecyclingList>();
        using var log = new LogLines();
        // The callback runs inside Show, so there is no frame here. Cell 1 throws, which is logged
        // and doesn't stop cell 2. Cell 2 then calls Show again, and the outer round must give up
        // instead of going on with cell 3.
        list.Show(10, c =>
        {
            Note(c);
            if (c.Index == 1)
                throw new InvalidOperationException("no data");
            if (c.Index == 2 && list.Count == 10)
                list.Show(2, Note);
        });
        Assert.Equal([0, 1, 2, 0, 1], filled);
        // Cells that are free have a negative index, so this counts the ones in use.
        Assert.Equal(2, view.Content!.GetComponentsInChildren<RecycledCell>().Count(c => c.Index >= 0));
        Assert.Single(log.Lines);
        // A reload without a template is reported with one more log line and doesn't throw.
        list.Template = null;
        list.Reload();
        Assert.Equal(2, log.Lines.Count);
    }

    [Fact]
    public void ScrollingTenThousandRowsCostsNoMoreThanAHundredAndAllocatesNothing()
    {
        var list = Make<RecyclingList>();
        // The first Scroll warms up, so that cells and buffers made once aren't counted; the
        // second is measured. The lambdas are static and capture nothing, so the test adds no
        // garbage of its own.
        long Allocated(int count)
        {
            list.SizeOf = static i => 20 + i % 7;
            list.Show(count, static _ => { });
            Scroll();
            return Stage.Allocated(Scroll);
        }
        void Scroll()
        {
            for (var i = 0; i < 200; i++)
            {
                // The offset runs from 1000 to 1000 + 17 * 49 = 1833 and then jumps back. A
                // hundred rows are 2295 high in all, so both counts scroll over the same stretch
                // without meeting the end.
                view.Content!.AnchoredPosition = new Vector2(0, 1000 + 17 * (i % 50));
                ui.Frame();
            }
        }
        Assert.Equal((0, 0), (Allocated(100), Allocated(10_000)));
    }
}
