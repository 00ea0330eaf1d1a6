using System;
using System.IO;
using System.Threading.Tasks;
using Brimhold.Engine;
using Brimhold.Framework.Tests.Logging;
using Quarn.Base;
using Quarn.Runtime.Collections;
using Quarn.Runtime.Memory;
using Xunit;

namespace Brimhold.Framework.Tests.Collections;

public sealed class PoolTests : IDisposable
{
    private class Packet : IClear, IDisposable
    {
        public string Text = "new";
        public int Users;
        public bool Disposed;

        public void Clear() => Text = "";

        public void Dispose() => Disposed = true;
    }

    private sealed class OtherPacket : Packet;

    public void Dispose() => ClassPoolMgr.Reset();

    private static string[] ConsoleLines(Action action)
    {
        using var log = new LogLines();
        action();
        return log.WithKinds;
    }

    [Fact]
    public void APoolMakesFourAtATimeAndLendsTheLongestFreeFirst()
    {
        var pool = new ClassPool<Packet>();
        var first = (Packet)pool.Pop();
        Assert.Equal("", first.Text);
        Assert.Equal((3, 1, 4), (pool.GetFreeCount(), pool.GetActiveCount(), pool.GetTotalCount()));
        first.Text = "used";
        pool.Push(first);
        pool.Push(first); // a second return does nothing
        pool.Push(new Packet()); // nor does a stranger
        Assert.Equal(("", 4, 0), (first.Text, pool.GetFreeCount(), pool.GetActiveCount()));
        for (var i = 0; i < 3; i++)
            Assert.NotSame(first, pool.Pop());
        Assert.Same(first, pool.Pop());
        pool.Push(first);
        pool.ClearFree();
        Assert.Equal((0, 3), (pool.GetFreeCount(), pool.GetActiveCount()));
        Assert.Equal(
            [$"Error ClassPool Push null Error:{typeof(Packet).FullName}"],
            ConsoleLines(() => pool.Push(null)));
    }

    [Fact]
    public void TheManagerReportsCleansAndForgets()
    {
        using var stage = new Stage();
        ClassPoolMgr.Reset(); // other tests have used it
        var packet = ClassPoolMgr.AutoCreate<Packet>();
        var other = ClassPoolMgr.AutoCreate<OtherPacket>();
        ClassPoolMgr.Recycle(other);
        Assert.Equal(
            $"""
            >>>>>ClassPoolMgr Info<<<<<<<<<
              type:{typeof(Packet).FullName}, total:4, Active:1,free:3
              type:{typeof(OtherPacket).FullName}, total:4, Active:0,free:4
            >>>>>>>>>>>>>><<<<<<<<<<<<<<
            """,
            Report(),
            ignoreLineEndingDifferences: true);
        MemoryMonitor.CleanMemory();
        Assert.Contains("total:1, Active:1,free:0", Report());

        ClassPoolMgr.Reset();
        Assert.Equal("", Report());
        packet.Text = "kept";
        Assert.NotSame(packet, ClassPoolMgr.AutoCreate<Packet>());
        ClassPoolMgr.Recycle(packet); // lent before the reset: not taken back
        Assert.Equal("kept", packet.Text);
        Assert.Equal(["Warning [NetSocket] ClassPoolMgr _Free Obj is Null!!!!"], ConsoleLines(() => ClassPoolMgr.Recycle(null)));
    }

    private static string Report()
    {
        MemoryMonitor.PrintMemoryInfo();
        var file = Directory.GetFiles(Folders.PersistentData + "/MemoryInfo")[0];
        var lines = File.ReadAllLines(file);
        File.Delete(file);
        return string.Join('\n', lines[1..^1]);
    }

    [Fact]
    public void TheManagerNeverLendsAnObjectTwice()
    {
        Parallel.For(0, 8, _ =>
        {
            for (var i = 0; i < 20_000; i++)
            {
                var packet = ClassPoolMgr.AutoCreate<Packet>();
                if (++packet.Users != 1)
                    throw new InvalidOperationException("lent twice");
                packet.Users--;
                ClassPoolMgr.Recycle(packet);
            }
        });
    }

    [Fact]
    public void OtherPoolsHoldWhatTheyAreGiven()
    {
        var cache = new CachePool<Packet>(0);
        Assert.Null(cache.Pop());
        var packet = new Packet();
        cache.Push(packet);
        Assert.Equal(("", 1), (packet.Text, cache.Count));
        cache.Dispose();
        Assert.True(packet.Disposed);

        var mixed = new InterfacePool<Packet>();
        using (var log = new FrameworkLog())
        {
            mixed.Push(typeof(Packet), new Packet());
            Assert.Contains("ERROR 不收外部自己实例化的对象", log.All);
        }
        var other = mixed.Pop(typeof(OtherPacket));
        Assert.IsType<OtherPacket>(other);
        mixed.Push(typeof(OtherPacket), other);
        Assert.Same(other, mixed.Pop(typeof(OtherPacket)));
        Assert.Throws<InvalidCastException>(() => mixed.Pop(typeof(object)));

        ThreadSafePoolClass<Packet>.Recycle(packet);
        ThreadSafePoolClass<Packet>.Recycle(null);
        Assert.Same(packet, ThreadSafePoolClass<Packet>.AutoCreate());
        Assert.NotSame(packet, ThreadSafePoolClass<Packet>.AutoCreate());
        ThreadSafePoolMsgClass<Packet>.Recycle(packet);
        ThreadSafePoolMsgClass<Packet>.ClearPool();
        Assert.NotSame(packet, ThreadSafePoolMsgClass<Packet>.AutoCreate());
    }
}
