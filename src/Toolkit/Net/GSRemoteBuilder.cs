/*
 * Sends messages to the game server under a header with sequence numbers, and passes received
 * ones, like the news of a connection made or failed, to the Lua scripts. A received packet goes
 * from OnReceived through Decode, and through Unpack if compressed, into a cached array lent to
 * the script for one call. Receiving stores _serverIDseq, and the next send reports it back. One
 * unpacking buffer serves all messages, so they must be handled one at a time.
 */
using System;
using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using Brimhold.Engine;
using Brimhold.Formats.Wire;
using Brimhold.Toolkit.Script;
using K4os.Compression.LZ4;
using Quarn.Modular.NetWork;
using Quarn.Runtime;
using Quarn.Runtime.Collections;

namespace Brimhold.Toolkit.Net;

/// <summary>Messages to and from the game server, which packs bodies with LZ4.</summary>
public class GSRemoteBuilder() : RemoteBuilder("GSRemote")
{
    private const int LongestBody = Frame.LongestMessage; // as without packing

    /// <summary>
    /// The least room that Unpack tries; it rises to the largest size that has worked and never
    /// falls.
    /// </summary>
    private int _LZ4DecodeBuffer_Len = 1 << 20;
    private byte[] _LZ4DecodeBuffer = [];

    public override uint SendMessage(uint cmdId, byte[]? data)
    {
        // An empty array is still sent; only null, or having no socket, gives 0.
        if (data is null || _socket is not { } socket)
            return 0;
        var head = new MsgDefine.GSMsgHead { iCmd = cmdId, idSeq = socket.MsgIDSeq, lastIDSeq = _serverIDseq };
        Send(socket, head, data);
        return head.idSeq;
    }

    protected override void OnConnected()
    {
        Log.Debug("[Remote] On GS Remote Connected");
        LuaEventMgr.Instance.CallFunc((int)LuaEventDefine.LUA_GSConnectedDone);
    }

    protected override void OnError(NetErrors error, string text)
    {
        Log.Debug("[Remote] On GS Connect Fail  " + text);
        LuaEventMgr.Instance.CallFunc((int)LuaEventDefine.LUA_GSConnectedFail);
    }

    protected override void OnReceived(ReceiveData packet)
    {
        var message = packet.Data.AsSpan(0, packet.Length);
        var body = MemoryMarshal.TryRead(message, out MsgDefine.GSMsgHead head)
            ? Decode(message[Unsafe.SizeOf<MsgDefine.GSMsgHead>()..], packet.PackType)
            : null;
        // Only after decoding, since the message span reads the packet's own array.
        ClassPoolMgr.Recycle(packet);
        if (body is null)
            return;
        // A zero leaves the last known number standing.
        if (head.lastIDSeq != 0)
            _serverIDseq = head.lastIDSeq;
        LuaEventMgr.Instance.CallFunc((int)LuaEventDefine.LUA_GSReceiverProcess, head.iCmd, head.idSeq, body);
        // The array may be handed out again from here on, so a handler must not keep it.
        NetworkModule.ByteCache.Push(body);
    }

    /// <returns>An array of the byte cache; null for a body that can't be unpacked.</returns>
    private byte[]? Decode(ReadOnlySpan<byte> body, PackHeadType type)
    {
        if (type != PackHeadType.Compress)
            return Cached(body);
        var length = Unpack(body);
        if (length >= 1)
            return Cached(_LZ4DecodeBuffer.AsSpan(0, length));
        EngineLog.Error("LZ4Codec error!");
        return null;
    }

    /// <summary>The buffer is made for the first packed message and grows for longer ones.</summary>
    private int Unpack(ReadOnlySpan<byte> packed)
    {
        var room = Math.Max(_LZ4DecodeBuffer_Len, Math.Min(LZ4Codec.MaximumOutputSize(packed.Length), LongestBody));
        // A block unpacks to 255 times its length at most, so there is no point in trying more.
        var longest = Math.Min(255L * packed.Length, LongestBody);
        while (true)
        {
            var buffer = _LZ4DecodeBuffer.Length >= room ? _LZ4DecodeBuffer : new byte[room];
            var length = LZ4Codec.Decode(packed, buffer);
            if (length >= 1)
            {
                _LZ4DecodeBuffer = buffer;
                _LZ4DecodeBuffer_Len = room;
                return length;
            }
            // A failed decode doesn't tell a short buffer from damaged data, so the room doubles
            // until it reaches the longest possible result. For 10,000 packed bytes that is
            // 2,550,000: tries of 1,048,576, 2,097,152 and 4,194,304 bytes, if LongestBody allows,
            // then it gives up.
            if (room >= longest)
                return length;
            room = Math.Min(2 * room, LongestBody);
        }
    }
}
