/*
 * Checks a list whose row count, row lengths and contents come from bound callbacks, with a
 * RecyclingList doing the scrolling. Each test builds a ListStage, sets Scroller and
 * cellViewPrefab, binds the callbacks and only then calls Init; later changes of the count are
 * read by ReloadData. Rows are counted from 0 here.
 */
using System.Collections.Generic;
using System.Linq;
using Brimhold.Engine;
using Brimhold.Toolkit.Ui;
using Xunit;

namespace Brimhold.Game.Tests.Ui;

public sealed class UIWarpListTests
{
    [Fact]
    public void ScriptsTellHowManyRowsThereAreHowLongTheyAreAndWhatTheyShow()
    {
        using var stage = new ListStage(200, 200, 200, 50);
        using var log = new LogLines();
        var list = stage.View.GameObject.AddComponent<UIWarpList>();
        // Without a scroller or a template, Init logs one line and doesn't throw.
        list.Init(5, null);
        Assert.Single(log.Lines);
        list.Scroller = stage.View.GameObject.AddComponent<RecyclingList>();
        list.cellViewPrefab = stage.Row;
        var filled = new List<(int, int)>();
        var count = 10_000;
        list.BindOnGetCount(() => count);
        list.BindOnGetViewSize(row => row % 2 == 0 ? 60 : 0);
        list.BindOnRefresh((_, row, cell) => filled.Add((row, cell)));

        var done = 0;
        // The bound count decides, not the 0 passed here. Rows of 60, 50, 60 and 50 pixels fill
        // the view of 200, so four are filled.
        list.Init(0, () => done++);
        Assert.Equal([(0, 0), (1, 1), (2, 2), (3, 3)], filled);
        // A row without a size is as long as the template.
        Assert.Equal((1, 2, 10_000 * 55f), (done, log.Lines.Count, stage.Content.Rect.height));
        list.SetPosByIndex(5000);
        // Rows 0 to 4999 are 2500 pairs of 60 + 50 pixels.
        Assert.Equal(275_000, stage.Scrolled);
        Assert.Equal(-1, stage.FindHole());
        Assert.Contains(filled, f => f.Item1 == 5000);

        // A negative count is logged and shows no rows, and the next valid count brings rows back.
        count = -3;
        list.ReloadData(null);
        Assert.Equal(3, log.Lines.Count);
        Assert.DoesNotContain(stage.Content, row => row.GameObject.ActiveSelf);
        count = 2;
        list.ReloadData(null);
        Assert.Equal(2, stage.Content.Count(row => row.GameObject.ActiveSelf));
    }

    [Fact]
    public void WhatIsHiddenInTheTemplateCanBeShownInARow()
    {
        using var stage = new ListStage(200, 200, 200, 50);
        var badge = UiStage.Add<Image>(stage.Row.Transform, "badge", 0, 0, 10, 10).GameObject;
        badge.Transform.LocalScale = new Vector3(2, 2, 1);
        // Hiding sets the scale to zero, so a row copied from this template has to get (2, 2, 1)
        // back when its badge is shown.
        badge.CustomSetVisible(false);
        var list = stage.View.GameObject.AddComponent<UIWarpList>();
        (list.Scroller, list.cellViewPrefab) = (stage.View.GameObject.AddComponent<RecyclingList>(), stage.Row);
        list.BindOnGetCount(() => 100);
        var scales = new List<Vector3>();
        list.BindOnRefresh((cell, row, _) =>
        {
            var own = cell.Transform.Find("badge")!;
            own.GameObject.CustomSetVisible(row % 2 == 0);
            scales.Add(own.LocalScale);
        });
        list.Init(0, null);
        list.SetPosByIndex(51);
        // Distinct keeps the order of first sight: row 0 shows its badge, row 1 hides it, and no
        // later row may have a third scale.
        Assert.Equal([new Vector3(2, 2, 1), Vector3.Zero], scales.Distinct());
    }
}
