using System;
using System.Collections.Generic;
using System.Linq;
using System.Threading;
using Brimhold.Toolkit.Net;
using Xunit;

namespace Brimhold.Game.Tests.Net;

public sealed class TcpConnectionTests : IDisposable
{
    private readonly BareServer server = new();
    private readonly TestClient client = new();

    public void Dispose()
    {
        client.Dispose();
        server.Dispose();
    }

    [Fact]
    public void MessagesLeaveAsFramesInTheirOrder()
    {
        client.ConnectTo(server);
        var message = Enumerable.Range(1, 20).Select(i => (byte)i).ToArray();
        client.Connection.Send(message, 0, 20, false);
        client.Connection.Send(message, 3, 2, false);
        client.Connection.RawSend(message, 0, 1, false);
        client.Frames(1);
        byte[] sent = [24, 0, 0, 0, .. message, 6, 0, 0, 0, 4, 5, 1];
        Assert.Equal(sent, server.Read(sent.Length));

        // More than the socket takes at once, so that the next messages wait for the end of the batch.
        var large = new byte[9_000_000];
        Random.Shared.NextBytes(large);
        client.Connection.Send(large, 0, large.Length, false);
        client.Frames(1);
        client.Connection.Send(message, 0, 20, false);
        client.Frames(5);
        byte[] rest = [];
        var reader = new Thread(() => rest = server.Read(4 + large.Length + 24));
        reader.Start();
        client.Until(() => !reader.IsAlive);
        Assert.True(rest.AsSpan(4, large.Length).SequenceEqual(large));
        Assert.Equal(message, rest[^20..]);
    }

    public static TheoryData<byte[], int, string[]> Streams => new()
    {
        { [12, 0, 0, 0, 1, 2, 3, 4, 5, 6, 7, 8], 12, ["Normal 0102030405060708 8"] },
        { [12, 0, 0, 1, 1, 2, 3, 4, 5, 6, 7, 8], 5, ["Compress 0102030405060708 8"] },
        { [5, 0, 0, 0, 1, 4, 0, 0, 0, 6, 0, 0, 0, 2, 3, 5, 0, 0, 1, 4], 1, ["Normal 01 1", "Normal 0203 2", "Compress 04 1"] },
        { [4, 0, 3, 0, .. new byte[0x30000], 5, 0, 0, 0, 9], 100_000, ["Normal 0000000000000000 196608", "Normal 09 1"] },
    };

    [Theory]
    [MemberData(nameof(Streams))]
    public void AStreamIsCutIntoFramesHoweverItArrives(byte[] bytes, int piece, string[] messages)
    {
        client.ConnectTo(server);
        client.News.Clear();
        foreach (var part in bytes.Chunk(piece))
        {
            server.Client.Send(part);
            Thread.Sleep(2);
        }
        client.Until(() => client.News.Count == messages.Length);
        Assert.Equal(messages, client.News);
    }

    [Fact]
    public void AServerWaitsForAClientThatFetchesNothing()
    {
        client.ConnectTo(server);
        var frame = new byte[1_000_000];
        BitConverter.GetBytes(frame.Length).CopyTo(frame, 0);
        const int Count = 150;
        var sent = 0;
        var sender = new Thread(() =>
        {
            for (; sent < Count; sent++)
                server.Client.Send(frame);
        });
        sender.Start();
        Stage.Wait(() => sent >= 30);
        Assert.False(sender.Join(1500));
        Assert.InRange(sent, 30, 80);
        client.News.Clear();
        client.Until(() => client.News.Count == Count);
        sender.Join();
    }

    public static TheoryData<byte[], NetErrors> BadEnds => new()
    {
        { [], NetErrors.ReceiveError },
        { [50, 0, 0, 0, 1, 2, 3], NetErrors.ReceiveError },
        { [0, 0, 0, 0], NetErrors.DeserializePacketHeaderError },
        { [0xF0, 0xFF, 0xFF, 0xFF], NetErrors.DeserializePacketHeaderError },
        { [4, 0, 0, 2], NetErrors.DeserializePacketHeaderError },
        { [0xFF, 0xFF, 0xFF, 0x7F], NetErrors.DeserializePacketHeaderError },
    };

