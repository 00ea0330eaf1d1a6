using System;
using System.Collections.Generic;
using System.Net;
using System.Net.Sockets;
using System.Threading;
using System.Threading.Tasks;
using Brimhold.Formats.Wire;
using Brimhold.Realm.Messages;

namespace Brimhold.Realm.Servers;

/// <summary>Takes connections from clients on this machine. Subclasses decide what the messages do.</summary>
public abstract class MessageServer : IDisposable
{
    /// <summary>Of those who have said who they are, and as many others: strangers take nobody's place.</summary>
    private const int MostPeers = 1000;

    /// <summary>Until a client must have said who it is.</summary>
    private static readonly TimeSpan patience = TimeSpan.FromSeconds(30);

    private readonly Socket listener = new(AddressFamily.InterNetwork, SocketType.Stream, ProtocolType.Tcp);
    private readonly List<Peer> strangers = [], known = []; // the oldest first
    private bool ended;

    /// <param name="port">0 takes a free one.</param>
    /// <param name="faults">Hit messages by paths such as <c>game/ChatLine</c>.</param>
    /// <exception cref="SocketException">The port is taken.</exception>
    protected MessageServer(string name, int port, RealmFaults faults)
    {
        Name = name;
        Faults = faults;
        listener.Bind(new IPEndPoint(IPAddress.Loopback, port));
        listener.Listen();
        EndPoint = (IPEndPoint)listener.LocalEndPoint!;
        _ = Accept();
    }

    public IPEndPoint EndPoint { get; }

    /// <summary>Held while anything of the server's state is used.</summary>
    protected Lock Gate { get; } = new();

    /// <summary>To be read under <see cref="Gate"/>.</summary>
    protected bool HasEnded => ended;

    internal string Name { get; }

    internal RealmFaults Faults { get; }

    internal virtual bool PacksBodies => false;

    /// <param name="answered">The sequence number of the client's message that is answered.</param>
    /// <param name="number">The server's own sequence number.</param>
    internal abstract void WriteHead(Span<byte> head, Command command, ushort answered, ushort number);

    /// <exception cref="System.IO.InvalidDataException">The message is out of place; the connection ends.</exception>
    internal abstract void Handle(Peer peer, MsgDefine.GSMsgHead head, ReadOnlySpan<byte> body);

    /// <summary>Ends all connections too.</summary>
    public void Dispose()
    {
        listener.Dispose();
        lock (Gate)
        {
            ended = true;
            foreach (var peer in (Peer[])[.. strangers, .. known])
                peer.End();
        }
    }

    /// <summary>The client has said who it is.</summary>
    protected void Recognise(Peer peer, string player)
    {
        lock (Gate)
        {
            peer.Player = player;
            if (strangers.Remove(peer))
                Add(peer, known);
        }
    }

    /// <summary>Called under <see cref="Gate"/> when a client has gone.</summary>
    protected virtual void Leave(Peer peer)
    {
    }

    private async Task Accept()
    {
        while (!ended)
        {
            try
            {
                _ = Serve(new Peer(await listener.AcceptAsync().ConfigureAwait(false), this));
            }
            catch (SocketException)
            {
                // The client has gone already, or the server ends.
            }
            catch (ObjectDisposedException)
            {
                return;
            }
        }
    }

    private async Task Serve(Peer peer)
    {
        lock (Gate)
        {
            if (ended)
                peer.End();
            Add(peer, strangers);
        }
        _ = EndStranger(peer);
        await peer.Run().ConfigureAwait(false);
        lock (Gate)
        {
            _ = strangers.Remove(peer) || known.Remove(peer);
            Leave(peer);
        }
    }

    private static void Add(Peer peer, List<Peer> peers)
    {
        if (peers.Count == MostPeers)
        {
            peers[0].End();
            peers.RemoveAt(0);
        }
        peers.Add(peer);
    }

    private static async Task EndStranger(Peer peer)
    {
        await Task.Delay(patience).ConfigureAwait(false);
        if (peer.Player is null)
            peer.End();
    }
}
