/*
 * Checks the sizes and places that layout groups, size fitters and layout elements give to
 * rectangles. Each test builds a small tree under a new canvas, runs a frame or asks
 * LayoutRebuilder for a rebuild, and compares places measured from the upper left corner of the
 * group. Widths are settled before heights, which Paragraph makes visible because its height
 * depends on its width. The last test applies random changes and compares the layout of a frame
 * with that of a full rebuild.
 */
using System;
using System.Collections.Generic;
using System.Linq;
using Xunit;

namespace Brimhold.Engine.Tests.Ui;

public class LayoutTests
{
    private static T Group<T>(float width, float height) where T : LayoutGroup
    {
        var group = UiBuilder.Add<T>(UiBuilder.Canvas(), default, new Vector2(width, height));
        return group;
    }

    /// <summary>
    /// Uses the same three numbers for width and height. The default of -1 stands for no wish: a
    /// box with a flexible size of -1 gets none of the spare room, unless the group forces its
    /// children to expand.
    /// </summary>
    private static RectTransform Box(Component parent, float minimum = -1, float preferred = -1, float flexible = -1)
    {
        var element = UiBuilder.Add<LayoutElement>(parent);
        (element.MinWidth, element.PreferredWidth, element.FlexibleWidth) = (minimum, preferred, flexible);
        (element.MinHeight, element.PreferredHeight, element.FlexibleHeight) = (minimum, preferred, flexible);
        return (RectTransform)element.Transform;
    }

    /// <summary>From the left and the top: x, y, width, height.</summary>
    private static string Places(LayoutGroup group) => string.Join(" | ", group.RectTransform.Select(child =>
    {
        // Rectangles count y upwards, so the distance from the top is the height of the group less
        // the upper edge of the child.
        var place = ((RectTransform)child).In(group.RectTransform);
        return $"{place.x:0.##} {group.RectTransform.Rect.height - place.YMax:0.##} {place.width:0.##} {place.height:0.##}";
    }));

    [Theory]
    // Spare room goes to those who ask for it, in the proportion of their wishes.
    [InlineData(310, "10 5 50 85 | 65 5 50 85 | 120 5 170 85")]
    // Between the preferred and the smallest size all give way alike.
    [InlineData(120, "10 5 30 85 | 45 5 30 85 | 80 5 20 85")]
    // Below the smallest size they run over the edge.
    [InlineData(60, "10 5 10 85 | 25 5 10 85 | 40 5 20 85")]
    public void ALineSharesItsRoom(float width, string expected)
    {
        using var stage = new Stage();
        var group = Group<HorizontalGroup>(width, 100);
        // Left, right, top and bottom. Of a width of 310, 30 go to the padding and 10 to two gaps,
        // which leaves 270. The preferred sizes take 120, and the third box gets the other 150. At
        // 120 only 80 are left, halfway between the smallest sum of 40 and the preferred 120, so
        // 10 to 50 becomes 30.
        group.Padding = new Padding(10, 20, 5, 10);
        group.Spacing = 5;
        // Only the width stops expanding. Heights still fill the 85 units inside the padding,
        // though no box prefers more than 50.
        group.ChildForceExpandWidth = false;
        Box(group, 10, 50);
        Box(group, 10, 50);
        Box(group, 20, 20, 1);
        stage.Frame();
        Assert.Equal(expected, Places(group));
    }

    [Theory]
    [InlineData(TextAnchor.UpperLeft, "0 0 20 30 | 20 0 40 10")]
    [InlineData(TextAnchor.MiddleCenter, "70 35 20 30 | 90 45 40 10")]
    [InlineData(TextAnchor.LowerRight, "140 70 20 30 | 160 90 40 10")]
    public void ChildrenOfFixedSizeAreOnlyPlaced(TextAnchor alignment, string expected)
    {
        using var stage = new Stage();
        var group = Group<HorizontalGroup>(200, 100);
        group.ChildAlignment = alignment;
        // The group now takes the sizes as they are, so SizeDelta below decides. Along the line
        // the children are aligned as one block of 60, which starts at 70 when centred in 200;
        // across it each is aligned alone, at 35 and 45.
        group.ChildControlWidth = group.ChildControlHeight = false;
        group.ChildForceExpandWidth = group.ChildForceExpandHeight = false;
        Box(group).SizeDelta = new Vector2(20, 30);
        Box(group).SizeDelta = new Vector2(40, 10);
        stage.Frame();
        Assert.Equal(expected, Places(group));
    }

