using System;
using System.Net.Sockets;
using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using Quarn.Modular.Ioc;
using Quarn.Modular.NetWork;

namespace Brimhold.Toolkit.Net;

/// <summary>Makes the connection to one kind of server and turns what it brings into events for the scripts.</summary>
public interface IRemoteBuilder
{
    void Dispose();
    void Build();
    void ConnectServer(string ip, int port, uint s_IdSeq);
    void ReConnectServer();
    void CloseConnect();
    uint SendMessage(uint cmdId, byte[]? data);
    uint GetServerIDSeq();
}

/// <summary>What the builders share. A message is a head of a fixed size and a body.</summary>
public abstract class RemoteBuilder(string remoteName) : IRemoteBuilder
{
    private readonly string _remoteName = remoteName;
    protected NetConnection? _socket;
    protected ushort _serverIDseq;

    public virtual void Dispose()
    {
        if (_socket is not { } socket)
            return;
        // The shutdown raises the last events, in which a script may already make the next connection of this name.
        _socket = null;
        if (IoCRepository.Instance.Get<NetworkModule>() is { } network && network.GetConnection(_remoteName) == socket)
            network.DestroyConnection(_remoteName);
        else
            socket.Shutdown();
    }

    public virtual void Build()
    {
        if (IoCRepository.Instance.Get<NetworkModule>() is not { } network)
            return;
        network.DestroyConnection(_remoteName);
        _socket = network.CreateConnection(_remoteName, ProtocolType.Tcp) as NetConnection;
        if (_socket is null)
            return;
        _socket.NetworkConnected += OnConnected;
        _socket.NetworkOnErrorEvent += OnError;
        _socket.NetworkOnReceivedEvent += packet => OnReceived((ReceiveData)packet);
    }

    /// <param name="s_IdSeq">The server's sequence number to go on from.</param>
    public virtual void ConnectServer(string ip, int port, uint s_IdSeq)
    {
        _socket?.Connect(ip, port);
        _serverIDseq = (ushort)s_IdSeq;
    }

    public virtual void ReConnectServer()
    {
        _socket?.Close();
        _socket?.DropUnsent(); // the scripts greet the server first, and what they still say to the lost connection would come before that
        _socket?.ReConnect();
    }

    public virtual void CloseConnect() => _socket?.Close();

    /// <returns>The message's sequence number; 0 when nothing was sent.</returns>
    public abstract uint SendMessage(uint cmdId, byte[]? data);

    /// <summary>The last sequence number received from the server.</summary>
    public virtual uint GetServerIDSeq() => _serverIDseq;

    protected abstract void OnConnected();

    protected abstract void OnError(NetErrors error, string text);

    /// <summary>Must give the packet back to the class pool.</summary>
    protected abstract void OnReceived(ReceiveData packet);

    protected void Send<THead>(NetConnection socket, THead head, byte[] body)
        where THead : unmanaged
    {
        var headLength = Unsafe.SizeOf<THead>();
        var message = NetworkModule.ByteCache.Pop(headLength + body.Length);
        MemoryMarshal.Write(message, head);
        body.CopyTo(message, headLength);
        socket.Send(message, 0, headLength + body.Length, false);
        NetworkModule.ByteCache.Push(message);
    }

    /// <returns>An array of the byte cache that begins with these bytes.</returns>
    protected static byte[] Cached(ReadOnlySpan<byte> bytes)
    {
        var copy = NetworkModule.ByteCache.Pop(bytes.Length);
        bytes.CopyTo(copy);
        return copy;
    }
}
