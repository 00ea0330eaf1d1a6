using System;
using System.Buffers.Binary;
using System.IO;
using System.Net;
using System.Net.Sockets;
using Brimhold.Engine;
using ORN.Foundation.Log;

namespace ORN.Foundation.Helpers;

/// <summary>Asks a time server for the time.</summary>
public static class NTPServerHelper
{
    private const string TAG = "NTPServerHelper";
    private const int Port = 123, MessageSize = 48, TransmitTimeAt = 40;

    /// <summary>Version 3, from a client.</summary>
    private const byte Request = 0x1B;

    private static readonly DateTime epoch = new(1900, 1, 1, 0, 0, 0, DateTimeKind.Utc);

    /// <summary>Blocks until the server has answered. Throws when its name is unknown and when no answer comes in time.</summary>
    /// <param name="receiveTimeout">In milliseconds.</param>
    /// <returns>Unix time in milliseconds</returns>
    public static long GetTimestamp(string ntpServerDomain, int receiveTimeout)
    {
        if (WebHosts.Find(ntpServerDomain) == null)
            return GetTimestamp(ntpServerDomain, Port, receiveTimeout);
        WebHosts.Opening.Wait(receiveTimeout);
        var realm = WebHosts.Find(ntpServerDomain)!;
        return GetTimestamp(realm.Host, realm.Port, receiveTimeout);
    }

    internal static long GetTimestamp(string ntpServerDomain, int port, int receiveTimeout)
    {
        var message = new byte[MessageSize];
        message[0] = Request;
        var address = Dns.GetHostAddresses(ntpServerDomain)[0];
        UniformLogger.Debug(TAG, $"host({ntpServerDomain}):ip({address})");
        using (var socket = new Socket(address.AddressFamily, SocketType.Dgram, ProtocolType.Udp) { ReceiveTimeout = receiveTimeout })
        {
            socket.Connect(address, port);
            socket.Send(message);
            if (socket.Receive(message) != MessageSize || !IsFromServer(message))
                throw new InvalidDataException($"{ntpServerDomain} sent no time");
        }
        var time = ReadTime(message.AsSpan(TransmitTimeAt));
        UniformLogger.Debug(TAG, $"networkDateTime:{time}");
        UniformLogger.Debug(TAG, $"networkDateTime local:{time.ToLocalTime()}");
        return (long)(time - DateTime.UnixEpoch).TotalMilliseconds;
    }

    /// <summary>A server (mode 4) that has a time itself: others send a stratum of 0 or 16, and a time that is zero.</summary>
    private static bool IsFromServer(byte[] message) => (message[0] & 7) == 4 && message[1] is >= 1 and <= 15 && message.AsSpan(TransmitTimeAt).ContainsAnyExcept((byte)0);

    /// <summary>Seconds since 1900, and then the fraction of a second in units of 2 to the power of -32.</summary>
    internal static DateTime ReadTime(ReadOnlySpan<byte> stamp)
    {
        long seconds = BinaryPrimitives.ReadUInt32BigEndian(stamp), fraction = BinaryPrimitives.ReadUInt32BigEndian(stamp[4..]);
        return epoch.AddMilliseconds(seconds * 1000 + ((fraction * 1000) >> 32));
    }

    public static uint SwapEndianness(uint x) => BinaryPrimitives.ReverseEndianness(x);
}
