/*
 * Tests IrregularList, which learns the length of a row by filling a cell and measuring it. Make
 * puts the list on a ListStage and calls Init with a callback that notes the row in filled and
 * gives the cell the length that lengthOf returns; ShowList then sets the number of rows and fills
 * the first cells. Tests move the content with Scroll, ScrollToIndex or a drag, and then check
 * places and ask FindHole for gaps. The stage has to exist before a list is made on it, and is
 * replaced only after it has been disposed.
 */
using System;
using System.Collections.Generic;
using System.Linq;
using Brimhold.Engine;
using Brimhold.Toolkit.Ui;
using Xunit;

namespace Brimhold.Game.Tests.Ui;

/// <summary>A view of 300 x 400 with rows of 40 to 100 units, and a template of 50.</summary>
public sealed class IrregularListTests : IDisposable
{
    private readonly List<int> filled = [];
    private ListStage stage = null!;
    /// <summary>
    /// The lengths repeat after five rows: 40, 70, 100, 55 and 85, which is 70 on average. The
    /// callback reads this field at each fill, so a test may change it after Make.
    /// </summary>
    private Func<int, float> lengthOf = row => 40 + row * 7 % 5 * 15;

    public void Dispose() => stage.Dispose();

    /// <summary>
    /// For the left and right edges the rows run sideways, so the template is as high as the view
    /// and the callback sets its width.
    /// </summary>
    private IrregularList Make(RectEdge edge = RectEdge.Top)
    {
        var horizontal = edge is RectEdge.Left or RectEdge.Right;
        stage = new ListStage(300, 400, 50, horizontal ? 400 : 50, horizontal);
        var list = stage.View.GameObject.AddComponent<IrregularList>();
        (list.rectEdge, list.cellPrefab) = (edge, stage.Row);
        list.Init(null, (cell, row, _) =>
        {
            filled.Add(row);
            var rect = (RectTransform)cell.Transform;
            rect.SetSize(horizontal ? RectAxis.Horizontal : RectAxis.Vertical, lengthOf(row));
        });
        return list;
    }

    /// <summary>
    /// Fails for a row that has no cell at the moment, since GetItemByIndex then returns null.
    /// </summary>
    private static Vector2 PlaceOf(IrregularList list, int row) => ((RectTransform)list.GetItemByIndex(row)!).AnchoredPosition;

    /// <summary>Moves the content as the player would, towards the end or back.</summary>
    private void Scroll(IrregularList list, float way)
    {
        // A list that starts at the top moves its content up to get on, and one that starts at the
        // right moves it to the right, both positive; the other two go the negative way.
        var sign = list.rectEdge is RectEdge.Top or RectEdge.Right ? 1 : -1;
        stage.Content.AnchoredPosition += list.IsVertical ? new Vector2(0, way * sign) : new Vector2(way * sign, 0);
        stage.Ui.Frame();
    }

    [Fact]
    public void RowsStandOneAfterTheOtherWhateverTheirSize()
    {
        var list = Make();
        list.spacing = 5;
        list.m_Padding = new Padding(0, 0, 10, 0);
        // There are lengths for three rows and no more, so asking for a fourth would throw.
        lengthOf = row => new[] { 100, 50, 380 }[row];
        list.ShowList(3, true, false);
        // The padding gives 10, then 10 + 100 + 5 = 115, and 115 + 50 + 5 = 170.
        Assert.Equal((-10, -115, -170), (PlaceOf(list, 0).y, PlaceOf(list, 1).y, PlaceOf(list, 2).y));
        Assert.Equal(380 + 170 + 10, stage.Content.Rect.height);
        Assert.Equal(1, list.GetIndexByItem(list.GetItemByIndex(1)!.GameObject));
        Assert.Equal(-1, list.GetIndexByItem(stage.Row));

        // One has grown where it stands.
        ((RectTransform)list.GetItemByIndex(1)!).SetSize(RectAxis.Vertical, 90);
        // The third argument measures the cells again and keeps the three rows, whatever the count
        // of 0 says. Row 2 moves by the 40 units that row 1 has grown; a new fill would have set
        // row 1 back to 50.
        list.ShowList(0, false, true);
        Assert.Equal((-10, -115, -210), (PlaceOf(list, 0).y, PlaceOf(list, 1).y, PlaceOf(list, 2).y));
        // With the second argument true the count does hold: no cell is left, and the content is
        // as long as the view.
        list.ShowList(0, true, false);
        Assert.Equal((null, 400), (list.GetItemByIndex(0), stage.Content.Rect.height));
    }

