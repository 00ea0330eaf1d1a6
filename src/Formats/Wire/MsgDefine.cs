using System.Runtime.InteropServices;

namespace Brimhold.Formats.Wire;

/// <summary>
/// The heads of messages, eight bytes on the wire, little-endian. Client and server number their messages independently;
/// the client's always have its own number in <c>idSeq</c> and the server's latest in <c>lastIDSeq</c>.
/// </summary>
public static class MsgDefine
{
    /// <summary>To and from login servers, whose own number is in <see cref="idSeq"/>.</summary>
    [StructLayout(LayoutKind.Sequential, Pack = 1)]
    public struct LSMsgHead
    {
        public uint iCmd;
        public ushort idSeq;
        public ushort lastIDSeq;
    }

    /// <summary>To and from game servers, whose own number is in <see cref="lastIDSeq"/>; their <see cref="idSeq"/> is for the scripts.</summary>
    [StructLayout(LayoutKind.Sequential, Pack = 1)]
    public struct GSMsgHead
    {
        public uint iCmd;
        public ushort idSeq;
        public ushort lastIDSeq;
    }
}
