using System;
using Quarn.Modular.NetWork;

namespace Brimhold.Toolkit.Net;

/// <summary>Turns packets into bytes and back. As it stands, packets are bytes already.</summary>
public class PacketCodec
{
    public virtual byte[]? Encode(object packet) => packet as byte[];

    /// <returns>An array of the byte cache that begins with the given bytes.</returns>
    public virtual byte[] Decode(byte[] buffer, int offset, int available)
    {
        var bytes = NetworkModule.ByteCache.Pop(available);
        Buffer.BlockCopy(buffer, offset, bytes, 0, available);
        return bytes;
    }
}
