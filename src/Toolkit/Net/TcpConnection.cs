using System;
using System.Buffers.Binary;
using System.IO;
using System.Net;
using System.Net.Sockets;
using System.Threading;
using System.Threading.Tasks;
using Quarn.Runtime.Logging;

namespace Brimhold.Toolkit.Net;

/// <summary>
/// Frames over TCP. What is sent during a frame of the game leaves in one write; what arrives is cut into frames on the
/// socket's threads. A failure closes the connection, and whatever a closed socket still does is ignored. Only when the server
/// leaves, its last words are delivered first: they may say why.
/// </summary>
public class TcpConnection : NetConnection
{
    private const int MAX_RECONNECT_COUNT = 2;
    private const int LargestRead = 256 * 1024;

    private volatile Socket? _socket;

    /// <summary>Set when the server has left; told when nothing waits any more.</summary>
    private volatile Loss? loss;

    /// <summary>Guards the messages that wait for the next batch.</summary>
    private readonly Lock sendGate = new();
    private MemoryStream _holdingStream = new(DefaultBufferLength);
    private MemoryStream _sendingStream = new(DefaultBufferLength);
    private volatile bool _isSending;
    private string _ip = "";
    private int _port;

    private sealed record Loss(Socket Socket, NetErrors Error, string Message);

    /// <param name="packetOffetLen">By how much the length field exceeds the length of the message.</param>
    public TcpConnection(string name, int HeaderLen, int packetOffetLen, ILog? log)
        : base(name, log)
    {
        _packetHeaderLength = HeaderLen;
        _packetOffsetLength = packetOffetLen;
    }

    public override bool Connected => _socket is { } socket && (socket.Connected || loss?.Socket == socket);

    public override IPAddress? RemoteIpaAddress
    {
        get
        {
            if (_socket is not { } socket)
            {
                _iLog?.Error("socket must connect first");
                return null;
            }
            if (socket.RemoteEndPoint is IPEndPoint remote)
                return remote.Address;
            _iLog?.Error("Remote end point is invalid.");
            return null;
        }
    }

    /// <summary>Begins a new session: messages count from 1 again, and none of the last session is sent.</summary>
    public override void Connect(string ip, int port)
    {
        _msgIDSeq = 0;
        DropUnsent();
        _Connect(ip, port);
    }

    public override void DropUnsent()
    {
        lock (sendGate)
            _holdingStream.SetLength(0);
    }

    /// <summary>To where it was connected last, with the session going on.</summary>
    public override void ReConnect()
    {
        if (_ip.Length > 0 && _port != 0)
            _Connect(_ip, _port);
    }

    private void _Connect(string ip, int port)
    {
        _ip = ip;
        _port = port;
        if (!IPAddress.TryParse(ip, out var address))
        {
            string failure;
            try
            {
                var found = Dns.GetHostAddresses(ip);
                address = found.Length > 0 ? found[0] : null;
                failure = $"Resolve host({ip}) Failed!";
            }
            catch (Exception e) when (e is SocketException or ArgumentException)
            {
                failure = $"GetHostAddresses error! ip is {ip}";
            }
            if (address is null)
            {
                _iLog?.Error(failure);
                ErrorAtOnce(NetErrors.AddressFamilyError, failure);
                return;
            }
        }
        ConnectByAddr(address, port);
    }

    public override void ConnectByAddr(IPAddress address, int port)
    {
        Close();
        Socket socket;
        try
        {
            socket = new Socket(address.AddressFamily, SocketType.Stream, ProtocolType.Tcp) { NoDelay = true };
        }
        catch (SocketException e)
        {
            var failure = $"Not supported address family '{address.AddressFamily}'.";
            if (!ErrorAtOnce(NetErrors.AddressFamilyError, failure))
                throw new NotSupportedException(failure, e);
            return;
        }
        _sendingStream = new MemoryStream(DefaultBufferLength); // the last socket may still be reading from the old one
        _isSending = false;
        _packetLength = -1;
        _connectStartTime = IcLock();
        _isConnecting = true;
        _socket = socket;
        _iLog?.Info("【客户端】开始进行连接  reCount:" + _reConnectCount);
        _ = Task.Run(() => TryConnect(socket, address, port));
    }

