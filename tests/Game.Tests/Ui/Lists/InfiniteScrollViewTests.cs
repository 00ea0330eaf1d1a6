/*
 * Tests the lists of the InfiniteScrollView family, which show many items with few objects. Make
 * builds a ListStage and puts a list on its content; the test then sets its options and calls
 * Init, which fills the first items. OnItemShow adds an item's id to shown when it is filled, and
 * ShownBy returns the ids that one change and the frame after it have added. The stage field is
 * null until Make has run, so a test calls that first.
 */
using System;
using System.Collections.Generic;
using System.Linq;
using Brimhold.Engine;
using OpenScripts.GameApp.LODMap.Tools.InfiniteScrollView;
using Xunit;
using Constraint = OpenScripts.GameApp.LODMap.Tools.InfiniteScrollView.InfiniteScrollView2.InfiniteScrollViewConstraint;

namespace Brimhold.Game.Tests.Ui;

/// <summary>A view of 300 x 500 with items of 100 x 100.</summary>
public sealed class InfiniteScrollViewTests : IDisposable
{
    private readonly List<int> shown = [];
    private ListStage stage = null!;

    public void Dispose() => stage.Dispose();

    /// <summary>
    /// The rowWidth changes the template alone, and matters once a test sets cellSize back to zero
    /// before Init.
    /// </summary>
    private T Make<T>(Constraint constraint = Constraint.FixedColumnCount, int count = 1, bool horizontal = false, float rowWidth = 100) where T : InfiniteScrollView2
    {
        stage = new ListStage(300, 500, rowWidth, 100, horizontal);
        var list = stage.Content.GameObject.AddComponent<T>();
        (list.constraint, list.constraintCount) = (constraint, count);
        list.cellSize = new Vector2(100, 100);
        list.OnItemShow += (item, id) => shown.Add(id);
        return list;
    }

    /// <summary>
    /// Clearing first keeps the fills of earlier steps out of the result. A change made through
    /// Scrolled has run a frame of its own already and gets a second one here.
    /// </summary>
    private int[] ShownBy(Action change)
    {
        shown.Clear();
        change();
        stage.Ui.Frame();
        return shown.ToArray();
    }

    private static Vector2 PlaceOf(InfiniteScrollView2 list, int id) => ((RectTransform)list.GetItem(id)!.Transform).AnchoredPosition;

    [Fact]
    public void OnlyWhatComesIntoViewIsFilled()
    {
        var list = Make<InfiniteScrollView2>();
        list.padding = new Padding(0, 0, 10, 0);
        // With 10 units of padding, items 0 to 4 reach into the 500 units of the view and item 5
        // starts at 510, so one item more than is seen gets filled.
        Assert.Equal([0, 1, 2, 3, 4, 5], ShownBy(() => list.Init(100, stage.Row, false, false)));
        Assert.Equal(["Item0", "Item1", "Item2", "Item3", "Item4", "Item5"], stage.Content.Select(item => item.Name));
        // The view now spans 115 to 615. Item 0 ended at 110, so its object is free for item 6,
        // which starts at 610.
        Assert.Equal([6], ShownBy(() => stage.Scrolled = 115));
        Assert.Equal(("Item0", new Vector2(0, -610)), (list.GetItem(6)!.Name, PlaceOf(list, 6)));
        Assert.Null(list.GetItem(0));
        Assert.Equal([0], ShownBy(() => stage.Scrolled = 0));

        // The last full view; an item behind the last one has no object.
        Assert.Equal([95, 96, 97, 98, 99], ShownBy(() => list.SetContentPosByItemId(98)));
        // The content is 10 + 100 * 100 = 10010 units long and the view 500, so the position stops
        // at 9510, short of item 98's own start at 9810.
        Assert.Equal((9510, -1), ((int)stage.Scrolled, stage.FindHole()));
        Assert.Null(list.GetItem(100));
        Assert.Equal(95, ShownBy(() => list.Init(100, stage.Row, 99, false, false))[0]);
        Assert.Equal(9510, stage.Scrolled);
    }

