/*
 * Pins down the order in which a UINode and its children are initialised, shown, sent intents,
 * hidden and cleaned up. ProbeNode writes each callback into a shared list, and Take returns what
 * has gathered there and empties it, so every check sees only the calls since the last one. Make
 * builds a node and, given a parent, adds it under its own name.
 */
using System.Collections.Generic;
using Brimhold.Engine;
using Quarn.Modular.UI;
using Xunit;
using Assert = Xunit.Assert;

namespace Brimhold.Game.Tests.Ui;

public sealed class UINodeTests
{
    /// <summary>
    /// Static because the probes are created by the engine and have no way to get a list passed in.
    /// Tests of one class run one after another, so they don't mix their calls.
    /// </summary>
    private static readonly List<string> calls = [];

    private static string Take()
    {
        var text = string.Join(", ", calls);
        calls.Clear();
        return text;
    }

    private static ProbeNode Make(string name, ProbeNode? parent = null)
    {
        var node = new GameObject(name).AddComponent<ProbeNode>();
        parent?.Adopt(name, node);
        return node;
    }

    [Fact]
    public void ParentsComeFirstAndGoLast()
    {
        using var stage = new Stage();
        Take();
        var page = Make("Page");
        var (first, second) = (Make("B", page), Make("A", page));
        // B was added before A, so children follow the order of adding, not of names.
        Assert.Equal("Page init, B init, A init", Take());

        page.Show();
        // Showing what is shown already calls nothing.
        page.Show();
        Assert.Equal("Page show, B show, A show", Take());
        page.Intent("x");
        Assert.Equal("Page x, B x, A x", Take());
        page.Hide();
        Assert.Equal("B hide, A hide, Page hide", Take());
        Assert.False(page.GameObject.ActiveSelf);

        page.Show();
        Take();
        page.Deinit();
        // A node still shown is hidden first, and the whole tree is hidden before any of it is
        // cleaned up.
        Assert.Equal("B hide, A hide, Page hide, B deinit, A deinit, Page deinit", Take());
        page.Deinit();
        Assert.Equal("", Take());
        // Showing a cleaned up node initialises it again, with the children it had.
        page.Show();
        Assert.Equal("Page init, B init, A init, Page show, B show, A show", Take());
        Assert.Same(page, first.Parent);
        Assert.Same(page, second.Parent);
    }

    [Fact]
    public void NodesMayComeAndGoWhileOthersAreShown()
    {
        using var stage = new Stage();
        var page = Make("Page");
        var (leaving, dead, old) = (Make("Leaving", page), Make("Dead", page), Make("Slot", page));
        // Runs in the middle of the page's walk over its children, which has to survive both a
        // removal and an addition.
        leaving.OnShown = () =>
        {
            page.Abandon("Leaving");
            page.Abandon("nobody");
            Make("New", page);
        };
        EngineObject.DestroyNow(dead.GameObject);
        page.Adopt("Slot", Make("Replacement"));
        Take();

        page.Show();
        // The destroyed child is skipped, and the second "Slot" has replaced the first. New is
        // initialised but not shown in this walk, which is why Hide below doesn't reach it either.
        Assert.Equal("Page show, Leaving show, New init, Replacement show", Take());
        Assert.Null(leaving.Parent);
        Assert.Same(page, old.Parent);
        page.Hide();
        Assert.Equal("Replacement hide, Page hide", Take());
    }

    [Fact]
    public void ADestroyedNodeIsHiddenAndCleanedUp()
    {
        using var stage = new Stage();
        var page = Make("Page");
        page.Show();
        Take();
        EngineObject.DestroyNow(page.GameObject);
        Assert.Equal("Page hide, Page deinit", Take());
    }

    private sealed class ProbeNode : UINode
    {
        public System.Action? OnShown;

        public void Adopt(string key, UINode node) => AddChild(key, node);

        public void Abandon(string key) => RemoveChild(key);

        protected override void OnInit() => calls.Add($"{Name} init");

        protected override void OnDeinit() => calls.Add($"{Name} deinit");

        protected override void OnIntent(object? intent) => calls.Add($"{Name} {intent}");

        protected override void OnShow()
        {
            calls.Add($"{Name} show");
            OnShown?.Invoke();
        }

        protected override void OnHide() => calls.Add($"{Name} hide");
    }
}
