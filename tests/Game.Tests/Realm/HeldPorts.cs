using System;
using System.Net;
using System.Net.Sockets;

namespace Brimhold.Game.Tests.Realm;

/// <summary>
/// Three ports in a row for a realm that may end and come back where it was. The system gives nobody such a low one unasked, and whoever tests side by
/// side with this process, in the same run or another, finds the port before them taken.
/// </summary>
internal sealed class HeldPorts : IDisposable
{
    private const int Lowest = 20_000, Beyond = 32_000, Row = 4;

    private readonly TcpListener mark;

    public HeldPorts()
    {
        while (true)
        {
            var first = Random.Shared.Next(Lowest / Row, Beyond / Row) * Row;
            mark = new TcpListener(IPAddress.Loopback, first);
            try
            {
                mark.Start();
                for (var port = first + 1; port < first + Row; port++)
                {
                    using var probe = new TcpListener(IPAddress.Loopback, port);
                    probe.Start();
                }
                First = first + 1;
                return;
            }
            catch (SocketException)
            {
                mark.Dispose(); // Somebody is there.
            }
        }
    }

    public int First { get; }

    public void Dispose() => mark.Dispose();
}
