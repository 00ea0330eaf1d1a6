using System;
using System.Collections.Generic;
using System.Net;
using System.Net.Sockets;

namespace Brimhold.Game.Tests.Net;

/// <summary>A server that says only what a test writes to its client, byte for byte.</summary>
internal sealed class BareServer : IDisposable
{
    private readonly Socket listener = new(AddressFamily.InterNetwork, SocketType.Stream, ProtocolType.Tcp);
    private readonly List<Socket> fillers = [];
    private Socket? client;

    public BareServer(int backlog = 16)
    {
        listener.Bind(new IPEndPoint(IPAddress.Loopback, 0));
        listener.Listen(backlog);
        Port = ((IPEndPoint)listener.LocalEndPoint!).Port;
    }

    public int Port { get; }

    /// <summary>The client that came last.</summary>
    public Socket Client => client ?? throw new InvalidOperationException("Nobody has been accepted.");

    public void Accept()
    {
        if (!listener.Poll(TimeSpan.FromSeconds(5), SelectMode.SelectRead))
            throw new TimeoutException("Nobody connects.");
        client = listener.Accept();
        client.ReceiveTimeout = 5000;
    }

    public byte[] Read(int length)
    {
        var bytes = new byte[length];
        for (var read = 0; read < length;)
        {
            var count = Client.Receive(bytes, read, length - read, SocketFlags.None);
            if (count == 0)
                throw new InvalidOperationException($"The client has left after {read} bytes.");
            read += count;
        }
        return bytes;
    }

    /// <summary>Fills the queue of a server without backlog: the system then leaves who else comes without an answer.</summary>
    public void StopAnswering()
    {
        do
            fillers.Add(new Socket(AddressFamily.InterNetwork, SocketType.Stream, ProtocolType.Tcp));
        while (fillers[^1].ConnectAsync(IPAddress.Loopback, Port).Wait(200));
    }

    public void Dispose()
    {
        fillers.ForEach(f => f.Dispose());
        client?.Dispose();
        listener.Dispose();
    }
}
