using System.Net;
using System.Runtime.CompilerServices;

namespace Brimhold.Engine.Tests;

/// <summary>No test speaks to anything but this machine, nor does what it has left behind, which may go on trying to send.</summary>
internal static class OwnMachine
{
    [ModuleInitializer]
    internal static void KeepTo() => WebHosts.Others = new DnsEndPoint("127.0.0.1", 1); // nobody listens there
}
