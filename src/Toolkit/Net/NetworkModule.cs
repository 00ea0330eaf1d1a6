/*
 * Keeps TCP connections under unique names and drives them once per frame. OnUpdate lets each one
 * deliver its waiting packets, which come back through OnPackageReceive to the registered
 * callbacks. DestroyConnection and OnEnd shut connections down, which first gives them a last
 * Update. Received bodies and outgoing messages borrow arrays from the shared byte cache, so OnEnd
 * disposes of it only after the shutdowns.
 */
using System;
using System.Collections.Generic;
using System.Net.Sockets;
using System.Threading;
using Brimhold.Engine;
using Brimhold.Formats.Wire;
using Brimhold.Toolkit.Net;
using Quarn.Modular.Ioc;
using Quarn.Runtime.Logging;

namespace Quarn.Modular.NetWork;

/// <summary>Owns the connections to servers by name and updates them once per frame.</summary>
[HiddenFromScripts]
public class NetworkModule : UpdateModule, INetworkService
{
    private const int packetHeaderLen = Frame.HeaderLength;
    private const int packetOffetLen = Frame.LengthOffset;

    private static ByteStack? _byteCache;

    private readonly Dictionary<string, IConnection> _connections = [];
    /// <summary>Callbacks may make and end connections, so updates walk a copy.</summary>
    private readonly List<IConnection> updating = [];
    private ILog? _log;
    private int m_nOneFrameProcessPacketCount;
    private Action<IConnection, object>? m_OnReciveCallback;

    /// <summary>Shared by all connections and their users.</summary>
    public static ByteStack ByteCache => LazyInitializer.EnsureInitialized(ref _byteCache, static () => new ByteStack());

    protected override void OnInit()
    {
        base.OnInit();
        m_nOneFrameProcessPacketCount = 0;
        IoCRepository.Instance.Bind<INetworkService>(this);
        _log = LogManager.GetLogger(typeof(NetworkModule));
    }

    protected override void OnStart()
    {
        base.OnStart();
        _connections.Clear();
    }

    protected override void OnUpdate(float deltaTime)
    {
        updating.Clear();
        // A connection that a callback makes during the loop gets its first update in the next
        // frame; one destroyed meanwhile is still visited, but has no socket left.
        updating.AddRange(_connections.Values);
        foreach (var connection in updating)
            connection.Update(deltaTime);
    }

    protected override void OnEnd()
    {
        // Shutdown runs handlers that may create connections, and adding to the dictionary while
        // it is walked would throw.
        foreach (var connection in new List<IConnection>(_connections.Values))
            connection.Shutdown();
        _connections.Clear();
        _byteCache?.Dispose();
        _byteCache = null;
        base.OnEnd();
    }

    protected override void OnDispose()
    {
        IoCRepository.Instance.UnBind<INetworkService>();
        base.OnDispose();
    }

    /// <summary>
    /// A taken name is refused, not replaced, so RemoteBuilder.Build destroys the old connection
    /// first. The result isn't connected yet: the caller subscribes, then calls Connect.
    /// </summary>
    public virtual IConnection? CreateConnection(string name, ProtocolType type)
    {
        if (_connections.ContainsKey(name))
        {
            _log?.ErrorFormat("Already exist network channel '{0}'.", name);
            return null;
        }
        if (type != ProtocolType.Tcp)
            return null;
        var connection = new TcpConnection(name, packetHeaderLen, packetOffetLen, _log);
        connection.SetNetworkService(this);
        connection.SetOneFrameProcessPacketCount(m_nOneFrameProcessPacketCount);
        _connections.Add(name, connection);
        return connection;
    }

    public virtual bool DestroyConnection(string name)
    {
        // Removed before the shutdown, so that a handler of the last events can already create a
        // connection of the same name.
        if (!_connections.Remove(name, out var connection))
            return false;
        connection.Shutdown();
        return true;
    }

    public virtual bool HasConnection(string name) => _connections.ContainsKey(name);

    public virtual IConnection? GetConnection(string name) => _connections.GetValueOrDefault(name);

    /// <summary>The packet has been handled and may be empty by now.</summary>
    public virtual bool OnPackageReceive(IConnection conn, object packet)
    {
        m_OnReciveCallback?.Invoke(conn, packet);
        return false;
    }

    /// <summary>
    /// Called on a background thread while the connection holds its lock, so an override has to be
    /// quick and leave main-thread state alone.
    /// </summary>
    public virtual void OnConnectioned(IConnection conn)
    {
    }

    public virtual void OnDisConnectioned(IConnection conn)
    {
    }

    /// <summary>
    /// Limits how many packets reach the game in one frame; 0 lets all through. While there are connections it goes
    /// for these alone, otherwise for those to come.
    /// </summary>
    public void SetOneFrameProcessPacketCount(int count)
    {
        // With one connection open, a count of 10 goes to it alone; a stored 0 stays, and a
        // connection created later has no limit.
        if (_connections.Count == 0)
            m_nOneFrameProcessPacketCount = count;
        foreach (var connection in _connections.Values)
            connection.SetOneFrameProcessPacketCount(count);
    }

    /// <summary>
    /// Callbacks add up: one registered twice runs twice per packet and has to be removed twice.
    /// </summary>
    public void RegisterPacketReceive(Action<IConnection, object> callback) => m_OnReciveCallback += callback;

    public void UnRegisterPacketReceive(Action<IConnection, object> callback) => m_OnReciveCallback -= callback;
}