    [Theory]
    [MemberData(nameof(BadEnds))]
    public void AServerThatLeavesOrTalksNonsenseIsReportedOnceAndCanBeReachedAgain(byte[] lastWords, NetErrors error)
    {
        client.ConnectTo(server);
        client.News.Clear();
        server.Client.Send(lastWords);
        if (error == NetErrors.ReceiveError)
            server.Client.Close();
        client.Until(() => client.News.Count > 0);
        Assert.False(client.Connection.Connected);

        client.Connection.ReConnect();
        server.Accept();
        server.Client.Send([5, 0, 0, 0, 7]);
        client.Until(() => client.News.Count == 3);
        Assert.Equal([error.ToString(), "connected", "Normal 07 1"], client.News);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void TheLastWordsOfAServerThatLeavesAreHeardBeforeItsLoss(bool abruptly)
    {
        client.ConnectTo(server);
        client.News.Clear();
        client.Connection.SetOneFrameProcessPacketCount(1);
        if (abruptly)
        {
            // What the server hasn't read makes its system break the connection instead of ending it.
            client.Connection.Send([1], 0, 1, false);
            client.Frames(2);
            Assert.True(server.Client.Poll(5_000_000, System.Net.Sockets.SelectMode.SelectRead));
        }
        server.Client.Send([.. Enumerable.Range(0, 5).SelectMany(i => new byte[] { 5, 0, 0, 0, (byte)i })]);
        server.Client.Close();
        Thread.Sleep(100);
        client.Connection.Update(0);
        Assert.True(client.Connection.Connected);
        client.Connection.Send([1], 0, 1, true); // such as a heartbeat
        client.Connection.UpdateConnect(TestClient.Clock + 6000);
        client.Until(() => client.News.Count == 6);
        Assert.Equal([.. Enumerable.Range(0, 5).Select(i => $"Normal {i:X2} 1"), "ReceiveError"], client.News);
        Assert.False(client.Connection.Connected);
    }

    [Fact]
    public void WithoutListenersAFailureEndsTheConnectionAlone()
    {
        var connection = new TcpConnection("unheard", 4, 4, null);
        connection.Connect("127.0.0.1", server.Port);
        server.Accept();
        Stage.Wait(() => connection.Connected);
        server.Client.Send([0, 0, 0, 0]);
        Stage.Wait(() => !connection.Connected);
        Assert.Throws<InvalidOperationException>(() => connection.Send([1], 0, 1, false));
    }

    [Fact]
    public void WhatAReplacedSocketStillDoesNeverReachesTheNextOne()
    {
        using var next = new BareServer();
        for (var round = 0; round < 20; round++)
        {
            client.News.Clear();
            client.ConnectTo(server);
            // A write that can't end, half a frame received, and a message that has not left yet.
            client.Connection.Send(new byte[10_000_000], 0, 10_000_000, false);
            server.Client.Send([9, 0, 0, 0, 1]);
            client.Frames(2);
            client.Connection.Send([1], 0, 1, false);
            server.Client.Close();
            if (round % 2 == 0)
                Thread.Sleep(1); // now the failure has been reported, but not yet heard

            client.News.Clear();
            client.ConnectTo(next);
            client.Connection.Send([2, 3], 0, 2, false);
            client.Frames(1);
            Assert.Equal([6, 0, 0, 0, 2, 3], next.Read(6));
            next.Client.Send([5, 0, 0, 0, 8]);
            client.Until(() => client.News.Count > 1);
            Assert.Equal(["connected", "Normal 08 1"], client.News);
        }
    }

    [Fact]
    public void ALimitSpreadsPacketsOverFramesAndPacketsWaitForTheConnection()
    {
        client.ConnectTo(server);
        client.News.Clear();
        client.Connection.SetOneFrameProcessPacketCount(10);
        server.Client.Send([.. Enumerable.Range(0, 30).SelectMany(i => new byte[] { 5, 0, 0, 0, (byte)i })]);
        client.Until(() => client.News.Count > 0); // so little arrives together
        List<int> perFrame = [client.News.Count];
        client.Connection.Update(0);
        perFrame.Add(client.News.Count - perFrame[0]);
        client.Connection.Close();
        client.Frames(5);
        Assert.Equal(22, client.News.Count);
        client.Connection.ReConnect();
        server.Accept();
        client.Until(() => client.News.Count == 31);
        Assert.Equal([11, 11], perFrame);
        Assert.Equal([.. Enumerable.Range(0, 22).Select(i => $"Normal {i:X2} 1"), "connected", .. Enumerable.Range(22, 8).Select(i => $"Normal {i:X2} 1")], client.News);
    }

    [Fact]
    public void SlowWorkWithManyMessagesIsSpreadOverFramesInTheirOrder()
    {
        client.ConnectTo(server);
        client.News.Clear();
        client.Connection.NetworkOnReceivedEvent += _ => Thread.Sleep(50);
        server.Client.Send([.. Enumerable.Range(0, 12).SelectMany(i => new byte[] { 5, 0, 0, 0, (byte)i })]);
        List<int> perFrame = [];
        client.Until(() =>
        {
            perFrame.Add(client.News.Count - perFrame.Sum());
            return client.News.Count == 12;
        });
        Assert.InRange(perFrame.Max(), 2, 4);
        Assert.Equal([.. Enumerable.Range(0, 12).Select(i => $"Normal {i:X2} 1")], client.News);
    }

    [Fact]
    public void ASilentServerGetsThreeAttempts()
    {
        using var silent = new BareServer(0);
        silent.StopAnswering();
        client.Connection.Connect("127.0.0.1", silent.Port);
        client.Connection.UpdateConnect(TestClient.Clock + 4000);
        for (var attempt = 0; attempt < 3; attempt++)
        {
            client.Frames(5);
            Assert.Empty(client.News);
            client.Connection.UpdateConnect(TestClient.Clock + 6000);
        }
        client.Until(() => client.News.Count > 0);
        client.Connection.UpdateConnect(TestClient.Clock + 6000);
        client.Frames(5);
        Assert.Equal(["ConnectError"], client.News);
    }

    [Fact]
    public void ARefusedConnectionOrOneThatIsGivenUpIsNotTriedAgain()
    {
        client.Connection.ReConnect();
        server.Dispose();
        client.Connection.Connect("127.0.0.1", server.Port);
        client.Until(() => client.News.Count > 0);
        client.Connection.UpdateConnect(TestClient.Clock + 6000);
        client.Frames(5);
        Assert.Equal(["ConnectError"], client.News);

        using var next = new BareServer();
        client.Connection.Connect("127.0.0.1", next.Port);
        next.Accept();
        client.Connection.Close();
        client.Connection.UpdateConnect(TestClient.Clock + 6000);
        client.Frames(5);
        Assert.Equal(["ConnectError"], client.News);
    }

    [Fact]
    public void OnlyMessagesThatAwaitAnAnswerTimeOut()
    {
        client.ConnectTo(server);
        client.Connection.Send([1], 0, 1, false);
        client.Connection.UpdateConnect(TestClient.Clock + 6000);
        client.Connection.Send([1], 0, 1, true);
        server.Client.Send([5, 0, 0, 0, 1]);
        client.Until(() => client.News.Count == 2);
        client.Connection.UpdateConnect(TestClient.Clock + 6000);
        Assert.True(client.Connection.Connected);
        client.Connection.Send([1], 0, 1, true);
        client.Connection.UpdateConnect(TestClient.Clock + 6000);
        client.Until(() => client.News.Count == 3);
        Assert.Equal("ConnectError", client.News[2]);
        Assert.False(client.Connection.Connected);
    }

    [Fact]
    public void AHostThatHasNoAddressIsReportedAtOnce()
    {
        client.Connection.Connect("no such host", 80);
        Assert.Equal(["AddressFamilyError"], client.News);
    }
}
