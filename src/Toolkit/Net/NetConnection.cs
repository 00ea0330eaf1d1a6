using System;
using System.Buffers.Binary;
using System.Diagnostics;
using System.IO;
using System.Net;
using System.Threading;
using Brimhold.Engine;
using Brimhold.Formats.Wire;
using Quarn.Runtime.Collections;
using Quarn.Runtime.Logging;

namespace Brimhold.Toolkit.Net;

/// <summary>
/// What every connection does apart from its transport: reads frame headers, hands packets and news from the
/// transport's threads to the main thread, and tells its listeners in <see cref="Update"/>.
/// </summary>
[HiddenFromScripts] // some of its events come from other threads
public abstract class NetConnection(string name, ILog? log) : IConnection
{
    protected const int DefaultBufferLength = 8192;

    /// <summary>Bytes of received packets that may wait for the main thread, which doesn't fetch them while the game is paused.</summary>
    private const int MostWaiting = 32 << 20;

    /// <summary>After that the rest waits for the next frame: nobody can stop the game by sending much.</summary>
    private static readonly TimeSpan longestDelivery = TimeSpan.FromSeconds(0.2);

    private const uint CONNECT_TIMEOUT = 5000;
    private const uint RECEIVE_TIMEOUT = 5000;

    /// <summary>A listener hears of a failure, of whichever connection: he may make another one to try again. Main thread only.</summary>
    private static bool isTelling;

    private static readonly long clockStart = DateTimeOffset.UtcNow.ToUnixTimeMilliseconds() - Environment.TickCount64;

    /// <summary>Held while the transport is replaced and while something received is taken in.</summary>
    protected readonly Lock gate = new();

    protected readonly SwitchQueue<Action> _dispatcher = new();

    // Exchanged under the lock whenever the main thread has emptied its own.
    private ReceivedMessages arriving = new();
    private ReceivedMessages _packetQueue = new();

    private readonly PacketCodec _packetCodec = new();
    protected readonly ILog? _iLog = log;

    private INetworkService? m_pOwnerService;
    private int m_nOneFrameProcessPacketCount;

    /// <summary>It may send and deliver.</summary>
    protected volatile bool _active;
    protected volatile bool _isConnecting;

    // Times of IcLock; 0 for none.
    protected uint _connectStartTime;
    protected uint _sendStartTime;

    protected int _reConnectCount;
    protected ushort _msgIDSeq;

    protected int _packetHeaderLength = Frame.HeaderLength;
    protected int _packetOffsetLength;
    /// <summary>Of the body that is being received; -1 while a header is awaited.</summary>
    protected int _packetLength = -1;
    private PackHeadType _packHeadType;

    public event Action? NetworkConnected;

    /// <summary>Raised on the thread that closes the connection.</summary>
    public event Action? NetworkClosed;

    /// <summary>With a message's length once it is queued, and with the bytes of each completed write.</summary>
    public event Action<int>? NetworkOnSendedEvent;

    /// <summary>With a <see cref="ReceiveData"/>, which one listener gives back to the class pool.</summary>
    public event Action<object>? NetworkOnReceivedEvent;

    /// <summary>The transport should leave what else arrives where it is.</summary>
    protected bool IsFull
    {
        get
        {
            lock (gate)
                return arriving.Length > MostWaiting;
        }
    }

    /// <summary>Packets have arrived that nobody has heard of yet.</summary>
    protected bool HasWaiting
    {
        get
        {
            lock (gate)
                return !_packetQueue.IsEmpty || !arriving.IsEmpty;
        }
    }

    /// <summary>Never raised: heartbeats are messages of the scripts.</summary>
    public event Action<int>? NetworkOnMissHeartBeatEvent
    {
        add { }
        remove { }
    }

    public event Action<NetErrors, string>? NetworkOnErrorEvent;

    public virtual string Name { get; } = name;

    public abstract bool Connected { get; }

    public abstract IPAddress? RemoteIpaAddress { get; }

    /// <summary>Kept for its users; nothing here goes by it.</summary>
    public virtual float HeartBeatInterval { get; set; }

