/*
 * Checks how a UiEvent calls its listeners while they add, remove, throw or raise again, and once
 * their owner is destroyed. Listeners write to the list of calls, which is then compared in order.
 */
using System;
using System.Collections.Generic;
using Xunit;

namespace Brimhold.Engine.Tests;

public class ListenerListTests
{
    /// <summary>
    /// xUnit makes a new instance for each test, so this starts empty.
    /// </summary>
    private readonly List<string> calls = [];

    [Fact]
    public void ListenersMayChangeTheListWhileItIsRaised()
    {
        var changed = new UiEvent<int>();
        Action<int> last = v => calls.Add($"last {v}");
        changed.Add(v =>
        {
            calls.Add($"first {v}");
            changed.Remove(last);
            changed.Add(w => calls.Add($"new {w}"));
            if (v == 1)
                changed.Raise(2);
        });
        changed.Add(_ => throw new InvalidOperationException("the others must go on"));
        changed.Add(last);

        changed.Raise(1);

        // The inner raise already knows the listener that was added before it.
        Assert.Equal(["first 1", "first 2", "new 2"], calls);
        // The first listener ran in both raises and added one each time: itself, the throwing one
        // and two new ones make 4.
        Assert.Equal(4, changed.Count);
    }

    [Fact]
    public void EqualDelegatesAreRemovedAndThoseOfDestroyedObjectsAreSilent()
    {
        using var stage = new Stage();
        var owner = new GameObject("owner").AddComponent<Listener>();
        owner.Calls = calls;
        var clicked = new UiEvent();
        clicked.Add(owner.Hear);
        clicked.Add(owner.Hear);
        // Of two equal entries only one goes, so the raise below is heard once.
        clicked.Remove(owner.Hear);
        clicked.Raise();
        Assert.Equal(["heard"], calls);

        EngineObject.DestroyNow(owner);
        clicked.Raise();
        Assert.Single(calls);
        clicked.Clear();
        Assert.Equal(0, clicked.Count);
        clicked.Remove(owner.Hear); // whoever lets go twice, or of a list that others have emptied
    }

    private sealed class Listener : Behaviour
    {
        [NotStored] public List<string> Calls = [];

        public void Hear() => Calls.Add("heard");
    }
}