    [Theory]
    [InlineData(GridConstraint.Flexible, 0, GridCorner.UpperLeft, RectAxis.Horizontal, "0 0 | 60 0 | 120 0 | 0 50 | 60 50")]
    [InlineData(GridConstraint.FixedColumns, 2, GridCorner.UpperLeft, RectAxis.Horizontal, "0 0 | 60 0 | 0 50 | 60 50 | 0 100")]
    [InlineData(GridConstraint.FixedColumns, 2, GridCorner.LowerRight, RectAxis.Horizontal, "60 100 | 0 100 | 60 50 | 0 50 | 60 0")]
    [InlineData(GridConstraint.FixedRows, 2, GridCorner.UpperLeft, RectAxis.Vertical, "0 0 | 0 50 | 60 0 | 60 50 | 120 0")]
    [InlineData(GridConstraint.Flexible, 0, GridCorner.UpperRight, RectAxis.Vertical, "60 0 | 60 50 | 60 100 | 0 0 | 0 50")]
    public void AGridFillsItsCells(GridConstraint constraint, int count, GridCorner corner, RectAxis axis, string expected)
    {
        using var stage = new Stage();
        // Just big enough for 3 x 3 cells: 3 * 50 + 2 * 10 = 170 and 3 * 40 + 2 * 10 = 140.
        // Flexible therefore breaks after three cells in either direction. Another start corner
        // only mirrors the order within the cells in use: two columns from the right begin at x =
        // 60, not at 120.
        var group = Group<GridGroup>(170, 140);
        group.CellSize = new Vector2(50, 40);
        group.Spacing = new Vector2(10, 10);
        group.Constraint = constraint;
        group.ConstraintCount = count;
        group.StartCorner = corner;
        group.StartAxis = axis;
        for (var i = 0; i < 5; i++)
            Box(group);
        stage.Frame();
        // Keeps x and y of each place, as the size of a cell is the same for all.
        Assert.Equal(expected, string.Join(" | ", Places(group).Split(" | ").Select(p => string.Join(' ', p.Split(' ').Take(2)))));
    }

    /// <summary>Like a text that wraps: the narrower, the higher.</summary>
    private sealed class Paragraph : Behaviour, ILayoutElement
    {
        public float Area = 10000;

        public float MinWidth => 0;
        /// <summary>
        /// Far more than there is room for, so two paragraphs in a row shrink alike and end with
        /// equal widths.
        /// </summary>
        public float PreferredWidth => 1000;
        public float FlexibleWidth => -1;
        public float MinHeight => 0;
        public float PreferredHeight { get; private set; }
        public float FlexibleHeight => -1;
        public int LayoutPriority => 0;

        /// <summary>
        /// The widths are constants, so there is nothing to work out.
        /// </summary>
        public void CalculateHorizontal()
        {
        }

        /// <summary>
        /// Reads the width the rectangle has at this moment. It is only right if the groups above
        /// have already set their final widths; an area of 10000 at a width of 100 gives 100.
        /// </summary>
        public void CalculateVertical() => PreferredHeight = Area / ((RectTransform)Transform).Rect.width;
    }