    private async Task TryConnect(Socket socket, IPAddress address, int port)
    {
        try
        {
            await socket.ConnectAsync(address, port).ConfigureAwait(false);
        }
        catch (Exception e)
        {
            HandleConnectException(socket, e);
            return;
        }
        lock (gate)
        {
            if (_socket != socket)
                return;
            _iLog?.Info("【客户端】连接成功");
            _active = true;
            _isConnecting = false;
            ConnectedEvent();
        }
        await Receive(socket).ConfigureAwait(false);
    }

    private void HandleConnectException(Socket socket, Exception e)
    {
        if (_socket == socket)
            _iLog?.Error(" connect exception = " + e.Message);
        Fail(socket, NetErrors.ConnectError, e.Message);
    }

    public override void Update(float elapsed)
    {
        UpdateConnect(IcLock());
        // Read first: whatever arrived before the loss is in the queue by then.
        var lost = loss;
        base.Update(elapsed);
        if (lost is not null && !HasWaiting)
            Fail(lost.Socket, lost.Error, lost.Message);
    }

    /// <summary>Gives a silent server three times five seconds before it reports the failure.</summary>
    internal void UpdateConnect(uint now)
    {
        if (_isConnecting)
        {
            if (!IsConnectTimeout(now))
                return;
            if (_reConnectCount < MAX_RECONNECT_COUNT)
            {
                _iLog?.Info("reconnect count = " + _reConnectCount);
                _reConnectCount++;
                ReConnect();
                return;
            }
            _iLog?.Error("re connect over time");
            _reConnectCount = 0;
            Fail(_socket, NetErrors.ConnectError, "Reconnect Timeout");
        }
        else if (_active && Connected && loss?.Socket != _socket)
        {
            if (IsReceviceTimeout(now))
                Fail(_socket, NetErrors.ConnectError, "Receive msg Timeout");
            else
                SendAndSwap();
        }
    }

    protected override bool DoSend(byte[] buffer, int offset, int size)
    {
        var length = (uint)(size + _packetOffsetLength);
        if (length >> 8 * Math.Min(_packetHeaderLength, 3) != 0)
            throw new ArgumentOutOfRangeException(nameof(size), size, "The message is too long for a frame.");
        Span<byte> header = stackalloc byte[sizeof(uint)];
        BinaryPrimitives.WriteUInt32LittleEndian(header, length);
        return Hold(header[.._packetHeaderLength], buffer.AsSpan(offset, size));
    }

    protected override bool DoRawSend(byte[] buffer, int offset, int size) => Hold([], buffer.AsSpan(offset, size));

    private bool Hold(ReadOnlySpan<byte> header, ReadOnlySpan<byte> message)
    {
        if (_socket is null)
        {
            const string failure = "You must connect first.";
            return ErrorEvent(NetErrors.SocketError, failure) ? false : throw new InvalidOperationException(failure);
        }
        lock (sendGate)
        {
            _holdingStream.Write(header);
            _holdingStream.Write(message);
        }
        return true;
    }

    /// <summary>Writes what has been queued, unless the last batch is still on its way.</summary>
    private void SendAndSwap()
    {
        if (_socket is not { } socket)
            return;
        lock (sendGate)
        {
            if (_isSending || _holdingStream.Length == 0)
                return;
            (_holdingStream, _sendingStream) = (_sendingStream, _holdingStream);
            _holdingStream.SetLength(0);
        }
        _isSending = true;
        _ = Write(socket, _sendingStream);
    }

