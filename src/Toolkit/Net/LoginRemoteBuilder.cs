/*
 * Puts a head before each outgoing login message and hands incoming ones to the scripts as events.
 * Build in RemoteBuilder subscribes the overrides below to the socket, whose Update then brings
 * the packets. Both directions share _serverIDseq: a received number goes out in the next head.
 */
using System;
using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using Brimhold.Formats.Wire;
using Brimhold.Toolkit.Script;
using Quarn.Modular.NetWork;
using Quarn.Runtime;
using Quarn.Runtime.Collections;

namespace Brimhold.Toolkit.Net;

/// <summary>Messages to and from login servers. Their bodies reach the scripts as they came, packed ones too.</summary>
public abstract class LoginServerBuilder(string remoteName) : RemoteBuilder(remoteName)
{
    public override uint SendMessage(uint cmdId, byte[]? data)
    {
        if (data is null || _socket is not { } socket)
            return 0;
        // Reading MsgIDSeq uses up a number, so a call refused above leaves no gap. If the
        // server's last number was 7, the first message after Connect carries idSeq 1 and
        // lastIDSeq 7.
        var head = new MsgDefine.LSMsgHead { iCmd = cmdId, idSeq = socket.MsgIDSeq, lastIDSeq = _serverIDseq };
        Send(socket, head, data);
        return head.idSeq;
    }

    protected override void OnReceived(ReceiveData packet)
    {
        var message = packet.Data.AsSpan(0, packet.Length);
        if (!MemoryMarshal.TryRead(message, out MsgDefine.LSMsgHead head))
        {
            ClassPoolMgr.Recycle(packet);
            return;
        }
        // The body is copied out before the packet is recycled, because message points into the
        // packet's own array, which is then reused.
        var body = Cached(message[Unsafe.SizeOf<MsgDefine.LSMsgHead>()..]);
        ClassPoolMgr.Recycle(packet);
        if (head.idSeq != 0)
            _serverIDseq = head.idSeq;
        LuaEventMgr.Instance.CallFunc((int)LuaEventDefine.LUA_LSReceiverProcess, head.iCmd, head.idSeq, body);
        NetworkModule.ByteCache.Push(body);
    }
}

/// <summary>The first connection of the login.</summary>
public class LoginRemoteBuilder() : LoginServerBuilder("LoginRemote")
{
    protected override void OnConnected()
    {
        Log.Debug("On First Connected");
        LuaEventMgr.Instance.CallFunc((int)LuaEventDefine.LUA_LoginConnectedDone);
    }

    protected override void OnError(NetErrors error, string text)
    {
        Log.Debug("[NetWork] Login Error:" + error + "   str:" + text);
        LuaEventMgr.Instance.CallFunc((int)LuaEventDefine.LUA_OnLSTIMEOUT);
    }
}

/// <summary>The connection to a chosen login server.</summary>
public class LSRemoteBuilder() : LoginServerBuilder("LSRemote")
{
    protected override void OnConnected()
    {
        Log.Debug("OnLogin Connected");
        LuaEventMgr.Instance.CallFunc((int)LuaEventDefine.LUA_LSConnectedDone);
    }

    /// <summary>
    /// Runs for a failed attempt and for a later loss alike; the scripts get the same event for
    /// both.
    /// </summary>
    protected override void OnError(NetErrors error, string text)
    {
        Log.Error("[NetWork] Error! msg:" + text);
        LuaEventMgr.Instance.CallFunc((int)LuaEventDefine.LUA_GSConnectedFail);
    }
}