    [Fact]
    public void HeightsFollowFromFinalWidthsThroughAllLevels()
    {
        using var stage = new Stage();
        // The height of 10 is far too small on purpose of the check: the fitter has to replace it
        // with the sum of the children.
        var list = Group<VerticalGroup>(200, 10);
        list.ChildForceExpandHeight = false;
        list.GameObject.AddComponent<SizeFitter>().VerticalFit = FitMode.PreferredSize;
        var row = UiBuilder.Add<HorizontalGroup>(list);
        row.ChildForceExpandHeight = false;
        var first = UiBuilder.Add<Paragraph>(row);
        UiBuilder.Add<Paragraph>(row);
        Box(list, 30, 30);
        stage.Frame();
        // Each paragraph gets half the width, and so needs 100 in height.
        Assert.Equal("0 0 200 100 | 0 100 200 30", Places(list));
        Assert.Equal(new Vector2(200, 130), list.RectTransform.Rect.Size);

        // A change deep inside is heard at the top, in the next frame or at once.
        first.Area = 20000;
        // Area is a plain field, so nobody hears of a new value until the rectangle is marked.
        LayoutRebuilder.Mark((RectTransform)first.Transform);
        stage.Frame();
        // The row is as high as its highest child: 20000 / 100 = 200, and the box adds 30.
        Assert.Equal(230, list.RectTransform.Rect.height);
        first.Area = 30000;
        // Needs no mark, as the heights are worked out anew at once and not in the next frame.
        LayoutRebuilder.RebuildNow(list.RectTransform);
        Assert.Equal(330, list.RectTransform.Rect.height);

        // So is a new width from outside.
        list.RectTransform.SetSize(RectAxis.Horizontal, 400);
        stage.Frame();
        // Twice the width gives each paragraph 200, and 30000 / 200 = 150.
        Assert.Equal("0 0 400 150 | 0 150 400 30", Places(list));
    }

    /// <summary>As in a chat: the rows size themselves, and the list only stacks them.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void AListFollowsRowsThatSizeThemselves(bool isNested)
    {
        using var stage = new Stage();
        var list = Group<VerticalGroup>(200, 10);
        // The list leaves the heights to the fitters of the rows. These must have done their work
        // before the list places the rows, or it would stack them by old heights.
        list.ChildControlHeight = list.ChildForceExpandHeight = false;
        list.GameObject.AddComponent<SizeFitter>().VerticalFit = FitMode.PreferredSize;
        var rows = new List<Paragraph>();
        void AddRow(float height)
        {
            var row = UiBuilder.Add<SizeFitter>(list);
            row.VerticalFit = FitMode.PreferredSize;
            if (isNested)
                row.GameObject.AddComponent<VerticalGroup>();
            // Nested, the paragraph is a child of a group in the row, so its height has to pass
            // one more level before the row can fit itself.
            rows.Add(isNested ? UiBuilder.Add<Paragraph>(row) : row.GameObject.AddComponent<Paragraph>());
            // The rows are 200 wide, so this area comes out as just the height asked for.
            rows[^1].Area = height * 200;
        }
        AddRow(30);
        AddRow(20);
        stage.Frame();
        Assert.Equal("0 0 200 30 | 0 30 200 20", Places(list));
        // A new row and a changed one meet in the same frame: 50 + 20 + 40 = 110.
        AddRow(40);
        rows[0].Area = 50 * 200;
        LayoutRebuilder.Mark((RectTransform)rows[0].Transform);
        stage.Frame();
        Assert.Equal("0 0 200 50 | 0 50 200 20 | 0 70 200 40", Places(list));
        Assert.Equal(110, list.RectTransform.Rect.height);
        // Not marked, since the rebuild below covers the whole list.
        rows[1].Area = 10 * 200;
        LayoutRebuilder.RebuildNow(list.RectTransform);
        Assert.Equal("0 0 200 50 | 0 50 200 10 | 0 60 200 40", Places(list));
    }

    [Fact]
    public void WhoLeavesOrEntersMakesTheOthersMove()
    {
        using var stage = new Stage();
        var group = Group<VerticalGroup>(100, 100);
        group.ChildForceExpandHeight = false;
        var boxes = Enumerable.Range(0, 3).Select(_ => Box(group, 20, 20)).ToArray();
        stage.Frame();
        boxes[0].GameObject.SetActive(false);
        stage.Frame();
        // The distance from the top; an inactive box takes up no room.
        Assert.Equal(0, 100 - boxes[1].In(group.RectTransform).YMax);
        boxes[0].GameObject.SetActive(true);
        // Box 1 stays active but no longer counts, so box 2 comes right after the 20 units of box
        // 0.
        boxes[1].GetComponent<LayoutElement>()!.IgnoreLayout = true;
        stage.Frame();
        Assert.Equal(20, 100 - boxes[2].In(group.RectTransform).YMax);
        boxes[2].SetAsFirstSibling();
        stage.Frame();
        Assert.Equal(0, 100 - boxes[2].In(group.RectTransform).YMax);
        EngineObject.DestroyNow(boxes[2].GameObject);
        stage.Frame();
        // Box 1 is still ignored, so box 0 is the only one left in the line.
        Assert.Equal(0, 100 - boxes[0].In(group.RectTransform).YMax);
    }

