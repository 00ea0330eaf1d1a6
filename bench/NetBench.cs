/*
 * Compares two receivers of the same 4,400,000 bytes over loopback: a TcpConnection that raises an
 * event for each packet, and a bare socket drained by a background thread. Run connects both
 * pairs, then gives Measure.Ratio one action for each. Both actions reset a counter, send from the
 * thread pool and wait until the counter shows that everything has arrived. One more round through
 * the connection then reports the bytes allocated on all threads.
 */
using System;
using System.Net;
using System.Net.Sockets;
using System.Threading;
using Brimhold.Toolkit.Net;
using Quarn.Runtime.Collections;

namespace Brimhold.Bench;

/// <summary>
/// Small frames on their way to the main thread, each as a packet of its own, against a loop that only reads the bytes.
/// </summary>
public static class NetBench
{
    private const int Frames = 100_000;
    private const int MessageLength = 40;

    public static void Run()
    {
        using var listener = new Socket(AddressFamily.InterNetwork, SocketType.Stream, ProtocolType.Tcp);
        listener.Bind(new IPEndPoint(IPAddress.Loopback, 0));
        listener.Listen();
        var address = (IPEndPoint)listener.LocalEndPoint!;

        var received = 0;
        var connection = new TcpConnection("bench", 4, 4, null);
        connection.NetworkOnReceivedEvent += packet =>
        {
            received++;
            ClassPoolMgr.Recycle((ReceiveData)packet);
        };
        connection.Connect("127.0.0.1", address.Port);
        // Accept waits for the connection made just before, so the second client, which connects
        // later, can't be taken for this one.
        using var server = listener.Accept();

        using var plainClient = new Socket(AddressFamily.InterNetwork, SocketType.Stream, ProtocolType.Tcp);
        plainClient.Connect(address);
        using var plainServer = listener.Accept();
        var read = 0L;
        var reader = new Thread(() =>
        {
            var buffer = new byte[65536];
            while (plainClient.Receive(buffer) is > 0 and var count)
                Interlocked.Add(ref read, count);
        })
        { IsBackground = true };
        reader.Start();

        var stream = Stream();
        void Receive()
        {
            received = 0;
            // Send may block once the socket buffers are full, so it runs on another thread while
            // this one keeps calling Update.
            ThreadPool.QueueUserWorkItem(_ => server.Send(stream));
            while (received < Frames)
                connection.Update(0);
        }
        Measure.Ratio($"Receiving {Frames} frames", Receive, () =>
        {
            read = 0;
            ThreadPool.QueueUserWorkItem(_ => plainServer.Send(stream));
            while (Interlocked.Read(ref read) < stream.Length)
                Thread.SpinWait(60);
        });
        var before = GC.GetTotalAllocatedBytes(true);
        Receive();
        Console.WriteLine($"Receiving {Frames} more allocates {GC.GetTotalAllocatedBytes(true) - before} bytes on all threads");
        connection.Shutdown();
        // The reader ends with its stream, and before its socket.
        plainServer.Shutdown(SocketShutdown.Send);
        reader.Join();
    }

    private static byte[] Stream()
    {
        // A frame is 44 bytes, four before the message and 40 of message; only its first byte, the
        // whole length, isn't zero.
        var stream = new byte[Frames * (4 + MessageLength)];
        for (var i = 0; i < stream.Length; i += 4 + MessageLength)
            stream[i] = 4 + MessageLength;
        return stream;
    }
}
