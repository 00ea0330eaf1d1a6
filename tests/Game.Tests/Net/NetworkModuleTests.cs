using System;
using System.Linq;
using System.Net.Sockets;
using Brimhold.Toolkit.Net;
using Quarn.Modular.NetWork;
using Xunit;

namespace Brimhold.Game.Tests.Net;

public class NetworkModuleTests
{
    [Fact]
    public void ByteArraysComeBackEmptyInAFewLengths()
    {
        var cache = new ByteStack();
        int[] wanted = [-1, 0, 512, 513, 1024, 1025, 5120, 5121, 10241];
        var arrays = wanted.Select(cache.Pop).ToArray();
        Assert.Equal([512, 512, 512, 1024, 1024, 5120, 5120, 10240, 15360], arrays.Select(a => a.Length));
        Array.Fill(arrays[8], (byte)1);
        cache.Push(arrays[8]);
        var again = cache.Pop(15000);
        Assert.Same(arrays[8], again);
        Assert.DoesNotContain((byte)1, again);
    }

    [Fact]
    public void ConnectionsHaveNamesOfTheirOwnAndMayChangeWhileTheyAreUpdated()
    {
        var module = new NetworkModule();
        module.Init();
        module.Start();
        using var server = new BareServer();
        module.SetOneFrameProcessPacketCount(1);
        var first = module.CreateConnection("first", ProtocolType.Tcp)!;
        Assert.Null(module.CreateConnection("first", ProtocolType.Tcp));
        Assert.Null(module.CreateConnection("other", ProtocolType.Udp));
        Assert.Same(first, module.GetConnection("first"));

        module.SetOneFrameProcessPacketCount(0); // for the first alone
        var heard = 0;
        var connected = false;
        module.RegisterPacketReceive((_, _) => heard++);
        ((NetConnection)first).NetworkConnected += () =>
        {
            module.DestroyConnection("first");
            var second = (NetConnection)module.CreateConnection("second", ProtocolType.Tcp)!;
            second.NetworkConnected += () => connected = true;
            second.Connect("127.0.0.1", server.Port);
        };
        first.Connect("127.0.0.1", server.Port);
        server.Accept();
        Stage.Until(() => module.Update(0), () => connected);
        Assert.False(module.HasConnection("first"));
        server.Accept();
        server.Client.Send([5, 0, 0, 0, 1, 5, 0, 0, 0, 1, 5, 0, 0, 0, 1, 5, 0, 0, 0, 1, 5, 0, 0, 0, 1]);
        var most = 0;
        Stage.Until(() =>
        {
            var before = heard;
            module.Update(0);
            most = Math.Max(most, heard - before);
        }, () => heard >= 5);
        Assert.Equal((5, 2), (heard, most));
        module.Dispose();
        Assert.Equal(0, server.Client.Receive(new byte[1]));
    }
}