    /// <summary>Bytes of the length field: 1, 2 or 4.</summary>
    public virtual int PacketHeaderLength
    {
        get => _packetHeaderLength;
        set
        {
            if (value is 1 or 2 or 4)
                _packetHeaderLength = value;
            else
                _iLog?.ErrorFormat("not support packet header lenght: {0}", value);
        }
    }

    public bool IsCompress { get; set; }

    /// <summary>A mask: a received length that it changes announces a compressed message.</summary>
    public uint CompressBit { get; set; } = ~Frame.CompressBit;

    /// <summary>Takes the next sequence number; 65535 is followed by 0.</summary>
    public ushort MsgIDSeq => ++_msgIDSeq;

    public virtual void SetNetworkService(INetworkService service) => m_pOwnerService = service;

    /// <summary>A limit of n lets n + 1 packets through in each frame; 0 lets all.</summary>
    public virtual void SetOneFrameProcessPacketCount(int count) => m_nOneFrameProcessPacketCount = count;

    public abstract void Connect(string ip, int port);

    public abstract void ConnectByAddr(IPAddress address, int port);

    public abstract void ReConnect();

    /// <summary>What waits to be sent is forgotten.</summary>
    public abstract void DropUnsent();

    /// <summary>On the main thread. Nothing more is heard of the closed connection.</summary>
    public abstract void Close();

    /// <summary>Once per frame. Packets wait while the connection is down.</summary>
    public virtual void Update(float elapsed)
    {
        if (_dispatcher.Empty())
            _dispatcher.Switch();
        while (!_dispatcher.Empty())
            _dispatcher.Pop()();
        if (!Connected || !_active)
            return;
        if (_packetQueue.IsEmpty && !arriving.IsEmpty)
        {
            lock (gate)
                (arriving, _packetQueue) = (_packetQueue, arriving);
        }
        var limit = m_nOneFrameProcessPacketCount;
        var start = Stopwatch.GetTimestamp();
        ReceiveData? packet = null;
        for (var k = 0; !_packetQueue.IsEmpty && (limit < 1 || k <= limit); k++)
        {
            packet ??= ClassPoolMgr.AutoCreate<ReceiveData>();
            _packetQueue.Take(packet);
            if (!Deliver(packet))
                packet = null;
            if (Stopwatch.GetElapsedTime(start) >= longestDelivery)
                break;
        }
        if (packet is not null)
            ClassPoolMgr.Recycle(packet);
    }

    /// <returns>Whether the packet has been given back and can bring the next message.</returns>
    private bool Deliver(ReceiveData packet)
    {
        packet.IsAwaited = true;
        try
        {
            NetworkOnReceivedEvent?.Invoke(packet);
            m_pOwnerService?.OnPackageReceive(this, packet);
            return !packet.IsAwaited;
        }
        finally
        {
            packet.IsAwaited = false;
        }
    }

    /// <summary>Delivers what is waiting, then ends the connection for good.</summary>
    public virtual void Shutdown()
    {
        Update(Time.UnscaledDeltaTime);
        Close();
        _dispatcher.Clear();
        _packetQueue.Clear();
        lock (gate)
            arriving.Clear();
        m_pOwnerService = null;
        NetworkConnected = null;
        NetworkClosed = null;
        NetworkOnSendedEvent = null;
        NetworkOnReceivedEvent = null;
        NetworkOnErrorEvent = null;
    }

    /// <summary>Sends a byte array and nothing else.</summary>
    public virtual void SendPacket(object packet)
    {
        if (_packetCodec.Encode(packet) is { } bytes)
            Send(bytes, 0, bytes.Length, false);
    }

    /// <param name="needResponse">When nothing is received within five seconds, the connection closes.</param>
    public virtual void Send(byte[] buffer, int offset, int size, bool needResponse)
    {
        if (size != 0 && DoSend(buffer, offset, size))
            Queued(size, needResponse);
    }

    /// <summary>Like <see cref="Send"/>, without a frame header.</summary>
    public virtual void RawSend(byte[] buffer, int offset, int size, bool needResponse)
    {
        if (size != 0 && DoRawSend(buffer, offset, size))
            Queued(size, needResponse);
    }

    private void Queued(int size, bool needResponse)
    {
        UpdateTimeout(needResponse);
        OnSendedEvent(size);
    }

    protected abstract bool DoSend(byte[] buffer, int offset, int size);

