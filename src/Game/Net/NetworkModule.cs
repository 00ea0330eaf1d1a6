using System;
using System.Net.Sockets;
using Brimhold.Game.Net;

namespace Quarn.Modular.NetWork;

/// <summary>Owns the connections to servers by name and updates them once per frame.</summary>
public class NetworkModule : UpdateModule, INetworkService
{
    /// <summary>Shared by all connections and their users.</summary>
    public static ByteStack ByteCache => throw new NotImplementedException();

    public virtual IConnection? CreateConnection(string name, ProtocolType type) => throw new NotImplementedException();

    public virtual bool DestroyConnection(string name) => throw new NotImplementedException();

    public virtual bool HasConnection(string name) => throw new NotImplementedException();

    public virtual IConnection? GetConnection(string name) => throw new NotImplementedException();

    public virtual bool OnPackageReceive(IConnection conn, object packet) => throw new NotImplementedException();

    public virtual void OnConnectioned(IConnection conn)
    {
    }

    public virtual void OnDisConnectioned(IConnection conn)
    {
    }

    /// <summary>How many packets reach the game in one frame; 0 for all.</summary>
    public void SetOneFrameProcessPacketCount(int count) => throw new NotImplementedException();

    public void RegisterPacketReceive(Action<IConnection, object> callback) => throw new NotImplementedException();

    public void UnRegisterPacketReceive(Action<IConnection, object> callback) => throw new NotImplementedException();
}
