/*
 * Gives the connections to different kinds of server one contract, so that a caller can hold any
 * of them as an IRemoteBuilder. RemoteBuilder leaves Build and SendMessage abstract, so a new kind
 * of server has to bring its own, while the rest is virtual and inherited unless overridden. The
 * three concrete builders override just those two.
 */
using System;

namespace Brimhold.Game.Net;

/// <summary>Makes and serves the connection to one kind of server.</summary>
public interface IRemoteBuilder
{
    void Dispose();
    void Build();
    void ConnectServer(string ip, int port, uint s_IdSeq);
    void ReConnectServer();
    void CloseConnect();
    /// <summary>
    /// data may be null, so an implementation has to cope with a command that has no payload.
    /// </summary>
    uint SendMessage(uint cmdId, byte[]? data);
    uint GetServerIDSeq();
}

public abstract class RemoteBuilder : IRemoteBuilder
{
    public virtual void Dispose() => throw new NotImplementedException();
    public abstract void Build();
    public virtual void ConnectServer(string ip, int port, uint s_IdSeq) => throw new NotImplementedException();
    public virtual void ReConnectServer() => throw new NotImplementedException();
    public virtual void CloseConnect() => throw new NotImplementedException();
    public abstract uint SendMessage(uint cmdId, byte[]? data);
    public virtual uint GetServerIDSeq() => throw new NotImplementedException();
}

public class LoginRemoteBuilder : RemoteBuilder
{
    public override void Build() => throw new NotImplementedException();
    public override uint SendMessage(uint cmdId, byte[]? data) => throw new NotImplementedException();
}

public class LSRemoteBuilder : RemoteBuilder
{
    public override void Build() => throw new NotImplementedException();
    public override uint SendMessage(uint cmdId, byte[]? data) => throw new NotImplementedException();
}

public class GSRemoteBuilder : RemoteBuilder
{
    public override void Build() => throw new NotImplementedException();
    public override uint SendMessage(uint cmdId, byte[]? data) => throw new NotImplementedException();
}