    protected abstract bool DoRawSend(byte[] buffer, int offset, int size);

    /// <summary>Milliseconds since 1970, cut to 32 bits; setting the computer's clock doesn't disturb them.</summary>
    protected static uint IcLock() => (uint)(clockStart + Environment.TickCount64);

    protected void UpdateTimeout(bool isResponse)
    {
        if (isResponse)
            _sendStartTime = IcLock();
    }

    protected bool IsConnectTimeout(uint now) => _connectStartTime != 0 && now - _connectStartTime > CONNECT_TIMEOUT;

    protected bool IsReceviceTimeout(uint now) => _sendStartTime != 0 && now - _sendStartTime > RECEIVE_TIMEOUT;

    /// <returns>false when nobody listens; the failure is then the caller's.</returns>
    protected bool ErrorEvent(NetErrors err, string msg)
    {
        if (NetworkOnErrorEvent is null)
            return false;
        _dispatcher.Push(() => Tell(err, msg));
        return true;
    }

    /// <summary>For what goes wrong before an attempt to connect has begun.</summary>
    /// <inheritdoc cref="ErrorEvent"/>
    protected bool ErrorAtOnce(NetErrors err, string msg)
    {
        if (NetworkOnErrorEvent is null)
            return false;
        Tell(err, msg);
        return true;
    }

    /// <summary>Who tries again as soon as he hears of a failure, and fails at once, hears of that in the next frame.</summary>
    private void Tell(NetErrors err, string msg)
    {
        if (isTelling)
        {
            _dispatcher.Push(() => Tell(err, msg));
            return;
        }
        isTelling = true;
        try
        {
            NetworkOnErrorEvent?.Invoke(err, msg);
        }
        finally
        {
            isTelling = false;
        }
    }

    protected void ConnectedEvent()
    {
        m_pOwnerService?.OnConnectioned(this);
        _dispatcher.Push(() => NetworkConnected?.Invoke());
    }

    protected void ClosedEvent()
    {
        m_pOwnerService?.OnDisConnectioned(this);
        NetworkClosed?.Invoke();
    }

    protected void OnSendedEvent(int len)
    {
        if (NetworkOnSendedEvent is not null)
            _dispatcher.Push(() => NetworkOnSendedEvent?.Invoke(len));
    }

    /// <summary>Learns the length and kind of the body that follows.</summary>
    /// <returns>false for a length that no frame can have; the connection is inactive then.</returns>
    public bool ProcessPacketHeader(byte[] bytes, int offset, int available)
    {
        var field = bytes.AsSpan(offset, available);
        var length = _packetHeaderLength switch
        {
            1 => field[0],
            2 => BinaryPrimitives.ReadUInt16LittleEndian(field),
            _ => BinaryPrimitives.ReadInt32LittleEndian(field),
        } - _packetOffsetLength;
        _packetLength = (int)((uint)length & CompressBit);
        if (_packetLength is >= 0 and <= Frame.LongestMessage)
        {
            _packHeadType = _packetLength == length ? PackHeadType.Normal : PackHeadType.Compress;
            return true;
        }
        _active = false;
        _packHeadType = PackHeadType.Error;
        var failure = new InvalidDataException($"A frame of {_packetLength} bytes was announced.");
        return ErrorEvent(NetErrors.DeserializePacketHeaderError, failure.Message) ? false : throw failure;
    }

    /// <summary>Queues a copy of a received body for the main thread.</summary>
    /// <returns>false when there was nothing to queue or it failed; the connection is inactive after a failure.</returns>
    public bool ProcessPacket(byte[]? bytes, int offset, int available)
    {
        if (bytes is null || available < 1)
            return false;
        lock (gate)
            return ProcessPacket(bytes.AsSpan(offset, available));
    }

    /// <summary>Under the lock.</summary>
    /// <inheritdoc cref="ProcessPacket(byte[], int, int)"/>
    protected bool ProcessPacket(ReadOnlySpan<byte> body)
    {
        if (body.IsEmpty)
            return false;
        try
        {
            arriving.Add(_packHeadType, body);
            return true;
        }
        catch (Exception e)
        {
            _active = false;
            if (!ErrorEvent(NetErrors.DeserializePacketError, e.Message))
                throw;
            return false;
        }
    }
}
