using System;
using System.Collections.Generic;
using HexTiles;
using Xunit;

namespace Brimhold.Game.Tests.HexMap;

public sealed class ObjectPoolTests
{
    /// <summary>Things that look alike are still several.</summary>
    private sealed record Thing(string Kind);

    [Fact]
    public void EqualItemsAreLentAndComeBackEachForItself()
    {
        var pool = new ObjectPool<string, Thing>();
        pool.Init("Chunk", kind => new Thing(kind), null, null, null, 2, 10, 100);
        var (a, b) = (pool.GetItem(), pool.GetItem());
        Assert.NotSame(a, b);
        pool.Recycle(a);
        pool.Recycle(b);
        Assert.Equal(2, pool.totalCount);
        Assert.Equal("Item is not one of Pool", Assert.Throws<InvalidOperationException>(() => pool.Recycle(b)).Message);
    }

    [Fact]
    public void AFullPoolShrinksSlowly()
    {
        using var stage = new Brimhold.Engine.Tests.Stage();
        var destroyed = 0;
        var pool = new ObjectPool<string, Thing>();
        pool.Init("Chunk", kind => new Thing(kind), null, null, _ => destroyed++, 0, 5, 3);
        var lent = new List<Thing>();
        for (var i = 0; i < 9; i++)
            lent.Add(pool.GetItem());
        Run(10);
        Assert.Equal(0, destroyed);
        lent.ForEach(pool.Recycle);
        Run(5);
        Assert.Equal(3, destroyed);
        Run(50);
        Assert.Equal(9, destroyed);

        void Run(int frames)
        {
            for (; frames > 0; frames--)
            {
                stage.Frame();
                pool.Update();
            }
        }
    }
}
