using System;
using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;

namespace Brimhold.Toolkit.Net;

/// <summary>
/// Received messages on their way to the main thread, one behind the other in one array: while one thread fills one of these, the
/// other empties another.
/// </summary>
internal sealed class ReceivedMessages
{
    private const int UsualLength = 64 * 1024;
    private const int LongestKept = 8 << 20;

    private byte[] bytes = new byte[UsualLength];
    private int next;
    private int end;

    private readonly record struct Head(int Length, PackHeadType Kind);

    public bool IsEmpty => next == end;

    /// <summary>In bytes.</summary>
    public int Length => end - next;

    public void Add(PackHeadType kind, ReadOnlySpan<byte> message)
    {
        var room = end + Unsafe.SizeOf<Head>() + message.Length;
        if (room > bytes.Length)
            Array.Resize(ref bytes, Math.Max(room, 2 * bytes.Length));
        var place = bytes.AsSpan(end, room - end);
        MemoryMarshal.Write(place, new Head(message.Length, kind));
        message.CopyTo(place[Unsafe.SizeOf<Head>()..]);
        end = room;
    }

    /// <summary>Moves the next message into the packet.</summary>
    public void Take(ReceiveData packet)
    {
        var head = MemoryMarshal.Read<Head>(bytes.AsSpan(next));
        var start = next + Unsafe.SizeOf<Head>();
        packet.PackType = head.Kind;
        packet.SetData(bytes, start, head.Length);
        next = start + head.Length;
        if (next == end)
            Clear();
    }

    public void Clear()
    {
        next = end = 0;
        if (bytes.Length > LongestKept)
            bytes = new byte[UsualLength];
    }
}