    [Theory]
    [InlineData(RectEdge.Top)]
    [InlineData(RectEdge.Bottom)]
    [InlineData(RectEdge.Left)]
    [InlineData(RectEdge.Right)]
    public void NoRowIsEmptyHoweverTheListIsScrolled(RectEdge edge)
    {
        var list = Make(edge);
        list.ShowList(10_000, true, false);
        // Twenty rows are filled at once, each a single time and in order, though about six would
        // cover the 400 units.
        Assert.Equal(Enumerable.Range(0, 20), filled);
        // The steps add up to 160 + 3700 + 2500 - 160 - 3700 = 2500 units, so the list isn't back
        // at its start afterwards.
        foreach (var (way, times) in new[] { (0.8f, 200), (37, 100), (500, 5), (-0.8f, 200), (-37, 100) })
        {
            for (var i = 0; i < times; i++)
            {
                Scroll(list, way);
                Assert.Equal(-1, stage.FindHole());
            }
        }
        var cells = stage.Content.ChildCount;
        // Cells are used again: thousands of units of scrolling add two at most.
        Assert.InRange(cells, 20, 22);
        stage.EnlargeWindow();
        Assert.Equal(-1, stage.FindHole());

        // Back at the start, the first row is exactly where it was, although the rows above have got other sizes meanwhile.
        lengthOf = row => 45 + row % 3;
        Scroll(list, -100_000);
        // The step goes far beyond the start, and these frames give the list the time to come
        // back.
        stage.Ui.Frame(120);
        Assert.Equal(-1, stage.FindHole());
        // Row 0 is now 45 long, which shows in its position where the list starts at the bottom or
        // the right. Multiplying by Up or Right drops the other axis from the comparison.
        Assert.Equal(edge switch
        {
            RectEdge.Top => new Vector2(0, 0),
            RectEdge.Left => new Vector2(0, 0),
            RectEdge.Bottom => new Vector2(0, 45),
            _ => new Vector2(-45, 0),
        } * (list.IsVertical ? Vector2.Up : Vector2.Right), PlaceOf(list, 0) * (list.IsVertical ? Vector2.Up : Vector2.Right));
    }

    /// <summary>Rows like texts: the narrower, the longer.</summary>
    [Fact]
    public void RowsCloseUpWhenTheListGetsAnotherWidth()
    {
        // Built without Make, because here the layout and not the callback decides how high a row
        // is. The anchors stretch the row over the width of the content.
        stage = new ListStage(300, 400, 300, 50);
        (stage.Row.Transform as RectTransform)!.AnchorMax = new Vector2(1, 0);
        (stage.Row.Transform as RectTransform)!.SizeDelta = new Vector2(0, 50);
        stage.Row.AddComponent<Flowing>();
        stage.Row.AddComponent<SizeFitter>().VerticalFit = FitMode.PreferredSize;
        var list = stage.View.GameObject.AddComponent<IrregularList>();
        list.cellPrefab = stage.Row;
        list.Init(null, (_, _, _) => { });
        list.ShowList(100, true, false);
        stage.Ui.Frame(2);
        Assert.Equal(-100, PlaceOf(list, 1).y);
        // A width of 150 makes rows 200 high, and 600 makes them 50. The last width is set while
        // the view is inactive, so the list has to catch up once it is shown again.
        foreach (var (width, isShown) in new[] { (150, true), (600, true), (300, false) })
        {
            stage.View.GameObject.SetActive(isShown);
            stage.View.RectTransform.SizeDelta = stage.View.Viewport.SizeDelta = new Vector2(width, 400);
            stage.Ui.Frame(2);
            stage.View.GameObject.SetActive(true);
            stage.Ui.Frame(2);
            Assert.Equal((-30000f / width, -60000f / width), (PlaceOf(list, 1).y, PlaceOf(list, 2).y));
            Assert.Equal(-1, stage.FindHole());
        }
    }

