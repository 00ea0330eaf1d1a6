/*
 * Tries UITools and ObjectPool on small live objects. The first test builds one tree and works
 * through it in order: copies are made from a template, one is renamed, parts are looked up by
 * name or path, and in the end all copies are destroyed. The second follows a single list through
 * the pool and catches the log.
 */
using System.Collections.Generic;
using Brimhold.Engine;
using Brimhold.Toolkit.Ui;
using Xunit;
using Assert = Xunit.Assert;

namespace Brimhold.Game.Tests.Ui;

public sealed class ToolsTests
{
    [Fact]
    public void ScreensAreBuiltFromTemplatesAndSearched()
    {
        using var stage = new Stage();
        var parent = new GameObject("Panel") { Layer = Layers.UI }.Transform;
        var template = new GameObject("Row", typeof(Image));
        new GameObject("Icon").Transform.SetParent(template.Transform, false);

        var rows = UITools.AddChilds<Image>(parent, template, 3, true)!;
        // The template is given no layer, so the copy has taken its layer from the parent.
        Assert.Equal((3, 3, Layers.UI), (rows.Count, parent.ChildCount, rows[2]!.GameObject.Layer));
        Assert.Null(UITools.AddChilds<Image>(null, template, 3, true));
        Assert.Null(UITools.AddChild<Text>(parent, template));

        rows[1]!.Name = "Second";
        Assert.Same(rows[1], UITools.GetChildCompoentByName<Image>(parent, "Second"));
        Assert.Same(rows[1]!.Transform.GetChild(0), UITools.FindComponent<Transform>("Second/Icon", parent.GameObject));
        Assert.Null(UITools.FindComponent<Image>("Third", parent.GameObject));
        Assert.Same(rows[0]!.Transform.GetChild(0), UITools.FindTransform(parent, "Icon"));

        UITools.DestroyChildren(parent, false);
        // Destruction is deferred: the copies still count until frames have run.
        Assert.Equal(4, parent.ChildCount);
        stage.Frame(10);
        Assert.Equal(0, parent.ChildCount);
    }

    [Fact]
    public void APoolKeepsWhatIsGivenBack()
    {
        using var log = new LogLines();
        var taken = 0;
        var pool = new ObjectPool<List<int>>(_ => taken++, list => list.Clear());
        var list = pool.Get();
        list.Add(1);
        pool.Release(list);
        Assert.Same(list, pool.Get());
        // Get calls back each time, hence 2, while one list is reused; Release emptied it.
        Assert.Equal((0, 2, 1, 1, 0), (list.Count, taken, pool.countAll, pool.countActive, pool.countInactive));
        pool.Release(list);
        // Giving the same list back twice is reported once.
        pool.Release(list);
        Assert.Single(log.Lines);
    }
}