    /// <summary>
    /// A fixed count is kept as it is; otherwise the lanes are what fits across the view: 300 / 130
    /// gives 2 columns, and 500 / 100 gives 5 rows.
    /// </summary>
    [Theory]
    [InlineData(Constraint.FixedColumnCount, 3, false, 100, 3)]
    [InlineData(Constraint.FixedWidth, 1, false, 100, 3)]
    [InlineData(Constraint.FixedWidth, 1, false, 130, 2)]
    [InlineData(Constraint.FixedRowCount, 4, true, 100, 4)]
    [InlineData(Constraint.FixedHeight, 1, true, 100, 5)]
    public void AGridFillsItsViewWithoutHoles(Constraint constraint, int count, bool horizontal, float rowWidth, int lanes)
    {
        var list = Make<InfiniteScrollView2>(constraint, count, horizontal, rowWidth);
        // Without a cell size the list goes by the template, which is how rowWidth gets to count.
        list.cellSize = default;
        list.padding = horizontal ? new Padding(90, 0, 0, 0) : new Padding(0, 0, 90, 0);
        list.Init(10_000, stage.Row, false, false);
        Assert.Equal(lanes, list.constraintCount);
        // The first 90 units are padding and would be reported as a hole, so no position lies
        // before them. The jumps to 40000 and back leave none of the items shown before in view.
        foreach (var scrolled in new[] { 90f, 130, 170, 40_000, 39_000, 95 })
        {
            stage.Scrolled = scrolled;
            Assert.Equal(-1, stage.FindHole());
        }
        stage.EnlargeWindow();
        Assert.Equal(-1, stage.FindHole());
    }

    [Fact]
    public void SelectedItemsAreMarkedWhenTheyComeIntoView()
    {
        var marks = new List<string>();
        var one = Make<InfiniteScrollView3>();
        one.SetSelectedCallback = (item, selected) => marks.Add($"{item.Name} {selected}");
        // Item 7 is chosen before there are objects. Init fills only the start of the list, so the
        // choice has to be remembered until the item comes into view.
        one.SetSelectedItem(7);
        one.Init(100, stage.Row, false, false);
        Assert.DoesNotContain(marks, m => m.EndsWith("True"));
        marks.Clear();
        // The view spans 250 to 750, so the objects of items 0 and 1 are filled again as items 6
        // and 7, and the second one gets the mark.
        stage.Scrolled = 250;
        Assert.Equal(["Item0 False", "Item1 True"], marks);
        marks.Clear();
        // Choosing the chosen item again reports nothing; choosing another reports the old one's
        // object first, then the new one's.
        one.SetSelectedItem(7);
        one.SetSelectedItem(3);
        Assert.Equal(["Item1 False", "Item3 True"], marks);
        // Make overwrites the field, and the test's own Dispose reaches just the stage that stands
        // there last.
        stage.Dispose();

        var many = Make<InfiniteScrollView4>();
        many.SetSelectedCallback = (item, selected) => marks.Add($"{item.Name} {selected}");
        many.Init(100, stage.Row, false, false);
        marks.Clear();
        // Item 50 has no object, so it enters the list of ids without a mark. Setting item 2 twice
        // gives one id and one mark.
        many.SetItemSelectedStatus(50, true);
        many.SetItemSelectedStatus(2, true);
        many.SetItemSelectedStatus(2, true);
        Assert.Equal([50, 2], many.GetSelectedIdList());
        many.ClearSelected();
        Assert.Equal(["Item2 True", "Item2 False"], marks);
        Assert.Equal(-1, many.CheckSelected(50));
    }

