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
        list.Init(0, () => done++);
        Assert.Equal([(0, 0), (1, 1), (2, 2), (3, 3)], filled);
        // A row without a size is as long as the template.
        Assert.Equal((1, 2, 10_000 * 55f), (done, log.Lines.Count, stage.Content.Rect.height));
        list.SetPosByIndex(5000);
        Assert.Equal(275_000, stage.Scrolled);
        Assert.Equal(-1, stage.FindHole());
        Assert.Contains(filled, f => f.Item1 == 5000);

        count = -3;
        list.ReloadData(null);
        Assert.Equal(3, log.Lines.Count);
        Assert.DoesNotContain(stage.Content, row => row.GameObject.ActiveSelf);
        count = 2;
        list.ReloadData(null);
        Assert.Equal(2, stage.Content.Count(row => row.GameObject.ActiveSelf));
    }
}
