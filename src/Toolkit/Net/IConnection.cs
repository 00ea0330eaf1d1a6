using System.Net;
using System.Net.Sockets;

namespace Brimhold.Toolkit.Net;

/// <summary>What went wrong with a connection.</summary>
public enum NetErrors
{
    AddressFamilyError = 0,
    SocketError = 1,
    SerializeError = 2,
    DeserializePacketHeaderError = 3,
    DeserializePacketError = 4,
    ConnectError = 5,
    SendError = 6,
    ReceiveError = 7,
}

/// <summary>The kind of a received frame.</summary>
public enum PackHeadType
{
    Normal = 0,
    Compress = 1,
    /// <summary>The header could not be read.</summary>
    Error = 2,
}

/// <summary>One connection to a server. Its owner updates it every frame on the main thread.</summary>
public interface IConnection
{
    string Name { get; }
    bool Connected { get; }
    IPAddress? RemoteIpaAddress { get; }
    float HeartBeatInterval { get; set; }
    int PacketHeaderLength { get; set; }
    void SetNetworkService(INetworkService service);
    void Update(float elapsed);
    void Shutdown();
    void Connect(string ip, int port);
    void ConnectByAddr(IPAddress address, int port);
    void Close();
    void SendPacket(object packet);
    void Send(byte[] buffer, int offset, int size, bool needResponse);
    void RawSend(byte[] buffer, int offset, int size, bool needResponse);
    void SetOneFrameProcessPacketCount(int count);
}

/// <summary>Owns connections by name.</summary>
public interface INetworkService
{
    /// <returns>null when the name is taken or the protocol isn't TCP.</returns>
    IConnection? CreateConnection(string name, ProtocolType type);
    bool DestroyConnection(string name);
    bool HasConnection(string name);
    IConnection? GetConnection(string name);
    bool OnPackageReceive(IConnection conn, object packet);
    void OnConnectioned(IConnection conn);
    void OnDisConnectioned(IConnection conn);
}
