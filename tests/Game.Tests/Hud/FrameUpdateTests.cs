using System;
using System.Collections.Generic;
using System.Threading;
using Brimhold.Engine;
using Brimhold.Engine.Tests;
using Brimhold.Toolkit.Hud;
using Xunit;

namespace Brimhold.Game.Tests.Hud;

public sealed class FrameUpdateTests
{
    [Fact]
    public void CallsRunInTheirOrderUntilTheyOrTheirOwnersEnd()
    {
        using var stage = new Stage();
        var calls = new List<string>();
        string Frame()
        {
            calls.Clear();
            stage.Frame();
            return string.Join(' ', calls);
        }
        var owner = new GameObject("Owner").Transform;
        FrameUpdateManager.OnUpdate fails = _ => throw new InvalidOperationException("a failing call"), late = _ => calls.Add("late");
        FrameUpdateManager.OnUpdate adds = _ =>
        {
            calls.Add("adds");
            // Its order is lower than that of the running one, which must not run twice for it.
            FrameUpdateManager.AddUpdate(null, 1, late);
        };
        FrameUpdateManager.AddUpdate(null, 5, adds);
        FrameUpdateManager.AddUpdate(owner, 2, _ => calls.Add("owned"));
        FrameUpdateManager.AddUpdate(null, 3, fails);
        FrameUpdateManager.AddUpdate(null, 3, fails);
        Assert.Equal("owned adds", Frame());
        Assert.Equal("late owned adds", Frame());
        EngineObject.DestroyNow(owner.GameObject);
        FrameUpdateManager.DelUpdate(adds);
        Assert.Equal("late", Frame());
        FrameUpdateManager.DelUpdate(late);
        FrameUpdateManager.AddUpdate(null, 1, late);
        Assert.Equal("late", Frame());
    }

    [Fact]
    public void ThingsGoAfterTheirTimeAndTheManagerAfterThem()
    {
        using var stage = new Stage();
        GameObject now = new("Now"), soon = new("Soon");
        FrameUpdateManager.AddDestroy(now, 0);
        FrameUpdateManager.AddDestroy(soon, 0.05f);
        stage.Frame();
        Assert.True(now == null && soon != null);
        Thread.Sleep(60);
        stage.Frame(2);
        Assert.True(soon == null);
        Thread.Sleep(2);
        stage.Frame(2);
        Assert.Null(GameObject.FindFirst<FrameUpdateManager>());
    }
}