    private sealed class Flowing : Behaviour, ILayoutElement
    {
        public float MinWidth => 0;
        public float PreferredWidth => 0;
        public float FlexibleWidth => 0;
        public float MinHeight => 0;
        public float PreferredHeight { get; private set; }
        public float FlexibleHeight => 0;
        public int LayoutPriority => 1;

        public void CalculateHorizontal()
        {
        }

        /// <summary>
        /// Worked out in the vertical pass alone, so the value is that of the old width until the
        /// layout has run again.
        /// </summary>
        public void CalculateVertical() => PreferredHeight = 30000 / ((RectTransform)Transform).Rect.width;
    }

    [Fact]
    public void TheGuideGoesToAnyRow()
    {
        var list = Make();
        list.ShowList(10_000, true, false);
        // Short and long ways in both directions, with the last and the first row among them.
        foreach (var row in new[] { 30, 5, 9000, 8990, 9999, 1, 0 })
        {
            list.ScrollToIndex(row, 0);
            stage.Ui.Frame(180);
            // How far the row's upper edge lies below that of the view: a row at -500 with the
            // content at 450 gives 50. From 0 to 400 less its own length, the row is wholly in
            // view.
            var place = -PlaceOf(list, row).y - stage.Content.AnchoredPosition.y;
            Assert.InRange(place, 0, 400 - lengthOf(row) + 0.01f);
            Assert.Equal(-1, stage.FindHole());
        }
        var back = 0;
        list.OnBringToFirst = () => back++;
        list.SetAnchorBottom();
        stage.Ui.Frame();
        // Row 9999 is 85 long, so it starts at 315 when it ends with the view.
        Assert.Equal(400 - lengthOf(9999), -PlaceOf(list, 9999).y - stage.Content.AnchoredPosition.y, 0.1f);
        Assert.False(list.IsFirstShow);
        list.ResetPostion();
        stage.Ui.Frame();
        Assert.Equal((true, 1), (list.IsFirstShow, back));
    }

    /// <summary>A drag follows the finger, also where the list's end isn't known yet.</summary>
    [Fact]
    public void ADragMovesTheListAsFarAsTheFinger()
    {
        var list = Make();
        list.ShowList(1000, true, false);
        stage.Ui.Frame();
        // The finger stays down, so nothing glides. Ten steps of 30 units, less the first, make
        // 270.
        stage.Ui.Drag(new Vector2(100, 100), new Vector2(100, 400), 10, false);
        // The first step only tells that it is a drag.
        Assert.Equal(270, stage.Scrolled, 0.01f);
        Assert.Equal(-1, stage.FindHole());
    }

    [Fact]
    public void BadInputIsLoggedOnceAndTheListStaysUsable()
    {
        var list = Make();
        using var log = new LogLines();
        list.ShowList(-1, true, false);
        Assert.Single(log.Lines);
        // Ten rows without a length give one log line between them, and row 1 stands at 50, the
        // template's length.
        lengthOf = _ => 0;
        list.ShowList(10, true, false);
        Assert.Equal(2, log.Lines.Count);
        Assert.Equal(-50, PlaceOf(list, 1).y);

        stage.Dispose();
        stage = new ListStage(300, 400, 50, 50);
        var bare = stage.View.GameObject.AddComponent<IrregularList>();
        bare.ShowList(10, true, false);
        Assert.Equal(3, log.Lines.Count);
        bare.cellPrefab = stage.Row;
        // What the callback throws ends up in the log and not in the test, and the row keeps its
        // cell.
        bare.Init(null, (_, row, _) => throw new InvalidOperationException($"no data for {row}"));
        bare.ShowList(1, true, false);
        Assert.Contains("no data for 0", log.Lines[3]);
        Assert.NotNull(bare.GetItemByIndex(0));
    }
}
