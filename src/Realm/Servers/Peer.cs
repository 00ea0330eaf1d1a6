using System;
using System.Buffers.Binary;
using System.IO;
using System.Net.Sockets;
using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using System.Threading;
using System.Threading.Channels;
using System.Threading.Tasks;
using Brimhold.Formats.Wire;
using Brimhold.Realm.Messages;
using Google.Protobuf;
using K4os.Compression.LZ4;

namespace Brimhold.Realm.Servers;

/// <summary>One connected client.</summary>
public sealed class Peer
{
    private const int LongestRequest = 65536;
    private const int WorthPacking = 256;

    /// <summary>Bytes that may wait for a client which reads more slowly than it is told.</summary>
    private const int MostWaiting = 1 << 20;

    private static readonly int headLength = Unsafe.SizeOf<MsgDefine.GSMsgHead>();

    private readonly Socket socket;
    private readonly MessageServer server;
    private readonly Channel<(Command Command, byte[] Frame)> outgoing = Channel.CreateBounded<(Command, byte[])>(1000);
    private readonly Allowance messages = new(100, 20);
    private ushort number;
    private int waiting;

    internal Peer(Socket socket, MessageServer server)
    {
        socket.NoDelay = true;
        this.socket = socket;
        this.server = server;
    }

    /// <summary>null until the client has said who it is.</summary>
    public string? Player { get; set; }

    /// <param name="answered">The sequence number of the client's message that this one answers; 0 for none.</param>
    public void Send(Command command, IMessage message, ushort answered = 0)
    {
        if (++number == 0)
            number = 1; // clients take 0 for no number
        var frame = ToFrame(command, message.ToByteArray(), answered);
        if (Interlocked.Add(ref waiting, frame.Length) > MostWaiting || !outgoing.Writer.TryWrite((command, frame)))
            End(); // it has stopped reading
    }

    public void End() => socket.Dispose();

    private byte[] ToFrame(Command command, byte[] body, ushort answered)
    {
        var mark = 0u;
        if (server.PacksBodies && body.Length >= WorthPacking)
        {
            var packed = new byte[body.Length];
            if (LZ4Codec.Encode(body, packed) is > 0 and var length)
            {
                body = packed[..length];
                mark = Frame.CompressBit;
            }
        }
        var frame = new byte[Frame.HeaderLength + headLength + body.Length];
        BinaryPrimitives.WriteUInt32LittleEndian(frame, (uint)(Frame.LengthOffset + headLength + body.Length) + mark);
        server.WriteHead(frame.AsSpan(Frame.HeaderLength), command, answered, number);
        body.CopyTo(frame, Frame.HeaderLength + headLength);
        return frame;
    }

    /// <summary>Serves the client until it leaves or breaks the rules.</summary>
    internal async Task Run()
    {
        _ = Write();
        try
        {
            await Read().ConfigureAwait(false);
        }
        catch (Exception e) when (e is InvalidDataException or InvalidProtocolBufferException)
        {
            Console.Error.WriteLine($"The {server.Name} server sends a client away: {e.Message}");
        }
        catch (Exception e) when (e is IOException or ObjectDisposedException)
        {
            // It has left, or End was called.
        }
        catch (Exception e)
        {
            Console.Error.WriteLine($"The {server.Name} server fails at a message and sends its client away: {e}");
        }
        outgoing.Writer.Complete();
        End();
    }

    private async Task Read()
    {
        using var stream = new NetworkStream(socket);
        var header = new byte[Frame.HeaderLength];
        while (true)
        {
            await stream.ReadExactlyAsync(header).ConfigureAwait(false);
            var length = BinaryPrimitives.ReadUInt32LittleEndian(header) - Frame.LengthOffset;
            if (length < headLength || length > LongestRequest)
                throw new InvalidDataException($"A message can't have {length} bytes.");
            var message = new byte[length];
            await stream.ReadExactlyAsync(message).ConfigureAwait(false);
            // Nobody who plays sends that much. The rest is dropped, or the others would have to wait for it.
            if (!messages.Take())
                continue;
            server.Handle(this, MemoryMarshal.Read<MsgDefine.GSMsgHead>(message), message.AsSpan(headLength));
        }
    }

    private async Task Write()
    {
        try
        {
            await foreach (var (command, frame) in outgoing.Reader.ReadAllAsync().ConfigureAwait(false))
            {
                Interlocked.Add(ref waiting, -frame.Length);
                var rest = frame.AsMemory();
                switch (server.Faults.Take($"{server.Name}/{command}"))
                {
                    case RealmFault.Slow:
                        await Task.Delay(1000).ConfigureAwait(false);
                        break;
                    case RealmFault.Silent:
                        continue;
                    case RealmFault.Refuse:
                        End();
                        return;
                    case RealmFault.Cut:
                        await socket.SendAsync(rest[..(rest.Length / 2)]).ConfigureAwait(false);
                        End();
                        return;
                    case RealmFault.Damage:
                        frame.AsSpan(Frame.HeaderLength + headLength).Fill(0xFF);
                        break;
                    case RealmFault.Short:
                        rest = rest[..^1];
                        break;
                }
                while (!rest.IsEmpty)
                    rest = rest[await socket.SendAsync(rest).ConfigureAwait(false)..];
            }
        }
        catch (Exception e) when (e is SocketException or ObjectDisposedException)
        {
            End();
        }
    }
}
