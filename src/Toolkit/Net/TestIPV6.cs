using System;
using System.Net;
using System.Net.Sockets;
using System.Threading;

namespace Brimhold.Toolkit.Net;

/// <summary>Finds out, once, whether a host can be reached over IPv6.</summary>
public static class TestIPV6
{
    private const int NotTested = 0;
    private const int Testing = 1;
    private const int Reachable = 2;
    private const int Unreachable = 3;

    private static int _ipv6State = NotTested;

    public static void StartTestIPV6(string url)
    {
        if (Interlocked.CompareExchange(ref _ipv6State, Testing, NotTested) != NotTested)
            return;
        if (IPAddress.TryParse(url, out _))
        {
            _ipv6State = Unreachable;
            return;
        }
        IPAddress[] addresses;
        try
        {
            addresses = Dns.GetHostEntry(url).AddressList;
        }
        catch (Exception e) when (e is SocketException or ArgumentException)
        {
            return;
        }
        addresses = Array.FindAll(addresses, a => a.AddressFamily == AddressFamily.InterNetworkV6);
        if (addresses.Length == 0)
            _ipv6State = Unreachable;
        foreach (var address in addresses)
            new Thread(new IPAddrTest(address, 80).Connect) { IsBackground = true }.Start();
    }

    /// <summary>Waits for a running test, but no longer than 300 ms.</summary>
    public static bool IsSupportIPV6()
    {
        for (var i = 0; i < 3 && Volatile.Read(ref _ipv6State) == Testing; i++)
            Thread.Sleep(100);
        return Volatile.Read(ref _ipv6State) == Reachable;
    }

    /// <summary>The first one that ends decides.</summary>
    private sealed class IPAddrTest(IPAddress m_pIPAddr, int m_nPort)
    {
        public void Connect()
        {
            var result = Reachable;
            try
            {
                using var socket = new Socket(m_pIPAddr.AddressFamily, SocketType.Stream, ProtocolType.Tcp);
                socket.Connect(m_pIPAddr, m_nPort);
                socket.Shutdown(SocketShutdown.Both);
            }
            catch (SocketException)
            {
                result = Unreachable;
            }
            Interlocked.CompareExchange(ref _ipv6State, result, Testing);
        }
    }
}
