using System;
using System.Collections.Generic;
using System.IO;
using System.Net;
using System.Net.Sockets;
using System.Threading.Tasks;

namespace Brimhold.Game.Tests.Samples;

/// <summary>Carries what a game and its server say to each other, or keeps it while both believe that they are connected.</summary>
internal sealed class BadLine : IDisposable
{
    private readonly TcpListener listener = new(IPAddress.Loopback, 0);
    private readonly List<TcpClient> ends = [];
    private readonly int server;

    /// <param name="server">The port to which it leads.</param>
    public BadLine(int server)
    {
        this.server = server;
        listener.Start();
        _ = Task.Run(Accept);
    }

    public int Port => ((IPEndPoint)listener.LocalEndpoint).Port;

    /// <summary>Whether the server hears the game, and the game the server.</summary>
    public volatile bool HearsGame = true, HearsServer = true;

    /// <summary>Something has been said that the other end doesn't hear yet.</summary>
    public volatile bool IsKeeping;

    /// <summary>How often a game has come.</summary>
    public volatile int Visits;

    /// <summary>What is on its way is lost, and the line carries again.</summary>
    public void Mend()
    {
        lock (ends)
        {
            ends.ForEach(end => end.Dispose());
            ends.Clear();
        }
        HearsGame = HearsServer = true;
        IsKeeping = false;
    }

    public void Dispose()
    {
        listener.Dispose();
        Mend();
    }

    private async Task Accept()
    {
        try
        {
            while (true)
                _ = Lead(await listener.AcceptTcpClientAsync());
        }
        catch (Exception e) when (e is SocketException or ObjectDisposedException)
        {
            // The test is over.
        }
    }

    private async Task Lead(TcpClient game)
    {
        var there = new TcpClient();
        Visits++;
        lock (ends)
            ends.AddRange([game, there]);
        try
        {
            await there.ConnectAsync(IPAddress.Loopback, server);
        }
        catch (Exception e) when (e is SocketException or ObjectDisposedException)
        {
            return; // The line was mended at this very moment. The game comes again.
        }
        _ = Carry(game, there, () => HearsGame);
        _ = Carry(there, game, () => HearsServer);
    }

    private async Task Carry(TcpClient from, TcpClient to, Func<bool> isOpen)
    {
        using var _ = to;
        var buffer = new byte[8192];
        try
        {
            while (await from.GetStream().ReadAsync(buffer) is > 0 and var count)
            {
                while (!isOpen())
                {
                    IsKeeping = true;
                    await Task.Delay(1);
                }
                await to.GetStream().WriteAsync(buffer.AsMemory(0, count));
            }
        }
        catch (Exception e) when (e is IOException or ObjectDisposedException or InvalidOperationException)
        {
            // One of them has gone.
        }
    }
}
