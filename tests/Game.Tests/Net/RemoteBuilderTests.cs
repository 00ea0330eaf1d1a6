using System;
using System.Buffers.Binary;
using System.Collections.Generic;
using System.Linq;
using Brimhold.Toolkit.Net;
using Brimhold.Toolkit.Script;
using K4os.Compression.LZ4;
using Xunit;

namespace Brimhold.Game.Tests.Net;

public sealed class RemoteBuilderTests : IDisposable
{
    private readonly ScriptStage stage = new();
    private readonly BareServer server = new();
    private readonly List<string> events = [];
    private byte[] body = [];

    public RemoteBuilderTests()
    {
        stage.Lua.Set<Action<string>>("hear", events.Add);
        stage.Lua.Set<Action<byte[]>>("keep", bytes => body = bytes);
        foreach (var id in Enum.GetValues<LuaEventDefine>())
        {
            stage.On(id, id is LuaEventDefine.LUA_LSReceiverProcess or LuaEventDefine.LUA_GSReceiverProcess
                ? $"function(command, number, body) keep(body) hear('{(int)id}: ' .. command .. ' ' .. number .. ' ' .. #body) end"
                : $"function(...) hear('{(int)id}') end");
        }
    }

    public void Dispose()
    {
        stage.Dispose();
        server.Dispose();
    }

    private void Connect(IRemoteBuilder builder, uint number = 0)
    {
        RemoteBuilderMgr.RemoteBuilder(builder);
        RemoteBuilderMgr.ConnectServer("127.0.0.1", server.Port, number);
        server.Accept();
        stage.Until(() => events.Count > 0);
    }

    private void Answer(uint command, ushort first, ushort second, byte[] bytes, bool packed = false)
    {
        var frame = new byte[12 + bytes.Length];
        BinaryPrimitives.WriteInt32LittleEndian(frame, frame.Length + (packed ? 1 << 24 : 0));
        BinaryPrimitives.WriteUInt32LittleEndian(frame.AsSpan(4), command);
        BinaryPrimitives.WriteUInt16LittleEndian(frame.AsSpan(8), first);
        BinaryPrimitives.WriteUInt16LittleEndian(frame.AsSpan(10), second);
        bytes.CopyTo(frame, 12);
        server.Client.Send(frame);
        var before = events.Count;
        stage.Until(() => events.Count > before);
    }

    [Fact]
    public void MessagesCarryBothSidesNumbers()
    {
        Connect(new GSRemoteBuilder(), 0x10007);
        Assert.Equal(1u, RemoteBuilderMgr.SendMessage(0x01020304, [9]));
        Assert.Equal(0u, RemoteBuilderMgr.SendMessage(1, null));
        stage.Frame();
        Assert.Equal([13, 0, 0, 0, 4, 3, 2, 1, 1, 0, 7, 0, 9], server.Read(13));

        Answer(5, 3, 0, [1]);
        Assert.Equal(7u, RemoteBuilderMgr.GetServerIdSeq());
        Answer(5, 3, 12, [1]);
        RemoteBuilderMgr.SendMessage(2, []); // too late for this connection, and not meant for the next one
        RemoteBuilderMgr.ReConnectServer();
        server.Accept();
        Assert.Equal(3u, RemoteBuilderMgr.SendMessage(6, []));
        stage.Until(() => events.Count == 4);
        stage.Frame();
        Assert.Equal([12, 0, 0, 0, 6, 0, 0, 0, 3, 0, 12, 0], server.Read(12));
        Assert.Equal(["10", "8: 5 3 512", "8: 5 3 512", "10"], events);
    }