    private async Task Write(Socket socket, MemoryStream batch)
    {
        try
        {
            var rest = batch.GetBuffer().AsMemory(0, (int)batch.Length);
            while (!rest.IsEmpty)
            {
                var count = await socket.SendAsync(rest, SocketFlags.None).ConfigureAwait(false);
                rest = rest[count..];
                lock (gate)
                {
                    if (_socket != socket)
                        return;
                    OnSendedEvent(count);
                    _isSending = !rest.IsEmpty;
                }
            }
        }
        catch (Exception e)
        {
            // The reader hears of it as well, but after what the server said last. This counts only if it doesn't.
            await Task.Delay(1000).ConfigureAwait(false);
            Lose(socket, NetErrors.SendError, e.Message);
        }
    }

    private async Task Receive(Socket socket)
    {
        try
        {
            var buffer = new byte[DefaultBufferLength];
            var end = 0;
            while (true)
            {
                var count = await socket.ReceiveAsync(buffer.AsMemory(end), SocketFlags.None).ConfigureAwait(false);
                if (count == 0)
                {
                    Lose(socket, NetErrors.ReceiveError, "The server has closed the connection.");
                    return;
                }
                end += count;
                int used;
                lock (gate)
                {
                    if (_socket != socket)
                        return;
                    used = ProcessFrames(buffer, end);
                }
                if (!_active)
                {
                    Close(socket);
                    return;
                }
                var rest = buffer.AsSpan(used, end - used);
                // A full buffer is too small for the frame that it begins with, or for the pace of the server.
                if (end == buffer.Length && (used == 0 || buffer.Length < LargestRead))
                    buffer = new byte[2 * buffer.Length];
                rest.CopyTo(buffer);
                end = rest.Length;
                // The system tells the server to wait as well.
                while (IsFull && _socket == socket)
                    await Task.Delay(10).ConfigureAwait(false);
            }
        }
        catch (SocketException e)
        {
            Lose(socket, NetErrors.ReceiveError, e.Message);
        }
        catch (Exception e)
        {
            Fail(socket, NetErrors.ReceiveError, e.Message);
        }
    }

    /// <returns>How many of the bytes were complete headers and bodies.</returns>
    private int ProcessFrames(byte[] buffer, int end)
    {
        var start = 0;
        while (_active)
        {
            var isHeader = _packetLength < 0;
            var length = isHeader ? _packetHeaderLength : _packetLength;
            if (end - start < length)
                break;
            _sendStartTime = 0;
            if (isHeader)
            {
                ProcessPacketHeader(buffer, start, length);
            }
            else
            {
                ProcessPacket(buffer.AsSpan(start, length));
                _packetLength = -1;
            }
            start += length;
        }
        return start;
    }

    /// <summary>The server has gone, or the way to it. The connection stays open for what has arrived.</summary>
    private void Lose(Socket socket, NetErrors error, string message)
    {
        lock (gate)
        {
            if (_socket == socket && loss?.Socket != socket)
                loss = new Loss(socket, error, message);
        }
    }

    /// <summary>Reports a failure of this socket and closes it, unless that has happened already.</summary>
    private void Fail(Socket? socket, NetErrors error, string message)
    {
        lock (gate)
        {
            if (socket is null || _socket != socket)
                return;
            _active = false;
            if (!ErrorEvent(error, message))
                _iLog?.Error($"{Name}: {error}: {message}");
        }
        Close(socket);
    }

    public override void Close()
    {
        Close(_socket);
        // Late news would be taken for that of the next connection.
        _dispatcher.Clear();
    }

    private void Close(Socket? socket)
    {
        lock (gate)
        {
            if (socket is null || _socket != socket)
                return;
            _socket = null;
            loss = null;
            _active = false;
            _isConnecting = false;
            _sendStartTime = 0;
        }
        try
        {
            socket.Shutdown(SocketShutdown.Both);
        }
        catch (SocketException)
        {
            // It wasn't connected any more.
        }
        socket.Close();
        ClosedEvent();
    }
}
