using System;
using System.Buffers.Binary;
using System.Net;
using System.Net.Sockets;
using System.Threading.Tasks;

namespace Brimhold.Realm.Services;

/// <summary>Tells the time to clients on this machine, in the common protocol for that. It has the port of the HTTPS services, by UDP.</summary>
internal sealed class TimeServer : IDisposable
{
    private const int MessageLength = 48, ReceivedAt = 32, SentAt = 40;

    /// <summary>Version 3, from a server.</summary>
    private const byte Answer = 0x1C;

    private static readonly DateTime epoch = new(1900, 1, 1, 0, 0, 0, DateTimeKind.Utc);

    private readonly UdpClient socket;

    private TimeServer(UdpClient socket)
    {
        this.socket = socket;
        _ = Serve();
    }

    /// <returns>null when the port is taken: clients can do without</returns>
    public static TimeServer? Open(int port)
    {
        try
        {
            return new TimeServer(new UdpClient(new IPEndPoint(IPAddress.Loopback, port)));
        }
        catch (SocketException)
        {
            return null;
        }
    }

    public void Dispose() => socket.Dispose();

    private async Task Serve()
    {
        try
        {
            while (true)
            {
                var question = await socket.ReceiveAsync();
                if (question.Buffer.Length != MessageLength)
                    continue;
                var answer = new byte[MessageLength];
                (answer[0], answer[1]) = (Answer, 1);
                Write(answer.AsSpan(ReceivedAt));
                Write(answer.AsSpan(SentAt));
                await socket.SendAsync(answer, question.RemoteEndPoint);
            }
        }
        catch (Exception e) when (e is ObjectDisposedException or SocketException)
        {
            // The realm has closed.
        }
    }

    /// <summary>Seconds since 1900, and then the fraction of a second in units of 2 to the power of -32.</summary>
    private static void Write(Span<byte> stamp)
    {
        var seconds = (DateTime.UtcNow - epoch).TotalSeconds;
        BinaryPrimitives.WriteUInt32BigEndian(stamp, (uint)seconds);
        BinaryPrimitives.WriteUInt32BigEndian(stamp[4..], (uint)((seconds - Math.Floor(seconds)) * 4294967296));
    }
}