    /// <summary>A frame only looks at what was marked; the outcome must be that of laying out everything.</summary>
    [Fact]
    public void APartialLayoutEndsLikeAFullOne()
    {
        using var stage = new Stage();
        // A fixed seed repeats the same tree and the same changes in each run on the same runtime,
        // so a failing round can be looked at again.
        var random = new Random(11);
        var root = Group<VerticalGroup>(300, 400);
        // Only groups are entered here, as only they may become parents.
        var nodes = new List<RectTransform> { root.RectTransform };
        for (var i = 0; i < 60; i++)
        {
            var parent = nodes[random.Next(nodes.Count)];
            RectTransform made;
            if (random.Next(3) > 0)
                made = Box(parent, random.Next(10), random.Next(60), random.Next(2));
            else
            {
                LayoutGroup group = random.Next(2) > 0 ? UiBuilder.Add<HorizontalGroup>(parent) : UiBuilder.Add<VerticalGroup>(parent);
                group.Padding = new Padding(random.Next(5), 1, 2, 3);
                ((LinearGroup)group).ChildControlHeight = random.Next(3) > 0;
                if (random.Next(2) > 0)
                    group.GameObject.AddComponent<SizeFitter>().VerticalFit = FitMode.PreferredSize;
                made = group.RectTransform;
                nodes.Add(made);
            }
            // Puts a second layout element beside the one of a box, or beside a group, so that
            // several wishes meet on one object.
            if (random.Next(4) == 0)
                made.GameObject.AddComponent<Paragraph>();
        }
        // Includes inactive objects, since a round may switch them on again.
        var all = root.GetComponentsInChildren<RectTransform>(true);
        for (var round = 0; round < 200; round++)
        {
            // Starts at 1 to leave out the root, which must stay active for the comparison.
            var one = all[random.Next(1, all.Length)];
            switch (random.Next(6))
            {
                case 0: one.GameObject.SetActive(!one.GameObject.ActiveSelf); break;
                case 1: one.SetAsFirstSibling(); break;
                // Setting a property must be enough to be noticed, so neither this case nor the
                // next one marks anything.
                case 2 when one.GetComponent<LayoutElement>() is { } element: element.PreferredWidth = random.Next(100); break;
                case 3 when one.GetComponent<LinearGroup>() is { } group: group.Spacing = random.Next(10); break;
                case 4 when one.GetComponent<Paragraph>() is { } paragraph:
                    paragraph.Area = random.Next(5000);
                    LayoutRebuilder.Mark(one);
                    break;
                // Also taken when a guard above does not hold, for example when the rectangle has
                // no paragraph, so each round changes or marks something or sets the outer width.
                default: root.RectTransform.SetSize(RectAxis.Horizontal, random.Next(200, 500)); break;
            }
            stage.Frame();
            // Must be taken before the rebuild, which overwrites the places the frame has left.
            // The rebuild also gives the next round a full layout to start from, so differences do
            // not add up.
            var before = all.Select(r => r.In(root.RectTransform)).ToArray();
            LayoutRebuilder.RebuildNow(root.RectTransform);
            for (var i = 0; i < all.Length; i++)
            {
                // Inactive objects take no part in the layout and may keep old places.
                if (all[i].GameObject.ActiveInHierarchy)
                    Assert.True(Near(before[i], all[i].In(root.RectTransform)), $"round {round}, {all[i].Name}: {before[i]} became {all[i].In(root.RectTransform)}");
            }
        }

        // Comparing two opposite corners covers place and size; the tolerance allows for rounding
        // in floats.
        static bool Near(Rect a, Rect b) => Vector2.Distance(a.Min, b.Min) < 0.01f && Vector2.Distance(a.Max, b.Max) < 0.01f;
    }
}
