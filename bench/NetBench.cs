using System;
using System.Buffers;
using System.Buffers.Binary;
using System.Collections.Generic;
using System.Net;
using System.Net.Sockets;
using System.Threading;
using Brimhold.Game.Net;
using Quarn.Runtime.Collections;

namespace Brimhold.Bench;

/// <summary>
/// What a connection adds to small frames on their way to the main thread, against a loop that reads 64 kB at a time,
/// copies each frame into a pooled array and queues it.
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
        using var server = listener.Accept();

        using var plainClient = new Socket(AddressFamily.InterNetwork, SocketType.Stream, ProtocolType.Tcp);
        plainClient.Connect(address);
        using var plainServer = listener.Accept();
        var queue = new PlainQueue();
        var reader = new Thread(() => ReadPlainly(plainClient, queue)) { IsBackground = true };
        reader.Start();

        var stream = Stream();
        void Receive()
        {
            received = 0;
            ThreadPool.QueueUserWorkItem(_ => server.Send(stream));
            while (received < Frames)
                connection.Update(0);
        }
        Measure.Ratio($"Receiving {Frames} frames", Receive, () =>
        {
            ThreadPool.QueueUserWorkItem(_ => plainServer.Send(stream));
            for (var taken = 0; taken < Frames;)
                taken += queue.Drain();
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
        var stream = new byte[Frames * (4 + MessageLength)];
        for (var i = 0; i < stream.Length; i += 4 + MessageLength)
            stream[i] = 4 + MessageLength;
        return stream;
    }

    private static void ReadPlainly(Socket socket, PlainQueue queue)
    {
        var buffer = new byte[65536];
        var end = 0;
        while (socket.Receive(buffer, end, buffer.Length - end, SocketFlags.None) is > 0 and var count)
        {
            end += count;
            var start = 0;
            while (end - start >= 4 && BinaryPrimitives.ReadInt32LittleEndian(buffer.AsSpan(start)) is var length && end - start >= length)
            {
                var body = ArrayPool<byte>.Shared.Rent(length - 4);
                buffer.AsSpan(start + 4, length - 4).CopyTo(body);
                queue.Add(body);
                start += length;
            }
            buffer.AsSpan(start, end - start).CopyTo(buffer);
            end -= start;
        }
    }

    private sealed class PlainQueue
    {
        private readonly Lock gate = new();
        private List<byte[]> filling = [];
        private List<byte[]> draining = [];

        public void Add(byte[] body)
        {
            lock (gate)
                filling.Add(body);
        }

        public int Drain()
        {
            lock (gate)
                (filling, draining) = (draining, filling);
            foreach (var body in draining)
                ArrayPool<byte>.Shared.Return(body);
            var count = draining.Count;
            draining.Clear();
            if (count == 0)
                Thread.SpinWait(60); // lets the reader have the lock
            return count;
        }
    }
}