    [Fact]
    public void BodiesOfTheGameServerAreUnpacked()
    {
        Connect(new GSRemoteBuilder());
        Answer(1, 0, 0, [.. Enumerable.Repeat((byte)7, 10)]);
        Assert.Equal([.. Enumerable.Repeat((byte)7, 10), .. new byte[502]], body);

        // Longer than the first buffer, though the packed message is short.
        var large = new byte[5_000_000];
        large[^1] = 3;
        var packed = new byte[large.Length];
        packed = packed[..LZ4Codec.Encode(large, packed)];
        server.Client.Send([40, 0, 0, 1, .. Enumerable.Repeat((byte)0xFF, 36)]); // no LZ4 block
        server.Client.Send([6, 0, 0, 0, 1, 2]); // no head
        Answer(2, 0, 0, packed, true);
        Assert.Equal(3, body[large.Length - 1]);
        Assert.Equal(["10", "8: 1 0 512", "8: 2 0 5002240"], events);
    }

    [Fact]
    public void ABombIsNotUnpackedAndLargeArraysAreNotKept()
    {
        Connect(new GSRemoteBuilder());
        var bomb = new byte[40_000_000];
        var packed = new byte[bomb.Length];
        packed = packed[..LZ4Codec.Encode(bomb, packed)];
        server.Client.Send([.. BitConverter.GetBytes((12 + packed.Length) | 1 << 24), .. new byte[8], .. packed]);
        Answer(1, 0, 0, [7]);
        Assert.Equal(["10", "8: 1 0 512"], events);

        using var cache = new ByteStack();
        var large = cache.Pop(10_000_000);
        cache.Push(large);
        Assert.NotSame(large, cache.Pop(10_000_000));
    }

    [Fact]
    public void LoginServersNumberTheirMessagesInTheOtherPlaceAndPackNothing()
    {
        Connect(new LoginRemoteBuilder());
        Answer(1, 5, 9, [1, 2, 3], true);
        Assert.Equal([1, 2, 3, 0], body[..4]);
        Answer(1, 0, 9, []);
        Assert.Equal(5u, RemoteBuilderMgr.GetServerIdSeq());
        Assert.Equal(["16", "7: 1 5 512", "7: 1 0 512"], events);
    }

    [Fact]
    public void ScriptsHearOfFailuresAndMayConnectAnewAtOnce()
    {
        Connect(new LoginRemoteBuilder());
        server.Client.Close();
        stage.Until(() => events.Count == 2);
        LuaEventMgr.Instance.UnRegisterFunc((int)LuaEventDefine.LUA_GSConnectedFail);
        stage.Lua.Set<Action>("again", () => RemoteBuilderMgr.RemoteBuilder(new GSRemoteBuilder()));
        stage.On(LuaEventDefine.LUA_GSConnectedFail, "function() hear('13') again() end");
        Connect(new LSRemoteBuilder());
        server.Client.Close();
        stage.Until(() => events.Count == 4);
        RemoteBuilderMgr.ConnectServer("127.0.0.1", server.Port, 0);
        server.Accept();
        stage.Until(() => events.Count == 5);
        RemoteBuilderMgr.CloseConnect();
        Assert.Equal(0u, RemoteBuilderMgr.SendMessage(1, [1]));
        Assert.Equal(0, server.Client.Receive(new byte[1]));
        Assert.Equal(["16", "21", "9", "13", "10"], events);
    }

    [Theory, InlineData(false), InlineData(true)]
    public void ScriptsThatTryAgainAtOnceWithoutTheNetworkDoSoOnceInAFrame(bool sameConnection)
    {
        LuaEventMgr.Instance.UnRegisterFunc((int)LuaEventDefine.LUA_OnLSTIMEOUT);
        stage.Lua.Set<Action>("again", () =>
        {
            events.Add("again");
            if (events.Count > 50)
                return;
            if (sameConnection)
                RemoteBuilderMgr.ReConnectServer();
            else
                ConnectNowhere();
        });
        stage.On(LuaEventDefine.LUA_OnLSTIMEOUT, "function() again() end");
        ConnectNowhere();
        for (var heard = 1; heard < 5; heard++)
        {
            Assert.Equal(heard, events.Count);
            stage.Frame();
        }

        static void ConnectNowhere()
        {
            RemoteBuilderMgr.RemoteBuilder(new LoginRemoteBuilder());
            RemoteBuilderMgr.ConnectServer("no such host", 80, 0);
        }
    }
}