    [Fact]
    public void ItemsOfOwnLengthMoveThoseAfterThem()
    {
        var list = Make<InfiniteScrollView_Variable>();
        list.Init(100, stage.Row, false, false);
        list.SetItemSize(3, new Vector2(100, 150));
        // Item 3 starts at 300 and is 150 long, so item 4 starts at 450, and the content is 99 *
        // 100 + 150 = 10050 long.
        Assert.Equal((10_050, new Vector2(0, -300), new Vector2(0, -450)), (stage.Content.Rect.height, PlaceOf(list, 3), PlaceOf(list, 4)));
        // Item 50 starts at 50 * 100 + 50 = 5050; the list goes one unit further, inside the item.
        list.SetContentPosByItemId(50);
        Assert.Equal((5051, 50), ((int)stage.Scrolled, list.GetCurItemId()));

        // Of two columns the longer one counts.
        list.constraintCount = 2;
        list.Init(100, stage.Row, false, false);
        list.SetItemSize(2, new Vector2(100, 150));
        list.SetItemSize(3, new Vector2(100, 120));
        // Items 2 and 3 share the second row. The columns are 49 * 100 + 150 = 5050 and 49 * 100 +
        // 120 = 5020 long, and item 5 starts at 100 + 120 in its own.
        Assert.Equal(5050, stage.Content.Rect.height);
        Assert.Equal(new Vector2(100, -220), PlaceOf(list, 5));
    }

    /// <summary>Rows turn out much shorter than the template when they are filled, and the finger moves slowly.</summary>
    [Theory]
    [InlineData(0.7f)]
    [InlineData(300)]
    public void ShortItemsLeaveNoHole(float step)
    {
        var list = Make<InfiniteScrollView_Variable>();
        // The lengths are 20, 50 and 80, half the template's 100 on average, so about twice as
        // many objects are needed as the template suggests. SetItemSize is called while the list
        // is still filling.
        list.OnItemShow += (item, id) =>
        {
            ((RectTransform)item.Transform).SizeDelta = new Vector2(100, 20 + id % 3 * 30);
            list.SetItemSize(id, new Vector2(100, 20 + id % 3 * 30));
        };
        list.Init(10_000, stage.Row, false, false);
        for (var i = 0; i < 300; i++)
        {
            stage.Scrolled += step;
            Assert.Equal(-1, stage.FindHole());
        }
    }

    [Fact]
    public void ObjectsAppearOneAfterTheOther()
    {
        var list = Make<InfiniteScrollView2>();
        var (ready, started) = (0, new List<string>());
        list._OnInitPlayAnimation = _ => ready++;
        list._OnPlayAnimation = item => started.Add(item.Name);
        list.Init(100, stage.Row, false, false);
        list.PlayeAnimation(0.1f);
        stage.Ui.Frame(1, 0.01f);
        Assert.Equal((6, "Item0"), (ready, string.Join(' ', started)));
        // Six starts 0.1 apart are over after about half a second; these frames last a whole one.
        stage.Ui.Frame(50, 0.02f);
        Assert.Equal("Item0 Item1 Item2 Item3 Item4 Item5", string.Join(' ', started));
    }

    [Fact]
    public void BadInputIsLoggedOnceAndTheGridStaysUsable()
    {
        var list = Make<InfiniteScrollView2>(Constraint.Flexible);
        using var log = new LogLines();
        list.Init(10, null, false, false);
        list.Init(-5, stage.Row, false, false);
        Assert.Equal(2, log.Lines.Count);
        // A height of zero alone costs one log line, and the ten items still cover the view.
        list.cellSize = new Vector2(100, 0);
        list.Init(10, stage.Row, false, false);
        Assert.Equal(3, log.Lines.Count);
        Assert.Equal(-1, stage.FindHole());
        // On this list, which has been through Init before, a size of zero both ways is thrown and
        // not logged.
        list.cellSize = default;
        Assert.Equal("未初始化ItemSize", Assert.Throws<InvalidOperationException>(() => list.Init(10, stage.Row, false, false)).Message);
    }
}
